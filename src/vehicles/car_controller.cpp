/*
 * Drives cars and motorcycles from steering and pedal inputs. Move is one step: it stores the
 * inputs, steers, clears the brakes, sets engine and brake torque, corrects the velocity, then
 * works out revs, gears, burnout, skids and lights. Later steps overwrite torques set by earlier
 * ones, so their order matters. PowerEngine starts and stops the engine and parks the vehicle. The
 * flags selfDrive and multiplayerControlled switch off many of the driving aids. CurrentSpeed is a
 * squared speed, so limits in road units go through ConvertSpeed before they are compared.
 */
#include "vehicles/car_controller.h"

#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "player/player_controller.h"
#include "traffic/traffic_manager.h"
#include "vehicles/car_audio.h"
#include "vehicles/firetruck_cannon.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_siren.h"
#include "vehicles/wheel_effects.h"
#include "world/sky_manager.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace game {

namespace {

constexpr float LowestPlace = -10;                      // a driven vehicle below falls slowly
constexpr float ParkingBrake = 999999;                  // newton metres
constexpr float RemoteSteerSpeed = 200;                 // degrees a second
constexpr float SkidsAfter = 0.25f, SlidesAfter = 0.2f; // seconds of slipping

}

// Speeds

static float UnitFactor(SpeedUnit unit) { return unit == SpeedUnit::KPH ? 3.6f : 2.2369363f; }

// Puts a road speed on CurrentSpeed's squared scale. 30 KPH is 900 / 3.6 = 250, and CalculateSpeed
// gives the same for 8.33 metres a second: 69.4 * 3.6 = 250.
float CarController::ConvertSpeed(float speed) const { return speed * speed / UnitFactor(m_SpeedType); }
float CarController::CalculateSpeed() const { return SquaredLength(m_Rigidbody->Velocity()) * UnitFactor(m_SpeedType); }

float CarController::Get180Angle(float angle) { return DeltaAngle(0, angle); }

// Wheels

bool CarController::IsMotorcycle() const { return m_CarControllerType == ControllerKind::Motorcycle; }
int CarController::WheelCount() const { return IsMotorcycle() ? 2 : 4; }
// Front wheels come first in the wheel arrays: 0 and 1 of a car, 0 of a motorcycle.
bool CarController::IsFront(int wheel) const { return wheel < WheelCount() / 2; }

bool CarController::IsDriven(int wheel) const {
    return m_CarDriveType == DriveLayout::AllWheelDrive ||
           IsFront(wheel) == (m_CarDriveType == DriveLayout::FrontWheelDrive);
}

// The wheel must be set before this is called; ResetWheelColliders tests for empty slots itself.
Wheel &CarController::WheelAt(int wheel) const { return *m_WheelColliders[static_cast<std::size_t>(wheel)]; }

void CarController::Brake(float torque) {
    for (int i = 0; i < WheelCount(); ++i)
        WheelAt(i).brakeTorque = torque;
}

void CarController::BrakeEnd(bool front, float torque) {
    for (int i = 0; i < WheelCount(); ++i)
        if (IsFront(i) == front) WheelAt(i).brakeTorque = torque;
}

void CarController::Drive(float torque) {
    constexpr float Drowns = 0.9f; // metres: no engine drives on to where people drown
    // Only a push down the slope is cut. With the nose up, forward torque still climbs out, while
    // reverse torque would go deeper and becomes 0.
    if (vehicleInfo->Depth() > Drowns && torque * ForwardAxis().y < 0) torque = 0;
    for (int i = 0; i < WheelCount(); ++i)
        WheelAt(i).motorTorque = IsDriven(i) ? torque : 0;
}

void CarController::ResetWheelColliders(bool brake) {
    for (int i = 0; i < WheelCount(); ++i) {
        if (!m_WheelColliders[static_cast<std::size_t>(i)]) continue;
        WheelAt(i).motorTorque = 0;
        WheelAt(i).brakeTorque = brake ? ParkingBrake : 0;
    }
}

// Beginning

void CarController::OnCreated() {
    // Move changes the slip limit and may change both drags, so the originals are taken here
    // first.
    defSlipLimit = m_SlipLimit;
    m_DefaultDrag = m_Rigidbody->Drag();
    m_DefaultAngularDrag = m_Rigidbody->AngularDrag();
    m_WheelMeshAngles.clear();
    // A missing mesh still gets an entry, which keeps the angles in step with m_WheelMeshes.
    for (const Ref<SceneObject> &mesh : m_WheelMeshes)
        m_WheelMeshAngles.push_back(mesh ? mesh->LocalAngles() : Zero);
    if (IsMotorcycle()) MeasureFork();
}

