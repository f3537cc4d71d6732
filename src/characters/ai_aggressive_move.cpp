/*
 * Turns the current objective into movement. Each run first checks whether the one he follows sits
 * in a vehicle, then goes to the step for the objective; where there is a target, that step
 * measures the distance, sets the ranges and calls Engage, in this order because Engage reads
 * both. MoveTo chooses the destination and records its sort in destinationKind, from which later
 * runs tell whether he is under way, how long his path still is and whether he has arrived. PutOff
 * and actionDelay space the runs.
 */
#include "characters/ai_aggressive.h"

#include "characters/ai_character.h"
#include "characters/ai_character_movement.h"
#include "characters/custom_agent.h"
#include "characters/single_player_characters.h"
#include "core/areas.h"
#include "engine/random.h"
#include "houses/house_creator.h"
#include "houses/house_interior.h"
#include "houses/house_interior_ai.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/the_player.h"
#include "vehicles/vehicle_info.h"

#include <cmath>

/// What he is after, and how he gets there.
namespace game {

namespace {

constexpr float AtPost = 1.5f;  // metres
constexpr float FarOff = 200;   // square metres: worth running
constexpr float SameStorey = 4; // metres

// The border itself is outside: with a radius of 4, a point exactly 4 metres away doesn't count.
// Height has a limit of its own, or a wide radius would take in other floors.
bool Within(Vec3 point, Vec3 centre, float radius) {
    return SquaredDistance(point, centre) < radius * radius && std::abs(point.y - centre.y) < SameStorey;
}

}

void AIAggressive::RunObjective() {
    // Goes before every objective, falling back included; true means that this run is used up.
    if (FollowIntoVehicle()) return;
    switch (objective) {
    case AggressiveObjective::None:
        savedObjective = AggressiveObjective::None;
        engaging = false;
        if (HaveTarget()) Become(AggressiveObjective::SeekAndDestroy);
        return;
    case AggressiveObjective::SeekAndDestroy:
        return SeekAndDestroy();
    case AggressiveObjective::ProtectArea:
        return ProtectArea();
    case AggressiveObjective::FollowTarget:
        return FollowTarget();
    case AggressiveObjective::FallBack:
        return FallBack();
    }
}

void AIAggressive::SeekAndDestroy() {
    if (HaveTarget()) {
        MeasureDestination(targetTransform->Position(), DestinationKind::Target);
        UpdateRanges();
        // Relies on the distance measured above. When it answers true he has just been given a
        // post, and the fight waits.
        if (!GuardTargetHouse()) Engage();
        return;
    }
    // Without a target he first finishes the walk he is on; SetTarget clears the kind, so losing
    // one leads past this line.
    if (destinationKind != DestinationKind::None) return;
    if (agent->RemainingDistance() < 0.1f && Movement() != MovementState::Idle)
        SetAnimation(MovementState::Idle, false);
    PutOff(0.2f, 1);
}

// Guarding

void AIAggressive::GoToPost() {
    // MoveTo marks the walk as ProtectArea, and by that mark the next runs know he is on his way
    // and don't send him again.
    MoveOrStand(MoveTo(protectCenter, DestinationKind::ProtectArea), MovementState::Jogging, alwaysAim);
    PutOff(0.2f, 0.5f);
}

void AIAggressive::ReachPost() {
    destinationKind = DestinationKind::None;
    // Zero means that no direction was given; the origin itself therefore can't serve as a point
    // to look at.
    if (lookAtPoint != Zero)
        SetLookTowards(lookAtPoint);
    else
        SetAnimation(MovementState::Idle, alwaysAim);
}

/// Counts only when he can also walk there without a long way round.
bool AIAggressive::IsTargetInArea() {
    if (!Within(targetTransform->Position(), protectCenter, protectRadius)) return false;
    // Seeing him settles it without a path, and somebody off the mesh has no start for one.
    if (targetVisible || !agent->IsOnNavMesh()) return true;
    // With a radius of 20, a target 8 metres away behind a wall but 35 metres on foot is not in
    // the area. If no path is found, the straight distance decides and he counts as inside.
    return !Navigation::FindPath(Position(), targetTransform->Position(), pathBuffer) ||
           pathBuffer.Length() <= protectRadius;
}

/// The target has left its house, or got far away from somebody who only waits.
bool AIAggressive::LeavesPost() const {
    constexpr float TooFar = 300; // square metres
    if (protectReason == ProtectReason::TargetInHouse && TargetHouseInterior() == -1) return true;
    // 300 is a good 17 metres. The distance is that of an earlier measurement, because ProtectArea
    // asks this before it measures anew.
    return WaitingSpots::Instance->Exists(waitingSpot) && destinationDistanceSqr > TooFar &&
           (protectReason == ProtectReason::None || GameManager::Instance->PlayerInHouseInterior() == -1);
}

void AIAggressive::ProtectArea() {
    constexpr float StrikesFor = 5; // seconds
    insideProtectedArea = Within(Position(), protectCenter, protectRadius);
    const bool heading = destinationKind == DestinationKind::ProtectArea;
    // The remaining distance says something about the post only while the walk leads there, hence
    // the check of the kind.
    const bool arrives = heading && agent->RemainingDistance() < AtPost;
    if (!HaveTarget()) {
        if (arrives)
            ReachPost();
        else if (!insideProtectedArea && !heading)
            GoToPost();
        return;
    }
    targetInProtectedArea = IsTargetInArea();
    if (!insideProtectedArea && !targetVisible && !heading) return GoToPost();
    // An intruder is hunted for a few seconds; crew members stay and shoot from their post
    // instead.
    if (targetInProtectedArea && !IsTeammate())
        return SetTemporaryObjective(AggressiveObjective::SeekAndDestroy, StrikesFor);
    if (arrives) ReachPost();
    // Changing the objective before UpdateRanges and Engage lets both treat him as a hunter in
    // this same run.
    if (LeavesPost())
        objective = AggressiveObjective::SeekAndDestroy;
    else
        Tell(&WaitingSpots::UpdateSpot, waitingSpot);
    MeasureDestination(targetTransform->Position(), DestinationKind::Target);
    UpdateRanges();
    Engage();
}

/// Who hides in a house is waited for at its doors.
bool AIAggressive::GuardTargetHouse() {
    constexpr float Near = 25, Post = 4; // metres
    const int house = TargetHouseInterior();
    // Compares squares, so the limit is 625. -1 stands for a target that is in no house.
    if (house == -1 || destinationDistanceSqr >= Near * Near) return false;
    const HouseInterior *inside = HouseCreator::Instance ? HouseCreator::Instance->Interior(house) : nullptr;
    WaitingSpots &spots = *WaitingSpots::Instance;
    waitingSpot = inside ? spots.GetNearestSpot(Position(), inside->waitingSpotsGroupId) : WaitingSpot{};
    const bool found = spots.Exists(waitingSpot);
    // Without a free spot he guards the place where he stands. The reason given here is what
    // LeavesPost looks at once the target comes out.
    SetProtectedArea(found ? spots.SpotPosition(waitingSpot) : Position(), Post, true, ProtectReason::TargetInHouse);
    if (found) spots.UpdateSpot(waitingSpot);
    return true;
}

// Following

void AIAggressive::FollowTarget() {
    constexpr float Beside = 10; // square metres
    // He keeps up with the one he follows only while there is nobody in sight to fight.
    if (followTarget && (!HaveTarget() || !targetVisible)) {
        // Gets here when FollowIntoVehicle has declined, for instance because no seat is free, so
        // he waits on the spot.
        if (followTarget->InVehicle()) {
            destinationDistanceSqr = 0;
            destinationKind = DestinationKind::None;
            agent->SetStopped(true);
            SetAnimation(MovementState::Idle, false);
            PutOff(0.4f, 1);
        } else {
            const Vec3 there = followTarget->Position();
            MeasureDestination(there, DestinationKind::Target);
            if (destinationKind != DestinationKind::None && destinationDistanceSqr < Beside) SetLookTowards(there);
            // Cleared because MoveTo sets it only when it succeeds; otherwise a walk that is over
            // would still be measured along its path.
            destinationKind = DestinationKind::None;
            const bool stood = Movement() == MovementState::Idle;
            if (destinationDistanceSqr > Beside) {
                // At 15 metres, squared 225, he runs if he was moving already; at 10 metres he
                // jogs; at 3 metres, squared 9, he stays. From a standstill he starts at a jog.
                const MovementState pace =
                    destinationDistanceSqr > FarOff && !stood ? MovementState::Running : MovementState::Jogging;
                MoveOrStand(MoveTo(there, DestinationKind::Target), pace, alwaysAim);
            }
            // Having just set off, he is asked again very soon and can then break into a run.
            if (stood && Movement() != MovementState::Idle)
                actionDelay = 0.1f;
            else
                PutOff(0.4f, 1);
        }
    }
    if (!HaveTarget()) return;
    MeasureDestination(targetTransform->Position(), DestinationKind::Target);
    UpdateRanges();
    Engage();
}

void AIAggressive::FallBack() {
    constexpr float There = 5; // square metres
    MeasureDestination(fallbackPoint, DestinationKind::FallBack);
    // Asks for the kind too, since a walk to a door on the way leaves it at None and mustn't pass
    // for arrival.
    if (destinationDistanceSqr < There && destinationKind == DestinationKind::FallBack) {
        Become(AggressiveObjective::FollowTarget);
        destinationKind = DestinationKind::Target;
        return;
    }
    const bool moves = MoveTo(fallbackPoint, DestinationKind::FallBack); // perhaps to a door on the way first
    MoveOrStand(moves, MovementState::Jogging, alwaysAim);
    // MoveTo also declines when he is already there; setting the kind by hand lets the next run
    // notice his arrival.
    if (!moves) destinationKind = DestinationKind::FallBack;
    targetVisible = false;
    PutOff(0.4f, 1);
}

/// Nobody gets in to be shot there, nor with the dead.
bool AIAggressive::FightsBesideVehicle() const {
    // Reads followTarget without a check, so the caller has to test it first, as FollowIntoVehicle
    // does.
    if (!followTarget->IsAlive()) return true;
    return HaveTarget() && objective != AggressiveObjective::FallBack && SinglePlayerCharacters::Instance->CarStays() &&
           SquaredDistance(Position(), targetTransform->Position()) < shootingDistance * shootingDistance;
}

/// Whom he follows sits in a vehicle: he takes a seat of his own. True when that kept him busy.
bool AIAggressive::FollowIntoVehicle() {
    constexpr float Door = 10, NoSeatBeside = 4; // square metres
    constexpr float Beside = 15, Reach = 7;      // the same: his way ends there, or would lead him round the vehicle
    constexpr float There = 0.1f, Round = 12;    // metres left of it
    if (!followTarget || !followTarget->InVehicle() || FightsBesideVehicle()) {
        boardingVehicle = nullptr;
        return false;
    }
    // A burst under way is finished before he gets in, unless he is falling back.
    if (burstShotsLeft >= 1 && objective != AggressiveObjective::FallBack) return false;
    VehicleInfo &vehicle = *followTarget->GetVehicle();
    const int seat = SinglePlayerCharacters::Instance->GetVehicleFreePassengerSeat(characterAI.Get(), vehicle);
    // Seat 0 means here that no passenger seat is free: he walks up to it but doesn't board. A
    // number beyond the seats would throw.
    const SceneObject *place = vehicle.seats.at(static_cast<std::size_t>(seat)).Get();
    const Vec3 door = place ? place->Position() : vehicle.Position();
    boardingVehicle = vehicle;
    characterInfo->SetVehicleSeat(seat);
    const float straight = SquaredDistance(Position(), door);
    MeasureDestination(door, DestinationKind::Vehicle);
    // Only somebody already sent to the vehicle may board, so the first run sends him and a later
    // one seats him.
    const bool boards = destinationKind == DestinationKind::Vehicle;
    const float left = agent->RemainingDistance();
    const bool arrived = boards && Movement() != MovementState::Idle && left < There;
    // Doubling makes the limits stricter on the move: he has to be within 5 instead of 10 to count
    // as at the door, and runs from 100 instead of 200.
    if (Movement() != MovementState::Idle && boards) destinationDistanceSqr *= 2;
    if (seat == 0 && (arrived || destinationDistanceSqr <= NoSeatBeside)) return false;

    // With 11 metres of path left round the vehicle the doubled square is 242, so Reach applies:
    // 2.5 metres straight from the door, squared 6.25, is near enough, 3 metres is not.
    const float within = arrived ? Beside : destinationDistanceSqr <= Door ? Door : left < Round ? Reach : 0;
    if (boards && seat != 0 && straight <= within) {
        SetAnimation(MovementState::Idle, false);
        destinationKind = DestinationKind::None;
        PutOff(0.2f, 0.5f);
        SinglePlayerCharacters::Instance->PutTeammateInVehicle(*characterInfo, vehicle, seat);
        return true;
    }
    if (MoveTo(door, DestinationKind::Vehicle)) {
        const bool runs = destinationDistanceSqr > FarOff && Movement() != MovementState::Idle;
        SetAnimation(runs ? MovementState::Running : MovementState::Jogging, false);
    } else if (straight <= Beside) {
        // No way leads closer, but the door is near; with this mark the next run may count him as
        // boarding.
        destinationKind = DestinationKind::Vehicle;
    } else {
        SetAnimation(MovementState::Idle, false);
    }
    PutOff(0.2f, 0.5f);
    return true;
}

// Getting there

void AIAggressive::MoveOrStand(bool moves, MovementState pace, bool aiming) {
    SetAnimation(moves ? pace : MovementState::Idle, !moves && aiming);
}

/// Along the way he is on, or else straight.
void AIAggressive::MeasureDestination(Vec3 point, DestinationKind kind) {
    constexpr float Unlikely = 9999;
    float far = 0;
    // The remaining path counts only if it leads to the same sort of goal and he is actually
    // moving.
    if (Movement() != MovementState::Idle && kind == destinationKind) {
        const float left = agent->RemainingDistance();
        far = left * left;
    }
    // A path length of 0, or one of 100 metres and more, is not believed, and the straight line
    // takes its place.
    destinationDistanceSqr = far > 0 && far <= Unlikely ? far : SquaredDistance(Position(), point);
}

bool AIAggressive::IsWorthMoving(Vec3 point, DestinationKind kind) const {
    // Goals closer than about 1.4 metres aren't worth a step, except a vehicle, where he has to
    // get right to the door.
    return kind == DestinationKind::Vehicle || SquaredDistance(Position(), point) > 2;
}

/// A street cop waits outside for a robber who is in a building.
bool AIAggressive::TakeWaitingSpotNear(Vec3 point) {
    constexpr float Near = 15, Post = 2; // metres
    WaitingSpots &spots = *WaitingSpots::Instance;
    if (characterInfo->configType != CharacterConfigType::StreetCop ||
        objective != AggressiveObjective::SeekAndDestroy || player::Team() != Team::Robbers ||
        SquaredDistance(Position(), point) >= Near * Near)
        return false;
    // Looked up from the robber's point, not the cop's own, so he waits near where the other is.
    waitingSpot = spots.GetNearestSpot(point);
    if (!spots.Exists(waitingSpot)) return false;
    SetProtectedArea(spots.SpotPosition(waitingSpot), Post, true);
    spots.UpdateSpot(waitingSpot);
    return true;
}

/// Who flies, swims or stands on a roof is followed through the streets. False when one is as near as one gets.
static bool KeepToStreets(Vec3 from, Vec3 &point) {
    constexpr float Reach = 10, Street = 3.5f, Near = 100, There = 3; // metres
    // A point with walkable ground within 10 metres is left as it is.
    if (Navigation::Nearest(point, Reach)) return true;
    constexpr AreaMask streets = AreaBit(area::CivilianSpawn) | AreaBit(area::Carriageway); // off quays they would fall
    // Searches from street height below the point, so somebody high in the air still leads to the
    // road beneath him.
    const NavPoint below = Navigation::Nearest({point.x, Street, point.z}, Near, streets);
    if (below) point = below.position;
    return below && SquaredDistance(from, point) > There * There;
}

bool AIAggressive::MoveTo(Vec3 point, DestinationKind kind) {
    constexpr float Around = 10, AroundHouses = 100, AtEnd = 0.5f; // metres
    if (!agent->IsAvailable()) return false;
    constexpr float HousesLieBelow = -10;
    // Points deeper than this belong to house interiors, which have no street to fall back on.
    if (point.y > HousesLieBelow && !KeepToStreets(Position(), point)) return false;
    const Player3RDCharacter *member = IsTeammate() ? Object().Get<Player3RDCharacter>() : nullptr;
    if (member && member->houseInteriorAI) {
        const Vec3 way = member->houseInteriorAI->GetHouseInteriorDestination(point);
        // False makes the caller let him stand, as nothing is left to walk to.
        if (way == HouseInteriorAI::Handled) return false;
        if (way != HouseInteriorAI::NothingToDo) {
            if (characterInfo->GetInteriorId() == -1)
                agent->SetNavDestination(way);
            else
                agent->SetCustomDestination(way);
            // This is only a stage on the way, so its path mustn't be measured as the path to the
            // real goal.
            destinationKind = DestinationKind::None;
            turning.Stop();
            return true;
        }
    }
    Vec3 reachable;
    bool inInterior = false;
    const float within = GameManager::Instance->PlayerInHouseInterior() != -1 ? AroundHouses : Around;
    if (agent->GetNavDestination(point, reachable, inInterior, within, AllAreas)) {
        // True here means he has been given a waiting spot; the agent gets no destination in this
        // call.
        if (inInterior && TakeWaitingSpotNear(point)) return true;
        if (!IsWorthMoving(reachable, kind)) return false;
        agent->SetNavDestination(reachable);
        // Asked after the destination is set, because the rest of the path shows whether he gets
        // anywhere. Beside a vehicle he wants to board, a short rest is simply arrival.
        if (kind != DestinationKind::Vehicle && agent->RemainingDistance() < AtEnd) { // a car bars the way
            const Vec3 past = characterAI->aiCharacterMovement->WayOut(reachable);
            if (past == Zero) return false;
            agent->SetCustomDestination(past);
        }
    } else {
        if (inInterior) {
            // Leaves building interiors out of the search, so he ends up outside the building
            // instead of against its walls.
            const NavPoint outside =
                Navigation::Nearest(point, AroundHouses, AllAreas & ~AreaBit(area::BuildingInterior));
            if (outside) point = outside.position;
        }
        if (!IsWorthMoving(point, kind)) return false;
        agent->SetCustomDestination(point);
    }
    // Reached only with a destination set; the refusals above leave the former kind as it was. A
    // turn on the spot would work against the walk.
    destinationKind = kind;
    turning.Stop();
    return true;
}

}
