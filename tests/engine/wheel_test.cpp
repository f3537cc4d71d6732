/*
 * Puts vehicles with sprung wheels on a long road and checks parking, driving, cornering, braking
 * and leaning. The fixture builds a body with a box and one wheel for each given place and keeps
 * the wheels in that order, which the tests use to pick front or rear ones. Torques and steering
 * are written straight into the wheels and take effect as Steps passes frames.
 */
#include "support/world.h"

#include "engine/physics.h"
#include "engine/time.h"

namespace engine {

class WheelTest : public World {
protected:
    /// Flat, or rising ahead by that many degrees.
    static void Road(float slope = 0) {
        for (int i = -2; i < 8; i++) { // one box of a kilometre would have crooked normals
            SceneObject &road = SceneObject::New("road");
            const Quat turn = FromAngles(-slope, 0, 0);
            // The offset is turned along with the box, so the road's surface passes through the
            // origin whatever the slope, and the ten boxes join end to end.
            road.SetPose(turn * Vec3(0, -0.5f, 200 * static_cast<float>(i)), turn);
            road.Add<BoxCollider>([](BoxCollider &box) { box.SetSize({400, 1, 200}); });
        }
    }
    // Appends to wheels and doesn't clear it, so a test that builds a second vehicle must empty
    // the list first or its indices mean the old wheels.
    Body &NewVehicle(Vec3 at, Quat turn, Vec3 size, float mass, const std::vector<Vec3> &places) {
        SceneObject &object = SceneObject::New("car");
        object.SetPose(at, turn);
        Body &body = object.Add<Body>([&](Body &one) {
            one.SetMass(mass);
            one.SetCentreOfMass({0, 0.15f, 0});
        });
        object.Add<BoxCollider>([&](BoxCollider &box) { box.Set({0, size.y / 2 + 0.1f, 0}, size); });
        for (Vec3 place : places)
            wheels.push_back(&object.AddChild("wheel", place).Add<Wheel>());
        return body;
    }
    Body &NewCar(Vec3 at = Up * 0.6f, Quat turn = NoRotation) {
        return NewVehicle(at, turn, {1.8f, 1.1f, 4.2f}, 1500,
            {{-0.8f, 0, 1.3f}, {0.8f, 0, 1.3f}, {-0.8f, 0, -1.3f}, {0.8f, 0, -1.3f}});
    }
    void Brake(float torque) {
        for (Wheel *wheel : wheels)
            wheel->brakeTorque = torque;
    }
    // Drives the rear pair, each wheel with the full torque. It needs the four wheels of NewCar.
    void Drive(float torque) { wheels[2]->motorTorque = wheels[3]->motorTorque = torque; }
    static void Steps(int count) {
        for (int i = 0; i < count; i++)
            PassFrame(Time::Step);
    }

