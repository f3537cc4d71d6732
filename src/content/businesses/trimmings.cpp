/*
 * Decorates the walls inside a building once the rest of its decor is drawn. The first half makes
 * Trimming values: a width, whether the thing stands on the floor, and a function that draws it
 * later, in whatever frame the decor then has. TrimWalls makes one Trimmer, which notes the bounds
 * of what is already drawn, and hands it the sides of '#' walls that face a room. The Trimmer
 * finds the free stretches of a side, cuts them into equal shares and tries the chosen list in
 * turn for each. That turn and the record of what was placed carry over from wall to wall.
 */
#include "content/businesses/trimmings.h"

#include "content/free_parts.h"

#include <algorithm>
#include <cmath>

namespace content {

using city::Direction;
using city::FromAbove;
using city::InnerWall;
using city::LeftOf;
using city::OnGround;

// What hangs

Trimming Framed(Picture picture, Vec2 size, Tone frame, bool lamp) {
    // The parameters are copied into the function, because it runs only when the piece is placed,
    // long after this call has returned. The 0.3 m on top of the picture's width keeps neighbours
    // from touching.
    return {size.x + 0.3f, false, [=](Decor &d) {
                constexpr float Middle = 1.78f;
                const float rim = 0.05f;
                d.Soft({0, Middle, -0.02f}, Vec3(size.x, size.y, 0.045f), 0.015f, frame);
                // The picture lies a few millimetres before the frame, whose front is at -0.0425,
                // and is smaller by the rim on each edge, so that the frame shows around it.
                d.Panel({0, Middle, -0.046f}, size - rim * 2, {{0.97f, 0.97f, 0.97f}, picture});
                if (!lamp) return;
                // The lamp hangs from the upper edge, so it follows the picture's height: for a
                // picture 0.8 m high, top is 1.78 + 0.4 = 2.18.
                const float top = Middle + size.y / 2;
                d.Rod({0, top, -0.02f}, {0, top + 0.10f, -0.14f}, 0.008f, BrassTone, 4);
                d.Box({0, top + 0.11f, -0.15f}, {size.x * 0.45f, 0.035f, 0.045f}, BrassTone);
                d.Box({0, top + 0.09f, -0.15f}, {size.x * 0.42f, 0.012f, 0.03f}, Lit);
                d.Light({0, top + 0.12f, -0.30f}, WarmLight, 0.75f, 2.0f);
            }};
}

Trimming Sheet(Picture picture, Vec2 size) {
    return {size.x + 0.25f, false, [=](Decor &d) {
                d.Panel({0, 1.72f, -0.02f}, size, {{0.98f, 0.98f, 0.98f}, picture});
            }};
}

Trimming Extinguisher() {
    return {0.5f, false, [](Decor &d) {
                const Tone red{{0.86f, 0.10f, 0.09f}, Picture::Plain, Stuff::Polished};
                d.Turned({0, 0.62f, -0.11f},
                    {{0.07f, 0}, {0.085f, 0.02f}, {0.085f, 0.40f}, {0.03f, 0.48f}, {0.025f, 0.53f}, {0, 0.53f}}, 10,
                    red);
                d.Box({0, 1.17f, -0.12f}, {0.05f, 0.04f, 0.14f}, Dark, {-10, 0, 0});
                d.Rod({0.03f, 1.14f, -0.10f}, {0.10f, 0.92f, -0.13f}, 0.012f, Dark, 4);
                d.Panel({0, 1.74f, -0.012f}, {0.26f, 0.26f}, {{1, 1, 1}, Picture::FireSign});
            }};
}

Trimming WallClock() {
    return {0.6f, false, [](Decor &d) {
                // Tilted by -90 degrees, the turned profile grows out of the wall towards the room
                // instead of upwards.
                d.Turned({0, 2.05f, 0}, {{0.20f, 0}, {0.20f, 0.04f}, {0.175f, 0.05f}}, 18, Dark, {-90, 0, 0});
                d.Disc({0, 2.05f, -0.052f}, 0.185f, {{1, 1, 1}, Picture::Clock});
                // The two hands, as length and angle. A box is placed by its middle, so each is
                // moved by half its length along its own turned direction; that keeps its inner
                // end on the centre of the dial.
                for (const auto &[length, turn] : {std::pair{0.09f, 52.0f}, {0.13f, -96.0f}})
                    d.Box(Vec3(0, 2.05f, -0.056f) + FromAngles(0, 0, turn) * Vec3(0, length / 2, 0),
                        {0.014f, length, 0.004f}, Dark, {0, 0, turn});
            }};
}

Trimming FuseBox() {
    return {0.9f, false, [](Decor &d) {
                const Tone grey{{0.56f, 0.60f, 0.63f}, Picture::Plain, Stuff::Polished};
                d.Soft({0, 1.50f, -0.09f}, {0.56f, 0.74f, 0.18f}, 0.02f, grey);
                d.Box({0, 1.50f, -0.184f}, {0.46f, 0.64f, 0.012f}, {grey.color * 0.9f});
                d.Box({0.18f, 1.48f, -0.20f}, {0.025f, 0.10f, 0.03f}, Dark);
                d.Panel({-0.02f, 1.64f, -0.192f}, {0.16f, 0.16f}, {{1, 1, 1}, Picture::PowerSign});
                // The conduits start at 1.86, just inside the box, whose top is at 1.87, and run
                // up to the ceiling of this building, so no gap shows at either end.
                for (float x : {-0.16f, -0.06f, 0.06f})
                    d.Rod({x, 1.86f, -0.07f}, {x, d.building.plan->height, -0.07f}, 0.02f, Steel, 5);
            }};
}

Trimming Pipes() {
    return {0.7f, false, [](Decor &d) {
                // The height is read while building, since only the decor knows which building the
                // pipes are in.
                const float top = d.building.plan->height;
                for (const auto &[x, radius, tone] : {std::tuple{-0.14f, 0.05f, Color{0.60f, 0.26f, 0.20f}},
                         {0.02f, 0.035f, SteelGrey}, {0.14f, 0.05f, Color{0.30f, 0.42f, 0.50f}}}) {
                    d.Rod({x, 0, -0.08f}, {x, top, -0.08f}, radius, {tone, Picture::Plain, Stuff::Polished}, 8);
                    // Collars, 15 mm wider than the pipe they go round, so that they stand out on
                    // thick and thin pipes alike.
                    for (float y : {0.5f, 2.3f})
                        d.Turned({x, y, -0.08f}, {{radius + 0.015f, 0}, {radius + 0.015f, 0.05f}}, 8, Dark);
                }
                d.Turned({0.14f, 1.25f, -0.13f}, {{0.075f, 0}, {0.095f, 0.012f}, {0.075f, 0.024f}, {0.015f, 0.014f}},
                    10, {{0.85f, 0.20f, 0.12f}}, {-90, 0, 0});
            }};
}

Trimming Sconce(Color light, Tone metal) {
    return {0.5f, false, [=](Decor &d) {
                d.Soft({0, 1.86f, -0.015f}, {0.11f, 0.26f, 0.03f}, 0.01f, metal);
                d.Rod({0, 1.82f, -0.02f}, {0, 1.86f, -0.13f}, 0.012f, metal, 4);
                d.Turned({0, 1.86f, -0.13f}, {{0.03f, 0}, {0.045f, 0.02f}, {0.085f, 0.16f}}, 10,
                    {light, Picture::Plain, Stuff::Glowing});
                d.Light({0, 2.15f, -0.25f}, light, 0.85f, 2.6f);
            }};
}

Trimming CagedLamp(Color light) {
    return {0.5f, false, [=](Decor &d) {
                d.Soft({0, 2.2f, -0.03f}, {0.20f, 0.30f, 0.06f}, 0.02f, Dark);
                d.Soft({0, 2.2f, -0.09f}, {0.12f, 0.22f, 0.08f}, 0.03f, {light, Picture::Plain, Stuff::Glowing});
                // The bars reach from -0.065 to -0.155 and the glowing body ends at -0.13, so the
                // cage stands clear of the light in front.
                for (float y : {2.12f, 2.2f, 2.28f})
                    d.Box({0, y, -0.11f}, {0.16f, 0.012f, 0.09f}, Dark);
                d.Light({0, 2.15f, -0.35f}, light, 0.8f, 3);
            }};
}

/// A lit shelf for what is dear: a necklace on its bust, or rings on steps.
Trimming Alcove(bool necklace, Color gem, Tone frame, Color velvet) {
    return {
        1.3f, false, [=](Decor &d) {
            // The opening: its lower and upper edge above the floor, half its width, and the depth
            // of the frame. The shelves, sides, bust and steps are all placed from these, so
            // changing one moves the rest along.
            constexpr float Low = 1.16f, High = 2.26f, Half = 0.46f, Deep = 0.20f;
            const Tone lit{{1, 0.93f, 0.80f}, Picture::Plain, Stuff::Glowing};
            d.Panel({0, (Low + High) / 2, -0.012f}, {Half * 2, High - Low}, {lit.color * 0.8f, lit.picture, lit.stuff});
            for (float side : {-1.0f, 1.0f})
                d.Soft({side * (Half + 0.03f), (Low + High) / 2, -Deep / 2}, {0.06f, High - Low + 0.12f, Deep}, 0.015f,
                    frame);
            for (float y : {Low - 0.03f, High + 0.03f})
                d.Soft({0, y, -Deep / 2}, {Half * 2 + 0.16f, 0.06f, Deep + 0.02f}, 0.015f, frame);
            d.Light({0, High - 0.15f, -0.35f}, WarmLight, 1.1f, 2.4f);
            const Tone cloth{velvet};
            if (necklace) {
                d.Turned({0, Low, -0.11f},
                    {{0.07f, 0}, {0.07f, 0.03f}, {0.02f, 0.05f}, {0.03f, 0.12f}, {0.15f, 0.20f}, {0.16f, 0.34f},
                        {0.07f, 0.46f}, {0.06f, 0.58f}, {0, 0.59f}},
                    12, cloth);
                for (int i = 0; i < 11; i++) {
                    // t runs from -1 to 1 over the eleven beads. The term 1 - t * t makes the
                    // string hang and bulge forwards: the end beads are at Low + 0.42, the middle
                    // one at Low + 0.27 and 7 cm further out. Beads also grow towards the middle,
                    // from 0.012 to 0.026. The middle bead is number 5, an odd one, and so it has
                    // the gem's colour.
                    const float t = static_cast<float>(i) / 10 * 2 - 1, size = 0.012f + 0.014f * (1 - std::abs(t));
                    d.Turned({t * 0.12f, Low + 0.42f - 0.15f * (1 - t * t), -0.19f - 0.07f * (1 - t * t)},
                        {{0, -size}, {size, 0}, {0, size}}, 5,
                        {i % 2 ? gem : Color{1, 0.9f, 0.7f}, Picture::Plain, Stuff::Glowing});
                }
                // A necklace fills the alcove by itself; the steps below are for rings only.
                return;
            }
            for (int step = 0; step < 3; step++) {
                // Each step is higher and nearer to the wall than the one before: 0.10, 0.22 and
                // 0.34 m high, at z -0.155, -0.105 and -0.055. The low one is in front, so none
                // hides another.
                const float high = 0.10f + 0.12f * static_cast<float>(step),
                            z = -0.155f + 0.05f * static_cast<float>(step);
                d.Block({0, Low, z}, {0.70f, high, 0.05f}, cloth);
                // Rows of four, three and four. The middle row is shifted by half a space, so its
                // rings at -0.16, 0 and 0.16 show between those at -0.24, -0.08, 0.08 and 0.24.
                for (int ring = 0; ring < 4 - step % 2; ring++) {
                    const Vec3 at{-0.24f + 0.16f * (static_cast<float>(ring) + 0.5f * static_cast<float>(step % 2)),
                        Low + high, z};
                    d.Turned(at, {{0.018f, 0}, {0.024f, 0.006f}, {0.018f, 0.012f}}, 8, BrassTone, {-90, 0, 0});
                    d.Turned(at + Up * 0.026f, {{0, -0.013f}, {0.013f, 0}, {0, 0.013f}}, 5,
                        {gem, Picture::Plain, Stuff::Glowing});
                }
            }
        }};
}

// What stands

Trimming PottedPlant(Tone pot) {
    return {0.9f, true, [=](Decor &d) {
                const Vec3 foot{0, 0, -0.40f};
                d.Turned(foot, {{0.17f, 0}, {0.22f, 0.36f}, {0.24f, 0.38f}, {0.24f, 0.43f}, {0.20f, 0.43f}, {0, 0.39f}},
                    10, pot);
                for (int i = 0; i < 13; i++) { // broad leaves on stalks, folded along their middle
                    // Each leaf is turned 137.5 degrees from the last, the golden angle, so that
                    // leaves do not line up above each other. They rise from 0.55 to about 1.29 m
                    // while their reach shrinks, which gives the plant a narrowing crown.
                    const float turn = static_cast<float>(i) * 137.5f, high = 0.55f + 0.062f * static_cast<float>(i),
                                out = 0.30f - 0.013f * static_cast<float>(i);
                    const Quat way = FromAngles(0, turn, 0);
                    const Vec3 root = foot + Up * 0.4f, leaf = foot + way * Vec3(0, high, out * 0.55f),
                               tip = foot + way * Vec3(0, high + 0.10f, out + 0.08f);
                    d.Rod(root, leaf, 0.008f, {{0.24f, 0.42f, 0.20f}}, 3);
                    // The shade comes from the decor's own dice, so each leaf drawn also moves on
                    // the random numbers for what is built after it.
                    const Tone green{Color{0.20f, 0.48f, 0.24f} * d.dice.Real(0.8f, 1.25f)};
                    for (float side : {-1.0f, 1.0f}) {
                        const Vec3 wing = Lerp(leaf, tip, 0.45f) + way * Vec3(side * 0.085f, 0.03f, 0);
                        // Each half of a leaf is drawn twice, the second time with its corners in
                        // reverse order and darker, so that it also has a face when seen from the
                        // other side.
                        d.Quad(leaf, wing, tip, Lerp(leaf, tip, 0.5f), green);
                        d.Quad(Lerp(leaf, tip, 0.5f), tip, wing, leaf, {green.color * 0.8f});
                    }
                }
                // The foot is 0.40 m from the wall, so the space marked as taken reaches back to
                // it.
                d.Stop(foot, {0.40f, 0.40f}, 1.3f);
            }};
}

Trimming Bin(Tone metal) {
    return {0.6f, true, [=](Decor &d) {
                d.Turned({0, 0, -0.26f},
                    {{0.15f, 0}, {0.17f, 0.56f}, {0.185f, 0.57f}, {0.185f, 0.61f}, {0.15f, 0.61f}, {0.14f, 0.45f},
                        {0, 0.45f}},
                    12, metal);
                d.Stop({0, 0, -0.26f}, {0.19f, 0.19f}, 0.6f);
            }};
}

Trimming WaterCooler() {
    return {0.7f, true, [](Decor &d) {
                const Tone shell{{0.93f, 0.94f, 0.95f}, Picture::Plain, Stuff::Polished};
                d.Soft({0, 0.48f, -0.24f}, {0.32f, 0.96f, 0.34f}, 0.03f, shell);
                d.Box({0, 0.76f, -0.405f}, {0.24f, 0.18f, 0.02f}, Dark);
                for (float x : {-0.06f, 0.06f})
                    d.Box({x, 0.80f, -0.43f}, {0.035f, 0.05f, 0.05f},
                        {x < 0 ? Color{0.20f, 0.45f, 0.9f} : Color{0.9f, 0.2f, 0.15f}});
                d.Turned({0, 0.96f, -0.24f},
                    {{0.05f, 0}, {0.13f, 0.05f}, {0.135f, 0.20f}, {0.125f, 0.22f}, {0.135f, 0.24f}, {0.13f, 0.38f},
                        {0, 0.40f}},
                    12, {{0.55f, 0.80f, 0.95f}, Picture::Plain, Stuff::Polished});
                // The height is that of the body and the bottle together, 0.96 + 0.40.
                d.Stop({0, 0, -0.24f}, {0.18f, 0.20f}, 1.36f);
            }};
}

Trimming Cartons() {
    return {1.2f, true, [](Decor &d) {
                const auto carton = [&](float x, float y, Vec3 size, float turned) {
                    const Tone board{Color{0.72f, 0.56f, 0.38f} * d.dice.Real(0.88f, 1.08f)};
                    // Everything inside is drawn around the carton's own middle and turned with
                    // it, so tape and label stay in place on a crooked carton.
                    d.Within({x, y, -0.36f}, turned, [&] {
                        d.Block(Zero, size, board);
                        // The tape lies 3 mm above the lid; in the same plane the two would
                        // flicker.
                        d.Top({0, size.y + 0.003f, 0}, {0.06f, size.z}, {{0.86f, 0.78f, 0.62f}});
                        d.Panel({0.06f, size.y * 0.6f, -size.z / 2 - 0.003f}, {0.16f, 0.10f}, {{0.95f, 0.95f, 0.92f}});
                    });
                };
                carton(-0.27f, 0, {0.50f, 0.42f, 0.46f}, 4);
                carton(0.28f, 0, {0.48f, 0.36f, 0.42f}, -7);
                // The third stands on the first: its y of 0.42 is the first one's height, and must
                // change with it.
                carton(-0.22f, 0.42f, {0.42f, 0.32f, 0.38f}, -9);
                d.Stop({0, 0, -0.33f}, {0.60f, 0.33f}, 0.76f);
            }};
}

Trimming FilingCabinet(Color color) {
    return {0.8f, true, [=](Decor &d) {
                d.Soft({0, 0.66f, -0.28f}, {0.50f, 1.32f, 0.52f}, 0.015f, {color, Picture::Plain, Stuff::Polished});
                for (int i = 0; i < 4; i++) {
                    // Drawers are 0.28 high and 0.31 apart, which leaves gaps of 3 cm. The last is
                    // centred at 1.13 and ends at 1.27, under the top at 1.32.
                    const float y = 0.20f + 0.31f * static_cast<float>(i);
                    d.Box({0, y, -0.545f}, {0.45f, 0.28f, 0.015f}, {color * 0.9f, Picture::Plain, Stuff::Polished});
                    d.Box({0, y + 0.07f, -0.562f}, {0.13f, 0.02f, 0.02f}, Steel);
                    d.Box({0, y, -0.555f}, {0.10f, 0.05f, 0.006f}, {{0.94f, 0.94f, 0.90f}});
                }
                d.Stop({0, 0, -0.28f}, {0.26f, 0.28f}, 1.32f);
            }};
}

// Where there is room

namespace {

constexpr float Corner = 0.35f, Apart = 2.5f; // metres; the last: from one middle to the next
constexpr float Reach = 0.6f;                 // before the wall

/// A side of a wall, as one sees it from its room. Lengths are measured on the floor plan, where all walls run
/// straight.
struct Side {
    Vec2 left, right, out;    // on the wall's face, in the world
    Vec2 from, along, before; // the same on the plan, in metres
    float length;

