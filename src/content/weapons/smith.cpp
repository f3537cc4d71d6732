/*
 * Appends solids to one growing mesh, in the colour chosen last. Flat parts go through `Plate`,
 * which turns a side view into walls, bevels and two flat sides and hands their triangles to
 * `Face`; `Ring` uses `Face` too, while boxes and other round parts go to the mesh's own methods.
 * Building calls return the same object, so they chain. Choose the colour before the part it is
 * for; methods that change it for a detail put it back.
 */
#include "content/weapons/smith.h"

namespace content::weapons {

namespace {

constexpr Color Bare{0.80f, 0.82f, 0.86f}; // what shows where edges are worn
// Share of `Bare` mixed into the paint on bevels: black becomes about (0.27, 0.28, 0.29).
constexpr float Worn = 0.34f;

// Positive when b turns left from a, negative when it turns right, zero when they are parallel.
float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

// Corners of the triangles that fill an outline which turns left
std::vector<std::array<int, 3>> Fill(const std::vector<Vec2> &outline) {
    std::vector<int> left(outline.size());
    for (std::size_t i = 0; i < left.size(); ++i)
        left[i] = static_cast<int>(i);
    std::vector<std::array<int, 3>> triangles;
    // Cuts off one ear at a time, a corner whose triangle lies inside the outline and holds no
    // other corner, so n corners give n - 2 triangles. The outline needs at least three corners,
    // because the last triangle reads three.
    while (left.size() > 3) {
        std::size_t cut = 0;
        for (; cut < left.size(); ++cut) {
            const int before = left[(cut + left.size() - 1) % left.size()], at = left[cut],
                      after = left[(cut + 1) % left.size()];
            const Vec2 a = outline[before], b = outline[at], c = outline[after];
            // Hollow and straight corners are no ears.
            if (Cross(b - a, c - b) <= 0) continue;
            const bool free = std::none_of(left.begin(), left.end(), [&](int other) {
                if (other == before || other == at || other == after) return false;
                const Vec2 p = outline[other];
                return Cross(b - a, p - a) >= 0 && Cross(c - b, p - b) >= 0 && Cross(a - c, p - c) >= 0;
            });
            if (free) break;
        }
        // Without this the next lines would read and erase past the end of the list.
        if (cut == left.size()) cut = 0; // a crossed outline: fill it somehow
        triangles.push_back({left[(cut + left.size() - 1) % left.size()], left[cut], left[(cut + 1) % left.size()]});
        left.erase(left.begin() + static_cast<std::ptrdiff_t>(cut));
    }
    triangles.push_back({left[0], left[1], left[2]});
    return triangles;
}

}

// Gives each triangle vertices of its own, so neighbours can differ in normal and colour. The
// normals also decide which way it faces, so callers may pass the corners in either turning
// direction.
void Smith::Face(Vec3 a, Vec3 b, Vec3 c, Vec3 normalA, Vec3 normalB, Vec3 normalC) {
    const Vec3 facing = glm::cross(b - a, c - a);
    // Drops triangles that have shrunk to a line or a point: the limit is an area of 5e-9 square
    // metres.
    if (glm::dot(facing, facing) < 1e-16f) return;
    const int first = mesh->AddVertex(a, normalA, {0, 0}, color);
    mesh->AddVertex(b, normalB, {0, 0}, color);
    mesh->AddVertex(c, normalC, {0, 0}, color);
    const bool front = glm::dot(facing, normalA + normalB + normalC) > 0;
    mesh->AddTriangle(first, front ? first + 1 : first + 2, front ? first + 2 : first + 1);
}

Smith &Smith::Plate(std::vector<Vec2> outline, float width, float edge, float x) {
    const std::size_t count = outline.size();
    float area = 0;
    // Sums to twice the signed area: a unit square gives 2 when it turns left and -2 when it turns
    // right. The outward directions and `Fill` below both need a left turn.
    for (std::size_t i = 0; i < count; ++i)
        area += Cross(outline[i], outline[(i + 1) % count]);
    if (area < 0) std::reverse(outline.begin(), outline.end());

    constexpr float SoftCorner = 0.75f; // cosine up to which neighbouring edges shade as one curve
    std::vector<Vec2> outward(count), inner(count);
    for (std::size_t i = 0; i < count; ++i) {
        const Vec2 along = Normalized(outline[(i + 1) % count] - outline[i]);
        // The right-hand side of the direction of travel, which is outside once the outline turns
        // left: an edge along (1, 0) gets (0, -1).
        outward[i] = {along.y, -along.x};
    }
    for (std::size_t i = 0; i < count; ++i) {
        const Vec2 before = outward[(i + count - 1) % count], after = outward[i];
        const Vec2 middle = Normalized(before + after);
        // Moves the corner so that both its edges shift inwards by `edge`. At a right angle the
        // dot product is 0.707, so 0.002 becomes 0.0028 along the diagonal. The floor of 0.4
        // limits the shift at sharp corners to 2.5 times `edge`.
        inner[i] = outline[i] - middle * (edge / std::max(glm::dot(middle, after), 0.4f));
    }
    const auto normalAt = [&](std::size_t edgeNumber, std::size_t corner) {
        // `corner` is the edge's own number for its start, where the previous edge is the
        // neighbour, or the next edge's number for its end. Edges that differ by less than about
        // 41 degrees share a normal; sharper corners keep a crease.
        const Vec2 own = outward[edgeNumber],
                   other = outward[corner == edgeNumber ? (edgeNumber + count - 1) % count : corner];
        const Vec2 normal = glm::dot(own, other) > SoftCorner ? Normalized(own + other) : own;
        return Vec3(0, normal.y, normal.x);
    };
    const auto at = [](Vec2 place, float side) { return Vec3(side, place.y, place.x); };

    const float half = width / 2, shoulder = half - edge;
    for (std::size_t i = 0; i < count; ++i) {
        const std::size_t next = (i + 1) % count;
        const Vec3 normal = normalAt(i, i), nextNormal = normalAt(i, next);
        const Vec3 a = at(outline[i], x - shoulder), b = at(outline[next], x - shoulder),
                   c = at(outline[next], x + shoulder), d = at(outline[i], x + shoulder);
        Face(a, b, c, normal, nextNormal, nextNormal);
        Face(a, c, d, normal, nextNormal, normal);
        // With an edge of 0 `inner` equals the outline, so the walls already reach the flat sides.
        if (edge <= 0) continue;
        // `Face` reads `color`, so the worn tint must be undone before the next wall is made.
        const Color kept = std::exchange(color, Lerp(color, Bare, Worn));
        for (float side : {-1.0f, 1.0f}) {
            const Vec3 out(side, 0, 0);
            const Vec3 e = at(outline[i], x + side * shoulder), f = at(outline[next], x + side * shoulder),
                       g = at(inner[next], x + side * half), h = at(inner[i], x + side * half);
            // The normals go from the wall's to the side's across the bevel, which makes a flat
            // strip shade as if rounded.
            Face(e, f, g, normal, nextNormal, out);
            Face(e, g, h, normal, out, out);
        }
        color = kept;
    }
    // `inner` has one corner for each corner of the outline, in the same order, so triangles found
    // on the outline also fit the smaller flat sides.
    for (const auto &corners : Fill(outline)) {
        for (float side : {-1.0f, 1.0f}) {
            const Vec3 out(side, 0, 0);
            Face(at(inner[corners[0]], x + side * half), at(inner[corners[1]], x + side * half),
                at(inner[corners[2]], x + side * half), out, out, out);
        }
    }
    return *this;
}

Smith &Smith::Block(float back, float front, float low, float high, float width, float edge, float x) {
    return Plate({{back, low}, {front, low}, {front, high}, {back, high}}, width, edge, x);
}

Smith &Smith::Box(Vec3 centre, Vec3 size, Quat rotation) {
    mesh->AddBox(centre, size, color, 0, rotation);
    return *this;
}

// A negative `frontRadius` means no taper.
Smith &Smith::Tube(float back, float front, float y, float radius, float frontRadius, int sides, float x) {
    mesh->AddCylinder({x, y, back}, {x, y, front}, radius, frontRadius < 0 ? radius : frontRadius, sides, color);
    return *this;
}

Smith &Smith::Rod(Vec3 from, Vec3 to, float radius, int sides) {
    mesh->AddCylinder(from, to, radius, radius, sides, color);
    return *this;
}

Smith &Smith::Ball(Vec3 centre, Vec3 radii, int rings, int sides) {
    mesh->AddSphere(centre, radii, rings, sides, color);
    return *this;
}

// Sweeps a circle of radius `thickness` round a larger one. A `share` below 1 makes an arc, with
// all `around` segments spread over it and its ends left open.
Smith &Smith::Ring(Vec3 centre, float radius, float thickness, Quat rotation, int around, int sides, float share) {
    const auto point = [&](int i, int j, Vec3 &normal) {
        const float turn = 2 * Pi * share * static_cast<float>(i) / static_cast<float>(around),
                    round = 2 * Pi * static_cast<float>(j) / static_cast<float>(sides);
        const Vec3 out(std::cos(turn), std::sin(turn), 0);
        normal = rotation * (out * std::cos(round) + Vec3(0, 0, std::sin(round)));
        return centre + rotation * (out * radius) + normal * thickness;
    };
    for (int i = 0; i < around; ++i) {
        for (int j = 0; j < sides; ++j) {
            Vec3 na, nb, nc, nd;
            const Vec3 a = point(i, j, na), b = point(i + 1, j, nb), c = point(i + 1, j + 1, nc),
                       d = point(i, j + 1, nd);
            Face(a, b, c, na, nb, nc);
            Face(a, c, d, na, nc, nd);
        }
    }
    return *this;
}

Smith &Smith::Turned(const std::vector<Vec2> &profile, int sides, const Mat4 &at) {
    mesh->AddTurned(profile, sides, color, 0, at);
    return *this;
}

Smith &Smith::Bore(float front, float y, float radius, float x) {
    const Color kept = color;
    color = {0.01f, 0.01f, 0.01f};
    // Ends 0.6 mm ahead of `front`, so that its end does not lie in one plane with that of a tube
    // ending there.
    mesh->AddCylinder({x, y, front - 0.001f}, {x, y, front + 0.0006f}, radius, radius, 8, color);
    color = kept;
    return *this;
}

Smith &Smith::Guard(float back, float front, float high, float low, float width) {
    const float thick = 0.0035f;
    // One outline runs along the outside of the bow and back along its inside, 3.5 mm away at the
    // front, leaving the finger's space open.
    Plate({{back, low + 0.006f}, {back + 0.008f, low}, {front - 0.006f, low}, {front, low + 0.008f}, {front, high},
              {front - thick, high}, {front - thick, low + 0.009f}, {front - 0.008f, low + thick},
              {back + 0.008f, low + thick}, {back, low + 0.01f}},
        width, 0.001f);
    const float middle = Lerp(back, front, 0.45f);
    return Plate(
        {{middle, high}, {middle + 0.005f, high}, {middle + 0.003f, (high + low) / 2}, {middle + 0.007f, low + 0.007f},
            {middle + 0.003f, low + 0.007f}, {middle - 0.001f, (high + low) / 2}},
        width * 0.8f, 0.001f);
}

Smith &Smith::Rail(float back, float front, float y, float width, int teeth) {
    mesh->AddBox({0, y + 0.0015f, (back + front) / 2}, {width * 0.8f, 0.003f, front - back}, color);
    // Each tooth fills 55% of its step and the rest is gap: 0.12 m with 6 teeth gives steps of 20
    // mm and teeth of 11 mm.
    const float step = (front - back) / static_cast<float>(teeth);
    for (int i = 0; i < teeth; ++i)
        mesh->AddBox(
            {0, y + 0.0045f, back + step * (static_cast<float>(i) + 0.5f)}, {width, 0.003f, step * 0.55f}, color);
    return *this;
}

Smith &Smith::Magazine(float z, float top, float bottom, float depth, float width, float bend) {
    // A straight magazine needs just its four corners; a curved one gets four pieces on each long
    // side.
    const int steps = bend == 0 ? 1 : 4;
    std::vector<Vec2> outline;
    // Grows with the square of the way down, so the top stays in place: a bend of 0.04 has moved
    // 0.01 halfway and 0.04 at the end.
    const auto forward = [&](float share) { return z + bend * share * share; };
    for (int i = 0; i <= steps; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(steps);
        outline.push_back({forward(share) - depth / 2, Lerp(top, bottom, share)});
    }
    const float lean = bend == 0 ? 0 : 0.3f * bend; // the floor plate stands square on the curve
    // Goes back up the other side to close the outline; `Plate` accepts either turning direction.
    for (int i = steps; i >= 0; --i) {
        const float share = static_cast<float>(i) / static_cast<float>(steps);
        outline.push_back({forward(share) + depth / 2, Lerp(top, bottom + lean, share)});
    }
    Plate(outline, width, 0.002f);
    const Color kept = color;
    color = color * 0.7f;
    const float end = forward(1);
    // The floor plate sticks out 2 mm at back and front and 1.5 mm on each flank, and follows the
    // same lean as the body's end.
    Plate({{end - depth / 2 - 0.002f, bottom - 0.004f}, {end + depth / 2 + 0.002f, bottom + lean - 0.004f},
              {end + depth / 2 + 0.002f, bottom + lean + 0.003f}, {end - depth / 2 - 0.002f, bottom + 0.003f}},
        width + 0.003f, 0.001f);
    color = kept;
    return *this;
}

}
