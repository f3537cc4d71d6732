/*
 * Keeps one table from vehicle model number to driving figures and lends out entries of it. The
 * helpers above `MakeTable` each start from the defaults of `Handling`, or from another helper,
 * and overwrite only what differs. `MakeTable` files their results under the models and then
 * adjusts some entries in place. `HandlingOf` builds the table at its first call and looks models
 * up in it from then on, so the figures stay fixed while the program runs.
 */
#include "content/vehicles/handling.h"

#include "core/vehicles.h"

namespace content {

namespace {

// Takes the struct's defaults as they are, so changing a default there changes these cars, and
// also each family that leaves that field unset.
Handling Family() { return {}; }

// Slides late and kindly
Handling Small() {
    Handling car;
    car.mass = 1020, car.torque = 430, car.pull = 1.25f, car.reverseTorque = 420, car.topSpeed = 160,
    car.brakeTorque = 720;
    car.steerAngle = 35, car.steerHelp = 0.35f, car.spring = 25000, car.damper = 2500;
    // The whole curve is replaced, not single members of it, so all five numbers have to be given.
    // `along` stays at its default here.
    car.across = {0.24f, 1.25f, 0.75f, 1.02f, 1};
    return car;
}

Handling Sporty() {
    Handling car;
    car.mass = 1380, car.centreOfMass = {0, 0.26f, -0.03f}, car.layout = DriveLayout::RearWheelDrive;
    car.torque = 1050, car.pull = 1.15f, car.reverseTorque = 700, car.topSpeed = 240, car.gears = 6,
    car.brakeTorque = 1150;
    car.steerAngle = 34, car.steerHelp = 0.4f, car.tailGrip = 1.2f, car.tractionControl = 0.7f, car.downforce = 80,
    car.burnout = true;
    car.along = {0.30f, 1.55f, 0.85f, 1.10f, 1}, car.across = {0.19f, 1.45f, 0.60f, 1.08f, 1};
    car.spring = 42000, car.damper = 4300, car.travel = 0.27f;
    return car;
}

Handling Muscle() {
    // Starts from the sporty car, so what is not set below still comes from there: pull, reverse
    // torque, brakes, steering angle, downforce, rear-wheel drive and burnout. A change to
    // `Sporty` therefore reaches this car too.
    Handling car = Sporty();
    car.mass = 1650, car.centreOfMass = {0, 0.32f, 0.10f}, car.torque = 1180, car.topSpeed = 220, car.gears = 5;
    car.tractionControl = 1, car.slipLimit = 0.22f, car.steerHelp = 0.42f, car.tailGrip = 1.25f;
    car.along = {0.32f, 1.35f, 0.85f, 0.90f, 1}, car.across = {0.22f, 1.25f, 0.65f, 0.95f, 1};
    car.spring = 30000, car.damper = 3100, car.travel = 0.30f;
    return car;
}

// Leans, and brakes long
Handling Tall() {
    Handling car;
    // The centre of mass lies 0.72 m up against the usual 0.42 m, which together with soft springs
    // under two tonnes makes the body lean.
    car.mass = 2050, car.centreOfMass = {0, 0.72f, 0.02f}, car.layout = DriveLayout::AllWheelDrive;
    car.torque = 560, car.pull = 1.2f, car.reverseTorque = 480, car.topSpeed = 175, car.brakeTorque = 1300,
    car.steerAngle = 33, car.steerHelp = 0.32f;
    car.across = {0.22f, 1.10f, 0.70f, 0.92f, 1};
    car.spring = 25000, car.damper = 3600, car.travel = 0.36f;
    return car;
}

Handling Truck(float mass, float topSpeed) {
    Handling car;
    car.mass = mass, car.centreOfMass = {0, 1.15f, -0.05f}, car.layout = DriveLayout::RearWheelDrive;
    // Torques, downforce, springs and dampers grow with the mass, so that a heavier truck keeps
    // the same manners. At 5600 kg the torque is 0.36 * 5600 = 2016 N m and a spring 61600 N/m; at
    // 9800 kg they are 3528 N m and 107800 N/m.
    car.torque = 0.36f * mass, car.pull = 1.5f, car.reverseTorque = 0.4f * mass, car.topSpeed = topSpeed, car.gears = 6;
    car.brakeTorque = 0.66f * mass, car.steerAngle = 38, car.steerHelp = 0.30f, car.downforce = 0.015f * mass,
    car.slipLimit = 0.45f;
    car.along = {0.35f, 1.05f, 0.90f, 0.85f, 1}, car.across = {0.28f, 0.95f, 0.85f, 0.82f, 1};
    car.spring = 11.0f * mass, car.damper = 1.6f * mass, car.travel = 0.36f;
    return car;
}

Handling Motorcycle(float mass, float torque, float topSpeed) {
    Handling bike;
    bike.mass = mass, bike.centreOfMass = {0, 0.5f, 0}, bike.layout = DriveLayout::RearWheelDrive;
    // Only the brakes follow the mass: 290 kg gives 435 N m. Engine torque is passed in, while
    // springs and downforce are the same for both machines. The limits for falling and wheelies
    // keep their defaults.
    bike.torque = torque, bike.pull = 1.1f, bike.reverseTorque = 100, bike.topSpeed = topSpeed, bike.gears = 6,
    bike.brakeTorque = 1.5f * mass;
    bike.steerAngle = 32, bike.steerHelp = 0.35f, bike.tractionControl = 0.9f, bike.downforce = 25,
    bike.turnDrag = 1.5f, bike.tailGrip = 4, bike.burnout = true;
    bike.along = {0.30f, 2.20f, 0.90f, 1.80f, 1}, bike.across = {0.22f, 1.50f, 0.80f, 1.10f, 1};
    bike.spring = 32000, bike.damper = 2200, // the rules press it down hard in bends
        bike.travel = 0.30f;
    return bike;
}

std::map<int, Handling> MakeTable() {
    // These models take a family unchanged, or with nothing but the arguments given here. Those
    // below need single figures altered afterwards.
    std::map<int, Handling> table{{vehicle::Saloon, Family()}, {vehicle::Hatchback, Small()},
        {vehicle::SportsCoupe, Sporty()}, {vehicle::CityCar, Small()}, {vehicle::OffRoader, Tall()},
        {vehicle::SwatTruck, Truck(5600, 130)}, {vehicle::MuscleCar, Muscle()}, {vehicle::Taxi, Family()},
        {vehicle::FireEngine, Truck(9800, 120)}, {vehicle::PoliceMotorcycle, Motorcycle(290, 520, 190)},
        {vehicle::Motorcycle, Motorcycle(205, 430, 210)}};

    // Indexing creates the entry, and the reference then edits it inside the table. References
    // into a `std::map` survive later insertions; in a container that moves its elements they
    // would dangle.
    Handling &van = table[vehicle::Van] = Tall();
    van.mass = 1950, van.layout = DriveLayout::FrontWheelDrive, van.torque = 820, van.topSpeed = 155;

    Handling &estate = table[vehicle::Estate] = Family();
    estate.mass = 1480;

    // The weight goes in as an argument because torque, brakes and springs are worked out from it.
    // Setting `mass` afterwards would leave them at the old weight; 3400 kg gives 1224 N m here.
    Handling &ambulance = table[vehicle::Ambulance] = Truck(3400, 150);
    ambulance.centreOfMass.y = 0.95f; // or it lifts a wheel

    Handling &pickUp = table[vehicle::PickUp] = Tall();
    pickUp.layout = DriveLayout::RearWheelDrive, pickUp.torque = 1050, pickUp.mass = 1850, pickUp.tailGrip = 1.25f,
    pickUp.reverseTorque = 750;
    pickUp.centreOfMass = {0, 0.58f, 0.22f}; // nothing in the bed

    Handling &police = table[vehicle::PoliceSaloon] = Family();
    police.mass = 1620, police.layout = DriveLayout::RearWheelDrive, police.torque = 1020, police.topSpeed = 205,
    police.brakeTorque = 1250;
    police.along = {0.30f, 1.45f, 0.85f, 1.05f, 1}, police.across = {0.20f, 1.38f, 0.62f, 1.05f, 1};
    police.spring = 38000, police.damper = 3900;

    // Three entries are created first and edited afterwards, which works because each insertion
    // leaves the earlier references valid.
    Handling &patrol = table[vehicle::PoliceOffRoader] = Tall(), &federal = table[vehicle::FbiOffRoader] = Tall(),
             &pursuit = table[vehicle::PoliceMuscleCar] = Muscle();
    patrol.torque = 680, patrol.topSpeed = 195;
    federal.torque = 720, federal.topSpeed = 205;
    pursuit.tractionControl = 1, pursuit.steerHelp = 0.45f, pursuit.topSpeed = 230;

    Handling &fastest = table[vehicle::MidEngined] = Sporty();
    fastest.torque = 1350, fastest.topSpeed = 280, fastest.gears = 7, fastest.centreOfMass = {0, 0.24f, -0.12f},
    fastest.downforce = 120, fastest.driftBoost = true;

    // Starting from the family car leaves the tyre curves, steering and reverse torque at their
    // defaults; the extra weight is met with stiffer springs and stronger brakes.
    Handling &electric = table[vehicle::ElectricCar] = Family(); // one long gear, heavy and low, all torque at once
    electric.mass = 1850, electric.centreOfMass = {0, 0.22f, 0}, electric.layout = DriveLayout::AllWheelDrive;
    electric.torque = 680, electric.pull = 1.3f, electric.topSpeed = 210, electric.gears = 2,
    electric.tractionControl = 1, electric.brakeTorque = 1350;
    electric.spring = 41000, electric.damper = 4300;

    Handling &roadster = table[vehicle::Roadster] = Small();
    roadster.layout = DriveLayout::RearWheelDrive, roadster.torque = 560, roadster.topSpeed = 185,
    roadster.burnout = true, roadster.tailGrip = 1.3f;
    return table;
}

}

// The reference points into the static table and stays valid until the program ends. It is shared
// by all callers, so whoever wants other figures for one car has to copy it first.
const Handling &HandlingOf(int model) {
    static const std::map<int, Handling> table = MakeTable();
    const auto found = table.find(model);
    // An unknown model is an error and does not fall back to default figures, so a new vehicle
    // needs an entry in `MakeTable` before it can be driven.
    if (found == table.end()) throw std::out_of_range(fmt::format("Nobody has said how vehicle {} drives", model));
    return found->second;
}

}
