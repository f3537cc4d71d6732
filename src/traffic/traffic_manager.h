#pragma once

#include "core/game.h"

#include <array>
#include <optional>

namespace game {

class PlayerPosition;
class RoadCheckpoint;
class RoadIntersection;

/// One driving direction of a road, from junction to junction.
struct RoadInfo {
    std::array<float, 2> x{}, y{}, z{};                 // its ends
    float direction = 0;                                // yaw of a car that appears here
    Ref<RoadCheckpoint> frontCp;                        // which it drives to first
    float spawnCool = -5;                               // when a car last appeared here
    std::array<Ref<RoadIntersection>, 2> intersections; // at its ends

    Vec3 End(int end) const;
    bool Equals(const RoadInfo &other) const { return x == other.x && y == other.y && z == other.z; }
};

struct SpawnCandidate {
    Vec3 position = Zero;
    RoadInfo *road = nullptr;
};

/// Fills the roads around the player with cars while he plays alone.
class TrafficManager : public Component {
public:
    static inline Ref<TrafficManager> Instance;

    Ref<PlayerPosition> playerPosition;
    bool requestCars = false;
    float spawnTimer = 0; // seconds
    int activeVehicles = 0, activePoliceVehicles = 0;
    int maxVehicles = 15, minPoliceCars = 1, maxPoliceCars = 2; // the last as long as nobody wants fewer

    // Missions and robberies want few patrols for a time; the lowest number counts
    int MostPoliceCars() const;
    void LimitPoliceCars(const Component &by, int most);
    void LiftPoliceLimit(const Component &by);

    // The map
    std::vector<RoadInfo> roads;
    std::vector<Ref<RoadIntersection>> intersections;
    int totalRoadCheckpoints = 0;
    RoadIntersection *FindNearestRoadIntersection(Vec3 point) const;
    RoadCheckpoint *FindNearestRoadCheckpoint(Vec3 point) const;
    /// Searches the shortest way over the checkpoints, over some steps, and stores it in the car's `trafficPath`.
    void FindTrafficPath(CarAI *car, Vec3 start, Vec3 end);

    // Cars
    std::optional<SpawnCandidate> FindSpawnPoint(bool anyDirection);
    VehicleInfo *RequestSwatCar(CharacterInfo *target); // on duty against him; none when there is no room or car
    VehicleInfo *RequestFBICar(CharacterInfo *target);
    void Release(VehicleInfo &vehicle); // it no longer counts: it left, or somebody else uses it

private:
    struct Counted {
        Ref<VehicleInfo> vehicle;
        bool police;
        Vec3 place; // near which it has been
        float since;
    };
    struct PoliceLimit {
        Ref<const Component> by;
        int most;
    };
    void OnCreated() override;
    void OnStart() override;
    void OnStep() override;
    void ClearStranded();
    void Count(VehicleInfo &vehicle, bool police);
    std::vector<RoadInfo *> NearRoads(float range);
    std::optional<SpawnCandidate> CandidateOn(RoadInfo &road, float range) const;
    bool IsRoomAt(const SpawnCandidate &candidate) const;
    VehicleInfo *RequestOnDuty(int kind, CharacterInfo *target);
    Routine SearchPath(Ref<CarAI> car, Vec3 start, Vec3 end);

    std::vector<Counted> counted;
    std::vector<PoliceLimit> policeLimits;
    std::uint32_t layers1 = 0, layers2 = 0; // what a road consists of with all that stands on it; vehicles only
    int scanStride = 1;                     // every second search looks at every second road
};

}
