/*
 * Turns an open building, its walls, fittings and colours, into triangles appended to the caller's
 * mesh. The full version lays the roof, plinth and rim first, then takes one of two paths: a
 * business gets only its outer shell and street dressing, as its rooms are a mesh of their own,
 * while other buildings also get floor, ceiling, inner walls, lamps and fittings. Both paths build
 * walls from the same box pieces, chosen by a letter for the kind of wall. The index of the first
 * new vertex is taken before anything is drawn, so the later lighting steps touch this building
 * alone. A second entry point makes the same building as a plain box with a roof.
 */
#include "content/city/brush.h"
#include "content/city/doors.h"
#include "core/businesses.h"

#include <algorithm>
#include <cmath>

namespace content::city {

namespace {

constexpr float wallHalf = 0.12f, doorHeight = 2.25f;
constexpr Color floorTiles{0.78f, 0.74f, 0.68f}, ceilingWhite{0.93f, 0.93f, 0.91f};

/// One piece of wall: a box whose outer side has the house's colour and whose inner side that of the rooms.
void DrawPiece(Brush &brush, const OpenBuilding &building, Vec2 a, Vec2 b, float bottom, float top, Color inside) {
    // Callers pass heights without checking them against the room: over a 2.25 door in a room 2.2
    // high nothing is left to draw, and this drops the piece.
    if (top <= bottom) return;
    Vec2 along = Direction(a, b);
    // The ends run on past a and b by a little less than wallHalf, so pieces meeting at a corner
    // close it, while the end of one does not lie in the same plane as the face of the other.
    Footprint box{(a + b) * 0.5f, along, {glm::length(b - a) / 2 + wallHalf * 0.98f, wallHalf}};
    Outline corners = box.Corners();
    Footprint rooms = building.area.Grown(-0.2f);
    for (std::size_t i = 0; i < 4; i++) {
        Vec2 p = corners[i], q = corners[(i + 1) % 4];
        // Tests a point 0.1 beyond the middle of each side. For a wall on the edge line of the
        // area, the inner face lies 0.12 in and its point 0.22 in, past the 0.2 taken off rooms,
        // so it counts as inside; the street face does not.
        bool outer = !rooms.Contains((p + q) * 0.5f - LeftOf(Direction(p, q)) * 0.1f);
        if (!outer && building.business >= 0) continue; // a business's rooms are a mesh of their own
        brush.Wall(p, q, bottom, top, outer ? building.color : inside);
    }
    // A top shows only on pieces that stop short of the ceiling, such as a sill at 0.7.
    if (top < FloorHeight + building.plan->height - 0.05f) brush.Flat(corners, top, inside);
    // Only pieces that hang above the floor, such as lintels, need an underside; it is darker, as
    // it faces down.
    if (bottom > FloorHeight + 0.1f) brush.Under(corners, bottom, Shade(inside, 0.8f));
}

// Picks by letter which heights of the wall are solid and leaves the rest open. Heights count from
// the floor, and solid parts at the bottom start 0.25 below it so that no gap shows there. Only
// DrawRooms calls this, so it runs for buildings that are not businesses.
void DrawWall(Brush &brush, const OpenBuilding &building, const InnerWall &wall, Color inside) {
    float floor = FloorHeight, top = floor + building.plan->height;
    switch (wall.kind) {
    case 'W': { // a window to the street, open to the eye: only its frame
        DrawPiece(brush, building, wall.a, wall.b, floor - 0.25f, floor + 0.7f, inside);
        DrawPiece(brush, building, wall.a, wall.b, floor + 2.6f, top, inside);
        if (!building.plan->entries.empty()) { // nothing shows outside while one is inside, so the glass is frosted
            // The pane is drawn once in each direction, which gives its two sides different
            // colours.
            brush.Wall(wall.a, wall.b, floor + 0.7f, floor + 2.6f, {0.62f, 0.74f, 0.82f});
            brush.Wall(wall.b, wall.a, floor + 0.7f, floor + 2.6f, {0.80f, 0.90f, 0.96f});
        }
        // At least one pane, which also keeps the division below from being by zero. A window 5
        // long gives 5 / 1.8 = 2.8, so 2 panes and 3 posts, as the loop includes both ends.
        int panes = std::max(1, static_cast<int>(glm::length(wall.b - wall.a) / 1.8f));
        for (int i = 0; i <= panes; i++) {
            Vec2 at = wall.a + (wall.b - wall.a) * (static_cast<float>(i) / static_cast<float>(panes));
            brush.Box({at, Direction(wall.a, wall.b), {0.05f, 0.07f}}, floor + 0.7f, floor + 2.6f,
                {0.30f, 0.31f, 0.33f}, false);
        }
        break;
    }
    case 'J':
        // Bars stand 0.16 apart from a onwards: a wall 1 long gets 7, the last at 0.96. What is
        // left over stays as a gap at b.
        for (float at = 0, length = glm::length(wall.b - wall.a); at <= length; at += 0.16f)
            brush.Box({wall.a + Direction(wall.a, wall.b) * at, {1, 0}, {0.018f, 0.018f}}, floor, floor + 2.5f,
                {0.35f, 0.36f, 0.38f}, false);
        DrawPiece(brush, building, wall.a, wall.b, floor + 2.5f, top, inside);
        break;
    case 'Q':
        DrawPiece(brush, building, wall.a, wall.b, floor, floor + 0.1f, inside);
        DrawPiece(brush, building, wall.a, wall.b, floor + 2.6f, top, inside);
        break;
    case 'V':
        DrawPiece(brush, building, wall.a, wall.b, floor + VaultHeight, top, inside);
        break;
    case 'O':
        DrawPiece(brush, building, wall.a, wall.b, floor + OpeningHeight, top, inside);
        break;
    case '#':
        DrawPiece(brush, building, wall.a, wall.b, floor - 0.25f, top, inside);
        break;
    // Any letter not named above lands here too and gets a lintel over an opening of door height.
    default:
        DrawPiece(brush, building, wall.a, wall.b, floor + doorHeight, top, inside);
        break; // doors
    }
}

// Builds a fitting from a few boxes or posts placed within its area. The dice are shared by all
// fittings of a building and only shelves roll them, so adding or moving a shelf changes the goods
// on those after it.
void DrawFitting(Brush &brush, const Fitting &fitting, Dice &dice) {
    constexpr Color woodDark{0.46f, 0.33f, 0.25f}, woodLight{0.74f, 0.58f, 0.42f}, steel{0.62f, 0.65f, 0.68f},
        leather{0.50f, 0.24f, 0.22f};
    float floor = FloorHeight;
    const Footprint &area = fitting.area;
    // The area shrunk on every side: half is a half size, so 0.05 across makes the part 0.1
    // narrower in all.
    auto part = [&](float shrinkAcross, float shrinkDeep) {
        return Footprint{area.centre, area.right, area.half - Vec2(shrinkAcross, shrinkDeep)};
    };
    switch (fitting.kind) {
    case 'C':
    case 'D':
        brush.Box(part(0.05f, 0.2f), floor, floor + 1.0f, woodLight);
        // The top reaches 0.05 further than the body on each side, as a ledge.
        brush.Box(part(0, 0.15f), floor + 1.0f, floor + 1.06f, woodDark);
        if (fitting.kind == 'D')
            brush.Box({area.centre, area.right, {0.22f, 0.2f}}, floor + 1.06f, floor + 1.34f, {0.24f, 0.25f, 0.28f});
        break;
    case 'K':
        brush.Box(part(0.05f, 0.15f), floor + 0.70f, floor + 0.76f, woodLight, true, true);
        for (float side : {-1.0f, 1.0f})
            brush.Box({area.At(side * (area.half.x - 0.15f), 0), area.right, {0.05f, area.half.y - 0.2f}}, floor,
                floor + 0.7f, woodDark, false);
        brush.Box({area.At(0, 0.1f), area.right, {0.28f, 0.04f}}, floor + 0.82f, floor + 1.18f, {0.14f, 0.16f, 0.20f});
        break;
    case 'T':
        brush.Box(part(0.15f, 0.15f), floor + 0.72f, floor + 0.80f, {0.20f, 0.46f, 0.34f}, true, true);
        brush.Box({area.centre, area.right, {0.12f, 0.12f}}, floor, floor + 0.72f, woodDark, false);
        break;
    case 'S': {
        brush.Box(part(0.02f, 0.32f), floor, floor + 1.7f, {0.84f, 0.84f, 0.82f});
        const Color goods[]{{0.85f, 0.32f, 0.26f}, {0.30f, 0.56f, 0.80f}, {0.94f, 0.78f, 0.30f}, {0.42f, 0.68f, 0.40f},
            {0.80f, 0.50f, 0.70f}};
        // Rows start at 0.2, 0.72 and 1.24. Goods are at most 0.38 high, so they stay below the
        // next row, and the top row ends by 1.62, under the 1.7 of the shelf. They are 0.2 deeper
        // than the shelf body, so they stick out by 0.1 in front and behind.
        for (int shelf = 0; shelf < 3; shelf++)
            for (float across = -area.half.x + 0.3f; across < area.half.x - 0.2f; across += 0.55f)
                brush.Box({area.At(across, 0), area.right, {0.22f, area.half.y - 0.22f}},
                    floor + 0.2f + 0.52f * static_cast<float>(shelf),
                    floor + 0.2f + 0.52f * static_cast<float>(shelf) + dice.Real(0.2f, 0.38f), dice.Pick(goods));
        break;
    }
    case 'G':
        brush.Box(part(0.12f, 0.12f), floor, floor + 0.85f, {0.46f, 0.30f, 0.24f});
        brush.Box(part(0.18f, 0.18f), floor + 0.85f, floor + 0.88f, {0.20f, 0.16f, 0.34f});
        break; // what lies on the velvet is a thing of its own
    case 'M':
        brush.Box(part(0.1f, 0.15f), floor, floor + 0.85f, steel);
        break;
    case 'R':
        brush.Box(part(0.08f, 0.2f), floor, floor + 2.1f, {0.16f, 0.18f, 0.22f});
        // The strips stand out 0.02 from the front of the cabinet, or its face would hide them.
        // Strips 0 and 3 are green, the others blue.
        for (int i = 0; i < 6; i++)
            brush.Box({area.At(0, -area.half.y + 0.19f), area.right, {area.half.x - 0.2f, 0.01f}},
                floor + 0.3f + 0.28f * static_cast<float>(i), floor + 0.34f + 0.28f * static_cast<float>(i),
                i % 3 ? Color{0.3f, 0.9f, 1} : Color{0.4f, 1, 0.5f});
        break;
    case 'L': {
        int doors = std::max(1, static_cast<int>(area.half.x / 0.3f));
        for (int i = 0; i < doors; i++) {
            // Half the width of one door, hence the odd multiples below: with half.x = 0.9 and 3
            // doors it is 0.3, and the centres lie at -0.6, 0 and 0.6.
            float wide = area.half.x / static_cast<float>(doors);
            brush.Box({area.At(-area.half.x + wide * static_cast<float>(2 * i + 1), 0), area.right,
                          {wide - 0.02f, area.half.y - 0.3f}},
                floor, floor + 1.9f, {0.42f, 0.52f, 0.60f});
            // The height also tells the two apart: a value below 1 makes the narrow upright
            // handle, the others make flat vents.
            for (const float slat : {1.55f, 1.62f, 1.69f, 0.95f}) // vents, and a handle
                brush.Box({area.At(-area.half.x + wide * static_cast<float>(2 * i + 1), -area.half.y + 0.3f),
                              area.right, {slat < 1 ? 0.03f : wide * 0.5f, 0.012f}},
                    floor + slat, floor + slat + (slat < 1 ? 0.16f : 0.03f), {0.24f, 0.30f, 0.35f});
        }
        break;
    }
    case 'B':
        brush.Box(part(0.05f, 0.25f), floor + 0.2f, floor + 0.45f, leather, true, true);
        brush.Box({area.At(0, area.half.y - 0.25f), area.right, {area.half.x - 0.05f, 0.08f}}, floor + 0.45f,
            floor + 0.9f, leather);
        break;
    case 'X':
        brush.Box(part(0.15f, 0.12f), floor, floor + 1.15f, {0.34f, 0.37f, 0.40f});
        break;
    case 'H':
        brush.Box(part(0.05f, 0.2f), floor, floor + 1.05f, {0.70f, 0.68f, 0.64f});
        break;
    case 'I':
        brush.Post(OnGround(area.centre, floor), 6, 0.42f, 10, {0.90f, 0.88f, 0.82f});
        break;
    case 'E':
    case 'F':
        brush.Box(part(0.05f, 0.2f), floor, floor + 1.9f, {0.30f, 0.36f, 0.46f});
        break;
    case 'P':
        brush.Post(OnGround(area.centre, floor), 0.5f, 0.24f, 6, {0.70f, 0.42f, 0.32f}, 0.3f);
        // Each tier of leaves starts 0.35 above the last and is 0.1 narrower.
        for (int i = 0; i < 3; i++)
            brush.Post(OnGround(area.centre, floor + 0.45f + 0.35f * static_cast<float>(i)), 0.7f,
                0.50f - 0.1f * static_cast<float>(i), 5, {0.28f, 0.52f, 0.28f}, 0.03f);
        break;
    // Unknown letters draw nothing, unlike unknown walls.
    default:
        break;
    }
}

/// Bays on the floor, and on the back wall what one needs for cars.
void DressGarage(Brush &brush, const OpenBuilding &building) {
    constexpr Color paint{0.90f, 0.88f, 0.80f}, wood{0.52f, 0.38f, 0.26f}, steel{0.72f, 0.75f, 0.78f},
        red{0.78f, 0.18f, 0.14f}, black{0.10f, 0.10f, 0.11f}, yellow{0.92f, 0.70f, 0.14f};
    // Finds the rearmost wall by how far its middle lies from the centre towards the back.
    // Starting from 0 leaves out walls in the front half.
    float back = 0;
    for (const InnerWall &wall : building.walls)
        back = std::max(back, glm::dot((wall.a + wall.b) * 0.5f - building.area.centre, building.area.Back()));
    // From the wall's centre line to just before its face, so that what hangs there is not buried
    // in it.
    back -= wallHalf + 0.01f;
    for (const float side : {-1.45f, 1.45f})
        brush.Flat(Footprint{building.area.At(side * Cell, back - 2.9f), building.area.right, {0.05f, 2.5f}}.Corners(),
            FloorHeight + 0.012f, paint);

    // Coordinates of the back wall: across from the middle, up from the floor, and out into the
    // room.
    const auto at = [&](float across, float up, float out) {
        return OnGround(building.area.At(across, back - out), FloorHeight + up);
    };
    // A flat rectangle parallel to the back wall. Things that overlap need different values of
    // out: the board uses 0.03, handles 0.05 and heads 0.06.
    const auto sheet = [&](Vec2 low, Vec2 high, float out, Color color) {
        brush.Quad(
            at(low.x, low.y, out), at(low.x, high.y, out), at(high.x, high.y, out), at(high.x, low.y, out), color);
    };
    // Eighteen stripes from -2.88 to 2.88. For negative odd i the remainder is -1, which still
    // counts as true, so the colours alternate across the middle as well.
    for (int i = -9; i < 9; i++) // nobody backs into the wall unwarned
        sheet({0.32f * static_cast<float>(i), 0.25f}, {0.32f * static_cast<float>(i + 1), 0.45f}, 0.01f,
            i % 2 ? black : yellow);
    sheet({-1.3f, 1.15f}, {1.3f, 2.15f}, 0.03f, wood);
    for (int i = 0; i < 7; i++) { // hammers, spanners, screwdrivers
        // The remainders vary height and head without dice: tool 1 hangs at x = -0.7, reaches 1.92
        // - 0.21 = 1.71 and has a head of half width 0.06.
        const float x = -1.05f + 0.35f * static_cast<float>(i), high = 1.92f - 0.07f * static_cast<float>(i * 3 % 4),
                    head = i % 3 == 0   ? 0.11f
                           : i % 3 == 1 ? 0.06f
                                        : 0.02f;
        sheet({x - 0.022f, 1.32f}, {x + 0.022f, high}, 0.05f, i % 3 == 1 ? steel : red);
        sheet({x - head, high - 0.02f}, {x + head, high + 0.08f}, 0.06f, steel);
    }
    for (const float side : {-2.3f, 2.3f}) { // spare wheels
        // Must be read before the cylinders are added. They go straight into the mesh, past the
        // brush, so their places are set by hand from here on to the plain row.
        const std::size_t first = brush.mesh.positions.size();
        const float x = side * Cell;
        brush.mesh.AddCylinder(at(x, 1.7f, 0), at(x, 1.7f, 0.2f), 0.34f, 0.34f, 14, black);
        brush.mesh.AddCylinder(at(x, 1.7f, 0.2f), at(x, 1.7f, 0.215f), 0.20f, 0.18f, 10, steel);
        std::fill(brush.mesh.places.begin() + static_cast<std::ptrdiff_t>(first), brush.mesh.places.end(),
            Vec2(0.5f, BandOf(Row::Plain).At(0.5f)));
    }
}

}

/// The rooms of small shops and garages.
static void DrawRooms(Brush &brush, const OpenBuilding &building, Color inside, std::size_t first) {
    // The order counts: LightLamps runs when the shell, walls and lamps are in the mesh but no
    // fittings, and the brightening at the end covers the fittings and garage things as well.
    Mesh &mesh = brush.mesh;
    const float top = FloorHeight + building.plan->height;
    for (const InnerWall &wall : building.walls)
        DrawWall(brush, building, wall, inside);
    // Lamps under the ceiling
    for (float across = -building.area.half.x + 2; across < building.area.half.x - 1; across += 4.5f)
        for (float deep = -building.area.half.y + 2; deep < building.area.half.y - 1; deep += 4.5f)
            brush.Box({building.area.At(across, deep), building.area.right, {0.6f, 0.16f}}, top - 0.08f, top, LampLight,
                false, true);
    LightLamps(mesh, first);
    // Seeded by the building, so that its shelves hold the same goods each time it is drawn.
    Dice dice(building.seed);
    for (const Fitting &fitting : building.fittings)
        DrawFitting(brush, fitting, dice);
    if (building.name == "Garage") DressGarage(brush, building);

    // The sun does not get in, but one looks in from the street.
    for (std::size_t i = first; i < mesh.colors.size(); i++)
        if (mesh.positions[i].y < top + 0.01f && building.area.Grown(-0.1f).Contains(FromAbove(mesh.positions[i])))
            mesh.colors[i] = Shade(mesh.colors[i], 1.45f);
}

/// The outer walls, doors and windows. One looks in from near by, unless the rooms are seen from within only.
static void DrawFront(Brush &brush, const OpenBuilding &building, bool lookIn) {
    // Walls whose middle lies inside this shrunk area are inner walls and are skipped below.
    const Footprint rooms = building.area.Grown(-0.2f);
    const float floor = FloorHeight, top = floor + building.plan->height;
    constexpr Color frame{0.30f, 0.31f, 0.33f};
    for (const InnerWall &wall : building.walls) {
        if (rooms.Contains((wall.a + wall.b) * 0.5f)) continue;
        constexpr Color sill{0.88f, 0.86f, 0.82f};
        if (wall.kind == '#') DrawPiece(brush, building, wall.a, wall.b, floor - 0.25f, top, sill);
        if (IsDoor(wall.kind)) DrawPiece(brush, building, wall.a, wall.b, floor + doorHeight, top, sill);
        if (wall.kind != 'W') continue;
        DrawPiece(brush, building, wall.a, wall.b, floor - 0.25f, floor + 0.7f, sill);
        DrawPiece(brush, building, wall.a, wall.b, floor + 2.6f, top, sill);
        const int panes = std::max(1, static_cast<int>(glm::length(wall.b - wall.a) / 1.8f));
        for (int i = 0; i <= panes; i++)
            brush.Box({engine::Lerp(wall.a, wall.b, static_cast<float>(i) / static_cast<float>(panes)),
                          Direction(wall.a, wall.b), {0.05f, 0.07f}},
                floor + 0.7f, floor + 2.6f, frame, false);
        // With a view inside the opening stays empty; otherwise a lit pane closes it, since there
        // would be no rooms behind it to see.
        if (lookIn) continue;
        Vec2 a = wall.a, b = wall.b; // seen from the street
        // Looks one unit to the right of a to b. If the rooms are there, the ends change places,
        // so that the pane faces the street whichever way the wall was laid out.
        if (rooms.Contains((a + b) * 0.5f - LeftOf(Direction(a, b)))) std::swap(a, b);
        brush.Quad(OnGround(a, floor + 0.7f), OnGround(a, floor + 2.6f), OnGround(b, floor + 2.6f),
            OnGround(b, floor + 0.7f), {1, 1, 1}, Row::Lamp, LitPane.low, LitPane.high);
    }
}

// Stands in for the whole building with four walls and a roof: no rooms, openings or plinth. Side
// 0 carries the shop front, except on a garage.
void DrawFarShop(const OpenBuilding &building, Mesh &mesh) {
    Brush brush{mesh};
    const float top = FloorHeight + building.plan->height;
    const Outline corners = building.area.Grown(0.05f).Corners();
    const bool garage = building.name == "Garage";
    for (std::size_t i = 0; i < 4; i++)
        brush.Wall(corners[i], corners[(i + 1) % 4], GroundHeight - 0.1f, top + 0.3f, building.color,
            i == 0 && !garage ? Row::ShopFront : Row::Bare, top + 0.4f - GroundHeight);
    brush.Flat(corners, top + 0.3f, {0.42f, 0.42f, 0.45f});
}

void DrawOpenBuilding(const OpenBuilding &building, Mesh &mesh, bool near) {
    // Has to come before the first brush call, or DrawRooms would leave the floor and ceiling out
    // of its lighting.
    std::size_t first = mesh.positions.size();
    Brush brush{mesh};
    const bool police = business::IsStation(building.business), garage = building.name == "Garage";
    Color inside = police                                  ? Color{0.80f, 0.85f, 0.88f}
                   : building.business == business::Casino ? Color{0.72f, 0.40f, 0.36f}
                   : garage                                ? Color{0.70f, 0.70f, 0.68f}
                                                           : Color{0.93f, 0.89f, 0.82f};
    Color floor = building.business == business::Casino ? Color{0.52f, 0.20f, 0.22f}
                  : garage                              ? Color{0.50f, 0.50f, 0.50f}
                                                        : floorTiles;
    float top = FloorHeight + building.plan->height;

    const bool business = building.business >= 0;
    if (!business) {
        brush.Flat(building.area.Corners(), FloorHeight, floor);
        brush.Under(building.area.Corners(), top, ceilingWhite);
    }
    // The roof lies 0.15 below the top of the rim drawn in the loop, which leaves a low parapet
    // around it.
    brush.Flat(building.area.Corners(), top + 0.15f, {0.42f, 0.42f, 0.45f});
    Outline edge = building.area.Grown(0.02f).Corners();
    for (std::size_t i = 0; i < 4; i++) {
        brush.Wall(edge[i], edge[(i + 1) % 4], GroundHeight - 0.3f, FloorHeight, {0.55f, 0.54f, 0.52f}); // the plinth
        brush.Wall(edge[i], edge[(i + 1) % 4], top - 0.1f, top + 0.3f, building.color);
    }
    if (business)
        DrawFront(brush, building, near && building.plan->entries.empty());
    else
        DrawRooms(brush, building, inside, first);

    if (business) {
        DressFront(brush, building, near);
        return;
    }
    DressShop(brush, building);
    if (garage) return;
    constexpr float letters = 0.40f;
    // A fresh Dice rather than the one used for the fittings: the sign depends on the seed alone,
    // not on how many goods were rolled.
    const int sign = static_cast<int>(Dice(building.seed).Below(BusinessSigns));
    const Vec3 middle = OnGround(building.area.At(0, -building.area.half.y - 0.42f), top - 0.35f);
    constexpr Color tone{1, 0.96f, 0.84f};
    brush.Sign(middle, building.area.right, letters, sign, tone);
    // The letters hang 0.42 before the front. The board's centre is 0.2 behind them and its half
    // depth 0.17, so it fills the space from 0.39 to 0.05 before the front and its face stays 0.03
    // behind the letters.
    const Footprint board{FromAbove(middle) + building.area.Back() * 0.2f, building.area.right,
        {letters * 0.72f * SignAt(sign).ratio, 0.17f}};
    brush.Box(board, middle.y - letters * 0.72f, middle.y + letters * 0.72f, Shade(tone, BoardTone), true, true);
}

}
