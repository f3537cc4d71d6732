/*
 * Synthesizes the sounds of a robbery: alarms, drill, consoles, vault, loot, explosive charge and
 * slot machine. Small recipes at the top, Beep, Drilling and Bundle, are shared by several clips.
 * Except for the alarms, each clip or list of takes sits in a function-local static, so it is set
 * up on the first call and shared afterwards. Clips meant to repeat are timed so that their steps
 * fill the loop exactly and their curves end where they began.
 */
#include "content/sounds/robbery_sounds.h"

#include "content/sounds/noises.h"

#include <cmath>

namespace content {

namespace {

Wave Beep(float hertz, float seconds) {
    // The filter takes the edge off the square wave but stays at or above 4500 hertz: a beep at
    // 2800 gets 8400, one at 311 gets 4500. The short fades prevent clicks at both ends.
    return Wave::Tone(Wave::Square, seconds, hertz).LowPass(std::max(hertz * 3, 4500.0f)).Fade(0.003f, 0.006f);
}

/// Drives a siren's horn: nothing deep comes out of it.
Wave &Loudspeaker(Wave &wave) { return wave.HighPass(450).LowPass(4500).BandPass(1900, 0.35f); }

/// The motor whines, the bit grinds in the steel. Repeats where speed and bite end as they began.
Wave Drilling(float seconds, const Curve &speed, const Curve &bite) {
    // Turns the relative speed into a pitch curve, one point every 20 ms; the loop runs a step
    // past the end so that the last moment is covered. With factor 190, speed 0.9 gives 171 hertz.
    // As all turning parts derive from one curve, they slide together.
    const auto turns = [&](float factor) {
        std::vector<Vec2> points;
        for (float time = 0; time < seconds + 0.02f; time += 0.02f)
            points.emplace_back(time, speed.At(time) * factor);
        return Curve(points);
    };
    Wave motor = Wave::LoopTone(Wave::Saw, seconds, turns(190)).BandPass(900, 0.4f);
    motor.Add(Wave::LoopTone(Wave::Square, seconds, turns(1140)).LowPass(5000), 0.14f)
        .Add(Wave::LoopTone(Wave::Saw, seconds, turns(1712)).LowPass(6000), 0.12f);
    // The noise is chopped 38 times a second at full speed, a fifth of the motor's 190, so the
    // grinding slows down with the motor.
    Wave grind = Wave::Noise(seconds, 3)
                     .Loop()
                     .BandPass(3100, 0.8f)
                     .Multiply(Wave::Pulses(seconds, turns(38), 0.6f, 4).Raise(0.5f));
    Wave squeal =
        Wave::LoopTone(Wave::Saw, seconds, Curve::Wandering(seconds, 0.07f, 2350, 2520, 5)).BandPass(2700, 0.8f);
    // The squeal pulses at half the rate of the grinding.
    squeal.Multiply(Wave::LoopTone(Wave::Sine, seconds, turns(19)).Gain(0.5f).Raise(0.6f));
    // Bite scales only grind and squeal. At 0 the motor still whines, as if the bit ran free.
    return motor.Gain(0.6f).Add(grind.Gain(1.6f).Add(squeal, 0.6f).Gain(bite)).Drive(1.4f);
}

// Uses four seeds in a row, starting with the one given; callers that want distinct takes must
// space theirs by at least 4.
Wave Bundle(unsigned seed) {
    // The flicks speed up from 70 to 170 a second and shape the paper noise. The bundle lands at
    // 0.19 s, just as they end.
    const Wave riffle = Wave::Pulses(0.2f, {{0, 70}, {0.2f, 170}}, 0.4f, seed).LowPass(900).Gain(-1).Raise(0.3f);
    Wave paper = Wave::Noise(0.2f, seed).BandPass(4200, 0.6f).Multiply(riffle).Fade(0.03f, 0.08f);
    return paper.Add(Hit(650, 0.022f, seed + 1), 1.1f, 0.19f)
        .Add(Hit(2400, 0.018f, seed + 2, 0.5f), 0.5f, 0.195f) // into the cloth
        .Add(Rub(0.22f, 1700, seed + 3), 0.25f, 0.22f);
}

}

// Each alarm fills a loop of its own. A value outside the listed kinds gives a null clip.
static ClipPtr MakeAlarm(Alarm kind) {
    switch (kind) {
    case Alarm::Bell: { // a hammer on a steel gong
        Wave bell = Wave::Silence(1).Loop();
        // Nineteen strokes spread evenly over one second, so the gap across the seam equals the
        // others. The remainder varies their strength in the order 0, 2, 4, 1, 3, between 0.85 and
        // 1, so that it doesn't sound like a machine.
        for (unsigned stroke = 0; stroke < 19; ++stroke) {
            const float at = static_cast<float>(stroke) / 19;
            bell.Add(Ring({{1180, 0.10f}, {1213, 0.09f, 0.7f}, {2790, 0.07f, 0.9f}, {4480, 0.05f, 0.7f},
                         {6350, 0.025f, 0.4f}}),
                    0.85f + 0.15f * static_cast<float>(stroke * 7 % 5) / 4, at)
                .Add(Hit(3600, 0.004f, stroke + 1), 1.2f, at);
        }
        return bell.ClipAsLoudAs(-13);
    }
    case Alarm::TwoTone: {
        // Pitch changes within 5 ms rather than at once, and ends at the 970 it began with, so the
        // seam isn't heard.
        Wave siren = Wave::LoopTone(Wave::Square, 1, {{0, 970}, {0.495f, 970}, {0.5f, 800}, {0.995f, 800}, {1, 970}});
        return Loudspeaker(siren).ClipAsLoudAs(-13);
    }
    case Alarm::Whoop: {
        // Two rises fit in one clip, each dropping back to 520 in 20 ms; the second drop ends at
        // the seam.
        Wave siren =
            Wave::LoopTone(Wave::Square, 1.7f, {{0, 520}, {0.83f, 1350}, {0.85f, 520}, {1.68f, 1350}, {1.7f, 520}});
        return Loudspeaker(siren).ClipAsLoudAs(-13);
    }
    case Alarm::Buzzer: {
        // Two tones 14 hertz apart beat against each other 14 times a second, which makes the
        // rasp. The added silence fills the clip up to one second, so repeats have a pause between
        // them.
        Wave buzzer = Wave::Tone(Wave::Saw, 0.62f, 233).Add(Wave::Tone(Wave::Saw, 0.62f, 247)).Drive(3);
        return Loudspeaker(buzzer).Fade(0.01f, 0.03f).Add(Wave::Silence(0.38f), 1, 0.62f).ClipAsLoudAs(-13);
    }
    }
    return nullptr;
}

ClipPtr RobberySounds::AlarmRings(Alarm kind) { return Beside<MakeAlarm>(kind); }

ClipPtr RobberySounds::DrillStarts() {
    // Until 0.6 s the bit turns without load; then it bites and the motor slows. Speed and bite
    // both end at 1, where Drills begins, and the end isn't faded, so the loop can follow without
    // a break.
    static const ClipPtr made = Beside([] {
        return Click(1700, 8)
            .Add(Drilling(1.3f, {{0, 0.15f}, {0.45f, 1.25f}, {0.6f, 1.2f}, {0.75f, 0.9f}, {1.3f, 1}},
                {{0, 0}, {0.6f, 0}, {0.66f, 2}, {0.9f, 1}, {1.3f, 1}})
                     .Fade(0.08f, 0))
            .ClipAsLoudAs(-16);
    });
    return made;
}

ClipPtr RobberySounds::Drills() {
    static const ClipPtr made = Beside([] {
        // Both curves start and end at 1, as a repeating clip needs. They move against each other:
        // where bite peaks at 1.6, speed is down to 0.9, like a motor under load.
        const Curve speed{{0, 1}, {0.7f, 0.94f}, {1.1f, 1.03f}, {1.8f, 0.9f}, {2.3f, 0.98f}, {3, 1}};
        const Curve bite{{0, 1}, {0.7f, 1.4f}, {1.1f, 0.7f}, {1.8f, 1.6f}, {2.3f, 1}, {3, 1}};
        return Drilling(3, speed, bite).ClipAsLoudAs(-16);
    });
    return made;
}

ClipPtr RobberySounds::DrillBreaksThrough() {
    static const ClipPtr made = Beside([] {
        // The bit labours at first, then bite drops to 0 within 40 ms and the freed motor races
        // from 0.75 to 1.35. The metal rings at 0.33 s, in the middle of that moment, and the
        // chips fall just after.
        return Wave::Silence(0)
            .Add(Drilling(1.7f, {{0, 0.95f}, {0.3f, 0.75f}, {0.42f, 1.35f}, {0.8f, 1.2f}, {1.7f, 0.05f}},
                {{0, 1}, {0.3f, 2.2f}, {0.34f, 0}, {1.7f, 0}}))
            .Gain({{0, 1}, {0.9f, 0.8f}, {1.7f, 0}})
            .Add(Ring({{430, 0.05f}, {1130, 0.07f, 0.7f}, {2260, 0.05f, 0.5f}}), 1.1f, 0.33f)
            .Add(Tinkle(0.5f, {{0, 60}, {0.5f, 0}}, {2500, 6000, 0.02f}, 9), 0.5f, 0.36f)
            .ClipAsLoudAs(-16);
    });
    return made;
}

ClipPtr RobberySounds::Hacking() {
    static const ClipPtr made = Beside([] {
        Wave console = Wave::LoopTone(Wave::Triangle, 3.2f, 118).BandPass(700, 0.3f).Gain(0.06f);
        // The upper limit of 7.99 matters: the value is cut to an index, and 8 would lie past the
        // end of the scale.
        const Curve tones = Curve::Wandering(3.2f, 0.08f, 0, 7.99f, 4), keys = Curve::Wandering(3.2f, 0.08f, 0, 1, 9);
        const float scale[] = {76, 79, 81, 84, 86, 88, 91, 96};
        // Forty steps of 0.08 s fill the 3.2 s. The two thresholds overlap, so each step has a
        // beep or a key click, and both between 0.3 and 0.6.
        for (int i = 0; i < 40; ++i) {
            const float at = 0.08f * static_cast<float>(i);
            if (keys.At(at) > 0.3f) console.Add(Beep(Hertz(scale[static_cast<int>(tones.At(at))]), 0.045f), 0.5f, at);
            if (keys.At(at) < 0.6f) console.Add(Click(2600, static_cast<unsigned>(i) + 1), 0.5f, at + 0.04f);
        }
        return console.ClipAsLoudAs(-24);
    });
    return made;
}

ClipPtr RobberySounds::Copying() {
    static const ClipPtr made = Beside([] {
        Wave console = Wave::Noise(2, 3)
                           .Loop()
                           .BandPass(1300, 0.7f)
                           .Gain(0.05f)
                           .Add(Wave::LoopTone(Wave::Saw, 2, 240).BandPass(1200, 0.5f), 0.08f);
        // Sixteen steps of 0.125 s fill the 2 s. Pitch changes on each fourth step and loudness on
        // each third, so the pattern doesn't settle into a plain beat. The beeps rise by two
        // notes: 84, 86, 88, 90.
        for (int step = 0; step < 16; ++step) { // the heads of the drive, and a rising scale of progress
            const float at = 0.125f * static_cast<float>(step);
            console.Add(
                Hit(step % 4 ? 1900 : 1300, 0.006f, static_cast<unsigned>(step) + 2, 2), step % 3 ? 0.35f : 0.6f, at);
            if (step % 4 == 0) console.Add(Beep(Hertz(84 + 2 * static_cast<float>(step / 4)), 0.07f), 0.4f, at);
        }
        return console.ClipAsLoudAs(-25);
    });
    return made;
}

ClipPtr RobberySounds::ConsoleDone() {
    static const ClipPtr made = Beside([] {
        return Beep(Hertz(84), 0.09f)
            .Add(Beep(Hertz(88), 0.09f), 1, 0.1f)
            .Add(Beep(Hertz(91), 0.09f), 1, 0.2f)
            .Add(Beep(Hertz(96), 0.28f), 1, 0.3f)
            .ClipAsLoudAs(-20);
    });
    return made;
}

ClipPtr RobberySounds::ConsoleRefuses() {
    // The second beep is about a semitone lower and twice as long.
    static const ClipPtr made =
        Beside([] { return Beep(311, 0.14f).Add(Beep(294, 0.3f), 1, 0.19f).ClipAsLoudAs(-20); });
    return made;
}

ClipPtr RobberySounds::VaultSwings() {
    static const ClipPtr made = Beside([] {
        Wave door = Creak(2.6f, {{0, 48}, {0.7f, 96}, {1.3f, 71}, {1.9f, 88}, {2.6f, 35}}, 310, 5);
        // How loud the narrow filters leave the creak is hard to foresee, so its peak is set to
        // 0.5 before anything joins it. Done later, this would rescale the rumble and the bolts as
        // well.
        door.Gain(0.5f / door.Peak());
        door.Add(Wave::Noise(2.6f, 6)
                     .BandPass(240, 0.7f)
                     .Multiply(Wave::Noise(2.6f, 7).LowPass(9).Gain(20).Raise(1))
                     .Fade(0.5f, 0.6f),
            0.2f);
        // Three bolts at 0.03, 0.14 and 0.25 s, while the creak is still faint.
        for (int bolt = 0; bolt < 3; ++bolt) // the bolts draw back first
            door.Add(Ring({{390, 0.03f}, {930, 0.05f, 0.7f}, {1710, 0.04f, 0.5f}}).Add(Click(1500, 4)), 0.4f,
                0.03f + 0.11f * static_cast<float>(bolt));
        return door.Room(0.8f, 0.35f).ClipAsLoudAs(-19);
    });
    return made;
}

ClipPtr RobberySounds::VaultSlams() {
    // Drive comes before the latch is added, so only the slam is distorted. The latch clicks at
    // 0.24 s, and the room then covers both.
    static const ClipPtr made = Beside([] {
        return Thump(62, 0.12f)
            .Add(Hit(420, 0.04f, 1, 0.5f), 1.6f)
            .Add(Ring({{187, 0.22f}, {331, 0.19f, 0.8f}, {562, 0.15f, 0.7f}, {974, 0.10f, 0.6f}, {1580, 0.06f, 0.5f},
                     {2610, 0.03f, 0.4f}}),
                0.6f)
            .Drive(1.6f)
            .Add(Click(1100, 3), 0.7f, 0.24f)
            .Add(Ring({{480, 0.04f}, {1240, 0.05f, 0.6f}}), 0.4f, 0.24f)
            .Room(1.1f, 0.5f)
            .ClipAsLoudAs(-13);
    });
    return made;
}

ClipPtr RobberySounds::Drawer() {
    static const ClipPtr made = Beside([] {
        // The drawer hits its stop at 0.33 s, as the rubbing ends.
        return Rub(0.34f, {{0, 700}, {0.34f, 1250}}, 2)
            .Add(Wave::Crackle(0.32f, 260, 3).BandPass(1900, 1.2f), 1.3f)
            .Add(Hit(480, 0.02f, 4), 1.5f, 0.33f)
            .Add(Ring({{290, 0.02f}, {770, 0.015f, 0.6f}}), 0.8f, 0.33f)
            .Add(Tinkle(0.2f, {{0, 70}, {0.2f, 0}}, {1800, 5000, 0.012f}, 5), 0.5f, 0.345f) // what lies in it slides on
            .ClipAsLoudAs(-23);
    });
    return made;
}

ClipPtr RobberySounds::Till() {
    static const ClipPtr made = Beside([] {
        return Click(1800, 1)
            .Add(Chime(98, 1.4f), 0.8f, 0.05f)
            .Add(Chime(98.2f, 1.2f), 0.5f, 0.13f)
            .Add(Rub(0.2f, {{0, 900}, {0.2f, 1600}}, 2), 0.4f, 0.1f)
            .Add(Hit(600, 0.02f, 4), 1.2f, 0.29f)
            .Add(Tinkle(0.35f, {{0, 140}, {0.35f, 5}}, {3200, 8000, 0.025f}, 5), 0.5f, 0.3f)
            .ClipAsLoudAs(-18);
    });
    return made;
}

const std::vector<ClipPtr> &RobberySounds::Cash() {
    // The list is filled once, by a lambda called on the spot.
    static const std::vector<ClipPtr> made = [] {
        std::vector<ClipPtr> clips;
        // Seeds are 11 apart, 1, 12, 23 and so on, while Bundle uses four in a row, so no two
        // takes share one. Capturing take by value gives each clip its own number.
        for (unsigned take = 0; take < 8; ++take) // it goes on for minutes
            clips.push_back(Beside([take] { return Bundle(1 + take * 11).ClipAsLoudAs(-22); }));
        return clips;
    }();
    return made;
}

const std::vector<ClipPtr> &RobberySounds::Jewels() {
    static const std::vector<ClipPtr> made = [] {
        std::vector<ClipPtr> clips;
        for (unsigned take = 0; take < 3; ++take)
            clips.push_back(Beside([take] {
                return Tinkle(0.4f, {{0, 90}, {0.12f, 50}, {0.4f, 8}}, {4200, 9500, 0.045f}, 3 + take * 5)
                    .Add(Rub(0.2f, 2300, 4 + take), 0.25f, 0.16f)
                    .ClipAsLoudAs(-22);
            }));
        return clips;
    }();
    return made;
}

ClipPtr RobberySounds::GlassCaseBreaks() {
    static const ClipPtr made = Beside([] {
        // The pieces fall in two showers: 520 a second at the blow, down to 160, then up to 240 at
        // 0.35 s when they reach the floor.
        return Hit(3000, 0.016f, 1, 0.4f)
            .Gain(2)
            .Add(Hit(700, 0.02f, 2), 0.9f)
            .Add(Ring({{1830, 0.03f}, {3470, 0.03f}, {5210, 0.02f}}), 0.5f)
            .Drive(1.5f)
            .Add(Tinkle(1.5f, {{0, 520}, {0.12f, 160}, {0.35f, 240}, {0.6f, 60}, {1.5f, 4}}, {2400, 9800, 0.022f}, 5),
                0.55f, 0.012f)
            .ClipAsLoudAs(-13);
    });
    return made;
}

ClipPtr RobberySounds::ChargeSet() {
    static const ClipPtr made = Beside([] {
        return Hit(900, 0.02f, 1)
            .Add(Click(2300, 2), 0.8f, 0.16f)
            .Add(Beep(2100, 0.07f), 0.6f, 0.34f)
            .Add(Beep(2800, 0.16f), 0.6f, 0.43f)
            .ClipAsLoudAs(-20);
    });
    return made;
}

ClipPtr RobberySounds::ChargeBeep() {
    static const ClipPtr made = Beside([] { return Beep(2800, 0.09f).ClipAsLoudAs(-18); });
    return made;
}

ClipPtr RobberySounds::ChargeCountdown() {
    static const ClipPtr made = Beside([] {
        Wave charge = Wave::Silence(5);
        // Each pause is 12 percent shorter than the last: beeps come at 0, 0.62 and 1.17 s, then
        // ever faster. A beep takes at most 55 percent of its pause, so even the quickest stay
        // apart.
        for (float at = 0, pause = 0.62f; at < 4.5f; at += pause, pause = std::max(pause * 0.88f, 0.075f))
            charge.Add(Beep(2800, std::min(0.09f, pause * 0.55f)), 1, at);
        // The loop stops before 4.5 s to leave room for this long tone, which ends at 4.98 s,
        // within the 5 s of the clip.
        return charge.Add(Beep(3300, 0.42f), 1.1f, 4.56f).ClipAsLoudAs(-17);
    });
    return made;
}

ClipPtr RobberySounds::ReelsSpin() {
    static const ClipPtr made = Beside([] {
        // Thirty-two ticks of 0.05 s and sixteen chimes of 0.1 s both fill the 1.6 s exactly;
        // change one count or step and the loop stumbles.
        Wave reels = Wave::Silence(1.6f).Loop();
        const float tune[] = {72, 76, 79, 84, 79, 76, 74, 77, 81, 86, 81, 77, 76, 79, 84, 88};
        for (int i = 0; i < 32; ++i)
            reels.Add(Hit(i % 2 ? 2600 : 2100, 0.004f, static_cast<unsigned>(i) + 1, 1.5f), 0.5f,
                0.05f * static_cast<float>(i));
        for (int i = 0; i < 16; ++i)
            reels.Add(Chime(tune[i], 0.8f), 0.35f, 0.1f * static_cast<float>(i));
        return reels.ClipAsLoudAs(-22);
    });
    return made;
}

ClipPtr RobberySounds::ReelStops() {
    static const ClipPtr made = Beside([] {
        return Click(1500, 1)
            .Add(Ring({{520, 0.02f}, {1370, 0.02f, 0.6f}}), 0.7f)
            .Add(Click(1900, 3), 0.4f, 0.045f)
            .ClipAsLoudAs(-20);
    });
    return made;
}

ClipPtr RobberySounds::SlotPays() {
    static const ClipPtr made = Beside([] {
        Wave machine = Wave::Silence(2.6f);
        // The four tones repeat, and from the eleventh chime on they lie two semitones higher: i =
        // 10 gives 91 + 2 = 93. The last starts at 1.71 s, when the coins fall thickest.
        for (int i = 0; i < 20; ++i) {
            const float chord[] = {84, 88, 91, 96};
            machine.Add(Chime(chord[i % 4] + (i < 10 ? 0.0f : 2.0f), 0.9f), 0.45f, 0.09f * static_cast<float>(i));
        }
        return machine
            .Add(Tinkle(2.3f, {{0, 0}, {0.3f, 45}, {1.7f, 60}, {2.3f, 5}}, {2900, 7200, 0.035f}, 3), 0.7f,
                0.25f) // the coins
            .Add(Wave::Crackle(2, 40, 4).BandPass(1500, 2), 1.5f, 0.3f)
            .ClipAsLoudAs(-17);
    });
    return made;
}

ClipPtr RobberySounds::SlotKeeps() {
    static const ClipPtr made = Beside([] {
        // Three falling chimes at equal gaps, the last held longest and weighted with a dull
        // knock.
        return Chime(84, 1)
            .Add(Chime(80, 1), 1, 0.16f)
            .Add(Chime(75, 1.6f), 1, 0.32f)
            .Add(Hit(500, 0.02f, 2), 0.6f, 0.32f)
            .ClipAsLoudAs(-22);
    });
    return made;
}

}
