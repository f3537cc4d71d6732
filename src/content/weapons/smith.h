#pragma once

#include "engine/mesh.h"

namespace content::weapons {

using namespace engine;

/// Builds weapons from plates and tubes. Metres; forward is z, up is y, and the right palm closes round the origin.
class Smith {
public:
    Smith() : mesh(std::make_shared<Mesh>()) {}

    Smith &Paint(Color to) {
        color = to;
        return *this;
    }
    /// A side view (z, y) of some thickness with rounded edges. Corners in any turning direction, hollows allowed.
    Smith &Plate(std::vector<Vec2> outline, float width, float edge = 0.002f, float x = 0);
    Smith &Block(float back, float front, float low, float high, float width, float edge = 0.002f, float x = 0);
    Smith &Box(Vec3 centre, Vec3 size, Quat rotation = NoRotation);
    Smith &Tube(float back, float front, float y, float radius, float frontRadius = -1, int sides = 10, float x = 0);
    Smith &Rod(Vec3 from, Vec3 to, float radius, int sides = 6);
    Smith &Ball(Vec3 centre, Vec3 radii, int rings = 8, int sides = 12);
    Smith &Ring(
        Vec3 centre, float radius, float thickness, Quat rotation, int around = 16, int sides = 6, float share = 1);
    Smith &Turned(const std::vector<Vec2> &profile, int sides, const Mat4 &at = Mat4(1));

    // What most firearms have
    Smith &Bore(float front, float y, float radius, float x = 0); // the dark hole at the muzzle
    Smith &Guard(
        float back, float front, float high, float low, float width = 0.008f); // round the trigger, trigger included
    Smith &Rail(float back, float front, float y, float width = 0.018f, int teeth = 6);
    Smith &Magazine(
        float z, float top, float bottom, float depth, float width, float bend = 0); // `bend` metres forward at its end

    std::shared_ptr<Mesh> Done() const { return mesh; }

private:
    void Face(Vec3 a, Vec3 b, Vec3 c, Vec3 normalA, Vec3 normalB, Vec3 normalC);

    std::shared_ptr<Mesh> mesh;
    Color color;
};

}
