/*
 * Plays through the maps as a player would, with taps, drags and held buttons, and takes a picture
 * after the steps worth seeing. One station goes from the small map to the big one, touches the
 * bank there and sets a marker; the other drains a car until the small map points to a fuel
 * station. Both read the state of the running game through its singletons to know when a picture
 * is due. The steps build on each other, so the bank can be touched only while the big map is
 * open.
 */
#include "content/tour/tour.h"

#include "content/tour/road.h"
#include "core/businesses.h"
#include "core/game_controller.h"
#include "engine/input.h"
#include "engine/scene.h"
#include "engine/ui.h"
#include "heists/heist_icon.h"
#include "player/the_player.h"
#include "ui/map_ui_manager.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"

#include <stdexcept>

namespace content {

using namespace engine;
using namespace game;

namespace {

/// Moves the map to the bank and touches its icon.
void TouchTheBank(Tour &tour) {
    MapUIManager &map = *MapUIManager::Instance;
    const UiRect &icon = *map.heistIcons.at(business::CentralBank).bigMapIcon->mainRect;
    // Subtracting the icon's own place brings the icon, not the map's origin, to (-300, 340). With
    // an unscaled map and an icon at (500, 200), the root goes to (-800, 140), and -800 + 500 is
    // -300 again.
    map.bigMapRoot->SetAnchoredPosition(Vec2(-300, 340) - icon.AnchoredPosition());
    Input::FingerDown(1, icon.ToScreen({0, 0}));
    tour.Wait(0.1f);
    Input::FingerUp(1);
    tour.WaitUntil("the bank's information", 2, [] { return MapUIManager::Instance->HeistInfoActive(); });
    tour.Wait(2.5f); // its picture is taken meanwhile
    tour.Picture("robbery-panel", "what the bank offers");
}

/// The map that turns with the player, and the one that he looks around on.
void ReadTheMap(Tour &tour) {
    if (!InCity()) BeginAnew(tour);
    tour.Picture("small-map", "the small map below the player's state");
    tour.Drag("Look pad", {260, 0}, 0.5f);
    tour.Wait(0.3f);
    tour.Picture("small-map-turned", "he has turned, and the map with him");
    tour.Tap("Small map");
    tour.WaitUntil("the player's blinking arrow", 2, [] {
        // The arrow blinks, so a picture at just any moment could miss it; the timer has to be
        // below -0.3 as well.
        return MapUIManager::Instance->bigMapData.playerArrow->IsEnabled() &&
               MapUIManager::Instance->blinkTimer < -0.3f;
    });
    tour.Picture("big-map", "the whole city, with the ways out of the game");
    TouchTheBank(tour);
    tour.Drag("Big map", {-120, 60}, 0.6f);
    tour.Wait(0.5f);
    tour.Tap("Add Marker");
    tour.Wait(0.3f);
    tour.Picture("marker", "a marker at the bank, of which he reads");
    tour.Tap("Close map");
    tour.Wait(0.4f);
    tour.Picture("to-the-marker", "the small map points to it");
}

/// The next parked car has hardly any fuel left.
void RunOutOfFuel(Tour &tour) {
    BeInCity(tour);
    const Vec3 here = player::Place();
    VehicleInfo *car = nullptr;
    for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles) {
        VehicleInfo *one = entry->vehicleInfo.Get();
        // Passes over entries without a vehicle, other types, electric cars, which burn no fuel,
        // and whatever moves faster than 1.
        if (!one || one->vehicleType != VehicleType::CivilianCar || one->electricVehicle || one->GetSpeed() > 1)
            continue;
        // Squared distances order the cars just as real ones would; on a tie the earlier car
        // stays.
        if (!car || SquaredDistance(one->Position(), here) < SquaredDistance(car->Position(), here)) car = one;
    }
    if (!car) throw std::runtime_error("there is no car");
    TakeWheel(tour, *car);
    car->fuel = 9;
    tour.Hold("Gas", 1.5f);
    tour.WaitUntil("the way to a fuel station", 5, [] { return MapUIManager::Instance->fuelMarkerShown; });
    tour.Picture("low-fuel", "the small map points to the next fuel station");
}

const Tour::Station map{25, "map", ReadTheMap}, fuel{26, "map: fuel", RunOutOfFuel};

}

}
