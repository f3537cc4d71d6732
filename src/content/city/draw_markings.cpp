/*
 * Draws thin shapes just above the ground: lane arrows, yellow boxes, manholes, parking bays,
 * zebra bars, lawn plants, borders and slab joints. The city is drawn in pieces, and random things
 * take their dice from fixed seeds, so that neighbouring pieces agree on them. Road things go
 * through a Marker, which accepts a thing only in the piece that holds its middle. The functions
 * that take a GroundShape cut or fill that shape instead. Where things overlap, small differences
 * in height decide which is seen.
 */
#include "content/city/brush.h"
#include "content/city/parking.h"
#include "content/city/quarters.h"

#include <algorithm>
#include <cmath>

/// What lies on the carriageway: arrows before junctions, manholes, drains and mended places.
namespace content::city {

namespace {

// The fourth value is the alpha, which colours on the road use to carry SnowOnRoads.
constexpr Color paint{0.93f, 0.93f, 0.90f, SnowOnRoads}, iron{0.27f, 0.28f, 0.31f, SnowOnRoads},
    worn{0.34f, 0.36f, 0.405f, SnowOnRoads};

// Draws flat things in their own frame, right and forward of a middle. Begin must have returned
// true before a shape is drawn, as it sets the place and direction that the shapes use; they stay
// until the next successful Begin.
class Marker {
public:
    Marker(Mesh &mesh, Vec2 low, Vec2 high) : brush{mesh}, low(low), high(high) {}

    /// Each thing belongs to the piece in which its middle lies.
    bool Begin(Vec2 middle, Vec2 ahead) {
        // The low edges belong to the piece and the high ones don't. With pieces from 0 to 50 and
        // 50 to 100, a thing at 50 is drawn by the second alone, neither twice nor not at all. On
        // refusal the former place is kept.
        if (middle.x < low.x || middle.y < low.y || middle.x >= high.x || middle.y >= high.y) return false;
        place = middle, forward = ahead;
        return true;
    }
    /// Corners clockwise from above, as (right, forward) of the thing's middle.
    void Shape(std::initializer_list<Vec2> corners, Color color, float up = 0.02f) {
        // A fan from the first corner, so the outline has to be convex. Fewer than three corners
        // draw nothing.
        const Vec2 *corner = corners.begin();
        for (std::size_t i = 2; i < corners.size(); i++)
            brush.Triangle(At(corner[0], up), At(corner[i - 1], up), At(corner[i], up), color);
    }
    void Box(Vec2 from, Vec2 to, Color color, float up = 0.02f) {
        // Keeps the clockwise order only if from is the lower corner in both directions.
        Shape({from, {from.x, to.y}, to, {to.x, from.y}}, color, up);
    }
    /// Of small stones.
    void Setts(Vec2 half, Color color, float up) {
        // The picture is spread over 12 by 10 m, so the stones keep their size whatever the area:
        // a bay 2.2 m wide takes 2.2 / 12 = 0.18 of its width.
        const Vec2 size = half * 2.0f / Vec2(12, 10); // metres of the picture's row
        brush.Quad(At(-half, up), At({-half.x, half.y}, up), At(half, up), At({half.x, -half.y}, up), color, Row::Setts,
            {0, 0}, size);
    }
    void Disc(float radius, Color color, float up) {
        constexpr int sides = 12;
        // Ten triangles from one point of the rim make the twelve-sided disc. Sine before cosine
        // starts at the front and runs clockwise, as Shape expects.
        for (int i = 1; i + 1 < sides; i++) {
            const auto rim = [&](int side) {
                const float angle = 2 * engine::Pi * static_cast<float>(side) / sides;
                return Vec2(std::sin(angle), std::cos(angle)) * radius;
            };
            Shape({rim(0), rim(i), rim(i + 1)}, color, up);
        }
    }

private:
    Brush brush;
    // The first two bound the piece and stay as they are; the other two are renewed by Begin.
    Vec2 low, high, place{0, 0}, forward{0, 1};