void CarController::OnStart() {
    m_Rigidbody->SetCentreOfMass(m_CentreOfMassOffset);
    m_MaxHandbrakeTorque = std::numeric_limits<float>::max();
    m_CurrentTorque = m_FullTorqueOverAllWheels * (1 - m_TractionControl);
    m_MaxGearTorque = m_FullTorqueOverAllWheels * m_Acceleration;
    if (Alone() && vehicleInfo) vehicleInfo->EnableNavigationCarving();
}

// Driving

float CarController::Move(
    float steering, float accel, float footbrake, float handbrake, float speed, BurnoutState burnout, bool freeRevs) {
    // Lasts until RestoreFall, which runs when the engine starts or stops.
    if (!selfDrive && !multiplayerControlled && EngineStarted && Position().y < LowestPlace) {
        m_Rigidbody->SetGravity(false);
        m_Rigidbody->SetDrag(1);
        m_Rigidbody->SetAngularDrag(1);
    }
    // -1 asks for the measured speed. Another value must already be on the squared scale of
    // CalculateSpeed.
    CurrentSpeed = speed == -1 ? CalculateSpeed() : speed;
    if (Alone() && EngineStarted && !selfDrive && PlayerController::Instance->carController == this) CalculateFuel();

    steering = SteeringInput = Clamp(steering, -1, 1);
    accel = AccelInput = Clamp01(accel);
    // The foot brake comes in as 0 to -1: -0.4 gives a brake of 0.4, and positive values give 0.
    const float brake = BrakeInput = Clamp01(-footbrake);
    handbrake = HandBrakeInput = Clamp01(handbrake);

    // Steering during a wheelie cuts the gas for this step, though AccelInput keeps the pressed
    // value.
    if (multiplayerControlled)
        SteerSmoothly(steering);
    else if (IsMotorcycle() && steering != 0 && IsWheelie())
        accel = 0;
    // SteerShare returns at most the input itself, which softens small inputs: half steering gives
    // 0.5 * 0.5, a quarter of the full angle.
    if (!multiplayerControlled)
        m_SteerAngle = SignOrOne(steering) * std::abs(steering) * SteerShare(steering, handbrake) * m_MaximumSteerAngle;
    for (int i = 0; i < WheelCount(); ++i)
        if (IsFront(i)) WheelAt(i).steerAngle = m_SteerAngle;
    // Clears the last step's braking before this step decides on its own.
    Brake(0);

    // Comes before the drive torque, since Thrust multiplies by the boost.
    if (!multiplayerControlled && !selfDrive) ChargeLaunch(accel, brake, handbrake);
    ApplySteerAssist();
    ApplyDriveAndBrakes(accel, brake, handbrake);
    SlipPast(steering, handbrake == 0 && vehicleInfo->GetFuel() > 0 ? accel - brake : 0);
    LimitSpeed();
    // Comes after ApplyDriveAndBrakes, which would overwrite the handbrake's torques.
    if (handbrake > 0) ApplyHandbrake(steering, handbrake * m_MaxHandbrakeTorque);

    if (brake == 0 && handbrake == 0 && accel == 0 && m_GearNum == 0 && !multiplayerControlled)
        m_CurrentTorque = m_MaxGearTorque = 0;
    if (multiplayerControlled) noGearReving = freeRevs;
    UpdateRevs();
    ShiftGears();
    // Needs the new Revs, and has to precede UpdateSkidEffects, which reads Burnout.
    UpdateBurnout(burnout, accel, brake, handbrake);

    ApplyDownforce();
    UpdateSkidEffects();
    ApplyTractionControl();
    if (IsMotorcycle()) UpdateMotorcycleDynamics();
    if (!selfDrive) ShowLights();
    return steering;
}

