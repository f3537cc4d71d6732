#include "content/city/brush.h"

#include <algorithm>
#include <cmath>

/// What lies on the carriageway: arrows before junctions, manholes, drains and mended places.
namespace content::city {

namespace {

constexpr Color paint{0.93f, 0.93f, 0.90f, 0.45f}, iron{0.27f, 0.27f, 0.29f, 0.45f}, worn{0.36f, 0.36f, 0.38f, 0.45f};

class Marker {
public:
    Marker(Mesh &mesh, Vec2 low, Vec2 high) : brush{mesh}, low(low), high(high) {}

    /// Each thing belongs to the piece in which its middle lies.
    bool Begin(Vec2 middle, Vec2 ahead) {
        if (middle.x < low.x || middle.y < low.y || middle.x >= high.x || middle.y >= high.y) return false;
        place = middle, forward = ahead;
        return true;
    }
    /// Corners clockwise from above, as (right, forward) of the thing's middle.
    void Shape(std::initializer_list<Vec2> corners, Color color, float up = 0.02f) {
        const Vec2 *corner = corners.begin();
        for (std::size_t i = 2; i < corners.size(); i++)
            brush.Triangle(At(corner[0], up), At(corner[i - 1], up), At(corner[i], up), color);
    }
    void Box(Vec2 from, Vec2 to, Color color, float up = 0.02f) {
        Shape({from, {from.x, to.y}, to, {to.x, from.y}}, color, up);
    }
    void Disc(float radius, Color color, float up) {
        constexpr int sides = 12;
        for (int i = 1; i + 1 < sides; i++) {
            const auto rim = [&](int side) {
                const float angle = 2 * engine::Pi * static_cast<float>(side) / sides;
                return Vec2(std::sin(angle), std::cos(angle)) * radius;
            };
            Shape({rim(0), rim(i), rim(i + 1)}, color, up);
        }
    }

private:
    Brush brush;
    Vec2 low, high, place{0, 0}, forward{0, 1};

