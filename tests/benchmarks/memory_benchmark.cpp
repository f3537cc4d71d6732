#include "benchmarks/benchmark.h"
#include "content/tour/road.h"
#include "core/game_controller.h"
#include "core/world_numbers.h"
#include "engine/app.h"
#include "engine/drawing.h"
#include "engine/jobs.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"

using namespace game;

/// With all that a picture needs, which lies in the same memory without a graphics card.
BENCHMARK("memory: ten times between menu and city") {
    StartGame(0, true);
    content::Tour tour("");
    const auto look = [&] {
        App::Advance(3);
        drawing::ShowFrame(0.5f);
        Jobs::WaitForAll();
        return Held("VmRSS");
    };
    Report("in the first city", look(), "MB");
    for (int change = 1; change <= 10; ++change) {
        GameController::Instance->LoadMainMenu();
        tour.WaitUntil("the menu", 60, content::InMenu);
        const double menu = look();
        content::BeginAnew(tour);
        const double city = look();
        if (change == 1 || change == 10) {
            Report(fmt::format("in the menu after {} games", change), menu, "MB");
            Report("in the next city", city, "MB");
        }
    }
    Report("at most", Held("VmHWM"), "MB");
    App::Close();
}

/// Streets, houses and businesses come and go, and what was made for them is kept as long as it may be needed again.
BENCHMARK("memory: all over the city in one life") {
    StartGame(0, true);
    content::Tour tour("");
    GameManager::Instance->playerCharacterInfo->health->doNotDie = true;
    const auto lookAround = [] {
        for (float yaw = 0; yaw < 360; yaw += 90) {
            GameManager::Instance->Player->SetRotation(FromAngles(0, yaw, 0));
            App::Advance(2);
            drawing::ShowFrame(0.5f);
        }
    };
    for (int stop = 1; stop <= 2 * house::Count; ++stop) {
        const int house = stop * 7 % house::Count; // far from the last one
        content::ComeToHouse(tour, house);
        lookAround();
        content::AwaitHouse(tour, house);
        tour.Tap("Door handle");
        App::Advance(1);
        lookAround();
        if (stop % (house::Count / 2) == 0) Report(fmt::format("after {} houses", stop), Held("VmRSS"), "MB");
    }
    App::Close();
}
