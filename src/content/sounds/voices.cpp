/*
 * Makes the cries, shouts and chatter of people out of spoken syllables, breath noise and effects.
 * The public methods hand a maker function, a number of takes and a loudness to Takes, which
 * queues a clip for each and keeps them in a static list per sex. Murmur and PoliceRadio instead
 * mix babble into finished scenes of their own. Takes differ by their syllables and seeds, so a
 * given take sounds the same whenever it is made.
 */
#include "content/sounds/voices.h"

#include "content/sounds/noises.h"
#include "content/sounds/speech.h"

namespace content {

namespace {

using Maker = Wave (*)(const Speaker &, unsigned take);

// Fills up the list at index 0 for men or 1 for women and returns it. Takes already there are
// kept, so later calls just hand out the same clips. `made` must outlive the returned reference,
// which the callers ensure with static arrays.
const std::vector<ClipPtr> &Takes(
    std::vector<ClipPtr> (&made)[2], bool woman, unsigned count, Maker make, float loudness) {
    std::vector<ClipPtr> &clips = made[woman];
    // Captured by value, because the lambda may run after this call has returned.
    for (unsigned take = static_cast<unsigned>(clips.size()); take < count; ++take)
        clips.push_back(Beside([=] { return make(woman ? Woman : Man, take).ClipAsLoudAs(loudness); }));
    return clips;
}

Wave Gasp(const Speaker &speaker, float seconds, unsigned seed) {
    // The breath swells until 70 percent of its time and then breaks off quickly, as when air is
    // drawn in. Both curves given to the mouth rise meanwhile and scale with the speaker.
    const Wave air = Wave::Noise(seconds, seed).Gain({{0, 0}, {seconds * 0.7f, 1}, {seconds, 0}});
    return ThroughMouth(air, {{0, 500 * speaker.mouth}, {seconds, 900 * speaker.mouth}},
        {{0, 1300 * speaker.mouth}, {seconds, 1900 * speaker.mouth}}, speaker.mouth, 1);
}

Wave Startle(const Speaker &speaker, unsigned take) {
    if (take == 0) return Speak(speaker, 0.6f, {{Start::Breath, Ah, Uh, 0.24f, {1.5f, 2.3f, 1.3f}}}, 5);
    if (take == 1) return Speak(speaker, 0.5f, {{Start::Voice, Oh, Uh, 0.30f, {1.4f, 2.2f, 1.2f}}}, 6);
    Wave gasp = Gasp(speaker, 0.22f, 7);
    // The gasp is brought to a peak of 0.5 first, so that its level against the cry does not
    // depend on the noise. The cry starts at 0.23 seconds, right after the 0.22 seconds of breath.
    return gasp.Gain(0.5f / gasp.Peak())
        .Add(Speak(speaker, 0.7f, {{Start::Voice, Ah, Ah, 0.2f, {1.9f, 2.6f, 1.8f}}}, 8), 1, 0.23f);
}

Wave Scream(const Speaker &speaker, unsigned take) {
    const Vowel wide{760, 1850};
    const std::vector<Syllable> takes[] = {{{Start::Voice, wide, wide, 1.35f, {2.4f, 4.1f, 2.9f}}},
        {{Start::Breath, Eh, wide, 0.6f, {3.0f, 4.7f, 3.9f}}},
        {{Start::Voice, wide, wide, 0.42f, {2.8f, 3.9f, 3.6f}},
            {Start::Breath, wide, wide, 0.75f, {3.7f, 4.4f, 2.5f}}}};
    // `take` indexes the array unchecked, so Screams must not ask for more than the three listed
    // here.
    Wave scream = Speak(speaker, 1, takes[take], 11 + take);
    // The throat tears
    return scream.Multiply(Wave::Noise(scream.Seconds(), 17 + take).BandPass(75, 0.8f).Gain(6).Raise(1))
        .Drive(2)
        .Room(0.25f, 0.15f);
}

Wave CallForHelp(const Speaker &speaker, unsigned take) {
    // Two tones, the second a third lower: so one calls over a distance
    const float high = 2.5f + 0.25f * static_cast<float>(take);
    const Vowel first = take == 1 ? Ah : Eh;
    return Speak(speaker, 0.8f,
        {{Start::Breath, first, Eh, 0.26f, {high * 0.8f, high, high}},
            {take == 2 ? Start::Lips : Start::Hum, Eh, take == 1 ? Oh : Ee, 0.48f,
                {high * 0.84f, high * 0.82f, high * 0.7f}}},
        21 + take)
        .Room(0.3f, 0.2f);
}

Wave Hurt(const Speaker &speaker, unsigned take) {
    switch (take) {
    case 0: // "Ow!"
        return Speak(speaker, 0.75f, {{Start::Voice, Ah, Oo, 0.36f, {2.0f, 2.4f, 1.1f}}}, 31);
    case 1: // "Argh!"
        return Speak(speaker, 0.95f, {{Start::Voice, Ah, Uh, 0.55f, {1.5f, 1.9f, 0.75f}}}, 32);
    default: // Air knocked out
        return Speak(speaker, 0.7f, {{Start::Breath, Uh, Uh, 0.2f, {1.5f, 1.3f, 0.7f}}}, 33)
            .Add(Gasp(speaker, 0.25f, 34), 0.15f, 0.3f);
    }
}

Wave Strain(const Speaker &speaker, unsigned take) {
    switch (take) {
    case 0: // "Hngh!", with the mouth shut
        // A short puff of breath follows at 0.37 seconds, once the held tone of 0.3 seconds is
        // over.
        return Speak(speaker, 0.85f, {{Start::Hum, {300, 1100}, {340, 1250}, 0.3f, {1.1f, 1.35f, 1.1f}}}, 41)
            .Add(Speak(speaker, 0.4f, {{Start::Breath, Uh, Uh, 0.07f, {1.2f, 1, 0.8f}, 0.6f}}, 42), 1, 0.37f);
    case 1: // "Hup!"
        return Speak(speaker, 0.6f, {{Start::Breath, Uh, {350, 900}, 0.13f, {1.2f, 1.6f, 1.4f}}}, 43);
    default: // "Hah!"
        return Speak(speaker, 0.7f, {{Start::Breath, Ah, Uh, 0.18f, {1.3f, 1.5f, 0.9f}}}, 44);
    }
}

Wave Order(const Speaker &speaker, unsigned take) {
    // Shared by all orders, so that they get the same effort and the same echo. The seed follows
    // the take.
    const auto shout = [&](const std::vector<Syllable> &syllables) {
        return Speak(speaker, 0.8f, syllables, 51 + take).Room(0.2f, 0.15f);
    };
    switch (take) {
    case 0: // "Hey!"
        return shout({{Start::Breath, Eh, Ee, 0.3f, {1.7f, 2.1f, 1.5f}}});
    case 1: // "Don't move!"
        return shout(
            {{Start::Tongue, Oh, Oo, 0.17f, {1.8f, 2.0f, 1.9f}}, {Start::Hum, Oo, Oo, 0.26f, {2.0f, 2.1f, 1.4f}}});
    case 2: // "Drop it!"
        return shout({{Start::Tongue, Ah, Ah, 0.17f, {1.9f, 2.2f, 1.9f}},
            {Start::Lips, Ee, Ee, 0.1f, {1.7f, 1.6f, 1.4f}, 0.7f}});
    default: // "On the ground!"
        return shout({{Start::Voice, Ah, Ah, 0.13f, {1.6f, 1.8f, 1.7f}},
            {Start::Tongue, Uh, Uh, 0.06f, {1.6f, 1.6f, 1.6f}, 0.7f},
            {Start::Tongue, Ah, Oo, 0.32f, {1.9f, 2.2f, 1.3f}}});
    }
}

}

const std::vector<ClipPtr> &Voices::Startled(bool woman) {
    // Each kind of cry needs an array of its own: Takes tells entries apart by sex and number but
    // not by maker, so a shared one would return the wrong sounds.
    static std::vector<ClipPtr> made[2];
    return Takes(made, woman, 3, Startle, -17);
}

const std::vector<ClipPtr> &Voices::Screams(bool woman) {
    static std::vector<ClipPtr> made[2];
    return Takes(made, woman, 3, Scream, -11);
}

const std::vector<ClipPtr> &Voices::CallsForHelp(bool woman) {
    static std::vector<ClipPtr> made[2];
    return Takes(made, woman, 3, CallForHelp, -12);
}

const std::vector<ClipPtr> &Voices::Pain(bool woman) {
    static std::vector<ClipPtr> made[2];
    return Takes(made, woman, 3, Hurt, -15);
}

const std::vector<ClipPtr> &Voices::Effort(bool woman) {
    static std::vector<ClipPtr> made[2];
    return Takes(made, woman, 3, Strain, -21);
}

const std::vector<ClipPtr> &Voices::Orders(bool woman) {
    static std::vector<ClipPtr> made[2];
    return Takes(made, woman, 4, Order, -12);
}

ClipPtr Voices::Murmur() {
    static const ClipPtr made = Beside([] {
        constexpr float Seconds = 9;
        // Loop has to come before anything is added. Otherwise late voices would lengthen the
        // crowd instead of running on into its beginning.
        Wave crowd = Wave::Silence(Seconds).Loop();
        for (unsigned i = 0; i < 6; ++i) {
            const Speaker &kind = i % 2 ? Woman : Man;
            const float other = static_cast<float>(i);
            // Men and women alternate, and the pitch factor climbs from 0.85 to 1.2, so that no
            // two of the six voices are alike. Each is asked to talk for 5.4 of the 9 seconds.
            Wave talk = Babble({kind.pitch * (0.85f + 0.07f * other), kind.mouth}, Seconds * 0.6f, 61 + i);
            crowd.Add(talk, 0.6f, 1.5f * other); // each is heard out of the crowd for a while
            // Filters `talk` itself, so the two additions below are dull, soft copies that fill
            // the background. This must follow the clear one above.
            talk.LowPass(1500);
            crowd.Add(talk, 0.22f, 1.5f * other + 3.1f).Add(talk, 0.15f, 1.5f * other + 5.7f);
        }
        return crowd.HighPass(160).LowPass(3800).Room(0.4f, 0.25f).ClipAsLoudAs(-24);
    });
    return made;
}

const std::vector<ClipPtr> &Voices::PoliceRadio() {
    static const std::vector<ClipPtr> made = [] {
        std::vector<ClipPtr> clips;
        for (unsigned take = 0; take < 4; ++take)
            clips.push_back(Beside([take] {
                const float talks = 1.1f + 0.35f * static_cast<float>(take);
                const Wave words = Babble(take % 2 ? Man : Woman, talks, 71 + take * 3);
                // The words start at 0.14, so this lies 0.02 seconds after they finish. The hiss
                // below lasts until then.
                const float ends = 0.16f + words.Seconds();
                Wave radio = Wave::Tone(Wave::Sine, 0.09f, 1180).Fade(0.005f, 0.005f).Gain(0.1f);
                radio.Add(words, 1, 0.14f).Add(Wave::Noise(ends, 3), 0.035f);
                // Raising the peak to 6 before Drive squashes nearly everything against the limit,
                // as in a cheap, overloaded radio. The band pass afterwards takes the edge off the
                // distortion.
                radio.HighPass(450).LowPass(2900).Gain(6 / radio.Peak()).Drive(1).BandPass(1500, 0.4f);
                // The key is let go: the receiver hisses and falls silent
                radio.Add(Wave::Noise(0.17f, 4).BandPass(2100, 0.5f).Fade(0.002f, 0.01f), 0.3f, ends)
                    .Add(Click(1900, 5), 0.3f, ends + 0.17f);
                return radio.ClipAsLoudAs(-19);
            }));
        return clips;
    }();
    return made;
}

}
