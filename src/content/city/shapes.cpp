/*
 * The plane geometry the city is built with: directions and angles, tests on outlines and turned
 * boxes, and the cutting of ground into pieces. The functions keep no state. Signs matter
 * throughout: Cross is positive when its second argument lies to the left of the first, so
 * outlines must run against the clock for Area to be positive and for Triangles to tell outer
 * corners from inner ones.
 */
#include "content/city/shapes.h"

#include <algorithm>
#include <cmath>

namespace content::city {

Vec2 Direction(Vec2 from, Vec2 to) {
    Vec2 way = to - from;
    float length = std::sqrt(way.x * way.x + way.y * way.y);
    return length > 0 ? way / length : Vec2(0, 0);
}

float YawTowards(Vec2 direction) { return std::atan2(direction.x, direction.y) * engine::ToDegrees; }

Vec2 FromYaw(float yaw) { return {std::sin(yaw * engine::ToRadians), std::cos(yaw * engine::ToRadians)}; }

float Area(const Outline &outline) {
    float doubled = 0;
    for (std::size_t i = 0; i < outline.size(); i++)
        doubled += Cross(outline[i], outline[(i + 1) % outline.size()]);
    return doubled / 2;
}

bool Contains(const Outline &outline, Vec2 point) {
    bool inside = false;
    for (std::size_t i = 0, j = outline.size() - 1; i < outline.size(); j = i++) {
        Vec2 a = outline[i], b = outline[j];
        // Counts the edges that a ray towards +x crosses; an odd number means inside. Comparing
        // both ends with > alone keeps a corner on the ray from being counted wrongly, and skips a
        // level edge before it could divide by zero.
        if ((a.y > point.y) != (b.y > point.y) && point.x < (b.x - a.x) * (point.y - a.y) / (b.y - a.y) + a.x)
            inside = !inside;
    }
    return inside;
}

float DistanceToLine(Vec2 a, Vec2 b, Vec2 point) {
    Vec2 way = b - a;
    float squared = glm::dot(way, way);
    float t = squared > 0 ? std::clamp(glm::dot(point - a, way) / squared, 0.0f, 1.0f) : 0;
    return glm::length(point - (a + way * t));
}

float DistanceToEdge(const Outline &outline, Vec2 point) {
    float nearest = 1e9f;
    for (std::size_t i = 0; i < outline.size(); i++)
        nearest = std::min(nearest, DistanceToLine(outline[i], outline[(i + 1) % outline.size()], point));
    return nearest;
}

std::optional<Vec2> Meet(Vec2 a, Vec2 alongA, Vec2 b, Vec2 alongB) {
    float turn = Cross(alongA, alongB);
    // Lines that are almost parallel count as never meeting. The point found may lie behind either
    // start.
    if (std::abs(turn) < 1e-4f) return std::nullopt;
    return a + alongA * (Cross(b - a, alongB) / turn);
}

bool Footprint::Contains(Vec2 point) const {
    Vec2 way = point - centre;
    return std::abs(glm::dot(way, right)) <= half.x && std::abs(glm::dot(way, Back())) <= half.y;
}

float Footprint::Distance(Vec2 point) const {
    Vec2 way = point - centre;
    // Zero inside. With half sizes 2 and 1, a point 5 across and 5 deep is 3 and 4 beyond, so 5
    // away.
    Vec2 beyond = glm::max(Vec2(std::abs(glm::dot(way, right)), std::abs(glm::dot(way, Back()))) - half, Vec2(0, 0));
    return glm::length(beyond);
}

Footprint BoxBetween(Vec2 low, Vec2 high) { return {(low + high) * 0.5f, {1, 0}, (high - low) * 0.5f}; }

// Tries only the two axes of a, which is why Overlap asks both ways round. Boxes that just touch
// count as apart.
static bool Apart(const Footprint &a, const Footprint &b) {
    Vec2 way = b.centre - a.centre;
    for (Vec2 axis : {a.right, a.Back()}) {
        float reach = std::abs(glm::dot(axis, b.right)) * b.half.x + std::abs(glm::dot(axis, b.Back())) * b.half.y;
        float own = axis == a.right ? a.half.x : a.half.y;
        if (std::abs(glm::dot(axis, way)) >= own + reach) return true;
    }
    return false;
}

bool Overlap(const Footprint &a, const Footprint &b) { return !Apart(a, b) && !Apart(b, a); }

bool Inside(const Footprint &box, const Outline &outline) {
    for (Vec2 corner : box.Corners())
        if (!Contains(outline, corner) && DistanceToEdge(outline, corner) > 0.05f) return false;
    // The box's corners alone don't suffice: a notch of the outline may reach in between them. The
    // box is shrunk by 0.1 m on each side so that a shared edge doesn't count.
    for (Vec2 corner : outline)
        if (Footprint{box.centre, box.right, box.half - Vec2(0.1f, 0.1f)}.Contains(corner)) return false;
    return Contains(outline, box.centre);
}

Vec3 MiddleOf(const GroundShape &shape) {
    Vec3 middle{0, 0, 0};
    for (const GroundPoint &point : shape)
        middle += point.position / static_cast<float>(shape.size());
    return middle;
}

// Points on the line go to both pieces, and only a true change of side adds one: with 3 m on one
// side and 1 m on the other, at t = 0.75. The result may be empty, or a mere point or edge where
// the shape only touches the line.
GroundShape Cut(const GroundShape &shape, Vec2 on, Vec2 along, GroundShape *outside) {
    GroundShape kept;
    auto side = [&](const GroundPoint &p) { return Cross(along, FromAbove(p.position) - on); };
    for (std::size_t i = 0; i < shape.size(); i++) {
        const GroundPoint &a = shape[i], &b = shape[(i + 1) % shape.size()];
        float sideA = side(a), sideB = side(b);
        if (sideA >= 0) kept.push_back(a);
        if (outside && sideA <= 0) outside->push_back(a);
        if ((sideA > 0 && sideB < 0) || (sideA < 0 && sideB > 0)) {
            float t = sideA / (sideA - sideB);
            GroundPoint between{a.position + (b.position - a.position) * t, a.pattern + (b.pattern - a.pattern) * t};
            kept.push_back(between);
            if (outside) outside->push_back(between);
        }
    }
    return kept;
}

// Cuts off one corner at a time that bends to the left and has no other point in its triangle.
// Each round removes exactly one point, so the loop ends.
std::vector<Outline> Triangles(const Outline &outline) {
    std::vector<Outline> triangles;
    Outline rest = outline;
    while (rest.size() > 3) {
        bool found = false;
        for (std::size_t i = 0; i < rest.size() && !found; i++) {
            Vec2 a = rest[(i + rest.size() - 1) % rest.size()], b = rest[i], c = rest[(i + 1) % rest.size()];
            if (Cross(b - a, c - b) <= 1e-4f) continue;
            bool empty = true;
            for (Vec2 p : rest) {
                // Compared by value, so another point at the same place doesn't block the cut.
                if (p == a || p == b || p == c) continue;
                if (Cross(b - a, p - a) >= 0 && Cross(c - b, p - b) >= 0 && Cross(a - c, p - c) >= 0) empty = false;
            }
            if (!empty) continue;
            triangles.push_back({a, b, c});
            rest.erase(rest.begin() + static_cast<long>(i));
            found = true;
        }
        if (!found) { // only points on a line are left
            auto flattest = rest.begin();
            float least = 1e9f;
            for (std::size_t i = 0; i < rest.size(); i++) {
                Vec2 a = rest[(i + rest.size() - 1) % rest.size()], b = rest[i], c = rest[(i + 1) % rest.size()];
                float bend = std::abs(Cross(b - a, c - b));
                if (bend < least) least = bend, flattest = rest.begin() + static_cast<long>(i);
            }
            rest.erase(flattest);
        }
    }
    if (rest.size() == 3 && Area(rest) > 1e-3f) triangles.push_back(rest);
    return triangles;
}

}
