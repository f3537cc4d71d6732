/*
 * Makes the quiet sounds of a house: fridge, clock, doors and floorboards. Each method layers
 * hums, clicks, rings and creaks at set times, brings the result to a fixed loudness and keeps it
 * in a local static, so it is made once. Fridge and clock are loops; the others play through once.
 */
#include "content/sounds/house_sounds.h"

#include "content/sounds/noises.h"

namespace content {

ClipPtr HouseSounds::Fridge() {
    static const ClipPtr made = Beside([] {
        constexpr float Seconds = 4;
        Wave hum = Wave::Silence(Seconds).Loop();
        const float partials[][2] = {
            {100, 0.5f}, {200, 0.5f}, {300, 0.4f}, {400, 0.5f}, {600, 0.4f}, {800, 0.25f}, {1100, 0.12f}};
        for (const auto &[hertz, gain] : partials)
            hum.Add(Wave::LoopTone(Wave::Sine, Seconds, hertz), gain);
        // Six swings fit into the 4 s, so the loop closes evenly. They move the hum between 0.88
        // and 1.12 of its level; the hiss is added afterwards and stays steady.
        hum.Multiply(Wave::LoopTone(Wave::Sine, Seconds, 1.5f).Gain(0.12f).Raise(1)); // the motor and the mains rub
        return hum.Add(Wave::Noise(Seconds, 2).Loop().BandPass(900, 0.5f), 0.18f).ClipAsLoudAs(-36);
    });
    return made;
}

ClipPtr HouseSounds::Clock() {
    static const ClipPtr made = Beside([] {
        // Every part is a multiple of hertz, so tick and tock are the same strike at two pitches.
        // They fall at 0 and 1 s of a 2 s loop.
        const auto beat = [](float hertz) {
            return Ring({{hertz, 0.007f}, {hertz * 1.9f, 0.005f, 0.7f}, {hertz * 0.37f, 0.012f, 0.5f}})
                .Add(Hit(hertz * 1.6f, 0.002f, 3, 1), 0.8f);
        };
        return Wave::Silence(2).Loop().Add(beat(2350)).Add(beat(1840), 0.9f, 1).ClipAsLoudAs(-32);
    });
    return made;
}

ClipPtr HouseSounds::DoorOpens() {
    static const ClipPtr made = Beside([] {
        // The creak waits until 0.14 s, after the latch has let go at 0.06 s.
        return Click(1400, 1) // the handle, then the hinges
            .Add(Ring({{260, 0.02f}, {690, 0.012f, 0.5f}}), 0.5f, 0.06f)
            .Add(Click(900, 2), 0.7f, 0.06f)
            .Add(Creak(0.62f, {{0, 90}, {0.25f, 150}, {0.45f, 120}, {0.62f, 170}}, 740, 3), 0.22f, 0.14f)
            .Room(0.15f, 0.2f)
            .ClipAsLoudAs(-25);
    });
    return made;
}

ClipPtr HouseSounds::DoorShuts() {
    static const ClipPtr made = Beside([] {
        // Thump, hit and ring share 0.13 s and are heard as one blow, just as the rubbing ends.
        // The latch snaps in 0.025 s later.
        return Rub(0.14f, 500, 1)
            .Gain(0.25f)
            .Add(Thump(125, 0.02f), 0.7f, 0.13f)
            .Add(Hit(560, 0.02f, 2, 0.45f), 2.3f, 0.13f)
            .Add(Ring({{236, 0.03f}, {410, 0.02f, 0.6f}, {835, 0.012f, 0.4f}}), 0.6f, 0.13f)
            .Add(Click(1600, 4), 0.7f, 0.155f)
            .Room(0.22f, 0.25f)
            .ClipAsLoudAs(-21);
    });
    return made;
}

const std::vector<ClipPtr> &HouseSounds::FloorCreaks() {
    // The takes differ in length, pitch and seed but share room and loudness, so any of them can
    // stand for another.
    static const std::vector<ClipPtr> made{
        Beside([] {
            return Creak(0.42f, {{0, 38}, {0.2f, 75}, {0.42f, 50}}, 410, 1).Room(0.12f, 0.2f).ClipAsLoudAs(-28);
        }),
        Beside([] {
            return Creak(0.55f, {{0, 65}, {0.3f, 42}, {0.55f, 95}}, 350, 2).Room(0.12f, 0.2f).ClipAsLoudAs(-28);
        }),
        Beside([] {
            return Creak(0.3f, {{0, 110}, {0.3f, 62}}, 480, 3).Room(0.12f, 0.2f).ClipAsLoudAs(-28);
        })};
    return made;
}

}