    Vec3 At(Vec2 way, float up) const {
        return OnGround(place - LeftOf(forward) * way.x + forward * way.y, RoadHeight + up);
    }
};

/// Shows where the lane leads.
void AddArrow(Marker &marker, const Checkpoint &approach) {
    const bool left = approach.left >= 0 || approach.leftSpecial >= 0, right = approach.right >= 0,
               ahead = approach.forward >= 0;
    constexpr float half = 0.09f;
    marker.Box({-half, -1.9f}, {half, ahead ? 1.0f : 0.1f}, paint);
    if (ahead) marker.Shape({{-0.34f, 1.0f}, {0, 2.0f}, {0.34f, 1.0f}}, paint);
    if (left) {
        marker.Shape({{-half, -0.35f}, {-0.55f, 0.02f}, {-0.55f, 0.26f}, {-half, 0.1f}}, paint);
        marker.Shape({{-0.55f, -0.25f}, {-1.15f, 0.14f}, {-0.55f, 0.53f}}, paint);
    }
    if (right) {
        marker.Shape({{half, -0.35f}, {half, 0.1f}, {0.55f, 0.26f}, {0.55f, 0.02f}}, paint);
        marker.Shape({{0.55f, -0.25f}, {0.55f, 0.53f}, {1.15f, 0.14f}}, paint);
    }
}

/// Keep clear: yellow lines across the middle of a junction with lights.
void AddBox(Marker &marker) {
    constexpr Color yellow{0.90f, 0.70f, 0.22f, 0.45f};
    constexpr float half = 3.3f, line = 0.07f;
    for (const float side : {-half, half}) {
        marker.Box({side - line, -half - line}, {side + line, half + line}, yellow);
        marker.Box({-half, side - line}, {half, side + line}, yellow);
    }
    constexpr float thick = line * 1.4f;
    for (int i = -2; i <= 2; i++) {
        const float shift = static_cast<float>(i) * half * 2 / 3, from = std::max(-half, -half - shift),
                    to = std::min(half, half - shift);
        for (const float way : {1.0f, -1.0f}) {
            const Vec2 a(way * from, from + shift), b(way * to, to + shift), out(thick, 0);
            way > 0 ? marker.Shape({a - out, b - out, b + out, a + out}, yellow)
                    : marker.Shape({a + out, a - out, b - out, b + out}, yellow);
        }
    }
}

void AddManhole(Marker &marker) {
    marker.Disc(0.42f, iron, 0.015f);
    marker.Disc(0.34f, {0.40f, 0.39f, 0.39f, 0.45f}, 0.02f);
    for (const float across : {-0.16f, 0.0f, 0.16f})
        marker.Box({across - 0.025f, -0.2f}, {across + 0.025f, 0.2f}, iron, 0.025f);
}

void AddDrain(Marker &marker) {
    marker.Box({-0.2f, -0.32f}, {0.2f, 0.32f}, iron, 0.015f);
    for (int bar = 0; bar < 4; bar++) {
        const float at = -0.26f + 0.15f * static_cast<float>(bar);
        marker.Box({-0.16f, at}, {0.16f, at + 0.06f}, {0.44f, 0.43f, 0.43f, 0.45f}, 0.02f);
    }
}

}

void DrawJoints(const Ground &, const GroundShape &shape, Mesh &mesh) {
    constexpr float slab = 5, half = 0.035f;
    constexpr Color dark{0.46f, 0.44f, 0.42f};
    Brush brush{mesh};
    for (const int axis : {0, 1}) {
        float low = 1e9f, high = -1e9f;
        for (const GroundPoint &point : shape) {
            low = std::min(low, FromAbove(point.position)[axis]);
            high = std::max(high, FromAbove(point.position)[axis]);
        }
        for (float line = std::ceil(low / slab) * slab; line < high; line += slab) {
            // A narrow strip of the shape
            Vec2 before(0, 0), after(0, 0);
            before[axis] = line - half, after[axis] = line + half;
            const Vec2 along = axis == 0 ? Vec2(0, -1) : Vec2(1, 0);
            const GroundShape strip = Cut(Cut(shape, before, along), after, -along);
            for (std::size_t i = 2; i < strip.size(); i++) {
                constexpr Vec3 up{0, 0.012f, 0};
                brush.Triangle(strip[0].position + up, strip[i].position + up, strip[i - 1].position + up, dark);
            }
        }
    }
}

void DrawMarkings(const City &city, Vec2 low, Vec2 high, Mesh &mesh) {
    Marker marker(mesh, low, high);
    for (const Checkpoint &checkpoint : city.checkpoints) {
        if (checkpoint.leaving || checkpoint.bend) continue;
        constexpr float before = 13.5f; // metres: clear of the stop line
        const Vec2 heading = FromYaw(checkpoint.yaw);
        if (marker.Begin(FromAbove(checkpoint.position) - heading * before, heading)) AddArrow(marker, checkpoint);
    }
    const Network &net = city.network;
    for (std::size_t s = 0; s < net.sides.size(); s++) {
        const Side &side = net.sides[s];
        if (!side.Kerb()) continue;
        const Vec2 from = net.crossings[static_cast<std::size_t>(side.from)].place, in = LeftOf(side.along);
        const float half = WidthOf(side.kind).carriageway, end = side.length - net.StartOf(side.back) - 8;
        Dice dice(ThePlan().seed * 3 + s);
        for (float at = net.StartOf(static_cast<int>(s)) + dice.Real(9, 16); at < end; at += dice.Real(13, 24)) {
            const int what = dice.Below(4);
            const float across = dice.Real(0.9f, half - 1.6f), size = dice.Real(0.7f, 1.1f);
            if (what == 0) {
                if (marker.Begin(from + side.along * at + in * (half - 0.75f), side.along)) AddDrain(marker);
            } else if (what == 1) {
                if (marker.Begin(from + side.along * at + in * across, side.along)) AddManhole(marker);
            } else if (marker.Begin(from + side.along * at + in * across, side.along)) {
                marker.Box({-size * 0.6f, -size * 1.4f}, {size * 0.6f, size * 1.4f}, Shade(worn, 0.86f), 0.01f);
            }
        }
    }
    for (std::size_t c = 0; c < net.crossings.size(); c++) {
        const Crossing &crossing = net.crossings[c];
        int streets = 0;
        for (const int s : crossing.out)
            streets += net.sides[static_cast<std::size_t>(s)].Kerb();
        if (streets < 3) continue;
        Dice dice(ThePlan().seed * 5 + c);
        const Vec2 along = net.sides[static_cast<std::size_t>(crossing.out.front())].along;
        const Vec2 manhole = crossing.place + along * dice.Real(-2.5f, 2.5f) + LeftOf(along) * dice.Real(-2.5f, 2.5f);
        if (marker.Begin(crossing.place - LeftOf(along) * dice.Real(1, 3), along))
            marker.Box({-0.7f, -2.6f}, {0.8f, dice.Real(1, 3)}, Shade(worn, 0.86f), 0.01f);
        if (marker.Begin(manhole, along)) AddManhole(marker);
        for (const Junction &junction : city.junctions)
            if (junction.lights && engine::Distance(junction.position, OnGround(crossing.place, 0)) < 5 &&
                marker.Begin(crossing.place, along))
                AddBox(marker);
    }
}

}
