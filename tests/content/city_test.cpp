/*
 * Checks the generated city as plain data, without a scene: its streets, houses, businesses,
 * spawns and ground must fit together. The tests read the finished city from TheCity and, where
 * the source of a thing matters, the plan from ThePlan. Many lay a grid of points or walk a graph
 * and ask at each place what ground lies there and what stands near it. The small helpers measure
 * the distance to buildings and write a place into the failure text, so that it can be found on
 * the map.
 */
#include "content/city/atlas.h"
#include "content/city/city.h"
#include "content/city/house_places.h"
#include "content/city/piece.h"
#include "content/city/quarters.h"
#include "core/businesses.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

using namespace content::city;

namespace {

// Both kinds of building count, the closed ones and those one can enter. Houses with their own
// walls are left to InHouse.
bool Built(Vec2 place, float around) {
    const City &city = TheCity();
    auto near = [&](const auto &building) { return building.area.Distance(place) < around; };
    return std::any_of(city.buildings.begin(), city.buildings.end(), near) ||
           std::any_of(city.openBuildings.begin(), city.openBuildings.end(), near);
}

bool InHouse(Vec2 place, float around) {
    return std::any_of(houseWalls.begin(), houseWalls.end(), [&](const HouseWalls &walls) {
        // Only the walls of the ground floor matter to somebody standing in the street; an upper
        // storey may hang over him.
        return walls.storey == 0 && BoxBetween(walls.low, walls.high).Distance(place) < around;
    });
}

std::string At(Vec2 place) { return std::to_string(place.x) + ", " + std::to_string(place.y); }

}

// Players online share the city: it must not differ between machines, and a change must be meant.
TEST(City, IsTheSameEverywhere) { EXPECT_EQ(TheCity().Hash(), 4778463341848796499u); }

// Each new street needs a sign, and all lie in one picture with the murals below them.
TEST(City, ThePictureHasRoomForEverySign) {
    for (int sign = 0; sign < StreetSigns + static_cast<int>(ThePlan().streets.size()); sign++) {
        const SignPlace place = SignAt(sign);
        // Heights in the picture grow upwards: a sign must begin above the upper edge of the first
        // mural and end before the right border at 1. Further streets use up this room, as each
        // adds a sign.
        EXPECT_GT(place.low.y, MuralAt(0).high.y) << "sign " << sign;
        EXPECT_LE(place.high.x, 1) << "sign " << sign;
    }
}

// Renamed in the plan only, one would look like the countryside.
TEST(City, EveryQuarterHasItsOwnColours) {
    for (const District &district : ThePlan().districts) {
        // Districts of these three uses are meant to have no quarter of their own and get the one
        // with an empty name; all others must be found by exactly the name in the plan.
        const bool countryside =
            district.use == BlockUse::Park || district.use == BlockUse::Woods || district.use == BlockUse::Meadow;
        EXPECT_EQ(QuarterOf(district.name).district, countryside ? "" : district.name);
    }
}

