/*
 * Sends a traffic car along the plain and looks at what it does about an obstacle: it has to stop
 * for a person and go round a parked car. Both tests let simulated time pass and then judge by the
 * car's position along z.
 */
#include "core/areas.h"
#include "core/vehicles.h"
#include "engine/jobs.h"
#include "engine/navigation.h"
#include "support/street.h"
#include "traffic/car_ai.h"
#include "traffic/road_checkpoint.h"

using namespace game;

class DriverTest : public Street {
protected:
    VehicleInfo &SetOff() {
        SceneObject &ahead = SceneObject::New("Checkpoint");
        // The car starts at z -50 and has 300 metres to go, so it is still under way when the
        // tests look.
        ahead.SetPosition({0, 3, 250});
        VehicleInfo &car = Park(vehicle::Hatchback, {0, 3.05f, -50});
        car.carAI->MakeTrafficCar(&ahead.Add<RoadCheckpoint>());
        return car;
    }
};

TEST_F(DriverTest, StopsForWhoeverStandsOnTheRoad) {
    // The player stands at the origin, where Street has put him, right in the car's way.
    VehicleInfo &car = SetOff();
    Pass(9);
    EXPECT_LT(car.Position().z, -3) << "he runs somebody over";
    Place({30, 4, 0});
    Pass(5);
    EXPECT_GT(car.Position().z, 3) << "he stands although the road is free";
}

TEST_F(DriverTest, PassesACarThatOfficersHaveLeftInTheLane) {
    Place({30, 4, 0});
    constexpr float HalfWidth = 7, HalfLength = 160; // metres
    NavSource source;
    // Two triangles make one carriageway 14 wide and 320 long at the height of the plain.
    source.surfaces.push_back({{{-HalfWidth, 3, -HalfLength}, {-HalfWidth, 3, HalfLength}, {HalfWidth, 3, HalfLength},
                                   {HalfWidth, 3, -HalfLength}},
        {0, 1, 2, 0, 2, 3}, area::Carriageway});
    Navigation::Build(source);
    Jobs::WaitForAll();
    const VehicleInfo &left = Park(vehicle::PoliceSaloon, {0.5f, 3.05f, 0}, 40), &car = SetOff();
    const Vec3 place = left.Position();
    Pass(30);
    EXPECT_GT(car.Position().z, 8);
    EXPECT_LT(Distance(left.Position(), place), 0.3f) << "he pushes it";
    Navigation::Clear();
}
