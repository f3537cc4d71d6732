#include "content/vehicles/handling.h"

namespace content {

namespace {

Handling Family() { return {}; }

// Slides late and kindly
Handling Small() {
    Handling car;
    car.mass = 1020, car.torque = 430, car.pull = 1.25f, car.reverseTorque = 420, car.topSpeed = 160,
    car.brakeTorque = 720;
    car.steerAngle = 35, car.steerHelp = 0.35f, car.spring = 25000, car.damper = 2500;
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
    std::map<int, Handling> table{{101, Family()}, {102, Small()}, {103, Sporty()}, {105, Family()}, {106, Tall()},
        {108, Tall()}, {109, Small()}, {110, Sporty()}, {111, Tall()}, {112, Truck(5600, 130)}, {113, Muscle()},
        {114, Tall()}, {115, Family()}, {117, Muscle()}, {119, Truck(3400, 150)}, {120, Truck(9800, 120)},
        {121, Small()}, {122, Motorcycle(290, 520, 190)}, {123, Motorcycle(205, 430, 210)}};

    Handling van = Tall();
    van.mass = 1950, van.layout = DriveLayout::FrontWheelDrive, van.torque = 820, van.topSpeed = 155;
    table[104] = van;

    table[105].mass = 1480;
    table[119].centreOfMass.y = 0.95f; // or the ambulance lifts a wheel
    table[106].layout = DriveLayout::RearWheelDrive, table[106].torque = 1050, table[106].mass = 1850,
    table[106].tailGrip = 1.25f, table[106].reverseTorque = 750;
    table[106].centreOfMass = {0, 0.58f, 0.22f}; // nothing in the bed

    Handling police = Family();
    police.mass = 1620, police.layout = DriveLayout::RearWheelDrive, police.torque = 1020, police.topSpeed = 205,
    police.brakeTorque = 1250;
    police.along = {0.30f, 1.45f, 0.85f, 1.05f, 1}, police.across = {0.20f, 1.38f, 0.62f, 1.05f, 1};
    police.spring = 38000, police.damper = 3900;
    table[107] = police;
    table[108].torque = 680, table[108].topSpeed = 195;
    table[114].torque = 720, table[114].topSpeed = 205;
    table[117].tractionControl = 1, table[117].steerHelp = 0.45f, table[117].topSpeed = 230;

    table[110].torque = 1350, table[110].topSpeed = 280, table[110].gears = 7,
    table[110].centreOfMass = {0, 0.24f, -0.12f}, table[110].downforce = 120, table[110].driftBoost = true;

    Handling electric = Family(); // one long gear, heavy and low, all torque at once
    electric.mass = 1850, electric.centreOfMass = {0, 0.22f, 0}, electric.layout = DriveLayout::AllWheelDrive;
    electric.torque = 680, electric.pull = 1.3f, electric.topSpeed = 210, electric.gears = 2,
    electric.tractionControl = 1, electric.brakeTorque = 1350;
    electric.spring = 41000, electric.damper = 4300;
    table[118] = electric;

    table[121].layout = DriveLayout::RearWheelDrive, table[121].torque = 560, table[121].topSpeed = 185,
    table[121].burnout = true, table[121].tailGrip = 1.3f;
    return table;
}

}

const Handling &HandlingOf(int model) {
    static const std::map<int, Handling> table = MakeTable();
    return table.at(model);
}

}
