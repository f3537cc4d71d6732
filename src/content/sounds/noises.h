#pragma once

#include "content/sounds/synthesizer.h"

namespace content {

/// What struck, scraped and blown things sound by, for all sounds to be put together from.
struct Partial {
    float hertz, halfLife, gain = 1;
};
Wave Ring(const std::vector<Partial> &partials);                               // a struck thing
Wave Thump(float hertz, float halfLife);                                       // deep and short
Wave Hit(float hertz, float halfLife, unsigned seed, float narrowness = 0.8f); // a short noise
Wave Click(float hertz, unsigned seed);                                        // small metal parts that meet

/// Small things that fall, each with a tone of its own.
struct Tinkling {
    float lowest, highest, halfLife;
};
Wave Tinkle(float seconds, const Curve &perSecond, const Tinkling &things, unsigned seed);

Wave Rub(float seconds, const Curve &hertz, unsigned seed); // swells and dies away: cloth, a drawer, a blade in the air
Wave Creak(float seconds, const Curve &hertz, float wood, unsigned seed); // sticks and slips; the wood's own tone

// Instruments
float Hertz(float note); // 60 is the middle C
Wave Brass(float note, float seconds);
Wave Chime(float note, float seconds);
Wave Drum(float hertz, float seconds);
Wave Snare(float seconds, unsigned seed);

}
