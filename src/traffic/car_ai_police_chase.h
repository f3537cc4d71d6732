#pragma once

#include "core/game.h"

namespace game {

enum class ChaseTargetKind : int { Character = 0, Vehicle = 1, InInterior = 2, Checkpoint = 3 };

/// Hunts somebody, his vehicle, or the door behind which he went; or drives up to a place. Close by the officers get
/// out, and in again when the chase goes on.
class CarAIPoliceChase : public Component {
public:
    Ref<CarAI> carAI;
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
    Ref<SceneObject> waitToSpawnCops; // is sent "CopsSpawned" with this chase
    Event<CarAIPoliceChase *> OnCopsSpawnedEvent, OnArriveAtCheckpointEvent; // emptied when raised

    void SetTarget(SceneObject *target);
    void EnterCar(AICharacter &cop);
    void ClearCops();
    void OnVehicleUnstreamed(bool isStatic);
};

}
