/*
 * Works out where somebody coming through a teleporting door stands and which way they look.
 * ArrivalsOf puts them just inside each such door and builds a Views for their eye. YawIntoRoom
 * then compares the free distance in directions around straight ahead. Views gathers the room's
 * floors and the nearby objects once, so that Clear can be asked for many yaws. All this happens
 * in the layout's own frame; position and yaw become world values only when the arrival is stored.
 */
#include "content/houses/house_scene.h"
#include "content/houses/plans.h"
#include "content/houses/recipes.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>

namespace content::houses {

using namespace game;

namespace {

/// How far somebody sees from a place inside, to the wall or to what stands there.
class Views {
public:
    Views(const Plan &plan, const HouseInteriorLayout &layout, Vec3 eye) : eye(eye) {
        // Asks for the room one metre below the eye. Outside every room floors stays empty, and
        // Clear then gives at most its first step of 0.35 m.
        if (const int room = plan.RoomAt(eye - Up); room >= 0)
            floors = plan.rooms[static_cast<std::size_t>(room)].floors;
        for (const HeistPropPlacement &object : layout.objects) {
            const Vec3 away = object.position - eye;
            // The box test undoes only a turn about the upright axis, so tilted objects are left
            // out.
            if (std::max(std::abs(away.x), std::abs(away.z)) > Farthest || object.rotation.x != 0 ||
                object.rotation.z != 0)
                continue;
            const ModelKind &kind = KindOf(object.modelId);
            if (kind.recipe == Recipe::Wall || kind.recipe == Recipe::Plate || kind.recipe == Recipe::Window) continue;
            const Vec3 a = kind.low * object.scale, b = kind.High() * object.scale;
            const Vec3 low = glm::min(a, b), high = glm::max(a, b);
            if (low.y + away.y > 0 || high.y + away.y < 0) continue; // one looks over it, or under it
            // Moves the eye into the object's frame, where the box lies along the axes.
            const Quat back = FromAngles(0, -object.rotation.y, 0);
            things.push_back({back, back * -away, low, high});
        }
    }

    float Clear(float yaw) const {
        constexpr float Step = 0.35f;
        const Vec3 way = FromAngles(0, yaw, 0) * Forward;
        float clear = Step;
        // Stops at the first step outside the floors, or past Farthest: an open view counts as
        // 5.25 m.
        while (clear < Farthest && InRoom(eye + way * clear))
            clear += Step;
        for (const Thing &thing : things) { // its box begins where the nearer side of each pair is passed
            // The tiny offset avoids dividing by zero along an axis. Height was settled in the
            // constructor, so x and z are enough here.
            const Vec3 along = thing.back * way + 1e-6f;
            const Vec3 a = (thing.low - thing.eye) / along, b = (thing.high - thing.eye) / along;
            const Vec3 in = glm::min(a, b), out = glm::max(a, b);
            const float begins = std::max({in.x, in.z, 0.0f});
            if (begins < std::min(out.x, out.z)) clear = std::min(clear, begins);
        }
        return clear;
    }

private:
    static constexpr float Farthest = 5; // metres

    bool InRoom(Vec3 at) const {
        constexpr float Slack = 0.15f; // between two parts of a floor
        return std::any_of(floors.begin(), floors.end(), [at](const Plan::Area &area) {
            return Plan::Area{area.low - Slack, area.high + Slack}.Contains({at.x, at.z});
        });
    }

    struct Thing {
        Quat back;
        Vec3 eye, low, high; // in its own frame
    };
    Vec3 eye;
    std::vector<Plan::Area> floors;
    std::vector<Thing> things;
};

/// Who comes in looks into the room, ahead if there is enough of it.
float YawIntoRoom(const Views &views, float ahead) {
    constexpr float Turn = 15, CostOfTurn = 0.1f; // degrees; metres of view
    constexpr int MostTurns = 7, Aside = 2;
    constexpr float Weights[2 * Aside + 1]{0.1f, 0.2f, 0.4f, 0.2f, 0.1f};
    // Nineteen views from -135 to +135 degrees: the fifteen candidate turns end at 105, and the
    // outermost need two neighbours beyond them.
    std::array<float, 2 * (MostTurns + Aside) + 1> clear{};
    for (std::size_t i = 0; i < clear.size(); ++i)
        clear[i] = views.Clear(ahead + Turn * (static_cast<float>(i) - MostTurns - Aside));
    int best = 0;
    float most = 0;
    for (int turn = -MostTurns; turn <= MostTurns; ++turn) {
        // Averaging five neighbouring views keeps a narrow gap from winning. Each turn costs 0.1
        // m, so looking 45 degrees aside must gain more than 0.3 m.
        const float seen = std::inner_product(std::begin(Weights), std::end(Weights),
                               &clear[static_cast<std::size_t>(turn + MostTurns)], 0.0f) -
                           CostOfTurn * static_cast<float>(std::abs(turn));
        if (seen <= most) continue;
        most = seen;
        best = turn;
    }
    return ahead + Turn * static_cast<float>(best);
}

}

std::vector<Arrival> ArrivalsOf(int house, const HouseInteriorLayout &layout) {
    constexpr float Away = 0.85f, Waist = 1, Eyes = 0.6f; // from the door; the middle of a body above the floor
    const Plan &plan = PlanOf(house);
    std::vector<Arrival> arrivals;
    for (const HeistInteriorFixture &door : layout.doors) {
        if (!door.hasTeleport) continue;
        const HeistPropPlacement &leaf = layout.objects.at(static_cast<std::size_t>(door.objectIndex));
        const Quat turn = FromAngles(leaf.rotation);
        const Vec3 middle = leaf.position + turn * Vec3(KindOf(leaf.modelId).size.x / 2 * leaf.scale.x, 0, 0);
        const auto inside = [&](float side) { return plan.RoomAt(middle + turn * Vec3(0, 0.2f, side * 0.9f)); };
        // If a room lies on the leaf's +z side that side wins, even with rooms on both.
        const float side = inside(1) >= 0 ? 1.0f : -1.0f;
        const Vec3 in = turn * Vec3(0, 0, side), place = middle + in * Away + Up * Waist;
        const float yaw = YawIntoRoom(Views(plan, layout, place + Up * Eyes), std::atan2(in.x, in.z) / ToRadians);
        arrivals.push_back({layout.ToWorld(place), yaw + layout.rotation.y});
    }
    return arrivals;
}

}