/// Other players' wheels turn evenly to where they were last told to stand.
void CarController::SteerSmoothly(float steering) {
    const float step = RemoteSteerSpeed * Time::Step;
    if (steering != 0) {
        const float most = std::abs(steering * m_MaximumSteerAngle);
        m_SteerAngle = Clamp(m_SteerAngle + SignOrOne(steering) * step, -most, most);
    } else if (m_SteerAngle != 0) {
        const float moved = m_SteerAngle - SignOrOne(m_SteerAngle) * step;
        // A step past the centre changes the sign, so 3 degrees less a step of 4 ends at 0, not at
        // -1.
        m_SteerAngle = SignOrOne(moved) == SignOrOne(m_SteerAngle) ? moved : 0;
    }
}

/// The share of the wheel's full turn that the speed allows. Steering into a slide may turn further.
float CarController::SteerShare(float steering, float handbrake) const {
    const float wanted = std::abs(steering);
    if (wanted <= 0.2f || handbrake != 0 || selfDrive) return wanted;
    const bool slow = CurrentSpeed < ConvertSpeed(30);
    if (Sliding && std::abs(m_SlideAngle) > 10 && SignOrOne(m_SlideAngle) == SignOrOne(steering))
        return std::min(wanted, slow ? 1.0f : 0.7f);
    const float fast = ConvertSpeed(90);
    // CurrentSpeed is squared, so the limit falls slowly at first: 0.75 at 45 KPH, then down to
    // the floor of 0.2 from about 80.
    float limit = std::max(0.2f, 1 - std::min(CurrentSpeed, fast) / fast);
    // Matters only for small steering angles. With a maximum of 4 degrees and a limit of 0.2, full
    // steering raises the limit to 1 / 4 = 0.25.
    if (m_MaximumSteerAngle * limit <= wanted) limit = wanted / m_MaximumSteerAngle;
    return std::min(wanted, limit);
}

// Two pedals held together build the boost. At rest it gains 0.5 a second, so 1 to 2 takes two
// seconds; at a CurrentSpeed of 5 it gains half as fast. Otherwise it sinks by 0.5 a second.
void CarController::ChargeLaunch(float accel, float brake, float handbrake) {
    const bool held = (brake > 0 && accel > 0) || (handbrake > 0 && (brake > 0 || accel > 0));
    if (held && CurrentSpeed < 10)
        m_LaunchBoost = Clamp(m_LaunchBoost + (1 - CurrentSpeed / 10) * 0.5f * Time::Step, 1, 2);
    else if (m_LaunchBoost != 1)
        m_LaunchBoost = Clamp(m_LaunchBoost - 0.5f * Time::Step, 1, 2);
}

/// Turns the speed's direction along with the body.
void CarController::ApplySteerAssist() {
    if (selfDrive || multiplayerControlled) return;
    for (int i = 0; i < WheelCount(); ++i)
        if (!WheelAt(i).IsGrounded()) return;
    const float yaw = Object().Angles().y, turned = DeltaAngle(m_PreviousYaw, yaw);
    // m_PreviousYaw stands still while a wheel is off the ground, so the first turn after landing
    // may be large. From 10 degrees up it is only remembered, not applied to the velocity.
    if (std::abs(turned) < 10)
        m_Rigidbody->SetVelocity(AngleAxis(turned * m_SteerHelper, Up) * m_Rigidbody->Velocity());
    m_PreviousYaw = yaw;
}

/// Held by a wall or a post, the car slips along it to where it steers, so that it is never caught for good.
void CarController::SlipPast(float steering, float push) {
    constexpr float After = 0.6f, Held = 0.7f, Turns = 30, Slips = 0.4f; // seconds, metres and degrees a second
    if (selfDrive || multiplayerControlled || IsMotorcycle() || Object().UpAxis().y < 0.5f) return;
    const Vec3 speed = m_Rigidbody->Velocity(), right = Object().RightAxis();
    // The product is 0 without both steering and push. One step that is not held sets the time
    // back to 0, so the wait must be unbroken.
    const bool held = push * steering != 0 && std::abs(glm::dot(speed, ForwardAxis())) < Held;
    m_HeldFor = held ? m_HeldFor + Time::Step : 0;
    if (m_HeldFor < After) return;
    const float side = SignOrOne(steering);
    Vec3 turning = m_Rigidbody->AngularVelocity();
    // In reverse the push is negative, so the nose turns the other way.
    turning.y = side * SignOrOne(push) * Turns;
    m_Rigidbody->SetAngularVelocity(turning);
    // Replaces the sideways speed and leaves the rest: at 0.1 to the right, steering right adds
    // 0.3 to reach 0.4.
    m_Rigidbody->SetVelocity(speed + right * (side * Slips - glm::dot(speed, right)));
}

