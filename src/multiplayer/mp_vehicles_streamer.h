#pragma once

#include "core/game.h"

#include <map>

namespace game {

class GeneratePreview;
struct VehiclePositionInfo;

/// Shows the server's vehicles that are near, and moves those that others drive along the places received.
class MPVehiclesStreamer : public Component {
public:
    static inline Ref<MPVehiclesStreamer> Instance;

    std::vector<std::pair<int, Template>> vehicleTemplates; // by model; set with the scene
    std::vector<Ref<VehicleInfo>> vehiclePool;              // of deleted vehicles
    int streamCursor = 0;
    float streamSqrDistance = 40000; // squared metres
    bool streamingActive = false, hurryStreamOut = false;
    float positionStep = 0;
    int catchUpCount = 0;

    void SpawnVehicle(MPVehicleInfo &vehicle, bool now);
    void DeleteVehicle(VehicleInfo *vehicle);
    void Stream(bool on) { streamingActive = on; }
    void HurryStreamOut();
    void ActivateVehiclesLights();
    void DeactivateVehiclesLights();

    // A picture of each model, taken of one that is on the server
    std::map<int, std::shared_ptr<Texture>> vehiclePreviews;
    RoutineHandle previewRoutine;
    void GenerateVehiclePreviews();
    std::shared_ptr<Texture> GetVehiclePreview(int model) const; // none: not yet taken

private:
    void OnCreated() override;
    void OnStart() override;
    void OnStep() override;
    VehicleInfo *TakeObject(int model);
    void StreamStep();
    void StreamOne(int number);
    void Hide(MPVehicleInfo &vehicle);
    template <class Do> void EachRunning(Do each) const;

    // mp_vehicle_previews.cpp
    Routine MakePreviews();

    // mp_vehicles_motion.cpp
    void MoveVehicle(MPVehicleInfo &vehicle);
    void RunDown(MPVehicleInfo &vehicle);
    void CatchUp(MPVehicleInfo &vehicle);
    void ChoosePace(MPVehicleInfo &vehicle) const;
    float Advance(MPVehicleInfo &vehicle);
    void MoveCar(MPVehicleInfo &vehicle, float progress);
    static void LeadBack(Body &body, const VehiclePositionInfo &reported);
    void MoveHelicopter(MPVehicleInfo &vehicle, float progress);
    void DriveController(MPVehicleInfo &vehicle);
};

}
