#pragma once

#include "core/game.h"

namespace game {

class CharacterInfo;

class CharacterHealth : public Component {
public:
    Ref<CharacterInfo> characterInfo;
    float defaultHealth = 100, defaultArmour = 0;
    bool doNotDie = false; // never counts as dead
    float currentHealth = 0, currentArmour = 0;
    float drugged = 0; // seconds of effect left
    Vec3 lastDamageForce = Zero;
    Ref<CharacterInfo> lastAttacker; // who struck last, or none

    Event<> OnHealthUpdate, OnDeath, MultiplayerTakeDamage;
    Event<CharacterInfo *> OnTakeDamage; // attacker or none; the character lives on

    void Initialize();
    void RestoreDefaultHealth();
    void TakeDamage(float damage, Vec3 force, CharacterInfo *attacker, bool ignoreArmour);
    void SetHealth(float health, float armour);
    void SetHealth(float health);
    void SetArmour(float armour);
    float GetHealth() const { return currentHealth; }
    float GetArmour() const { return currentArmour; }

private:
    void OnSetUp() override;
};

}
