/*
 * Keeps the state of one car or motorcycle in a single component: tuning, inputs, gearbox, wheels,
 * stand and crash data. The methods pass results on mainly through these fields, so `CurrentSpeed`
 * feeds the gearbox, the fuel use, the animation and the crash checks, and a stale value misleads
 * them all. The input component calls `Move` in its physics step and stores the tap values
 * afterwards. With `multiplayerControlled` set it skips that call, and the engine code reads
 * `noGearReving` instead of deciding it.
 */
#pragma once

#include "core/game.h"

#include <array>

namespace game {

class MotoRearSuspension;
class VehicleInfo;
class WheelEffects;

enum class ControllerKind : int { Car = 0, Motorcycle = 1 };
enum class DriveLayout : int { FrontWheelDrive = 0, RearWheelDrive = 1, AllWheelDrive = 2 };
enum class SpeedUnit : int { MPH = 0, KPH = 1 };
// The rear meshes spin on the spot for `Partial` and `Full` alike, unless the drive is at the
// front. The front ones join in for `Full` alone, unless the drive is at the rear.
enum class BurnoutState : int { None = 0, Partial = 1, Full = 2 };

// Holds one blow at a time: a collision fills the `Last…` fields and the next few crash checks
// judge them. A zero `LastCollisionForce` means that none is pending.
struct MotoCrashData {
    // 500 is about 22.4 m/s, and a blow of exactly this much does not throw the rider.
    float crashAboveForce = 500; // squared relative velocity
    // `crashBelowSpeed` is a share of `CurrentSpeed`, which is squared: below 0.2 means that less
    // than about 45% of the speed in m/s is left.
    float crashBelowSpeed = 0.2f, crashLeanAngle = 50;
    bool justCrashed = false;
    Vec3 justCrashedForce = Zero;
    float LastCollisionSpeed = 0;
    Vec3 LastCollisionForce = Zero;
    int stepsSinceCollision = 0;
};

/// Drives cars and motorcycles.
///
/// `CurrentSpeed` is the squared speed times the unit's factor: 10 m/s read 360 in KPH. Compare it with
/// `ConvertSpeed(km/h)`.
class CarController : public Component {
public:
    Ref<VehicleInfo> vehicleInfo;
    Ref<Body> m_Rigidbody;
    bool EngineStarted = false, selfDrive = false, multiplayerControlled = false;
    int currentLOD = 0;
    ControllerKind m_CarControllerType = ControllerKind::Car;
    DriveLayout m_CarDriveType = DriveLayout::AllWheelDrive;
    std::array<Ref<Wheel>, 4> m_WheelColliders; // front left, front right, rear …; motorcycles: front, rear
    std::array<Ref<SceneObject>, 4> m_WheelMeshes;
    std::array<Ref<WheelEffects>, 4> m_WheelEffects;
    Vec3 m_CentreOfMassOffset = Zero;
    float m_MaximumSteerAngle = 0, m_SteerHelper = 0, m_TractionControl = 0, m_Acceleration = 0;
    float m_FullTorqueOverAllWheels = 0, m_ReverseTorque = 0, m_MaxHandbrakeTorque = 0, m_Downforce = 100;
    SpeedUnit m_SpeedType = SpeedUnit::MPH;
    float m_Topspeed = 200;
    int NoOfGears = 7;
    float m_RevRangeBoundary = 1, m_SlipLimit = 0, m_BrakeTorque = 0, m_SteerAngle = 0;
    int m_GearNum = 0;
    // `m_GearFactor` is the smoothed place of the speed within the current gear. `m_CurrentTorque`
    // works up to `m_MaxGearTorque`, which itself creeps up while the wheels grip.
    float m_GearFactor = 0, m_PreviousYaw = 0, m_CurrentTorque = 0, m_MaxGearTorque = 0, m_HeldFor = 0;
    bool boostDriftSpeed = false, canBurnout = false;
    float SteeringInput = 0, BrakeInput = 0, IntermittentBrakeInput = 0, HandBrakeInput = 0;
    float CurrentSpeed = 0;
    float Revs = 0, AccelInput = 0, IntermittentAccelInput = 0;
    bool Reversing = false, Sliding = false, noGearReving = false;
    BurnoutState Burnout = BurnoutState::None;
    std::array<float, 4> m_SkidTimes{};
    // `noGearRevs` has a sign: gas drives it up and the brake drives it down, and `UpdateRevs`
    // uses its size.
    float defSlipLimit = 0, m_SlideAngle = 0, noGearRevs = 0, m_LaunchBoost = 1;
    // Needs an entry for each wheel with a mesh before `WheelsAnimation` runs, because
    // `TurnFrontWheel` indexes it without testing the size.
    std::vector<Vec3> m_WheelMeshAngles;
    float m_DefaultDrag = 0, m_DefaultAngularDrag = 0, m_LastFuelDisplayTime = 0;

