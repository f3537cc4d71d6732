#pragma once

#include "engine/math.h"

#include <optional>
#include <vector>

/// Flat shapes seen from above, as (x, z). Outlines run against the clock.
namespace content::city {

using engine::Vec2;
using engine::Vec3;
using Outline = std::vector<Vec2>;

inline float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
inline Vec2 LeftOf(Vec2 direction) { return {-direction.y, direction.x}; }
inline Vec3 OnGround(Vec2 place, float height) { return {place.x, height, place.y}; }
inline Vec2 FromAbove(Vec3 place) { return {place.x, place.z}; }
Vec2 Direction(Vec2 from, Vec2 to);
float YawTowards(Vec2 direction); // degrees, 0 towards +z
Vec2 FromYaw(float yaw);

float Area(const Outline &outline);
bool Contains(const Outline &outline, Vec2 point);
float DistanceToEdge(const Outline &outline, Vec2 point);
float DistanceToLine(Vec2 a, Vec2 b, Vec2 point);

/// Where two lines, each given by a point and a direction, meet.
std::optional<Vec2> Meet(Vec2 a, Vec2 alongA, Vec2 b, Vec2 alongB);

/// A box that may be turned.
struct Footprint {
    Vec2 centre{0, 0};
    Vec2 right{1, 0}; // unit length
    Vec2 half{1, 1};  // across and deep

    Vec2 Back() const { return LeftOf(right); }
    Vec2 At(float across, float deep) const { return centre + right * across + Back() * deep; }
    Outline Corners() const {
        return {At(-half.x, -half.y), At(half.x, -half.y), At(half.x, half.y), At(-half.x, half.y)};
    }
    Footprint Grown(float by) const { return {centre, right, half + Vec2(by, by)}; }
    bool Contains(Vec2 point) const;
    float Distance(Vec2 point) const;
    bool IsNear(Vec2 point, float within) const { // asked thousands of times while the city grows
        const Vec2 way = point - centre;
        const float reach = half.x + half.y + within; // beyond the corners
        return glm::dot(way, way) < reach * reach && Distance(point) < within;
    }
};
Footprint BoxBetween(Vec2 low, Vec2 high);
bool Overlap(const Footprint &a, const Footprint &b);
bool Inside(const Footprint &box, const Outline &outline);

/// A corner of a piece of ground; `u` runs along the surface's pattern, `v` across it.
struct GroundPoint {
    Vec3 position;
    Vec2 pattern;
};
using GroundShape = std::vector<GroundPoint>; // convex
Vec3 MiddleOf(const GroundShape &shape);

/// Keeps what lies to the left of the line; the rest goes to `outside`, when asked for.
GroundShape Cut(const GroundShape &shape, Vec2 on, Vec2 along, GroundShape *outside = nullptr);

/// Triangles of any outline without holes.
std::vector<Outline> Triangles(const Outline &outline);

}
