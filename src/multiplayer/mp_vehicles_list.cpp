/*
 * Keeps the game server's vehicles in numbered slots, each a shared record of model, colour, seats
 * and places, and ties a record to the scene vehicle that shows it. AddVehicle fills a slot from
 * the model table, and lookups go through GetVehicleInfo, whose range check ClearSlot and
 * IsVehicleCreated rely on. MPVehicleIdentity sits on the scene vehicle and counts contacts with
 * other vehicles, from which IsAstray tells whether a pushed vehicle is still off its way.
 */
#include "multiplayer/mp_vehicles_list.h"

#include "core/vehicles.h"
#include "engine/random.h"
#include "player/the_player.h"

#include <algorithm>

namespace game {

void MPVehicleInfo::SetAuthority(int value) {
    drivenHere = value;
    thresEvades = 9999; // reported only once it changes
}

bool MPVehicleInfo::IsHelicopter() const { return modelInfo.modelId == vehicle::Helicopter; }

bool MPVehicleInfo::IsFiretruck() const { return modelInfo.modelId == vehicle::FireEngine; }

bool MPVehicleInfo::IsPoliceVehicle() const {
    constexpr int police[] = {vehicle::PoliceSaloon, vehicle::PoliceOffRoader, vehicle::SwatTruck,
        vehicle::FbiOffRoader, vehicle::Helicopter, vehicle::PoliceMuscleCar, vehicle::PoliceMotorcycle};
    return std::ranges::find(police, modelInfo.modelId) != std::end(police);
}

void MPVehicleInfo::SetFuel(float percent) { fuelInfo.fuel = std::clamp(percent, 0.0f, 100.0f); }

MPVehiclesList::MPVehiclesList()
    : vehicleModels{// model, colours, seats, armoured, electric
          {vehicle::Saloon, 6, 4}, {vehicle::Hatchback, 6, 4}, {vehicle::SportsCoupe, 5, 2}, {vehicle::Van, 6, 6},
          {vehicle::Estate, 5, 4}, {vehicle::PickUp, 6, 2}, {vehicle::PoliceSaloon, 0, 4},
          {vehicle::PoliceOffRoader, 0, 4}, {vehicle::CityCar, 7, 4}, {vehicle::MidEngined, 7, 2},
          {vehicle::OffRoader, 4, 5}, {vehicle::SwatTruck, 0, 6}, {vehicle::MuscleCar, 7, 4},
          {vehicle::FbiOffRoader, 1, 5}, {vehicle::Taxi, 0, 4}, {vehicle::Helicopter, 0, 5},
          {vehicle::PoliceMuscleCar, 0, 4}, {vehicle::ElectricCar, 5, 4, 0, 1}, {vehicle::Ambulance, 0, 6},
          {vehicle::FireEngine, 0, 6}, {vehicle::Roadster, 6, 2}, {vehicle::PoliceMotorcycle, 0, 1},
          {vehicle::Motorcycle, 11, 2}} {}

void MPVehiclesList::ResetAll() { vehicles.fill(nullptr); }

// Only the list's share is dropped: whoever still holds the shared pointer keeps the record alive.
void MPVehiclesList::ClearSlot(int number) {
    if (IsVehicleCreated(number)) vehicles[static_cast<std::size_t>(number)] = nullptr;
}

// The pointer leads into vehicleModels, so it lasts only until that vector is changed.
const VehicleModelInfo *MPVehiclesList::Model(int modelId) const {
    const auto found = std::ranges::find(vehicleModels, modelId, &VehicleModelInfo::modelId);
    return found == vehicleModels.end() ? nullptr : &*found;
}

// A vehicle already in the slot is replaced. The list owns the record; the returned pointer does
// not.
MPVehicleInfo *MPVehiclesList::AddVehicle(int number, int model, Vec3 position, Vec3 eulerAngles, int color) {
    const VehicleModelInfo *info = Model(model);
    if (!info || number < 0 || number >= Slots) return nullptr;
    const auto vehicle = std::make_shared<MPVehicleInfo>();
    vehicle->created = 1;
    // Slots is 200, so a number that passed the check fits into eight bits.
    vehicle->vehicleId = vehicle->spawnPosition.forVehicle = static_cast<std::uint8_t>(number);
    vehicle->spawnPosition.position = position;
    vehicle->spawnPosition.rotation = FromAngles(eulerAngles);
    vehicle->vehiclePositions[0] = vehicle->vehiclePositions[1] = vehicle->spawnPosition;
    vehicle->modelInfo = *info;
    // A random colour for a saloon is drawn below 6; a model with 0 colours gets colour 0.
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

// Set vehicleInfo before calling this, or the vehicle gets no link back to its identity, which
// MoveCar follows.
void MPVehicleIdentity::Initialize(std::shared_ptr<MPVehicleInfo> record) {
    if (vehicleInfo) vehicleInfo->mpVehicleIdentity = this;
    mpVehicleInfo = std::move(record);
}

void MPVehicleIdentity::OnContactBegin(const Contact &contact) {
    if (!contact.Other().Get<VehicleInfo>()) return;
    touching++;
    astray = true;
}

// The floor of 0 covers an end whose beginning was forgotten in OnDisabled.
void MPVehicleIdentity::OnContactEnd(Collider &other) {
    if (other.Owner().Get<VehicleInfo>()) touching = std::max(touching - 1, 0);
}

/// Back in its pool it hears of no end.
void MPVehicleIdentity::OnDisabled() {
    touching = 0;
    astray = false;
}

/// Only while the player is near, whom it could throw away: elsewhere it is put where it belongs at once.
bool MPVehicleIdentity::IsAstray(Vec3 reported) {
    constexpr float Back = 0.2f, Lost = 6, Beside = 12; // metres
    const float away = Distance(Position(), reported);
    const bool playerIsNear = SquaredDistance(Position(), player::Place()) < Beside * Beside;
    // Once false, astray stays false until a new contact begins. A vehicle pushed 0.5 m off stays
    // astray after the contact ends, since 0.5 > 0.2, and is back at 0.15 m. From 6 m on it counts
    // as lost, even while touching.
    astray = astray && playerIsNear && away < Lost && (touching > 0 || away > Back);
    return astray;
}

}
