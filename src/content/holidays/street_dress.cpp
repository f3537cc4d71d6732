/*
 * Draws holiday decorations for a rectangle of the city into two meshes, one for solid shapes and
 * one for what shines. DressStreet hands the rectangle to a Dresser, which walks through
 * buildings, houses and placed things in that order and lets dice choose what each gets. The
 * drawing functions append to the meshes and then set the texture places of what they added, since
 * the lights take their colour from there. Lamps and snow cannons are returned as mere positions.
 * Pumpkins and webs are drawn by the same functions inside the mansion.
 */
#include "content/holidays/street_dress.h"

#include "content/city/brush.h"
#include "content/city/piece_scenes.h"
#include "core/world_numbers.h"
#include "engine/graphics.h"
#include "world/christmas.h"
#include "world/halloween_decorations.h"

#include <cmath>

namespace content::holidays {

using namespace engine;
using city::Brush, city::BandOf, city::FromYaw, city::LeftOf, city::OnGround, city::Row, city::Thing;

namespace {

constexpr Color Orange{0.95f, 0.46f, 0.10f}, Stalk{0.34f, 0.42f, 0.18f}, Candle{1.9f, 1.25f, 0.35f},
    Sheet{0.93f, 0.94f, 0.97f}, Dark{0.06f, 0.06f, 0.08f}, Stone{0.52f, 0.53f, 0.55f}, Fir{0.16f, 0.38f, 0.24f},
    Snow{0.95f, 0.97f, 1}, Red{0.82f, 0.10f, 0.12f}, Carrot{0.95f, 0.45f, 0.12f}, Golden{1.0f, 0.80f, 0.25f};

// Light bulbs take their colour from the material's picture: five steps side by side, twice, so that they can move on.
constexpr int Steps = 5;
// Share of the picture's width that one colour takes. Moving the picture by this much gives each
// bulb the next colour.
constexpr float Step = 0.029f;

/// What was added since then has no pattern.
void Plain(Mesh &mesh, std::size_t first) {
    // Callers note the number of vertices before they add something and pass it as `first`. This
    // relies on `places` running parallel to `positions`.
    for (std::size_t i = first; i < mesh.places.size(); ++i)
        mesh.places[i] = {0.5f, BandOf(Row::Plain).At(0.5f)};
}

void Ball(Mesh &mesh, Vec3 centre, Vec3 radii, int rings, int sides, Color color) {
    const std::size_t first = mesh.positions.size();
    mesh.AddSphere(centre, radii, rings, sides, color);
    Plain(mesh, first);
}

// Takes any number from zero up, as the remainder picks the colour: 7 becomes 2 and reads the
// picture at 2.5 * 0.029 = 0.0725. The half aims at the middle of a colour, away from its
// neighbours. The vertices are white so as not to tint it.
void Bulb(Mesh &lights, Vec3 at, float size, int step) {
    const std::size_t first = lights.positions.size();
    lights.AddSphere(at, Vec3(size), 2, 4, colors::White);
    for (std::size_t i = first; i < lights.places.size(); ++i)
        lights.places[i] = {(static_cast<float>(step % Steps) + 0.5f) * Step, 0.25f};
}

/// Of one colour that never changes.
void Shine(Mesh &lights, std::size_t first, Color color) {
    // Overwrites both place and colour of everything from `first` on, so it has to come after the
    // drawing. The place lies in the other half of the picture from the bulbs' 0.25, and where the
    // picture is white the vertex colour shows unchanged. Colours may exceed 1 to look brighter.
    for (std::size_t i = first; i < lights.places.size(); ++i) {
        lights.places[i] = {0.9f, 0.75f};
        lights.colors[i] = color;
    }
}

/// Hangs in bows between two points.
void Garland(Mesh &shapes, Mesh &lights, Vec3 from, Vec3 to, int number, bool spooky) {
    constexpr float Bow = 3.2f, Sag = 0.28f, Apart = 0.7f; // metres
    constexpr Color flame{2.0f, 0.75f, 0.12f}, witch{1.1f, 0.35f, 1.9f};
    const float length = Distance(from, to);
    // Whole bulbs, spread evenly: 8 metres give 11 of them, 0.73 apart. At least two are drawn,
    // which also avoids a division by zero on a very short stretch.
    const int bulbs = std::max(2, static_cast<int>(length / Apart));
    Vec3 before = from;
    for (int i = 1; i <= bulbs; ++i) {
        const float part = static_cast<float>(i) / static_cast<float>(bulbs);
        // The sine returns to zero every 3.2 metres, where the garland seems to be fixed, and is
        // deepest halfway between. `abs` makes every bow hang down instead of every second one
        // rising.
        const float bow = std::abs(std::sin(part * length / Bow * Pi));
        const Vec3 at = Lerp(from, to, part) - Up * (Sag * bow);
        const std::size_t first = lights.positions.size();
        Bulb(lights, at - Up * 0.1f, 0.1f, number + i);
        // Replaces the changing colour that Bulb has just set, so the order matters.
        if (spooky) Shine(lights, first, i % 2 ? flame : witch);
        // One piece of cable spans two bulbs, which halves the number of quads. `before` remembers
        // where the last piece ended.
        if (i % 2 == 0) {
            Brush{shapes}.Quad(before, before + Up * 0.025f, at + Up * 0.025f, at, Dark);
            before = at;
        }
    }
}

// `right` must be a unit vector and not upright, as the normal is derived from it and `Up`.
void AddStar(Mesh &lights, Vec3 middle, Vec3 right, float size) {
    const std::size_t first = lights.positions.size();
    // Drawn twice with opposite normals and opposite order of corners, so that it is seen from
    // both sides.
    for (float side : {1.0f, -1.0f}) {
        const Vec3 normal = glm::normalize(glm::cross(right, Up)) * side;
        const int centre = lights.AddVertex(middle, normal, {0, 0}, Golden);
        // Eleven points for ten corners: the last repeats the first and closes the fan. Even ones
        // are the five tips, the first straight up, and odd ones the notches between.
        for (int i = 0; i <= 10; ++i) {
            const float turn = 2 * Pi * static_cast<float>(i) / 10, far = i % 2 == 0 ? size : size * 0.42f;
            lights.AddVertex(
                middle + right * (std::sin(turn) * far) + Up * (std::cos(turn) * far), normal, {0, 0}, Golden);
        }
        for (int i = 1; i <= 10; ++i)
            side > 0 ? lights.AddTriangle(centre, centre + i + 1, centre + i)
                     : lights.AddTriangle(centre, centre + i, centre + i + 1);
    }
    Shine(lights, first, {1.6f, 1.25f, 0.4f});
}

void AddTombstone(Mesh &shapes, Vec3 foot, float yaw, float size) {
    const Vec2 front = FromYaw(yaw), right = LeftOf(front);
    Brush brush{shapes};
    // Starts 0.1 below the foot, so that no gap shows on uneven ground. The ball that follows has
    // the same half width and rounds off the top.
    brush.Box({{foot.x, foot.z}, right, Vec2(0.34f, 0.08f) * size}, foot.y - 0.1f, foot.y + 0.62f * size, Stone);
    Ball(shapes, foot + Up * (0.62f * size), {0.34f * size, 0.26f * size, 0.34f * size}, 4, 6, Stone);
}

// Christmas

constexpr float Snowed = 0.3f; // twigs keep little of it, and so does what hangs under a canopy

// Three stacked cones with bulbs, and a star on top. All measures grow with `size`; the star sits
// at 2.38 times it, so the tree in the square, at 3.6, is about 8.6 metres high.
void AddChristmasTree(Mesh &shapes, Mesh &lights, Vec3 foot, float size, int number) {
    Brush brush{shapes};
    brush.Post(foot, 0.35f * size, 0.09f * size, 5, {0.42f, 0.31f, 0.24f});
    for (int layer = 0; layer < 3; ++layer) {
        const float part = static_cast<float>(layer);
        // Cones begin at 0.3, 0.85 and 1.4 times the size and are 0.85 high, so each reaches 0.3
        // into the next and hides the trunk.
        const Vec3 low = foot + Up * ((0.3f + 0.55f * part) * size);
        const float wide = (0.72f - 0.19f * part) * size;
        brush.Post(low, 0.85f * size, wide, 7, Fir.WithAlpha(Snowed), 0.01f);
        // A big tree gets four rows with three times as many bulbs in each: 84, 60 and 36 on its
        // layers, 180 in all. A small one makes do with 7, 5 and 3.
        const int rows = size > 2 ? 4 : 1, bulbs = (7 - 2 * layer) * (size > 2 ? 3 : 1);
        for (int i = 0; i < bulbs * rows; ++i) {
            // Whole division gives the row, so this is 0, 0.2, 0.4 or 0.6.
            const float high = 0.2f * static_cast<float>(i / bulbs); // share of the layer
            // Rows and layers are shifted against each other, so that the bulbs don't stand in
            // upright lines.
            const float turn = 2 * Pi * (static_cast<float>(i) / static_cast<float>(bulbs) + 0.13f * part + high);
            // The radius shrinks as the bulb climbs, which keeps it near the slanting side of the
            // cone.
            const Vec3 out(std::cos(turn) * wide * (0.96f - high), 0.08f * wide + 0.85f * size * high,
                std::sin(turn) * wide * (0.96f - high));
            Bulb(lights, low + out, 0.03f * size + 0.03f, number + i);
        }
    }
    AddStar(lights, foot + Up * (2.38f * size), Right, 0.17f * size);
}

void AddSnowman(Mesh &shapes, Vec3 foot, float yaw) {
    const Vec2 way = FromYaw(yaw);
    const Vec3 front = OnGround(way, 0), right = OnGround(-LeftOf(way), 0);
    // The lowest ball has its middle at 0.38 with a radius of 0.46, so it sinks 0.08 into the
    // ground and looks heavy.
    Ball(shapes, foot + Up * 0.38f, Vec3(0.46f), 5, 8, Snow);
    Ball(shapes, foot + Up * 0.98f, Vec3(0.33f), 5, 8, Snow);
    const Vec3 head = foot + Up * 1.44f;
    Ball(shapes, head, Vec3(0.23f), 5, 8, Snow);
    for (float side : {-0.08f, 0.08f})
        Ball(shapes, head + front * 0.2f + right * side + Up * 0.06f, Vec3(0.03f), 2, 4, Dark);
    // Only Ball makes its shape plain by itself. The nose is a cylinder, so that has to be done
    // here.
    const std::size_t nose = shapes.positions.size();
    shapes.AddCylinder(head + front * 0.2f, head + front * 0.46f, 0.04f, 0.005f, 5, Carrot);
    Plain(shapes, nose);
    Brush brush{shapes};
    brush.Post(head + Up * 0.15f, 0.04f, 0.26f, 7, Dark);
    brush.Post(head + Up * 0.18f, 0.28f, 0.16f, 7, Dark);
    // A little wider than the hat's 0.16, or the band would be hidden inside it.
    brush.Post(head + Up * 0.2f, 0.06f, 0.168f, 7, Red);
    Ball(shapes, foot + Up * 1.24f, {0.27f, 0.07f, 0.27f}, 2, 7, Red); // scarf
}

void AddCandyCane(Mesh &shapes, Vec3 foot, float yaw) {
    const Vec3 right = OnGround(LeftOf(FromYaw(yaw)), 0);
    const std::size_t first = shapes.positions.size();
    Vec3 before = foot;
    for (int i = 1; i <= 12; ++i) {
        // The first 7 steps rise straight to 0.98, the other 5 follow a half circle of radius
        // 0.17. Step 12 has a full half turn and ends at the same height, 0.34 to the side.
        const float turn = std::max(0.0f, static_cast<float>(i - 7)) / 5 * Pi;
        const Vec3 at = i <= 7 ? foot + Up * (0.14f * static_cast<float>(i))
                               : foot + Up * (0.98f + 0.17f * std::sin(turn)) + right * (0.17f * (1 - std::cos(turn)));
        shapes.AddCylinder(before, at, 0.045f, 0.045f, 5, i % 2 ? Red : Snow);
        before = at;
    }
    Plain(shapes, first);
}

void AddWreath(Mesh &shapes, Vec3 middle, Vec3 right) {
    const std::size_t first = shapes.positions.size();
    constexpr int Twigs = 11;
    for (int i = 0; i < Twigs; ++i) {
        const float turn = 2 * Pi * static_cast<float>(i) / Twigs;
        // Twigs are about 0.12 apart with a radius of 0.09, so they overlap into a closed ring in
        // the plane of `right` and `Up`.
        const Vec3 at = middle + right * (std::cos(turn) * 0.22f) + Up * (std::sin(turn) * 0.22f);
        shapes.AddSphere(at, Vec3(0.09f), 3, 6, (i % 2 ? Fir : Color{0.2f, 0.46f, 0.27f}).WithAlpha(Snowed));
    }
    shapes.AddSphere(middle - Up * 0.25f, {0.1f, 0.08f, 0.1f}, 3, 6, Red.WithAlpha(Snowed));
    Plain(shapes, first);
}

/// Dresses what stands between two corners.
class Dresser {
public:
    // The dice are seeded from the lower corner, so the same rectangle is dressed alike each time
    // it is made. Adding 1e6 keeps the sum positive before the cast, because a negative float has
    // no defined unsigned value: a corner at {-200, -300} gives 959300. Any additional throw
    // changes those that follow it.
    Dresser(Holiday holiday, Vec2 low, Vec2 high)
        : spooky(holiday == Holiday::Halloween), low(low), high(high),
          dice(static_cast<std::uint64_t>(low.x * 7 + low.y * 131 + 1e6f)) {
        dress.shapes = std::make_shared<Mesh>();
        dress.lights = std::make_shared<Mesh>();
    }

