/*
 * Computes the sounds of vehicles from tones, noise and trains of short pulses. A Wave is shaped
 * step by step, and the last step turns it into a clip at a set loudness. Engines, clatter and
 * rotor build on Firing, which lays one pulse for each firing; crashes build on Metal and sirens
 * on SirenClip. The public methods hand these makers to Beside. Wave's steps change the wave they
 * are called on, so one that is needed again is copied first, as in Wave(firing).
 */
#include "content/vehicles/vehicle_sounds.h"

#include "content/sounds/noises.h"
#include "engine/sound.h"

#include <random>

namespace content {

namespace {

// A cylinder fires at every pulse. No two fire alike, which gives an engine its beat.
Wave Firing(float seconds, int pulses, const std::vector<float> &cylinders, float length) {
    Wave wave = Wave::Silence(seconds).Loop();
    auto &samples = wave.Samples();
    // A fixed seed, so an engine sounds the same in every run.
    std::minstd_rand random(11);
    const int size = static_cast<int>(samples.size()), width = static_cast<int>(length * SoundClip::Rate);
    for (int pulse = 0; pulse < pulses; ++pulse) {
        // The random factor runs from 0.9 to just below 1.1.
        const float strength =
            cylinders[pulse % cylinders.size()] * (0.9f + 0.2f * static_cast<float>(random() % 1000) / 1000);
        // Multiplying before dividing keeps rounding from adding up: a pulse starts less than one
        // sample early, however many precede it. The wider type keeps the product from
        // overflowing.
        const int at = static_cast<int>(static_cast<std::int64_t>(size) * pulse / pulses);
        for (int i = 0; i < width; ++i) {
            const float share = static_cast<float>(i) / static_cast<float>(width);
            // Rises fast and falls slowly, as the sine is weighed down towards its end. The index
            // wraps, so a pulse that starts near the end runs on at the beginning and the loop has
            // no gap.
            samples[(at + i) % size] += strength * std::sin(share * Pi) * (1 - share);
        }
    }
    return wave;
}

/// How strong each cylinder is, as long as it is its turn.
Wave Beat(float seconds, int pulses, const std::vector<float> &cylinders) {
    // Two points hold a cylinder's strength from 15% to 85% of its turn; between turns the curve
    // glides to the next. With 120 pulses a second a turn lasts 8.3 ms, held from 1.25 to 7.1 ms.
    std::vector<Vec2> strengths;
    const float turn = seconds / static_cast<float>(pulses);
    for (int pulse = 0; pulse < pulses; ++pulse)
        for (const float share : {0.15f, 0.85f})
            strengths.emplace_back(turn * (static_cast<float>(pulse) + share), cylinders[pulse % cylinders.size()]);
    // Silence raised by 1 is a constant 1, so the gain leaves the curve itself as a wave to
    // multiply with.
    return Wave::Silence(seconds).Loop().Raise(1).Gain(Curve(std::move(strengths)));
}

// At a quarter of the pace, 132 firings a second become 33. The three pitches are the centres of
// the bands that MakeEngine filters from the same pulses.
struct EngineVoice {
    int firings; // a second
    std::vector<float> cylinders;
    float chest, throat, breath; // hertz: high, since an idling engine plays its clip at a quarter of the pace
    float roughness, hiss = 0.35f;
};

// Divides by the wave's peak, so the wave must not be silent.
Wave AtPeak(float peak, Wave wave) { return wave.Gain(peak / wave.Peak()); }

ClipPtr MakeEngine(const EngineVoice &voice) {
    constexpr float Seconds = 1;
    // Pulses far shorter than their distance are rich in harmonics
    const Wave firing = Firing(Seconds, voice.firings, voice.cylinders, 0.11f / static_cast<float>(voice.firings));
    // Noise multiplied by the smoothed pulses comes in puffs, one with each firing.
    const Wave hiss =
        Wave::Noise(Seconds, 3).Loop().BandPass(voice.breath * 1.5f, 0.6f).Multiply(Wave(firing).LowPass(2500));
    // Each band is levelled before mixing, so the weights hold however much of it the filter let
    // through.
    Wave engine = AtPeak(0.8f, Wave(firing).BandPass(voice.chest, 0.8f))
                      .Add(AtPeak(1, Wave(firing).BandPass(voice.throat, 1.6f)))
                      .Add(AtPeak(0.7f, Wave(firing).BandPass(voice.breath, 1.2f)))
                      .Add(AtPeak(voice.hiss, hiss));
    // Levelled again first, so that the roughness acts alike on every voice.
    return AtPeak(1, engine)
        .Drive(voice.roughness)
        .HighPass(110)
        .LowPass(12000)
        .Drive(1.45f)
        .HighPass(40)                                            // what is driven is no longer even
        .Multiply(Beat(Seconds, voice.firings, voice.cylinders)) // but its cylinders are alike: an organ pipe
        .ClipAsLoudAs(-12.6f);
}

ClipPtr MakeClatter(const EngineVoice &voice) { // beats as the engine does when it idles
    constexpr float Seconds = 1, Quarter = 0.25f;
    // Idle pace is built into this clip: 132 firings become 33.
    const int firings = static_cast<int>(static_cast<float>(voice.firings) * Quarter);
    const auto noise = [&](float hertz, float narrowness, unsigned seed, float length) {
        return Wave::Noise(Seconds, seed)
            .Loop()
            .BandPass(hertz, narrowness)
            .Multiply(Firing(Seconds, firings, voice.cylinders, length));
    };
    return AtPeak(1, noise(voice.chest * 2.2f, 1.4f, 41, 0.022f))
        .Add(AtPeak(0.5f, noise(2300, 1.2f, 42, 0.007f)))
        .Add(AtPeak(0.35f, noise(voice.throat, 1, 43, 0.8f / static_cast<float>(firings))))
        .HighPass(400)
        .ClipAsLoudAs(-16);
}

ClipPtr MakeRotor() { // plays at half its pace and a little more: 20 blades a second
    constexpr float Seconds = 2;
    const Wave blades = Firing(Seconds, 72, {1, 0.9f, 0.97f, 0.88f}, 0.012f);
    const Wave wash = Wave::Noise(Seconds, 8).Loop().BandPass(1100, 0.5f).Multiply(Wave(blades).LowPass(160));
    return AtPeak(0.5f, Wave(blades).BandPass(330, 0.6f))
        .Add(AtPeak(1, wash))
        .Add(Wave::LoopTone(Wave::Saw, Seconds, 3400).LowPass(7000), 0.05f) // the turbine
        .Add(Wave::Noise(Seconds, 9).Loop().BandPass(5200, 0.7f), 0.12f)
        .Drive(1.5f)
        .HighPass(90)
        .ClipAsLoudAs(-14.5f);
}

// Sheet metal rings in tones that do not belong together
Wave Metal(float seconds, float lowest, float halfLife, unsigned seed) {
    Wave wave = Wave::Silence(seconds);
    std::minstd_rand random(seed);
    // Eleven partials. For a lowest tone of 330, the one at i = 2 falls between 680 and 812 hertz.
    // Higher ones are weaker and die sooner: at i = 4 the half-life is halved.
    for (int i = 0; i < 11; ++i) {
        const float hertz =
            lowest * (1 + 0.53f * static_cast<float>(i) + 0.4f * static_cast<float>(random() % 1000) / 1000);
        wave.Add(Wave::Tone(Wave::Sine, seconds, {{0, hertz * 1.03f}, {0.08f, hertz}})
                     .Strike(0.001f, halfLife / (1 + 0.25f * static_cast<float>(i))),
            1.0f / (1.5f + static_cast<float>(i)));
    }
    return wave;
}

// Sirens come out of a horn loudspeaker
ClipPtr SirenClip(float seconds, const Curve &hertz) {
    // The curve must span all the seconds and end on the pitch it began with, or the repeating
    // siren would jump.
    return Wave::LoopTone(Wave::Square, seconds, hertz)
        .Add(Wave::LoopTone(Wave::Saw, seconds, hertz), 0.5f)
        .LowPass(3600)
        .HighPass(420)
        .BandPass(1500, 0.35f)
        .Clip(0.25f);
}

}

// Each count of firings is a multiple of its cylinders, such as 120 for 8, so the order of strong
// and weak ones carries on when the clip repeats.
static const std::map<EngineSound, EngineVoice> Burning{
    {EngineSound::Small, {132, {1, 0.72f, 0.92f, 0.66f}, 480, 1500, 4200, 1.6f}},
    {EngineSound::Strong, {120, {1, 0.55f, 0.92f, 0.70f, 0.60f, 1, 0.66f, 0.85f}, 330, 950, 3000, 2.2f}},
    {EngineSound::Diesel, {96, {1, 0.64f, 0.88f, 0.72f, 0.95f, 0.62f}, 290, 1250, 3600, 2, 0.7f}},
    {EngineSound::Motorcycle, {168, {1, 0.62f}, 600, 1900, 4800, 2}},
};

static ClipPtr MakeEngineSound(EngineSound kind) {
    switch (kind) {
    default:
        return MakeEngine(Burning.at(kind));
    case EngineSound::Electric:
        // Whole hertz fit a clip of one second without a break. The third tone is 5 hertz short of
        // three times the first, which makes them beat.
        return Wave::LoopTone(Wave::Sine, 1, 620)
            .Add(Wave::LoopTone(Wave::Sine, 1, 1240), 0.35f)
            .Add(Wave::LoopTone(Wave::Triangle, 1, 1855), 0.22f)
            .Multiply(Wave::LoopTone(Wave::Sine, 1, 31).Gain(0.15f).Raise(1))
            .Add(Wave::Noise(1, 5).Loop().BandPass(900, 0.6f), 0.5f)
            .ClipAsLoudAs(-15);
    case EngineSound::Helicopter:
        return MakeRotor();
    }
}

static ClipPtr MakeClatterOf(EngineSound kind) { return MakeClatter(Burning.at(kind)); }

ClipPtr VehicleSounds::Engine(EngineSound kind) { return Beside<MakeEngineSound>(kind); }
// MakeClatterOf looks the kind up with at, which throws for one that is not listed. Electric and
// helicopter therefore get null, which callers must expect.
ClipPtr VehicleSounds::Clatter(EngineSound kind) {
    return Burning.contains(kind) ? Beside<MakeClatterOf>(kind) : nullptr;
}

ClipPtr VehicleSounds::Tyres() {
    static const ClipPtr clip = Beside([] {
        constexpr float Seconds = 3;
        return Wave::Noise(Seconds, 12)
            .Loop()
            .BandPass(820, 0.5f)
            .Add(Wave::Noise(Seconds, 13).Loop().BandPass(2100, 0.6f), 0.35f)
            .Gain(Curve::Wandering(Seconds, 0.23f, 0.8f, 1, 14))
            .ClipAsLoudAs(-21);
    });
    return clip;
}

ClipPtr VehicleSounds::Skid() {
    static const ClipPtr clip = Beside([] {
        constexpr float Seconds = 1.5f;
        // Rubber that sticks and lets go: a few unsteady tones that rub against each other
        Wave squeal = Wave::Silence(Seconds).Loop();
        // Sways of 18, 25, 32 and 39 hertz keep the tones from moving together. The first goes
        // from 742 to 760, down to 724 and back to 742, where the loop closes.
        const float tones[] = {742, 813, 1126, 1508};
        for (int i = 0; i < 4; ++i) {
            const float at = tones[i], sway = 18.0f + 7.0f * static_cast<float>(i);
            squeal.Add(Wave::LoopTone(Wave::Saw, Seconds,
                           {{0, at}, {0.31f, at + sway}, {0.62f, at - sway}, {1.04f, at + sway * 0.6f}, {Seconds, at}}),
                0.5f / (1 + 0.5f * static_cast<float>(i)));
        }
        squeal.BandPass(1150, 0.9f).Multiply(Wave::Noise(Seconds, 4).Loop().LowPass(45).Gain(5).Raise(1));
        return squeal.Gain(1 / squeal.Peak())
            .Add(Wave::Noise(Seconds, 6).Loop().BandPass(1700, 0.8f), 0.45f)
            .Drive(1.3f)
            .HighPass(200)
            .ClipAsLoudAs(-23); // of one wheel
    });
    return clip;
}

static ClipPtr MakeCrash(CrashSound kind) {
    // Counts on the order of CrashSound: Light is 0, Hard 1, Heavy 2. That gives 0.5, 1.05 and 1.6
    // seconds and a thump settling at 95, 75 and 55 hertz.
    const int strength = static_cast<int>(kind);
    const float seconds = 0.5f + 0.55f * static_cast<float>(strength),
                deep = 95.0f - 20.0f * static_cast<float>(strength);
    Wave crash = Wave::Tone(Wave::Sine, seconds, {{0, deep * 2.4f}, {0.06f, deep}, {seconds, deep * 0.7f}})
                     .Strike(0.001f, 0.07f + 0.04f * static_cast<float>(strength))
                     .Gain(1.2f);
    crash.Add(Wave::Noise(seconds, 21)
                  .LowPass({{0, 5500}, {0.10f, 1400}, {seconds, 300}})
                  .Strike(0.001f, 0.045f + 0.035f * static_cast<float>(strength)),
        1.3f);
    crash.Add(
        Metal(seconds, 330.0f - 70.0f * static_cast<float>(strength), 0.07f + 0.05f * static_cast<float>(strength), 5),
        0.55f, 0.004f);
    if (kind != CrashSound::Light)
        crash
            .Add(Tinkle(seconds, {{0, 420}, {seconds * 0.25f, 130}, {seconds, 12}}, {2600, 9000, 0.02f}, 31), 0.2f,
                0.05f)
            .Add(Metal(seconds * 0.6f, 520, 0.06f, 9), 0.3f, 0.19f); // and what falls off
    // A second blow 0.16 s after the first, then more metal at 0.42 s.
    if (kind == CrashSound::Heavy)
        crash.Add(Wave::Noise(0.5f, 23).BandPass(480, 1).Strike(0.01f, 0.09f), 1.2f, 0.16f)
            .Add(Metal(0.7f, 210, 0.10f, 17), 0.4f, 0.42f);
    return crash.Drive(1.5f).ClipAsLoudAs(-16 + 2.5f * static_cast<float>(strength));
}

ClipPtr VehicleSounds::Crash(CrashSound kind) { return Beside<MakeCrash>(kind); }

ClipPtr VehicleSounds::Wail() {
    static const ClipPtr clip = Beside([] {
        return SirenClip(4.4f, {{0, 620}, {0.6f, 1050}, {1.5f, 1420}, {2.0f, 1450}, {3.2f, 980}, {4.4f, 620}});
    });
    return clip;
}

ClipPtr VehicleSounds::Yelp() {
    static const ClipPtr clip = Beside([] { return SirenClip(0.34f, {{0, 640}, {0.17f, 1460}, {0.34f, 640}}); });
    return clip;
}

ClipPtr VehicleSounds::Priority() {
    static const ClipPtr clip = Beside([] { return SirenClip(0.11f, {{0, 780}, {0.055f, 1560}, {0.11f, 780}}); });
    return clip;
}

ClipPtr VehicleSounds::TwoTone() {
    static const ClipPtr clip = Beside([] {
        return SirenClip(1.24f, {{0, 470}, {0.60f, 470}, {0.62f, 630}, {1.22f, 630}, {1.24f, 470}});
    });
    return clip;
}

ClipPtr VehicleSounds::WarningBeep() {
    static const ClipPtr clip = Beside([] {
        // Silence added from 0.16 s on lengthens the clip to 0.4 s, so it beeps 2.5 times a second
        // when repeated.
        return Wave::Tone(Wave::Square, 0.16f, 1850)
            .LowPass(4200)
            .Fade(0.004f, 0.01f)
            .Add(Wave::Silence(0.24f), 1, 0.16f)
            .ClipAsLoudAs(-18);
    });
    return clip;
}

}
