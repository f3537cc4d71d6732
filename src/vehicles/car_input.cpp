/*
 * Turns the touch buttons into pedal and steering values and hands them to the vehicle. `OnFrame`
 * builds the values up while buttons are held; `OnStep` updates the camera, passes the values to
 * `CarController::Move` and decides whether the exit button shows. `steer` goes round in a circle:
 * `Move` returns it and the next frame builds on that. Quick taps are counted separately and reach
 * motorcycles as intermittent input.
 */
#include "vehicles/car_input.h"

#include "core/player_data.h"
#include "engine/input.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "player/fp_button.h"
#include "player/fp_joystick.h"
#include "player/player_controller.h"
#include "player/third_person_camera.h"
#include "ui/vehicle_fuel_ui.h"
#include "ui/vehicle_siren_ui.h"
#include "vehicles/car_controller.h"
#include "vehicles/firetruck_cannon.h"
#include "vehicles/vehicle_info.h"

#include <algorithm>

namespace game {

namespace {

constexpr std::size_t FireImage = 6;
// Gas reaches 1 after 0.2 seconds, steering after 0.1 and a bike's after 0.2. None of them is
// capped in this component.
constexpr float PedalPerSecond = 5, SteerPerSecond = 10, BikeSteerPerSecond = 5;
constexpr float TapWindow = 0.5f, TapTime = 1.0f / 30;    // seconds
constexpr int Taps = 4;                                   // edges
// In KPH these are about 2.6 and 5.3 m/s.
constexpr float ExitBelow = 25, PassengerExitBelow = 100; // as CarController::CurrentSpeed

bool Pressed(const Ref<FP_Button> &button) { return button && button->IsPressed(); }

/// Counts quick presses and releases. True from the fourth on, until none has come for half a second.
bool CountTaps(bool pressed, bool &before, float &window, float &time, int &count) {
    const bool changed = pressed != before;
    before = pressed;
    if (changed) window = TapWindow;
    window = Clamp(window - Time::Delta(), 0, TapWindow);
    if (window <= 0) {
        time = 0;
        count = 0;
    } else if (changed) {
        time += TapTime;
        ++count;
    }
    return time > 0 && count >= Taps;
}

}

void CAR_Input::OnEnabled() {
    for (const Ref<Image> &image : controlsImages)
        if (image) image->SetEnabled(canControl);
    Tell(canControl ? &VehicleFuelUI::ShowCarFuel : &VehicleFuelUI::HideCarFuel);
    if (controlsImages.size() > FireImage && controlsImages[FireImage]) {
        const FiretruckCannon *cannon = vehicleInfo ? vehicleInfo->firetruckCannon.Get() : nullptr;
        if (cannon)
            controlsImages[FireImage]->sprite = cannon->fireInputSprite;
        else
            controlsImages[FireImage]->SetEnabled(false);
    }
    ThirdPersonCamera::Instance->AdjustMaxLookSpeed(static_cast<float>(PlayerData::Instance->carLookSensitivity) / 100);
    brakeTapTime = gasTapTime = 0;
}

bool CAR_Input::Gas() const { return Pressed(gasButton); }
bool CAR_Input::Brake() const { return Pressed(brakeButton); }
bool CAR_Input::SteerLeft() const { return Pressed(steerLeft); }
bool CAR_Input::SteerRight() const { return Pressed(steerRight); }
bool CAR_Input::HandBrake() const { return Pressed(handBrake); }
bool CAR_Input::BackCamera() const { return canControl && Pressed(backCamera); }
bool CAR_Input::FireButton() const { return Pressed(fireButton); }
Vec2 CAR_Input::LookInput() const {
    return lookpad && (canControl || passengerControl) ? lookpad->LookInput() : Vec2(0);
}

bool CAR_Input::IsMotorcycle() const {
    return vehicleInfo && vehicleInfo->carController &&
           vehicleInfo->carController->CarControllerType() == ControllerKind::Motorcycle;
}
bool CAR_Input::GasIntermittent() {
    return IsMotorcycle() && CountTaps(Gas(), gasWasPressed, gasTapWindow, gasTapTime, gasTapCount);
}
bool CAR_Input::BrakeIntermittent() {
    return IsMotorcycle() && CountTaps(Brake(), brakeWasPressed, brakeTapWindow, brakeTapTime, brakeTapCount);
}

void CAR_Input::OnFrame() {
    if (!canControl) {
        steer = gas = brake = handBrakeValue = 0;
        return;
    }
    if (!vehicleInfo) return;
    const float pedal = Time::Delta() * PedalPerSecond;
    // The taps are asked first: behind `Brake()` they would be skipped while the button is down,
    // and its press would be missed. They also keep the pedal down between two taps.
    brake = BrakeIntermittent() || Brake() ? brake - pedal : 0;
    gas = GasIntermittent() || Gas() ? gas + pedal : 0;
    handBrakeValue = HandBrake() ? 1 : 0;
    // Comes after the pedals because it overrides them.
    if (!Input::IsEnabled()) BrakeToStand();

    const float turn = Time::Delta() * (IsMotorcycle() ? BikeSteerPerSecond : SteerPerSecond);
    if (SteerLeft())
        steer = std::min(steer, 0.0f) - turn;
    else if (SteerRight())
        steer = std::max(steer, 0.0f) + turn;
    else
        steer = 0;

    if (!vehicleSirenUI || !vehicleSirenUI->ButtonVisible() || !vehicleSirenUI->sirenButton) return;
    FP_Button &siren = *vehicleSirenUI->sirenButton;
    if (siren.OnPress()) vehicleSirenUI->ButtonOnPress();
    if (siren.IsPressed()) vehicleSirenUI->ButtonIsPressed();
    if (siren.OnRelease()) vehicleSirenUI->ButtonOnRelease();
}

/// While he celebrates, say, nobody steers.
void CAR_Input::BrakeToStand() {
    constexpr float Rolls = 1; // metres a second; the brake would drive it backwards then
    const Vec3 speed = vehicleInfo->Get<Body>()->Velocity();
    const bool rolls = glm::dot(speed, vehicleInfo->ForwardAxis()) > Rolls;
    brake = rolls ? -1 : 0;
    handBrakeValue = rolls ? 0 : 1;
}

/// On its side or roof a car rolls back on its wheels while he gives gas.
void CAR_Input::RollBack() const {
    // A cosine of 0.97 is a tilt of about 14 degrees; anything flatter is left to the wheels.
    constexpr float Stands = 0.97f, Slides = 3, Turns = 140, Rises = 1; // cosine; metres, degrees, metres a second
    const CarController &car = *vehicleInfo->carController;
    const Vec3 up = vehicleInfo->Object().UpAxis(), along = vehicleInfo->ForwardAxis();
    if (!canControl || !(Gas() || Brake()) || IsMotorcycle() || up.y > Stands) return;
    Body &body = *car.m_Rigidbody;
    // A single wheel on the ground is enough to leave the car alone.
    const bool lies = std::none_of(car.m_WheelColliders.begin(), car.m_WheelColliders.end(),
        [](const Ref<Wheel> &wheel) { return wheel && wheel->IsGrounded(); });
    if (!lies || Length(body.Velocity()) > Slides) return;
    // Exactly upside down both ways are equally long and the product is 0; `SignOrOne` still picks
    // one.
    const float side = SignOrOne(glm::dot(glm::cross(up, Up), along)); // the shorter way
    // Slows down towards the end: 30 degrees of tilt give 90 degrees a second, and from about 47
    // on it is the full 140.
    body.SetAngularVelocity(along * side * std::min(Turns, Angle(up, Up) * 3));
    // On its roof it needs some height to turn.
    if (up.y < 0) body.SetVelocity(Up * Rises);
}

void CAR_Input::OnStep() {
    if (!vehicleInfo || !vehicleInfo->carController) return;
    CarController &car = *vehicleInfo->carController;
    if (ThirdPersonCamera *camera = ThirdPersonCamera::Instance.Get()) {
        // The camera runs before `Move` and so sees the speed as the last step left it.
        camera->currentSpeed = car.CurrentSpeed;
        camera->inverseView = BackCamera();
        camera->lookpadInput = LookInput();
        if (canControl && Gas() && !Brake()) camera->LookAhead();
        camera->UpdateCamera();
    }
    RollBack();
    if (!car.multiplayerControlled) {
        steer = car.Move(steer, gas, brake, handBrakeValue);
        // Set after `Move`, so the taps take effect from the next step. Fewer than four edges
        // count as none.
        car.IntermittentAccelInput = gasTapCount >= Taps ? gasTapTime : 0;
        car.IntermittentBrakeInput = brakeTapCount >= Taps ? brakeTapTime : 0;
    }
    if (!exitCar) return;
    // In water he may leave at any speed.
    const bool sinks = vehicleInfo->Depth() > 0;
    const bool mayLeave = sinks || car.CurrentSpeed <= (car.multiplayerControlled ? PassengerExitBelow : ExitBelow);
    // Goes on only when the answer changes, so `PreExitVehicle` is called once each time leaving
    // becomes possible, not at every step.
    if (mayLeave == exitCar->IsEnabled()) return;
    exitCar->SetEnabled(mayLeave);
    if (mayLeave) PlayerController::Instance->PreExitVehicle();
}

}
