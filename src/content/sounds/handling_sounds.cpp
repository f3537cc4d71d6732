/*
 * Makes the sounds of handling weapons, handcuffs and fuel from noise, clicks and rings instead of
 * recordings. Each method gives its recipe to Beside and keeps the clip in a local static, so the
 * first call starts the work and later calls return the same clip. In a recipe, Add takes a wave,
 * its gain and its start in seconds, and ClipAsLoudAs closes the chain by setting the loudness of
 * the whole.
 */
#include "content/sounds/handling_sounds.h"

#include "content/sounds/noises.h"

namespace content {

namespace {

/// Steel slides and is stopped by steel; a hollow stock rings with it.
Wave Stroke(float seconds, float from, float to, float stop, unsigned seed) {
    return Rub(seconds, {{0, from}, {seconds, to}}, seed)
        .Gain(0.45f)
        .Add(Wave::Crackle(seconds, 600, seed).BandPass(to, 1.5f), 0.7f)
        .Add(Click(stop, seed + 1), 1.5f, seconds)
        .Add(Hit(stop * 0.35f, 0.012f, seed + 2, 0.7f), 1.6f, seconds)
        .Add(Ring({{stop * 0.21f, 0.016f}, {stop * 0.57f, 0.018f, 0.7f}, {stop * 1.73f, 0.014f, 0.4f}}), 0.5f, seconds);
}

}

ClipPtr HandlingSounds::Pump() {
    static const ClipPtr made = Beside([] {
        // Back with rising pitch, then forward with falling pitch from 0.2 s, after a pause of
        // 0.125 s. Stroke also uses the two seeds after its own, so 1 and 5 share no noise.
        return Stroke(0.075f, 1300, 2600, 2300, 1)
            .Add(Stroke(0.085f, 2400, 1300, 1750, 5), 1.25f, 0.2f)
            .Drive(1.2f)
            .Room(0.08f, 0.12f)
            .ClipAsLoudAs(-17);
    });
    return made;
}

ClipPtr HandlingSounds::Shell() {
    static const ClipPtr made = Beside([] {
        return Rub(0.07f, {{0, 900}, {0.07f, 1700}}, 1)
            .Gain(0.6f)
            .Add(Hit(1100, 0.01f, 2), 1.2f, 0.065f)
            .Add(Click(2500, 3), 0.9f, 0.085f)
            .ClipAsLoudAs(-22);
    });
    return made;
}

ClipPtr HandlingSounds::Bolt() {
    static const ClipPtr made = Beside([] {
        // The strokes end at 0.19 and 0.43 s. The case rings between them, and the handle goes
        // down at 0.52 s.
        return Click(2400, 1)
            .Add(Stroke(0.09f, 1500, 2700, 2100, 2), 0.8f, 0.1f)
            .Add(Ring({{3350, 0.045f}, {5480, 0.03f, 0.6f}}), 0.22f, 0.24f) // the case springs out
            .Add(Stroke(0.1f, 2600, 1600, 1900, 7), 0.9f, 0.33f)
            .Add(Click(1500, 9).Add(Hit(600, 0.01f, 3), 0.8f), 1.1f, 0.52f)
            .Room(0.08f, 0.1f)
            .ClipAsLoudAs(-19);
    });
    return made;
}

ClipPtr HandlingSounds::Empty() {
    static const ClipPtr made = Beside([] {
        return Click(2900, 1)
            .Add(Ring({{1730, 0.007f}, {4120, 0.012f, 0.5f}}), 0.5f)
            .Add(Click(2100, 4), 0.35f, 0.05f)
            .ClipAsLoudAs(-24);
    });
    return made;
}

ClipPtr HandlingSounds::Cuffs() {
    static const ClipPtr made = Beside([] {
        Wave cuffs =
            Ring({{2870, 0.03f}, {4630, 0.025f, 0.7f}}).Add(Hit(3000, 0.004f, 1), 0.8f).Gain(0.6f); // laid on the wrist
        float at = 0.12f;
        // The tooth is counted up before the step is worked out, so the gaps shrink from 0.0322 to
        // 0.0142 s while pitch climbs from 3100 to 4000 Hz. The loop leaves at near 0.375 s, and
        // the lock follows 0.03 s later.
        for (unsigned tooth = 0; tooth < 11; ++tooth, at += 0.034f - 0.0018f * static_cast<float>(tooth))
            cuffs.Add(
                Click(3100 + 90 * static_cast<float>(tooth), tooth + 1), 0.9f + 0.06f * static_cast<float>(tooth), at);
        return cuffs
            .Add(Click(1900, 20).Add(Ring({{2350, 0.035f}, {3910, 0.04f, 0.7f}, {6120, 0.025f, 0.5f}}), 0.6f), 1.4f,
                at + 0.03f)
            .ClipAsLoudAs(-20);
    });
    return made;
}

ClipPtr HandlingSounds::Drawn() {
    static const ClipPtr made = Beside([] {
        return Rub(0.16f, {{0, 700}, {0.16f, 1500}}, 3)
            .Gain(0.5f)
            .Add(Click(1700, 2), 0.8f, 0.13f)
            .Add(Hit(620, 0.012f, 4, 0.7f), 0.9f, 0.135f)
            .Add(Click(2500, 6), 0.4f, 0.2f)
            .ClipAsLoudAs(-28);
    });
    return made;
}

ClipPtr HandlingSounds::Kneels() {
    static const ClipPtr made = Beside([] {
        return Rub(0.28f, {{0, 900}, {0.28f, 500}}, 8).Add(Thump(85, 0.02f), 0.4f, 0.2f).ClipAsLoudAs(-31);
    });
    return made;
}

ClipPtr HandlingSounds::Refuels() {
    static const ClipPtr made = Beside([] {
        constexpr float Seconds = 2;
        // In 2 s the tones make 196 and 392 whole swings, and the filter ends at the 1300 Hz where
        // it began, so the repeat has no jump.
        return Wave::LoopTone(Wave::Triangle, Seconds, 98)
            .Add(Wave::LoopTone(Wave::Sine, Seconds, 196), 0.4f)
            .Add(Wave::Noise(Seconds, 3).Loop().BandPass({{0, 1300}, {1, 1700}, {Seconds, 1300}}, 0.7f), 0.8f)
            .ClipAsLoudAs(-27);
    });
    return made;
}

}
