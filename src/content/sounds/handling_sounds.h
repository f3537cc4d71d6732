#pragma once

#include "core/game.h"

namespace content {

using namespace game;

/// Hands at work on guns and handcuffs.
class HandlingSounds {
public:
    static ClipPtr Pump();    // of a shotgun
    static ClipPtr Shell();   // pushed into it
    static ClipPtr Bolt();    // of a rifle: up, back, forward, down
    static ClipPtr Empty();   // the hammer falls on nothing
    static ClipPtr Cuffs();   // the ratchet runs and locks
    static ClipPtr Drawn();   // a weapon comes to hand
    static ClipPtr Kneels();  // cloth over knees
    static ClipPtr Refuels(); // the pump; repeats
};

}
