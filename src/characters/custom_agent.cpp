/*
 * Takes a character to a goal in one of two ways: along a path on the mesh, or straight to
 * customDestination while IsCustomMoving is set. SetNavDestination and SetCustomDestination choose
 * the way, and IsStopped, RemainingDistance and NextPosition answer for the one in force.
 * SetPathFinding switches the agent and the obstacle in opposite directions, so he blocks others
 * only while his own path finder is off.
 */
#include "characters/custom_agent.h"

#include "characters/ai_aggressive.h"
#include "characters/ai_character_movement.h"
#include "characters/ai_pedestrian.h"
#include "engine/physics.h"
#include "engine/time.h"

#include <cmath>

namespace game {

void CustomAgent::OnSetUp() {
    agent = Get<NavAgent>();
    obstacle = Get<NavObstacle>();
    rigidBody = Get<Body>();
    if (auto *calm = Get<AIPedestrian>()) calm->agent = this;
    if (auto *fighting = Get<AIAggressive>()) fighting->agent = this;
    if (auto *moving = Get<AICharacterMovement>()) moving->agent = this;
}

void CustomAgent::SetAvailable(bool on) {
    // Stopping comes before the component is switched off, because SetStopped does nothing once it
    // is disabled.
    SetStopped(true);
    SetPathFinding(on);
    if (!on && obstacle) obstacle->SetEnabled(false); // others step over who lies there
    SetEnabled(on);
}

void CustomAgent::SetPathFinding(bool on) {
    // A call that changes nothing returns here, so it does not turn on an obstacle that
    // SetAvailable has turned off.
    if (agent->IsEnabled() == on) return;
    agent->SetEnabled(on);
    if (obstacle) obstacle->SetEnabled(!on);
}

bool CustomAgent::IsStopped() const {
    if (!IsAvailable()) return true;
    // SetCustomDestination switches the agent off, so the agent's own flag says nothing about a
    // straight walk.
    if (IsCustomMoving) return false;
    return agent->IsOnMesh() ? agent->stopped : true;
}

void CustomAgent::SetStopped(bool on) {
    if (!IsAvailable()) return;
    agent->stopped = on; // he may come back to the mesh on his way
    // Off the mesh, going on means heading straight for the last customDestination.
    if (!agent->IsOnMesh()) IsCustomMoving = !on;
}

// Where to

void CustomAgent::SetNavDestination(Vec3 point) {
    SetPathFinding(true);
    if (!agent->IsOnMesh()) return SetCustomDestination(point);
    agent->SetDestination(point);
    IsCustomMoving = false;
}

void CustomAgent::SetCustomDestination(Vec3 point) {
    SetPathFinding(false);
    customDestination = point;
    IsCustomMoving = true;
}

/// When he stands on it again.
bool CustomAgent::ReturnToMesh() {
    constexpr float Within = 1; // metres
    if (!agent->IsOnMesh() && Navigation::Nearest(Position(), Within)) {
        SetPathFinding(true);
        agent->Warp(Position());
    }
    return agent->IsOnMesh();
}

// False does not always mean an empty destination: when he is off the mesh himself, a target
// within a metre of an interior still fills in destination and inInterior.
bool CustomAgent::GetNavDestination(
    Vec3 target, Vec3 &destination, bool &inInterior, float sampleRadius, AreaMask areas) {
    constexpr float OnMesh = 1, OtherStorey = 2, StreetHeight = 3.5f; // metres
    destination = Zero;
    inInterior = false;
    if (!IsAvailable()) return false;

    if (!ReturnToMesh()) {
        const NavPoint inside = Navigation::Nearest(target, OnMesh, interiorAreaMask);
        inInterior = inside.found;
        if (inside) destination = inside.position;
        return false;
    }

    const NavPoint near = Navigation::Nearest(target, sampleRadius, areas);
    if (near) {
        inInterior = near.Mask() == interiorAreaMask;
        destination = near.position;
        // The first hit may lie on another floor. With the target at height 6 and the hit at 3,
        // the gap of 3 exceeds 2, so a search within 2 m follows; if that finds nothing, the first
        // hit stands.
        if (!inInterior && std::abs(near.position.y - target.y) <= OtherStorey) return true;
        const NavPoint nearer = Navigation::Nearest(target, OtherStorey, inInterior ? interiorAreaMask : areas);
        if (nearer) destination = nearer.position;
        return true;
    }
    NavPoint edge = Navigation::NearestEdge(target, areas);
    if (!edge) edge = Navigation::NearestEdge({target.x, StreetHeight, target.z}, areas);
    if (edge) destination = edge.position;
    return edge.found;
}

// Zero also comes back when he is unavailable or off the mesh, so it does not prove that he has
// arrived.
float CustomAgent::RemainingDistance() const {
    if (!IsAvailable()) return 0;
    if (IsCustomMoving) return Distance(Position(), customDestination);
    return agent->IsOnMesh() ? agent->RemainingDistance() : 0;
}

Vec3 CustomAgent::NextPosition() const {
    if (IsCustomMoving) return MoveTowards(Position(), customDestination, agent->speed * Time::Step);
    return agent->NextPosition();
}

/// His way goes on from where he stands.
void CustomAgent::Warp() {
    // Path and goal are read before the jump and set again after it. Without a path no goal is
    // set, or he would set off for an old one.
    const bool underWay = agent->HasPath();
    const Vec3 goal = agent->Destination();
    if (agent->Warp(Position()) && underWay) agent->SetDestination(goal);
}

// The path finder's own

void CustomAgent::SetAreaCost(int area, float cost) {
    if (IsAvailable() && agent->IsOnMesh()) agent->costs.at(static_cast<std::size_t>(area)) = cost;
}

bool CustomAgent::IsOnNavMesh() const { return agent->IsOnMesh(); }
void CustomAgent::SetUpdatesPosition(bool on) { agent->movesObject = on; }
void CustomAgent::SetAvoids(bool on) { agent->avoids = on; }
bool CustomAgent::IsOnOffMeshLink() const { return agent->IsOnLink(); }
NavLink *CustomAgent::OffMeshLink() const { return agent->Link(); }
Vec3 CustomAgent::LinkStart() const { return agent->LinkStart(); }
Vec3 CustomAgent::LinkEnd() const { return agent->LinkEnd(); }
void CustomAgent::CompleteOffMeshLink() { agent->CompleteLink(); }
Vec3 CustomAgent::Velocity() const { return agent->Velocity(); }
void CustomAgent::SetVelocity(Vec3 velocity) { agent->SetVelocity(velocity); }
float CustomAgent::Speed() const { return agent->speed; }

/// Walkers turn in a bow, runners sharply.
void CustomAgent::SetSpeed(float speed) {
    constexpr float Agility = 2.5f, TurnSpeed = 170, TurnPerSpeed = 40;
    agent->speed = speed;
    // At zero the last acceleration and turning speed are kept. Otherwise they follow the speed: 2
    // gives an acceleration of 5 and a turn of 170 + 80 = 250.
    if (speed == 0) return;
    agent->acceleration = speed * Agility;
    agent->turnSpeed = TurnSpeed + speed * TurnPerSpeed;
}

}
