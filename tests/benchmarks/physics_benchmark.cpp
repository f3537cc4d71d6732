/*
 * Measures physics and navigation under loads with known numbers. A heap of a thousand boxes is
 * simulated through the engine and again in bare Bullet, which gives the engine's own share of the
 * cost. A piece of city then times driving and parked cars, the walker, rays and walls that are
 * switched. Last, a navigation mesh is built over a large grid with a thousand blocks, and paths
 * and walkers are timed on it. The figures are means over a number of steps, taken after the scene
 * has been set up.
 */
#include "benchmarks/benchmark.h"

#include "engine/app.h"
#include "engine/jobs.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/scene.h"
#include "engine/time.h"

#include <btBulletDynamicsCommon.h>

using namespace engine;

static SceneObject &NewBox(Vec3 at, Vec3 size, Quat turn = NoRotation) {
    SceneObject &object = SceneObject::New("box");
    object.SetPose(at, turn);
    object.Add<BoxCollider>([&](BoxCollider &box) { box.SetSize(size); });
    return object;
}

// Gives the mean in milliseconds, so one slow step is spread over the others; callers that want
// microseconds multiply by 1000.
static double Measure(int steps, const std::function<void()> &step) {
    const double before = Worked();
    for (int i = 0; i < steps; i++)
        step();
    return (Worked() - before) / steps;
}

/// Where the thousand boxes start: ten layers of a loose heap.
static Vec3 HeapPlace(int i) {
    // Box 257 is in layer 2, row 5, column 7 and starts at (8.6, 3.6, 6). Unit boxes keep gaps of
    // 0.2 sideways and 0.3 upwards, so none touch at the start.
    const int layer = i / 100, row = i % 100 / 10, column = i % 10;
    return {static_cast<float>(column) * 1.2f + 0.1f * static_cast<float>(layer % 3),
        1 + static_cast<float>(layer) * 1.3f, static_cast<float>(row) * 1.2f};
}

BENCHMARK("physics: a thousand bodies") {
    constexpr int steps = 300;
    double ours = 0, bare = 0;
    {
        // The block ends this world before the bare one is made, so the two never run side by
        // side.
        EmptyWorld world;
        NewBox({0, -0.5f, 0}, {200, 1, 200});
        std::vector<Body *> bodies;
        for (int i = 0; i < 1000; i++)
            bodies.push_back(&NewBox(HeapPlace(i), One).Add<Body>());
        ours = Measure(steps, phase::SimulatePhysics);
        float sum = 0;
        for (Body *body : bodies)
            sum += body->Position().y;
        Report("the heap's mean height", sum / 1000, "m");
    }
    {
        btDefaultCollisionConfiguration configuration;
        btCollisionDispatcher dispatcher(&configuration);
        btDbvtBroadphase broadphase;
        btSequentialImpulseConstraintSolver solver;
        btDiscreteDynamicsWorld world(&dispatcher, &broadphase, &solver, &configuration);
        // Bullet then renews the bounds of active bodies only, and sleeping ones cost less.
        world.setForceUpdateAllAabbs(false);
        // Bullet takes half extents: this is the same floor of 200 by 1 by 200 and the same unit
        // box as above.
        btBoxShape floor(btVector3(100, 0.5f, 100)), box(btVector3(0.5f, 0.5f, 0.5f));
        std::vector<std::unique_ptr<btRigidBody>> bodies;
        auto add = [&](float mass, btCollisionShape &form, Vec3 at) {
            btVector3 inertia(0, 0, 0);
            // Mass 0 makes a body static in Bullet, and it needs no inertia.
            if (mass > 0) form.calculateLocalInertia(mass, inertia);
            bodies.push_back(std::make_unique<btRigidBody>(mass, nullptr, &form, inertia));
            btRigidBody &body = *bodies.back();
            body.setWorldTransform(btTransform(btQuaternion::getIdentity(), btVector3(at.x, at.y, at.z)));
            body.setSleepingThresholds(0.05f, 0.05f);
            body.setFriction(0.77f); // multiplied with the other's: 0.6
            world.addRigidBody(&body);
        };
        add(0, floor, {0, -0.5f, 0});
        for (int i = 0; i < 1000; i++)
            add(1, box, HeapPlace(i));
        // With no substeps allowed, Bullet makes exactly one step of the length given instead of
        // dividing the time into its own fixed steps.
        bare = Measure(steps, [&] { world.stepSimulation(0.02f, 0); });
        float sum = 0;
        // Body 0 is the floor and stays out of the mean. The height can be compared with the
        // engine's, to see that both heaps settled alike.
        for (std::size_t i = 1; i < bodies.size(); i++)
            sum += bodies[i]->getWorldTransform().getOrigin().y();
        Report("the same in the bare library", sum / 1000, "m");
        // The bodies were declared after the world and are destroyed before it, so they must leave
        // it first or it would hold dangling pointers.
        for (auto &body : bodies)
            world.removeRigidBody(body.get());
    }
    Report("a step", ours, "ms");
    Report("a step of the bare library", bare, "ms");
    // 3 ms against 2 ms gives 50 %.
    Report("more than the bare library", (ours / bare - 1) * 100, "%");
}

