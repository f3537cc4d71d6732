/*
 * Makes the visible wheels follow the physical ones, and with them a motorcycle's fork and
 * handlebar. `WheelsAnimation` skips vehicles that are far off, unseen or asleep, then sends each
 * wheel one of two ways. Rear wheels of a running vehicle add their spin to the mesh's own
 * rotation; the others are written from the angles kept in `m_WheelMeshAngles`.
 */
#include "vehicles/car_controller.h"

#include "engine/physics.h"
#include "engine/time.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/wheel_effects.h"

#include <algorithm>
#include <cmath>

namespace game {

static float DegreesPerSecond(float turnsPerMinute) { return turnsPerMinute / 60 * 360; }

/// Of wheels that the engine spins on the spot.
float CarController::BurnoutSpin() const {
    // Revs of 0.8 give 110 turns a minute, or 660 degrees a second. Below 0.25 the direction
    // flips, and so it does with the brake.
    return DegreesPerSecond((Revs - 0.25f) * 200 * (BrakeInput == 0 ? 1.0f : -1.0f));
}

void CarController::WheelsAnimation() {
    if (currentLOD != 0 || !vehicleInfo->visibleToCamera || m_Rigidbody->IsAsleep()) return;
    for (int i = 0; i < WheelCount(); ++i) {
        SceneObject *mesh = m_WheelMeshes[static_cast<std::size_t>(i)].Get();
        if (!mesh) continue;
        const Pose pose = WheelAt(i).WorldPose();
        if (!IsMotorcycle())
            mesh->SetPosition(pose.position);
        else if (i == 1 && m_MotoRearSusp)
            m_MotoRearSusp->UpdateRearSuspension(pose.position);
        if (EngineStarted && !IsFront(i))
            SpinRearWheel(i);
        else
            TurnFrontWheel(i, pose);
    }
}

void CarController::SpinRearWheel(int wheel) {
    float spin = DegreesPerSecond(WheelAt(wheel).TurnsPerMinute());
    if (Burnout != BurnoutState::None && m_CarDriveType != DriveLayout::FrontWheelDrive) {
        spin = BurnoutSpin();
    } else if (HandBrakeInput != 0 && CurrentSpeed > 0) { // locked
        // Takes the turns of the front wheel on the same side, 3 from 1 on a car and 1 from 0 on a
        // bike, and fades them out below a `CurrentSpeed` of 100.
        spin = DegreesPerSecond(WheelAt(wheel - WheelCount() / 2).TurnsPerMinute()) * Clamp(CurrentSpeed, 0, 100) / 100;
    }
    SceneObject &mesh = *m_WheelMeshes[static_cast<std::size_t>(wheel)];
    mesh.SetLocalRotation(mesh.LocalRotation() * AngleAxis(Time::Step * spin, Right));
}

/// The front wheels, and all of them while the engine is off.
void CarController::TurnFrontWheel(int wheel, const Pose &pose) {
    // A reference, so the angle carries over to the next call; wrapping keeps it from growing
    // without end.
    Vec3 &angles = m_WheelMeshAngles[static_cast<std::size_t>(wheel)];
    if (EngineStarted && Burnout == BurnoutState::Full && m_CarDriveType != DriveLayout::RearWheelDrive) {
        angles.x = Get180Angle(angles.x + Time::Step * BurnoutSpin());
        if (!IsMotorcycle()) angles.y = m_SteerAngle;
    } else {
        if (IsMotorcycle() && IsFront(wheel)) MoveFork(pose);
        angles.x = Get180Angle(angles.x + Time::Step * DegreesPerSecond(WheelAt(wheel).TurnsPerMinute()));
        if (EngineStarted && IsMotorcycle())
            TurnHandlebar();
        else if (EngineStarted)
            angles.y = LerpAngle(angles.y, m_SteerAngle, Time::Step * 10);
    }
    m_WheelMeshes[static_cast<std::size_t>(wheel)]->SetLocalAngles(angles);
}

/// The fork slides along its own axis until its wheel stands where the suspension holds it.
void CarController::MoveFork(const Pose &pose) {
    if (m_MotoParts.size() < 2 || !m_MotoParts[1]) return;
    SceneObject &fork = *m_MotoParts[1];
    const Vec3 up = WheelAt(0).Object().UpAxis(), along = fork.ForwardAxis();
    const float slope = glm::dot(up, along);
    // A fork at right angles to the suspension can never reach the height, and the division below
    // would fail.
    if (Nearly(slope, 0)) return;
    // With a slope of 0.5, a wheel 0.1 higher needs a slide of 0.2 along the fork.
    const float slide = glm::dot(pose.position - fork.Position(), up) / slope;
    fork.SetPosition(fork.Position() + along * slide);
    fork.SetLocalPosition({m_ForkLocalPosition.x, m_ForkLocalPosition.y, fork.LocalPosition().z - m_ForkOffset});
}

/// Turns less the faster the bike goes.
void CarController::TurnHandlebar() {
    if (m_MotoParts.empty() || !m_MotoParts[0]) return;
    const float fast = ConvertSpeed(30);
    Vec3 angles = m_MotoParts[0]->LocalAngles();
    // Standing, it turns by the full steer angle, at half of `fast` by half, and from `fast` on it
    // stays straight.
    angles.z = LerpAngle(angles.z, -(1 - std::min(CurrentSpeed, fast) / fast) * m_SteerAngle, Time::Step * 10);
    m_MotoParts[0]->SetLocalAngles(angles);
    const float turned = Get180Angle(angles.z);
    MotoHandlebarAngle = std::abs(turned) < 0.1f ? 0 : -turned;
}

}
