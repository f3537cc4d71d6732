/*
 * Finds the free parts of a house's walls and hangs framed pictures there, or towels in bathrooms
 * and washrooms. WallsOf turns the wall panels of the layout into long flat stretches; Hanger
 * first collects what may stand in the way, then Dress asks Free for the gaps of a stretch, cuts
 * them into shares and fills each through Group or Towel. One Hanger serves the whole house,
 * because its dice and its running number carry on from wall to wall. The order of the layout's
 * objects and of the dice calls therefore decides what hangs where.
 */
#include "content/houses/wall_pictures.h"

#include "content/free_parts.h"
#include "content/houses/loose_things.h"
#include "content/houses/plans.h"
#include "content/houses/recipes.h"
#include "engine/random.h"

#include <algorithm>
#include <cmath>

namespace content::houses {

using namespace game;

namespace {

// The tallest frame, 0.86 high and centred on 1.62, reaches from 1.19 to 2.05 and so stays within
// Low and High. Check this again when a size in Group changes.
constexpr float PictureHeight = 1.62f, Low = 1.14f, High = 2.15f; // metres above the floor; the last two: what is free
constexpr float Clear = 0.35f;                                    // before the wall
constexpr float TwoWalls = 0.26f;                                 // thick, back to back
constexpr float Beside = 0.14f;                                   // to what stands or hangs next to it

/// Something beside which no picture has room.
struct Thing {
    Box box;
    float least = 0.03f; // metres before a wall's face from which it counts
};

/// One side of a wall, as whoever looks at it sees it: panels that lie in one plane.
struct Stretch {
    Vec3 start; // its left end on the floor
    // Unit vectors along the wall and away from it. The dot products in WallsOf and Free are
    // metres only as long as that holds.
    Vec3 right, out;
    float length = 0;

    Vec3 At(float far, float height, float depth) const { return start + right * far + Up * height + out * depth; }
};

std::vector<Stretch> WallsOf(const HouseInteriorLayout &layout) {
    constexpr float Joint = 0.08f;
    std::vector<Stretch> walls;
    for (const HeistPropPlacement &object : layout.objects) {
        const ModelKind &kind = KindOf(object.modelId);
        if (kind.recipe != Recipe::Wall) continue;
        // Rounding removes the noise of the rotation, so that facings can be compared exactly when
        // panels are joined. It expects walls at quarter turns; a diagonal would not stay a unit
        // vector.
        const Vec3 out = glm::round(FromAngles(object.rotation) * Forward), right = glm::cross(Up, -out);
        const Box box = BoundsOf(object);
        const Vec3 middle = (box.low + box.high) * 0.5f;
        Stretch panel;
        panel.right = right, panel.out = out;
        panel.length = std::abs(glm::dot(box.high - box.low, right));
        panel.start = middle - right * (panel.length / 2);
        panel.start.y = object.position.y;
        // Shifts the start along out until it lies in the plane through the panel's own position,
        // since the middle of the box lies somewhere within its thickness.
        panel.start += out * (glm::dot(object.position, out) - glm::dot(panel.start, out)); // onto its face
        walls.push_back(panel);
    }
    // Repeats until a whole pass joins nothing, as a joined stretch may now reach a panel that was
    // compared earlier.
    for (bool joined = true; std::exchange(joined, false);)
        for (std::size_t i = 0; i < walls.size(); ++i)
            for (std::size_t j = 0; j < walls.size(); ++j) {
                Stretch &left = walls[i];
                const Stretch &next = walls[j];
                const Vec3 end = next.start - left.At(left.length, 0, 0);
                // The end of one must meet the start of the other: same facing, within 2 cm of the
                // same plane, 5 cm in height and 8 cm along the wall, whether as a gap or an
                // overlap.
                if (i == j || left.out != next.out || std::abs(glm::dot(end, left.out)) > 0.02f ||
                    std::abs(end.y) > 0.05f || std::abs(glm::dot(end, left.right)) > Joint)
                    continue;
                // Measured from start to start, so the joint is counted in: 2 m, a gap of 0.05 and
                // 3 m make 5.05. It has to be written before the erase, which may invalidate both
                // references.
                left.length = glm::dot(next.start - left.start, left.right) + next.length;
                walls.erase(walls.begin() + static_cast<std::ptrdiff_t>(j));
                joined = true;
                // Sends both loops to their end, because the indices no longer fit the shortened
                // list; the outer loop then starts afresh.
                i = j = walls.size() - 1;
            }
    return walls;
}

// Keeps references to the plan and the layout, so it must not outlive them. The dice are seeded
// from the house number alone.
class Hanger {
public:
    Hanger(Mesh &mesh, int house, const HouseInteriorLayout &layout)
        : joiner(mesh), plan(PlanOf(house)), layout(layout), dice(static_cast<std::uint64_t>(house) * 7919 + 5) {
        for (const HeistPropPlacement &object : layout.objects) {
            const Recipe recipe = KindOf(object.modelId).recipe;
            if (recipe == Recipe::Plate) continue;
            things.push_back({BoundsOf(object)});
            // A door or window counts even when it lies up to 0.26 behind the face, so one set in
            // the wall at the back, belonging to the next room, keeps its place free here too.
            if (recipe == Recipe::Door || recipe == Recipe::Window) things.back().least = -TwoWalls;
            if (recipe == Recipe::WallPlate) things.back().least = 0.002f;
            if (recipe == Recipe::Screen) things.back().box.high.y += 0.45f;   // it may get a lowboard
            if (recipe == Recipe::Appliance) things.back().box.high.y += 0.3f; // nothing above a cooker
        }
    }