TEST(City, WhoeverAppearsStandsOnFreeGround) {
    const City &city = TheCity();
    std::vector<Spot> spots = city.robberSpawns;
    EXPECT_GE(city.robberSpawns.size(), 1u);
    // Later the first two are read by index for the two stations, so the test stops here if they
    // are missing.
    ASSERT_GE(city.copSpawns.size(), 2u);
    spots.insert(spots.end(), city.copSpawns.begin(), city.copSpawns.end());
    for (std::size_t b = 0; b < 10; b++)
        spots.push_back(city.openBuildings[b].missionStart);
    for (const Spot &spot : spots) {
        auto near = [&](const Spot &crew) { return glm::length(crew.position - spot.position) < 100; };
        // Wherever a player may begin, at least two crew spots must lie within 100. The crew spots
        // join the list only after this loop: they need free ground like the rest, but no crew of
        // their own.
        EXPECT_GE(std::count_if(city.crewSpots.begin(), city.crewSpots.end(), near), 2) << At(FromAbove(spot.position));
    }
    spots.insert(spots.end(), city.crewSpots.begin(), city.crewSpots.end());
    for (const Spot &spot : spots) {
        Vec2 place = FromAbove(spot.position);
        ASSERT_TRUE(city.GroundAt(place)) << At(place);
        // A spot marks the middle of a body and not its feet, hence 1 above the ground. Navigation
        // tests subtract the same 1 to get back to the floor.
        EXPECT_NEAR(spot.position.y - city.HeightAt(place), 1, 0.05f) << At(place);
        EXPECT_FALSE(Built(place, 0.4f) || InHouse(place, 0.4f)) << At(place);
    }
    for (int station : {8, 9}) {
        // Businesses 8 and 9 are the stations and belong to cop spawns 0 and 1, so the order of
        // both lists matters.
        Vec3 way = city.copSpawns[static_cast<std::size_t>(station - 8)].position -
                   OnGround(city.openBuildings[static_cast<std::size_t>(station)].area.centre, 4);
        EXPECT_LT(glm::length(way), 40);
    }
}

TEST(City, HousesCanBeLeftByEveryDoor) {
    const City &city = TheCity();
    ASSERT_EQ(city.houses.size(), 52u);
    for (const HouseExit &exit : houseExits) {
        Vec2 place = FromAbove(exit.point);
        const House &house = city.houses[static_cast<std::size_t>(exit.house)];
        // The floor under an exit is the highest thing below it: ground, step, balcony or terrace.
        // With steps 0.3 and 0.6 above the ground and an exit 1.6 above it, 0.6 is taken, and the
        // exit less 1 fits. Whatever lies at or above the exit is left out, or a balcony overhead
        // would pass for the floor.
        float floor = city.HeightAt(place);
        for (const auto *list : {&house.steps, &house.balconies})
            for (const HouseStep &step : *list)
                if (step.area.Contains(place) && step.top < exit.point.y) floor = std::max(floor, step.top);
        for (const Massing &part : house.parts)
            if (part.roof == Roof::Terrace && part.area.Contains(place) && part.top < exit.point.y)
                floor = std::max(floor, part.top);
        EXPECT_NEAR(exit.point.y - 1, floor, 0.32f) << "house " << exit.house << " exit " << exit.exit;
        Vec2 side = LeftOf(FromYaw(exit.heading)) * 0.9f;
        // A part blocks if it stands in the height between 0.4 and 1.5 above the floor and comes
        // within 0.2. Lower ones can be stepped over, higher ones walked under.
        auto free = [&](Vec2 at) {
            return std::none_of(house.parts.begin(), house.parts.end(), [&](const Massing &part) {
                return part.top > floor + 0.4f && part.bottom < floor + 1.5f && part.area.Distance(at) < 0.2f;
            });
        };
        // The exit itself must be free and so must one of its sides, 0.9 to the left or right; a
        // wall on one side is allowed.
        EXPECT_TRUE(free(place) && (free(place + side) || free(place - side)))
            << "house " << exit.house << " exit " << exit.exit;
    }
}

TEST(City, PoliceCanWaitRoundEveryHouse) {
    const City &city = TheCity();
    for (const WaitingPlace &waiting : waitingPlaces) {
        const Ground *ground = city.GroundAt(waiting.place);
        ASSERT_TRUE(ground && ground->walk != Walk::Never) << At(waiting.place);
        // The navigation tests look for these places at GroundHeight itself, so the real ground
        // may not lie far from it.
        EXPECT_NEAR(city.HeightAt(waiting.place), GroundHeight, 0.35f) << At(waiting.place);
        EXPECT_FALSE(Built(waiting.place, 0.3f) || InHouse(waiting.place, 0.2f))
            << waiting.house << ": " << At(waiting.place);
        for (const PlacedThing &thing : city.things)
            EXPECT_GT(glm::length(FromAbove(thing.position) - waiting.place), 0.7f) << At(waiting.place);
    }
}

