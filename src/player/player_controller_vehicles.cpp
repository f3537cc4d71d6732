/*
 * Moves the player into and out of vehicles and through doors. A candidate vehicle or current door
 * is nominated first, checked again every frame, and used when its button is pressed. Getting in
 * settles the seat, hides the view on foot, and then hands over camera, input and engine. Leaving,
 * losing a seat and being thrown out all run through RemoveFromVehicle, which reads the seat and
 * controllers before it clears them. Online, the vehicle's seat list decides who may sit where,
 * and doors without a teleport are worked by a command to the server.
 */
#include "player/player_controller.h"

#include "ads/custom_ads_manager.h"
#include "characters/actors_manager.h"
#include "characters/ai_character.h"
#include "characters/ai_pedestrian.h"
#include "core/areas.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "engine/animation.h"
#include "engine/graphics.h"
#include "engine/input.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/settings.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "houses/door.h"
#include "houses/house_heists.h"
#include "houses/interiors.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_vehicles_list.h"
#include "player/character_animations.h"
#include "player/character_body.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/player_position.h"
#include "player/ragdoll.h"
#include "player/the_player.h"
#include "player/third_person_camera.h"
#include "traffic/car_ai.h"
#include "ui/dialogs_ui.h"
#include "ui/map_ui_manager.h"
#include "ui/players_dialogs.h"
#include "ui/stats_ui.h"
#include "ui/vehicle_fuel_ui.h"
#include "vehicles/car_controller.h"
#include "vehicles/car_input.h"
#include "vehicles/heli_controller.h"
#include "vehicles/vehicle_info.h"
#include "weapons/character_weapons.h"
#include "world/small_components.h"

#include <cmath>

