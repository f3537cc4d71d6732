/*
 * Asks the navigation mesh of the whole city whether people and cars get where they should and
 * nowhere else. The mesh is built for the first test and shared until the suite ends, while the
 * doors are linked anew for each test. Most questions go through Leads, starting from the first
 * robber spawn. Two tests also build the surroundings of a place, one to send a walking capsule
 * past street furniture, the other to lock real doors and see the paths change.
 */
#include "content/city/doors.h"
#include "content/city/house_places.h"
#include "content/city/piece.h"
#include "content/city/piece_scenes.h"
#include "core/areas.h"
#include "core/businesses.h"
#include "engine/jobs.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "houses/door.h"
#include "support/stand_ins.h"
#include "support/world.h"

using namespace content::city;
using namespace engine;

class CityNavigation : public World {
protected:
    CityNavigation() {
        AddStandIns();
        if (!Navigation::IsReady()) {
            std::shared_ptr<NavSource> source = MakeNavSource();
            source->cacheKey.clear();
            Navigation::Build(*source);
            // The mesh is built by jobs, and neither the door links nor the paths can do without
            // it.
            Jobs::WaitForAll();
        }
        LinkDoors(Scenes::Main());
        Pass(2);
    }
    static void TearDownTestSuite() { Navigation::Clear(); }

    // A path may be found that ends short of its goal, so only a complete one counts as leading
    // there.
    static bool Leads(Vec3 from, Vec3 to, AreaMask areas = AllAreas) {
        NavPath path;
        return Navigation::FindPath(from, to, path, areas) && path.state == NavPath::State::Complete;
    }
    // Spawns lie one above the ground, where a body has its middle; the mesh is asked at the feet.
    static Vec3 Street() { return TheCity().robberSpawns[0].position - Up; }
};

TEST_F(CityNavigation, OneGetsEverywhere) {
    const City &city = TheCity();
    for (const Spot &spot : city.copSpawns)
        EXPECT_TRUE(Leads(Street(), spot.position - Up));
    for (const HouseExit &exit : houseExits) {
        // Exits higher than 6.5 open onto balconies, which no path from the street has to reach.
        const bool balcony = exit.point.y > 6.5f;
        EXPECT_TRUE(balcony || Leads(Street(), exit.point - Up)) << "house " << exit.house << " exit " << exit.exit;
    }
    for (const WaitingPlace &waiting : waitingPlaces)
        EXPECT_TRUE(Leads(Street(), OnGround(waiting.place, GroundHeight))) << "house " << waiting.house;
    for (std::size_t business = 0; business < game::business::Count; business++)
        for (const NamedSpot &spot : city.openBuildings[business].spots) {
            const Vec3 place = spot.spot.position - Up;
            EXPECT_TRUE(Leads(Street(), place)) << city.openBuildings[business].name << ", " << spot.name;
            // The way back is asked separately, because a door may let people through in one
            // direction only.
            EXPECT_TRUE(Leads(place, Street())) << city.openBuildings[business].name << ", " << spot.name;
            // The mesh must call a spot interior exactly when the building's outline holds it:
            // yard spots marked as rooms fail as well as rooms marked as street.
            const bool inside = city.openBuildings[business].area.Contains(FromAbove(place));
            EXPECT_EQ(Navigation::Nearest(place, 1.5f).area == game::area::BuildingInterior, inside);
        }
    // Cars may use every area but the two closed to them, so a road that only joins the others
    // through a building or a footpath shows up here.
    const AreaMask forCars = AllAreas & ~(AreaBit(game::area::NoCars) | AreaBit(game::area::BuildingInterior));
    for (const Checkpoint &checkpoint : city.checkpoints)
        EXPECT_TRUE(Leads(city.checkpoints[0].position, checkpoint.position, forCars));
    EXPECT_EQ(Navigation::Nearest(OnGround({53, 206}, GroundHeight), 5).area, game::area::CivilianSpawn)
        << "people stroll across the square in the middle of town";
}

TEST_F(CityNavigation, WallsAreClosed) {
    for (std::size_t business = 0; business < game::business::Count; business++) {
        const OpenBuilding &shop = TheCity().openBuildings[business];
        for (const InnerWall &wall : shop.walls) {
            // These two kinds are openings, where crossing is allowed.
            if (wall.kind == 'O' || wall.kind == 'V') continue;
            const Vec2 along = Direction(wall.a, wall.b), across = LeftOf(along) * 0.9f;
            for (float at = 0.1f; at < glm::length(wall.b - wall.a); at += 0.1f) {
                const Vec2 place = wall.a + along * at;
                // Every 10 cm along the wall a line is drawn from 0.9 on one side to 0.9 on the
                // other. It must be stopped, unless there is no mesh within 0.3 of its start and
                // nobody could stand there.
                const Vec3 from = OnGround(place - across, FloorHeight), to = OnGround(place + across, FloorHeight);
                Vec3 hit;
                EXPECT_TRUE(!Navigation::Nearest(from, 0.3f) || Navigation::Ray(from, to, hit))
                    << shop.name << ": one walks through the wall at " << place.x << ", " << place.y;
            }
        }
    }
}

