#pragma once

namespace engine {

/// Behind a loading screen nothing is drawn but one of each kind of surface that the scenes hold, also of those that
/// are switched off. Else the first sight of one would hold a frame up while the graphics driver works out how to draw
/// it.
class Rehearsal {
public:
    static void Begin(); // or go on with what has come since
    static bool Running();
    static void End(); // the world shows again, finished or not
};

}
