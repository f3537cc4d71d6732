/*
 * Tracks managed vehicles as shared VehicleData records in spawnedVehicles, while the two pools
 * hold bare vehicle references without spawn data. Two queues of records stand between that list
 * and the pools, and a separate group of methods deals with police cars. The static Instance is
 * one shared point of access. Distances come both plain and squared, so check the unit before
 * comparing or assigning one.
 */
#pragma once

#include "core/game.h"

namespace game {

class CharacterInfo;
class PlayerPosition;
class VehicleInfo;

/// One managed vehicle.
struct VehicleData {
    Ref<VehicleInfo> vehicleInfo;
    bool visible = false, _static = false, cache = false;
    Vec3 originalSpawn = Zero, originalRot = Zero;
};

struct VehicleRestrictedBlock {
    Vec3 blockArea = Zero;
    std::vector<Vec3> areas;
};

/// Keeps the vehicles near the player awake and the others in pools.
class VehicleStreamer : public Component {
public:
    static inline Ref<VehicleStreamer> Instance;

    Ref<game::PlayerPosition> playerPosition;
    int vehiclesPerStep = 3;
    std::vector<Template> civilianCarTemplates, policeCarTemplates;
    Template swatCarTemplate, fbiCarTemplate;
    // The position in this list is not the model number, so a lookup has to search the first
    // members.
    std::vector<std::pair<int, Template>> allCarTemplates; // by model number
    // 200 metres become 40000 once squared, so it must be compared with squared distances.
    float streamDistance = 200;                            // metres; squared from the start on, 0 while paused
    float updateDistance = 0;                              // squared
    // Stays in metres, so it has to be squared before it can stand in for streamDistance.
    float baseStreamDistance = 0;                          // metres
    std::vector<std::shared_ptr<VehicleData>> spawnedVehicles;
    std::vector<Ref<VehicleInfo>> cachedVehicles, trashedVehicles;
    // Shared pointers let one record be in a queue and in spawnedVehicles at the same time.
    std::vector<std::shared_ptr<VehicleData>> vehiclesToCache, vehiclesToTrash;
    int civilianCacheCount = 25, policeCacheCount = 10, swatCacheCount = 5, fbiCacheCount = 5;
    int nextVehicleIndex = 0;
    float lastPoliceClearTime = 0, lastAlertTime = 0;
    std::vector<VehicleRestrictedBlock> vehicleRestrictedAreas; // where parked ones are walked through: nowhere so far

    VehicleInfo *SpawnVehicle(int kindOrModel, Vec3 position, float yaw, bool isStatic, bool visible, bool useCache);
    void CacheVehicle(VehicleInfo &vehicle);
    int LoadedVehiclesCount() const { return static_cast<int>(spawnedVehicles.size()); }
    void PauseVehicleStreaming();
    void ResumeVehicleStreaming();
    void UnstreamAllVehicles();
    void ForceUnstream(int index);
    void ForceUnstream(const std::vector<int> &indices);
    void CallBack(const VehicleInfo &vehicle); // to be used again elsewhere
    void ActivateVehiclesLights();
    void DeactivateVehiclesLights();

    // Police cars
    int AlertCopCars(CharacterInfo *offender, Vec3 position, bool forced);
    void AlertCopCars();
    int SoftAlertCopCars(CharacterInfo *offender);
    SceneObject *GetOnDutyCop(int index, int &iconId);
    int CopsOnDuty();
    void ClearChasingCops();

    // Takes the radius squared: pass 25 for 5 metres.
    bool IsInRestrictedArea(Vec3 position, float radiusSquared) const;

private:
    void OnCreated() override;
    void OnStart() override;
    void OnStep() override;
    void AdoptPlacedVehicles();
    VehicleInfo &AddCopy(const Template &from, std::vector<Ref<VehicleInfo>> &pool);
    Routine Fill();
    RoutineHandle filling;
    std::vector<Template> TrafficPool() const;
    void RestoreGarages();
    // Being const, it cannot take the vehicle out of its pool; that is left to the caller.
    VehicleInfo *FindPooled(int kindOrModel, bool useCache) const;
    void Examine(const std::shared_ptr<VehicleData> &entry);
    void StreamOut(const std::shared_ptr<VehicleData> &entry);
    void PutBack(const VehicleData &entry);
    void CallBackDeserted(VehicleType kind);
    void RespawnInGarage(VehicleInfo &vehicle);
    void EmptyQueue(std::vector<std::shared_ptr<VehicleData>> &queue, std::vector<Ref<VehicleInfo>> &pool);
    void ClearIdlePoliceCar();
    template <class Change> void ChangeRunning(Change change);

    bool resumed = false; // since the last step
};

}
