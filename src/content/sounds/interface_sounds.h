#pragma once

#include "core/game.h"

namespace content {

using namespace game;

/// What the screen answers with, and what is played to the player alone.
class InterfaceSounds {
public:
    static ClipPtr Press();
    static ClipPtr Back();
    static ClipPtr Refuse();
    static ClipPtr MapOpens();
    static ClipPtr MapMark();
    static ClipPtr Notification();
    static ClipPtr Chat();
    static ClipPtr CountdownTick();
    static ClipPtr CountdownGo();
    static ClipPtr Money();
    static ClipPtr LevelUp();

    static ClipPtr Won(Team team);
    static ClipPtr Lost(Team team);
};

}
