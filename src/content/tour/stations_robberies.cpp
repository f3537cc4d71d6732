#include "content/tour/road.h"
#include "content/tour/robberies.h"

namespace content {

namespace {

enum Business { Petrol1, Petrol2, BetCenter, Jewelry, Casino, Bank, Watches, BlueCorp, StationA };

/// From the street to the win screen.
void RobBank(Tour &tour) {
    BeginAnew(tour);
    RobberyPlay(tour, Bank, [&](const std::string &name, const std::string &seen) {
        tour.Picture("bank-" + name, seen);
    }).Rob();
}

/// The best moment of every other robbery, each left at that.
void SeeOthers(Tour &tour) {
    struct Seen {};
    constexpr struct {
        Business business;
        const char *name, *moment;
    } others[]{{Petrol1, "gas-station", "till"}, {BetCenter, "bet-center", "safe"}, {Jewelry, "jewelry-store", "glass"},
        {Casino, "casino", "blast"}, {Watches, "watch-shop", "glass"}, {BlueCorp, "blue-corp", "copying"},
        {StationA, "death-wish", "evidence"}};
    for (const auto &other : others) {
        BeginAnew(tour);
        try {
            RobberyPlay(tour, other.business, [&](const std::string &name, const std::string &seen) {
                if (name != other.moment) return;
                tour.Picture(other.name, seen);
                throw Seen();
            }).Rob();
        } catch (Seen) {
        }
    }
}

const Tour::Station bankStation{200, "bank-robbery", RobBank};
const Tour::Station othersStation{201, "other-robberies", SeeOthers};

}

}
