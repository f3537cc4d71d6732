/*
 * Holds the building blocks that the sounds are put together from, in three kinds: fading sines,
 * filtered noise and pitched instruments. Ring, Thump and Hit are the base, and Click, Tinkle,
 * Chime, Drum and Snare combine them. Noise takes a seed, so the same arguments give the same
 * sound.
 */
#include "content/sounds/noises.h"

#include <cmath>
#include <random>

namespace content {

Wave Ring(const std::vector<Partial> &partials) {
    // Each partial lasts nine half-lives, by which time it has fallen to 1/512, so its end isn't
    // heard. The wave grows to the longest of them.
    Wave wave = Wave::Silence(0);
    for (const Partial &partial : partials)
        wave.Add(Wave::Tone(Wave::Sine, partial.halfLife * 9, partial.hertz).Strike(0.0005f, partial.halfLife),
            partial.gain);
    return wave;
}

Wave Thump(float hertz, float halfLife) {
    // The pitch drops an octave within the first half-life, which gives the blow its punch.
    return Wave::Tone(Wave::Sine, halfLife * 8, {{0, hertz * 2}, {halfLife, hertz}, {halfLife * 8, hertz * 0.8f}})
        .Strike(0.001f, halfLife);
}

Wave Hit(float hertz, float halfLife, unsigned seed, float narrowness) {
    return Wave::Noise(halfLife * 9 + 0.002f, seed).BandPass(hertz, narrowness).Strike(0.0005f, halfLife).Gain(1.5f);
}

Wave Click(float hertz, unsigned seed) {
    return Hit(hertz, 0.004f, seed, 2)
        .Add(Hit(hertz * 0.4f, 0.006f, seed + 1, 1.5f), 0.6f)
        .Add(Ring({{hertz * 1.31f, 0.008f}, {hertz * 2.17f, 0.005f}}), 0.25f);
}

Wave Tinkle(float seconds, const Curve &perSecond, const Tinkling &things, unsigned seed) {
    Wave wave = Wave::Silence(seconds);
    std::minstd_rand random(seed);
    const auto share = [&] { return static_cast<float>(random()) / static_cast<float>(random.max()); };
    constexpr float Step = 0.001f;
    // Each millisecond is a draw: at 90 a second the chance is 9 percent. Rates above 1000 add
    // nothing more.
    for (float at = 0; at < seconds; at += Step) {
        if (share() >= perSecond.At(at) * Step) continue;
        // Pitches spread evenly by ratio, not by hertz: halfway between 3600 and 7600 lies 5231.
        // Multiplying two draws for the gain makes quiet pieces more common than loud ones.
        const float hertz = things.lowest * std::pow(things.highest / things.lowest, share());
        const float halfLife = things.halfLife * (0.4f + 1.2f * share()), gain = 0.15f + 0.85f * share() * share();
        wave.Add(
            Ring({{hertz, halfLife}, {hertz * 1.47f, halfLife * 0.6f, 0.6f}, {hertz * 2.09f, halfLife * 0.4f, 0.4f}}),
            gain, at);
    }
    return wave;
}

Wave Rub(float seconds, const Curve &hertz, unsigned seed) {
    return Wave::Noise(seconds, seed)
        .BandPass(hertz, 1)
        .Gain({{0, 0}, {seconds * 0.3f, 1}, {seconds * 0.75f, 0.8f}, {seconds, 0}});
}

Wave Creak(float seconds, const Curve &hertz, float wood, unsigned seed) {
    // The same pulses excite four resonances of the wood. Filters work in place, so each gets its
    // own copy.
    const Wave slips = Wave::Pulses(seconds, hertz, 0.6f, seed);
    Wave creak = Wave(slips).BandPass(wood, 9);
    creak.Add(Wave(slips).BandPass(wood * 1.9f, 12), 1.2f)
        .Add(Wave(slips).BandPass(wood * 3.3f, 12), 1.2f)
        .Add(Wave(slips).BandPass(wood * 5.1f, 8), 0.8f);
    return creak.Fade(seconds * 0.15f, seconds * 0.25f);
}

// Note 69 is 440 hertz, and 12 notes double it: 81 gives 880, 60 about 261.6.
float Hertz(float note) { return 440 * std::exp2((note - 69) / 12); }

Wave Brass(float note, float seconds) {
    const float hertz = Hertz(note), length = seconds + 0.08f;
    // Lips find the tone from below, and the tone opens as it grows
    const Curve lips{{0, hertz * 0.975f}, {0.05f, hertz}, {length, hertz}};
    return Wave::Tone(Wave::Saw, length, lips)
        .Add(Wave::Tone(Wave::Saw, length, hertz * 1.0035f, 0.3f), 0.6f)
        .LowPass(
            {{0, hertz * 1.5f}, {0.06f, hertz * 8}, {seconds * 0.6f + 0.06f, hertz * 5}, {length, hertz * 2}}, 0.9f)
        .BandPass(1400, 0.25f)
        .Gain({{0, 0}, {0.03f, 1}, {0.09f, 0.8f}, {seconds, 0.75f}, {length, 0}});
}

Wave Chime(float note, float seconds) {
    // Ring lasts nine half-lives, so 0.11 makes the chime as long as asked.
    const float hertz = Hertz(note);
    return Ring({{hertz, seconds * 0.11f}, {hertz * 2.756f, seconds * 0.05f, 0.45f},
        {hertz * 5.404f, seconds * 0.025f, 0.25f}});
}

Wave Drum(float hertz, float seconds) { return Thump(hertz, seconds * 0.12f).Add(Hit(2500, 0.004f, 3), 0.4f); }

Wave Snare(float seconds, unsigned seed) { return Hit(3800, seconds * 0.12f, seed, 0.5f).Add(Thump(190, 0.02f), 0.5f); }

}
