/*
 * Builds the fixed parts of a house from a ModelKind: walls, floor plates, windows, doors and
 * stairs. MakeBuilding picks the maker by recipe, and the kind's number then selects openings,
 * colours and other variants. Each maker adds to the Shape it is given: visible faces to body,
 * panes to glass, blocking boxes to solids and door leaves to parts. Walls and door openings have
 * to agree on the figures in OpeningOf, where a bottom of zero means a doorway and equal sides
 * mean an unbroken wall.
 */
#include "content/houses/recipes.h"

#include <cmath>

namespace content::houses {

namespace {

constexpr float Thick = 0.123f, SkirtingHeight = 0.09f, SkirtingDepth = 0.014f, DoorHeight = 2.25f;

Color Plain() { return {1, 1, 1}; }

// Draws wall pieces in the wall's own frame: x runs along it, y rises from the floor, the papered
// face lies at z = 0 and the back at -Thick. Whatever stands out into the room has a positive z.
class WallMaker {
public:
    WallMaker(Mesh &mesh, bool tiled) : mesh(mesh), tiled(tiled) {}

    /// A piece of the side that looks into the room, papered.
    void Face(float left, float right, float bottom, float top) {
        // Callers may pass empty pieces, such as the strip below a doorway, and rely on them being
        // dropped here.
        if (right - left < 0.001f || top - bottom < 0.001f) return;
        // The paper takes up the picture only as far as PaintedShare, which is reached at
        // WallHeight. Both coordinates follow from the place on the wall, not from the piece, so
        // the pattern runs on unbroken around an opening.
        const auto height = [](float y) { return y / WallHeight * PaintedShare; };
        mesh.AddQuad({right, bottom, 0}, {right, top, 0}, {left, top, 0}, {left, bottom, 0}, Plain(), 0,
            {right / WallPattern, height(bottom)}, {left / WallPattern, height(top)});
    }
    /// Plain white; corners clockwise from the lower left.
    void White(Vec3 a, Vec3 b, Vec3 c, Vec3 d, float shade = 1) {
        // One point for all corners, in the middle of the strip above the painted share, so no
        // paper pattern gets onto white parts.
        const Vec2 at{0.5f, (1 + PaintedShare) / 2};
        mesh.AddQuad(a, b, c, d, {shade, shade, shade}, 0, at, at);
    }
    void Skirting(float left, float right) {
        if (tiled || right - left < 0.001f) return;
        const float z = SkirtingDepth, y = SkirtingHeight;
        White({right, 0, z}, {right, y, z}, {left, y, z}, {left, 0, z}, 0.97f);
        White({right, y, z}, {right, y, 0}, {left, y, 0}, {left, y, z});
    }
    // The two corner orders are mirror images, so that each end faces away from the wall.
    void End(float x, bool right, float top) {
        const float z = -Thick;
        if (right)
            White({x, 0, z}, {x, top, z}, {x, top, 0}, {x, 0, 0}, 0.94f);
        else
            White({x, 0, 0}, {x, top, 0}, {x, top, z}, {x, 0, z}, 0.94f);
    }
    /// The depth of the wall around an opening, and a frame on its face.
    void Reveal(const WallOpening &o, bool door) {
        // The lining starts 2 mm behind the wall's back and comes 18 mm out of its face, where the
        // frame of width f lies.
        const float z = -Thick - 0.002f, f = 0.07f, out = 0.018f; // frame
        White({o.left, o.bottom, z}, {o.left, o.top, z}, {o.left, o.top, out}, {o.left, o.bottom, out}, 0.93f);
        White({o.right, o.bottom, out}, {o.right, o.top, out}, {o.right, o.top, z}, {o.right, o.bottom, z}, 0.93f);
        White({o.left, o.top, z}, {o.right, o.top, z}, {o.right, o.top, out}, {o.left, o.top, out}, 0.88f);
        if (!door)
            White({o.left, o.bottom, out}, {o.right, o.bottom, out}, {o.right, o.bottom, z}, {o.left, o.bottom, z});
        // A doorway's frame goes down to the floor, a window's goes f below the opening. At the
        // top it is cut off at WallHeight, so an opening that reaches the ceiling gets a top strip
        // of no height.
        const float low = door ? 0 : o.bottom - f, high = std::min(o.top + f, WallHeight);
        White({o.left, low, out}, {o.left, high, out}, {o.left - f, high, out}, {o.left - f, low, out});
        White({o.right + f, low, out}, {o.right + f, high, out}, {o.right, high, out}, {o.right, low, out});
        White({o.right, o.top, out}, {o.right, high, out}, {o.left, high, out}, {o.left, o.top, out});
        if (!door) White({o.right, low, out}, {o.right, o.bottom, out}, {o.left, o.bottom, out}, {o.left, low, out});
    }

private:
    Mesh &mesh;
    bool tiled;
};

/// Behind the glass lies the daylight; the picture's lower half shows a garden.
void Glaze(Mesh &glass, float left, float right, float bottom, float top, float z) {
    glass.AddQuad({right, bottom, z}, {right, top, z}, {left, top, z}, {left, bottom, z}, Plain());
}

// Puts the wall together around at most one opening. The opening must lie within the wall, in the
// same x as kind.low.
void MakeWall(const ModelKind &kind, const WallOpening &o, Shape &shape) {
    const float left = kind.low.x, right = left + kind.size.x, top = WallHeight;
    WallMaker wall(shape.body, kind.IsTiled());
    const auto solid = [&](float x0, float x1, float y0, float y1) {
        if (x1 - x0 > 0.01f && y1 - y0 > 0.01f) shape.solids.push_back({{x0, y0, -Thick}, {x1, y1, 0}});
    };
    wall.End(left, false, top);
    wall.End(right, true, top);
    // Equal sides are the sign for no opening, as in the empty value OpeningOf gives for numbers
    // it doesn't list.
    if (o.left == o.right) {
        wall.Face(left, right, 0, top);
        wall.Skirting(left, right);
        solid(left, right, 0, top);
        return;
    }
    const bool door = o.bottom == 0;
    // Full-height pieces left and right, then the strips below and above the opening. Where a
    // strip has no height, Face drops it.
    wall.Face(left, o.left, 0, top);
    wall.Face(o.right, right, 0, top);
    wall.Face(o.left, o.right, 0, o.bottom);
    wall.Face(o.left, o.right, o.top, top);
    // The 0.07 must match the frame width f in Reveal, or the skirting would run into the frame or
    // leave a gap. A doorway from 0.103 to 1.127 has skirting up to 0.033 and again from 1.197.
    // Under a window it runs through.
    wall.Skirting(left, door ? o.left - 0.07f : right);
    if (door) wall.Skirting(o.right + 0.07f, right);
    wall.Reveal(o, door);
    if (!door) {
        // A window blocks like a whole wall. Only a doorway leaves a gap, with boxes at its sides
        // and above it.
        solid(left, right, 0, top);
    } else {
        solid(left, o.left, 0, top);
        solid(o.right, right, 0, top);
        solid(o.left, o.right, o.top, top);
    }
    constexpr float Aside = 0.12f; // so that nobody looks past the pane
    // The pane lies 3 cm behind the wall's back and is larger than the opening, so a slanting look
    // through it still ends on the picture.
    if (!door)
        Glaze(shape.glass, o.left - Aside, o.right + Aside, o.bottom - Aside, std::min(o.top + Aside, WallHeight),
            -Thick - 0.03f);
    if (kind.number != 475 && kind.number != 476) return; // these bring their own window
    // Four upright bars, 5 cm wide, at the edges and the thirds. For an opening from 0.41 to 2.46
    // they stand at 0.41, 1.093, 1.777 and 2.46; the outer two are half hidden in the wall.
    for (int bar = 0; bar <= 3; ++bar) {
        const float x = o.left + (o.right - o.left) * static_cast<float>(bar) / 3;
        wall.White({x + 0.025f, o.bottom, -0.05f}, {x + 0.025f, o.top, -0.05f}, {x - 0.025f, o.top, -0.05f},
            {x - 0.025f, o.bottom, -0.05f});
    }
}

/// Floors and ceilings are seen from one side only; the edges of stair openings from several.
void MakePlate(const ModelKind &kind, Shape &shape) {
    const Vec3 low = kind.low, high = kind.High();
    const auto quad = [&](Vec3 a, Vec3 b, Vec3 c, Vec3 d) {
        shape.body.AddQuad(
            a, b, c, d, Plain(), 0, {a.x / FloorPattern, a.z / FloorPattern}, {c.x / FloorPattern, c.z / FloorPattern});
    };
    // The pattern is laid out in the model's own x and z, so its scale doesn't depend on the size
    // of the plate.
    quad({low.x, high.y, low.z}, {low.x, high.y, high.z}, {high.x, high.y, high.z}, {high.x, high.y, low.z});
    const bool edge = kind.number == 32 || kind.number == 464 || kind.number == 42 || kind.number == 43;
    if (edge) {
        Joiner joiner(shape.body);
        joiner.Board(low, high, Dye::White, side::All & ~side::Top);
        // Has to follow the board, because both lists are sized by the vertices present by then.
        // It replaces the values of the whole body, the upper face included, so the body must hold
        // nothing but this plate.
        shape.body.places.assign(shape.body.positions.size(), {0.5f, 0.5f});
        shape.body.colors.assign(shape.body.positions.size(), Plain()); // its lower side is a piece of ceiling
    }
    shape.solids.push_back({low, high});
}

// Draws frame, sill, bars and pane into a wall's opening. It adds no solid; the wall around it
// already blocks.
void MakeWindow(const ModelKind &kind, Shape &shape) {
    const float left = kind.low.x, right = left + kind.size.x, top = kind.size.y;
    Joiner joiner(shape.body);
    constexpr float Frame = 0.055f, Bar = 0.03f;
    // Each bar shows its front and the sides named by the caller, here those that look towards the
    // glass.
    const auto bar = [&](Vec3 low, Vec3 high, int sides) { joiner.Board(low, high, Dye::White, side::Front | sides); };
    bar({left, 0, -0.03f}, {left + Frame, top, 0.04f}, side::Right);
    bar({right - Frame, 0, -0.03f}, {right, top, 0.04f}, side::Left);
    bar({left + Frame, top - Frame, -0.03f}, {right - Frame, top, 0.04f}, side::Bottom);
    bar({left + Frame, 0, -0.03f}, {right - Frame, Frame, 0.04f}, side::Top);
    joiner.Board({left - 0.05f, -0.02f, 0.04f}, {right + 0.05f, 0.015f, 0.18f}, Dye::White,
        side::Front | side::Top | side::Bottom | side::Left | side::Right); // the sill reaches into the room
    const bool wide = kind.size.x > 1.3f, crossed = kind.number % 3 == 0;
    // The bound is one more than the number of upright bars: two for wide windows, one for narrow
    // crossed ones, otherwise none. A window 1.5 m wide has them at 0.5 and 1.0 m from its left
    // edge, a crossed one of 1.2 m at 0.6 m.
    for (int i = 1; i < (wide ? 3 : crossed ? 2 : 1); ++i) {
        const float x = left + kind.size.x * static_cast<float>(i) / (wide ? 3 : 2);
        bar({x - Bar, Frame, -0.02f}, {x + Bar, top - Frame, 0.03f}, side::Left | side::Right);
    }
    // The crossbar ends 2 mm short of the upright bars' front, so the two faces don't flicker
    // where they meet.
    if (crossed && top > 1)
        bar({left + Frame, top * 0.68f - Bar, -0.02f}, {right - Frame, top * 0.68f + Bar * 0.4f, 0.028f},
            side::Top | side::Bottom);
    Glaze(shape.glass, left + Frame, right - Frame, Frame, top - Frame, -0.005f);
}

/// The leaf hangs at its place and reaches to +x. Both sides look alike.
void AddLeaf(Shape &shape, int number, float width, float height, float thick, bool mirrored) {
    UsablePart leaf;
    Joiner joiner(*leaf.mesh);
    // Tells entrance doors by a narrow or thick leaf. For a double door this is the width of one
    // leaf, not of the pair. A leaf of exactly 1.024 m, as wide as the smaller doorways, is not
    // narrow.
    const bool entrance = width < 1.024f || thick > 0.07f || number == 85;
    const Dye dye = entrance                        ? (number % 3 == 0 || number == 497 ? Dye::DoorDark
                                                          : number % 3 == 1             ? Dye::DoorWood
                                                                                        : Dye::Blue)
                    : number == 84                  ? Dye::DoorWood
                    : number == 86 || number == 498 ? Dye::DoorDark
                                                    : Dye::White;
    // A mirrored leaf reaches from its hinge to -x, so both kinds turn about their own zero.
    const float from = mirrored ? -width : 0, to = mirrored ? 0 : width, z = thick / 2;
    joiner.Board({from + 0.003f, 0.008f, -z}, {to - 0.003f, height - 0.004f, z}, dye, side::All & ~side::Bottom);
    // Panels lie a little deeper: a darker rim and a lighter field
    const int columns = number == 83 || entrance ? 2 : 1, rows = number == 83 ? 3 : number == 84 ? 0 : 2;
    // What the margins leave is shared among the columns: a leaf of 1 m with two columns gives
    // panels 0.32 m wide.
    const float margin = 0.12f, w = (width - margin * static_cast<float>(columns + 1)) / static_cast<float>(columns);
    // Indexed by the number of rows, then by the row from below. Starting at 0.16 with margins of
    // 0.12, two rows end at 2.08 m and three at 2.10 m, so the leaf must be taller than that.
    const float heights[][3]{{0, 0, 0}, {0, 0, 0}, {0.80f, 1.0f, 0}, {0.70f, 0.70f, 0.30f}};
    for (const float face : {1.0f, -1.0f})
        for (int column = 0; column < columns; ++column) {
            float y = 0.16f;
            for (int row = 0; row < rows; ++row) {
                const float x = from + margin + (w + margin) * static_cast<float>(column), tall = heights[rows][row];
                // Lays a sheet just in front of the leaf, drawn in by one distance and lifted by
                // the other. The lifts of 1 and 2 mm keep rim, field and leaf from sharing a
                // plane; the depth comes from the shades alone. The back needs the reverse corner
                // order to face outwards.
                const auto field = [&](float in, float out, float shade, Dye with) {
                    const float a = x + in, b = x + w - in, lo = y + in, hi = y + tall - in, at = face * (z + out);
                    if (face > 0)
                        joiner.Sheet({b, lo, at}, {b, hi, at}, {a, hi, at}, {a, lo, at}, with, shade);
                    else
                        joiner.Sheet({a, lo, at}, {a, hi, at}, {b, hi, at}, {b, lo, at}, with, shade);
                };
                const bool glass = entrance && row == rows - 1;
                field(0, 0.001f, 0.80f, dye);
                field(0.018f, 0.002f, glass ? 1.1f : 0.97f, glass ? Dye::Paper : dye);
                y += tall + margin;
            }
        }
    const float knob = mirrored ? from + 0.08f : to - 0.08f;
    for (const float face : {1.0f, -1.0f}) {
        const float a = face > 0 ? z : -z - 0.05f, b = face > 0 ? z + 0.05f : -z;
        joiner.Board({knob - 0.012f, 1.02f, a}, {knob + 0.012f, 1.045f, b}, Dye::Steel);
        // The grip runs from the stub near the free edge 10 cm back towards the hinge, and fills
        // the outermost 16 mm of the handle's depth.
        const float grip = mirrored ? knob + 0.1f : knob - 0.1f, end = face > 0 ? b - 0.016f : a + 0.016f;
        joiner.Board({std::min(knob, grip), 1.02f, std::min(end, face > 0 ? b : a)},
            {std::max(knob, grip), 1.045f, std::max(end, face > 0 ? b : a)}, Dye::Steel);
    }
    // The box covers the leaf alone; the handles stand out of it.
    leaf.low = {from, 0, -z};
    leaf.high = {to, height, z};
    shape.parts.push_back(std::move(leaf));
}

void MakeDoor(const ModelKind &kind, Shape &shape) {
    if (kind.size.x < 1.5f) {
        AddLeaf(shape, kind.number, kind.size.x, kind.size.y, kind.size.z, false);
        return;
    }
    AddLeaf(shape, kind.number, kind.size.x / 2, kind.size.y, kind.size.z, false);
    AddLeaf(shape, kind.number, kind.size.x / 2, kind.size.y, kind.size.z, true);
    // Must come right after the mirrored leaf was added, as it moves the last part. A door of 2 m
    // has one leaf from 0 to 1 and the other hung at 2, reaching back to 1.
    shape.parts.back().place = {kind.size.x, 0, 0};
}

/// Rises towards +x.
void MakeStairs(const ModelKind &kind, Shape &shape) {
    Joiner joiner(shape.body);
    const Vec3 low = kind.low, high = kind.High();
    // A kind this short is a single step of 18 cm. It is also the only case here that adds a
    // solid; a whole flight has none.
    if (kind.size.x < 1) { // a broad first step
        const float top = low.y + 0.18f;
        joiner.Board(low, {high.x, top, high.z}, Dye::Wood, side::All & ~side::Bottom);
        shape.solids.push_back({low, {high.x, top, high.z}});
        return;
    }
    // Rounds to whole steps near 18.3 cm, then divides the height evenly so that the last tread
    // ends exactly at the top. A height of 2.75 m gives 15 steps of 0.1833 m.
    const int steps = static_cast<int>(std::lround(kind.size.y / 0.183f));
    const float run = kind.size.x / static_cast<float>(steps), rise = kind.size.y / static_cast<float>(steps);
    for (int step = 0; step < steps; ++step) {
        const float x = low.x + run * static_cast<float>(step), y = low.y + rise * static_cast<float>(step);
        // The tread overhangs the riser below it by 2.5 cm, and the riser stops at the tread's
        // underside, 4 cm lower.
        joiner.Board(
            {x - 0.025f, y + rise - 0.04f, low.z}, {x + run, y + rise, high.z}, Dye::Wood, side::All & ~side::Right);
        joiner.Sheet({x, y, high.z}, {x, y + rise - 0.04f, high.z}, {x, y + rise - 0.04f, low.z}, {x, y, low.z},
            Dye::White, 0.93f);
        for (const float z : {low.z + 0.002f, high.z - 0.002f}) { // the sides below
            const float bottom = std::max(low.y, y - 0.22f);
            // The sign of z picks the corner order that faces outwards, so the flight must lie
            // across z = 0.
            if (z < 0)
                joiner.Sheet({x, bottom, z}, {x, y + rise - 0.04f, z}, {x + run, y + rise - 0.04f, z},
                    {x + run, std::max(low.y, bottom + rise), z}, Dye::White, 0.9f);
            else
                joiner.Sheet({x + run, std::max(low.y, bottom + rise), z}, {x + run, y + rise - 0.04f, z},
                    {x, y + rise - 0.04f, z}, {x, bottom, z}, Dye::White, 0.9f);
        }
    }
    const float slope = std::atan2(kind.size.y, kind.size.x) / ToRadians;
    for (const float z : {low.z + 0.04f, high.z - 0.04f}) { // handrails on both sides
        constexpr float Rail = 0.88f;
        // The rail is as long as the slanting line less 10 cm: a flight 4 m long and 3 m high gets
        // 4.9 m at about 36.9 degrees. Its place takes for granted that the flight is centred on
        // its own origin.
        joiner.Leaning({0, Rail + rise / 2, z}, {std::hypot(kind.size.x, kind.size.y) - 0.1f, 0.05f, 0.05f},
            FromAngles(0, 0, slope), Dye::WoodDark);
        // A baluster on every second step, in the middle of the tread. It ends 2 cm below the
        // rail's height, within the rail's thickness, so its top needs no face.
        for (int step = 1; step < steps; step += 2) {
            const float x = low.x + run * (static_cast<float>(step) + 0.5f),
                        y = low.y + rise * static_cast<float>(step + 1);
            joiner.Board({x - 0.012f, y, z - 0.012f}, {x + 0.012f, y + Rail - 0.02f, z + 0.012f}, Dye::White,
                side::All & ~side::Top & ~side::Bottom);
        }
        joiner.Board({low.x - 0.04f, low.y, z - 0.045f}, {low.x + 0.05f, low.y + 1.1f, z + 0.045f}, Dye::White,
            side::All & ~side::Bottom);
        joiner.Ball({low.x + 0.005f, low.y + 1.14f, z}, {0.05f, 0.05f, 0.05f}, Dye::WoodDark, 4, 7);
    }
    const Vec3 foot{low.x, low.y - 0.05f, 0}, head{high.x, high.y - 0.25f, 0};
    // One slanting sheet closes the flight from below, from the floor 40 cm behind the foot to 25
    // cm under the upper end.
    joiner.Sheet({foot.x + 0.4f, foot.y + 0.05f, low.z}, {head.x, head.y, low.z}, {head.x, head.y, high.z},
        {foot.x + 0.4f, foot.y + 0.05f, high.z}, Dye::White, 1.1f, true);
}

}

// Gives left, right, bottom and top in metres, measured from the model's own origin. That need not
// be the wall's left end, so some sides are negative. Numbers that share a case must keep the same
// opening; an unlisted number gets an unbroken wall.
WallOpening OpeningOf(int number) {
    switch (number) {
    case 21:
    case 448:
        return {-1.23f, -0.21f, 0.97f, 2.27f};
    case 22:
    case 449:
        return {-2.16f, -0.30f, 0.97f, 2.27f};
    case 23:
    case 450:
        return {-1.25f, -0.18f, 0.97f, 2.27f};
    case 451:
        return {-1.30f, -0.10f, 0.97f, 2.27f};
    case 18:
    case 443:
        return {0.23f, 1.61f, 0.90f, 2.27f};
    case 57:
    case 453:
        return {0.23f, 1.61f, 0.54f, 2.27f};
    case 29:
    case 452:
        return {0.20f, 2.26f, 0.54f, 2.27f};
    case 54:
    case 457:
        return {0.21f, 1.23f, 0.97f, 2.27f};
    case 56:
    case 444:
        // Reaches the ceiling, so no wall remains above it.
        return {0.21f, 1.23f, 1.89f, WallHeight};
    case 58:
    case 454:
        return {0.21f, 1.03f, 1.89f, 2.39f};
    case 475:
    case 476:
        return {0.41f, 2.46f, 0.54f, 2.27f};
    case 28:
    case 465:
    case 55:
    case 459:
        return {0.103f, 1.127f, 0, DoorHeight};
    case 49:
    case 462:
        return {0.21f, 2.26f, 0, DoorHeight};
    default:
        return {};
    }
}

// Takes the opening from the caller instead of the table. The number in kind still decides whether
// the wall brings its own window bars.
Shape MakeWallWith(const ModelKind &kind, const WallOpening &opening) {
    Shape shape;
    MakeWall(kind, opening, shape);
    return shape;
}

void MakeBuilding(const ModelKind &kind, Shape &shape) {
    switch (kind.recipe) {
    case Recipe::Wall:
        return MakeWall(kind, OpeningOf(kind.number), shape);
    case Recipe::Plate:
        return MakePlate(kind, shape);
    case Recipe::Window:
        return MakeWindow(kind, shape);
    case Recipe::Door:
        return MakeDoor(kind, shape);
    // Every other recipe ends up as stairs, so callers should pass only the recipes of this
    // builder.
    default:
        return MakeStairs(kind, shape);
    }
}

}
