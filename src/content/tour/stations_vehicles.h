/*
 * Declares the stations that drive, ride, fly, refuel, spray water and patrol at night.
 */
#pragma once

#include "content/tour/tour.h"

namespace content {

void DriveCar(Tour &tour); // a parked one
void RideMotorcycle(Tour &tour);
void FallOffMotorcycle(Tour &tour);
void FlyHelicopter(Tour &tour);
void Refuel(Tour &tour);
void SprayWater(Tour &tour);
void PatrolAtNight(Tour &tour);

}
