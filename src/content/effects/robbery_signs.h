#pragma once

#include "core/game.h"

namespace game {
class TheDrill;
}

namespace content {

using namespace game;

/// A red lamp flashes over the business's front door, and its windows with it, as long as somebody robs it. Whoever is
/// inside is spared.
void AddAlarmLamps(SceneObject &parent, int business, std::function<bool()> robbed);

/// A dial over the drill, which fills while it works.
void AddDial(TheDrill &drill);

}
