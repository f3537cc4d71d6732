/*
 * Turns a list of syllables into a spoken wave without any recording. Say lays down points of time
 * and value for pitch, mouth, voice and breath, moving one clock on from syllable to syllable.
 * Speak makes curves of those points, builds a pulsing voice and a breath noise from them, and
 * sends both through ThroughMouth. Babble only invents syllables and leaves the rest to Speak.
 */
#include "content/sounds/speech.h"

#include "content/sounds/noises.h"

#include <cmath>
#include <random>

namespace content {

namespace {

/// The way of the mouth, the voice and the breath through several syllables.
struct Speech {
    // Points go in with times that never fall; whoever adds one must keep to that order.
    std::vector<Vec2> pitch, first, second, voice, breath;
    // Kept apart from the curves because Speak adds them after the mouth has shaped the rest.
    Wave bursts = Wave::Silence(0);
    float at = 0, jaw = 1; // seconds; above 1 the mouth opens wider than in speech

    void Mouth(float time, Vowel vowel, const Speaker &speaker) {
        first.emplace_back(time, vowel.first * speaker.mouth * jaw);
        second.emplace_back(time, vowel.second * speaker.mouth);
    }

    /// Returns when the voice sets in.
    float Begin(const Syllable &syllable, const Speaker &speaker, unsigned seed) {
        // The 5 ms put these zeros behind the ones that closed the last syllable at the same clock
        // time.
        const float begins = at + syllable.pause + 0.005f;
        voice.emplace_back(begins, 0), breath.emplace_back(begins, 0);
        switch (syllable.start) {
        case Start::Voice:
            Mouth(begins, syllable.from, speaker);
            return begins;
        case Start::Breath:
            Mouth(begins, syllable.from, speaker);
            breath.emplace_back(begins + 0.03f, 0.5f * syllable.loud);
            // This second zero holds the voice back while the breath swells; without it the voice
            // would climb from the start.
            voice.emplace_back(begins + 0.055f, 0);
            return begins + 0.075f;
        case Start::Hum:
            Mouth(begins, {270, 1050}, speaker), Mouth(begins + 0.065f, {280, 1150}, speaker);
            voice.emplace_back(begins + 0.015f, 0.35f * syllable.loud);
            voice.emplace_back(begins + 0.065f, 0.35f * syllable.loud);
            return begins + 0.08f;
        case Start::Lips:
        case Start::Tongue:
            break;
        }
        const bool lips = syllable.start == Start::Lips;
        // No mouth point is set at the start, so the mouth glides from wherever the last syllable
        // left it into this closure, and Say then opens it to the vowel.
        Mouth(begins + 0.045f, lips ? Vowel{260, 800} : Vowel{280, 1750}, speaker);
        voice.emplace_back(begins + 0.045f, 0);
        bursts.Add(Hit(lips ? 900 : 4100, 0.006f, seed, 0.6f), (lips ? 0.7f : 0.5f) * syllable.loud, begins + 0.043f);
        return begins + 0.055f;
    }

