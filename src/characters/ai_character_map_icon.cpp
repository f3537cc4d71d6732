/*
 * Keeps a character's dot on the map through MapUIManager, with IconId as the link: while it is -1
 * there is no dot, and updates do nothing. SetupIcon makes the dot, physics steps move it, and
 * death sends the health with a forced position. For helpers of the police, streaming in and out
 * makes and deletes it.
 */
#include "characters/ai_character_map_icon.h"

#include "characters/ai_character_fixed_update.h"
#include "core/game_colors.h"
#include "engine/navigation.h"
#include "engine/random.h"
#include "engine/time.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/the_player.h"
#include "ui/map_ui_manager.h"

namespace game {

void AICharacterMapIcon::OnSetUp() {
    characterInfo = Get<CharacterInfo>();
    agent = Get<NavAgent>();
    if (auto *steps = Get<AICharacterFixedUpdate>()) steps->aiMapIcon = this;
}

void AICharacterMapIcon::OnCreated() {
    if (characterInfo->health) characterInfo->health->OnDeath.Add(this, &AICharacterMapIcon::UpdateIconStatus);
}

void AICharacterMapIcon::SetupIcon(Color colour) {
    constexpr int NoPlayer = 1;
    constexpr float Size = 0.5f;
    // A second call keeps the dot and its first colour. Without a manager IconId stays -1, so a
    // later call can try again.
    if (IconId == -1 && MapUIManager::Instance)
        IconId = MapUIManager::Instance->CreateMPlayerIcon(NoPlayer, colour, Size);
}

void AICharacterMapIcon::DeleteIcon() {
    if (IconId != -1) Tell(&MapUIManager::DeleteMPlayerIcon, IconId);
    IconId = -1;
}

void AICharacterMapIcon::UpdateIconStatus() {
    if (IconId == -1) return;
    Tell(&MapUIManager::UpdateMPlayerStatus, IconId, characterInfo->health->GetHealth());
    IconPositionUpdate(true);
}

void AICharacterMapIcon::IconPositionUpdate(bool forced) {
    if (IconId != -1) IconPositionUpdate(Position(), forced, false, false);
}

/// Dots follow walkers now and then, riders in every step, and let those who stand be.
void AICharacterMapIcon::IconPositionUpdate(Vec3 position, bool forced, bool inVehicle, bool everyStep) {
    constexpr float AtLatest = 0.2f; // seconds
    if (IconId == -1) return;
    const bool rides = inVehicle && !everyStep;
    // On the mesh the timer runs for who moves or rides, off it for riders alone. For who stands
    // it keeps its value, which is not negative after an update, so only a forced call moves his
    // dot.
    if (agent && agent->IsOnMesh() ? !agent->stopped || rides : rides)
        updateTimer -= Time::Step;
    else if (inVehicle && everyStep)
        updateTimer = -1;
    if (updateTimer >= 0 && !forced) return;
    // Drawn anew each time, so that dots made together do not all move in the same step.
    updateTimer = Random::Shared().Real(Time::Step, AtLatest);
    Tell(&MapUIManager::SetMPlayerPosition, IconId, position, true, true, forced);
}

// Helpers of the police

void AIOtherCopMapIcon::OnSetUp() {
    characterInfo = Get<CharacterInfo>();
    aiMapIcon = Get<AICharacterMapIcon>();
}

void AIOtherCopMapIcon::OnCreated() {
    characterInfo->OnCharacterStreamIn.Add(this, &AIOtherCopMapIcon::HandleStreamIn);
    characterInfo->OnCharacterStreamOut.Add(aiMapIcon.Get(), &AICharacterMapIcon::DeleteIcon);
}

void AIOtherCopMapIcon::HandleStreamIn() {
    // The wanted level is read only here, as he streams in; a dot once made stays until he streams
    // out, even if the level falls.
    if (player::WantedLevel() > 0) aiMapIcon->SetupIcon(GameColors::Instance->copBlue);
}

}
