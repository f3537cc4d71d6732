#pragma once

#include "content/vehicles/car_look.h"
#include "vehicles/vehicle_info.h"

namespace content {

/// One of the game's vehicles: what it is and how it looks.
struct VehicleModel {
    int number;
    VehicleType type;
    int seats;
    std::vector<Color> colors; // none: it cannot be painted
    bool armored = false, electric = false;
    CarLook look = {}; // of cars

    bool IsCivilian() const { return type == VehicleType::CivilianCar || type == VehicleType::CivMoto; }
    bool IsCar() const {
        return type != VehicleType::PoliceHelicopter && type != VehicleType::PoliceMoto && type != VehicleType::CivMoto;
    }
};

const std::vector<VehicleModel> &VehicleModels();
const VehicleModel &VehicleModelOf(int number); // throws for a number that no model has

}
