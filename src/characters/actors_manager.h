#pragma once

#include "core/game.h"

namespace game {

class AICharacter;

/// Fills the streets with people.
class ActorsManager : public Component {
public:
    static inline Ref<ActorsManager> Instance;
    AICharacter* SpawnPed(int type, Vec3 position, Vec3 angles);
};

}
