#pragma once

#include "characters/waiting_spots.h"
#include "core/game.h"
#include "engine/navigation.h"
#include "engine/physics.h"

#include <limits>

namespace game {

class CarAIPoliceChase;
class CustomAgent;
enum class MovementState : int;

enum class AggressiveObjective : int { None = 0, SeekAndDestroy = 1, ProtectArea = 2, FollowTarget = 3, FallBack = 4 };
enum class TargetKind : int { Character = 0, Vehicle = 1 };
enum class DestinationKind : int { None = 0, Target = 1, Vehicle = 2, ProtectArea = 3, FallBack = 4 };
enum class ProtectReason : int { None = 0, TargetInHouse = 1 };

/// Whom somebody may fight. The crew fights the player's enemies, too.
class AggressiveTargetList {
public:
    explicit AggressiveTargetList(AIAggressive &owner) : owner(owner) {}

    int Count() const;
    CharacterInfo *Get(int index) const;
    void Add(CharacterInfo &character);
    void Clear() { characters.clear(); }

private:
    AIAggressive &owner;
    std::vector<Ref<CharacterInfo>> characters;
};

/// Fighting behaviour: cops, guards, robbers and the player's crew. Chooses a target, goes where it can be seen, aims
/// and fires bursts; or guards an area, follows somebody, falls back.
class AIAggressive : public Component {
public:
    Ref<CharacterInfo> characterInfo;
    Ref<AICharacter> characterAI;
    Ref<CustomAgent> agent;
    float shootingDistance = 25; // metres

    // What he is after
    AggressiveObjective objective = AggressiveObjective::None;
    AggressiveObjective savedObjective = AggressiveObjective::None; // while a temporary one runs
    float temporaryObjectiveTimer = 0;
    bool increasedAggressivity = false; // longer bursts, shorter pauses
    float actionDelay = 0;              // seconds until the next decision

    // His target
    AggressiveTargetList targets{*this};
    Ref<SceneObject> targetTransform; // what is aimed at: the target or its vehicle
    TargetKind targetKind = TargetKind::Character;
    Ref<CharacterInfo> target;
    Ref<VehicleInfo> targetVehicle;
    bool engaging = false, targetVisible = false;
    int burstShotsLeft = 0;

    // Where he goes
    DestinationKind destinationKind = DestinationKind::None;
    float destinationDistanceSqr = std::numeric_limits<float>::infinity();
    Vec3 protectCenter = Zero;
    float protectRadius = 0;
    ProtectReason protectReason = ProtectReason::None;
    bool alwaysAim = false; // a guard aims even when he sees nobody
    Vec3 lookAtPoint = Zero;
    WaitingSpot waitingSpot;
    Ref<CharacterInfo> followTarget;
    Vec3 fallbackPoint = Zero;
    Ref<CarAIPoliceChase> hasVehicle; // the police car he came with
    Ref<VehicleInfo> boardingVehicle;

    // Orders
    void UpdateAggressiveAI();
    void ResetSettings();
    void AddTarget(CharacterInfo &character);
    bool HaveTarget() const { return static_cast<bool>(targetTransform); }
    AggressiveObjective realObjective() const;
    void ChangeObjective(AggressiveObjective to);
    void SetTemporaryObjective(AggressiveObjective to, float seconds);
    void SetProtectedArea(Vec3 centre, float radius, bool aimAlways, ProtectReason reason = ProtectReason::None);
    void SetProtectedArea(Vec3 centre, float radius, bool aimAlways, Vec3 lookAt);
    void SetShootingDistance(float metres);
    void SetTargetToFollow(CharacterInfo *character);
    void SetToFallback(CharacterInfo &character);
    void AlwaysAim(bool on) { alwaysAim = on; }
    void ForceMoveAway();
    void SetLookTowards(Vec3 point);

    // What happens to him
    void HelpOther(CharacterInfo *attacker);
    void GetHit(CharacterInfo *attacker, bool lateAlert);
    void SetHandicap(float seconds);
    bool LateAlert(bool set, int weapon = 0); // his weapon is drawn at the next decision
    void WeaponChanged();
    bool UnstreamInVehicle(); // true when he boards his car instead of leaving the world
    void SetAnimation(MovementState movement, bool aiming);
    bool IsTeammate() const;

private:
    static constexpr float OutOfSight = 100; // metres: shots go on blindly

    void OnSetUp() override;
    void OnCreated() override;
    void HandleDeath();
    bool IsOwnSide(const CharacterInfo &attacker) const;

    // Each frame, and each decision
    void FaceTarget();
    void HaltBeforeTarget();
    void RunTemporaryObjective();
    void Decide();
    void RunObjective();
    void SeekAndDestroy();
    void ProtectArea();
    void FollowTarget();
    void FallBack();
    bool FollowIntoVehicle();
    bool FightsBesideVehicle() const;
    bool GuardTargetHouse();
    void GoToPost();
    void ReachPost();
    bool IsTargetInArea();
    bool LeavesPost() const;
    void PutOff(float least, float most); // the next decision
    void Become(AggressiveObjective to);

    // Targets
    bool UpdateTarget();
    bool ScanTargets();
    void SetTarget(CharacterInfo *character);
    CharacterInfo *NearestTarget(bool vehiclesFirst) const;
    bool IsValidTarget(const CharacterInfo *character) const;
    bool TargetIsPlayer() const;
    bool IsReaper() const; // the target
    int TargetHouseInterior() const;
    Vec3 TargetPoint(bool walking) const;
    Vec3 SightPoint(const CharacterInfo &character) const;
    Hit SightTest(CharacterInfo *character); // sets `targetVisible`, never clears it
    bool IsTargetHit(const Hit &hit, const CharacterInfo &character) const;

    // Fighting
    void Engage();
    void Approach();
    bool IsFacingTarget() const;
    bool ShouldReturnToCar() const;
    void Shoot(float distance);
    int BurstLength() const;
    int HitRoll(float distance) const;
    bool TakeAmmo();
    void UpdateRanges();

    // Moving
    void MeasureDestination(Vec3 point, DestinationKind kind);
    bool MoveTo(Vec3 point, DestinationKind kind);
    bool IsWorthMoving(Vec3 point, DestinationKind kind) const;
    bool TakeWaitingSpotNear(Vec3 point);
    void MoveOrStand(bool moves, MovementState pace, bool aiming);
    Routine TurnTowardsRoutine(Vec3 point);

    MovementState Movement() const;

    float lastTargetScanTime = 0, turnDelay = 0; // seconds
    bool lateAlertPending = false;
    int lateAlertWeapon = 0;
    float savedShootingDistance = 0;                                 // metres, 0: none
    float sightDistance = 0, engageDistanceSqr = 0;                  // metres, square metres
    bool insideProtectedArea = false, targetInProtectedArea = false; // at the last decision
    NavPath pathBuffer;
    RoutineHandle turning;
};

}