    void Dress(const city::City &city) {
        // A building counts for the rectangle that holds its centre, even if it reaches beyond.
        // Those without a front or without parts are passed over.
        for (const city::Building &building : city.buildings)
            if (Holds(building.area.centre) && building.front && !building.parts.empty()) DressFront(building);
        // Each house needs at least one part, as the first one is read without asking. Doors at
        // 5.2 or higher stay bare.
        for (const city::House &house : city.houses)
            if (Holds(house.parts.front().area.centre))
                for (const city::Spot &door : house.doors)
                    if (door.position.y < 5.2f) DressDoor(door, house.number == game::Mansion);
        for (const city::PlacedThing &thing : city.things)
            if (Holds({thing.position.x, thing.position.z})) DressThing(thing);
        // Just one of several adjoining rectangles holds the tree, so the square is dressed once.
        if (!spooky && Holds(city::ChristmasTree)) DressSquare();
    }

    holidays::Dress dress;

private:
    /// A large tree between two snow cannons.
    void DressSquare() {
        const Vec3 middle = OnGround(city::ChristmasTree, city::GroundHeight);
        AddChristmasTree(*dress.shapes, *dress.lights, middle, 3.6f, 0);
        // Cannons have moving parts and particles, which a mesh cannot hold, so only their places
        // are noted for AddSnowCannon.
        dress.cannons = {middle + Vec3(-9, 0, -6), middle + Vec3(9, 0, -6)};
        Lamp(middle + Vec3(0, 2, -3));
    }

