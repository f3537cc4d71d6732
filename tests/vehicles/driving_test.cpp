/*
 * Puts test drivers into vehicles on a simulated street and measures what the physics makes of
 * their pedals: grip, braking, collisions, fuel, and also exits and paint. Many tests go the same
 * way: pave, let time pass until the vehicles rest, start them, launch them at a set speed, hold
 * pedals, then compare position, speed or angles. A pedal stays as it was set until it is changed
 * or released, so the order of launching and pressing matters. Bodies move in metres per second
 * while top speeds are in km/h, hence the divisions by 3.6.
 */
#include "support/stand_ins.h"
#include "support/test_driver.h"
#include "support/world.h"

#include "content/city/street_objects.h"
#include "core/layers.h"
#include "core/vehicles.h"
#include "engine/graphics.h"
#include "engine/input.h"
#include "engine/navigation.h"
#include "engine/time.h"
#include "multiplayer/mp_vehicles_list.h"
#include "player/game_manager.h"
#include "player/third_person_camera.h"
#include "ui/vehicle_fuel_ui.h"
#include "world/lightmaps.h"
#include "world/map_streamer.h"

using namespace content;

namespace {

class DrivingTest : public World {
protected:
    DrivingTest() {
        AddStandIns();
        Physics::SetLayersMeet(layer::VehicleColliderFC, layer::Default, false); // which is there for the fallen
    }

    using Drivers = std::vector<std::unique_ptr<TestDriver>>;
    static constexpr float Apart = 50; // metres

