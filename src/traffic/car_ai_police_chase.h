#pragma once

#include "traffic/car_ai_driver.h"

namespace game {

enum class ChaseTargetKind : int { Character = 0, Vehicle = 1, InInterior = 2, Checkpoint = 3 };

/// Hunts somebody, his vehicle, or the door behind which he went; or drives up to a place. Close by the officers get
/// out, and in again when the chase goes on.
class CarAIPoliceChase : public CarAIDriver {
public:
    Ref<SceneObject> chaseTarget;
    ChaseTargetKind targetKind = ChaseTargetKind::Character;
    Ref<CharacterInfo> targetCharacter;
    Ref<VehicleInfo> targetVehicle;
    float stopDistance = 10;    // metres from the target; squared from the start on
    bool forcePathFind = false; // look for the way anew in the next step

    // Officers
    std::vector<Ref<AICharacter>> cops;
    int copsInVehicle = 0;
    int copsToSpawn = 2;
    float protectCarDistance = 0;     // metres around themselves that the officers guard; 0: they hunt
    Ref<SceneObject> waitToSpawnCops; // is sent "CopsSpawned" with a `Ref` to this chase
    Event<CarAIPoliceChase *> OnCopsSpawnedEvent, OnArriveAtCheckpointEvent; // emptied when raised

    void SetTarget(SceneObject *target);
    void EnterCar(AICharacter &cop);
    void ClearCops();
    void OnVehicleUnstreamed(bool isStatic);

private:
    void OnSetUp() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnStep() override;

    // The chase
    bool UpdateTargetKind();
    float StopDistanceNow() const;
    bool IsAsNearAsItGets();
    bool Chase(); // false when the officers got out
    bool Stop();
    void Arrive();
    void SteerAlongPath();
    void PassObstacles();
    void UpdateYelp();

    // Officers: car_ai_police_chase_cops.cpp
    void DeployCops(bool temporary);
    AICharacter *CreateCop(Vec3 position, Vec3 angles, bool temporary);
    void CreateCops(CharacterInfo *victim, bool temporary);
    void OnCopDeath(CharacterInfo *cop);
    void GoOnWhenAboard();
    void EndFBIIntervention();

    bool firstCorner = false, aimAtTarget = false; // straight at him, until the first corner of the way changes
    Vec3 firstCornerPos = Zero;
    float slowTime = 0, stoppedTime = 0, nearFor = 0; // seconds
    int defaultCopsToSpawn = 2;
    float yelpTime = 0, lastYelpTime = 0;
};

}
