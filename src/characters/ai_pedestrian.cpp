/*
 * Steers a pedestrian by choosing one destination after another for his agent, which finds the
 * path. UpdatePedestrian is the clock: while he moves, it asks ChooseWay for a new goal once he
 * has nearly arrived or is stuck. Threats, objectives and the cleverer mode change the shared
 * areaMask, wanderDistance, fleeFrom and objective, and the next choice picks these up. When no
 * goal is found he stands, rests, and then searches farther.
 */
#include "characters/ai_pedestrian.h"

#include "characters/ai_character.h"
#include "characters/custom_agent.h"
#include "core/areas.h"
#include "core/layers.h"
#include "core/world_numbers.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/time.h"
#include "player/character_animations.h"
#include "player/character_info.h"

#include <array>
#include <cmath>
#include <limits>

namespace game {

namespace {

constexpr float DecidesEvery = 0.1f, StuckAfter = 3; // seconds
// About 0.55 m. TryPoint also uses the number as a share of the squared wander distance, so a
// change here moves both limits.
constexpr float Room = 0.3f;                         // squared metres to the next edge

}

AreaMask AIPedestrian::Pavements() { return AreaBit(area::CivilianSpawn); }
AreaMask AIPedestrian::Streets() { return AreaBit(area::CivilianSpawn) | AreaBit(area::Walkable); }
AreaMask AIPedestrian::Outdoors() { return AllAreas & ~AreaBit(area::BuildingInterior); }

void AIPedestrian::OnSetUp() {
    characterInfo = Get<CharacterInfo>();
    characterAI = Get<AICharacter>();
    if (characterAI) characterAI->aiPedestrian = this;
}

void AIPedestrian::ResetSettings() {
    isMoving = false;
    areaMask = Pavements();
    wanderDistance = UsualWanderDistance;
    fleeFrom = objective = nullptr;
    stuck = increasedIntelligence = false;
    stuckTime = lastRemainingDistance = 0;
    fleeRecheckCounter = 0;
    agent->SetAreaCost(area::Walkable, 2);
    agent->SetAreaCost(area::CivilianSpawn, 1);
    agent->SetAreaCost(area::Carriageway, 3);
    agent->SetStopped(true);
    // Otherwise a waiting TakeFright, Rest or BeClever would later set him moving or overwrite the
    // values just reset.
    StopAllRoutines();
}

void AIPedestrian::SetMoving(bool on) {
    isMoving = on;
    if (on) agent->ReturnToMesh();
    // Running or walking depends on fleeFrom, so that must be set before this call.
    characterInfo->animations->ChangeMovement(!on           ? MovementState::Idle
                                              : IsAlerted() ? MovementState::Running
                                                            : MovementState::Walking);
}

void AIPedestrian::StopInPlace() {
    // With himself as the goal the remaining distance falls below 1, which makes the next decision
    // choose a new way.
    if (!agent->IsStopped()) agent->SetNavDestination(Position());
}

void AIPedestrian::SetObjective(SceneObject &target) {
    StopInPlace();
    objective = target;
}

void AIPedestrian::SetAlerted(SceneObject *threat) {
    // Null calls off a flight: he goes on at a walk, but keeps the wider area of the streets.
    if (fleeFrom != threat) ForceAlerted(threat);
}

void AIPedestrian::ForceAlerted(SceneObject *threat) {
    // Read before fleeFrom is overwritten. Only a calm walker is startled; who stands, or flees
    // already, runs at once.
    const bool calm = !fleeFrom && isMoving;
    fleeFrom = threat;
    fleeRecheckCounter = 0;
    areaMask = Streets();
    if (calm)
        Start(TakeFright());
    else
        SetMoving(true);
}

/// Starts before he takes to his heels.
Routine AIPedestrian::TakeFright() {
    SetMoving(false);
    characterInfo->animations->TriggerStartled();
    co_await Seconds(Random::Shared().Real(0.3f, 0.8f));
    if (IsAlerted() && !characterAI->IsStunned()) SetMoving(true);
}

void AIPedestrian::IncreaseInteligence(float seconds, float distance, AreaMask areas) {
    wanderDistance = distance;
    areaMask = areas;
    StopInPlace();
    increasedIntelligence = true;
    Start(BeClever(seconds));
}

Routine AIPedestrian::BeClever(float seconds) {
    co_await Seconds(seconds);
    wanderDistance = UsualWanderDistance;
    // The streets stay open to him afterwards, even if he kept to the pavements before;
    // ResetSettings narrows the area again.
    areaMask = Streets();
    increasedIntelligence = false;
}

/// Somebody with nowhere to go waits a while and then looks farther.
Routine AIPedestrian::Rest() {
    constexpr float Pause = 5, Clever = 10, Farther = 10; // seconds, seconds, metres
    co_await Seconds(Pause);
    IncreaseInteligence(Clever, Farther, Outdoors());
    SetMoving(true);
}

// Deciding

void AIPedestrian::UpdatePedestrian() {
    if (!isMoving || Time::Now() - lastUpdateTime < DecidesEvery) return;
    lastUpdateTime = Time::Now();
    const float left = agent->RemainingDistance();
    if (left < 1 || stuck) {
        ChooseWay();
    } else if (std::isfinite(left)) {
        // Progress counts in whole metres: from 7.2 to 6.9 he got nearer, from 6.9 to 6.1 he did
        // not. An infinite distance counts neither way.
        if (std::floor(left) >= std::floor(lastRemainingDistance)) {
            stuckTime += DecidesEvery;
            // Half a step of slack keeps rounding in the sum from costing an extra decision: 29
            // steps give 2.9, below 2.95, and the 30th passes.
            if (stuckTime >= StuckAfter - DecidesEvery / 2) {
                stuckTime = 0;
                stuck = true;
            }
        } else {
            stuckTime = 0;
            lastRemainingDistance = left;
        }
    }
}

void AIPedestrian::ChooseWay() {
    const bool turnBack = std::exchange(stuck, false);
    // Makes the first finite distance on the new way count as progress.
    lastRemainingDistance = std::numeric_limits<float>::infinity();
    if (turnBack) SetMoving(true); // a blow may have stopped him
    const Vec3 goal = objective ? objective->Position() : NextWanderPoint(turnBack);
    if (objective && SquaredDistance(Position(), goal) < 1) {
        Object().SetPosition(parked::People);
        // UpdatePedestrian does nothing from here on, until SetMoving is called again.
        isMoving = false;
    } else if (goal == Zero) {
        SetMoving(false);
        Start(Rest());
    } else {
        agent->SetNavDestination(goal);
    }
}

/// Ahead; away from what he flees from, as long as he sees it.
Vec3 AIPedestrian::Heading() {
    constexpr int LooksEvery = 5;
    constexpr float Eyes = 1.5f;
    if (fleeRecheckCounter > 0) {
        --fleeRecheckCounter;
        return ForwardAxis();
    }
    if (!fleeFrom) return ForwardAxis();
    // After a look the next five calls go straight ahead. ForceAlerted sets the counter to 0, so a
    // new threat is looked for at once.
    fleeRecheckCounter = LooksEvery;
    const Hit seen =
        Physics::Line(Position() + Up * Eyes, fleeFrom->Position(), AllLayers & ~Bit(layer::PlayerPosition));
    return seen && &seen.Object() == fleeFrom.Get() ? Normalized(Flat(Position() - fleeFrom->Position()))
                                                    : ForwardAxis();
}

Vec3 AIPedestrian::NextWanderPoint(bool turnBack) {
    constexpr int Tries = 12, ToOneSide = 4;
    constexpr float Turn = 30; // degrees
    const float side = Random::Shared().Below(2) == 0 ? -1.0f : 1.0f;
    const Vec3 heading = Heading(), first = turnBack ? -heading : heading;
    for (int i = 0; i < Tries; ++i) {
        // Tries 1 to 3 turn by 30, 60 and 90 degrees, tries 4 to 11 by 30 up to 240 towards the
        // drawn side. Only try 0 goes backwards when he turns back; the others are measured from
        // the heading.
        const float angle = i < ToOneSide ? Turn * static_cast<float>(i) : side * Turn * static_cast<float>(i - 3);
        const Vec3 found = TryPoint(i == 0 ? first : FromAngles(0, angle, 0) * heading);
        if (found != Zero) return found;
    }
    return Zero;
}

/// A place in that direction with some room around it, to which one can go straight. Zero when there is none.
Vec3 AIPedestrian::TryPoint(Vec3 direction) const {
    constexpr float Within = 4, Beside = 0.7f; // metres
    const NavPoint found = Navigation::Nearest(Position() + direction * wanderDistance, Within, areaMask);
    // Drops places too close to be worth the walk: at 5 m the squared distance must exceed 7.5, so
    // about 2.7 m.
    if (!found || SquaredDistance(found.position, Position()) <= Room * wanderDistance * wanderDistance) return Zero;
    // Looking for a way out, he may take a goal round a corner or close to an edge.
    if (areaMask == Outdoors()) return found.position;

    const auto hasRoom = [this](Vec3 point) {
        const NavPoint edge = Navigation::NearestEdge(point, areaMask);
        return edge && SquaredDistance(edge.position, point) > Room;
    };
    Vec3 met;
    if (Navigation::Ray(Position(), found.position, met, areaMask)) return Zero;
    if (hasRoom(found.position)) return found.position;
    // Too near an edge, so six places 0.7 m around it are tried.
    for (int turn = 0; turn < 360; turn += 60) {
        const Vec3 near = found.position + FromAngles(0, static_cast<float>(turn), 0) * direction * Beside;
        if (!Navigation::Ray(found.position, near, met, areaMask) && hasRoom(near)) return near;
    }
    return Zero;
}

}
