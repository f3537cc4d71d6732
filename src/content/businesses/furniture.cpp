/*
 * Builds furniture, fixtures and lamps out of simple shapes that are added to the Decor's mesh, in
 * metres relative to its current frame. ForEach moves that frame onto each fitting of a kind
 * before it calls the builder, so pieces that take a half size expect to be called from there;
 * camera, mirror and ceiling lamps take a column and row and set the frame themselves, leaving it
 * changed. The front of a piece looks towards negative z. Glowing surfaces only look bright: what
 * lights the room is the separate call of Light, which Decor::Finish paints on the mesh, so Finish
 * belongs after everything here.
 */
#include "content/businesses/furniture.h"

#include "content/businesses/prop_parts.h"

#include <cmath>

namespace content {

// Fittings are visited in the order of the building's list, and `number` counts only those of this
// kind, from 0. The frame stays on the last match afterwards; without a match nothing is built and
// 0 comes back.
int ForEach(Decor &decor, char kind, const std::function<void(Vec2 half, int number)> &build) {
    int number = 0;
    for (const Fitting &fitting : decor.building.fittings) {
        if (fitting.kind != kind) continue;
        decor.StandOn(fitting);
        build(fitting.area.half, number++);
    }
    return number;
}

// Returns where the counter really ends on the left and right, as the neighbouring squares may
// lengthen or shorten it; what is set on top should keep between these two. With half.x = 2, a
// wall on the right and open floor on the left it runs from -1.85 to 2.4, so its middle is at
// 0.275 and not at 0.
Vec2 Counter(Decor &decor, Vec2 half, Tone body, Tone top, float height) {
    const auto end = [&](float side) {
        // Looks at the middle of the square just beyond this end. Next to C or D the counter
        // reaches the very edge, so that the pieces join; towards a wall it goes on 0.4 to close
        // the gap; elsewhere it stops 0.15 short.
        const char next = decor.LetterAt({side * (half.x + Cell / 2), 0, 0});
        return side * (half.x - (next == 'C' || next == 'D' ? 0 : next == '#' ? -0.4f : 0.15f));
    };
    const float left = end(-1), right = end(1), middle = (left + right) / 2, length = right - left;
    decor.Block({middle, 0, 0}, {length - 0.04f, 0.10f, 0.66f}, Dark);
    // The front is split into panels about one cell wide. At least one is needed, as the length is
    // divided by their number.
    const int panels = std::max(1, static_cast<int>(std::lround(length / Cell)));
    for (int i = 0; i < panels; i++) {
        const float wide = length / static_cast<float>(panels);
        decor.Block({left + wide * (static_cast<float>(i) + 0.5f), 0.10f, 0}, {wide, height - 0.15f, 0.74f}, body);
    }
    // The top begins at height - 0.05, just where the panels end, and its surface lies 0.01 above
    // `height`.
    decor.Soft({middle, height - 0.02f, 0}, {length + 0.04f, 0.06f, 0.90f}, 0.02f, top);
    decor.Stop({middle, 0, 0}, {length / 2, 0.42f}, height);
    return {left, right};
}

void Till(Decor &decor, Vec3 place) {
    decor.Within(place, 0, [&] {
        decor.Block(Zero, {0.40f, 0.14f, 0.36f}, Dark);
        decor.Box({0, 0.26f, -0.04f}, {0.34f, 0.22f, 0.05f}, Dark, {-18, 0, 0});
        // Turned round, because a panel is seen from its front only and this screen has to face
        // whoever stands behind the counter.
        decor.Within({0, 0.265f, -0.005f}, 180, [&] {
            decor.Panel(Zero, {0.29f, 0.17f}, {{1, 1, 1}, Picture::Screen, Stuff::Glowing}, -18);
        });
        decor.Top({0, 0.142f, 0.09f}, {0.32f, 0.14f}, {{1, 1, 1}, Picture::Keypad}, 180);
        decor.Block({0.12f, 0.14f, -0.13f}, {0.03f, 0.25f, 0.03f}, Dark);
        decor.Box({0.12f, 0.42f, -0.13f}, {0.16f, 0.07f, 0.04f}, {{0.20f, 1, 0.50f}, Picture::Plain, Stuff::Glowing});
    });
}

void Monitor(Decor &decor, Vec3 place, float turned, Picture picture) {
    decor.Within(place, turned, [&] {
        decor.Block(Zero, {0.22f, 0.02f, 0.16f}, Dark);
        decor.Block({0, 0.02f, 0.03f}, {0.05f, 0.16f, 0.03f}, Dark);
        decor.Box({0, 0.32f, 0.02f}, {0.56f, 0.34f, 0.035f}, Dark);
        // Stands 2.5 mm before the casing, whose front is at z = 0.0025; in the same plane the two
        // would flicker.
        decor.Panel({0, 0.32f, 0.0f}, {0.52f, 0.30f}, {{0.95f, 0.95f, 0.95f}, picture, Stuff::Glowing});
    });
}

// The back is on the side of positive z, so who sits here looks towards negative z. The obstacle
// is set within the same frame and thus moves and turns with the chair.
void Chair(Decor &decor, Vec3 place, float turned, Color color) {
    decor.Within(place, turned, [&] {
        const Tone cloth{color};
        // Five feet, 72 degrees apart. Each is 0.26 long with its middle 0.13 out, so they all
        // start at the axis.
        for (float angle : {0.0f, 72.0f, 144.0f, 216.0f, 288.0f})
            decor.Box(FromAngles(0, angle, 0) * Vec3(0, 0.05f, 0.13f), {0.04f, 0.035f, 0.26f}, Dark, {0, angle, 0});
        decor.Rod({0, 0.05f, 0}, {0, 0.42f, 0}, 0.028f, Steel);
        decor.Soft({0, 0.46f, 0}, {0.47f, 0.10f, 0.45f}, 0.035f, cloth);
        decor.Soft({0, 0.79f, 0.21f}, {0.43f, 0.48f, 0.08f}, 0.035f, cloth, {8, 0, 0});
        for (float side : {-1.0f, 1.0f}) {
            decor.Soft({side * 0.26f, 0.66f, 0.02f}, {0.05f, 0.03f, 0.26f}, 0.01f, Dark);
            decor.Rod({side * 0.25f, 0.46f, 0.06f}, {side * 0.26f, 0.65f, 0.06f}, 0.012f, Dark, 4);
        }
        decor.Stop(Zero, {0.22f, 0.22f}, 0.5f);
    });
}

// Profiles are pairs of radius and height. The leg ends at height - 0.05, one centimetre inside
// the seat, which leaves no gap whatever the height.
void Stool(Decor &decor, Vec3 place, Color color, float height) {
    decor.Turned(place, {{0.16f, 0}, {0.16f, 0.015f}, {0.025f, 0.03f}, {0.025f, height - 0.05f}}, 8, Steel);
    decor.Turned(
        place, {{0.15f, height - 0.06f}, {0.17f, height - 0.03f}, {0.17f, height}, {0, height + 0.01f}}, 10, {color});
    decor.Stop(place, {0.14f, 0.14f}, height);
}

// The chair's side is positive z: drawers and keyboard are there, and the thin board at negative z
// hides the legs. No obstacle is set here, unlike with Counter or Cabinet.
void Desk(Decor &decor, Vec2 half, Color wood, Color legs) {
    const float wide = half.x * 2 - 0.3f, deep = half.y * 2 - 0.36f;
    decor.Soft({0, 0.74f, 0}, {wide, 0.055f, deep}, 0.016f, {wood});
    for (float side : {-1.0f, 1.0f}) { // drawers, opened from the chair
        const float x = side * (wide / 2 - 0.22f);
        decor.Block({x, 0, 0}, {0.38f, 0.06f, deep - 0.16f}, {legs * 0.6f});
        decor.Block({x, 0.06f, 0}, {0.40f, 0.655f, deep - 0.1f}, {legs});
        for (int drawer = 0; drawer < 3; drawer++) {
            // Fronts 0.195 high at steps of 0.215 leave a gap of 2 cm; the highest ends at 0.7075,
            // just below the desk top.
            const float y = 0.18f + 0.215f * static_cast<float>(drawer);
            decor.Soft({x, y, deep / 2 - 0.045f}, {0.36f, 0.195f, 0.02f}, 0.008f, {legs * 1.12f});
            decor.Box({x, y + 0.045f, deep / 2 - 0.025f}, {0.12f, 0.018f, 0.02f}, Steel);
        }
    }
    decor.Block({0, 0.2f, -deep / 2 + 0.06f}, {wide - 0.7f, 0.52f, 0.03f}, {legs});
    // One place to work for about every 2.4 m of width, at least one. With half.x = 2.4 there are
    // two, at x = -0.65 and 0.65.
    const int places = std::max(1, static_cast<int>(std::lround(half.x / 1.2f)));
    for (int i = 0; i < places; i++) {
        const float x = places == 1 ? 0.0f : (static_cast<float>(i) - static_cast<float>(places - 1) / 2) * 1.3f;
        Monitor(decor, {x - 0.18f, 0.765f, -0.12f});
        // The desk's surface is at 0.7675. Keyboard and papers lie at slightly different heights
        // above it, so that neither flickers against the wood or the other where they overlap.
        decor.Top({x - 0.15f, 0.769f, 0.20f}, {0.44f, 0.15f}, {{1, 1, 1}, Picture::Keypad}, 180);
        decor.Top({x + 0.38f, 0.768f, 0.12f}, {0.34f, 0.42f}, {{1, 1, 1}, Picture::Papers}, decor.dice.Real(-20, 20));
    }
    decor.Turned({wide / 2 - 0.14f, 0.765f, -0.2f},
        {{0.035f, 0}, {0.042f, 0.09f}, {0.034f, 0.09f}, {0.03f, 0.07f}, {0, 0.07f}}, 8, {{0.92f, 0.90f, 0.86f}});
}

void DeskLamp(Decor &decor, Vec3 place, Color shade) {
    decor.Turned(place, {{0.08f, 0}, {0.07f, 0.02f}, {0.014f, 0.04f}, {0.014f, 0.30f}}, 8, BrassTone);
    decor.Turned(place + Up * 0.26f, {{0.15f, 0}, {0.13f, 0.08f}, {0.05f, 0.11f}, {0, 0.11f}}, 10,
        {shade, Picture::Plain, Stuff::Glowing});
    // Sits 4 cm below the rim of the shade, near the desk, and reaches only 1.9 m.
    decor.Light(place + Up * 0.22f, WarmLight, 0.9f, 1.9f);
}

// Stands against the rear of its area, 0.12 before the edge, however shallow it is. The obstacle
// covers the body alone, so the rest of the area can be walked on.
void Cabinet(Decor &decor, Vec2 half, Color color, Picture picture, float height, float deep) {
    const float wide = half.x * 2 - 0.08f, back = half.y - 0.12f;
    // Doors are about 0.6 wide and share the width evenly: with half.x = 1.2 the width is 2.32,
    // which gives four doors of 0.58.
    const int doors = std::max(1, static_cast<int>(std::lround(wide / 0.6f)));
    decor.Block({0, 0, back - deep / 2}, {wide, height, deep}, {color * 0.8f});
    decor.Stop({0, 0, back - deep / 2}, {wide / 2, deep / 2}, height);
    const auto front = [&] {
        for (int i = 0; i < doors; i++) {
            const float each = wide / static_cast<float>(doors);
            // Only the locker picture is tinted with the cabinet's colour; the others are
            // multiplied by white and keep their own.
            decor.Panel({-wide / 2 + each * (static_cast<float>(i) + 0.5f), height / 2, -deep / 2 - 0.008f},
                {each - 0.02f, height - 0.06f}, {picture == Picture::Locker ? color : Color{1, 1, 1}, picture});
        }
    };
    decor.Within({0, 0, back - deep / 2}, 0, front);
    if (decor.LetterAt({0, 0, half.y + Cell / 2}) != '#') // in the middle of a room, back to back
        decor.Within({0, 0, back - deep / 2}, 180, front);
}

// The area has to be wider than 0.6 m, since 0.24 of margin and two arms of 0.18 are taken off
// before the seats get their share.
void Sofa(Decor &decor, Vec2 half, Color color) {
    constexpr float Arm = 0.18f;
    const float wide = half.x * 2 - 0.24f;
    const Tone cloth{color}, seat{color * 1.15f};
    decor.Soft({0, 0.23f, 0.02f}, {wide - 0.04f, 0.22f, 0.80f}, 0.03f, cloth);
    for (float side : {-1.0f, 1.0f}) {
        decor.Soft({side * (wide - Arm) / 2, 0.39f, 0}, {Arm, 0.52f, 0.84f}, 0.06f, cloth);
        for (float end : {-0.32f, 0.34f})
            decor.Turned(
                {side * (wide / 2 - 0.10f), 0, end}, {{0.022f, 0}, {0.035f, 0.13f}}, 6, {{0.24f, 0.16f, 0.11f}});
    }
    // With half.x = 1.2 there is 1.8 between the arms, 2.4 seats of 0.75, so two cushions of 0.9
    // with their middles at -0.45 and 0.45.
    const int seats = std::max(1, static_cast<int>(std::lround((wide - 2 * Arm) / 0.75f)));
    const float each = (wide - 2 * Arm) / static_cast<float>(seats);
    for (int i = 0; i < seats; i++) {
        const float x = -(wide / 2 - Arm) + each * (static_cast<float>(i) + 0.5f);
        decor.Soft({x, 0.41f, -0.08f}, {each - 0.015f, 0.17f, 0.66f}, 0.05f, seat);
        decor.Soft({x, 0.68f, 0.27f}, {each - 0.015f, 0.46f, 0.20f}, 0.06f, seat, {10, 0, 0});
    }
    decor.Soft({0, 0.58f, 0.38f}, {wide - 0.04f, 0.56f, 0.14f}, 0.05f, cloth, {8, 0, 0});
}

void Bench(Decor &decor, Vec2 half, Color seat) {
    const float wide = half.x * 2 - 0.3f;
    for (float side : {-1.0f, 1.0f})
        decor.Block({side * (wide / 2 - 0.15f), 0, 0.1f}, {0.06f, 0.40f, 0.40f}, Steel);
    // Slats 0.13 deep at steps of 0.15, which leaves gaps of 2 cm.
    for (int i = 0; i < 3; i++)
        decor.Soft({0, 0.42f, -0.07f + 0.15f * static_cast<float>(i)}, {wide, 0.045f, 0.13f}, 0.014f, {seat});
    for (float high : {0.64f, 0.80f})
        decor.Soft({0, high, 0.36f}, {wide, 0.11f, 0.04f}, 0.013f, {seat}, {8, 0, 0});
    for (float side : {-1.0f, 1.0f})
        decor.Box({side * (wide / 2 - 0.15f), 0.62f, 0.375f}, {0.05f, 0.5f, 0.03f}, Steel, {8, 0, 0});
}

/// Rises, bends over and ends in a point; folded along its middle.
static void PalmLeaf(Decor &decor, Vec3 root, float turn, float rise, float length) {
    constexpr int parts = 6;
    const Tone leaf{Color{0.20f, 0.50f, 0.22f} * decor.dice.Real(0.8f, 1.2f)}, dark{leaf.color * 0.78f};
    const Quat way = FromAngles(0, turn, 0);
    const auto at = [&](int part, float side) {
        // `t` runs from 0 at the root to 1 at the tip. The sine starts at 18 degrees, so the leaf
        // already has some width at its root, and ends at 180, where the width is zero and both
        // edges meet in the point.
        const float t = static_cast<float>(part) / parts, wide = 0.11f * std::sin(Pi * (0.10f + 0.90f * t));
        // A parabola: the leaf climbs first, then the square wins. At the tip 0.4 * rise - 0.35 is
        // left, so a rise of 0.85 ends about level with the root and 0.25 ends 0.25 below it,
        // times the length.
        const float up = rise * 1.7f * t - (rise * 1.3f + 0.35f) * t * t;
        return root + way * (Vec3(side * wide, up - std::abs(side) * wide * 0.45f, t) * length);
    };
    for (int part = 0; part < parts; part++)
        for (float side : {-1.0f, 1.0f}) {
            const Vec3 a = at(part, 0), b = at(part + 1, 0), c = at(part + 1, side), d = at(part, side);
            // A quad is seen from one side only, so each is built twice with its corners in
            // reverse order. The darker half makes the fold visible.
            decor.Quad(a, b, c, d, side < 0 ? leaf : dark);
            decor.Quad(d, c, b, a, side < 0 ? leaf : dark);
        }
}

void Palm(Decor &decor, Color pot) {
    decor.Turned(Zero,
        {{0.24f, 0}, {0.30f, 0.42f}, {0.33f, 0.44f}, {0.33f, 0.50f}, {0.28f, 0.50f}, {0.27f, 0.44f}, {0, 0.44f}}, 10,
        {pot, Picture::Plain, Stuff::Polished});
    // Starts 4 cm below the soil, which is at 0.44, and ends 4 cm above the roots of the leaves,
    // so that no joint shows.
    decor.Turned({0, 0.4f, 0}, {{0.045f, 0}, {0.03f, 0.7f}}, 6, {{0.42f, 0.32f, 0.22f}});
    // Eleven steps of 32.7 degrees make nearly a full turn. Steep, middle and low leaves take
    // turns, which fills the crown at all heights.
    for (int i = 0; i < 11; i++)
        PalmLeaf(decor, {0, 1.06f, 0}, static_cast<float>(i) * 32.7f + decor.dice.Real(-8, 8),
            i % 3 == 0   ? 0.85f
            : i % 3 == 1 ? 0.55f
                         : 0.25f,
            decor.dice.Real(0.75f, 1.0f));
}

void Pillar(Decor &decor, float radius, Tone shaft, Tone ends, int sides) {
    const float top = decor.building.plan->height;
    decor.Block(Zero, {radius * 2.7f, 0.16f, radius * 2.7f}, ends);
    decor.Turned({0, 0.16f, 0}, {{radius * 1.25f, 0}, {radius * 1.25f, 0.07f}, {radius, 0.13f}}, sides, ends);
    // The last drum is cut to end where the capital begins, at top - 0.44. In a room 3.5 high they
    // start at 0.29, 1.24 and 2.19, and the third is only 0.87 high. Stopping at 0.45 keeps out a
    // sliver thinner than a centimetre.
    for (float from = 0.29f; from < top - 0.45f; from += 0.95f) // in drums, so that light can fade on it
        decor.Turned({0, from, 0}, {{radius, 0}, {radius, std::min(0.95f, top - 0.44f - from)}}, sides, shaft);
    decor.Turned({0, top - 0.44f, 0},
        {{radius, 0}, {radius * 1.08f, 0.05f}, {radius * 1.3f, 0.24f}, {radius * 1.3f, 0.28f}}, sides, ends);
    decor.Box({0, top - 0.08f, 0}, {radius * 2.8f, 0.16f, radius * 2.8f}, ends);
}

// Closed all round, and its obstacle fills the whole inside, so nobody can stand in it.
void Cage(Decor &decor, Vec2 half) {
    constexpr float Top = 2.45f, Apart = 0.15f;
    const Tone steel{{0.30f, 0.33f, 0.37f}, Picture::Plain, Stuff::Polished};
    const Vec2 edge = half - Vec2(0.06f);
    for (float height : {0.04f, 1.15f, Top})
        for (float side : {-1.0f, 1.0f}) {
            decor.Box({0, height, side * edge.y}, {edge.x * 2 + 0.06f, 0.05f, 0.05f}, steel);
            decor.Box({side * edge.x, height, 0}, {0.05f, 0.05f, edge.y * 2}, steel);
        }
    for (float side : {-1.0f, 1.0f}) {
        // The extra centimetre keeps the corner bar when rounding errors of the repeated addition
        // carry x a little past the edge.
        for (float x = -edge.x; x <= edge.x + 0.01f; x += Apart)
            decor.Rod({x, 0, side * edge.y}, {x, Top, side * edge.y}, 0.014f, steel, 4);
        // Starts one step in and ends before the edge, because the corner bars belong to the front
        // and back rows.
        for (float z = -edge.y + Apart; z < edge.y; z += Apart)
            decor.Rod({side * edge.x, 0, z}, {side * edge.x, Top, z}, 0.014f, steel, 4);
    }
    decor.Box({edge.x * 0.45f, 1.15f, -edge.y - 0.03f}, {0.16f, 0.24f, 0.05f}, Dark); // the lock
    decor.Stop(Zero, edge, Top);
}

/// Its door is a thing of its own and hangs before the left letter; see the props.
void Safe(Decor &decor, Vec2 half) {
    constexpr Tone shell{{0.42f, 0.46f, 0.51f}, Picture::Plain, Stuff::Polished}, inside{{0.30f, 0.32f, 0.36f}};
    constexpr float height = 1.26f, front = -SafeHalfDepth + 0.10f, back = SafeHalfDepth;
    // The opening is centred on the leftmost square of the area, not on the safe. Its width comes
    // from the constant for the door, so a change of that constant moves both sides of the hole.
    const float left = -half.x + 0.12f, right = half.x - 0.12f, hole = -half.x + Cell / 2 - SafeDoorWidth / 2,
                end = hole + SafeDoorWidth;
    const auto wall = [&](float x0, float y0, float z0, float x1, float y1, float z1, const Tone &tone) {
        decor.Box({(x0 + x1) / 2, (y0 + y1) / 2, (z0 + z1) / 2}, {x1 - x0, y1 - y0, z1 - z0}, tone);
    };
    // Bottom, lid, left side, back and right half surround a hole from 0.09 to 1.14 in height that
    // is open to the front. As separate boxes they leave a real hollow for things to lie in; one
    // solid block would not.
    wall(left, 0, front, right, 0.09f, back, shell);
    wall(left, height - 0.12f, front, right, height, back, shell);
    wall(left, 0.09f, front, hole, height - 0.12f, back, shell);
    wall(hole, 0.09f, back - 0.06f, end, height - 0.12f, back, inside);
    wall(hole, 0.58f, front + 0.1f, end, 0.60f, back - 0.05f, inside); // a shelf
    wall(end, 0.09f, front, right, height - 0.12f, back, shell);
    // The other half: two drawers with locks, and rivets
    for (float y : {0.18f, 0.66f}) {
        decor.Box({(end + right) / 2, y + 0.20f, front - 0.015f}, {right - end - 0.14f, 0.40f, 0.04f}, Steel);
        decor.Turned({(end + right) / 2, y + 0.20f, front - 0.03f}, {{0.055f, 0}, {0.05f, 0.035f}, {0, 0.035f}}, 10,
            BrassTone, {-90, 0, 0});
    }
    decor.Panel({(end + right) / 2, height - 0.06f, front - 0.006f}, {0.34f, 0.07f}, BrassTone);
}

// The frame is put at the ceiling, so heights here are negative and the camera hangs at the same
// distance in a room of any height.
void CeilingCamera(Decor &decor, float column, float row, float turned) {
    decor.StandAt(column, row, turned, decor.building.plan->height);
    decor.Rod({0, 0, 0}, {0, -0.16f, 0}, 0.02f, Steel);
    decor.Box({0, -0.24f, -0.05f}, {0.11f, 0.12f, 0.30f}, {{0.93f, 0.94f, 0.95f}}, {-24, 0, 0});
    // A turned shape points up; -90 lays it towards the front and -24 more follows the tilt of the
    // body.
    decor.Turned({0, -0.31f, -0.20f}, {{0.045f, 0}, {0.045f, 0.03f}, {0, 0.03f}}, 8, Dark, {-114, 0, 0});
    decor.Ball({0.035f, -0.25f, -0.20f}, 0.011f, {{1, 0.12f, 0.08f}, Picture::Plain, Stuff::Glowing});
}

// Rim and dome are turned about the same point by the same angle. Change both together, or the
// dome slips out of its rim.
void Mirror(Decor &decor, float column, float row, float turned) {
    decor.StandAt(column, row, turned, decor.building.plan->height - 0.55f);
    decor.Turned(Zero, {{0.40f, -0.03f}, {0.42f, 0.02f}, {0.36f, 0.05f}}, 16, {{0.95f, 0.30f, 0.12f}}, {-70, 0, 0});
    decor.Turned(Zero, {{0.37f, 0.04f}, {0.28f, 0.12f}, {0.14f, 0.17f}, {0, 0.18f}}, 16,
        {{0.80f, 0.88f, 0.94f}, Picture::Plain, Stuff::Polished}, {-70, 0, 0});
}

// Serves the first wall of kind V and returns; without one nothing is built.
void VaultFrame(Decor &decor, Tone steel, Tone trim) {
    for (const city::InnerWall &wall : decor.building.walls) {
        if (wall.kind != 'V') continue;
        // Plates that fill the corners round the door, on both sides of the wall
        const Vec2 middle = (wall.a + wall.b) * 0.5f;
        const Mat4 before = decor.frame;
        // The origin becomes the centre of the round door, with x along the wall and z through it.
        // The frame is set by hand here, so it has to be put back before leaving.
        decor.frame = glm::translate(Mat4(1), city::OnGround(middle, FloorHeight + city::VaultHeight / 2)) *
                      glm::mat4_cast(FromAngles(0, city::YawTowards(city::LeftOf(city::Direction(wall.a, wall.b))), 0));
        constexpr int steps = 32;
        constexpr float half = city::VaultHeight / 2, radius = half - 0.01f, thick = 0.2f;
        // Stretches a direction until its larger part equals `half`, which puts it on the edge of
        // the square: (1, 0) becomes (half, 0), and a diagonal becomes the corner.
        const auto onSquare = [&](Vec2 way) { return way * (half / std::max(std::abs(way.x), std::abs(way.y))); };
        for (int i = 0; i < steps; i++) {
            const auto way = [&](int step) {
                // Starting at 45 degrees, with a number of steps that divides by four, puts a step
                // on each corner of the square (0, 8, 16 and 24). Otherwise the plates would cut
                // the corners off.
                const float angle = 2 * Pi * static_cast<float>(step) / steps + Pi / 4;
                return Vec2(std::cos(angle), std::sin(angle));
            };
            const Vec2 a = way(i), b = way(i + 1);
            for (float side : {-1.0f, 1.0f}) {
                const Vec2 p = onSquare(a), q = onSquare(b), r = b * radius, s = a * radius;
                const auto at = [&](Vec2 point) { return Vec3(point.x, point.y, side * thick); };
                // The order of the corners is reversed on the far side, so that the plates face
                // away from the wall on both.
                decor.Quad(side < 0 ? at(p) : at(s), side < 0 ? at(s) : at(p), side < 0 ? at(r) : at(q),
                    side < 0 ? at(q) : at(r), steel);
            }
            decor.Quad({a.x * radius, a.y * radius, -thick}, {a.x * radius, a.y * radius, thick},
                {b.x * radius, b.y * radius, thick}, {b.x * radius, b.y * radius, -thick}, trim);
        }
        for (int i = 0; i < 20; i++) {
            const float angle = 2 * Pi * static_cast<float>(i) / 20;
            for (float side : {-1.0f, 1.0f})
                decor.Ball(
                    Vec3(std::cos(angle) * (half + 0.1f), std::sin(angle) * (half + 0.1f), side * thick), 0.035f, trim);
        }
        // One lamp on each side, as the wall keeps the light of either from reaching the other.
        for (float side : {-1.0f, 1.0f}) // the door shall be seen
            decor.Light({0, 1.5f, side * 2.2f}, ColdLight, 1.2f, 4.6f);
        decor.frame = before;
        return;
    }
}

// Lamps

void HangLamps(Decor &decor, const std::function<void(float column, float row)> &hang, int step) {
    // All rows are taken to be as long as the first, and there has to be at least one.
    const auto &rows = decor.building.plan->rows;
    const int deep = static_cast<int>(rows.size()), wide = static_cast<int>(rows[0].size());
    const auto free = [&](int column, int row) {
        // Leaves out the plan's outermost squares. This test comes first because it also keeps the
        // lookup in range: near the right and lower edge the tried squares may lie outside the
        // plan.
        return column > 0 && row > 0 && column < wide - 1 && row < deep - 1 &&
               !city::IsWall(rows[static_cast<std::size_t>(row)][static_cast<std::size_t>(column)]);
    };
    // Divides the plan into blocks of `step` squares, which must be above 0, and hangs at most one
    // lamp in each; a block where no tried square is free stays dark.
    for (int row = 0; row < deep; row += step)
        for (int column = 0; column < wide; column += step) {
            // The middle of the square, or the next free letter
            for (auto [x, y] : {std::pair{1, 1}, {0, 1}, {2, 1}, {1, 0}, {1, 2}, {2, 2}, {0, 0}})
                if (free(column + x, row + y)) {
                    hang(static_cast<float>(column + x), static_cast<float>(row + y));
                    break;
                }
        }
}

void Tube(Decor &decor, float column, float row, Color light, float strength, float range, float turned) {
    const float top = decor.building.plan->height;
    decor.StandAt(column, row, turned);
    decor.Box({0, top - 0.04f, 0}, {1.24f, 0.08f, 0.22f}, {{0.90f, 0.90f, 0.90f}});
    for (float side : {-0.05f, 0.05f})
        decor.Box({0, top - 0.095f, side}, {1.16f, 0.035f, 0.035f}, {light, Picture::Plain, Stuff::Glowing});
    // Well below the tube, so that the ceiling around it gets light too.
    decor.Light({0, top - 0.35f, 0}, light, strength, range);
}

void Globe(Decor &decor, float column, float row, Color light, float strength, float range) {
    // Half a metre below the ceiling, but never above 3 m: a room 5 m high gets a rod of 1.86 m,
    // which keeps the light near the people.
    const float top = decor.building.plan->height, height = std::min(top - 0.5f, 3.0f);
    decor.StandAt(column, row);
    decor.Turned({0, top - 0.05f, 0}, {{0.05f, 0}, {0.08f, 0.05f}}, 8, BrassTone);
    decor.Rod({0, top, 0}, {0, height + 0.14f, 0}, 0.012f, BrassTone, 4);
    decor.Ball({0, height, 0}, 0.16f, {light, Picture::Plain, Stuff::Glowing});
    decor.Turned({0, height + 0.11f, 0}, {{0.13f, 0}, {0.05f, 0.06f}, {0, 0.06f}}, 10, BrassTone);
    // Lies 9 cm below the ball's surface, whose radius is 0.16.
    decor.Light({0, height - 0.25f, 0}, light, strength, range);
}

void Spot(Decor &decor, float column, float row, Color light, float strength, float cone, float range) {
    const float top = decor.building.plan->height;
    decor.StandAt(column, row);
    decor.Turned({0, top - 0.06f, 0}, {{0.10f, 0}, {0.13f, 0.02f}, {0.13f, 0.06f}}, 10, Dark);
    // The radius grows from 0 outwards, the reverse of the lids that close other shapes, so this
    // flat disc faces down. It sits 5 mm inside the rim.
    decor.Turned({0, top - 0.055f, 0}, {{0, 0}, {0.09f, 0}}, 10, {light, Picture::Plain, Stuff::Glowing});
    decor.Light({0, top - 0.1f, 0}, light, strength, range, cone);
}

}
