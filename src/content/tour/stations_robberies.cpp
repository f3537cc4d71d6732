#include "content/tour/road.h"
#include "content/tour/robberies.h"
#include "core/businesses.h"

namespace content {

namespace {

/// From the street to the win screen.
void RobBank(Tour &tour) {
    BeginAnew(tour);
    RobberyPlay(tour, game::business::CentralBank, [&](const std::string &name, const std::string &seen) {
        tour.Picture("bank-" + name, seen);
    }).Rob();
}

/// The others to the win screen, too; after the best moment of each he hurries.
void RobOthers(Tour &tour) {
    using enum game::business::Number;
    constexpr struct {
        game::business::Number business;
        const char *name, *moment;
    } others[]{{GasStation, "gas-station", "till"}, {SecondGasStation, "other-gas-station", "tills"},
        {BetCenter, "bet-center", "safe"}, {JewelryStore, "jewelry-store", "glass"}, {Casino, "casino", "blast"},
        {WatchShop, "watch-shop", "glass"}, {BlueCorp, "blue-corp", "copying"}, {StationA, "death-wish", "evidence"},
        {StationB, "other-death-wish", "room"}};
    static_assert(std::size(others) == game::business::Count - 1);
    for (const auto &other : others) {
        BeginAnew(tour);
        RobberyPlay play(tour, other.business, [&](const std::string &name, const std::string &seen) {
            if (play.hasty || name != other.moment) return;
            tour.Picture(other.name, seen);
            play.hasty = true;
        });
        play.Rob();
    }
}

const Tour::Station bankStation{198, "bank-robbery", RobBank};
const Tour::Station othersStation{201, "other-robberies", RobOthers};

}

}