    Vec3 At(Vec2 way, float up) const {
        // The right is the opposite of LeftOf, hence the minus.
        return OnGround(place - LeftOf(forward) * way.x + forward * way.y, RoadHeight + up);
    }
};

/// Shows where the lane leads.
void AddArrow(Marker &marker, const Checkpoint &approach) {
    // A negative number means that no way leads there. A special way to the left counts as a left
    // turn like any other.
    const bool left = approach.left >= 0 || approach.leftSpecial >= 0, right = approach.right >= 0,
               ahead = approach.forward >= 0;
    constexpr float half = 0.09f;
    // The shaft runs on to the head of the forward arrow, or stops at the bend if the lane only
    // turns.
    marker.Box({-half, -1.9f}, {half, ahead ? 1.0f : 0.1f}, paint);
    if (ahead) marker.Shape({{-0.34f, 1.0f}, {0, 2.0f}, {0.34f, 1.0f}}, paint);
    if (left) {
        marker.Shape({{-half, -0.35f}, {-0.55f, 0.02f}, {-0.55f, 0.26f}, {-half, 0.1f}}, paint);
        marker.Shape({{-0.55f, -0.25f}, {-1.15f, 0.14f}, {-0.55f, 0.53f}}, paint);
    }
    if (right) {
        // Mirrors the left arm with the corners in another order, so that they still run
        // clockwise.
        marker.Shape({{half, -0.35f}, {half, 0.1f}, {0.55f, 0.26f}, {0.55f, 0.02f}}, paint);
        marker.Shape({{0.55f, -0.25f}, {0.55f, 0.53f}, {1.15f, 0.14f}}, paint);
    }
}

/// Keep clear: yellow lines over the whole junction, up to the kerbs and the walkers' crossings.
void AddBox(Marker &marker, const City &city, const Crossing &crossing, Vec2 ahead) {
    constexpr Color yellow{0.60f, 0.54f, 0.38f, SnowOnRoads}; // worn: it lies below everything else that happens there
    constexpr float inside = 0.45f, half = 0.05f, apart = 2.6f;
    const Network &net = city.network;
    Outline rim; // as the marker sees it
    // Pulls a point 0.45 m towards the middle and turns it into right and forward: one at 10 m
    // lands at 9.55. Points within 1 m are dropped, which also keeps the division away from zero.
    const auto add = [&](Vec2 place) {
        const Vec2 way = place - crossing.place;
        const float far = glm::length(way);
        if (far < 1) return;
        const Vec2 kept = way * ((far - inside) / far);
        rim.push_back({-glm::dot(kept, LeftOf(ahead)), glm::dot(kept, ahead)});
    };
    // Collects the outline street by street: the two edges of the carriageway where the street
    // starts, then the middle of the kerb towards the next street. The order in crossing.out must
    // run round the junction, or the outline would cross itself.
    for (std::size_t i = 0; i < crossing.out.size(); i++) {
        const int out = crossing.out[i], after = crossing.out[(i + 1) % crossing.out.size()];
        const Side &side = net.sides[static_cast<std::size_t>(out)];
        // A side without a kerb adds no edges of its own, but the corner after it still counts.
        if (side.Kerb())
            for (const float edge : {-1.0f, 1.0f})
                add(crossing.place + side.along * net.StartOf(out) +
                    LeftOf(side.along) * (WidthOf(side.kind).carriageway * edge));
        const Outline &kerb =
            net.corners[static_cast<std::size_t>(net.sides[static_cast<std::size_t>(after)].back)].kerb;
        add(kerb[kerb.size() / 2]);
    }
    const auto line = [&](Vec2 from, Vec2 to) {
        // Leaves out stubs, and with them lines of no length, which have no direction.
        if (glm::length(to - from) < 0.2f) return;
        const Vec2 aside = LeftOf(Direction(from, to)) * half;
        marker.Shape({from + aside, to + aside, to - aside, from - aside}, yellow);
    };
    for (std::size_t i = 0; i < rim.size(); i++)
        line(rim[i], rim[(i + 1) % rim.size()]);
    // Two sets of parallel lines cross at right angles, diagonal to the street. They reach 6 * 2.6
    // = 15.6 m to either side of the middle, and the outline cuts them to length.
    for (const Vec2 along : {Vec2(0.7071f, 0.7071f), Vec2(0.7071f, -0.7071f)})
        for (float shift = -apart * 6; shift <= apart * 6; shift += apart) {
            std::vector<float> cuts; // where the line enters and leaves the box
            for (std::size_t i = 0; i < rim.size(); i++) {
                // Moves the outline instead of the line, which then passes through the origin, so
                // that the sign of the cross product tells the side.
                const Vec2 a = rim[i] - LeftOf(along) * shift, b = rim[(i + 1) % rim.size()] - LeftOf(along) * shift;
                const float sideA = Cross(along, a), sideB = Cross(along, b);
                // An edge counts only if its ends lie on different sides. A point exactly on the
                // line belongs to one fixed side, so a corner isn't counted twice by mistake and
                // the number of cuts stays even.
                if ((sideA > 0) == (sideB > 0)) continue;
                // Finds the cut by the share of the distances: with sides 1 and -3 it lies a
                // quarter of the way from a to b. One is above zero and the other isn't, so the
                // divisor can't be zero.
                cuts.push_back(glm::dot(along, a + (b - a) * (sideA / (sideA - sideB))));
            }
            // Edges come in outline order, not in order along the line. Once sorted, the cuts pair
            // up as way in and way out, which also holds for an outline with dents, where a line
            // is inside more than once.
            std::sort(cuts.begin(), cuts.end());
            for (std::size_t i = 0; i + 1 < cuts.size(); i += 2)
                line(LeftOf(along) * shift + along * cuts[i], LeftOf(along) * shift + along * cuts[i + 1]);
        }
}

void AddManhole(Marker &marker) {
    // Rim, lid and bars each lie 0.005 above the one before, so that they don't flicker through
    // each other.
    marker.Disc(0.42f, iron, 0.015f);
    marker.Disc(0.34f, {0.40f, 0.39f, 0.39f, SnowOnRoads}, 0.02f);
    for (const float across : {-0.16f, 0.0f, 0.16f})
        marker.Box({across - 0.025f, -0.2f}, {across + 0.025f, 0.2f}, iron, 0.025f);
}

void AddDrain(Marker &marker) {
    marker.Box({-0.2f, -0.32f}, {0.2f, 0.32f}, iron, 0.015f);
    for (int bar = 0; bar < 4; bar++) {
        // The bars start at -0.26, -0.11, 0.04 and 0.19 and are 0.06 long, so the last ends at
        // 0.25, inside the iron frame.
        const float at = -0.26f + 0.15f * static_cast<float>(bar);
        marker.Box({-0.16f, at}, {0.16f, at + 0.06f}, {0.44f, 0.43f, 0.43f, SnowOnRoads}, 0.02f);
    }
}

}

namespace {

/// Seen from above, with the corners of the box around it.
struct Rim {
    Outline line;
    // Start the wrong way round, so that the first point replaces both.
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    explicit Rim(const GroundShape &shape) {
        for (const GroundPoint &point : shape) {
            line.push_back(FromAbove(point.position));
            low = glm::min(low, line.back()), high = glm::max(high, line.back());
        }
    }
};

/// Calls for a place somewhere in each square, with the square's own dice: the same whatever piece is drawn.
template <class Draw> void Scatter(Vec2 low, Vec2 high, float apart, std::uint64_t seed, const Draw &draw) {
    // Begins with the square that contains the low edge. Squares reach over the bounds, so a place
    // may lie outside them and draw has to test it.
    for (int column = static_cast<int>(std::floor(low.x / apart)); static_cast<float>(column) * apart < high.x;
         column++)
        for (int row = static_cast<int>(std::floor(low.y / apart)); static_cast<float>(row) * apart < high.y; row++) {
            // The 5000 keeps the numbers positive for squares down to -5000. Two squares share
            // dice only if row + 5000 reaches the seed, so the seed has to stay above that.
            Dice dice(static_cast<std::uint64_t>(column + 5000) * seed + static_cast<std::uint64_t>(row + 5000));
            // Keeps a tenth of the square free on all sides, so neighbours never touch: with
            // squares of 4.3 m, column 2 gives 9.03 to 12.47.
            const Vec2 place = Vec2(static_cast<float>(column) + dice.Real(0.1f, 0.9f),
                                   static_cast<float>(row) + dice.Real(0.1f, 0.9f)) *
                               apart;
            draw(place, dice);
        }
}

}

/// Over a piece of ground, as thin as paint.
static void Cover(Brush &brush, const GroundShape &shape, float above, Color color) {
    // Lifting the corners themselves lets the cover follow sloping ground. A shape that was cut
    // away to fewer than three points draws nothing.
    const Vec3 up{0, above, 0};
    for (std::size_t i = 2; i < shape.size(); i++)
        brush.Triangle(shape[0].position + up, shape[i].position + up, shape[i - 1].position + up, color);
}

void DrawLanes(const Ground &ground, const GroundShape &shape, Mesh &mesh) {
    if (ground.surface != Surface::Zebra && ground.surface != Surface::Road) return;
    // Measured on the whole ground and not on the shape, which may be a part of it, so that bars
    // and lanes continue from one part to the next.
    const Vec2 corner = FromAbove(ground.shape[0].position),
               along = Direction(corner, FromAbove(ground.shape[1].position)), left = LeftOf(along);
    const float length = glm::distance(corner, FromAbove(ground.shape[1].position)),
                width = WidthOf(StreetKind::Traffic).carriageway * 2;
    Brush brush{mesh};
    const auto cover = [&](Vec2 low, Vec2 high, Color color) { // metres along the street and from its right kerb
        // The four cuts leave what the shape has in common with the rectangle between low and
        // high.
        const Vec2 from = corner + along * low.x + left * low.y, to = corner + along * high.x + left * high.y;
        Cover(brush, Cut(Cut(Cut(Cut(shape, from, along), to, -along), from, -left), to, left), 0.008f,
            color.WithAlpha(SnowOnRoads));
    };
    if (ground.surface == Surface::Zebra) {
        constexpr float bar = 0.6f, apart = 1.2f, inside = 0.22f;
        // Only whole bars are drawn. On a width of 7 m they start at 0.5, 1.7, 2.9, 4.1 and 5.3;
        // the next would end at 7.1.
        for (float at = 0.5f; at + bar < width; at += apart)
            cover({inside, at}, {length - inside, at + bar}, {0.95f, 0.95f, 0.93f});
        return;
    }
    // A quarter without a lane colour leaves its road plain.
    const std::optional<Color> &lane = QuarterOf(ground).lane;
    if (!lane) return;
    constexpr float kerb = 0.44f, wide = 0.94f; // beside the white line; drivers keep to the middle of theirs
    // The two strips lie 0.44 to 1.38 m from either kerb.
    cover({0, kerb}, {length, kerb + wide}, *lane);
    cover({0, width - kerb - wide}, {length, width - kerb}, *lane);
}

/// Oil, mended places and weeds: concrete that has been worked on for years.
static void StainYard(Brush &brush, const GroundShape &shape, Color tone) {
    const Rim rim(shape);
    // One height for all stains, taken from the first corner, so the yard has to be level. It
    // stays below the joints, which lie at 0.012.
    const float height = shape[0].position.y + 0.008f;
    Scatter(rim.low, rim.high, 4.3f, 20011, [&](Vec2 place, Dice &dice) {
        const int what = dice.Below(9);
        const float size = dice.Real(0.35f, 0.9f);
        // Of nine equal results only 0, 1 and 2 draw something, so two squares in three stay
        // empty. The distance to the edge grows with the size, which keeps a spot from spilling
        // over.
        if (what > 2 || !Contains(rim.line, place) || DistanceToEdge(rim.line, place) < size * 1.3f) return;
        if (what == 0) { // mended
            const Footprint patch{place, FromYaw(dice.Real(-6, 6)), {size, size * dice.Real(0.6f, 1.2f)}};
            brush.Flat(patch.Corners(), height, Shade(tone, 0.94f));
            return;
        }
        Outline spot; // oil, or damp
        // Seven corners at uneven distances, pressed to 0.8 in one direction, make an irregular
        // blot.
        for (int i = 0; i < 7; i++) {
            const float angle = 2 * engine::Pi * static_cast<float>(i) / 7;
            spot.push_back(place + Vec2(std::cos(angle), std::sin(angle) * 0.8f) * (size * dice.Real(0.75f, 1)));
        }
        brush.Flat(spot, height, Shade(tone, what == 1 ? 0.87f : 1.05f));
    });
}

void DrawLawn(const GroundShape &shape, Vec2 low, Vec2 high, Mesh &mesh, bool winter) {
    constexpr Color blades[]{{0.40f, 0.62f, 0.25f}, {0.48f, 0.66f, 0.30f}, {0.34f, 0.55f, 0.25f}},
        blossoms[]{{0.97f, 0.95f, 0.90f}, {0.98f, 0.80f, 0.26f}, {0.92f, 0.42f, 0.50f}, {0.66f, 0.50f, 0.86f}};
    Brush brush{mesh};
    const Rim rim(shape);
    // Normal of the plane through the first three corners, so the lawn must have at least three
    // and be flat, though it may slope. Its length and sign don't matter, as it is only used
    // divided by its own height.
    const Vec3 a = shape[0].position, normal = glm::cross(shape[2].position - a, shape[1].position - a);
    // Ground that is upright or has no area would lead to a division by almost zero below.
    if (std::abs(normal.y) < 1e-4f) return;
    const auto spike = [&](Vec2 place, float foot, float height, float radius, float lean, Color color) {
        const Vec3 tip = OnGround(place + Vec2(lean, -lean * 0.6f), foot + height);
        Vec3 before = OnGround(place + Vec2(radius, 0), foot);
        // Three sides without a base. The last direction equals the starting point and closes the
        // round.
        for (const Vec2 way : {Vec2(-0.5f, 0.87f), Vec2(-0.5f, -0.87f), Vec2(1, 0)}) {
            const Vec3 now = OnGround(place + way * radius, foot);
            brush.Triangle(before, tip, now, color);
            before = now;
        }
    };
    // A round bed in the middle of some of the lawn's large squares
    const Vec2 middle = (rim.low + rim.high) * 0.5f;
    // Seeded by the middle of the shape, so the same lawn gets the same answer each time it is
    // drawn.
    Dice bed(static_cast<std::uint64_t>(std::abs(middle.x * 7 + middle.y * 131)));
    constexpr float bedRadius = 1.5f;
    // A bed needs level ground, 2.3 m of lawn around its middle, and a middle within the bounds,
    // so that only one piece draws it.
    const bool planted = !winter && std::abs(normal.x) + std::abs(normal.z) < 1e-3f && bed.Chance(16) &&
                         Contains(rim.line, middle) && DistanceToEdge(rim.line, middle) > bedRadius + 0.8f &&
                         middle.x >= low.x && middle.y >= low.y && middle.x < high.x && middle.y < high.y;
    if (planted) {
        const auto ring = [&](int corner, float size) {
            const float angle = 2 * engine::Pi * static_cast<float>(corner) / 8;
            return middle + Vec2(std::cos(angle), std::sin(angle)) * size;
        };
        Outline soil;
        for (int corner = 0; corner < 8; corner++)
            soil.push_back(ring(corner, bedRadius));
        brush.Flat(soil, a.y + 0.03f, {0.42f, 0.31f, 0.23f});
        const int colour = bed.Below(4);
        // Plants 0 to 7 form the outer ring and 8 to 15 the inner one, where the angle simply goes
        // round a second time. Plant 16 is the middle. The colours wrap round: colour 3 gives 3, 0
        // and 1.
        for (int plant = 0; plant < 17; plant++) { // two rings and one in the middle, each of its own colour
            const bool outer = plant < 8;
            const Vec2 stem = plant == 16 ? middle : ring(plant, outer ? 1.2f : 0.62f);
            const float height = outer ? 0.24f : 0.38f;
            spike(stem, a.y, height, 0.20f, 0, blades[2]);
            spike(stem, a.y + height * 0.75f, 0.16f, 0.17f, 0,
                blossoms[(colour + (outer            ? 0
                                       : plant == 16 ? 2
                                                     : 1)) %
                         4]);
        }
    }
    // The bounds only save work. Squares still reach over them, so the place is tested again, with
    // the high edges left out so that two pieces don't plant the same tuft.
    Scatter(glm::max(rim.low, low), glm::min(rim.high, high), 3.2f, 10007, [&](Vec2 place, Dice &dice) {
        if (!dice.Chance(42) || place.x < low.x || place.y < low.y || place.x >= high.x || place.y >= high.y ||
            !Contains(rim.line, place) || DistanceToEdge(rim.line, place) < 0.35f ||
            (planted && glm::distance(place, middle) < bedRadius + 0.5f))
            return;
        const Vec2 way = place - FromAbove(a);
        // Height of the sloping plane at this place, less 0.02 so that the roots are in the
        // ground. With a normal of (-0.1, 1, 0), 2 m along x rises 0.2.
        const float foot = a.y - (normal.x * way.x + normal.z * way.y) / normal.y - 0.02f;
        const Color blade = dice.Pick(blades);
        if (dice.Chance(70)) { // a tuft
            for (int i = 0; i < 3; i++)
                spike(place + Vec2(dice.Real(-0.16f, 0.16f), dice.Real(-0.16f, 0.16f)), foot, dice.Real(0.14f, 0.30f),
                    0.055f, dice.Real(-0.09f, 0.09f), blade);
            return;
        }
        // Asked only after the dice have decided, so winter drops the flowers and leaves the tufts
        // where they were.
        if (winter) return;
        const Color blossom = dice.Pick(blossoms);
        for (int i = 0; i < 5; i++) {
            const Vec2 stem = place + Vec2(dice.Real(-0.45f, 0.45f), dice.Real(-0.45f, 0.45f));
            if (DistanceToEdge(rim.line, stem) < 0.1f || !Contains(rim.line, stem)) continue;
            const float height = dice.Real(0.10f, 0.20f);
            spike(stem, foot, height + 0.03f, 0.03f, 0, blade);
            spike(stem, foot + height, 0.05f, 0.055f, 0, blossom);
            brush.Flat({stem + Vec2(0.055f, 0), stem + Vec2(-0.0275f, 0.048f), stem + Vec2(-0.0275f, -0.048f)},
                foot + height + 0.001f, blossom);
        }
    });
}

void DrawBorder(const Ground &ground, const GroundShape &shape, Mesh &mesh) {
    constexpr float wide = 0.28f; // metres
    constexpr Vec3 up{0, 0.012f, 0};
    const Color stone = Shade(ToneOf(ground), 0.83f);
    Brush brush{mesh};
    for (std::size_t i = 0; i < shape.size(); i++) {
        const GroundPoint &a = shape[i], &b = shape[(i + 1) % shape.size()];
        // An edge gets a border only if both ends have a pattern value of about 1 across. Other
        // edges, such as those made by cutting, stay bare. Very short ones have no reliable
        // direction.
        if (std::min(a.pattern.y, b.pattern.y) < 0.999f || engine::Distance(a.position, b.position) < 0.05f) continue;
        const Vec3 in = OnGround(LeftOf(Direction(FromAbove(a.position), FromAbove(b.position))) * wide, 0);
        brush.Quad(a.position + up, a.position + in + up, b.position + in + up, b.position + up, stone);
    }
}

void DrawJoints(const Ground &ground, const GroundShape &shape, Mesh &mesh) {
    constexpr float slab = 5, half = 0.02f;
    const Color tone = ToneOf(ground);
    Brush brush{mesh};
    // Drawn at 0.008, below the joints, so the lines run on over stains.
    StainYard(brush, shape, tone);
    for (const int axis : {0, 1}) {
        float low = 1e9f, high = -1e9f;
        for (const GroundPoint &point : shape) {
            low = std::min(low, FromAbove(point.position)[axis]);
            high = std::max(high, FromAbove(point.position)[axis]);
        }
        // Starts at the first multiple of 5 that isn't below the shape: 12.3 leads to 15. As lines
        // are tied to the city and not to the shape, they meet across neighbouring shapes.
        for (float line = std::ceil(low / slab) * slab; line < high; line += slab) {
            // A narrow strip of the shape
            Vec2 before(0, 0), after(0, 0);
            before[axis] = line - half, after[axis] = line + half;
            const Vec2 along = axis == 0 ? Vec2(0, -1) : Vec2(1, 0);
            // Two opposite cuts leave a strip 0.04 wide. If the shape isn't there, nothing is left
            // and nothing is drawn.
            Cover(brush, Cut(Cut(shape, before, along), after, -along), 0.012f, Shade(tone, 0.83f));
        }
    }
}

static bool HasLights(const City &city, const Crossing &crossing) {
    return std::ranges::any_of(city.junctions, [&](const Junction &junction) {
        // Junctions and crossings are separate lists, so they are matched by lying within 5 m of
        // each other.
        return junction.lights && glm::distance(FromAbove(junction.position), crossing.place) < 5;
    });
}

/// Calls for each crossing of at least three streets, with the direction of the first.
template <class Draw> static void ForCrossings(const Network &net, const Draw &draw) {
    for (std::size_t c = 0; c < net.crossings.size(); c++) {
        const Crossing &crossing = net.crossings[c];
        const auto kerb = [&](int side) { return net.sides[static_cast<std::size_t>(side)].Kerb(); };
        if (std::ranges::count_if(crossing.out, kerb) >= 3)
            draw(crossing, net.sides[static_cast<std::size_t>(crossing.out.front())].along,
                Dice(ThePlan().seed * 5 + c));
    }
}

void DrawPaving(const City &city, Vec2 low, Vec2 high, Mesh &mesh) {
    // Worked out at the first call and kept for the whole run, so later changes to the kerb places
    // wouldn't show.
    static const std::vector<Spot> places = KerbPlaces();
    Marker marker(mesh, low, high);
    for (const Spot &place : places) {
        constexpr Vec2 half{1.1f, ParkingLength / 2};
        constexpr float line = 0.05f;
        const Vec2 middle = FromAbove(place.position);
        if (!marker.Begin(middle, FromYaw(place.yaw))) continue;
        marker.Setts(half, QuarterAt(middle).bay.WithAlpha(SnowOnRoads), 0.012f);
        marker.Box(-half, {half.x, line - half.y}, paint, 0.016f);
        marker.Box({-half.x, half.y - line}, half, paint, 0.016f);
    }
    ForCrossings(city.network, [&](const Crossing &crossing, Vec2 along, Dice) {
        // Crossings with lights get the yellow box from DrawMarkings instead.
        if (HasLights(city, crossing) || !marker.Begin(crossing.place, along)) return;
        const Quarter &quarter = QuarterAt(crossing.place + 0.3f);
        // The smaller disc on top leaves a ring 0.6 m wide in the crossing's own colour.
        marker.Disc(2.7f, quarter.crossing.WithAlpha(SnowOnRoads), 0.008f);
        marker.Disc(2.1f, engine::Lerp(quarter.crossing, quarter.paving, 0.45f).WithAlpha(SnowOnRoads), 0.012f);
    });
}

void DrawMarkings(const City &city, Vec2 low, Vec2 high, Mesh &mesh) {
    Marker marker(mesh, low, high);
    for (const Checkpoint &checkpoint : city.checkpoints) {
        if (checkpoint.inside) continue;
        constexpr float before = 13.5f; // metres: clear of the stop line
        const Vec2 heading = FromYaw(checkpoint.yaw);
        if (marker.Begin(FromAbove(checkpoint.position) - heading * before, heading)) AddArrow(marker, checkpoint);
    }
    const Network &net = city.network;
    const Footprint piece = BoxBetween(low, high);
    for (std::size_t s = 0; s < net.sides.size(); s++) {
        const Side &side = net.sides[s];
        const Vec2 from = net.crossings[static_cast<std::size_t>(side.from)].place, in = LeftOf(side.along);
        // Things stop 8 m before the far junction begins.
        const float half = WidthOf(side.kind).carriageway, end = side.length - net.StartOf(side.back) - 8;
        if (!side.Kerb() ||
            !Overlap(piece, {from + side.along * (side.length / 2), side.along, {side.length / 2, half}}))
            continue;
        // Each side has dice of its own, so skipping a side above doesn't change what lies on the
        // others.
        Dice dice(ThePlan().seed * 3 + s);
        for (float at = net.StartOf(static_cast<int>(s)) + dice.Real(9, 16); at < end; at += dice.Real(13, 24)) {
            const int what = dice.Below(4);
            // Both are rolled even for a drain, which uses neither. All rolls come before Begin,
            // so the row of things is the same in every piece, and each piece draws its share.
            const float across = dice.Real(0.9f, half - 1.6f), size = dice.Real(0.7f, 1.1f);
            if (what == 0) {
                if (marker.Begin(from + side.along * at + in * (half - 0.75f), side.along)) AddDrain(marker);
            } else if (what == 1) {
                if (marker.Begin(from + side.along * at + in * across, side.along)) AddManhole(marker);
            } else if (marker.Begin(from + side.along * at + in * across, side.along)) {
                marker.Box({-size * 0.6f, -size * 1.4f}, {size * 0.6f, size * 1.4f}, Shade(worn, 0.86f), 0.01f);
            }
        }
    }
    ForCrossings(net, [&](const Crossing &crossing, Vec2 along, Dice dice) {
        if (!HasLights(city, crossing)) return;
        // Rolled before the mended place, because that one rolls its length only if Begin accepts
        // it. The other way round, pieces could disagree on where the manhole lies.
        const Vec2 manhole = crossing.place + along * dice.Real(-2.5f, 2.5f) + LeftOf(along) * dice.Real(-2.5f, 2.5f);
        if (marker.Begin(crossing.place - LeftOf(along) * dice.Real(1, 3), along))
            marker.Box({-0.7f, -2.6f}, {0.8f, dice.Real(1, 3)}, Shade(worn, 0.86f), 0.01f);
        if (marker.Begin(manhole, along)) AddManhole(marker);
        if (marker.Begin(crossing.place, along)) AddBox(marker, city, crossing, along);
    });
}

}