    // The lower edges belong to the rectangle and the upper ones don't. Something on the border of
    // two neighbours is thus dressed once and not twice.
    bool Holds(Vec2 at) const { return at.x >= low.x && at.x < high.x && at.y >= low.y && at.y < high.y; }
    void Lamp(Vec3 at) {
        // Further lamps are dropped silently. As buildings come before houses, theirs take the
        // places first.
        if (dress.lamps.size() < 6) dress.lamps.push_back(at);
    }

    /// Lights along the shop fronts, and something beside the door.
    void DressFront(const city::Building &building) {
        const city::Footprint &area = building.area;
        // The front is at negative y in the building's own coordinates, so this lies 12
        // centimetres before the wall.
        const float forward = -area.half.y - 0.12f, high = city::GroundHeight + 3.55f;
        // Fronts of 6 metres or less get no garland, and three in ten of the wider ones go
        // without.
        if (area.half.x > 3 && dice.Chance(70))
            Garland(*dress.shapes, *dress.lights, OnGround(area.At(-area.half.x + 0.3f, forward), high),
                OnGround(area.At(area.half.x - 0.3f, forward), high), dice.Below(Steps), spooky);
        const float outwards = city::YawTowards(-area.Back());
        // Counts sideways from the door, not from the middle of the house.
        const auto beside = [&](float across) {
            return OnGround(area.At(building.door + across, -area.half.y - 0.5f), city::GroundHeight + 0.05f);
        };
        if (spooky) {
            if (!dice.Chance(55)) return;
            AddPumpkin(
                *dress.shapes, *dress.lights, beside(-1.15f), outwards + dice.Real(-25, 25), dice.Real(0.8f, 1.3f));
            if (dice.Chance(50))
                AddPumpkin(
                    *dress.shapes, *dress.lights, beside(1.2f), outwards + dice.Real(-25, 25), dice.Real(0.6f, 1));
            Lamp(beside(0) + Up * 0.6f);
        } else if (dice.Chance(45)) {
            // Stands on either side with equal chance, leaving the door itself free.
            AddChristmasTree(*dress.shapes, *dress.lights, beside(dice.Chance(50) ? -1.35f : 1.35f),
                dice.Real(0.75f, 1.0f), dice.Below(Steps));
        }
    }

