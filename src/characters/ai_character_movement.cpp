#include "characters/ai_character_movement.h"

#include "characters/actors_manager.h"
#include "characters/ai_aggressive.h"
#include "characters/ai_character.h"
#include "characters/ai_character_fixed_update.h"
#include "characters/custom_agent.h"
#include "characters/single_player_characters.h"
#include "core/layers.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/time.h"
#include "houses/door.h"
#include "houses/interiors.h"
#include "player/character_animations.h"
#include "player/character_body.h"
#include "player/character_info.h"
#include "player/the_player.h"

#include <algorithm>
#include <array>
#include <limits>
#include <utility>

namespace game {

namespace {

constexpr std::array Pace{0.0f, 1.0f, 3.5f, 4.0f}; // idle, walking, jogging, running; times the walking speed
constexpr float There = 0.1f;                      // squared metres
constexpr LayerMask Solid = Bits(layer::Default, layer::Hedge, layer::Buildings, layer::StreetProps,
    layer::DestructibleParts, layer::CityDetail, layer::VehicleCollider, layer::InteriorCollider, layer::InteriorProps);

float Radians(float angle) { return angle * 180 / 3.14159265f; }

}

void AICharacterMovement::OnSetUp() {
    characterAI = Get<AICharacter>();
    rigidBody = Get<Body>();
    agent = Get<CustomAgent>();
    if (characterAI) characterAI->aiCharacterMovement = this;
    if (auto *steps = Get<AICharacterFixedUpdate>()) steps->aiMovement = this;
}

void AICharacterMovement::OnCreated() {
    CharacterInfo &character = *characterAI->characterInfo;
    character.OnCharacterInitialize.Add(this, &AICharacterMovement::HandleInitialize);
    character.OnCharacterStreamOut.Add(this, &AICharacterMovement::ResetLinkState);
    character.animations->OnAnimationChange.Add(this, &AICharacterMovement::HandleMovementChange);
}

void AICharacterMovement::HandleInitialize() {
    agent->SetUpdatesPosition(false);
    agent->SetAvoids(true);
    agent->SetAvailable(true);
}

void AICharacterMovement::HandleMovementChange() {
    const MovementState now = characterAI->characterInfo->animations->CurrentMovement();
    const float pace = Pace.at(static_cast<std::size_t>(now));
    agent->SetSpeed(defaultWalkingSpeed * pace);
    if (now == carriedOut && agent->IsStopped() == (pace == 0)) return;
    carriedOut = now;
    agent->SetStopped(pace == 0);
    if (pace > 0) return;
    agent->SetVelocity(Zero);
    if (!rigidBody->IsKinematic()) rigidBody->SetVelocity(Up * std::min(rigidBody->Velocity().y, 0.0f));
}

void AICharacterMovement::ToggleMovement(bool on) { agent->SetAvailable(on); }

/// The dead stay where they lie: without a collider they would sink into the ground.
void AICharacterMovement::SetInHouseInterior(bool inside) {
    inHouseInterior = inside;
    if (!inside && characterAI->characterInfo->IsAlive()) LetFall(true);
}

void AICharacterMovement::LetFall(bool on) {
    CharacterCollider &body = *characterAI->characterInfo->collider;
    if (body.IgnoreGravity() == on) body.SetIgnoreGravity(!on);
    if (body.IgnoreCollisions() == on) body.SetIgnoreCollisions(!on);
}

/// Who fights or follows may stand in a doorway. Whoever is on his way finds past others by himself.
void AICharacterMovement::MakeRoom(Vec3 away, Vec3 way) {
    constexpr float Steps = 1.4f; // metres a second
    if (characterAI->GetActiveAI() != ActiveAIType::Aggressive || !agent->IsStopped() || rigidBody->IsKinematic() ||
        !characterAI->characterInfo->IsAlive())
        return;
    away = Normalized(Flat(away));
    way = Normalized(Flat(way));
    if (glm::dot(away, way) < 0.2f) return; // he passes by, or stands
    const Vec3 aside = Normalized(away - Project(away, way)), aslant = Normalized(away + aside);
    constexpr float Room = 0.5f; // metres
    for (const Vec3 to : {aslant, away, aside})
        if (HasRoom(to, Room)) return Step(to, Steps);
    Step(aslant, Steps);
}

constexpr float Chest = 1; // metres above the feet

/// Metres that he can go until something stands in the way; none where he would step off a quay or a roof.
float AICharacterMovement::FreeWay(Vec3 way, float most) const {
    constexpr float Knee = 0.5f, Hips = 0.75f, Slim = 0.2f;
    const Vec3 feet = Position();
    if (Physics::Ray(feet + Up * Hips, way, 2 * Slim, Solid)) return 0; // a sweep does not see what he touches
    const Hit met = Physics::SweepCapsule(feet + Up * Knee, feet + Up * Chest, Slim, way, most, Solid);
    const float far = met ? met.distance : most;
    return HasGround(way, far) ? far : 0;
}

bool AICharacterMovement::HasRoom(Vec3 way, float metres) const { return FreeWay(way, metres) >= metres; }

bool AICharacterMovement::HasGround(Vec3 way, float metres) const {
    constexpr float Drop = 1;
    return static_cast<bool>(Physics::Ray(
        Position() + Up * Chest + way * metres, -Up, Chest + Drop, SeenLayers & ~Bits(layer::Character, layer::Water)));
}

/// Round somebody against whom he would come.
Vec3 AICharacterMovement::Past(Vec3 feet, Vec3 velocity) const {
    constexpr float Reach = 0.64f, Storey = 1.8f, Slips = 1; // metres; metres a second
    const Vec3 towards = feet - Position(), ahead = Normalized(Flat(towards));
    const float nears = glm::dot(velocity, ahead);
    const float most = std::max(Length(Flat(towards)) - Reach, 0.0f) / Time::Step;
    if (std::abs(towards.y) > Storey || nears <= most) return velocity;
    const Vec3 side = glm::cross(Up, ahead);
    const float along = glm::dot(velocity, side), least = std::min(Slips, Length(Flat(velocity)));
    return ahead * most + side * std::copysign(std::max(std::abs(along), least), along) + Up * velocity.y;
}

/// Nobody pushes the player about, nor who stands beside him and would push him in turn.
Vec3 AICharacterMovement::PastPlayer(Vec3 velocity) const {
    constexpr float Near = 3, Beside = 1.8f; // metres
    if (passesPlayer || !player::Lives() || player::Rides()) return velocity;
    const Vec3 player = player::Himself()->Position() - Up;
    if (SquaredDistance(player, Position()) > Near * Near) return velocity;
    for (const auto *people : {&ActorsManager::Instance->activeActors, &ActorsManager::Instance->activePeds})
        for (const Ref<AICharacter> &one : *people)
            if (one && one != characterAI && SquaredDistance(one->Position(), player) < Beside * Beside)
                velocity = Past(one->Position(), velocity);
    return Past(player, velocity);
}

/// Nobody drives him over an edge.
void AICharacterMovement::Step(Vec3 way, float speed) {
    constexpr float Stride = 0.5f; // metres
    if (rigidBody->IsKinematic()) return;
    if (!HasGround(way, Stride)) speed = 0;
    rigidBody->SetVelocity(PastPlayer({way.x * speed, rigidBody->Velocity().y, way.z * speed}));
}

void AICharacterMovement::ResetLinkState() {
    onLink = waitingForDoor = false;
    doorWaitTime = 0;
    linkInfo = nullptr;
    linkDoor = nullptr;
}

// A step

/// A doorway is too narrow for two, and whoever crosses it would carry along all who stand there: he pushes nobody, and
/// he and the player pass through each other until they are apart. So does who comes out of a door onto the player, or
/// finds no way round him.
void AICharacterMovement::PassPlayer() {
    constexpr float Within = 0.4f, Apart = 0.8f, Leaves = 1.4f, Patience = 1; // metres; metres a second; seconds
    const bool alive = characterAI->characterInfo->IsAlive(), crosses = onLink && alive && rigidBody->IsKinematic();
    rigidBody->SetDetectCollisions(!crosses);
    const CharacterInfo *player = player::Himself();
    if (!player || !agent->IsAvailable()) return;
    const Vec3 away = Position() + Up - player->Position();
    const bool passes = crosses || (alive && Length(away) < (passesPlayer || barred > Patience ? Apart : Within));
    if (passes && agent->IsStopped()) Step(Normalized(Flat(away)), Leaves);
    if (passes == passesPlayer) return;
    WalkerCapsule *capsule = player->Get<WalkerCapsule>();
    if (!capsule) return;
    passesPlayer = passes;
    barred = 0;
    Physics::IgnorePair(*characterAI->characterInfo->collider->capsuleCollider, *capsule, passes);
}

void AICharacterMovement::DoMovement() {
    if (!agent->IsAvailable()) return;
    if (inHouseInterior) {
        constexpr float Eyes = 1, Deep = 5;
        LetFall(Physics::Ray(Position() + Up * Eyes, -Up, Deep, SeenLayers & ~Bit(layer::Character)).collider);
    }
    if (characterAI->GetActiveAI() == ActiveAIType::None) return;
    agent->agent->crossesLinks = !characterAI->CanOpenDoors(); // who opens doors goes through when they are open
    const bool onDoorLink = agent->IsOnOffMeshLink();
    CharacterCollider &body = *characterAI->characterInfo->collider;
    if (agent->IsStopped()) return StandStill(onDoorLink);

    if (weight > 0) rigidBody->SetMass(std::exchange(weight, 0.0f));
    nextPosition = agent->NextPosition();
    if (!body.IgnoreGravity()) nextPosition.y = Position().y;
    if (onDoorLink && characterAI->CanOpenDoors() && !CrossLink()) return;
    if (agent->IsCustomMoving)
        CheckStuck();
    else
        CheckCrowd();
    Turn(onDoorLink);
    Place();
}

void AICharacterMovement::StandStill(bool onDoorLink) {
    CharacterCollider &body = *characterAI->characterInfo->collider;
    if (onDoorLink) {
        const Vec3 here = Position();
        agent->CompleteOffMeshLink();
        Object().SetPosition(here);
        body.SetIgnoreCollisions(false);
    } else if (body.IgnoreCollisions()) {
        ResetLinkState();
        body.SetIgnoreCollisions(false);
    }
    stuckTimer = 0;
    KeepDistance();
    StandFirm();
}

/// Whoever runs into him at the edge of a quay does not push him over it.
void AICharacterMovement::StandFirm() {
    constexpr float Pushed = 0.3f, Edge = 0.6f, Firm = 5000; // metres a second, metres, kilograms
    const Vec3 push = Flat(rigidBody->Velocity());
    if (rigidBody->IsKinematic() || Length(push) < Pushed || HasGround(Normalized(push), Edge)) return;
    if (weight == 0) {
        weight = rigidBody->Mass();
        rigidBody->SetMass(Firm);
    }
    Step(Zero, 0);
}

constexpr float KeepsAway = 2.2f; // metres

/// Who met his enemy at a corner steps back as he fights, also from the player while he aims at another. The crew has
/// manners of its own.
void AICharacterMovement::KeepDistance() {
    CharacterInfo &character = *characterAI->characterInfo;
    const AIAggressive *fighter = characterAI->aiAggressive.Get();
    if (characterAI->GetActiveAI() != ActiveAIType::Aggressive || !fighter->HaveTarget() || fighter->IsTeammate() ||
        !character.IsAlive() || characterAI->IsStunned())
        return;
    const auto &enemies = SinglePlayerCharacters::Instance->playerEnemies;
    const bool fightsPlayer = std::find(enemies.begin(), enemies.end(), &character) != enemies.end();
    std::vector<Vec3> near; // from each to him
    for (const CharacterInfo *enemy : {fighter->target.Get(), fightsPlayer ? player::Himself() : nullptr}) {
        constexpr float Storey = 1.5f; // metres
        if (!enemy || !enemy->IsAlive() || enemy->InVehicle()) continue;
        const Vec3 away = Position() - enemy->Position();
        if (std::abs(away.y) < Storey && Length(Flat(away)) < KeepsAway) near.push_back(Flat(away));
    }
    if (!near.empty()) StepBack(near);
}

namespace {

float Nearest(const std::vector<Vec3> &enemies, Vec3 step) {
    float nearest = std::numeric_limits<float>::infinity();
    for (const Vec3 enemy : enemies)
        nearest = std::min(nearest, Length(enemy + step));
    return nearest;
}

/// Somebody stands there.
bool IsBarred(const std::vector<Vec3> &enemies, Vec3 way) {
    constexpr float Body = 0.7f; // metres
    return std::any_of(enemies.begin(), enemies.end(),
        [way](Vec3 enemy) { return glm::dot(enemy, way) < -0.1f && Length(enemy - Project(enemy, way)) < Body; });
}

}

/// He hurries when they stand nose to nose.
void AICharacterMovement::StepBack(const std::vector<Vec3> &enemies) {
    constexpr float Slow = 1.4f, Fast = 3.5f, For = 0.3f; // metres a second; seconds that he keeps to a way
    if (Time::Now() > retreatsUntil) {
        retreat = WayFrom(enemies);
        retreatsUntil = Time::Now() + For;
    }
    if (retreat != Zero) Step(retreat, Lerp(Fast, Slow, Nearest(enemies, Zero) / KeepsAway));
}

/// To where he gets farthest from them, not into a niche; nowhere when he is cornered.
Vec3 AICharacterMovement::WayFrom(const std::vector<Vec3> &enemies) const {
    constexpr float Looks = 2.5f, Gain = 0.2f; // metres
    Vec3 best = Zero;
    float farthest = Nearest(enemies, Zero);
    for (const float turn : {0.0f, 45.0f, -45.0f, 90.0f, -90.0f, 135.0f, -135.0f}) {
        const Vec3 way = FromAngles(0, turn, 0) * Normalized(enemies.front());
        if (IsBarred(enemies, way)) continue;
        const float far = Nearest(enemies, way * FreeWay(way, Looks));
        if (far < farthest + Gain) continue;
        farthest = far;
        best = way;
    }
    return best;
}

/// Opens the door that stands in the link and walks through. False when this step is done with it.
bool AICharacterMovement::CrossLink() {
    constexpr float Patience = 3; // seconds
    CharacterCollider &body = *characterAI->characterInfo->collider;
    if (!onLink) {
        onLink = true;
        linkInfo = agent->OffMeshLink() ? agent->OffMeshLink()->Object().Get<OMLInfo>() : nullptr;
        linkDoor = linkInfo ? linkInfo->door : nullptr;
        if (linkDoor && linkDoor->HaveTeleport()) {
            Object().SetPosition(agent->LinkEnd());
            agent->CompleteOffMeshLink();
            characterAI->characterInfo->SetInterior(linkDoor->InteriorConfig());
            ResetLinkState();
            return false;
        }
        if (linkDoor && !linkDoor->IsOpen()) {
            linkDoor->OpenDoor();
            waitingForDoor = true;
            doorWaitTime = 0;
        }
    }
    if (waitingForDoor) {
        if (linkDoor && !linkDoor->IsOpen()) {
            doorWaitTime += Time::Step;
            if (doorWaitTime > Patience) {
                ResetLinkState(); // it is looked at again
                return false;
            }
            return true;
        }
        waitingForDoor = false;
        doorWaitTime = 0;
    }
    linkTarget = agent->LinkEnd();
    linkTarget.y = Position().y;
    nextPosition = MoveTowards(Position(), linkTarget, agent->Speed() * Time::Step);
    const bool through = SquaredDistance(Position(), linkTarget) < There;
    body.SetIgnoreCollisions(!through);
    if (through) {
        ResetLinkState();
        agent->CompleteOffMeshLink();
    }
    return true;
}

/// Who heads straight for a point and does not get on is pushed up and forward for a moment.
void AICharacterMovement::CheckStuck() {
    constexpr float LooksAfter = 0.5f, GivesUp = 1, Push = -0.25f; // seconds
    if (stuckTimer <= LooksAfter) {
        stuckTimer += Time::Step;
    } else if (SquaredDistance(Position(), lastCheckedPosition) < There) {
        stuckTimer += Time::Step;
        if (stuckTimer < GivesUp) return;
        stuckTimer = Push;
        FindWayOut();
    } else {
        lastCheckedPosition = Position();
        stuckTimer = 0;
    }
}

/// Who can't get past somebody for a while shoves him aside.
void AICharacterMovement::CheckCrowd() {
    constexpr float Patience = 0.7f, Shoves = -1, Slow = 0.25f; // seconds, share of his speed
    const bool slow = SquaredLength(Flat(rigidBody->Velocity())) < agent->Speed() * agent->Speed() * Slow * Slow;
    if (hindered < 0 || slow)
        hindered += Time::Step;
    else
        hindered = 0;
    if (hindered > Patience) hindered = Shoves;
    agent->SetAvoids(hindered >= 0);

    constexpr float LooksAfter = 1.5f, Caught = 0.25f; // seconds, squared metres
    if ((walksFor += Time::Step) < LooksAfter) return;
    walksFor = 0;
    if (SquaredDistance(Position(), std::exchange(walksFrom, Position())) < Caught && !agent->IsOnOffMeshLink())
        FindWayOut();
}

/// His path finder goes ahead to where he can squeeze through, unless it only waits for him.
void AICharacterMovement::FindWayOut() {
    constexpr float There = 1;                         // squared metres
    constexpr float WaitsWithin = 0.45f, Hips = 0.75f; // metres: the path finder for its walker; above the feet
    NavAgent &walker = *agent->agent;
    const Vec3 feet = Position(), way = Flat(nextPosition - feet);
    const Vec3 goal = agent->IsCustomMoving ? agent->customDestination : walker.Destination();
    if (goal == Zero || SquaredDistance(feet, goal) < There) return;
    if (walker.HasPath() && Length(way) < WaitsWithin &&
        (way == Zero || !Physics::Ray(feet + Up * Hips, Normalized(way), Length(way), Solid)))
        return;
    const Vec3 out = WayOut(goal);
    if (out == Zero) return;
    agent->SetPathFinding(true);
    walker.Warp(out);
    agent->SetNavDestination(goal);
}

/// Between a parked car and a wall the walkable mesh ends, or goes on only behind that wall: a place near by from which
/// it leads there, and to which he can squeeze through. Zero when there is none.
Vec3 AICharacterMovement::WayOut(Vec3 goal) const {
    constexpr float OnMesh = 0.5f; // metres
    const NavAgent &walker = *agent->agent;
    const Quat first = Rotation() * FromAngles(0, Random::Shared().Real(0, 360), 0);
    for (const float far : {1.5f, 3.0f, 4.5f, 8.0f, 14.0f})
        for (float turn = 0; turn < 360; turn += 15) {
            const Vec3 ahead = first * FromAngles(0, turn, 0) * Forward;
            if (!HasRoom(ahead, far)) continue;
            const NavPoint place = Navigation::Nearest(Position() + ahead * far, OnMesh, walker.areas);
            if (!place) continue;
            NavPath path;
            Navigation::FindPath(place.position, goal, path, walker.areas, walker.costs);
            return path.state == NavPath::State::Complete ? place.position : Zero; // it took its time
        }
    return Zero;
}

void AICharacterMovement::Turn(bool onDoorLink) {
    constexpr float OnLinks = 5; // radians a second
    Vec3 way;
    float most;
    if (onDoorLink) {
        way = Flat(agent->LinkEnd() - agent->LinkStart());
        most = OnLinks;
    } else if (agent->IsCustomMoving) {
        way = Flat(nextPosition - Position());
        most = agent->Speed();
    } else {
        return; // the path finder has turned him
    }
    if (SquaredLength(way) < 1e-6f) return;
    Object().SetRotation(RotateTowards(Rotation(), LookRotation(way), Radians(most) * Time::Step));
}

namespace {

constexpr float Reach = 0.6f; // metres to what stops him

/// The walkable mesh lies a little below the edges of stairs.
bool StepAhead(Vec3 feet, Vec3 way) {
    constexpr float Low = 0.06f, Knee = 0.4f; // metres
    const LayerMask solid = Bits(layer::Default);
    const Vec3 ahead = glm::normalize(Flat(way));
    return Physics::Ray(feet + Up * Low, ahead, Reach, solid) && !Physics::Ray(feet + Up * Knee, ahead, Reach, solid);
}

/// What a railing or a fence leaves free, and a wall does not.
bool FreeAbove(Vec3 feet, Vec3 ahead) {
    constexpr float Chest = 1.4f; // metres
    return !Physics::Ray(feet + Up * Chest, ahead, Reach, Bits(layer::Default));
}

bool Stands(Vec3 feet) {
    constexpr float Low = 0.3f; // metres
    return static_cast<bool>(Physics::Ray(feet + Up * Low, -Up, 2 * Low, Bits(layer::Default, layer::Terrain)));
}

/// He runs along a vehicle, to its nearer end if need be: with all their might two runners would push it down the
/// street.
Vec3 PastVehicles(Vec3 feet, Vec3 velocity, Vec3 now) {
    constexpr float Hips = 0.75f, Width = 0.24f, Behind = 0.15f, Near = 0.2f; // metres
    constexpr float Slips = 1, Decided = 0.5f;                                // metres a second
    const Vec3 way = Normalized(velocity);
    const Hit vehicle =
        Physics::SweepSphere(feet + Up * Hips - way * Behind, Width, way, Behind + Near, Bits(layer::VehicleCollider));
    if (!vehicle) return velocity;
    const Vec3 out = Normalized(Flat(vehicle.normal)), side = glm::cross(Up, out);
    if (glm::dot(velocity, out) >= 0) return velocity;
    const float along = glm::dot(velocity, side), least = std::min(Slips, Length(velocity));
    if (std::abs(along) > least) return side * along;
    const float already = glm::dot(now, side), nearerEnd = glm::dot(feet - vehicle.Object().Position(), side);
    return side * std::copysign(least, std::abs(already) > Decided ? already : nearerEnd);
}

}

/// Whoever pushes hard against a wall is held by it.
void AICharacterMovement::Place() {
    if (rigidBody->IsKinematic()) {
        rigidBody->MoveTo(nextPosition);
        return;
    }
    constexpr float Nudge = 0.1f, CatchesUp = 1.6f;               // metres a step; times his speed
    constexpr float Climbs = 1.8f, Pushes = 1.2f, Blocked = 0.4f; // metres a second; share of his speed
    constexpr float HeldUp = 0.9f, Runs = 2;                      // the same
    const Vec3 now = rigidBody->Velocity();
    Vec3 velocity = ClampLength(Flat(nextPosition - Position()) / Time::Step, agent->Speed() * CatchesUp);
    const float speed = Length(Flat(now)), wish = Length(velocity);
    const bool blocked = speed < wish * Blocked;
    float rises = rigidBody->UsesGravity() ? std::min(now.y, Climbs) : (nextPosition.y - Position().y) / Time::Step;
    if (agent->IsCustomMoving && stuckTimer < 0 && FreeAbove(Position(), ForwardAxis())) {
        velocity = ForwardAxis() * Pushes;
        rises = Nudge / Time::Step;
    } else if (blocked && (agent->NextPosition().y > Position().y + 0.02f || StepAhead(Position(), velocity))) {
        velocity = ClampLength(velocity, Pushes);
        rises = std::max(now.y, Climbs);
    } else if (blocked && agent->IsCustomMoving && !Stands(Position())) {
        velocity = ClampLength(velocity, Pushes);
    }
    if (speed < wish * HeldUp || wish > Runs || Time::Now() < slipsUntil) {
        constexpr float LooksFor = 0.5f; // seconds
        const Vec3 past = PastVehicles(Position(), velocity, now);
        if (past != velocity) slipsUntil = Time::Now() + LooksFor;
        velocity = past;
    }
    velocity += Up * rises;
    const Vec3 round = PastPlayer(velocity);
    barred = round == velocity ? 0 : barred + Time::Step;
    rigidBody->SetVelocity(round);
}

}
