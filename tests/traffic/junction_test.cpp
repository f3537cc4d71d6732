/*
 * Checks who may cross a junction, first by right of arrival and then by traffic lights. Four
 * checkpoints are tied to one RoadIntersection, and the tests ask it with IsFree whether a driver
 * may take a given pair of them. The drivers are bare components that do not move, so a crossing
 * is held only when a test says so.
 */
#include "engine/time.h"
#include "support/world.h"
#include "traffic/car_ai_traffic_driving.h"
#include "traffic/road_checkpoint.h"
#include "traffic/road_intersection.h"
#include "traffic/traffic_lights_manager.h"

using namespace game;

namespace {

/// One junction with an approach from the south and one from the west, which cross.
class JunctionTest : public World {
protected:
    JunctionTest() {
        junction = &SceneObject::New("junction").Add<RoadIntersection>();
        south = &Add(0), west = &Add(90), north = &Add(0), east = &Add(90);
        Pass(0.1f);
    }
    RoadCheckpoint &Add(float yaw) {
        auto &checkpoint = SceneObject::New("checkpoint").Add<RoadCheckpoint>();
        checkpoint.Object().SetRotation(FromAngles(0, yaw, 0));
        // The link goes both ways: the checkpoint knows its junction and the junction lists the
        // checkpoint.
        checkpoint.intersection = junction;
        junction->checkpoints.emplace_back(checkpoint);
        return checkpoint;
    }
    static CarAITrafficDriving &Driver(float yaw) {
        auto &driver = SceneObject::New("driver").Add<CarAITrafficDriving>();
        driver.Object().SetRotation(FromAngles(0, yaw, 0));
        return driver;
    }

    RoadIntersection *junction;
    RoadCheckpoint *south, *west, *north, *east;
};

}

TEST_F(JunctionTest, WhoComesFirstCrossesAndTheOthersWait) {
    CarAITrafficDriving &first = Driver(0), &behind = Driver(0), &crossing = Driver(90);
    const RoadAhead northwards{south, north}, eastwards{west, east};
    // Each approach names the other as closed while it is in use, so the conflict holds from both
    // sides.
    south->closes = {west};
    west->closes = {south};
    EXPECT_TRUE(junction->IsFree(northwards, first));
    junction->HoldIntersection(northwards, first);
    EXPECT_TRUE(junction->IsFree(northwards, first));
    EXPECT_TRUE(junction->IsFree(northwards, behind)) << "in the same direction one follows";
    EXPECT_FALSE(junction->IsFree(eastwards, crossing));
    // The hold was not renewed, and after 2.1 seconds it no longer counts.
    Pass(2.1f);
    EXPECT_TRUE(junction->IsFree(eastwards, crossing)) << "nobody keeps a crossing that he does not use";
}

TEST_F(JunctionTest, LightsTakeTurns) {
    junction->priorityType = PriorityType::TrafficLights;
    south->trafficLightId = 1;
    west->trafficLightId = 2;
    auto &lights = SceneObject::New("lights").Add<TrafficLightsManager>();
    lights.intersections = {junction};
    using enum TrafficColor;
    const CarAITrafficDriving &driver = Driver(0);
    // Passes time until `later` seconds after the coming switch. With the switch due at 20, the
    // clock at 12.5 and `later` 3.2, that is 10.7 seconds.
    const auto next = [&](float later) { Pass(lights.nextSwitchTime - Time::Now() + later); };

    Pass(0.1f);
    EXPECT_EQ(south->getTrafficColor(), Red);
    next(3.2f); // the first after some yellow that nobody sees
    // Either approach may have the first turn, so one more switch may be needed to bring the south
    // its green.
    if (south->getTrafficColor() != Green) next(3.2f);
    EXPECT_EQ(south->getTrafficColor(), Green);
    EXPECT_EQ(west->getTrafficColor(), Red);
    EXPECT_TRUE(junction->IsFree({south, north}, driver));
    EXPECT_FALSE(junction->IsFree({west, east}, driver));
    EXPECT_TRUE(junction->IsFree({north}, driver)) << "no light, no waiting";
    next(0.2f);
    EXPECT_NEAR(std::fmod(Time::Now(), 20), 0.2f, 0.1f) << "on whole multiples, so that two games switch together";
    EXPECT_EQ(south->getTrafficColor(), Yellow);
    EXPECT_EQ(west->getTrafficColor(), Red);
    EXPECT_FALSE(junction->IsFree({south, north}, driver));
    // That makes 3.3 seconds since the switch, when the yellow is over and the west has its turn.
    Pass(3.1f);
    EXPECT_EQ(south->getTrafficColor(), Red);
    EXPECT_EQ(west->getTrafficColor(), Green);
}
