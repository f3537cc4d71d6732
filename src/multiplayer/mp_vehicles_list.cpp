#include "multiplayer/mp_vehicles_list.h"

#include "engine/random.h"

#include <algorithm>

namespace game {

void MPVehicleInfo::SetAuthority(int value) {
    drivenHere = value;
    thresEvades = 9999; // reported only once it changes
}

bool MPVehicleInfo::IsPoliceVehicle() const {
    constexpr int police[] = {107, 108, 112, 114, 116, 117, 122};
    return std::ranges::find(police, modelInfo.modelId) != std::end(police);
}

void MPVehicleInfo::SetFuel(float percent) { fuelInfo.fuel = std::clamp(percent, 0.0f, 100.0f); }

MPVehiclesList::MPVehiclesList()
    : vehicleModels{// model, colours, seats, armoured, electric
          {101, 6, 4}, {102, 6, 4}, {103, 5, 2}, {104, 6, 6}, {105, 5, 4}, {106, 6, 2}, {107, 0, 4}, {108, 0, 4},
          {109, 7, 4}, {110, 7, 2}, {111, 4, 5}, {112, 0, 6}, {113, 7, 4}, {114, 1, 5}, {115, 0, 4}, {116, 0, 5},
          {117, 0, 4}, {118, 5, 4, 0, 1}, {119, 0, 6}, {120, 0, 6}, {121, 6, 2}, {122, 0, 1}, {123, 11, 2}} {}

void MPVehiclesList::ResetAll() { vehicles.fill(nullptr); }

void MPVehiclesList::ClearSlot(int number) {
    if (IsVehicleCreated(number)) vehicles[static_cast<std::size_t>(number)] = nullptr;
}

const VehicleModelInfo *MPVehiclesList::Model(int modelId) const {
    const auto found = std::ranges::find(vehicleModels, modelId, &VehicleModelInfo::modelId);
    return found == vehicleModels.end() ? nullptr : &*found;
}

MPVehicleInfo *MPVehiclesList::AddVehicle(int number, int model, Vec3 position, Vec3 eulerAngles, int color) {
    const VehicleModelInfo *info = Model(model);
    if (!info || number < 0 || number >= Slots) return nullptr;
    const auto vehicle = std::make_shared<MPVehicleInfo>();
    vehicle->created = 1;
    vehicle->vehicleId = vehicle->spawnPosition.forVehicle = static_cast<std::uint8_t>(number);
    vehicle->spawnPosition.position = position;
    vehicle->spawnPosition.rotation = FromAngles(eulerAngles);
    vehicle->vehiclePositions[0] = vehicle->vehiclePositions[1] = vehicle->spawnPosition;
    vehicle->modelInfo = *info;
    vehicle->color = color != RandomColor ? color : info->colors ? Random::Shared().Below(info->colors) : 0;
    vehicle->seats.resize(info->seats);
    if (vehicle->IsFiretruck()) vehicle->firetruckCannon = std::make_shared<FiretruckCannonInfo>();
    vehicles[static_cast<std::size_t>(number)] = vehicle;
    return vehicle.get();
}

bool MPVehiclesList::IsVehicleCreated(int number) const { return GetVehicleInfo(number) != nullptr; }

std::shared_ptr<MPVehicleInfo> MPVehiclesList::GetVehicleInfo(int number) const {
    return number >= 0 && number < Slots ? vehicles[static_cast<std::size_t>(number)] : nullptr;
}

void MPVehicleIdentity::Initialize(std::shared_ptr<MPVehicleInfo> record) {
    if (vehicleInfo) vehicleInfo->mpVehicleIdentity = this;
    mpVehicleInfo = std::move(record);
}

}
