/*
 * Lets a test drive a vehicle without a player or a screen. PaveStreet lays the ground, and
 * TestDriver copies a vehicle, makes five buttons and hands them to a CAR_Input. A test calls
 * Start, sets `pressed` on the buttons and lets time pass, and the input component carries the
 * presses to the car.
 */
#pragma once

#include "content/vehicles/vehicle_tree.h"
#include "engine/physics.h"
#include "engine/scene.h"
#include "player/fp_button.h"
#include "vehicles/car_controller.h"
#include "vehicles/car_input.h"

/// Ground in squares: one box of a kilometre would have crooked normals.
inline void PaveStreet(int from, int to, int left = 0, int right = 1) {
    // Both ranges leave out their end. From -1 to 2 gives squares centred at z -200, 0 and 200,
    // which cover -300 to 300. The boxes reach from -1 to 0 in height.
    for (int x = left; x < right; ++x) {
        for (int z = from; z < to; ++z) {
            engine::SceneObject &square = engine::SceneObject::New("street");
            square.SetPosition({static_cast<float>(x) * 200, -0.5f, static_cast<float>(z) * 200});
            square.Add<engine::BoxCollider>([](engine::BoxCollider &box) { box.SetSize({200, 1, 200}); });
        }
    }
}

/// Sits in a vehicle and presses its real pedals.
class TestDriver {
public:
    // Members are initialised in the order of their declaration, which matters here: NewButton
    // needs `pedals`, and the input needs the buttons and `info`.
    TestDriver(int model, engine::Vec3 place, float yaw = 0)
        : car(content::VehicleTemplate(model).Copy(nullptr, place, engine::AngleAxis(yaw, engine::Up))),
          info(car.Need<game::VehicleInfo>()), controller(*info.carController), body(car.Need<engine::Body>()),
          pedals(engine::SceneObject::New("pedals")), gas(NewButton()), brake(NewButton()), left(NewButton()),
          right(NewButton()), handBrake(NewButton()), input(pedals.Add<game::CAR_Input>([this](game::CAR_Input &made) {
              made.gasButton = gas, made.brakeButton = brake, made.steerLeft = left, made.steerRight = right,
              made.handBrake = handBrake;
              made.canControl = true;
              made.vehicleInfo = info;
          })) {}

    void Start() {
        info.ToggleDrivingCollider(true);
        info.PowerEngine(true);
    }
    void Release() {
        for (game::FP_Button *button : {&gas, &brake, &left, &right, &handBrake})
            button->pressed = false;
    }
    float Speed() const { return engine::Length(body.Velocity()); } // metres a second
    int WheelsOff() const {
        int count = 0;
        // Empty entries in the list of wheels are not counted as off the ground.
        for (const auto &wheel : controller.m_WheelColliders)
            count += wheel && !wheel->IsGrounded();
        return count;
    }

    engine::SceneObject &car;
    game::VehicleInfo &info;
    game::CarController &controller;
    engine::Body &body;
    engine::SceneObject &pedals;
    game::FP_Button &gas, &brake, &left, &right, &handBrake;
    game::CAR_Input &input;

private:
    game::FP_Button &NewButton() { return pedals.AddChild("button").Add<game::FP_Button>(); }
};
