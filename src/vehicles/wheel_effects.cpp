/*
 * Turns calls from outside into smoke, a skid trail and a fading squeal for one wheel.
 * EmitTyreSmoke is meant for repeated calls: the first starts a trail and later ones move it,
 * until EndSkidTrail lets it go. Sound runs apart from that, with PlayAudio and StopAudio sharing
 * one fade routine. Disabling the component ends both at once.
 */
#include "vehicles/wheel_effects.h"

#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/sound.h"
#include "engine/time.h"

namespace game {

constexpr float TrailsStay = 10;    // seconds
constexpr float MarkHeight = 0.02f; // metres above the road
constexpr float LouderPerSecond = 4, SofterPerSecond = 3;

void MotoRearSuspension::UpdateRearSuspension(Vec3 wheelPosition) {
    const Vec3 towards = wheelPosition - Position();
    // A zero vector gives no direction to look in, so the old rotation stays.
    if (!Nearly(towards, Zero))
        Object().SetRotation(LookRotation(towards, rearWheelCollider ? rearWheelCollider->UpAxis() : Up));
}

void WheelEffects::OnStart() {
    if (skidParticles) skidParticles->StopEmitting();
    m_WheelCollider = Get<Wheel>();
    skidAudio = Get<SoundSource>();
    PlayingAudio = false;
    // The parent is static: the first wheel to start makes it and later ones share it.
    if (!skidTrailsDetachedParent) skidTrailsDetachedParent = SceneObject::New("Skid Trails - Detached");
}

/// Where the tyre meets the road.
Vec3 WheelEffects::ContactPoint() const {
    // The pose gives the wheel's centre: upright at height 0.5 with radius 0.3, the contact is at
    // 0.2.
    return m_WheelCollider->WorldPose().position - Object().UpAxis() * m_WheelCollider->radius;
}

void WheelEffects::EmitTyreSmoke() {
    if (!IsActiveAndEnabled() || !m_WheelCollider) return;
    const Vec3 contact = ContactPoint();
    if (skidParticles) {
        skidParticles->Object().SetPosition(contact);
        skidParticles->Emit(1);
    }
    if (!skidding) StartSkidTrail();
    if (currentSkidTrail)
        currentSkidTrail->SetPosition(contact + Object().UpAxis() * MarkHeight); // the suspension moves
}

/// The trail hangs on the wheel and leaves its track behind.
void WheelEffects::StartSkidTrail() {
    skidding = true;
    if (SkidTrailTemplate) currentSkidTrail = SkidTrailTemplate.Copy(&Object(), Object().ToLocal(ContactPoint()));
}

void WheelEffects::EndSkidTrail(bool destroyNow) {
    // With destroyNow it goes on even when no skid is running.
    if (!skidding && !destroyNow) return;
    skidding = false;
    if (!currentSkidTrail) return;
    if (destroyNow) {
        currentSkidTrail->Destroy();
    } else {
        // Taken off the wheel first, so the track stays on the road until its time is up.
        currentSkidTrail->SetParent(skidTrailsDetachedParent.Get());
        currentSkidTrail->Destroy(TrailsStay);
    }
    currentSkidTrail = nullptr;
}

void WheelEffects::PlayAudio() {
    if (!IsActiveAndEnabled()) return;
    PlayingAudio = true;
    // Two fades at once would pull the volume both ways.
    Stop(audioFade);
    Start(audioFade, FadeTo(1));
}

void WheelEffects::StopAudio() {
    PlayingAudio = false;
    Stop(audioFade);
    if (IsActiveAndEnabled())
        Start(audioFade, FadeTo(0));
    else
        Silence();
}

void WheelEffects::Silence() {
    if (!skidAudio) return;
    skidAudio->volume = 0;
    skidAudio->Stop();
    skidAudio->SetEnabled(false);
}

Routine WheelEffects::FadeTo(float volume) {
    if (!skidAudio) co_return;
    if (volume <= 0) {
        while (skidAudio->volume > 0) {
            // At 3 per second, full volume is gone in about a third of a second.
            skidAudio->volume -= Time::Delta() * SofterPerSecond;
            co_await NextFrame();
        }
        Silence();
        co_return;
    }
    // Starts from nothing even if a fade-out was cut short.
    skidAudio->volume = 0;
    skidAudio->SetEnabled(true);
    skidAudio->Play();
    while (skidAudio->volume < volume) {
        co_await NextFrame();
        skidAudio->volume += Time::Delta() * LouderPerSecond;
    }
    // The last step can overshoot the target.
    skidAudio->volume = volume;
}

void WheelEffects::OnDisabled() {
    Stop(audioFade);
    Silence();
    PlayingAudio = false;
    EndSkidTrail(true);
}

}
