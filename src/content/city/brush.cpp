/*
 * Appends triangles to a mesh, giving each vertex a colour and a place on one shared picture whose
 * height is divided into rows. The Brush methods build on each other: Box draws with Wall, Wall
 * with Quad, and flat outlines end in Triangle. DrawGround does the same for a piece of ground,
 * choosing row and tone from its surface. LightLamps works afterwards on vertices already in the
 * mesh and knows lamps by their colour alone.
 */
#include "content/city/brush.h"

#include "content/city/murals.h"
#include "content/city/quarters.h"

#include <algorithm>
#include <cmath>

namespace content::city {

using engine::Clamp01;

// Only y is moved into the row's band. x passes unchanged and may exceed 1, where the picture
// repeats sideways: a wall of twelve windows asks for 0 to 3.
static Vec2 Place(Row row, Vec2 at) { return {at.x, BandOf(row).At(at.y)}; }

void Brush::Quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Color color, Row row, Vec2 low, Vec2 high) {
    mesh.AddQuad(a, b, c, d, color, 0, Place(row, low), Place(row, high));
}

void Brush::Stripes(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Color one, Color other, int count) {
    for (int i = 0; i < count; i++) {
        const float from = static_cast<float>(i) / static_cast<float>(count),
                    to = static_cast<float>(i + 1) / static_cast<float>(count);
        Quad(engine::Lerp(a, d, from), engine::Lerp(b, c, from), engine::Lerp(b, c, to), engine::Lerp(a, d, to),
            i % 2 ? other : one);
    }
}

void Brush::Triangle(Vec3 a, Vec3 b, Vec3 c, Color color) {
    Vec3 normal = glm::cross(b - a, c - a);
    float length = glm::length(normal);
    // The length is twice the area. Without area there is no normal, and the division would put
    // NaN into the mesh.
    if (length < 1e-9f) return;
    normal /= length;
    Vec2 plain = Place(Row::Plain, {0.5f, 0.5f});
    int first = mesh.AddVertex(a, normal, plain, color);
    mesh.AddVertex(b, normal, plain, color);
    mesh.AddVertex(c, normal, plain, color);
    mesh.AddTriangle(first, first + 1, first + 2);
}

void Brush::Flat(const Outline &outline, float height, Color color) {
    // A fan from the first corner: four corners give 0-2-1 and 0-3-2. Triangle wants them
    // clockwise from its front, so the outline itself must run anticlockwise seen from above.
    for (std::size_t i = 2; i < outline.size(); i++)
        Triangle(OnGround(outline[0], height), OnGround(outline[i], height), OnGround(outline[i - 1], height), color);
}

void Brush::Under(const Outline &outline, float height, Color color) {
    for (std::size_t i = 2; i < outline.size(); i++)
        Triangle(OnGround(outline[0], height), OnGround(outline[i - 1], height), OnGround(outline[i], height), color);
}

void Brush::Wall(Vec2 a, Vec2 b, float bottom, float top, Color color, Row row, float storey) {
    if (top <= bottom) return;
    float length = glm::length(b - a);
    if (row == Row::Plain || storey <= 0) {
        Quad(OnGround(a, bottom), OnGround(a, top), OnGround(b, top), OnGround(b, bottom), color, row, {0, 0},
            {length / (4 * BayWidth), 1});
        return;
    }
    // Whole windows only; narrow walls have none.
    float bays = std::floor(length / BayWidth + 0.35f);
    // Storeys are fitted to the wall, not cut off: 10 m with storeys of 3.2 m make three of 3.33
    // m.
    int storeys = std::max(1, static_cast<int>(std::lround((top - bottom) / storey)));
    float height = (top - bottom) / static_cast<float>(storeys);
    const bool alike = row == Row::Villa || row == Row::Yard || row == Row::Hall || IsShop(row); // each bay is another
    // Seeded from the wall's first corner, so that drawing it again lights the same windows. The
    // absolute value matters: turning a negative float into an unsigned number is undefined.
    Dice dice(static_cast<std::uint64_t>(std::abs(a.x * 3 + a.y * 7)));
    for (int i = 0; i < storeys; i++) {
        float from = bottom + height * static_cast<float>(i);
        if (row == Row::Manor && bays >= 2) { // of each two bays the second has a window, dark but for a few
            const int pairs = std::max(1, static_cast<int>(bays / 2));
            for (int pair = 0; pair < pairs; pair++) {
                const Vec2 left = a + (b - a) * (static_cast<float>(pair) / static_cast<float>(pairs)),
                           right = a + (b - a) * (static_cast<float>(pair + 1) / static_cast<float>(pairs));
                // Half of the picture's width is two bays; about 17 of 100 pairs take the second
                // half.
                const float half = dice.Chance(17) ? 0.5f : 0;
                Quad(OnGround(left, from), OnGround(left, from + height), OnGround(right, from + height),
                    OnGround(right, from), color, row, {half, 0}, {half + 0.5f, 1});
            }
            continue;
        }
        // Shifts go by whole windows, each a quarter of the picture, so that none is cut at the
        // wall's edge. Villas shift by two windows or not at all.
        const float first = row == Row::Villa ? static_cast<float>(dice.Below(2)) / 2
                            : alike           ? 0
                                    : static_cast<float>(dice.Below(4)) / 4; // so that no column is lit as a whole
        // Six bays shifted by one window read the picture from 0.25 to 1.75. A wall without bays
        // uses its unrounded length, having no windows to keep whole.
        Quad(OnGround(a, from), OnGround(a, from + height), OnGround(b, from + height), OnGround(b, from), color,
            bays < 1 ? Row::Bare : row, {first, 0}, {first + (bays < 1 ? length / BayWidth : bays) / 4, 1});
    }
}