    std::vector<Wheel *> wheels;
};

TEST_F(WheelTest, ParkedCarsHoldOnSlopes) {
    Road(12);
    const Quat slope = FromAngles(-12, 0, 0);
    // The last value is the largest float, which must hold the car without overflowing on the way.
    for (float torque : {1000.0f, 999999.0f, 3.4028235e38f}) {
        SCOPED_TRACE(torque);
        // The wheels of the car destroyed in the previous round are gone, and Brake would write
        // through their pointers.
        wheels.clear();
        Body &car = NewCar(slope * Up * 0.6f, slope * FromAngles(0, 30, 0));
        Brake(torque);
        Steps(100);
        const Vec3 parked = car.Position();
        Steps(1500);
        EXPECT_LT(Distance(car.Position(), parked), 0.002f);
        EXPECT_TRUE(wheels[0]->IsGrounded());
        EXPECT_NEAR(wheels[0]->TurnsPerMinute(), 0, 0.5f);
        EXPECT_TRUE(car.IsAsleep());
        Brake(0); // rewritten values wake it
        Steps(150);
        EXPECT_LT(car.Position().z, parked.z - 1);
        car.Object().Destroy();
        Steps(1);
    }
}

TEST_F(WheelTest, CarsDriveBrakeAndCorner) {
    Road();
    Body &car = NewCar();
    Steps(100);
    EXPECT_NEAR(car.Position().y, 0.35f + 0.1f, 0.02f); // on half-pressed springs
    EXPECT_LT(car.Velocity().y, 0.01f);
    Drive(600);
    Steps(50);
    EXPECT_NEAR(wheels[2]->GetGround().forwardSlip, 0.1f, 0.07f);
    Steps(250);
    // Two wheels of 600 over a radius of 0.35 push with about 3429 newtons. On 1500 kilograms that
    // is 2.29 metres per second squared, or about 13.7 metres a second after the 300 steps.
    const float expected = 2 * 600 / 0.35f / 1500 * 6; // seconds
    EXPECT_NEAR(car.Velocity().z, expected, 2);
    EXPECT_NEAR(car.Position().x, 0, 0.02f);
    EXPECT_NEAR(wheels[0]->TurnsPerMinute(), car.Velocity().z / 0.35f * 60 / (2 * Pi), 5);

    car.SetVelocity(Forward * 20.0f);
    Drive(0);
    for (FrictionCurve *curve : {&wheels[0]->sidewaysFriction, &wheels[1]->sidewaysFriction,
             &wheels[2]->sidewaysFriction, &wheels[3]->sidewaysFriction}) {
        *curve = {0.5f, 2, 1, 1, 1}; // as computer drivers have it
    }
    wheels[0]->steerAngle = wheels[1]->steerAngle = 15;
    float lean = 0;
    for (int i = 0; i < 100; i++) {
        Steps(1);
        // Keeps the worst tilt, so a car that nearly rolls over and falls back is noticed.
        lean = std::max(lean, Angle(car.Rotation() * Up, Up));
    }
    EXPECT_GT(YawOf(car.Rotation()), 60); // to the right
    EXPECT_LT(lean, 8);
    wheels[0]->steerAngle = wheels[1]->steerAngle = 0;

    const float speed = Length(car.Velocity());
    const Vec3 before = car.Position();
    Brake(1500);
    Steps(300);
    EXPECT_LT(Length(car.Velocity()), 0.01f);
    // The distance of a stop at 6 metres per second squared, so 20 metres a second would allow 33
    // metres.
    EXPECT_LT(Distance(car.Position(), before), speed * speed / 2 / 6);

    Brake(0);
    Drive(20000); // wheels spin, and come back
    Steps(50);
    EXPECT_GT(wheels[2]->GetGround().forwardSlip, 0.7f);
    Drive(100);
    Steps(300);
    EXPECT_LT(wheels[2]->GetGround().forwardSlip, 0.1f);
    wheels[2]->brakeTorque = wheels[3]->brakeTorque = 3.4028235e38f;
    Steps(10);
    // Slip is positive when the wheels outrun the road and nears -1 when they are locked while the
    // car still moves.
    EXPECT_LT(wheels[2]->GetGround().forwardSlip, -0.9f);
}

TEST_F(WheelTest, TwoWheelersStayUprightWhenTheirPoseIsRewritten) {
    Road();
    Body &bike = NewVehicle(Up * 0.6f, NoRotation, {0.4f, 0.9f, 1.6f}, 250, {{0, 0, 0.7f}, {0, 0, -0.7f}});
    bike.FreezeRotation(false, false, true);
    for (Wheel *wheel : wheels)
        wheel->spring = 12000;
    wheels[1]->motorTorque = 150;
    wheels[0]->steerAngle = 8;
    float highest = 0;
    for (int i = 0; i < 1500; i++) {
        const Vec3 angles = bike.Object().Angles();
        // Pitch and yaw are written back as they were read and only the roll is forced, as the
        // body's own roll is frozen. Rewriting the pose at each step must not throw the bike
        // upwards, which highest watches for.
        bike.Object().SetAngles({angles.x, angles.y, 330}); // leans into the bend
        if (Length(bike.Velocity()) > 12) bike.SetVelocity(Normalized(bike.Velocity()) * 12.0f);
        Steps(1);
        highest = std::max(highest, bike.Position().y);
    }
    EXPECT_LT(highest, 0.7f);
    EXPECT_GT(bike.Position().y, 0.2f);
    EXPECT_GT(Length(bike.Velocity()), 5);
}

}
