/*
 * Builds the outside dress of a building: frames, lanterns, awnings, columns, signs, flags and a
 * clock. A set of colours, picked by business number or made from the quarter, steers the drawing.
 * OuterWalls turns the floor plan into stretches seen from the street, whose letter decides
 * between door, window and blank wall. DressFront draws a business front and DressShop the walls
 * alone, while DrawAwnings fills a mesh its caller hands over. Columns, carpet posts and sign get
 * their places from shared functions, so that BeforeFront reports obstacles where the drawing puts
 * things.
 */
#include "content/city/brush.h"
#include "content/city/quarters.h"
#include "core/businesses.h"

#include <algorithm>
#include <cmath>

/// What makes a business known from the street: trims, entrance, lights and sign.
namespace content::city {

namespace {

constexpr Color stone{0.97f, 0.93f, 0.84f}, gold{0.86f, 0.66f, 0.28f}, darkMetal{0.20f, 0.21f, 0.23f};

/// How each is dressed, in the order of the businesses.
struct Dress {
    Color trim, sign;
    // Read only where lit is set, so for the other rows it has no effect on the front.
    Glow neon;
    bool lit = false;     // a line of neon runs round the building
    // Also decides about the upper row of windows: DressWindow leaves it out where an awning
    // hangs, since both would need the same stretch of wall.
    bool awnings = false; // over the windows
    // The stripe takes the cloth's colour unless a row names its own, which AddAwning reads as a
    // plain awning. This needs the cloth to be declared first, as members are filled in order of
    // declaration.
    Color cloth{1, 1, 1}, stripe = cloth;
};
// The business number is the index, so a row's position is its only tie to its business. Moving a
// row silently dresses another shop in its colours.
const Dress dresses[]{{{0.96f, 0.95f, 0.93f}, {1, 0.95f, 0.9f}, Glow::Warm, true},
    {{0.96f, 0.95f, 0.93f}, {1, 0.95f, 0.9f}, Glow::White, true},
    {{0.90f, 0.86f, 0.70f}, {0.92f, 1, 0.80f}, Glow::Green, true},
    {stone, {1, 0.90f, 0.72f}, Glow::Gold, false, true, {0.50f, 0.16f, 0.34f}},
    {{0.90f, 0.70f, 0.34f}, {1, 0.82f, 0.36f}, Glow::Pink, true}, {stone, {1, 0.86f, 0.52f}, Glow::Warm},
    {{0.72f, 0.56f, 0.30f}, {1, 0.90f, 0.66f}, Glow::Gold, false, true, {0.12f, 0.16f, 0.20f}},
    {{0.86f, 0.90f, 0.95f}, {0.80f, 0.92f, 1}, Glow::Blue, true},
    {{0.16f, 0.28f, 0.56f}, {0.82f, 0.90f, 1}, Glow::Blue}, {{0.16f, 0.28f, 0.56f}, {0.82f, 0.90f, 1}, Glow::Blue}};
// A new business without a row stops the build here. The check counts rows only and can't notice
// two that have changed places.
static_assert(std::size(dresses) == business::Count);

/// A stretch of outer wall, seen from the street from its left to its right.
struct Stretch {
    // Held by reference, so the brush must outlive the stretches made from it.
    Brush &brush;
    // The rooms lie opposite to out. OuterWalls sets these so that along runs to the right for
    // someone who faces the wall from the street.
    Vec2 left, along, out;
    float length;

