/*
 * Gives the player at this device a third-person body when online, and keeps it in step with his
 * team, place and vehicle. Creation copies his player record, has the characters streamer build
 * the body and hands it to the player controller; deletion takes both references away again.
 * Vehicle events from the game manager are passed on to whichever body the controller holds.
 */
#include "multiplayer/multi_player_characters.h"

#include "appearance/characters_manager.h"
#include "core/game_controller.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "ui/characters_dialog.h"

namespace game {

void MultiPlayerCharacters::OnCreated() {
    Instance = this;
    if (!Online()) SetEnabled(false);
}

void MultiPlayerCharacters::OnStart() {
    GameManager::Instance->OnPlayerEnterVehicleEvent.Add(this, &MultiPlayerCharacters::PlayerEnteredVehicle);
    GameManager::Instance->OnPlayerExitVehicleEvent.Add(this, &MultiPlayerCharacters::PlayerExitedVehicle);
}

void MultiPlayerCharacters::CreatePlayerCharacter() {
    const MPPlayerInfo *me = MPClient::Instance->myPlayerInfo();
    if (!me || !MPCharactersStreamer::Instance) return;
    // A copy is changed, so the shared player record keeps its own team and character while the
    // body is built from the choice waiting in the game controller.
    MPPlayerInfo chosen = *me;
    chosen.playerTeam = GameController::Instance->tmpTeam;
    chosen.playerCharacter = GameController::Instance->tmpCharacter;
    CharacterInfo *character = MPCharactersStreamer::Instance->CreateCharacter(chosen, CharacterConfigType::Player3RD);
    playerCharacter = character ? character->Get<Player3RDCharacter>() : nullptr;
    if (!playerCharacter) return;
    character->team = player::Team();
    playerCharacter->Initialize();
    TakeControl();
    Tell(&CharactersDialog::CreateCharacterViews);
}

// Needs a body: playerCharacter is used here without a test.
void MultiPlayerCharacters::TakeControl() {
    PlayerController::Instance->current3RDCharacter = playerCharacter;
    playerCharacter->ConfigPlayerControlled();
}

void MultiPlayerCharacters::DeletePlayerCharacter() {
    if (!playerCharacter) return;
    // Dispose comes first, while characterInfo can still be reached through the body.
    playerCharacter->Dispose();
    playerCharacter->characterInfo->DeleteCharacter();
    playerCharacter = nullptr;
    PlayerController::Instance->current3RDCharacter = nullptr;
}

void MultiPlayerCharacters::RespawnPlayerCharacter(Vec3 position) {
    if (!playerCharacter) return;
    playerCharacter->Object().SetPose(position, FromAngles(0, PlayerPosition::Instance->GetPlayerRotation(), 0));
    playerCharacter->characterInfo->Initialize();
    playerCharacter->ConfigPlayerControlled();
}

// No body counts as ready, so whoever waits on this is not held up when creation gave none.
bool MultiPlayerCharacters::CharacterReady() const {
    return !playerCharacter || playerCharacter->characterInfo->GenerationComplete();
}

void MultiPlayerCharacters::PlayerEnteredVehicle(VehicleInfo *vehicle, int seat) {
    if (Player3RDCharacter *body = PlayerController::Instance->current3RDCharacter.Get())
        body->characterInfo->SetInVehicle(vehicle, seat);
}

void MultiPlayerCharacters::PlayerExitedVehicle(VehicleInfo *) {
    if (Player3RDCharacter *body = PlayerController::Instance->current3RDCharacter.Get())
        body->characterInfo->RemoveVehicle();
}

}
