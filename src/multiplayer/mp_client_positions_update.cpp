/*
 * Sends the local player's place, the vehicles he has authority over and his grenades to the
 * server at a fixed rate. Each tick OnLateFrame clears one reused message, lets AddPlayer,
 * AddVehicles and AddObjects fill it, and sends it if it holds a record. Players and vehicles are
 * compared with what was last recorded and thinned out by IsDue, while grenades and the filming
 * camera go out on every tick. A teleport is flagged in the player's records until the server's
 * TeleportArrived command clears the flag.
 */
#include "multiplayer/mp_client_positions_update.h"

#include "admin/movie_camera.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/multiplayer.h"
#include "multiplayer/protocol/positions_update_message.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/fp_camera_look.h"
#include "player/fp_controller.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "vehicles/car_controller.h"
#include "vehicles/heli_controller.h"
#include "weapons/grenade.h"

namespace game {

namespace {

int MovementBits(MovementState state) {
    switch (state) {
    case MovementState::Walking:
        return movement::Walks;
    case MovementState::Jogging:
        return movement::Jogs;
    case MovementState::Running:
        return movement::Runs;
    default:
        return movement::Idle;
    }
}

// Steering to either side sets one bit and a centred wheel sets none. Revving with no gear and no
// burnout has no bit of its own: it goes out as both burnout bits together, a pair that a real
// burnout never sets, so a reader must test for the pair first.
int ActionsOf(const CarController &car) {
    int actions = 0;
    if (car.CurrentSteerAngle() < 0) actions |= driving::Left;
    if (car.CurrentSteerAngle() > 0) actions |= driving::Right;
    if (car.Reversing) actions |= driving::Reverses;
    if (car.BrakeInput != 0) actions |= driving::Brakes;
    if (car.HandBrakeInput > 0) actions |= driving::Handbrake;
    if (car.Burnout == BurnoutState::Partial) actions |= driving::PartialBurnout;
    if (car.Burnout == BurnoutState::Full) actions |= driving::FullBurnout;
    if (car.Burnout == BurnoutState::None && car.noGearReving)
        actions |= driving::PartialBurnout | driving::FullBurnout;
    return actions;
}

}

void MPClientPositionsUpdate::OnStart() { MPClient::Instance->clientPositionsUpdate = this; }

// Raising the number here makes the next teleport differ from the one just confirmed, which is how
// AddPlayer knows its first record.
void MPClientPositionsUpdate::ServerTeleportConfirmation() {
    teleportToggle = false;
    teleportSequence++;
}

void MPClientPositionsUpdate::OnLateFrame() {
    if (Time::Now() - lastSendTime < positionsUpdateRate) return;
    // The time is noted before the spawn check, so an unspawned player also waits a full interval
    // before the next try.
    lastSendTime = Time::Now();
    const Multiplayer *rules = Multiplayer::Instance.Get();
    if (!rules || !rules->isSpawned) return;
    PositionsUpdateMessage &message = MPClient::Instance->PositionsToSend().Clear();
    // Inside a vehicle no player record is sent; the receiving side places seated players by the
    // vehicle's own record.
    if (!rules->inVehicle) AddPlayer(message);
    AddVehicles(message);
    AddObjects(message);
    if (message.playerCount + message.vehicleCount + message.objectCount > 0) MPClient::Instance->SendPositionsUpdate();
}

/// What has changed goes out at once and in the nine ticks after it. If the line breaks for a second, all ten are lost,
/// and the others would see him elsewhere: it is repeated for longer than any break that a connection survives.
bool MPClientPositionsUpdate::IsDue(int unchanged) const {
    constexpr int Every = 12, LongestBreak = 200; // ticks
    // With maxUnchangedSends at 10, counts 0 to 9 are due, then 12, 24 and so on up to 192. From
    // 200 on nothing is due until a change sets the count back to 0. At 0.06 seconds a tick that
    // is about 12 seconds.
    return unchanged < maxUnchangedSends || (unchanged < LongestBreak && unchanged % Every == 0);
}

void MPClientPositionsUpdate::AddPlayer(PositionsUpdateMessage &message) {
    const PlayerController *player = PlayerController::Instance.Get();
    const Player3RDCharacter *body = player ? player->current3RDCharacter.Get() : nullptr;
    if (!body || !PlayerPosition::Instance) return;
    const CharacterAnimations &animations = *body->characterInfo->animations;
    // While filming, the place and heading come from the player's visible body instead of
    // PlayerPosition.
    sampledPosition = MovieCamera::Filming() ? body->Position() : PlayerPosition::Instance->GetPlayerPosition(true);
    sampledHeading = MovieCamera::Filming() ? body->Object().Angles().y : PlayerPosition::Instance->GetPlayerRotation();
    const float aim = player->fP_CameraLook ? player->fP_CameraLook->rotationY : 0;
    const bool crouching = player->fp_Controller && player->fp_Controller->IsCrouching();
    const int other = static_cast<int>(animations.CurrentOtherAnimation());

    // The comparison is with the last values sent, not with the last tick, so a slow drift adds up
    // until it passes the threshold. The distance is squared: 0.01 means a tenth of a unit.
    // Movement bits are not compared here.
    const bool changed = crouching != sentCrouching ||
                         SquaredDistance(sentPosition, sampledPosition) > playerMoveSqrThreshold ||
                         std::abs(sentHeading - sampledHeading) > angleThreshold ||
                         std::abs(sentAim - aim) > angleThreshold || other != sentOtherAnimation;
    unchangedTicks = changed ? 0 : unchangedTicks + 1;
    if (!IsDue(unchangedTicks)) return;
    sentPosition = sampledPosition;
    sentHeading = sampledHeading;
    sentAim = aim;
    sentCrouching = crouching;
    sentOtherAnimation = other;

    PlayerPositionInfo record;
    record.position = sentPosition;
    record.rotation = sentHeading;
    record.aim = static_cast<std::int8_t>(aim);
    record.otherAnimation = static_cast<std::uint8_t>(other);
    int bits = MovementBits(animations.CurrentMovement());
    // The jump flag is used up only here, past the IsDue return, so a jump on a skipped tick waits
    // for the next record instead of being lost.
    if (std::exchange(jumpToggle, false)) bits |= movement::Jumped;
    if (crouching) bits |= movement::Crouches;
    if (player->fp_Controller && !player->fp_Controller->IsGrounded()) bits |= movement::InTheAir;
    record.timestamp = MPClient::Instance->currentLocalTime;
    // During a teleport the timestamp carries the sequence number, not the time: sequence 1 goes
    // out as 0.01 and sequence 2 as 0.02. The first record of a sequence has the Teleport bit
    // alone, and the repeats add the usual movement bits to it.
    if (teleportToggle) {
        bits = sentTeleportSequence < teleportSequence ? movement::Teleport : bits | movement::Teleport;
        sentTeleportSequence = teleportSequence;
        record.timestamp = static_cast<float>(teleportSequence) / 100;
    }
    record.movementType = static_cast<std::uint8_t>(bits);
    message.AddPlayer(record);
}

void MPClientPositionsUpdate::AddVehicles(PositionsUpdateMessage &message) {
    MPClient &client = *MPClient::Instance;
    for (int number = 0; number < MPVehiclesList::Slots; number++) {
        const auto vehicle = client.vehiclesList->GetVehicleInfo(number);
        // Authority 1 marks a vehicle that this client steers, so only those are reported, and
        // only once their car is spawned.
        if (!vehicle || vehicle->authority() != 1 || !vehicle->spawnedCar) continue;
        int actions = 0;
        float revs = 0;
        // The player's inVehicle is the vehicle number plus one, since 0 means on foot. Other
        // vehicles under his authority are sent with no actions and no revs.
        if (client.myPlayerData().inVehicle == number + 1) {
            const VehicleInfo &car = *vehicle->spawnedCar;
            if (car.carController) {
                actions = ActionsOf(*car.carController);
                revs = car.carController->CurrentSpeed;
            } else if (car.heliController) {
                revs = car.heliController->Revs;
                // A helicopter is sent on every tick: from 0 the count below rises to 1 at most,
                // which is still under maxUnchangedSends.
                vehicle->thresEvades = 0;
            }
        }
        if (HasChanged(*vehicle, actions))
            vehicle->thresEvades = 0;
        else
            vehicle->thresEvades++;
        if (!IsDue(vehicle->thresEvades)) continue;

        VehiclePositionInfo &newest = vehicle->newestPosition();
        newest.forVehicle = vehicle->vehicleId;
        newest.compressed = 0;
        newest.actions = static_cast<std::uint8_t>(actions);
        newest.revs = revs;
        newest.timestamp = client.currentLocalTime;
        // Without a rigid body the place and rotation keep their former values.
        if (const Body *body = vehicle->rigidBody.Get()) {
            newest.position = body->Object().Position();
            newest.rotation = body->Object().Rotation();
            newest.velocity = body->Velocity();
            newest.avelocity = body->AngularVelocity() * ToRadians;
        }
        if (vehicle->currentPosIndex != 0) vehicle->ResetPositions(false);
        // The actions are written again because ResetPositions has run since, so the record holds
        // this tick's actions whatever the reset did.
        newest.actions = static_cast<std::uint8_t>(actions);
        message.AddVehicle(newest);
    }
}

// Must run before the new record is written, as it compares with the last one. Any held action
// counts as a change, and so do revs in the last record, so a vehicle that stops goes on being
// sent until a record with revs near zero is out. Rotation alone counts just for motorcycles.
bool MPClientPositionsUpdate::HasChanged(MPVehicleInfo &vehicle, int actions) const {
    const VehiclePositionInfo &newest = vehicle.newestPosition();
    const VehicleInfo &car = *vehicle.spawnedCar;
    if (newest.actions != actions || actions != 0 || newest.revs > 0.01f) return true;
    if (SquaredDistance(car.Position(), newest.position) > vehicleMoveSqrThreshold) return true;
    return car.carController && car.carController->CarControllerType() == ControllerKind::Motorcycle &&
           !Nearly(car.Object().Rotation(), newest.rotation);
}

void MPClientPositionsUpdate::AddObjects(PositionsUpdateMessage &message) {
    // Grenades that no longer exist are dropped first, as the loop below uses each reference
    // unchecked.
    std::erase_if(grenadesToSync, [](const Ref<Grenade> &grenade) { return !grenade; });
    for (const Ref<Grenade> &grenade : grenadesToSync) {
        ObjectPositionInfo record;
        record.kind = grenade->grenadeType == GrenadeType::Grenade       ? ObjectPositionInfo::Grenade
                      : grenade->grenadeType == GrenadeType::StunGrenade ? ObjectPositionInfo::StunGrenade
                                                                         : ObjectPositionInfo::Other;
        record.objectId = static_cast<std::uint8_t>(grenade->GetMultiplayerGrenadeId());
        record.ownerId = static_cast<std::uint8_t>(grenade->GetMultiplayerPlayerId());
        record.position = grenade->Position();
        record.rotation = grenade->Object().Angles();
        record.timestamp = MPClient::Instance->currentLocalTime;
        message.AddObject(record);
    }
    if (!MovieCamera::Filming()) return;
    const MovieCamera &camera = *MovieCamera::Instance;
    ObjectPositionInfo record;
    record.kind = ObjectPositionInfo::MovieCamera;
    record.position = camera.Position();
    const float pitch = camera.movieMainCamera ? ToAngles(camera.movieMainCamera->Object().LocalRotation()).x : 0;
    // Pitch is taken from the main camera inside the rig and heading from the rig itself; roll is
    // always 0.
    record.rotation = {pitch, camera.Object().Angles().y, 0};
    record.timestamp = MPClient::Instance->currentLocalTime;
    message.AddObject(record);
}

// When the server puts him somewhere

const Hears<TeleportMessage> teleport([](const TeleportMessage &message) {
    // The cast picks the overload of TeleportPlayer that takes a place and a vehicle flag.
    Tell(static_cast<void (GameManager::*)(Vec3, bool)>(&GameManager::TeleportPlayer), message.position,
        message.withVehicle);
});

const Obeys teleportArrived(server_command::TeleportArrived, [](int, int) {
    // The command may come before OnStart has registered the component, hence the test.
    if (Client().clientPositionsUpdate) Client().clientPositionsUpdate->ServerTeleportConfirmation();
});

}