    // The point so many metres from the left end, in the world.
    Vec2 At(float far) const { return left + Direction(left, right) * far; }
};

// A rectangle on the plan, in metres, and how high above the floor its content reaches. Meets
// looks at the plan only, and rectangles that just share an edge do not meet.
struct Box {
    Vec2 low, high;
    float top;
    bool Meets(const Box &other) const {
        return low.x < other.high.x && high.x > other.low.x && low.y < other.high.y && high.y > other.low.y;
    }
};

// Finds room on one side of a wall after another and fills it. It must be made when the other
// decor is complete, because the bounds are taken once, in the constructor. What it builds itself
// is not added to them; later pieces keep away from that through the decor's obstacles and the
// list of things made.
class Trimmer {
public:
    explicit Trimmer(Decor &decor) : decor(decor) {
        const Mesh &mesh = *decor.mesh;
        for (const auto &corners : mesh.parts)
            for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
                // Corners numbered below shellEnd belong to the building's shell. They are left
                // out, or the walls and the floor would count as things standing in the way.
                if (corners[i] < static_cast<std::uint32_t>(decor.shellEnd)) continue;
                // Starts inside out, so that the first corner sets every bound.
                Box box{Vec2(1e9f), Vec2(-1e9f), -1e9f};
                float bottom = 1e9f;
                for (std::size_t corner = i; corner < i + 3; corner++) {
                    const Vec3 at = mesh.positions[corners[corner]];
                    const Vec2 place = OnPlan(FromAbove(at));
                    box = {glm::min(box.low, place), glm::max(box.high, place), std::max(box.top, at.y - FloorHeight)};
                    bottom = std::min(bottom, at.y - FloorHeight);
                }
                // Flat things on the floor, up to 5 cm, and those that begin above 2.3 m hinder
                // nobody and are dropped.
                if (box.top > 0.05f && bottom < 2.3f) drawn.push_back(box);
            }
    }

