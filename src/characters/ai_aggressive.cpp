/*
 * Takes orders for a fighter, lets him react to hits, and runs his frame. Orders and reactions
 * mostly just set state: the objective, a saved one while a temporary one runs, the kind of
 * destination and actionDelay. UpdateAggressiveAI then turns him, stops him before an enemy and
 * runs down the temporary order in each frame, but calls Decide only once actionDelay is used up.
 * Whoever changes the objective also clears destinationKind, so that the next decision picks a new
 * way.
 */
#include "characters/ai_aggressive.h"

#include "characters/ai_character.h"
#include "characters/custom_agent.h"
#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "core/areas.h"
#include "engine/random.h"
#include "engine/time.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/ik_controller.h"
#include "player/the_player.h"
#include "traffic/car_ai_police_chase.h"
#include "weapons/character_weapons.h"

#include <algorithm>
#include <cmath>

namespace game {

namespace {

constexpr float CrewShootsWithin = 50; // metres
constexpr float InReach = 5;           // metres to a car's door

}

void AIAggressive::OnSetUp() {
    characterInfo = Get<CharacterInfo>();
    characterAI = Get<AICharacter>();
    if (characterAI) characterAI->aiAggressive = this;
    // Kept squared for comparisons, 625 for 25 m. Whoever changes shootingDistance must renew it,
    // as SetShootingDistance does.
    engageDistanceSqr = shootingDistance * shootingDistance;
}

void AIAggressive::OnCreated() {
    if (characterInfo->health) characterInfo->health->OnDeath.Add(this, &AIAggressive::HandleDeath);
}

bool AIAggressive::IsTeammate() const { return characterInfo->configType == CharacterConfigType::Player3RD; }
MovementState AIAggressive::Movement() const { return characterInfo->animations->CurrentMovement(); }
// Replaces the running delay instead of adding to it, so it can also bring the next decision
// forward.
void AIAggressive::PutOff(float least, float most) { actionDelay = Random::Shared().Real(least, most); }

// Orders

void AIAggressive::ResetSettings() {
    objective = savedObjective = AggressiveObjective::None;
    increasedAggressivity = engaging = targetVisible = false;
    if (WaitingSpots::Instance) WaitingSpots::Instance->RemoveOwner(std::exchange(waitingSpot, {}));
    targetTransform = nullptr;
    target = nullptr;
    targetVehicle = nullptr;
    hasVehicle = nullptr;
    targets.Clear();
    destinationDistanceSqr = std::numeric_limits<float>::infinity();
    actionDelay = lastTargetScanTime = protectRadius = 0;
    burstShotsLeft = 0;
    destinationKind = DestinationKind::None;
    protectCenter = Zero;
    protectReason = ProtectReason::None;
    if (characterInfo->weapons) characterInfo->weapons->RemoveWeapon();
    // Must come before the crew's block below. A teammate with 25 m of his own goes from 50 back
    // to 25 here, and SetShootingDistance then saves 25 again; in the other order he would end up
    // without his 50 m.
    if (savedShootingDistance > 0) {
        shootingDistance = std::exchange(savedShootingDistance, 0);
        engageDistanceSqr = shootingDistance * shootingDistance;
    }
    agent->SetAreaCost(area::Walkable, 1);
    agent->SetAreaCost(area::CivilianSpawn, 1);
    agent->SetAreaCost(area::Carriageway, 2);
    agent->SetAreaCost(area::BuildingInterior, 1);
    agent->SetStopped(true);
    if (IsTeammate()) {
        increasedAggressivity = true;
        SetShootingDistance(CrewShootsWithin);
    }
    SetAnimation(MovementState::Idle, false);
    // A turn begun by SetLookTowards would otherwise go on rotating him and set his pose at its
    // end.
    StopAllRoutines();
    std::erase(SinglePlayerCharacters::Instance->playerEnemies, characterInfo);
}

AggressiveObjective AIAggressive::realObjective() const {
    return savedObjective != AggressiveObjective::None ? savedObjective : objective;
}

// A lasting order. It drops the saved objective, so that a temporary one running out cannot bring
// the old order back, and halves the delay, so that he obeys sooner: 0.8 seconds become 0.4.
void AIAggressive::Become(AggressiveObjective to) {
    objective = to;
    savedObjective = AggressiveObjective::None;
    destinationKind = DestinationKind::None;
    actionDelay /= 2;
    burstShotsLeft = 0;
}

void AIAggressive::ChangeObjective(AggressiveObjective to) { Become(to); }

void AIAggressive::SetTemporaryObjective(AggressiveObjective to, float seconds) {
    if (objective == AggressiveObjective::ProtectArea && IsTeammate()) return;
    temporaryObjectiveTimer = seconds;
    // A second temporary order must not save the first: somebody following who is hit twice still
    // returns to following. The new order just replaces the objective and the timer.
    if (savedObjective == AggressiveObjective::None) savedObjective = objective;
    objective = to;
    destinationKind = DestinationKind::None;
}

void AIAggressive::SetProtectedArea(Vec3 centre, float radius, bool aimAlways, ProtectReason reason) {
    protectCenter = centre;
    protectRadius = radius;
    alwaysAim = aimAlways;
    protectReason = reason;
    lookAtPoint = Zero;
    Become(AggressiveObjective::ProtectArea);
    if (alwaysAim && Movement() == MovementState::Idle && !characterInfo->IsAiming())
        SetAnimation(MovementState::Idle, true);
}

void AIAggressive::SetProtectedArea(Vec3 centre, float radius, bool aimAlways, Vec3 lookAt) {
    SetProtectedArea(centre, radius, aimAlways);
    // Set after the call, because the other overload clears it.
    lookAtPoint = lookAt;
}

void AIAggressive::SetShootingDistance(float metres) {
    // Saves just the first value: going from 25 to 50 and then to 80 still leaves 25 to return to.
    if (savedShootingDistance == 0) savedShootingDistance = shootingDistance;
    shootingDistance = metres;
    engageDistanceSqr = metres * metres;
}

void AIAggressive::SetTargetToFollow(CharacterInfo *character) { followTarget = character; }

/// Behind his back, unless a wall is there.
void AIAggressive::SetToFallback(CharacterInfo &character) {
    constexpr float Behind = 3; // metres
    const Vec3 here = character.Position(), ahead = character.ForwardAxis() * Behind;
    Vec3 met;
    followTarget = character;
    // The ray reports whether it met the border of the walkable area; then the character's own
    // place is used. The objective is not changed here, so FallBack has to be ordered separately.
    fallbackPoint = Navigation::Ray(here, here - ahead, met) ? here : here - ahead;
    lookAtPoint = here + ahead;
}

void AIAggressive::ForceMoveAway() {
    constexpr float Far = 30; // metres
    // With no kind of destination, Decide halts him once he has arrived. The delay of 1 to 3
    // seconds below keeps it from choosing another way before he has got going.
    const bool moves = MoveTo(Position() + Random::Shared().InSphere() * Far, DestinationKind::None);
    MoveOrStand(moves, MovementState::Jogging, false);
    PutOff(1, 3);
}

void AIAggressive::SetLookTowards(Vec3 point) {
    // Two turns at once would both write his rotation.
    turning.Stop();
    Start(turning, TurnTowardsRoutine(point));
}

// What happens to him

/// The player may run over one of his crew, or shoot past him.
bool AIAggressive::IsOwnSide(const CharacterInfo &attacker) const {
    return IsTeammate() && (attacker.configType == CharacterConfigType::Player ||
                               attacker.configType == CharacterConfigType::Player3RD);
}

void AIAggressive::HelpOther(CharacterInfo *attacker) {
    constexpr float Helps = 5; // seconds
    if ((objective != AggressiveObjective::None && objective != AggressiveObjective::FollowTarget) || targetVisible ||
        !attacker)
        return;
    // A teammate whose leader is on the move keeps up with him instead of staying behind to fight.
    const bool follows =
        IsTeammate() && followTarget && followTarget->animations->CurrentMovement() != MovementState::Idle;
    if (follows || IsOwnSide(*attacker)) return;
    SetTemporaryObjective(AggressiveObjective::SeekAndDestroy, Helps);
    SetTarget(attacker);
}

void AIAggressive::GetHit(CharacterInfo *attacker, bool lateAlert) {
    constexpr float StrikesBack = 5, Shock = 0.1f; // seconds
    if (!IsActiveAndEnabled()) return;
    characterInfo->animations->TriggerHit();
    const bool boards = destinationKind == DestinationKind::Vehicle;
    if (Movement() == MovementState::Jogging && !boards && agent->RemainingDistance() < shootingDistance)
        SetAnimation(MovementState::Idle, true);
    const bool follows = IsTeammate() && followTarget && objective == AggressiveObjective::FollowTarget &&
                         followTarget->animations->CurrentMovement() != MovementState::Idle;
    if (attacker && !IsOwnSide(*attacker) && !targetVisible && objective != AggressiveObjective::SeekAndDestroy &&
        objective != AggressiveObjective::FallBack && !follows) {
        SetTemporaryObjective(AggressiveObjective::SeekAndDestroy, StrikesBack);
        SetTarget(attacker);
    }
    if (lateAlert) lateAlertPending = true;
    // The result lies between 0.1 and 1 second: 0.5 becomes 0.6, while 3 becomes 1, so a hit also
    // cuts a long wait short. On his way to a car he is not delayed.
    if (!boards) actionDelay = Clamp(actionDelay + Shock, Shock, 1);
    Tell(&SinglePlayerCharacters::AskForHelp, &Object(), attacker);
}

void AIAggressive::SetHandicap(float seconds) {
    actionDelay = seconds;
    if (seconds > 0) SetAnimation(MovementState::Idle, false);
}

bool AIAggressive::LateAlert(bool set, int weapon) {
    // Without set this is a mere question and changes nothing; Decide clears the flag when it
    // draws the weapon.
    if (!set) return lateAlertPending;
    lateAlertPending = true;
    lateAlertWeapon = weapon;
    return true;
}

void AIAggressive::WeaponChanged() {
    actionDelay = 1;
    burstShotsLeft = 0;
}

bool AIAggressive::UnstreamInVehicle() {
    constexpr float Within = 20; // metres
    // True tells the caller to leave him in the world. The car may be 20 m away here, against 5 m
    // in Decide, since he would otherwise vanish on his way to it.
    if (!characterInfo->IsAlive() || destinationKind != DestinationKind::Vehicle || !hasVehicle ||
        SquaredDistance(Position(), hasVehicle->Position()) >= Within * Within)
        return false;
    destinationKind = DestinationKind::None; // or he would get in again as soon as he gets out
    hasVehicle->EnterCar(*characterAI);
    return true;
}

void AIAggressive::HandleDeath() {
    targetTransform = nullptr;
    burstShotsLeft = 0;
    PutOff(0.2f, 1);
}

/// Who sets off goes on from where he stands. The crew stands firm: nobody pushes them out of the way.
void AIAggressive::SetAnimation(MovementState movement, bool aiming) {
    CharacterAnimations &body = *characterInfo->animations;
    // Asking again for the movement he is already in does not restart it, so callers need not
    // check first.
    if (movement != body.CurrentMovement() || movement != body.LastMovement()) {
        if (movement != body.CurrentMovement() && body.CurrentMovement() == MovementState::Idle) {
            body.UpdateLastMovement();
            agent->Warp();
        }
        body.ChangeMovement(movement);
    }
    if (IsTeammate() && movement == MovementState::Idle) agent->SetPathFinding(false);
    if (aiming != characterInfo->IsAiming()) body.SetAdditive(AdditiveFlag::Aiming, aiming);
}

// A frame

void AIAggressive::UpdateAggressiveAI() {
    if (!agent->IsAvailable()) return;
    FaceTarget();
    HaltBeforeTarget();
    RunTemporaryObjective();
    // A delay of 0.2 seconds at 0.1 seconds a frame takes about two frames to run down, and the
    // next one decides. If a decision sets no new delay, he decides again in the following frame.
    if (actionDelay > 0)
        actionDelay -= Time::Delta();
    else
        Decide();
}

/// Who runs to his enemy stops when he meets him, and not only once he thinks again.
void AIAggressive::HaltBeforeTarget() {
    constexpr float Near = 3.5f; // metres
    if (destinationKind != DestinationKind::Target || Movement() == MovementState::Idle || !HaveTarget() ||
        IsTeammate() || SquaredDistance(Position(), targetTransform->Position()) > Near * Near)
        return;
    SightTest(target.Get());
    if (targetVisible) SetAnimation(MovementState::Idle, true);
}

void AIAggressive::RunTemporaryObjective() {
    if (savedObjective == AggressiveObjective::None) return;
    temporaryObjectiveTimer -= Time::Delta();
    if (temporaryObjectiveTimer > 0) return;
    temporaryObjectiveTimer = 0;
    // An expired order goes on while he sees his enemy or has shots left in the burst. The timer
    // stays at 0 meanwhile, so this is asked again in each frame.
    if (targetVisible || burstShotsLeft > 0) return;
    objective = std::exchange(savedObjective, AggressiveObjective::None);
    destinationKind = DestinationKind::None;
    PutOff(0.5f, 1);
}

void AIAggressive::Decide() {
    if (std::exchange(lateAlertPending, false) && characterInfo->weapons)
        characterInfo->weapons->SetWeapon(lateAlertWeapon, false);
    // When the target was updated, the rest of the decision waits for 0.2 to 1 second, which gives
    // him a time to react.
    if (UpdateTarget()) {
        PutOff(0.2f, 1);
        return;
    }
    if (burstShotsLeft > 0 && !targetVisible) {
        Shoot(OutOfSight);
        return;
    }
    RunObjective();
    constexpr float There = 0.1f; // metres
    if (destinationKind == DestinationKind::None && Movement() != MovementState::Idle &&
        agent->RemainingDistance() < There) // a new target made him forget that he was on his way
        SetAnimation(MovementState::Idle, HaveTarget() || alwaysAim);
    Singleplayer &game = *Singleplayer::Instance;
    // A cop who sees his target while the player is a robber makes the player wanted. A level
    // above 0 is left as it is.
    if (HaveTarget() && targetVisible && characterAI->IsCop() && game.wantedLevel == 0 &&
        player::Team() == Team::Robbers)
        game.SetWantedLevel(1);
    if (destinationKind == DestinationKind::Vehicle && hasVehicle && agent->RemainingDistance() < InReach) {
        destinationKind = DestinationKind::None;
        hasVehicle->EnterCar(*characterAI);
    }
}

/// Turns and bends the body towards whom he aims at; a guard who sees nobody looks where he was told to.
void AIAggressive::FaceTarget() {
    constexpr float TurnRate = 5; // radians a second
    if (!HaveTarget()) return;
    const float seconds = Time::Delta();
    const bool stands = Movement() == MovementState::Idle;
    if (!targetVisible) {
        if (objective == AggressiveObjective::ProtectArea && lookAtPoint != Zero && stands) {
            const Vec3 way = Flat(lookAtPoint - Position());
            // Slerp takes a share of what is left, about a twelfth at 60 frames a second, so this
            // turn slows towards its end. The turn to a target further down has a constant rate,
            // about 286 degrees a second. Ways shorter than 0.1 m are skipped, as they give no
            // usable direction.
            if (SquaredLength(way) > 0.01f)
                Object().SetRotation(Slerp(Rotation(), LookRotation(way), std::min(seconds * TurnRate, 1.0f)));
            return;
        }
        // Just a guard who always aims, has an area and has no turnDelay left keeps facing a
        // target he cannot see.
        if (!alwaysAim || turnDelay > 0 || objective != AggressiveObjective::ProtectArea || protectRadius <= 0) {
            turnDelay -= seconds;
            return;
        }
    }
    if (!stands) {
        turnDelay -= seconds;
        return;
    }
    const Vec3 way = Flat(targetTransform->Position() - Position());
    if (SquaredLength(way) > 0.01f)
        Object().SetRotation(RotateTowards(Rotation(), LookRotation(way), glm::degrees(TurnRate) * seconds));
    if (characterInfo->ikController && target && (target->IsAlive() || !IsReaper()))
        characterInfo->ikController->SetAimAngle(TargetPoint(false));
}

Routine AIAggressive::TurnTowardsRoutine(Vec3 point) {
    constexpr float Speed = 180; // degrees a second
    const Vec3 way = Flat(point - Position());
    const Quat start = Rotation(), end = SquaredLength(way) > 0.01f ? LookRotation(way) : start;
    const float angle = Angle(start, end);
    for (float progress = 0; progress < 1;) {
        co_await NextFrame();
        // Each frame adds its share of the whole turn, so 90 degrees take half a second. The lower
        // bound of 1 degree avoids a division by zero when he already faces the point.
        progress += Time::Delta() * Speed / std::max(angle, 1.0f);
        Object().SetRotation(Slerp(start, end, std::min(progress, 1.0f)));
    }
    SetAnimation(MovementState::Idle, alwaysAim);
}

}
