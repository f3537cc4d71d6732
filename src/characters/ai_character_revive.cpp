/*
 * Lets the player bring a fallen crew member back by holding a button beside him, at the cost of
 * one medkit. ReviveUpdate decides in each step whether to make, keep or withdraw this member's
 * offer. The static offered and offeredDistanceSqr are shared by all members, so that one prompt
 * is up at a time; who holds the offer gives it back through ClearOffer.
 */
#include "characters/ai_character_revive.h"

#include "characters/ai_character_fixed_update.h"
#include "core/game_colors.h"
#include "core/player_data.h"
#include "engine/time.h"
#include "menu/hold_to_load.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/fp_weapon_list.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "ui/objectives_ui.h"

namespace game {

namespace {

bool HasMedKit() { return FP_WeaponList::Instance->HaveMedKit() >= 1; }

}

void AICharacterRevive::OnSetUp() {
    character = Get<Player3RDCharacter>();
    if (auto *steps = Get<AICharacterFixedUpdate>()) steps->aiRevive = this;
}

/// His body was taken away, or the player goes on in it.
void AICharacterRevive::OnDisabled() {
    // Only the holder may clear, or he would take another member's prompt off the screen.
    if (offered == this) ClearOffer();
}

/// Who stands is looked at now and then only.
bool AICharacterRevive::IsDown() {
    // The countdown is set only when he is found standing. A fall is thus noticed up to 3 seconds
    // late, but once he is down each call checks him.
    constexpr float Pause = 3; // seconds
    if (checkCountdown > 0) {
        checkCountdown -= Time::Delta();
        return false;
    }
    if (!character->characterInfo->IsAlive() && PlayerController::Instance->current3RDCharacter != character)
        return true;
    checkCountdown = Pause;
    return false;
}

void AICharacterRevive::ReviveUpdate() {
    if (!ObjectivesUI::Instance) return;
    if (!IsDown()) {
        if (offered == this) ClearOffer();
        return;
    }
    if (offered == this) {
        const bool canHold = !ObjectivesUI::Instance->ObjectiveTextActive();
        // Text on the screen stands for an offer made without a medkit. When the text goes, or a
        // medkit turns up meanwhile, the two values differ: the offer is dropped, and a later step
        // makes one that fits.
        if (!PlayerCanHelp(revivePosition) || canHold != HasMedKit())
            ClearOffer();
        else
            ShowHelping(canHold && ObjectivesUI::Instance->holdButtonScript->holding);
        return;
    }
    constexpr float ToHead = 0.7f; // share of the way
    const Vec3 point =
        character->characterHead ? Lerp(Position(), character->characterHead->Position(), ToHead) : Position();
    if (PlayerCanHelp(point)) Offer(point);
}

bool AICharacterRevive::PlayerCanHelp(Vec3 point) const {
    return PlayerController::Instance->playerState == PlayerState::OnFoot &&
           PlayerController::Instance->playerCharacterInfo->IsAlive() &&
           SquaredDistance(player::Place(), point) <= reviveDistanceSqr;
}

void AICharacterRevive::Offer(Vec3 point) {
    constexpr float Shown = 3; // seconds
    const float far = SquaredDistance(player::Place(), point);
    // A nearer member takes the offer over without ClearOffer. The distance he must beat is the
    // one measured when the offer was made.
    if (offered && far >= offeredDistanceSqr) return;
    offered = this;
    offeredDistanceSqr = far;
    revivePosition = point;
    ObjectivesUI &screen = *ObjectivesUI::Instance;
    if (!HasMedKit()) {
        screen.ShowObjectiveText(point, "<sprite=12> You need a medkit to revive!", Shown);
        screen.HideHoldButton();
        return;
    }
    screen.HideObjectiveText();
    screen.ShowHoldButton(point, "Revive", GameColors::Instance->robberRed);
    if (screen.holdButtonScript) screen.holdButtonScript->OnLoadingComplete.Add(this, &AICharacterRevive::Revive);
}

/// As others see the player.
void AICharacterRevive::ShowHelping(bool on) {
    CharacterAnimations *body = PlayerController::Instance->playerCharacterInfo->animations.Get();
    // Acts on a change only, so switching off leaves tasks other than Reviving alone.
    if (body && on != (body->currentTask == CharacterTask::Reviving))
        body->SetTask(on ? CharacterTask::Reviving : CharacterTask::None);
}

void AICharacterRevive::ClearOffer() {
    ShowHelping(false);
    Tell(&ObjectivesUI::HideObjectiveText);
    Tell(&ObjectivesUI::HideHoldButton);
    offered = nullptr;
    offeredDistanceSqr = 0;
}

void AICharacterRevive::Revive() {
    // Ends the player's reviving task and frees the offer before the member stands up.
    ClearOffer();
    character->OnRevive();
    FP_WeaponList &items = *FP_WeaponList::Instance;
    items.SetMedKit(items.HaveMedKit() - 1);
    PlayerData::Instance->UpdateWeaponsData(Number(player::Team()));
}

}
