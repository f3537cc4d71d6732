#pragma once

#include "content/city/brush.h"

namespace content::city {

constexpr Color IronTone{0.22f, 0.25f, 0.27f}, PlankTone{0.62f, 0.44f, 0.30f}, BarkTone{0.42f, 0.31f, 0.24f},
    ConcreteTone{0.74f, 0.72f, 0.69f}, SteelTone{0.55f, 0.58f, 0.61f};

/// A thing at its place, facing along its yaw.
struct Model {
    Brush brush;
    Vec3 foot;
    Vec2 front, right;

    Model(const PlacedThing &thing, Mesh &mesh)
        : brush{mesh}, foot(thing.position), front(FromYaw(thing.yaw)), right(-LeftOf(front)) {}

    Vec2 At(float across, float forward) const { return FromAbove(foot) + right * across + front * forward; }
    Vec3 At(float across, float up, float forward) const { return OnGround(At(across, forward), foot.y + up); }
    void Box(
        float across, float up, float forward, float wide, float tall, float deep, Color color, bool under = false) {
        brush.Box(
            {At(across, forward), right, {wide / 2, deep / 2}}, foot.y + up, foot.y + up + tall, color, true, under);
    }
    /// Four corners that are seen from both sides.
    void Sheet(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Color color, float behind = 0.75f) {
        brush.Quad(a, b, c, d, color);
        brush.Quad(d, c, b, a, Shade(color, behind));
    }
    /// A thin bar between two points.
    void Rod(Vec3 from, Vec3 to, float thick, Color color);
};

Color LeavesOf(int variant);

/// Leaves in flat facets: lighter and warmer above, as the sky sees them.
void DrawClump(Mesh &mesh, Vec3 centre, Vec3 radii, Color color, int seed);

void DrawTree(Model &model, const PlacedThing &thing, bool near);
void DrawStreetLife(Model &model, const PlacedThing &thing);

}
