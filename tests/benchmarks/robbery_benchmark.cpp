#include "benchmarks/benchmark.h"
#include "content/tour/road.h"
#include "content/tour/robberies.h"
#include "core/businesses.h"
#include "engine/app.h"
#include "engine/object.h"
#include "player/game_manager.h"

#include <algorithm>
#include <fmt/core.h>

using namespace game;

namespace {

/// The work of whole frames: from one frame hook to the next.
class Stopwatch : public Component {
public:
    std::vector<double> frames; // milliseconds

private:
    void OnFrame() override {
        const double now = Worked();
        if (before > 0) frames.push_back(now - before);
        before = now;
    }
    double before = 0;
};

}

/// What one would feel as a hitch: the longest frame up to each moment of a robbery, beside the usual one.
BENCHMARK("the ten robberies") {
    StartGame();
    content::Tour tour("");
    for (int business = 0; business < game::business::Count; ++business) {
        content::BeginAnew(tour);
        auto &watch = GameManager::Instance->Object().AddChild("Stopwatch").Add<Stopwatch>();
        fmt::print("    business {}:", business);
        content::RobberyPlay play(tour, business, [&](const std::string &moment, const std::string &) {
            std::vector<double> frames = std::exchange(watch.frames, {});
            if (frames.empty()) return;
            std::sort(frames.begin(), frames.end());
            fmt::print(" {} {:.1f} ({:.1f})", moment, frames.back(), frames[frames.size() / 2]);
        });
        play.hasty = true;
        play.Rob();
        fmt::print(" ms\n");
    }
    App::Close();
}
