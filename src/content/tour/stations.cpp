/*
 * Leads the tour through loading, the main menu, a life as a robber, back to the menu and a life
 * as a cop. The constants at the end tie each function to a number and a name. Waits with a limit
 * stand before the menu and the city, so that no picture is taken of a screen that is still
 * coming.
 */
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
    // Answered only if its key is there, so a start that goes straight to the menu passes too.
    if (tour.Shows("Accept")) {
        tour.Tap("Options");
        tour.Wait(0.1f);
        tour.Picture("consent", "what he is asked once, before the first menu");
        tour.Tap("Accept");
    }
    tour.Wait(1);
    tour.Picture("menu", "the main menu with a key for each team");
}

void Robber(Tour &tour) {
    GoHome(tour);
    tour.Tap("Robbers");
    tour.WaitUntil("the city", 60, InCity);
    tour.Wait(1);
    tour.Picture("robber", "a robber in the city");
}

void BackToMenu(Tour &tour) {
    GameController::Instance->LoadMainMenu();
    tour.Wait(0.2f);
    tour.WaitUntil("the main menu", 30, InMenu);
    tour.Wait(1);
    tour.Picture("menu-again", "back in the main menu");
}

void Cop(Tour &tour) {
    GoHome(tour);
    tour.Tap("Cops");
    tour.WaitUntil("the city", 60, InCity);
    tour.Wait(1);
    tour.Picture("cop", "a cop in the city");
}

const Tour::Station start{0, "start", Start}, robber{10, "robber", Robber},
    menuAgain{40, "back to the menu", BackToMenu}, cop{60, "cop", Cop};

}

}
