#include "content/houses/loose_things.h"

#include <algorithm>
#include <cmath>

namespace content::houses {

namespace {

constexpr float Beside = 0.15f, Below = 0.12f; // metres from which something still carries

bool IsPillow(int model) { return model >= FirstPillow && model <= LastPillow; }

bool IsLoose(const ModelKind &kind) {
    switch (kind.recipe) {
    case Recipe::Book:
    case Recipe::Toy:
    case Recipe::Turned:
    case Recipe::Box:
    case Recipe::Plant:
        return true;
    default:
        return IsPillow(kind.number);
    }
}

/// What things stand on or in.
bool Carries(Recipe recipe) {
    switch (recipe) {
    case Recipe::None:
    case Recipe::Wall:
    case Recipe::Door:
    case Recipe::Rail:
    case Recipe::Picture:
    case Recipe::Clothes:
    case Recipe::Lamp:
    case Recipe::Cloth:
    case Recipe::WallPlate:
    case Recipe::Curtain:
        return false;
    default:
        return true;
    }
}

bool IsKeptShut(Recipe recipe) {
    return recipe == Recipe::Clothes || recipe == Recipe::JewelCase || recipe == Recipe::Money ||
           recipe == Recipe::Jewels;
}

bool IsSoftFurniture(Recipe recipe) { return recipe == Recipe::Bed || recipe == Recipe::Sofa; }

/// A pillow lies on something; beside it is not enough.
bool Lies(const HeistPropPlacement &pillow, const HeistPropPlacement &below) {
    const ModelKind &kind = KindOf(below.modelId);
    if (!Carries(kind.recipe) && !IsPillow(kind.number)) return false;
    constexpr float Edge = 0.05f;
    const float foot = BoundsOf(pillow).low.y;
    const Vec3 at = Inverse(FromAngles(below.rotation)) * (pillow.position - below.position) / below.scale,
               low = kind.low - Edge, high = kind.High() + Edge;
    return at.x > low.x && at.x < high.x && at.z > low.z && at.z < high.z &&
           foot > below.position.y + kind.low.y * below.scale.y - Edge &&
           foot < below.position.y + kind.High().y * below.scale.y + Below;
}

bool Touches(const Box &thing, const Box &below) {
    return below.low.x < thing.high.x + Beside && below.high.x > thing.low.x - Beside &&
           below.low.z < thing.high.z + Beside && below.high.z > thing.low.z - Beside &&
           below.high.y > thing.low.y - Below && below.low.y < thing.low.y + 0.03f;
}

/// Where pillows belong: at a bed's head, in a sofa's corners.
std::vector<Pose> PillowPlaces(const HeistPropPlacement &furniture) {
    const ModelKind &kind = KindOf(furniture.modelId);
    const Vec3 low = kind.low, high = kind.High();
    std::vector<Pose> places;
    const auto add = [&](Vec3 at, Quat turn) {
        const Quat whole = FromAngles(furniture.rotation);
        places.push_back({furniture.position + whole * (at * furniture.scale), whole * turn});
    };
    const float middle = (low.z + high.z) / 2, width = high.z - low.z;
    constexpr float Thick = 0.08f; // half a pillow
    if (kind.recipe == Recipe::Bed) {
        if (kind.number == BunkBed) return places;
        const float top = low.y + MattressHeight + Thick, x = low.x + 0.36f;
        if (width < 1.5f)
            add({x, top, middle}, FromAngles(0, 4, 0));
        else
            for (const float side : {-0.25f, 0.25f})
                add({x, top, middle + side * width}, FromAngles(0, 12 * side, 0));
        return places;
    }
    constexpr float Arm = 0.2f, Back = 0.24f, Leaning = 62; // of the sofa; degrees
    if (width < 1.6f) return places;                        // an armchair stays free
    for (const float side : {-1.0f, 1.0f})
        add({low.x + Back + 0.16f, low.y + 0.62f, middle + side * (width / 2 - Arm - 0.32f)},
            FromAngles(0, 8 * side, -Leaning));
    return places;
}

/// Back into the cupboard through whose front it sticks out.
std::optional<Pose> BehindTheDoors(const HeistPropPlacement &thing, const std::vector<HeistPropPlacement> &objects) {
    const Box box = BoundsOf(thing);
    const Vec3 middle = box.Centre();
    for (const HeistPropPlacement &furniture : objects) {
        const ModelKind &kind = KindOf(furniture.modelId);
        if (kind.recipe != Recipe::Cabinet) continue;
        const Quat turn = FromAngles(furniture.rotation), back = Inverse(turn);
        const auto within = [&](Vec3 place) { return back * (place - furniture.position); };
        const Vec3 a = kind.low * furniture.scale, b = kind.High() * furniture.scale, low = glm::min(a, b),
                   high = glm::max(a, b), at = within(middle);
        if (at.x < low.x || at.x > high.x || at.y < low.y || at.y > high.y || at.z < low.z || at.z > high.z) continue;
        constexpr float Door = 0.03f; // thick, with a little air
        const float out = std::max(within(box.low).x, within(box.high).x) - (high.x - Door);
        if (out > 0) return Pose{thing.position - turn * Right * out, FromAngles(thing.rotation)};
    }
    return {};
}

}

Box BoundsOf(const HeistPropPlacement &object) {
    const ModelKind &kind = KindOf(object.modelId);
    const Quat turn = FromAngles(object.rotation);
    const Vec3 a = kind.low * object.scale, b = kind.High() * object.scale;
    Box box{Vec3(1e9f), Vec3(-1e9f)};
    for (int corner = 0; corner < 8; ++corner)
        box.Include(
            object.position + turn * Vec3(corner & 1 ? a.x : b.x, corner & 2 ? a.y : b.y, corner & 4 ? a.z : b.z));
    return box;
}

std::map<int, std::optional<Pose>> Rearranged(const HouseInteriorLayout &layout, const Plan &plan) {
    const std::vector<HeistPropPlacement> &objects = layout.objects;
    std::vector<Box> boxes;
    std::vector<std::size_t> loose, standing; // the first are not yet known to stand
    for (const HeistPropPlacement &object : objects) {
        const ModelKind &kind = KindOf(object.modelId);
        if (IsLoose(kind))
            loose.push_back(boxes.size());
        else if (Carries(kind.recipe))
            standing.push_back(boxes.size());
        boxes.push_back(BoundsOf(object));
    }
    // Things stand on each other, so whatever has been found to stand may carry the next
    for (std::size_t next = 0; next < standing.size(); ++next)
        std::erase_if(loose, [&](std::size_t thing) {
            const bool stands = IsPillow(objects[thing].modelId) ? Lies(objects[thing], objects[standing[next]])
                                                                 : Touches(boxes[thing], boxes[standing[next]]);
            if (stands) standing.push_back(thing);
            return stands;
        });

    std::map<int, std::optional<Pose>> answer;
    std::vector<Vec3> taken; // by pillows
    for (const std::size_t thing : standing)
        if (IsPillow(objects[thing].modelId)) taken.push_back(objects[thing].position);
    for (const std::size_t thing : loose) {
        std::optional<Pose> &place = answer[static_cast<int>(thing)];
        if (!IsPillow(objects[thing].modelId)) continue;
        const int room = plan.RoomAt(objects[thing].position);
        float nearest = 1e9f;
        for (const HeistPropPlacement &furniture : objects) {
            if (!IsSoftFurniture(KindOf(furniture.modelId).recipe) || plan.RoomAt(furniture.position) != room) continue;
            for (const Pose &free : PillowPlaces(furniture)) {
                constexpr float Apart = 0.45f;
                const float far = Distance(free.position, objects[thing].position);
                if (far > nearest || std::any_of(taken.begin(), taken.end(),
                                         [&](Vec3 other) { return Distance(other, free.position) < Apart; }))
                    continue;
                nearest = far;
                place = free;
            }
        }
        if (place) taken.push_back(place->position);
    }
    for (std::size_t thing = 0; thing < objects.size(); ++thing)
        if (IsKeptShut(KindOf(objects[thing].modelId).recipe))
            if (const std::optional<Pose> inside = BehindTheDoors(objects[thing], objects))
                answer[static_cast<int>(thing)] = inside;
    return answer;
}

}
