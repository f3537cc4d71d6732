#pragma once

#include "core/game.h"

namespace content {

using namespace game;

/// Steps, impacts, people and the interface. Each clip is computed once, when first asked for.
class WorldSounds {
public:
    static const std::vector<ClipPtr> &Steps(const std::string &surface); // four; tags of surfaces, any other is stone
    static const std::vector<ClipPtr> &Impacts(const std::string &surface); // of bullets; "Character" for bodies
    static ClipPtr Jump();
    static ClipPtr Land();
    static ClipPtr Swim();

    static const std::vector<ClipPtr> &Grunts(bool woman);
    static ClipPtr BodyFalls();
    static ClipPtr Heartbeat(); // repeats

    static ClipPtr Tap();
    static ClipPtr Back();
    static ClipPtr Refused();
    static ClipPtr Notice();
    static ClipPtr Cash();
    static ClipPtr HitMark();

    static ClipPtr Death();
    static ClipPtr Blinded();
    static ClipPtr MissionComplete(Team team);
};

}
