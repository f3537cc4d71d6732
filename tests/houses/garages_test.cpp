/*
 * Parks cars in the city's garages and follows what is kept of them in the settings, under one
 * text for each garage. A car that stands inside for some seconds is written there, survives a
 * return to the menu, and is erased once it has been taken out. Another test works the garage gate
 * from the driver's seat. The player is placed near the garage before time passes, and the long
 * passes give the game time to notice the change.
 */
#include "content/city/city.h"
#include "content/tour/road.h"
#include "content/whole_game.h"
#include "core/layers.h"
#include "core/vehicles.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/settings.h"
#include "player/player_controller.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"

#include <algorithm>

using namespace content;
using namespace game;

class Garages : public WholeGame {};

TEST_F(Garages, KeepAStolenCarAlthoughItsLikesAreUsedElsewhereMeanwhile) {
    ToCity(Team::Robbers);
    const city::City &city = city::TheCity();
    const city::Footprint &garage = city.garages.front();
    // Turns a place on the map into a point in the world: the second map coordinate becomes z, and
    // y is the ground's height plus the given one.
    const auto on = [&](Vec2 place, float height) { return Vec3(place.x, city.HeightAt(place) + height, place.y); };
    Tour fingers{""};
    // Back() points to the rear wall, so this is fourteen metres out in front of the gate.
    const Vec3 drive = on(garage.centre - garage.Back() * 14.0f, 1);
    Appear(fingers, drive, Zero);

    VehicleStreamer &streamer = *VehicleStreamer::Instance;
    Ref<VehicleInfo> car = streamer.SpawnVehicle(vehicle::Hatchback, on(garage.centre, 0.1f),
        YawOf(LookRotation(Vec3(garage.Back().x, 0, garage.Back().y))), false, true, true);
    Pass(12);
    const std::string stored = Settings::GetText("garage0");
    EXPECT_EQ(stored.substr(0, 4), "102,");
    EXPECT_TRUE(car->savedInGarage);

    const city::Spot *far = nullptr;
    // Looks for the robber spawn farthest from the car. The distance is asserted below, since the
    // rest of the test means little unless the player really goes far away.
    for (const city::Spot &spawn : city.robberSpawns)
        if (!far || Distance(spawn.position, car->Position()) > Distance(far->position, car->Position())) far = &spawn;
    ASSERT_GT(Distance(far->position, car->Position()), 250);
    Appear(fingers, far->position + Up, Zero);
    Pass(3);
    // The same vehicle object is now moved about elsewhere in the city. The garage's text must
    // neither follow it nor be cleared by it.
    car->SetVehiclePosition(far->position + Vec3(30, 0, 0)); // as traffic
    Pass(14);
    EXPECT_EQ(Settings::GetText("garage0"), stored);

    Appear(fingers, drive, Zero);
    Pass(14);
    const std::string again = Settings::GetText("garage0");
    EXPECT_EQ(again.substr(0, 4), "102,");
    // Seven commas separate eight fields, so the whole record was written again and not just its
    // beginning.
    EXPECT_EQ(std::count(again.begin(), again.end(), ','), 7) << again;

    // Searched by the flag and not through car, because the vehicle now standing in the garage may
    // be another object.
    for (VehicleInfo *inside : Scenes::Main().All<VehicleInfo>())
        if (inside->savedInGarage) inside->SetVehiclePosition(drive);
    Pass(14);
    EXPECT_EQ(Settings::GetText("garage0"), "") << "a car that was taken out is back in the next game";
}

TEST_F(Garages, AreShutAndOpenedFromTheDriversSeat) {
    ToCity(Team::Robbers);
    const city::City &city = city::TheCity();
    const city::Footprint &garage = city.garages.front();
    const auto on = [&](Vec2 place) { return Vec3(place.x, city.HeightAt(place) + 0.3f, place.y); };
    const Vec2 back = garage.Back();
    Tour fingers{""};
    Appear(fingers, on(garage.centre - back * 14.0f) + Up, Zero);
    Ref<VehicleInfo> car = VehicleStreamer::Instance->SpawnVehicle(vehicle::Hatchback, on(garage.centre + back * 0.8f),
        YawOf(LookRotation(Vec3(back.x, 0, back.y))), false, true, true);
    Pass(2);
    PlayerController::Instance->PutPlayerInVehicle(&car->Object(), 0);
    Pass(1);
    const auto waysOut = [&] {
        return !Physics::Line(on(garage.centre) + Up, on(garage.centre - back * 7.0f) + Up, Bit(layer::Default));
    };
    EXPECT_TRUE(waysOut());
    // The gate starts open, so the first tap shuts it and the second opens it again. A path from
    // outside must be complete both times.
    for (const bool open : {false, true}) {
        fingers.Tap("Car door handle");
        Pass(3);
        EXPECT_EQ(waysOut(), open);
        NavPath way; // officers open it themselves
        Navigation::FindPath(on(garage.centre - back * 7.0f), on(garage.centre + garage.right * 3.5f), way);
        EXPECT_EQ(way.state, NavPath::State::Complete);
    }
    EXPECT_LT(Distance(car->Position(), on(garage.centre + back * 0.8f)), 1) << "the gate leaves the car alone";

    fingers.Tap("Car door handle"); // and drives out beneath it
    // Half the garage's depth in front of its centre is the gateway itself, so the car now stands
    // where the gate comes down. It may not be shoved by half a metre, and the button must be gone
    // afterwards.
    const Vec3 half = on(garage.centre - back * garage.half.y);
    car->SetVehiclePosition(half);
    Pass(4);
    EXPECT_LT(Distance(car->Position(), half), 0.5f);
    EXPECT_FALSE(fingers.Shows("Car door handle"));
}

TEST_F(Garages, AreThereInTheNextGameThoughOnlyOneWasEverUsed) {
    ToCity(Team::Robbers);
    const city::City &city = city::TheCity();
    const city::Footprint &garage = city.garages.back();
    const Vec3 place{garage.centre.x, city.HeightAt(garage.centre) + 0.1f, garage.centre.y};
    Tour fingers{""};
    const Vec3 drive = place - Vec3(garage.Back().x, 0, garage.Back().y) * 14.0f + Up;
    Appear(fingers, drive, Zero);
    VehicleStreamer::Instance->SpawnVehicle(vehicle::Hatchback, place, 0, false, true, true);
    Pass(12);
    // Going to the menu and back sets up the city anew, so the car found below has to come from
    // the settings.
    ToMenu();
    ToCity(Team::Robbers);
    const std::vector<VehicleInfo *> cars = Scenes::Main().All<VehicleInfo>();
    // The flag alone could match a car in another garage, hence the limit of three metres around
    // this one.
    const auto car = std::ranges::find_if(
        cars, [&](const VehicleInfo *one) { return one->savedInGarage && Distance(one->Position(), place) < 3; });
    ASSERT_NE(car, cars.end());
    Appear(fingers, drive, Zero);
    (*car)->SetVehiclePosition(drive);
    Pass(14);
    EXPECT_EQ(Settings::GetText("garage5"), "") << "a car that is fetched at once stands there again in the next game";
}