    void DressDoor(const city::Spot &door, bool mansion) {
        const Vec2 out = FromYaw(door.yaw), right = -LeftOf(out);
        const Vec2 middle{door.position.x, door.position.z};
        // Measures from the door: to its right, outwards and up from its threshold.
        const auto at = [&](float across, float forward, float up) {
            return OnGround(middle + right * across + out * forward, door.position.y + up);
        };
        const auto beside = [&](float side) { // on the ground where steps lead up to the door
            // A door more than 0.2 above the ground is taken to have steps. Things then stand on
            // the street and further apart, 1.3 instead of 0.95 to each side, or they would float
            // or sit in the steps. The mansion is exempt.
            const bool steps = !mansion && door.position.y > city::GroundHeight + 0.2f;
            return steps ? OnGround(middle + right * (side * 1.3f) + out * 0.45f, city::GroundHeight)
                         : at(side * 0.95f, 0.45f, 0);
        };
        if (spooky) {
            for (float side : {-1.0f, 1.0f})
                AddPumpkin(*dress.shapes, *dress.lights, beside(side), door.yaw + dice.Real(-20, 20),
                    dice.Real(0.8f, mansion ? 1.7f : 1.2f));
            // Starts in the upper corner of the frame and fills a quarter circle of 0.9 metres.
            AddWeb(*dress.shapes, at(-0.75f, 0.08f, 2.3f), OnGround(right, 0) * 0.9f, Up * -0.9f);
            Lamp(at(0, 0.8f, 0.6f));
            // Height and a direction close to west single out the front door among the mansion's
            // doors.
            if (mansion && door.position.y < 3.6f && out.x < -0.9f) // along the way to the front door
                for (int i = 1; i < 5; ++i)
                    for (float side : {-1.9f, 1.9f}) {
                        // Four rows at 3.4, 6.2, 9 and 11.8 metres from the door. Each pumpkin
                        // asks the city for the height of its own place, since the ground need not
                        // be level with the door.
                        const Vec2 place = middle + right * side + out * (0.6f + 2.8f * static_cast<float>(i));
                        AddPumpkin(*dress.shapes, *dress.lights, OnGround(place, city::TheCity().HeightAt(place)),
                            door.yaw + dice.Real(-20, 20), dice.Real(0.9f, 1.6f));
                        // Stands outside the pumpkins, 1.9 * 2.2 = 4.18 to each side.
                        AddTombstone(*dress.shapes, at(side * 2.2f, 1.4f + 2.8f * static_cast<float>(i), -0.1f),
                            door.yaw, dice.Real(0.8f, 1.3f));
                    }
            // Other houses may get two stones to the right of the door, 1.1 metres apart. The
            // throw comes last, so doors that don't qualify use none.
            if (door.position.y < 4 && !mansion && dice.Chance(45))
                for (int i = 0; i < 2; ++i)
                    AddTombstone(*dress.shapes,
                        OnGround(middle + right * (2.4f + 1.1f * static_cast<float>(i)) + out * dice.Real(1.5f, 3),
                            city::GroundHeight),
                        door.yaw + dice.Real(-14, 14), dice.Real(0.8f, 1.25f));
        } else {
            AddWreath(*dress.shapes, at(0, 0.1f, 1.6f), OnGround(right, 0));
            for (float side : {-1.0f, 1.0f})
                AddCandyCane(*dress.shapes, beside(side), door.yaw);
            constexpr float Wide = 0.7f, Low = 0.35f, Top = 2.25f, Apart = 0.3f; // metres, round the frame
            const int first = dice.Below(Steps);
            // `way` is the distance along the frame: 1.9 up one side, 1.4 across the top and 1.9
            // down the other, 5.2 in all.
            for (float way = 0; way <= 2 * (Top - Low + Wide); way += Apart) {
                // Clamping turns the distance into a corner-shaped path. At 0.6 the bulb is at
                // {-0.7, 0.95}, at 2.6 in the middle of the top at {0, 2.25}, and at 4.5 on the
                // way down at {0.7, 1.05}.
                const float across = Clamp(way - (Top - Low) - Wide, -Wide, Wide),
                            up = Low + std::min({way, Top - Low, 2 * (Top - Low + Wide) - way});
                Bulb(*dress.lights, at(across, 0.12f, up), 0.045f, first + static_cast<int>(way / Apart));
            }
            if (door.position.y < 4 && dice.Chance(50))
                AddSnowman(*dress.shapes, OnGround(middle + right * -2.6f + out * 2.2f, city::GroundHeight),
                    door.yaw + dice.Real(-30, 30));
        }
    }

