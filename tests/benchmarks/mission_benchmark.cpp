/*
 * Plays the start of the cop's mission at each business that is not a station and keeps the
 * longest frame of each step. The game advances by fixed sixtieths, while a frame's cost is read
 * from the real clock.
 */
#include "benchmarks/benchmark.h"
#include "content/scenes/game_scene.h"
#include "core/businesses.h"
#include "core/game_controller.h"
#include "engine/app.h"
#include "engine/jobs.h"
#include "engine/time.h"
#include "heists/business_defence.h"
#include "heists/heists_manager.h"
#include "player/game_manager.h"

#include <array>

using namespace content;

/// What one would feel as a hitch: the longest frames from the call to the fight.
BENCHMARK("a cop's mission begins") {
    StartGame(Number(Team::Cops));
    App::Advance(5);
    for (int business = 0; business < business::Count; ++business) {
        if (business::IsStation(business)) continue;
        auto &mission =
            HeistsManager::Instance->heists[static_cast<std::size_t>(business)].copHeist->Need<BusinessDefence>();
        mission.StartHeist();
        std::array<double, 6> longest{};
        float onTheWay = 0;
        while (onTheWay < 8) {
            // The step is read before the frame runs, so the frame that leaves a step still counts
            // towards it. It also serves as index into the six slots and must stay below 6.
            const int step = mission.heistStep;
            // Because of the &&, time is added only while on duty: after about 4 seconds the area
            // is reported as entered, and at 8 the loop ends.
            if (step == BusinessDefence::OnDuty && (onTheWay += 1.0f / 60) > 4)
                mission.Object().Send("ObjectiveAreaEntered");
            const double before = Time::RealSeconds();
            App::RunFrame(1.0f / 60);
            double &worst = longest[static_cast<std::size_t>(step)];
            worst = std::max(worst, (Time::RealSeconds() - before) * 1000);
        }
        fmt::print("    business {}: behind the loading screen {:.1f} and {:.1f}, scene {:.1f}, dialog {:.1f}, way "
                   "{:.1f} ms\n",
            business, longest[1], longest[2], longest[3], longest[4], longest[5]);
        mission.ForceEndHeist();
        App::Advance(1);
    }
    App::Close();
}
