#pragma once

#include "core/game.h"

namespace content {

using namespace game;

/// Steps, impacts, doors and what the game itself plays. Each clip is computed once, when first asked for.
class WorldSounds {
public:
    static const std::vector<ClipPtr> &Steps(const std::string &surface); // four; tags of surfaces, any other is stone
    static const std::vector<ClipPtr> &Impacts(const std::string &surface); // of bullets; "Character" for bodies
    static ClipPtr Jump();
    static ClipPtr Land();
    static ClipPtr DoorSwings();

    static const std::vector<ClipPtr> &Struck(); // what the player himself feels
    static ClipPtr Death();
    static ClipPtr Blinded();
};

}