class Counter : public Component {
public:
    int count = 0;

private:
    void OnTriggerStay(Collider &) override { count++; }
};

BENCHMARK("physics: a piece of city") {
    EmptyWorld world;
    Random random(1);
    auto number = [&](float low, float high) { return random.Real(low, high); };
    // Sixteen tiles with centres from -300 to 300 cover -400 to 400 both ways, the range in which
    // the walls are strewn; their top lies at height 0.
    for (int i = -2; i < 2; i++)
        for (int k = -2; k < 2; k++)
            NewBox({i * 200 + 100, -0.5f, k * 200 + 100}, {200, 1, 200}).SetLayer(3);
    std::vector<SceneObject *> walls;
    for (int i = 0; i < 2000; i++) {
        walls.push_back(&NewBox({number(-400, 400), 1.5f, number(-400, 400)}, {number(0.3f, 3), 3, number(0.3f, 3)},
            FromAngles(0, number(0, 360), 0)));
    }
    for (int i = 0; i < 100; i++) {
        SceneObject &zone = NewBox({number(-100, 100), 1, number(-100, 100)}, One * 4.0f);
        zone.SetLayer(5);
        zone.Get<BoxCollider>()->SetTrigger(true);
        zone.Add<Counter>();
    }
    // The zones reach from -1 to 3 in height and so cut into the ground; without this each would
    // also meet the tiles under it.
    Physics::SetLayersMeet(3, 5, false);
    std::vector<Body *> cars;
    for (int i = 0; i < 45; i++) {
        SceneObject &car = SceneObject::New("car");
        // The car's box begins at 4.6 + 0.65 - 0.55 = 4.7, above the walls' top at 3, so no car
        // starts inside a wall.
        car.SetPose({number(-100, 100), 4.6f, number(-100, 100)}, FromAngles(0, number(0, 360), 0));
        car.Add<BoxCollider>([](BoxCollider &box) { box.Set({0, 0.65f, 0}, {1.8f, 1.1f, 4.2f}); });
        Body &body = car.Add<Body>([](Body &one) { one.SetMass(1500); });
        for (Vec3 place : {Vec3(-0.8f, 0, 1.3f), Vec3(0.8f, 0, 1.3f), Vec3(-0.8f, 0, -1.3f), Vec3(0.8f, 0, -1.3f)}) {
            car.AddChild("wheel", place).Add<Wheel>([&](Wheel &wheel) {
                wheel.motorTorque = 300;
                // Only the front pair steers, while all four wheels drive.
                wheel.steerAngle = place.z > 0 ? 10 : 0;
            });
        }
        cars.push_back(&body);
    }
    SceneObject &person = SceneObject::New("walker");
    person.SetPosition({0, 1, 0});
    auto &capsule = person.Add<WalkerCapsule>();
    // These steps are not timed: the cars first fall to the ground and get going.
    for (int i = 0; i < 100; i++)
        phase::SimulatePhysics();
    Report("a step with 45 cars that drive", Measure(300, phase::SimulatePhysics), "ms");
    for (Body *car : cars)
        for (Wheel *wheel : car->Object().AllBelow<Wheel>()) {
            wheel->motorTorque = 0;
            wheel->brakeTorque = 999999;
        }
    // Time to brake and come to rest before the parked cars are timed; the count of awake bodies
    // shows how many did not fall asleep.
    for (int i = 0; i < 500; i++)
        phase::SimulatePhysics();
    Report("a step with 45 parked cars", Measure(300, phase::SimulatePhysics), "ms");
    Report("bodies awake", Physics::AwakeBodies(), "");
    Report("a move of the walker", Measure(1000, [&] { capsule.Move({0.05f, -0.1f, 0.03f}); }) * 1000, "µs");
    Report("a ray of 50 m",
        Measure(10000,
            [&] {
                Physics::Ray({number(-100, 100), 1, number(-100, 100)}, {number(-1, 1), 0, number(-1, 1)}, 50);
            }) *
            1000,
        "µs");
    bool on = true;
    Report("500 walls switched, and a step",
        Measure(20,
            [&] {
                // Each call turns 500 walls off or on. After an even number of calls, 20 here,
                // they stand again.
                on = !on;
                for (std::size_t i = 0; i < 500; i++)
                    walls[i]->SetActive(on);
                phase::SimulatePhysics();
            }),
        "ms");
}

