#include "content/city/grow.h"

#include <algorithm>
#include <cmath>

namespace content::city {

namespace {

constexpr float laneMiddle = 2.5f;
// Cars turn to the next checkpoint 6 m before they reach one: so the one before a crossing lies almost in it.
constexpr float approachDistance = 4;

struct Arm {
    int side;  // leaves the junction
    int other; // the junction at its far end
    int lastSide;
    int arriving = -1, leaving = -1; // checkpoints of this end
};

float TurnOf(Vec2 from, Vec2 to) { // degrees, positive to the right
    return std::atan2(-Cross(from, to), glm::dot(from, to)) * engine::ToDegrees;
}

}

static void LinkTurns(City &city, const std::vector<Arm> &arms) {
    const Network &net = city.network;
    for (const Arm &in : arms) {
        struct Way {
            float turn;
            int checkpoint;
        };
        std::vector<Way> ways;
        Vec2 heading = -net.sides[static_cast<std::size_t>(in.side)].along;
        for (const Arm &out : arms)
            if (out.side != in.side)
                ways.push_back({TurnOf(heading, net.sides[static_cast<std::size_t>(out.side)].along), out.leaving});
        std::sort(ways.begin(), ways.end(), [](Way a, Way b) { return a.turn < b.turn; });
        Checkpoint &from = city.checkpoints[static_cast<std::size_t>(in.arriving)];
        if (ways.size() >= 3) {
            from.left = ways[0].checkpoint, from.forward = ways[1].checkpoint, from.right = ways[2].checkpoint;
            continue;
        }
        for (Way way : ways) {
            int &straight = from.forward;
            if (std::abs(way.turn) < 50 && straight == -1)
                straight = way.checkpoint;
            else if (way.turn < 0 && from.left == -1)
                from.left = way.checkpoint;
            else if (from.right == -1)
                from.right = way.checkpoint;
            else
                from.left = way.checkpoint;
        }
    }
}

void GrowRoads(City &city) {
    const Network &net = city.network;
    auto side = [&](int s) -> const Side & { return net.sides[static_cast<std::size_t>(s)]; };
    auto traffic = [&](int crossing) {
        std::vector<int> out;
        for (int s : net.crossings[static_cast<std::size_t>(crossing)].out)
            if (side(s).kind == StreetKind::Traffic) out.push_back(s);
        return out;
    };
    std::vector<int> junctionOf(net.crossings.size(), -1);
    for (std::size_t c = 0; c < net.crossings.size(); c++) {
        std::vector<int> out = traffic(static_cast<int>(c));
        bool straight = out.size() == 2 && glm::dot(side(out[0]).along, side(out[1]).along) < -0.9985f;
        if (out.empty() || straight) continue;
        junctionOf[c] = static_cast<int>(city.junctions.size());
        Vec2 place = net.crossings[c].place;
        bool town = place.x > -110 && place.x < 310 && place.y > -20 && place.y < 570;
        city.junctions.push_back({OnGround(place, RoadHeight), town && out.size() >= 3, {}});
    }

    std::vector<std::vector<Arm>> arms(city.junctions.size());
    for (std::size_t c = 0; c < net.crossings.size(); c++) {
        if (junctionOf[c] < 0) continue;
        for (int first : traffic(static_cast<int>(c))) {
            int last = first;
            while (junctionOf[static_cast<std::size_t>(side(last).to)] < 0) {
                std::vector<int> on = traffic(side(last).to);
                last = on[0] == side(last).back ? on[1] : on[0];
            }
            arms[static_cast<std::size_t>(junctionOf[c])].push_back(
                {first, junctionOf[static_cast<std::size_t>(side(last).to)], last});
        }
    }
    for (std::size_t j = 0; j < arms.size(); j++) {
        Vec2 place = FromAbove(city.junctions[j].position);
        bool lights = city.junctions[j].lights;
        int group = 0;
        for (Arm &arm : arms[j]) {
            Vec2 along = side(arm.side).along;
            Vec2 right = -LeftOf(along);
            auto add = [&](Vec2 at, Vec2 heading, bool leaving) {
                int id = static_cast<int>(city.checkpoints.size());
                Checkpoint checkpoint{OnGround(at, RoadHeight), YawTowards(heading), static_cast<int>(j)};
                checkpoint.leaving = leaving;
                city.checkpoints.push_back(checkpoint);
                city.junctions[j].checkpoints.push_back(id);
                return id;
            };
            arm.arriving = add(place + along * approachDistance - right * laneMiddle, -along, false);
            arm.leaving = add(place + along * (net.StartOf(arm.side) + 2) + right * laneMiddle, along, true);
            if (lights) city.checkpoints[static_cast<std::size_t>(arm.arriving)].lightGroup = ++group;
        }
        // Of three arms the two that face each other are green together.
        if (lights && arms[j].size() == 3)
            for (int a = 0; a < 3; a++) {
                const Arm &one = arms[j][static_cast<std::size_t>(a)],
                          &two = arms[j][static_cast<std::size_t>((a + 1) % 3)],
                          &stem = arms[j][static_cast<std::size_t>((a + 2) % 3)];
                if (glm::dot(side(one.side).along, side(two.side).along) > -0.8f) continue;
                city.checkpoints[static_cast<std::size_t>(one.arriving)].lightGroup = 1;
                city.checkpoints[static_cast<std::size_t>(two.arriving)].lightGroup = 3;
                city.checkpoints[static_cast<std::size_t>(stem.arriving)].lightGroup = 2;
            }
        LinkTurns(city, arms[j]);
    }
    for (std::size_t j = 0; j < arms.size(); j++)
        for (const Arm &arm : arms[j])
            for (const Arm &there : arms[static_cast<std::size_t>(arm.other)]) {
                if (there.side != side(arm.lastSide).back) continue;
                Checkpoint &from = city.checkpoints[static_cast<std::size_t>(arm.leaving)];
                from.forward = there.arriving;
                Vec3 lift{0, 0.3f, 0};
                city.roads.push_back(
                    {{from.position + lift, city.checkpoints[static_cast<std::size_t>(there.arriving)].position + lift},
                        from.yaw, there.arriving, {static_cast<int>(j), arm.other}});
            }
}

}