TEST(City, EveryRoadLeadsOn) {
    const City &city = TheCity();
    ASSERT_GT(city.checkpoints.size(), 100u);
    std::set<int> listed;
    for (std::size_t j = 0; j < city.junctions.size(); j++)
        for (int checkpoint : city.junctions[j].checkpoints) {
            // Each checkpoint belongs to exactly one junction: a second listing fails here, a
            // wrong way back fails in the next line, and one left out makes the counts differ
            // after the loop.
            EXPECT_TRUE(listed.insert(checkpoint).second);
            EXPECT_EQ(city.checkpoints.at(static_cast<std::size_t>(checkpoint)).junction, static_cast<int>(j));
        }
    EXPECT_EQ(listed.size(), city.checkpoints.size());
    // Starting at checkpoint 0, every way on is followed once. A negative number means that there
    // is no way in that direction, and a checkpoint with no way at all would leave a car stuck.
    std::set<int> reached{0};
    std::vector<int> open{0};
    while (!open.empty()) {
        const Checkpoint &at = city.checkpoints[static_cast<std::size_t>(open.back())];
        open.pop_back();
        int ways = 0;
        for (int next : {at.forward, at.left, at.right, at.leftSpecial}) {
            if (next < 0) continue;
            ways++;
            if (reached.insert(next).second) open.push_back(next);
        }
        EXPECT_GT(ways, 0) << At(FromAbove(at.position));
        const Ground *ground = city.GroundAt(FromAbove(at.position));
        // Points on a bend may lie off the carriageway; all others must be on it or on a crossing.
        EXPECT_TRUE(ground && (at.bend || ground->walk == Walk::Carriageway || ground->surface == Surface::Zebra))
            << At(FromAbove(at.position));
    }
    EXPECT_EQ(reached.size(), city.checkpoints.size()) << "one can drive from everywhere to everywhere";
    for (const RoadSegment &road : city.roads)
        for (float t = 0; t <= 1; t += 0.1f) {
            Vec3 place = road.ends[0] + (road.ends[1] - road.ends[0]) * t;
            const Ground *ground = city.GroundAt(FromAbove(place));
            ASSERT_TRUE(ground) << At(FromAbove(place));
            EXPECT_TRUE(ground->walk == Walk::Carriageway || ground->surface == Surface::Zebra) << At(FromAbove(place));
            // Road ends are kept 0.3 above the surface. Checking between them too finds roads that
            // cut through a hill or float over a dip.
            EXPECT_NEAR(place.y - city.HeightAt(FromAbove(place)), 0.3f, 0.02f);
        }
}

TEST(City, GreenLightsAreCrossedWithoutBraking) {
    const City &city = TheCity();
    const auto at = [&](int id) -> const Checkpoint & { return city.checkpoints.at(static_cast<std::size_t>(id)); };
    for (const Checkpoint &approach : city.checkpoints) {
        // Left out are checkpoints without lights, those with no way straight on, and those that
        // only lead into a bend.
        if (approach.lightGroup < 0 || approach.forward < 0 || at(approach.forward).bend) continue;
        const Checkpoint &middle = at(approach.forward);
        // The point after the lights must lie inside the junction and face another way than the
        // one after it. A missing next point makes the bounds-checked lookup throw, which fails
        // the test too.
        EXPECT_TRUE(middle.inside && middle.yaw != at(middle.forward).yaw) << At(FromAbove(approach.position));
    }
}

