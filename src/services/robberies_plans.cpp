/*
 * Turns a business number into the plan of its robbery: which work opens it, how long that takes,
 * where it is done and which pieces change state at each stage. PlanOf starts from a fresh Plan
 * and fills in just the fields a business needs, so whatever a case leaves out keeps Plan's own
 * default. Nothing is kept between calls.
 */
#include "core/businesses.h"
#include "heists/online_robberies.h"
#include "services/robberies.h"

/// What has to be done in each business, and for how long.
namespace services {

using namespace game;

Robberies::Plan Robberies::PlanOf(int business, const BusinessPlaces &places) {
    // Running and Done are the same state number, 2; the two names only tell whether a piece is at
    // work or finished.
    enum { Off = 0, On = 1, Running = 2, Done = 2 };
    Plan plan;
    // Shared by the two shops with a safe. Pieces are counted from first, so the same offsets fit
    // either shop; the bet center's call gives opensAfter 67 and a hoard of 60 seconds.
    const auto safe = [&](int first, float drills, float taking) {
        using namespace pieces::safe;
        plan.work = Work::Drill;
        plan.seconds = 10;
        plan.opensAfter = drills;
        plan.place = places.plantDrillObjective;
        plan.doneStep = HeistState::DrillMounted;
        plan.openStep = HeistState::SafeOpen;
        plan.done = {{first + pieces::safe::Drill, Running}};
        plan.opened = {{first + pieces::safe::Drill, On}, {first + pieces::safe::Door, On}, {first + Money, On}};
        plan.hoards = {
            {.place = plan.place, .seconds = taking, .emptied = {{first + Money, Off}, {first + Notes, On}}}};
    };
    // A business without a case here gets the plan back untouched.
    switch (business::Number(business)) {
    case business::BetCenter:
        safe(pieces::safe::FirstAtBets, 67, 60);
        break;
    case business::JewelryStore:
        safe(pieces::safe::FirstAtJewels, 50, 40);
        plan.cases = pieces::Jewels;
        break;
    case business::WatchShop:
        plan.cases = pieces::Watches;
        break;
    case business::Casino:
    case business::CentralBank: {
        using namespace pieces::vault;
        plan.work = Work::Bomb;
        plan.seconds = 12.5f;
        plan.opensAfter = 20;
        plan.place = places.plantBombObjective;
        plan.doneStep = HeistState::BombPlanted;
        plan.openStep = HeistState::VaultOpen;
        plan.done = {{Charges, On}};
        // The charges that done switched on go off here as the explosion and fragments come on;
        // settled then ends the explosion and puts the fragments into state 2.
        plan.opened = {
            {pieces::vault::Door, On}, {Charges, Off}, {Explosion, On}, {Fragments, On}, {pieces::vault::Money, On}};
        plan.settled = {{Explosion, Off}, {Fragments, Done}};
        plan.hoards = {{.room = places.collectTrigger,
            .seconds = 120,
            .emptied = {{pieces::vault::Money, Off}, {pieces::vault::Bare, On}}}};
        break;
    }
    case business::BlueCorp: {
        using namespace pieces::servers;
        // Neither doneStep nor opensAfter is set for hacking, so both stay at Plan's defaults.
        plan.work = Work::Hacking;
        plan.seconds = 12.5f;
        plan.place = places.startHackingObjective;
        plan.openStep = HeistState::AccessGranted;
        plan.console = Console;
        plan.opened = {{Console, Done}, {Screen, On}};
        plan.hoards = {{.room = places.collectTrigger, .seconds = 120, .screen = Screen}};
        break;
    }
    case business::StationA:
    case business::StationB:
        using namespace pieces::evidence;
        plan.hoards = {{.room = places.collectTrigger,
            .seconds = 120,
            .emptied = {{pieces::evidence::Money, On}, {pieces::evidence::Bare, On}}}};
        break;
    case business::GasStation:
    case business::SecondGasStation: {
        using namespace pieces::tills;
        // Only the first till names its worth; the second leaves that field at its default.
        constexpr int InTheFirst = 1500;
        plan.hoards = {{.place = places.cashRegister1,
                           .seconds = 20,
                           .touched = {{Drawer, On}, {pieces::tills::Notes, On}},
                           .emptied = {{pieces::tills::Notes, Off}},
                           .worth = InTheFirst},
            {.place = places.cashRegister2,
                .seconds = 20,
                .touched = {{SecondDrawer, On}, {SecondNotes, On}},
                .emptied = {{SecondNotes, Off}}}};
        plan.emptied = {{Coins, On}};
        break;
    }
    }
    return plan;
}

}