    void DressThing(const city::PlacedThing &thing) {
        const Vec3 foot = thing.position;
        switch (thing.thing) {
        case Thing::LampA:
        case Thing::LampB:
        case Thing::LampC: {
            // Height at which the star hangs, which depends on the kind of lamp.
            const float top = thing.thing == Thing::LampA ? 5.2f : thing.thing == Thing::LampB ? 2.7f : 3.5f;
            if (!spooky) {
                // Set 0.12 before the post so that it doesn't cut through the star. At Christmas
                // no dice are thrown here: each lamp has one.
                AddStar(*dress.lights, foot + Up * top + OnGround(FromYaw(thing.yaw), 0) * 0.12f,
                    OnGround(LeftOf(FromYaw(thing.yaw)), 0), 0.42f);
            } else if (dice.Chance(40)) {
                AddPumpkin(*dress.shapes, *dress.lights, foot + OnGround(FromYaw(thing.yaw + 90), 0) * 0.45f,
                    thing.yaw + dice.Real(0, 360), dice.Real(0.7f, 1.2f));
            }
            break;
        }
        case Thing::Tree:
            // The distance from the trunk and the height grow with the tree, but the ghost keeps
            // its size.
            if (spooky && dice.Chance(30))
                AddBedsheetGhost(*dress.shapes,
                    foot + Up * (2.6f * thing.size) + OnGround(FromYaw(thing.yaw + 60), 0) * (1.5f * thing.size),
                    thing.yaw, 1);
            break;
        case Thing::Pine:
            if (!spooky && dice.Chance(50)) {
                for (int i = 0; i < 14; ++i) {
                    // A spiral: 2.4 radians, about 137.5 degrees, from one bulb to the next spread
                    // them without lining up. Bulb 7 is halfway, 4.1 up and 1.175 from the trunk
                    // at size 1.
                    const float turn = 2.4f * static_cast<float>(i), part = static_cast<float>(i) / 14;
                    Bulb(*dress.lights,
                        foot + Vec3(std::cos(turn), 0, std::sin(turn)) * ((1.95f - 1.55f * part) * thing.size) +
                            Up * ((1.5f + 5.2f * part) * thing.size),
                        0.1f, i);
                }
                AddStar(*dress.lights, foot + Up * (7.9f * thing.size), Right, 0.4f);
            }
            break;
        default:
            break;
        }
    }

