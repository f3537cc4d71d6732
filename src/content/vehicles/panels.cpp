/*
 * Gathers the panels of a shell and turns them into triangles with suitable normals. The other
 * ways of adding all end in `Add`, which works out a panel's flat normal and stores it. `AddTo`
 * comes last, because it compares each panel with those it touches; panels in different
 * collections are never smoothed together.
 */
#include "content/vehicles/panels.h"

namespace content {

namespace {

constexpr float Together = 0.0008f; // metres between corners that count as one

// Packs a point into one key, 21 bits for each coordinate in steps of 1.6 mm. The mask stops the
// sign bits of a negative coordinate from spilling into the others.
std::int64_t PlaceOf(Vec3 point) {
    const auto step = [](float value) {
        return static_cast<std::int64_t>(std::lround(value / (Together * 2))) & 0x1fffff;
    };
    return step(point.x) << 42 | step(point.y) << 21 | step(point.z);
}

Vec3 Mirrored(Vec3 point) { return {-point.x, point.y, point.z}; }

}

void Panels::Add(Vec3 a, Vec3 b, Vec3 c, Vec3 d, int part, Color color) {
    // The diagonals give a normal even when two neighbouring corners coincide, where an edge would
    // have no length. A panel without area is dropped, as its normal could not be normalised.
    const Vec3 normal = glm::cross(c - a, d - b);
    if (glm::length(normal) < 1e-7f) return;
    panels.push_back({{a, b, c, d}, glm::normalize(normal), part, color});
}

void Panels::AddBothSides(Vec3 a, Vec3 b, Vec3 c, Vec3 d, int part, Color color) {
    Add(a, b, c, d, part, color);
    // Mirroring turns the winding round, so the corners are passed in reverse to keep the front
    // outside.
    Add(Mirrored(d), Mirrored(c), Mirrored(b), Mirrored(a), part, color);
}

void Panels::AddHull(const std::vector<Ring> &rings, int sides, const std::function<Dress(int ring, float turn)> &dress,
    float squareness) {
    const auto at = [&](const Ring &ring, int side) {
        // The remainder brings the last side back to exactly the first corner, closing the hull
        // without a seam.
        const float angle = 2 * Pi * static_cast<float>(side % sides) / static_cast<float>(sides);
        // An exponent of 1 gives an ellipse, which is squareness 2; more pushes the corners out.
        // At 45 degrees, 2.5 turns 0.707 into 0.758. The sign is put back afterwards because a
        // fractional power of a negative number is not a number.
        const auto rounded = [&](float value) { return SignOrZero(value) * std::pow(std::abs(value), 2 / squareness); };
        const float height = rounded(std::sin(angle));
        return Vec3(
            rounded(std::cos(angle)) * ring.halfWidth, ring.y + height * (height > 0 ? ring.up : ring.down), ring.z);
    };
    const int last = static_cast<int>(rings.size()) - 1;
    for (int side = 0; side < sides; ++side) {
        const float turn = (static_cast<float>(side) + 0.5f) / static_cast<float>(sides);
        for (int i = 0; i < last; ++i) {
            const Dress look = dress(i, turn);
            Add(at(rings[i + 1], side), at(rings[i + 1], side + 1), at(rings[i], side + 1), at(rings[i], side),
                look.part, look.color);
        }
        // Both ends are closed by triangles to the middle, the rear in opposite order so that it
        // faces backwards. At least two rings are needed.
        const Vec3 nose{0, rings[0].y, rings[0].z}, tail{0, rings[last].y, rings[last].z};
        const Dress front = dress(0, turn), back = dress(last - 1, turn);
        Add(at(rings[0], side), at(rings[0], side + 1), nose, nose, front.part, front.color);
        Add(at(rings[last], side + 1), at(rings[last], side), tail, tail, back.part, back.color);
    }
}

void Panels::AddTo(Mesh &mesh, float roundUpTo) const {
    std::unordered_map<std::int64_t, std::vector<int>> meeting;
    for (std::size_t i = 0; i < panels.size(); ++i) {
        for (const Vec3 &corner : panels[i].corners) {
            auto &list = meeting[PlaceOf(corner)];
            // A triangle has two corners in one place, and without this test its normal would
            // count twice there.
            if (list.empty() || list.back() != static_cast<int>(i)) list.push_back(static_cast<int>(i));
        }
    }
    const float alike = std::cos(roundUpTo * ToRadians);
    for (const Panel &panel : panels) {
        std::vector<int> corners;
        for (int i = 0; i < 4; ++i) {
            const Vec3 point = panel.corners[i];
            const int before = (i + 3) % 4;
            // Drops repeated corners, so a triangle yields three vertices. Corner 0 is always
            // kept, and the next line drops corner 3 where it closes onto it.
            if (glm::distance(point, panel.corners[before]) < Together && (i > 0 || !corners.empty())) continue;
            if (i == 3 && glm::distance(point, panel.corners[0]) < Together) continue;
            Vec3 normal = Zero;
            for (const int other : meeting[PlaceOf(point)]) {
                // The panel itself is in the list, so the sum holds at least its own normal.
                if (glm::dot(panels[other].normal, panel.normal) >= alike) normal += panels[other].normal;
            }
            corners.push_back(mesh.AddVertex(point, glm::normalize(normal), {}, panel.color));
        }
        for (std::size_t i = 2; i < corners.size(); ++i)
            mesh.AddTriangle(corners[0], corners[i - 1], corners[i], panel.part);
    }
}

}
