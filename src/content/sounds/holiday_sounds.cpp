/*
 * Makes the sounds of Halloween, Christmas and fireworks from noise, tones, rings and a synthetic
 * voice. The helpers at the top supply wind, bells, snow and explosions, which the methods layer
 * at set times, often add an echo to with Room, and bring to a fixed loudness at the end. Most
 * clips live in local statics and are made once; the bursts go through Beside with their kind
 * instead. Repeating sounds are built on looped waves and timed so that the rhythm carries on over
 * the seam.
 */
#include "content/sounds/holiday_sounds.h"

#include "content/sounds/noises.h"
#include "content/sounds/speech.h"

namespace content {

namespace {

// One throat for the breathing, the screams and the shrieks, so a change here is heard in all
// three.
constexpr Speaker Reaper{62, 0.78f};

// Pitch and loudness wander on different seeds, so a gust can be high and weak or low and strong.
// It uses seed and seed + 1; two winds laid together need seeds at least 2 apart to differ
// throughout.
Wave Wind(float seconds, float lowest, float highest, unsigned seed) {
    return Wave::Noise(seconds, seed)
        .Loop()
        .BandPass(Curve::Wandering(seconds, 0.9f, lowest, highest, seed), 5)
        .Gain(Curve::Wandering(seconds, 0.7f, 0.25f, 1, seed + 1));
}

Wave Jingle(unsigned seed) {
    Wave bells = Tinkle(0.05f, 330, {4300, 9200, 0.035f}, seed);
    // Bringing the peak to 1 first keeps the strike at the same share of the sound for every seed.
    return bells.Gain(1 / bells.Peak()).Add(Hit(7200, 0.008f, seed, 0.8f), 0.25f);
}

// The seed picks the noise and also one of four pitches: vary is 0.90, 0.96, 1.02 or 1.08 by the
// remainder of seed / 4.
Wave SnowStep(unsigned seed) {
    // The crust breaks grain by grain while the foot sinks
    const float vary = 0.9f + 0.06f * static_cast<float>(seed % 4);
    Wave snow =
        Wave::Crackle(0.26f, {{0, 500}, {0.06f, 2400}, {0.2f, 1500}, {0.26f, 200}}, seed).BandPass(2300 * vary, 0.7f);
    // The two humps are heel and toe of one step. C++17 runs the first Gain before it works out
    // the argument of the second, so the peak is measured on the shaped wave.
    snow.Gain({{0, 0.2f}, {0.05f, 1}, {0.13f, 0.6f}, {0.18f, 0.8f}, {0.26f, 0}}).Gain(1 / snow.Peak());
    Wave squeak = Wave::Pulses(0.16f, {{0, 210 * vary}, {0.16f, 330 * vary}}, 0.7f, seed)
                      .BandPass(1250 * vary, 4)
                      .Fade(0.03f, 0.06f);
    // Dividing by its own peak puts the squeak at 0.28 against the crust's 1, whatever the seed.
    return snow.Add(squeak, 0.7f / squeak.Peak() * 0.4f, 0.05f).Add(Hit(420, 0.016f, seed + 1), 0.35f, 0.02f);
}

/// What a far explosion is: pressure first, then the boom, and the dark rest of it.
Wave Blast(float deep, float sharp, float halfLife, unsigned seed) {
    // Deep sets the pitch of the thump, sharp the strength of the first crack, and halfLife the
    // length of thump and rumble: 0.12 gives a rumble of 0.96 s. Drive comes last so that the
    // layers distort together as one bang.
    return Hit(2800, 0.006f, seed, 0.4f)
        .Gain(sharp * 2)
        .Add(Hit(620, 0.035f, seed + 1, 0.35f), 3.2f)
        .Add(Thump(deep * 1.3f, halfLife * 0.6f), 0.6f)
        .Add(Wave::Noise(halfLife * 8, seed + 2)
                 .BandPass({{0, 900}, {halfLife * 8, 260}}, 0.4f)
                 .Strike(0.004f, halfLife),
            1.8f)
        .Drive(1.8f);
}

}

ClipPtr HolidaySounds::ReaperBreathes() {
    static const ClipPtr made = Beside([] {
        constexpr float Seconds = 4.2f;
        // One breath runs from 0.1 to 1.6 s and the other from 1.9 to 3.9 s. The pause between
        // them is 0.3 s, and the one across the seam 0.4 s.
        Wave breath = Wave::Silence(Seconds).Loop();
        const auto draw = [](float seconds, float from, float to, unsigned seed) {
            const Wave air = Wave::Noise(seconds, seed);
            // The filters change the wave they are called on, so each band starts from its own
            // copy of the same air.
            Wave mouth = Wave(air).BandPass({{0, from}, {seconds, to}}, 4);
            mouth.Add(Wave(air).BandPass({{0, from * 2.3f}, {seconds, to * 2.1f}}, 6), 0.8f)
                .Add(Wave(air).BandPass(3100, 3), 0.25f);
            // Phlegm rattles in it
            return mouth
                .Multiply(Wave::Pulses(seconds, Curve::Wandering(seconds, 0.1f, 19, 34, seed), 1, seed)
                              .LowPass(220)
                              .Gain(3)
                              .Raise(1))
                .Gain({{0, 0}, {seconds * 0.45f, 1}, {seconds * 0.8f, 0.7f}, {seconds, 0}});
        };
        // The first breath rises in pitch and is drawn in, the second falls and is let out. The
        // throat joins 0.1 s into the second.
        breath.Add(draw(1.5f, 480, 820, 3), 0.8f, 0.1f).Add(draw(2.0f, 700, 330, 5), 1, 1.9f);
        Wave throat = Speak(Reaper, 0.9f, {{Start::Voice, Uh, Oo, 1.5f, {0.75f, 0.62f, 0.5f}}}, 7);
        return breath.Add(throat, 0.16f, 2.0f).ClipAsLoudAs(-22);
    });
    return made;
}

// Fills the caller's list on the first call and adds nothing later, since it counts on from the
// size. The takes get lengths of 1, 1.12 and 1.24 and seeds 3, 10 and 17. Each recipe holds copies
// of take and scream, so it doesn't depend on the loop's variable.
static const std::vector<ClipPtr> &ThreeTakes(std::vector<ClipPtr> &made, Wave (*scream)(float, unsigned)) {
    for (unsigned take = static_cast<unsigned>(made.size()); take < 3; ++take)
        made.push_back(Beside([=] {
            return scream(1 + 0.12f * static_cast<float>(take), 3 + take * 7).Room(1.2f, 0.5f).ClipAsLoudAs(-11);
        }));
    return made;
}

const std::vector<ClipPtr> &HolidaySounds::ReaperScreams() {
    static std::vector<ClipPtr> made;
    return ThreeTakes(made, [](float longer, unsigned seed) { // a roar and a woman's scream from one throat
        // The middle number of this voice grows with the take while that of the other shrinks: 3.0
        // and 4.6 in the first take, but 3.72 and 3.71 in the third. The takes thus differ in more
        // than length.
        Wave scream = Speak(Reaper, 1, {{Start::Breath, Uh, Ah, 1.3f * longer, {1.6f, 3.0f * longer, 1.2f}}}, seed);
        scream.Add(
            Speak({150, 0.9f}, 1, {{Start::Breath, Eh, Ah, 1.25f * longer, {3.2f, 4.6f / longer, 2.2f}}}, seed + 2),
            0.7f);
        // Swings the loudness between 0.5 and 1.5 about 47 times a second, faster in longer takes,
        // which makes the voice hoarse. The length is asked for only now, when both voices are in.
        return scream.Multiply(Wave::Tone(Wave::Sine, scream.Seconds(), 47 * longer).Gain(0.5f).Raise(1)).Drive(1.6f);
    });
}

const std::vector<ClipPtr> &HolidaySounds::ReaperShrieks() {
    static std::vector<ClipPtr> made;
    return ThreeTakes(made, [](float longer, unsigned seed) { // breaks upwards
        const float seconds = 0.95f * longer;
        // The three voices use seed, seed + 3 and seed + 6. With the takes 7 apart, no two voices
        // share a seed.
        Wave shriek = Speak({240, 1.05f}, 1, {{Start::Voice, Eh, Ee, seconds, {2.4f, 5.4f / longer, 4.2f}}}, seed);
        shriek.Add(
            Speak({251, 1.2f}, 1, {{Start::Voice, Ah, Eh, seconds, {2.6f, 6.1f / longer, 3.2f}}}, seed + 3), 0.7f);
        shriek.Add(Speak(Reaper, 1, {{Start::Voice, Ah, Uh, seconds, {2.2f, 2.6f, 1.0f}}}, seed + 6), 0.5f);
        return shriek.Multiply(Wave::Tone(Wave::Sine, shriek.Seconds(), 71).Gain(0.45f).Raise(1)).Drive(1.6f);
    });
}

ClipPtr HolidaySounds::ScytheSwings() {
    static const ClipPtr made = Beside([] {
        // Pitch and loudness both peak at 0.2 s, when the blade passes. The steel fades in from
        // 0.13 to 0.18 s, so it sings without sounding struck.
        return Rub(0.42f, {{0, 380}, {0.2f, 1900}, {0.42f, 500}}, 1)
            .Gain({{0, 0}, {0.2f, 1.3f}, {0.42f, 0}})
            .Add(Ring({{2730, 0.08f}, {4390, 0.06f, 0.7f}, {6810, 0.04f, 0.5f}}).Fade(0.05f, 0), 0.06f, 0.13f)
            .ClipAsLoudAs(-18);
    });
    return made;
}

ClipPtr HolidaySounds::ScytheHits() {
    static const ClipPtr made = Beside([] {
        // Steel lands first and the body answers 0.008 s later. The ring is added after Drive and
        // so stays undistorted.
        return Hit(3900, 0.012f, 1, 0.6f)
            .Add(Hit(700, 0.03f, 2, 0.6f), 2, 0.008f)
            .Add(Thump(82, 0.05f), 1.1f, 0.008f)
            .Add(Wave::Crackle(0.2f, {{0, 1400}, {0.2f, 0}}, 3).BandPass(1300, 1), 2, 0.02f)
            .Drive(1.4f)
            .Add(Ring({{1910, 0.09f}, {3120, 0.08f, 0.8f}, {5230, 0.05f, 0.5f}}), 0.18f)
            .Room(0.5f, 0.3f)
            .ClipAsLoudAs(-14);
    });
    return made;
}

ClipPtr HolidaySounds::Mist() {
    static const ClipPtr made = Beside([] {
        constexpr float Seconds = 7;
        Wave mist = Wind(Seconds, 500, 900, 1);
        mist.Add(Wind(Seconds, 1500, 2900, 4), 0.6f).Add(Wave::Noise(Seconds, 7).Loop().BandPass(5200, 0.5f), 0.05f);
        // Somebody whispers in it
        Wave whisper = Speak({110, 1.05f}, 0.1f,
            {{Start::Breath, Uh, Oo, 0.01f, {1, 1, 1}}, {Start::Breath, Eh, Ee, 0.01f, {1, 1, 1}, 1, 0.1f},
                {Start::Breath, Ah, Oo, 0.01f, {1, 1, 1}, 1, 0.2f}},
            3)
                           .HighPass(700);
        // The whisper is spoken once and used twice, 3.4 s apart, and 3.6 s pass over the seam
        // before it returns.
        return mist.Add(whisper, 0.25f, 1.2f).Add(whisper, 0.2f, 4.6f).Room(1, 0.4f).ClipAsLoudAs(-25);
    });
    return made;
}

ClipPtr HolidaySounds::CandyFound() {
    static const ClipPtr made = Beside([] { // paper, and a musical box slightly out of tune
        Wave candy = Wave::Crackle(0.22f, 700, 2).BandPass(4300, 0.9f).Gain(1.4f);
        const float tune[] = {81, 84, 87, 93};
        // All four notes are off by the same 0.15, so they agree with each other. They start 0.09
        // s apart, the first while the paper still rustles.
        for (int i = 0; i < 4; ++i)
            candy.Add(Chime(tune[i] + 0.15f, 1.3f), 0.6f, 0.14f + 0.09f * static_cast<float>(i));
        return candy.Room(0.4f, 0.25f).ClipAsLoudAs(-20);
    });
    return made;
}

ClipPtr HolidaySounds::Ghost() {
    static const ClipPtr made = Beside([] {
        std::vector<Vec2> wail;
        // The pitch is sampled every 0.02 s. A sine of 36 radians a second shakes it nearly six
        // times a second by 3.5 percent, about 27 Hz either way at the top of 760 Hz.
        for (float time = 0; time < 2.6f; time += 0.02f) // "Hoo-oo", and the voice shakes
            wail.emplace_back(time,
                Curve({{0, 420}, {0.7f, 760}, {1.3f, 640}, {2.6f, 380}}).At(time) * (1 + 0.035f * std::sin(time * 36)));
        // Both tones follow the same curve, so they shake together and are heard as one voice.
        Wave ghost = Wave::Tone(Wave::Triangle, 2.6f, Curve(wail))
                         .Add(Wave::Tone(Wave::Saw, 2.6f, Curve(wail)).LowPass(1800), 0.25f);
        return ghost.Add(Wave::Noise(2.6f, 2).BandPass(900, 3), 0.25f)
            .Gain({{0, 0}, {0.6f, 1}, {1.6f, 0.8f}, {2.6f, 0}})
            .Room(1.4f, 0.6f)
            .ClipAsLoudAs(-20);
    });
    return made;
}

ClipPtr HolidaySounds::WitchLaughs() {
    static const ClipPtr made = Beside([] {
        std::vector<Syllable> laugh;
        for (int i = 0; i < 9; ++i) {
            // Two rising cries of 1.7 and 2.3 lead in, then the laugh steps down from 2.23 to
            // 1.27.
            const float high = i < 2 ? 1.7f + 0.6f * static_cast<float>(i) : 2.55f - 0.16f * static_cast<float>(i);
            // Vowels alternate, each syllable is weaker than the last, down to 0.6, and the ninth
            // is held for 0.3 s.
            laugh.push_back({Start::Breath, Eh, i % 2 ? Ah : Eh, i == 8 ? 0.3f : 0.085f,
                {high * 1.12f, high, high * 0.86f}, 1 - 0.05f * static_cast<float>(i)});
        }
        return Speak({225, 1.28f}, 0.85f, laugh, 4).Room(0.9f, 0.35f).ClipAsLoudAs(-15);
    });
    return made;
}

ClipPtr HolidaySounds::HauntedHouse() {
    static const ClipPtr made = Beside([] {
        constexpr float Seconds = 13;
        Wave house = Wind(Seconds, 240, 620, 2);
        house.Add(Wind(Seconds, 700, 1300, 6), 0.4f);
        // 55 and 58.3 Hz lie about a semitone apart and grate against each other some three times
        // a second. The two tones above 200 Hz are kept weaker.
        for (const float hertz : {55.0f, 58.3f, 110.3f, 233.0f, 329.6f})
            house.Add(Wave::LoopTone(Wave::Triangle, Seconds, hertz), hertz > 200 ? 0.02f : 0.05f);
        Wave creak = Creak(1.1f, {{0, 35}, {0.5f, 85}, {1.1f, 45}}, 520, 3);
        // The same creak peaks at 0.12 and later at 0.07, as if farther off. The gaps of 6.2 and
        // 6.8 s differ, so the repeat is less plain.
        house.Add(creak, 0.12f / creak.Peak(), 3.2f).Add(creak, 0.07f / creak.Peak(), 9.4f);
        return house.Room(1.2f, 0.5f).ClipAsLoudAs(-27);
    });
    return made;
}

ClipPtr HolidaySounds::SleighBells() {
    static const ClipPtr made = Beside([] {
        Wave bells = Wave::Silence(2.4f).Loop();
        // Eight beats of 0.3 s fill the 2.4 s exactly, so the trot goes on evenly over the seam.
        // Strong and weak beats alternate, a soft jingle falls halfway between, and no seed is
        // used twice.
        for (unsigned i = 0; i < 8; ++i) // at a trot
            bells.Add(Jingle(i * 3 + 1), i % 2 ? 0.6f : 1, 0.3f * static_cast<float>(i))
                .Add(Jingle(i * 3 + 2), 0.35f, 0.3f * static_cast<float>(i) + 0.15f);
        return bells.ClipAsLoudAs(-24);
    });
    return made;
}

ClipPtr HolidaySounds::ChurchBells() {
    static const ClipPtr made = Beside([] {
        // Hum, prime, minor third, fifth and octave make a bell
        const auto toll = [](float note) {
            const float hertz = Hertz(note);
            // Each partial is a multiple of the note, so the bell keeps its character at any
            // pitch. The lowest, at half the note, is given the longest ring.
            return Ring({{hertz * 0.5f, 0.7f, 0.5f}, {hertz, 0.35f, 0.8f}, {hertz * 1.19f, 0.4f, 0.8f},
                            {hertz * 1.5f, 0.22f, 0.4f}, {hertz * 2, 0.35f}, {hertz * 2.67f, 0.15f, 0.5f},
                            {hertz * 4.1f, 0.08f, 0.4f}})
                .Add(Hit(2600, 0.008f, 1), 0.8f);
        };
        Wave peal = Wave::Silence(4.8f).Loop();
        const float order[] = {74, 72, 69, 67, 74, 69, 72, 67};
        // The last toll falls at 4.2 s, one beat of 0.6 s before the loop's end, so the first
        // follows it in time.
        for (int i = 0; i < 8; ++i)
            peal.Add(toll(order[i]), 0.6f, 0.6f * static_cast<float>(i));
        return peal.Room(1.2f, 0.3f).ClipAsLoudAs(-20);
    });
    return made;
}

const std::vector<ClipPtr> &HolidaySounds::SnowSteps() {
    // The seeds leave the remainders 1, 2, 3 and 0 by 4, so each step gets a pitch of its own.
    // Seeds 4 apart would all share one.
    static const std::vector<ClipPtr> made{Beside([] { return SnowStep(1).ClipAsLoudAs(-27); }),
        Beside([] { return SnowStep(6).ClipAsLoudAs(-27); }), Beside([] { return SnowStep(11).ClipAsLoudAs(-27); }),
        Beside([] { return SnowStep(16).ClipAsLoudAs(-27); })};
    return made;
}

const std::vector<ClipPtr> &HolidaySounds::RocketStarts() {
    static const ClipPtr mortar = Beside([] {
        return Thump(95, 0.05f)
            .Add(Hit(600, 0.025f, 1, 0.5f), 1.8f)
            .Drive(1.5f)
            .Add(Rub(1.3f, {{0, 2600}, {1.3f, 1300}}, 2), 0.22f, 0.03f)
            .ClipAsLoudAs(-17);
    });
    static const ClipPtr whistle = Beside([] { // on its way up
        // The whistle lasts from 0.08 to 1.88 s, just inside the hiss of 1.9 s. Slow noise moved
        // up around 1 makes it flutter.
        return Wave::Noise(1.9f, 3)
            .BandPass(3000, 0.5f)
            .Gain({{0, 0.8f}, {0.15f, 0.2f}, {1.9f, 0.02f}})
            .Add(Wave::Tone(Wave::Saw, 1.8f, {{0, 1300}, {0.5f, 2300}, {1.8f, 3100}})
                     .Multiply(Wave::Noise(1.8f, 4).LowPass(60).Gain(5).Raise(1))
                     .Gain({{0, 0}, {0.12f, 1}, {1, 0.7f}, {1.8f, 0}}),
                0.6f, 0.08f)
            .ClipAsLoudAs(-17);
    });
    // Not takes of one sound: first the shot from the ground, then the flight.
    static const std::vector<ClipPtr> made{mortar, whistle};
    return made;
}

// Gives null for a value outside the three kinds. A new kind needs a case of its own here.
static ClipPtr MakeBurst(Burst kind) {
    switch (kind) {
    case Burst::Boom:
        return Blast(58, 0.6f, 0.12f, 1).Room(0.45f, 0.4f).Fade(0, 0.3f).ClipAsLoudAs(-11);
    case Burst::Bang: // white, without stars
        return Blast(92, 1.8f, 0.05f, 5)
            .Add(Blast(80, 1, 0.04f, 8), 0.35f, 0.19f)
            .Room(0.5f, 0.3f)
            .Fade(0, 0.2f)
            .ClipAsLoudAs(-9);
    case Burst::Willow: // golden rain hisses down
        return Blast(66, 0.5f, 0.09f, 11)
            .Add(Wave::Noise(1.35f, 12)
                     .BandPass({{0, 5200}, {1.35f, 3200}}, 0.6f)
                     .Gain({{0, 0}, {0.2f, 0.5f}, {1.35f, 0}}),
                0.5f, 0.08f)
            .Add(Wave::Crackle(1.3f, {{0, 30}, {0.4f, 420}, {1.3f, 40}}, 13).BandPass(4200, 0.8f), 1.2f, 0.1f)
            .Fade(0, 0.2f)
            .ClipAsLoudAs(-13);
    }
    return nullptr;
}

// No static here, because the clip depends on the kind; Beside gets the function as template
// argument and the kind as a plain one.
ClipPtr HolidaySounds::RocketBursts(Burst kind) { return Beside<MakeBurst>(kind); }

ClipPtr HolidaySounds::RocketCrackles() {
    static const ClipPtr made = Beside([] {
        Wave sky = Wave::Silence(1.2f);
        const Curve when = Curve::Wandering(1.2f, 0.01f, 0, 1, 5), strength = Curve::Wandering(1.2f, 0.01f, 0.1f, 1, 8);
        // Time is cut into 115 slots of 0.01 s, and a slot cracks if its random value falls below
        // 0.75 of the density. That limit climbs from 0 to about 0.7 within 0.15 s and sinks to
        // 0.25 by the end.
        for (unsigned i = 0; i < 115; ++i) {
            const float at = 0.01f * static_cast<float>(i), dense = at < 0.15f ? at / 0.15f : 1 - 0.7f * at / 1.2f;
            if (when.At(at) < dense * 0.75f)
                sky.Add(Hit(2300 + 1900 * strength.At(at), 0.0035f, i + 1, 0.6f), strength.At(at),
                    at + 0.008f * when.At(at));
        }
        return sky.Room(0.2f, 0.2f).ClipAsLoudAs(-14);
    });
    return made;
}

ClipPtr HolidaySounds::RocketEcho() {
    static const ClipPtr made = Beside([] {
        constexpr float Seconds = 3.4f;
        Wave echo = Wave::Noise(Seconds, 1)
                        .BandPass({{0, 620}, {Seconds, 260}}, 0.5f)
                        .Gain(Curve::Wandering(Seconds, 0.11f, 0.1f, 1, 4))
                        .Strike(0.09f, 0.5f);
        const float walls[][2] = {{0.02f, 1}, {0.37f, 0.7f}, {0.85f, 0.45f}};
        // One and the same thud comes back from three walls, at gains of 1.6, 1.12 and 0.72. Its
        // soft start keeps it from sounding like a new shot.
        for (const auto &[at, gain] : walls)
            echo.Add(Hit(480, 0.06f, 3, 0.4f).Fade(0.02f, 0), gain * 1.6f, at);
        return echo.Room(0.9f, 0.5f).Fade(0, 0.8f).ClipAsLoudAs(-19);
    });
    return made;
}

}
