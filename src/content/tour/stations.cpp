#include "content/tour/city_views.h"
#include "content/tour/stations_crew.h"
#include "content/tour/stations_kit.h"
#include "content/tour/stations_player.h"
#include "content/tour/stations_screen.h"
#include "content/tour/stations_story.h"
#include "content/tour/stations_vehicles.h"
#include "content/tour/stations_weapons.h"
#include "content/tour/tour.h"

#include "content/tour/road.h"
#include "core/game_controller.h"
#include "menu/main_menu.h"

namespace content {

using namespace engine;
using namespace game;

namespace {

void Start(Tour &tour) {
    tour.Wait(0.1f);
    tour.Picture("loading", "the loading screen");
    tour.WaitUntil("the main menu", 30, InMenu);
    tour.Wait(1);
    tour.Picture("menu", "the main menu with a button for each team");
}

void Robber(Tour &tour) {
    tour.Tap("Robbers");
    tour.WaitUntil("the city", 60, InCity);
    tour.Wait(1);
    tour.Picture("robber", "a robber in the city");
}

void BackToMenu(Tour &tour) {
    GameController::Instance->LoadMainMenu();
    tour.Wait(0.2f);
    tour.WaitUntil("the main menu", 30, InMenu);
    tour.Picture("menu-again", "back in the main menu");
}

void Cop(Tour &tour) {
    tour.Tap("Cops");
    tour.WaitUntil("the city", 60, InCity);
    tour.Wait(1);
    tour.Picture("cop", "a cop in the city");
}

}

const std::vector<Tour::Station> &Tour::Stations() {
    static const std::vector<Station> stations{{"start", Start}, {"robber", Robber}, {"story", PlayStory},
        {"day", WatchTheDay}, {"back to the menu", BackToMenu}, {"kit", ShowPages}, {"cop", Cop},
        {"crew", PlayWithCrew}, {"screen", ReadTheScreen}, {"people", MeetPeople}, {"range", VisitRange},
        {"vehicles: a new game", [](Tour &tour) { BeginAnew(tour); }}, {"vehicles: car", DriveCar},
        {"vehicles: motorcycle", RideMotorcycle}, {"vehicles: fall", FallOffMotorcycle}, {"vehicles: fuel", Refuel},
        {"vehicles: helicopter", FlyHelicopter}, {"vehicles: water", SprayWater}, {"vehicles: patrol", PatrolAtNight},
        {"player: move", MoveOnFoot}, {"player: outside", LookFromOutside}, {"player: doors", UseDoors},
        {"player: fall", Fall}, {"player: taser", LoseControl}, {"player: screens", HoldOtherScreens},
        {"the city", LookAtCity}};
    return stations;
}

}