TEST_F(CityNavigation, NobodyWalksBeneathStairsOrThroughColumns) {
    for (const House &house : TheCity().houses)
        for (const HouseStep &step : house.steps)
            if (step.bottom < GroundHeight && step.top > GroundHeight + 0.5f)
                EXPECT_FALSE(Navigation::Nearest(OnGround(step.area.centre, GroundHeight), 0.1f)) << house.number;
    for (const PlacedThing &thing : TheCity().things)
        if (thing.thing == Thing::Canopy)
            for (const SolidPart &part : SolidPartsOf(thing))
                EXPECT_EQ(static_cast<bool>(Navigation::Nearest(OnGround(part.area.centre, thing.position.y), 0.1f)),
                    part.bottom > thing.position.y + 1);
}

TEST_F(CityNavigation, WhoRunsAlongTheShopsSlipsByWhatStandsThere) {
    constexpr Vec2 Middle{90, 600};
    constexpr float Around = 90, Radius = 0.3f, Speed = 5; // metres, metres a second
    BuildSurroundings(Scenes::Main(), OnGround(Middle, GroundHeight), Around);
    PassFrame();
    int passed = 0;
    for (const PlacedThing &thing : TheCity().things) {
        const Vec2 place = FromAbove(thing.position), in = Direction({0, 0}, thing.wall), along = LeftOf(in);
        // Things nearer than 10 to the edge of what is built are left out, so that the whole run
        // has its surroundings. A zero direction means that there is no wall to run along.
        if (glm::distance(place, Middle) > Around - 10 || in == Vec2(0, 0)) continue;
        const auto free = [&](const PlacedThing &other) {
            return &other == &thing || glm::distance(FromAbove(other.position), place) > 4;
        };
        // With another thing within 4 metres, one could not tell which of them stopped the runner.
        if (!std::ranges::all_of(TheCity().things, free)) continue;
        for (const float way : {1.0f, -1.0f})
            for (const float away : {0.05f, 0.35f}) { // from the wall to his shoulder
                // He starts 2.5 before the thing. With his radius of 0.3, his middle runs 0.35 or
                // 0.65 from the wall.
                const Vec2 from = place + thing.wall - in * (Radius + away) - along * (way * 2.5f);
                SceneObject &runner = SceneObject::New("runner");
                runner.SetPosition(OnGround(from, GroundHeight + 1));
                WalkerCapsule &body = runner.Add<WalkerCapsule>([&](WalkerCapsule &capsule) {
                    capsule.SetHeight(1.9f);
                    capsule.SetRadius(Radius);
                    capsule.SetSkin(0.05f);
                });
                // A hundred steps of 0.1 make 10 metres, so an unhindered runner ends 7.5 past the
                // thing, and more than 1.5 is enough. The small drop in each step keeps him on the
                // ground.
                for (float time = 0; time < 2; time += 0.02f)
                    body.Move(OnGround(along * (way * Speed * 0.02f), -0.05f));
                const float far = way * glm::dot(FromAbove(runner.Position()) - place, along);
                EXPECT_GT(far, 1.5f) << "thing " << static_cast<int>(thing.thing) << " at " << place.x << ", "
                                     << place.y;
                passed++;
                runner.Destroy();
            }
    }
    // Each thing gives four runs, so at least six must pass the filters, or the test would succeed
    // by testing almost nothing.
    EXPECT_GT(passed, 20);
}

TEST_F(CityNavigation, LockedDoorsCloseTheWayIn) {
    for (std::size_t business : {2u, 5u}) { // one with plain doors, one whose doors lead to another place
        const OpenBuilding &shop = TheCity().openBuildings[business];
        const Vec3 inside = shop.spots[0].spot.position - Up;
        BuildSurroundings(Scenes::Main(), shop.area.At(0, 0).x * Right + shop.area.centre.y * Forward, 80);
        PassFrame();
        std::vector<game::Door *> doors = Scenes::Main().All<game::Door>();
        std::erase_if(
            doors, [&](game::Door *door) { return !shop.area.Grown(1).Contains(FromAbove(door->Position())); });
        ASSERT_GE(doors.size(), shop.doors.size());
        // Asked before locking, since a way that was never open would make the check after it
        // worthless.
        EXPECT_TRUE(Leads(Street(), inside));
        for (game::Door *door : doors)
            if (!door->HaveTeleport() || door->HaveInterior()) door->LockDoor(); // ways out are never locked
        EXPECT_FALSE(Leads(Street(), inside)) << shop.name;
        // Where the plan has entries, the ways out stay unlocked and people inside can still
        // leave. Plain doors serve both directions, so locking them shuts people in as well.
        EXPECT_EQ(Leads(inside, Street()), !shop.plan->entries.empty()) << shop.name;
        for (game::Door *door : doors)
            door->UnlockDoor();
        EXPECT_TRUE(Leads(Street(), inside)) << shop.name;
    }
}
