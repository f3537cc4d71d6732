/*
 * Turns the street network, the blocks, the pier plan and the coast into polygons of ground, each
 * with a surface and a rule for who may go there. GrowGround runs the stages in order, and they
 * append to city.ground through Add, which drops shapes without area. Carriageways, kerbs and
 * pavements are built from the same corners, so their edges meet. Blocks start as triangles, have
 * patches cut in by Lay, may be split along a grid, and on uneven land have their points raised by
 * BlockHeight. growth.patches has to be filled before this runs, and the index is made once the
 * last shape is in.
 */
#include "content/city/grow.h"

#include <algorithm>
#include <cmath>

namespace content::city {

// Uses without a case fall to grass, so a new BlockUse shows as grass until it is named here.
// WalkOf has a default of its own and has to be looked at together with this.
Surface SurfaceOf(BlockUse use) {
    switch (use) {
    case BlockUse::Centre:
    case BlockUse::Square:
        return Surface::Square;
    case BlockUse::Shops:
    case BlockUse::Industry:
    case BlockUse::Harbour:
        return Surface::Yard;
    case BlockUse::Woods:
        return Surface::Woods;
    default:
        return Surface::Grass;
    }
}

namespace {

/// Soft bumps of a given width, 0 to 1.
float Bumps(Vec2 place, float width) {
    // Gives a grid point a fixed value from 0 to 1 by mixing its two numbers, so a place has the
    // same height however often it is asked for and no table is kept. Negative numbers wrap when
    // cast to unsigned, which is well defined. Sixteen bits are kept, hence the division by 65535.
    auto corner = [](int x, int z) {
        auto mixed = static_cast<std::uint32_t>(x) * 0x8DA6B343u ^ static_cast<std::uint32_t>(z) * 0xD8163841u;
        mixed = (mixed ^ (mixed >> 13)) * 0x5BD1E995u;
        return static_cast<float>((mixed ^ (mixed >> 15)) & 0xFFFF) / 65535;
    };
    // Rounding down rather than cutting off keeps t between 0 and 1 below zero as well: -0.25 lies
    // in cell -1 with t = 0.75.
    Vec2 at = place / width, low = glm::floor(at), t = at - low;
    // Flattens the blend at the grid points, so that no creases run along the grid lines: 0.25
    // becomes 0.0625 * 2.5 = 0.156, while 0, 0.5 and 1 stay as they are.
    t = t * t * (Vec2(3, 3) - t * 2.0f);
    int x = static_cast<int>(low.x), z = static_cast<int>(low.y);
    float near = corner(x, z) * (1 - t.x) + corner(x + 1, z) * t.x,
          far = corner(x, z + 1) * (1 - t.x) + corner(x + 1, z + 1) * t.x;
    return near * (1 - t.y) + far * t.y;
}

using engine::Smooth;

bool HoldsLake(const Block &block) { return Contains(block.ground, LakeMiddle); }
// One fixed point decides. It lies inside the box that BlockHeight lowers and inside the walls
// that houses.cpp puts round the mansion, so these have to move together.
bool HoldsMansion(const Block &block) { return Contains(block.ground, {382, -212}); }

// Centre and Square share a surface but not this rule, so the walk cannot be worked out from the
// surface.
Walk WalkOf(BlockUse use) {
    switch (use) {
    case BlockUse::Square:
        return Walk::Pavement; // people stroll across
    case BlockUse::Centre:
    case BlockUse::Shops:
    case BlockUse::Industry:
    case BlockUse::Harbour:
        return Walk::Free;
    default:
        return Walk::NoCars;
    }
}

// The second pair of each point is its place seen from above, so it runs on unbroken from one
// triangle of a block to the next.
GroundShape Level(const Outline &outline, float height) {
    GroundShape shape;
    for (Vec2 corner : outline)
        shape.push_back({OnGround(corner, height), corner});
    return shape;
}

void Add(City &city, Surface surface, Walk walk, GroundShape shape) {
    // After an erase i stays where it is, because the edge that now begins there has not been
    // measured. The loop stops at three points, and a triangle that is still too thin is left to
    // the area test below.
    for (std::size_t i = 0; i < shape.size() && shape.size() > 3;) { // edges too short to have a direction
        if (glm::length(shape[i].position - shape[(i + 1) % shape.size()].position) > 0.01f)
            i++;
        else
            shape.erase(shape.begin() + static_cast<long>(i));
    }
    // Twice the signed area, so the limit of 0.002 means an area of 0.001. A shape whose points
    // run the other way round gives a negative sum and is dropped too, so callers have to keep to
    // one direction.
    float doubled = 0;
    for (std::size_t i = 0; i < shape.size(); i++)
        doubled += Cross(FromAbove(shape[i].position), FromAbove(shape[(i + 1) % shape.size()].position));
    if (shape.size() >= 3 && doubled > 0.002f) city.ground.push_back({surface, walk, std::move(shape)});
}

/// A stretch of carriageway, beginning and ending at a distance from the crossing it leaves.
void AddRoad(City &city, const Side &side, float from, float to, Surface surface) {
    // On a short street the starts at both ends can meet or pass each other, and then there is
    // nothing to pave.
    if (to <= from) return;
    Vec2 start = city.network.crossings[static_cast<std::size_t>(side.from)].place;
    // The width is laid off to both sides of the middle line, so carriageway counts as half the
    // street's width. Across runs from -1 on the right to 1 on the left and is stored as 0 to 1.
    Vec2 left = LeftOf(side.along) * WidthOf(side.kind).carriageway;
    auto point = [&](float at, float across) {
        return GroundPoint{OnGround(start + side.along * at + left * across, RoadHeight), {at, across * 0.5f + 0.5f}};
    };
    Add(city, surface, surface == Surface::Zebra ? Walk::Pavement : Walk::Carriageway,
        {point(from, -1), point(to, -1), point(to, 1), point(from, 1)});
}

// Works in two passes: the first finds where each carriageway leaves its crossing and fills the
// crossings, the second lays the stretches between. The second needs the starts at both ends of a
// street, so the passes cannot be merged.
void PaveRoads(City &city) {
    const Network &net = city.network;
    std::vector<float> starts(net.sides.size());
    std::vector<bool> busy(net.crossings.size()); // has crossings for walkers
    for (std::size_t c = 0; c < net.crossings.size(); c++) {
        int arms = 0, streets = 0;
        for (int s : net.crossings[c].out) {
            const Side &side = net.sides[static_cast<std::size_t>(s)];
            arms += side.kind == StreetKind::Traffic, streets += side.Kerb();
            starts[static_cast<std::size_t>(s)] = side.Kerb() ? net.StartOf(s) : 0;
        }
        // Counts only arms of kind Traffic, so a crossing of two such streets and a path gets no
        // zebra.
        busy[c] = arms >= 3;
        // Comes after the loop over the arms, so the starts of the sides here are set to 0 even
        // though no crossing is paved.
        if (streets == 0) continue;

        // The crossing itself: a fan round its middle
        Vec2 middle = net.crossings[c].place;
        Outline rim;
        // Collects the rim in the order of the arms: the right and left end of each carriageway,
        // then the rounded kerb on the way to the next arm. An arm without a kerb adds no ends of
        // its own, and the rim runs straight across its mouth.
        for (std::size_t i = 0; i < net.crossings[c].out.size(); i++) {
            int s = net.crossings[c].out[i], next = net.crossings[c].out[(i + 1) % net.crossings[c].out.size()];
            const Side &side = net.sides[static_cast<std::size_t>(s)];
            float half = WidthOf(side.kind).carriageway;
            if (side.Kerb()) {
                Vec2 end = middle + side.along * starts[static_cast<std::size_t>(s)];
                rim.push_back(end - LeftOf(side.along) * half);
                rim.push_back(end + LeftOf(side.along) * half);
            }
            // A corner belongs to the side that arrives at it, here the one coming in along the
            // next arm. Its kerb runs from that arm towards this one, hence the reversed order.
            const Corner &corner =
                net.corners[static_cast<std::size_t>(net.sides[static_cast<std::size_t>(next)].back)];
            rim.insert(rim.end(), corner.kerb.rbegin(), corner.kerb.rend());
        }
        for (std::size_t i = 0; i < rim.size(); i++)
            Add(city, Surface::Asphalt, Walk::Carriageway,
                Level({middle, rim[i], rim[(i + 1) % rim.size()]}, RoadHeight));
    }
    for (std::size_t s = 0; s < net.sides.size(); s++) {
        const Side &side = net.sides[s];
        // A street has two sides, one for each direction, and is paved from the one with the lower
        // number. Without this test its carriageway would be laid twice in the same place.
        if (!side.Kerb() || static_cast<int>(s) > side.back) continue;
        float from = starts[s], to = side.length - starts[static_cast<std::size_t>(side.back)];
        Surface surface = side.kind == StreetKind::Traffic ? Surface::Road : Surface::NarrowRoad;
        constexpr float zebra = 3.2f, gap = 0.8f, line = 0.4f;
        // Lays zebra, gap and stop line outwards from a crossing and returns the 3.2 + 0.8 + 0.4 =
        // 4.4 they use up. For the far end it is given the opposite side, so the zebra lies next
        // to the crossing there too.
        auto end = [&](const Side &out, float at) { // seen from the crossing
            AddRoad(city, out, at, at + zebra, Surface::Zebra);
            AddRoad(city, out, at + zebra, at + zebra + gap, Surface::Asphalt);
            AddRoad(city, out, at + zebra + gap, at + zebra + gap + line, Surface::StopLine);
            return zebra + gap + line;
        };
        // Both ends together take 8.8, so a stretch longer than 20 keeps more than 11.2 of plain
        // road between the stop lines.
        if (side.kind == StreetKind::Traffic && to - from > 20) {
            if (busy[static_cast<std::size_t>(side.from)]) from += end(side, from);
            if (busy[static_cast<std::size_t>(side.to)])
                to -= end(net.sides[static_cast<std::size_t>(side.back)], starts[static_cast<std::size_t>(side.back)]);
        }
        AddRoad(city, side, from, to, surface);
    }
}

// Follows each side from the corner where it begins to the corner where it ends, laying kerb and
// slabs between them, and then goes round the corner at its end. The corner at its beginning is
// left to the side before it, so each is laid once.
void PavePavements(City &city) {
    const Network &net = city.network;
    for (std::size_t s = 0; s < net.sides.size(); s++) {
        const Side &side = net.sides[s];
        const Corner &end = net.corners[s], *start = nullptr;
        // The corner where this side begins is kept under the number of the side that leads into
        // it, which has to be searched for.
        for (std::size_t before = 0; before < net.sides.size(); before++)
            if (net.sides[before].next == static_cast<int>(s)) start = &net.corners[before];
        if (!start) continue;
        // The first coordinate is the distance along the side from its crossing and the second
        // goes across the strip, 0 at the outer edge and 1 at the inner one.
        auto point = [&](Vec2 place, float height, float across) {
            Vec2 from = net.crossings[static_cast<std::size_t>(side.from)].place;
            return GroundPoint{OnGround(place, height), {glm::dot(place - from, side.along), across}};
        };
        Vec2 a = start->kerb.back(), b = end.kerb.front(), topA = start->top.back(), topB = end.top.front();
        // A kerb is a slope from road height at its outer edge to ground height at its top, so it
        // needs no separate upright face.
        if (side.Kerb()) {
            Add(city, Surface::Kerb, Walk::Pavement,
                {point(a, RoadHeight, 0), point(b, RoadHeight, 0), point(topB, GroundHeight, 1),
                    point(topA, GroundHeight, 1)});
        } else if (side.kind == StreetKind::Path) {
            // Begins behind the kerb of the street it leaves.
            Vec2 first = start->street ? a + side.along * KerbLength : a,
                 last = end.street ? b - side.along * KerbLength : b;
            if (start->street)
                Add(city, Surface::Kerb, Walk::Pavement,
                    {point(a, RoadHeight, 0), point(first, GroundHeight, 1), point(topA, GroundHeight, 1)});
            if (end.street)
                Add(city, Surface::Kerb, Walk::Pavement,
                    {point(b, RoadHeight, 0), point(topB, GroundHeight, 1), point(last, GroundHeight, 1)});
            // From here on the long strip starts and ends behind the kerbs. The triangles that
            // follow still need the old tops, so they read them from the corners again.
            topA = first, topB = last;
            if (start->street)
                Add(city, Surface::Pavement, Walk::Pavement,
                    {point(first, GroundHeight, 0), point(start->inner, GroundHeight, 1),
                        point(start->top.back(), GroundHeight, 0)});
            if (end.street)
                Add(city, Surface::Pavement, Walk::Pavement,
                    {point(last, GroundHeight, 0), point(end.top.front(), GroundHeight, 0),
                        point(end.inner, GroundHeight, 1)});
        }
        Add(city, Surface::Pavement, Walk::Pavement,
            {point(topA, GroundHeight, 0), point(topB, GroundHeight, 0), point(end.inner, GroundHeight, 1),
                point(start->inner, GroundHeight, 1)});
        // Round the corner both streets' slabs go on, and meet in the middle
        const Side &next = net.sides[static_cast<std::size_t>(side.next)];
        // Measures a corner point along the given side, so the slabs of the strip carry on round
        // the bend. Across is 1 at the inner point, where far is 0, and falls to 0 a full slab
        // width away. The lower limit of 1 keeps a very narrow pavement from dividing by zero or
        // less.
        const auto paved = [&](Vec2 place, const Side &with) {
            const Vec2 from = net.crossings[static_cast<std::size_t>(with.from)].place;
            const float far = glm::dot(end.inner - place, LeftOf(with.along));
            return GroundPoint{
                OnGround(place, GroundHeight), {glm::dot(place - from, with.along),
                                                   1 - far / std::max(1.0f, WidthOf(with.kind).pavement - KerbLength)}};
        };
        // Kerb and top are walked with one index and must have equally many points. A corner with
        // a single kerb point adds nothing here.
        for (std::size_t i = 1; i < end.kerb.size(); i++) {
            Add(city, Surface::Kerb, Walk::Pavement,
                {point(end.kerb[i - 1], RoadHeight, 0), point(end.kerb[i], RoadHeight, 0),
                    point(end.top[i], GroundHeight, 1), point(end.top[i - 1], GroundHeight, 1)});
            // The first half of the bend is measured along this side, the rest along the next.
            // With five points, pieces 1 and 2 go with this side and 3 and 4 with the next.
            const Side &with = i * 2 <= end.kerb.size() ? side : next;
            Add(city, Surface::Pavement, Walk::Pavement,
                {paved(end.top[i - 1], with), paved(end.top[i], with), paved(end.inner, with)});
        }
    }
}

/// Puts a patch into the ground and cuts away what lay there.
void Lay(std::vector<Ground> &ground, const Patch &patch, const Outline &within) {
    // The new list is filled apart and put in place at the end, because each old shape can turn
    // into several.
    std::vector<Ground> after;
    GroundShape inside = Level(patch.area, GroundHeight);
    std::vector<GroundShape> pieces; // of the patch, within the block
    // Cut works along one line at a time, so the patch is clipped against the block triangle by
    // triangle. What reaches beyond the block is lost.
    for (const Outline &triangle : Triangles(within)) {
        GroundShape piece = inside;
        for (std::size_t i = 0; i < 3 && piece.size() >= 3; i++)
            piece = Cut(piece, triangle[i], triangle[(i + 1) % 3] - triangle[i]);
        if (piece.size() >= 3) pieces.push_back(piece);
    }
    for (Ground &old : ground) {
        GroundShape rest = old.shape;
        // Splits the old shape along one edge of the patch after another: what falls outside an
        // edge is kept, and what is inside them all is dropped in the end. This holds only for a
        // convex area. A shape beside the patch may be split as well, but loses nothing.
        for (std::size_t i = 0; i < patch.area.size() && rest.size() >= 3; i++) {
            GroundShape outside;
            Vec2 a = patch.area[i], b = patch.area[(i + 1) % patch.area.size()];
            rest = Cut(rest, a, b - a, &outside);
            if (outside.size() >= 3) after.push_back({old.surface, old.walk, outside});
        }
    }
    for (GroundShape &piece : pieces)
        after.push_back({patch.surface, patch.walk, std::move(piece)});
    ground = std::move(after);
}

void AddLakeWalk(std::vector<Patch> &patches) {
    constexpr int steps = 28;
    auto ring = [](int i, float size) {
        // The remainder brings the last piece back to angle 0, so the ring closes on exactly the
        // points it began with. At 1.42 times the lake's size it lies beyond the slope in
        // BlockHeight, which ends at 1.35.
        float angle = 2 * engine::Pi * static_cast<float>(i % steps) / steps;
        return LakeMiddle +
               Vec2(std::cos(angle) * (LakeSize.x * 1.42f + size), std::sin(angle) * (LakeSize.y * 1.42f + size));
    };
    for (int i = 0; i < steps; i++)
        patches.push_back({{ring(i, 0), ring(i, 3), ring(i + 1, 3), ring(i + 1, 0)}, Surface::Gravel, Walk::NoCars});
    for (auto [low, high] : {std::pair<Vec2, Vec2>{{-114, 259}, {-110, 270}}, {{-114, 141}, {-110, 153}},
             {{-20, 204}, {9, 208}}, {{-233, 204}, {-203, 208}}})
        patches.push_back({BoxBetween(low, high).Corners(), Surface::Gravel, Walk::NoCars});
}

// Later patches cut into earlier ones, so the patches from growth win over the garden and the lake
// walk. Laying comes before the raising, because Lay puts its pieces at plain ground height.
void CoverBlocks(Growth &growth) {
    City &city = growth.city;
    for (const Block &block : city.network.blocks) {
        std::vector<Ground> ground;
        for (const Outline &triangle : Triangles(block.ground))
            ground.push_back({SurfaceOf(block.use), WalkOf(block.use), Level(triangle, GroundHeight)});
        std::vector<Patch> patches;
        if (HoldsLake(block)) AddLakeWalk(patches);
        if (block.use == BlockUse::Shops) { // a garden behind the houses, where there is room for one
            Vec2 low = block.ground[0], high = low;
            for (Vec2 corner : block.ground)
                low = glm::min(low, corner), high = glm::max(high, corner);
            // Taken off on each of the four sides, so a block must measure more than 19 + 19 + 10
            // = 48 both ways to get a garden.
            constexpr float houses = 19;
            low += Vec2(houses, houses), high -= Vec2(houses, houses);
            if (high.x - low.x > 10 && high.y - low.y > 10)
                patches.push_back({BoxBetween(low, high).Corners(), Surface::Grass, Walk::NoCars});
        }
        for (const Patch &patch : growth.patches) {
            // The mean of its corners decides which block a patch belongs to. One that reaches
            // over a street is cut off at the edge of the block that holds its middle.
            Vec2 middle{0, 0};
            for (Vec2 corner : patch.area)
                middle += corner / static_cast<float>(patch.area.size());
            if (Contains(block.ground, middle)) patches.push_back(patch);
        }
        for (const Patch &patch : patches)
            Lay(ground, patch, block.ground);

        // Uneven blocks are cut up so that they have enough points to bend. Slabs are cut along
        // the same grid but stay level.
        bool uneven = block.use == BlockUse::Woods || HoldsLake(block) || HoldsMansion(block);
        bool slabs = !uneven && block.use != BlockUse::Industry && block.use != BlockUse::Harbour &&
                     block.use != BlockUse::Shops;
        if (uneven || slabs) {
            constexpr float step = SlabSize;
            for (int axis = 0; axis < 2; axis++) {
                std::vector<Ground> cut;
                for (Ground &piece : ground) {
                    GroundShape rest = piece.shape;
                    float low = 1e9f, high = -1e9f;
                    for (const GroundPoint &p : rest)
                        low = std::min(low, FromAbove(p.position)[axis]),
                        high = std::max(high, FromAbove(p.position)[axis]);
                    // Begins at the first grid line strictly above the lower end: with a step of
                    // 4, both 8 and 9 give 12, so a shape that starts on a line leaves no empty
                    // piece. The lines are multiples of the step in the whole city, so
                    // neighbouring pieces are cut at the same places.
                    for (float line = std::floor(low / step + 1) * step; line < high && rest.size() >= 3;
                         line += step) {
                        GroundShape beyond;
                        // The directions differ in sign so that Cut returns the lower part for
                        // both axes and the rest goes on to the next line.
                        Vec2 on = axis == 0 ? Vec2(line, 0) : Vec2(0, line),
                             along = axis == 0 ? Vec2(0, 1) : Vec2(-1, 0);
                        GroundShape before = Cut(rest, on, along, &beyond);
                        if (before.size() >= 3) cut.push_back({piece.surface, piece.walk, before});
                        rest = beyond;
                    }
                    if (rest.size() >= 3) cut.push_back({piece.surface, piece.walk, rest});
                }
                ground = std::move(cut);
            }
            for (Ground &piece : ground) {
                if (slabs) break;
                // Any start above -0.6 would do, as the value is only used for that comparison.
                float lowest = 9;
                for (GroundPoint &p : piece.shape) {
                    // The height depends on the place alone, so points shared by neighbouring
                    // pieces end up at the same height.
                    p.position.y = BlockHeight(city, block, FromAbove(p.position));
                    lowest = std::min(lowest, p.position.y);
                }
                if (lowest < -0.6f) piece.walk = Walk::Never;
            }
        }
        for (Ground &piece : ground)
            Add(city, piece.surface, piece.walk, std::move(piece.shape));
    }
}

struct Step {
    float out, height;
};
constexpr int shoreSteps = 6;
const Step *ProfileOf(Coast coast) {
    // The coasts share their first and last entries and have equally many, so any two can be
    // averaged step by step. The quay falls from 3.1 to -3 within 0.15, which makes a nearly
    // upright wall.
    static const Step beach[shoreSteps]{{3, 3.1f}, {10, 2.3f}, {26, 0.5f}, {40, -0.8f}, {70, -3.5f}, {120, -7}};
    static const Step quay[shoreSteps]{{3, 3.1f}, {3.15f, -3}, {8, -4}, {20, -5}, {70, -6}, {120, -7}};
    static const Step rocks[shoreSteps]{{3, 3.1f}, {7, 2.2f}, {11, 0.3f}, {17, -2.2f}, {50, -5}, {120, -7}};
    return coast == Coast::Beach ? beach : coast == Coast::Quay ? quay : rocks;
}

void AddPier(City &city) {
    const PierPlan &pier = ThePlan().pier;
    Vec2 side = LeftOf(pier.out) * pier.half;
    // Lays the deck in pieces of 13, the last one shorter: a length of 30 gives 13, 13 and 4.
    for (float at = 0; at < pier.length; at += 13) {
        float end = std::min(at + 13, pier.length);
        auto point = [&](float far, float across) {
            return GroundPoint{
                OnGround(pier.from + pier.out * far + side * across, GroundHeight), {far, across * 0.5f + 0.5f}};
        };
        Add(city, Surface::Planks, Walk::NoCars, {point(at, -1), point(end, -1), point(end, 1), point(at, 1)});
    }
}

void SlopeShore(City &city) {
    const Network &net = city.network;
    const Plan &plan = ThePlan();
    auto coastAt = [&](Vec2 place) {
        float nearest = 1e9f;
        Coast coast = Coast::Beach;
        for (std::size_t i = 0; i < plan.shore.size(); i++) {
            float far = DistanceToLine(plan.shore[i].point, plan.shore[(i + 1) % plan.shore.size()].point, place);
            // The margin makes the earlier stretch win at a point where two are equally near,
            // instead of leaving it to rounding.
            if (far < nearest - 0.01f) nearest = far, coast = plan.shore[i].coast;
        }
        return coast;
    };
    for (std::size_t s = 0; s < net.sides.size(); s++) {
        const Side &side = net.sides[s];
        // A side with a block behind it was covered with that block; the slope belongs to the side
        // that has none.
        if (side.kind != StreetKind::Shore || side.block >= 0) continue;
        std::size_t before = 0;
        // Relies on some side naming this one as its next, which is what ends the search.
        while (net.sides[before].next != static_cast<int>(s))
            before++;
        const Corner &start = net.corners[before], &end = net.corners[s];
        Vec2 a = net.crossings[static_cast<std::size_t>(side.from)].place,
             b = net.crossings[static_cast<std::size_t>(side.to)].place;
        Coast own = coastAt((a + b) * 0.5f);
        // Where two kinds of coast meet, one blends into the other.
        auto point = [&](const Corner &corner, Vec2 beyond, int step) {
            const Step &here = ProfileOf(own)[step], &there = ProfileOf(coastAt(beyond))[step];
            // The way from the corner's point to its inner edge counts as 3, so the first step,
            // with out = 3, lands exactly on the inner edge of the pavement. The neighbouring side
            // takes the same mean from its end and arrives at the same points: beach and rocks
            // meet at step 2 at (26 + 11) / 2 = 18.5 and a height of 0.4.
            Vec2 place = corner.point + (corner.inner - corner.point) / 3.0f * ((here.out + there.out) / 2);
            return GroundPoint{OnGround(place, (here.height + there.height) / 2), place};
        };
        auto middle = [&](int number) {
            const Side &next = net.sides[static_cast<std::size_t>(number)];
            return (net.crossings[static_cast<std::size_t>(next.from)].place +
                       net.crossings[static_cast<std::size_t>(next.to)].place) *
                   0.5f;
        };
        Vec2 last = middle(static_cast<int>(before)), next = middle(side.next);
        for (int i = 1; i < shoreSteps; i++) {
            float height = ProfileOf(own)[i].height;
            Surface surface = i >= 4 || height < -3.2f ? Surface::SeaBed
                              : own == Coast::Beach    ? Surface::Sand
                              : own == Coast::Quay     ? Surface::Quay
                                                       : Surface::Rock;
            // Judged by the outer edge of the strip: the beach can be walked down to -0.8, while
            // the rocks end with the strip to 0.3, as the next reaches -2.2.
            Walk walk = height > -1 && own != Coast::Quay ? Walk::NoCars : Walk::Never;
            Add(city, surface, walk,
                {point(start, last, i - 1), point(end, next, i - 1), point(end, next, i), point(start, last, i)});
        }
    }
}

}

// Lake and mansion are asked for before the use, so a wood that holds the lake gets the hollow and
// no hills.
float BlockHeight(const City &, const Block &block, Vec2 place) {
    if (HoldsLake(block)) {
        Vec2 way = (place - LakeMiddle) / LakeSize;
        // Smooth is given 0 at 0.6 of the lake's size and 1 at 0.6 + 0.75 = 1.35, so the bed
        // climbs from -1.1 to ground height between them.
        return -1.1f + (GroundHeight + 1.1f) * Smooth((glm::length(way) - 0.6f) / 0.75f);
    }
    if (HoldsMansion(block))
        return GroundHeight - 0.3f * (1 - Smooth(BoxBetween({361.4f, -237.6f}, {403.2f, -186.1f}).Distance(place) / 8));
    if (block.use != BlockUse::Woods) return GroundHeight;
    // Starts from 0 at the edge, so the wood meets the level streets without a step. Far inside,
    // the ground is 5 to 20 higher, the wide bumps giving up to 13 and the narrow ones up to 2.
    float rise = Smooth(DistanceToEdge(block.ground, place) / 48);
    return GroundHeight + rise * (5 + 13 * Bumps(place, 55) + 2 * Bumps(place, 17));
}

void GrowGround(Growth &growth) {
    PaveRoads(growth.city);
    PavePavements(growth.city);
    CoverBlocks(growth);
    AddPier(growth.city);
    SlopeShore(growth.city);
    growth.city.IndexGround();
}

}
