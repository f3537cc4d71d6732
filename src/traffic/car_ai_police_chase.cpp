/*
 * Drives a police car after its target until it can stop there, then has the officers get out.
 * Each step first settles whom or what he chases, since a person may enter a vehicle or a
 * building, and then either stops or chases. Stop and Chase prepare wheel, pedals and drag; they
 * return true when Drive is to carry these out, and false when the officers were sent out or the
 * car's AI was switched off. Distances and speeds are mostly compared as squares. stoppedTime,
 * slowTime and nearFor measure how long he has stood, crawled or hung about near the target.
 */
#include "traffic/car_ai_police_chase.h"

#include "core/areas.h"
#include "engine/time.h"
#include "houses/door.h"
#include "houses/interiors.h"
#include "player/character_info.h"
#include "traffic/car_ai.h"
#include "traffic/car_ai_obstacles.h"
#include "traffic/car_ai_path_find.h"
#include "vehicles/car_controller.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_siren.h"

#include <cmath>

namespace game {

namespace {

// Squared speeds, see CarController::CurrentSpeed
constexpr float Moving = 25, Hurrying = 50, Racing = 1000;
// Squared distances
constexpr float BesideVehicle = 5, AtCheckpoint = 25;
constexpr float NearEnough = 625;                   // squared metres
constexpr float FarFromDoor = 3, NearOnFoot = 5;    // times the stop distance
constexpr float Standstill = 3;                     // km/h
constexpr float GetsOutAfter = 2, GetsOutLater = 3; // seconds standing before somebody on foot, others
constexpr float TooSlowFor = 10;                    // seconds before the officers go on foot
constexpr float YelpPause = 10, YelpSeconds = 5;
constexpr float AvoidsWithin = 15;  // metres
constexpr float SoonThere = 1600;   // squared metres from somebody who can't drive away
constexpr float NearestStreet = 15; // metres from where one walks on to him

}

void CarAIPoliceChase::OnSetUp() {
    CarAIDriver::OnSetUp();
    // The distance set in metres becomes a square here, and this must happen only once; the later
    // code compares it with targetDistanceSq.
    stopDistance *= stopDistance;
    defaultCopsToSpawn = copsToSpawn;
}

void CarAIPoliceChase::OnEnabled() {
    CarAIDriver::OnEnabled();
    SlideAlongWalls(true);
    stoppedTime = slowTime = nearFor = 0;
    maxSpeed = carController->TopSpeed();
    // So the first yelp comes no sooner than 10 seconds into the chase.
    lastYelpTime = Time::Now();
}

void CarAIPoliceChase::OnDisabled() {
    CarAIDriver::OnDisabled();
    SlideAlongWalls(false);
    if (!waitToSpawnCops) copsToSpawn = defaultCopsToSpawn;
    protectCarDistance = yelpTime = lastYelpTime = 0;
}

// Whom or what

void CarAIPoliceChase::SetTarget(SceneObject *target) {
    chaseTarget = target;
    targetCharacter = target ? target->Get<CharacterInfo>() : nullptr;
    // Somebody in a vehicle starts as Character, too; the next step finds the vehicle and
    // switches.
    targetKind = targetCharacter ? ChaseTargetKind::Character : ChaseTargetKind::Checkpoint;
    targetVehicle = nullptr;
    firstCorner = true;
    aimAtTarget = false;
    firstCornerPos = Zero;
}

/// True when another target is chased from now on.
bool CarAIPoliceChase::UpdateTargetKind() {
    if (!chaseTarget || !targetCharacter) return false;
    const auto chase = [this](SceneObject &target, ChaseTargetKind kind) {
        chaseTarget = target;
        targetKind = kind;
    };
    if (targetKind == ChaseTargetKind::Vehicle) {
        if (targetCharacter->InVehicle()) return false;
        chase(targetCharacter->Object(), ChaseTargetKind::Character);
        return true;
    }
    if (targetKind == ChaseTargetKind::InInterior) {
        if (targetCharacter->InInterior()) return false;
        // No return here: whoever left the building may already sit in a vehicle, which is looked
        // for next.
        chase(targetCharacter->Object(), ChaseTargetKind::Character);
    }
    if (VehicleInfo *vehicle = targetCharacter->GetVehicle()) {
        targetVehicle = vehicle;
        chase(vehicle->Object(), ChaseTargetKind::Vehicle);
        return true;
    }
    const InteriorConfig *interior = targetCharacter->GetInterior();
    // The door stands for whoever is inside. Unlike a change to or from a vehicle this leads to
    // false, so the same step goes on with the door as its target.
    if (interior && !interior->exteriorDoors.empty() && interior->exteriorDoors.front())
        chase(interior->exteriorDoors.front()->Object(), ChaseTargetKind::InInterior);
    return false;
}

// A step

void CarAIPoliceChase::OnStep() {
    if (!chaseTarget || UpdateTargetKind()) return;
    carAI->UpdateIconPosition();
    UpdateYelp();
    BeginStep(chaseTarget->Position());
    steer = 0;
    hasty = pathFind->hasty = targetKind == ChaseTargetKind::Vehicle && !(targetVehicle && targetVehicle->helicopter());
    constexpr float StaysWithin = 1.5f; // times the squared distance: who has stopped does not start again for a step
    // The 1.5 applies to a square: having stopped within 10 metres, he stays until the target is
    // about 12.2 away.
    const float near = StopDistanceNow() * (stoppedTime > 0 && !hasty ? StaysWithin : 1);
    const bool arrived = targetDistanceSq <= near || IsAsNearAsItGets();
    if (arrived ? Stop() : Chase()) Drive();
}

float CarAIPoliceChase::StopDistanceNow() const {
    if (targetKind == ChaseTargetKind::Checkpoint) return AtCheckpoint;
    // A slow car near somebody on foot stops early, at five times the square, which is about 2.2
    // times the distance. A faster one has to come closer.
    if (targetKind == ChaseTargetKind::Character && currentSpeed < Moving &&
        targetDistanceSq < NearOnFoot * stopDistance)
        return NearOnFoot * stopDistance;
    if (targetKind == ChaseTargetKind::InInterior || pathFind->GetTargetArea() == AreaBit(area::BuildingInterior))
        return FarFromDoor * stopDistance;
    const bool drivesOn = targetKind == ChaseTargetKind::Vehicle && targetVehicle && targetVehicle->GetSpeed() > Moving;
    return drivesOn ? BesideVehicle : stopDistance;
}

/// Who or what is away from the street would be passed again and again.
bool CarAIPoliceChase::IsAsNearAsItGets() {
    constexpr float NearestRoad = 7, LongestForHim = 8, LongestForPlace = 30; // metres, seconds
    if (targetKind == ChaseTargetKind::Vehicle && targetVehicle && targetVehicle->GetSpeed() > Moving) return false;
    const bool place = targetKind == ChaseTargetKind::Checkpoint;
    if (pathFind->EndsEarlyWithin(place ? NearestRoad : NearestStreet)) return true;
    const bool near = targetDistanceSq < NearEnough;
    // The time counts within 25 metres and starts anew beyond 40. Between the two it is kept, so
    // that circling round the target adds up until 8 seconds are exceeded, or 30 for a place.
    if (near)
        nearFor += Time::Step;
    else if (targetDistanceSq > SoonThere)
        nearFor = 0;
    return near && nearFor > (place ? LongestForPlace : LongestForHim);
}

bool CarAIPoliceChase::Chase() {
    stoppedTime = 0;
    if (forcePathFind) {
        forcePathFind = firstCorner = false;
        pathFind->ForceRepath();
    }
    const float targetSpeed = targetKind == ChaseTargetKind::Vehicle && targetVehicle ? targetVehicle->GetSpeed() : 0;
    Vec3 goal = chaseTarget->Position();
    // The speed is a square, so 2500 aims 25 metres ahead of him, and twice the speed leads four
    // times as far.
    if (targetSpeed > Racing) goal += chaseTarget->ForwardAxis() * (targetSpeed * 10 / 1000); // cuts him off
    pathFind->GetPath(goal);
    SteerAlongPath();
    const bool besideHim = pathFind->IsLastCheckpoint() && targetSpeed > Moving;
    const bool endsSoon = targetKind != ChaseTargetKind::Vehicle &&
                          (targetDistanceSq < SoonThere || pathFind->EndsEarlyWithin(3 * NearestStreet));
    desiredSpeed = Speed(endsSoon || (IsBeforeCorner() && !besideHim) ? cornerSpeed : maxSpeed);
    const bool hurries = desiredSpeed > Hurrying; // also while he has to crawl
    MindTurningCircle();
    PassObstacles();

    if (currentSpeed > desiredSpeed) {
        extraDrag = targetKind == ChaseTargetKind::Checkpoint ? 0.8f : 0.6f;
    } else {
        accel = throttle;
        extraDrag = 0;
    }
    BackOutWhenBlocked();
    if (targetKind == ChaseTargetKind::Checkpoint && targetDistanceSq < 5 * stopDistance)
        extraDrag += 0.3f;
    else if (targetDistanceSq > 2 * stopDistance && std::abs(steer) < 0.2f)
        extraDrag -= 0.1f;
    CountStuck();

    // While there are legs to drive the time counts half, so he has 20 seconds instead of 10. A
    // single step at more than Moving sets it back to 0.
    const float pace = legs.empty() ? 1 : 0.5f; // turning round takes its time without being stuck
    slowTime = hurries && currentSpeed < Moving ? slowTime + Time::Step * pace : 0;
    if (slowTime <= TooSlowFor || targetKind == ChaseTargetKind::Checkpoint) return true;
    DeployCops(true);
    return false;
}

void CarAIPoliceChase::SteerAlongPath() {
    const Vec3 corner = pathFind->GetCurrentCheckpoint();
    if (firstCorner) {
        firstCorner = false;
        aimAtTarget = pathFind->IsStreetTo(chaseTarget->Position()); // or he would drive into houses
        firstCornerPos = corner;
    }
    // The straight aim ends with the first change of corner, whether that was reached, planned
    // anew or moved by FindAvoidance.
    if (corner != firstCornerPos) aimAtTarget = false;
    SteerTowards(aimAtTarget ? chaseTarget->Position() : corner);
}

void CarAIPoliceChase::PassObstacles() {
    if (!obstacles->Found()) return;
    // The wheel is already set for this step, so a moved corner counts from the next one.
    if (obstacles->Distance() < AvoidsWithin) pathFind->FindAvoidance(*obstacles->Obstacle());
    if (!obstacles->IsVehicle() || Time::Now() - lastYelpTime <= YelpPause) return;
    yelpTime = YelpSeconds;
    lastYelpTime = Time::Now();
    carAI->SoundSiren(SirenMode::Yelp);
}

void CarAIPoliceChase::UpdateYelp() {
    if (yelpTime <= 0) return;
    yelpTime -= Time::Step;
    if (yelpTime > 0) return;
    yelpTime = 0;
    carAI->SoundSiren(SirenMode::Wail);
}

/// Stands still near the target; then the officers get out.
bool CarAIPoliceChase::Stop() {
    const bool vehicle = targetKind == ChaseTargetKind::Vehicle, checkpoint = targetKind == ChaseTargetKind::Checkpoint;
    // Beside a vehicle that still moves he rolls on without handbrake or extra drag, so as not to
    // fall behind.
    if (!vehicle || (targetVehicle && targetVehicle->GetSpeed() < Speed(Standstill))) {
        handbrake = 1;
        extraDrag = vehicle ? 0.5f : checkpoint ? 0.8f : 0.6f;
    }
    if (currentSpeed >= Speed(Standstill)) return true;
    // Counts only while he stands. Rolling a little does not set it back; Chase does.
    stoppedTime += Time::Step;
    if (stoppedTime <= (targetKind == ChaseTargetKind::Character ? GetsOutAfter : GetsOutLater)) return true;
    Arrive();
    return false;
}

void CarAIPoliceChase::Arrive() {
    // At a checkpoint without waitToSpawnCops nobody is sent out: the car is left there with its
    // engine off and copsInVehicle at 0.
    if (targetKind != ChaseTargetKind::Checkpoint || waitToSpawnCops) {
        DeployCops(false);
        return;
    }
    carController->PowerEngine(false);
    carAI->DisableCarAI();
    copsInVehicle = 0;
}

}
