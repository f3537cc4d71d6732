#pragma once

#include "engine/math.h"

#include <iterator>

namespace game {

/// Layers of scene objects.
namespace layer {
enum : int {
    Default = 0,
    Hedge = 1, // solid for people, vehicles drive through
    IgnoreRaycast = 2,
    Water = 4,
    Interface = 5,
    Buildings = 8,
    Drill = 9,
    StreetProps = 10,
    DestructibleParts = 11,
    VehicleCollider = 12,
    VehicleColliderFC = 13,
    Terrain = 14,
    CityDetail = 15,
    Vehicle = 16,
    Character = 17,
    VehiclePushCollider = 18,
    WheelCollider = 19,
    Trigger = 20,
    PlayerPosition = 21,
    IgnoreExplosionRaycast = 22,
    InteriorCollider = 23,
    Ragdoll = 24,
    Hands = 25,
    InteriorProps = 26,
    MpCharCollider = 27,
    InteriorLoading = 28,
    Pictures = 29,
    BlockGuard = 30, // meets the player's marker only
    MovieCamera = 31 // stops at walls and ground only
};
}

/// Tags of scene objects. Surfaces carry a tag of their own for steps and impacts.
namespace tag {
constexpr const char *Untagged = "Untagged", *Player = "Player", *PlayerPosition = "PlayerPosition",
                     *Character = "Character", *Ragdoll = "Ragdoll", *Car = "Car", *Door = "Door", *House = "House",
                     *InteractArea = "InteractArea", *Road = "Road", *StreetProps = "StreetProps",
                     *DestructiblePieces = "DestructiblePieces", *Grenade = "Grenade", *GrimReaper = "GrimReaper",
                     *MainCamera = "MainCamera";
// Surfaces by how they sound and what bullets leave on them; stone is "Untagged", asphalt is "Road"
constexpr const char *Pavement = "Pavement", *Grass = "Grass", *Sand = "Sand", *Wood = "Wood", *Metal = "Metal",
                     *Glass = "Glass";
}

/// Areas of the navigation mesh.
namespace area {
enum : int { Walkable = 0, CivilianSpawn = 3, Carriageway = 5, NoCars = 7, BuildingInterior = 8, MansionInterior = 9 };
}

/// The businesses one can rob, by the number that scenes, messages and stored progress give them.
namespace business {
enum Number : int {
    GasStation,
    SecondGasStation,
    BetCenter,
    JewelryStore,
    Casino,
    CentralBank,
    WatchShop,
    BlueCorp,
    StationA, // of the police, as the next
    StationB,
    Last = StationB
};
constexpr int Count = Last + 1;

/// What players read, and the stars for a robbery without a flaw or for catching everybody.
struct Facts {
    const char *name;
    int stars;
};
constexpr Facts facts[]{{"Gas Station", 1}, {"Gas Station", 1}, {"Bet Center", 2}, {"Jewelry Store", 2}, {"Casino", 3},
    {"Central Bank", 3}, {"Watch Shop", 2}, {"Blue Corp", 3}, {"Death Wish A", 3}, {"Death Wish B", 3}};
static_assert(std::size(facts) == Count);

constexpr bool IsStation(int number) { return number == StationA || number == StationB; }
constexpr bool IsGasStation(int number) { return number == GasStation || number == SecondGasStation; }
}

/// Weapons by their number in the catalogue.
namespace weapon {
enum : int {
    Hands,
    Glock,
    Pistol2,
    Deagle,
    MicroSmg,
    Mp7,
    Mp5,
    R90,
    Shotgun,
    CopShotgun,
    M416,
    M4,
    Scar,
    Sniper,
    Taser,
    Ak47u,
    GrenadeGun,
    Grenade,
    StunGrenade,
    G36c,
    Ump,
    Handcuffs,
    Count
};
constexpr int NotOwned = -1337, OwnedFromStart = 990; // ammunition
}

/// Items have negative numbers where weapons have positive ones.
namespace item {
enum : int { Armour = -1, C4 = -2, Drill = -3, Fuel = -4, MedKit = -5, Drugs = -6 };
/// Digit of the packed item counts, from the left.
constexpr int PositionOf(int item) { return 8 + item; }
enum Position : int {
    DrugsAt = PositionOf(Drugs),
    MedKitAt = PositionOf(MedKit),
    FuelAt = PositionOf(Fuel),
    DrillAt = PositionOf(Drill),
    C4At = PositionOf(C4),
    ArmourAt = PositionOf(Armour)
};
}

/// Models of vehicles.
namespace vehicle {
enum : int {
    Saloon = 101,
    Hatchback,
    SportsCoupe,
    Van,
    Estate,
    PickUp,
    PoliceSaloon,
    PoliceOffRoader,
    CityCar,
    MidEngined,
    OffRoader,
    SwatTruck,
    MuscleCar,
    FbiOffRoader,
    Taxi,
    Helicopter,
    PoliceMuscleCar,
    ElectricCar,
    Ambulance,
    FireEngine,
    Roadster,
    PoliceMotorcycle,
    Motorcycle
};
}

namespace house {
constexpr int Count = 52;
}
/// The house whose doors open to everybody at Halloween.
constexpr int Mansion = 34;

/// Who is deeper drowns: the middle of a body, or the seat in a vehicle.
namespace drowning {
constexpr float OnFoot = -1.4f, Seated = -1;
}

/// Where those wait who are not in the world. Nothing touches there.
namespace parked {
constexpr engine::Vec3 People{999, 999, 999}, Things{9999, 9999, 9999}, OthersOnline{9999, 123, 9999};
}

}