// The foot brake is also the reverse pedal. It brakes while the vehicle rolls forwards or the gas
// is pressed too; otherwise, and for selfDrive, Reverse takes it. Here brake is a copy, so Move's
// own value stays as it was.
void CarController::ApplyDriveAndBrakes(float accel, float brake, float handbrake) {
    if (!multiplayerControlled) {
        if (vehicleInfo->GetFuel() <= 0) accel = 0;
        Drive(Thrust(accel, brake, handbrake));
        if (!selfDrive) m_SlideAngle = Sliding ? SlideAngle() : 0;
        if (brake > 0) {
            const bool rolling = std::abs(SlideAngle()) < 50 && CurrentSpeed > 1;
            if (!selfDrive && (accel > 0 || rolling)) {
                Brake(m_BrakeTorque * brake);
                Reversing = false;
            } else {
                Reverse(accel, brake, handbrake);
            }
        }
    }
    // IsSlipping compares against this limit. Braking lowers it to 0.1, so marks come early, and a
    // handbrake at a standstill halves the usual value.
    if (brake == 0) {
        Reversing = false;
        m_SlipLimit = defSlipLimit * (handbrake != 0 && CurrentSpeed <= 0.1f ? 0.5f : 1.0f);
    } else if (Reversing) {
        m_SlipLimit = defSlipLimit;
    } else {
        m_SlipLimit = 0.1f;
        // Remote vehicles skipped the braking above, so it is done here.
        if (multiplayerControlled && !(IsMotorcycle() && IsStoppie())) Brake(m_BrakeTorque * brake);
    }
}

float CarController::Thrust(float accel, float brake, float handbrake) {
    float thrust = brake != 0 ? 0 : m_CurrentTorque * accel;
    // Against the handbrake the engine gains force with speed: none at rest, a third at a
    // CurrentSpeed of 3, all from 9.
    if (handbrake > 0) return thrust * Clamp(CurrentSpeed, 0, 9) / 9;
    if (m_LaunchBoost <= 0) return thrust;
    thrust *= m_LaunchBoost;
    if (accel <= 0 || m_LaunchBoost <= 1 || brake != 0 || !IsMotorcycle()) return thrust;
    // A bike rears up at the start.
    const float rest = 2 - m_LaunchBoost;
    if (IsWheelie()) return Lerp(thrust, Clamp(rest * m_MotoWheelieTorque, 0, thrust), Time::Delta());
    // Wheel 0 is the front one, so the push raises the nose. A higher boost weakens it: 1.2 leaves
    // a rest of 0.8, and 1.9 leaves 0.1.
    m_Rigidbody->AddVelocityAt(Up * (rest * m_MotoWheelieForce * 0.5f), WheelAt(0).Position());
    return thrust;
}

// 0 when moving straight ahead and about 180 when rolling back, which is how braking is told from
// reversing.
float CarController::SlideAngle() const {
    return SignedAngle(ForwardAxis(), m_Rigidbody->Velocity(), Object().UpAxis());
}

void CarController::Reverse(float accel, float &brake, float handbrake) {
    Brake(0);
    // A reference, so an empty tank clears the brake for ApplyDriveAndBrakes too, which then ends
    // Reversing.
    if (vehicleInfo->GetFuel() <= 0) brake = 0;
    float thrust = accel == 0 ? -m_ReverseTorque * brake : 0;
    if (handbrake > 0)
        thrust *= Clamp(CurrentSpeed, 0, 9) / 9;
    else if (m_LaunchBoost > 0)
        thrust *= m_LaunchBoost;
    // A motorcycle gets no reverse torque; its thrust only decides whether Reversing is set.
    if (!IsMotorcycle()) {
        Drive(thrust);
    } else {
        const bool standing = WheelAt(0).IsGrounded() && WheelAt(1).IsGrounded();
        if (!standing && CurrentSpeed >= 0.05f) {
            Reversing = false;
            return;
        }
        if (handbrake == 0) m_Rigidbody->SetVelocity(-ForwardAxis()); // pushed back with the feet
    }
    Reversing = thrust != 0;
}

void CarController::LimitSpeed() {
    if (selfDrive || multiplayerControlled) return;
    const float most = Reversing ? 40 : m_Topspeed;
    // Compared on the squared scale but set in metres a second: for 40 KPH that is 444 and 11.1.
    // The direction is kept.
    if (CurrentSpeed > ConvertSpeed(most))
        m_Rigidbody->SetVelocity(Normalized(m_Rigidbody->Velocity()) * (most / UnitFactor(m_SpeedType)));
}