    // Motorcycles
    std::vector<Ref<SceneObject>> m_MotoParts; // handlebar, fork, (unused), side stand
    Ref<MotoRearSuspension> m_MotoRearSusp;
    float m_MotoWheelieTorque = 2000, m_MotoWheelieForce = 0.4f, m_MotoStoopieForce = 0.1f, m_MotoJackAngle = -50,
          m_ForkOffset = 0;
    Vec3 m_ForkLocalPosition = Zero;
    float MotoHandlebarAngle = 0, MotoLeanZAngle = 0;
    // 0 at rest, above 0 while the bike changes between stand and road. Blows and lean are not
    // judged as crashes until it is 0 again.
    float m_StandBlend = 0;
    // The state in which the bike last settled; during a blend, the one it is leaving.
    bool m_OnStand = false;
    Vec3 standStartBody = Zero, standStartHandlebar = Zero, standStartStand = Zero;
    MotoCrashData motoCrashData;
    int m_SkidCheckStart = 0;

    // Driving
    float Move(float steering, float accel, float footbrake, float handbrake, float speed = -1,
        BurnoutState burnout = BurnoutState::None, bool freeRevs = false);
    void PowerEngine(bool on);
    void ResetWheelColliders(bool brake);
    float ConvertSpeed(float speed) const;
    float CalculateSpeed() const;
    float MaxSpeed() const { return m_Topspeed; }
    float TopSpeed() const { return m_Topspeed; }
    static float Get180Angle(float angle);
    ControllerKind CarControllerType() const { return m_CarControllerType; }
    float CurrentSteerAngle() const { return m_SteerAngle; }

    // Engine, gearbox, traction control, fuel
    void UpdateRevs();
    void ShiftGears();
    void ApplyTractionControl();
    void CalculateFuel();

    // Looks
    void WheelsAnimation();

    // Motorcycles
    void MotorcycleStateUpdate(bool instant);
    void ResetMotoState();
    void OnMotorcycleCollision(const Contact &contact);
    bool MotoIsCrashed() const;
    bool IsWheelie() const;
    bool IsStoppie() const;

private:
    void OnCreated() override;
    void OnStart() override;

    // Wheels
    bool IsMotorcycle() const;
    int WheelCount() const;
    bool IsFront(int wheel) const;
    bool IsDriven(int wheel) const;
    Wheel &WheelAt(int wheel) const;
    void Brake(float torque);
    void BrakeEnd(bool front, float torque);
    void Drive(float torque);

    // Driving
    void SteerSmoothly(float steering);
    float SteerShare(float steering, float handbrake) const;
    void ChargeLaunch(float accel, float brake, float handbrake);
    void ApplySteerAssist();
    void SlipPast(float steering, float push);
    void ApplyDriveAndBrakes(float accel, float brake, float handbrake);
    float Thrust(float accel, float brake, float handbrake);
    float SlideAngle() const;
    void Reverse(float accel, float &brake, float handbrake);
    void LimitSpeed();
    void ApplyHandbrake(float steering, float torque);
    void UpdateBurnout(BurnoutState given, float accel, float brake, float handbrake);
    void ApplyDownforce();
    void ShowLights();
    bool IsSlipping(int wheel) const;
    bool StandsInBurnout(int wheel) const;
    void UpdateSkidEffects();
    void RestoreFall();
    void StartEngine();
    void StopEngine();

    // Engine
    float GearTorque(int gear) const;
    void EnterGear(int gear);
    float SpeedShare() const;
    void UpdateGearFactor();
    void UpdateFreeRevs();
    void AdjustTorqueForSlip(float slip);

    // Looks
    float BurnoutSpin() const;
    void SpinRearWheel(int wheel);
    void TurnFrontWheel(int wheel, const Pose &pose);
    void MoveFork(const Pose &pose);
    void TurnHandlebar();

    // Motorcycles
    void MeasureFork();
    float Roll() const;
    void LeanAndRearUp();
    bool CollisionThrows(bool fromCollision) const;
    // Not const, because it drops a pending blow when the lean is what ends the ride.
    bool LeansTooFar();
    void RecordStandStart();
    void BlendToRiding();
    void BlendToParked();
    void StayUpright();
    void UpdateMotorcycleDynamics();
    void CheckMotoCrash(bool fromCollision);
};

}
