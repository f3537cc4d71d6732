/*
 * Declares a component for one wheel's skid effects and a small one that turns a rear suspension
 * towards its wheel.
 */
#pragma once

#include "core/game.h"

namespace game {

/// Tyre smoke, marks and squeal of one wheel.
class WheelEffects : public Component {
public:
    Template SkidTrailTemplate;
    // Shared by all wheels, so trails let go by different wheels end up under the same object.
    static inline Ref<SceneObject> skidTrailsDetachedParent;
    Ref<Particles> skidParticles;
    bool skidding = false, PlayingAudio = false;
    Ref<SoundSource> skidAudio;
    Ref<SceneObject> currentSkidTrail;
    Ref<Wheel> m_WheelCollider;
    RoutineHandle audioFade;

    void EmitTyreSmoke();
    void EndSkidTrail(bool destroyNow);
    void PlayAudio();
    void StopAudio();

private:
    void OnStart() override;
    void OnDisabled() override;
    Vec3 ContactPoint() const;
    void StartSkidTrail();
    void Silence();
    Routine FadeTo(float volume);
};

class MotoRearSuspension : public Component {
public:
    Ref<SceneObject> rearWheelCollider;
    void UpdateRearSuspension(Vec3 wheelPosition);
};

}
