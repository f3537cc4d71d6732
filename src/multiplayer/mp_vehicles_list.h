#pragma once

#include "core/game.h"
#include "multiplayer/position_records.h"
#include "vehicles/firetruck_cannon.h"
#include "vehicles/vehicle_info.h"

#include <array>

namespace game {

/// A vehicle of the game server, and where it was lately.
class MPVehicleInfo {
public:
    std::uint8_t created = 0, vehicleId = 0;
    VehiclePositionInfo spawnPosition;
    VehicleModelInfo modelInfo;
    VehicleFuelInfo fuelInfo;
    std::shared_ptr<FiretruckCannonInfo> firetruckCannon; // the fire truck's
    int color = 0;
    std::vector<std::uint8_t> seats; // the player in each, 0 free; the first drives
    std::uint8_t siren = 0;
    Ref<VehicleInfo> spawnedCar; // shows it
    Ref<Body> rigidBody;
    int thresEvades = 9999; // reports without a change, while this device drives it

    // Received places, the newest first, and how far the vehicle has come along them
    std::array<VehiclePositionInfo, 20> vehiclePositions;
    int currentPosIndex = 0;
    float currentPosTime = 0;
    bool positionReached = false, collectPositions = false, matchCurrentPosition = false,
         currentPosSpeedAdjusted = false;
    float currentPosDistance = 0, lastPosDistance = 0, currentPosSpeed = 0, positionExtrapolated = 0, posTimeLength = 0,
          posTimeError = 0, lastPosTimeError = 0, posVelocityError = 0, lastPosVelocityError = 0;

    VehiclePositionInfo &currentPosition() { return vehiclePositions[static_cast<std::size_t>(currentPosIndex)]; }
    VehiclePositionInfo &nextPosition() {
        return vehiclePositions[static_cast<std::size_t>(std::max(currentPosIndex - 1, 0))];
    }
    VehiclePositionInfo &newestPosition() { return vehiclePositions.front(); }
    bool AddPosition(const VehiclePositionInfo &received);
    float AdvancePosition(float step, bool chained); // how far along the present segment
    void ResetPositions(bool keepBuffer);

    int authority() const { return drivenHere; } // 1: this device moves it and reports
    void SetAuthority(int value);
    bool IsHelicopter() const;
    bool IsFiretruck() const;
    bool HasDriver() const { return !seats.empty() && seats.front() != 0; }
    bool IsPoliceVehicle() const;
    void SetFuel(float percent);

private:
    float SpeedAt(VehiclePositionInfo &record) const;
    bool MeasureSegment();

    int drivenHere = 0;
};

/// The 200 places for vehicles of the game server, and the models it may use.
class MPVehiclesList {
public:
    MPVehiclesList();

    static constexpr int Slots = 200;
    static constexpr int RandomColor = -1;
    std::vector<VehicleModelInfo> vehicleModels;

    int Count() const { return Slots; }
    void ResetAll();
    void ClearSlot(int number);
    /// None when there is no such number or model.
    MPVehicleInfo *AddVehicle(int number, int model, Vec3 position, Vec3 eulerAngles, int color);
    bool IsVehicleCreated(int number) const;
    bool HasVehicle(int number) const { return IsVehicleCreated(number); }
    std::shared_ptr<MPVehicleInfo> GetVehicleInfo(int number) const; // may be none
    const VehicleModelInfo *Model(int modelId) const;

private:
    std::array<std::shared_ptr<MPVehicleInfo>, Slots> vehicles;
};

/// Links a vehicle of the scene with the server's vehicle that it shows.
class MPVehicleIdentity : public Component {
public:
    Ref<VehicleInfo> vehicleInfo;
    std::shared_ptr<MPVehicleInfo> mpVehicleInfo;

    void Initialize(std::shared_ptr<MPVehicleInfo> record);

    /// Another vehicle has pushed it off the way that its driver reports, and it has not come back yet.
    bool IsAstray(Vec3 reported);

private:
    void OnContactBegin(const Contact &contact) override;
    void OnContactEnd(Collider &other) override;
    void OnDisabled() override;

    int touching = 0; // colliders of other vehicles
    bool astray = false;
};

}
