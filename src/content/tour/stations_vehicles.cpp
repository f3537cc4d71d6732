/*
 * Stations in which the player takes a vehicle that the city has parked, works it through the
 * buttons on the screen and has pictures taken on the way. GetIn finds the vehicle and puts him at
 * its wheel, and Halt and GetOut end a ride. Finger 1 holds the pedal or the trigger while finger
 * 2 steers or turns the view, so finger 1 has to be lifted before a Tap or Hold, which use it too.
 * Captions carry measured distances, heights or fuel, so that a picture can be judged by its line
 * in the output.
 */
#include "content/city/city.h"
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "core/layers.h"
#include "core/vehicles.h"
#include "engine/physics.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "vehicles/car_controller.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"
#include "world/sky_manager.h"

#include <stdexcept>
#include <tuple>

namespace content {

using namespace game;

namespace {

// Not a model but a wish for any civilian car that is not electric, which also suits Refuel.
constexpr int AnyCar = 0;

/// One that the city has parked there: others are gone when he appears beside them.
VehicleInfo &Nearest(int model) {
    VehicleInfo *nearest = nullptr;
    const auto far = [](const VehicleInfo &vehicle) { return Distance(vehicle.Position(), player::Place()); };
    for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles) {
        VehicleInfo *vehicle = entry->vehicleInfo.Get();
        // Only entries marked as static count. AnyCar is matched by type, every other value by the
        // exact model.
        if (!vehicle || !entry->_static ||
            (model == AnyCar ? vehicle->vehicleType != VehicleType::CivilianCar || vehicle->electricVehicle
                             : vehicle->modelId != model))
            continue;
        if (!nearest || far(*vehicle) < far(*nearest)) nearest = vehicle;
    }
    // Ends this try of the station, so callers can use the reference without a check.
    if (!nearest) throw std::runtime_error(fmt::format("the city has no vehicle {}", model));
    return *nearest;
}

VehicleInfo &GetIn(Tour &tour, int model) {
    // He must be in the city first, because Nearest measures from where he stands.
    BeInCity(tour);
    VehicleInfo &vehicle = Nearest(model);
    TakeWheel(tour, vehicle);
    return vehicle;
}

/// Held too long, the brake would drive it backwards.
void Halt(Tour &tour) {
    tour.Press("Brake", 1);
    // Riding is asked first, as he may have fallen off and then there is no current vehicle to ask
    // for its speed. Below 4 counts as standing, and the handbrake takes the rest.
    tour.WaitUntil("standing still", 8,
        [] { return !player::Rides() || PlayerController::Instance->currentVehicle->GetSpeed() < 4; });
    tour.Release(1);
    if (player::Rides()) tour.Hold("Handbrake", 1);
}

// He must still be riding: Tap throws when the button is not on the screen. A motorcyclist may
// have fallen, so RideMotorcycle asks before it calls this.
void GetOut(Tour &tour, const char *button = "Leave vehicle") {
    tour.Tap(button);
    tour.WaitUntil("getting out", 2, [] { return !player::Rides(); });
    tour.Wait(0.5f);
}

}

static void DriveCar(Tour &tour) {
    VehicleInfo &car = GetIn(tour, AnyCar);
    tour.Picture("car", "at the wheel of a parked car");
    const Stretch street = StretchNear(car.Position()); // he may have parked before a wall
    // Set down 0.3 m above the street, it drops onto its wheels during the second that follows.
    // Only then is the starting point taken, so the metres in the caption are driven ones.
    car.SetVehiclePosition(street.At(-20, 2.5f) + Up * 0.3f, {0, street.Heading(), 0});
    tour.Wait(1);
    const Vec3 from = car.Position();
    tour.Press("Gas", 1);
    tour.Wait(3);
    // The second finger steers while the first keeps the gas down, and the picture is taken with
    // both on the screen.
    tour.Press("Steer left", 2);
    tour.Wait(0.4f);
    tour.Picture("driving", fmt::format("driving, {:.0f} m from where it stood", Distance(from, car.Position())));
    tour.Release(2);
    tour.Release(1);
    Halt(tour);
    GetOut(tour);
    tour.Picture("left", "out of the car again");
}

