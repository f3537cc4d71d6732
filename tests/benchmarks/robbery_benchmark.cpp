#include "benchmarks/benchmark.h"
#include "engine/app.h"
#include "engine/time.h"
#include "heists/business_robbery.h"
#include "heists/heists_manager.h"
#include "player/player_position.h"

#include <algorithm>
#include <fmt/core.h>

using namespace game;

/// What one would feel as a hitch: the longest frame of the second in which guards draw, compared with the one before.
BENCHMARK("a robbery begins") {
    StartGame();
    const auto longest = [](float seconds) {
        double worst = 0;
        for (float gone = 0; gone < seconds; gone += 1.0f / 60) {
            const double before = Time::RealSeconds();
            App::RunFrame(1.0f / 60);
            worst = std::max(worst, (Time::RealSeconds() - before) * 1000);
        }
        return worst;
    };
    for (const HeistInfo &heist : HeistsManager::Instance->heists) {
        auto &robbery = heist.robberHeist->Need<BusinessRobbery>();
        PlayerPosition::Instance->SetPlayerPosition(robbery.places.centre + Vec3(0, 1, 40), false, false);
        App::Advance(8); // the city around comes
        const double quiet = longest(1);
        const double before = Time::RealSeconds();
        robbery.StartHeist();
        const double start = (Time::RealSeconds() - before) * 1000;
        fmt::print("    business {}: {:.1f} ms before, the start itself {:.2f} ms, then {:.1f} ms\n", robbery.heistId,
            quiet, start, longest(1));
        robbery.ForceEndHeist();
    }
    App::Close();
}
