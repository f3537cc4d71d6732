#pragma once

#include "content/city/floor_plans.h"
#include "content/city/network.h"
#include "content/city/plan.h"
#include "content/city/shapes.h"

#include <cstdint>
#include <string>
#include <vector>

/// The city as it grows out of the plan: the same on every machine, because players online share it.
namespace content::city {

using engine::Color;

/// Whole numbers only, so that every machine draws the same.
class Dice {
public:
    explicit Dice(std::uint64_t seed) : state(seed * 0x9E3779B97F4A7C15u + 0x1234567) {}
    std::uint32_t Next() {
        state = state * 6364136223846793005u + 1442695040888963407u;
        return static_cast<std::uint32_t>(state >> 33);
    }
    int Below(int end) { return end > 0 ? static_cast<int>(Next() % static_cast<std::uint32_t>(end)) : 0; }
    int Between(int low, int high) { return low + Below(high - low + 1); }
    float Real(float low, float high) { return low + (high - low) * static_cast<float>(Next() % 4096) / 4096; }
    bool Chance(int percent) { return Below(100) < percent; }
    template <class List> auto &Pick(List &list) {
        return list[static_cast<std::size_t>(Below(static_cast<int>(std::size(list))))];
    }

private:
    std::uint64_t state;
};

struct Spot {
    Vec3 position{0, 0, 0};
    float yaw = 0;
};

// The ground

enum class Surface : std::uint8_t {
    Asphalt,
    Road,
    NarrowRoad,
    Zebra,
    StopLine,
    Kerb,
    Pavement,
    Square,
    Grass,
    Woods,
    Sand,
    Rock,
    Quay,
    Yard,
    Parking,
    Gravel,
    Planks,
    SeaBed,
};

/// What walkers and cars make of a place.
enum class Walk : std::uint8_t { Free = 0, Pavement = 3, Carriageway = 5, NoCars = 7, Inside = 8, Never = 255 };

struct Ground {
    Surface surface;
    Walk walk;
    GroundShape shape; // convex
};

// Buildings

/// The rows of the picture for everything that is built.
enum class Row : std::uint8_t {
    // facades: one storey each, four windows wide
    Plain,
    Homes,
    TownHouse,
    Balconies,
    Office,
    Glass,
    Brick,
    ShopFront,
    Hall,
    Hotel,
    Arches,
    Villa,
    // street surfaces, along the street
    Road,
    NarrowRoad,
    Setts,
    StopLine,
    Pavement,
    // others
    Tiles,
    Door,
    Planks,
    Lamp,
    // walls without windows
    Yard, // the ground floor from behind
    Bare,
    // shop fronts by what they sell
    ShopClothes,
    ShopBooks,
    ShopFlowers,
    Manor, // a villa where only a candle burns
    Count,
};
constexpr bool IsShop(Row row) { return row == Row::ShopFront || (row >= Row::ShopClothes && row <= Row::ShopFlowers); }
enum class Roof : std::uint8_t { Flat, Gable, Hip, Terrace, Saw, None };

/// A box of a building, storeys of one kind under one roof.
struct Massing {
    Footprint area;
    float bottom, top;
    float storey; // its height
    Row wall;
    Roof roof;
    Color color, roofColor;
};

struct Building {
    Footprint area;
    std::vector<Massing> parts;
    int sign = -1; // the number of a word over the shop front
    bool front = true;
    float door = 0; // how far from the middle of the front
    std::uint32_t seed = 0;
};

/// Straight pieces of the inside, on the floor plan's lines.
struct InnerWall {
    char kind; // a letter of the floor plan
    Vec2 a, b;
};

struct DoorPlace {
    int business = -1; // or -1 for the other doors of the city
    int element = 0;   // its number within the business, or among the other doors
    Vec3 hinge{0, 0, 0};
    float yaw = 0;        // looks out; the door reaches from the hinge along this direction's right
    float width = 1;      // of all leaves
    int leaves = 1;       // two swing apart
    bool entry = false;   // leads in through a change of place
    Spot outside, inside; // the middle of the body
};

struct NamedSpot {
    std::string name; // as in the floor plan, or "Worker", "Loot", "Objective", "Objective2", "Visitor", "Guard"
    Spot spot;
};

struct NamedZone {
    std::string name;
    Footprint area; // from the floor to the ceiling
};

struct Fitting {
    char kind; // a letter of the floor plan
    Footprint area;
};

/// Something loose that stops walkers: a chair, a rope, a column.
struct Obstacle {
    Footprint area;
    float height; // metres above the floor
};

/// A building with an inside.
struct OpenBuilding {
    int business = -1;
    std::string name;
    const FloorPlan *plan = nullptr;
    Footprint area;
    std::vector<InnerWall> walls;
    std::vector<Fitting> fittings;
    std::vector<DoorPlace> doors;
    std::vector<NamedSpot> spots;
    std::vector<NamedZone> zones;
    Color color;
    std::uint32_t seed = 0;

