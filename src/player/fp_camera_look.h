/*
 * Holds the settings and running state of the first-person view and its footsteps. The look fields
 * change in frames, while the velocity, spring and bob fields change in steps and carry over from
 * one step to the next. The two stored poses link both rhythms: steps write them and the late
 * frame blends them.
 */
#pragma once

#include "core/game.h"

#include "player/fp_controller.h"

namespace game {

class FP_Input;

/// How the view nods while walking.
struct HeadBob {
    Ref<SceneObject> MainCamera; // the one that bobs
    // With these defaults, a speed of 5 and a full fade, the nod rises by at most 0.25 * 0.3 *
    // 2.75, about 0.21.
    float BobFrequency = 1.5f, BobHeight = 0.3f, BobSwayAngle = 0.5f, BobSideMovement = 0.05f;
    float heightSpeedMultiplier = 0.35f, strideSpeedLengthen = 0.35f, jumpLandMove = 1, jumpLandTilt = 10;
};

class FP_FootSteps : public Component {
public:
    ClipPtr jumpSound, landSound;
    std::vector<Footsteps> footsteps;
    Ref<FP_Controller> controller;
    int lastStepIndex = 0;

    void PlayFootstepSounds(SoundSource &source);
    void ResetFootstepSounds(SoundSource &source);

private:
    void OnStart() override;
};

/// Turns the first-person view and lets it bob.
class FP_CameraLook : public Component {
public:
    Ref<SceneObject> PlayerHead;
    // OnStart overwrites the look and scope values; only ShootSensitivity keeps what is set here.
    float LookSensitivity = 2, ShootSensitivity = 1, ScopeSensitivity = 0.5f;
    float minimumY = -60, maximumY = 60, Smooth = 25;
    Vec2 smoothedLook{0, 0};
    float currentSensitivity = 0, rotationY = 0;
    HeadBob headBob;
    Vec3 headRestPosition = Zero;
    // The cycle only grows. A footfall is due once it has passed nextStepCycle, and headBobFade
    // runs from 0 at rest towards 1 in motion.
    float nextStepCycle = 0.5f, headBobCycle = 0, headBobFade = 0;
    float springPosition = 0, springVelocity = 0;
    // Elastic pulls the spring back and dampen scales its velocity in each step. Only when both
    // values are below their thresholds is it set to rest.
    float springElastic = 1.1f, springDampen = 0.8f, springVelocityThreshold = 0.05f, springPositionThreshold = 0.05f;
    Vec3 previousPosition = Zero, previousVelocity = Zero, velocity = Zero, velocityChange = Zero;
    bool previousGrounded = true;
    float flatSpeed = 0, strideLengthen = 0, bobFactor = 0, bobSwayFactor = 0, speedHeightFactor = 0, bobX = 0,
          bobY = 0, tiltX = 0, tiltZ = 0;
    float lookDeltaX = 0, lookDeltaY = 0;
    bool tasered = false;
    Vec3 taserShake = Zero; // time of the last shake, yaw, roll
    Ref<SoundSource> audioSource;
    Ref<FP_Input> input;
    Ref<FP_Controller> controller;
    Ref<FP_FootSteps> footSteps;
    Vec2 recoil{0, 0};

    void SetRecoil(Vec2 kick);
    void SetTaseredEffect(bool on) { tasered = on; }

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnStart() override;
    void OnFrame() override;
    void OnStep() override;
    void OnLateFrame() override;
    float EyeHeight() const;
    void Shake();
    void Bob();
    void Step();
    Vec2 toTurn{0, 0};   // what thumbs and recoil ask for and the view has not made yet
    Pose bobBefore, bob; // of the last two steps
};

}