    // Fills one side of a wall. The ends a and b may come in either order; out points from the
    // wall into the room and has a length of one.
    void Trim(Vec2 a, Vec2 b, Vec2 out, const std::function<const Trimmings *(float, float)> &trimmingsAt) {
        // Puts a on the left as seen from the room. For an out of (0, 1) the side must run towards
        // negative x; if it does not, the ends change places.
        if (glm::dot(b - a, Vec2(-out.y, out.x)) < 0) std::swap(a, b);
        Side side{a, b, out, OnPlan(a), Zero2, Zero2, glm::distance(a, b)};
        // With the corners kept free at both ends, a metre would leave just 0.3 m. Leaving here
        // also keeps the division by the length from meeting a zero.
        if (side.length < 1) return;
        side.along = (OnPlan(b) - side.from) / side.length;
        side.before = OnPlan(a + out) - side.from;
        for (const auto &[from, to] : Free(side)) {
            // A free stretch of 6 m gives two places of 3 m, with middles at 1.5 and 4.5 m; one of
            // 1.8 m still gives a single place.
            const int count = std::max(1, static_cast<int>((to - from) / Apart));
            const float share = (to - from) / static_cast<float>(count);
            for (int i = 0; i < count; i++) {
                const float middle = from + share * (static_cast<float>(i) + 0.5f);
                // The list is chosen by the plan's letter half a metre before the wall, so each
                // side of a wall gets what suits its own room.
                const Vec2 place = side.At(middle), letter = decor.OnPlan(place + out * 0.5f);
                const Trimmings *wanted = trimmingsAt(letter.x, letter.y);
                if (!wanted) continue;
                // Every try moves the turn on, also when the piece is refused, so the next place
                // starts with another one. With four in the list and next at 6, the order is 2, 3,
                // 0, 1. An empty list is never indexed, and a place where nothing fits stays bare.
                for (std::size_t tries = 0; tries < wanted->size(); tries++) { // the next that fits
                    const Trimming &one = (*wanted)[next++ % wanted->size()];
                    // Only standing things need free floor; hanging ones rely on what Free found.
                    // The costly search through all that is drawn comes last.
                    if (one.wide > share || IsNear(one, place) || (one.stands && !IsFree(side, middle, one.wide)))
                        continue;
                    made.emplace_back(&one, place);
                    // Sets the origin on the floor at the wall's face, with -z into the room, as
                    // the building functions expect. The frame is not put back afterwards.
                    decor.frame = glm::translate(Mat4(1), OnGround(place, FloorHeight)) *
                                  glm::mat4_cast(FromAngles(0, city::YawTowards(-out), 0));
                    one.build(decor);
                    break;
                }
            }
        }
    }

private:
    static constexpr Vec2 Zero2{0, 0};
    Vec2 OnPlan(Vec2 place) const { return decor.OnPlan(place) * Cell; }