// The traffic looks at thirty roads near the player; a fleeing car looks for a junction 100 to 250 m away.
TEST(City, RoadsAreNeitherTooManyNorTooFew) {
    const City &city = TheCity();
    for (float x = -400; x <= 500; x += 25)
        for (float z = -290; z <= 680; z += 25) {
            const Ground *ground = city.GroundAt({x, z});
            // The grid covers the whole map, but only points where a car can be are judged.
            if (!ground || ground->walk != Walk::Carriageway) continue;
            // The two ends of the roads are counted separately, so a road with both ends near is
            // counted once in each round and not twice in one.
            for (int end : {0, 1}) {
                auto near = [&](const RoadSegment &road) {
                    return glm::length(FromAbove(road.ends[end]) - Vec2(x, z)) < 200;
                };
                EXPECT_LE(std::count_if(city.roads.begin(), city.roads.end(), near), 34) << x << ", " << z;
            }
            auto goal = [&](const Junction &junction) {
                float far = glm::length(FromAbove(junction.position) - Vec2(x, z));
                return far > 100 && far < 250;
            };
            EXPECT_TRUE(std::any_of(city.junctions.begin(), city.junctions.end(), goal)) << x << ", " << z;
        }
}

TEST(City, FixedPlacesAreWhereTheRulesSay) {
    const City &city = TheCity();
    const struct {
        Vec3 place;
        bool electric;
    } pumps[]{{{212.54f, 3.11f, 310.64f}, false}, {{-133.81f, 3.11f, -124.17f}, false},
        {{-340.65f, 3.09f, 109.11f}, true}, {{-90.94f, 3.18f, 704.41f}, true}};
    for (const auto &pump : pumps) {
        auto same = [&](const FuelPlace &fuel) {
            // One centimetre of tolerance: a pump that moves with a changed plan fails here, and
            // so does one that changes between fuel and electricity.
            return fuel.electric == pump.electric && glm::length(fuel.pump - pump.place) < 0.01f;
        };
        EXPECT_TRUE(std::any_of(city.fuel.begin(), city.fuel.end(), same));
        const Ground *ground = city.GroundAt(FromAbove(pump.place));
        EXPECT_TRUE(ground && ground->walk == Walk::Free && !Built(FromAbove(pump.place), 4));
    }
    const OpenBuilding &jewelry = city.openBuildings[game::business::JewelryStore];
    Vec2 drill{29.70f, 717.29f};
    EXPECT_TRUE(jewelry.area.Contains(drill));
    auto safe = std::find_if(
        jewelry.fittings.begin(), jewelry.fittings.end(), [](const Fitting &fitting) { return fitting.kind == 'X'; });
    ASSERT_NE(safe, jewelry.fittings.end());
    // The drill has to stand beside the safe, near enough to reach it but not inside it: between
    // 0.1 and 1.2 from its outline.
    EXPECT_LT(safe->area.Distance(drill), 1.2f);
    EXPECT_GT(safe->area.Distance(drill), 0.1f);
    EXPECT_TRUE(std::all_of(city.garages.begin(), city.garages.end(), [](const Footprint &garage) {
        // The product of both parts of the direction is zero only along an axis; a garage turned
        // by 45 degrees would give 0.5. Its width must be more than 8.
        return std::abs(garage.right.x * garage.right.y) < 1e-4f && garage.half.x * 2 > 8;
    }));
}

