#pragma once

#include "core/game.h"

namespace content {

using namespace game;

/// What people let out without words. Several takes of each, for men and for women.
class Voices {
public:
    static const std::vector<ClipPtr> &Startled(bool woman);
    static const std::vector<ClipPtr> &Screams(bool woman);
    static const std::vector<ClipPtr> &CallsForHelp(bool woman);
    static const std::vector<ClipPtr> &Pain(bool woman);
    static const std::vector<ClipPtr> &Effort(bool woman);
    static const std::vector<ClipPtr> &Orders(bool woman); // of a cop: "Hey!", "Don't move!", "On the ground!"

    static ClipPtr Murmur(); // of a crowd; repeats
    static const std::vector<ClipPtr> &PoliceRadio();
};

}
