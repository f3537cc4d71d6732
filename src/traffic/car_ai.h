#pragma once

#include "core/game.h"
#include "engine/physics.h"

#include <array>

namespace game {

class CarAIDriveToCheckpoint;
class CarAIObstacles;
class CarAIPathFind;
class CarAIPoliceChase;
class CarAITrafficDriving;
class CarAudio;
class CarController;
class PoliceSiren;
class RoadCheckpoint;
enum class SirenMode : int;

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
    Ref<PoliceSiren> policeSiren;
    Ref<SceneObject> figure; // somebody at the wheel, to be seen only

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
    void SoundSiren(SirenMode mode);

    // What happens to the car
    void CollisionEnter(SceneObject *other, float impact); // squared relative speed
    void OnDriveToCheckpointArrive();
    void OnVehicleUnstreamed(bool isStatic);

    // Map
    void SetupIcon(Color color);
    void UpdateIconPosition();
    void DeleteIcon();

private:
    void OnSetUp() override;
    void OnStart() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void StartDriving();
    void JoinTheHunt();
    void PrepareAIDriving();
    void DisableDrivers();
    Routine GoOnDuty();
    Routine PickRunDestination(Vec3 from, Quat facing);
    Routine DriveTrafficPath(Vec3 start, Vec3 end);
    Routine OffDutySearch();
    bool SpotsPlayer() const;
    void HonkAtPlayer();
    Routine Honk();

    struct Grip {
        FrictionCurve forward, sideways;
    };
    float defaultSteerAngle = 0;
    std::array<Grip, 4> defaultFriction;
    RoutineHandle modeRoutine, offDutyRoutine, hornRoutine;
};

}
