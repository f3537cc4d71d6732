#include "benchmarks/benchmark.h"
#include "content/tour/road.h"
#include "core/game_controller.h"
#include "engine/app.h"
#include "engine/drawing.h"
#include "engine/jobs.h"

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
