#include "content/tour/road.h"
#include "content/tour/tour.h"

#include "content/businesses/places.h"
#include "core/game_manager.h"
#include "engine/graphics.h"
#include "heists/business_defence.h"
#include "heists/heists_manager.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "ui/map_ui_manager.h"

#include <stdexcept>

namespace content {

using namespace game;

namespace {

BusinessDefence &Mission(int business) {
    return HeistsManager::Instance->heists.at(static_cast<std::size_t>(business)).copHeist->Need<BusinessDefence>();
}

/// One response as a cop, from the map to the win screen.
void DefendTheBank(Tour &tour) {
    constexpr int bank = 5;
    BeginAnew(tour, "Cops");
    tour.Wait(2);
    BusinessDefence &mission = Mission(bank);
    tour.Tap("Small map");
    tour.Wait(3);
    tour.Picture("map", "the cops' big map: what can be defended");
    MapUIManager::Instance->ShowHeistInfo(mission.heistIconId);
    tour.Wait(1);
    tour.Picture("panel", "the Central Bank's panel");
    tour.Tap("Robbery button");
    tour.WaitUntil("the title", 20, [&] { return mission.heistStep >= 2; });
    tour.Wait(1.5f);
    tour.Picture("title", "some hours later");
    tour.WaitUntil("the begin scene", 20, [&] { return mission.heistStep >= 3; });
    tour.Wait(3);
    tour.Picture("arrival", "the police car drives up");
    tour.WaitUntil("the dialog", 20, [&] { return mission.heistStep >= 4; });
    tour.Wait(1.5f);
    tour.Picture("dialog", "the business's front, and what is to be done");
    tour.WaitUntil("the way", 20, [&] { return mission.heistStep >= 5; });
    tour.Wait(2);
    tour.Picture("way", "a minute to get there");
}

const Tour::Station bankStation{620, "defence: bank", DefendTheBank};

}

}
