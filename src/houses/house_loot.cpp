/*
 * Runs one piece of loot: SetState shows or hides it and passes the change on to HouseHeists, and
 * a selection counts only while the loot is Available. Online the client just asks the server;
 * alone the state changes and the value is booked at once.
 */
#include "houses/house_loot.h"

#include "core/game_colors.h"
#include "core/game_controller.h"
#include "houses/house_heists.h"
#include "houses/house_object.h"
#include "multiplayer/mp_client.h"
#include "player/character_info.h"
#include "player/interactable_object.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "ui/death_ui.h"

namespace game {

void HouseLoot::OnSetUp() { Receive("OnInteractableSelected", &HouseLoot::OnInteractableSelected); }

void HouseLoot::SetState(HouseLootState state) {
    houseLootState = state;
    Tell(&HouseHeists::SetHouseLootState, interiorId, houseObject->objectId, state);
    Object().SetActive(state != HouseLootState::Hidden);
    // The model stays visible when Stolen, and only the cash on it goes.
    if (state == HouseLootState::Stolen) cashInteractable->Object().SetActive(false);
    if (state != HouseLootState::Available) return;
    cashInteractable->TransitionToState(0, true);
    cashInteractable->Object().SetActive(true);
}

void HouseLoot::OnInteractableSelected() {
    if (houseLootState != HouseLootState::Available || PlayerController::Instance->IsHandcuffed()) return;
    if (Online()) {
        Tell(&MPClient::SendHouseLootStealCommand, interiorId, houseObject->objectId);
        cashInteractable->TransitionToState(0, true); // it lies there until the server has given it to him
        return;
    }
    if (!Alone() || !player::Lives()) return;
    Tell(&DeathUI::ShowKillReward, Dollars(cashValue), GameColors::Instance->heistMoneyColor(), 2.0f);
    // Set before the booking, so that another selection fails the test for Available and cannot be
    // paid twice.
    SetState(HouseLootState::Stolen);
    Tell(&HouseHeists::RecordHouseHeist, interiorId, cashValue);
}

}
