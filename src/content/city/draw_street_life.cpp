/*
 * Builds the triangles for small street furniture, such as café tables, crates, bicycles and
 * stalls, and for the strings of flags between houses. DrawStreetLife picks a function by the kind
 * of thing; what varies comes from the thing's variant, directly or through dice seeded with it,
 * so equal variants look alike. Those functions place their parts through the Model, as distances
 * across, up and forward from its foot. DrawBunting starts from the whole city instead and fills a
 * Mesh through its own Brush. Rod and HasParasol also serve the code that draws other things and
 * their shade.
 */
#include "content/city/model.h"
#include "content/city/quarters.h"

#include <algorithm>
#include <array>
#include <cmath>

/// What shops, cafés and market women put before their doors.
namespace content::city {

namespace {

constexpr Color clay{0.74f, 0.44f, 0.32f}, cream{0.95f, 0.93f, 0.87f}, leaf{0.34f, 0.55f, 0.27f};
constexpr std::array<Color, 4> cloths{
    {{0.80f, 0.27f, 0.22f}, {0.20f, 0.47f, 0.42f}, {0.93f, 0.70f, 0.28f}, {0.25f, 0.41f, 0.64f}}};
constexpr std::array<Color, 5> fruit{{{0.90f, 0.30f, 0.20f}, {0.96f, 0.62f, 0.18f}, {0.95f, 0.84f, 0.32f},
    {0.50f, 0.70f, 0.26f}, {0.52f, 0.28f, 0.50f}}};

void DrawTub(Model &model, Dice &dice) {
    constexpr std::array<Color, 4> blossoms{
        {{0.95f, 0.40f, 0.46f}, {0.98f, 0.82f, 0.30f}, {0.96f, 0.94f, 0.96f}, {0.70f, 0.46f, 0.84f}}};
    model.brush.Post(model.foot, 0.46f, 0.27f, 7, clay, 0.36f, false);
    model.brush.Post(model.foot + Vec3(0, 0.46f, 0), 0.07f, 0.39f, 7, Shade(clay, 1.12f), 0.39f);
    DrawClump(model.brush.mesh, model.foot + Vec3(0, 0.70f, 0), {0.40f, 0.30f, 0.40f}, leaf, dice.Below(999));
    const Color blossom = dice.Pick(blossoms);
    // Seven steps of 51.4 degrees make one turn. Odd blossoms sit wide and low (0.30 out, 0.82
    // up), even ones close and high (0.19 out, 0.93 up), which follows the round clump.
    for (int i = 0; i < 7; i++) {
        const Vec2 out = FromYaw(51.4f * static_cast<float>(i)) * (i % 2 ? 0.30f : 0.19f);
        const Vec3 at = model.foot + OnGround(out, i % 2 ? 0.82f : 0.93f);
        model.brush.Post(at, 0.09f, 0.075f, 3, Shade(blossom, i % 3 ? 1 : 0.86f), 0.01f);
    }
}

void DrawChair(Model &model, float across, Color color) {
    // The back goes on the side away from the table: a chair at 0.66 has it at 0.85, one at -0.66
    // at -0.85. So both chairs face the middle.
    const float back = across > 0 ? 0.19f : -0.19f;
    for (const float side : {-0.17f, 0.17f}) {
        model.Rod(model.At(across - 0.15f, 0, side), model.At(across - 0.15f, 0.45f, side), 0.018f, IronTone);
        model.Rod(model.At(across + 0.15f, 0, side), model.At(across + 0.15f, 0.45f, side), 0.018f, IronTone);
    }
    model.Box(across, 0.44f, 0, 0.40f, 0.04f, 0.40f, color, true);
    model.Box(across + back, 0.60f, 0, 0.035f, 0.27f, 0.38f, color, true);
    for (const float side : {-0.15f, 0.15f})
        model.Rod(model.At(across + back, 0.45f, side), model.At(across + back, 0.62f, side), 0.015f, IronTone);
}

void DrawCafeTable(Model &model, const PlacedThing &thing) {
    // The variant holds two choices: its remainder by CafeKinds decides about the parasol in
    // HasParasol, its quotient picks the cloth, so neither ties down the other. It must not be
    // negative, or the cast would make a huge index.
    const Color cloth = cloths[static_cast<std::size_t>(thing.variant / CafeKinds % 4)];
    model.brush.Post(model.foot, 0.03f, 0.20f, 6, IronTone, 0.18f);
    model.brush.Post(model.foot, 0.72f, 0.03f, 4, IronTone, 0.03f, false);
    model.brush.Post(model.foot + Vec3(0, 0.70f, 0), 0.035f, 0.37f, 10, cream, 0.37f);
    model.brush.Post(model.At(0.12f, 0.735f, 0.08f), 0.08f, 0.035f, 5, {0.98f, 0.98f, 0.98f}, 0.045f); // a cup
    for (const float side : {-0.66f, 0.66f})
        DrawChair(model, side, Shade(cloth, 0.9f));
    if (!HasParasol(thing)) return;
    constexpr int sides = 8;
    constexpr float radius = 1.32f, low = 2.12f, high = 2.62f;
    model.brush.Post(model.foot, high, 0.025f, 4, cream, 0.025f, false);
    const Vec3 top = model.foot + Vec3(0, high, 0);
    for (int i = 0; i < sides; i++) {
        const auto rim = [&](int corner, float up) {
            return model.foot + OnGround(FromYaw(45.0f * static_cast<float>(corner)) * radius, up);
        };
        const Color tone = i % 2 ? cloth : cream;
        model.brush.Triangle(top, rim(i, low), rim(i + 1, low), tone);
        // The same panel with its corners in reverse order, so that it also shows from below, in a
        // darker tone.
        model.brush.Triangle(top, rim(i + 1, low), rim(i, low), Shade(tone, 0.7f));
        model.Sheet(rim(i + 1, low - 0.13f), rim(i + 1, low), rim(i, low), rim(i, low - 0.13f), Shade(tone, 0.93f));
    }
}

/// A crate that leans towards the street, heaped with one kind of fruit.
void DrawCrate(Model &model, float across, float up, float forward, Color heap) {
    constexpr float half = 0.25f, deep = 0.19f, tall = 0.17f, lean = 0.12f;
    constexpr Color wood{0.76f, 0.60f, 0.41f};
    // Takes across, forward and up, in that order. Points with z at or below 0 are raised by the
    // full lean, so the rim falls from 0.29 at the back to 0.17 in front. The lift is a step, not
    // a slope: points between the edges have to correct for it.
    const auto at = [&](float x, float z, float y) {
        return model.At(across + x, up + y + (z > 0 ? 0 : lean), forward + z);
    };
    const Vec2 corners[]{{-half, -deep}, {half, -deep}, {half, deep}, {-half, deep}};
    for (int i = 0; i < 4; i++) {
        const Vec2 a = corners[i], b = corners[(i + 1) % 4];
        model.brush.Quad(at(a.x, a.y, 0), at(a.x, a.y, tall), at(b.x, b.y, tall), at(b.x, b.y, 0), wood);
    }
    // A z just above 0 avoids the lift, and half the lean is added by hand: 0.17 + 0.06 + 0.08 =
    // 0.31, which is 0.08 over the mean height of the rim.
    const Vec3 middle = at(0, 0.001f, tall + lean / 2 + 0.08f);
    for (int i = 0; i < 4; i++) {
        const Vec2 a = corners[i] * 0.94f, b = corners[(i + 1) % 4] * 0.94f;
        model.brush.Triangle(
            middle, at(b.x, b.y, tall - 0.02f), at(a.x, a.y, tall - 0.02f), Shade(heap, i % 2 ? 0.92f : 1.05f));
    }
    // On an even slope the lift would be about 0.035 at z = 0.08 and 0.085 at z = -0.08. Adding
    // 0.036 in front, and taking 0.036 from the 0.12 behind, comes close to both, so the fruits
    // lie on the heap.
    for (const Vec2 spot : {Vec2(-0.12f, 0.07f), Vec2(0.10f, 0.09f), Vec2(0.13f, -0.07f), Vec2(-0.09f, -0.08f)})
        model.brush.Post(at(spot.x, spot.y, tall - 0.01f + (spot.y > 0 ? lean * 0.3f : -lean * 0.3f)), 0.10f, 0.06f, 4,
            Shade(heap, 1.12f), 0.025f);
}

void DrawCrates(Model &model, Dice &dice) {
    constexpr Color wood{0.52f, 0.38f, 0.27f};
    for (const float side : {-0.72f, 0.72f})
        model.Box(side, 0, -0.05f, 0.06f, 0.50f, 0.55f, wood);
    model.Box(0, 0.32f, 0.10f, 1.5f, 0.04f, 0.40f, wood, true);
    model.Box(0, 0.62f, -0.28f, 1.5f, 0.04f, 0.40f, wood, true);
    model.Box(0, 0, -0.46f, 1.5f, 0.62f, 0.03f, wood);
    // The upper row runs three kinds ahead of the lower, so no fruit stands above itself and all
    // five appear. With first = 4 the lower row shows 4, 0, 1 and the upper 2, 3, 4.
    const int first = dice.Below(5);
    for (int i = 0; i < 3; i++) {
        const float across = 0.5f * static_cast<float>(i - 1);
        DrawCrate(model, across, 0.36f, 0.12f, fruit[static_cast<std::size_t>((first + i) % 5)]);
        DrawCrate(model, across, 0.66f, -0.27f, fruit[static_cast<std::size_t>((first + i + 3) % 5)]);
    }
}

void DrawBoard(Model &model, Dice &dice) {
    constexpr Color wood{0.55f, 0.38f, 0.26f}, slate{0.17f, 0.20f, 0.20f}, chalk{0.88f, 0.88f, 0.84f};
    for (const float side : {1.0f, -1.0f}) { // two leaves that lean on each other
        // A leaf stands 0.24 from the middle at its foot and reaches 0 at 1.02, where the two
        // meet. far moves a layer outwards, so that slate and writing lie before the wood and not
        // in its plane. side turns both axes, which is a half turn and not a mirror image, so the
        // corners keep their order.
        const auto at = [&](float across, float up, float far) {
            return model.At(-across * side, up, side * (0.24f * (1 - up / 1.02f) + far));
        };
        const auto sheet = [&](float left, float right, float low, float high, float far, Color color) {
            model.brush.Quad(at(left, low, far), at(left, high, far), at(right, high, far), at(right, low, far), color);
        };
        model.Sheet(at(-0.30f, 0, 0), at(-0.30f, 1.02f, 0), at(0.30f, 1.02f, 0), at(0.30f, 0, 0), wood);
        sheet(-0.25f, 0.25f, 0.14f, 0.97f, 0.012f, slate);
        for (int line = 0; line < 5; line++) {
            const float half = dice.Real(0.08f, 0.2f), up = 0.86f - 0.14f * static_cast<float>(line);
            sheet(-half, half, up - (line ? 0.03f : 0.07f), up, 0.02f, line ? chalk : Color{0.98f, 0.78f, 0.36f});
        }
    }
}

void DrawWheel(Model &model, float across) {
    constexpr int sides = 9;
    constexpr float radius = 0.33f, inner = 0.28f;
    for (int i = 0; i < sides; i++) {
        const auto at = [&](int corner, float far) {
            const float angle = 2 * engine::Pi * static_cast<float>(corner) / sides;
            // The radius is also the height of the centre, which makes the tyre touch the ground.
            // Corner 9 falls on corner 0 and closes the ring.
            return model.At(across + std::sin(angle) * far, radius + std::cos(angle) * far, 0.08f);
        };
        model.Sheet(at(i, inner), at(i, radius), at(i + 1, radius), at(i + 1, inner), {0.13f, 0.13f, 0.14f}, 1);
    }
}

/// Hoops along the kerb, and bicycles that lean on them.
void DrawBicycles(Model &model, Dice &dice) {
    for (const float middle : {-0.95f, 0.95f}) {
        for (const float side : {-0.38f, 0.38f})
            model.Rod(model.At(middle + side, 0, -0.02f), model.At(middle + side, 0.78f, -0.02f), 0.025f, SteelTone);
        model.Rod(model.At(middle - 0.4f, 0.77f, -0.02f), model.At(middle + 0.4f, 0.77f, -0.02f), 0.025f, SteelTone);
        // Only the second hoop may stay empty, and only for it is this die thrown.
        if (middle > 0 && dice.Chance(45)) continue;
        const Color paint = dice.Pick(cloths);
        DrawWheel(model, middle - 0.52f);
        DrawWheel(model, middle + 0.52f);
        const auto at = [&](float across, float up) { return model.At(middle + across, up, 0.08f); };
        // rear and hub have to match the wheel centres, 0.52 to either side and 0.33 up. joint
        // lies four fifths of the way from pedals to saddle, about 0.75 up.
        const Vec3 rear = at(-0.52f, 0.33f), hub = at(0.52f, 0.33f), pedals = at(-0.08f, 0.30f),
                   saddle = at(-0.22f, 0.86f), head = at(0.36f, 0.84f), joint = engine::Lerp(pedals, saddle, 0.8f);
        for (const auto &[from, to] : {std::pair{pedals, saddle}, {pedals, head}, {joint, head}, {rear, pedals},
                 {rear, joint}, {hub, head + Vec3(0, 0.12f, 0)}})
            model.Rod(from, to, 0.02f, paint);
        model.Box(middle - 0.25f, 0.86f, 0.08f, 0.24f, 0.05f, 0.13f, {0.16f, 0.15f, 0.15f}, true);
        model.Rod(model.At(middle + 0.31f, 0.97f, -0.14f), model.At(middle + 0.31f, 0.97f, 0.30f), 0.018f, IronTone);
    }
}

void DrawStall(Model &model, const PlacedThing &thing, Dice &dice) {
    constexpr float half = 1.45f, front = 0.55f, back = -0.95f, low = 2.15f, high = 2.65f;
    constexpr Color wood{0.62f, 0.46f, 0.32f};
    const Color cloth = cloths[static_cast<std::size_t>(thing.variant % 4)];
    for (const float side : {-half, half})
        for (const float far : {front, back})
            model.Rod(model.At(side, 0, far), model.At(side, far > 0 ? low : high, far), 0.035f, wood);
    model.Box(0, 0, 0.2f, half * 2 - 0.1f, 0.82f, 0.62f, Shade(wood, 1.1f));
    model.Box(0, 0.82f, 0.2f, half * 2, 0.05f, 0.78f, cream, true);
    const int first = dice.Below(5);
    // Steps of two through five kinds meet each kind once: first = 1 gives 1, 3, 0, 2, 4. The
    // crates stand on the counter's top, 0.82 + 0.05 = 0.87.
    for (int i = 0; i < 5; i++)
        DrawCrate(model, 0.54f * static_cast<float>(i - 2), 0.87f, 0.28f,
            fruit[static_cast<std::size_t>((first + i * 2) % 5)]);
    constexpr int stripes = 8;
    const float far = front + 0.35f;
    for (int i = 0; i < stripes; i++) { // the roof leans forward, with a valance
        const float a = -half - 0.12f + (2 * half + 0.24f) * static_cast<float>(i) / stripes,
                    b = a + (2 * half + 0.24f) / stripes;
        const Color tone = i % 2 ? cream : cloth;
        model.Sheet(model.At(b, low, far), model.At(b, high + 0.05f, back - 0.1f),
            model.At(a, high + 0.05f, back - 0.1f), model.At(a, low, far), tone, 0.7f);
        model.Sheet(model.At(b, low - 0.2f, far), model.At(b, low, far), model.At(a, low, far),
            model.At(a, low - 0.2f, far), Shade(tone, 0.95f), 0.8f);
    }
}

}

// A bar with three sides and open ends; thick is the distance from its axis to an edge. The two
// ends must differ, since a vector of length zero cannot be normalised.
void Model::Rod(Vec3 from, Vec3 to, float thick, Color color) {
    // The cross product needs a direction that is not along the rod. Straight up will do unless
    // the rod is itself nearly upright, like a chair leg; then the product would shrink towards
    // zero, so the x axis is used.
    const Vec3 way = glm::normalize(to - from),
               aside = glm::normalize(glm::cross(way, std::abs(way.y) < 0.9f ? Vec3(0, 1, 0) : Vec3(1, 0, 0))),
               across = glm::cross(aside, way);
    const Vec3 rim[]{aside * thick, (across * 0.87f - aside * 0.5f) * thick, (across * -0.87f - aside * 0.5f) * thick};
    for (int i = 0; i < 3; i++) {
        const Vec3 a = rim[i], b = rim[(i + 1) % 3];
        brush.Quad(from + a, to + a, to + b, from + b, color);
    }
}

bool HasParasol(const PlacedThing &thing) { return thing.thing == Thing::CafeTable && thing.variant % CafeKinds == 1; }

void DrawStreetLife(Model &model, const PlacedThing &thing) {
    // An added or moved throw changes all throws after it, and with them the look of things
    // already placed.
    Dice dice(static_cast<std::uint64_t>(thing.variant) + 17);
    switch (thing.thing) {
    case Thing::FlowerTub:
        return DrawTub(model, dice);
    case Thing::CafeTable:
        return DrawCafeTable(model, thing);
    case Thing::FruitCrates:
        return DrawCrates(model, dice);
    case Thing::ChalkBoard:
        return DrawBoard(model, dice);
    case Thing::BicycleStand:
        return DrawBicycles(model, dice);
    case Thing::Bollards:
        for (const float across : {-0.7f, 0.7f}) {
            const Vec3 foot = model.At(across, 0, 0);
            model.brush.Post(foot, 0.72f, 0.085f, 6, IronTone, 0.075f, false);
            model.brush.Post(foot + Vec3(0, 0.72f, 0), 0.07f, 0.078f, 6, cream, 0.078f, false);
            model.brush.Post(foot + Vec3(0, 0.79f, 0), 0.10f, 0.09f, 6, IronTone, 0.03f);
        }
        return;
    case Thing::Stall:
        return DrawStall(model, thing, dice);
    default:
        return;
    }
}

/// From wall to wall, with little flags that hang high above cars.
static void HangBunting(Brush &brush, Vec3 from, Vec3 to, const Quarter &quarter) {
    constexpr float apart = 0.62f, sag = 0.9f, half = 0.17f, tall = 0.42f; // metres
    const Color colors[]{quarter.cloth, cream, quarter.stripe, {0.93f, 0.70f, 0.28f}};
    const Vec3 along = glm::normalize(to - from);
    // Rounded down, then spread over the whole span: 10 m gives 16 flags, 0.625 m apart. Below
    // 0.62 m there are 0 flags, the loop does not run and nothing is divided by zero.
    const int flags = static_cast<int>(engine::Distance(from, to) / apart);
    // A parabola, 0 at both ends and 4 * 0.9 * 0.5 * 0.5 = 0.9 m deep in the middle. Hung at 5.9
    // m, the lowest tips stay about 4.6 m above the ground.
    const auto at = [&](float share) {
        return engine::Lerp(from, to, share) - Vec3(0, 4 * sag * share * (1 - share), 0);
    };
    for (int i = 0; i < flags; i++) {
        const float start = static_cast<float>(i) / static_cast<float>(flags),
                    end = static_cast<float>(i + 1) / static_cast<float>(flags);
        const Vec3 a = at(start), b = at(end), middle = (a + b) * 0.5f, tip = middle - Vec3(0, tall, 0);
        constexpr Vec3 thick{0, 0.025f, 0};
        brush.Quad(a, a + thick, b + thick, b, IronTone);
        brush.Quad(b, b + thick, a + thick, a, IronTone);
        const Color cloth = colors[i % 4];
        brush.Triangle(middle - along * half, middle + along * half, tip, cloth);
        brush.Triangle(middle + along * half, middle - along * half, tip, Shade(cloth, 0.9f));
    }
}

void DrawBunting(const City &city, Vec2 low, Vec2 high, Mesh &mesh) {
    constexpr float apart = 26, above = 5.9f; // metres
    Brush brush{mesh};
    for (const Side &side : city.network.sides) {
        // Each side names its opposite by index. Comparing addresses keeps the one that stands
        // first in the list, so a street is handled once. This works only while side is a
        // reference into that list, as a copy would have another address.
        const bool first = &side < &city.network.sides[static_cast<std::size_t>(side.back)];
        if (side.kind != StreetKind::Quiet || !first) continue;
        const StreetWidth width = WidthOf(side.kind);
        const Vec2 start = city.network.crossings[static_cast<std::size_t>(side.from)].place,
                   across = LeftOf(side.along) * (width.carriageway + width.pavement);
        // Keeps 18 m clear at both ends: a side of 36 m or less gets nothing, one of 80 m gets
        // lines at 18 and 44.
        for (float at = 18; at < side.length - 18; at += apart) {
            const Vec2 middle = start + side.along * at;
            const Quarter &quarter = QuarterAt(middle + 0.3f);
            // Lower bounds count as inside and upper ones do not, so where two areas share an edge
            // a line belongs to one of them.
            if (!quarter.bunting || middle.x < low.x || middle.y < low.y || middle.x >= high.x || middle.y >= high.y)
                continue;
            // Looks for a building within 0.2 m of the point whose last part rises above the line.
            // Each building needs at least one part, because back() on an empty list is undefined.
            const auto carries = [&](Vec2 wall) {
                return std::ranges::any_of(city.buildings, [&](const Building &building) {
                    return building.area.IsNear(wall, 0.2f) && building.parts.back().top > GroundHeight + above;
                });
            };
            if (carries(middle + across) && carries(middle - across))
                HangBunting(brush, OnGround(middle + across, GroundHeight + above),
                    OnGround(middle - across, GroundHeight + above), quarter);
        }
    }
}

}