BENCHMARK("navigation: a city of 1.6 km") {
    EmptyWorld world;
    Random random(2);
    NavSource source;
    NavSource::Surface ground;
    constexpr int cells = 160;
    for (int x = 0; x <= cells; x++)
        for (int z = 0; z <= cells; z++)
            ground.vertices.emplace_back(x * 10 - 800, 3, z * 10 - 800);
    for (std::uint32_t x = 0; x < cells; x++)
        for (std::uint32_t z = 0; z < cells; z++) {
            // The corners of a cell, with 161 vertices to a row: cell (1, 2) has a = 163, b = 164,
            // c = 325, d = 324. Both triangles share the edge from a to c and wind the same way.
            const std::uint32_t a = x * (cells + 1) + z, b = a + 1, c = a + cells + 2, d = a + cells + 1;
            ground.triangles.insert(ground.triangles.end(), {a, b, c, a, c, d});
        }
    source.surfaces.push_back(ground);
    for (int i = 0; i < 1000; i++) {
        // Blocks stand on a grid of 50 m. Even the widest, 32 m, shifted 5 m towards each other,
        // leave 8 m between them in x; in z it is at least 18 m.
        const Vec2 at(i % 32 * 50 - 775 + random.Real(-5.0f, 5.0f), i / 32 * 50 - 775),
            half(random.Real(6.0f, 16.0f), random.Real(6.0f, 16.0f));
        source.regions.push_back(
            {{at - half, {at.x + half.x, at.y - half.y}, at + half, {at.x - half.x, at.y + half.y}}, 0, 10, -1});
    }
    Report("to build",
        Measure(1,
            [&] {
                // Waiting inside the call makes sure that the paths below are sought on a finished
                // mesh.
                Navigation::Build(source);
                Jobs::WaitForAll();
            }),
        "ms");
    App::RunFrame(0.01f);
    NavPath path;
    Report("a path across town",
        Measure(100,
            [&] {
                // From corner to corner, 5 m inside the edge. Blocks reach no further than 775 +
                // 16 = 791 in z, so both ends are on free ground.
                Navigation::FindPath({-795, 3, -795}, {795, 3, 795}, path);
            }),
        "ms");
    std::vector<NavAgent *> agents;
    for (int i = 0; i < 60; i++) {
        SceneObject &person = SceneObject::New("person");
        person.SetPosition({random.Real(-40.0f, 40.0f), 3, random.Real(-40.0f, 40.0f)});
        agents.push_back(&person.Add<NavAgent>());
        agents.back()->SetDestination({random.Real(-200.0f, 200.0f), 3, random.Real(-200.0f, 200.0f)});
    }
    Report("a frame of 60 walkers", Measure(300, [] { phase::UpdateNavigation(1.0f / 30); }), "ms");
    Navigation::Clear();
}
