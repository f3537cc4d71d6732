/*
 * Chooses decoration for the rooms on storey 0 of a house plan and builds it as geometry. The
 * constructor does the choosing: it fills lists of ceiling areas, chandelier points and corners
 * with space for an ornament, testing corners against the placed objects, the plan's gaps and the
 * crew's waiting spots. Draw only reads those lists, adding beams and panels first, then
 * chandeliers, busts and trees. Places are kept in the plan's own coordinates.
 */
#include "content/houses/grand_rooms.h"

#include "content/houses/recipes.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace content::houses {

using namespace game;

namespace {

// Field is the wanted beam spacing; Draw stretches or shrinks it so that whole fields fill an
// area.
constexpr float Field = 2.1f, BeamHalf = 0.08f, BeamHeight = 0.13f;

// The comparisons are strict, so areas that merely share an edge do not overlap.
bool Overlap(const Plan::Area &a, const Plan::Area &b) {
    return a.low.x < b.high.x && b.low.x < a.high.x && a.low.y < b.high.y && b.low.y < a.high.y;
}

/// Walls meet there, and nothing else is near.
bool IsFreeCorner(Vec3 place, Vec2 outwards, const Plan &plan, const HouseInteriorLayout &layout) {
    // Clearances are measured level with the floor, from the place to the nearest point of the
    // other thing.
    constexpr float Room = 0.42f, DoorRoom = 1.5f, CrewRoom = 1.2f;
    std::array<bool, 2> walls{};
    for (const HeistPropPlacement &object : layout.objects) {
        const ModelKind &kind = KindOf(object.modelId);
        if (kind.recipe == Recipe::Plate) continue;
        // Scale and turn can swap the ends of the box, so low and high are sorted again below. Two
        // opposite corners give the full box only for quarter turns.
        const Quat turn = FromAngles(object.rotation);
        const Vec3 a = object.position + turn * (kind.low * object.scale),
                   b = object.position + turn * (kind.High() * object.scale);
        const Vec3 low = glm::min(a, b), high = glm::max(a, b);
        // Height decides what counts: things ending within 5 cm of the floor or starting above the
        // ornament cannot collide with it.
        if (high.y < place.y + 0.05f || low.y > place.y + CornerPieceHeight) continue;
        // Clamping gives the nearest point of the object's footprint. A place inside the footprint
        // is its own nearest point, so the distance is zero.
        const Vec2 here{place.x, place.z}, nearest = glm::clamp(here, Vec2(low.x, low.z), Vec2(high.x, high.z)),
                                           away = nearest - here;
        const float distance = glm::length(away);
        if (kind.recipe == Recipe::Wall) {
            // A wall counts only if it lies straight outwards along one axis. The place stands
            // 0.42 inside the floor's edge, so the limit of 0.8 lets the wall begin up to 0.38
            // beyond that edge. Different walls may set the two flags.
            walls[0] |= std::abs(away.y) < 0.01f && away.x * outwards.x > 0 && distance < 0.8f;
            walls[1] |= std::abs(away.x) < 0.01f && away.y * outwards.y > 0 && distance < 0.8f;
        } else if (distance < (kind.recipe == Recipe::Door ? DoorRoom : Room)) {
            return false;
        }
    }
    for (const Plan::Gap &gap : plan.gaps) {
        const Vec2 here{place.x, place.z}, low = glm::min(gap.from, gap.to), high = glm::max(gap.from, gap.to);
        if (gap.storey == 0 && glm::distance(here, glm::clamp(here, low, high)) < DoorRoom) return false;
    }
    // Waiting spots are in world space, unlike the object positions, so the place is converted
    // before measuring.
    const bool crewWaits = std::any_of(layout.waitingSpots.begin(), layout.waitingSpots.end(),
        [&](Vec3 spot) { return Distance(spot, layout.ToWorld(place)) < CrewRoom; });
    return walls[0] && walls[1] && !crewWaits;
}

/// Two rings of candles on a chain.
void DrawChandelier(Joiner &joiner, Vec3 ceiling) {
    // Makes one ring hanging the given distance below the ceiling. The profile ends where it
    // began, which closes the band's section.
    const auto ring = [&](float radius, float below, int candles) {
        const Vec3 middle = ceiling - Up * below;
        joiner.Turned(middle,
            {{radius - 0.02f, 0}, {radius + 0.02f, 0}, {radius + 0.025f, 0.035f}, {radius - 0.02f, 0.035f},
                {radius - 0.02f, 0}},
            20, Dye::Brass);
        for (int i = 0; i < candles; ++i) {
            const Vec3 foot = middle + FromAngles(0, 360.0f * static_cast<float>(i) / static_cast<float>(candles), 0) *
                                           Vec3(radius, 0.03f, 0);
            joiner.Turned(foot, {{0.03f, 0}, {0.036f, 0.015f}, {0.012f, 0.02f}, {0.012f, 0.09f}}, 5, Dye::Porcelain);
            joiner.Turned(foot + Up * 0.09f, {{0, 0}, {0.014f, 0.018f}, {0, 0.055f}}, 4, Dye::Glow);
        }
        // Each chain ends on the axis 0.34 above its ring. With drops of 0.66 and 0.44 that is
        // 0.32 and 0.10 below the ceiling, both on the central rod, which reaches down to 0.34.
        for (int i = 0; i < 4; ++i)
            joiner.Rod(middle + FromAngles(0, 45 + 90.0f * static_cast<float>(i), 0) * Vec3(radius, 0.03f, 0),
                ceiling - Up * (below - 0.34f), 0.006f, Dye::Brass, 3);
    };
    ring(0.62f, 0.66f, 10);
    ring(0.34f, 0.44f, 6);
    joiner.Rod(ceiling, ceiling - Up * 0.34f, 0.012f, Dye::Brass, 5);
    joiner.Turned(ceiling - Up * 0.06f, {{0.03f, 0}, {0.09f, 0.05f}}, 10, Dye::Brass);
}

void DrawBust(Joiner &joiner, Vec3 foot) {
    joiner.Turned(foot,
        {{0.23f, 0}, {0.23f, 0.07f}, {0.17f, 0.11f}, {0.145f, 0.95f}, {0.20f, 1.0f}, {0.20f, 1.05f}, {0, 1.05f}}, 10,
        Dye::Stone);
    const Vec3 top = foot + Up * 1.05f;
    // The neck stops at 0.36, inside the head centred at 0.46, so no gap shows.
    joiner.Turned(top,
        {{0.08f, 0}, {0.06f, 0.05f}, {0.15f, 0.10f}, {0.18f, 0.19f}, {0.13f, 0.26f}, {0.055f, 0.30f}, {0.05f, 0.36f}},
        12, Dye::Porcelain);
    joiner.Ball(top + Up * 0.46f, {0.085f, 0.12f, 0.10f}, Dye::Porcelain, 7, 10);
    joiner.Ball(top + Up * 0.50f, {0.095f, 0.10f, 0.11f}, Dye::Porcelain, 5, 9, 0.9f); // the hair
}

void DrawRoundTree(Joiner &joiner, Vec3 foot) {
    joiner.Turned(foot,
        {{0.17f, 0}, {0.23f, 0.34f}, {0.25f, 0.36f}, {0.25f, 0.42f}, {0.21f, 0.42f}, {0.20f, 0.37f}, {0, 0.37f}}, 10,
        Dye::PotDark);
    // The stem starts just under the soil at 0.37 and ends inside the upper ball of leaves.
    joiner.Rod(foot + Up * 0.36f, foot + Up * 1.1f, 0.022f, Dye::Wood);
    joiner.Ball(foot + Up * 1.33f, {0.30f, 0.30f, 0.30f}, Dye::LeafDark, 6, 9);
    joiner.Ball(foot + Up * 0.84f, {0.17f, 0.14f, 0.17f}, Dye::Leaf, 5, 8);
}

}

