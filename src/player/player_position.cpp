/*
 * Keeps a tracker object where the player is: on the vehicle he drives, on the film camera while
 * that is in use, or else on his walking rig. OnFrame copies the pose unless the tracker is
 * frozen, and the tracker's trigger callbacks report doors to PlayerController while he is in a
 * vehicle. SetPlayerPosition works the other way round and moves the rig itself. The frame and the
 * callbacks share inVehicle, lastTrigger and doorUsableFromVehicle.
 */
#include "player/player_position.h"

#include "admin/movie_camera.h"
#include "core/game_controller.h"
#include "core/tags.h"
#include "core/world_numbers.h"
#include "engine/graphics.h"
#include "engine/time.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_client_positions_update.h"
#include "player/fp_controller.h"
#include "player/player_controller.h"
#include "vehicles/car_controller.h"
#include "vehicles/heli_controller.h"

namespace game {

namespace {

constexpr float GroundHeight = -3;

// Height of the object's origin above the soles, skin included. A capsule 2 high with a skin of
// 0.08 and its centre at 0 gives 1.08; with its centre at 1 it gives 0.08.
float RaiseToFeet(const WalkerCapsule &capsule) {
    return capsule.Height() * 0.5f + capsule.Skin() - capsule.Centre().y;
}

}

void PlayerPosition::OnCreated() {
    playerController = PlayerController::Instance;
    trackerBody = Get<Body>();
    characterController = Player->Get<WalkerCapsule>();
    // The first one created stays the Instance, and a later one destroys its own object.
    if (Instance)
        Object().Destroy();
    else
        Instance = this;
}

Vec3 PlayerPosition::position() const { return Position(); }
Quat PlayerPosition::rotation() const { return Rotation(); }
Vec3 PlayerPosition::forward() const { return ForwardAxis(); }
Vec3 PlayerPosition::GetPlayerPosition(bool feet) const {
    return feet ? position() - Up * RaiseToFeet(*characterController) : position();
}
float PlayerPosition::GetPlayerRotation() const { return Object().Angles().y; }

void PlayerPosition::OnFrame() {
    if (!frozen) {
        const SceneObject *followed = nullptr;
        if (playerController->playerState == PlayerState::InVehicle) {
            if (playerController->carController)
                followed = &playerController->carController->Object();
            else if (playerController->heliController)
                followed = &playerController->heliController->Object();
            // A door in whose area the vehicle stands already is reported now.
            const bool entered = !std::exchange(inVehicle, true);
            if (followed) Object().SetPose(followed->Position(), followed->Rotation());
            // On foot the door was passed over because inVehicle was still false, so the trigger
            // is replayed once, on the first frame in the vehicle.
            if (entered && lastTrigger) OnTriggerEnter(*lastTrigger);
        } else {
            const MovieCamera *film = MovieCamera::Instance.Get();
            followed = film && film->InUse() ? &film->movieMainCamera->Object() : Player.Get();
            if (followed) Object().SetPose(followed->Position(), followed->Rotation());
            inVehicle = false;
        }
    }
    // The plate is moved on one frame in 30 and stops at fixed limits, so at x = 450 it stays at
    // 400.
    if (ground && Time::Frame() % 30 == 0)
        ground->SetPosition(frozen
                                ? parked::Things
                                : Vec3(Clamp(Position().x, -500, 400), GroundHeight, Clamp(Position().z, -350, 690)));
}

void PlayerPosition::OnTriggerEnter(Collider &other) {
    if (!other.IsTrigger()) return;
    lastTrigger = other;
    if (inVehicle && other.Object().Tag() == tag::Door)
        doorUsableFromVehicle = playerController->EnteredDoorArea(other.Object());
}

void PlayerPosition::OnTriggerStay(Collider &other) {
    if (inVehicle && doorUsableFromVehicle && other.Object().Tag() == tag::Door) playerController->UpdateDoor();
}

void PlayerPosition::OnTriggerLeave(Collider &other) {
    if (!other.IsTrigger()) return;
    lastTrigger = nullptr;
    if (!inVehicle || other.Object().Tag() != tag::Door) return;
    playerController->ExitedDoorArea(&other.Object());
    doorUsableFromVehicle = false;
}

void PlayerPosition::SetPlayerPosition(Vec3 to, bool feet, bool rigOnly) {
    SetPlayerPosition(to, Player->Angles(), feet, rigOnly);
}

void PlayerPosition::SetPlayerPosition(Vec3 to, Vec3 angles, bool feet, bool rigOnly) {
    // Here `to` names the soles, while the pose below is set by the origin.
    if (feet) to.y += RaiseToFeet(*characterController);
    Player->SetPose(to, FromAngles(angles));
    // With rigOnly the tracker stays behind until OnFrame next copies a pose, which it does not do
    // while frozen.
    if (!rigOnly) Object().SetPosition(to);
    characterController->SetDetectCollisions(false);
    if (FP_Controller *walker = Player->Get<FP_Controller>()) {
        // A leap in height within one step is no fall, so the detection rests for five steps and
        // the old movement is dropped.
        walker->PauseFallingDetection(5 * Time::Step);
        walker->ResetMoveDirection();
    }
    if (!Online()) return;
    if (MPClient::Instance->clientPositionsUpdate) MPClient::Instance->clientPositionsUpdate->teleportToggle = true;
    if (MPClient::Instance->charactersStreamer) MPClient::Instance->charactersStreamer->DisableMpCharacterColliders();
}

void PlayerPosition::ToggleGround(bool on) {
    if (ground) ground->SetActive(on);
}

}
