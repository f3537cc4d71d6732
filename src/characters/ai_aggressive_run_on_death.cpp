/*
 * Replaces a character's usual death handling with flight: he loses his weapon, becomes a
 * pedestrian and jogs away.
 */
#include "characters/ai_aggressive_run_on_death.h"

#include "characters/ai_character.h"
#include "characters/ai_pedestrian.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "weapons/character_weapons.h"

namespace game {

void AIAggressiveRunOnDeath::OnSetUp() { characterAI = Get<AICharacter>(); }

void AIAggressiveRunOnDeath::OnStart() {
    // Without this the usual handler would answer the same death as well.
    characterAI->UnsubscribeOnDeath();
    characterAI->characterInfo->health->OnDeath.Add(this, &AIAggressiveRunOnDeath::HandleDeath);
}

void AIAggressiveRunOnDeath::HandleDeath() {
    constexpr float Runs = 30, Far = 10; // seconds, metres
    CharacterInfo &character = *characterAI->characterInfo;
    if (character.weapons) character.weapons->RemoveWeapon();
    characterAI->MakePedestrian();
    // aiPedestrian is used here, so MakePedestrian has to come first.
    characterAI->aiPedestrian->IncreaseInteligence(Runs, Far, AIPedestrian::Outdoors());
    character.animations->ChangeMovement(MovementState::Jogging);
}

}
