/*
 * Builds the inside of a business as one mesh, with its light already in the colours of the
 * corners, and the list of obstacles in it. DrawInside has a Decor furnished, which adds corners,
 * lamps and obstacles, and then calls Finish, which needs the complete lists of corners and lamps.
 * Shapes are given relative to `frame`, the current place: StandOn and StandAt replace it, Within
 * shifts it for one call, and Paint applies it to new corners. Walls and floors go through Face
 * instead, in world coordinates. LooseFurniture runs the same furnishing only for the obstacles.
 */
#include "content/businesses/decor.h"

#include "content/businesses/inside.h"
#include "content/city/doors.h"
#include "content/once_each.h"

#include <algorithm>
#include <cmath>

namespace content {

using city::Direction;
using city::FromAbove;
using city::InnerWall;
using city::IsDoor;
using city::LeftOf;
using city::OnGround;

namespace {

constexpr float wallHalf = 0.12f, doorHeight = 2.25f, glassHeight = 2.6f, sillHeight = 0.7f;

Vec3 Linear(Color color) { return {std::pow(color.r, 2.2f), std::pow(color.g, 2.2f), std::pow(color.b, 2.2f)}; }
// Negative input counts as 0, because a fractional power of a negative number is not a number.
float Shown(float linear) { return std::pow(std::max(linear, 0.0f), 1 / 2.2f); }

// Kinds that stop light in Hidden and count as solid in InWall. 'Q', 'J' and 'O', which BuildShell
// draws as glass, bars and openings, aren't named here.
bool Blocks(char wall) { return wall == '#' || wall == 'W' || IsDoor(wall) || wall == 'V'; }

}

// The dice depend on the building's seed alone, so two Decors of one building draw the same
// numbers. DrawInside and LooseFurniture rely on this: they furnish separately, yet obstacles must
// lie where the shapes are.
Decor::Decor(const OpenBuilding &building)
    : building(building), mesh(std::make_shared<Mesh>()), dice(building.seed + 900) {
    // The value of a Stuff is the index of its part, so the parts must exist before the first
    // shape is added.
    mesh->parts.resize(4);
}

/// Light on clean glass: one sees that there is a pane.
void Decor::AddStreaks(const InnerWall &wall) {
    // Pairs of leaning stripes, a wide one and a narrow one, start every 2.4 m from 0.35 on. The
    // 0.4 in the loop leaves room for the pair, which is 0.32 wide. A wall of 6 m gets pairs at
    // 0.35 and 2.75; one at 5.15 would reach 6.25 and is left out.
    constexpr float Every = 2.4f, Lean = 0.7f, Edge = 0.12f; // metres
    constexpr Tone Shine{{1, 1, 1, 0.2f}, Picture::Plain, Stuff::Glass};
    const Vec2 along = Direction(wall.a, wall.b);
    const auto at = [&](float way, float height) { return OnGround(wall.a + along * way, FloorHeight + height); };
    const float length = glm::distance(wall.a, wall.b), low = sillHeight + Edge, high = glassHeight - Edge;
    for (float start = 0.35f; start + Lean + 0.4f < length; start += Every)
        for (const auto &[shift, wide] : {std::pair{0.0f, 0.16f}, {0.26f, 0.06f}}) {
            const float left = start + shift;
            Face(at(left, low), at(left + Lean, high), at(left + Lean + wide, high), at(left + wide, low), Shine);
        }
}

// Places

Vec2 Decor::OnPlan(Vec2 place) const {
    // From the world to columns and rows. The middle of the area is the middle of the letters:
    // with 29 columns it is column 14. Rows count from the back, so one Cell towards Back takes 1
    // from the row. The result has fractions and may lie outside the plan.
    const Vec2 away = place - building.area.centre;
    const auto rows = static_cast<float>(building.plan->rows.size()),
               columns = static_cast<float>(building.plan->rows[0].size());
    return {glm::dot(away, building.area.right) / Cell + (columns - 1) / 2,
        (rows - 1) / 2 - glm::dot(away, building.area.Back()) / Cell};
}

void Decor::StandOn(const Fitting &fitting) {
    float yaw = city::YawTowards(fitting.area.Back());
    // A counter looks away from the nearest clerk.
    if (fitting.kind == 'C' || fitting.kind == 'D') {
        // Only clerks nearer than 5 m count, and the nearest one decides. If he stands on the Back
        // side the direction stays; if the product is negative he is on the other side and the
        // counter turns round. Without a clerk it keeps to Back.
        float nearest = 5;
        for (const city::NamedSpot &one : building.spots) {
            if (one.name != "heistActorSpawn") continue;
            const Vec2 way = FromAbove(one.spot.position) - fitting.area.centre;
            if (glm::length(way) >= nearest) continue;
            nearest = glm::length(way);
            yaw = city::YawTowards(fitting.area.Back() * (glm::dot(way, fitting.area.Back()) < 0 ? -1.0f : 1.0f));
        }
    }
    frame = glm::translate(Mat4(1), OnGround(fitting.area.centre, FloorHeight)) * glm::mat4_cast(FromAngles(0, yaw, 0));
}

char Decor::LetterAt(Vec3 place) const {
    // The place is relative to the frame and is rounded to the nearest letter. A negative column
    // or row becomes a huge unsigned number, so the one comparison below catches both sides, and
    // the answer outside the plan is a blank.
    const Vec2 plan = OnPlan(FromAbove(Vec3(frame * Vec4(place, 1))));
    const auto column = static_cast<std::size_t>(std::lround(plan.x)),
               row = static_cast<std::size_t>(std::lround(plan.y));
    const auto &rows = building.plan->rows;
    return row < rows.size() && column < rows[row].size() ? rows[row][column] : ' ';
}

void Decor::StandAt(float column, float row, float turned, float height) {
    // Replaces the frame, whatever it was. Column and row may have fractions, to stand between
    // letters or close to a wall.
    const city::Spot spot = building.OnLetter(column, row, turned);
    frame = glm::translate(Mat4(1), OnGround(FromAbove(spot.position), FloorHeight + height)) *
            glm::mat4_cast(FromAngles(0, spot.yaw, 0));
}

void Decor::Within(Vec3 place, float turned, const std::function<void()> &build) {
    // Multiplying on the right makes the place count from the old frame, so calls can be nested.
    // The old frame comes back even if build has called StandAt.
    const Mat4 before = frame;
    frame = frame * glm::translate(Mat4(1), place) * glm::mat4_cast(FromAngles(0, turned, 0));
    build();
    frame = before;
}

// Shapes

void Decor::Paint(int first, const Tone &tone, const Mat4 *to) {
    // Handles the corners from `first` to the end, so it must follow directly on the shape and run
    // once for it: a second run would move the shape again and map its picture twice. Normals get
    // a 0 as fourth number, which keeps the frame's shift out of them.
    for (auto i = static_cast<std::size_t>(first); i < mesh->positions.size(); i++) {
        mesh->places[i] = PlaceOn(tone.picture, mesh->places[i]);
        if (!to) continue;
        mesh->positions[i] = Vec3(*to * Vec4(mesh->positions[i], 1));
        mesh->normals[i] = glm::normalize(Vec3(*to * Vec4(mesh->normals[i], 0)));
    }
}

void Decor::Box(Vec3 middle, Vec3 size, Tone tone, Vec3 angles) {
    // The shapes below take the same three steps: note where the new corners begin, add them in
    // the frame's coordinates, and let Paint carry them into the world.
    const int first = Begin();
    mesh->AddBox(middle, size, tone.color, static_cast<int>(tone.stuff), FromAngles(angles));
    Paint(first, tone, &frame);
}

void Decor::Soft(Vec3 middle, Vec3 size, float edge, Tone tone, Vec3 angles) {
    const int first = Begin(), part = static_cast<int>(tone.stuff);
    const Quat turn = FromAngles(angles);
    // `inner` is where the flat faces end and the bevel begins. The edge is cut to 0.9 of the
    // smallest half, or a thin box would turn inside out: size 0.04 with edge 0.03 gives a half of
    // 0.02 and an edge of 0.018.
    const Vec3 half = size * 0.5f, inner = half - std::min(edge, std::min({half.x, half.y, half.z}) * 0.9f);
    // The corner's point on the face that looks along an axis
    const auto point = [&](Vec3 corner, int axis) {
        // A corner is given as three signs. Along `axis` the point lies on the outer face, along
        // the two others at the bevel's start, so each corner of the box has three such points.
        Vec3 at = inner;
        at[axis] = half[axis];
        return middle + turn * (at * corner);
    };
    const auto face = [&](std::initializer_list<Vec3> points, Vec3 outward) {
        const int start = Begin();
        const Vec3 normal = turn * glm::normalize(outward);
        // The corners share one place of the picture, its middle, so a bevelled box shows a single
        // tone and no pattern.
        for (const Vec3 &at : points)
            mesh->AddVertex(at, normal, {0.5f, 0.5f}, tone.color);
        const Vec3 *corners = points.begin();
        // The points come in either direction, depending on the signs. The cross product tells
        // which, and the triangles are wound so that their front looks along the normal.
        const bool front = glm::dot(glm::cross(corners[1] - corners[0], corners[2] - corners[0]), normal) > 0;
        for (int i = 2; i < static_cast<int>(points.size()); i++)
            mesh->AddTriangle(start, start + (front ? i - 1 : i), start + (front ? i : i - 1), part);
    };
    // Makes 26 faces: 6 sides, 12 bevelled edges and 8 corner triangles. Each axis is paired only
    // with the next one, so an edge between two sides is made once.
    for (int axis = 0; axis < 3; axis++) {
        const int second = (axis + 1) % 3, third = (axis + 2) % 3;
        const auto corner = [&](float a, float b, float c) {
            Vec3 made;
            made[axis] = a, made[second] = b, made[third] = c;
            return made;
        };
        for (const float a : {-1.0f, 1.0f}) {
            face({point(corner(a, -1, -1), axis), point(corner(a, 1, -1), axis), point(corner(a, 1, 1), axis),
                     point(corner(a, -1, 1), axis)},
                corner(a, 0, 0));
            for (const float b : {-1.0f, 1.0f}) {
                face({point(corner(a, b, -1), axis), point(corner(a, b, 1), axis), point(corner(a, b, 1), second),
                         point(corner(a, b, -1), second)},
                    corner(a, b, 0));
                // A corner belongs to all three axes; building it for the first alone gives 8
                // triangles instead of 24.
                if (axis > 0) continue;
                for (const float c : {-1.0f, 1.0f}) {
                    const Vec3 tip = corner(a, b, c);
                    face({point(tip, 0), point(tip, 1), point(tip, 2)}, tip);
                }
            }
        }
    }
    Paint(first, tone, &frame);
}

void Decor::Block(Vec3 foot, Vec3 size, Tone tone) {
    const int first = Begin();
    const int part = static_cast<int>(tone.stuff);
    // The foot is the middle of the underside. Four sides and a top are built but no underside, so
    // a block is meant to stand on something.
    const Vec3 low = foot - Vec3(size.x / 2, 0, size.z / 2), high = foot + Vec3(size.x / 2, size.y, size.z / 2);
    const auto side = [&](Vec2 a, Vec2 b) {
        mesh->AddQuad({a.x, low.y, a.y}, {a.x, high.y, a.y}, {b.x, high.y, b.y}, {b.x, low.y, b.y}, tone.color, part);
    };
    side({low.x, low.z}, {high.x, low.z});
    side({high.x, low.z}, {high.x, high.z});
    side({high.x, high.z}, {low.x, high.z});
    side({low.x, high.z}, {low.x, low.z});
    mesh->AddQuad({low.x, high.y, low.z}, {low.x, high.y, high.z}, {high.x, high.y, high.z}, {high.x, high.y, low.z},
        tone.color, part);
    Paint(first, tone, &frame);
}

void Decor::Turned(Vec3 foot, const std::vector<Vec2> &profile, int sides, Tone tone, Vec3 angles) {
    const int first = Begin();
    // Pairs of the profile are radius and height. The angles turn the piece about its foot before
    // the frame is applied.
    mesh->AddTurned(profile, sides, tone.color, static_cast<int>(tone.stuff),
        glm::translate(Mat4(1), foot) * glm::mat4_cast(FromAngles(angles)));
    Paint(first, tone, &frame);
}

void Decor::Rod(Vec3 from, Vec3 to, float radius, Tone tone, int sides) {
    const int first = Begin();
    mesh->AddCylinder(from, to, radius, radius, sides, tone.color, static_cast<int>(tone.stuff), false);
    Paint(first, tone, &frame);
}

void Decor::Stop(Vec3 foot, Vec2 half, float height) {
    // The obstacle keeps its middle seen from above and the direction of the frame's x axis, with
    // `half` measured along and across it. The foot's height is dropped, and `height` is stored as
    // given. The frame must be set before, as for shapes.
    const Vec3 right(frame[0]);
    obstacles.push_back({{FromAbove(Vec3(frame * Vec4(foot, 1))), glm::normalize(FromAbove(right)), half}, height});
}

void Decor::Ball(Vec3 middle, float radius, Tone tone) {
    const int first = Begin();
    // Small balls, up to and including 0.1 m, get fewer sides: many of them are mere bulbs and
    // buttons, and each corner costs light in Finish.
    mesh->AddSphere(
        middle, Vec3(radius), radius > 0.1f ? 8 : 4, radius > 0.1f ? 14 : 6, tone.color, static_cast<int>(tone.stuff));
    Paint(first, tone, &frame);
}

void Decor::Panel(Vec3 middle, Vec2 size, Tone tone, float lean) {
    const int first = Begin();
    // The order of the corners makes the panel look towards -z, the front of a fitting. The lean
    // turns only the upright half about x, so the panel tilts about its middle.
    const Vec3 x(size.x / 2, 0, 0), y = FromAngles(lean, 0, 0) * Vec3(0, size.y / 2, 0);
    mesh->AddQuad(
        middle - x - y, middle - x + y, middle + x + y, middle + x - y, tone.color, static_cast<int>(tone.stuff));
    Paint(first, tone, &frame);
}

void Decor::Disc(Vec3 middle, float radius, Tone tone) {
    const int first = Begin(), part = static_cast<int>(tone.stuff);
    constexpr int sides = 28;
    for (int i = 0; i < sides; i++) {
        const float angle = 2 * Pi * static_cast<float>(i) / sides;
        const Vec2 way(std::sin(angle), std::cos(angle));
        // A fan around corner `first`, looking towards -z as a panel does. The factor 0.495 keeps
        // the circle just inside the picture: places run from 0.005 to 0.995.
        mesh->AddVertex(middle + Vec3(way * radius, 0), {0, 0, -1}, way * 0.495f + 0.5f, tone.color);
        if (i > 1) mesh->AddTriangle(first, first + i - 1, first + i, part);
    }
    Paint(first, tone, &frame);
}

void Decor::Mist(Vec3 middle, Vec2 size, Color color) {
    constexpr float fade = 0.6f; // metres
    // A flat veil that fades out over its last 0.6 m. A size of 4 by 2 gives an inner rectangle of
    // 2.8 by 0.8; in smaller veils the inner half is held at 0.05 or more, so it can't turn
    // negative.
    const Vec2 outer = size * 0.5f, inner = glm::max(outer - fade, Vec2(0.05f));
    const int first = Begin(), part = static_cast<int>(Stuff::Glass);
    constexpr Vec2 corners[]{{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
    for (Vec2 half : {inner, outer})
        for (Vec2 corner : corners) {
            const Vec2 at = corner * half;
            // Corners 0 to 3 are the inner ones with the full opacity, 4 to 7 the outer ones with
            // none. The triangles below count on this order: two fill the middle and eight form
            // the fading border.
            mesh->AddVertex(
                middle + Vec3(at.x, 0, at.y), Up, {0.5f, 0.5f}, color.WithAlpha(half == inner ? color.a : 0));
        }
    mesh->AddTriangle(first, first + 1, first + 2, part);
    mesh->AddTriangle(first, first + 2, first + 3, part);
    for (int i = 0; i < 4; i++) {
        const int next = (i + 1) % 4;
        mesh->AddTriangle(first + i, first + 4 + i, first + 4 + next, part);
        mesh->AddTriangle(first + i, first + 4 + next, first + next, part);
    }
    Paint(first, {color}, &frame);
}

void Decor::Quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Tone tone) {
    const int first = Begin();
    mesh->AddQuad(a, b, c, d, tone.color, static_cast<int>(tone.stuff));
    Paint(first, tone, &frame);
}

void Decor::Top(Vec3 middle, Vec2 size, Tone tone, float turned) {
    const int first = Begin();
    const Quat turn = FromAngles(0, turned, 0);
    // The corners run so that the face looks up. The turn is about the upright axis, so it stays
    // level.
    const Vec3 x = turn * Vec3(size.x / 2, 0, 0), z = turn * Vec3(0, 0, size.y / 2);
    mesh->AddQuad(
        middle - x - z, middle - x + z, middle + x + z, middle + x - z, tone.color, static_cast<int>(tone.stuff));
    Paint(first, tone, &frame);
}

/// In the world.
void Decor::Face(Vec3 a, Vec3 b, Vec3 c, Vec3 d, const Tone &tone, Vec2 low, Vec2 high) {
    // The corners are final, so Paint is left out and the frame has no effect; the picture's part
    // between `low` and `high` is mapped here.
    mesh->AddQuad(
        a, b, c, d, tone.color, static_cast<int>(tone.stuff), PlaceOn(tone.picture, low), PlaceOn(tone.picture, high));
}

// The shell

/// One side of a piece of wall, at most a letter long, seen from the right of the way from a to b.
void Decor::Wall(Vec2 a, Vec2 b, float bottom, float top, const Shell &shell) {
    constexpr float skirting = 0.12f, rail = 0.06f;
    const float length = glm::distance(a, b), ceiling = building.plan->height;
    const Vec2 out = -LeftOf(Direction(a, b));
    const auto band = [&](float from, float to, const Tone &tone, float thick) {
        // Each band is cut to the piece between bottom and top, so callers can ask for parts of a
        // wall. Under a window, 0 to 0.7, the upper band vanishes; above it, from 2.6, the lower
        // one and the skirting do.
        from = std::max(from, bottom);
        to = std::min(to, top);
        if (to - from < 0.01f) return;
        const Vec2 p = a + out * thick, q = b + out * thick;
        // Cut, so that light can fade on it. Patterns repeat each 1.2 m; panels are as high as their part of the wall.
        const bool panel = tone.picture == Picture::Wainscot || tone.picture == Picture::Safes;
        // A lower band of 2.0 m gives 2.0 / 1.15 = 1.74 and so two rows of 1.0. A panel's picture
        // runs on across them, 0 to 0.5 and 0.5 to 1; other patterns begin anew in each row.
        const int rows = std::max(1, static_cast<int>(std::ceil((to - from) / 1.15f)));
        for (int row = 0; row < rows; row++) {
            const float share = 1 / static_cast<float>(rows), low = static_cast<float>(row) * share, high = low + share,
                        height = (to - from) * share;
            Face(OnGround(p, FloorHeight + Lerp(from, to, low)), OnGround(p, FloorHeight + Lerp(from, to, high)),
                OnGround(q, FloorHeight + Lerp(from, to, high)), OnGround(q, FloorHeight + Lerp(from, to, low)), tone,
                {0, panel ? low : 0}, {std::min(length / Cell, 1.0f), panel ? high : std::min(height / Cell, 1.0f)});
        }
    };
    const Tone rim{shell.rim};
    band(0, shell.split, shell.low, 0);
    band(shell.split, ceiling, shell.high, 0);
    // The rims stand 1.5 to 2 cm off the wall. At the same depth they would share a plane with the
    // bands behind them.
    band(0, skirting, rim, 0.015f);
    band(shell.split - rail / 2, shell.split + rail / 2, rim, 0.015f);
    band(ceiling - 0.10f, ceiling, rim, 0.02f);
}

void Decor::WallPiece(
    const InnerWall &wall, float bottom, float top, const std::function<const Shell &(float, float)> &shellAt) {
    if (top - bottom < 0.01f) return;
    // Shrunk by 0.2, so that a point outside an outer wall is surely not in it; the test below
    // uses this to leave out outward faces.
    const city::Footprint rooms = building.area.Grown(-0.2f);
    const Vec2 along = Direction(wall.a, wall.b), side = LeftOf(along) * wallHalf, middle = (wall.a + wall.b) * 0.5f;
    const auto shellBeside = [&](Vec2 place) -> const Shell & {
        const Vec2 plan = OnPlan(place);
        return shellAt(plan.x, plan.y);
    };
    // A solid wall is drawn out at both ends by 0.1176, a little less than half the thickness. Its
    // end thus fills the corner but stays behind the surface of the wall it meets.
    const float reach = wall.kind == '#' ? wallHalf * 0.98f : 0; // so that corners close
    const Vec2 from = wall.a - along * reach, to = wall.b + along * reach;
    const int pieces = std::max(1, static_cast<int>(std::lround(glm::distance(wall.a, wall.b) / Cell)));
    for (int i = 0; i < pieces; i++) { // each may belong to another room
        const float count = static_cast<float>(pieces);
        const Vec2 a = i == 0 ? from : Lerp(wall.a, wall.b, static_cast<float>(i) / count),
                   b = i + 1 == pieces ? to : Lerp(wall.a, wall.b, static_cast<float>(i + 1) / count);
        // Looks 0.48 m to either side of the middle line for the room there and takes that room's
        // shell. The two sides run in opposite directions, as Wall shows its face to the right of
        // its way.
        for (float way : {-1.0f, 1.0f}) {
            const Vec2 beside = (a + b) * 0.5f + side * way * 4.0f;
            if (!rooms.Contains(beside)) continue;
            const Shell &shell = shellBeside(beside);
            if (way < 0)
                Wall(a - side, b - side, bottom, top, shell);
            else
                Wall(b + side, a + side, bottom, top, shell);
        }
    }
    // Ends, sills and lintels; those of the outer walls belong to the front
    if (!rooms.Contains(middle)) return;
    // The rims take their colour from one side where there is a room; if both have one, the first
    // choice wins.
    const Tone rim{shellBeside(rooms.Contains(middle + side * 4.0f) ? middle + side * 4.0f : middle - side * 4.0f).rim};
    const auto at = [&](Vec2 place, float height) { return OnGround(place, FloorHeight + height); };
    for (auto [end, way] : {std::pair{from, -1.0f}, {to, 1.0f}})
        if (wall.kind == '#')
            Face(at(end - side * way, bottom), at(end - side * way, top), at(end + side * way, top),
                at(end + side * way, bottom), rim);
    // A piece that ends below the ceiling shows its top, one that starts above the floor its
    // underside. Pieces that touch floor or ceiling save the hidden faces.
    if (top < building.plan->height - 0.01f)
        Face(at(from + side, top), at(to + side, top), at(to - side, top), at(from - side, top), rim);
    if (bottom > 0.05f)
        Face(at(from - side, bottom), at(to - side, bottom), at(to + side, bottom), at(from + side, bottom), rim);
}

void Decor::BuildShell(const std::function<const Shell &(float, float)> &shellAt, Tone windows) {
    const int rows = static_cast<int>(building.plan->rows.size()),
              columns = static_cast<int>(building.plan->rows[0].size());
    const float ceiling = building.plan->height;
    // Letters are points, not tiles: the corners of a square are four neighbouring letters. That
    // is why the loops stop one short of the last row and column.
    const auto corner = [&](float column, float row, float height) {
        return OnGround(FromAbove(building.OnLetter(column, row).position), FloorHeight + height);
    };
    // Squares from the middle of one letter to the next: walls run along their edges.
    for (int row = 0; row + 1 < rows; row++)
        for (int column = 0; column + 1 < columns; column++) {
            const auto x = static_cast<float>(column), y = static_cast<float>(row);
            const Shell &shell = shellAt(x + 0.5f, y + 0.5f);
            // The floor of a square is cut in four, since light is worked out at corners only and
            // would look coarse on large faces. Each quarter shows its own quarter of the picture,
            // so the pattern stays whole.
            for (int part = 0; part < 4; part++) {
                const Vec2 from(static_cast<float>(part % 2) / 2, static_cast<float>(part / 2) / 2);
                const float left = x + from.x, right = left + 0.5f, back = y + from.y, front = back + 0.5f;
                Face(corner(left, front, 0), corner(left, back, 0), corner(right, back, 0), corner(right, front, 0),
                    shell.floor, {from.x, 0.5f - from.y}, {from.x + 0.5f, 1 - from.y});
            }
            Face(corner(x, y, ceiling), corner(x, y + 1, ceiling), corner(x + 1, y + 1, ceiling),
                corner(x + 1, y, ceiling), shell.ceiling);
        }
    constexpr Tone steel{{0.34f, 0.36f, 0.40f}, Picture::Plain, Stuff::Polished};
    // A plan without entries gets clear panes with streaks; otherwise windows get the tone that
    // the caller gave.
    const bool lookOut = building.plan->entries.empty();
    for (const InnerWall &wall : building.walls) {
        const float length = glm::distance(wall.a, wall.b);
        const Vec2 along = Direction(wall.a, wall.b);
        const auto posts = [&](float step, float bottom, float top, float thick, const Tone &tone) {
            // The step is only a wish; the posts share the length evenly. 6 m with a step of 1.8
            // rounds to 3 gaps of 2 m and so 4 posts.
            const int count = std::max(1, static_cast<int>(std::lround(length / step)));
            // Box applies the frame, but these places are already in the world, so the frame must
            // be neutral. It stays so afterwards; furnishing sets its own place with StandAt.
            frame = Mat4(1);
            for (int i = 0; i <= count; i++)
                Box(OnGround(Lerp(wall.a, wall.b, static_cast<float>(i) / static_cast<float>(count)),
                        FloorHeight + (bottom + top) / 2),
                    {thick, top - bottom, thick}, tone, {0, city::YawTowards(along), 0});
        };
        const auto pane = [&](float bottom, float top, const Tone &tone) {
            // Other tones need a face for each direction. Glass is built once, and the loop ends
            // before the second one.
            for (auto [a, b] : {std::pair{wall.a, wall.b}, {wall.b, wall.a}}) {
                if (tone.stuff == Stuff::Glass && a != wall.a) break; // seen from both sides
                Face(OnGround(a, FloorHeight + bottom), OnGround(a, FloorHeight + top), OnGround(b, FloorHeight + top),
                    OnGround(b, FloorHeight + bottom), tone);
            }
        };
        const auto rail = [&](float height, float thick) {
            frame = Mat4(1);
            Box(OnGround((wall.a + wall.b) * 0.5f, FloorHeight + height), {thick, thick, length}, steel,
                {0, city::YawTowards(along), 0});
        };
        // What fills the lower part depends on the kind, while WallPiece closes the wall above it
        // up to the ceiling. New kinds without a case of their own are drawn as doors.
        switch (wall.kind) {
        case '#':
            WallPiece(wall, 0, ceiling, shellAt);
            break;
        case 'W':
            WallPiece(wall, 0, sillHeight, shellAt);
            WallPiece(wall, glassHeight, ceiling, shellAt);
            posts(1.8f, sillHeight, glassHeight, 0.07f, steel);
            pane(sillHeight, glassHeight,
                lookOut ? Tone{{0.35f, 0.42f, 0.46f, 0.10f}, Picture::Plain, Stuff::Glass} : windows);
            if (lookOut) AddStreaks(wall);
            break;
        case 'Q':
            WallPiece(wall, 0, 0.10f, shellAt);
            WallPiece(wall, glassHeight, ceiling, shellAt);
            posts(2.4f, 0.10f, glassHeight, 0.05f, steel);
            pane(0.10f, glassHeight, {{0.30f, 0.42f, 0.46f, 0.14f}, Picture::Plain, Stuff::Glass});
            break;
        case 'J':
            WallPiece(wall, glassHeight, ceiling, shellAt);
            posts(0.15f, 0, glassHeight, 0.026f, steel);
            rail(0.12f, 0.05f);
            rail(1.25f, 0.05f);
            break;
        case 'O':
            WallPiece(wall, city::OpeningHeight, ceiling, shellAt);
            break;
        case 'V':
            WallPiece(wall, city::VaultHeight, ceiling, shellAt);
            break;
        default:
            WallPiece(wall, doorHeight, ceiling, shellAt);
            break;
        }
    }
    // Marks the number of corners that belong to the shell; furniture follows after it.
    shellEnd = Begin();
}

// Light

void Decor::Light(Vec3 place, Color color, float strength, float range, float cone) {
    // The place is turned into world coordinates at once, so a later change of the frame doesn't
    // move the lamp.
    LightInWorld(Vec3(frame * Vec4(place, 1)), color, strength, range, cone);
}

void Decor::LightInWorld(Vec3 place, Color color, float strength, float range, float cone) {
    // Colour is stored linear, ready to be summed. The cone becomes the cosine of its angle, 40
    // degrees about 0.77; without a cone it is -2, which no cosine reaches and LightAt takes as
    // shining all round.
    lamps.push_back({place, Linear(color) * strength, range, cone > 0 ? std::cos(cone * Pi / 180) : -2});
}

// Tells whether a wall crosses the line between two points, seen from above. Heights don't count,
// so a closed door stops light even above its lintel.
bool Decor::Hidden(Vec2 from, Vec2 to) const {
    const Vec2 way = to - from;
    for (const InnerWall &wall : building.walls) {
        if (!Blocks(wall.kind)) continue;
        const Vec2 along = wall.b - wall.a, start = wall.a - from;
        const float turn = city::Cross(way, along);
        // Parallel lines have no single crossing, and dividing by their near-zero product would
        // blow up.
        if (std::abs(turn) < 1e-5f) continue;
        const float t = city::Cross(start, along) / turn, u = city::Cross(start, way) / turn;
        // t is the share of the way to the lamp, u the share of the wall's length. The margins on
        // t keep a wall that only touches one of the two ends from counting.
        if (t > 0.001f && t < 0.999f && u >= 0 && u <= 1) return true;
    }
    return false;
}

bool Decor::InWall(Vec2 place) const {
    return std::any_of(building.walls.begin(), building.walls.end(), [&](const InnerWall &wall) {
        return Blocks(wall.kind) && city::DistanceToLine(wall.a, wall.b, place) < wallHalf + 0.02f;
    });
}

Vec3 Decor::LightAt(Vec3 place, Vec3 normal) const {
    // Air is brighter towards the lamps' side; the floor throws some of it back.
    Vec3 light = Linear(air) * (0.85f + 0.15f * normal.y);
    for (const Lamp &lamp : lamps) {
        const Vec3 way = lamp.place - place;
        const float distance2 = glm::dot(way, way) / (lamp.range * lamp.range);
        // Tested first because it is cheapest: `distance2` is the squared share of the range, and
        // from 1 on the lamp gives nothing. At half the range it is 0.25 and the strength 0.75 *
        // 0.75 = 0.56.
        if (distance2 >= 1) continue;
        const Vec3 towards = way / std::max(glm::length(way), 0.01f);
        float strength = (1 - distance2) * (1 - distance2);
        if (lamp.cosine > -1) {
            // Cones point straight down, so the upward part of the way to the lamp is the cosine
            // of the angle. The factor 2.5 gives a full middle and a soft rim: a cone of 40
            // degrees is full up to about 31 and fades to nothing at 40.
            const float within = std::clamp((towards.y - lamp.cosine) / (1 - lamp.cosine) * 2.5f, 0.0f, 1.0f);
            strength *= within * within;
        }
        // The added 0.2 lets light creep round: a surface edge-on to the lamp still gets a fifth,
        // and one turned away by a cosine of -0.25 or less gets none.
        strength *= std::max(glm::dot(normal, towards) * 0.8f + 0.2f, 0.0f);
        // Hidden goes through the walls and is the costly test, so it comes last and is spared for
        // lamps too weak to notice.
        if (strength < 0.004f || Hidden(FromAbove(place), FromAbove(lamp.place))) continue;
        light += lamp.color * strength;
    }
    return light;
}

void Decor::FinishEvenly(float light) {
    // Marks the corners built so far as lit, and Finish then passes over them: called midway, it
    // sets only the earlier pieces in even light. Multiplying by Shown(light) in screen colours
    // equals multiplying by light in linear ones.
    for (Stuff stuff : {Stuff::Matt, Stuff::Polished})
        for (std::uint32_t corner : mesh->parts[static_cast<std::size_t>(stuff)])
            if (lit.resize(mesh->positions.size()); !std::exchange(lit[corner], 1))
                mesh->colors[corner] = mesh->colors[corner] * Shown(light);
}

void Decor::Finish() {
    // The light of the place itself, which the painter adds on surfaces that look up: see `InsideMaterials`.
    const bool closed = !building.plan->entries.empty();
    // Finish divides by this amount because the material will multiply by it later. Facing
    // straight up in a closed place it is about 0.42 + 0.55 * 0.92 = 0.92.
    const auto added = [&](Vec3 normal) {
        return closed ? 0.42f + 0.55f * std::max(glm::dot(normal, glm::normalize(Vec3(0.30f, 0.90f, -0.25f))), 0.0f)
                      : 1.0f;
    };
    constexpr float headroom = 2; // what colours of vertices can't hold, the material adds
    // Glass and glowing parts aren't named, so they keep their own colour and opacity.
    for (Stuff stuff : {Stuff::Matt, Stuff::Polished}) {
        const auto &corners = mesh->parts[static_cast<std::size_t>(stuff)];
        for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
            const Vec3 middle =
                (mesh->positions[corners[i]] + mesh->positions[corners[i + 1]] + mesh->positions[corners[i + 2]]) /
                3.0f;
            for (std::size_t c = i; c < i + 3; c++) {
                const std::uint32_t corner = corners[c];
                if (lit.size() <= corner) lit.resize(mesh->positions.size());
                // Triangles share corners, and a second visit would apply the light twice. The
                // first triangle that uses a corner decides towards which middle it may be moved.
                if (std::exchange(lit[corner], 1)) continue;
                const Vec3 normal = mesh->normals[corner];
                // The light is taken 5 cm before the surface. At the corners of rooms that point
                // can still lie within the next wall, where Hidden would cut off the lamps and
                // leave dark edges.
                Vec3 from = mesh->positions[corner] + normal * 0.05f;
                if (InWall(FromAbove(from))) // the corner of a room: a little towards its middle
                    from += Normalized(middle - from) * std::min(0.3f, Distance(middle, from));
                // Halved by the headroom, so light up to twice as strong still fits into a colour
                // before it is cut.
                const Vec3 color = Linear(mesh->colors[corner]) * LightAt(from, normal) / (added(normal) * headroom);
                mesh->colors[corner] = {Shown(color.x), Shown(color.y), Shown(color.z), 1};
            }
        }
    }
}

static void Furnish(Decor &decor) {
    // The business number is the index, so the order here is fixed, and two kinds of place share
    // one function twice over.
    constexpr void (*looks[])(Decor &){FurnishGasStation, FurnishGasStation, FurnishBetCenter, FurnishJewelryStore,
        FurnishCasino, FurnishCentralBank, FurnishWatchShop, FurnishBlueCorp, FurnishPoliceStation,
        FurnishPoliceStation};
    looks[decor.building.business](decor);
}

std::shared_ptr<Mesh> DrawInside(const OpenBuilding &building) {
    // A negative number means that the building has no business, and so there is no inside to
    // draw.
    if (building.business < 0) return nullptr;
    Decor decor(building);
    Furnish(decor);
    decor.Finish();
    return decor.mesh;
}

std::vector<city::Obstacle> LooseFurniture(const OpenBuilding &building) {
    if (building.business < 0) return {};
    // Furnishing is much work for a few outlines, so the result is kept by business number, with
    // ten places for the ten entries of `looks`.
    static OnceEach<std::vector<city::Obstacle>, 10> found; // the ways ask, and the walls
    return found.Get(building.business, [&](int) {
        // Finish is left out: obstacles are complete after furnishing, and light doesn't matter to
        // them.
        Decor decor(building);
        Furnish(decor);
        return std::move(decor.obstacles);
    });
}

}
