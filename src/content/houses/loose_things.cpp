/*
 * Finds the objects of a layout that can't stay where they are, and new places for them.
 * Rearranged measures everything, then lets support spread from the furniture to the loose things
 * on it. What remains unsupported falls a short way, moves to a bed or sofa, or is hidden. Later
 * passes deal with lamps and screens set too high, covered windows, and things that stick out of
 * cupboards, and they may replace earlier answers. Lists and answers use the object's index in the
 * layout, so objects and boxes must keep the same order.
 */
#include "content/houses/loose_things.h"

#include <algorithm>
#include <cmath>

namespace content::houses {

namespace {

constexpr float Below = 0.12f; // metres from which a pillow is still carried
constexpr float Edge = 0.05f;  // metres between a thing and what carries it
constexpr float Beside = 0.1f; // metres beyond the edge of what carries it
constexpr float Sunk = 0.15f;  // as plants are in their pots
constexpr float Drop = 0.45f;  // from higher up, nothing was meant to lie there

bool IsPillow(int model) { return model >= FirstPillow && model <= LastPillow; }

// Only what is loose can be moved by the search for support. Pillows are told by their numbers,
// the others by recipe.
bool IsLoose(const HeistPropPlacement &object) {
    const ModelKind &kind = KindOf(object.modelId);
    switch (kind.recipe) {
    case Recipe::Book:
    case Recipe::Toy:
    case Recipe::Turned:
    case Recipe::Device:
    case Recipe::Box:
    case Recipe::Plant:
        return true;
    case Recipe::Picture:
        // Within a degree of 90 it lies flat; a picture still hanging is not loose.
        return std::abs(object.rotation.z - 90) < 1; // taken from its wall
    default:
        return IsPillow(kind.number);
    }
}

/// Nobody reads by a lamp on top of a wardrobe, or looks at a screen there.
bool BelongsLower(const HeistPropPlacement &object, const Plan &plan) {
    constexpr int FirstTableLamp = 321, LastTableLamp = 322, LastStandingScreen = 326;
    constexpr float Highest = 1.9f;
    const int model = object.modelId;
    const bool lamp = model >= FirstTableLamp && model <= LastTableLamp,
               screen = KindOf(model).recipe == Recipe::Screen && model <= LastStandingScreen;
    // The upper storey begins 0.2 m below its floor, so that things sunk into it a little still
    // count. With that floor at 3 m, a height of 2.85 is upstairs and 2.7 downstairs.
    const float floor = plan.FloorOf(object.position.y > plan.FloorOf(1) - 0.2f ? 1 : 0);
    return (lamp || screen) && BoundsOf(object).low.y - floor > Highest;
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

/// A pillow lies on something; beside it is not enough, nor is the floor.
bool Lies(const HeistPropPlacement &pillow, const HeistPropPlacement &below) {
    const ModelKind &kind = KindOf(below.modelId);
    // Pillows may be piled on pillows, whatever their recipe carries. Plates carry other things,
    // but not these.
    if ((!Carries(kind.recipe) && !IsPillow(kind.number)) || kind.recipe == Recipe::Plate) return false;
    const float foot = BoundsOf(pillow).low.y;
    // Brings the pillow's middle into the frame of the thing below, without its turn and scale, so
    // that turned furniture is tested by its true outline. Heights are compared in the house's
    // metres instead, from just under the thing's bottom to 0.12 above its top. No scale may be
    // zero.
    const Vec3 at = Inverse(FromAngles(below.rotation)) * (pillow.position - below.position) / below.scale,
               low = kind.low - Edge, high = kind.High() + Edge;
    return at.x > low.x && at.x < high.x && at.z > low.z && at.z < high.z &&
           foot > below.position.y + kind.low.y * below.scale.y - Edge &&
           foot < below.position.y + kind.High().y * below.scale.y + Below;
}

/// How far a thing with this foot would fall onto the other; none if that is not below it.
std::optional<float> Falls(Vec3 foot, const HeistPropPlacement &onto, const Box &box) {
    const ModelKind &kind = KindOf(onto.modelId);
    // A window's sill reaches 0.2 m out, so the search goes 0.3 m beyond its box instead of 0.1.
    const float sill = kind.recipe == Recipe::Window ? 0.2f : 0, far = Beside + sill;
    // A cheap test with the upright box comes first and rejects most pairs before any turning.
    if (foot.x < box.low.x - far || foot.x > box.high.x + far || foot.z < box.low.z - far || foot.z > box.high.z + far)
        return {};
    Vec3 at = foot, low = box.low, high = box.high, scale = One;
    // Things that are only turned about the upright axis are tested in their own frame, or the
    // empty corners of their box would catch things. Tilted ones keep the box. Both ways, at, low
    // and high share one frame, which is all the differences below need.
    if (onto.rotation.x == 0 && onto.rotation.z == 0) {
        scale = onto.scale;
        at = Inverse(FromAngles(onto.rotation)) * (foot - onto.position);
        // Sorted again, since a negative scale swaps the ends.
        low = glm::min(kind.low * scale, kind.High() * scale), high = glm::max(kind.low * scale, kind.High() * scale);
        high.z += sill;
        if (at.x < low.x - Beside || at.x > high.x + Beside || at.z < low.z - Beside || at.z > high.z + Beside)
            return {};
    }
    switch (kind.recipe) {
    case Recipe::Cabinet:
    case Recipe::Shelf:
    case Recipe::Desk:
        // Anywhere between bottom and top counts as standing, since the boards' heights aren't
        // looked up.
        if (at.y > low.y - Edge && at.y < high.y) return 0.0f; // on one of its boards
        return at.y - high.y;
    // Measured to the bottom, where the sill is, not to the top of the frame.
    case Recipe::Window:
        return at.y - low.y;
    case Recipe::Bed:
        return at.y - low.y - (MattressHeight + 0.05f) * scale.y;
    case Recipe::Sofa:
    case Recipe::Chair:
        // The seat counts, not the back. On a sofa 0.9 m high at scale 1, a foot at 0.5 would fall
        // 0.08. A piece lower than the usual seat uses its own height.
        return at.y - low.y - std::min(high.y - low.y, (kind.recipe == Recipe::Sofa ? 0.42f : 0.6f) * scale.y);
    default:
        return at.y - high.y;
    }
}

/// Where pillows belong: at a bed's head, in a sofa's corners.
std::vector<Pose> PillowPlaces(const HeistPropPlacement &furniture) {
    // Expects a bed or sofa: whatever is not a bed is treated as a sofa. Places are worked out in
    // the model's frame, with the head or back at low x, and brought into the house by add.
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
        // A narrow bed gets one pillow in the middle. One 1.8 m wide gets two, 0.45 m to either
        // side and turned by 3 degrees.
        if (width < 1.5f)
            add({x, top, middle}, FromAngles(0, 4, 0));
        else
            for (const float side : {-0.25f, 0.25f})
                add({x, top, middle + side * width}, FromAngles(0, 12 * side, 0));
        return places;
    }
    constexpr float Arm = 0.2f, Back = 0.24f, Leaning = 62; // of the sofa; degrees
    if (width < 1.6f) return places;                        // an armchair stays free
    // On a sofa 2 m wide, they lean 0.48 m to either side of the middle, clear of the arms.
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
        // Only the cupboard that holds the thing's middle can take it back.
        if (at.x < low.x || at.x > high.x || at.y < low.y || at.y > high.y || at.z < low.z || at.z > high.z) continue;
        constexpr float Door = 0.03f; // thick, with a little air
        // Doors are at high x. With the front at 0.30 and the thing reaching 0.33, it moves back
        // 0.06, to just behind the door. Comparing two opposite corners gives the true reach for
        // furniture set at quarter turns. If nothing sticks out, no place is returned and the
        // thing stays.
        const float out = std::max(within(box.low).x, within(box.high).x) - (high.x - Door);
        if (out > 0) return Pose{thing.position - turn * Right * out, FromAngles(thing.rotation)};
    }
    return {};
}

/// Whether furniture as tall as a man hides more than half of a window.
bool IsCovered(const Box &window, const std::vector<HeistPropPlacement> &objects, const std::vector<Box> &boxes) {
    constexpr float Tall = 1.5f, Before = 0.35f;
    // The longer horizontal side is the window's width; the other axis goes through the wall.
    const int along = window.Size().x > window.Size().z ? 0 : 2, across = 2 - along;
    float covered = 0;
    for (std::size_t i = 0; i < objects.size(); ++i) {
        const Box &box = boxes[i];
        const Recipe recipe = KindOf(objects[i].modelId).recipe;
        if ((recipe != Recipe::Cabinet && recipe != Recipe::Appliance) || box.Size().y < Tall ||
            box.low.y > window.low.y || box.high.y < window.Centre().y ||
            box.low[across] > window.high[across] + Before || box.high[across] < window.low[across] - Before)
            continue;
        // Widths of the overlaps are added up, so two narrow pieces can cover a window together.
        // For one 1.2 m wide, 0.7 m is enough and 0.5 m is not.
        covered +=
            std::max(0.0f, std::min(box.high[along], window.high[along]) - std::max(box.low[along], window.low[along]));
    }
    return covered > window.Size()[along] / 2;
}

}

