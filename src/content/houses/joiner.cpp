/*
 * Appends simple pieces of furniture to one mesh that the caller owns and that must outlive the
 * joiner. A piece notes how many vertices there are, adds its own, and then has Colour give the
 * dye to everything from that count on. Shade travels separately, as a grey vertex colour.
 * Pictures skip Colour, because they bring their own range of places.
 */
#include "content/houses/joiner.h"

#include <cmath>

namespace content::houses {

namespace {

Color Grey(float shade) { return {shade, shade, shade}; }

}

// Has to run after the vertices are added: it first stretches the places to match the positions,
// then overwrites those from first on. Earlier pieces keep their dyes.
void Joiner::Colour(std::size_t first, Dye dye) {
    mesh.places.resize(mesh.positions.size());
    for (std::size_t i = first; i < mesh.places.size(); ++i)
        mesh.places[i] = PlaceOf(dye);
}

void Joiner::Sheet(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Dye dye, float shade, bool bothSides) {
    const std::size_t first = mesh.positions.size();
    mesh.AddQuad(a, b, c, d, Grey(shade));
    // The same corners in reverse order face the other way, a little darker: 0.92 for a shade of
    // 1.
    if (bothSides) mesh.AddQuad(d, c, b, a, Grey(shade * 0.92f));
    Colour(first, dye);
}

void Joiner::Picture(Vec3 a, Vec3 b, Vec3 c, Vec3 d, int picture, float shade) {
    Vec2 low, high;
    PlaceOfPicture(picture, low, high);
    // Places must be as many as positions before the quad comes, or its picture would land on
    // earlier vertices.
    mesh.places.resize(mesh.positions.size());
    mesh.AddQuad(a, b, c, d, Grey(shade), 0, low, high);
}

void Joiner::Board(Vec3 low, Vec3 high, Dye dye, int sides, float shade) {
    const std::size_t first = mesh.positions.size();
    // Zero picks the low corner's coordinate, one the high corner's.
    const auto corner = [&](int x, int y, int z) {
        return Vec3(x ? high.x : low.x, y ? high.y : low.y, z ? high.z : low.z);
    };
    // Corners a and d are the foot, b and c the head. Every face has its own four vertices, so
    // edges stay sharp. The normal comes from two edges, so neither may have zero length on a side
    // that is shown.
    const auto face = [&](int which, Vec3 a, Vec3 b, Vec3 c, Vec3 d, float foot, float head) {
        if (!(sides & which)) return;
        const Vec3 normal = glm::normalize(glm::cross(b - a, d - a));
        const int start = mesh.AddVertex(a, normal, {}, Grey(foot));
        mesh.AddVertex(b, normal, {}, Grey(head));
        mesh.AddVertex(c, normal, {}, Grey(head));
        mesh.AddVertex(d, normal, {}, Grey(foot));
        mesh.AddTriangle(start, start + 1, start + 2);
        mesh.AddTriangle(start, start + 2, start + 3);
    };
    // Low boards darken less at the foot: one 0.4 m tall has tall 0.6 and a foot of 0.904, and
    // from about 0.67 m on it stays at 0.84.
    const float tall = std::min(1.0f, (high.y - low.y) * 1.5f), foot = shade * (1 - 0.16f * tall);
    face(side::Front, corner(1, 0, 1), corner(1, 1, 1), corner(0, 1, 1), corner(0, 0, 1), foot, shade);
    face(side::Back, corner(0, 0, 0), corner(0, 1, 0), corner(1, 1, 0), corner(1, 0, 0), foot, shade);
    face(side::Right, corner(1, 0, 0), corner(1, 1, 0), corner(1, 1, 1), corner(1, 0, 1), foot, shade);
    face(side::Left, corner(0, 0, 1), corner(0, 1, 1), corner(0, 1, 0), corner(0, 0, 0), foot, shade);
    face(side::Top, corner(0, 1, 0), corner(0, 1, 1), corner(1, 1, 1), corner(1, 1, 0), shade, shade);
    face(side::Bottom, corner(0, 0, 1), corner(0, 0, 0), corner(1, 0, 0), corner(1, 0, 1), foot * 0.8f, foot * 0.8f);
    Colour(first, dye);
}

void Joiner::Leaning(Vec3 middle, Vec3 size, Quat turn, Dye dye, float shade) {
    const std::size_t first = mesh.positions.size();
    // Built round the origin first, so that the turn goes about the middle; only then is it moved
    // into place. Normals are turned but not moved.
    Board(-size * 0.5f, size * 0.5f, dye, side::All, shade);
    for (std::size_t i = first; i < mesh.positions.size(); ++i) {
        mesh.positions[i] = middle + turn * mesh.positions[i];
        mesh.normals[i] = turn * mesh.normals[i];
    }
}

/// A box whose faces are drawn in and whose edges are bevelled: 26 triangles where all sides show, with the normals of
/// something soft.
void Joiner::Cushion(Vec3 low, Vec3 high, Dye dye, float round, float shade, int sides) {
    const std::size_t first = mesh.positions.size();
    const Vec3 size = high - low, middle = (low + high) * 0.5f;
    // Keeps a rest of each face between the bevels: a cushion 0.1 m thick gets at most 0.045,
    // which leaves 0.01 m.
    round = std::min(round, std::min({size.x, size.y, size.z}) * 0.45f);
    // Three corners of the bevel for every corner of the box: one on each face
    int corners[8][3];
    // The bits of c choose the end on each axis: 1 for x, 2 for y, 4 for z. Corner 5 is right,
    // bottom, front.
    for (int c = 0; c < 8; ++c) {
        const Vec3 sign{c & 1 ? 1 : -1, c & 2 ? 1 : -1, c & 4 ? 1 : -1};
        for (int axis = 0; axis < 3; ++axis) {
            // The point is drawn in by the bevel on all axes, then pushed out to the face on one.
            // Its normal leans mostly to that face, which makes the light run softly over the
            // edge.
            Vec3 at = middle + sign * (size * 0.5f - round);
            at[axis] = middle[axis] + sign[axis] * size[axis] * 0.5f;
            Vec3 normal = sign * 0.45f;
            normal[axis] = sign[axis] * 1.6f;
            const float dark = c & 2 ? shade : shade * 0.86f;
            corners[c][axis] = mesh.AddVertex(at, glm::normalize(normal), {}, Grey(dark));
        }
    }
    // Callers needn't care about the order of corners: a triangle whose normal points to the
    // middle is turned round. This works because the shape is convex about its middle.
    const auto triangle = [&](int a, int b, int c) {
        const Vec3 normal =
            glm::cross(mesh.positions[static_cast<std::size_t>(b)] - mesh.positions[static_cast<std::size_t>(a)],
                mesh.positions[static_cast<std::size_t>(c)] - mesh.positions[static_cast<std::size_t>(a)]);
        const Vec3 out = (mesh.positions[static_cast<std::size_t>(a)] + mesh.positions[static_cast<std::size_t>(b)] +
                             mesh.positions[static_cast<std::size_t>(c)]) /
                             3.0f -
                         middle;
        if (glm::dot(normal, out) > 0)
            mesh.AddTriangle(a, b, c);
        else
            mesh.AddTriangle(a, c, b);
    };
    const auto quad = [&](int a, int b, int c, int d) { // round the rim
        triangle(a, b, c);
        triangle(a, c, d);
    };
    const int faces[3][2] = {{side::Left, side::Right}, {side::Bottom, side::Top}, {side::Back, side::Front}};
    for (int axis = 0; axis < 3; ++axis) {
        // Bits of the two axes across and of this one. For y, u is 4, v is 1 and w is 2.
        const int u = 1 << (axis + 1) % 3, v = 1 << (axis + 2) % 3, w = 1 << axis;
        for (int end = 0; end < 2; ++end) {
            if (!(sides & faces[axis][end])) continue;
            const int base = end ? w : 0;
            quad(corners[base][axis], corners[base | u][axis], corners[base | u | v][axis], corners[base | v][axis]);
        }
        // The four edges along this axis
        const int other1 = (axis + 1) % 3, other2 = (axis + 2) % 3;
        for (int edge = 0; edge < 4; ++edge) {
            const int base = (edge & 1 ? u : 0) | (edge & 2 ? v : 0);
            // A bevel goes only when both faces beside it are left out; otherwise the remaining
            // face would end in a gap.
            if (!(sides & faces[other1][edge & 1 ? 1 : 0]) && !(sides & faces[other2][edge & 2 ? 1 : 0])) continue;
            quad(corners[base][other1], corners[base | w][other1], corners[base | w][other2], corners[base][other2]);
        }
    }
    // Corners are closed whatever the sides. With all of them shown, 6 faces and 12 edges give 36
    // triangles, and these 8 make 44.
    for (const auto &corner : corners)
        triangle(corner[0], corner[1], corner[2]);
    Colour(first, dye);
}

// Four sloping sides without top or bottom, so the ends need something to hide them. At a
// thickness of 0.05 and thin 0.6, the half width goes from 0.025 above to 0.015 at the foot.
void Joiner::Leg(Vec3 foot, float height, float thick, Dye dye, float thin) {
    const std::size_t first = mesh.positions.size();
    const float top = thick / 2, bottom = top * thin;
    const Vec2 round[]{{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
    for (int i = 0; i < 4; ++i) {
        const Vec2 p = round[i], q = round[(i + 1) % 4];
        const Vec3 up{0, height, 0};
        mesh.AddQuad(foot + Vec3(q.x * bottom, 0, q.y * bottom), foot + up + Vec3(q.x * top, 0, q.y * top),
            foot + up + Vec3(p.x * top, 0, p.y * top), foot + Vec3(p.x * bottom, 0, p.y * bottom), Grey(0.94f));
    }
    Colour(first, dye);
}

void Joiner::Turned(Vec3 foot, const std::vector<Vec2> &profile, int sides, Dye dye, float shade) {
    const std::size_t first = mesh.positions.size();
    mesh.AddTurned(profile, sides, Grey(shade), 0, glm::translate(Mat4(1), foot));
    Colour(first, dye);
}

void Joiner::Rod(Vec3 from, Vec3 to, float radius, Dye dye, int sides) {
    const std::size_t first = mesh.positions.size();
    mesh.AddCylinder(from, to, radius, radius, sides, Grey(1), 0, radius > 0.03f);
    Colour(first, dye);
}

// The bar starts 12 mm before the given point and is 14 mm thick. Its left side faces the
// furniture and is left out.
void Joiner::Handle(Vec3 at, bool upright, Dye dye, float length) {
    const Vec3 half = upright ? Vec3(0, length / 2, 0.007f) : Vec3(0, 0.007f, length / 2);
    Board(at - half + Vec3(0.012f, 0, 0), at + half + Vec3(0.026f, 0, 0), dye,
        side::Right | side::Top | side::Bottom | side::Front | side::Back);
}

void Joiner::Ball(Vec3 middle, Vec3 radii, Dye dye, int rings, int sides, float shade) {
    const std::size_t first = mesh.positions.size();
    mesh.AddSphere(middle, radii, rings, sides, Grey(shade));
    Colour(first, dye);
}

// Two flat kites, widest at 55% of the length. The second swaps the belly's corners and so faces
// the other way, but both keep the normal that points up, and the underside is lit like the top.
// The side must not run along the blade, or there is no normal.
void Joiner::Blade(Vec3 root, Vec3 tip, Vec3 side, Dye dye, float shade) {
    const std::size_t first = mesh.positions.size();
    const Vec3 belly = root + (tip - root) * 0.55f;
    Vec3 normal = glm::normalize(glm::cross(tip - root, side));
    if (normal.y < 0) normal = -normal;
    for (const float face : {1.0f, -1.0f}) {
        const int a = mesh.AddVertex(root, normal, {}, Grey(shade * 0.7f)),
                  b = mesh.AddVertex(belly + side * face, normal, {}, Grey(shade)),
                  c = mesh.AddVertex(tip, normal, {}, Grey(shade * 1.08f)),
                  d = mesh.AddVertex(belly - side * face, normal, {}, Grey(shade * 0.95f));
        mesh.AddTriangle(a, b, c);
        mesh.AddTriangle(a, c, d);
    }
    Colour(first, dye);
}

}