void CarController::ApplyHandbrake(float steering, float torque) {
    const bool bike = IsMotorcycle();
    // At speed only the rear end is held; a slow motorcycle is held at both.
    BrakeEnd(false, torque);
    if (bike && CurrentSpeed < 200) BrakeEnd(true, torque);
    if (selfDrive) return;
    const bool rolling = CurrentSpeed > ConvertSpeed(5);
    if (steering != 0 && rolling) {
        // A drift: the front wheels pull it round.
        if (multiplayerControlled || (bike && CurrentSpeed <= 200)) return;
        // Sets the front torque directly, even on wheels that IsDriven leaves out, and replaces
        // what Drive gave them.
        for (int i = 0; i < WheelCount(); ++i)
            if (IsFront(i)) WheelAt(i).motorTorque = m_CurrentTorque * (boostDriftSpeed ? 2.0f : 1.0f);
    } else if (!rolling && !multiplayerControlled) {
        BrakeEnd(true, torque);
    }
}

void CarController::UpdateBurnout(BurnoutState given, float accel, float brake, float handbrake) {
    Burnout = given;
    // For cars the brake alone counts too, since at rest it is the reverse pedal.
    const bool pushed = (brake == 0 && accel > 0) || (brake > 0 && accel == 0 && !IsMotorcycle());
    if (!multiplayerControlled && vehicleInfo->GetFuel() > 0 && Revs > 0.25f && pushed && CurrentSpeed < 1) {
        if (handbrake != 0)
            Burnout = BurnoutState::Partial;
        else if (given != BurnoutState::Partial)
            Burnout = BurnoutState::Full;
    }
    if (Burnout == BurnoutState::Partial && (!canBurnout || m_CarDriveType == DriveLayout::FrontWheelDrive))
        Burnout = BurnoutState::None;
}

void CarController::ApplyDownforce() {
    if (selfDrive || multiplayerControlled) return;
    // Uses the plain speed, not CurrentSpeed, so twice the speed gives twice the force. It presses
    // along the vehicle's own down axis, also on a slope.
    m_Rigidbody->AddForce(-Object().UpAxis() * (m_Downforce * Length(m_Rigidbody->Velocity())));
}

void CarController::ShowLights() {
    // Tested first because BrakeInput is above 0 while the pedal is used for reversing.
    if (Reversing) {
        vehicleInfo->HideBrakeLights();
        vehicleInfo->ShowReverseLights();
        return;
    }
    if (BrakeInput > 0)
        vehicleInfo->ShowBrakeLights();
    else
        vehicleInfo->HideBrakeLights();
    vehicleInfo->HideReverseLights();
}

// Smoke, marks and squeal

bool CarController::IsSlipping(int wheel) const {
    const Wheel::Ground &ground = WheelAt(wheel).GetGround();
    return std::abs(ground.forwardSlip) >= m_SlipLimit || std::abs(ground.sidewaysSlip) >= m_SlipLimit ||
           (Burnout != BurnoutState::None && WheelAt(wheel).IsGrounded());
}

/// During a burnout, wheels that the engine does not spin show nothing.
bool CarController::StandsInBurnout(int wheel) const {
    switch (m_CarDriveType) {
    case DriveLayout::FrontWheelDrive:
        return !IsFront(wheel) && Burnout != BurnoutState::None;
    case DriveLayout::RearWheelDrive:
        return IsFront(wheel) && Burnout != BurnoutState::None;
    case DriveLayout::AllWheelDrive:
        return IsFront(wheel) && Burnout == BurnoutState::Partial;
    }
    return false;
}

