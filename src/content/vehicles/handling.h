#pragma once

#include "engine/physics.h"
#include "vehicles/car_controller.h"

namespace content {

using namespace game;

/// How a road vehicle drives. Torques act on each wheel concerned.
struct Handling {
    // Body
    float mass = 1350; // kg: more leans longer and pushes others aside
    Vec3 centreOfMass{0, 0.42f,
        0.05f}; // metres from the road between the axles: lower rolls less, further forward turns in less willingly
    float drag = 0.03f, turnDrag = 0.6f; // share of the speed lost a second
    float downforce = 45;                // newtons for each m/s: steadier when fast

    // Engine
    DriveLayout layout = DriveLayout::FrontWheelDrive;
    float torque = 700; // N m in top gear
    float pull = 1.2f;  // of the low gears: 0.1 (the first two) or 0.2 (the others) more than this share of `torque`
    float reverseTorque = 600; // N m
    float topSpeed = 180;      // km/h
    int gears = 5;
    float tractionControl = 0.8f; // 0 spins its wheels, 1 catches them at once
    bool burnout = false,
         driftBoost = false; // rear wheels spin with the hand brake on; a drift keeps its speed and turns less

    // Brakes and steering
    float brakeTorque = 950; // N m
    float steerAngle = 32;   // degrees
    float steerHelp = 0.38f; // share of a turn that the speed's direction follows by itself: more is easier
    float slipLimit = 0.38f; // of a tyre before it smokes and traction control steps in

    // Tyres and springs
    FrictionCurve along{0.30f, 1.35f, 0.85f, 0.95f, 1}, across{0.20f, 1.25f, 0.60f, 0.95f, 1};
    float tailGrip = 1.12f;              // rear tyres sideways, against the front ones: above 1 the tail stays behind
    float spring = 26000, damper = 2900; // N/m, N s/m, each wheel
    float travel = 0.30f;                // metres, a third of it pressed in at rest: what is left swallows kerbs

    // Motorcycles
    float leanCrash = 50;                                               // degrees at which a fast one falls
    float wheelieTorque = 900, wheelieLift = 0.4f, stoppieLift = 0.35f; // N m; m/s each step
};

const Handling &HandlingOf(int model);

}