    /// All spots of that name, in their order; an error when there is none.
    std::vector<Spot> SpotsNamed(std::string_view spotName) const;
    const Footprint &ZoneNamed(std::string_view zoneName) const;
    const DoorPlace &FrontDoor() const; // a police station's doors are numbered from within
    /// A letter of the floor plan, at the height of the floor; halves lie between two letters.
    Spot OnLetter(float column, float row, float looks = 0) const;

    // Where a cop's mission begins and police cars drive up; businesses only
    Spot missionStart, policeCar, arrival, getawayCar;
};

struct HouseStep {
    Footprint area;
    float bottom, top;
};
struct House {
    int number;
    std::vector<Massing> parts;
    std::vector<HouseStep> steps;     // stairs and landings
    std::vector<HouseStep> balconies; // slabs with a railing
    std::vector<Spot> doors;          // on the wall at floor height, looking outwards
};

// Things of the street

enum class Thing : std::uint8_t {
    LampA,
    LampB,
    LampC,
    TrafficLight,
    Bench,
    MailBox,
    PhoneBox,
    BlueBin,
    RedBin, // break when hit
    Hydrant,
    Sign,
    StreetName,
    Tree,
    Pine,
    Palm,
    Bush,
    Hedge,
    Fence,
    Planter,
    Fountain,
    Pump,
    Charger,
    Canopy,
    Container,
    Crane,
    Tank,
    Parasol,
    Boat,
    Rock,
    BusStop,
    Kiosk,
    Wall,
    FlowerTub,
    CafeTable,
    FruitCrates,
    ChalkBoard,
    BicycleStand,
    Bollards,
    Stall,
    Count,
};
constexpr bool Breaks(Thing thing) { return thing <= Thing::RedBin; }

struct PlacedThing {
    Thing thing;
    Vec3 position;
    float yaw = 0;
    float size = 1; // a factor, or the length of hedges and fences in metres
    int variant = 0;
    int junction = -1, checkpoint = -1; // of traffic lights
    Vec2 wall{0, 0};                    // the way to the wall before which it stands
};
constexpr int CafeKinds = 2; // of tables, by their variant; the second has a parasol
bool HasParasol(const PlacedThing &thing);

// Roads for cars

struct Checkpoint {
    Vec3 position;
    float yaw;
    int junction;
    int forward = -1, left = -1, right = -1;
    int leftSpecial = -1; // allowed, but not for the traffic
    int lightGroup = -1;
    bool inside = false, bend = false; // beyond the approach; in a turn
    std::vector<int> closes;           // what nobody may cross while somebody goes this way
};
struct Junction {
    Vec3 position;
    bool lights = false;
    std::vector<int> checkpoints;
};
struct RoadSegment {
    Vec3 ends[2];
    float yaw;
    int checkpoint; // a car that appears here drives to it first
    int junctions[2];
};

struct FuelPlace {
    Vec3 pump;
    bool electric;
    Footprint pumpArea, payArea;
    Vec3 canShop;
};

struct City {
    Network network{ThePlan()};
    std::vector<Ground> ground;
    std::vector<Building> buildings;
    std::vector<OpenBuilding> openBuildings; // the ten businesses first, in their order
    std::vector<House> houses;
    std::vector<PlacedThing> things;

    std::vector<Checkpoint> checkpoints;
    std::vector<Junction> junctions;
    std::vector<RoadSegment> roads;

    std::vector<Spot> robberSpawns, copSpawns; // the middle of the body; the first two cop ones at the police stations
    std::vector<Spot> crewSpots;               // for teammates, three beside every spawn and mission start
    std::vector<Vec3> noParking;               // places before doors, and narrow ways
    std::vector<Footprint> garages;
    std::vector<FuelPlace> fuel;
    std::vector<Spot> seats; // of benches that can be sat on

    float HeightAt(Vec2 place) const;
    const Ground *GroundAt(Vec2 place) const; // none over the open sea
    std::uint64_t Hash() const;

    void IndexGround();

private:
    std::vector<std::vector<int>> groundNear; // by squares of 20 m
};

/// Grown on first use.
const City &TheCity();

}