Box BoundsOf(const HeistPropPlacement &object) {
    const ModelKind &kind = KindOf(object.modelId);
    const Quat turn = FromAngles(object.rotation);
    const Vec3 a = kind.low * object.scale, b = kind.High() * object.scale;
    // Starts inside out, so that the first corner sets both ends.
    Box box{Vec3(1e9f), Vec3(-1e9f)};
    for (int corner = 0; corner < 8; ++corner)
        box.Include(
            object.position + turn * Vec3(corner & 1 ? a.x : b.x, corner & 2 ? a.y : b.y, corner & 4 ? a.z : b.z));
    return box;
}

std::map<int, std::optional<Pose>> Rearranged(const HouseInteriorLayout &layout, const Plan &plan) {
    const std::vector<HeistPropPlacement> &objects = layout.objects;
    std::vector<std::size_t> loose, standing; // the first are not yet known to stand
    std::vector<Box> boxes;
    for (const HeistPropPlacement &object : objects) {
        if (IsLoose(object))
            loose.push_back(boxes.size());
        else if (Carries(KindOf(object.modelId).recipe))
            standing.push_back(boxes.size());
        // Must come last and for every object: the size before it is the index that was stored
        // above.
        boxes.push_back(BoundsOf(object));
    }
    const auto falls = [&](std::size_t thing, std::size_t onto) {
        const Vec3 middle = boxes[thing].Centre();
        return Falls({middle.x, boxes[thing].low.y, middle.z}, objects[onto], boxes[onto]);
    };
    const auto stands = [&](std::size_t thing, std::size_t on) {
        // A pillow needs something right beneath it. For the rest, a gap below 0.05 m or a foot
        // sunk by less than 0.15 m will do; where nothing is found, the 1 stands for too far.
        if (IsPillow(objects[thing].modelId)) return Lies(objects[thing], objects[on]);
        const float far = falls(thing, on).value_or(1);
        return far < Edge && far > -Sunk;
    };
    // Things stand on each other, so whatever has been found to stand may carry the next
    for (std::size_t next = 0; next < standing.size(); ++next)
        std::erase_if(loose, [&](std::size_t thing) {
            const bool found = stands(thing, standing[next]);
            if (found) standing.push_back(thing);
            return found;
        });

    std::map<int, std::optional<Pose>> answer;
    std::vector<Vec3> taken; // by pillows
    // Pillows that already lie well keep their places from being given away.
    for (const std::size_t thing : standing)
        if (IsPillow(objects[thing].modelId)) taken.push_back(objects[thing].position);
    for (const std::size_t thing : loose) {
        // This alone makes an empty answer, so a thing for which nothing is found below is hidden.
        std::optional<Pose> &place = answer[static_cast<int>(thing)];
        if (!IsPillow(objects[thing].modelId)) {
            const Recipe recipe = KindOf(objects[thing].modelId).recipe;
            const bool untidy = recipe == Recipe::Book || recipe == Recipe::Toy || recipe == Recipe::Picture;
            float least = Drop;
            for (const std::size_t other : standing)
                if (const float far = falls(thing, other).value_or(0);
                    far > 0 && (untidy || KindOf(objects[other].modelId).recipe != Recipe::Plate)) // what lies about
                    least = std::min(least, far);
            if (least < Drop) place = Pose{objects[thing].position - Up * least, FromAngles(objects[thing].rotation)};
            continue;
        }
        const int room = plan.RoomAt(objects[thing].position);
        float nearest = 1e9f;
        for (const HeistPropPlacement &furniture : objects) {
            if (!IsSoftFurniture(KindOf(furniture.modelId).recipe) || plan.RoomAt(furniture.position) != room) continue;
            for (const Pose &free : PillowPlaces(furniture)) {
                constexpr float Apart = 0.45f;
                const float far = Distance(free.position, objects[thing].position);
                // Takes the nearest place that has no other pillow within 0.45 m. Pillows earlier
                // in the layout choose first.
                if (far > nearest || std::any_of(taken.begin(), taken.end(),
                                         [&](Vec3 other) { return Distance(other, free.position) < Apart; }))
                    continue;
                nearest = far;
                place = free;
            }
        }
        if (place) taken.push_back(place->position);
    }
    // Replaces whatever place was found before, so these are hidden even if they stand firmly.
    for (std::size_t thing = 0; thing < objects.size(); ++thing)
        if (BelongsLower(objects[thing], plan)) answer[static_cast<int>(thing)] = {};
    std::vector<std::size_t> covered, free;
    for (std::size_t thing = 0; thing < objects.size(); ++thing)
        if (KindOf(objects[thing].modelId).recipe == Recipe::Window)
            (IsCovered(boxes[thing], objects, boxes) ? covered : free).push_back(thing);
    // A covered window stays if an uncovered one is within a metre, as the two then share an
    // opening and would leave half of it bare.
    for (const std::size_t window : covered) {
        constexpr float SameOpening = 1; // metres between the middles of two in it
        if (std::none_of(free.begin(), free.end(), [&](std::size_t other) {
                return Distance(boxes[window].Centre(), boxes[other].Centre()) < SameOpening;
            }))
            answer[static_cast<int>(window)] = {};
    }
    // Comes last and writes only when something sticks out, so other answers are kept.
    for (std::size_t thing = 0; thing < objects.size(); ++thing)
        if (IsKeptShut(KindOf(objects[thing].modelId).recipe))
            if (const std::optional<Pose> inside = BehindTheDoors(objects[thing], objects))
                answer[static_cast<int>(thing)] = inside;
    return answer;
}

}
