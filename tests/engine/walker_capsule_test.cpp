/*
 * Drives a walking capsule through small scenes of boxes, triangles and bodies and checks where
 * its feet end up. The fixture builds the obstacles and keeps a pointer to the newest walker, on
 * which Walk and Feet act. Walk supplies the gravity itself and passes one frame after each move,
 * so a test must call NewWalker first and then usually lets the capsule settle for a moment before
 * measuring.
 */
#include "support/world.h"

#include "engine/mesh.h"
#include "engine/physics.h"
#include "engine/time.h"

namespace engine {

/// Counts what the capsule on its object touches.
class TouchCount : public Component {
public:
    std::map<std::string, int> touched;
    Vec3 normal = Zero, motion = Zero;

private:
    void OnCapsuleTouch(const CapsuleTouch &touch) override {
        // A name not met before starts at zero, so a test can also read the count of something
        // that was never touched.
        touched[touch.Other().Name()]++;
        normal = touch.normal;
        motion = touch.motion;
    }
};

class WalkerCapsuleTest : public World {
protected:
    static constexpr float Skin = 0.02f;

    static SceneObject &NewBox(const char *name, Vec3 at, Vec3 size, Quat turn = NoRotation) {
        SceneObject &object = SceneObject::New(name);
        object.SetPose(at, turn);
        object.Add<BoxCollider>([&](BoxCollider &box) { box.SetSize(size); });
        return object;
    }
    // The box is 1 thick with its centre at -0.5, so its top lies at height 0 and the heights in
    // the tests can be read as heights above ground.
    static void Ground() { NewBox("ground", {0, -0.5f, 0}, {200, 1, 200}); }
    /// Stands with its feet at that point.
    WalkerCapsule &NewWalker(Vec3 feet) {
        SceneObject &person = SceneObject::New("person");
        // The object's position is the middle of the capsule: half of 1.8 plus the skin, 0.92
        // above the feet. Feet() takes off the same amount, so both must change together.
        person.SetPosition(feet + Up * (0.9f + Skin));
        walker = &person.Add<WalkerCapsule>([](WalkerCapsule &capsule) {
            capsule.SetHeight(1.8f);
            capsule.SetRadius(0.3f);
            capsule.SetSkin(Skin);
        });
        return *walker;
    }
    Vec3 Feet() const { return walker->Position() - Up * (0.9f + Skin); }
    /// Walks with its own gravity, as the player does.
    void Walk(Vec3 speed, float seconds) {
        // Rounded because the division may come out just under a whole number, and cutting it off
        // would lose a step.
        for (int i = 0; i < static_cast<int>(std::round(seconds / Time::Step)); i++) {
            // On the ground a steady 10 downwards keeps the capsule pressed to slopes and steps.
            // In the air the speed grows by 20 each second, starting from that 10 when it walks
            // off an edge.
            fall = walker->IsGrounded() ? 10 : fall + 20 * Time::Step;
            walker->Move((speed - Up * fall) * Time::Step);
            PassFrame(Time::Step);
        }
    }