GrandRooms::GrandRooms(const Plan &plan, const HouseInteriorLayout &layout) {
    constexpr float Large = 6, FromWalls = 0.42f;
    for (const Plan::Room &room : plan.rooms) {
        if (room.storey != 0 || room.kind == "bathroom" || room.kind == "washroom" || room.kind == "kitchen" ||
            room.kind == "back_hall")
            continue;
        for (const Plan::Area &area : room.floors) {
            const Vec2 size = area.high - area.low, middle = (area.low + area.high) * 0.5f;
            ceilings.push_back(area);
            // A chandelier needs both sides over 6 and a 1.8 square around the middle clear of the
            // plan's opening.
            if (std::min(size.x, size.y) > Large && !Overlap(plan.Opening(), {middle - 0.9f, middle + 0.9f}))
                chandeliers.push_back({middle.x, plan.FloorOf(0) + WallHeight, middle.y});
            for (const Vec2 side : {Vec2(-1, -1), Vec2(1, -1), Vec2(1, 1), Vec2(-1, 1)}) {
                // For an area of 8 by 7 this puts the corners 3.58 and 3.08 from the middle.
                const Vec2 at = middle + side * (size * 0.5f - FromWalls);
                const Vec3 place{at.x, plan.FloorOf(0), at.y};
                if (IsFreeCorner(place, side, plan, layout)) corners.push_back(place);
            }
        }
    }
}

