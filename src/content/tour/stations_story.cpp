/*
 * Plays a newcomer's first minutes as one chain, and in a second station shows one street at three
 * hours. PlayStory arms the player, puts a parked car and then him on the beach, drives into the
 * sea, and lets him swim out until he drowns and comes back. Each part needs the one before: the
 * car must stand on the beach before a place beside its seat can be worked out, and he must
 * survive the drive to drown on foot.
 */
#include "content/city/city.h"
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "player/character_info.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "ui/death_ui.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"
#include "world/sky_manager.h"

#include <stdexcept>

namespace content {

using namespace game;

namespace {

constexpr Vec2 Beach{-40, -344}; // a few metres from the water
constexpr Vec3 ToTheSea{0, 180, 0};

Vec3 OnBeach() { return OnGround(Beach); }

/// Parked where its driver is about to make a mistake.
VehicleInfo &CarOnBeach() {
    // Takes the first civilian car there is, passing over entries without a vehicle, and moves it.
    // The caller gets a reference to the streamer's car, not a copy.
    for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles) {
        VehicleInfo *car = entry->vehicleInfo.Get();
        if (!car || car->vehicleType != VehicleType::CivilianCar) continue;
        car->SetVehiclePosition(OnBeach() + Up * 0.3f, ToTheSea);
        return *car;
    }
    throw std::runtime_error("the city has no car");
}

}

/// A stranger's first minutes: a weapon in hand, a car, too far into the sea, and back to life.
static void PlayStory(Tour &tour) {
    BeInCity(tour);
    tour.Tap("Weapons");
    tour.Wait(0.7f);
    tour.Picture("weapons", "the weapons he owns");
    WeapsManager &weapons = *WeapsManager::Instance;
    // The menu is closed before the choice, so that it does not cover the buttons pressed next.
    weapons.HideWeapsMenu();
    weapons.SelectWeapon(2);
    tour.Wait(1.5f);
    if (!weapons.CurrentWeapon()) throw std::runtime_error("he owns no weapon");
    // Held while the picture is taken, so it shows the weapon being fired.
    tour.Press("Fire", 1);
    tour.Wait(0.1f);
    tour.Picture("armed", "with a weapon in hand");
    tour.Release(1);

    VehicleInfo &car = CarOnBeach();
    // Reads the seat after the car was moved, and puts him 1.4 beside it, near enough for the
    // button to enter.
    Appear(tour, car.seats.front()->Position() + Vec3(1.4f, 1, 0), ToTheSea);
    car.SetVehiclePosition(OnBeach() + Up * 0.3f, ToTheSea); // respawning puts parked cars back
    tour.Wait(1.5f);
    tour.Tap("Enter vehicle");
    tour.Wait(0.5f);
    tour.Picture("beach", "in a car on the beach");
    tour.Press("Gas", 1);
    tour.Wait(12);
    tour.Release(1);
    // Checked after 12 seconds of gas: he must be alive and still in the car, since the next tap
    // is the one to leave it.
    Expect(player::Lives() && player::Rides(), "the sea took his car, or him");
    tour.Picture("sea", "the sea has stopped the car, and its driver is well");
    tour.Tap("Leave vehicle");
    tour.Wait(1.5f);
    // Stays where he is and only turns: the stick moves him ahead, and ahead has to be the sea.
    PlayerPosition::Instance->SetPlayerPosition(player::Place(), ToTheSea, false, false);
    tour.Press("Move stick", 1, {0, 0.9f});
    tour.WaitUntil("the end", 40, [] { return !player::Lives(); });
    tour.Release(1);
    tour.Wait(2.5f);
    tour.Picture("drowned", "he has drowned; the countdown runs");
    // Being alive is not enough; he must also be in the city before the last picture.
    tour.WaitUntil("the next spawn point", 60, [] { return player::Lives() && InCity(); });
    tour.Wait(1);
    tour.Picture("respawned", "back on a street");
}

/// The same street through the day.
static void WatchTheDay(Tour &tour) {
    Appear(tour, OnGround({-36, 430}) + Up, {0, -22, 0}); // shops, and a street that leads on
    struct {
        float hour;
        const char *name, *seen;
    } hours[] = {
        {12, "noon", "the street at noon"}, {18.05f, "dusk", "the same street at dusk"}, {23, "night", "and at night"}};
    // He does not move between the pictures, so only the light and the life of the street differ.
    for (const auto &one : hours) {
        SkyManager::Instance->SetTime(one.hour, true);
        tour.Wait(0.5f);
        tour.Picture(one.name, one.seen);
    }
    SkyManager::Instance->SetTime(12, false);
}

const Tour::Station storyStation{20, "story", PlayStory};
const Tour::Station dayStation{30, "day", WatchTheDay};

}
