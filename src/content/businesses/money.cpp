/*
 * Adds money to a mesh as plain coloured quads: stacks of bundles, gold bars and loose notes. The
 * given place is the middle of the underside.
 */
#include "content/businesses/prop_parts.h"
#include "engine/mesh.h"

#include <cmath>

namespace content {

constexpr Vec3 NoteSize{0.155f, 0.022f, 0.075f}; // of a bundle

/// Open below, as something lies under it.
static void AddBlock(Mesh &mesh, Vec3 foot, Vec3 size, Quat turn, Color color, bool lid) {
    // Only the footprint is turned, while up stays upright, so the turn must be about the vertical
    // axis.
    const Vec3 x = turn * Vec3(size.x / 2, 0, 0), z = turn * Vec3(0, 0, size.z / 2), up{0, size.y, 0};
    const Vec3 corners[]{foot - x - z, foot + x - z, foot + x + z, foot - x + z};
    for (int i = 0; i < 4; i++) {
        const Vec3 a = corners[i], b = corners[(i + 1) % 4];
        mesh.AddQuad(a, a + up, b + up, b, color);
    }
    if (lid) mesh.AddQuad(corners[0] + up, corners[3] + up, corners[2] + up, corners[1] + up, color);
}

void AddBundles(Mesh &mesh, Vec3 place, int high, city::Dice &dice) {
    constexpr Color notes[]{{0.47f, 0.66f, 0.42f}, {0.52f, 0.70f, 0.47f}, {0.42f, 0.60f, 0.40f}};
    constexpr Color bands[]{{0.96f, 0.94f, 0.86f}, {0.92f, 0.78f, 0.36f}, {0.80f, 0.42f, 0.36f}};
    // Leaves before the dice are used, so an empty stack does not change later draws.
    if (high <= 0) return;
    const Quat turn = FromAngles(0, dice.Real(-5, 5), 0);
    // The stack is one block, not single bundles: three make 0.066.
    const float height = NoteSize.y * static_cast<float>(high);
    AddBlock(mesh, place, {NoteSize.x, height, NoteSize.z}, turn, dice.Pick(notes), true);
    // Slightly higher and longer than the paper, or the band would flicker in its surface.
    AddBlock(mesh, place, {NoteSize.x * 0.2f, height + 0.002f, NoteSize.z + 0.004f}, turn, dice.Pick(bands), true);
}

void AddGoldBar(Mesh &mesh, Vec3 place) {
    constexpr Color gold{1.0f, 0.80f, 0.32f};
    constexpr float low = 0.5f, high = 0.36f;
    // Takes fractions of the full size: 0.5 makes the foot 0.22 long, 0.36 the top 0.158, which
    // slants the sides.
    const auto at = [&](float x, float y, float z) { return place + Vec3(x * 0.22f, y * 0.042f, z * 0.080f); };
    mesh.AddQuad(at(-high, 1, -high), at(-high, 1, high), at(high, 1, high), at(high, 1, -high), gold);
    const Vec2 corners[]{{-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
    for (int i = 0; i < 4; i++) {
        const Vec2 a = corners[i], b = corners[(i + 1) % 4];
        mesh.AddQuad(at(a.x * low, 0, a.y * low), at(a.x * high, 1, a.y * high), at(b.x * high, 1, b.y * high),
            at(b.x * low, 0, b.y * low), gold);
    }
}

void AddNote(Mesh &mesh, Vec3 place, city::Dice &dice) {
    const Quat turn = FromAngles(0, dice.Real(0, 360), 0);
    // A single flat quad, 0.15 by 0.066, seen from above.
    const auto at = [&](float x, float z) { return place + turn * Vec3(x * 0.075f, 0, z * 0.033f); };
    mesh.AddQuad(at(-1, -1), at(-1, 1), at(1, 1), at(1, -1),
        dice.Chance(70) ? Color{0.50f, 0.70f, 0.46f} : Color{0.95f, 0.92f, 0.82f});
}

}
