#pragma once

#include "core/game.h"

namespace game {

class Player3RDCharacter;

class TeammateSelfHeal : public Component {
public:
    Ref<Player3RDCharacter> character;
    float healTimer = 0, armourTimer = 0; // seconds left

    bool IsHealing() const { return healTimer > 0 || armourTimer > 0; }
    void TryStartSelfHeal();
    void SelfHealUpdate();
    void CancelSelfHeal();

private:
    void OnSetUp() override;
};

}
