/*
 * Computes the sounds of the world out of noise, tones and crackle, shaped by filters and
 * envelopes. Footsteps and bullet impacts depend on the surface: a recipe turns a surface and a
 * seed into a wave, and Four keeps four takes of it for each surface, handing every wave to a
 * small function that sets its loudness. The other sounds have fixed recipes and keep their clips
 * in a static of their own. Either way the work is passed to Beside as a closure on the first
 * request, and later requests get what was stored.
 */
#include "content/sounds/world_sounds.h"

#include "content/sounds/noises.h"
#include "content/sounds/speech.h"
#include "core/tags.h"

namespace content {

namespace {

/// Heel and sole on a ground: how hard, how gritty, what rings.
Wave Step(const std::string &surface, unsigned seed) {
    // Four passes the seeds 3, 10, 17 and 24, whose remainders 3, 2, 1 and 0 give 1.11, 1.04, 0.97
    // and 0.9. So the four takes differ in pitch, and not just in their noise.
    const float vary = 0.9f + 0.07f * static_cast<float>(seed % 4);
    // The pitch starts 1.6 times too high and falls within 50 ms, which makes a blow of a plain
    // sine.
    const auto thud = [&](float hertz, float halfLife) {
        return Wave::Tone(Wave::Sine, 0.16f, {{0, hertz * 1.6f * vary}, {0.05f, hertz * vary}})
            .Strike(0.002f, halfLife);
    };
    const auto rustle = [&](float hertz, float length, float halfLife) {
        return Wave::Noise(length, seed).BandPass(hertz * vary, 0.8f).Strike(length * 0.15f, halfLife);
    };
    // The shifted seed keeps the crackle from starting on the same random numbers as the rustle it
    // is mixed with.
    const auto grit = [&](float perSecond, float hertz) {
        return Wave::Crackle(0.2f, perSecond, seed + 5)
            .BandPass(hertz * vary, 0.9f)
            .Gain({{0, 0.3f}, {0.04f, 1}, {0.2f, 0}});
    };
    // Each ground returns at once; a name that matches none of them falls through to stone at the
    // end. A new branch also needs its name in IsStone, or its clips would be stored among those
    // of stone.
    if (surface == tag::Grass)
        return rustle(1900, 0.24f, 0.05f).Add(rustle(3800, 0.2f, 0.03f), 0.5f, 0.03f).Add(thud(75, 0.02f), 0.5f);
    if (surface == tag::Sand) return rustle(1300, 0.28f, 0.07f).Add(grit(1800, 2600), 2).Add(thud(65, 0.02f), 0.4f);
    if (surface == tag::Wood)
        return thud(150, 0.028f).Add(thud(285, 0.018f), 0.5f).Add(rustle(1100, 0.06f, 0.008f), 0.6f);
    if (surface == tag::Metal)
        return thud(210, 0.02f)
            .Add(Wave::Tone(Wave::Sine, 0.3f, 870 * vary).Strike(0.001f, 0.05f), 0.3f)
            .Add(Wave::Tone(Wave::Sine, 0.3f, 1390 * vary).Strike(0.001f, 0.035f), 0.2f)
            .Add(rustle(2600, 0.05f, 0.006f), 0.5f);
    if (surface == tag::Glass) return grit(1400, 5200).Gain(2.4f).Add(thud(120, 0.015f), 0.6f);
    if (surface == tag::Road)
        return thud(95, 0.018f).Add(rustle(1500, 0.1f, 0.014f), 0.6f).Add(grit(900, 3000), 1.3f, 0.02f);
    // The last argument shifts the seed, so that the four bursts of heel and sole are different
    // noise instead of one noise filtered four ways.
    const auto part = [&](float hertz, float ring, float halfLife, unsigned other) {
        return Wave::Noise(0.16f, seed + other).BandPass(hertz * vary, ring).Strike(0.0008f, halfLife);
    };
    Wave stone = part(2600, 0.7f, 0.009f, 0).Add(part(520, 0.8f, 0.016f, 1), 2).Add(thud(110, 0.01f), 0.25f); // heel
    // The sole follows the heel by 0.075 s times vary: about 68 ms in the lowest take, 83 ms in
    // the highest.
    return stone
        .Add(part(3300, 0.6f, 0.016f, 2), 0.6f, 0.075f * vary) // sole
        .Add(part(700, 0.9f, 0.014f, 3), 0.7f, 0.075f * vary)
        .Gain(1.6f)
        .Drive(1.8f);
}

Wave Impact(const std::string &surface, unsigned seed) {
    // As in Step, the four seeds lead to four pitches, here 1.12, 1.04, 0.96 and 0.88.
    const float vary = 0.88f + 0.08f * static_cast<float>(seed % 4);
    const auto burst = [&](float hertz, float halfLife) {
        return Wave::Noise(0.25f, seed).BandPass(hertz * vary, 0.9f).Strike(0.0006f, halfLife);
    };
    // The tone sinks by three percent while it fades, so that it does not sound like a steady
    // beep.
    const auto ring = [&](float hertz, float halfLife) {
        return Wave::Tone(Wave::Sine, 0.4f, {{0, hertz * vary}, {0.4f, hertz * vary * 0.97f}})
            .Strike(0.0005f, halfLife);
    };
    // The bursts vary with the seed, but the low tone that falls from 170 to 70 is the same in
    // each take.
    if (surface == tag::Character || surface == tag::Ragdoll)
        return burst(420, 0.02f)
            .Add(burst(1300, 0.01f), 0.8f)
            .Add(Wave::Tone(Wave::Sine, 0.15f, {{0, 170}, {0.1f, 70}}).Strike(0.001f, 0.02f), 0.9f);
    if (surface == tag::Car || surface == tag::Metal)
        return burst(2800, 0.008f)
            .Add(ring(1240, 0.035f), 0.6f)
            .Add(ring(2310, 0.05f), 0.45f)
            .Add(ring(3870, 0.03f), 0.3f);
    if (surface == tag::Glass)
        return burst(5200, 0.015f)
            .Add(Wave::Crackle(0.5f, {{0, 900}, {0.5f, 60}}, seed).BandPass(6200, 2), 4, 0.01f)
            .Add(ring(4100, 0.03f), 0.3f);
    if (surface == tag::Wood) return burst(900, 0.012f).Add(ring(310, 0.02f), 0.9f).Add(burst(2600, 0.006f), 0.4f);
    if (surface == tag::Grass || surface == tag::Sand)
        return burst(520, 0.025f).Add(Wave::Crackle(0.3f, {{0, 900}, {0.3f, 0}}, seed).BandPass(1700, 0.7f), 1.6f);
    // The layers are staggered: the slap comes at once, the closing water swells a little later,
    // and the drops set in after 0.15 s and thicken until the middle of their time.
    if (surface == "Water") // somebody falls in: a slap, the water that closes, drops
        return burst(700, 0.05f)
            .Add(Wave::Noise(0.9f, seed).BandPass({{0, 1500}, {0.9f, 500}}, 0.6f).Strike(0.05f, 0.16f), 1.4f)
            .Add(Wave::Crackle(1.1f, {{0, 60}, {0.5f, 160}, {1.1f, 10}}, seed).BandPass(1900, 3), 1.5f, 0.15f);
    // Stone, and now and then one that whirrs off
    Wave stone = burst(1700, 0.014f)
                     .Add(burst(3900, 0.008f), 0.6f)
                     .Add(Wave::Crackle(0.25f, {{0, 800}, {0.25f, 0}}, seed).BandPass(3000, 0.8f), 1.5f);
    // Of the seeds 3, 10, 17 and 24 the first and the last can be divided by three, so two of the
    // four takes on stone whirr. The filter slides down along with the tone to stay on it.
    if (seed % 3 == 0)
        stone.Add(Wave::Tone(Wave::Saw, 0.45f, {{0, 2600}, {0.45f, 1150}})
                      .BandPass({{0, 2800}, {0.45f, 1200}}, 6)
                      .Gain({{0, 0}, {0.05f, 0.5f}, {0.45f, 0}}),
            0.5f);
    return stone;
}

bool IsStone(const std::string &surface) {
    // Names that get a list of their own in Four. The set serves steps and impacts alike: a step
    // on a car has no branch in Step and sounds of stone, yet it is stored under the car's name.
    static const std::set<std::string> others{tag::Road, tag::Glass, tag::Metal, tag::Wood, tag::Grass, tag::Sand,
        tag::Car, tag::Character, tag::Ragdoll, "Water"};
    return !others.contains(surface);
}

using Maker = Wave (*)(const std::string &, unsigned);
// The reference that is returned stays valid while other surfaces are added, because a std::map
// does not move its elements.
const std::vector<ClipPtr> &Four(std::map<std::string, std::vector<ClipPtr>> &made, const std::string &surface,
    Maker make, ClipPtr (*finish)(const Wave &)) {
    // Unknown names share one key, so two kinds of wall without a branch use the same four clips
    // instead of computing eight.
    std::vector<ClipPtr> &clips = made[IsStone(surface) ? tag::Untagged : surface];
    // Counting from the present size fills an empty list and leaves a full one alone. The closure
    // copies the surface's name, so it does not depend on the caller's string.
    for (unsigned take = static_cast<unsigned>(clips.size()); take < 4; ++take)
        clips.push_back(Beside([=] { return finish(make(surface, 3 + take * 7)); }));
    return clips;
}

}

const std::vector<ClipPtr> &WorldSounds::Steps(const std::string &surface) {
    // Steps and impacts need separate maps, since both use the same surface names as keys.
    static std::map<std::string, std::vector<ClipPtr>> made;
    return Four(made, surface, Step, [](const Wave &step) { return step.ClipAsLoudAs(-25); });
}

const std::vector<ClipPtr> &WorldSounds::Impacts(const std::string &surface) {
    static std::map<std::string, std::vector<ClipPtr>> made;
    // One loudness for all surfaces evens out the different gains in the recipes. Impacts are set
    // to -20, above the -25 of steps.
    return Four(made, surface, Impact, [](const Wave &impact) { return impact.ClipAsLoudAs(-20); });
}

const std::vector<ClipPtr> &WorldSounds::Struck() {
    static std::vector<ClipPtr> made;
    for (unsigned take = static_cast<unsigned>(made.size()); take < 3; ++take)
        made.push_back(Beside([=] {
            // The three takes thump at 88, 97 and 106, and their seeds 2 and 3, 7 and 8, 12 and 13
            // do not overlap.
            return Thump(88 + 9 * static_cast<float>(take), 0.045f)
                .Gain(1.4f)
                .Add(Hit(430, 0.02f, take * 5 + 2, 0.6f), 1.6f)
                .Add(Hit(1500, 0.009f, take * 5 + 3, 0.6f), 1.2f)
                .Drive(1.6f)
                .ClipAsLoudAs(-13);
        }));
    return made;
}

ClipPtr WorldSounds::Jump() {
    static const ClipPtr made = Beside([] {
        // The band of the noise rises from 600 to 1500 as he leaves the ground, with a short voice
        // at a quarter of its strength beneath.
        return Wave::Noise(0.22f, 2)
            .BandPass({{0, 600}, {0.22f, 1500}}, 0.9f)
            .Gain({{0, 0}, {0.07f, 1}, {0.22f, 0}})
            .Add(Speak(Man, 0.5f, {{Start::Voice, Uh, Oh, 0.12f, {1.1f, 1.2f, 0.75f}}}, 4), 0.25f)
            .Clip(0.3f);
    });
    return made;
}

ClipPtr WorldSounds::Land() {
    static const ClipPtr made = Beside([] {
        return Drum(78, 0.4f)
            .Add(Wave::Noise(0.2f, 5).BandPass(900, 0.4f).Strike(0.002f, 0.025f), 1.6f)
            .Add(Hit(2200, 0.012f, 6), 0.6f, 0.03f)
            .ClipAsLoudAs(-22);
    });
    return made;
}

ClipPtr WorldSounds::DoorSwings() {
    static const ClipPtr made = Beside([] {
        return Wave::Noise(0.85f, 8)
            .BandPass({{0, 420}, {0.85f, 700}}, 0.9f)
            .Add(Wave::Crackle(0.85f, {{0, 110}, {0.85f, 40}}, 9).BandPass(620, 9), 4)
            .Clip(0.5f);
    });
    return made;
}

ClipPtr WorldSounds::Death() {
    static const ClipPtr made = Beside([] {
        Wave wave = Drum(44, 2.3f);
        for (float note : {38.0f, 45.0f, 50.0f, 53.0f}) {
            const float hertz = Hertz(note);
            // Each note is held for 1.2 s and then sags to 84 percent of its pitch, about three
            // semitones, while the filter closes and the note fades.
            wave.Add(Wave::Tone(Wave::Saw, 3.2f, {{0, hertz}, {1.2f, hertz}, {3.2f, hertz * 0.84f}})
                         .LowPass({{0, 900}, {3.2f, 160}})
                         .Gain({{0, 0}, {0.15f, 1}, {3.2f, 0}}),
                0.4f, 0.05f);
        }
        return wave.Room(0.8f, 0.4f).Clip(0.8f);
    });
    return made;
}

ClipPtr WorldSounds::Blinded() {
    static const ClipPtr made = Beside([] {
        // The second tone lies 37 hertz above the first, so the two beat against each other 37
        // times a second and the whistling in the ears sounds rough.
        return Wave::Tone(Wave::Sine, 5, 4300)
            .Gain({{0, 0}, {0.05f, 1}, {1.5f, 0.7f}, {5, 0}})
            .Add(Wave::Tone(Wave::Sine, 5, 4337).Gain({{0, 0}, {0.05f, 0.6f}, {5, 0}}))
            .Add(Wave::Noise(5, 2).LowPass(260).Gain({{0, 4}, {5, 0}}), 1)
            .ClipAsLoudAs(-16);
    });
    return made;
}

}
