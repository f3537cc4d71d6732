#include "traffic/traffic_manager.h"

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

VehicleInfo *TrafficManager::RequestSwatCar(CharacterInfo *) {
    Unbuilt("TrafficManager::RequestSwatCar");
    return nullptr;
}

VehicleInfo *TrafficManager::RequestFBICar(CharacterInfo *) {
    Unbuilt("TrafficManager::RequestFBICar");
    return nullptr;
}

}
