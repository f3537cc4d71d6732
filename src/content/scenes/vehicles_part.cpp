/*
 * Fills the city with vehicles while the game scene is built: it sets which layers of solids meet,
 * hands the streamer its templates, parks cars, bikes and helicopters and puts up the fuel
 * stations. The work is spread over scene parts 60 to 64, which share one Parking object.
 * MakeVehicles creates it, the parts after it park with it, and part 64 drops it after the last
 * scatter, so these numbers must keep their order. Parking remembers the places it has given out
 * and draws from one dice, so the order of the calls decides where things stand.
 */
#include "content/scenes/game_scene.h"

#include "content/city/parking.h"
#include "content/vehicles/night_lights.h"
#include "content/vehicles/vehicle_tree.h"
#include "core/layers.h"
#include "core/vehicles.h"
#include "engine/graphics.h"
#include "engine/mesh.h"
#include "engine/physics.h"
#include "player/player_position.h"
#include "vehicles/fuel_station.h"
#include "vehicles/vehicle_streamer.h"

#include <algorithm>

namespace content {

namespace {

using city::Dice, city::Footprint, city::Spot;

constexpr float Drop = 0.05f; // metres above the road, so that no wheel begins inside it

/// Some solids of vehicles exist for one kind of neighbour only.
void SetVehicleLayers() {
    // Goes through all 32 layers, so that no pair keeps an older setting: the result is true for
    // Ragdoll and false for the other 31.
    for (int other = 0; other < 32; ++other)
        Physics::SetLayersMeet(layer::VehicleColliderFC, other, other == layer::Ragdoll);
    // The counterpart of the loop above: of these two solids a ragdoll meets the FC one and not
    // both.
    Physics::SetLayersMeet(layer::VehicleCollider, layer::Ragdoll, false);
    // Another player's body goes wherever he goes: a parked car that it met would be pushed away, but not in his game.
    for (int solid : {layer::Vehicle, layer::VehicleCollider, layer::VehiclePushCollider})
        Physics::SetLayersMeet(layer::MpCharCollider, solid, false);
    // A hedge stops neither body nor wheels. The wheels must be in this list too, or a car would
    // pass with its body and be held by its wheels.
    for (int solid : {layer::Vehicle, layer::VehicleCollider, layer::VehiclePushCollider, layer::WheelCollider})
        Physics::SetLayersMeet(layer::Hedge, solid, false);
    // Vehicle is listed so that a wheel does not push against bodywork, and MpCharCollider because
    // the loop for other players' bodies leaves wheels out.
    for (int other : {layer::Trigger, layer::Character, layer::PlayerPosition, layer::Ragdoll, layer::Vehicle,
             layer::VehicleColliderFC, layer::MpCharCollider})
        Physics::SetLayersMeet(layer::WheelCollider, other, false);
}

// The full list keeps the model's number beside the template. A model that is neither CivilianCar
// nor PoliceCar by type stands in that list alone.
void FillTemplates(VehicleStreamer &streamer) {
    for (const VehicleModel &model : VehicleModels()) {
        const Template made = VehicleTemplate(model.number);
        streamer.allCarTemplates.emplace_back(model.number, made);
        if (model.type == VehicleType::CivilianCar) streamer.civilianCarTemplates.push_back(made);
        if (model.type == VehicleType::PoliceCar) streamer.policeCarTemplates.push_back(made);
    }
    streamer.swatCarTemplate = VehicleTemplate(vehicle::SwatTruck);
    streamer.fbiCarTemplate = VehicleTemplate(vehicle::FbiOffRoader);
}

/// Who parks where. The same in every game, as everything in the city.
class Parking {
public:
    explicit Parking(SceneObject &streamer) : streamer(streamer) {}

    // Does not ask whether the spot is free; that is left to the callers. One number is drawn for
    // the colour, so a car added early changes the colours and scattered places of those after it.
    void Place(int model, const Spot &spot) {
        const auto colors = VehicleModelOf(model).colors.size();
        const int color = dice.Below(static_cast<int>(colors));
        // The colour is set on the new object in the function handed to Copy, so the shared
        // template keeps its own.
        VehicleTemplate(model).Copy(&streamer, spot.position + Up * Drop, FromAngles(0, spot.yaw, 0),
            [color](SceneObject &object) { object.Need<VehicleInfo>().currentColor = color; });
        // Noted without the Drop, so that later distances are measured between points on the
        // ground.
        taken.push_back(spot.position);
    }

