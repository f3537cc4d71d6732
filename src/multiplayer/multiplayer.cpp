/*
 * Runs the local player's online life: choice of team, spawning, death, wanted time, special areas
 * and the health the server reports. Team change and spawning form a cycle in which isSpawned, the
 * client's player record, the streamers and the screen are switched together. A periodic update
 * counts the wanted time down between the server's messages and refreshes the areas on the map.
 * Position tests go through PositionOf, so the same area checks serve this player and remote ones.
 */
#include "multiplayer/multiplayer.h"

#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "engine/physics.h"
#include "engine/scene.h"
#include "engine/time.h"
#include "heists/mp_heists.h"
#include "houses/house_heists.h"
#include "menu/loading_screen.h"
#include "multiplayer/mp_actors_manager.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/mp_vehicles_streamer.h"
#include "multiplayer/multi_player_characters.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "ui/death_ui.h"
#include "ui/map_ui_manager.h"
#include "ui/multiplayer_ui.h"
#include "ui/objectives_ui.h"
#include "ui/stats_ui.h"
#include "ui/weaps_stats_ui.h"
#include "weapons/weaps_manager.h"
#include "world/scene_streamer.h"

namespace game {

namespace {

constexpr float Second = 1;
constexpr const char *Lobby = "TeamLobby";

Color ArrowColor(Color GameColors::*color) { return (*GameColors::Instance).*color; }

}

void Multiplayer::OnCreated() { Instance = this; }

void Multiplayer::OnStart() {
    if (GameManager::Instance && GameManager::Instance->playerCharacterInfo)
        GameManager::Instance->playerCharacterInfo->health->MultiplayerTakeDamage.Add(
            &Client(), &MPClient::SendPlayerTakeDamage);
    // Characters do not collide with one another online.
    Physics::SetLayersMeet(layer::Character, layer::Character, false);
    if (PlayerController::Instance) weapsManager = PlayerController::Instance->weapsManager;
    OpenLobby();
    // Player numbers start at 1, so the loop includes Count() itself. It replays the update for
    // players who were connected before this scene started.
    for (int number = 1; number <= Client().playersList->Count(); number++)
        if (Client().playersList->IsPlayerConnected(number)) Client().OnPlayerInfoUpdated(number);
    for (const Ref<BoxCollider> &station : {otherAreas.policeStation1, otherAreas.policeStation2})
        if (station) station->SetEnabled(true);
}

// The lobby is laid over the running scene, and nothing is loaded where that scene does not exist.
void Multiplayer::OpenLobby() {
    if (Scenes::Exists(Lobby)) Scenes::LoadInBackground(Lobby, LoadMode::OnTop);
}

// Team, spawning, death

void Multiplayer::ChangePlayerTeam() {
    GameController &controller = *GameController::Instance;
    controller.loading->ShowLoadingScreen();
    // The weapons are stored under the team being left, so this must come before the choice is
    // cleared below.
    PlayerData::Instance->UpdateWeaponsData(Number(player::Team()));
    PlayerController::Instance->TurnPlayerOffCompletely();
    Tell(&SceneStreamer::Stream, false);
    // -1 marks that nothing is chosen. CreatePlayerCharacter reads both values, so a new choice
    // must be in place before SetPlayerTeam runs.
    controller.tmpTeam = controller.tmpCharacter = -1;
    isSpawned = false;
    Client().UpdateMyPlayerInfo();
    Tell(&MultiPlayerCharacters::DeletePlayerCharacter);
    OpenLobby();
}

void Multiplayer::SetPlayerTeam(Team team) {
    Tell(&MapUIManager::SetPlayerArrowColor,
        ArrowColor(team == Team::Cops ? &GameColors::copBlue : &GameColors::robberGrey));
    GameManager::Instance->UpdatePlayerMoney(false, 0);
    GameManager::Instance->currentMoney = static_cast<float>(player::Money());
    if (weapsManager) weapsManager->SyncWithTeamWeapons();
    Tell(&MPHeists::UpdateAllHeists);
    // The body takes its team from the game controller's tmpTeam, not from the argument given
    // here.
    Tell(&MultiPlayerCharacters::CreatePlayerCharacter);
}

void Multiplayer::OnSpawned() {
    // Set before UpdateMyPlayerInfo, the same order as on death and on a change of team.
    isSpawned = true;
    Client().UpdateMyPlayerInfo();
    Tell(&StatsUI::ClearHeistMoney);
    Tell(&HouseHeists::ResetHousesStolenCash, false);
    Tell(&ObjectivesUI::MPHideCashLoading);
    Tell(&WeapsStatsUI::HideHeistInfoButton);
    // The exchange empties the carried money and tests what was there: 500 becomes 0 and the
    // message appears, while a spawn with 0 stays silent. The next spawn therefore does not repeat
    // it.
    if (std::exchange(Client().myPlayerData().heistMoney, 0.0f) > 0)
        Tell(&ObjectivesUI::ShowNotification, "<color=red>Robbery Failed!</color>", "You were killed!", 7.0f);
    if (Client().charactersStreamer) Client().charactersStreamer->SyncCharactersWithPlayersList(true);
    Tell(&MPVehiclesStreamer::Stream, true);
    Tell(&MPActorsManager::Stream, true);
}

void Multiplayer::AfterPlayerDeath() {
    Client().ClearPlayersReviveInfo();
    isSpawned = false;
    Client().UpdateMyPlayerInfo();
}

// Vehicles

void Multiplayer::OnPlayerEnterVehicle(VehicleInfo *vehicle, int seat) {
    // Stored before the test, so a null vehicle clears the old one and nothing is reported.
    inVehicle = vehicle;
    if (!vehicle) return;
    Client().OnPlayerEnterVehicle(*vehicle, seat);
    // Anyone wanted is warned in any seat, but a robber who is not wanted is warned just as
    // driver: in seat 1 he sees nothing.
    if (vehicle->IsPoliceVehicle() && (wantedTimeLeft > 0 || (!player::IsCop() && seat == 0)))
        Tell(&ObjectivesUI::ShowNotification,
            Colored("This vehicle is tracked by <b><color=red>GPS</color></b>!", ArrowColor(&GameColors::copBlue)),
            "You can't escape the police in this vehicle!", 10.0f);
}

void Multiplayer::OnPlayerExitVehicle(VehicleInfo *vehicle) {
    inVehicle = nullptr;
    if (vehicle) Client().OnPlayerExitVehicle(*vehicle);
}

// Wanted

void Multiplayer::MultiplayerUpdate() {
    // Counting stops at 1: from 2 it goes to 1 and stays there until SetWantedTime brings the end.
    // The tick restarts from the present time, so a long frame takes off one second, not several.
    if (wantedTimeLeft >= 2 && Time::Now() - lastWantedTick >= Second) {
        lastWantedTick = Time::Now();
        if (CountsDown()) wantedTimeLeft--; // the end comes from the server
        Tell(&StatsUI::UpdateWantedTimer, wantedTimeLeft);
    }
    if (Time::Now() - lastAreaCheck > Second) ShowAreas();
}

/// A robber's time stands still in a police car, in a house, and on dangerous ground.
bool Multiplayer::CountsDown() const {
    if (player::IsCop()) return true;
    // The player record counts vehicles from 1 and the list from 0; a record of 0 asks for -1,
    // which is why the result is tested.
    const auto vehicle = Client().vehiclesList->GetVehicleInfo(Client().myPlayerData().inVehicle - 1);
    if (inVehicle && vehicle && vehicle->IsPoliceVehicle()) return false;
    if (GameManager::Instance->PlayerInHouseInterior() != -1 && Client().serverInfo.heistsMode == HeistsMode::Allow)
        return false;
    // Unlike InHighRiskArea, this counts an area just while it is shown on the map.
    for (const auto &area : highRiskAreas)
        if (area->shownOnMap && area->ContainsPoint(PositionOf(0))) return false;
    return !InOtherArea(0, 0) && !InOtherArea(0, 1);
}

void Multiplayer::SetWantedTime(int seconds) {
    // A value below 1 ends the wanted state and takes the timer and the map area away.
    wantedTimeLeft = seconds;
    if (seconds >= 1) {
        Tell(&StatsUI::ShowWantedTimer, seconds);
        Tell(&MapUIManager::SetPlayerArrowColor, ArrowColor(&GameColors::robberRed));
        return Tell(&MapUIManager::ShowWantedArea);
    }
    Tell(&StatsUI::HideWantedStats);
    if (!player::IsCop()) Tell(&MapUIManager::SetPlayerArrowColor, ArrowColor(&GameColors::robberGrey));
    Tell(&MapUIManager::HideWantedArea);
}

// Areas

Vec3 Multiplayer::PositionOf(int playerNumber) const {
    if (playerNumber != 0) return Client().playersList->GetCurrentPosition(playerNumber);
    return PlayerPosition::Instance ? player::Place() : Zero;
}

// The returned number is the area's place in the list, so removing an earlier entry would shift
// the later ones.
int Multiplayer::CreateHighRiskArea(Vec3 center, float radius) {
    highRiskAreas.push_back(std::make_shared<SphereZone>(SphereZone{center, radius}));
    return static_cast<int>(highRiskAreas.size()) - 1;
}

void Multiplayer::ShowAreas() {
    lastAreaCheck = Time::Now();
    const bool robberies = Client().serverInfo.heistsMode == HeistsMode::Allow;
    for (const auto &area : highRiskAreas) {
        // An area appears from three radii away: with a radius of 50 it shows within 150 of the
        // centre. Squares are compared to spare the root.
        const float sight = area->radius * 3;
        if (robberies && SquaredDistance(PositionOf(0), area->center) < sight * sight)
            Tell(&MapUIManager::ShowHighRiskArea, area);
        else
            Tell(&MapUIManager::HideHighRiskArea, area);
    }
}

bool Multiplayer::InHighRiskArea(int playerNumber) const {
    if (Client().serverInfo.heistsMode == HeistsMode::Disabled) return false;
    const Vec3 place = PositionOf(playerNumber);
    for (const auto &area : highRiskAreas)
        if (area->ContainsPoint(place)) return true;
    return false;
}

// A station that is not set, or an area number other than 0 and 1, gives false.
bool Multiplayer::InOtherArea(int playerNumber, int area) const {
    const BoxCollider *station = area == 0   ? otherAreas.policeStation1.Get()
                                 : area == 1 ? otherAreas.policeStation2.Get()
                                             : nullptr;
    return station && station->Bounds().Contains(PositionOf(playerNumber));
}

// What the server says of the player's health

void Multiplayer::OnTakeDamage(CharacterInfo *attacker, int health, int armour) {
    GameManager &manager = *GameManager::Instance;
    if (attacker) {
        manager.playerCharacterInfo->ShowShotInfo(&attacker->Object(), attacker->CharacterID(), true);
        if (Player3RDCharacter *body = PlayerController::Instance->current3RDCharacter.Get())
            body->OnPlayerControlledGetHit(attacker);
    }
    OnTakeDamage(health, armour, attacker ? manager.CalculateDamageForce(attacker) : Zero);
}

void Multiplayer::OnTakeDamage(int health, int armour, Vec3 force) {
    Tell(&DeathUI::ShowBloodScreen);
    // The force is stored before the health changes, so that anything SetHealth sets off finds the
    // force of this hit and not of the one before.
    GameManager::Instance->playerCharacterInfo->health->lastDamageForce = force;
    OnHPUpdate(health, armour);
}

void Multiplayer::OnHPUpdate(int health, int armour) {
    GameManager::Instance->playerCharacterInfo->health->SetHealth(
        static_cast<float>(health), static_cast<float>(armour));
}

void Multiplayer::ApplyStunGrenadeDamage(Vec3 position) {
    const Vec3 way = position - PositionOf(0);
    const float squared = SquaredLength(way), angle = Angle(way, PlayerPosition::Instance->forward());
    const bool behind = angle > 120, close = squared <= 25;
    // With his back to the flash the player is spared beyond 5 metres.
    if (behind && !close) return;
    // The time falls with the square of the distance and reaches 0 at 30 metres. Ahead at 20
    // metres it is 15 - 15 * 400 / 900, about 8.3 seconds; at 100 degrees to the side a third of
    // that, about 2.8. Behind at 4 metres it is 14.7 / 4, about 3.7.
    float seconds = 15 - 15 * squared / 900;
    if (behind)
        seconds *= 0.25f;
    else if (angle > 80)
        seconds /= 3;
    // The test precedes the clamp, which would otherwise turn a negative time into half a second.
    if (seconds > 0) Tell(&DeathUI::ShowBlindScreen, std::clamp(seconds, 0.5f, 10.0f));
}

}
