/*
 * Drives a car from checkpoint to checkpoint, with up to four of them known ahead in target, and
 * settles its speed anew in each step. OnStep begins with the top speed; then obstacles, a dead
 * end and the junction change it, in that order. The result becomes throttle or drag before Drive.
 * When a checkpoint is reached, SetTarget moves the row along by one and picks a new last one at
 * random. Without a target a step does nothing.
 */
#include "traffic/car_ai_traffic_driving.h"

#include "engine/physics.h"
#include "engine/random.h"
#include "engine/time.h"
#include "traffic/car_ai.h"
#include "traffic/car_ai_obstacles.h"
#include "traffic/road_checkpoint.h"
#include "vehicles/car_controller.h"
#include "vehicles/vehicle_info.h"

#include <algorithm>

namespace game {

namespace {

constexpr int SteerSteps = 6;                                    // from one look at the way to the next
constexpr float Rolling = 2, Creeping = 10, BesideObstacle = 30; // km/h
constexpr float TooNear = 5;                                     // metres to an obstacle
constexpr float FreeCheckPause = 0.2f;                           // seconds
constexpr float AtLine = 115;                                    // squared metres before a closed junction
constexpr float DragPerStep = 0.01f, MostDrag = 0.6f, HandbrakeDrag = 0.2f;
constexpr float GivesUpAfter = 40; // seconds
constexpr int CrossesAtCruise = 2;

// Chooses at random among the neighbours that exist, are not private and do not have the excluded
// id. Null means a dead end, and null as the start gives null again, so the look-ahead stays empty
// behind a dead end.
RoadCheckpoint *PickNextCheckpoint(const RoadCheckpoint *from, int excludedId = -1) {
    if (!from) return nullptr;
    std::array<RoadCheckpoint *, 3> ways{};
    int count = 0;
    for (const Ref<RoadCheckpoint> &next : {from->forwardNeighbor, from->leftNeighbor, from->rightNeighbor})
        if (next && next->id != excludedId && !next->privateRoad) ways[static_cast<std::size_t>(count++)] = next.Get();
    return count == 0 ? nullptr : ways[static_cast<std::size_t>(Random::Shared().Below(count))];
}

}

void CarAITrafficDriving::OnEnabled() {
    CarAIDriver::OnEnabled();
    // Squared metres: a factor of 0.1 gives 2500, so junctions matter from 50 metres on; a factor
    // of 1 gives 250, about 16 metres. It is worked out only here, so a later change of the factor
    // waits for the next enabling.
    approachDistanceSq = (1.1f - lookAheadFactor) * 2500;
}

void CarAITrafficDriving::OnDisabled() {
    // An emptied row makes OnStep return at once, and the next SetTarget chooses the whole way
    // afresh instead of continuing an old one.
    target = {};
    stuckTime = 0;
    CarAIDriver::OnDisabled();
}

// The way

void CarAITrafficDriving::SetTarget(RoadCheckpoint *checkpoint) {
    lastTarget = target[0];
    missedFor = 0;
    const RoadAhead before = target;
    target[0] = checkpoint;
    // From A, B, C, D a call with B makes B, C, D and a new one. The old entries are kept
    // unchecked, so the checkpoint has to be the former target[1] unless the row behind it is
    // empty.
    target[1] = before[2] ? before[2] : PickNextCheckpoint(target[0].Get());
    target[2] = before[3] ? before[3] : PickNextCheckpoint(target[1].Get());
    target[3] = PickNextCheckpoint(target[2].Get());
    if (!target[3] || target[3]->intersection != target[0]->intersection) return;
    // It would turn back into the junction from which it comes
    if (RoadCheckpoint *other = PickNextCheckpoint(target[2].Get(), target[3]->id)) {
        target[3] = other;
        return;
    }
    // target[2] has no other way out, so the turn is changed one checkpoint earlier and the last
    // one picked again to match. If there is no other way there either, the turn back may remain.
    if (RoadCheckpoint *other = PickNextCheckpoint(target[1].Get(), target[2]->id)) target[2] = other;
    target[3] = PickNextCheckpoint(target[2].Get());
}

/// After a dead end in the look-ahead the way is chosen anew.
RoadCheckpoint *CarAITrafficDriving::NextTarget() const {
    return target[1] ? target[1].Get() : PickNextCheckpoint(target[0].Get());
}

/// How it crosses: 2 at cruising speed, all others slowly.
int CarAITrafficDriving::GetCrossingKind() const {
    // With a gap in the row the answer is 0, which MindJunction takes as not yet known: the car
    // crosses slowly and asks again in the next step.
    if (!std::all_of(target.begin(), target.end(), [](const auto &one) { return static_cast<bool>(one); })) return 0;
    const RoadIntersection *junction = target[0]->intersection.Get();
    const auto within = std::count_if(target.begin() + 1, target.end(),
        [&](const Ref<RoadCheckpoint> &one) { return one->intersection == junction; });
    // The same count means different things: with one further checkpoint on this junction,
    // FirstArrived gives 2 and cruising speed, while the other types give 1 and a slow crossing.
    if (junction->priorityType == PriorityType::FirstArrived) return 1 + static_cast<int>(within);
    switch (within) {
    case 0:
        return 2;
    case 1:
        return 1;
    case 2:
        return target[1]->Rotation() == target[2]->Rotation() ? 3 : 2;
    default:
        return 4;
    }
}

// A step

void CarAITrafficDriving::OnStep() {
    if (!target[0]) return;
    BeginStep(target[0]->Position());
    desiredSpeed = Speed(maxSpeed);
    if (carAI->IsSearching()) carAI->UpdateIconPosition();
    constexpr float Circles = 3; // seconds; then he has missed it
    missedFor = CannotTurnTo(target[0]->Position()) ? missedFor + Time::Step : 0;
    // The size is measured against a squared distance: at throttle 0.5 a checkpointSize of 16 is
    // reached within 4 metres, and at full throttle within about 5.7.
    const bool reached = targetDistanceSq < target[0]->checkpointSize * 2 * throttle || missedFor > Circles;
    RoadCheckpoint *next = reached ? NextTarget() : nullptr;

    if (GoToAndFro()) {
        PassOther();
        if (next) SetTarget(next);
        return;
    }
    Steer();
    MindObstacles();
    // Stands before MindJunction, which leaves a desired speed of 0 alone; afterwards it would
    // override what the junction decided.
    if (reached && !next) { // a dead end
        desiredSpeed = 0;
        handbrake = 1;
    }
    MindJunction();
    if (desiredSpeed < currentSpeed) {
        Brake();
    } else if (currentSpeed < desiredSpeed) {
        accel = throttle;
        extraDrag = 0;
    }
    if (currentSpeed > 0 || desiredSpeed > 0) Drive();

    stuckTime = currentSpeed <= 1 ? stuckTime + Time::Step : 0;
    if (stuckTime > GivesUpAfter)
        carAI->MakeRunFromPlayer(&Object());
    else if (next && desiredSpeed > Speed(Rolling))
        SetTarget(next);
}

/// Somebody has left his car in the lane, as officers do who chase on foot, or waits nose to nose with him.
bool CarAITrafficDriving::NeedsManoeuvre() {
    constexpr float Patience = 4, ComesTowards = -0.5f; // seconds, cosine between their headings
    if (stuckTime < Patience || pauseDriving > 0 || !obstacles->Found() || obstacles->Distance() > TooNear)
        return false;
    const VehicleInfo *other = obstacles->Obstacle()->GetAbove<VehicleInfo>();
    // A cosine above -0.5 means headings less than 120 degrees apart. Such a car with its engine
    // running is taken to be queuing and is not driven round; one with its engine off, or pointing
    // towards this one, is.
    const bool waits = other && other->EngineStarted() && glm::dot(other->ForwardAxis(), ForwardAxis()) > ComesTowards;
    return other && !waits &&
           (targetDistanceSq >= approachDistanceSq || target[0]->intersection->IsFree(target, *this));
}

std::vector<Vec3> CarAITrafficDriving::WayAhead() const {
    std::vector<Vec3> way;
    for (const Ref<RoadCheckpoint> &one : target)
        if (one) way.push_back(one->Position());
    return way;
}

/// The others let him, and he lets people walk.
void CarAITrafficDriving::PassOther() {
    constexpr float OnFoot = 2.5f; // metres before him
    if (targetDistanceSq < approachDistanceSq) target[0]->intersection->HoldIntersection(target, *this);
    // Drive is still called below, since OnStep returns right after this and skips its own call.
    if (accel > 0 && obstacles->Found() && !obstacles->IsVehicle() && obstacles->Distance() < OnFoot) {
        accel = 0;
        handbrake = 1;
    }
    Drive();
}

void CarAITrafficDriving::Steer() {
    if (Time::Now() - lastSteerTime > SteerSteps * Time::Step) {
        lastSteerTime = Time::Now();
        steerBlend = 0;
        const float now = steer;
        SteerTowards(target[0]->Position());
        // SteerTowards writes its answer into steer. It is moved to steerTarget and the old angle
        // put back, or the wheels would jump.
        steerTarget = std::exchange(steer, now);
    }
    steerBlend += 1.0f / SteerSteps;
    // The blend starts from the present angle, not from the one at the last look, so the gap
    // shrinks by 1/6, then 2/6 of what is left, and so on. About 28% remains after three steps and
    // nothing after six.
    steer = Lerp(steer, steerTarget, steerBlend);
}

void CarAITrafficDriving::MindObstacles() {
    if (obstacles->Found()) {
        // Metres are read as km/h: 20 metres allow 20 km/h, 8 metres still 10, and 60 metres no
        // more than 30.
        desiredSpeed = Speed(Clamp(obstacles->Distance(), Creeping, BesideObstacle));
        if (obstacles->Distance() < TooNear) {
            desiredSpeed = 0;
            handbrake = 1;
        }
    }
    if (pauseDriving <= 0) return;
    pauseDriving -= Time::Step;
    desiredSpeed = 0;
    handbrake = 1;
}

void CarAITrafficDriving::MindJunction() {
    if (targetDistanceSq >= approachDistanceSq) {
        // Forgotten away from junctions, so that the next one is judged afresh.
        crossingKind = 0;
        return;
    }
    RoadIntersection &junction = *target[0]->intersection;
    const bool inTheMiddle = lastTarget && lastTarget->intersection == &junction;
    if (inTheMiddle) junction.HoldIntersection(target, *this); // the others wait, also while he has to stand
    // Without this return a free junction would give a car that stands behind an obstacle a speed
    // again.
    if (desiredSpeed == 0) return;
    if (Time::Now() - lastFreeCheck > FreeCheckPause) {
        lastFreeCheck = Time::Now();
        const bool yellow = target[0]->trafficLightId != -1 && target[0]->trafficColor == TrafficColor::Yellow;
        const bool drivesOn = intersectionFree && yellow && RollsOverLine(); // the light changed before his nose
        // The answer holds until the next check, 0.2 seconds later. Whoever is already on the
        // junction, or was free to go and can no longer stop at yellow, does not ask IsFree, which
        // could leave him standing in the middle.
        intersectionFree = inTheMiddle || drivesOn || junction.IsFree(target, *this);
    }
    if (intersectionFree) {
        if (crossingKind == 0) crossingKind = GetCrossingKind();
        // With the defaults this is 0.5 * 30 = 15 km/h. It replaces the speed set for an obstacle
        // farther off, even a lower one.
        if (crossingKind != CrossesAtCruise) desiredSpeed = Speed(throttle * turnSpeed);
        junction.HoldIntersection(target, *this);
    } else {
        const bool near = targetDistanceSq <= stopDistanceSq;
        desiredSpeed = near ? 0 : Speed(Creeping);
        // By default the car creeps until about 14 metres (200 squared) and is then to stand. The
        // handbrake helps within about 10.7 metres (115 squared), or earlier if it is faster than
        // creeping and would not stop in time.
        if (targetDistanceSq < AtLine || (currentSpeed > Speed(Creeping) && (near || RollsOverLine()))) handbrake = 1;
        if (near && currentSpeed < Speed(Rolling)) junction.WaitForTurn(*this);
    }
}

/// Unless he brakes hard he comes to a stand on the crossing.
bool CarAITrafficDriving::RollsOverLine() const {
    constexpr float Line = 10, StopsWithin = 1.2f; // metres before the checkpoint, seconds at the present speed
    // At 10 metres per second this is 10 + 12 = 22 metres, so the checkpoint has to be at least
    // that far away for a gentle stop.
    const float needed = Line + Length(carController->m_Rigidbody->Velocity()) * StopsWithin;
    return targetDistanceSq < needed * needed;
}

void CarAITrafficDriving::Brake() {
    extraDrag = Clamp(extraDrag + DragPerStep * (throttle > 0.5f ? 2.0f : 1.0f), 0, MostDrag);
    // Added after the limit, so the drag can reach 0.8, but the next step cuts it back to 0.6
    // first. With the handbrake held from 0 at throttle 0.5 it goes 0.21, 0.42, 0.63, 0.8 and
    // stays there.
    if (handbrake == 1) extraDrag += HandbrakeDrag;
}

}
