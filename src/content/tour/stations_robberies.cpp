/*
 * Plays the robberies of all businesses through RobberyPlay, which reports each moment by name to
 * a callback that may take a picture. One station robs the bank in full and then again in the same
 * city; the other goes through the remaining businesses, each in a new game. The hasty flag of a
 * play is set once its pictures no longer matter.
 */
#include "content/tour/road.h"
#include "content/tour/robberies.h"
#include "core/businesses.h"
#include "heists/business_robbery.h"
#include "traffic/car_ai.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"

#include <algorithm>
#include <stdexcept>

namespace content {

namespace {

// Polled by RobBank. Entries without a vehicle are passed over, and carAI is followed only for
// SWAT cars.
bool SwatIsComing() {
    return std::ranges::any_of(game::VehicleStreamer::Instance->spawnedVehicles, [](const auto &one) {
        const game::VehicleInfo *car = one->vehicleInfo.Get();
        return car && car->vehicleType == game::VehicleType::SwatCar && car->carAI->CopOnDuty();
    });
}

/// From the street to the win screen; then once more in the same city.
void RobBank(Tour &tour) {
    constexpr int Bank = game::business::CentralBank;
    BeginAnew(tour);
    RobberyPlay(tour, Bank, [&](const std::string &name, const std::string &seen) {
        tour.Picture("bank-" + name, seen);
    }).Rob();
    // No BeginAnew before this: the bank must still be the one just robbed, or the check on its
    // cash would prove nothing.
    RobberyPlay again(tour, Bank);
    again.hasty = true;
    again.GoThere();
    again.GoIn();
    again.TakeAll();
    if (again.robbery.totalCashStolen < 10000) throw std::runtime_error("a bank that was robbed once stays empty");
    again.robber.WaitUntil("SWAT for the second time", 20, SwatIsComing);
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
    // The bank has its own station, so nine rows stand for a Count of ten. A new business stops
    // the build until it gets a row here.
    static_assert(std::size(others) == game::business::Count - 1);
    for (const auto &other : others) {
        BeginAnew(tour);
        // The callback refers to the play that is still being built on this line, so it must not
        // run before the constructor is done.
        RobberyPlay play(tour, other.business, [&](const std::string &name, const std::string &seen) {
            // One picture for each business: at the gas station all names before "till" are passed
            // over, and after it hasty ends the matter. A moment that never comes leaves no
            // picture.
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