    /// Where somebody who appears there sees it: at a kerb, or else on open ground.
    void PlaceInSight(int model, Vec3 wish) {
        constexpr float Sight = 45, Room = 2.8f; // metres
        // Sight is judged on the ground plan, from x and z alone, while the distance counts height
        // as well.
        const Spot *nearest = NearestKerb(wish, [&](const Spot &spot) {
            return Distance(spot.position, wish) < Sight &&
                   city::InSight({wish.x, wish.z}, {spot.position.x, spot.position.z});
        });
        // Open ground is searched for only when no kerb will do. What it finds may still lie close
        // to a parked car, hence the same 9 metres that kerbs must keep. Failing that too,
        // PlaceNear gives up the demand for sight.
        const std::optional<Spot> open = nearest ? std::nullopt : city::OpenGround({wish.x, wish.z}, Room, Sight);
        if (nearest)
            Place(model, *nearest);
        else if (open && IsFree(*open, 9))
            Place(model, *open);
        else
            PlaceNear(model, wish);
    }

    /// At the nearest kerb that is still free.
    void PlaceNear(int model, Vec3 wish) {
        // When no kerb is free nothing is parked, and no number is drawn from the dice.
        if (const Spot *nearest = NearestKerb(wish, [](const Spot &) { return true; })) Place(model, *nearest);
    }

    /// The rest of the city, thinly. Goes on where it stopped.
    void Scatter(int count) {
        std::vector<int> everyday;
        for (const VehicleModel &model : VehicleModels())
            if (model.IsCivilian()) everyday.push_back(model.number);
        constexpr float Apart = 18; // metres
        // Each round removes one spot, used or not, so the loop ends even if fewer than count cars
        // find room. A refused spot need not be tried again, because taken only grows.
        while (count > 0 && !free.empty()) {
            const auto chosen = free.begin() + dice.Below(static_cast<int>(free.size()));
            if (IsFree(*chosen, Apart)) {
                Place(dice.Pick(everyday), *chosen);
                --count;
            }
            // Comes last in the round: erasing makes the iterator invalid, and Place still reads
            // the spot through it.
            free.erase(chosen);
        }
    }

private:
    // A spot exactly at the given distance counts as free, and with nothing parked yet every spot
    // does.
    bool IsFree(const Spot &spot, float around) const {
        return std::none_of(
            taken.begin(), taken.end(), [&](Vec3 other) { return Distance(spot.position, other) < around; });
    }

    // The distance is compared first, so that the walk over taken and the caller's test run only
    // for a kerb that could win. With kerbs at 30, 12 and 20 metres and the second one taken, 30
    // is kept, 12 refused, and 20 replaces 30. The result points into kerbs, or is null.
    template <class Fits> const Spot *NearestKerb(Vec3 wish, Fits fits) const {
        const Spot *nearest = nullptr;
        for (const Spot &spot : kerbs)
            if ((!nearest || Distance(spot.position, wish) < Distance(nearest->position, wish)) && IsFree(spot, 9) &&
                fits(spot))
                nearest = &spot;
        return nearest;
    }

