/*
 * Builds trees, the beds round their feet and their shade shapes as triangles in a mesh. DrawTree
 * sends pines and palms to their own routines and gives everything else a trunk and a crown of
 * leaves. Each crown, near or far, ends in DrawCrown, which bends an icosahedron into uneven
 * clumps. Crown works out from the placed thing alone where trunk and leaves meet, so the near,
 * far and shade forms agree without passing anything between them. The thing's variant picks
 * shape, colour and seed.
 */
#include "content/city/model.h"
#include "content/city/quarters.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace content::city {

namespace {

struct Solid {
    std::array<Vec3, 12> corners;
    std::array<std::array<int, 3>, 20> faces; // clockwise from outside
};

/// Twenty equal triangles round the middle.
const Solid &Icosahedron() {
    // Built once, on the first call, and shared from then on, so callers may keep the reference.
    // As a² + b² = 1, each corner lies at distance 1 from the middle, and multiplying by radii
    // gives an ellipsoid of that size.
    static const Solid solid = [] {
        constexpr float a = 0.5257311f, b = 0.8506508f;
        Solid made{{{{-a, b, 0}, {a, b, 0}, {-a, -b, 0}, {a, -b, 0}, {0, -a, b}, {0, a, b}, {0, -a, -b}, {0, a, -b},
                       {b, 0, -a}, {b, 0, a}, {-b, 0, -a}, {-b, 0, a}}},
            {{{0, 11, 5}, {0, 5, 1}, {0, 1, 7}, {0, 7, 10}, {0, 10, 11}, {1, 5, 9}, {5, 11, 4}, {11, 10, 2}, {10, 7, 6},
                {7, 1, 8}, {3, 9, 4}, {3, 4, 2}, {3, 2, 6}, {3, 6, 8}, {3, 8, 9}, {4, 9, 5}, {2, 4, 11}, {6, 2, 10},
                {8, 6, 7}, {9, 8, 1}}}};
        for (auto &face : made.faces) {
            const Vec3 p = made.corners[static_cast<std::size_t>(face[0])],
                       q = made.corners[static_cast<std::size_t>(face[1])],
                       r = made.corners[static_cast<std::size_t>(face[2])];
            // The table's order of corners need not be uniform: a face whose cross product points
            // to the middle gets two corners swapped. DrawCrown takes its normals from this order,
            // so without the swap some would point inwards.
            if (glm::dot(glm::cross(q - p, r - p), p + q + r) < 0) std::swap(face[1], face[2]);
        }
        return made;
    }();
    return solid;
}

struct Clump {
    Vec3 centre, radii;
    // Dividing by the radii turns the ellipsoid into a unit ball. The limit of 0.93 instead of 1
    // keeps faces that lie just under the surface.
    bool Holds(Vec3 place) const { return glm::length((place - centre) / radii) < 0.93f; }
};

/// A crown of clumps, with one play of light over all of them. What lies inside another clump is left out.
void DrawCrown(Mesh &mesh, const std::vector<Clump> &clumps, Color color, int seed) {
    // The span of height covers all clumps together, so the light runs on from one clump to the
    // next instead of starting afresh in each. At least one clump must have some height, because
    // the colour step divides by high - low.
    float low = 1e9f, high = -1e9f;
    for (const Clump &clump : clumps)
        low = std::min(low, clump.centre.y - clump.radii.y), high = std::max(high, clump.centre.y + clump.radii.y);
    const Color below{color.r * 0.80f, color.g * 0.86f, color.b * 0.98f},
        above{color.r * 1.46f, color.g * 1.40f, color.b * 1.12f};
    // Every vertex uses the same texture point, so differences in colour come from the vertex
    // colours alone.
    const Vec2 plain{0.5f, BandOf(Row::Plain).At(0.5f)};
    const Solid &solid = Icosahedron();
    Dice dice(static_cast<std::uint64_t>(seed));
    for (const Clump &clump : clumps) {
        std::array<Vec3, 12> corners;
        // Each clump takes 13 numbers from the dice, one turn and twelve corner lengths, before
        // any face is tested. Leaving out a hidden face therefore doesn't change the clumps after
        // it, but reordering the draws would.
        const float turn = dice.Real(0, 6.28f);
        for (std::size_t i = 0; i < corners.size(); i++) {
            const Vec3 way = solid.corners[i];
            const Vec3 turned{way.x * std::cos(turn) - way.z * std::sin(turn), way.y,
                way.x * std::sin(turn) + way.z * std::cos(turn)};
            // The highest corner reaches at most 0.851 * 1.08 = 0.92 of the radius, so the share
            // of height used for the colour stays between 0 and 1.
            corners[i] = clump.centre + turned * clump.radii * dice.Real(0.92f, 1.08f);
        }
        for (const auto &face : solid.faces) {
            const Vec3 points[]{corners[static_cast<std::size_t>(face[0])], corners[static_cast<std::size_t>(face[1])],
                corners[static_cast<std::size_t>(face[2])]};
            // A face goes only if one single other clump holds all three corners. If its corners
            // are spread over two clumps it stays, since part of it may show between them.
            const bool hidden = std::any_of(clumps.begin(), clumps.end(), [&](const Clump &other) {
                return &other != &clump && std::all_of(std::begin(points), std::end(points),
                                               [&](Vec3 point) { return other.Holds(point); });
            });
            if (hidden) continue;
            const Vec3 normal = glm::normalize(glm::cross(points[1] - points[0], points[2] - points[0]));
            // Each face has three vertices of its own with one common normal, which gives flat
            // facets. The triangle relies on AddVertex handing out consecutive numbers.
            int first = -1;
            for (const Vec3 point : points) {
                const int vertex =
                    mesh.AddVertex(point, normal, plain, engine::Lerp(below, above, (point.y - low) / (high - low)));
                if (first < 0) first = vertex;
            }
            mesh.AddTriangle(first, first + 1, first + 2);
        }
    }
}

enum class Shape { Round, Tall, Spreading };

/// Where the leaves of a tree are, from its foot.
struct Crown {
    // The order of these fields matters: middle is set up from trunk, so trunk must be declared
    // before it.
    Shape shape;
    float trunk;
    Vec3 middle, radii;