void CarController::UpdateSkidEffects() {
    // Without the first wheel's effects the whole step is skipped and Sliding keeps its value.
    if (selfDrive || !m_WheelEffects[0]) return;
    const int count = WheelCount();
    for (int step = 0; step < count; ++step) {
        // The first wheel to be looked at moves on by one each call, which shares out the single
        // squeal allowed at a time.
        const int wheel = (m_SkidCheckStart + step) % count;
        WheelEffects &effects = *m_WheelEffects[static_cast<std::size_t>(wheel)];
        float &time = m_SkidTimes[static_cast<std::size_t>(wheel)];
        if (!IsSlipping(wheel)) {
            time = 0;
            if (effects.PlayingAudio) effects.StopAudio();
            effects.EndSkidTrail(false);
            continue;
        }
        // The wheel's time is neither counted on nor reset here.
        if (StandsInBurnout(wheel)) continue;
        time = Reversing && IsMotorcycle() ? 0 : time + Time::Delta();
        if (time <= SkidsAfter) continue;
        if (!Setting(BoolSetting::LowGraphics) && vehicleInfo->Depth() < 0) effects.EmitTyreSmoke();
        const bool heard = std::any_of(m_WheelEffects.begin(), m_WheelEffects.begin() + count,
            [](const Ref<WheelEffects> &one) { return one && one->PlayingAudio; });
        if (!heard && Setting(BoolSetting::Sound)) effects.PlayAudio();
    }
    m_SkidCheckStart = (m_SkidCheckStart + 1) % count;
    // Set after 0.2 seconds, a little before smoke begins at 0.25. The next Move reads it for
    // steering and for the slide angle.
    Sliding =
        std::any_of(m_SkidTimes.begin(), m_SkidTimes.begin() + count, [](float time) { return time > SlidesAfter; });
}

// Starting and stopping

void CarController::PowerEngine(bool on) {
    if (on && !EngineStarted)
        StartEngine();
    else if (!on && EngineStarted)
        StopEngine();
    // Also reached when the engine was already off, so a repeated call parks the vehicle again. A
    // crashed motorcycle is left to roll and keeps its speed; other vehicles are braked and
    // stopped dead.
    if (EngineStarted) return;
    if (IsMotorcycle() && (MotoIsCrashed() || motoCrashData.justCrashed)) {
        ResetWheelColliders(false);
        return;
    }
    ResetWheelColliders(true);
    m_Rigidbody->SetVelocity(Zero);
    m_Rigidbody->SetAngularVelocity(Zero);
}

void CarController::RestoreFall() {
    m_Rigidbody->SetGravity(true);
    m_Rigidbody->SetDrag(m_DefaultDrag);
    m_Rigidbody->SetAngularDrag(m_DefaultAngularDrag);
}

void CarController::StartEngine() {
    RestoreFall();
    for (const Ref<WheelEffects> &effects : m_WheelEffects)
        if (effects) effects->SetEnabled(!selfDrive);
    // Other vehicles sound quieter and are fully placed in the world; the player's own is louder
    // and half placed.
    const bool others = selfDrive || multiplayerControlled;
    if (vehicleInfo->carAudio)
        vehicleInfo->carAudio->AudioSettings(others ? 0.7f : 1, others ? 1 : 0.5f, CarAudio::Rolloff::Logarithmic);
    if (SkyManager::Instance->lightsOn) vehicleInfo->ShowNightLights(false);
    if (vehicleInfo->vehicleSiren) vehicleInfo->vehicleSiren->ToggleEngine(true);
    IntermittentAccelInput = IntermittentBrakeInput = 0;
    EngineStarted = true;
    if (IsMotorcycle()) {
        m_Rigidbody->FreezeRotation(false, false, true);
        MotorcycleStateUpdate(false);
    }
    if (!Alone()) return;
    if (selfDrive)
        vehicleInfo->DisableNavigationCarving();
    else
        vehicleInfo->EnableNavigationCarving();
    if (vehicleInfo->carObstacle) vehicleInfo->carObstacle->SetEnabled(true);
    // Past this line only a police car from traffic that is not selfDrive remains, and
    // TrafficManager is told to release it.
    if (selfDrive || vehicleInfo->vehicleType != VehicleType::PoliceCar || !vehicleInfo->trafficVehicle) return;
    Tell(&TrafficManager::Release, *vehicleInfo);
}

// Leaves wheels and speed alone; PowerEngine settles those afterwards, once EngineStarted is
// false.
void CarController::StopEngine() {
    RestoreFall();
    for (const Ref<WheelEffects> &effects : m_WheelEffects)
        if (effects) effects->SetEnabled(false);
    vehicleInfo->HideNightLights();
    if (vehicleInfo->vehicleSiren) vehicleInfo->vehicleSiren->ToggleEngine(false);
    if (vehicleInfo->firetruckCannon) vehicleInfo->firetruckCannon->ForceStop();
    EngineStarted = false;
    vehicleInfo->CarveWhereParked();
}

}
