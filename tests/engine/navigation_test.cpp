/*
 * A small street is built into a navigation mesh before each test, and then points, rays, paths,
 * links, obstacles, agents and patches are tried on it. Queries are answered at once, while
 * changes to the mesh need finished jobs and some passed frames, so the tests call Pass between a
 * change and its check. The positions expected follow from the plan's measures with some
 * tolerance, since the mesh keeps a walker's radius from walls.
 */
#include "support/world.h"

#include "engine/jobs.h"
#include "engine/navigation.h"

#include <fstream>

namespace engine {

/// A street of 60 × 60 m with a long wall that has one gap, a pavement along one side, a pool, and a cellar 12 m below.
class NavigationTest : public World {
protected:
    static constexpr int Street = 0, Pavement = 3, Cellar = 8;

    NavigationTest() { Build(); }
    // The navigation is shared by the whole process, so the mesh must not stay for the next test.
    ~NavigationTest() override { Navigation::Clear(); }

    // The y of low and high is the world's z. Both triangles share the diagonal from corner 0 to 2
    // and are wound so that their normals point up.
    static void AddFloor(NavSource &source, Vec2 low, Vec2 high, float height, int area) {
        NavSource::Surface floor;
        floor.vertices = {
            {low.x, height, low.y}, {low.x, height, high.y}, {high.x, height, high.y}, {high.x, height, low.y}};
        floor.triangles = {0, 1, 2, 0, 2, 3};
        floor.area = area;
        source.surfaces.push_back(floor);
    }
    static NavSource Plan() {
        NavSource source;
        AddFloor(source, {-30, -30}, {30, 30}, 3, Street);
        AddFloor(source, {-10, -5}, {10, 5}, -9, Cellar);
        // A region is an outline in x and z with a lowest and a highest height. From 2 to 5 it
        // takes in the street at 3 but not the cellar at -9. Area -1 cuts the ground out instead
        // of marking it.
        source.regions.push_back({{{-30, 20}, {30, 20}, {30, 30}, {-30, 30}}, 2, 5, Pavement});
        source.regions.push_back(
            {{{-30, -0.5f}, {20, -0.5f}, {20, 0.5f}, {-30, 0.5f}}, 2, 5, -1}); // the wall; its gap lies at x > 20
        return source;
    }
    // The jobs must end first, and a frame then takes the mesh into use. A failed assertion leaves
    // only this function, not the test that called it.
    static void Build(const NavSource &source = Plan()) {
        Navigation::Build(source);
        Jobs::WaitForAll();
        PassFrame(0.001f);
        ASSERT_TRUE(Navigation::IsReady());
    }
    NavAgent &NewAgent(Vec3 at) {
        SceneObject &person = SceneObject::New("person");
        // The place is set before the agent is added, so that it starts on the mesh there.
        person.SetPosition(at);
        return person.Add<NavAgent>();
    }
    static bool CanWalk(Vec3 from, Vec3 to, AreaMask areas = AllAreas) {
        NavPath path;
        // FindPath also returns true for a path that ends short of its goal, so the state has to
        // be checked as well.
        return Navigation::FindPath(from, to, path, areas) && path.state == NavPath::State::Complete;
    }
};

TEST_F(NavigationTest, PointsEdgesAndRays) {
    const NavPoint above = Navigation::Nearest({5, 4, 10}, 3);
    ASSERT_TRUE(above);
    EXPECT_NEAR(above.position.y, 3, 0.15f);
    EXPECT_EQ(above.area, Street);
    EXPECT_EQ(Navigation::Nearest({5, 3, 25}, 1).Mask(), AreaBit(Pavement));
    // The floor is 4 m below this point and out of reach of 3 m. In the next lines the pavement
    // begins 10 m away, so a radius of 3 misses it and one of 20 finds its border at z = 20.
    EXPECT_FALSE(Navigation::Nearest({5, 7, 10}, 3));
    EXPECT_FALSE(Navigation::Nearest({5, 3, 10}, 3, AreaBit(Pavement)));
    EXPECT_NEAR(Navigation::Nearest({5, 3, 10}, 20, AreaBit(Pavement)).position.z, 20, 0.5f);
    EXPECT_EQ(Navigation::Nearest({0, -8, 0}, 3).area, Cellar);

    const NavPoint edge = Navigation::NearestEdge({0, 3, 5});
    ASSERT_TRUE(edge);
    EXPECT_NEAR(edge.position.z, 0.5f + 0.4f, 0.3f); // a walker's radius before the wall
    EXPECT_NEAR(edge.position.x, 0, 0.5f);

    Vec3 hit;
    // True means that something stopped the ray. When nothing does, hit is the end of the ray.
    EXPECT_FALSE(Navigation::Ray({0, 3, 5}, {10, 3, 15}, hit));
    EXPECT_LT(Distance(hit, {10, 3, 15}), 0.2f);
    EXPECT_TRUE(Navigation::Ray({0, 3, 5}, {0, 3, -10}, hit));
    EXPECT_NEAR(hit.z, 0.9f, 0.3f);
    // The ground goes on here, but the mask allows only the street, so the pavement's border at z
    // = 20 stops the ray.
    EXPECT_TRUE(Navigation::Ray({0, 3, 15}, {0, 3, 25}, hit, AreaBit(Street)));
}

TEST_F(NavigationTest, PathsGoRoundCostAndEndWhereTheyMust) {
    NavPath path;
    ASSERT_TRUE(Navigation::FindPath({0, 3, 5}, {0, 3, -5}, path));
    EXPECT_EQ(path.state, NavPath::State::Complete);
    // Two equal legs round the end of the wall: 20.5 m along and 4.5 m across make about 21 m
    // each, 42 m together.
    EXPECT_NEAR(path.Length(), 2 * std::hypot(20.5f, 4.5f), 2.5f);
    path.corners.back() = Zero; // theirs who asked
    ASSERT_TRUE(Navigation::FindPath({0, 3, 5}, {0, -9, 0}, path));
    EXPECT_EQ(path.state, NavPath::State::Partial); // the cellar has no stairs
    EXPECT_GT(path.corners.back().y, 2);
    // The goal lies 60 m beyond the floor. The path still holds the last result, which has to be
    // emptied.
    EXPECT_FALSE(Navigation::FindPath({0, 3, 5}, {90, 3, 0}, path));
    EXPECT_EQ(path.state, NavPath::State::Invalid);
    EXPECT_TRUE(path.corners.empty());

    // Along the pavement when the street is dear
    AreaCosts costs = EvenCosts;
    auto furthest = [&] {
        float z = 0;
        for (Vec3 corner : path.corners)
            z = std::max(z, corner.z);
        return z;
    };
    ASSERT_TRUE(Navigation::FindPath({-28, 3, 18}, {28, 3, 18}, path, AllAreas, costs));
    EXPECT_LT(furthest(), 18.5f);
    // Straight on is 56 m of street, at 3 a cost of 168. Over the pavement it is twice 2 m of
    // street and 56 m of pavement, about 68 if that counts 1.
    costs[Street] = 3;
    ASSERT_TRUE(Navigation::FindPath({-28, 3, 18}, {28, 3, 18}, path, AllAreas, costs));
    EXPECT_GT(furthest(), 19.5f);
}

TEST_F(NavigationTest, LinksJoinOpenAndCloseAndRememberIt) {
    const Vec3 street(0, 3, 10), cellar(0, -9, 0);
    SceneObject &stairs = SceneObject::New("stairs");
    NavLink &link = stairs.Add<NavLink>([&](NavLink &one) {
        one.from = street;
        one.to = cellar;
    });
    Pass(0.5f);
    EXPECT_TRUE(CanWalk({5, 3, 15}, cellar));
    EXPECT_TRUE(CanWalk(cellar, {5, 3, 15}));
    // Opening and closing work at once, without a frame between. Adding a link or switching its
    // object back on takes some time, hence the half seconds.
    link.SetOpen(false);
    EXPECT_FALSE(CanWalk({5, 3, 15}, cellar));

    // Something parks near by: the tile is made anew, the door stays closed.
    SceneObject &car = SceneObject::New("car");
    car.SetPosition({4, 3, 10});
    car.Add<NavObstacle>([](NavObstacle &one) { one.stillSeconds = 0; });
    Pass(0.5f);
    // The hole shows that the tile was really rebuilt before the closed link is tried again.
    EXPECT_FALSE(Navigation::Nearest({4, 3, 10}, 0.4f));
    EXPECT_FALSE(CanWalk({5, 3, 15}, cellar));
    link.SetOpen(true);
    EXPECT_TRUE(CanWalk({5, 3, 15}, cellar));
    stairs.SetActive(false);
    EXPECT_FALSE(CanWalk({5, 3, 15}, cellar));
    stairs.SetActive(true);
    Pass(0.5f);
    EXPECT_TRUE(CanWalk({5, 3, 15}, cellar));
    Build(); // a new mesh keeps the links
    Pass(0.5f);
    EXPECT_TRUE(CanWalk({5, 3, 15}, cellar));
}

TEST_F(NavigationTest, ObstaclesCutOnceTheyStandStill) {
    std::vector<SceneObject *> cars;
    for (int i = 0; i < 100; i++) { // more than the library takes at once
        SceneObject &car = SceneObject::New("car");
        // Ten columns 5 m apart and ten rows 2.7 m apart. The cars are turned, so 3 m lie along x
        // and 1.2 m along z, which leaves walkable ground between the rows. Their centres are 0.5
        // m above the floor.
        car.SetPose({-27 + 5 * static_cast<float>(i % 10), 3.5f, -28 + 2.7f * static_cast<float>(i / 10)},
            FromAngles(0, 90, 0));
        car.Add<NavObstacle>([](NavObstacle &one) { one.size = {1.2f, 1.5f, 3}; });
        cars.push_back(&car);
    }
    auto cut = [&] {
        return std::count_if(cars.begin(), cars.end(),
            [](SceneObject *car) { return !Navigation::Nearest(car->Position() - Up * 0.5f, 0.5f); });
    };
    // Half a second is too short to count as standing still, so nothing is cut yet.
    Pass(0.5f);
    EXPECT_EQ(cut(), 0);
    Pass(5);
    EXPECT_EQ(cut(), 100);
    // Turned right: long along x
    const Vec3 car = cars[55]->Position() - Up * 0.5f;
    // 1.4 m along x is within half the length, 1.5 m. Across, the cut ends about 0.6 + 0.4 = 1 m
    // from the centre, and that of the next row begins at 1.7 m.
    EXPECT_FALSE(Navigation::Nearest(car + Vec3(1.4f, 0, 0), 0.2f));
    EXPECT_TRUE(Navigation::Nearest(car + Vec3(0, 0, 1.4f), 0.2f));
    for (SceneObject *one : cars)
        one->SetPosition(one->Position() + Vec3(0, 0, 100));
    Pass(5);
    for (SceneObject *one : cars)
        one->SetPosition(one->Position() - Vec3(0, 0, 100));
    // One frame after their return nothing is cut: the old holes closed while the cars were away,
    // and new ones need them to stand still again.
    PassFrame();
    EXPECT_EQ(cut(), 0);
    Pass(5);
    EXPECT_EQ(cut(), 100);
    for (SceneObject *one : cars)
        one->Destroy();
    Pass(3);
    // The position was copied before, so it can be used though the objects are gone.
    EXPECT_TRUE(Navigation::Nearest(car, 0.2f));
}

TEST_F(NavigationTest, AgentsWalkToTheirDestination) {
    NavAgent &agent = NewAgent({0, 3, 5});
    ASSERT_TRUE(agent.IsOnMesh());
    ASSERT_TRUE(agent.SetDestination({0, 3, -5}));
    EXPECT_NEAR(agent.RemainingDistance(), 42, 2.5f);
    // At 3.5 m/s the way of 42 m takes 12 s. Five seconds bring the agent about 17 m along, still
    // before the wall, and 5 + 12 s are enough to arrive.
    Pass(5);
    EXPECT_GT(agent.Position().x, 10);
    EXPECT_NEAR(Length(agent.Velocity()), 3.5f, 0.1f);
    EXPECT_LT(Angle(agent.ForwardAxis(), agent.Velocity()), 10);
    // Stopping keeps the destination: the agent walks on when released, without being told again.
    agent.stopped = true;
    Pass(1);
    EXPECT_EQ(agent.Velocity(), Zero);
    agent.stopped = false;
    Pass(12);
    EXPECT_LT(Distance(agent.Position(), {0, 3, -5}), 0.3f);
    EXPECT_FALSE(agent.HasPath());
    EXPECT_EQ(agent.RemainingDistance(), 0);

    EXPECT_TRUE(agent.Warp({-20, 3, 10}));
    EXPECT_LT(Distance(agent.Position(), {-20, 3, 10}), 0.2f);
    EXPECT_FALSE(agent.Warp({-80, 3, 10}));
    // Moving the object itself takes the agent off the mesh or back onto it at once. Warp moves it
    // only to places on the mesh and otherwise returns false.
    agent.Object().SetPosition({0, 50, 0});
    EXPECT_FALSE(agent.IsOnMesh());
    EXPECT_FALSE(agent.SetDestination({0, 3, -5}));
    agent.Object().SetPosition({0, 3, 5});
    EXPECT_TRUE(agent.IsOnMesh());
    agent.SetEnabled(false);
    EXPECT_FALSE(agent.IsOnMesh());
    EXPECT_EQ(agent.RemainingDistance(), 0);

    // Only read: the object is moved by its own body, and the agent waits for it.
    NavAgent &guide = NewAgent({-20, 3, 10});
    guide.movesObject = false;
    guide.SetDestination({20, 3, 10});
    Pass(3);
    EXPECT_EQ(guide.Position(), Vec3(-20, 3, 10));
    EXPECT_LT(guide.NextPosition().x, -18.5f);
    // NextPosition runs a little ahead of the object and goes on only as the object follows, so it
    // is written back each frame.
    for (int i = 0; i < 60; i++) {
        guide.Object().SetPosition(guide.NextPosition());
        PassFrame();
    }
    EXPECT_GT(guide.Position().x, -14);
}

/// Obstacles leave slivers of the mesh where its tiles meet, 16 m apart.
TEST_F(NavigationTest, AgentsAreNotCaughtBetweenTiles) {
    // Counted from the floor's edge, -30 + 2 × 16 = 2.
    constexpr float Border = 2; // z
    NavObstacle &car = SceneObject::New("car").Add<NavObstacle>([](NavObstacle &one) {
        one.size = {2.1f, 2, 4.9f};
        one.cuts = true;
    });
    const auto expectArrival = [this](Vec3 from, Vec3 goal, int which) {
        // A new agent for each walk, so that no path or speed is left from the last. Ten metres
        // take about 3 s at 3.5 m/s, which leaves as much again for the way round the car.
        NavAgent &agent = NewAgent(from);
        agent.SetDestination(goal);
        Pass(6);
        EXPECT_LT(Distance(agent.Position(), goal), 0.3f) << which << ", " << from.x;
        agent.Object().Destroy();
    };
    // 24 poses, each 0.1 m further and turned by another 15°, go through a full circle. Each is
    // passed from both sides, as a sliver may catch only one direction.
    for (int i = 0; i < 24; ++i) {
        car.Object().SetPose(
            {0.1f * static_cast<float>(i), 3, Border + 3}, FromAngles(0, 15.0f * static_cast<float>(i), 0));
        Pass(1);
        for (const float side : {-1.0f, 1.0f})
            expectArrival({5 * side, 3, Border}, {-5 * side, 3, Border}, i);
    }
    car.Object().SetPose({-0.433f, 3, 10.079f}, FromAngles(0, 340, 0)); // the way bends where an edge of tiles ends
    Pass(3);
    expectArrival({1.87f, 3, 9.055f}, {-3.757f, 3, 6.982f}, 24);
}

TEST_F(NavigationTest, AgentsWaitOnLinksWhenTold) {
    NavLink &link = SceneObject::New("stairs").Add<NavLink>([](NavLink &one) {
        one.from = {0, 3, 10};
        one.to = {0, -9, 0};
    });
    Pass(0.5f);
    NavAgent &agent = NewAgent({5, 3, 12});
    // The agent stops at the near end of the link until CompleteLink puts it at the far end, with
    // no frame between. Later it crosses by itself, and in the other direction.
    agent.crossesLinks = false;
    ASSERT_TRUE(agent.SetDestination({5, -9, 3}));
    Pass(4);
    ASSERT_TRUE(agent.IsOnLink());
    EXPECT_EQ(agent.Link(), &link);
    EXPECT_LT(Distance(agent.LinkEnd(), {0, -9, 0}), 0.3f);
    EXPECT_GT(agent.Position().y, 2);
    agent.CompleteLink();
    EXPECT_FALSE(agent.IsOnLink());
    EXPECT_LT(agent.Position().y, -8);
    Pass(4);
    EXPECT_LT(Distance(agent.Position(), {5, -9, 3}), 0.3f);

    agent.crossesLinks = true;
    agent.SetDestination({5, 3, 12});
    Pass(12);
    EXPECT_LT(Distance(agent.Position(), {5, 3, 12}), 0.3f);
}

TEST_F(NavigationTest, CrowdsRunThroughEachOtherWithoutTouching) {
    constexpr int rows = 4, count = 24;
    std::vector<NavAgent *> agents;
    for (int i = 0; i < count; i++) {
        // Two blocks of three columns by four rows face each other. For i = 9 side is 1, behind
        // 1.2 and z 10: it runs from x = 13.2 to -13.8. All have 27 m to go, so each block arrives
        // in the order it left.
        const float side = i % 2 ? 1.0f : -1.0f, behind = static_cast<float>(i / 2 / rows) * 1.2f,
                    z = 10 + static_cast<float>(i / 2 % rows) * 1.2f;
        agents.push_back(&NewAgent({side * (12 + behind), 3, z}));
        agents.back()->speed = 4;
        agents.back()->SetDestination({side * (behind - 15), 3, z}); // the first run furthest
    }
    // Any start above the limit would do. Every pair is measured in every frame, since a touch may
    // last only a moment; two bodies meet at 2 × 0.28 = 0.56 m.
    float nearest = 9;
    for (int frame = 0; frame < 450; frame++) {
        PassFrame();
        for (std::size_t i = 0; i < agents.size(); i++)
            for (std::size_t k = i + 1; k < agents.size(); k++)
                nearest = std::min(nearest, Distance(agents[i]->Position(), agents[k]->Position()));
    }
    EXPECT_GT(nearest, 0.6f); // a body is 0.28 m wide to each side
    // The factor turns both sides to the same sign. The goals lie between -15 and -12.6, so -11
    // shows that each has crossed.
    for (int i = 0; i < count; i++)
        EXPECT_LT(agents[static_cast<std::size_t>(i)]->Position().x * (i % 2 ? 1.0f : -1.0f), -11);
}

TEST_F(NavigationTest, PatchesComeAndGo) {
    const Vec3 street(0, 3, 10), room(5, -15, 13);
    SceneObject &house = SceneObject::New("house");
    SceneObject &inside = house.AddChild("inside");
    NavPatch &patch = inside.Add<NavPatch>([](NavPatch &one) {
        AddFloor(one.source, {-12, 4}, {10, 14}, -15, Cellar); // lies on more than one tile
        // A wall from z = 4 to 12 in a room that reaches to 14. The link lands on one side and the
        // goal is on the other, so the way has to use the gap at the end.
        one.source.regions.push_back({{{-1, 4}, {1, 4}, {1, 12}, {-1, 12}}, -16, -12, -1});
    });
    house.AddChild("door").Add<NavLink>([&](NavLink &link) {
        link.from = street;
        link.to = {-5, -15, 10};
    });
    // The third turn shows that a patch can come back after it was taken away. Without it nothing
    // is within 1 m of the room and the area reads -1, while the street stays walkable throughout.
    for (bool there : {true, false, true}) {
        inside.SetActive(there);
        Jobs::WaitForAll();
        Pass(0.5f);
        EXPECT_EQ(patch.IsReady(), there);
        EXPECT_EQ(CanWalk({5, 3, 15}, room), there);
        EXPECT_EQ(Navigation::Nearest(room, 1).area, there ? Cellar : -1);
        EXPECT_TRUE(CanWalk({5, 3, 15}, street));
    }
    Build(); // a new mesh keeps them
    Jobs::WaitForAll();
    Pass(0.5f);
    EXPECT_TRUE(CanWalk({5, 3, 15}, room));
}

TEST_F(NavigationTest, MeshesAreKeptOnDisk) {
    const std::string cache = folder + "/cache";
    const char *old = std::getenv("XDG_CACHE_HOME");
    // Copied, because setenv may overwrite the text that getenv points to.
    const std::string before = old ? old : "";
    setenv("XDG_CACHE_HOME", cache.c_str(), 1);
    NavSource source = Plan();
    source.cacheKey = "town";
    auto files = [&] {
        int count = 0;
        for (const auto &file : std::filesystem::recursive_directory_iterator(cache))
            count += file.is_regular_file();
        return count;
    };
    // The first round writes the file, the second finds it and must not add another.
    for (int i = 0; i < 2; i++) {
        Build(source);
        EXPECT_TRUE(CanWalk({0, 3, 5}, {0, 3, -5}));
        EXPECT_EQ(files(), 1);
    }
    // A broken file is replaced, and another town gets its own.
    std::string path;
    for (const auto &file : std::filesystem::recursive_directory_iterator(cache))
        if (file.is_regular_file()) path = file.path();
    const auto bytes = [&] {
        std::ifstream file(path, std::ios::binary);
        return std::string(std::istreambuf_iterator<char>(file), {});
    };
    const std::string sound = bytes();
    // One bit is flipped near the start, in the middle and near the end. The bytes can equal the
    // sound ones again only if the damage was noticed and the mesh written anew.
    for (const std::size_t place : {std::size_t{8}, sound.size() / 2, sound.size() - 8}) {
        std::string damaged = sound;
        damaged[place] ^= 1;
        // The temporary stream closes at the end of this statement, so the damage is on disk
        // before Build reads it.
        std::ofstream(path, std::ios::binary) << damaged;
        Build(source);
        EXPECT_EQ(bytes(), sound) << place;
    }
    std::filesystem::resize_file(path, 100);
    Build(source);
    EXPECT_TRUE(CanWalk({0, 3, 5}, {0, 3, -5}));
    // Takes the wall out but keeps the key. The ray now passes and a second file appears, so the
    // content of the source counts, not just its name.
    source.regions.pop_back();
    Build(source);
    Vec3 hit;
    EXPECT_FALSE(Navigation::Ray({0, 3, 5}, {0, 3, -5}, hit));
    EXPECT_EQ(files(), 2);
    // A variable that was empty is removed just like one that was not set.
    if (before.empty())
        unsetenv("XDG_CACHE_HOME");
    else
        setenv("XDG_CACHE_HOME", before.c_str(), 1);
}

}
