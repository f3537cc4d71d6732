#pragma once

#include "content/sounds/synthesizer.h"

namespace content {

struct Speaker {
    float pitch, mouth; // hertz in calm speech; the mouth's resonances against a man's
};
constexpr Speaker Man{118, 1}, Woman{208, 1.17f};

/// The mouth's two lowest resonances, in hertz.
struct Vowel {
    float first, second;
};
constexpr Vowel Ah{790, 1280}, Eh{580, 1780}, Ee{310, 2250}, Oh{520, 900}, Oo{340, 860}, Uh{600, 1180};

/// How a syllable begins: h, b, d, m or with the voice itself.
enum class Start { Voice, Breath, Lips, Tongue, Hum };

struct Syllable {
    Start start;
    Vowel from, to;
    float seconds;
    float rises[3]; // the pitch at its beginning, a third in and at its end, against calm speech
    float loud = 1;
    float pause = 0; // before it
};

/// Colours a throat's sound by the resonances of the mouth, the two lowest in hertz.
Wave ThroughMouth(const Wave &throat, const Curve &first, const Curve &second, float mouth, float strain);

/// Strain: 0.1 soft, 0.3 speech, 0.7 shouted, 1 screamed.
Wave Speak(const Speaker &speaker, float strain, const std::vector<Syllable> &syllables, unsigned seed);
Wave Babble(const Speaker &speaker, float seconds, unsigned seed); // talks on, and nobody understands a word

}
