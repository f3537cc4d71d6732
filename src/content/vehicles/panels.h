#pragma once

#include "core/game.h"
#include "engine/mesh.h"

#include <functional>
#include <vector>

namespace content {

using namespace game;

/// Collects the panels of a shell. Edges between them look round where the panels meet at a small angle and sharp
/// elsewhere.
class Panels {
public:
    /// Corners clockwise as seen from the front; where two of them coincide it is a triangle.
    void Add(Vec3 a, Vec3 b, Vec3 c, Vec3 d, int part, Color color = {});
    void AddBothSides(Vec3 a, Vec3 b, Vec3 c, Vec3 d, int part, Color color = {}); // the same again mirrored at x = 0

    /// A rounded cross-section of something long: its middle line lies at `y`.
    struct Ring {
        float z, y, halfWidth, up, down; // how far it reaches from there
    };
    struct Dress {
        int part;
        Color color = {};
    };
    /// Stretched over rings from front to rear. The dress is asked with the ring before a panel and the turn, 0 to 1,
    /// from the right upwards.
    void AddHull(const std::vector<Ring> &rings, int sides, const std::function<Dress(int ring, float turn)> &dress,
        float squareness = 2.4f);

    void AddTo(Mesh &mesh, float roundUpTo = 38) const; // degrees

private:
    struct Panel {
        Vec3 corners[4];
        Vec3 normal;
        int part;
        Color color;
    };
    std::vector<Panel> panels;
};

}
