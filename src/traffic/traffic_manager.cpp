#include "traffic/traffic_manager.h"

#include "vehicles/vehicle_info.h"

#include <algorithm>

namespace game {

Vec3 RoadInfo::End(int end) const {
    const auto i = static_cast<std::size_t>(end);
    return {x.at(i), y.at(i), z.at(i)};
}

RoadIntersection *TrafficManager::FindNearestRoadIntersection(Vec3) const {
    Unbuilt("TrafficManager::FindNearestRoadIntersection");
    return nullptr;
}

RoadCheckpoint *TrafficManager::FindNearestRoadCheckpoint(Vec3) const {
    Unbuilt("TrafficManager::FindNearestRoadCheckpoint");
    return nullptr;
}

void TrafficManager::FindTrafficPath(CarAI *, Vec3, Vec3) { Unbuilt("TrafficManager::FindTrafficPath"); }

std::optional<SpawnCandidate> TrafficManager::FindSpawnPoint(bool) {
    Unbuilt("TrafficManager::FindSpawnPoint");
    return {};
}

void TrafficManager::Count(VehicleInfo &vehicle) {
    counted.emplace_back(vehicle);
    ++activeVehicles;
    if (vehicle.trafficVehicle && vehicle.vehicleType == VehicleType::PoliceCar) ++activePoliceVehicles;
}

void TrafficManager::Release(VehicleInfo &vehicle) {
    if (std::erase(counted, &vehicle) > 0) {
        activeVehicles = std::max(0, activeVehicles - 1);
        if (vehicle.trafficVehicle && vehicle.vehicleType == VehicleType::PoliceCar)
            activePoliceVehicles = std::max(0, activePoliceVehicles - 1);
    }
    vehicle.trafficVehicle = false;
}

VehicleInfo *TrafficManager::RequestSwatCar(CharacterInfo *) {
    Unbuilt("TrafficManager::RequestSwatCar");
    return nullptr;
}

VehicleInfo *TrafficManager::RequestFBICar(CharacterInfo *) {
    Unbuilt("TrafficManager::RequestFBICar");
    return nullptr;
}

}