void Brush::Box(const Footprint &area, float bottom, float top, Color color, bool lid, bool floor) {
    Outline corners = area.Corners();
    for (std::size_t i = 0; i < 4; i++)
        Wall(corners[i], corners[(i + 1) % 4], bottom, top, color);
    if (lid) Flat(corners, top, color);
    if (floor) Under(corners, bottom, Shade(color, 0.7f));
}

// right must have length 1, as it is scaled to half the sign's width. Letters take seven tenths of
// the height: 0.7 m of letter needs a quad 1 m high.
void Brush::Sign(Vec3 middle, Vec2 right, float letterHeight, int sign, Color color) {
    SignPlace place = SignAt(sign);
    float high = letterHeight * 10 / 7, wide = high * place.ratio;
    Vec3 across = OnGround(right * (wide / 2), 0), up{0, high / 2, 0};
    mesh.AddQuad(middle - across - up, middle - across + up, middle + across + up, middle + across - up, color, 0,
        place.low, place.high);
}

void Brush::Mural(Vec3 middle, Vec2 right, float wide, int mural, Color color) {
    const PicturePlace place = MuralAt(mural);
    const Vec3 across = OnGround(right * (wide / 2), 0),
               up{0, wide / 2 * (MuralHigh - 2 * EmptyRows(mural)) / MuralWide, 0};
    mesh.AddQuad(middle - across - up, middle - across + up, middle + across + up, middle + across - up, color, 0,
        place.low, place.high);
}

void Brush::Post(Vec3 foot, float height, float radius, int sides, Color color, float topRadius, bool topSeen) {
    // The default of -1 makes a straight post, 0 a cone, which then gets no lid.
    if (topRadius < 0) topRadius = radius;
    Vec2 before{1, 0};
    for (int i = 1; i <= sides; i++) {
        float angle = 2 * engine::Pi * static_cast<float>(i) / static_cast<float>(sides);
        Vec2 now{std::cos(angle), std::sin(angle)};
        Vec3 top = foot + Vec3(0, height, 0);
        Quad(foot + OnGround(before * radius, 0), top + OnGround(before * topRadius, 0),
            top + OnGround(now * topRadius, 0), foot + OnGround(now * radius, 0), color);
        if (topSeen && topRadius > 0.1f)
            Triangle(top, top + OnGround(now * topRadius, 0), top + OnGround(before * topRadius, 0), color);
        before = now;
    }
}

void LightLamps(Mesh &mesh, std::size_t first, Glow glow) {
    // Red above 1.2 marks a lamp; LampLight has 1.9. Anything else that bright would be moved to
    // the lamp row too. Colours and places have one entry for each vertex, so one index serves
    // both.
    for (std::size_t i = first; i < mesh.colors.size(); i++)
        if (mesh.colors[i].r > 1.2f) mesh.places[i] = {GlowAt(glow), BandOf(Row::Lamp).At(0.5f)};
}

// Plain also tells DrawGround that the surface does not follow its street. Squares start as Plain
// and may change to Pavement there.
static Row RowOf(Surface surface) {
    switch (surface) {
    case Surface::Road:
        return Row::Road;
    case Surface::NarrowRoad:
        return Row::NarrowRoad;
    case Surface::Zebra:
        return Row::Setts;
    case Surface::StopLine:
        return Row::StopLine;
    case Surface::Pavement:
        return Row::Pavement;
    case Surface::Planks:
        return Row::Planks;
    default:
        return Row::Plain;
    }
}

Color ToneOf(const Ground &ground) {
    const Quarter &quarter = QuarterOf(ground);
    switch (ground.surface) {
    case Surface::Asphalt:
        return AsphaltTone * quarter.road;
    case Surface::Road:
    case Surface::NarrowRoad:
    case Surface::StopLine:
        return quarter.road;
    case Surface::Zebra:
        return quarter.crossing;
    case Surface::Kerb:
        return quarter.kerb;
    case Surface::Pavement:
        return quarter.paving;
    case Surface::Square:
        return engine::Lerp({0.78f, 0.74f, 0.67f}, quarter.paving, 0.5f);
    case Surface::Yard:
        return engine::Lerp({0.60f, 0.58f, 0.55f}, quarter.paving, 0.5f);
    case Surface::Grass:
        return {0.42f, 0.60f, 0.28f};
    case Surface::Woods:
        return {0.33f, 0.52f, 0.27f};
    case Surface::Sand:
        return {0.87f, 0.78f, 0.59f};
    case Surface::Rock:
        return {0.55f, 0.53f, 0.50f};
    case Surface::Quay:
        return {0.66f, 0.65f, 0.62f};
    case Surface::Parking:
        return {0.46f, 0.46f, 0.49f};
    case Surface::Gravel:
        return {0.80f, 0.71f, 0.54f};
    case Surface::Planks:
        return {0.70f, 0.54f, 0.40f};
    case Surface::SeaBed:
        return {0.55f, 0.62f, 0.52f};
    }
    return {};
}