    /// One of each road vehicle, side by side and far enough apart to swerve.
    static Drivers Everybody() {
        // The place of each vehicle follows from how many were added before it: the first stands
        // at x = -600, the second at -550. A skipped helicopter leaves no gap, and every x is a
        // multiple of Apart, which the check for driving straight on relies on.
        Drivers drivers;
        for (const VehicleModel &model : VehicleModels())
            if (model.type != VehicleType::PoliceHelicopter)
                drivers.push_back(std::make_unique<TestDriver>(
                    model.number, Vec3(static_cast<float>(drivers.size()) * Apart - 600, 0.02f, 0)));
        return drivers;
    }
    // Puts a vehicle back to z = 0 in its own lane, facing straight ahead, with the given speed.
    // Since all pedals are released here, callers must press theirs after this call. Later checks
    // can read z as the way covered and yaw as the angle turned.
    static void Launch(TestDriver &driver, float speed) {
        driver.Release();
        driver.info.SetVehiclePosition({driver.car.Position().x, 0.02f, 0}, Zero);
        driver.body.SetVelocity(Forward * speed);
    }
};

TEST_F(DrivingTest, RoadVehiclesStandStillTurnSafelyAndReachTheirTopSpeed) {
    PaveStreet(-2, 4, -3, 4);
    const Drivers drivers = Everybody();
    Pass(1.5f);
    // The poses are taken after the vehicles have settled, so dropping onto the wheels doesn't
    // count as creeping once the engines run.
    std::vector<Pose> parked;
    for (const auto &driver : drivers)
        parked.push_back({driver->car.Position(), driver->car.Rotation()});
    for (const auto &driver : drivers)
        driver->Start();
    Pass(1);
    for (std::size_t i = 0; i < drivers.size(); ++i) {
        SCOPED_TRACE(drivers[i]->info.modelId);
        EXPECT_LT(Distance(drivers[i]->car.Position(), parked[i].position), 0.005f) << "shakes or creeps";
        drivers[i]->gas.pressed = true;
    }
    Pass(4);
    for (const auto &driver : drivers) {
        SCOPED_TRACE(driver->info.modelId);
        EXPECT_GT(driver->Speed(), 25 / 3.6f) << "pulls away";
        // Rounding to the nearest multiple of 50 finds the lane again without storing it: x =
        // -549.9 belongs to -550 and has drifted 0.1 m.
        EXPECT_LT(std::abs(driver->car.Position().x - std::round(driver->car.Position().x / Apart) * Apart), 0.2f)
            << "straight on";
    }
    for (const float speed : {10.0f, 20.0f, 32.0f}) {
        for (const auto &driver : drivers) {
            Launch(*driver, speed);
            driver->gas.pressed = driver->right.pressed = true;
        }
        for (int frame = 0; frame < 45; ++frame) {
            PassFrame();
            for (const auto &driver : drivers) {
                // Both must hold in every frame, as a vehicle may lift a wheel in the bend and be
                // back on the ground by the end.
                if (driver->WheelsOff() == 0 && Angle(driver->car.UpAxis(), Up) < 34) continue;
                ADD_FAILURE() << driver->info.modelId << " leaves the ground at " << speed << " m/s";
                // This ends the frames for this speed, but the inner loop still runs to its end,
                // so every vehicle that lifts in the same frame is reported, and each only once.
                frame = 45;
            }
        }
    }
    for (const auto &driver : drivers) {
        // Half a metre per second is 1.8 km/h, so they begin just within the tolerance of 2 km/h.
        // Three seconds of gas must then hold the top speed without passing it, and no long run-up
        // is needed.
        Launch(*driver, driver->controller.m_Topspeed / 3.6f - 0.5f);
        driver->gas.pressed = true;
    }
    Pass(3);
    for (const auto &driver : drivers) {
        SCOPED_TRACE(driver->info.modelId);
        EXPECT_NEAR(driver->Speed() * 3.6f, driver->controller.m_Topspeed, 2);
        // Gears are counted from zero, so the highest of five is number 4.
        EXPECT_EQ(driver->controller.m_GearNum, driver->controller.NoOfGears - 1);
        Launch(*driver, 0);
        driver->brake.pressed = true;
    }
    Pass(9);
    for (const auto &driver : drivers) {
        SCOPED_TRACE(driver->info.modelId);
        const bool bike = driver->controller.CarControllerType() == ControllerKind::Motorcycle;
        // Taking the velocity as a point ahead of the car and turning it into local space gives
        // the speed along the car's own axis, whatever its heading. Motorcycles are pushed back at
        // 1 m/s, the others reverse at 40 km/h, which is 11.1 m/s.
        EXPECT_NEAR(driver->car.ToLocal(driver->car.Position() + driver->body.Velocity()).z, bike ? -1 : -40 / 3.6f,
            bike ? 0.05f : 1.0f)
            << "backwards";
        EXPECT_TRUE(driver->controller.Reversing);
    }
}

TEST_F(DrivingTest, BrakingIntoABendKeepsTheNoseAhead) {
    PaveStreet(-2, 4, -3, 4);
    const Drivers drivers = Everybody();
    Pass(1);
    for (const auto &driver : drivers)
        driver->Start();
    for (const float speed : {70 / 3.6f, 100 / 3.6f, 125 / 3.6f}) {
        for (const auto &driver : drivers) {
            Launch(*driver, speed);
            driver->brake.pressed = driver->right.pressed = true;
        }
        // Keeps the largest angle between nose and path for each vehicle, since a slide in the
        // middle of the bend could be over when the time is up.
        std::vector<float> most(drivers.size());
        for (float passed = 0; passed < 1.2f; passed += 1 / 30.0f) {
            PassFrame();
            for (std::size_t i = 0; i < drivers.size(); ++i)
                most[i] = std::max(most[i], Angle(drivers[i]->car.ForwardAxis(), drivers[i]->body.Velocity()));
        }
        for (std::size_t i = 0; i < drivers.size(); ++i) {
            // The three limits belong together. A car that ignores the steering wouldn't slide at
            // all and would pass the first, so it also has to turn by more than 20 degrees and
            // lose over 6 m/s.
            EXPECT_LT(most[i], 15) << drivers[i]->info.modelId << " slides from " << speed << " m/s";
            EXPECT_GT(drivers[i]->car.Angles().y, 20) << drivers[i]->info.modelId << " pushes straight on";
            EXPECT_LT(drivers[i]->Speed(), speed - 6) << drivers[i]->info.modelId;
        }
    }
}

TEST_F(DrivingTest, WhoBrakesAndLetsGoStands) {
    PaveStreet(-2, 4, -3, 4);
    const Drivers drivers = Everybody();
    Pass(1);
    // Zero means that the vehicle hasn't slowed down yet. Below 1 m/s its z is noted and its
    // pedals are released in the same step, before the held brake can turn into reverse. One that
    // never gets so slow keeps the zero and fails the comparison, being far down the street by
    // then.
    std::vector<float> slow(drivers.size());
    for (const auto &driver : drivers) {
        driver->Start();
        Launch(*driver, 65 / 3.6f);
        driver->brake.pressed = true;
    }
    for (int frame = 0; frame < 240; ++frame) {
        PassFrame();
        for (std::size_t i = 0; i < drivers.size(); ++i)
            if (slow[i] == 0 && drivers[i]->Speed() < 1) slow[i] = drivers[i]->car.Position().z, drivers[i]->Release();
    }
    for (std::size_t i = 0; i < drivers.size(); ++i)
        EXPECT_NEAR(drivers[i]->car.Position().z, slow[i], 0.5f) << drivers[i]->info.modelId << " rolls on";

    // Launching has lifted all pedals, so they roll at 65 km/h with nothing pressed. Input is held
    // off in the name of the first driver, but every vehicle has to stand after the five seconds.
    for (const auto &driver : drivers)
        Launch(*driver, 65 / 3.6f);
    Input::HoldOff(drivers.front()->input);
    Pass(5);
    Input::Allow(drivers.front()->input);
    for (const auto &driver : drivers)
        EXPECT_LT(driver->Speed(), 0.1f) << driver->info.modelId << " drives on while he celebrates";
}

TEST_F(DrivingTest, HeavyOnesLeanTurnLessAndBrakeLonger) {
    PaveStreet(-2, 4, 0, 2);
    // The checks at the end go by index: 0 is the hatchback, 1 the saloon, 2 the off-roader and 3
    // the SWAT truck. The order must stay as it is.
    std::vector<std::unique_ptr<TestDriver>> drivers; // light to heavy
    for (const int model : {vehicle::Hatchback, vehicle::Saloon, vehicle::OffRoader, vehicle::SwatTruck})
        drivers.push_back(
            std::make_unique<TestDriver>(model, Vec3(static_cast<float>(drivers.size()) * Apart, 0.02f, 0)));
    Pass(1);
    for (const auto &driver : drivers) {
        driver->Start();
        Launch(*driver, 60 / 3.6f);
        driver->gas.pressed = driver->right.pressed = true;
    }
    Pass(1.2f);
    std::vector<float> lean, turned, way(drivers.size());
    for (const auto &driver : drivers) {
        // The right axis of a level car is at 90 degrees to the vertical, so the difference is the
        // roll. 86.5 and 93.5 both give 3.5, whichever side it leans to.
        lean.push_back(std::abs(90 - Angle(driver->car.RightAxis(), Up)));
        turned.push_back(driver->car.Angles().y);
        Launch(*driver, 100 / 3.6f);
        driver->brake.pressed = true;
    }
    for (int frame = 0; frame < 200; ++frame) {
        PassFrame();
        // A brake that is held on turns into reverse, so z is only followed until then. What
        // remains is the place where the vehicle stopped, and as it was launched from zero, that
        // is its braking distance.
        for (std::size_t i = 0; i < drivers.size(); ++i)
            if (!drivers[i]->controller.Reversing) way[i] = drivers[i]->car.Position().z;
    }
    EXPECT_GT(lean[3], 3.5f);
    EXPECT_GT(lean[2], lean[1] * 1.5f);
    EXPECT_GT(turned[1], turned[2] * 1.15f);
    EXPECT_GT(turned[2], turned[3] * 1.05f);
    // If the hatchback stops after 40 m, the off-roader must need more than 46 m and the truck
    // more than 52 m.
    EXPECT_GT(way[2], way[0] * 1.15f);
    EXPECT_GT(way[3], way[0] * 1.3f);
}

TEST_F(DrivingTest, StepsAreClimbedAndWallsLetGo) {
    PaveStreet(-2, 4, -3, 4);
    const Drivers drivers = Everybody();
    // The step begins at z = 30 and ends at 50, well short of the wall, whose near face is at 89.
    SceneObject::New("step").Add<BoxCollider>().Set({0, 0, 40}, {1400, 0.5f, 20}); // a quarter of a metre high
    for (float x = -700; x < 700; x += 50) // the contacts of one long box may point into it
        SceneObject::New("wall").Add<BoxCollider>().Set({x + 25, 5, 90}, {50, 10, 2});
    Pass(1);
    for (const auto &driver : drivers)
        driver->Start();
    for (const float speed : {25 / 3.6f, 50 / 3.6f, 80 / 3.6f}) {
        for (const auto &driver : drivers) {
            driver->Release();
            driver->info.SetVehiclePosition({driver->car.Position().x, 0.02f, 24}, Zero);
            driver->body.SetVelocity(Forward * speed);
            driver->gas.pressed = true;
        }
        // This is the time for 14 m at the launch speed, from z = 24 to 38, so a vehicle that
        // isn't held up is measured on top of the step. At 25 km/h it is about two seconds.
        Pass(14 / speed);
        for (const auto &driver : drivers)
            EXPECT_GT(driver->Speed(), speed * 0.75f) << driver->info.modelId << " is stopped by a step";
    }
    // Now they start beyond the step, with 19 m between their origin and the face of the wall, and
    // run into it with no pedal pressed.
    for (const auto &driver : drivers) {
        driver->Release();
        driver->info.SetVehiclePosition({driver->car.Position().x, 0.02f, 70}, Zero);
        driver->body.SetVelocity(Forward * (50 / 3.6f));
    }
    Pass(2);
    std::vector<float> stood;
    for (const auto &driver : drivers) {
        // The place is noted while they stand at the wall. Reversing must take each more than a
        // metre away from it within three seconds.
        stood.push_back(driver->car.Position().z);
        driver->brake.pressed = true; // and then backwards
    }
    Pass(3);
    for (std::size_t i = 0; i < drivers.size(); ++i)
        EXPECT_LT(drivers[i]->car.Position().z, stood[i] - 1) << drivers[i]->info.modelId << " sticks to the wall";
}

TEST_F(DrivingTest, NobodyIsCaughtBetweenAWallAndAPost) {
    PaveStreet(-2, 2, -2, 2);
    TestDriver driver(vehicle::Saloon, {0, 0.02f, 0});
    // Both obstacles are placed by the length of the car, so that the gaps stay small for any
    // size: the face of the wall lies 5 cm beyond half the length in front, that of the post 5 cm
    // beyond it behind, half a metre to the right.
    const float half = driver.info.carObstacle->size.z / 2;
    SceneObject::New("wall").Add<BoxCollider>().Set({0, 2, half + 0.55f}, {40, 4, 1});
    SceneObject::New("post").Add<BoxCollider>().Set({0.5f, 2, -half - 0.15f}, {0.2f, 4, 0.2f});
    Pass(1);
    driver.Start();
    driver.left.pressed = true;
    // With the wheel held to the left, four rounds of three seconds forwards and three backwards
    // have to work the car out of the gap.
    for (int tries = 0; tries < 4; ++tries) {
        driver.gas.pressed = true, driver.brake.pressed = false;
        Pass(3);
        driver.gas.pressed = false, driver.brake.pressed = true;
        Pass(3);
    }
    EXPECT_GT(Length(driver.car.Position()), 3);
}

TEST_F(DrivingTest, ThingsOfTheStreetGiveWayOrHold) {
    using city::Thing;
    PaveStreet(-1, 2, -1, 3);
    SceneObject &props = SceneObject::New("props");
    auto &combined = props.Add<PropsMeshCombine>();
    combined.meshFilter = props.Add<MeshRenderer>([](MeshRenderer &shown) {
        shown.mesh = std::make_shared<Mesh>();
        shown.mesh->AddBox(Zero, One, {});
    });
    auto &night = props.Add<city::NightLamps>();
    // The slow round must leave everything standing, the fast one must break it. The conditions on
    // speed below only tell these two rounds apart.
    for (const float speed : {3.0f, 14.0f}) {
        std::vector<std::pair<std::unique_ptr<TestDriver>, LightHitDestroy *>> meetings;
        for (const Thing thing : {Thing::LampA, Thing::Bench, Thing::PhoneBox, Thing::RedBin}) {
            const float x = static_cast<float>(meetings.size()) * 20;
            // The things stand half a second of travel beyond z = 4: at 5.5 for the slow cars and
            // at 11 for the fast ones. Lanes are 20 m apart, so that no car meets the thing of
            // another.
            SceneObject &object = city::PlaceBreakable(props, {thing, {x, 0, 4 + speed / 2}}, combined, 0, 3, night);
            meetings.emplace_back(
                std::make_unique<TestDriver>(vehicle::Saloon, Vec3(x, 0.02f, 0)), object.Get<LightHitDestroy>());
        }
        Pass(1);
        for (const auto &[driver, thing] : meetings) {
            driver->Start();
            driver->body.SetVelocity(Forward * speed);
            driver->gas.pressed = speed > 5;
        }
        Pass(2);
        for (const auto &[driver, thing] : meetings) {
            SCOPED_TRACE(fmt::format("{} at {} m/s", thing->Object().Name(), speed));
            EXPECT_EQ(thing->IsDestroyed(), speed > 5);
            if (speed > 5) {
                EXPECT_GT(driver->Speed(), speed * 0.75f);
            } else {
                EXPECT_LT(driver->car.Position().z, 4);
                // Holding also means not being pushed along: the thing may be no more than 10 cm
                // from where it was placed.
                EXPECT_LT(Distance(thing->Position(), {driver->car.Position().x, 0, 4 + speed / 2}), 0.1f);
            }
            // For things without a lamp this loop has nothing to check.
            for (const Light *lamp : thing->Object().AllBelow<Light>())
                EXPECT_EQ(lamp->Object().IsActive(), speed < 5) << "a broken lamp is dark";
            // The car goes first and a moment passes, so the mass is read when nothing touches the
            // thing any more.
            driver->car.Destroy();
            Pass(0.1f);
            EXPECT_LT(thing->rigidBody->Mass(), 200) << "the next one breaks it";
            // The next round uses the same lanes again, so the things of this one are cleared
            // away.
            thing->Object().Destroy();
        }
        PassFrame();
    }
}

TEST_F(DrivingTest, GasRollsAnOverturnedCarBackOnItsWheels) {
    PaveStreet(-1, 1, 0, 2);
    float x = 0;
    for (const int model :
        {vehicle::Saloon, vehicle::Van, vehicle::MidEngined, vehicle::SwatTruck, vehicle::FireEngine})
        for (const float roll : {100.0f, 180.0f}) {
            // Each attempt gets a fresh place, 9 m further on, from x = 9 to 90 over the ten
            // attempts. The car is dropped from a height at which it can be turned without
            // touching the ground.
            TestDriver driver(model, {x += 9, 3.2f, 0});
            driver.car.SetAngles({0, 20, roll});
            driver.Start();
            // Three seconds let it fall and come to rest on its side or roof before the gas is
            // pressed.
            Pass(3);
            driver.gas.pressed = true;
            Pass(3);
            // An up axis of 0.95 allows about 18 degrees of tilt, so lying on the side can't pass
            // for standing.
            EXPECT_GT(driver.car.UpAxis().y, 0.95f) << model << " from " << roll;
            driver.car.Destroy();
            driver.pedals.Destroy();
        }
}

TEST_F(DrivingTest, TheViewLooksOverAVehicleHoweverItLies) {
    for (const int model : {vehicle::Saloon, vehicle::FireEngine})
        for (const Vec3 angles : {Zero, Vec3(0, 0, 90), {0, 0, 180}, {-40, 0, 0}, {30, 0, 20}}) {
            TestDriver driver(model, Up * 20.0f);
            // Without input and with a kinematic body the vehicle hangs in the air exactly as it
            // is turned, and neither falling nor rolling disturbs the measurement.
            driver.input.SetEnabled(false);
            driver.body.SetKinematic(true);
            driver.car.SetAngles(angles);
            ThirdPersonCamera::Instance->focusTarget = driver.info.cameraFocus;
            Pass(0.1f);
            // The highest of the eight corners of the obstacle box, taken in world space, is the
            // top of the vehicle in this pose. A box 2 m wide that lies on its side reaches 1 m
            // above its middle. The focus may be at most half a metre below that.
            const Vec3 half = driver.info.carObstacle->size / 2.0f, middle = driver.info.carObstacle->centre;
            float highest = 0;
            for (const float x : {-half.x, half.x})
                for (const float y : {-half.y, half.y})
                    for (const float z : {-half.z, half.z})
                        highest = std::max(highest, driver.car.ToWorld(middle + Vec3(x, y, z)).y);
            EXPECT_GT(driver.info.cameraFocus->Position().y, highest - 0.5f)
                << model << " at " << angles.x << " " << angles.z;
        }
}

TEST_F(DrivingTest, TheHandBrakeBringsTheTailRound) {
    PaveStreet(-2, 3);
    TestDriver driver(vehicle::Saloon, Up * 0.02f);
    Pass(1);
    driver.Start();
    Launch(driver, 18);
    driver.right.pressed = driver.handBrake.pressed = true;
    Pass(0.9f);
    // The angle runs from the nose to the path. In this bend to the right a negative one means
    // that the nose points further right than the car moves, so the tail has come out.
    const float slide = SignedAngle(driver.car.ForwardAxis(), driver.body.Velocity(), Up);
    EXPECT_GT(driver.car.Angles().y, 40);
    EXPECT_LT(slide, -8);
    driver.Release();
    driver.gas.pressed = true;
    Pass(1.5f);
    EXPECT_LT(std::abs(SignedAngle(driver.car.ForwardAxis(), driver.body.Velocity(), Up)), 5)
        << "and can be caught again";
}

TEST_F(DrivingTest, SpeedsAreMeasuredSquaredAndLimitTheSteering) {
    PaveStreet(-1, 1);
    TestDriver driver(vehicle::Saloon, Up * 0.02f);
    // With the input switched off, the steering tested below is what the calls of Move hand over.
    driver.input.canControl = false;
    driver.input.SetEnabled(false);
    Pass(0.5f);
    CarController &car = driver.controller;
    driver.body.SetVelocity(Forward * 10.0f);
    // The controller measures speed as the square of metres per second times the unit's factor: 10
    // m/s gives 100 * 3.6 = 360, or 223.7 in miles. A plain speed is converted to the same measure
    // before comparing: 30 km/h becomes 30 * 30 / 3.6 = 250.
    EXPECT_NEAR(car.CalculateSpeed(), 360, 0.5f);
    EXPECT_FLOAT_EQ(car.ConvertSpeed(30), 250);
    car.m_SpeedType = SpeedUnit::MPH;
    EXPECT_NEAR(car.CalculateSpeed(), 223.7f, 0.5f);
    EXPECT_NEAR(car.ConvertSpeed(30), 402.336f, 0.01f);
    car.m_SpeedType = SpeedUnit::KPH;

    car.m_MaximumSteerAngle = 30;
    struct Case {
        float steering, speed, angle;
    };
    // The angle grows with the square of the steering and is then cut off by a limit that falls
    // with speed. Half steering at rest gives 30 * 0.25 = 7.5 degrees. Full steering at 2250,
    // which is 90 km/h, is held at 6. A small 0.15 gives 0.675 at any speed here, so the limit
    // clamps and doesn't scale.
    for (const Case &one :
        {Case{0.5f, 0, 7.5f}, {1, 2250, 6}, {-1, 9000, -6}, {0.15f, 0, 0.675f}, {0.15f, 9000, 0.675f}}) {
        car.Move(one.steering, 0, 0, 0, one.speed);
        EXPECT_NEAR(car.m_SteerAngle, one.angle, 1e-3f) << one.steering << " at " << one.speed;
    }
    // Other players' wheels turn evenly, and back without going past the middle
    car.multiplayerControlled = true;
    car.m_SteerAngle = 0;
    // Eight calls have to cover the full 30 degrees, so each turns the wheel by 3.75 on average or
    // more.
    for (int step = 0; step < 8; ++step)
        car.Move(1, 0, 0, 0, 100);
    EXPECT_FLOAT_EQ(car.m_SteerAngle, 30);
    for (int step = 0; step < 8; ++step) {
        car.Move(0, 0, 0, 0, 100);
        EXPECT_GE(car.m_SteerAngle, 0);
    }
    EXPECT_EQ(car.m_SteerAngle, 0);
}

TEST_F(DrivingTest, TheBrakeStopsFirstAndThenReverses) {
    PaveStreet(-1, 2);
    TestDriver driver(vehicle::Saloon, Up * 0.02f);
    Pass(0.5f);
    driver.Start();
    driver.body.SetVelocity(Forward * 8.0f);
    driver.brake.pressed = true;
    // After so short a time the car still rolls forwards, so the pedal must act as a brake:
    // lights[0] is on and reverse isn't engaged.
    Pass(0.3f);
    EXPECT_FALSE(driver.controller.Reversing);
    EXPECT_TRUE(driver.info.lights[0]->IsActive());
    driver.gas.pressed = true; // both: it brakes, stands, and gathers force for the start
    Pass(4);
    EXPECT_LT(driver.Speed(), 0.05f);
    EXPECT_GT(driver.controller.m_LaunchBoost, 1.5f);
    // The brake has been down since the beginning. Letting go of the gas leaves it alone on a
    // standing car, and that is what engages reverse and changes lights[0] for lights[2].
    driver.gas.pressed = false;
    Pass(1);
    EXPECT_TRUE(driver.controller.Reversing);
    EXPECT_TRUE(driver.info.lights[2]->IsActive());
    EXPECT_FALSE(driver.info.lights[0]->IsActive());
    EXPECT_LT(driver.body.Velocity().z, -0.5f);
}

TEST_F(DrivingTest, FuelBurnsWithSpeedAndAnEmptyTankPullsNoMore) {
    PaveStreet(-1, 2);
    TestDriver driver(vehicle::Saloon, Up * 0.02f);
    CarController &car = driver.controller;
    struct Case {
        float speed, perSecond;
    };
    // Fifty calls count as one second. The use is the speed divided by 10000, but at least 0.01
    // and at most 0.6: at 3000 each call takes 0.006, which makes 0.3, and 20000 burns no more
    // than 6000.
    for (const Case &one : {Case{0, 0.01f}, {3000, 0.3f}, {6000, 0.6f}, {20000, 0.6f}}) {
        driver.info.SetFuel(50);
        car.CurrentSpeed = one.speed;
        for (int step = 0; step < 50; ++step)
            car.CalculateFuel();
        EXPECT_NEAR(driver.info.GetFuel(), 50 - one.perSecond, 1e-3f) << one.speed;
    }
    Pass(0.5f);
    driver.Start();
    driver.info.SetFuel(0);
    driver.gas.pressed = true;
    Pass(2);
    EXPECT_LT(driver.Speed(), 0.05f);
    driver.gas.pressed = false;
    // Reverse is tried too, as it is reached by another pedal and must need fuel as well.
    driver.brake.pressed = true;
    Pass(2);
    EXPECT_LT(driver.Speed(), 0.05f) << "nor backwards";
}

TEST_F(DrivingTest, PedalsAreRampedAndTapsOnlyCountOnMotorcycles) {
    PaveStreet(-1, 2);
    for (const int model : {vehicle::Saloon, vehicle::Motorcycle}) {
        SCOPED_TRACE(model);
        TestDriver driver(model, Up * 0.02f);
        driver.gas.pressed = true;
        PassFrame(0.02f);
        // The gas rises by 5 per second, so 0.02 s gives 0.1 and ten such frames the full 1.
        // Letting go isn't ramped and takes a single frame.
        EXPECT_FLOAT_EQ(driver.input.gas, 0.1f);
        for (int frame = 0; frame < 9; ++frame)
            PassFrame(0.02f);
        EXPECT_FLOAT_EQ(driver.input.gas, 1);
        driver.gas.pressed = false;
        PassFrame(0.02f);
        EXPECT_EQ(driver.input.gas, 0);

        driver.left.pressed = true;
        PassFrame(0.05f);
        // Cars steer in at 10 per second and motorcycles at half that rate.
        EXPECT_NEAR(driver.input.steer, model == vehicle::Motorcycle ? -0.25f : -0.5f, 1e-4f);
        driver.left.pressed = false, driver.right.pressed = true;
        // Ramping back from -0.5 would only reach -0.4 in this frame. A positive value shows that
        // changing sides starts from zero.
        PassFrame(0.01f);
        EXPECT_GT(driver.input.steer, 0) << "from the middle at once";
        driver.Release();
        Pass(1); // no tap is remembered that long

        // Four edges are two full taps, as the gas is up beforehand. The check comes before each
        // frame, so it shows that three edges aren't enough yet; the value is looked at again
        // after the fourth and must have faded 0.7 s later.
        for (int edge = 1; edge <= 4; ++edge) {
            driver.gas.pressed = !driver.gas.pressed;
            EXPECT_EQ(driver.controller.IntermittentAccelInput, 0) << edge;
            PassFrame(0.1f);
        }
        PassFrame(0.1f);
        EXPECT_EQ(driver.controller.IntermittentAccelInput > 0, model == vehicle::Motorcycle);
        Pass(0.7f);
        EXPECT_EQ(driver.controller.IntermittentAccelInput, 0);
        driver.pedals.Destroy();
        driver.car.Destroy();
        PassFrame();
    }
}

TEST_F(DrivingTest, MotorcyclesStandLeanAndRearUp) {
    PaveStreet(-1, 4);
    TestDriver driver(vehicle::Motorcycle, Up * 0.02f);
    // The roll is needed with a sign, as leaning to the right is negative and would otherwise read
    // as an angle just below 360.
    const auto roll = [&] { return CarController::Get180Angle(driver.car.Angles().z); };
    const SceneObject &stand = *driver.controller.m_MotoParts[3];
    Pass(1);
    // A parked motorcycle leans 4 degrees onto its stand, which is folded out at -50 and goes back
    // to 0 for riding. DeltaAngle is used because -50 and 310 are the same angle.
    EXPECT_NEAR(roll(), 4, 0.5f);
    EXPECT_NEAR(DeltaAngle(stand.LocalAngles().x, -50), 0, 1);
    EXPECT_FALSE(driver.controller.MotoIsCrashed());
    driver.Start();
    Pass(0.5f);
    EXPECT_NEAR(DeltaAngle(stand.LocalAngles().x, 0), 0, 1);

    Launch(driver, 12);
    driver.right.pressed = driver.gas.pressed = true;
    Pass(1);
    EXPECT_NEAR(roll(), -driver.controller.m_MaximumSteerAngle, 4) << "into the bend";
    Launch(driver, 10);
    float highest = 0;
    for (int frame = 0; frame < 75; ++frame) {
        // Three frames on and three off make the quick taps that only motorcycles answer to, and
        // these lift the front wheel.
        driver.gas.pressed = frame / 3 % 2 == 0;
        PassFrame();
        highest = std::max(highest, driver.car.ForwardAxis().y);
    }
    // 0.15 is a nose raised by nearly 9 degrees. The highest value counts, since the front wheel
    // may be down again at the end.
    EXPECT_GT(highest, 0.15f) << "on the rear wheel";
    driver.Release();
    Pass(2);
    EXPECT_EQ(driver.WheelsOff(), 0);
    EXPECT_GT(driver.car.UpAxis().y, 0.99f);

    // It lies where it fell, and whoever mounts sets it up
    driver.input.SetEnabled(false);
    driver.info.PowerEngine(false);
    driver.body.SetVelocity(Zero);
    driver.controller.CurrentSpeed = 0;
    // It is set down at a roll of 60 degrees, where the up axis is exactly 0.5. To get below that
    // it must really fall over and not just stay as it was put.
    driver.info.SetVehiclePosition({0, 0.4f, 20}, {0, 0, 60});
    Pass(2);
    EXPECT_TRUE(driver.controller.MotoIsCrashed());
    EXPECT_LT(driver.car.UpAxis().y, 0.5f);
    driver.input.SetEnabled(true);
    driver.Start();
    Pass(1.5f);
    EXPECT_GT(driver.car.UpAxis().y, 0.99f);
    EXPECT_EQ(driver.WheelsOff(), 0);
}

TEST_F(DrivingTest, MotorcyclesLeftOnStepsStand) {
    PaveStreet(-1, 4);
    // Each step is 0.18 m higher and 0.15 m further back than the one before, a slope of about 50
    // degrees. The boxes are 3 m deep and overlap, so there are no gaps for a wheel.
    for (int step = 0; step < 6; ++step)
        SceneObject::New("step").Add<BoxCollider>().Set(
            {0, 0.09f + 0.18f * static_cast<float>(step), 10 + 0.15f * static_cast<float>(step)}, {60, 0.18f, 3});
    std::vector<SceneObject *> bikes;
    // Seven bikes stand 4 m apart with their noses tilted up by 45 degrees along the steps, each
    // at another yaw, so that wheels and stand meet the edges differently.
    for (const float yaw : {-40.0f, -25.0f, -10.0f, 0.0f, 10.0f, 25.0f, 40.0f})
        bikes.push_back(
            &VehicleTemplate(vehicle::Motorcycle)
                 .Copy(nullptr, {static_cast<float>(bikes.size()) * 4 - 12, 0.75f, 8}, FromAngles(-45, yaw, 2)));
    // Ten seconds are long enough for a slow topple to show. Each must keep the usual lean of 4
    // degrees onto its stand.
    Pass(10);
    for (const SceneObject *bike : bikes)
        EXPECT_NEAR(CarController::Get180Angle(bike->Angles().z), 4, 1);
}

TEST_F(DrivingTest, OneGetsOutWhereThereIsRoom) {
    PaveStreet(-1, 1);
    for (const int model :
        {vehicle::Saloon, vehicle::Van, vehicle::FireEngine, vehicle::Helicopter, vehicle::Motorcycle}) {
        SCOPED_TRACE(model);
        SceneObject &vehicle = VehicleTemplate(model).Copy(nullptr, Up * 0.02f);
        VehicleInfo &info = vehicle.Need<VehicleInfo>();
        Pass(0.5f);
        Vec3 place, angles;
        const int seats = static_cast<int>(info.seats.size());
        for (int seat = 0; seat < seats; ++seat) {
            // The result is the seat whose side is used, and the place is written to the argument.
            // Seats with odd numbers get out on the right, even ones on the left.
            EXPECT_EQ(info.GetExitPosition(seat, place, angles, -1), seat);
            EXPECT_EQ(vehicle.ToLocal(place).x > 0, seat % 2 == 1);
        }
        // A seat number beyond the last is brought back to the last seat.
        EXPECT_EQ(info.GetExitPosition(99, place, angles, -1), seats - 1);

        const auto wall = [](float x) -> SceneObject & {
            SceneObject &made = SceneObject::New("wall");
            made.SetPosition({x, 1.5f, 0});
            made.Add<BoxCollider>([](BoxCollider &box) { box.SetSize({0.2f, 3, 20}); });
            return made;
        };
        const float aside = model == vehicle::Helicopter ? 1.7f : model == vehicle::Motorcycle ? 0.9f : 1.4f;
        // With the left side blocked, the first seat has to give way to the second one's side. A
        // vehicle with a single seat has no such choice.
        SceneObject &left = wall(-aside);
        if (seats > 1) {
            EXPECT_EQ(info.GetExitPosition(0, place, angles, -1), 1);
        }
        SceneObject &right = wall(aside);
        // With both sides blocked the asked seat is returned again, but its place is now a metre
        // from the seat itself.
        EXPECT_EQ(info.GetExitPosition(0, place, angles, -1), 0);
        EXPECT_NEAR(Distance(place, info.seats[0]->Position()), 1, 0.01f) << "on the roof";
        for (SceneObject *object : {&left, &right, &vehicle})
            object->Destroy();
        PassFrame();
    }
}

TEST_F(DrivingTest, ACarFromThePoolHasForgottenWhoRanIntoIt) {
    PaveStreet(-1, 1);
    // The second car starts 7 m behind the first and drives into it at 8 m/s.
    TestDriver stands(vehicle::Saloon, {0, 0.02f, 0}), runs(vehicle::Saloon, {0, 0.02f, -7});
    MPVehicleIdentity &identity = stands.car.Add<MPVehicleIdentity>();
    Pass(0.5f);
    runs.body.SetVelocity(Forward * 8.0f);
    WaitUntil([&] { return identity.IsAstray(stands.car.Position()); });
    stands.car.SetActive(false);
    Pass(0.1f);
    // The other car is moved away while the first is inactive. Otherwise they could touch again on
    // its return, and it would be astray for a new reason.
    runs.car.SetPosition({50, 0.02f, -7});
    stands.car.SetActive(true);
    Pass(0.1f);
    EXPECT_FALSE(identity.IsAstray(stands.car.Position()));
}

TEST_F(DrivingTest, PaintAndColliders) {
    VehicleInfo &car = VehicleTemplate(vehicle::Saloon).Copy(nullptr, Zero).Need<VehicleInfo>();
    VehicleInfo &taxi = VehicleTemplate(vehicle::Taxi).Copy(nullptr, Right * 5.0f).Need<VehicleInfo>();
    car.SetColor(3);
    EXPECT_EQ(car.currentColor, 3);
    // Numbers that stand for no paint leave the current one as it is.
    for (const int absent : {-1, 6, 1000})
        car.SetColor(absent);
    EXPECT_EQ(car.currentColor, 3);
    car.SetColor(Color{0.2f, 0.4f, 0.6f, 1});
    // A free colour has no number in the palette, so the index becomes -1.
    EXPECT_EQ(car.currentColor, -1);
    const int before = taxi.currentColor;
    taxi.SetColor(2);
    EXPECT_EQ(taxi.currentColor, before);

    // Values come twice in a row to show that the call sets a state and doesn't flip it. The
    // driving collider and the simple ones must be opposite every time.
    for (const bool driving : {true, true, false, false, true}) {
        car.ToggleDrivingCollider(driving);
        EXPECT_EQ(car.vehCollider->IsEnabled(), driving);
        for (const Ref<Collider> &collider : car.simpleColliders)
            EXPECT_EQ(collider->IsEnabled(), !driving);
    }
}

}
