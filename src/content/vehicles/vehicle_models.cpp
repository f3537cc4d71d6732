/*
 * Holds the table of the game's vehicles: number, type, seats, paints and, for cars, the measures
 * their bodies are built from. Small functions each return a CarLook by value, some starting from
 * another's result, and MakeModels joins these looks with seats and paints. Lengths count from the
 * car's middle with the front positive, so a rear axle is negative, and heights count from the
 * ground. The table is built at the first call of VehicleModels and then stays as it is, while
 * VehicleModelOf searches it by number.
 */
#include "content/vehicles/vehicle_models.h"

#include "core/vehicles.h"

namespace content {

namespace {

using Livery = CarLook::Livery;

// Paints
constexpr Color White{0.90f, 0.91f, 0.92f}, Silver{0.60f, 0.63f, 0.66f}, Graphite{0.17f, 0.18f, 0.20f},
    Black{0.035f, 0.035f, 0.04f}, Red{0.68f, 0.05f, 0.05f}, Wine{0.33f, 0.03f, 0.07f}, Orange{0.90f, 0.35f, 0.04f},
    Yellow{0.95f, 0.70f, 0.06f}, Lime{0.48f, 0.70f, 0.08f}, Green{0.05f, 0.28f, 0.14f}, Mint{0.50f, 0.78f, 0.68f},
    Sky{0.32f, 0.60f, 0.82f}, Blue{0.05f, 0.20f, 0.58f}, Navy{0.03f, 0.08f, 0.22f}, Violet{0.30f, 0.09f, 0.42f},
    Sand{0.74f, 0.64f, 0.47f}, Copper{0.56f, 0.27f, 0.12f}, Rose{0.86f, 0.42f, 0.52f};

// Estate, ElectricCar, the police saloon and the taxi start from this look, so a change here
// reaches them wherever they set no value of their own. What is not set here keeps CarLook's
// defaults.
CarLook Saloon() {
    CarLook look;
    // A pane is a pair of front and rear edge. The first ends at -0.30 and the second starts at
    // -0.37; the door edge of -0.335 below is the middle of that gap.
    look.panes = {{0.86f, -0.30f}, {-0.37f, -1.06f}};
    look.doorEdges = {0.84f, -0.335f, -1.20f};
    // One entry for each row of two seats, the front row first. CarSeats takes row i / 2 for seat
    // i, so the four seats given in MakeModels need both entries; with one missing it would throw.
    look.seatRows = {0.02f, -0.82f};
    return look;
}

CarLook Hatchback() {
    CarLook look;
    look.width = 1.75f, look.front = 2.02f, look.rear = -2.0f, look.frontAxle = 1.27f, look.rearAxle = -1.27f;
    look.noseHeight = 0.80f, look.screenFoot = 0.98f, look.screenFootHeight = 1.01f, look.screenHead = 0.32f,
    look.roofHeight = 1.50f;
    look.roofEnd = -1.48f, look.roofDrop = 0.05f, look.rearScreenFoot = -1.87f, look.deckHeight = 1.02f,
    look.tailHeight = 0.98f;
    // The third pane lies behind the last door edge, which at -1.03 is midway between the second
    // pane's end at -0.98 and the third's start at -1.08.
    look.panes = {{0.96f, -0.18f}, {-0.25f, -0.98f}, {-1.08f, -1.42f}};
    look.doorEdges = {0.88f, -0.215f, -1.03f};
    look.seatRows = {0.12f, -0.72f};
    look.noseBow = 0.20f, look.grille = 2;
    return look;
}

CarLook CityCar() {
    CarLook look = Hatchback();
    look.width = 1.66f, look.front = 1.78f, look.rear = -1.76f, look.frontAxle = 1.17f, look.rearAxle = -1.15f,
    look.wheelRadius = 0.31f;
    look.noseHeight = 0.84f, look.screenFoot = 0.84f, look.screenFootHeight = 1.02f, look.screenHead = 0.30f,
    look.roofHeight = 1.53f;
    look.roofEnd = -1.12f, look.roofDrop = 0.07f, look.rearScreenFoot = -1.60f, look.deckHeight = 1.04f,
    look.tailHeight = 0.98f;
    // Assigning replaces the whole list, so the hatchback's third pane does not carry over, nor
    // does its third door edge.
    look.panes = {{0.82f, -0.30f}, {-0.37f, -1.02f}};
    look.doorEdges = {0.76f, -0.335f};
    look.seatRows = {0.08f, -0.66f};
    look.noseBow = 0.34f, look.tailBow = 0.24f, look.noseRake = 0.16f, look.tailRake = 0.12f, look.shoulder = 0.07f,
    look.lean = 0.26f;
    look.grille = 0, look.spokes = 8, look.rim = White;
    return look;
}

// MidEngined and Roadster start from this look and inherit what they do not set. The spoiler is
// such a case: MidEngined keeps it, Roadster has to turn it off.
CarLook SportsCoupe() {
    CarLook look;
    look.width = 1.88f, look.clearance = 0.14f, look.front = 2.25f, look.rear = -2.18f, look.frontAxle = 1.40f,
    look.rearAxle = -1.30f;
    look.wheelRadius = 0.345f, look.wheelWidth = 0.27f;
    look.noseHeight = 0.66f, look.screenFoot = 0.68f, look.screenFootHeight = 0.90f, look.screenHead = -0.04f,
    look.roofHeight = 1.27f;
    look.roofEnd = -0.60f, look.rearScreenFoot = -1.62f, look.deckHeight = 0.96f, look.tailHeight = 0.95f;
    look.lean = 0.42f, look.noseRake = 0.14f, look.noseBow = 0.22f, look.flare = 0.035f;
    look.panes = {{0.66f, -0.55f}, {-0.62f, -1.02f}};
    look.doorEdges = {0.64f, -0.60f};
    // A single row, so the table can give this car no more than two seats.
    look.seatRows = {-0.32f};
    look.seatHeight = 0.32f, look.grille = 0, look.spokes = 7, look.spoiler = true;
    return look;
}

CarLook MidEngined() {
    CarLook look = SportsCoupe();
    look.width = 1.95f, look.clearance = 0.11f, look.front = 2.18f, look.rear = -2.22f, look.frontAxle = 1.42f,
    look.rearAxle = -1.25f;
    look.noseHeight = 0.56f, look.screenFoot = 1.02f, look.screenFootHeight = 0.84f, look.screenHead = 0.16f,
    look.roofHeight = 1.15f;
    // The roof ends long before the rear screen does, so GrowCar ends the upper collider halfway
    // between the two, at -1.04.
    look.roofEnd = -0.38f, look.rearScreenFoot = -1.70f, look.deckHeight = 0.90f, look.tailHeight = 0.90f;
    look.noseBow = 0.30f, look.noseRake = 0.24f, look.lean = 0.46f;
    look.panes = {{1.00f, -0.42f}};
    look.doorEdges = {0.86f, -0.44f};
    look.seatRows = {-0.08f};
    look.seatHeight = 0.27f, look.spokes = 10, look.rim = Graphite;
    return look;
}

CarLook Van() {
    CarLook look;
    look.width = 1.96f, look.clearance = 0.21f, look.front = 2.45f, look.rear = -2.50f, look.frontAxle = 1.58f,
    look.rearAxle = -1.50f;
    look.wheelRadius = 0.35f;
    // At 2.02 the roof is above the limit of 1.7 in GrowCar, so the van keeps its own shadow at a
    // distance instead of the one that low cars share.
    look.noseHeight = 0.98f, look.screenFoot = 1.78f, look.screenFootHeight = 1.24f, look.screenHead = 1.02f,
    look.roofHeight = 2.02f;
    look.roofEnd = -2.28f, look.rearScreenFoot = -2.40f, look.deckHeight = 1.16f, look.tailHeight = 1.14f;
    look.lean = 0.12f, look.tailRake = 0.02f, look.tailTaper = 0.03f, look.noseTaper = 0.08f;
    look.panes = {{1.76f, 0.62f}, {0.54f, -0.72f}, {-0.80f, -2.10f}};
    look.doorEdges = {1.62f, 0.58f, -0.76f};
    // Three rows for six seats: seats 4 and 5 take the last one, at -1.12.
    look.seatRows = {0.80f, -0.18f, -1.12f};
    look.seatSide = 0.44f, look.seatHeight = 0.78f;
    return look;
}

CarLook Estate() {
    CarLook look = Saloon();
    look.front = 2.32f, look.rear = -2.38f, look.roofHeight = 1.46f;
    look.roofEnd = -1.88f, look.roofDrop = 0.05f, look.rearScreenFoot = -2.24f, look.deckHeight = 1.02f,
    look.tailHeight = 1.0f;
    // The third pane ends at -1.86, just before the roof does at -1.88. Move the two together.
    look.panes = {{0.86f, -0.30f}, {-0.37f, -1.14f}, {-1.22f, -1.86f}};
    look.doorEdges = {0.84f, -0.335f, -1.18f};
    look.roofRails = true;
    return look;
}

CarLook PickUp() {
    CarLook look;
    look.width = 1.96f, look.clearance = 0.32f, look.front = 2.60f, look.rear = -2.75f, look.frontAxle = 1.66f,
    look.rearAxle = -1.66f;
    look.wheelRadius = 0.40f, look.wheelWidth = 0.27f, look.archGap = 0.07f;
    look.noseHeight = 1.08f, look.screenFoot = 1.02f, look.screenFootHeight = 1.20f, look.screenHead = 0.42f,
    look.roofHeight = 1.82f;
    // The cab ends here. As no closed box follows it, GrowCar ends the upper collider at -0.58,
    // the mean of these two, and the bed behind is solid up to the waist only.
    look.roofEnd = -0.50f, look.rearScreenFoot = -0.66f, look.deckHeight = 1.17f, look.tailHeight = 1.17f;
    look.lean = 0.20f, look.noseRake = 0.03f, look.tailRake = 0, look.tailBow = 0.02f, look.tailTaper = 0.01f,
    look.noseBow = 0.12f;
    look.flare = 0.04f;
    look.panes = {{0.99f, -0.46f}};
    look.doorEdges = {0.94f, -0.50f};
    look.seatRows = {0.02f};
    look.seatSide = 0.42f, look.seatHeight = 0.72f;
    look.back = CarLook::Back::Bed, look.grille = 4, look.plasticSills = true, look.spokes = 6;
    return look;
}

CarLook OffRoader() {
    CarLook look;
    look.width = 1.94f, look.clearance = 0.27f, look.front = 2.36f, look.rear = -2.38f, look.frontAxle = 1.46f,
    look.rearAxle = -1.43f;
    look.wheelRadius = 0.385f, look.wheelWidth = 0.26f, look.archGap = 0.06f;
    look.noseHeight = 0.98f, look.screenFoot = 0.96f, look.screenFootHeight = 1.16f, look.screenHead = 0.28f,
    look.roofHeight = 1.76f;
    look.roofEnd = -1.98f, look.roofDrop = 0.05f, look.rearScreenFoot = -2.24f, look.deckHeight = 1.18f,
    look.tailHeight = 1.14f;
    look.lean = 0.22f, look.noseRake = 0.06f, look.tailRake = 0.03f, look.noseBow = 0.14f, look.flare = 0.035f;
    look.panes = {{0.94f, -0.26f}, {-0.33f, -1.12f}, {-1.22f, -1.94f}};
    look.doorEdges = {0.90f, -0.295f, -1.17f};
    // Two rows carry five seats in the table: seats 0 to 3 fill them in pairs and the fifth goes
    // to the middle of the rear one.
    look.seatRows = {0.06f, -0.84f};
    look.seatSide = 0.41f, look.seatHeight = 0.66f;
    look.plasticSills = true, look.roofRails = true, look.spokes = 6, look.grille = 4;
    return look;
}

CarLook MuscleCar() {
    CarLook look;
    look.width = 1.92f, look.clearance = 0.17f, look.front = 2.45f, look.rear = -2.42f, look.frontAxle = 1.48f,
    look.rearAxle = -1.40f;
    look.wheelRadius = 0.355f, look.wheelWidth = 0.27f;
    look.noseHeight = 0.82f, look.screenFoot = 0.62f, look.screenFootHeight = 0.99f, look.screenHead = 0.02f,
    look.roofHeight = 1.37f;
    look.roofEnd = -0.72f, look.rearScreenFoot = -1.52f, look.deckHeight = 1.03f, look.tailHeight = 0.99f;
    look.lean = 0.34f, look.noseRake = -0.02f, look.noseBow = 0.07f, look.noseTaper = 0.05f, look.tailTaper = 0.05f,
    look.flare = 0.035f;
    look.panes = {{0.60f, -0.62f}, {-0.69f, -1.04f}};
    look.doorEdges = {0.58f, -0.655f};
    look.seatRows = {-0.20f, -0.92f};
    // Dressed clears the stripes for the police version but leaves the dark tail and the grille.
    look.stripes = true, look.darkTail = true, look.grille = 5;
    return look;
}

CarLook ElectricCar() {
    CarLook look = Saloon();
    look.width = 1.85f, look.clearance = 0.15f, look.front = 2.28f, look.rear = -2.38f, look.frontAxle = 1.45f,
    look.rearAxle = -1.42f;
    look.wheelRadius = 0.35f;
    look.noseHeight = 0.70f, look.screenFoot = 1.08f, look.screenFootHeight = 0.96f, look.screenHead = 0.12f,
    look.roofHeight = 1.44f;
    look.roofEnd = -0.90f, look.rearScreenFoot = -1.95f, look.deckHeight = 1.07f, look.tailHeight = 1.06f;
    look.panes = {{1.05f, -0.28f}, {-0.35f, -1.28f}};
    look.doorEdges = {0.94f, -0.315f, -1.22f};
    // Leaving out the exhausts changes the look alone. That the car is electric is said by a flag
    // in MakeModels.
    look.noseBow = 0.26f, look.noseRake = 0.16f, look.lean = 0.36f, look.grille = 0, look.spokes = 9,
    look.exhausts = false;
    return look;
}

CarLook Roadster() {
    CarLook look = SportsCoupe();
    look.width = 1.72f, look.front = 1.95f, look.rear = -1.92f, look.frontAxle = 1.18f, look.rearAxle = -1.14f,
    look.clearance = 0.15f;
    look.wheelRadius = 0.31f, look.wheelWidth = 0.21f;
    look.noseHeight = 0.68f, look.screenFoot = 0.50f, look.screenFootHeight = 0.90f, look.screenHead = 0.06f,
    look.roofHeight = 1.24f;
    look.roofEnd = -0.58f, look.rearScreenFoot = -0.92f, look.deckHeight = 0.94f, look.tailHeight = 0.88f;
    look.panes = {{0.48f, -0.56f}};
    look.doorEdges = {0.46f, -0.60f};
    look.seatRows = {-0.28f};
    look.noseBow = 0.30f, look.tailBow = 0.20f, look.noseRake = 0.10f, look.lean = 0.34f, look.spoiler = false,
    look.grille = 2, look.spokes = 5;
    return look;
}

// A base for the three big service vehicles and not in the table itself. It leaves length, axles,
// cab, panes and seat rows to them; a measure that one of them omits falls back to CarLook's
// default without any warning.
CarLook Truck() {
    CarLook look;
    look.width = 2.30f, look.clearance = 0.36f, look.wheelRadius = 0.46f, look.wheelWidth = 0.30f, look.archGap = 0.07f;
    look.lean = 0.08f, look.noseTaper = 0.06f, look.tailTaper = 0, look.noseBow = 0.10f, look.tailBow = 0.01f,
    look.noseRake = 0.02f, look.tailRake = 0;
    // With a box at the back, GrowCar stretches the upper collider to 0.08 before the rear end
    // instead of ending it behind the cab.
    look.flare = 0.03f, look.back = CarLook::Back::Box, look.plasticSills = true, look.grille = 4, look.spokes = 6;
    look.seatSide = 0.62f;
    return look;
}

CarLook SwatTruck() {
    CarLook look = Truck();
    look.front = 3.05f, look.rear = -3.05f, look.frontAxle = 1.95f, look.rearAxle = -1.85f;
    look.noseHeight = 1.30f, look.screenFoot = 1.55f, look.screenFootHeight = 1.48f, look.screenHead = 1.20f,
    look.roofHeight = 2.28f;
    // The cab's roof ends ahead of the middle, and the box behind it is higher, 2.52 against 2.28.
    // GrowCar puts the camera focus 0.1 above the higher of the two, here at 2.62.
    look.roofEnd = 0.30f, look.rearScreenFoot = 0.12f, look.deckHeight = 1.50f, look.tailHeight = 1.50f,
    look.boxHeight = 2.52f;
    look.panes = {{1.52f, 0.50f}};
    look.doorEdges = {1.48f, 0.42f};
    look.seatRows = {0.75f, -0.55f, -1.60f};
    look.seatHeight = 1.02f, look.livery = Livery::Swat, look.bullBar = true;
    return look;
}

CarLook AmbulanceVan() {
    CarLook look = Truck();
    look.width = 2.10f, look.clearance = 0.24f, look.wheelRadius = 0.38f, look.wheelWidth = 0.25f;
    look.front = 2.85f, look.rear = -3.05f, look.frontAxle = 1.90f, look.rearAxle = -1.75f;
    look.noseHeight = 1.02f, look.screenFoot = 2.05f, look.screenFootHeight = 1.28f, look.screenHead = 1.35f,
    look.roofHeight = 2.12f;
    look.roofEnd = 0.62f, look.rearScreenFoot = 0.45f, look.deckHeight = 1.30f, look.tailHeight = 1.30f,
    look.boxHeight = 2.62f;
    look.panes = {{2.02f, 0.86f}};
    look.doorEdges = {1.92f, 0.80f};
    look.seatRows = {1.12f, -0.40f, -1.45f};
    // For this livery GrowCar makes the siren lights blue on both sides; the other services have
    // red on the left.
    look.seatSide = 0.50f, look.seatHeight = 0.82f, look.noseRake = 0.10f, look.livery = Livery::Ambulance,
    look.grille = 3;
    return look;
}

CarLook FireEngine() {
    CarLook look = Truck();
    look.width = 2.46f, look.clearance = 0.42f, look.wheelRadius = 0.52f, look.wheelWidth = 0.34f;
    look.front = 3.85f, look.rear = -3.95f, look.frontAxle = 2.55f, look.rearAxle = -2.05f;
    // The windscreen is nearly upright, from 3.66 at its foot to 3.44 at its head. AddTurret
    // places the turret at 1.62, on the cab's roof between 3.44 and 1.12, so a change of the roof
    // must keep that spot covered.
    look.noseHeight = 1.42f, look.screenFoot = 3.66f, look.screenFootHeight = 1.48f, look.screenHead = 3.44f,
    look.roofHeight = 2.74f;
    look.roofEnd = 1.12f, look.rearScreenFoot = 0.98f, look.deckHeight = 1.50f, look.tailHeight = 1.50f,
    look.boxHeight = 2.84f;
    look.panes = {{3.60f, 2.72f}, {2.40f, 1.38f}};
    look.doorEdges = {3.45f, 2.56f, 1.30f};
    look.seatRows = {2.95f, 1.75f, 1.30f};
    look.seatSide = 0.70f, look.seatHeight = 1.22f, look.spokes = 5, look.livery = Livery::FireTruck;
    return look;
}

// Works on a copy, so the look handed in stays as it was. Stripes and roof rails are cleared
// because the muscle car and the off-roader bring them along. A taxi keeps its rims; with the
// other liveries they turn dark grey.
CarLook Dressed(CarLook look, Livery livery) {
    look.livery = livery;
    look.stripes = false;
    look.roofRails = false;
    look.rim = livery == Livery::Taxi ? look.rim : Color{0.30f, 0.31f, 0.33f};
    return look;
}

std::vector<VehicleModel> MakeModels() {
    CarLook policeSaloon = Dressed(Saloon(), Livery::Police);
    // Dressed adds no bull bar, so the saloon gets its own here.
    policeSaloon.bullBar = true;
    CarLook federal = OffRoader();
    // This car does not pass through Dressed and so keeps the off-roader's livery and roof rails.
    // GrowCar adds its siren lights because of its type.
    federal.rim = Graphite;
    using enum VehicleType;
    // The two flags after the paints are armored, then electric. The first paint is what a newly
    // grown vehicle wears, and one without paints is grown in white. The number of seats must suit
    // the look: two for each row, or five with the last in the middle of the rear row. The
    // helicopter and the motorcycles give no look, since GrowVehicle builds them without one.
    std::vector<VehicleModel> models{
        {vehicle::Saloon, CivilianCar, 4, {Silver, Navy, Wine, White, Graphite, Green}, false, false, Saloon()},
        {vehicle::Hatchback, CivilianCar, 4, {Red, Sky, White, Yellow, Mint, Graphite}, false, false, Hatchback()},
        {vehicle::SportsCoupe, CivilianCar, 2, {Orange, Blue, White, Black, Lime}, false, false, SportsCoupe()},
        {vehicle::Van, CivilianCar, 6, {White, Blue, Graphite, Sand, Wine, Green}, false, false, Van()},
        {vehicle::Estate, CivilianCar, 4, {Green, Silver, Navy, Copper, Black}, false, false, Estate()},
        {vehicle::PickUp, CivilianCar, 2, {Red, White, Navy, Sand, Black, Green}, false, false, PickUp()},
        {vehicle::PoliceSaloon, PoliceCar, 4, {}, false, false, policeSaloon},
        {vehicle::PoliceOffRoader, PoliceCar, 4, {}, false, false, Dressed(OffRoader(), Livery::Police)},
        {vehicle::CityCar, CivilianCar, 4, {Mint, Rose, Yellow, White, Sky, Red, Graphite}, false, false, CityCar()},
        {vehicle::MidEngined, CivilianCar, 2, {Yellow, Red, White, Black, Orange, Lime, Violet}, false, false,
            MidEngined()},
        {vehicle::OffRoader, CivilianCar, 5, {Graphite, White, Wine, Sand}, false, false, OffRoader()},
        {vehicle::SwatTruck, SwatCar, 6, {}, true, false, SwatTruck()},
        {vehicle::MuscleCar, CivilianCar, 4, {Red, Blue, Yellow, Silver, Black, Orange, Violet}, false, false,
            MuscleCar()},
        {vehicle::FbiOffRoader, FBICar, 5, {Black}, false, false, federal},
        {vehicle::Taxi, CivilianCar, 4, {}, false, false, Dressed(Saloon(), Livery::Taxi)},
        {vehicle::Helicopter, PoliceHelicopter, 5, {}},
        {vehicle::PoliceMuscleCar, PoliceCar, 4, {}, false, false, Dressed(MuscleCar(), Livery::Police)},
        {vehicle::ElectricCar, CivilianCar, 4, {White, Sky, Graphite, Red, Silver}, false, true, ElectricCar()},
        {vehicle::Ambulance, Ambulance, 6, {}, false, false, AmbulanceVan()},
        {vehicle::FireEngine, Firetruck, 6, {}, false, false, FireEngine()},
        {vehicle::Roadster, CivilianCar, 2, {Red, Green, White, Sky, Yellow, Black}, false, false, Roadster()},
        {vehicle::PoliceMotorcycle, PoliceMoto, 1, {}},
        {vehicle::Motorcycle, CivMoto, 2, {Red, Blue, Black, White, Orange, Lime, Yellow, Violet, Silver, Green, Sky}},
    };
    // The remainder is below 9000, so the plate has four digits from 1000 to 9999. Number 5 gives
    // 1985 and so TV 2985; number 30 gives 11910, of which 2910 remains, and so TV 3910. As 397
    // and 9000 share no divisor, numbers less than 9000 apart never get the same plate.
    for (VehicleModel &model : models)
        model.look.plate = fmt::format("TV {}", 1000 + model.number * 397 % 9000);
    return models;
}

}

// Built at the first call and constant from then on, so references to its models stay good until
// the program ends.
const std::vector<VehicleModel> &VehicleModels() {
    static const std::vector<VehicleModel> models = MakeModels();
    return models;
}

// The number is not an index into the table, hence the search. Should two models share a number,
// the earlier one is found.
const VehicleModel &VehicleModelOf(int number) {
    for (const VehicleModel &model : VehicleModels()) {
        if (model.number == number) return model;
    }
    throw std::out_of_range(fmt::format("No vehicle has the number {}", number));
}

}
