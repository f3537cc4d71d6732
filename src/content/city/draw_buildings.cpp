/*
 * Turns planned buildings and houses into coloured, textured faces appended to a mesh, either with
 * full detail for near viewing or as a plainer far version. DrawBuilding and DrawHouse hand their
 * parts one by one to DrawPart, which draws four walls, then the roof, then the near extras; shop
 * fronts, house doors, steps and balconies follow. Sides are counted from the corners: 0 is the
 * front, 2 the back, 1 and 3 the ends. Chance details come from a seed that rises by one per part.
 * Awnings are drawn by a separate call, DrawAwning, under the same rule that HasAwning gives to
 * others.
 */
#include "content/city/brush.h"
#include "content/city/murals.h"
#include "content/city/quarters.h"
#include "content/city/shop_windows.h"

#include <algorithm>
#include <cmath>

namespace content::city {

namespace {

constexpr Color trim{0.95f, 0.94f, 0.91f}, metal{0.62f, 0.64f, 0.67f}, wood{0.58f, 0.42f, 0.30f};

// Two sloping faces meet at the ridge, and a triangle of wall closes each end. The loop runs once
// per side with all signs mirrored, which keeps the corners of both halves in the same turning
// order.
void DrawGable(Brush &brush, const Massing &part, bool near) {
    // The ridge runs along the street, or along the longer side of what stands free.
    Footprint area = part.area;
    // The ridge follows the local x axis, so a part clearly deeper than wide is turned a quarter:
    // its back becomes its right and the half sizes swap. Up to 1.3 times as deep it still follows
    // the street.
    if (area.half.y > area.half.x * 1.3f) area = {area.centre, area.Back(), {area.half.y, area.half.x}};
    float rise = area.half.y * 0.72f, over = near ? 0.35f : 0.2f;
    Vec3 ridgeA = OnGround(area.At(-area.half.x - over * 0.5f, 0), part.top + rise),
         ridgeB = OnGround(area.At(area.half.x + over * 0.5f, 0), part.top + rise);
    // The eaves hang lower by just as much as the slope falls over the overhang, so the roof stays
    // flat across the wall's edge: with half.y 5 and over 0.35, rise is 3.6 and drop 0.25.
    float drop = rise * over / area.half.y;
    for (float side : {-1.0f, 1.0f}) {
        Vec3 low =
            OnGround(area.At(-side * -(area.half.x + over * 0.5f), side * (area.half.y + over)), part.top - drop);
        Vec3 end = OnGround(area.At(side * -(area.half.x + over * 0.5f), side * (area.half.y + over)), part.top - drop);
        Vec3 up = side > 0 ? ridgeB : ridgeA, upEnd = side > 0 ? ridgeA : ridgeB;
        brush.Quad(low, up, upEnd, end, part.roofColor, Row::Tiles, {0, 0}, {area.half.x / 3, 1});
        // The same four corners in reverse order, so that the overhang has a face when seen from
        // the street; far away it is left out.
        if (near) brush.Quad(end, upEnd, up, low, Shade(part.roofColor, 0.6f)); // from below
        float edge = side * area.half.x;
        Vec3 a = OnGround(area.At(edge, -side * area.half.y), part.top),
             b = OnGround(area.At(edge, side * area.half.y), part.top);
        brush.Triangle(a, OnGround(area.At(edge, 0), part.top + rise), b,
            Shade(part.color, part.wall == Row::Brick ? 0.88f : 0.98f));
    }
}

// Four slopes over eaves that stand out 0.35 m and hang 0.15 m below the wall's top. The long
// sides are quads up to the ridge, the short ones triangles up to its ends.
void DrawHip(Brush &brush, const Massing &part) {
    Footprint area = part.area;
    if (area.half.y > area.half.x) area = {area.centre, area.Back(), {area.half.y, area.half.x}};
    Footprint eaves = area.Grown(0.35f);
    // Because the longer half is now x, the ridge keeps at least a quarter of half.y on each side
    // of the middle. A square part with halves of 5 still gets a ridge from -1.25 to 1.25.
    float rise = area.half.y * 0.62f, ridge = area.half.x - area.half.y * 0.75f;
    Outline corners = eaves.Corners();
    Vec3 a = OnGround(area.At(-ridge, 0), part.top + rise), b = OnGround(area.At(ridge, 0), part.top + rise);
    auto corner = [&](std::size_t i) { return OnGround(corners[i], part.top - 0.15f); };
    brush.Quad(corner(0), a, b, corner(1), part.roofColor, Row::Tiles, {0, 0}, {area.half.x / 3, 1});
    brush.Quad(corner(2), b, a, corner(3), part.roofColor, Row::Tiles, {0, 0}, {area.half.x / 3, 1});
    brush.Triangle(corner(1), b, corner(2), Shade(part.roofColor, 0.93f));
    brush.Triangle(corner(3), a, corner(0), Shade(part.roofColor, 0.93f));
    // Closes the overhang from below, level with the eaves' corners.
    brush.Under(corners, part.top - 0.15f, Shade(trim, 0.7f));
}

void DrawHelipad(Brush &brush, const Massing &part) {
    constexpr Color pad{0.30f, 0.34f, 0.36f}, paint{0.94f, 0.92f, 0.86f};
    constexpr float radius = 4.6f;
    const float top = part.top + 0.35f;
    brush.Post(OnGround(part.area.centre, part.top), 0.35f, radius, 12, pad);
    // Paint lies 4 cm above the pad's surface so that the two do not flicker through each other.
    // Coordinates are metres from the middle, along the building's own axes.
    const auto mark = [&](float x0, float y0, float x1, float y1) {
        brush.Flat({part.area.At(x0, y0), part.area.At(x1, y0), part.area.At(x1, y1), part.area.At(x0, y1)},
            top + 0.04f, paint);
    };
    mark(-1.5f, -2, -0.9f, 2);
    mark(0.9f, -2, 1.5f, 2);
    mark(-0.9f, -0.3f, 0.9f, 0.3f);
    // Of twelve arcs of 30 degrees only the even ones are painted, which leaves six dashes with
    // equal gaps.
    for (int i = 0; i < 12; i += 2) { // a broken ring
        const float a = 2 * engine::Pi * static_cast<float>(i) / 12, b = a + 2 * engine::Pi / 12;
        const auto at = [&](float angle, float size) {
            return part.area.At(std::cos(angle) * size, std::sin(angle) * size);
        };
        brush.Flat({at(a, 3.6f), at(a, 4.1f), at(b, 4.1f), at(b, 3.6f)}, top + 0.04f, paint);
    }
}

/// A flat roof with a low wall round it.
void DrawFlat(Brush &brush, const Massing &part, std::uint32_t seed, bool near) {
    float edge = part.roof == Roof::Terrace ? 0.25f : 0.6f;
    Outline outer = part.area.Corners(), inner = part.area.Grown(-0.3f).Corners();
    // Near, the floor ends at the inner face of the low wall drawn below; far away there is no
    // such wall, so it must reach the outer edge.
    brush.Flat(near ? inner : outer, part.top, part.roofColor);
    if (!near) return;
    Color rim = Shade(part.color, 1.08f);
    for (std::size_t i = 0; i < 4; i++) {
        std::size_t next = (i + 1) % 4;
        brush.Wall(outer[i], outer[next], part.top, part.top + edge, rim);
        brush.Wall(inner[next], inner[i], part.top, part.top + edge, Shade(rim, 0.8f));
        brush.Flat({outer[i], outer[next], inner[next], inner[i]}, part.top + edge, rim);
    }
    // Terraces stay empty, and so do roofs with a half size under 4, which the boxes and the tank
    // below rely on for room.
    if (part.roof != Roof::Flat || part.area.half.x < 4 || part.area.half.y < 4) return;
    Dice dice(seed);
    // The pad's radius is 4.6, so half sizes above 6 hold it with space to spare. It takes the
    // place of both the boxes and the tank.
    if (part.top > 24 && part.area.half.x > 6 && part.area.half.y > 6 && seed % 3 == 0) {
        DrawHelipad(brush, part);
        return;
    }
    for (int i = 0, boxes = dice.Between(1, 3); i < boxes; i++) { // stairs, air conditioning
        Vec2 half{dice.Real(0.8f, 2.2f), dice.Real(0.8f, 1.8f)};
        // How far the box's middle may move and still stay 1 m inside the edge. The smallest half
        // of 4 less the largest box of 2.2 leaves 0.8, so the range never turns negative.
        Vec2 room = part.area.half - half - Vec2(1, 1);
        Footprint box{part.area.At(dice.Real(-room.x, room.x), dice.Real(-room.y, room.y)), part.area.right, half};
        brush.Box(box, part.top, part.top + dice.Real(0.9f, 2.4f), i == 0 ? Shade(part.color, 0.95f) : metal);
    }
    if (part.wall != Row::Brick && part.wall != Row::Homes) return;
    // The tank stands 2 m in from both edges of one back corner. Its pieces stack: legs to 1.3 m,
    // the barrel 1.9 m more to 3.2 m, then the pointed lid.
    const Vec3 tank = OnGround(part.area.At(part.area.half.x - 2, part.area.half.y - 2), part.top);
    for (const float x : {-0.7f, 0.7f})
        for (const float z : {-0.7f, 0.7f})
            brush.Post(tank + Vec3(x, 0, z), 1.3f, 0.07f, 3, metal);
    brush.Post(tank + Vec3(0, 1.3f, 0), 1.9f, 1.1f, 8, wood, 1.05f, false);
    brush.Post(tank + Vec3(0, 3.2f, 0), 0.6f, 1.2f, 8, Shade(wood, 0.7f), 0.05f);
}

// A row of teeth across the part's width, each a long slope rising towards its right end and a
// steep glazed face dropping back to the roof line.
void DrawSaw(Brush &brush, const Massing &part) {
    // At least two teeth; from a half width of 8 on, none is narrower than 8 m. A half width of 14
    // gives 3 teeth of 9.33 m each.
    int teeth = std::max(2, static_cast<int>(part.area.half.x / 4));
    float width = part.area.half.x * 2 / static_cast<float>(teeth), rise = 2.4f, deep = part.area.half.y;
    for (int i = 0; i < teeth; i++) {
        float a = -part.area.half.x + width * static_cast<float>(i), b = a + width;
        auto at = [&](float across, float back, float up) {
            return OnGround(part.area.At(across, back), part.top + up);
        };
        brush.Quad(at(a, deep, 0), at(b, deep, rise), at(b, -deep, rise), at(a, -deep, 0), part.roofColor, Row::Tiles,
            {0, 0}, {1, 1});
        brush.Quad(at(b, -deep, 0), at(b, -deep, rise), at(b, deep, rise), at(b, deep, 0), Color{0.7f, 0.8f, 0.88f},
            Row::Office, {0, 0.3f}, {1, 0.85f});
        // The slopes and the glass leave a triangle open at the front and back of each tooth; wall
        // colour fills both.
        brush.Triangle(at(a, -deep, 0), at(b, -deep, rise), at(b, -deep, 0), part.color);
        brush.Triangle(at(b, deep, 0), at(b, deep, rise), at(a, deep, 0), part.color);
    }
}

/// What somebody sprayed where the back wall has room: twice between its doors, meters and windows.
void Scrawl(Brush &brush, const Massing &part, std::uint32_t seed) {
    const Vec2 from = part.area.Corners()[2], along = -part.area.right, out = part.area.Back();
    // A bay is counted once 0.65 of it fits: a length of 3.65 bays counts as 4, one of 3.6 as 3.
    // The bays are then stretched to fill the wall.
    const float length = part.area.half.x * 2, bays = std::floor(length / BayWidth + 0.35f);
    if (bays < 1) return;
    Dice dice(seed * 31 + 7);
    int what = dice.Below(Murals);
    for (float bay = 0; bay < bays; bay += 4)
        for (const float spot : {0.24f, 0.75f}) {
            // The spots are fractions of a group of four bays, so they fall 0.96 and 3 bays into
            // each group, and are then turned into metres along the wall.
            const float at = (bay + spot * 4) / bays * length;
            // The dice are thrown before the room is checked, so a spot that does not fit still
            // uses up its throw. Words are 2.3 m wide, and 1.5 m from the middle to the wall's end
            // keeps them off the corner.
            if (!dice.Chance(60) || at > length - 1.5f) continue;
            what++; // no word twice in a row
            // The index stays from Adverts up to, but not including, Murals, so a back wall gets
            // no advert. The 2 cm outwards keep the paint in front of the wall.
            brush.Mural(OnGround(from + along * at + out * 0.02f, part.bottom + dice.Real(1.25f, 1.6f)), along, 2.3f,
                Adverts + what % (Murals - Adverts), part.color);
        }
}

/// Town houses stand wall to wall. Where a neighbour is lower, or missing, his side of it shows: bare, or with an
/// advert.
constexpr bool StandsInRow(Row wall) {
    return wall == Row::TownHouse || wall == Row::Brick || wall == Row::Homes || wall == Row::Arches;
}

/// Stone round the arched windows that one walks past.
void FrameArches(Brush &brush, Vec2 a, Vec2 b, const Massing &part) {
    constexpr int steps = 10;
    const Vec2 along = Direction(a, b), out = -LeftOf(along);
    // On a wall too short for one bay, bays is 0 and the loop below does not run, so the width
    // that comes of dividing by it is not used.
    const float bays = std::floor(glm::length(b - a) / BayWidth + 0.35f), wide = glm::length(b - a) / bays;
    const float high = part.storey;
    for (float bay = 0; bay < bays; bay++) {
        const auto at = [&](float across, float up, float far) {
            return OnGround(a + along * (wide * (bay + 0.5f) + across) + out * far, part.bottom + up);
        };
        const auto rim = [&](int step, float more, float far) { // from the left foot over the top to the right one
            // Steps 1 to 9 go round the half circle in eighths: step 1 is at the left, 5 at the
            // top, 9 at the right. Steps 0 and 10 borrow the angle of their neighbours and drop to
            // the foot, which makes the straight sides.
            const float angle = engine::Pi * (1 - static_cast<float>(std::clamp(step, 1, steps - 1) - 1) / (steps - 2));
            const float half = ArchHalfAt(0) * 4 * wide + more, rise = (ArchTop - ArchSpring) * high + more;
            const bool foot = step == 0 || step == steps;
            return at(std::cos(angle) * half, foot ? ArchFoot * high : ArchSpring * high + std::sin(angle) * rise, far);
        };
        for (int i = 0; i < steps; i++) {
            // The stone's front face, 17 cm broad: it laps 3 cm over the opening, to hide the edge
            // painted there, and stands 7 cm off the wall.
            brush.Quad(
                rim(i, -0.03f, 0.07f), rim(i, 0.14f, 0.07f), rim(i + 1, 0.14f, 0.07f), rim(i + 1, -0.03f, 0.07f), trim);
            // The inner edge, from the wall out to that front face; without it the stone would
            // seem to float.
            brush.Quad(rim(i, -0.03f, 0), rim(i, -0.03f, 0.07f), rim(i + 1, -0.03f, 0.07f), rim(i + 1, -0.03f, 0),
                Shade(trim, 0.7f));
        }
    }
}

/// White walls would lose their edges under the noon sun and in snow.
Color Weathered(Color color) {
    constexpr float lightest = 0.86f;
    // All channels share one factor, so the tint remains. A brightest channel of 1 is brought down
    // to 0.86, while at 0.86 or below the factor is held at 1 and nothing changes.
    return Shade(color, std::min(1.0f, lightest / std::max({color.r, color.g, color.b})));
}

/// A wall whose doors are given, metres from its left end: windows keep clear of them.
void DrawWallWithDoors(Brush &brush, Vec2 a, Vec2 b, const Massing &part, Color color, std::vector<float> doors) {
    constexpr float Clear = 1.2f, Apart = 6; // metres from a door's middle, and between windows
    const float length = glm::length(b - a);
    const auto draw = [&](float from, float to, float low, float high) {
        const Vec2 left = engine::Lerp(a, b, from / length), right = engine::Lerp(a, b, to / length);
        brush.Quad(OnGround(left, part.bottom), OnGround(left, part.top), OnGround(right, part.top),
            OnGround(right, part.bottom), color, part.wall, {low, 0}, {high, 1});
    };
    // Seeded from the wall's left corner, so the near and the far version light the same windows.
    // The sum must be made positive first, as turning a negative float into an unsigned number is
    // undefined.
    Dice dice(static_cast<std::uint64_t>(std::abs(a.x * 3 + a.y * 7)));
    std::ranges::sort(doors);
    // A pretended door beyond the right end: less its clearance it falls exactly on the end, so
    // the loop also handles the stretch after the last real door.
    doors.push_back(length + Clear);
    float from = 0, drawn = 0;
    for (const float door : doors) {
        const float room = door - Clear - from;
        // A gap narrower than about one bay stays blank; others get a window for every 6 m or so,
        // and at least one. With a door at 5 on a wall of 20, the right gap runs from 6.2 to 20,
        // and 13.8 m gives 2.
        const int windows = room < BayWidth - 0.2f ? 0 : std::max(1, static_cast<int>(std::lround(room / Apart)));
        for (int i = 0; i < windows; i++) {
            // Windows sit in the middle of equal shares of the gap. Starting no further left than
            // what is already drawn keeps neighbouring pieces from overlapping.
            const float middle = from + room * (static_cast<float>(i) + 0.5f) / static_cast<float>(windows),
                        left = std::max(middle - BayWidth / 2, drawn), right = std::min(left + BayWidth, length),
                        bay = dice.Chance(part.wall == Row::Manor ? 17 : 50) ? 0.75f : 0.25f; // lit, or dark
            // Blank wall fills up to the window. It also runs behind the doors, which are separate
            // faces set in front.
            if (left > drawn) draw(drawn, left, 0.02f, 0.23f);
            draw(left, right, bay, bay + 0.25f);
            drawn = right;
        }
        from = door + Clear;
    }
    if (drawn < length) draw(drawn, length, 0.02f, 0.23f);
}

/// Of those doors that lie in the wall.
std::vector<float> DoorsIn(Vec2 a, Vec2 b, const Massing &part, const std::vector<Spot> &doors) {
    std::vector<float> found;
    const Vec2 along = Direction(a, b);
    for (const Spot &door : doors) {
        const Vec2 from = FromAbove(door.position) - a;
        // Height is judged a metre above the sill, so a door standing exactly on the line between
        // two storeys belongs to the upper one: a sill at 3 gives 4, inside a part from 3 to 6 but
        // not one from 0 to 3.
        const float at = glm::dot(from, along), middle = door.position.y + 1;
        // The door must be within 30 cm of the wall's line, between its ends, and face outwards to
        // within about 26 degrees. The last test keeps it off a wall that looks the other way or
        // meets this one at a corner.
        if (std::abs(Cross(along, from)) < 0.3f && at > 0 && at < glm::length(b - a) && middle > part.bottom &&
            middle < part.top && glm::dot(FromYaw(door.yaw), -LeftOf(along)) > 0.9f)
            found.push_back(at);
    }
    return found;
}

// Takes the part by value because its colour is toned down first, and the walls, roof and extras
// must all see that same colour.
void DrawPart(Brush &brush, Massing part, std::uint32_t seed, bool near, bool town, int sign = -1,
    const std::vector<Spot> &houseDoors = {}) {
    part.color = Weathered(part.color);
    Outline corners = part.area.Corners();
    // An even seed bares side 1, an odd one side 3; 4 matches no side. As the seed grows by one
    // per part, stacked parts of a building take turns.
    const std::size_t bare = town && StandsInRow(part.wall) ? 1 + seed % 2 * 2 : 4;
    if (near && town && part.wall == Row::ShopFront) Scrawl(brush, part, seed);
    for (std::size_t i = 0; i < 4; i++) {
        Row row = part.wall;
        if (part.wall == Row::ShopFront) row = i == 2 ? Row::Yard : WindowsUnder(sign);
        if (i == bare) {
            row = Row::Bare;
            const Vec2 along = Direction(corners[i], corners[(i + 1) % 4]);
            // The advert takes at most three quarters of the side, 6.5 m, or nearly the wall's
            // height, whichever is least. With half.y 6 and a height of 12 that is the least of 9,
            // 6.5 and 11.4; at 3.5 or less it is dropped.
            const float wide = std::min({part.area.half.y * 1.5f, 6.5f, (part.top - part.bottom) * 0.95f});
            if (near && wide > 3.5f)
                brush.Mural(OnGround((corners[i] + corners[(i + 1) % 4]) * 0.5f - LeftOf(along) * 0.03f,
                                part.top - wide * 0.5f - 0.5f),
                    along, wide, static_cast<int>(seed / 2 % Adverts), {0.92f, 0.92f, 0.92f});
        }
        if (near && row == Row::Arches && part.bottom < GroundHeight + 1)
            FrameArches(brush, corners[i], corners[(i + 1) % 4], part);
        // The ends are a touch darker than front and back, so that corners show even in flat
        // light.
        Color color = i % 2 ? Shade(part.color, 0.97f) : part.color;
        const std::vector<float> doors = DoorsIn(corners[i], corners[(i + 1) % 4], part, houseDoors);
        // Doors come first: such a wall is drawn with part.wall, whatever row was chosen above.
        if (!doors.empty())
            DrawWallWithDoors(brush, corners[i], corners[(i + 1) % 4], part, color, doors);
        else if (IsShop(row))
            DrawShopFront(brush, corners[i], corners[(i + 1) % 4], part.bottom, part.top, color, row);
        else
            brush.Wall(corners[i], corners[(i + 1) % 4], part.bottom, part.top, color, row, part.storey);
    }
    switch (part.roof) {
    case Roof::Gable:
        DrawGable(brush, part, near);
        break;
    case Roof::Hip:
        DrawHip(brush, part);
        break;
    case Roof::Saw:
        DrawSaw(brush, part);
        break;
    case Roof::Flat:
    case Roof::Terrace:
        DrawFlat(brush, part, seed, near);
        break;
    case Roof::None:
        break;
    }
    if (!near) return;
    const bool windows = part.wall != Row::ShopFront && part.wall != Row::Hall; // the others have painted feet
    // A darker plinth, 4 cm proud of the wall, only for parts that reach below the ground, so
    // upper storeys get none.
    if (town && windows && part.bottom < GroundHeight)
        brush.Box(part.area.Grown(0.04f), part.bottom, GroundHeight + 0.42f, Shade(part.color, 0.68f));
    if (part.wall == Row::TownHouse || part.wall == Row::Arches || part.wall == Row::Brick ||
        part.wall == Row::Homes) // a cornice under the roof
        if (part.roof == Roof::Flat) {
            Footprint ledge = part.area.Grown(0.28f);
            brush.Box(ledge, part.top - 0.3f, part.top + 0.02f, trim, false, true);
            // This lid spans the whole roof, not just the ledge, and so lies 2 cm above the floor
            // that DrawFlat made rather than level with it.
            brush.Flat(ledge.Corners(), part.top + 0.02f, part.roofColor);
        }
    if (part.wall == Row::Villa || part.wall == Row::Manor || part.roof == Roof::Gable) { // a chimney
        // Separate dice, so the chimney does not depend on how many throws the roof took.
        Dice dice(seed + 3);
        if (dice.Chance(70) && part.roof != Roof::None && part.roof != Roof::Terrace) {
            Footprint chimney{part.area.At(part.area.half.x * dice.Real(-0.7f, 0.7f), part.area.half.y * 0.2f),
                part.area.right, {0.35f, 0.35f}};
            // It starts at the wall's top, inside the roof, and must come out above it: on a hip
            // roof with halves 8 and 5 the ridge is at 3.1 m and the chimney ends at 4.2.
            brush.Box(chimney, part.top, part.top + std::min(part.area.half.x, part.area.half.y) * 0.62f + 1.1f,
                {0.62f, 0.42f, 0.36f});
        }
    }
}

/// Painted, in a white frame; `foot` is the middle of its sill.
void AddHouseDoor(Brush &brush, Vec3 foot, Vec2 out, Color paint) {
    const Vec2 right = LeftOf(out); // seen from outside
    const auto quad = [&](float half, float top, float far, Color color, Row row, Vec2 low, Vec2 high) {
        const Vec3 a = foot + OnGround(out * far - right * half, 0), b = foot + OnGround(out * far + right * half, 0),
                   up{0, top, 0};
        brush.Quad(a, a + up, b + up, b, color, row, low, high);
    };
    // The frame is one full plate, and the leaf lies 1.5 cm in front of it; 12 cm of frame show on
    // each side and 14 cm above. The foot has to be in front of the wall already.
    quad(0.62f, 2.24f, 0, trim, Row::Plain, {0, 0}, {0, 1});
    quad(0.50f, 2.10f, 0.015f, paint, Row::Door, {0.28f, 0.02f}, {0.47f, 0.94f});
}

/// A lit lantern on each side and a mat: here one can go in.
void AddWelcome(Brush &brush, Vec3 foot, Vec2 out) {
    const Vec2 right = LeftOf(out), middle = FromAbove(foot);
    constexpr float Aside = 0.92f, Low = 1.70f, High = 2.0f;
    brush.Box({middle + out * 0.42f, right, {0.48f, 0.26f}}, foot.y, foot.y + 0.02f, {0.36f, 0.25f, 0.17f});
    for (const float side : {-Aside, Aside}) {
        const Vec2 at = middle + right * side + out * 0.13f;
        brush.Box({at, right, {0.10f, 0.10f}}, foot.y + High, foot.y + High + 0.04f, metal, true, true);
        brush.Box({at, right, {0.10f, 0.10f}}, foot.y + Low - 0.03f, foot.y + Low, metal, true, true);
        // Remembers where the glass begins, so that the metal cap and base, drawn before it, stay
        // out of what is lit.
        const std::size_t first = brush.mesh.positions.size();
        brush.Box({at, right, {0.075f, 0.075f}}, foot.y + Low, foot.y + High, LampLight);
        LightLamps(brush.mesh, first);
    }
}

/// Hatched ground before a gate.
void KeepClear(Brush &brush, const Footprint &area, float across) {
    constexpr Color yellow{0.88f, 0.66f, 0.16f, 0.5f}; // and half of the snow
    constexpr float half = 1.45f, deep = 2.2f, thick = 0.14f, height = GroundHeight + 0.015f;
    // The hatching is 2.2 m deep and stops 20 cm short of the wall.
    const float low = -area.half.y - 0.2f - deep, high = low + deep;
    const auto bar = [&](float x0, float y0, float x1, float y1, float lean) {
        brush.Flat({area.At(across + x0, y0), area.At(across + x1, y0), area.At(across + x1 + lean, y1),
                       area.At(across + x0 + lean, y1)},
            height, yellow);
    };
    for (const float side : {-half, half - thick})
        bar(side, low, side + thick, high, 0);
    for (const float edge : {low, high - thick})
        bar(-half, edge, half, edge + thick, 0);
    // 0.95 is the bar's width of 0.2 plus its lean of 0.75, so the slanted end stays within the
    // frame. Bars start at -1.45, -0.8, -0.15 and so on.
    for (float x = -half; x + 0.95f < half; x += 0.65f)
        bar(x, low, x + 0.2f, high, 0.75f);
}

/// Boards and doors of the ground floor.
void DrawFront(Brush &brush, const Building &building) {
    // The first part is taken to be the ground floor, and there must be one; DrawBuilding checks
    // that before calling.
    const Massing &ground = building.parts[0];
    const Footprint &area = ground.area;
    auto at = [&](float across, float out, float height) {
        return OnGround(area.At(across, -area.half.y - out), height);
    };
    if (ground.wall == Row::ShopFront) {
        if (building.sign >= 0) {
            // Letters shrink until the board fits three quarters of the front. With half.x 4 and a
            // ratio of 10 they are 0.42; high and wide are then half sizes, 0.3 and 3, and the
            // board is 6 m of the front's 8.
            float letters = std::min(0.42f, (area.half.x * 1.5f) / SignAt(building.sign).ratio * 0.7f);
            const float middle = ground.bottom + ground.storey * 0.86f, high = letters * 10 / 14,
                        wide = high * SignAt(building.sign).ratio;
            brush.Sign(at(0, 0.07f, middle), area.right, letters, building.sign, Color{0.98f, 0.94f, 0.82f});
            constexpr float rim = 0.035f;
            const auto bar = [&](float x0, float y0, float x1, float y1) {
                brush.Quad(at(x0, 0.075f, middle + y0), at(x0, 0.075f, middle + y1), at(x1, 0.075f, middle + y1),
                    at(x1, 0.075f, middle + y0), {0.86f, 0.68f, 0.34f});
            };
            for (const float side : {-1.0f, 1.0f}) {
                const float x = side * wide, y = side * high;
                bar(x - rim, -high - rim, x + rim, high + rim);
                bar(-wide, y - rim, wide, y + rim);
            }
        }
        return;
    }
    if (ground.wall == Row::Hall) {
        const float height = ground.bottom + (ground.top - ground.bottom) * 0.64f;
        constexpr Color tone{1, 0.92f, 0.74f};
        brush.Sign(at(-area.half.x * 0.5f, 0.05f, height), area.right, 0.62f, DepotSign, tone);
        const std::size_t first = brush.mesh.positions.size();
        const float bays = std::floor(area.half.x * 2 / BayWidth + 0.35f), wide = area.half.x * 2 / bays;
        // Counting from 0, 1.5 is the middle of the second bay. Eight bays of 4 m have gates at
        // 1.5 and 5.5, which is 10 m left and 6 m right of the middle. Halls with a single bay
        // have none.
        for (float gate = 1.5f; gate < bays; gate += 4) { // the second of each four bays
            const float across = -area.half.x + gate * wide;
            KeepClear(brush, area, across);
            // Only the lamp is left out here; the ground before this gate has been hatched
            // already.
            if (std::abs(across + area.half.x * 0.5f) < 2.6f) continue; // the sign hangs there
            brush.Box(
                {area.At(across, -area.half.y - 0.18f), area.right, {0.28f, 0.18f}}, height, height + 0.1f, metal);
            brush.Under(Footprint{area.At(across, -area.half.y - 0.18f), area.right, {0.24f, 0.14f}}.Corners(),
                height - 0.01f, {2.7f, 2.6f, 2.2f});
        }
        LightLamps(brush.mesh, first);
        return;
    }
    // A house door with a roof over it
    float door = building.door, foot = GroundHeight;
    constexpr Color paints[]{{0.20f, 0.36f, 0.52f}, {0.20f, 0.42f, 0.32f}, {0.88f, 0.70f, 0.30f}, {0.30f, 0.27f, 0.30f},
        {0.52f, 0.36f, 0.26f}}; // red ones are those that open
    AddHouseDoor(brush, at(door, 0.06f, foot), -area.Back(), paints[building.seed % std::size(paints)]);
    if (ground.wall == Row::Arches)
        brush.Sign(at(door, 0.12f, foot + 3.02f), area.right, 0.40f, HotelSign, {1, 0.90f, 0.70f});
    Footprint roof{area.At(door, -area.half.y - 0.45f), area.right, {0.95f, 0.45f}};
    brush.Box(roof, foot + 2.45f, foot + 2.57f, trim, true, true);
    Footprint step{area.At(door, -area.half.y - 0.4f), area.right, {0.8f, 0.4f}};
    // Begins 5 cm under the ground so that no gap shows beneath it.
    brush.Box(step, foot - 0.05f, foot + 0.12f, {0.72f, 0.70f, 0.67f});
}

}

bool HasShop(const Building &building) {
    // The check for parts must come before the look at the first one.
    return building.front && !building.parts.empty() && building.parts[0].wall == Row::ShopFront;
}

// Thirteen of every twenty values pass, and dividing by 7 first gives seven seeds in a row the
// same answer: 90 gives 12 and has an awning, 100 gives 14 and has none.
bool HasAwning(const Building &building) { return HasShop(building) && building.seed / 7 % 20 < 13; }

void DrawAwning(const Building &building, Mesh &mesh, bool near) {
    if (!HasAwning(building)) return;
    const Massing &ground = building.parts[0];
    constexpr float far = 1.25f, valance = 0.22f, heads = 2.15f; // metres; nobody's head goes through it
    // The lower limits keep the hanging edge at least 2.15 m above the ground and the cloth
    // sloping by 0.3 m or more. On a 3 m storey at ground level, 0.745 gives only 2.235, so top
    // becomes 2.67, low 2.37 and the edge 2.15.
    const float top = std::max(ground.bottom + ground.storey * 0.745f, GroundHeight + heads + valance + 0.3f),
                low = std::max(top - 0.55f, GroundHeight + heads + valance), half = ground.area.half.x - 0.35f;
    const auto at = [&](float across, float out, float height) {
        return OnGround(ground.area.At(across, -ground.area.half.y - out), height);
    };
    Brush brush{mesh};
    const std::size_t first = mesh.positions.size();
    constexpr float wide = 0.85f; // metres, of a stripe
    const Quarter &quarter = QuarterAt(ground.area.centre);
    const Color mixed = engine::Lerp(quarter.cloth, quarter.stripe, 0.4f);
    // The count is odd so that both ends have the same cloth: a half width of 5 gives 11 stripes
    // of 0.91 m. Far away, one stripe in the mixed colour stands for them all.
    const int stripes = near ? static_cast<int>(half / wide) * 2 + 1 : 1;
    const Color one = near ? quarter.cloth : mixed, other = quarter.stripe;
    brush.Stripes(
        at(-half, far, low), at(-half, 0.05f, top), at(half, 0.05f, top), at(half, far, low), one, other, stripes);
    brush.Stripes(at(-half, far, low - valance), at(-half, far, low), at(half, far, low), at(half, far, low - valance),
        Shade(one, 0.88f), Shade(other, 0.88f), stripes);
    // The underside, 2 cm lower and with its corners in reverse order, for those who stand
    // beneath.
    brush.Quad(at(half, far, low - 0.02f), at(half, 0.05f, top - 0.02f), at(-half, 0.05f, top - 0.02f),
        at(-half, far, low - 0.02f), Shade(mixed, 0.6f));
    // Works from the first vertex of this awning, so it has to follow all of its faces.
    LetFade(mesh, first, GroundHeight);
}

// The seed is counted up in a copy; DrawFront still reads the building's own. From afar the ground
// floor has neither sign nor door.
void DrawBuilding(const Building &building, Mesh &mesh, bool near) {
    Brush brush{mesh};
    std::uint32_t seed = building.seed;
    for (const Massing &part : building.parts)
        DrawPart(brush, part, seed++, near, building.front, building.sign);
    if (near && building.front && !building.parts.empty()) DrawFront(brush, building);
}

void DrawHouse(const House &house, Mesh &mesh, bool near) {
    Brush brush{mesh};
    // Neighbouring numbers lie 13 apart, so houses with up to 13 parts share no seed: number 4
    // starts at 53, number 5 at 66.
    auto seed = static_cast<std::uint32_t>(house.number * 13 + 1);
    for (const Massing &part : house.parts)
        DrawPart(brush, part, seed++, near, false, -1, house.doors);
    Color stoneSteps{0.74f, 0.72f, 0.68f};
    for (const HouseStep &step : house.steps)
        brush.Box(step.area, step.bottom, step.top, stoneSteps);
    for (const HouseStep &slab : house.balconies) {
        brush.Box(slab.area, slab.bottom, slab.top, trim, true, true);
        if (!near) continue;
        // A railing on the three free sides
        Outline rim = slab.area.Grown(-0.05f).Corners();
        // Side 2 is the back, against the house, and gets no rail. The upper bar ends at 0.95 m,
        // level with the posts.
        for (std::size_t side : {3u, 0u, 1u}) {
            Vec2 a = rim[side], b = rim[(side + 1) % 4];
            for (float height : {0.45f, 0.9f}) {
                Footprint rail{(a + b) * 0.5f, Direction(a, b), {glm::length(b - a) / 2, 0.025f}};
                brush.Box(rail, slab.top + height, slab.top + height + 0.05f, {0.25f, 0.26f, 0.28f});
            }
            brush.Box({a, slab.area.right, {0.035f, 0.035f}}, slab.top, slab.top + 0.95f, {0.25f, 0.26f, 0.28f});
        }
    }
    for (const Spot &door : house.doors) {
        const Vec2 out = FromYaw(door.yaw), right = LeftOf(out), middle = FromAbove(door.position);
        AddHouseDoor(brush, door.position, out, {0.92f, 0.20f, 0.14f});
        if (near) AddWelcome(brush, door.position, out);
        // Only doors with a sill below 5 m get a small roof, 11 cm above the frame; the height is
        // the world's, not the storey's.
        if (near && door.position.y < 5)
            brush.Box({middle + out * 0.4f, right, {0.85f, 0.42f}}, door.position.y + 2.35f, door.position.y + 2.45f,
                trim, true, true);
    }
}

}
