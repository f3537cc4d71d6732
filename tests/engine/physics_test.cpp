/*
 * Builds small scenes of colliders, bodies, triggers and joints, lets time pass and compares the
 * outcome with values worked out by hand. The fixture supplies makers for the usual objects and
 * Steps, which counts in physics steps, where Pass takes seconds. What objects are told of each
 * other gathers in a TouchJournal; its Take hands the text over and empties it, so a comparison
 * covers what happened since the last one. Queries are also asked straight after a change, with no
 * step in between, and must already see it.
 */
#include "support/world.h"

#include "engine/mesh.h"
#include "engine/physics.h"
#include "engine/time.h"

namespace engine {

/// Writes down what its object is told of others, by their names: "+door", "-door", "=door" while inside.
class TouchJournal : public Component {
public:
    std::string heard;
    // Stays are counted and not named, since they come again in every step and would drown the
    // text.
    int stays = 0;
    // Take leaves this list alone, so the first entry remains the first hit however often the text
    // was taken.
    std::vector<Contact> contacts;

    std::string Take() { return std::exchange(heard, ""); }

private:
    void Note(const char *sign, Collider &other) {
        // A blank goes before every note but the first, which gives texts such as "-thing +thing"
        // that show the order as well.
        heard += (heard.empty() ? "" : " ") + (sign + other.Object().Name());
    }
    void OnTriggerEnter(Collider &other) override { Note("+", other); }
    void OnTriggerStay(Collider &) override { stays++; }
    void OnTriggerLeave(Collider &other) override { Note("-", other); }
    void OnContactBegin(const Contact &contact) override {
        contacts.push_back(contact);
        Note("hit ", *contact.other);
    }
    void OnContactEnd(Collider &other) override { Note("end ", other); }
};

class PhysicsTest : public World {
protected:
    // The position is one in the world even below a parent, because it is set after the object has
    // its parent.
    static SceneObject &NewBox(const char *name, Vec3 at, Vec3 size = One, SceneObject *parent = nullptr) {
        SceneObject &object = SceneObject::New(name, parent);
        object.SetPosition(at);
        object.Add<BoxCollider>([&](BoxCollider &box) { box.SetSize(size); });
        return object;
    }
    static Body &NewBody(const char *name, Vec3 at, Vec3 size = One) {
        Body &body = NewBox(name, at, size).Add<Body>();
        // With the drag on turning removed, a spin keeps its speed and the angles below can be
        // worked out by simple multiplication.
        body.SetAngularDrag(0);
        return body;
    }
    static SceneObject &NewZone(const char *name, Vec3 at, Vec3 size = One) {
        SceneObject &zone = NewBox(name, at, size);
        zone.Get<BoxCollider>()->SetTrigger(true);
        return zone;
    }
    // One unit high with its middle at -0.5, so its upper face lies at y = 0 and a resting box of
    // size 1 has its middle at 0.5.
    static SceneObject &Ground() { return NewBox("ground", {0, -0.5f, 0}, {200, 1, 200}); }
    static void Steps(int count) {
        for (int i = 0; i < count; i++)
            PassFrame(Time::Step);
    }
};

// Triggers

TEST_F(PhysicsTest, TriggersReportWhateverLiesInThem) {
    TouchJournal &zone = NewZone("zone", Zero, One * 4.0f).Add<TouchJournal>();
    SceneObject &thing = NewBox("thing", {1, 0, 0});
    TouchJournal &own = thing.Add<TouchJournal>();
    Steps(1);
    EXPECT_EQ(zone.Take(), "+thing"); // two things at rest
    EXPECT_EQ(own.Take(), "+zone");
    Steps(3);
    // Four steps have passed but three stays are counted: the step that reports the entry is not a
    // stay as well.
    EXPECT_EQ(zone.stays, 3);
    EXPECT_EQ(zone.Take() + own.Take(), "");

    // The cases run in this order on the same two objects, and each begins where the one before
    // ended. Moving or removing one changes what the next should hear.
    struct Case {
        const char *what;
        std::function<void()> act;
        const char *zoneHears;
        const char *thingHears;
    };
    const Case cases[] = {
        {"moved away",
            [&] {
                thing.SetPosition({9, 0, 0});
            },
            "-thing", "-zone"},
        {"moved in",
            [&] {
                thing.SetPosition({1, 0, 0});
            },
            "+thing", "+zone"},
        {"away and back within a step",
            [&] {
                // Positions are compared from step to step, so a journey that ends where it began
                // goes unnoticed.
                thing.SetPosition({9, 0, 0});
                thing.SetPosition({1, 0, 0});
            },
            "", ""},
        {"off and on within a step",
            [&] {
                // Unlike a move, switching is not judged by where it ends: the old touch is over
                // and a new one begins, and both sides hear of both.
                thing.SetActive(false);
                thing.SetActive(true);
            },
            "-thing +thing", "-zone +zone"},
        {"the inner one off", [&] { thing.SetActive(false); }, "-thing", ""},
        {"the inner one on", [&] { thing.SetActive(true); }, "+thing", "+zone"},
        {"only its collider off", [&] { thing.Get<BoxCollider>()->SetEnabled(false); }, "-thing", "-zone"},
        {"and on", [&] { thing.Get<BoxCollider>()->SetEnabled(true); }, "+thing", "+zone"},
        {"the zone off", [&] { zone.Object().SetActive(false); }, "", ""},
        {"the zone on", [&] { zone.Object().SetActive(true); }, "+thing", "+zone"},
        {"the zone off and on within a step",
            [&] {
                // A zone that goes off takes no leave, neither in its own journal nor in the
                // other's, so the new entry is all that is heard.
                zone.Object().SetActive(false);
                zone.Object().SetActive(true);
            },
            "+thing", "+zone"},
        {"the zone shrinks", [&] { zone.Get<BoxCollider>()->SetSize(One * 0.5f); }, "-thing", "-zone"},
        {"the zone grows", [&] { zone.Get<BoxCollider>()->SetSize(One * 4.0f); }, "+thing", "+zone"},
        {"layers that do not meet",
            [&] {
                // The zone is on layer 0. Forbidding the pair ends the touch as a departure would,
                // although nothing has moved. The next case allows the pair again while the thing
                // is still on layer 5.
                Physics::SetLayersMeet(0, 5, false);
                thing.SetLayer(5);
            },
            "-thing", "-zone"},
        {"the table changes", [&] { Physics::SetLayersMeet(0, 5, true); }, "+thing", "+zone"},
        {"parked",
            [&] {
                // Both go to the same far place and would overlap there, yet they must hear a
                // farewell: what is parked that far out no longer takes part.
                thing.SetPosition({9999, 0, 0});
                zone.Object().SetPosition({9999, 0, 0});
            },
            "-thing", "-zone"},
        {"brought back",
            [&] {
                thing.SetPosition(Zero);
                zone.Object().SetPosition(Zero);
            },
            "+thing", "+zone"},
        {"destroyed", [&] { thing.Destroy(); }, "-thing", ""},
    };
    // The last case destroys the object, after which the plain reference must not be used. The Ref
    // turns false instead, and the loop asks it first.
    const Ref<TouchJournal> inner = own;
    for (const Case &one : cases) {
        SCOPED_TRACE(one.what);
        one.act();
        Steps(1);
        EXPECT_EQ(zone.Take(), one.zoneHears);
        EXPECT_EQ(inner ? inner->Take() : "", one.thingHears);
    }
}

TEST_F(PhysicsTest, TriggersMeetVolumesBodiesAndTheWalker) {
    TouchJournal &zone = NewZone("zone", Zero, One * 4.0f).Add<TouchJournal>();
    SceneObject &marker = NewZone("marker", {20, 0, 0});
    marker.Add<Body>().SetKinematic(true);
    // A body of two colliders: both are reported, its listener once for each.
    Body &car = NewBody("car", {40, 0, 0});
    car.SetGravity(false);
    // It has a collider but no body of its own, so it counts as part of the car. From the car's
    // middle it spans 0.7 to 1.7: within the zone, which reaches to 2, but beyond the marker,
    // which ends at 0.5.
    NewBox("bumper", {41.2f, 0, 0}, One, &car.Object());
    TouchJournal &driver = car.Object().Add<TouchJournal>();
    SceneObject &person = SceneObject::New("walker");
    person.SetPosition({60, 0, 0});
    auto &capsule = person.Add<WalkerCapsule>();
    Steps(1);
    EXPECT_EQ(zone.Take(), "");

    marker.SetPosition(Zero);
    Steps(1);
    EXPECT_EQ(zone.Take(), "+marker");
    car.Object().SetPosition(Zero);
    Steps(1);
    EXPECT_EQ(zone.Take(), "+car +bumper");
    EXPECT_EQ(driver.Take(), "+zone +zone +marker"); // the bumper does not reach the marker
    // Coming from the right, the walker needs to get just its edge past x = 2. Even if the bumper,
    // which ends at 1.7, stops it, it is inside the zone by then.
    capsule.Move({-60, 0, 0});
    Steps(1);
    EXPECT_EQ(zone.Take(), "+walker");
    capsule.SetDetectCollisions(false);
    Steps(1);
    EXPECT_EQ(zone.Take(), "-walker");
    capsule.SetDetectCollisions(true);
    Steps(1);
    EXPECT_EQ(zone.Take(), "+walker");
}

// Bodies

TEST_F(PhysicsTest, BodiesFallRestAndWake) {
    SceneObject &ground = Ground();
    Body &box = NewBody("box", {0, 5, 0});
    // A step is 0.02 s, so 25 of them are half a second of falling.
    Steps(25);
    EXPECT_NEAR(box.Velocity().y, -9.81f * 0.5f, 0.01f);
    Pass(5);
    EXPECT_NEAR(box.Position().y, 0.5f, 0.01f);
    EXPECT_TRUE(box.IsAsleep());
    box.SetVelocity({0.5f, 0, 0}); // slow, but moving
    Pass(0.1f);
    EXPECT_GT(box.Position().x, 0.01f);
    Pass(5);
    EXPECT_TRUE(box.IsAsleep());
    // The box is asleep at this moment. Losing what it lies on has to wake it, or it would go on
    // hanging in the air.
    ground.SetActive(false);
    Pass(1);
    EXPECT_LT(box.Position().y, -1);
    // A pose written while the object is off holds when it returns. The fall before had reached
    // nearly 10 m/s, which would take it down by 0.2 in the one step, so the tolerance of 0.01
    // also shows that the old speed is gone.
    box.Object().SetActive(false);
    box.Object().SetPosition({3, 4, 5});
    box.Object().SetActive(true);
    Steps(1);
    EXPECT_NEAR(box.Position().y, 4, 0.01f);
}

TEST_F(PhysicsTest, SmallThingsStayOnTheGround) {
    // A street: long triangles at a slope, on both sides of a kerb
    auto street = std::make_shared<Mesh>();
    const auto face = [&](Vec3 a, Vec3 b, Vec3 c, Vec3 d) { street->AddQuad(a, b, c, d, {}, 0, {0, 0}, {1, 1}); };
    for (float x = -40; x < 40; x += 8) {
        // Each strip is 8 wide and rises by 0.4 over 40, followed by a kerb of 0.15 and a slight
        // fall on the other side.
        face({x, 0, -40}, {x, 0.4f, 0}, {x + 8, 0.4f, 0}, {x + 8, 0, -40});
        face({x, 0.4f, 0}, {x, 0.55f, 0}, {x + 8, 0.55f, 0}, {x + 8, 0.4f, 0});
        face({x, 0.55f, 0}, {x, 0.5f, 40}, {x + 8, 0.5f, 40}, {x + 8, 0.55f, 0});
    }
    SceneObject::New("street").Add<MeshCollider>().SetMesh(street);
    std::vector<Body *> thrown;
    for (int i = 0; i < 400; i++) {
        SceneObject &grenade = SceneObject::New("grenade");
        const auto number = static_cast<float>(i);
        grenade.SetPose({static_cast<float>(i % 20) - 10, 1.5f, static_cast<float>(i / 20) - 10},
            FromAngles(number * 37, number * 53, 0));
        grenade.SetLayer(5);
        // The capsules are 0.07 thick, while the fastest start at almost 31 m/s and cover about
        // 0.6 in a step. Checking their place just at the end of each step would let them skip the
        // surface.
        grenade.Add<CapsuleCollider>([](CapsuleCollider &capsule) {
            capsule.SetRadius(0.035f);
            capsule.SetHeight(0.1f);
        });
        thrown.push_back(&grenade.Add<Body>([](Body &body) { body.SetMass(3); }));
        thrown.back()->SetVelocity(FromAngles(number * 0.23f - 10, number * 41, 0) * Forward * (7 + number * 0.06f));
    }
    // Grenades ignore each other, so that one lying on the ground cannot hold up another that
    // would have fallen through.
    Physics::SetLayersMeet(5, 5, false);
    Pass(6);
    EXPECT_EQ(std::count_if(thrown.begin(), thrown.end(),
                  [](Body *one) {
                      // Counts those that went through. The street ends at 40, and what rolls over
                      // its edge may fall, so anything beyond 38 is left out; within that range
                      // the surface is nowhere below 0.
                      const Vec3 place = one->Position();
                      return std::abs(place.x) < 38 && std::abs(place.z) < 38 && place.y < -0.1f;
                  }),
        0);
}

TEST_F(PhysicsTest, FastCarsStopAtWalls) {
    auto wall = std::make_shared<Mesh>(); // thin, as those of houses are
    wall->AddQuad({-90, -1, 20}, {-90, 4, 20}, {90, 4, 20}, {90, -1, 20}, {}, 0, {0, 0}, {1, 1});
    SceneObject::New("wall").Add<MeshCollider>().SetMesh(wall);
    std::vector<Body *> cars;
    for (int i = 0; i < 20; i++) {
        // The starting points differ by 0.07 along the way and the speeds by 1 m/s, so the cars
        // reach the wall at different moments within a step.
        Body &car = NewBody("car", {static_cast<float>(i) * 8 - 76, 1, 0.07f * static_cast<float>(i)}, {2, 1.4f, 4.4f});
        car.SetGravity(false);
        car.SetVelocity(Forward * (34 + static_cast<float>(i)));
        cars.push_back(&car);
    }
    float farthest = 0;
    // The farthest point is taken after every step, because a car that went through and was pushed
    // back would look right at the end.
    for (int i = 0; i < 100; i++) {
        Steps(1);
        for (const Body *car : cars)
            farthest = std::max(farthest, car->Position().z);
    }
    EXPECT_LT(farthest, 18.5f) << "its nose is 2.2 m ahead of its middle";
}

TEST_F(PhysicsTest, MovesArrive) {
    Body &lift = NewBody("lift", Zero, {4, 0.2f, 4});
    lift.SetKinematic(true);
    Body &cargo = NewBody("cargo", {0, 0.6f, 0});
    Steps(20);
    for (int i = 1; i <= 100; i++) {
        // A new target for every step, 0.01 to the side and 0.03 up, which makes 0.5 and 1.5 m/s.
        // The lift must be exactly there when the step ends, and cargo resting on it should gain
        // the same 1 and 3.
        lift.MoveTo({0.01f * static_cast<float>(i), 0.03f * static_cast<float>(i), 0});
        Steps(1);
        EXPECT_FLOAT_EQ(lift.Position().y, 0.03f * static_cast<float>(i));
    }
    EXPECT_NEAR(cargo.Position().y, 3.6f, 0.05f); // it was carried
    EXPECT_NEAR(cargo.Position().x, 1, 0.1f);

    Body &free = NewBody("free", {0, 20, 0});
    free.SetVelocity({18, 0, 0});
    // A body moved by forces reaches its target too, against gravity and its own 18 m/s, which
    // alone would carry it 0.36 in the step.
    free.MoveTo({0.3f, 20.5f, 0.1f});
    free.TurnTo(FromAngles(0, 90, 0));
    Steps(1);
    EXPECT_LT(Distance(free.Position(), {0.3f, 20.5f, 0.1f}), 0.001f);
    EXPECT_LT(Angle(free.Rotation(), FromAngles(0, 90, 0)), 0.5f);
    EXPECT_NEAR(free.Velocity().x, 18, 0.1f); // its own speed is back
}

TEST_F(PhysicsTest, BodiesObeyTheirSettings) {
    Body &slow = NewBody("slow", {0, 10, 0});
    slow.SetGravity(false);
    slow.SetDrag(1);
    slow.SetVelocity({10, 0, 0});
    Steps(50);
    // Each step takes drag times 0.02 from the speed, so a factor of 0.98 remains; after 50 steps
    // that leaves about 3.64 of the 10.
    EXPECT_NEAR(slow.Velocity().x, 10 * std::pow(0.98f, 50.0f), 0.05f);
    // The same sum gives 1 - 100 * 0.02 = -1 here, which would throw the body back and forth. It
    // has to be held at zero, and the speed must be exactly that.
    slow.SetDrag(100); // holds it
    Steps(2);
    EXPECT_EQ(slow.Velocity(), Zero);

    // Turned by 90 degrees, its own z axis is the world's x: only that one is frozen.
    Body &bike = NewBody("bike", {0, 50, 0}, {0.5f, 1, 2});
    bike.SetGravity(false);
    bike.Object().SetRotation(FromAngles(0, 90, 0));
    bike.FreezeRotation(false, false, true);
    bike.SetAngularVelocity({90, 0, 0});
    Steps(10);
    EXPECT_LT(Angle(bike.Rotation(), FromAngles(0, 90, 0)), 0.1f);
    // Turning about the upright axis is still free: 90 degrees a second for one second, on top of
    // the 90 it began with, gives 180.
    bike.SetAngularVelocity({0, 90, 0});
    Steps(50);
    EXPECT_NEAR(YawOf(bike.Rotation()), 180, 1);

    Body &top = NewBody("top", {0, 90, 0});
    top.SetGravity(false);
    // The centre of mass starts at z = 1, one ahead of the object. Half a turn about it takes the
    // object from one behind to one ahead, that is to z = 2.
    top.SetCentreOfMass({0, 0, 1});
    top.SetAngularVelocity({0, 180, 0});
    Steps(50);
    EXPECT_LT(Distance(top.Position(), {0, 90, 2}), 0.1f); // it went round its centre of mass
    EXPECT_EQ(top.CentreOfMass(), Vec3(0, 0, 1));
    // A force of 50 over one step of 0.02 s adds 1 m/s at a mass of 1. Were it kept for the
    // following steps, the speed would go on growing.
    top.AddForce({0, 50, 0});
    Steps(1);
    EXPECT_NEAR(top.Velocity().y, 1, 0.01f); // for one step only
    Steps(5);
    EXPECT_NEAR(top.Velocity().y, 1, 0.01f);
}

TEST_F(PhysicsTest, BodiesBelowBodiesStandOnTheirOwnUnlessNothingPushesThem) {
    Body &hips = NewBody("hips", {0, 10, 0}, One * 0.3f);
    Body &head = NewBox("head", {0, 10.6f, 0}, One * 0.3f, &hips.Object()).Add<Body>();
    Body &rider = NewBox("rider", {0, 9.4f, 0}, One * 0.3f, &hips.Object()).Add<Body>();
    // Without gravity nothing moves the head, so it must keep its place in the world while its
    // parent falls. The kinematic rider, in contrast, goes down with the parent.
    head.SetGravity(false);
    rider.SetKinematic(true);
    Steps(50);
    EXPECT_LT(hips.Position().y, 6);
    EXPECT_NEAR(head.Position().y, 10.6f, 1e-4f);
    EXPECT_NEAR(rider.Position().y, hips.Position().y - 0.6f, 1e-4f);
    // The collider has to follow as well as the object, so a ray at the rider's new height must
    // hit it.
    EXPECT_EQ(Physics::Ray(rider.Position() + Right * 5.0f, -Right, 10).collider, rider.Get<BoxCollider>());
    hips.Object().SetPosition({5, 10, 0}); // a written pose takes along what lies below
    EXPECT_NEAR(head.Position().x, 5, 1e-4f);
}

TEST_F(PhysicsTest, LayersAndPairsPassThroughEachOther) {
    SceneObject &ground = Ground();
    Body &ghost = NewBody("ghost", {0, 0.5f, 0});
    Pass(1);
    EXPECT_NEAR(ghost.Position().y, 0.5f, 0.01f);
    // Takes effect on a pair already in contact: in half a second the box falls about 1.2, from
    // 0.5 to roughly -0.7.
    Physics::IgnorePair(*ghost.Get<BoxCollider>(), *ground.Get<BoxCollider>(), true);
    Pass(0.5f);
    EXPECT_LT(ghost.Position().y, -0.5f);
    // Switching off and on must not forget the exception made for the pair, so the box falls
    // through once more.
    ghost.Object().SetActive(false); // back from the store
    ghost.Object().SetPosition({0, 1, 0});
    ghost.Object().SetActive(true);
    Pass(1);
    EXPECT_LT(ghost.Position().y, -0.5f);
    Physics::IgnorePair(*ghost.Get<BoxCollider>(), *ground.Get<BoxCollider>(), false);
    ghost.Object().SetPosition({0, 1, 0});
    Pass(1);
    EXPECT_NEAR(ghost.Position().y, 0.5f, 0.01f);

    // One body, two colliders, a layer each: only the foot stands.
    Body &lamp = NewBody("lamp", {20, 3, 0});
    // Its lower face is 2 below the lamp's middle, so a lamp standing on its foot rests at a
    // height of 2, while its own box does not meet the ground.
    NewBox("foot", {20, 1.5f, 0}, One, &lamp.Object()).SetLayer(7);
    lamp.Object().SetLayer(8);
    Physics::SetLayersMeet(8, 0, false);
    // With the foot out of the play of turning, the lamp comes straight down and the height can be
    // compared.
    lamp.FreezeRotation(true, true, true);
    Pass(2);
    EXPECT_NEAR(lamp.Position().y, 2, 0.02f);
    // The lamp is at rest when the table changes, and has to begin falling without being touched.
    Physics::SetLayersMeet(7, 0, false);
    Pass(1);
    EXPECT_LT(lamp.Position().y, 0);
    Physics::SetLayersMeet(7, 0, true);
    Physics::SetLayersMeet(8, 0, true);
}

TEST_F(PhysicsTest, ContactsTellWhoHitHowFastAndFromWhere) {
    TouchJournal &ground = Ground().Add<TouchJournal>();
    Body &box = NewBody("box", {0, 5.5f, 0});
    TouchJournal &own = box.Object().Add<TouchJournal>();
    Pass(2);
    Pass(3);
    ASSERT_EQ(own.Take(), "hit ground"); // once, however long it rests
    ASSERT_EQ(ground.Take(), "hit box");
    // The lower face starts 5 above the ground, which gives about 9.9 m/s on arrival.
    const float fallen = std::sqrt(2 * 9.81f * 5);
    EXPECT_NEAR(own.contacts[0].normal.y, 1, 0.01f); // towards the one who is told
    // The speed is the other's as seen by the one who is told: for the box the ground comes up,
    // for the ground the box comes down. The normals are opposite in the same way.
    EXPECT_NEAR(own.contacts[0].relativeVelocity.y, fallen, 0.3f);
    EXPECT_NEAR(ground.contacts[0].normal.y, -1, 0.01f);
    EXPECT_NEAR(ground.contacts[0].relativeVelocity.y, -fallen, 0.3f);
    EXPECT_NEAR(own.contacts[0].point.y, 0, 0.25f);
    box.AddVelocity({0, 5, 0});
    Pass(0.2f);
    EXPECT_EQ(own.Take(), "end ground");
    // A jump at 5 m/s lasts about one second, so the box has landed again by now.
    Pass(2);
    own.Take();
    box.Object().Destroy();
    Steps(1);
    // Three notes since the last Take: the jump, the landing, and the end that comes when the box
    // is destroyed while lying there.
    EXPECT_EQ(ground.Take(), "end box hit box end box");
}

TEST_F(PhysicsTest, ParkedBodiesCostNothing) {
    for (int i = 0; i < 200; i++)
        NewBody("parked", {9999, 9999, 9999});
    Steps(2);
    // The 200 bodies share one place and would push each other apart if they were simulated.
    // Neither the steps nor the ray below may notice them.
    EXPECT_EQ(Physics::AwakeBodies(), 0);
    EXPECT_FALSE(Physics::Ray({9999, 10010, 9999}, -Up, 100));
}

// Queries

TEST_F(PhysicsTest, RaysAndSweepsFindTheFirstFront) {
    NewBox("wall", {0, 0, 10}, {4, 4, 2});
    SceneObject &shell = SceneObject::New("shell"); // a mesh is hit from outside only
    auto ball = std::make_shared<Mesh>();
    ball->AddSphere(Zero, One, 12, 24);
    shell.Add<MeshCollider>([&](MeshCollider &mesh) { mesh.SetMesh(ball); });
    shell.SetPosition({0, 0, 5});
    // Mirroring reverses the order of a triangle's corners, so this checks that the outside still
    // counts as the front.
    shell.SetLocalScale({-2, 2, 1}); // mirrored, and flat along the way
    NewZone("zone", {0, 0, 2});

    struct Case {
        const char *what;
        Vec3 from, way;
        const char *found;
        float distance;
        Vec3 normal;
    };
    // The shell spans z from 4 to 6 and the wall from 9 to 11. A start inside something does not
    // find that thing: from z = 5 the first hit is the wall, 4 away, and from z = 10 backwards it
    // is the shell's far side at 6. The zone at 2 is passed over, as triggers are not hit unless
    // asked for.
    const Case cases[] = {
        {"from before", {0, 0, 0}, Forward, "shell", 4, -Forward},
        {"from inside the shell", {0, 0, 5}, Forward, "wall", 4, -Forward},
        {"from inside the wall", {0, 0, 10}, -Forward, "shell", 4, Forward},
        {"from behind", {0, 0, 20}, -Forward, "wall", 9, Forward},
        {"past everything", {0, 3, 0}, Forward, "", 0, Up},
        {"from above", {0, 9, 10}, -Up, "wall", 7, Up},
    };
    constexpr float radius = 0.1f;
    for (const Case &one : cases) {
        SCOPED_TRACE(one.what);
        const Hit ray = Physics::Ray(one.from, one.way, 50);
        const Hit sweep = Physics::SweepSphere(one.from, radius, one.way, 50);
        ASSERT_EQ(ray ? ray.Object().Name() : "", one.found);
        ASSERT_EQ(sweep ? sweep.Object().Name() : "", one.found);
        if (!ray) continue;
        EXPECT_NEAR(ray.distance, one.distance, 0.02f);
        // A sweep's distance is how far the middle of the sphere travels, and its surface touches
        // one radius earlier: 3.9 where the ray has 4.
        EXPECT_NEAR(sweep.distance, one.distance - radius, 0.03f);
        EXPECT_GT(glm::dot(ray.normal, one.normal), 0.98f);
        EXPECT_GT(glm::dot(sweep.normal, one.normal), 0.98f);
    }
    EXPECT_EQ(Physics::Ray(Zero, Forward, 50, AllLayers, Triggers::Hit).Object().Name(), "zone");
    EXPECT_EQ(Physics::RayAll(Zero, Forward, 50).size(), 2u);
    SceneObject *zone = Scenes::Main().Find("zone");
    // As a target the trigger is found by an ordinary ray too, without the extra argument used
    // above.
    zone->Get<BoxCollider>()->SetTarget(true);
    EXPECT_EQ(Physics::Ray(Zero, Forward, 50).Object().Name(), "zone");
    // What was just moved or switched is seen
    zone->SetActive(false);
    shell.SetPosition({0, 40, 0});
    EXPECT_EQ(Physics::Line(Zero, {0, 0, 20}).Object().Name(), "wall");
    // The wall's front is at 9, so a line that ends at 8.9 falls just short.
    EXPECT_FALSE(Physics::Line(Zero, {0, 0, 8.9f}));
    EXPECT_FALSE(Physics::Ray(Zero, Forward, 50, Bit(3)));
    // A query without a mask leaves out layer 2; with AllLayers the same ray finds the wall.
    Scenes::Main().Find("wall")->SetLayer(2); // hidden unless asked for
    EXPECT_FALSE(Physics::Ray(Zero, Forward, 50));
    EXPECT_TRUE(Physics::Ray(Zero, Forward, 50, AllLayers));
    Scenes::Main().Find("wall")->SetLayer(0);
    // The box reaches 0.5 ahead of its middle and so stops at 9 - 0.5; the capsule below has a
    // radius of 0.2 and stops at 8.8.
    EXPECT_NEAR(Physics::SweepBox(Zero, One * 0.5f, NoRotation, Forward, 50).distance, 8.5f, 0.05f);
    EXPECT_NEAR(Physics::SweepCapsule(Zero, Up, 0.2f, Forward, 50).distance, 8.8f, 0.03f);
}

TEST_F(PhysicsTest, OverlapsAndBoundsFollowScale) {
    SceneObject &house = SceneObject::New("house");
    house.SetPose({10, 0, 0}, FromAngles(0, 90, 0));
    house.SetLocalScale({-2, 1, 3});
    BoxCollider &room = NewBox("room", Zero, {2, 2, 2}, &house).Need<BoxCollider>();
    // Set again in the parent's terms, because the maker placed the box by its position in the
    // world.
    room.Object().SetLocalPose({1, 0, 0}, NoRotation);
    room.Object().SetLocalScale(One);
    // Turned right: local x points to -z and is mirrored, local z to x.
    EXPECT_LT(Distance(room.Bounds().Centre(), {10, 0, 2}), 0.01f);
    // The parent's scale of 3 along z gives 2 * 3 = 6 along the world's x, and 2 along x gives 4
    // along the world's z. The room therefore spans x from 7 to 13 and z from 0 to 4, on which the
    // checks below rest.
    EXPECT_LT(Distance(room.Bounds().Size(), {6, 2, 4}), 0.01f);
    EXPECT_TRUE(room.Contains({12.9f, 0.9f, 3.9f}));
    EXPECT_FALSE(room.Contains({12.9f, 0.9f, 4.1f}));
    EXPECT_LT(Distance(room.ClosestPoint({20, 0, 2}), {13, 0, 2}), 0.01f);
    // The nearest face is at x = 13, exactly 1 from the sphere's middle, so 1.05 touches and 0.95
    // does not.
    EXPECT_EQ(Physics::InSphere({14, 0, 2}, 1.05f).size(), 1u);
    EXPECT_EQ(Physics::InSphere({14, 0, 2}, 0.95f).size(), 0u);
    EXPECT_EQ(Physics::InBox({13.5f, 0, 2}, One * 0.51f).size(), 1u);
    room.Object().SetActive(false);
    EXPECT_EQ(Physics::InSphere({10, 0, 2}, 1).size(), 0u);
    house.SetPosition({0, 0, 0});
    EXPECT_LT(Distance(room.Bounds().Centre(), {0, 0, 2}), 0.01f); // right also while off
}

// Joints

TEST_F(PhysicsTest, JointsHoldWithinTheirLimits) {
    Body &beam = NewBody("beam", {0, 10, 0}, One * 0.2f);
    beam.SetKinematic(true);
    Body &arm = NewBody("arm", {0.5f, 10, 0}, {0.8f, 0.1f, 0.1f});
    Joint &joint = arm.Object().Add<Joint>();
    // The anchor is given in the arm's own terms: half a unit to its left, which is the middle of
    // the beam.
    joint.Connect(beam, {-0.5f, 0, 0}, Right, Up);
    joint.SetLimits(0, 0, 30, 30);
    Pass(4);
    EXPECT_NEAR(Distance(arm.Position(), {0, 10, 0}), 0.5f, 0.02f);
    EXPECT_NEAR(Angle(arm.Rotation() * Right, Right), 30, 4); // it hangs at its limit
    // Wider limits must act on an arm that already hangs still, which has to swing down further.
    joint.SetLimits(0, 0, 80, 80);
    Pass(4);
    EXPECT_GT(Angle(arm.Rotation() * Right, Right), 70);
    beam.Object().SetActive(false); // a joint without its other end lets go, and takes hold again
    Pass(0.2f);
    EXPECT_LT(arm.Velocity().y, -1);
}

TEST_F(PhysicsTest, WhatHangsTogetherFliesTogether) {
    std::vector<Body *> chain;
    for (int i = 0; i < 4; i++) {
        Body &body = NewBody("limb", {0, 10, 0.25f * static_cast<float>(i)}, One * 0.2f);
        body.SetGravity(false);
        // The first body is the rearmost and also the fastest. Unconnected, it would gain 1.5 m/s
        // on the foremost and close the gap of 0.75 in half a second.
        body.SetVelocity(Forward * (30 - 0.5f * static_cast<float>(i)));
        // The anchor lies halfway between neighbours, which are 0.25 apart.
        if (i > 0) body.Object().Add<Joint>().Connect(*chain.back(), {0, 0, -0.125f}, Forward);
        chain.push_back(&body);
    }
    for (int i = 0; i < 50; i++) {
        Steps(1);
        ASSERT_NEAR(Distance(chain.front()->Position(), chain.back()->Position()), 0.75f, 0.05f) << "at step " << i;
    }
}

TEST_F(PhysicsTest, RagdollsFallAndComeToRest) {
    Ground();
    struct Bone {
        const char *name;
        // An index into the same table, -1 for the root. A parent has to stand before its
        // children, since its body is looked up while theirs are made.
        int parent;
        Vec3 at, size;
    };
    const Bone bones[] = {
        {"hips", -1, {0, 1, 0}, {0.3f, 0.2f, 0.2f}},
        {"chest", 0, {0, 1.3f, 0}, {0.35f, 0.35f, 0.2f}},
        {"head", 1, {0, 1.65f, 0}, {0.2f, 0.25f, 0.2f}},
        {"upper arm", 1, {0.35f, 1.4f, 0}, {0.28f, 0.1f, 0.1f}},
        {"lower arm", 3, {0.65f, 1.4f, 0}, {0.28f, 0.08f, 0.08f}},
        {"thigh", 0, {0.1f, 0.68f, 0}, {0.14f, 0.4f, 0.14f}},
        {"shin", 5, {0.1f, 0.25f, 0}, {0.1f, 0.4f, 0.1f}},
    };
    std::vector<Body *> bodies;
    for (const Bone &bone : bones) {
        Body *parent = bone.parent < 0 ? nullptr : bodies[static_cast<std::size_t>(bone.parent)];
        SceneObject &object = NewBox(bone.name, bone.at + Up, bone.size, parent ? &parent->Object() : nullptr);
        object.SetLayer(9);
        Body &body = object.Add<Body>([](Body &one) { one.SetMass(8); });
        if (parent) {
            // From the bone's middle to the point halfway to its parent's. Nothing has been turned
            // yet, so a difference in the world can serve as the bone's own anchor.
            const Vec3 half = (parent->Position() - object.Position()) / 2.0f;
            Joint &joint = object.Add<Joint>();
            joint.Connect(*parent, half, Normalized(half));
            joint.SetLimits(-20, 20, 45, 45);
        }
        bodies.push_back(&body);
    }
    bodies[0]->AddImpulse({40, 20, 10});
    for (int i = 0; i < 500; i++) {
        Steps(1);
        for (std::size_t k = 1; k < bodies.size(); k++) {
            const Bone &bone = bones[k];
            const Vec3 from = bodies[static_cast<std::size_t>(bone.parent)]->Position();
            // Checked after every step, since a joint torn open for a moment would have closed
            // again by the end. Bones may come closer by bending, so just the greatest distance is
            // limited: that of the table plus 0.12.
            ASSERT_LT(Distance(bodies[k]->Position(), from), Distance(bone.at, bones[bone.parent].at) + 0.12f)
                << bone.name << " at step " << i;
        }
    }
    // At rest means slow, lying below 0.5 instead of standing, and not sunk into the ground.
    for (Body *body : bodies) {
        EXPECT_LT(Length(body->Velocity()), 0.3f);
        EXPECT_LT(body->Position().y, 0.5f);
        EXPECT_GT(body->Position().y, 0);
    }
}

}
