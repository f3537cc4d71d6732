/*
 * Numbers the vehicle models from 101 upward without gaps, so an entry put in between shifts all
 * the numbers after it.
 */
#pragma once

/// Models of vehicles.
namespace game::vehicle {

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