    // The variant holds two choices: variant % 5 is the colour and variant / 5 % 3 the shape, so 7
    // means colour 2 and Tall. It must not be negative, as both serve as indexes.
    Crown(const PlacedThing &thing)
        : shape(static_cast<Shape>(thing.variant / 5 % 3)), trunk((IsStreetTree(thing) ? 3.3f : 2.3f) * thing.size),
          middle(thing.position + Vec3(0, trunk, 0)) {
        constexpr Vec3 sizes[]{{2.0f, 1.75f, 2.0f}, {1.55f, 2.35f, 1.55f}, {2.55f, 1.35f, 2.55f}};
        radii = sizes[static_cast<std::size_t>(shape)] * thing.size;
        // The crown hangs 0.12 of its radius below the trunk's top, so no gap shows. A round
        // street tree of size 1 has its trunk top at 3.3, its middle at 4.84 and its lower edge at
        // 3.09.
        middle.y += radii.y * 0.88f;
    }
};

void DrawLeaves(Mesh &mesh, const PlacedThing &thing, Color leaves) {
    const Crown crown(thing);
    // Four clumps, the last on top; each in degrees and shares of the crown
    struct Part {
        // Turn is added to the tree's yaw, out and up shift the clump by shares of the crown's
        // radii, and wide and tall scale it. With out 0.42 and wide 0.62 a clump reaches 1.04 of
        // the crown's radius.
        float turn, out, up, wide, tall;
    };
    constexpr Part round[]{{0, 0.42f, -0.12f, 0.62f, 0.62f}, {125, 0.42f, -0.20f, 0.60f, 0.60f},
        {240, 0.40f, -0.05f, 0.62f, 0.62f}, {60, 0.16f, 0.38f, 0.62f, 0.62f}},
        tall[]{{0, 0.34f, -0.42f, 0.74f, 0.50f}, {180, 0.34f, -0.34f, 0.72f, 0.50f}, {90, 0.14f, 0.10f, 0.74f, 0.48f},
            {250, 0.08f, 0.54f, 0.54f, 0.46f}},
        spreading[]{{0, 0.56f, -0.10f, 0.46f, 0.70f}, {115, 0.54f, -0.26f, 0.46f, 0.66f}, {235, 0.56f, 0, 0.46f, 0.70f},
            {300, 0.10f, 0.24f, 0.60f, 0.76f}};
    std::vector<Clump> clumps;
    // All three tables need the same number of parts, because the conditional can only choose
    // between arrays of one type.
    for (const Part &part : crown.shape == Shape::Round ? round : crown.shape == Shape::Tall ? tall : spreading) {
        const Vec2 out = FromYaw(thing.yaw + part.turn) * part.out;
        clumps.push_back({crown.middle + Vec3(out.x, part.up, out.y) * crown.radii,
            crown.radii * Vec3(part.wide, part.tall, part.wide)});
    }
    DrawCrown(mesh, clumps, leaves, thing.variant + 1);
}

void DrawPine(Model &model, const PlacedThing &thing, bool near) {
    const float size = thing.size;
    if (near)
        model.brush.Post(
            model.foot - Vec3(0, 0.4f, 0), 1.6f * size + 0.4f, 0.2f * size, 4, BarkTone, 0.2f * size, false);
    const Color green = Shade({0.20f, 0.42f, 0.27f}, 0.9f + 0.05f * static_cast<float>(thing.variant % 5));
    const int layers = near ? 3 : 1;
    for (int i = 0; i < layers; i++) {
        const float part = near ? static_cast<float>(i) : 0.5f;
        const float low = (1.2f + 1.7f * part) * size, tall = (near ? 3.0f : 6.0f) * size;
        model.brush.Post(model.foot + Vec3(0, low, 0), tall, (2.0f - 0.5f * part) * size, near ? 6 : 4,
            Shade(green, 0.9f + 0.1f * part), 0.02f);
    }
}

// Only the trunk's height follows the thing's size; its thickness and the leaves stay the same.
// Leaves are spread evenly, 45 degrees apart near and 72 from afar.
void DrawPalm(Model &model, const PlacedThing &thing, bool near) {
    const float height = 6.2f * thing.size;
    model.brush.Post(
        model.foot - Vec3(0, 0.2f, 0), height + 0.2f, 0.22f, near ? 5 : 3, {0.62f, 0.50f, 0.38f}, 0.14f, false);
    const Vec3 top = model.foot + Vec3(0, height, 0);
    const int leaves = near ? 8 : 5;
    for (int i = 0; i < leaves; i++) {
        const Vec2 out = FromYaw(thing.yaw + 360.0f * static_cast<float>(i) / static_cast<float>(leaves)),
                   side = LeftOf(out) * 0.42f;
        const Vec3 bend = top + OnGround(out * 1.5f, 0.45f), tip = top + OnGround(out * 2.9f, -0.75f);
        constexpr Color green{0.36f, 0.62f, 0.28f};
        // Each leaf is drawn twice, because the sign swaps a and b and so turns the triangles over
        // for the view from the other side, in a darker shade. Both edges drop 0.12 below the
        // bend, which leaves a ridge towards the top.
        for (const float face : {1.0f, -1.0f}) {
            const Vec3 a = bend + OnGround(side * face, -0.12f), b = bend - OnGround(side * face, 0.12f);
            model.brush.Triangle(top, a, b, Shade(green, face > 0 ? 1 : 0.8f));
            model.brush.Triangle(a, tip, b, Shade(green, face > 0 ? 0.95f : 0.75f));
        }
    }
}

/// Three triangles that meet among the leaves
void DrawThinTrunk(Brush brush, const PlacedThing &thing) {
    const Vec3 top = thing.position + Vec3(0, (IsStreetTree(thing) ? 5.6f : 4.6f) * thing.size, 0);
    for (int i = 0; i < 3; i++) {
        const float yaw = 120.0f * static_cast<float>(i);
        brush.Triangle(top, thing.position + OnGround(FromYaw(yaw) * (0.3f * thing.size), 0),
            thing.position + OnGround(FromYaw(yaw + 120) * (0.3f * thing.size), 0), BarkTone);
    }
}

}

