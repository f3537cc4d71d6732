#include "content/city/city.h"
#include "content/tour/errand.h"
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "core/businesses.h"
#include "core/vehicles.h"
#include "engine/settings.h"
#include "engine/ui.h"
#include "player/the_player.h"
#include "ui/first_steps.h"
#include "ui/objectives_ui.h"
#include "vehicles/vehicle_streamer.h"
#include "weapons/weaps_manager.h"

#include <algorithm>

namespace content {

using namespace game;

namespace {

using Step = FirstSteps::Step;

void AwaitAdvice(Tour &tour, const std::string &title, float mostSeconds) {
    tour.WaitUntil(title, mostSeconds, [&] {
        return ObjectivesUI::Instance->NotificationVisible() &&
               ObjectivesUI::Instance->notificationTitle->Text().find(title) != std::string::npos;
    });
    tour.Wait(0.4f);
}

/// What a newcomer is told, who does only what the screen suggests.
void FollowAdvice(Tour &tour) {
    Settings::Remove("firstSteps");
    BeginAnew(tour);
    WeapsManager &weapons = *WeapsManager::Instance;
    Errand robber(tour);
    const city::Spot &street = FrontDoor(business::GasStation).outside;
    Appear(tour, street.position, {0, street.yaw + 180, 0});
    robber.EnterBusiness(business::GasStation);
    AwaitAdvice(tour, "ROB THIS PLACE?", 10);
    tour.Picture("unarmed", "he stands in the first shop with empty hands");
    Expect(FirstSteps::Invites({Step::Weapon}), "nothing shows where the weapons are");
    tour.Tap("Weapons");
    tour.Wait(0.7f);
    tour.Picture("choice", "any of these will do");
    tour.Tap("Pistol2");
    tour.WaitUntil("a weapon in hand", 5, [&] { return weapons.CurrentWeapon() != nullptr; });
    tour.Wait(1);
    Expect(!FirstSteps::Invites({Step::Weapon}), "he has taken a weapon, and is still told to");

    BeginAnew(tour);
    tour.Tap("Small map");
    tour.Wait(1);
    tour.Tap("Close map");
    const Stretch way = StretchNear(player::Place());
    robber.spared = [] { return ObjectivesUI::Instance->NotificationVisible(); };
    for (const float far : {35.0f, -35.0f}) // one of them leads away from his mates
        robber.WalkTo(way.At(far));
    robber.spared = nullptr;
    robber.LetGo();
    AwaitAdvice(tour, "Your crew is waiting!", 3);
    tour.Picture("crew", "his crew stands behind him");
    tour.Tap("Characters");
    tour.Wait(0.7f);
    tour.Picture("orders", "their orders");
    Expect(!FirstSteps::Invites({Step::Crew}), "he has opened the page, and is still told to");
    tour.Tap("Close characters");
    const city::Spot door = BeforeHouse(7, 0, 9);
    Appear(tour, door.position, {0, door.yaw, 0});
    AwaitAdvice(tour, "ROB THIS HOUSE?", 10);
    tour.Picture("house", "a house that opens");

    const auto garage = std::ranges::find(city::TheCity().openBuildings, "Garage", &city::OpenBuilding::name);
    const Vec2 middle = garage->area.centre, back = garage->area.Back();
    VehicleStreamer::Instance->SpawnVehicle(vehicle::Hatchback, OnGround(middle) + Up * 0.3f, 0, true, true, false);
    Appear(tour, OnGround(middle - back * (garage->area.half.y + 8)) + Up, {0, YawOf(city::OnGround(back, 0)), 0});
    tour.Wait(5); // until nobody speaks of the house
    tour.Picture("garage", "where cars are kept for the next game");
    Appear(tour, OnGround(middle - back * (garage->area.half.y - 1)) + Up, {0, YawOf(city::OnGround(back, 0)), 0});
    AwaitAdvice(tour, "Parked!", 20);

    BeginAnew(tour, "Cops");
    AwaitAdvice(tour, "Robberies are reported!", 20);
    tour.Picture("calls", "a cop hears of calls");
    tour.Tap("Small map");
    tour.Wait(1);
    Expect(!FirstSteps::Invites({Step::Call}), "he looks at the map, and is still told to");
    BeginAnew(tour);
}

const Tour::Station station{22, "first steps", FollowAdvice};

}

}