    bool spooky;
    Vec2 low, high;
    city::Dice dice;
};

}

// Halloween wins should both answer yes.
Holiday Today() {
    return game::IsHalloween() ? Holiday::Halloween : game::IsChristmas() ? Holiday::Christmas : Holiday::None;
}

Dress DressStreet(const city::City &city, Vec2 low, Vec2 high, Holiday holiday) {
    // Without a holiday no mesh is made, so callers must be ready for an empty answer.
    if (holiday == Holiday::None) return {};
    Dresser dresser(holiday, low, high);
    dresser.Dress(city);
    // A member of a local object is copied unless it is moved explicitly.
    return std::move(dresser.dress);
}

std::shared_ptr<Material> LightsMaterial() {
    // Made once and shared by whoever asks, which lets a change of the material reach all lights
    // together. It is never freed.
    static const auto &material = *new auto([] {
        constexpr int Width = 1024, Height = 4;
        constexpr Color steps[Steps]{
            {1, 0.20f, 0.16f}, {1, 0.78f, 0.25f}, {0.25f, 0.95f, 0.35f}, {0.3f, 0.6f, 1}, {0.95f, 0.4f, 1}};
        auto picture = std::make_shared<Texture>(Width, Height, std::vector<std::uint8_t>(), false, true);
        for (int x = 0; x < Width; ++x)
            for (int y = 0; y < Height; ++y) {
                const float at = static_cast<float>(x) / Width;
                // One half stays white for what has a colour of its own. In the other the five
                // colours repeat over the whole width: column 100 is at 0.098, which makes step 3,
                // the blue.
                picture->SetPixel(x, y, y < Height / 2 ? colors::White : steps[static_cast<int>(at / Step) % Steps]);
            }
        picture->smallerForms = 0;
        return std::make_shared<Material>(Material::Kind::Unlit, colors::White, picture);
    }());
    return material;
}

/// A carved face with a candle behind it.
void AddPumpkin(Mesh &shapes, Mesh &lights, Vec3 foot, float yaw, float size) {
    const float wide = 0.27f * size, tall = 0.21f * size;
    const Vec2 way = FromYaw(yaw);
    // The middle is lifted by the half height, so that the pumpkin stands on `foot`.
    const Vec3 front = OnGround(way, 0), right = OnGround(-LeftOf(way), 0), middle = foot + Up * tall;
    // Four ribs with a ball at each end make eight around, 45 degrees apart. Opposite balls share
    // a colour, and neighbours differ.
    for (int rib = 0; rib < 4; ++rib) {
        const float turn = Pi * static_cast<float>(rib) / 4;
        const Vec3 aside = (front * std::cos(turn) + right * std::sin(turn)) * (wide * 0.28f);
        for (float side : {1.0f, -1.0f})
            Ball(shapes, middle + aside * side, {wide * 0.78f, tall, wide * 0.78f}, 3, 6,
                rib % 2 ? Orange : Color{0.88f, 0.40f, 0.08f});
    }
    Brush{shapes}.Post(middle + Up * (tall * 0.9f), 0.1f * size, 0.035f * size, 4, Stalk);
    const std::size_t first = lights.positions.size();
    const Vec3 face = middle + front * (wide * 1.03f);
    // Corners are given in shares of the pumpkin's width and height. The square of x bends the
    // face backwards at its sides to follow the round body: at 0.56 by about 0.11 of the width.
    const auto cut = [&](Vec2 a, Vec2 b, Vec2 c) {
        const auto at = [&](Vec2 p) {
            return face + right * (p.x * wide) + Up * (p.y * tall) - front * (0.35f * wide * p.x * p.x);
        };
        const int corner = lights.AddVertex(at(a), front);
        lights.AddVertex(at(b), front);
        lights.AddVertex(at(c), front);
        // Both orders of the corners are drawn, so the cut shows from either side.
        lights.AddTriangle(corner, corner + 1, corner + 2);
        lights.AddTriangle(corner, corner + 2, corner + 1);
    };
    for (float side : {-1.0f, 1.0f})
        cut({0.2f * side, 0.18f}, {0.38f * side, 0.55f}, {0.56f * side, 0.18f});
    cut({-0.08f, 0.02f}, {0, 0.2f}, {0.08f, 0.02f});
    // Four teeth of 0.26 side by side, from -0.52 to 0.52, with their points down.
    for (int tooth = 0; tooth < 4; ++tooth) {
        const float x = -0.52f + 0.26f * static_cast<float>(tooth);
        cut({x, -0.18f}, {x + 0.26f, -0.18f}, {x + 0.13f, -0.5f});
    }
    // The cuts were added without colour or place, so this has to follow them.
    Shine(lights, first, Candle);
}

/// Threads from a corner, and arcs between them.
void AddWeb(Mesh &shapes, Vec3 corner, Vec3 across, Vec3 down) {
    // `across` and `down` give both direction and length, so a web can be wider than it is high.
    const std::size_t first = shapes.positions.size();
    const auto thread = [&](Vec3 a, Vec3 b) { shapes.AddCylinder(a, b, 0.006f, 0.006f, 3, Sheet, 0, false); };
    constexpr int Rays = 5;
    const auto ray = [&](int i, float part) {
        // A quarter turn in four steps: ray 0 runs along `across`, ray 2 lies between the two, and
        // ray 4 runs along `down`.
        const float turn = Pi / 2 * static_cast<float>(i) / (Rays - 1);
        return corner + (across * std::cos(turn) + down * std::sin(turn)) * part;
    };
    for (int i = 0; i < Rays; ++i) {
        thread(corner, ray(i, 1));
        // Straight threads join a ray to the one before it, which is why the first has none.
        for (float part : {0.35f, 0.62f, 0.9f})
            if (i > 0) thread(ray(i - 1, part), ray(i, part));
    }
    Plain(shapes, first);
}

void AddBedsheetGhost(Mesh &shapes, Vec3 top, float yaw, float size) {
    const Vec2 way = FromYaw(yaw);
    const Vec3 front = OnGround(way, 0), right = OnGround(-LeftOf(way), 0);
    Ball(shapes, top, Vec3(0.2f * size), 4, 7, Sheet);
    // The sheet ends 0.03 above the middle of the head, so that the two overlap without a gap.
    Brush{shapes}.Post(top - Up * (0.95f * size), 0.98f * size, 0.42f * size, 7, Sheet, 0.17f * size);
    for (float side : {-0.07f, 0.07f})
        Ball(shapes, top + front * (0.185f * size) + right * (side * size) + Up * 0.02f,
            Vec3(0.04f, 0.055f, 0.04f) * size, 2, 5, Dark);
    // The thread it hangs by keeps its length of 1.2 whatever the size.
    Brush{shapes}.Post(top + Up * (0.15f * size), 1.2f, 0.008f, 3, Dark);
}

void AddSnowCannon(SceneObject &parent, Vec3 foot, float yaw) {
    constexpr Color yellow{0.95f, 0.72f, 0.12f}, steel{0.55f, 0.58f, 0.61f};
    SceneObject &cannon = parent.AddChild("Snow cannon");
    cannon.SetPose(foot, FromAngles(0, yaw, 0));
    const auto show = [](SceneObject &object, std::shared_ptr<Mesh> mesh) {
        // The whole mesh is plain, hence the zero.
        Plain(*mesh, 0);
        object.Add<MeshRenderer>([&](MeshRenderer &renderer) {
            renderer.mesh = std::move(mesh);
            renderer.materials = {city::CityMaterial()};
        });
    };
    auto body = std::make_shared<Mesh>();
    for (float side : {-0.45f, 0.45f})
        body->AddCylinder({side, 0, 0.2f}, {side * 0.6f, 1.25f, 0}, 0.05f, 0.05f, 5, steel);
    body->AddCylinder({0, 0, -0.6f}, {0, 1.2f, -0.1f}, 0.05f, 0.05f, 5, steel);
    body->AddCylinder({0, 1.3f, -0.45f}, {0, 1.65f, 0.55f}, 0.42f, 0.5f, 12, yellow, 0, false);
    // Goes from the mouth backwards with radii 0.02 smaller, which gives the barrel a wall to look
    // at through its open end.
    body->AddCylinder({0, 1.65f, 0.55f}, {0, 1.3f, -0.45f}, 0.48f, 0.40f, 12, steel, 0, false); // from inside
    show(cannon, body);
    // The barrel rises 0.35 over a length of 1, which is about 19 degrees. The quarter turn then
    // lays the propeller's x along the barrel, and its place is on the barrel's middle line.
    SceneObject &propeller = cannon.AddChild("Propeller", {0, 1.42f, -0.1f}, FromAngles(-19, 90, 0)); // about its x
    auto blades = std::make_shared<Mesh>();
    // Blades reach from 0.02 to 0.38 from the hub, just inside the narrow end of 0.40.
    for (int blade = 0; blade < 3; ++blade)
        blades->AddBox(FromAngles(120.0f * static_cast<float>(blade), 0, 0) * Vec3(0, 0.2f, 0), {0.03f, 0.36f, 0.12f},
            Dark, 0, FromAngles(120.0f * static_cast<float>(blade), 0, 0));
    show(propeller, blades);
    cannon.Add<game::SnowCannon>().propeller = propeller;

    // Begins just beyond the mouth and points more steeply than the barrel, so that the snow flies
    // in an arc.
    SceneObject &jet = cannon.AddChild("Jet", {0, 1.65f, 0.6f}, FromAngles(-28, 0, 0));
    jet.Add<Particles>([](Particles &snow) {
        // Shared by all cannons, since it is made at the first one and kept.
        static const auto &flakes =
            *new auto(std::make_shared<Material>(Material::Kind::Transparent, Snow.WithAlpha(0.8f)));
        snow.material = flakes;
        snow.rate = 60;
        snow.most = 200;
        snow.spread = 9;
        snow.startRadius = 0.3f;
        snow.speedLow = 7, snow.speedHigh = 10;
        snow.lifeLow = 1.6f, snow.lifeHigh = 2.4f;
        snow.sizeLow = 0.04f, snow.sizeHigh = 0.09f;
        snow.gravity = 0.35f;
        snow.drag = 0.5f;
    });
}

}
