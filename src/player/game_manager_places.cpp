/*
 * Moves the local player between vehicles, places and interiors, and keeps the money labels in
 * step with what he owns. Vehicle and shot events go to the single-player or the multiplayer side,
 * whichever is played. A teleport first leaves any interior, then moves the vehicle or takes the
 * player out of it, and remembers its arguments so that it can be repeated. Entering an interior
 * hides the city, leaving one brings it back, and both stamp the time that PlayerInInterior reads.
 * Money is either written at once or counted towards by a routine, which itself writes through the
 * immediate path.
 */
#include "player/game_manager.h"

#include "admin/movie_camera.h"
#include "characters/singleplayer.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "engine/graphics.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "houses/house_creator.h"
#include "houses/house_heists.h"
#include "houses/house_interior.h"
#include "houses/house_interior_ai.h"
#include "houses/interiors.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_vehicles_streamer.h"
#include "multiplayer/multiplayer.h"
#include "player/character_info.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/player_objective.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "ui/map_ui_manager.h"
#include "ui/objectives_ui.h"
#include "ui/weaps_stats_ui.h"
#include "vehicles/vehicle_info.h"
#include "weapons/shooting_controller.h"
#include "world/map_streamer.h"
#include "world/sky_manager.h"

namespace game {

namespace {

constexpr float VehicleDrop = 0.5f; // metres above the target
// Compared with a squared distance, so 10 here means about 3.16 metres.
constexpr float SameTeleport = 10;  // squared metres within which a teleport is repeated
// Cleared from the player camera on entering an interior. The exit does not set these bits again
// but has the controller restore the whole mask.
constexpr LayerMask HiddenInside = Bits(layer::Water, layer::Buildings, layer::StreetProps, layer::DestructibleParts,
    layer::Terrain, layer::CityDetail, layer::Vehicle);

}

// Vehicles and shots go on to the game that is played.

void GameManager::OnPlayerEnterVehicle(VehicleInfo *vehicle, bool stolen, int seat) {
    if (Alone())
        Singleplayer::Instance->OnPlayerEnterVehicle(vehicle, stolen);
    else if (Online())
        Multiplayer::Instance->OnPlayerEnterVehicle(vehicle, seat);
    // Listeners hear of it after the game mode has dealt with it, and also when neither mode is
    // on.
    OnPlayerEnterVehicleEvent(vehicle, seat);
}

void GameManager::OnPlayerExitVehicle(VehicleInfo *vehicle) {
    if (Alone())
        Singleplayer::Instance->OnPlayerExitVehicle(vehicle);
    else if (Online())
        Multiplayer::Instance->OnPlayerExitVehicle(vehicle);
    OnPlayerExitVehicleEvent(vehicle);
}

void GameManager::OnPlayerShoot(const std::vector<TargetHitInfo> &hits) {
    if (Alone())
        Singleplayer::Instance->OnPlayerShoot(hits, false);
    else if (Online())
        Multiplayer::Instance->OnPlayerShoot(hits);
}

void GameManager::OnPlayerKill() {
    if (Alone()) Singleplayer::Instance->OnPlayerKill();
}

void GameManager::SyncWithServerSettings(const ServerInfo &serverInfo) {
    Tell(&SkyManager::SetTime, serverInfo.gameTime, false);
}

// Teleports

void GameManager::TeleportPlayer(Vec3 position, bool keepVehicle) {
    // Without a given rotation the present heading is kept: that of the vehicle when he sits in
    // one, else his own.
    const VehicleInfo *vehicle = playerCharacterInfo->GetVehicle();
    TeleportPlayer(position, vehicle ? vehicle->Object().Angles() : Player->Angles(), keepVehicle);
}

void GameManager::TeleportPlayer(Vec3 position, Vec3 rotation, bool keepVehicle) {
    if (playerCharacterInfo->InInterior()) playerController->SetPlayerInterior(nullptr);
    if (VehicleInfo *vehicle = playerCharacterInfo->GetVehicle()) {
        // The vehicle comes along only if it is to be kept and he sits in seat 0. From another
        // seat he is taken out and travels alone, even with keepVehicle set.
        if (keepVehicle && playerCharacterInfo->GetVehicleSeat() == 0)
            vehicle->SetVehiclePosition(position + Up * VehicleDrop, rotation);
        else
            playerController->RemoveFromVehicle(true);
    }
    playerPosition->SetPlayerPosition(position, rotation, true, false);
    // Before the street beneath them goes
    Tell(&MPVehiclesStreamer::HurryStreamOut);
    if (MovieCamera::Filming()) // who films comes back to where his body stands
        playerController->current3RDCharacter->Object().SetPose(position, FromAngles(rotation));
    // RedoTeleportPlayer repeats the move from these three. The parameters are copies, so passing
    // the fields themselves back in is fine.
    lastTeleportPosition = position;
    lastTeleportRotation = rotation;
    lastTeleportKeepVehicle = keepVehicle;
}

void GameManager::RedoTeleportPlayer() {
    // Once he is further off than that, the old target no longer concerns him and nothing happens.
    if (SquaredDistance(playerPosition->position(), lastTeleportPosition) < SameTeleport)
        TeleportPlayer(lastTeleportPosition, lastTeleportRotation, lastTeleportKeepVehicle);
}

// Objectives

void GameManager::SetObjective(SceneObject *target, Vec3 position, float radius, Color colour, bool hideMarker) {
    // The marker is optional, while the objective itself is set in either case.
    if (!hideMarker && ObjectivesUI::Instance) ObjectivesUI::Instance->ShowObjectiveMarker(position, colour);
    playerObjective->SetObjective(target, position, radius);
}

void GameManager::StopObjective() {
    Tell(&ObjectivesUI::StopObjectiveMarker);
    playerObjective->StopObjective();
}

// Money on the screen

void GameManager::UpdatePlayerMoney(bool immediate, int amount) {
    // Only the first label is shortened, and only online from 100000 up: 99999 still appears as
    // "$99999".
    const auto shown = [](std::size_t label, int money) {
        const bool shorten = label == 0 && Online() && money >= 100000;
        return "$" + (shorten ? GameController::ShortMoney(money, -1) : std::to_string(money));
    };
    // The amount counts only on this path, which fills all labels and sets currentMoney.
    // CountMoney uses it for each step, so it must not start the routine.
    if (immediate) {
        for (std::size_t i = 0; i < moneyText.size(); ++i)
            if (moneyText[i]) moneyText[i]->SetText(shown(i, amount));
        currentMoney = static_cast<float>(amount);
        return;
    }
    const int money = player::Money();
    for (std::size_t i = 0; i < moneyText.size(); ++i) {
        if (!moneyText[i]) continue;
        moneyText[i]->color = GameColors::Instance->teamColor();
        // A label that is not on screen gets the final sum at once. A visible one starts the
        // count, and as one run writes all labels, a second must not start beside it.
        if (!moneyText[i]->IsActiveAndEnabled())
            moneyText[i]->SetText(shown(i, money));
        else if (!moneyRoutine.Running())
            Start(moneyRoutine, CountMoney());
    }
}

/// Counts up or down to the player's money, in about eleven steps.
Routine GameManager::CountMoney() {
    int target = player::Money() - 1; // differs, so that the first pass works out the step
    float step = 0;
    while (true) {
        if (const int money = player::Money(); money != target) {
            target = money;
            // The step is worked out afresh whenever the money changes during the count. From 100
            // to 1200 it is 1100 / 11 = 100: ten steps show 200 to 1100, and the last 100 is
            // written after the loop. A difference of 5 would give 0.45 and is raised to 1.
            step = Clamp(std::abs(currentMoney - static_cast<float>(target)) / 11, 1, 1111111);
        }
        // The step takes the sign of what is left, so a loss counts down.
        const float left = static_cast<float>(target) - currentMoney, next = currentMoney + std::copysign(step, left);
        if (std::abs(left) <= step || next == currentMoney)
            break; // of a large fortune a float does not hold every dollar
        UpdatePlayerMoneyTo(next);
        co_await Seconds(0.1f);
    }
    moneyRoutine = {};
    // Writes the exact whole sum, which the float steps need not hit.
    UpdatePlayerMoney(true, target);
}

void GameManager::UpdatePlayerMoneyTo(float amount) {
    UpdatePlayerMoney(true, static_cast<int>(amount));
    // The call above has just set currentMoney to the truncated sum. Putting the fraction back
    // keeps the pace: with a step of 4.545 from 100 the label shows $104 while 104.545 is kept.
    currentMoney = amount;
}

// Interiors. The city is hidden while the player is inside.

void GameManager::OnPlayerEnterInterior(InteriorConfig *config) {
    lastInteriorChangeTime = Time::Now();
    Tell(&MapUIManager::SetInInterior, true);
    Tell(&MapStreamer::HideCity);
    playerController->SkyCamera->SetEnabled(false);
    playerController->PlayerCamera->layers &= ~HiddenInside;
    Tell(&SkyManager::InteriorRenderLightAdjustments, true, config->skyColor, config->equatorColor);
    if (!config->keepBuildingsStreamed.empty())
        MapStreamer::Instance->InteriorKeepBuildings(config->keepBuildingsStreamed);
    if (IsHouseInterior(config->interiorId)) OnPlayerEnterHouseInterior(config->interiorId);
}

void GameManager::OnPlayerEnterHouseInterior(int id) {
    if (Alone() && playerTeam == Team::Robbers) HouseHeists::Instance->StartHouseHeist(id);
    if (Online() && !MovieCamera::Filming()) MPClient::Instance->SendHouseInteriorChange(id, true);
    // IsHouseInterior also accepts ids below -1, so the sign must be checked before the id becomes
    // an index.
    if (HouseCreator::Instance && id >= 0 &&
        static_cast<std::size_t>(id) < HouseCreator::Instance->loadedInteriors.size())
        if (HouseInterior *house = HouseCreator::Instance->loadedInteriors[static_cast<std::size_t>(id)].Get())
            house->StartLootPreviewGeneration();
    Tell(&WeapsStatsUI::ShowHouseHeistButton);
}

void GameManager::OnPlayerExitInterior(InteriorConfig *config) {
    // Without a config the house part is skipped, but the city, map and cameras are still
    // restored.
    if (config && IsHouseInterior(config->interiorId)) OnPlayerExitHouseInterior(config->interiorId);
    Tell(&MapStreamer::ShowCity);
    Tell(&MapUIManager::SetInInterior, false);
    Tell(&MapStreamer::InteriorRestoreBuildingsAndColliders);
    lastInteriorChangeTime = Time::Now();
    // The field is emptied before the message goes out, so the listener hears it once and may
    // register again while handling it.
    if (waitForInteriorExit) std::exchange(waitForInteriorExit, nullptr)->Send("OnPlayerExitInterior");
    playerController->SkyCamera->SetEnabled(true);
    playerController->RestorePlayerCameraCullingMask();
    SkyManager::Instance->InteriorRenderLightAdjustments(false);
}

void GameManager::OnPlayerExitHouseInterior(int id) {
    Log::Info("OnPlayerExitHouseInterior");
    if (Online() && !MovieCamera::Filming()) MPClient::Instance->SendHouseInteriorChange(id, false);
    Tell(&HouseHeists::OnPlayerLeftHouse, id);
    const Player3RDCharacter *body = playerController->current3RDCharacter.Get();
    if (body && body->houseInteriorAI) body->houseInteriorAI->CameOut(id);
    Tell(&WeapsStatsUI::HideHouseHeistButton);
}

bool GameManager::PlayerInInterior() const {
    // For one second after a change he still counts as inside, even when his interior id is
    // already -1.
    return playerCharacterInfo->GetInteriorId() != -1 || Time::Now() - lastInteriorChangeTime < 1;
}
int GameManager::PlayerInHouseInterior() const {
    // Gives -1 in an interior that is no house, so -1 does not mean that he is outdoors.
    return IsHouseInterior(playerCharacterInfo->GetInteriorId()) ? playerCharacterInfo->GetInteriorId() : -1;
}
// 99 is a house and 100 is not; -1 stands for no interior.
bool GameManager::IsHouseInterior(int id) { return id < 100 && id != -1; }

}
