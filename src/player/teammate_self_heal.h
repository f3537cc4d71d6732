/*
 * Declares the timed treatment by which a teammate restores his own armour or health.
 */
#pragma once

#include "core/game.h"

namespace game {

class CharacterInfo;
class Player3RDCharacter;

class TeammateSelfHeal : public Component {
public:
    Ref<Player3RDCharacter> character;
    // StartTreatment is given a time for one and zero for the other, so they do not run together.
    float healTimer = 0, armourTimer = 0; // seconds left

    bool IsHealing() const { return healTimer > 0 || armourTimer > 0; }
    void TryStartSelfHeal();
    void SelfHealUpdate();
    void CancelSelfHeal();

private:
    void OnSetUp() override;
    void StartTreatment(float heal, float armour);
    void OnDamage(CharacterInfo *attacker);
    bool Buy(int shopEntry, int position);
};

}