    // Two are of a kind if they are the same entry of the same list, compared by address. So the
    // caller's lists must not move or change while the walls are trimmed.
    bool IsNear(const Trimming &one, Vec2 place) const {
        constexpr float Alike = 5; // metres between two of a kind
        return std::any_of(made.begin(), made.end(),
            [&](const auto &other) { return other.first == &one && glm::distance(other.second, place) < Alike; });
    }

    /// Where nothing is drawn before the wall, no other wall ends and no door opens.
    std::vector<Part> Free(const Side &side) const {
        std::vector<Part> taken;
        // Measures a and b along the wall and outwards from it. If they come within the given
        // depths, the stretch between them is taken, widened on both sides. A thing from 1.0 to
        // 1.8 m along the wall, with 0.1 beside it, takes 0.9 to 1.9.
        const auto take = [&](Vec2 a, Vec2 b, float beside, float nearest, float farthest) {
            const float x0 = glm::dot(a - side.from, side.along), x1 = glm::dot(b - side.from, side.along),
                        z0 = glm::dot(a - side.from, side.before), z1 = glm::dot(b - side.from, side.before);
            if (std::min(z0, z1) > farthest || std::max(z0, z1) < nearest) return;
            taken.emplace_back(std::min(x0, x1) - beside, std::max(x0, x1) + beside);
        };
        // Lower things leave the wall above them free for hanging. Standing pieces still avoid
        // them, because IsFree looks at everything drawn.
        for (const Box &box : drawn)
            if (box.top > 0.9f) take(box.low, box.high, 0.1f, 0.005f, Reach);
        for (const InnerWall &wall : decor.building.walls) {
            const Vec2 a = OnPlan(wall.a), b = OnPlan(wall.b);
            // Openings count from 0.3 m behind the face. The wall's middle line is 0.12 m behind
            // it, so a door in the same line as this wall is caught too.
            if (wall.kind != '#')
                take(a, b, 0.25f, -0.3f, Reach);
            else if (std::abs(glm::dot(b - a, side.along)) < 0.1f)
                take(a, b, 0.2f, 0.1f, Reach);
        }
        return FreeParts(std::move(taken), Corner, side.length - Corner);
    }

