#include "content/scenes/game_scene.h"

#include "content/city/city.h"
#include "content/vehicles/vehicle_tree.h"
#include "core/world_numbers.h"
#include "engine/physics.h"
#include "player/player_position.h"
#include "vehicles/fuel_station.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"

namespace content {

namespace {

using city::City, city::Dice, city::FromAbove, city::OnGround;

constexpr float BlockReach = 70; // metres from a block's middle to its restricted places

// Some solids of vehicles exist for one kind of neighbour only
void SetVehicleLayers() {
    for (int other = 0; other < 32; ++other) Physics::SetLayersMeet(layer::VehicleColliderFC, other, other == layer::Ragdoll);
    Physics::SetLayersMeet(layer::VehicleCollider, layer::Ragdoll, false);
    for (const int other : {layer::Trigger, layer::Character, layer::PlayerPosition, layer::Ragdoll, layer::Vehicle, layer::VehicleColliderFC, layer::MpCharCollider})
        Physics::SetLayersMeet(layer::WheelCollider, other, false);
}

void ListTemplates(VehicleStreamer& streamer) {
    for (const VehicleModel& model : VehicleModels()) {
        const Template made = VehicleTemplate(model.number);
        streamer.allCarTemplates.emplace_back(model.number, made);
        if (model.type == VehicleType::CivilianCar) streamer.civilianCarTemplates.push_back(made);
        if (model.type == VehicleType::PoliceCar) streamer.policeCarTemplates.push_back(made);
        if (model.type == VehicleType::SwatCar) streamer.swatCarTemplate = made;
        if (model.type == VehicleType::FBICar) streamer.fbiCarTemplate = made;
    }
}

void ListRestrictedPlaces(VehicleStreamer& streamer, const City& city) {
    for (const Vec3& place : city.noParking) {
        auto& blocks = streamer.vehicleRestrictedAreas;
        const auto near = [&](const VehicleRestrictedBlock& block) { return Distance(block.blockArea, place) < BlockReach; };
        auto block = std::find_if(blocks.begin(), blocks.end(), near);
        if (block == blocks.end()) block = blocks.insert(blocks.end(), {place, {}});
        block->areas.push_back(place);
    }
}

class Parking {
public:
    Parking(VehicleStreamer& streamer, const City& city) : streamer(streamer), city(city) {}

    void Fill() {
        ParkAtStations();
        ParkAtKerbs();
    }

private:
    void Park(int number, Vec2 place, float yaw) {
        const VehicleModel& model = VehicleModelOf(number);
        const int color = model.colors.empty() ? -1 : dice.Below(static_cast<int>(model.colors.size()));
        VehicleTemplate(number).Copy(&streamer.Object(), OnGround(place, city.HeightAt(place) + 0.02f), AngleAxis(yaw, Up),
            [&](SceneObject& vehicle) { vehicle.Need<VehicleInfo>().currentColor = color; });
        taken.push_back(place);
    }

    bool IsFree(Vec2 place, float room) const {
        const auto near = [&](Vec2 other) { return glm::distance(place, other) < room; };
        return std::none_of(taken.begin(), taken.end(), near) &&
               std::none_of(city.noParking.begin(), city.noParking.end(), [&](Vec3 door) { return glm::distance(place, FromAbove(door)) < 8; });
    }

    // Along quiet streets; traffic has the others for itself. One drives and parks on the right.
    void ParkAtKerbs() {
        constexpr int Models[] = {101, 102, 103, 104, 105, 106, 109, 111, 113, 118, 121, 123, 102, 109, 101, 110, 123};
        const city::Network& net = city.network;
        for (std::size_t i = 0; i < net.sides.size(); ++i) {
            const city::Side& side = net.sides[i];
            if (side.kind != city::StreetKind::Quiet) continue;
            const float kerb = city::WidthOf(side.kind).carriageway;
            const Vec2 start = net.crossings[static_cast<std::size_t>(side.from)].place;
            for (float along = net.StartOf(static_cast<int>(i)) + 9; along < side.length - 18; along += 7.5f) {
                if (!dice.Chance(14)) continue;
                const Vec2 place = start + side.along * along + city::LeftOf(side.along) * (kerb - 1.2f);
                if (IsFree(place, 7)) Park(dice.Pick(Models), place, std::atan2(-side.along.x, -side.along.y) * ToDegrees);
            }
        }
    }

