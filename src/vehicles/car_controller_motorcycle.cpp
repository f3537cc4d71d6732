/*
 * Balances a motorcycle, throws its rider off in a crash and moves it between road and stand.
 * `UpdateMotorcycleDynamics` leans the bike and then has `CheckMotoCrash` judge the lean and any
 * blow that `OnMotorcycleCollision` stored. `MotorcycleStateUpdate` follows `EngineStarted`
 * towards riding or parked and blends the pose in between. The two halves meet in `m_StandBlend`:
 * while it is not 0, neither blow nor lean counts as a crash.
 */
#include "vehicles/car_controller.h"

#include "engine/physics.h"
#include "engine/time.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/ragdoll.h"
#include "vehicles/vehicle_info.h"

#include <algorithm>
#include <cmath>

namespace game {

namespace {

constexpr float StandRoll = 4, ParkedHandlebar = 15; // degrees
constexpr float StandBlendsPerSecond = 3;
constexpr int Handlebar = 0, Fork = 1, Stand = 3; // among the moving parts
constexpr int StepsOfImpact = 4;                  // until a wall has taken all speed
constexpr int StepsWithoutBike = 5;               // in which a thrown rider passes through it

// Null past the end of the list, so that bikes with fewer moving parts skip the missing ones.
SceneObject *Part(const std::vector<Ref<SceneObject>> &parts, int index) {
    return index < static_cast<int>(parts.size()) ? parts[static_cast<std::size_t>(index)].Get() : nullptr;
}

}

void CarController::MeasureFork() {
    const SceneObject *fork = Part(m_MotoParts, Fork);
    if (!fork) return;
    // Must be taken while the fork is at rest: `MoveFork` restores x and y from it and subtracts
    // the offset at each call.
    m_ForkLocalPosition = fork->LocalPosition();
    if (m_WheelMeshes[0]) m_ForkOffset = Distance(fork->Position(), m_WheelMeshes[0]->Position());
}

float CarController::Roll() const { return Get180Angle(Object().Angles().z); }
bool CarController::IsWheelie() const { return !WheelAt(0).IsGrounded() && WheelAt(1).IsGrounded(); }
bool CarController::IsStoppie() const { return WheelAt(0).IsGrounded() && !WheelAt(1).IsGrounded(); }
// `StandRoll` is 4, just under the limit of 5, so a parked bike does not count as crashed. A
// `CurrentSpeed` of 100 is about 5.3 m/s in KPH.
bool CarController::MotoIsCrashed() const { return !EngineStarted && (Object().Angles().z >= 5 || CurrentSpeed > 100); }

// Riding

void CarController::UpdateMotorcycleDynamics() {
    const bool front = WheelAt(0).IsGrounded(), rear = WheelAt(1).IsGrounded();
    if (!multiplayerControlled) {
        // Set before `LeanAndRearUp`, which raises it to 100 while the rider steers; the other way
        // round the 25 would win.
        m_Downforce = 25;
        if (front || rear) LeanAndRearUp();
        // With both wheels off the ground the mass hangs one unit lower, which helps to keep the
        // bike upright in a jump.
        m_Rigidbody->SetCentreOfMass(front || rear ? Zero : -Up);
        // On both wheels or almost standing, the drag eases back to 0.5. On one wheel or in the
        // air it is 5 at once, to slow any tumbling.
        if ((front && rear) || CurrentSpeed <= 10)
            m_Rigidbody->SetAngularDrag(Lerp(m_Rigidbody->AngularDrag(), 0.5f, Time::Step * 5));
        else
            m_Rigidbody->SetAngularDrag(5);
    }
    const PlayerController &player = *PlayerController::Instance;
    // `CheckMotoCrash` uses `playerCharacterInfo` without a test, so both of its callers make sure
    // that it exists and that the player is on this bike.
    if (player.playerCharacterInfo && player.playerCharacterInfo->vehicle == vehicleInfo) CheckMotoCrash(false);
    MotoLeanZAngle = Roll();
}

void CarController::LeanAndRearUp() {
    const float full = ConvertSpeed(20), slow = ConvertSpeed(5);
    // The side comes from the steer angle, the size from the input. At half of `full`, with half
    // input and a maximum of 30 degrees, the bike aims for 7.5 degrees.
    const float lean = SteeringInput == 0 ? 0
                                          : -std::min(CurrentSpeed, full) / full * m_MaximumSteerAngle *
                                                SignOrOne(m_SteerAngle) * std::abs(SteeringInput);
    // Almost standing, it leans towards its stand, so that parking starts near the right roll.
    const float rest = CurrentSpeed < 1 ? StandRoll * (1 - std::min(CurrentSpeed, slow) / slow) : 0;
    const Vec3 angles = Object().Angles();
    Object().SetRotation(FromAngles(angles.x, angles.y, LerpAngle(angles.z, lean + rest, Time::Step * 4)));

    // Quick taps on the gas first push the front wheel up; once it is off the ground, torque on
    // the rear wheel takes over. Four taps give an input of 0.133 and thus a weight of 0.267.
    if (IntermittentAccelInput > 0 && SteeringInput == 0 && CurrentSpeed > 200) {
        if (IsWheelie())
            WheelAt(1).motorTorque = Lerp(WheelAt(1).motorTorque, m_MotoWheelieTorque, IntermittentAccelInput * 2);
        else
            m_Rigidbody->AddVelocityAt(Up * m_MotoWheelieForce, WheelAt(0).Position());
    }
    // Pushes the rear wheel up until it leaves the ground and no further, or the bike would go
    // over its front wheel.
    if (IntermittentBrakeInput > 0 && SteeringInput == 0 && CurrentSpeed > 600 && !IsStoppie() && !IsWheelie())
        m_Rigidbody->AddVelocityAt(Up * m_MotoStoopieForce, WheelAt(1).Position());
    if (SteeringInput != 0) m_Downforce = 100;
}

// Crashes

bool CarController::CollisionThrows(bool fromCollision) const {
    if (motoCrashData.LastCollisionForce == Zero ||
        SquaredLength(motoCrashData.LastCollisionForce) <= motoCrashData.crashAboveForce)
        return false;
    // With the engine off a hard blow is enough, as there is no ride whose loss of speed could be
    // measured.
    if (!EngineStarted) return true;
    // At the collision itself `CurrentSpeed` has just been stored as the reference, so no loss can
    // show yet. Later, a blow taken at 1000 throws the rider once the reading falls below 200.
    return !fromCollision &&
           CurrentSpeed < motoCrashData.LastCollisionSpeed *
                              motoCrashData.crashBelowSpeed; // judged by what the next step leaves of the speed
}

bool CarController::LeansTooFar() {
    const float roll = std::abs(Roll());
    const float most = !EngineStarted       ? 10
                       : CurrentSpeed <= 10 ? m_MaximumSteerAngle * 1.2f
                                            : motoCrashData.crashLeanAngle;
    if (roll <= most) return false;
    // With no force left, `CheckMotoCrash` ejects the rider without a push: he just falls off.
    motoCrashData.LastCollisionForce = Zero;
    if (EngineStarted) Log::Info("MotoCrash #4: {}, {}", roll, CurrentSpeed);
    return true;
}

void CarController::CheckMotoCrash(bool fromCollision) {
    PlayerController &player = *PlayerController::Instance;
    MotoCrashData &crash = motoCrashData;
    const bool riding = !crash.justCrashed && m_StandBlend == 0;
    // The blow is judged first, because `LeansTooFar` would erase its force.
    bool crashed = riding && (CollisionThrows(fromCollision) || LeansTooFar());
    if (!crashed && !crash.justCrashed && !player.playerCharacterInfo->IsAlive()) {
        // Over the handlebar: the force is the opposite of what is stored.
        crash.LastCollisionForce = ForwardAxis() * (CurrentSpeed > 100 ? -5.0f : -1.0f);
        crashed = true;
    }
    if (crashed) {
        // Stays true during the ejection, so that a crash check made from within it skips both
        // tests; the end of this method clears it.
        crash.justCrashed = true;
        const Vec3 force = crash.LastCollisionForce;
        // Turns the blow round, adds lift and scales by 10. A level blow of 30 m/s gives 900 / 70
        // = 12.9, so he gets 300 backwards along it and 129 upwards. The lift stops growing at
        // about 42 m/s.
        crash.justCrashedForce = (force - Up * Clamp(SquaredLength(force) / 70, 0, 25)) * -10.0f;
        player.CrashEjectFromVehicle(crash.justCrashedForce);
        const Player3RDCharacter *body = player.current3RDCharacter.Get();
        if (RagdollController *fall = body ? body->characterInfo->animations->ragdollController.Get() : nullptr)
            fall->IgnoreVehicleColliders(vehicleInfo.Get(), StepsWithoutBike);
    }
    if (!crashed && crash.LastCollisionForce != Zero)
        m_Rigidbody->SetAngularVelocity(Zero); // a blow that he survives does not turn it over
    // A blow stays for four later checks: the first three count up and return here, the fourth
    // judges it once more and then clears it. The check made by the collision itself is not
    // counted.
    if (!crashed &&
        (fromCollision || (crash.LastCollisionForce != Zero && ++crash.stepsSinceCollision < StepsOfImpact)))
        return;
    crash.LastCollisionForce = Zero;
    crash.LastCollisionSpeed = 0;
    crash.justCrashed = false;
}

void CarController::OnMotorcycleCollision(const Contact &contact) {
    if (!multiplayerControlled && IntermittentAccelInput > 0) m_Rigidbody->SetAngularVelocity(Zero);
    const PlayerController &player = *PlayerController::Instance;
    if (!player.playerCharacterInfo || player.playerCharacterInfo->vehicle != vehicleInfo) return;
    // An equal or harder blow replaces the stored one and restarts the count of steps.
    if (SquaredLength(contact.relativeVelocity) < SquaredLength(motoCrashData.LastCollisionForce))
        return; // the harder blow is still being judged
    motoCrashData.LastCollisionForce = contact.relativeVelocity;
    motoCrashData.LastCollisionSpeed = CurrentSpeed;
    motoCrashData.stepsSinceCollision = 0;
    CheckMotoCrash(true);
}

// On its stand

void CarController::RecordStandStart() {
    // Blends run from these fixed poses, not from the current ones, so progress depends on
    // `m_StandBlend` alone.
    standStartBody = Object().Angles();
    if (const SceneObject *part = Part(m_MotoParts, Handlebar)) standStartHandlebar = part->LocalAngles();
    if (const SceneObject *part = Part(m_MotoParts, Stand)) standStartStand = part->LocalAngles();
}

void CarController::MotorcycleStateUpdate(bool instant) {
    if (!IsMotorcycle()) return;
    if (MotoIsCrashed()) { // falls freely
        m_Rigidbody->FreezeRotation(false, false, false);
        m_Rigidbody->SetCentreOfMass(m_CentreOfMassOffset); // ridden, it balances about the road
        m_StandBlend = 0;
        // Counts as parked from here on, so starting the engine later blends it to riding.
        m_OnStand = true;
        return;
    }
    const bool toStand = !EngineStarted;
    if (m_OnStand == toStand) {
        // Settled on its stand: there is nothing to blend, but the roll has to be held.
        if (m_StandBlend <= 0 && toStand) StayUpright();
        if (m_StandBlend <= 0) return;
        // If the engine starts when parking has reached 0.7, the way back begins at 0.3 from the
        // present pose and so takes as long as the way there did.
        m_StandBlend = 1 - m_StandBlend; // turns back half-way
        m_OnStand = !toStand;
        RecordStandStart();
    } else if (m_StandBlend == 0) {
        RecordStandStart();
    }
    // A full change takes a third of a second; `instant` does it in this one call.
    m_StandBlend = instant ? 1 : std::min(1.0f, m_StandBlend + Time::Step * StandBlendsPerSecond);
    if (toStand)
        BlendToParked();
    else
        BlendToRiding();
    if (m_StandBlend < 1) return;
    m_OnStand = toStand;
    m_StandBlend = 0;
}

void CarController::BlendToRiding() {
    const Vec3 body = Object().Angles();
    // The body keeps the roll of the stand until the stand is folded; `LeanAndRearUp` takes it
    // from there.
    m_Rigidbody->TurnTo(Slerp(FromAngles(standStartBody), FromAngles(body.x, body.y, StandRoll), m_StandBlend));
    if (SceneObject *part = Part(m_MotoParts, Handlebar)) {
        const Vec3 now = part->LocalAngles();
        part->SetLocalAngles(
            LerpAngles(standStartHandlebar, {now.x, now.y, -(m_SteerAngle * MotoHandlebarAngle)}, m_StandBlend));
    }
    if (SceneObject *part = Part(m_MotoParts, Stand))
        part->SetLocalAngles(LerpAngles(standStartStand, Zero, m_StandBlend));
}

void CarController::BlendToParked() {
    const Vec3 body = Object().Angles();
    Object().SetAngles(LerpAngles(standStartBody, {body.x, body.y, StandRoll}, m_StandBlend));
    if (SceneObject *part = Part(m_MotoParts, Handlebar)) {
        const Vec3 now = part->LocalAngles();
        part->SetLocalAngles(LerpAngles(standStartHandlebar, {now.x, now.y, ParkedHandlebar}, m_StandBlend));
    }
    if (SceneObject *part = Part(m_MotoParts, Stand))
        part->SetLocalAngles(LerpAngles(standStartStand, {m_MotoJackAngle, 0, 0}, m_StandBlend));
    // Repeated at each step of the blend, so that the bike does not roll away while its stand
    // comes down.
    Brake(m_BrakeTorque);
}

/// Steps that it slides down would turn it over little by little.
void CarController::StayUpright() {
    const Vec3 angles = Object().Angles();
    // Within half a degree the pose is left alone, so that physics is not disturbed at every step.
    if (std::abs(DeltaAngle(angles.z, StandRoll)) > 0.5f) Object().SetAngles({angles.x, angles.y, StandRoll});
}

void CarController::ResetMotoState() {
    if (!IsMotorcycle()) return;
    // Takes back the free fall of `MotorcycleStateUpdate`: roll is frozen again and the balance
    // point returns to the origin.
    m_Rigidbody->FreezeRotation(false, false, true);
    m_Rigidbody->SetCentreOfMass(Zero);
    CurrentSpeed = 0; // of the ride that ended, and would count as a crash
    m_OnStand = true;
    m_StandBlend = 0;
}

}