void GrandRooms::Draw(Mesh &mesh, const Plan &plan) const {
    Joiner joiner(mesh);
    const float top = plan.FloorOf(0) + WallHeight;
    // Widened by half a beam, so beams and panels keep a margin around the opening.
    const Plan::Area opening{plan.Opening().low - BeamHalf, plan.Opening().high + BeamHalf};
    for (const Plan::Area &area : ceilings) {
        // A side of 5 gives 2.38, rounded to 2 fields of 2.5. The minimum of one field prevents
        // division by zero in narrow areas.
        const Vec2 size = area.high - area.low, count = glm::max(glm::round(size / Field), Vec2(1)),
                   step = size / count;
        const auto beam = [&](Vec2 from, Vec2 to, int sides) {
            // Widens the beam across its run. The exact comparison works because callers pass the
            // same coordinate twice, and from must not exceed to.
            const Vec2 aside = from.x == to.x ? Vec2(BeamHalf, 0) : Vec2(0, BeamHalf), low = from - aside,
                       high = to + aside;
            // Drops the whole stretch between two crossings, even if only part of it meets the
            // opening.
            if (Overlap(opening, {low, high})) return;
            joiner.Board({low.x, top - BeamHeight, low.y}, {high.x, top, high.y}, Dye::WoodDark, side::Bottom | sides);
            const Vec2 a = from - aside * 0.14f, b = to + aside * 0.14f; // a golden line along it
            const float y = top - BeamHeight - 0.003f;
            joiner.Sheet({a.x, y, b.y}, {a.x, y, a.y}, {b.x, y, a.y}, {b.x, y, b.y}, Dye::Gold);
        };
        // Both loops go one step past the last field to draw the closing beams at the far edges;
        // inX and inZ stop anything reaching beyond the area.
        for (int x = 0; x <= static_cast<int>(count.x); ++x)
            for (int z = 0; z <= static_cast<int>(count.y); ++z) {
                const Vec2 low = area.low + step * Vec2(x, z), high = low + step;
                const bool inX = x < static_cast<int>(count.x), inZ = z < static_cast<int>(count.y);
                if (inZ) beam(low, {low.x, high.y}, side::Left | side::Right);
                if (inX) beam(low, {high.x, low.y}, side::Back | side::Front);
                if (!inX || !inZ || Overlap(opening, {low, high})) continue;
                const float y = top - 0.006f;
                joiner.Sheet(
                    {low.x, y, high.y}, {low.x, y, low.y}, {high.x, y, low.y}, {high.x, y, high.y}, Dye::Linen);
            }
    }
    // The room throws its light back at what looks down
    for (Vec3 &normal : mesh.normals)
        if (normal.y < -0.9f) normal = glm::normalize(Vec3(0.7f, -0.45f, 0.55f));
    // Drawn after the normals are tilted, so the undersides of these pieces keep their own
    // shading.
    for (const Vec3 &place : chandeliers)
        DrawChandelier(joiner, place);
    // The index runs through the corners of all rooms together, so busts and trees alternate in
    // the order the constructor accepted them.
    for (std::size_t i = 0; i < corners.size(); ++i)
        i % 2 ? DrawRoundTree(joiner, corners[i]) : DrawBust(joiner, corners[i]);
}

}