// A negative variant would become a huge index after the cast, so callers must pass zero or more.
Color LeavesOf(int variant) {
    const Color greens[]{{0.36f, 0.58f, 0.25f}, {0.29f, 0.52f, 0.25f}, {0.43f, 0.62f, 0.26f}, {0.52f, 0.60f, 0.23f},
        {0.26f, 0.49f, 0.30f}};
    return greens[static_cast<std::size_t>(variant % 5)];
}

void DrawClump(Mesh &mesh, Vec3 centre, Vec3 radii, Color color, int seed) {
    DrawCrown(mesh, {{centre, radii}}, color, seed);
}

void DrawTree(Model &model, const PlacedThing &thing, bool near) {
    if (thing.thing == Thing::Pine) return DrawPine(model, thing, near);
    if (thing.thing == Thing::Palm) return DrawPalm(model, thing, near);
    Mesh &mesh = model.brush.mesh;
    const Crown crown(thing);
    const Color leaves = QuarterAt(FromAbove(thing.position)).leaves[static_cast<std::size_t>(thing.variant % 5)];
    if (!near) {
        DrawThinTrunk(model.brush, thing);
        DrawClump(mesh, crown.middle, crown.radii * 0.96f, leaves, thing.variant + 1);
        return;
    }
    // The fork lies below the crown's lower edge: 2.57 against 3.09 for a round street tree of
    // size 1. The boughs start 0.12 under it, inside the trunk, and end 0.35 of the radius below
    // the crown's middle, hidden among the leaves.
    const float size = thing.size, fork = crown.trunk * 0.78f;
    model.brush.Post(model.foot - Vec3(0, 0.3f, 0), fork + 0.3f, 0.20f * size, 5, BarkTone, 0.14f * size, false);
    for (const float side : {1.0f, -1.0f}) // two boughs into the leaves
        model.Rod(model.foot + Vec3(0, fork - 0.12f, 0),
            crown.middle + OnGround(FromYaw(thing.yaw + 25) * (side * crown.radii.x * 0.42f), -crown.radii.y * 0.35f),
            0.11f * size, BarkTone);
    DrawLeaves(mesh, thing, leaves);
}

void DrawTreeBed(const PlacedThing &thing, Mesh &mesh) {
    constexpr float half = 0.62f, rim = 0.09f; // metres
    const Vec2 place = FromAbove(thing.position);
    Brush brush{mesh};
    // The inner square lies 8 mm above the larger one, so it covers the middle and leaves a rim of
    // 0.09 without the two surfaces fighting for the same depth.
    for (const auto &[size, up, color] :
        {std::tuple{half + rim, 0.012f, Color{0.88f, 0.85f, 0.79f}}, {half, 0.02f, Color{0.36f, 0.27f, 0.21f}}})
        brush.Flat(Footprint{place, {1, 0}, {size, size}}.Corners(), thing.position.y + up, color);
}

void DrawTreeShade(const PlacedThing &thing, Mesh &mesh) {
    Model model(thing, mesh);
    if (thing.thing != Thing::Tree) return DrawTree(model, thing, false);
    const Crown crown(thing); // smaller than the crown, which would lie in its own shade
    DrawThinTrunk(model.brush, thing);
    DrawClump(mesh, crown.middle, crown.radii * 0.72f, {}, thing.variant + 1);
}

}
