/*
 * Parks a fire engine in a simulated street and works its water cannon in two ways: by a finger
 * held on the fire button, and by aim messages such as another player sends. The first test
 * measures how far live particles get ahead of the engine, the second which messages change the
 * target yaw.
 */
#include "core/game_controller.h"
#include "core/vehicles.h"
#include "engine/graphics.h"
#include "support/street.h"
#include "vehicles/firetruck_cannon.h"

using namespace game;

class CannonTest : public Street {};

TEST_F(CannonTest, SpraysWhereTheDriverLooksUntilTheEngineStops) {
    VehicleInfo &engine = Park(vehicle::FireEngine, {0, 3.05f, 8});
    FiretruckCannon &cannon = *engine.firetruckCannon;
    GetIn(engine);
    fingers.Press("Car fire", 1);
    Pass(3);
    float reach = 0;
    for (const auto &drop : cannon.fireParticles[0]->Alive())
        reach = std::max(reach, drop.position.z - engine.Position().z);
    EXPECT_GT(reach, 20);
    cannon.ForceStop();
    EXPECT_FALSE(cannon.fireParticles[0]->emitting);
    fingers.Release(1);
}

TEST_F(CannonTest, FollowsAnotherPlayersMessagesInTheirOrder) {
    VehicleInfo &engine = Park(vehicle::FireEngine, {0, 3.05f, 8});
    FiretruckCannon &cannon = *engine.firetruckCannon;
    cannon.MpUpdateReceived(600, 10, 0, true);
    EXPECT_FALSE(cannon.firing) << "its engine is off";
    engine.PowerEngine(true);
    struct Message {
        float time, yaw;
        bool taken;
    };
    // A message is taken when its time is later than that of the last one taken: 640 after 650 is
    // dropped, and so is a second 650 with another yaw.
    for (const Message &one : {Message{650, 20, true}, {640, 30, false}, {650, 35, false}, {0.3f, 40, true},
             {0.4f, 50, true}}) { // the clock begins again after 655 s
        cannon.MpUpdateReceived(one.time, one.yaw, 0, true);
        EXPECT_EQ(cannon.targetYaw == one.yaw, one.taken) << one.time;
    }
    EXPECT_TRUE(cannon.firing);
    GameController::Instance->isMultiplayer = true;
    Pass(1.5f);
    EXPECT_NEAR(cannon.horizontalTransform->LocalAngles().y, 50, 5);
    GameController::Instance->isMultiplayer = false;
}