    SceneObject &streamer;
    // The fixed seed makes the city repeat itself, provided that the draws also come in the same
    // order.
    Dice dice{2026};
    const std::vector<Spot> kerbs = city::KerbPlaces();
    // Copied from kerbs, which must therefore stay declared above it: members are initialised in
    // the order of declaration.
    std::vector<Spot> free = kerbs; // where none was scattered yet
    std::vector<Vec3> taken;
};

std::unique_ptr<Parking> parking; // while the scene is made

/// A white ring with an H, painted on the ground.
void MakeLandingPlace(GameScene &game, const Spot &place, float radius) {
    static const auto paint = std::make_shared<Material>(Material::Kind::Lit, colors::White);
    auto marks = std::make_shared<Mesh>();
    constexpr int Pieces = 72;
    for (int i = 0; i < Pieces; ++i) {
        // A corner is 360 / 72 = 5 degrees. The last piece runs from corner 71 to 72, which is 360
        // degrees, and so closes the ring.
        const auto at = [&](int corner, float far) {
            return FromAngles(0, 360.0f / Pieces * static_cast<float>(corner), 0) * Forward * far;
        };
        marks->AddQuad(
            at(i, radius - 0.3f), at(i, radius), at(i + 1, radius), at(i + 1, radius - 0.3f), {0.92f, 0.92f, 0.88f});
    }
    // The strokes are 0.5 wide and centred 1.1 from the middle, so their inner edges lie at 0.85;
    // the bar of 1.7 fills exactly the gap between them.
    for (const auto &[centre, size] : {std::pair{Vec3(-1.1f, 0, 0), Vec3(0.5f, 0.01f, 4)},
             {Vec3(1.1f, 0, 0), Vec3(0.5f, 0.01f, 4)}, {Zero, Vec3(1.7f, 0.01f, 0.5f)}})
        marks->AddBox(centre, size, {0.92f, 0.92f, 0.88f});
    SceneObject &object = SceneObject::New("Landing place", nullptr, &game.scene);
    // Two centimetres up, so that the paint does not flicker against the ground in the same plane.
    object.SetPose(place.position + Up * 0.02f, FromAngles(0, place.yaw, 0));
    object.SetLayer(layer::CityDetail);
    object.Add<MeshRenderer>([&](MeshRenderer &renderer) {
        renderer.mesh = marks;
        renderer.materials = {paint};
        renderer.castsShadow = false;
    });
    object.Add<DetailLevels>().levels = {{200, {object.Get<MeshRenderer>()}}};
}

void ParkServices(GameScene &game, Parking &parking) {
    const city::City &city = city::TheCity();
    // Needs at least two police spawns; with fewer, at throws. Without open ground the helicopter
    // and its ring are left out, but the cars still come.
    for (int station = 0; station < 2; ++station) {
        const Vec3 door = city.copSpawns.at(static_cast<std::size_t>(station)).position;
        constexpr float Rotor = 6.5f; // metres
        if (std::optional<Spot> yard = city::OpenGround({door.x, door.z}, Rotor, 150)) {
            constexpr float ForTheView = 15; // metres behind the tail, for the camera
            const Vec2 middle{yard->position.x, yard->position.z};
            // Stops at the first quarter turn with a clear view behind. From 30 degrees it tries
            // 30, 120, 210 and 300; if all are blocked it ends at 390, which is the first
            // direction again.
            for (int turn = 0; turn < 4 && !city::InSight(middle, middle - city::FromYaw(yard->yaw) * ForTheView);
                 ++turn)
                yard->yaw += 90;
            MakeLandingPlace(game, *yard, Rotor - 1);
            parking.Place(vehicle::Helicopter, *yard);
        }
        parking.PlaceNear(vehicle::PoliceOffRoader, door);
        parking.PlaceNear(vehicle::PoliceMotorcycle, door);
    }
    parking.PlaceNear(vehicle::SwatTruck, city.copSpawns[0].position);
    parking.PlaceNear(vehicle::Ambulance, city.copSpawns.back().position);
    parking.PlaceNear(vehicle::FireEngine, city.copSpawns[1].position);
}

/// Whoever begins finds something to drive within sight, with seats for his crew.
void ParkNearSpawns(Parking &parking) {
    constexpr int roomy[]{vehicle::MuscleCar, vehicle::OffRoader, vehicle::Saloon, vehicle::Hatchback};
    constexpr int patrols[]{vehicle::PoliceMuscleCar, vehicle::PoliceSaloon, vehicle::PoliceOffRoader};
    // Runs on through both loops. After five robber spawns, for example, the first police spawn
    // gets patrols[5 % 3], the third kind.
    std::size_t next = 0;
    for (const Spot &spawn : city::TheCity().robberSpawns) {
        // The car comes before the motorcycle, so it has first choice of the kerbs in sight.
        parking.PlaceInSight(roomy[next++ % std::size(roomy)], spawn.position);
        parking.PlaceNear(vehicle::Motorcycle, spawn.position);
    }
    for (const Spot &spawn : city::TheCity().copSpawns)
        parking.PlaceInSight(patrols[next++ % std::size(patrols)], spawn.position);
    for (const city::FuelPlace &fuel : city::TheCity().fuel)
        if (fuel.electric) parking.PlaceNear(vehicle::ElectricCar, fuel.pump);
}

// Fuel

/// A volume on the ground that only notices who is in it.
template <class T, class Fill>
T &MakeArea(SceneObject &parent, const char *name, const Footprint &area, float ground, Fill fill) {
    constexpr float High = 4;
    SceneObject &object =
        parent.AddChild(name, {area.centre.x, ground, area.centre.y}, FromAngles(0, city::YawTowards(area.Back()), 0));
    object.SetLayer(layer::Trigger);
    BoxCollider &box = object.Add<BoxCollider>();
    box.SetTrigger(true);
    // Centred at 1.5 and 4 high, the box reaches from 0.5 below the ground to 3.5 above it, so
    // uneven ground leaves no gap. The footprint holds half sizes, hence the doubling.
    box.Set({0, High / 2 - 0.5f, 0}, {area.half.x * 2, High, area.half.y * 2});
    return object.Add<T>(fill);
}

/// Red canisters on a shelf, seen from the street.
void MakeCanShelf(SceneObject &parent, Vec3 ground) {
    constexpr Color Red{0.80f, 0.14f, 0.10f}, Dark{0.12f, 0.12f, 0.13f}, Steel{0.62f, 0.65f, 0.68f};
    constexpr Vec3 Size{1.5f, 1.15f, 0.45f};
    // Built at the first call and shared by all shelves after that.
    static const std::shared_ptr<Mesh> shelf = [&] {
        auto mesh = std::make_shared<Mesh>();
        for (float x : {-0.73f, 0.73f})
            mesh->AddBox({x, Size.y / 2, 0}, {0.05f, Size.y, Size.z}, Steel);
        for (float y : {0.10f, 0.65f}) {
            mesh->AddBox({0, y, 0}, {Size.x, 0.04f, Size.z}, Steel);
            for (float x : {-0.5f, -0.17f, 0.17f, 0.5f}) {
                // The can reaches from y + 0.02 to y + 0.38: it stands on the board, whose upper
                // face is at y + 0.02, and the cap begins at its top.
                mesh->AddBox({x, y + 0.20f, 0}, {0.20f, 0.36f, 0.32f}, Red);
                mesh->AddBox({x, y + 0.41f, -0.02f}, {0.05f, 0.05f, 0.20f}, Red);
                mesh->AddCylinder({x, y + 0.38f, 0.12f}, {x, y + 0.44f, 0.14f}, 0.03f, 0.03f, 8, Dark);
            }
        }
        return mesh;
    }();
    SceneObject &object = parent.AddChild("Can shelf", ground);
    object.SetLayer(layer::Default);
    object.Add<MeshRenderer>([](MeshRenderer &renderer) {
        renderer.mesh = shelf;
        renderer.materials = {std::make_shared<Material>(Material::Kind::Lit, colors::White)};
        renderer.farShadow = std::make_shared<Mesh>(); // none
    });
    object.Add<BoxCollider>().Set({0, Size.y / 2, 0}, Size);
}

void MakeStations(GameScene &game) {
    SceneObject &root = SceneObject::New("Fuel stations", nullptr, &game.scene);
    int number = 0;
    std::vector<Vec3> shops;
    for (const city::FuelPlace &place : city::TheCity().fuel) {
        FuelStation &station =
            MakeArea<FuelStation>(root, "Pump", place.pumpArea, place.pump.y, [&](FuelStation &pump) {
                pump.id = number;
                pump.electric = place.electric;
                // Holds as long as the two of a pair follow each other and the first has an even
                // number: of 6 and 7 it is 7.
                pump.supercharger = place.electric && number % 2 == 1; // one of each pair
            });
        MakeArea<FuelStationPayCheck>(root, "Pay check", place.payArea, place.pump.y,
            [&](FuelStationPayCheck &check) { check.fuelStation = station; });
        ++number;
        // Pumps that share a shop get one shelf between them, found by comparing the exact
        // position. The number has been raised already, so skipping the shelf leaves no pump
        // without its own id.
        if (place.electric || std::find(shops.begin(), shops.end(), place.canShop) != shops.end()) continue;
        shops.push_back(place.canShop);
        const Vec3 shop = place.canShop;
        // The shop's point lies a metre above the ground, so the shelf goes down by one. The
        // price, 0.6 above the point, then hangs at 1.6, clear of the shelf's 1.15.
        MakeCanShelf(root, shop - Up);
        MakeArea<FloatingFuelShopArea>(root, "Fuel cans", {{shop.x, shop.z}, {1, 0}, {2.2f, 2.2f}}, shop.y - 1,
            [&](FloatingFuelShopArea &area) { area.floatingLocation = root.AddChild("Price", shop + Up * 0.6f); });
    }
}

}

void MakeVehicles(GameScene &game) {
    SetVehicleLayers();
    ListNightLights(game.scene);
    SceneObject &object = SceneObject::New("Vehicles", nullptr, &game.scene);
    game.vehicleStreamer = &object.Add<VehicleStreamer>();
    game.vehicleStreamer->policeCacheCount = 4; // every sixteenth car: who shakes one off is free for a while
    // With the 4 police cars this makes 64, of which 4 are one in sixteen; changing either count
    // shifts that share.
    game.vehicleStreamer->civilianCacheCount = 60;
    FillTemplates(*game.vehicleStreamer);
    // Parking keeps a reference to this object. The spawns are served first, while the kerbs
    // around them are still empty.
    parking = std::make_unique<Parking>(object);
    ParkNearSpawns(*parking);
}

void ConnectVehicles(GameScene &game) { game.vehicleStreamer->playerPosition = *game.playerPosition; }

static const ScenePart part{60, MakeVehicles, ConnectVehicles};

// A hundred vehicles at once would hold up a frame.
static void ScatterSome(GameScene &) { parking->Scatter(25); }
// Reads parking when the part runs; when this static is initialised the pointer is still empty.
static const ScenePart services{61, [](GameScene &game) { ParkServices(game, *parking); }};
static const ScenePart scattered[]{{62, ScatterSome}, {63, ScatterSome}};
// The third scatter of 25, which makes 75 at most. Parking goes right after it, so nothing later
// may park; the stations do not need it.
static const ScenePart stations{64, [](GameScene &game) {
    ScatterSome(game);
    parking.reset();
    MakeStations(game);
}};

}