    /// Stands out from the wall by its depth.
    void Box(float from, float to, float bottom, float top, float deep, Color color, bool lid = true) const {
        // The middle is moved out by half the depth, so the back lies in the line of the wall and
        // the front stands exactly deep metres before it.
        brush.Box({left + along * ((from + to) / 2) + out * (deep / 2), along, {(to - from) / 2, deep / 2}}, bottom,
            top, color, lid, lid);
    }
    // Gives a point by metres from the left end, metres out from the wall, and absolute height.
    Vec3 At(float across, float far, float height) const { return OnGround(left + along * across + out * far, height); }
};

void DressWindow(const Stretch &wall, const Dress &dress, float floor, float ceiling) {
    const float end = wall.length;
    wall.Box(-0.08f, end + 0.08f, floor + 0.58f, floor + 0.70f, 0.26f, dress.trim);
    wall.Box(-0.08f, end + 0.08f, floor + 2.60f, floor + 2.78f, 0.20f, dress.trim);
    // The side posts fill the gap between sill and lintel, from 0.70 to 2.60 above the floor.
    // Their ends touch those two bars, so they need no lids.
    for (const float side : {0.0f, end})
        wall.Box(side - 0.08f, side + 0.08f, floor + 0.70f, floor + 2.60f, 0.18f, dress.trim, false);
    // An awning's upper edge is fixed 3.05 above the floor, just where this row would start, hence
    // the first condition. The height condition leaves the glass at least 0.15 m: a ceiling at
    // floor + 4 gives 3.1 to 3.25.
    if (!dress.awnings && ceiling > floor + 4 && end > 2) { // tall rooms have a second row of windows
        const float low = floor + 3.1f, high = ceiling - 0.75f;
        wall.Box(-0.08f, end + 0.08f, low - 0.12f, low, 0.22f, dress.trim);
        // Rounds down, so panes come out at 1.8 m or wider: a wall of 5 m gets 2 panes of 2.5 m
        // and three bars. The lower limit of one keeps the division below from meeting zero.
        const int panes = std::max(1, static_cast<int>(end / 1.8f));
        wall.brush.Quad(wall.At(0, 0.14f, low), wall.At(0, 0.14f, high), wall.At(end, 0.14f, high),
            wall.At(end, 0.14f, low), {1, 1, 1}, Row::Lamp, LitPane.low, LitPane.high);
        for (int i = 0; i <= panes; i++) {
            const float at = end * static_cast<float>(i) / static_cast<float>(panes);
            wall.Box(at - 0.06f, at + 0.06f, low, high, 0.19f, dress.trim, false);
        }
        wall.Box(-0.08f, end + 0.08f, high, high + 0.12f, 0.20f, dress.trim);
    }
}

void AddAwning(const Stretch &wall, const Dress &dress, bool near) {
    // These heights count from FloorHeight, the same floor that DressWalls hands to DressWindow,
    // so the cloth begins above the lintel. It slopes down 0.6 m over its reach.
    constexpr float top = FloorHeight + 3.05f, low = FloorHeight + 2.45f, far = 1.1f;
    const Vec3 a = wall.At(0, far, low), b = wall.At(0, 0.13f, top), c = wall.At(wall.length, 0.13f, top),
               d = wall.At(wall.length, far, low);
    constexpr Vec3 drop{0, -0.22f, 0};
    // Marks where the awning starts in the mesh. It must be read before anything is drawn, or
    // LetFade would be given too late a start and miss part of the cloth.
    const std::size_t first = wall.brush.mesh.positions.size();
    // The count is always odd, so alternating bands start and end in the same colour: 5 m gives 3
    // * 2 + 1 = 7. From afar, or with stripe and cloth alike, one band does.
    const int stripes = near && dress.stripe != dress.cloth ? static_cast<int>(wall.length / 1.6f) * 2 + 1 : 1;
    wall.brush.Stripes(a, b, c, d, dress.cloth, dress.stripe, stripes);
    // The same four corners in reverse order make the darker underside.
    wall.brush.Quad(d, c, b, a, Shade(dress.cloth, 0.6f));
    wall.brush.Stripes(a + drop, a, d, d + drop, Shade(dress.cloth, 0.85f), Shade(dress.stripe, 0.85f), stripes);
    LetFade(wall.brush.mesh, first, GroundHeight);
}

/// A lantern on the wall.
void HangLamp(const Stretch &wall, float across, float height, Glow glow) {
    // Taken before the bracket, so bracket, glass and cap are all in the range that LightLamps
    // gets.
    const std::size_t first = wall.brush.mesh.positions.size();
    wall.Box(across - 0.05f, across + 0.05f, height - 0.05f, height + 0.05f, 0.34f, darkMetal);
    // The glass spans 0.24 to 0.48 m from the wall and the bracket reaches 0.34, so the bracket
    // ends inside it and leaves no gap.
    const Footprint glass{wall.left + wall.along * across + wall.out * 0.36f, wall.along, {0.12f, 0.12f}};
    wall.brush.Box(glass, height - 0.20f, height + 0.20f, glow == Glow::Blue ? Color{1.25f, 1.5f, 1.9f} : LampLight);
    wall.brush.Box(glass.Grown(0.03f), height + 0.20f, height + 0.26f, darkMetal, true, true);
    LightLamps(wall.brush.mesh, first, glow);
}

void DressDoor(const Stretch &wall, const Dress &dress, int business, float floor) {
    const float end = wall.length, head = floor + 2.27f;
    const bool grand =
        business == business::CentralBank || business == business::Casino || business == business::JewelryStore;
    // The frame's width and how far it rises above the door's head. The grand height of 1.35
    // leaves room for a window of 1.11 m between the two crossbars; the plain 0.2 leaves none.
    const float wide = grand ? 0.34f : 0.16f, high = grand ? 1.35f : 0.2f;
    // The posts stand wholly outside the opening, from -wide to 0 and from end to end + wide, so
    // they never narrow the way in.
    for (const float side : {-wide / 2, end + wide / 2})
        wall.Box(side - wide / 2, side + wide / 2, floor - 0.05f, head + high, grand ? 0.34f : 0.24f, dress.trim);
    wall.Box(-wide, end + wide, head + high - 0.14f, head + high + 0.16f, grand ? 0.46f : 0.30f, dress.trim);
    if (grand) { // a window over the door
        wall.brush.Quad(wall.At(0, 0.15f, head + 0.1f), wall.At(0, 0.15f, head + high - 0.14f),
            wall.At(end, 0.15f, head + high - 0.14f), wall.At(end, 0.15f, head + 0.1f), {1, 1, 1}, Row::Lamp,
            LitPane.low, LitPane.high);
        wall.Box(0, end, head - 0.02f, head + 0.1f, 0.24f, dress.trim);
        // Bars at the quarters of the opening: 2 m gives 0.5, 1.0 and 1.5. Stopping 0.1 short
        // keeps rounding from adding a fourth one at the frame.
        for (float at = end / 4; at < end - 0.1f; at += end / 4)
            wall.Box(at - 0.025f, at + 0.025f, head + 0.1f, head + high - 0.14f, 0.20f, dress.trim, false);
    }
    const Glow lamp = business::IsStation(business) ? Glow::Blue : Glow::Warm;
    // Measured from the outer edge of the frame, so a wider frame pushes the lanterns outwards
    // with it.
    for (const float side : {-wide - 0.55f, end + wide + 0.55f})
        HangLamp(wall, side, floor + 2.1f, lamp);
}

/// How far the first door's middle lies from the front's.
float DoorAcross(const OpenBuilding &building) {
    // Needs a building with at least one door, as front() of an empty list is undefined.
    const DoorPlace &door = building.doors.front();
    // The hinge is at one edge of the opening, so half the door's width sideways from it is the
    // middle. The dot product then gives the signed distance along the front, which area.At can
    // take directly.
    const Vec2 middle = FromAbove(door.hinge) - LeftOf(FromYaw(door.yaw)) * (door.width / 2);
    return glm::dot(middle - building.area.centre, building.area.right);
}

// Six places, three on either side of the door's middle. At 1.55 m they stand clear of the carpet,
// whose half width is 1.3. AddMarquee draws them and BeforeFront blocks them, so a change here
// moves both.
std::vector<Vec2> PostsBesideCarpet(const OpenBuilding &building) {
    const Footprint &area = building.area;
    std::vector<Vec2> posts;
    for (const float side : {-1.55f, 1.55f})
        for (const float far : {1.02f, 2.72f, 4.42f})
            posts.push_back(area.At(DoorAcross(building) + side, -area.half.y - far));
    return posts;
}

std::vector<Vec2> ColumnsBefore(const Footprint &area) {
    std::vector<Vec2> columns;
    // Seven steps make eight places, 1 m in from both ends. With a half width of 10 the step is
    // 2.57 and they lie at 1.29, 3.86, 6.43 and 9 on either side.
    const float step = (area.half.x * 2 - 2) / 7;
    // The limit is 0.1 beyond the last place, so that rounding in the repeated sum can't lose the
    // last column. Those within 1.6 m of the middle are left out to keep the way in open, which
    // turns the eight of the example into six.
    for (float across = -area.half.x + 1; across <= area.half.x - 0.9f; across += step)
        if (std::abs(across) >= 1.6f) columns.push_back(area.At(across, -area.half.y - 1.1f));
    return columns;
}

// Decides about more than columns: obstacles, the sign's place, the size of its letters and the
// missing ledge all follow this answer and have to agree.
bool HasPortico(int business) { return business == business::CentralBank || business == business::JewelryStore; }

/// A roof over the way to the door, with bulbs round its edge.
void AddMarquee(Brush &brush, const OpenBuilding &building, const Dress &dress) {
    // Both half and deep are half sizes: the roof is 6.8 m wide and 3 m deep, which is why its
    // outer edge is found at 2 * deep.
    constexpr float half = 3.4f, deep = 1.5f, low = 3.75f, high = 4.35f;
    const float floor = FloorHeight, front = -building.area.half.y - 0.12f;
    const Footprint roof{building.area.At(0, front - deep), building.area.right, {half, deep}};
    brush.Box(roof, floor + low, floor + high, dress.trim, true, true);
    // Stands out 0.05 from the roof on all sides, and the bulbs are centred 0.06 from it, so they
    // sit half sunk in this band.
    brush.Box(roof.Grown(0.05f), floor + low + 0.15f, floor + high - 0.15f, {0.45f, 0.08f, 0.14f}, false);
    // Read after the roof and before the first bulb, so that only bulbs are given to LightLamps.
    const std::size_t first = brush.mesh.positions.size();
    const auto bulb = [&](Vec2 at) {
        brush.Box({at, building.area.right, {0.07f, 0.07f}}, floor + low + 0.23f, floor + low + 0.37f, LampLight);
    };
    // Steps of 0.425 m give 17 bulbs; the extra 0.01 saves the last one from rounding.
    for (float across = -half; across <= half + 0.01f; across += half / 8)
        bulb(building.area.At(across, front - 2 * deep - 0.06f));
    for (float far = 0.4f; far < 2 * deep; far += 0.5f)
        for (const float side : {-half - 0.06f, half + 0.06f})
            bulb(building.area.At(side, front - far));
    LightLamps(brush.mesh, first, Glow::Gold);
    // The carpet follows the door, which needn't be in the middle, while the roof is centred on
    // the building.
    const Footprint carpet{building.area.At(DoorAcross(building), front - 2.4f), building.area.right, {1.3f, 2.4f}};
    brush.Flat(carpet.Corners(), GroundHeight + 0.02f, {0.62f, 0.10f, 0.14f});
    for (const Vec2 post : PostsBesideCarpet(building)) {
        const Vec3 foot = OnGround(post, GroundHeight);
        brush.Post(foot, 0.06f, 0.16f, 8, gold);
        brush.Post(foot, 0.95f, 0.03f, 5, gold);
    }
}

/// A round picture on the wall: a coin over the bank, a clock over the watches.
void AddDisc(Brush &brush, const Footprint &area, float deep, float height, float radius, Color rim, Color face) {
    // Back points into the building, so its opposite points to the street.
    const Vec2 out = -area.Back();
    constexpr int sides = 20;
    const auto at = [&](float angle, float size, float far) {
        return OnGround(
            area.At(std::cos(angle) * size, -area.half.y - deep) + out * far, height + std::sin(angle) * size);
    };
    // Each of the 20 slices has an edge, a piece of the front ring and a wedge of the face. The
    // face lies 0.10 out and the ring 0.12, which makes it look sunk in its rim.
    for (int i = 0; i < sides; i++) {
        const float a = 2 * engine::Pi * static_cast<float>(i) / sides, b = a + 2 * engine::Pi / sides;
        brush.Quad(at(a, radius, 0), at(a, radius, 0.12f), at(b, radius, 0.12f), at(b, radius, 0), Shade(rim, 0.8f));
        brush.Quad(at(b, radius, 0.12f), at(a, radius, 0.12f), at(a, radius * 0.84f, 0.12f),
            at(b, radius * 0.84f, 0.12f), rim);
        brush.Triangle(at(0, 0, 0.10f), at(b, radius * 0.84f, 0.10f), at(a, radius * 0.84f, 0.10f), face);
    }
}

/// A bar on such a picture, from its middle.
void AddHand(Brush &brush, const Footprint &area, float deep, float height, float angle, float from, float to,
    float half, Color color) {
    const Vec2 out = -area.Back();
    // Angles run clockwise from the top, as on a clock: 0 gives up 1 and right 0, 90 gives up 0
    // and right 1. A negative from makes a tail beyond the middle. The bar lies 0.13 out, just
    // before the disc's rim.
    const float up = std::cos(angle * engine::ToRadians), right = std::sin(angle * engine::ToRadians);
    const auto at = [&](float along, float aside) {
        return OnGround(area.At(right * along + up * aside, -area.half.y - deep) + out * 0.13f,
            height + up * along - right * aside);
    };
    brush.Quad(at(from, -half), at(to, -half), at(to, half), at(from, half), color);
}

/// Columns that carry a beam with the name, and a gable over the bank's.
void AddPortico(Brush &brush, const OpenBuilding &building, const Dress &dress, bool near) {
    const Footprint &area = building.area;
    const float low = GroundHeight + building.plan->height - 0.05f, high = low + 1.05f;
    for (const Vec2 place : ColumnsBefore(area)) {
        brush.Post(OnGround(place, GroundHeight), low - GroundHeight, 0.36f, near ? 12 : 6, stone, 0.30f);
        if (!near) continue;
        brush.Box({place, area.right, {0.50f, 0.50f}}, GroundHeight, GroundHeight + 0.22f, Shade(stone, 0.95f));
        brush.Post(OnGround(place, GroundHeight + 0.22f), 0.16f, 0.46f, 12, stone, 0.38f);
        brush.Post(OnGround(place, low - 0.42f), 0.24f, 0.30f, 12, stone, 0.46f);
        brush.Box({place, area.right, {0.50f, 0.50f}}, low - 0.18f, low, stone, false, true);
    }
    // The beam reaches 1.74 m out. Column middles at 1.1 with a radius of 0.36 stay under it, and
    // SignOf puts the name at 1.78, just in front.
    brush.Box({area.At(0, -area.half.y - 0.87f), area.right, {area.half.x, 0.87f}}, low, high, stone, true, true);
    brush.Box({area.At(0, -area.half.y - 0.95f), area.right, {area.half.x + 0.12f, 0.95f}}, high, high + 0.16f,
        Shade(stone, 0.96f), true, true);
    if (building.business != business::CentralBank) return;
    const float foot = high + 0.16f, rise = 2.3f, half = 7.4f;
    const auto at = [&](float across, float far, float up) {
        return OnGround(area.At(across, -area.half.y - far), foot + up);
    };
    brush.Triangle(at(-half, 1.55f, 0), at(0, 1.55f, rise), at(half, 1.55f, 0), Shade(stone, 0.90f));
    for (const float side : {-1.0f, 1.0f}) { // the slanting cornice
        const Vec3 outer = at(side * (half + 0.3f), 1.92f, 0), inner = at(side * (half + 0.3f), 0, 0),
                   top = at(0, 1.92f, rise + 0.1f), topInner = at(0, 0, rise + 0.1f);
        constexpr Vec3 thick{0, 0.30f, 0};
        // The right half mirrors the left, which would turn its faces inwards. Taking the corners
        // in reverse order there turns them back.
        const auto quad = [&](Vec3 a, Vec3 b, Vec3 c, Vec3 d, Color color) { // the same on both sides
            side < 0 ? brush.Quad(a, b, c, d, color) : brush.Quad(d, c, b, a, color);
        };
        quad(outer, outer + thick, top + thick, top, stone);
        quad(outer + thick, inner + thick, topInner + thick, top + thick, Shade(stone, 0.97f));
        quad(top, topInner, inner, outer, Shade(stone, 0.75f));
    }
    // The depths build up from the gable at 1.55: disc from 1.56, its face at 1.66, its rim at
    // 1.68 and the sign at 1.71. Moving one without the others hides something.
    AddDisc(brush, area, 1.56f, foot + 0.92f, 0.72f, gold, Shade(dress.sign, BoardTone));
    brush.Sign(at(0, 1.71f, 0.92f), area.right, 0.62f, DollarSign, dress.sign);
}

void AddFlag(Brush &brush, Vec3 foot, Vec2 out, Color color) {
    // The pole leans outwards, 1.5 m out for 1.9 m up. It is a flat strip 0.06 wide, drawn once
    // for either face.
    const Vec3 tip = foot + OnGround(out * 1.5f, 1.9f), side = OnGround(LeftOf(out) * 0.03f, 0);
    brush.Quad(foot - side, tip - side, tip + side, foot + side, stone);
    brush.Quad(foot + side, tip + side, tip - side, foot - side, stone);
    // The cloth hangs from the upper 65 percent of the pole. It is split into three bands along
    // it, the middle one in stone, and each is drawn for both faces.
    const Vec3 low = foot + (tip - foot) * 0.35f, fall{0, -1.15f, 0};
    for (int stripe = 0; stripe < 3; stripe++) {
        const float from = static_cast<float>(stripe) / 3, to = static_cast<float>(stripe + 1) / 3;
        const Vec3 a = engine::Lerp(low, tip, from), b = engine::Lerp(low, tip, to);
        const Color tone = stripe == 1 ? stone : color;
        brush.Quad(a + fall, a, b, b + fall, tone);
        brush.Quad(b + fall, b, a, a + fall, Shade(tone, 0.9f));
    }
}

/// Narrow windows high in a wall that would be blank, too high to look in.
void AddHighWindows(const Stretch &wall, const Dress &dress, float floor, float ceiling) {
    constexpr float apart = 3.8f, half = 0.85f, high = 0.75f;
    // A wall shorter than 3.8 m gets no window, and then the loop with its division by count never
    // runs. A wall of 10 m gets 2, with middles at 2.5 and 7.5.
    const int count = static_cast<int>(wall.length / apart);
    // Under a low ceiling the windows move down, so that the glass ends at least 0.6 below it: a
    // room of 3 m starts them at 1.65 instead of 2.1.
    const float low = std::min(floor + 2.1f, ceiling - 1.35f);
    for (int i = 0; i < count; i++) {
        const float middle = wall.length * (static_cast<float>(i) + 0.5f) / static_cast<float>(count);
        const auto pane = [&](float more, float far, Color color, Row row, const PicturePlace &place) {
            const float left = middle - half - more, right = middle + half + more;
            wall.brush.Quad(wall.At(left, far, low - more), wall.At(left, far, low + high + more),
                wall.At(right, far, low + high + more), wall.At(right, far, low - more), color, row, place.low,
                place.high);
        };
        // The frame is a larger pane 0.015 behind the glass, so only its border of 0.09 remains
        // visible.
        pane(0.09f, 0.135f, dress.trim, Row::Plain, {{0, 0}, {0, 1}});
        pane(0, 0.15f, {1, 1, 1}, Row::Lamp, LitPane);
        wall.Box(middle - half - 0.14f, middle + half + 0.14f, low - 0.17f, low - 0.08f, 0.24f, dress.trim);
    }
}

/// Runs round the walls and leaves the rooms free.
void AddLedge(Brush &brush, const Footprint &area, float bottom, float top, Color color) {
    // The ring lies between 0.10 and 0.24 m outside the walls. It is built from four sides with
    // front, top and underside, because a lidded box would close over the rooms.
    const Outline outer = area.Grown(0.24f).Corners(), inner = area.Grown(0.10f).Corners();
    for (std::size_t i = 0; i < 4; i++) {
        const std::size_t next = (i + 1) % 4;
        const Outline side{outer[i], outer[next], inner[next], inner[i]};
        brush.Wall(outer[i], outer[next], bottom, top, color);
        brush.Flat(side, top, color);
        brush.Under(side, bottom, Shade(color, 0.7f));
    }
}

/// The outer walls, each with its letter of the floor plan.
std::vector<std::pair<char, Stretch>> OuterWalls(Brush &brush, const OpenBuilding &building) {
    // Shrunk by 0.2, so that the middle of an outer wall falls outside and that of an inner wall
    // inside.
    const Footprint rooms = building.area.Grown(-0.2f);
    std::vector<std::pair<char, Stretch>> walls;
    for (const InnerWall &wall : building.walls) {
        if (rooms.Contains((wall.a + wall.b) * 0.5f)) continue;
        Vec2 a = wall.a, b = wall.b;
        // Tests a point to the right of the way from a to b. If the rooms are there the ends
        // change places, so that afterwards they are on the left and out can be taken as the
        // right.
        if (rooms.Contains((a + b) * 0.5f - LeftOf(Direction(a, b)))) std::swap(a, b);
        const Vec2 along = Direction(a, b);
        walls.push_back({wall.kind, {brush, a, along, -LeftOf(along), glm::length(b - a)}});
    }
    return walls;
}

void DressWalls(Brush &brush, const OpenBuilding &building, const Dress &dress) {
    const float floor = FloorHeight, top = floor + building.plan->height;
    for (const auto &[kind, wall] : OuterWalls(brush, building)) {
        if (IsDoor(kind)) {
            DressDoor(wall, dress, building.business, floor);
            continue;
        }
        // Only windows and blank walls are dressed from here on; a stretch with another letter
        // stays bare.
        if (kind != 'W' && kind != '#') continue;
        wall.Box(-0.1f, wall.length + 0.1f, GroundHeight - 0.1f, floor + 0.45f, 0.17f, Shade(dress.trim, 0.62f));
        if (kind == 'W')
            DressWindow(wall, dress, floor, top);
        else
            AddHighWindows(wall, dress, floor, top);
    }
}

Dress DressOf(const OpenBuilding &building) {
    // A negative number means no business. Such a building gets stone trim and the cloth of its
    // quarter, and a garage goes without awnings.
    if (building.business >= 0) return dresses[building.business];
    const Quarter &quarter = QuarterAt(building.area.centre);
    return {stone, stone, Glow::Warm, false, building.name != "Garage", quarter.cloth, quarter.stripe};
}

}

void DrawAwnings(const OpenBuilding &building, Mesh &mesh, bool near) {
    const Dress dress = DressOf(building);
    if (!dress.awnings) return;
    Brush brush{mesh};
    for (const auto &[kind, wall] : OuterWalls(brush, building))
        if (kind == 'W') AddAwning(wall, dress, near);
}

// Also serves buildings without a business, as DressOf has a dress for them. DressFront doesn't:
// it uses the number as an index unchecked.
void DressShop(Brush &brush, const OpenBuilding &building) { DressWalls(brush, building, DressOf(building)); }

// Sizes here repeat those of the drawing and must change with it: 0.36 for columns, 0.2 for corner
// posts, 0.06 and a height of 0.95 for the posts beside the carpet.
std::vector<Obstacle> BeforeFront(const OpenBuilding &building) {
    std::vector<Obstacle> found;
    if (HasPortico(building.business))
        for (const Vec2 column : ColumnsBefore(building.area))
            found.push_back({{column, building.area.right, {0.36f, 0.36f}}, building.plan->height});
    if (building.business >= 0)
        for (const Vec2 corner : building.area.Grown(0.15f).Corners())
            found.push_back({{corner, building.area.right, {0.2f, 0.2f}}, building.plan->height});
    if (building.business == business::Casino)
        for (const Vec2 post : PostsBesideCarpet(building))
            found.push_back({{post, building.area.right, {0.06f, 0.06f}}, 0.95f});
    return found;
}

// The sign's middle stands before whatever is there: the beam, the casino's roof, or the ledge and
// neon line of a plain front.
Vec3 SignOf(const OpenBuilding &building) {
    const float top = FloorHeight + building.plan->height;
    const auto before = [&](float far, float height) {
        return OnGround(building.area.At(0, -building.area.half.y - far), height);
    };
    if (HasPortico(building.business)) return before(1.78f, top + 0.40f);
    return building.business == business::Casino ? before(3.0f, top + 0.65f) : before(0.46f, top + 0.15f);
}

void DressFront(Brush &brush, const OpenBuilding &building, bool near) {
    const int business = building.business;
    const Dress &dress = dresses[business];
    const Footprint &area = building.area;
    const float top = FloorHeight + building.plan->height;
    const bool portico = HasPortico(business);
    if (portico) AddPortico(brush, building, dress, near);

    const int sign = BusinessSigns + business;
    // Smaller on a portico, because the board is 1.52 times the letter size high: 0.62 gives 0.94,
    // which fits the beam of 1.05, while 0.85 would give 1.29.
    const float letters = portico ? 0.62f : 0.85f;
    const Vec3 middle = SignOf(building);
    const float height = middle.y;
    brush.Sign(middle, area.right, letters, sign, dress.sign);
    // Half the width grows with the sign's ratio, plus a margin of 0.12. The board's front ends
    // 0.015 behind the letters, since it is set back 0.18 with a half depth of 0.165.
    const Footprint board{
        FromAbove(middle) + area.Back() * 0.18f, area.right, {letters * 0.72f * SignAt(sign).ratio + 0.12f, 0.165f}};
    brush.Box(board, height - letters * 0.76f, height + letters * 0.76f, Shade(dress.sign, BoardTone), true, true);

    // From afar only portico, name and board are drawn.
    if (!near) return;
    DressWalls(brush, building, dress);
    // Posts at the corners, and a ledge under the upper floors
    for (const Vec2 corner : area.Grown(0.15f).Corners())
        brush.Box({corner, area.right, {0.20f, 0.20f}}, GroundHeight - 0.1f, top, dress.trim, false);
    if (!portico) AddLedge(brush, area, top - 0.22f, top - 0.02f, dress.trim);
    if (dress.lit) {
        const std::size_t first = brush.mesh.positions.size();
        // Lies 0.03 outside the ledge and within its height, so it shows as a line on it. It has
        // no lids, as they would cover the whole building.
        brush.Box(area.Grown(0.27f), top - 0.16f, top - 0.08f, LampLight, false);
        LightLamps(brush.mesh, first, dress.neon);
    }
    if (business == business::Casino) AddMarquee(brush, building, dress);
    if (business == business::WatchShop) {
        AddDisc(brush, area, 0.16f, top + 1.9f, 0.85f, gold, stone);
        // Twelve hour marks, 30 degrees apart. They end at 0.66, inside the face's radius of 0.85
        // * 0.84 = 0.71.
        for (int hour = 0; hour < 12; hour++)
            AddHand(brush, area, 0.16f, top + 1.9f, static_cast<float>(hour) * 30, 0.54f, 0.66f, 0.025f, darkMetal);
        // 305 degrees is ten hours and a sixth, and the long hand's 48 degrees are 8 minutes, so
        // the clock shows about ten past ten.
        AddHand(brush, area, 0.16f, top + 1.9f, 305, -0.08f, 0.40f, 0.04f, darkMetal);
        AddHand(brush, area, 0.16f, top + 1.9f, 48, -0.1f, 0.58f, 0.028f, darkMetal);
    }
    if (business::IsStation(business) || business == business::CentralBank)
        for (const float side : {-0.72f, 0.72f})
            AddFlag(brush, OnGround(area.At(side * area.half.x, -area.half.y - 0.1f), top + 1.0f), -area.Back(),
                {0.16f, 0.28f, 0.56f});
}

}
