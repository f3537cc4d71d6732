#pragma once

#include "content/houses/dyes.h"

namespace content::houses {

/// Sides of a board that nobody sees are left out.
namespace side {
enum : int { Left = 1, Right = 2, Bottom = 4, Top = 8, Back = 16, Front = 32, All = 63 }; // -x +x -y +y -z +z
}

/// Builds furniture from a few kinds of pieces. Places and sizes in metres.
class Joiner {
public:
    explicit Joiner(Mesh &mesh) : mesh(mesh) {}

    /// A box between two corners. The light that gets into corners: lower edges are a little darker.
    void Board(Vec3 low, Vec3 high, Dye dye, int sides = side::All, float shade = 1);
    /// The same, turned about its middle.
    void Leaning(Vec3 middle, Vec3 size, Quat turn, Dye dye, float shade = 1);
    /// A soft box with round edges.
    void Cushion(Vec3 low, Vec3 high, Dye dye, float round = 0.05f, float shade = 1, int sides = side::All);
    /// Stands on its foot and gets thinner downwards.
    void Leg(Vec3 foot, float height, float thick, Dye dye, float thin = 0.6f);
    /// Turned round an upright axis: (radius, height) from bottom to top.
    void Turned(Vec3 foot, const std::vector<Vec2> &profile, int sides, Dye dye, float shade = 1);
    void Rod(Vec3 from, Vec3 to, float radius, Dye dye, int sides = 5);
    /// A flat bar before a front that looks to +x, upright or lying.
    void Handle(Vec3 at, bool upright, Dye dye = Dye::Steel, float length = 0.12f);
    void Ball(Vec3 middle, Vec3 radii, Dye dye, int rings = 5, int sides = 8, float shade = 1);
    /// Corners clockwise as seen from the front, from the lower left.
    void Sheet(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Dye dye, float shade = 1, bool bothSides = false);
    void Picture(Vec3 a, Vec3 b, Vec3 c, Vec3 d, int picture, float shade = 1);
    void Blade(Vec3 root, Vec3 tip, Vec3 side, Dye dye, float shade = 1); // a leaf, seen from both sides

private:
    void Colour(std::size_t first, Dye dye);

    Mesh &mesh;
};

}
