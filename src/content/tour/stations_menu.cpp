/*
 * Taps through the pages of the main menu and pictures them, then does so on other screen shapes
 * and with other stages. The three stations share the screen size, the settings and the menu
 * itself, so what one changes the next would see. Therefore they end on fixed values: a screen of
 * 1280 by 720, both decorations at 0 and the graphics on High.
 */
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "core/game_controller.h"
#include "engine/app.h"
#include "engine/settings.h"
#include "engine/text.h"

namespace content {

namespace {

/// Every page that the home page leads to.
void LookAround(Tour &tour) {
    for (const char *tab : {"Sound", "Graphics", "Controls"}) {
        ToSettings(tour, tab);
        // The conversion to std::string makes this compare letters; == on two plain char pointers
        // would compare addresses. The reset comes before the picture, which thus shows the
        // controls as they are afterwards.
        if (tab == std::string("Controls")) tour.Tap("Reset");
        tour.Picture(fmt::format("settings-{}", engine::ToLower(tab)), "settings");
        tour.Tap("Close");
        tour.Wait(0.6f);
    }
    tour.Tap("Achievements");
    tour.Wait(0.6f);
    tour.Picture("achievements", "what both teams have achieved");
    tour.Drag("Scrolls", {0, 1500}, 0.5f);
    tour.Wait(0.5f);
    tour.Picture("weapon-master", "fights won with each weapon");
    tour.Tap("Close");
    tour.Wait(0.6f);
}

/// Tablets are nearly square, phones long.
void LookOnOtherScreens(Tour &tour) {
    // The usual width stands last so that the screen is left at 1280 by 720.
    for (const auto &[name, width] : {std::pair("tablet", 960), std::pair("long", 1600), std::pair("usual", 1280)}) {
        engine::App::SetScreenSize(width, 720);
        game::GameController::Instance->LoadMainMenu();
        tour.Wait(0.2f);
        tour.WaitUntil("the main menu", 30, InMenu);
        tour.Wait(1);
        tour.Picture(fmt::format("home-{}", name), "the home page on that screen");
        // The last width needs just its home page, as LookAround pictures the other pages; the
        // return skips them and ends the loop.
        if (width == 1280) return;
        for (const char *page : {"Settings", "Achievements"}) {
            tour.Tap(page);
            tour.Wait(0.6f);
            tour.Picture(fmt::format("{}-{}", engine::ToLower(page), name), "the page on that screen");
            tour.Tap("Close");
            tour.Wait(0.6f);
        }
    }
}

/// What festivals and slow machines make of the stage.
void LookAtStages(Tour &tour) {
    // Loads the menu anew, so a setting has to be made before the call. The short wait lets
    // loading begin, lest InMenu answer for the menu that is being left.
    const auto look = [&](const char *name) {
        game::GameController::Instance->LoadMainMenu();
        tour.Wait(0.2f);
        tour.WaitUntil("the main menu", 30, InMenu);
        tour.Wait(5);
        tour.Picture(fmt::format("menu-{}", name), "the stage then");
    };
    for (const char *festival : {"halloweenDecorations", "ChristmasDecorations"}) {
        engine::Settings::SetInt(festival, 1);
        look(festival);
        // Back to 0 before the next round, so that the two festivals don't mix in one picture.
        engine::Settings::SetInt(festival, 0);
    }
    ToSettings(tour, "Graphics");
    tour.Tap("Low");
    tour.Tap("Close");
    look("low");
    ToSettings(tour, "Graphics");
    tour.Tap("High");
    tour.Tap("Close");
    tour.Wait(0.6f);
}

const Tour::Station stages{4, "menu stages", LookAtStages};
const Tour::Station otherScreens{3, "other screens", LookOnOtherScreens};
const Tour::Station menuPages{1, "menu pages", LookAround};

}

}