    void Dress(const Stretch &wall) {
        for (const auto &[from, to] : Free(wall)) {
            constexpr float Apart = 2.3f;
            // A gap of 5 m gives two shares of 2.5 m with their middles at 1.25 and 3.75; one
            // under 4.6 m stays whole.
            const int count = std::max(1, static_cast<int>((to - from) / Apart));
            const float share = (to - from) / static_cast<float>(count);
            for (int i = 0; i < count; ++i) {
                const float middle = from + share * (static_cast<float>(i) + 0.5f);
                // Asks the plan which room lies just before the wall. Where there is none, the
                // share stays bare.
                const int room = plan.RoomAt(wall.At(middle, 0.5f, Clear));
                if (room < 0) continue;
                const std::string &use = plan.rooms[static_cast<std::size_t>(room)].kind;
                if (use != "bathroom" && use != "washroom")
                    Group(wall, middle, share);
                else if (share > 1.2f)
                    Towel(wall, middle);
            }
        }
    }

private:
    /// Where nothing stands, hangs or opens.
    std::vector<Part> Free(const Stretch &wall) const {
        // Spans are metres along the wall from its left end. Four sources are gathered here:
        // objects, openings in panels, gaps in the plan and swinging doors.
        std::vector<Part> taken;
        const auto take = [&](float a, float b) {
            taken.emplace_back(std::min(a, b) - Beside, std::max(a, b) + Beside);
        };
        const auto along = [&](Vec3 place) { return glm::dot(place - wall.start, wall.right); };
        const auto before = [&](Vec3 place) { return glm::dot(place - wall.start, wall.out); };
        for (const auto &[box, least] : things) {
            const float near = std::min(before(box.low), before(box.high)),
                        far = std::max(before(box.low), before(box.high));
            if (near > Clear || far < least) continue;
            // With the floor at 0, a chest 0.9 high ends below 1.14 and leaves the wall free above
            // it, while a cupboard 2 m high takes its width.
            if (box.low.y > wall.start.y + High || box.high.y < wall.start.y + Low) continue;
            take(along(box.low), along(box.high));
        }
        for (const HeistPropPlacement &panel : layout.objects) { // windows and doorways that a panel brings
            const WallOpening hole = OpeningOf(panel.modelId);
            if (hole.left == hole.right || std::abs(panel.position.y - wall.start.y) > 0.1f) continue;
            const Quat turn = FromAngles(panel.rotation);
            const Vec3 a = panel.position + turn * Vec3(hole.left * panel.scale.x, 0, 0),
                       b = panel.position + turn * Vec3(hole.right * panel.scale.x, 0, 0);
            // Both ends must lie close to this plane. An opening in a wall that meets this one at
            // a corner may have one end near, but not both.
            if (std::abs(before(a)) < Clear && std::abs(before(b)) < Clear) take(along(a), along(b));
        }
        for (const Plan::Gap &gap : plan.gaps) {
            const float floor = plan.FloorOf(gap.storey);
            const Vec3 a{gap.from.x, floor, gap.from.y}, b{gap.to.x, floor, gap.to.y};
            if (std::abs(floor - wall.start.y) < 0.1f && std::abs(before(a)) < Clear && std::abs(before(b)) < Clear)
                take(along(a), along(b));
        }
        for (const HeistInteriorFixture &fixture : layout.doors) { // an open leaf reaches the wall beside it
            const HeistPropPlacement &door = layout.objects.at(static_cast<std::size_t>(fixture.objectIndex));
            // The width of the leaf is how far it can reach. A door further before the wall than
            // that can't touch it.
            const float leaf = KindOf(door.modelId).size.x * std::abs(door.scale.x), away = before(door.position);
            if (std::abs(door.position.y - wall.start.y) > 0.5f || away < -Clear || away > leaf) continue;
            const bool ownWall = std::abs(glm::dot(FromAngles(door.rotation) * Forward, wall.out)) > 0.5f;
            // A door in a parallel wall is already covered by its box. For one in a crossing wall
            // both directions are kept free, whichever way it opens: a leaf of 0.9 takes 1.8 m,
            // plus Beside at each end.
            if (!ownWall) take(along(door.position) - leaf, along(door.position) + leaf);
        }
        constexpr float Corner = 0.1f;
        return FreeParts(std::move(taken), Corner, wall.length - Corner);
    }

