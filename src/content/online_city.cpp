/*
 * Gives a game server the city's places as plain positions and boxes, then fills its kerbs with
 * cars. FurnishServer walks the open buildings and fuel places of the one shared city and appends
 * what it derives to server.places, so a second call on the same server would enter the lists
 * twice. Parking goes through AddVehicle, and each car takes the free kerb place nearest to a
 * spawn.
 */
#include "content/online_city.h"

#include "content/businesses/places.h"
#include "content/city/doors.h"
#include "content/city/parking.h"
#include "content/vehicles/vehicle_models.h"
#include "core/businesses.h"
#include "core/world_numbers.h"
#include "houses/house_interiors_data.h"
#include "services/game_server.h"

#include <algorithm>

namespace content {

using namespace game;

// The flat box becomes a solid one standing on floor, so its centre lies half the height up: floor
// 3 and height 6 give a centre at 6.
static services::Area AreaOf(const city::Footprint &box, float floor, float height) {
    return {{box.centre.x, floor + height / 2, box.centre.y}, {box.half.x, height / 2, box.half.y},
        {box.right.x, 0, box.right.y}};
}

/// One of each model, or nobody drives it online, and the administration's pictures wait for it. Only a helicopter finds
/// no room at a kerb.
static void ParkCars(services::GameServer &server) {
    std::vector<city::Spot> free = city::KerbPlaces();
    const auto park = [&](int model, Vec3 wish) {
        const auto nearest = std::ranges::min_element(
            free, {}, [&](const city::Spot &spot) { return SquaredDistance(spot.position, wish); });
        if (nearest == free.end()) return;
        const city::Spot spot = *nearest;
        // Places within 9 metres go too, the taken one among them, so that cars keep apart. The
        // spot is copied first, since erasing leaves nearest dangling.
        std::erase_if(free, [&](const city::Spot &one) { return Distance(one.position, spot.position) < 9; });
        server.AddVehicle(model, spot.position, spot.yaw);
    };
    std::vector<int> civilian, service;
    for (const VehicleModel &model : VehicleModels())
        if (model.type != VehicleType::PoliceHelicopter)
            (model.IsCivilian() ? civilian : service).push_back(model.number);
    // The longer list sets the count and the shorter one is gone through again: three models and
    // five spawns ask for models 0, 1, 2, 0, 1.
    const auto parkAll = [&](const std::vector<int> &models, const std::vector<city::Spot> &spawns) {
        for (std::size_t i = 0; i < std::max(models.size(), spawns.size()); i++)
            park(models[i % models.size()], spawns[i % spawns.size()].position);
    };
    parkAll(civilian, city::TheCity().robberSpawns);
    parkAll(service, city::TheCity().copSpawns);
}

static const std::vector<Vec3> &HouseExits() {
    static const std::vector<Vec3> exits = [] {
        std::vector<HouseInteriorLayout> houses(house::Count);
        InteriorLayoutCatalogue(houses);
        std::vector<Vec3> found;
        for (const HouseInteriorLayout &house : houses)
            for (const HeistInteriorFixture &door : house.doors)
                if (door.hasTeleport) found.push_back(house.ToWorld(door.teleportPosition));
        return found;
    }();
    return exits;
}

void FurnishServer(services::GameServer &server) {
    constexpr float Room = 12, Around = 5; // metres
    const city::City &city = city::TheCity();
    services::CityPlaces &places = server.places;
    for (const city::OpenBuilding &open : city.openBuildings) {
        for (const city::DoorPlace &door : open.doors)
            places.doors[city::SharedNumber(door)] = door.hinge;
        // Without a door the ground is taken to be at height 0.
        const float floor = open.doors.empty() ? 0 : open.doors[0].hinge.y;
        if (open.business < 0) continue;
        places.robberies.push_back(PlacesOf(open.business));
        places.businesses.push_back({open.area.centre.x, floor, open.area.centre.y});
        if (business::IsStation(open.business))
            places.stations[static_cast<std::size_t>(open.business - business::StationA)] =
                AreaOf(open.area.Grown(Around), floor - 2, Room);
    }
    places.houseExits = HouseExits();
    int number = 0;
    for (const city::FuelPlace &fuel : city.fuel) {
        // The last flag falls to electric places at odd positions in the whole fuel list, because
        // number counts both kinds.
        places.pumps.push_back({AreaOf(fuel.pumpArea, fuel.pump.y - 2, 6), AreaOf(fuel.payArea, fuel.pump.y - 2, 6),
            fuel.electric, fuel.electric && number % 2 == 1});
        number++;
    }
    ParkCars(server);
}

}
