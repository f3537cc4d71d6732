#pragma once

#include "core/game.h"

namespace game {

class CarAI;
class CarAudio;
class CarController;
class CharacterInfo;
class FiretruckCannon;
class HeliController;
class MPVehicleIdentity;
class VehicleLightmap;
class VehicleSiren;

enum class VehicleType : int {
    CivilianCar = 0,
    PoliceCar = 1,
    SwatCar = 2,
    FBICar = 3,
    PoliceHelicopter = 4,
    Ambulance = 5,
    Firetruck = 6,
    PoliceMoto = 7,
    CivMoto = 8
};

/// Mounts a character on one seat.
class VehicleCharacter : public Component {
public:
    int vehicleCharacterType = 0;
    virtual void Mount(CharacterInfo &character) = 0;
    virtual void Dismount() = 0;
    virtual void UpdateCharacter() = 0;
    virtual void UpdateCharacterCollider() = 0;
};

struct VehicleFuelInfo {
    float fuel = 0;
    Vec3 lastPosition = Zero;
    float lastCalculation = 0, lastSent = 0;
};

class VehicleInfo;
struct VehicleInsideInfo {
    Ref<VehicleInfo> vehicleInfo;
    Vec3 lastSavedPosition = Zero;
};

/// One vehicle model as the game server lists it.
struct VehicleModelInfo {
    std::uint8_t modelId = 0, colors = 0, seats = 0, armored = 0, electric = 0;
};

/// The root of every vehicle: kind, paint, fuel, seats, lights, colliders.
class VehicleInfo : public Component {
public:
    bool visibleToCamera = false;
    int modelId = 0; // above 100
    VehicleType vehicleType = VehicleType::CivilianCar;
    bool trafficVehicle = false, locked = false, armored = false, savedInGarage = false, electricVehicle = false;
    bool drivenByPlayer = false; // since it left its pool: he may come back to it
    float viewDistance = 5, viewDistanceMax = 7, height = 1.7f; // of the camera, metres
    Ref<SceneObject> cameraFocus;
    int currentColor = -1;
    std::vector<Color> car_Colors = std::vector<Color>(5);
    std::vector<Ref<SceneObject>> car_Color_Parts; // main body, secondary part
    std::vector<std::shared_ptr<Material>> bodyMaterials;
    float fuel = 0; // percent
    Ref<CharacterInfo> driver;
    Ref<Collider> vehCollider;
    std::vector<Ref<Collider>> simpleColliders;
    Ref<SceneObject> colliderFC;
    std::shared_ptr<Surface> carPhysicMaterial;
    float lastColliderToggleTime = 0;
    std::vector<Ref<VehicleLightmap>> lightmaps;
    std::vector<Ref<SceneObject>> lights; // two brake lights, two reverse lights
    Ref<SceneObject> beams;
    bool nightLightsOn = false;
    std::vector<Ref<SceneObject>> seats; // 0 drives
    std::vector<Ref<VehicleCharacter>> vehicleCharacters;
    Ref<NavObstacle> carObstacle;
    Ref<VehicleSiren> vehicleSiren;
    Ref<SoundSource> interiorAudio;
    Ref<CarAudio> carAudio;
    Ref<CarController> carController;
    Ref<HeliController> heliController;
    Ref<CarAI> carAI;
    Ref<BoxCollider> enterTrigger;
    Ref<MPVehicleIdentity> mpVehicleIdentity;
    Ref<FiretruckCannon> firetruckCannon;

    // Kind and state
    bool helicopter() const { return vehicleType == VehicleType::PoliceHelicopter; }
    bool IsPoliceVehicle() const;
    void PowerEngine(bool on);
    bool EngineStarted() const;
    float GetSpeed() const; // squared, see CarController::CurrentSpeed
    void SetFuel(float percent);
    float GetFuel() const { return fuel; }

    // Place
    void SetVehiclePosition(Vec3 position);
    void SetVehiclePosition(Vec3 position, Vec3 eulerAngles);
    void OnVehicleUnstreamed(bool isStatic);
    float Depth() const; // of its wheels below the sea's surface, metres

    // Driving and entering
    void ToggleDrivingCollider(bool driving);
    void PrepareForSingleplayerDrive(CharacterInfo *character);
    void ClearAfterSingleplayerDrive();
    void PrepareForMultiplayerDrive();
    void ClearAfterMultiplayerDrive();
    void DisableEnterTrigger();
    void EnableEnterTrigger();
    CharacterInfo *GetDriver() const;
    bool IsLocked() const { return locked; }
    void LockVehicle();
    void UnlockVehicle();
    int GetExitPosition(int seat, Vec3 &position, Vec3 &rotation, int excludedSeat);

    // Paint and lights
    void SetColor(int index);
    void SetColor(Color colour);
    void SetRandomColor();
    void ShowBrakeLights();
    void HideBrakeLights();
    void ShowReverseLights();
    void HideReverseLights();
    void ShowNightLights(bool lightmapsOnly);
    void HideNightLights();
    bool LightsOn() const { return nightLightsOn; }

    // Walkers keep out of its footprint
    void EnableNavigationCarving();
    void DisableNavigationCarving();
    void CarveWhereParked(); // except where vehicles must hold up nobody

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnStep() override;
    void OnContactBegin(const Contact &contact) override;
    void Wade();
    void TakeBodyMaterials();
    void Paint(Color colour);

    float inWater = 0; // seconds
};

}
