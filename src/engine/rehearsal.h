#pragma once

namespace engine {

/// Behind a loading screen the world is left out, which speeds loading up. Only one of each kind of surface that the
/// scenes hold is drawn, also of those that are switched off. Else the first sight of one would hold a frame up while
/// the graphics driver works out how to draw it.
class Rehearsal {
public:
    static void LeaveWorldOut(); // until the end
    static bool LeavesWorldOut();
    static void Begin(); // or go on with what has come since
    static bool Running();
    static void End(); // the world is drawn again, finished or not
};

}
