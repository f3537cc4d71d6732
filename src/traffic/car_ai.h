#pragma once

#include "core/game.h"

#include <array>

namespace game {

class CarAIDriveToCheckpoint;
class CarAIObstacles;
class CarAIPathFind;
class CarAIPoliceChase;
class CarAITrafficDriving;
class CarAudio;
class CarController;
class RoadCheckpoint;
class VehicleSiren;

enum class CarAIType : int { TrafficCar = 0, PoliceChase = 1, RunFromPlayer = 2, TrafficDriveToCheckpoint = 3 };

/// The computer driver of a car; it drives while enabled. One of its components does the driving, as the mode says.
class CarAI : public Component {
public:
    bool started = false;
    Ref<VehicleInfo> vehicleInfo;
    Ref<CarController> carController;
    Ref<CarAudio> carAudio;
    Ref<Body> rigidBody;
    Ref<CarAIObstacles> aiObstacles;
    Ref<CarAIPathFind> aiPathFind;
    Ref<CarAITrafficDriving> aiTrafficDriving;
    Ref<CarAIDriveToCheckpoint> aiDriveToCheckpoint;
    Ref<CarAIPoliceChase> aiPoliceChase; // police, SWAT and FBI cars only
    CarAIType currentAIType = CarAIType::TrafficCar;
    int iconId = -1;      // on the map, or none
    float startSpeed = 0; // km/h
    std::vector<Vec3> trafficPath;
    Ref<SceneObject> pendingChaseTarget; // waits until the car appears
    Ref<VehicleSiren> policeSiren;

    // Modes
    void MakeTrafficCar(RoadCheckpoint *checkpoint);
    void MakeCopOnDuty(SceneObject *target);
    void MakeRunFromPlayer(SceneObject *from);
    void MakeTrafficDrivingToLocation(Vec3 start, Vec3 end);
    void DisableCarAI();

    // Police
    bool IsCopCar() const { return static_cast<bool>(aiPoliceChase); }
    bool CopOnDuty() const;
    void StartOffDutyCopUpdate(); // looks out for a wanted player
    bool IsSearching() const { return offDutyRoutine.Running(); }

    // What happens to the car
    void CollisionEnter(SceneObject *other, float impact); // squared relative speed
    void OnDriveToCheckpointArrive();
    void OnVehicleUnstreamed(bool isStatic);

    // Map
    void SetupIcon(Color color);
    void UpdateIconPosition();
    void DeleteIcon();

private:
    RoutineHandle offDutyRoutine, hornRoutine;
};

}
