/*
 * Turns the street network into what traffic drives on: junctions, the checkpoints of their arms,
 * the ways across them and the roads between them. GrowRoads decides which crossings become
 * junctions, follows each street with traffic to the next one, places an arriving and a leaving
 * checkpoint at its end, and has Turns link them over the junction. Last it joins each leaving
 * checkpoint to the arriving one at the far end. Checkpoints are named by their index in a list
 * that grows on the way, so their order must not change.
 */
#include "content/city/grow.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace content::city {

namespace {

constexpr float laneMiddle = 2.5f;
// Cars turn to the next checkpoint 6 m before they reach one. Who must wait stops some 9 m before it: at the stop line.
constexpr float intoCrossing = 3.5f;             // metres from where the kerbs end
constexpr float turnsFrom = 6;                   // metres before the approach's checkpoint
constexpr float room = 3.4f;                     // metres between the ways of two cars that pass each other
constexpr float sharpest = 120, straightOn = 30; // degrees

// One street with traffic as seen from a junction. It may run on through crossings that are no
// junction, so its first side and its last may differ; the last one is needed to find the matching
// arm at the far end.
struct Arm {
    int side;  // leaves the junction
    int other; // the junction at its far end
    int lastSide;
    int arriving = -1, leaving = -1; // checkpoints of this end
};

// The cross product is positive to the left, hence the minus. From (0, 1) to (1, 0) it is -1 and
// the dot product 0, which gives atan2(1, 0), or 90 degrees to the right.
float TurnOf(Vec2 from, Vec2 to) { // degrees, positive to the right
    return std::atan2(-Cross(from, to), glm::dot(from, to)) * engine::ToDegrees;
}

}

/// All ways over one junction.
///
/// Traffic slows down where a checkpoint lies in the bend. At lights it also does where none lies on the way, so one
/// lies in the middle of each way straight on. Where nobody has a light, who comes first closes the ways that cross his
/// own.
class Turns {
public:
    // The constructor does all the work and leaves it in the city. Ways are closed only once all
    // arms are linked, as each way is compared with all others.
    Turns(City &city, int junction, const std::vector<Arm> &arms) : city(city), junction(junction), arms(arms) {
        for (const Arm &in : arms)
            LinkFrom(in);
        if (!city.junctions[static_cast<std::size_t>(junction)].lights)
            for (Way &way : ways)
                CloseOthers(way);
    }

private:
    struct Way {
        int from, bend, to; // bend: none when it goes straight on
        std::array<Vec2, 3> line;
    };

    Checkpoint &At(int checkpoint) { return city.checkpoints[static_cast<std::size_t>(checkpoint)]; }

    void LinkFrom(const Arm &in) {
        struct Exit {
            float turn;
            int checkpoint;
        };
        std::vector<Exit> exits;
        const Vec2 heading = -city.network.sides[static_cast<std::size_t>(in.side)].along;
        for (const Arm &out : arms)
            if (const float turn = TurnOf(heading, city.network.sides[static_cast<std::size_t>(out.side)].along);
                out.side != in.side && std::abs(turn) < sharpest)
                exits.push_back({turn, out.leaving});
        std::sort(exits.begin(), exits.end(), [](Exit a, Exit b) { return a.turn < b.turn; });
        for (std::size_t i = 0; i < exits.size(); i++) {
            const Exit exit = exits[i];
            const int next = std::abs(exit.turn) >= straightOn ? AddBend(in.arriving, exit.checkpoint)
                             : At(in.arriving).lightGroup >= 0 ? AddMiddle(in.arriving, exit.checkpoint)
                                                               : exit.checkpoint;
            ways.push_back({in.arriving, next == exit.checkpoint ? -1 : next, exit.checkpoint,
                {FromAbove(At(in.arriving).position) - heading * turnsFrom, FromAbove(At(next).position),
                    FromAbove(At(exit.checkpoint).position)}});
            // Taken only now: AddBend and AddMiddle append to the checkpoints, which may move them
            // and leave an earlier reference dangling.
            Checkpoint &from = At(in.arriving);
            // With fewer than three exits the angle decides. Exits at -90 and 5 degrees become
            // left and forward; two at 60 and 100 both want the right, so the second takes the
            // left slot and neither is lost.
            if (exits.size() >= 3)
                (i == 0 ? from.left : i == 1 ? from.forward : from.right) = next;
            else if (std::abs(exit.turn) < 50 && from.forward == -1)
                from.forward = next;
            else
                (exit.turn < 0 && from.left == -1 ? from.left : from.right == -1 ? from.right : from.left) = next;
        }
        if (MeetsOncoming(in)) At(in.arriving).leftSpecial = std::exchange(At(in.arriving).left, -1);
    }