TEST(City, BusinessesHaveTheirDoorsAndRooms) {
    const City &city = TheCity();
    const std::size_t doors[]{3, 3, 2, 4, 5, 5, 3, 9, 25, 25};
    // The numbers are listed in the order of the businesses, so a new business needs its entry
    // here before this compiles.
    static_assert(std::size(doors) == game::business::Count);
    std::size_t others = 0;
    for (std::size_t b = 0; b < city.openBuildings.size(); b++) {
        const OpenBuilding &building = city.openBuildings[b];
        if (b >= game::business::Count) {
            // Open buildings after the businesses have no expected doors of their own; they are
            // only counted together for the last check.
            others += building.doors.size();
            continue;
        }
        EXPECT_EQ(building.business, static_cast<int>(b));
        ASSERT_EQ(building.doors.size(), doors[b]) << building.name;
        for (std::size_t d = 0; d < doors[b]; d++)
            EXPECT_EQ(building.doors[d].element, static_cast<int>(d)) << building.name;
        float away = glm::length(FromAbove(building.missionStart.position) - building.area.centre);
        EXPECT_TRUE(away > 60 && away < 200) << building.name << " " << away;
        for (const std::string_view &row : building.plan->rows)
            EXPECT_EQ(row.size(), building.plan->rows[0].size()) << building.name;

        // From the street one can walk to everything.
        const auto &rows = building.plan->rows;
        auto letter = [&](int x, int y) {
            // Everything beyond the plan counts as wall, so the search stops at the edge and needs
            // no other check of its borders.
            return y < 0 || x < 0 || y >= static_cast<int>(rows.size()) || x >= static_cast<int>(rows[0].size())
                       ? '#'
                       : rows[static_cast<std::size_t>(y)][static_cast<std::size_t>(x)];
        };
        // Passable are the two kinds of opening, doors, and any sign that is neither a wall nor a
        // capital letter. Capitals otherwise stand for something in the way.
        auto open = [&](char c) { return c == 'O' || c == 'V' || !(IsWall(c) || (c >= 'A' && c <= 'Z')) || IsDoor(c); };
        std::set<std::pair<int, int>> seen;
        std::vector<std::pair<int, int>> next;
        for (int y = 0; y < static_cast<int>(rows.size()); y++)
            for (int x = 0; x < static_cast<int>(rows[0].size()); x++)
                if (letter(x, y) == 'a' && next.empty()) next.push_back({x, y});
        while (!next.empty()) {
            auto [x, y] = next.back();
            next.pop_back();
            // Fields are put on the list unchecked and judged when taken off, so walls and fields
            // seen before simply drop out here.
            if (!open(letter(x, y)) || !seen.insert({x, y}).second) continue;
            for (auto [dx, dy] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}})
                next.push_back({x + dx, y + dy});
        }
        for (int y = 0; y < static_cast<int>(rows.size()); y++)
            for (int x = 0; x < static_cast<int>(rows[0].size()); x++)
                EXPECT_TRUE(!open(letter(x, y)) || seen.count({x, y}))
                    << building.name << " column " << x << " row " << y;
    }
    EXPECT_EQ(others, 52u);
}

TEST(City, NobodyFallsThroughTheGround) {
    const City &city = TheCity();
    Outline land;
    for (const ShorePoint &point : ThePlan().shore)
        land.push_back(point.point);
    // The odd start and a step of 1.7 keep the points from running along edges at round
    // coordinates. It stops at the first hole, as a large one would otherwise be reported at
    // hundreds of points.
    for (float x = -450.13f; x < 590; x += 1.7f)
        for (float z = -349.17f; z < 755; z += 1.7f)
            ASSERT_TRUE(!Contains(land, {x, z}) || city.GroundAt({x, z})) << x << ", " << z;
}

