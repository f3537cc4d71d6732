/*
 * Turns the plan of the city into the junctions, checkpoints and roads that the traffic managers
 * work with. The plan refers to things by index, so RoadGraph first makes every junction with its
 * checkpoints, then links the checkpoints to each other, and last describes the roads. That order
 * matters, since links and roads turn indexes into objects already made. RoadGraph is needed only
 * while building; what it made stays in the scene and in the managers' lists.
 */
#include "content/city/city.h"
#include "content/scenes/game_scene.h"

#include "traffic/road_checkpoint.h"
#include "traffic/road_intersection.h"
#include "traffic/traffic_lights_manager.h"
#include "traffic/traffic_manager.h"

#include <algorithm>

namespace content {

namespace {

// A negative index means that there is none and gives null; one past the end throws.
template <class T> T *At(const std::vector<T *> &list, int index) {
    return index < 0 ? nullptr : list.at(static_cast<std::size_t>(index));
}

/// The city's roads as the game's rules know them.
class RoadGraph {
public:
    RoadGraph(SceneObject &root, TrafficManager &traffic, TrafficLightsManager &lights) {
        for (const city::Junction &junction : city.junctions)
            AddJunction(root, junction, traffic, lights);
        traffic.totalRoadCheckpoints = static_cast<int>(city.checkpoints.size());
        // Every checkpoint of the city must be listed by a junction: only AddCheckpoint fills
        // these entries, and each is dereferenced here.
        for (std::size_t i = 0; i < checkpoints.size(); ++i)
            Link(*checkpoints[i], city.checkpoints[i]);
        for (const city::RoadSegment &road : city.roads)
            traffic.roads.push_back(RoadOf(road));
    }

private:
    void AddJunction(
        SceneObject &root, const city::Junction &junction, TrafficManager &traffic, TrafficLightsManager &lights) {
        SceneObject &object = root.AddChild("Junction", junction.position);
        auto &made = object.Add<RoadIntersection>([&](RoadIntersection &crossing) {
            // The count before the new junction is added equals its index in the city's list, so
            // the first gets 0. Roads find their junctions by that index.
            crossing.id = static_cast<int>(junctions.size());
            crossing.priorityType = junction.lights ? PriorityType::TrafficLights : PriorityType::FirstArrived;
        });
        junctions.push_back(&made);
        traffic.intersections.emplace_back(made);
        if (junction.lights) lights.intersections.emplace_back(made);
        for (const int id : junction.checkpoints)
            AddCheckpoint(root, id, made);
    }

    void AddCheckpoint(SceneObject &root, int id, RoadIntersection &junction) {
        const city::Checkpoint &place = city.checkpoints.at(static_cast<std::size_t>(id));
        SceneObject &object = root.AddChild("Checkpoint", place.position, FromAngles(0, place.yaw, 0));
        auto &made = object.Add<RoadCheckpoint>([&](RoadCheckpoint &checkpoint) {
            checkpoint.id = id;
            checkpoint.intersection = junction;
            checkpoint.trafficLightId = place.lightGroup;
            // Other checkpoints keep the size that RoadCheckpoint starts with.
            if (place.bend) checkpoint.checkpointSize = 3;
        });
        junction.checkpoints.emplace_back(made);
        // Stored by id, not in the order of making, because junctions may list their checkpoints
        // in any order. The list already has its full length.
        checkpoints[static_cast<std::size_t>(id)] = &made;
    }

    void Link(RoadCheckpoint &from, const city::Checkpoint &place) {
        // Without a neighbour the flag and the length keep their starting values. The length is
        // the straight distance, even for a turn.
        const auto link = [&](int to, bool &allowed, Ref<RoadCheckpoint> &neighbor, float &length) {
            neighbor = At(checkpoints, to);
            if (!neighbor) return;
            allowed = true;
            length = Distance(from.Position(), neighbor->Position());
        };
        link(place.forward, from.forward, from.forwardNeighbor, from.forwardNeighborDistance);
        link(place.left, from.left, from.leftNeighbor, from.leftNeighborDistance);
        link(place.right, from.right, from.rightNeighbor, from.rightNeighborDistance);
        link(place.leftSpecial, from.leftSpecial, from.leftSpecialNeighbor, from.leftSpecialNeighborDistance);
        for (const int closed : place.closes)
            from.closes.emplace_back(At(checkpoints, closed));
    }

    /// Ends well before the stop line, or cars would appear beyond it.
    RoadInfo RoadOf(const city::RoadSegment &road) const {
        constexpr float BeforeCheckpoint = 18; // metres: room to stop
        const float length = Distance(road.ends[0], road.ends[1]);
        // Only the far end is pulled back, by 18 m but at most by half the road. A road of 60 m
        // gives 18 / 60 = 0.3 and ends at 42 m; one of 20 m would give 0.9, is held to 0.5 and
        // ends at 10 m.
        const std::array<Vec3, 2> ends{
            road.ends[0], Lerp(road.ends[1], road.ends[0], std::min(BeforeCheckpoint / length, 0.5f))};
        RoadInfo info;
        for (std::size_t end = 0; end < 2; ++end) {
            info.x[end] = ends[end].x, info.y[end] = ends[end].y, info.z[end] = ends[end].z;
            // Stays null where the road has no junction at that end.
            info.intersections[end] = At(junctions, road.junctions[end]);
        }
        info.direction = road.yaw;
        info.frontCp = At(checkpoints, road.checkpoint);
        return info;
    }

    // Must stay above the checkpoints: members are initialized in the order they are declared, and
    // that list takes its length from the city.
    const city::City &city = city::TheCity();
    std::vector<RoadIntersection *> junctions;
    std::vector<RoadCheckpoint *> checkpoints = std::vector<RoadCheckpoint *>(city.checkpoints.size());
};

void MakeTraffic(GameScene &game) {
    SceneObject &object = SceneObject::New("Traffic", nullptr, &game.scene);
    auto &traffic = object.Add<TrafficManager>();
    auto &lights = object.Add<TrafficLightsManager>();
    // A temporary whose constructor does all the work; its lists of pointers are gone at the end
    // of this line.
    RoadGraph(object.AddChild("Roads"), traffic, lights);
}

const ScenePart part{65, MakeTraffic};

}

}
