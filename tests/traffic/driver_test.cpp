#include "core/vehicles.h"
#include "support/street.h"
#include "traffic/car_ai.h"
#include "traffic/road_checkpoint.h"

using namespace game;

class DriverTest : public Street {};

TEST_F(DriverTest, StopsForWhoeverStandsOnTheRoad) {
    SceneObject &ahead = SceneObject::New("Checkpoint");
    ahead.SetPosition({0, 3, 150});
    VehicleInfo &car = Park(vehicle::Hatchback, {0, 3.05f, -50});
    car.carAI->MakeTrafficCar(&ahead.Add<RoadCheckpoint>());
    Pass(9);
    EXPECT_LT(car.Position().z, -3) << "he runs somebody over";
    Place({30, 4, 0});
    Pass(5);
    EXPECT_GT(car.Position().z, 3) << "he stands although the road is free";
}