    // Patrol cars at the kerb before each police station, a motorcycle, and a helicopter in the nearest open yard
    void ParkAtStations() {
        for (const city::OpenBuilding& station : city.openBuildings) {
            if (station.business != 8 && station.business != 9) continue;
            const Vec2 middle = station.area.centre;
            for (int radius = 24; radius < 110; radius += 6) {
                Vec2 found{0, 0};
                for (int turn = 0; turn < 360 && found == Vec2(0, 0); turn += 12) {
                    const float angle = static_cast<float>(turn) * ToRadians;
                    const Vec2 place = middle + Vec2(std::sin(angle), std::cos(angle)) * static_cast<float>(radius);
                    if (IsOpen(place, 8)) found = place;
                }
                if (found == Vec2(0, 0)) continue;
                Park(116, found, 0);
                Park(station.business == 8 ? 107 : 117, found + Vec2(-7, 5), 90);
                Park(122, found + Vec2(-7, 1), 90);
                break;
            }
        }
    }

    bool IsOpen(Vec2 place, float reach) const {
        for (float x = -reach; x <= reach; x += reach / 2) {
            for (float z = -reach; z <= reach; z += reach / 2) {
                const city::Ground* ground = city.GroundAt(place + Vec2(x, z));
                if (!ground || ground->walk == city::Walk::Never || ground->walk == city::Walk::Carriageway || ground->walk == city::Walk::Inside) return false;
                if (std::abs(city.HeightAt(place + Vec2(x, z)) - city.HeightAt(place)) > 0.05f) return false;
            }
        }
        const auto blocks = [&](const city::Footprint& area) { return area.Distance(place) < reach + 2; };
        for (const city::Building& one : city.buildings) if (blocks(one.area)) return false;
        for (const city::OpenBuilding& one : city.openBuildings) if (blocks(one.area)) return false;
        for (const city::PlacedThing& thing : city.things) if (glm::distance(FromAbove(thing.position), place) < reach + 1) return false;
        return IsFree(place, reach + 4);
    }

    VehicleStreamer& streamer;
    const City& city;
    Dice dice{123};
    std::vector<Vec2> taken;
};

SceneObject& AddVolume(SceneObject& parent, const char* name, const city::Footprint& area, float ground) {
    constexpr float Height = 3;
    SceneObject& volume = parent.AddChild(name, OnGround(area.centre, ground), AngleAxis(std::atan2(-area.right.y, area.right.x) * ToDegrees, Up));
    volume.SetLayer(layer::Trigger);
    volume.Add<BoxCollider>([&](BoxCollider& box) {
        box.SetTrigger(true);
        box.Set({0, Height / 2, 0}, {area.half.x * 2, Height, area.half.y * 2});
    });
    return volume;
}

void AddFuelStations(Scene& scene, const City& city) {
    SceneObject& root = SceneObject::New("Fuel Stations", nullptr, &scene);
    for (std::size_t i = 0; i < city.fuel.size(); ++i) {
        const city::FuelPlace& place = city.fuel[i];
        FuelStation& station = AddVolume(root, "Pump", place.pumpArea, place.pump.y).Add<FuelStation>([&](FuelStation& made) {
            made.id = static_cast<int>(i);
            made.electric = place.electric;
            made.supercharger = place.electric && Distance(place.pump, city.fuel.back().pump) < 20; // the last station charges fast
        });
        AddVolume(root, "Pay Check", place.payArea, place.pump.y).Add<FuelStationPayCheck>([&](FuelStationPayCheck& check) { check.fuelStation = station; });
        if (place.electric) continue;
        SceneObject& shop = AddVolume(root, "Fuel Can Shop", {FromAbove(place.canShop), {1, 0}, {1.6f, 1.6f}}, city.HeightAt(FromAbove(place.canShop)));
        SceneObject& button = shop.AddChild("Button", {0, 1.4f, 0});
        shop.Add<FloatingFuelShopArea>([&](FloatingFuelShopArea& area) { area.floatingLocation = button; });
    }
}

}

void MakeVehicles(GameScene& game) {
    const City& city = city::TheCity();
    SetVehicleLayers();
    SceneObject& object = SceneObject::New("Vehicles", nullptr, &game.scene);
    VehicleStreamer& streamer = object.Add<VehicleStreamer>([&](VehicleStreamer& made) {
        ListTemplates(made);
        ListRestrictedPlaces(made, city);
    });
    game.vehicleStreamer = &streamer;
    Parking(streamer, city).Fill();
    AddFuelStations(game.scene, city);
}

void ConnectVehicles(GameScene& game) {
    if (game.playerPosition) game.vehicleStreamer->playerPosition = game.playerPosition;
}

}