    /// One wide, one upright, three small ones in turn, as far as there is room.
    void Group(const Stretch &wall, float middle, float room) {
        // A narrow place gets the small frame without using up a turn. Kinds 0 and 2 fall through
        // to the upright frame at the end when the room is too short for them.
        const int kind = room < 0.8f ? 3 : number++ % 3;
        if (kind == 0 && room > 1.3f) return Frame(wall, middle, PictureHeight, {1.12f, 0.78f});
        if (kind == 2 && room > 1.7f) {
            // One throw for all three, so they hang in a rising or falling line, at most 3 cm from
            // one to the next.
            const float high = dice.Real(-0.03f, 0.03f);
            for (int i = -1; i <= 1; ++i)
                Frame(wall, middle + 0.50f * static_cast<float>(i), PictureHeight + high * static_cast<float>(i),
                    {0.38f, 0.48f});
            return;
        }
        if (kind == 3) return Frame(wall, middle, PictureHeight, {0.34f, 0.42f});
        Frame(wall, middle, PictureHeight, {0.64f, 0.86f});
    }

    void Frame(const Stretch &wall, float middle, float height, Vec2 size) {
        constexpr Dye woods[]{Dye::WoodDark, Dye::White, Dye::Brass, Dye::Black, Dye::Wood};
        const Dye wood = woods[dice.Below(5)];
        const float rim = size.x > 1 ? 0.05f : 0.035f, mount = dice.Chance(0.5f) ? 0.09f * size.x : 0.0f;
        // Gives the corners of the frame drawn in by a margin at some depth, in the order left
        // bottom, left top, right top, right bottom. The shades below rely on this order, as side
        // i runs from corner i to the next.
        const auto ring = [&](float in, float depth) {
            const Vec2 half = size * 0.5f - in;
            return std::array{wall.At(middle - half.x, height - half.y, depth),
                wall.At(middle - half.x, height + half.y, depth), wall.At(middle + half.x, height + half.y, depth),
                wall.At(middle + half.x, height - half.y, depth)};
        };
        constexpr float shades[]{0.94f, 1.08f, 0.90f, 0.72f}; // left, top, right, bottom: lamps hang above
        const auto band = [&](const std::array<Vec3, 4> &outer, const std::array<Vec3, 4> &inner, float shade) {
            for (std::size_t i = 0; i < 4; ++i) {
                const std::size_t next = (i + 1) % 4;
                joiner.Sheet(outer[i], outer[next], inner[next], inner[i], wood, shades[i] * shade);
            }
        };
        // The profile runs from the wall out to the edge at 32 mm, then slopes back to 16 mm at
        // the inside of the rim.
        const auto back = ring(0, 0), edge = ring(0.004f, 0.032f), fall = ring(rim, 0.016f);
        band(back, edge, 0.9f);
        band(edge, fall, 1);
        if (mount > 0) joiner.Sheet(fall[0], fall[1], fall[2], fall[3], Dye::Paper, 0.97f);
        // With a mount the picture lies 2.5 mm before it, or the two would flicker; without one it
        // meets the inner edge of the rim exactly.
        const auto sheet = ring(rim + mount, mount > 0 ? 0.0185f : 0.016f);
        joiner.Picture(sheet[0], sheet[1], sheet[2], sheet[3], static_cast<int>(dice.Below(PaintingCount)));
    }

    void Towel(const Stretch &wall, float middle) {
        constexpr float Rail = 1.32f, Half = 0.34f;
        joiner.Rod(wall.At(middle - Half, Rail, 0.07f), wall.At(middle + Half, Rail, 0.07f), 0.011f, Dye::Steel);
        for (const float side : {-Half, Half})
            joiner.Rod(wall.At(middle + side, Rail, 0), wall.At(middle + side, Rail, 0.075f), 0.014f, Dye::Steel);
        const float left = middle - Half + 0.05f, right = left + dice.Real(0.36f, 0.5f);
        const auto hang = [&](float depth, float length, float shade) {
            constexpr int Folds = 4;
            for (int i = 0; i < Folds; ++i) {
                // The bend changes sign from strip to strip, so neighbours meet: strip 0 ends at
                // depth - 0.012, which is where strip 1 begins.
                const float a = Lerp(left, right, static_cast<float>(i) / Folds),
                            b = Lerp(left, right, static_cast<float>(i + 1) / Folds), bend = i % 2 ? 0.012f : -0.012f;
                joiner.Sheet(wall.At(a, Rail - length, depth - bend), wall.At(a, Rail + 0.013f, depth),
                    wall.At(b, Rail + 0.013f, depth), wall.At(b, Rail - length, depth + bend), Dye::Towel,
                    shade * (i % 2 ? 1.0f : 0.9f));
            }
        };
        // The two halves hang before and behind the rail, whose middle is at 0.07, and meet it
        // just above its radius of 0.011. The one at the wall is shorter and darker.
        hang(0.085f, dice.Real(0.5f, 0.7f), 1);
        hang(0.055f, dice.Real(0.35f, 0.45f), 0.8f);
    }

    Joiner joiner;
    const Plan &plan;
    const HouseInteriorLayout &layout;
    Random dice;
    std::vector<Thing> things;
    int number = 0;
};

}

void HangPictures(Mesh &mesh, int house, const HouseInteriorLayout &layout) {
    Hanger hanger(mesh, house, layout);
    for (const Stretch &wall : WallsOf(layout))
        hanger.Dress(wall);
}

}
