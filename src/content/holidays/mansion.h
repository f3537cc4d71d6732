#pragma once

#include "engine/object.h"

namespace game {
class HalloweenBlackMyst;
}

namespace content::holidays {

/// The candy hunt in the mansion's rooms, with its ghosts. Switched on and off with Halloween.
engine::SceneObject &MakeMansionHunt(engine::SceneObject &parent);
/// Mist, laughter and a riddle before its door, likewise. The answer is the mist.
engine::SceneObject &MakeMansionGrounds(engine::SceneObject &parent);
/// Thick black smoke with its sound, which waits for `Play`.
game::HalloweenBlackMyst &AddBlackMist(engine::SceneObject &to);

}
