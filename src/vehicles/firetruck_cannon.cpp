/*
 * Turns a fire truck's water cannon and switches its jets, either from the local driver's view or
 * from another player's messages. Each frame takes one of two paths: the driver aims, sprays and,
 * online, reports the angles at intervals, while the other players' copies ease towards the last
 * angles received. Both paths share lastSyncTime, as the moment of the last sending or of the last
 * accepted message. A second component puts a splash where the water lands.
 */
#include "vehicles/firetruck_cannon.h"

#include "core/game_controller.h"
#include "engine/graphics.h"
#include "engine/time.h"
#include "multiplayer/mp_client.h"
#include "player/player_controller.h"
#include "player/third_person_camera.h"
#include "vehicles/car_input.h"
#include "vehicles/vehicle_info.h"

#include <algorithm>

namespace game {

constexpr float AimDistance = 10; // metres beyond the turret: the view follows a long vehicle from far behind
constexpr float FollowsFor = 2;   // seconds after the last message of another player
constexpr float StampRange = 655.36f,
                LateWithin = 0.1f; // the sender's clock wraps; a message may be late by this share of the range

void FiretruckCannon::OnFrame() {
    const CAR_Input *input = PlayerController::Instance->car_Input.Get();
    const bool online = Online();
    if (input && input->IsActiveAndEnabled() && input->canControl && input->vehicleInfo == vehicleInfo) {
        Aim();
        Spray(input->FireButton());
        if (!online || Time::Now() - lastSyncTime <= sendInterval) return;
        lastSyncTime = Time::Now();
        Tell(&MPClient::SendFiretruckCannonUpdate, horizontalTransform->LocalAngles().y,
            verticalTransform->LocalAngles().x, firing);
        return;
    }
    if (!online || Time::Now() - lastSyncTime >= FollowsFor) return;
    const float share = Time::Delta() * mpRotateSpeed;
    horizontalTransform->SetLocalRotation(
        Nlerp(horizontalTransform->LocalRotation(), FromAngles(0, targetYaw, 0), share));
    verticalTransform->SetLocalRotation(
        Nlerp(verticalTransform->LocalRotation(), FromAngles(targetPitch, 0, 0), share));
}

/// Follows the driver's view.
void FiretruckCannon::Aim() {
    const ThirdPersonCamera &view = *ThirdPersonCamera::Instance;
    if (!view.CameraTransform) return;
    const SceneObject &eye = *view.CameraTransform;
    const Vec3 fromEye = horizontalTransform->Position() - eye.Position();
    // The aim is a point on the line of sight, AimDistance farther off than the turret: with the
    // eye 15 metres away it lies 25 metres out. It is thus at least 10 metres from the turret, so
    // the direction can't have zero length.
    const Vec3 look = ToAngles(LookRotation(eye.ForwardAxis() * (Length(fromEye) + AimDistance) - fromEye));
    const float step = rotateSpeed * Time::Delta();
    horizontalTransform->SetRotation(RotateTowards(horizontalTransform->Rotation(), FromAngles(0, look.y, 0), step));

    const Quat raised =
        RotateTowards(verticalTransform->LocalRotation(), FromAngles(look.x + verticalOffset, 0, 0), step);
    float pitch = ToAngles(raised).x;
    if (pitch < 0) pitch += 360;
    // Angles above 180 stand for negative ones. With limits of -25 and 15, a pitch of -30 has
    // become 330 and stops at 335, while 20 stops at 15.
    pitch = pitch > 180 ? std::max(pitch, verticalClampRange.x + 360) : std::min(pitch, verticalClampRange.y);
    verticalTransform->SetLocalAngles({pitch, 0, 0});
}

void FiretruckCannon::Spray(bool on) {
    if (on == firing) return;
    firing = on;
    for (const Ref<Particles> &jet : fireParticles)
        if (jet) jet->emitting = on;
}

void FiretruckCannon::ForceStop() {
    // Makes Spray see a change, so the jets are switched off even if firing was false already.
    firing = true;
    Spray(false);
}

void FiretruckCannon::MpUpdateReceived(float time, float yaw, float pitch, bool fire) {
    const float ahead = Repeat(time - lastMpUpdateReceived, StampRange);
    // A message one second late gives 654.36, above the limit of 589.824, and a repeated one gives
    // 0. Zero in lastMpUpdateReceived means that none has come yet.
    const bool late = lastMpUpdateReceived != 0 && (ahead == 0 || ahead > StampRange * (1 - LateWithin));
    if (late && Time::Now() - lastSyncTime < FollowsFor) return; // after that another driver's clock may count
    lastMpUpdateReceived = time;
    lastSyncTime = Time::Now();
    targetYaw = yaw;
    targetPitch = pitch;
    Spray(fire && vehicleInfo->EngineStarted());
}

void WaterHoseCollision::OnStart() {
    if (waterHose) waterHose->Collided.Add(this, &WaterHoseCollision::OnWaterHits);
}

void WaterHoseCollision::OnWaterHits(const Hit &hit) {
    if (!waterSplash) return;
    waterSplash->Object().SetPose(hit.point, LookRotation(waterHose->Position() - hit.point));
    waterSplash->Play();
}

}