static void RideMotorcycle(Tour &tour) {
    VehicleInfo &bike = GetIn(tour, vehicle::Motorcycle);
    tour.Picture("motorcycle", "on a motorcycle");
    const Vec3 from = bike.Position();
    tour.Press("Gas", 1);
    tour.Wait(2.5f);
    tour.Press("Steer right", 2);
    tour.Wait(0.5f);
    tour.Picture("riding", fmt::format("leaning into a bend, {:.0f} m further", Distance(from, bike.Position())));
    tour.Release(2);
    tour.Release(1);
    Halt(tour);
    if (player::Rides()) GetOut(tour);
}

/// Towards the nearest wall, and how far it is. Less than none while people stand before all of them.
static std::pair<float, float> WallNear(const VehicleInfo &bike) {
    // Half sizes: the box is 1.6 m wide, 1 m high and 6 m long, the length of the run-up in
    // FallOffMotorcycle.
    constexpr Vec3 Run{0.8f, 0.5f, 3}; // metres to each side of its middle
    // Tries 120 headings and returns the first that fits, not the one with the shortest way.
    for (float yaw = 0; yaw < 360; yaw += 3) {
        const Quat heading = AngleAxis(yaw, Up);
        const Vec3 ahead = heading * Forward, middle = bike.Position() + Up * 1.2f;
        float near = 1000, far = 0;
        for (const float side : {-2.0f, 0.0f, 2.0f}) { // a wall is broader than a tree
            // A ray that hits nothing sets the nearest distance to 0 and the farthest to 1000, so
            // one miss of the three refuses the heading.
            const Hit hit =
                Physics::Ray(middle + heading * Right * side, ahead, 80, Bits(layer::Default, layer::Buildings));
            near = std::min(near, hit ? hit.distance : 0), far = std::max(far, hit ? hit.distance : 1000);
        }
        // Over the 4 m between the outer rays, 1.5 m of difference allows a wall up to about 20
        // degrees askew. The box covers the last 6 m: with a wall at 20 m its centre lies at 17
        // and it reaches from 14 to 20, just where the motorcycle will run.
        if (far - near < 1.5f && near > 6 &&
            Physics::InBox(middle + ahead * (near - Run.z), Run, heading, Bits(layer::Character, layer::StreetProps))
                .empty())
            return {yaw, near};
    }
    return {0, -1};
}

/// Full throttle into it.
static void FallOffMotorcycle(Tour &tour) {
    VehicleInfo &bike = GetIn(tour, vehicle::Motorcycle);
    float yaw = 0, way = 0;
    // Searched again each frame, since people walk on and may free a way.
    tour.WaitUntil("a free way to a wall near the motorcycle", 20, [&] {
        std::tie(yaw, way) = WallNear(bike);
        return way > 0;
    });
    const Vec3 ahead = AngleAxis(yaw, Up) * Forward;
    // Six metres before the wall, facing it. WallNear only returns ways longer than that, so the
    // motorcycle moves forwards.
    bike.SetVehiclePosition(bike.Position() + ahead * (way - 6) + Up * 0.1f, {0, yaw, 0});
    tour.Press("Gas", 1);
    // Six metres are too short to gain speed by the engine, so it is given. At 27 m/s the wall
    // comes after about 0.2 s.
    bike.carController->m_Rigidbody->SetVelocity(ahead * 27.0f);
    tour.WaitUntil("the fall", 4, [] { return !player::Rides(); });
    tour.Wait(0.25f);
    tour.Picture("thrown", "thrown over the handlebar");
    tour.Release(1);
    tour.Wait(4);
    // Five metres back along the way it came and turned the same way, so that the motorcycle lies
    // before his eyes.
    PlayerPosition::Instance->SetPlayerPosition(bike.Position() - ahead * 5.0f + Up, {0, yaw, 0}, false, false);
    tour.Wait(1);
    tour.Picture("fallen", "the motorcycle lies where it fell");
}

