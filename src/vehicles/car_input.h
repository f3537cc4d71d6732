/*
 * Reads the on-screen buttons of whoever drives or rides along, keeps the pedal, steering and tap
 * values between frames, and passes them to the vehicle's controller at each physics step.
 */
#pragma once

#include "core/game.h"

namespace game {

class CarController;
class FP_Button;
class FP_Lookpad;
class VehicleInfo;
class VehicleSirenUI;

/// The touch controls of cars and motorcycles.
class CAR_Input : public Component {
public:
    bool canControl = false, passengerControl = false;
    Ref<FP_Lookpad> lookpad;
    Ref<FP_Button> gasButton, brakeButton, steerLeft, steerRight, handBrake, backCamera, fireButton;
    Ref<VehicleSirenUI> vehicleSirenUI;
    std::vector<Ref<Image>> controlsImages; // 6 is the fire button's
    Ref<Image> exitCar;
    Ref<VehicleInfo> vehicleInfo;
    // `gas` grows upwards from 0 and `brake` downwards; `steer` is negative to the left.
    float steer = 0, gas = 0, brake = 0, handBrakeValue = 0;
    // The window is the time left for the next tap, the tap time what the taps so far have earned.
    float gasTapTime = 0, gasTapWindow = 0, brakeTapTime = 0, brakeTapWindow = 0;
    bool gasWasPressed = false, brakeWasPressed = false;
    int gasTapCount = 0, brakeTapCount = 0;

    bool Gas() const;
    bool Brake() const;
    bool SteerLeft() const;
    bool SteerRight() const;
    bool HandBrake() const;
    // Not const: it advances the tap count, so call it once a frame.
    bool GasIntermittent();
    bool BrakeIntermittent();
    bool BackCamera() const;
    Vec2 LookInput() const;
    bool FireButton() const;

private:
    void OnEnabled() override;
    void OnFrame() override;
    void OnStep() override;
    bool IsMotorcycle() const;
    void BrakeToStand();
    void RollBack() const;
};

}
