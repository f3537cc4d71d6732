/*
 * Moves vehicles along the places received for them, a little behind the newest so that gaps
 * between reports do not show. MoveVehicle runs once a step per vehicle: CatchUp fits the way to
 * the real body, ChoosePace sets the speed along it, Advance turns that into progress on the
 * present segment, and MoveCar or MoveHelicopter applies it. The segment runs from currentPosition
 * to nextPosition; currentPosIndex counts down to 0, the newest place. The move functions set
 * currentPosSpeed back to 0, which lets ChoosePace choose again in the next step.
 */
#include "engine/physics.h"
#include "engine/time.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/mp_vehicles_streamer.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "vehicles/car_controller.h"
#include "vehicles/heli_controller.h"

#include <cmath>

/// Moves the vehicles that others drive.
namespace game {

namespace {

constexpr float StaleAfter = 2; // seconds
constexpr int MostCatchUps = 20;

// A kinematic body has its pose set but no velocity; for the others, speed left over would carry
// them off the place again.
void Stand(SceneObject &object, Body *body, const VehiclePositionInfo &place) {
    object.SetPose(place.position, place.rotation);
    if (!body || body->IsKinematic()) return;
    body->SetVelocity(Zero);
    body->SetAngularVelocity(Zero);
}

}

// A vehicle with authority 1 is left where this device has it, unless the server makes it vanish;
// only its occupants are refreshed.
void MPVehiclesStreamer::MoveVehicle(MPVehicleInfo &vehicle) {
    VehicleInfo *car = vehicle.spawnedCar.Get();
    if (!car) return;
    const bool vanishes = vehicle.newestPosition().actions & driving::Vanishes;
    const bool shown = car->Object().IsActive();
    if (vehicle.authority() != 1 || vanishes) {
        // Index 0 means that no newer place is left to go to. A stale vehicle that is hidden is
        // not touched at all.
        if (vehicle.currentPosIndex == 0 && !vanishes && Time::Now() - vehicle.newestPosition().lastUpdate > StaleAfter)
            return shown ? RunDown(vehicle) : void();
        if (vanishes && shown) {
            car->Object().SetActive(false);
            MPClient::Instance->OnVehicleStreamedOut(vehicle.vehicleId);
        }
        // A hidden vehicle is not led along its way but put at the newest place in each step, so
        // that it is there when it is shown.
        if (!car->Object().IsActive() || vehicle.newestPosition().compressed) {
            // Read before the reset, and only the Vanishes bit is put back; brakes, steering and
            // the rest are dropped.
            const std::uint8_t actions = vehicle.newestPosition().actions;
            vehicle.ResetPositions(false);
            vehicle.newestPosition().actions = actions & driving::Vanishes; // it stays away while the server says so
            Stand(car->Object(), vehicle.rigidBody.Get(), vehicle.newestPosition());
            if (car->carController) car->carController->ResetMotoState();
        } else {
            CatchUp(vehicle);
            ChoosePace(vehicle);
            const float progress = Advance(vehicle);
            if (car->carController)
                MoveCar(vehicle, progress);
            else if (car->heliController)
                MoveHelicopter(vehicle, progress);
        }
    }
    MPClient::Instance->ShowOccupants(vehicle, car->Object().IsActive());
}

/// Nothing was heard of it for a while: it rolls to a stop, and stands where it stands for everybody. But it is not set
/// back onto the player who has pushed it.
void MPVehiclesStreamer::RunDown(MPVehicleInfo &vehicle) {
    constexpr float Falls = 0.1f; // metres: the player has jumped here, and the ground comes after the vehicle
    constexpr float Strays = 0.3f, Beside = 6;
    const VehiclePositionInfo &place = vehicle.newestPosition();
    const Vec3 off = vehicle.spawnedCar->Position() - place.position;
    // Sinking by more than 0.1 m always sets it back, whether the player is near or not. A
    // sideways shift over 0.3 m does so only when the player is more than 6 m from the place.
    if (off.y < -Falls || (SquaredLength(Flat(off)) > Strays * Strays &&
                              SquaredDistance(player::Place(), place.position) > Beside * Beside))
        Stand(vehicle.spawnedCar->Object(), vehicle.rigidBody.Get(), place);
    CarController *car = vehicle.spawnedCar->carController.Get();
    HeliController *helicopter = vehicle.spawnedCar->heliController.Get();
    // The speed shrinks by a share in each step: with steps of 0.02 s a car keeps 88 % of it and a
    // helicopter 90 % of its revs. The handbrake is added only when nobody drives.
    if (car && car->CurrentSpeed > 0.01f)
        car->Move(0, 0, 0, vehicle.HasDriver() ? 0 : 1, car->CurrentSpeed * (1 - Time::Step * 6));
    else if (helicopter && helicopter->EngineStarted)
        helicopter->Move(0, 0, 0, helicopter->Revs * (1 - Time::Step * 5));
}

/// The way goes on from where the body really is, after it stood or went beyond the newest place.
void MPVehiclesStreamer::CatchUp(MPVehicleInfo &vehicle) {
    Body *body = vehicle.rigidBody.Get();
    const CarController *car = vehicle.spawnedCar->carController.Get();
    if (!body) return;
    const auto takeBody = [&](VehiclePositionInfo &place) {
        place.position = body->Position();
        place.rotation = body->Rotation();
    };
    const auto nearerToNext = [&] {
        return SquaredDistance(body->Position(), vehicle.currentPosition().position) >
               SquaredDistance(body->Position(), vehicle.nextPosition().position);
    };
    // matchCurrentPosition asks for this once and is cleared below.
    if (car && vehicle.matchCurrentPosition) {
        const bool seated = PlayerController::Instance && PlayerController::Instance->currentVehicle;
        // Skips places that the body has already passed. Segments of 0.1 m or less end the search
        // (0.01 is squared), since nearness says little on them.
        while (car->EngineStarted && seated && vehicle.currentPosIndex > 0 && nearerToNext() &&
               SquaredDistance(vehicle.currentPosition().position, vehicle.nextPosition().position) > 0.01f) {
            if (--vehicle.currentPosIndex > 0) continue;
            // No segment is left, so the newest place itself becomes the body's pose and the
            // vehicle does not jump back to it.
            vehicle.positionReached = true;
            takeBody(vehicle.currentPosition());
        }
        vehicle.matchCurrentPosition = false;
        // With the engine off the present segment starts at the body, and the errors measured on
        // the old one no longer apply.
        if (!car->EngineStarted) {
            takeBody(vehicle.currentPosition());
            vehicle.lastPosDistance = vehicle.lastPosTimeError = vehicle.lastPosVelocityError = 0;
        }
    }
    // Only for a vehicle that went beyond the newest place and has since received places to go on
    // with.
    if (vehicle.positionExtrapolated <= 0 || vehicle.currentPosIndex < 2) return;
    vehicle.AdvancePosition(0, true);
    if (nearerToNext()) {
        // The body is past the middle, so the next place takes its pose and becomes the start of
        // the following segment. Otherwise the present segment simply starts at the body.
        takeBody(vehicle.nextPosition());
        vehicle.currentPosIndex = std::max(vehicle.currentPosIndex - 1, 0);
    } else {
        takeBody(vehicle.currentPosition());
    }
}

/// Keeps some three to five places between the vehicle and the newest.
void MPVehiclesStreamer::ChoosePace(MPVehicleInfo &vehicle) const {
    if (vehicle.currentPosSpeed != 0) return;
    const int waiting = vehicle.currentPosIndex;
    float factor = 1;
    // Collecting goes on until 4 places wait, though it begins at 1 or fewer; the gap between the
    // two keeps the pace from switching to and fro. It is tested first, so even a long queue gets
    // one slow step before it is hurried.
    if (vehicle.collectPositions) {
        factor = waiting >= 4 ? 1 / 1.025f : 1 / 1.05f;
        vehicle.collectPositions = waiting < 4;
    } else if (waiting >= 16) {
        factor = 2;
    } else if (waiting >= 11) {
        factor = 1.5f;
    } else if (waiting >= 6) {
        factor = 1.1f;
    } else if (waiting <= 1) {
        factor = 1 / 1.025f;
        vehicle.collectPositions = true;
    }
    // positionStep is the share of a report's interval that one step covers: steps of 0.02 s and
    // reports 0.1 s apart would give 0.2. With 12 places waiting, the factor 1.5 makes it 0.3.
    vehicle.currentPosSpeed = positionStep * factor;
    vehicle.currentPosSpeedAdjusted = false;
}

float MPVehiclesStreamer::Advance(MPVehicleInfo &vehicle) {
    float progress = vehicle.AdvancePosition(vehicle.currentPosSpeed, false);
    // Progress above 1 is past the segment's end, and the rest is carried into the next: 1.3
    // becomes 0.3 there. It stops once the way is extrapolated, as no segment follows, and after
    // 20 rounds at the latest.
    for (catchUpCount = 0; progress > 1 && vehicle.positionExtrapolated == 0 && catchUpCount < MostCatchUps;
         catchUpCount++)
        progress = vehicle.AdvancePosition(progress - 1, true);
    return progress;
}

/// Gently: put back at once, it would throw away whoever has run into it.
void MPVehiclesStreamer::LeadBack(Body &body, const VehiclePositionInfo &reported) {
    constexpr float Pull = 10, CatchesUp = 4, Turns = 0.05f; // metres a second each second, a second; share of a step
    // Being 1 m off adds 2 m/s towards the place; from 2 m on the addition stays at 4 m/s.
    const Vec3 wish = reported.velocity + ClampLength((reported.position - body.Position()) * 2.0f, CatchesUp);
    body.SetVelocity(MoveTowards(body.Velocity(), wish, Pull * Time::Step));
    body.TurnTo(Nlerp(body.Rotation(), reported.rotation, Turns));
}

// Needs a carController, which MoveVehicle has checked, and an identity that Initialize has
// linked.
void MPVehiclesStreamer::MoveCar(MPVehicleInfo &vehicle, float progress) {
    Body *body = vehicle.rigidBody.Get();
    const CarController &car = *vehicle.spawnedCar->carController;
    const VehiclePositionInfo &from = vehicle.currentPosition(), &to = vehicle.nextPosition();
    if (!body) return;
    if (vehicle.spawnedCar->mpVehicleIdentity->IsAstray(to.position)) {
        LeadBack(*body, to);
        vehicle.currentPosSpeed = 0;
        vehicle.currentPosSpeedAdjusted = false;
        return DriveController(vehicle);
    }
    // Current, next and newest place are the same here, so there is no segment to move along.
    if (vehicle.currentPosIndex == 0) {
        Stand(body->Object(), body, vehicle.newestPosition());
        return DriveController(vehicle);
    }
    // Sets the velocity that covers the gap in just one step, so the physics still sees a moving
    // body: 0.3 m in 0.02 s makes 15 m/s.
    const auto arrive = [&](Vec3 target) { body->SetVelocity((target - body->Position()) / Time::Step); };
    if (!car.EngineStarted) {
        // Without an engine it glides, covering a share of what is left. At a pace of 0.2 that is
        // 5 times the step, so a tenth for steps of 0.02 s.
        const float share =
            Time::Step * (vehicle.currentPosSpeed == 0 ? 3 : std::clamp(1 / vehicle.currentPosSpeed, 1.0f, 6.0f));
        body->Object().SetPose(
            Lerp(body->Position(), to.position, share), NlerpUnclamped(body->Rotation(), to.rotation, share));
        body->SetVelocity(Zero);
        body->SetAngularVelocity(Zero);
    } else if (progress <= 1) {
        arrive(Lerp(from.position, to.position, progress));
        body->TurnTo(Nlerp(from.rotation, to.rotation, progress));
        body->SetAngularVelocity(Zero);
    } else if (vehicle.currentPosSpeed > 0 && std::isfinite(progress)) { // beyond the newest place
        body->TurnTo(NlerpUnclamped(from.rotation, to.rotation, progress));
        body->SetAngularVelocity(Zero);
        // Goes on at the last reported velocity for the time since the place was passed: progress
        // 1.4 at a pace of 0.2 is 2 steps beyond. The condition above keeps out a division by 0
        // and an endless progress.
        arrive(to.position + to.velocity * (Time::Step * (progress - 1) / vehicle.currentPosSpeed));
    }
    vehicle.currentPosSpeed = 0;
    vehicle.currentPosSpeedAdjusted = false;
    DriveController(vehicle);
}

/// So that wheels, lights and sounds follow.
void MPVehiclesStreamer::DriveController(MPVehicleInfo &vehicle) {
    CarController &car = *vehicle.spawnedCar->carController;
    const int actions = vehicle.nextPosition().actions;
    // For a car the place's revs hold a speed, which is approached by a share in each step rather
    // than taken over at once.
    const float speed = car.CurrentSpeed + (vehicle.currentPosition().revs - car.CurrentSpeed) * positionStep;
    const bool partial = actions & driving::PartialBurnout, full = actions & driving::FullBurnout;
    // Both bits together count as no burnout state, like neither.
    const BurnoutState burnout = partial == full ? BurnoutState::None
                                 : partial       ? BurnoutState::Partial
                                                 : BurnoutState::Full;
    car.Reversing = actions & driving::Reverses;
    const float steering = actions & driving::Left ? -1 : actions & driving::Right ? 1 : 0;
    car.Move(steering, 0, actions & driving::Brakes ? -1 : 0, actions & driving::Handbrake ? 1 : 0, speed, burnout,
        partial || full);
}

void MPVehiclesStreamer::MoveHelicopter(MPVehicleInfo &vehicle, float progress) {
    Body *body = vehicle.rigidBody.Get();
    HeliController &helicopter = *vehicle.spawnedCar->heliController;
    const VehiclePositionInfo &from = vehicle.currentPosition(), &to = vehicle.nextPosition();
    if (!body) return;
    if (vehicle.currentPosIndex == 0) {
        Stand(body->Object(), body, vehicle.newestPosition());
    } else {
        // Unlike a car, a helicopter does not go beyond the newest place but waits there.
        progress = std::min(progress, 1.0f);
        body->MoveTo(Lerp(from.position, to.position, progress));
        body->TurnTo(Slerp(from.rotation, to.rotation, progress));
    }
    vehicle.currentPosSpeed = 0;
    vehicle.currentPosSpeedAdjusted = false;
    if (helicopter.EngineStarted)
        helicopter.Move(0, 0, 0, helicopter.Revs + (from.revs - helicopter.Revs) * positionStep);
}

}