namespace game {

namespace {

// Serves as a request for whichever seat is free, as the answer that none is, and as the seat of a
// player without a vehicle.
constexpr int AnySeat = -1;
// Compared with a squared distance, so the reach is about 9.5 metres: at 9 metres 81 passes, at 10
// metres 100 does not.
constexpr float EnterWithinSquared = 90; // metres
constexpr float PreExitPause = 2;        // seconds
constexpr float HandleAlpha = 165 / 255.0f, WaitingAlpha = 64 / 255.0f;
constexpr int OpenCommand = 1, CloseCommand = 0;
constexpr std::size_t ThrownBodyPart = 10; // which the camera follows

// An object without VehicleInfo passes here. PutPlayerInVehicle turns it away later.
bool MayEnter(const SceneObject &vehicle) {
    const auto *info = vehicle.Get<VehicleInfo>();
    return vehicle.IsActiveInTree() && !(info && info->IsLocked());
}

// Writes only on a change, which lets OnFrame call it for hidden images again and again. A missing
// image is skipped.
void Show(const Ref<Image> &image, bool on) {
    if (image && image->IsEnabled() != on) image->SetEnabled(on);
}

/// Beside a low seat or next to a kerb somebody's middle lies higher than the seat.
Vec3 OnTheGround(Vec3 exit) {
    constexpr float Middle = 1.02f, Above = 0.5f, Deep = 2; // metres
    // Without this mask the ray could end on the vehicle he is leaving or on a character instead
    // of the ground.
    const LayerMask ground =
        SeenLayers & ~Bits(layer::Character, layer::Vehicle, layer::VehicleCollider, layer::Trigger);
    const Hit below = Physics::Ray(exit + Up * Above, -Up, Deep, ground);
    // Raises the point but does not lower it. With an exit at 10, ground at 9.3 gives 10.32, while
    // ground at 8.8 gives 9.82 and leaves 10. If the ray finds nothing, the exit stays as it was.
    if (below) exit.y = std::max(exit.y, below.point.y + Middle);
    return exit;
}

int ObjectNumber(const Door &door) {
    const auto *shared = door.Get<SpecialObject>();
    return shared ? shared->objectId : 0;
}

}

/// A door or vehicle that is taken down, switched off or locked beside the player sends no event that he has left it,
/// so its button is looked after here.
void PlayerController::OnFrame() {
    if (currentDoor && !currentDoor->Object().IsActiveInTree()) currentDoor = nullptr;
    // OfferSeat is called each frame for its side effect too: it changes the icon when the
    // driver's seat is taken or freed.
    if (candidateVehicle && !(MayEnter(*candidateVehicle) && OfferSeat(*candidateVehicle))) candidateVehicle = nullptr;
    if (!currentDoor) HideDoorHandles();
    if (!candidateVehicle) Show(enterCarButton, false);
}

// Finding a vehicle and a seat

/// The button tells whether he will drive or ride along, also when somebody else gets in or out meanwhile. False when
/// all seats are taken.
bool PlayerController::OfferSeat(SceneObject &vehicle) {
    if (!Online()) return true;
    auto *identity = vehicle.Get<MPVehicleIdentity>();
    // Online, a vehicle without an identity has no seat list and is therefore refused.
    const int seat = identity ? FindFreeSeat(*identity) : AnySeat;
    if (seat != AnySeat) enterCarButton->sprite = seat == 0 ? enterCarDriveIcon : enterCarPassengerIcon;
    return seat != AnySeat;
}

void PlayerController::ShowEnterVehicleButton(Collider &collider) {
    SceneObject &vehicle = collider.Owner();
    // The seat is checked before the candidate is replaced, so a full vehicle does not push out
    // one that still has room.
    if (candidateVehicle == &vehicle || !MayEnter(vehicle) || !OfferSeat(vehicle)) return;
    candidateVehicle = vehicle;
    Show(enterCarButton, true);
}

void PlayerController::HideEnterVehicleButton(Collider *collider) {
    // Null hides the button whatever it offers. A collider counts only if it belongs to the
    // candidate, so walking away from one of two neighbouring vehicles keeps the button of the
    // other.
    if (collider && candidateVehicle != &collider->Owner()) return;
    Show(enterCarButton, false);
    candidateVehicle = nullptr;
}

bool PlayerController::IsSeatFree(MPVehicleIdentity &vehicle, int seat) {
    const auto &taken = vehicle.mpVehicleInfo->seats;
    // Seats hold player ids, with 0 for an empty one. In {7, 0} seat 1 is free, seat 0 is taken,
    // and -1 and 2 are out of range and count as not free, so AnySeat can be passed in.
    return seat >= 0 && seat < static_cast<int>(taken.size()) && taken[static_cast<std::size_t>(seat)] == 0;
}

int PlayerController::FindFreeSeat(MPVehicleIdentity &vehicle) {
    // A handcuffed player may not drive, so his search starts at seat 1: {0, 0} gives him 1, and
    // {0, 7} gives him none.
    for (int seat = handcuffed ? 1 : 0; seat < static_cast<int>(vehicle.mpVehicleInfo->seats.size()); ++seat)
        if (IsSeatFree(vehicle, seat)) return seat;
    return AnySeat;
}

// Getting in

void PlayerController::EnterVehicle() {
    if (!candidateVehicle) return;
    // Measured again at the press, because the vehicle may have moved off since the button
    // appeared.
    if (SquaredDistance(player::Place(), candidateVehicle->Position()) > EnterWithinSquared) {
        currentVehicle = nullptr;
        HideEnterVehicleButton(nullptr);
    } else if (playerState == PlayerState::OnFoot) {
        PutPlayerInVehicle(nullptr, AnySeat);
    }
}

void PlayerController::PutPlayerInVehicle(SceneObject *object, int seat) {
    if (object) candidateVehicle = object;
    currentVehicle = candidateVehicle->Get<VehicleInfo>();
    if (!currentVehicle) return;
    VehicleInfo &vehicle = *currentVehicle;
    if (!Online()) {
        // Offline there is no seat list, and AnySeat becomes the driver's seat.
        seat = std::max(seat, 0);
    } else {
        if (seat == AnySeat) seat = FindFreeSeat(*vehicle.mpVehicleIdentity);
        // Catches both a requested seat that is taken and a search that found none. It stands
        // before any change to view or seat, so a refused player simply stays on foot.
        if (!IsSeatFree(*vehicle.mpVehicleIdentity, seat)) {
            currentVehicle = nullptr;
            return;
        }
    }
    currentSeat = seat;
    // Paired with UpdatePosition(true) at the end. The early returns lie above it, so the pair is
    // not left half done.
    PlayerPosition::Instance->UpdatePosition(false);
    if (playerCharacterInfo->InInterior()) SetPlayerInterior(nullptr);
    DisablePlayerView();

    // Online the second half is not evaluated, so no pedestrian is put on the street there. The
    // result is needed by the call that follows.
    const bool stolen = !Online() && PullOutDriver(vehicle);
    GameManager::Instance->OnPlayerEnterVehicle(&vehicle, stolen, seat);
    if (!Online()) {
        vehicle.PrepareForSingleplayerDrive(playerCharacterInfo.Get());
    } else {
        if (seat == 0) vehicle.PrepareForMultiplayerDrive();
        vehicle.DisableEnterTrigger();
    }
    FollowVehicle(vehicle);
    // Must precede ShowVehicleView, which uses the carController set here.
    TakeControls(vehicle, seat == 0);
    playerCharacterInfo->SetInVehicle(&vehicle, seat);
    ShowVehicleView(vehicle.vehicleType);
    if (seat > 0 && CustomAdsManager::Instance)
        CustomAdsManager::Instance->ShowBannerAd(CustomAdsManager::BannerPosition::Bottom);
    PlayerPosition::Instance->UpdatePosition(true);
}

/// The computer driver of a car that the player takes stands beside it, and minds.
bool PlayerController::PullOutDriver(VehicleInfo &vehicle) {
    if (!vehicle.carAI || !vehicle.carAI->IsEnabled()) return false;
    Vec3 position = Zero, rotation = Zero;
    // Seat 0, since it is the driver who gets out, whichever seat the player takes.
    vehicle.GetExitPosition(0, position, rotation, AnySeat);
    AICharacter *driver = ActorsManager::Instance
                              ? ActorsManager::Instance->SpawnPed(CharacterConfigType::Civilian, position, rotation)
                              : nullptr;
    if (driver) {
        driver->SetAlerted(playerCharacterInfo.Get(), false);
        if (driver->aiPedestrian)
            driver->aiPedestrian->IncreaseInteligence(3, 15, static_cast<int>(AreaBit(area::CivilianSpawn)));
    }
    // The car counts as stolen even when no pedestrian could be spawned.
    return true;
}

void PlayerController::FollowVehicle(VehicleInfo &vehicle) {
    const bool flies = vehicle.helicopter();
    float distance = vehicle.viewDistance;
    // Without high graphics the camera stands further back: a distance of 6 becomes 6.9 for a car
    // and 6.42 for a helicopter. The maximum distance is not scaled.
    if (!PlayerData::Instance->GetBoolSetting(BoolSetting::HighGraphics)) distance *= flies ? 1.07f : 1.15f;
    Body *body = flies ? vehicle.heliController->m_Rigidbody.Get() : vehicle.carController->m_Rigidbody.Get();
    thirdPersonCamera->SetFocus(
        vehicle.cameraFocus.Get(), body, distance, vehicle.viewDistanceMax, vehicle.height, true, flies, false);
}

void PlayerController::TakeControls(VehicleInfo &vehicle, bool drives) {
    const auto take = [&](auto &input, auto &controller) {
        input.canControl = drives;
        input.passengerControl = !drives;
        // A passenger leaves engine and network control alone, as those belong to whoever drives.
        if (!drives) return;
        if (Online()) controller.multiplayerControlled = false;
        controller.PowerEngine(true);
    };
    if (vehicle.helicopter()) {
        heliController = vehicle.heliController;
        heli_Input->heliController = heliController;
        take(*heli_Input, *heliController);
    } else {
        carController = vehicle.carController;
        car_Input->vehicleInfo = vehicle;
        take(*car_Input, *carController);
    }
}

void PlayerController::ShowVehicleView(VehicleType type) {
    const bool flies = type == VehicleType::PoliceHelicopter;
    if (flies)
        heli_Input->SetEnabled(true);
    else
        car_Input->SetEnabled(true);
    thirdPersonCamera->Object().SetActive(true);
    AttachInterfaceCamera(*thirdPersonCamera->Camera);
    playerState = PlayerState::InVehicle;
    ShowControlsCanvases();
    Tell(&StatsUI::ShowStats);
    // The fuel steps need carController, which TakeControls does not set for a helicopter.
    if (flies) return;
    carController->CalculateFuel();
    const bool freeFuel = player::IsCop() && currentVehicle->IsPoliceVehicle();
    if (Online() || freeFuel) Tell(&VehicleFuelUI::HideCarFuel);
}

// Getting out

void PlayerController::RemoveFromVehicle(bool placeAtExit) {
    if (!currentVehicle) return;
    // A reference of its own, because currentVehicle is cleared before the method ends.
    VehicleInfo &vehicle = *currentVehicle;
    Vec3 position = Zero, rotation = Zero;
    if (placeAtExit) {
        PlayerPosition::Instance->UpdatePosition(false);
        // Asked for while currentSeat still holds his seat, which decides on which side he gets
        // out.
        vehicle.GetExitPosition(currentSeat, position, rotation, AnySeat);
    }
    GameManager::Instance->OnPlayerExitVehicle(&vehicle);
    HideVehicleView();
    if (placeAtExit) {
        PlayerPosition::Instance->SetPlayerPosition(OnTheGround(position), rotation, false, false);
        EnablePlayerView();
    }
    playerCharacterInfo->RemoveVehicle();

    MPVehicleInfo *record =
        Online() && vehicle.mpVehicleIdentity ? vehicle.mpVehicleIdentity->mpVehicleInfo.get() : nullptr;
    const bool wheel = currentSeat == 0;
    // If his id is 3 and seat 0 holds 8, another player has the wheel. Then the engine keeps
    // running and the seat entry stays as it is.
    const bool another = record && record->HasDriver() && record->seats[0] != MPClient::Instance->myPlayerId;
    const bool drove = wheel && !another; // or somebody was faster, and drives on
    const bool bike = vehicle.vehicleType == VehicleType::CivMoto || vehicle.vehicleType == VehicleType::PoliceMoto;
    if (bike && drove && placeAtExit) { // on its stand, or it would fall after a bend to the right
        constexpr float OnItsStand = 2;
        const Vec3 angles = vehicle.Object().Angles();
        vehicle.Object().SetAngles({angles.x, angles.y, OnItsStand});
    }
    if (!Online()) {
        vehicle.ClearAfterSingleplayerDrive();
    } else {
        if (drove) vehicle.ClearAfterMultiplayerDrive();
        vehicle.EnableEnterTrigger();
    }
    // Tests wheel and not drove: even when somebody else was faster, the controller has to return
    // to network control. Offline the flag becomes false.
    if (wheel) {
        if (carController)
            carController->multiplayerControlled = Online();
        else if (heliController)
            heliController->multiplayerControlled = Online();
    }
    if (drove) {
        vehicle.PowerEngine(false);
        if (record) record->seats.at(0) = 0;
    }
    // Cleared only now, since the steps above choose by seat and controller. The candidate goes as
    // well, so the vehicle has to be offered afresh before he can get in again.
    currentSeat = AnySeat;
    carController = nullptr;
    heliController = nullptr;
    currentVehicle = nullptr;
    HideEnterVehicleButton(nullptr);
    ExitedDoorArea(currentDoor ? &currentDoor->Object() : nullptr);
    if (placeAtExit) PlayerPosition::Instance->UpdatePosition(true);
}

void PlayerController::ExitVehicle() {
    if (playerState == PlayerState::InVehicle) RemoveFromVehicle(true);
}

/// The server has not given him the seat. When somebody else was faster, he rides along.
void PlayerController::LoseSeat() {
    if (playerState != PlayerState::InVehicle || !currentVehicle) return;
    VehicleInfo &vehicle = *currentVehicle;
    MPVehicleIdentity &identity = *vehicle.mpVehicleIdentity;
    // Read before ExitVehicle, which resets currentSeat and may empty the seat entry. With seats
    // {8, 0} and a lost seat 0 he gets out and then takes seat 1. If nobody holds the lost seat,
    // he stays outside.
    const bool taken = !IsSeatFree(identity, currentSeat);
    ExitVehicle();
    if (taken && FindFreeSeat(identity) != AnySeat) PutPlayerInVehicle(&vehicle.Object(), AnySeat);
}

/// The first-person rig waits beside the vehicle, so that leaving it is smooth.
void PlayerController::PreExitVehicle() {
    // Runs at most once in two seconds, and does nothing without a vehicle.
    if (Time::Now() - lastPreExitTime <= PreExitPause || !currentVehicle) return;
    lastPreExitTime = Time::Now();
    Vec3 position = Zero, rotation = Zero;
    currentVehicle->GetExitPosition(currentSeat, position, rotation, AnySeat);
    PlayerPosition::Instance->SetPlayerPosition(OnTheGround(position), rotation, false, true);
}

void PlayerController::CrashEjectFromVehicle(Vec3 force) {
    Tell(&DialogsUI::HideAllDialogs);
    Tell(&PlayersDialogs::HideAdminPanel, false);
    Tell(&MapUIManager::HideBigMap, playerCharacterInfo->IsAlive());
    if (!current3RDCharacter) return RemoveFromVehicle(true); // his body is still being made
    Player3RDCharacter &body = *current3RDCharacter;
    // Body and camera poses are copied first, because leaving the vehicle and switching the view
    // below would change them.
    const Pose thrown{body.Position(), body.Rotation()};
    const Pose view{thirdPersonCamera->CameraTransform->Position(), thirdPersonCamera->CameraTransform->Rotation()};

    // A blow has stopped the machine, not him: the force tells how fast he was.
    constexpr float Kept = 0.8f, MostUpwards = 4.5f; // share of it; metres a second
    // The vehicle's own speed must be read before RemoveFromVehicle clears currentVehicle.
    Vec3 speed = force != Zero ? force / 10.0f : currentVehicle ? currentVehicle->Get<Body>()->Velocity() : Zero;
    // A force of (100, 80, 0) gives (10, 8, 0) and then (8, 4.5, 0). The vertical part is capped
    // but not scaled, and a downward speed passes unchanged.
    speed = {speed.x * Kept, std::min(speed.y, MostUpwards), speed.z * Kept};

    // No exit point is wanted, since he flies on from where he sat. That is why the view and
    // position are set by hand below.
    RemoveFromVehicle(false);
    EnablePlayerView();
    SwitchPlayerCamera(true);
    // Only the yaw is kept, so the player himself stands upright while his body keeps the full
    // rotation.
    PlayerPosition::Instance->SetPlayerPosition(thrown.position, {0, YawOf(thrown.rotation), 0}, true, false);
    body.Object().SetPose(thrown.position, thrown.rotation);
    body.Object().SetActive(true);
    CharacterInfo &character = *body.characterInfo;
    character.CharacterStreamedIn();
    character.animations->PlayRagdollAnimation(force);
    RagdollController *fall = character.animations->ragdollController.Get();
    if (fall) {
        fall->MatchRagdollWithCharacterPose();
        fall->startVelocity = speed;
    }
    if (character.weapons) character.weapons->PostponeCurrentWeapon();

    // Hung on the spine, the focus point travels with the tumbling body. If bones or focus are
    // missing, it stays where it was.
    SceneObject *spine = character.boneHierarchy ? (*character.boneHierarchy)[bone::Spine] : nullptr;
    if (body.cameraFocus && spine) {
        body.cameraFocus->SetParent(spine, false);
        body.cameraFocus->SetLocalPose(Zero, NoRotation);
    }
    const Ragdoll *ragdoll = fall ? fall->ragdoll.Get() : nullptr;
    // Index 10 needs at least 11 bodies. A smaller ragdoll, or none, leaves the camera without a
    // body to follow.
    Body *followed =
        ragdoll && ragdoll->bodies.size() > ThrownBodyPart ? ragdoll->bodies[ThrownBodyPart]->rigidBody.Get() : nullptr;
    thirdPersonCamera->SetFocus(body.cameraFocus.Get(), followed, 3, 5, 1, false, false, true);
    thirdPersonCamera->SetVerticalLimits(-10, 40);
    // Comes after SetFocus and puts the camera back where it was before the crash, so that the
    // picture does not jump.
    thirdPersonCamera->SetCameraPosition(view.position, view.rotation);
    // He tumbles: a view along his spine would look up out of the street
    thirdPersonCamera->SetRigAngles({0, YawOf(view.rotation), 0});
    thirdPersonCamera->viewDirection = 1;
    if (!playerCharacterInfo->IsAlive()) Tell(&StatsUI::HideStats);
}

// Doors

/// Red warns a robber that going in makes him wanted. A door whose inside is still being built waits, dimmed.
void PlayerController::TintDoorHandle(bool minded) {
    // Needs a current door; both callers make sure of it.
    Door &door = *currentDoor;
    const InteriorConfig *inside = door.interiorConfig.Get();
    const bool waits = door.waitForInterior && inside && !inside->interior;
    if (fpDoorHandleButton) {
        fpDoorHandleButton->usable = !waits;
        // A finger resting on the dimmed handle is remembered, and UpdateDoor acts on it once the
        // interior exists.
        if (waits && !Input::FingersOn(fpDoorHandleButton->Object()).empty()) pressedEarly = true;
    }
    if (!fpDoorHandle) return;
    if (waits) {
        fpDoorHandle->color = colors::White.WithAlpha(WaitingAlpha);
        return;
    }
    // Changes the door itself and not just the colour, so whatever reads the flag later sees it
    // cleared too.
    if (Online() && MPClient::Instance->serverInfo.heistsMode == HeistsMode::Disabled) door.wantedOnEnter = false;
    if (door.waitForInterior && inside && HouseHeists::IsHalloweenMansion(inside->interiorId))
        door.wantedOnEnter = false;
    const bool warns = door.wantedOnEnter && minded && player::Team() == Team::Robbers;
    fpDoorHandle->color = (warns ? GameColors::Instance->robberRed : colors::White).WithAlpha(HandleAlpha);
}

bool PlayerController::EnteredDoorArea(SceneObject &object) {
    auto *door = object.GetAbove<Door>();
    // In a vehicle, doors that do not belong to one are ignored. The answer then describes the
    // door already held.
    if (!door || (PlayerPosition::Instance->InVehicle() && !door->FromVehicle()))
        return currentDoor && currentDoor->FromVehicle();
    // An early press belongs to the door it was made at and must not open the next one.
    if (currentDoor != door) pressedEarly = false;
    currentDoor = door;
    if (door->CanOpen()) {
        ShowDoorHandles();
        TintDoorHandle(true);
    }
    return door->FromVehicle();
}

void PlayerController::ShowDoorHandles() {
    const SpritePtr &sprite = currentDoor->IsOpen() ? closeDoorSprite : openDoorSprite;
    for (const Ref<Image> &handle : {fpDoorHandle, carDoorHandle}) {
        // The handle in the car view is for vehicle doors alone.
        if (!handle || (handle == carDoorHandle && !currentDoor->FromVehicle())) continue;
        handle->sprite = sprite;
        Show(handle, true);
    }
}

void PlayerController::HideDoorHandles() {
    Show(fpDoorHandle, false);
    Show(carDoorHandle, false);
}

void PlayerController::UpdateDoor() {
    if (!currentDoor) return;
    // A door that cooled down shows its handle again at the next update, as long as he still
    // stands at it.
    if (!currentDoor->CanOpen() || currentDoor->IsCoolDown()) {
        HideDoorHandles();
        return;
    }
    // Comes before the early press is tested, because it sets whether the button is usable.
    // pressedEarly becomes true only where that button exists, so it can be read below.
    TintDoorHandle(!player::Wanted());
    ShowDoorHandles();
    if (pressedEarly && fpDoorHandleButton->usable) DoorHandlePressed();
}

void PlayerController::DoorHandlePressed() {
    // Cleared first, so that one early press opens the door once.
    pressedEarly = false;
    if (currentDoor && currentDoor->CanOpen()) UseDoor(*currentDoor);
    HideDoorHandles();
}

void PlayerController::UseDoor(Door &door) {
    const bool open = door.IsOpen();
    // Offline, a door that is open or leads nowhere else is moved directly, without the cooldown
    // used below.
    if (!Online() && (open || !door.HaveTeleport())) {
        if (open)
            door.CloseDoor();
        else
            door.OpenDoor();
        return;
    }
    if (door.IsCoolDown()) return;
    door.CoolDown();
    // Online the door is not moved here: the command goes to the server. A door with a teleport
    // gets this far only when open, and is then closed.
    if (open || !door.HaveTeleport()) {
        MPClient::Instance->SendDoorCommand(ObjectNumber(door), open ? CloseCommand : OpenCommand);
        return;
    }
    // The interior is switched on before he is placed in it. A door without an interior passes
    // null, which takes him outdoors.
    SetPlayerInterior(door.interiorConfig.Get());
    Vec3 position = Zero, rotation = Zero;
    door.TeleportPosition(position, rotation);
    PlayerPosition::Instance->SetPlayerPosition(position, rotation, false, false);
    // He now stands somewhere else, so the door behind him must not keep its handle.
    currentDoor = nullptr;
    Door::LeadsElsewhere();
}

void PlayerController::ExitedDoorArea(SceneObject *door) {
    // Leaving one door's area does not take away the handle of another that has become current
    // since. Null is ignored.
    if (!currentDoor || !door || door->GetAbove<Door>() != currentDoor.Get()) return;
    HideDoorHandles();
    currentDoor = nullptr;
}

void PlayerController::SetPlayerInterior(InteriorConfig *config) {
    if (config) {
        const InteriorConfig *left = playerCharacterInfo->GetInterior();
        // Going into the interior he is already in does not switch it off.
        if (left && left != config && left->interior) left->interior->SetActive(false); // as one who was next door
        playerCharacterInfo->SetInterior(config);
        if (config->interior) config->interior->SetActive(true);
        GameManager::Instance->OnPlayerEnterInterior(config);
    } else {
        InteriorConfig *left = playerCharacterInfo->GetInterior();
        if (left && left->interior) left->interior->SetActive(false);
        // Told which interior he leaves while the character still has it, so SetInterior(nullptr)
        // has to follow.
        GameManager::Instance->OnPlayerExitInterior(left);
        playerCharacterInfo->SetInterior(nullptr);
    }
    // The third-person body has its own character record, which must name the same interior as the
    // player's.
    if (current3RDCharacter && current3RDCharacter->characterInfo)
        current3RDCharacter->characterInfo->SetInterior(config);
}

}
