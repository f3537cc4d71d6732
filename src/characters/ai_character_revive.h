#pragma once

#include "core/game.h"

namespace game {

class Player3RDCharacter;

/// Offers to revive a fallen crew member when the player stands beside him.
class AICharacterRevive : public Component {
public:
    Ref<Player3RDCharacter> character;
    float reviveDistanceSqr = 9; // square metres
    Vec3 revivePosition = Zero;
    float checkCountdown = 0; // seconds

    // One is offered at a time, the nearest
    static inline int offeredId = 0; // character id; 0: nobody
    static inline float offeredDistanceSqr = 0;

    void ReviveUpdate(); // in each physics step
};

}