static void FlyHelicopter(Tour &tour) {
    BeginAnew(tour, "Cops"); // whose helicopter it is: a robber would be warned and hunted
    VehicleInfo &helicopter = GetIn(tour, vehicle::Helicopter);
    SkyManager::Instance->SetTime(12, true);
    tour.Wait(0.5f);
    tour.Picture("helicopter", "a police helicopter on its yard");
    // Hold lifts finger 1 again before the stick below is pressed with the same finger.
    tour.Hold("Ascend", 9);
    tour.Wait(3);
    const Vec3 from = helicopter.Position();
    tour.Press("Helicopter stick", 1, {0, 0.9f});
    tour.Wait(5);
    tour.Picture("flight", fmt::format("over the city, {:.0f} m up, {:.0f} m further", helicopter.Position().y,
                               Distance(from, helicopter.Position())));
    tour.Release(1);
    // Six seconds without the stick let the flight calm down before the height is measured. A
    // negative number in the caption means that it sinks.
    tour.Wait(6);
    const float before = helicopter.Position().y;
    tour.Wait(4);
    tour.Picture("hovering", fmt::format("hovering without hands, {:.1f} m in 4 s", helicopter.Position().y - before));
    // Otherwise the stations after this one would go on with a cop.
    BeginAnew(tour);
}

static void Refuel(Tour &tour) {
    BeInCity(tour);
    const city::FuelPlace &pump = city::TheCity().fuel.front();
    // Standing at the pump first makes GetIn choose a car parked near it.
    Appear(tour, pump.pump + Vec3(-4, 1, 0), Zero);
    VehicleInfo &car = GetIn(tour, AnyCar);
    GameManager::Instance->TeleportPlayer(pump.pump, {0, city::YawTowards(pump.pumpArea.Back()), 0}, true);
    // Set after the move to the pump, so that the tank has room and the caption shows what has
    // been added.
    car.SetFuel(60);
    tour.Wait(8);
    tour.Picture("refuelling", fmt::format("at the pump, the tank {:.0f} % full", car.GetFuel()));
    tour.Wait(9);
    tour.Picture("bill", "the bill");
    tour.Tap("Confirm");
}

static void SprayWater(Tour &tour) {
    GetIn(tour, vehicle::FireEngine);
    SkyManager::Instance->SetTime(12, false);
    tour.Press("Car fire", 1);
    // Drag uses finger 2, so the water under finger 1 keeps flowing while the cannon turns.
    tour.Drag("Car look pad", {330, 0}, 1);
    tour.Wait(2);
    tour.Picture("cannon", "the fire engine's water cannon");
    tour.Release(1);
    GetOut(tour);
}

static void PatrolAtNight(Tour &tour) {
    GetIn(tour, vehicle::PoliceSaloon);
    SkyManager::Instance->SetTime(23, true);
    tour.Tap("Siren");
    tour.Wait(0.4f);
    tour.Tap("Siren 1");
    tour.Wait(1);
    tour.Press("Gas", 1);
    tour.Wait(1.5f);
    tour.Picture("siren", "a police car with its lights on");
    tour.Release(1);
    tour.Hold("Siren", 1.5f); // the lights stay on without the engine
    Halt(tour);
    GetOut(tour);
    tour.Drag("Look pad", {420, 0}, 1);
    tour.Picture("siren-outside", "the police car from outside");
    SkyManager::Instance->SetTime(12, false);
}

// The common beginning of the names lets one word choose the whole group, while the rest of a name
// chooses a single station. The numbers leave gaps for more.
const Tour::Station vehiclesANewGameStation{110, "vehicles: a new game", [](Tour &tour) { BeginAnew(tour); }};
const Tour::Station vehiclesCarStation{120, "vehicles: car", DriveCar};
const Tour::Station vehiclesMotorcycleStation{130, "vehicles: motorcycle", RideMotorcycle};
const Tour::Station vehiclesFallStation{140, "vehicles: fall", FallOffMotorcycle};
const Tour::Station vehiclesFuelStation{150, "vehicles: fuel", Refuel};
const Tour::Station vehiclesHelicopterStation{160, "vehicles: helicopter", FlyHelicopter};
const Tour::Station vehiclesWaterStation{170, "vehicles: water", SprayWater};
const Tour::Station vehiclesPatrolStation{180, "vehicles: patrol", PatrolAtNight};

}