    // Replaced by each NewWalker. Earlier walkers stay in the scene unless the test destroys them.
    WalkerCapsule *walker = nullptr;
    float fall = 0;
};

TEST_F(WalkerCapsuleTest, IsNotPressedThroughTheGroundByWhatAppearsOverIt) {
    NewBox("street", {0, -0.05f, 0}, {20, 0.1f, 20});
    NewWalker({0, 0, 0});
    Walk(Zero, 0.1f);
    // The truck reaches from 0.5 to 1.9 and so overlaps the standing capsule. The street is only
    // 0.1 thick, and pushing the walker out downwards would drop it through.
    NewBox("truck", {0, 1.2f, 0}, {4, 1.4f, 8});
    Walk(Zero, 0.5f);
    EXPECT_GT(Feet().y, -0.05f);
}

TEST_F(WalkerCapsuleTest, ClimbsStairsKerbsAndSlopes) {
    Ground();
    for (int i = 0; i < 20; i++) {
        const float height = 0.2f * static_cast<float>(i + 1);
        // Stair i begins at z = 2 + 0.3 * i and runs on under the later ones. The last begins at
        // 7.7 with its top at 4, so a walker at z = 9 stands at height 4.
        NewBox("stair", {0, height / 2, 2 + 0.3f * static_cast<float>(i) + 20}, {4, height, 40});
    }
    for (float speed : {1.0f, 5.0f, 7.0f}) {
        SCOPED_TRACE(speed);
        NewWalker({0, 0, 0});
        Walk(Zero, 0.1f);
        // The time is chosen so that each speed should cover the same 9 metres, for example 9
        // seconds at 1 and 1.8 seconds at 5.
        Walk(Forward * speed, 9 / speed);
        EXPECT_NEAR(Feet().z, 9, 0.1f); // no time lost
        EXPECT_NEAR(Feet().y, 4, 0.02f);
        walker->Object().Destroy();
        PassFrame();
    }

    struct Case {
        const char *what;
        float kerb, slope;
        bool passes;
    };
    float x = 20;
    // The pairs bracket the limits: a step of 0.29 is climbed and 0.4 is not, a slope of 44
    // degrees is walked and 47 is not.
    for (const Case &one : {Case{"kerb", 0.15f, 0, true}, {"step", 0.29f, 0, true}, {"too high", 0.4f, 0, false},
             {"walkable slope", 0, 44, true}, {"steep slope", 0, 47, false}}) {
        SCOPED_TRACE(one.what);
        // Both obstacles begin at z = 1. The ramp's offset is turned with it, which keeps the
        // front edge of its upper face at height 0 for any slope.
        if (one.kerb > 0)
            NewBox("kerb", {x, one.kerb / 2, 3}, {4, one.kerb, 4});
        else
            NewBox("ramp", Vec3(x, 0, 1) + FromAngles(-one.slope, 0, 0) * Vec3(0, -0.5f, 5), {4, 1, 10},
                FromAngles(-one.slope, 0, 0));
        NewWalker({x, 0, 0});
        Walk(Zero, 0.1f);
        Walk(Forward * 3.0f, 1);
        if (one.passes) {
            EXPECT_GT(Feet().z, 2.7f);
            // The tolerance is needed because a round foot touches a slope beside its lowest
            // point: at 44 degrees and radius 0.3 that point hangs about 0.12 above the surface.
            EXPECT_NEAR(Feet().y,
                one.kerb + std::tan(one.slope * ToRadians) * (Feet().z - 1) * (one.slope > 0 ? 1.0f : 0.0f), 0.2f);
        } else {
            EXPECT_LT(Feet().z, 1.3f);
            EXPECT_LT(Feet().y, 0.3f);
        }
        const Vec3 stopped = Feet();
        Walk(Zero, 2);
        EXPECT_LT(Distance(Feet(), stopped), one.passes ? 0.01f : 0.5f); // no creeping down
        x += 10;
    }
}

TEST_F(WalkerCapsuleTest, SlidesAlongWallsAndRestsInCorners) {
    Ground();
    NewBox("wall", {5, 1.5f, 0}, {1, 3, 40});
    NewWalker({0, 0, 0});
    Walk(Zero, 0.1f);
    TouchCount &touches = walker->Object().Add<TouchCount>();
    Walk({3, 0, 3}, 3);
    // The wall's near face is at 4.5, so the capsule stops its radius and skin short of it, at
    // 4.18. The movement along the wall must keep its full 3 metres a second.
    EXPECT_NEAR(Feet().x, 4.5f - 0.3f - Skin, 0.01f);
    EXPECT_NEAR(Feet().z, 9, 0.1f);
    EXPECT_NEAR(Feet().y, 0, 0.005f);
    EXPECT_GT(touches.touched["wall"], 20);
    EXPECT_GT(touches.touched["ground"], 20);

    for (float angle : {90.0f, 60.0f, 30.0f}) {
        SCOPED_TRACE(angle);
        const Vec3 tip(angle - 30, 1, 50); // two walls that meet ahead
        for (float side : {-1.0f, 1.0f}) {
            // Turning by half the angle to each side of straight back makes the inner faces meet
            // at the tip, with the opening towards the walker. The sideways half metre in the
            // position keeps the boxes' thickness outside the wedge.
            const Quat turn = FromAngles(0, 180 + side * angle / 2, 0);
            NewBox("corner", tip + turn * Vec3(side * 0.5f, 0, 4), {1, 4, 8}, turn);
        }
        NewWalker({tip.x + 0.1f, 0, tip.z - 5});
        Walk(Zero, 0.1f);
        Walk(Forward * 4.0f, 3);
        const Vec3 stuck = Feet();
        float trembling = 0;
        for (int i = 0; i < 50; i++) {
            Walk(Forward * 4.0f, 0.02f);
            // Keeps the largest distance from the resting place, so shaking to and fro shows even
            // if the last position happens to fit.
            trembling = std::max(trembling, Distance(Feet(), stuck));
        }
        EXPECT_LT(stuck.z, tip.z);
        EXPECT_LT(trembling, 0.01f);
    }
}

TEST_F(WalkerCapsuleTest, StandsOnHillsOfTriangles) {
    auto hills = std::make_shared<Mesh>();
    auto height = [](int x, int z) {
        return std::sin(static_cast<float>(x) * 0.9f) * 0.4f + std::cos(static_cast<float>(z) * 0.7f) * 0.4f;
    };
    for (int x = 0; x < 40; x++) {
        for (int z = 0; z < 40; z++) {
            // Neighbouring quads compute the same height for a shared corner, so the surface has
            // no gaps.
            auto corner = [&](int i, int k) { return Vec3(x + i, height(x + i, z + k), z + k); };
            hills->AddQuad(corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0));
        }
    }
    SceneObject &land = SceneObject::New("land");
    land.Add<MeshCollider>([&](MeshCollider &mesh) { mesh.SetMesh(hills); });
    NewWalker({5, 2, 5});
    Walk(Zero, 1);
    // From (5, 5) the four walks lead to about (21, 9), (21, 29), (9, 33) and (13, 17), which
    // stays on the 40 by 40 land.
    for (Vec3 way : {Vec3(4, 0, 1), Vec3(0, 0, 5), Vec3(-3, 0, 1), Vec3(1, 0, -4)}) {
        Walk(way, 4);
        const Hit below = Physics::Ray(walker->Position(), -Up, 5);
        ASSERT_TRUE(below);
        EXPECT_LT(below.distance - 0.9f, 0.15f);
        EXPECT_TRUE(walker->IsGrounded());
    }
}

