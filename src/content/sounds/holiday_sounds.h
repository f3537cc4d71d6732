#pragma once

#include "core/game.h"

namespace content {

using namespace game;

enum class Burst { Boom, Bang, Willow };

/// Halloween with its reaper, Christmas and the fireworks.
class HolidaySounds {
public:
    static ClipPtr ReaperBreathes();                    // repeats
    static const std::vector<ClipPtr> &ReaperScreams(); // takes, as the next
    static const std::vector<ClipPtr> &ReaperShrieks();
    static ClipPtr ScytheSwings();
    static ClipPtr ScytheHits();
    static ClipPtr Mist(); // repeats

    static ClipPtr CandyFound();
    static ClipPtr Ghost();
    static ClipPtr WitchLaughs();
    static ClipPtr HauntedHouse(); // repeats

    static ClipPtr SleighBells(); // these two repeat
    static ClipPtr ChurchBells();
    static const std::vector<ClipPtr> &SnowSteps();

    static const std::vector<ClipPtr> &RocketStarts();
    static ClipPtr RocketBursts(Burst kind);
    static ClipPtr RocketCrackles();
    static ClipPtr RocketEcho(); // rolls between the houses
};

}
