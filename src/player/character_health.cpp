/*
 * Keeps a character's health and armour and announces changes, hits and death through events.
 * Damage goes through TakeDamage, everything else through the setters, and both raise OnDeath only
 * when health falls from above zero, so a body dies once.
 */
#include "player/character_health.h"

#include "core/game_controller.h"
#include "player/character_info.h"

namespace game {

void CharacterHealth::OnSetUp() {
    characterInfo = Get<CharacterInfo>();
    if (characterInfo) characterInfo->health = this;
}

void CharacterHealth::Initialize() {
    SetHealth(defaultHealth, defaultArmour);
    drugged = 0;
    lastDamageForce = Zero;
    lastAttacker = nullptr;
}

void CharacterHealth::RestoreDefaultHealth() { SetHealth(defaultHealth, defaultArmour); }

void CharacterHealth::TakeDamage(float damage, Vec3 force, CharacterInfo *attacker, bool ignoreArmour) {
    const float before = currentHealth;
    if (currentArmour > 0 && !ignoreArmour) {
        currentArmour -= damage;
        // With armour 20 and damage 50, armour falls to -30, health loses those 30, and armour is
        // then set to 0.
        currentHealth += std::min(currentArmour, 0.0f); // what the armour could not hold
        currentArmour = std::max(currentArmour, 0.0f);
    } else {
        currentHealth -= damage;
    }
    currentHealth = std::max(currentHealth, 0.0f);
    lastDamageForce = force;
    lastAttacker = attacker;
    OnHealthUpdate(); // a listener may change the health

    // Health is read again after the listeners ran, so one that heals here can still prevent the
    // death.
    if (currentHealth > 0)
        OnTakeDamage(attacker);
    else if (before > 0)
        OnDeath();
    // The killing blow is passed on too, but hits on a body already dead are not.
    if (Online() && (currentHealth > 0 || before > 0)) MultiplayerTakeDamage();
}

void CharacterHealth::SetHealth(float health, float armour) {
    SetHealth(health);
    SetArmour(armour);
}

void CharacterHealth::SetHealth(float health) {
    const float before = currentHealth;
    currentHealth = health;
    OnHealthUpdate();
    if (before > 0 && currentHealth <= 0) OnDeath();
}

void CharacterHealth::SetArmour(float armour) {
    currentArmour = armour;
    OnHealthUpdate();
}

}