TEST_F(WalkerCapsuleTest, StandsWithinAVolumeThatIsThereToBeHit) {
    Ground();
    NewWalker({0, 0, 0});
    SceneObject &marker = SceneObject::New("marker");
    marker.SetPosition({0, 1, 0});
    SphereCollider &volume = marker.Add<SphereCollider>();
    // The volume surrounds the walker's middle, and as a trigger it must neither lift the walker
    // nor hold it back.
    volume.SetTrigger(true);
    volume.SetTarget(true);
    Walk({0, 0, 0.1f}, 1);
    EXPECT_NEAR(Feet().y, 0, 0.001f);
    EXPECT_NEAR(Feet().z, 0.1f, 0.005f);
}

TEST_F(WalkerCapsuleTest, GivesWayToBodiesAndCanBeOverlooked) {
    Ground();
    NewWalker({0, 0, 0});
    Walk(Zero, 0.1f);
    Body &car = NewBox("car", {-4, 0.7f, 0}, {4, 1.2f, 1.8f}).Add<Body>();
    car.SetMass(1500);
    car.SetVelocity({6, 0, 0});
    for (int i = 0; i < 20; i++) {
        // Set again before each step so that the contact can't slow the car. The front starts at x
        // = -2 and covers 2.4 metres in the 20 steps, enough to reach the walker at 0.
        car.SetVelocity({6, 0, 0});
        Walk(Zero, 0.02f);
    }
    Walk(Zero, 0.02f);
    EXPECT_GT(Feet().x, car.Position().x + 2.1f); // pushed along, not driven over
    EXPECT_GT(car.Velocity().x, 4);

    car.SetVelocity(Zero);
    walker->SetDetectCollisions(false);
    EXPECT_TRUE(Physics::InSphere(walker->Position(), 0.1f).empty());
    Walk({0, 0, 2}, 1);
    EXPECT_NEAR(Feet().y, 0, 0.01f); // still on the ground
    walker->SetDetectCollisions(true);

    // Standing in something, it comes out
    NewBox("crate", Feet() + Vec3(0.5f, 0.5f, 0), One);
    Walk(Zero, 0.1f);
    // The sphere is a little thinner than the capsule and ends 0.23 above the feet, so neither the
    // ground nor a crate that merely touches the side is counted.
    EXPECT_TRUE(Physics::InSphere(walker->Position() - Up * 0.4f, 0.29f, ~Bit(9)).size() <= 1);

    // The ceiling stops a jump, and a fall ends on the ground however fast
    NewBox("ceiling", Feet() + Up * 3.0f, {4, 1, 4});
    // The ceiling's underside is 2.5 above the feet and the capsule is 1.8 high, which leaves less
    // than 0.7 to rise.
    walker->Move(Up * 5.0f);
    EXPECT_LT(Feet().y, 0.75f);
    walker->Object().SetPosition({50, 100, 50});
    // A single move of 300 metres passes far beyond the ground, so the whole path has to be tested
    // and not just its end.
    walker->Move(-Up * 300.0f);
    EXPECT_NEAR(Feet().y, 0, 0.001f);
}

}