void DrawGround(const City &city, const Ground &ground, const GroundShape &shape, Mesh &mesh) {
    Row pattern = RowOf(ground.surface);
    Color tone = ToneOf(ground);
    const bool along = pattern != Row::Plain; // it follows the street
    int first = -1;
    Vec3 normal{0, 1, 0};
    // The first triangle with some area gives the normal for the whole piece, since the leading
    // corners may lie on one line. Otherwise it stays upright.
    for (std::size_t i = 2; i < shape.size(); i++) {
        Vec3 cross = glm::cross(shape[i].position - shape[0].position, shape[i - 1].position - shape[0].position);
        if (glm::length(cross) > 1e-3f) {
            normal = glm::normalize(cross);
            break;
        }
    }
    float slab = 1, row = 0;
    if (ground.surface == Surface::Square) {
        const Vec3 middle = MiddleOf(shape);
        float low = 1e9f, high = -1e9f;
        for (const GroundPoint &point : shape)
            low = std::min(low, point.position.z), high = std::max(high, point.position.z);
        row = std::floor(middle.z / SlabSize);
        const auto cell = [](float at) { return static_cast<int>(std::floor(at / SlabSize)); };
        // Slabs alternate like a chessboard. For negative cells the remainder can be -1, which
        // counts as odd too.
        slab = (cell(middle.x) + cell(middle.z)) % 2 ? 0.93f : 1;
        // Each large slab holds three by three, where the ground was cut along them.
        if (low > row * SlabSize - 0.1f && high < (row + 1) * SlabSize + 0.1f) pattern = Row::Pavement;
        // Bands of brick give the open squares a measure; among towers they would break off.
        const bool band = cell(middle.x) % 4 == 0 || cell(middle.z) % 4 == 0;
        // The cheap test comes first: nine of sixteen slabs are no band and skip the search
        // through the blocks.
        if (band && std::any_of(city.network.blocks.begin(), city.network.blocks.end(), [&](const Block &block) {
                return block.use == BlockUse::Square && Contains(block.ground, FromAbove(middle));
            }))
            tone = {0.70f, 0.57f, 0.49f};
    }
    for (const GroundPoint &point : shape) {
        // Across the street y is clamped, because a value outside 0 to 1 would read a neighbouring
        // row.
        Vec2 place = along ? Vec2(point.pattern.x / 12, std::clamp(point.pattern.y, 0.0f, 1.0f))
                           : Vec2(0.5f, 0.5f); // plain: one spot of the picture
        // A real pavement has this row too but keeps its street pattern, hence the first
        // condition. A large slab spans 3/8 of the picture's width, and halfway through its depth
        // y is 0.5.
        if (!along && pattern == Row::Pavement)
            place = {point.position.x / SlabSize * 3 / 8, Clamp01(point.position.z / SlabSize - row)};
        Color color = Shade(tone, slab);
        if (ground.surface == Surface::Grass || ground.surface == Surface::Woods || ground.surface == Surface::Sand) {
            // Drier here, greener there
            float x = point.position.x, z = point.position.z;
            // Between -1 and 1, and taken from the world position alone, so pieces that share a
            // corner agree there and show no seam.
            float dry = std::sin(x * 0.13f + std::sin(z * 0.07f) * 2) * std::cos(z * 0.11f + std::sin(x * 0.05f) * 2);
            color = {color.r * (1 + 0.13f * dry), color.g * (1 + 0.04f * dry), color.b * (1 - 0.06f * dry), 1};
            // Towards the lake grass turns to sand.
            if (ground.surface == Surface::Grass)
                color = engine::Lerp(color, {0.92f, 0.84f, 0.62f, 1}, (1.9f - point.position.y) / 1.1f);
        }
        // Into the sea the beach and its bed darken alike
        if (const float depth = -point.position.y;
            depth > 0 && (ground.surface == Surface::Sand || ground.surface == Surface::SeaBed))
            color = engine::Lerp({0.90f, 0.82f, 0.62f, 1}, {0.10f, 0.30f, 0.40f, 1}, depth / 5);
        if (ground.walk == Walk::Carriageway || ground.surface == Surface::Zebra) color.a = SnowOnRoads;
        int vertex = mesh.AddVertex(point.position, normal, {place.x, BandOf(pattern).At(place.y)}, color);
        if (first < 0) first = vertex;
    }
    // Takes the vertices as consecutive from the first one, in the same turn as Flat. An empty
    // shape leaves first at -1, but then this loop does not run.
    for (int i = 2; i < static_cast<int>(shape.size()); i++)
        mesh.AddTriangle(first, first + i, first + i - 1);
}

}
