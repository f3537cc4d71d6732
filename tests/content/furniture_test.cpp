/*
 * Compares what is drawn in the open businesses with what bodies bump into. For each business it
 * builds the surroundings, spreads points over the drawn triangles and asks the physics at each
 * whether a standing body would fit there, which would mean that something visible has no
 * collider. A second pass walks along both sides of the inner walls and looks for strips where a
 * body fits but can't step away. The colliders must be in place before the first question, so
 * building and a short wait come first.
 */
#include "content/city/piece.h"
#include "content/city/piece_scenes.h"
#include "engine/physics.h"
#include "houses/interiors.h"
#include "support/stand_ins.h"
#include "support/world.h"

#include <algorithm>
#include <set>

using namespace content::city;
using namespace engine;

namespace {

/// Calls it for places on the drawn surfaces, a hand's breadth apart.
void Sample(const Mesh &mesh, const std::function<void(Vec3)> &at) {
    for (const std::vector<std::uint32_t> &corners : mesh.parts)
        for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
            const Vec3 a = mesh.positions[corners[i]], b = mesh.positions[corners[i + 1]] - a,
                       c = mesh.positions[corners[i + 2]] - a;
            // The longer of the two edges from a sets the grid. With edges of 0.5 m and 0.3 m, 0.5
            // / 0.15 gives 3, so there are 4 steps of 0.125 m along the longer one and 15 points
            // in all. Keeping u + v within steps keeps the points inside the triangle.
            const int steps = 1 + static_cast<int>(std::max(glm::length(b), glm::length(c)) / 0.15f);
            for (int u = 0; u <= steps; ++u)
                for (int v = 0; v <= steps - u; ++v)
                    at(a + (b * static_cast<float>(u) + c * static_cast<float>(v)) / static_cast<float>(steps));
        }
}

}

/// Wherever something is drawn at the height of a body, in a business or before its front, no body finds room.
TEST_F(World, NobodyStandsInFurniture) {
    constexpr float Low = 0.5f, High = 1.0f, Shoulder = 1.4f, BodyRadius = 0.3f;
    AddStandIns();
    for (const OpenBuilding &business : TheCity().openBuildings) {
        if (business.business < 0) continue;
        BuildSurroundings(Scenes::Main(), OnGround(business.area.centre, GroundHeight), 60);
        // Closed interiors are switched on, or their colliders would be missing and every shelf
        // would seem to leave room.
        for (game::InteriorConfig *closed : Scenes::Main().All<game::InteriorConfig>())
            if (closed->interior) closed->interior->SetActive(true);
        Pass(0.1f);
        std::vector<Footprint> taken; // solids are hollow
        // A capsule wholly inside a hollow solid touches nothing and would count as free, so
        // points within these areas are left out. Shrinking them by 0.1 m keeps the rims under
        // test.
        for (const Fitting &fitting : business.fittings)
            taken.push_back(fitting.area.Grown(fitting.kind == 'P' ? 0.6f : -0.1f)); // leaves may touch him
        for (const Obstacle &obstacle : ObstaclesOf(business))
            taken.push_back(obstacle.area);
        // Rounded to whole metres, the many points on one piece of furniture give one failure:
        // 12.3 and 12.4 both become 12.
        std::set<std::pair<int, int>> free; // square metres
        const auto look = [&](Vec3 place) {
            const float height = place.y - GroundHeight;
            const Vec2 spot = FromAbove(place);
            if (height < Low || height > High) return;
            if (std::any_of(taken.begin(), taken.end(), [&](const Footprint &area) { return area.Contains(spot); }))
                return;
            if (Physics::InCapsule(
                    OnGround(spot, GroundHeight + Low), OnGround(spot, GroundHeight + Shoulder), BodyRadius)
                    .empty())
                free.insert({std::lround(spot.x), std::lround(spot.y)});
        };
        for (int number = 0; number < PieceCount(); ++number) {
            if (Distance(Flat(PieceMiddle(number)), OnGround(business.area.centre, 0)) > PieceSize) continue;
            const std::shared_ptr<Piece> piece = MakePiece(number);
            for (const PieceHouses &houses : piece->houses)
                if (houses.open == &business)
                    for (const MeshPtr &form : {houses.near, houses.inside})
                        Sample(*DrawNearForm(piece->nearForms.at(form)), look);
        }
        for (const auto &[x, z] : free)
            ADD_FAILURE() << business.name << " at " << x << ", " << z;

        // Who finds room along a wall can also step away from it: nobody is caught behind a rack.
        const auto fits = [](Vec2 spot) {
            return Physics::InCapsule(
                OnGround(spot, GroundHeight + Low), OnGround(spot, GroundHeight + Shoulder), BodyRadius)
                .empty();
        };
        for (const InnerWall &wall : business.walls) {
            // The row is 0.44 m from the wall's line, which leaves a body of 0.3 m radius 0.14 m
            // for half the wall. The ends are spared by 0.8 m.
            constexpr float Beside = 0.44f, Step = 0.1f, Apart = 0.2f, Corner = 0.8f;
            const Vec2 along = Direction(wall.a, wall.b);
            for (const Vec2 out : {LeftOf(along), -LeftOf(along)}) {
                int narrow = 0; // places in a row
                for (float far = Corner; far < glm::distance(wall.a, wall.b) - Corner; far += Apart) {
                    const Vec2 spot = wall.a + along * far + out * Beside;
                    // Any place where he doesn't fit, or can step 0.1 m outwards, starts the count
                    // anew. Three in a row, a strip of about 0.4 m, are a failure.
                    narrow = business.area.Contains(spot) && fits(spot) && !fits(spot + out * Step) ? narrow + 1 : 0;
                    EXPECT_LT(narrow, 3) << business.name << " at " << spot.x << ", " << spot.y;
                }
            }
        }
    }
}