    /// Room to stand something there, and to pass by.
    bool IsFree(const Side &side, float middle, float wide) const {
        constexpr float FromPlaces = 1.1f, FromDoors = 1.5f, Passage = 1.5f;
        const Vec2 place = side.At(middle) + side.out * 0.35f;
        for (const city::NamedSpot &one : decor.building.spots)
            if (glm::distance(FromAbove(one.spot.position), place) < FromPlaces) return false;
        for (const InnerWall &wall : decor.building.walls)
            if (wall.kind != '#' && wall.kind != 'W' && wall.kind != 'Q' && wall.kind != 'J' &&
                city::DistanceToLine(wall.a, wall.b, place) < FromDoors)
                return false;
        // The floor needed is as wide as the piece and 2.1 m deep: 0.6 for the piece and 1.5 to
        // walk past. It begins 5 cm before the face, or the wall behind would itself be in the
        // way.
        const Vec2 left = side.from + side.along * (middle - wide / 2) + side.before * 0.05f,
                   right = side.from + side.along * (middle + wide / 2) + side.before * (Reach + Passage);
        const Box needed{glm::min(left, right), glm::max(left, right), 0};
        for (const InnerWall &wall : decor.building.walls) {
            const Vec2 a = OnPlan(wall.a), b = OnPlan(wall.b);
            if (needed.Meets({glm::min(a, b) - 0.01f, glm::max(a, b) + 0.01f, 0})) return false;
        }
        // Obstacles are treated as circles around their corners, with half a metre added: one with
        // halves of 0.3 and 0.4 keeps others 1.0 m from its centre.
        for (const city::Obstacle &obstacle : decor.obstacles) // also what has just come
            if (glm::distance(obstacle.area.centre, place) < glm::length(obstacle.area.half) + 0.5f) return false;
        return std::none_of(drawn.begin(), drawn.end(), [&](const Box &box) { return needed.Meets(box); });
    }

    Decor &decor;
    std::vector<Box> drawn; // bounds of all triangles at the height of a body
    // What was placed, and where in the world; the pointers lead into the caller's lists.
    std::vector<std::pair<const Trimming *, Vec2>> made;
    std::size_t next = 0;
};

}

// Goes through the '#' walls only and tries both sides of each.
void TrimWalls(Decor &decor, const std::function<const Trimmings *(float, float)> &trimmingsAt) {
    constexpr float Half = 0.12f; // of a wall's thickness
    const city::Footprint rooms = decor.building.area.Grown(-0.2f);
    Trimmer trimmer(decor);
    for (const InnerWall &wall : decor.building.walls) {
        if (wall.kind != '#') continue;
        const Vec2 aside = LeftOf(Direction(wall.a, wall.b));
        // A side is used if the point half a metre out from the wall's middle lies within the
        // building, drawn in by 0.2 m. This leaves out the outer faces of outside walls.
        for (const Vec2 out : {aside, -aside})
            if (rooms.Contains((wall.a + wall.b) * 0.5f + out * 0.5f))
                trimmer.Trim(wall.a + out * Half, wall.b + out * Half, out, trimmingsAt);
    }
}

}