// Where streets meet at odd angles, their blocks and pavements may reach too far.
TEST(City, OnlyRoadLiesOnRoad) {
    const City &city = TheCity();
    const auto isRoad = [](const Ground &ground) {
        return ground.walk == Walk::Carriageway || ground.surface == Surface::Zebra;
    };
    const auto holds = [](const Ground &ground, Vec2 place) {
        for (std::size_t i = 0; i < ground.shape.size(); i++) {
            const Vec2 a = FromAbove(ground.shape[i].position),
                       b = FromAbove(ground.shape[(i + 1) % ground.shape.size()].position);
            // The cross product is the length of the edge times the distance from it, so a place
            // counts only if it lies 5 cm or more inside every edge: 0.03 from an edge of 10 gives
            // 0.3, less than 0.5. Neighbours that share an edge therefore do not overlap. This
            // holds for convex shapes whose corners all run the same way round.
            if (Cross(b - a, place - a) < 0.05f * glm::length(b - a)) return false;
        }
        return true;
    };
    std::map<std::pair<int, int>, std::vector<const Ground *>> near; // by squares of 20 m
    for (const Ground &ground : city.ground) {
        Vec2 low{1e9f, 1e9f}, high = -low;
        for (const GroundPoint &point : ground.shape)
            low = glm::min(low, FromAbove(point.position)), high = glm::max(high, FromAbove(point.position));
        // A piece is entered in every square its box touches: from x = 35 to 45 those are 1 and 2.
        // Rounding down matters west of zero, where a plain cast would put -5 into square 0
        // instead of -1.
        for (int x = static_cast<int>(std::floor(low.x / 20)); x <= static_cast<int>(std::floor(high.x / 20)); x++)
            for (int z = static_cast<int>(std::floor(low.y / 20)); z <= static_cast<int>(std::floor(high.y / 20)); z++)
                near[{x, z}].push_back(&ground);
    }
    for (const auto &[cell, grounds] : near)
        for (int i = 0; i < 400; i++) {
            // Each square gets 20 by 20 points, one apart: i = 45 is column 5, row 2. The added
            // fractions keep them off the borders of the squares.
            const Vec2 place = Vec2(cell.first, cell.second) * 20.0f + Vec2(i % 20, i / 20) + Vec2(0.31f, 0.47f);
            const Ground *road = nullptr, *other = nullptr;
            for (const Ground *ground : grounds)
                if (holds(*ground, place)) (isRoad(*ground) ? road : other) = ground;
            // The text is only put together on failure, when a piece of each kind was found, so
            // the pointer is not null there.
            EXPECT_FALSE(road && other) << At(place) << " surface " << static_cast<int>(other->surface);
        }
}

TEST(City, NothingStandsOnReservedPlaces) {
    const City &city = TheCity();
    for (const Spot &spot : city.robberSpawns)
        EXPECT_GT(glm::length(spot.position), 5);
    for (const FuelPlace &fuel : city.fuel)
        EXPECT_GT(glm::length(fuel.pump), 5);
    for (std::size_t h = 0; h < houseGrounds.size(); h++) {
        // The ground of every house is reserved as a whole, so other buildings may not even reach
        // into its garden.
        Footprint kept = BoxBetween(houseGrounds[h].low, houseGrounds[h].high);
        for (const Building &building : city.buildings)
            EXPECT_FALSE(Overlap(kept, building.area)) << "house " << h;
        for (const OpenBuilding &building : city.openBuildings)
            EXPECT_FALSE(Overlap(kept, building.area)) << "house " << h;
    }
    for (std::size_t a = 0; a < city.buildings.size(); a++)
        for (const Building &b : city.buildings) {
            // Comparing addresses takes each pair once and no building with itself. Only pairs in
            // which both have a front are compared.
            if (&b <= &city.buildings[a] || !city.buildings[a].front || !b.front) continue;
            // Shrinking one of them by 5 cm lets neighbours stand wall to wall.
            EXPECT_FALSE(Overlap(city.buildings[a].area.Grown(-0.05f), b.area)) << At(b.area.centre);
        }
    for (const Building &building : city.buildings)
        for (Vec2 corner : building.area.Grown(-0.1f).Corners()) {
            const Ground *ground = city.GroundAt(corner);
            EXPECT_TRUE(ground && ground->walk != Walk::Carriageway) << "a house in the street at " << At(corner);
        }
    for (const PlacedThing &stand : city.things)
        for (const PlacedThing &other : city.things) {
            if (stand.thing != Thing::BicycleStand || &stand == &other) continue;
            // The other thing may have several solid parts, and none may reach into the stand; of
            // the stand itself the first part is compared.
            for (const SolidPart &part : SolidPartsOf(other))
                EXPECT_FALSE(Overlap(SolidPartsOf(stand).front().area, part.area)) << At(FromAbove(other.position));
        }
}
