/*
 * Builds the noises of the street and its surroundings from layers of tones, noise and knocks. A
 * layer is added with a gain and, if it comes later, a start time in seconds. The order of calls
 * matters, since a drive, filter or room works on what was added before it. Each sound ends in
 * ClipAsLoudAs, whose level sets it against the others. Apart from the horns, they are made on
 * first request and kept in statics, so later calls return the same clips.
 */
#include "content/sounds/street_sounds.h"

#include "content/sounds/noises.h"

#include <cmath>
#include <random>

namespace content {

namespace {

struct HornVoice {
    float low, high, seconds, bright; // hertz of its two discs, and of its trumpet
};

// The first pair of discs is driven together. A second pair, not driven, is narrowed to the
// trumpet's pitch and laid over it at more than twice the gain.
Wave Honk(const HornVoice &voice) {
    const auto disc = [&](float hertz) {
        // The pitch slides up in the first 30 ms, from 474 to 494 Hz for the small horn's low
        // disc. The horn must last longer than that, or the points fall out of order.
        return Wave::Tone(Wave::Saw, voice.seconds, {{0, hertz * 0.96f}, {0.03f, hertz}, {voice.seconds, hertz}});
    };
    return disc(voice.low)
        .Add(disc(voice.high))
        .Drive(2.5f)
        .HighPass(voice.low)
        .Add(disc(voice.high).Add(disc(voice.low)).BandPass(voice.bright, 2.5f), 2.2f)
        .LowPass(7000)
        .Fade(0.012f, 0.05f)
        .Room(0.25f, 0.15f);
}

Wave BreakWood(unsigned seed) {
    // It splits, then planks knock on the ground
    Wave wood = Hit(1500, 0.014f, seed, 0.4f).Gain(2.2f).Add(Thump(160, 0.02f), 0.5f);
    wood.Add(Wave::Crackle(0.3f, {{0, 900}, {0.3f, 0}}, seed).BandPass(2200, 0.8f), 3, 0.01f);
    const float knocks[] = {0.11f, 0.19f, 0.32f, 0.38f, 0.55f, 0.61f};
    for (unsigned i = 0; i < 6; ++i) {
        // Steps of 5 modulo 7 give the six knocks six different pitches: seed 2 yields 534, 340,
        // 825, 631, 437 and 922 Hz.
        const float tone = 340.0f + 97.0f * static_cast<float>((seed + i * 5) % 7);
        wood.Add(Ring({{tone, 0.010f}, {tone * 2.3f, 0.008f, 0.8f}, {tone * 3.9f, 0.005f, 0.6f}})
                     .Add(Hit(1900, 0.006f, seed + i, 0.5f), 1.2f),
            0.5f - 0.06f * static_cast<float>(i), knocks[i] + 0.007f * static_cast<float>(seed % 5));
    }
    return wood;
}

Wave BreakTin(unsigned seed) {
    // The seeds 2, 11 and 20 that Breaks hands in give 1.26, 1.39 and 1, so the three takes ring
    // at different pitches.
    const float size = 1 + 0.13f * static_cast<float>(seed % 4);
    // Bending moves four of the seven partials and leaves the others, so the timbre changes and
    // not just the pitch.
    const auto sheet = [&](float bent) {
        return Ring({{243 * size * bent, 0.05f}, {587 * size * bent, 0.07f, 0.9f}, {911 * size, 0.09f},
            {1423 * size * bent, 0.07f, 0.9f}, {2210 * size, 0.06f, 0.8f}, {3170 * size * bent, 0.04f, 0.7f},
            {4630 * size, 0.03f, 0.5f}});
    };
    Wave tin = Hit(1700, 0.014f, seed, 0.4f).Gain(2).Add(sheet(1), 0.6f).Drive(1.5f);
    // It rolls away, bump after bump
    float bent = 1;
    // Each bump flips the bend between 1.05 and 1, and comes sooner and softer than the last. The
    // shrinking pauses add up to a limit of 0.16 + 0.19 / 0.18 = 1.22 s; were that below 1.1, the
    // loop would never end.
    for (float at = 0.16f, pause = 0.19f, gain = 0.5f; at < 1.1f; at += pause, pause *= 0.82f, gain *= 0.78f)
        tin.Add(sheet(bent = 2.05f - bent).Add(Hit(2300, 0.005f, seed + 3), 1.2f), gain * 0.7f, at);
    return tin;
}

Wave BreakGlass(unsigned seed) {
    // The curve for the tinkling peaks at once and again at 0.28 s: the pane bursts, then its
    // pieces land.
    return Hit(3300, 0.014f, seed, 0.4f)
        .Gain(2)
        .Add(Thump(160, 0.02f), 0.6f)
        .Drive(1.4f)
        .Add(Tinkle(1.1f, {{0, 420}, {0.1f, 120}, {0.28f, 260}, {0.5f, 50}, {1.1f, 3}}, {2100, 8600, 0.02f}, seed),
            0.6f, 0.01f);
}

/// Wind and water: noise that never stands still.
Wave Restless(float seconds, float step, const Curve &hertz, float narrowness, unsigned seed, float least = 0.35f) {
    // Loop comes before any filter or addition, as in the other repeating sounds here; keep that
    // order. The gain wanders between least and 1 on the next seed, so callers should space their
    // seeds by two or more.
    return Wave::Noise(seconds, seed)
        .Loop()
        .BandPass(hertz, narrowness)
        .Gain(Curve::Wandering(seconds, step, least, 1, seed + 1));
}

}

static ClipPtr MakeHorn(CarHorn kind) {
    // Every kind needs an entry, as at() throws for one that is missing.
    static const std::map<CarHorn, HornVoice> voices{{CarHorn::Small, {494, 587, 0.38f, 3100}},
        {CarHorn::Saloon, {392, 494, 0.7f, 2500}}, {CarHorn::Sports, {440, 554, 0.5f, 2900}},
        {CarHorn::Truck, {185, 233, 1.1f, 1300}}};
    return Honk(voices.at(kind)).ClipAsLoudAs(kind == CarHorn::Truck ? -11 : -13);
}

// No static is held here, as the clip depends on the kind; each call goes through Beside.
ClipPtr StreetSounds::Horn(CarHorn kind) { return Beside<MakeHorn>(kind); }

ClipPtr StreetSounds::CarDoorOpens() {
    static const ClipPtr made = Beside([] {
        return Click(1300, 1)
            .Add(Ring({{310, 0.014f}, {840, 0.012f, 0.6f}}), 0.7f)
            .Add(Click(2100, 2), 0.6f, 0.055f)
            .Add(Rub(0.35f, {{0, 500}, {0.35f, 900}}, 3), 0.18f, 0.08f)
            .Add(Creak(0.3f, {{0, 60}, {0.3f, 100}}, 620, 4), 0.05f, 0.1f)
            .ClipAsLoudAs(-23);
    });
    return made;
}

ClipPtr StreetSounds::CarDoorSlams() {
    static const ClipPtr made = Beside([] {
        // The rub of 90 ms leads into the blow, whose layers start together at about 80 ms; move
        // one and the others must follow. The latch joins after the drive, which leaves it
        // undistorted, but before the room, so it echoes with the rest.
        return Rub(0.09f, 700, 1)
            .Gain(0.3f)
            .Add(Thump(112, 0.022f), 0.8f, 0.08f)
            .Add(Hit(520, 0.02f, 2, 0.45f), 2.4f, 0.08f)
            .Add(Hit(2300, 0.006f, 3, 0.7f), 0.8f, 0.082f)
            .Add(Ring({{243, 0.028f}, {465, 0.022f, 0.8f}, {1010, 0.012f, 0.5f}}), 0.5f, 0.08f)
            .Drive(1.3f)
            .Add(Click(1500, 4), 0.5f, 0.115f) // the latch
            .Room(0.12f, 0.15f)
            .ClipAsLoudAs(-19);
    });
    return made;
}

ClipPtr StreetSounds::CrossingWait() {
    static const ClipPtr made = Beside([] {
        // The length of the silence is the beat: one tick every 1.2 s.
        return Wave::Silence(1.2f)
            .Loop()
            .Add(Ring({{880, 0.012f}, {1760, 0.006f, 0.5f}}).Add(Hit(2400, 0.002f, 1), 0.6f))
            .ClipAsLoudAs(-24);
    });
    return made;
}

ClipPtr StreetSounds::CrossingWalk() {
    static const ClipPtr made = Beside([] {
        // Ten times as fast as the waiting tick and pitched higher, so the two can be told apart
        // by ear.
        return Wave::Silence(0.12f)
            .Loop()
            .Add(Ring({{1150, 0.009f}, {2300, 0.006f, 0.6f}}).Add(Hit(3000, 0.002f, 1), 0.7f))
            .ClipAsLoudAs(-24);
    });
    return made;
}

const std::vector<ClipPtr> &StreetSounds::Breaks(Debris material) {
    static std::map<Debris, std::vector<ClipPtr>> made;
    // References into a std::map stay valid when other materials are added later, so the returned
    // list can be held on to.
    std::vector<ClipPtr> &clips = made[material];
    const auto make = material == Debris::Wood ? BreakWood : material == Debris::Tin ? BreakTin : BreakGlass;
    // Starts at the number already made, so only the first call for a material does any work.
    // Takes 0, 1 and 2 become seeds 2, 11 and 20.
    for (unsigned take = static_cast<unsigned>(clips.size()); take < 3; ++take)
        clips.push_back(Beside([=] { return make(2 + take * 9).ClipAsLoudAs(-14); }));
    return clips;
}

ClipPtr StreetSounds::CityAir() {
    static const ClipPtr made = BesideInStereo(0.31f, [] {
        constexpr float Seconds = 37, Least = 0.65f; // long and even enough that nobody learns its beat
        // Three bands, low, middle and high, each swell at their own pace, so their peaks seldom
        // meet.
        Wave air = Restless(Seconds, 1.7f, 230, 0.4f, 1, Least).Gain(1.6f);
        air.Add(Restless(Seconds, 1.1f, 850, 0.4f, 5, Least), 0.5f)
            .Add(Restless(Seconds, 2.3f, 3200, 0.5f, 9, Least), 0.07f);
        // Tyres pass a few streets away
        const float passes[][3] = {{0.5f, 3.6f, 1100}, {6.2f, 3.0f, 800}, {10.1f, 4.2f, 1300}, {17.4f, 3.3f, 950},
            {21.9f, 4.6f, 1200}, {29.6f, 3.8f, 850}};
        // Each pass rises to its full pitch halfway and sinks lower than it began: 770, 1100, then
        // 660 Hz for the first. The last is over at 33.4 s, before the loop ends.
        for (const auto &[at, length, hertz] : passes)
            air.Add(Rub(length, {{0, hertz * 0.7f}, {length * 0.5f, hertz}, {length, hertz * 0.6f}}, 11), 0.35f, at);
        return air.LowPass(1500).ClipAsLoudAs(-31); // or it would hiss like an empty tape
    });
    return made;
}

ClipPtr StreetSounds::Surf() {
    static const ClipPtr made = BesideInStereo(0.37f, [] {
        constexpr float Seconds = 16;
        Wave sea = Restless(Seconds, 1.3f, 420, 0.4f, 1).Gain(0.35f);
        // Start and strength. The gaps are 5.6 and 4.7 s, and 5.7 s across the seam. The last wave
        // runs on to 17.5 s, beyond the 16 s of the sea, which Restless has already put through
        // Loop.
        const float waves[][2] = {{0.3f, 1}, {5.9f, 0.7f}, {10.6f, 0.9f}};
        unsigned seed = 20;
        for (const auto &[at, strength] : waves) {
            // It rears up, breaks, and runs back hissing through the sand
            sea.Add(Wave::Noise(6.5f, ++seed)
                        .BandPass({{0, 260}, {1.6f, 420}, {2.1f, 1100}, {3.2f, 900}, {6.5f, 500}}, 0.35f)
                        .Gain({{0, 0}, {1.5f, 0.35f}, {2.0f, 1}, {2.7f, 0.75f}, {4.2f, 0.25f}, {6.5f, 0}}),
                strength, at);
            // The hiss sets in 1.9 s after the wave starts, just as the first layer reaches full
            // strength, and climbs in pitch while it dies away.
            sea.Add(Wave::Noise(5, ++seed)
                        .BandPass({{0, 3000}, {5, 5200}}, 0.5f)
                        .Gain({{0, 0}, {0.4f, 0.5f}, {1.6f, 0.4f}, {3, 0.2f}, {5, 0}}),
                strength * 0.6f, at + 1.9f);
        }
        return sea.ClipAsLoudAs(-26);
    });
    return made;
}

/// Sparrows that chatter, and a blackbird now and then.
ClipPtr StreetSounds::Birds() {
    static const ClipPtr made = BesideInStereo(4.3f, [] {
        constexpr float Seconds = 29;
        Wave trees = Wave::Silence(Seconds).Loop();
        // The fixed seed gives the same birds each time; adding or removing a draw changes all
        // that follow.
        std::minstd_rand random(5);
        const auto between = [&](float low, float high) {
            return Lerp(low, high, static_cast<float>(random()) / static_cast<float>(random.max()));
        };
        const auto whistle = [](float length, float from, float middle, float to) {
            return Wave::Tone(Wave::Sine, length, {{0, from}, {length * 0.4f, middle}, {length, to}})
                .Gain({{0, 0}, {length * 0.2f, 1}, {length * 0.7f, 0.8f}, {length, 0}});
        };
        // The last 3 s stay free of new phrases: the longest song, six notes of 0.26 s with gaps
        // of 0.12 s, takes 2.28 s and so ends within the loop.
        for (float at = 0.4f; at < Seconds - 3; at += between(1.1f, 3.4f)) {
            const bool sings = random() % 4 == 0;
            const float hertz = sings ? between(1900, 2500) : between(3300, 4700), near = between(0.25f, 1);
            float next = at;
            // One phrase in four is a blackbird's, six slower and lower notes that wander in
            // pitch. Sparrows get two to six short ones that dip and rise again, such as 5200,
            // 4000, 4600 Hz.
            for (int note = 0, notes = sings ? 6 : 2 + static_cast<int>(random() % 5); note < notes; ++note) {
                const float length = sings ? between(0.10f, 0.26f) : between(0.045f, 0.08f),
                            tone = between(0.8f, 1.25f);
                trees.Add(sings ? whistle(length, hertz * tone, hertz * tone * 1.06f, hertz * between(0.8f, 1.3f))
                                : whistle(length, hertz * 1.3f, hertz, hertz * 1.15f),
                    near, next);
                next += length + (sings ? between(0.02f, 0.12f) : between(0.06f, 0.15f));
            }
        }
        return trees.Room(0.5f, 0.35f).ClipAsLoudAs(-33);
    });
    return made;
}

ClipPtr StreetSounds::Crickets() {
    static const ClipPtr made = BesideInStereo(1.7f, [] {
        constexpr float Seconds = 6;
        Wave meadow = Wave::Silence(Seconds).Loop();
        // Pitch, chirps in one round, first chirp's delay and gain. The chirps must be whole
        // numbers, or the even beat would stumble at the seam.
        const float singers[][4] = {
            {4450, 13, 0.02f, 1}, {4820, 11, 0.3f, 0.55f}, {4180, 10, 0.13f, 0.35f}, {5300, 15, 0.21f, 0.25f}};
        for (const auto &[hertz, chirps, late, gain] : singers) {
            Wave chirp = Wave::Silence(0.1f);
            // Four scrapes of 17 ms start 23 ms apart and grow from 0.55 to 1. The last ends at 86
            // ms, inside the 0.1 s set aside.
            for (int scrape = 0; scrape < 4; ++scrape)
                chirp.Add(Wave::Tone(Wave::Triangle, 0.017f, {{0, hertz * 1.02f}, {0.017f, hertz * 0.97f}})
                              .Fade(0.006f, 0.009f),
                    0.55f + 0.15f * static_cast<float>(scrape), 0.023f * static_cast<float>(scrape));
            // Spreads the chirps evenly over the round: 13 in 6 s is one every 0.46 s. One in five
            // is softer, which breaks up the monotony.
            for (int i = 0; i < static_cast<int>(chirps); ++i)
                meadow.Add(chirp, gain * (i % 5 == 3 ? 0.8f : 1), late + Seconds * static_cast<float>(i) / chirps);
        }
        return meadow.Add(Wave::Noise(Seconds, 3).Loop().BandPass(5200, 1.5f), 0.012f).ClipAsLoudAs(-31);
    });
    return made;
}

}