    /// At lights nobody turns left in front of those who are green with him.
    bool MeetsOncoming(const Arm &in) {
        // Groups that are both odd or both even are green together. With groups 1, 3 and 2 the
        // first two meet each other and hand their left turn to leftSpecial, while 2 keeps its
        // own.
        const int group = At(in.arriving).lightGroup;
        return group >= 0 && std::any_of(arms.begin(), arms.end(), [&](const Arm &other) {
            return other.side != in.side && (At(other.arriving).lightGroup - group) % 2 == 0;
        });
    }

    int AddMiddle(int from, int to) {
        constexpr float Askew = 0.5f; // degrees: who is told the very direction of the exit takes it for a bend
        return Add({(At(from).position + At(to).position) * 0.5f, At(to).yaw + Askew, junction}, to);
    }

    int AddBend(int from, int to) {
        const Vec2 start = FromAbove(At(from).position), end = FromAbove(At(to).position);
        const Vec2 in = FromYaw(At(from).yaw), out = FromYaw(At(to).yaw);
        const float across = Cross(in, out);
        // Dividing works because bends turn by 30 to 120 degrees, where the cross product is at
        // least 0.5 in size. Going (0, 1) from (0, 0) to an exit at (8, 6) that heads (1, 0), the
        // lanes meet at (0, 6).
        const Vec2 corner = start + in * (Cross(end - start, out) / across); // where the lanes meet
        // The middle of a quadratic curve from where the car starts to turn, by the corner, to the
        // exit. In the same example the start moves back to (0, -6), and the place is (2, 3).
        const Vec2 place = (start - in * turnsFrom + corner * 2.0f + end) / 4.0f;
        Checkpoint bend{OnGround(place, RoadHeight), At(to).yaw, junction};
        bend.bend = true;
        return Add(bend, to);
    }

    int Add(Checkpoint between, int to) {
        const int id = static_cast<int>(city.checkpoints.size());
        between.forward = to;
        between.inside = true;
        city.checkpoints.push_back(between);
        city.junctions[static_cast<std::size_t>(junction)].checkpoints.push_back(id);
        return id;
    }

    void CloseOthers(const Way &way) {
        // Without lights a straight way has no checkpoint of its own, so its list hangs at the
        // arriving one. Meet gives the same answer both ways round, so two ways that cross close
        // each other.
        std::vector<int> &closes = At(way.bend >= 0 ? way.bend : way.from).closes;
        for (const Way &other : ways)
            if (other.from != way.from && other.to != way.to && Meet(way, other))
                closes.push_back(other.bend >= 0 ? other.bend : other.from);
    }

    static Vec2 On(const Way &way, float part) {
        // The factor just under 2 keeps a part of 1 in the second piece: 1.999 becomes 1, where 2
        // would read past the third point.
        const auto piece = static_cast<std::size_t>(part * 1.999f);
        return glm::mix(way.line[piece], way.line[piece + 1], part * 2 - static_cast<float>(piece));
    }

    /// Whether two cars could touch.
    static bool Meet(const Way &a, const Way &b) {
        constexpr int samples = 16;
        for (int i = 0; i <= samples; i++)
            for (int j = 0; j <= samples; j++)
                if (glm::length(On(a, static_cast<float>(i) / samples) - On(b, static_cast<float>(j) / samples)) < room)
                    return true;
        return false;
    }

    City &city;
    int junction;
    const std::vector<Arm> &arms;
    std::vector<Way> ways;
};

void GrowRoads(City &city) {
    const Network &net = city.network;
    auto side = [&](int s) -> const Side & { return net.sides[static_cast<std::size_t>(s)]; };
    auto traffic = [&](int crossing) {
        std::vector<int> out;
        for (int s : net.crossings[static_cast<std::size_t>(crossing)].out)
            if (side(s).kind == StreetKind::Traffic) out.push_back(s);
        return out;
    };
    // -1 marks a crossing that is no junction: one without traffic, or one where two sides run on
    // within about 3 degrees of a straight line. A dead end does become a junction, which ends the
    // walk below.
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
                checkpoint.inside = leaving;
                city.checkpoints.push_back(checkpoint);
                city.junctions[j].checkpoints.push_back(id);
                return id;
            };
            const float kerbs = net.StartOf(arm.side);
            // Cars keep right, which for those who arrive is the left as seen from the junction,
            // hence the minus. With kerbs at 10 m they arrive at 6.5 m and leave at 12 m from the
            // middle.
            arm.arriving = add(place + along * (kerbs - intoCrossing) - right * laneMiddle, -along, false);
            arm.leaving = add(place + along * (kerbs + 2) + right * laneMiddle, along, true);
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
    }
    for (std::size_t j = 0; j < arms.size(); j++)
        Turns(city, static_cast<int>(j), arms[j]);
    for (std::size_t j = 0; j < arms.size(); j++)
        for (const Arm &arm : arms[j])
            for (const Arm &there : arms[static_cast<std::size_t>(arm.other)]) {
                // Two streets may join the same two junctions, so the arm there is recognised by
                // its side and not by its junction.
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