    void Say(const Syllable &syllable, const Speaker &speaker, unsigned seed) {
        pitch.emplace_back(at + syllable.pause, speaker.pitch * syllable.rises[0]);
        const float begins = Begin(syllable, speaker, seed), length = syllable.seconds;
        // The length counts from where the voice sets in, so the onset comes on top: a Tongue
        // start of 0.1 s takes 0.005 + 0.055 + 0.1 = 0.16 s, plus any pause.
        at = begins + length;
        // Short syllables open faster: one of 0.1 s reaches its vowel after 0.03 s, one of 0.2 s
        // after the full 0.05 s.
        Mouth(begins + std::min(0.05f, length * 0.3f), syllable.from, speaker);
        Mouth(begins + length * 0.85f, syllable.to, speaker);
        voice.emplace_back(begins + std::min(0.018f, length * 0.3f), syllable.loud);
        voice.emplace_back(begins + length * 0.75f, 0.8f * syllable.loud);
        voice.emplace_back(at, 0);
        breath.emplace_back(begins + length * 0.2f, 0.05f * syllable.loud);
        breath.emplace_back(begins + length * 0.8f, 0.08f * syllable.loud);
        breath.emplace_back(at, 0);
        pitch.emplace_back(begins + length * 0.3f, speaker.pitch * syllable.rises[1]);
        pitch.emplace_back(at, speaker.pitch * syllable.rises[2]);
    }
};

}

/// The mouth rings at many resonances, a thousand hertz apart when it is at rest. Speech moves the two lowest, and
/// those decide how loud the others are.
Wave ThroughMouth(const Wave &throat, const Curve &first, const Curve &second, float mouth, float strain) {
    // Only the lowest eight are filtered and summed, but all twenty count in the loudness, because
    // each one above lifts those below it.
    constexpr int Heard = 8, All = 20;
    const auto resonance = [&](int which, float time) {
        return which == 0   ? first.At(time)
               : which == 1 ? second.At(time)
                            : 1030 * mouth * (static_cast<float>(which) + 0.5f);
    };
    const float seconds = throat.Seconds();
    Wave shaped = Wave::Silence(seconds);
    for (int which = 0; which < Heard; ++which) {
        const float sharpness = (which == 0 ? 7.0f : 11.0f) * (1 - 0.6f * strain); // a mouth wide open rings less
        std::vector<Vec2> hertz, loud;
        for (float time = 0; time < seconds + 0.01f; time += 0.01f) {
            const float own = resonance(which, time);
            float passes = sharpness;
            for (int other = 0; other < All; ++other) {
                const float ratio = own / resonance(other, time);
                // For Oh at rest, 520 against 900 gives 0.67 and lifts the first resonance by
                // half, while 900 against 520 gives 2.0 and halves the second. The floor of 0.2
                // limits a neighbour to a fivefold lift, even where two resonances meet.
                if (other != which) passes /= std::max(std::abs(1 - ratio * ratio), 0.2f);
            }
            // Neighbours get opposite signs, or parallel bands would cancel each other between
            // their peaks.
            hertz.emplace_back(time, own), loud.emplace_back(time, which % 2 ? -passes : passes);
        }
        shaped.Add(Wave(throat).BandPass(Curve(hertz), sharpness).Gain(Curve(loud)));
    }
    return shaped;
}

Wave Speak(const Speaker &speaker, float strain, const std::vector<Syllable> &syllables, unsigned seed) {
    Speech speech;
    // Must be set before the first Say, as Mouth multiplies it in at once.
    speech.jaw = 1 + 0.25f * strain;
    for (const Syllable &syllable : syllables)
        speech.Say(syllable, speaker, ++seed);
    const float seconds = speech.at + 0.02f;
    const Curve melody(speech.pitch), tremble = Curve::Wandering(seconds, 0.045f, 0.98f, 1.02f + 0.02f * strain, seed);
    std::vector<Vec2> pitch;
    for (float time = 0; time < seconds; time += 0.015f)
        pitch.emplace_back(time, melody.At(time) * tremble.At(time));
    Wave voice = Wave::Pulses(seconds, Curve(pitch), strain, seed).Gain(Curve(speech.voice));
    voice.Add(Wave::Noise(seconds, seed + 1).Gain(Curve(speech.breath)));
    // The square keeps this small in speech: 0.3 adds 0.27 of it, 0.7 adds 1.47 and 1 adds 3.
    voice.Add(Wave(voice).HighPass(700, 0.5f), 3 * strain * strain); // who shouts sounds sharper, not only louder
    voice = ThroughMouth(voice, Curve(speech.first), Curve(speech.second), speaker.mouth, strain);
    // Dividing by the peak first makes the drive depend on strain and not on how loud the vowels
    // came out. It needs at least one audible syllable.
    return voice.Gain(1 / voice.Peak()).Drive(0.6f + 1.4f * strain).Add(speech.bursts, 0.5f);
}

Wave Babble(const Speaker &speaker, float seconds, unsigned seed) {
    static constexpr Vowel vowels[] = {Ah, Eh, Ee, Oh, Oo, Uh, Uh, Eh};
    static constexpr Start starts[] = {
        Start::Tongue, Start::Lips, Start::Hum, Start::Breath, Start::Tongue, Start::Voice};
    std::minstd_rand random(seed);
    const auto between = [&](float least, float most) {
        return Lerp(least, most, static_cast<float>(random() % 1000) / 1000);
    };
    std::vector<Syllable> syllables;
    float melody = 1.25f;
    // The melody sinks by less than 0.09 a syllable, and the first one to start below 0.85 closes
    // the sentence, drawn out. From 1.25 that takes at least five falls.
    for (float spoken = 0; spoken < seconds;) {
        const bool sentenceEnds = melody < 0.85f;
        const float length = between(0.07f, 0.16f) * (sentenceEnds ? 1.7f : 1), next = melody - between(0, 0.09f);
        const Vowel from = vowels[random() % std::size(vowels)];
        syllables.push_back({starts[random() % std::size(starts)], from, random() % 3 ? from : Ee, length,
            {melody, melody * between(0.98f, 1.15f), next}, between(0.6f, 1)});
        melody = next;
        if (sentenceEnds) melody = between(1.15f, 1.4f);
        // The 0.06 s stands in for the onset, which differs by kind, so the result only comes near
        // the seconds asked for.
        spoken += length + 0.06f;
        if (!sentenceEnds) continue;
        // A faint, breathy syllable after a pause parts the sentences, already at the pitch where
        // the next one starts.
        syllables.push_back({Start::Breath, Uh, Uh, 0.05f, {melody, melody, melody}, 0.3f, between(0.2f, 0.5f)});
        spoken += syllables.back().pause + 0.12f;
    }
    return Speak(speaker, 0.3f, syllables, seed);
}

}
