/*
 * Turns the view in frames and nods the head in steps. OnFrame gathers look input and recoil into
 * one remainder, spends a share of it each frame, and splits the result into yaw for the body and
 * pitch for the head. OnStep measures the body's real velocity, from which Bob drives a landing
 * spring and a stride cycle; Step then compares that cycle with the next footfall, so Bob has to
 * run first. OnLateFrame blends the last two nods. The footstep component picks clips by the
 * surface tag that the controller last touched.
 */
#include "player/fp_camera_look.h"

#include "core/player_data.h"
#include "core/tags.h"
#include "engine/input.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "player/fp_input.h"
#include "player/game_manager.h"
#include "player/the_player.h"
#include "weapons/shooting_controller.h"

namespace game {

namespace {

// A NaN that got into toTurn would stay there, since later frames only add to it and subtract from
// it.
float NumberOrZero(float value) { return std::isnan(value) ? 0 : value; }
bool ScopeUp() { return ShootingController::Instance->ScopeActive(); }

}

void FP_CameraLook::OnCreated() {
    controller = Get<FP_Controller>();
    if (headBob.MainCamera) headBob.MainCamera->SetTag(tag::MainCamera);
}

/// Eyes lie a little below the top of the capsule.
float FP_CameraLook::EyeHeight() const {
    // A capsule of height 2 centred at 0 puts the eyes at 0 + 1 - 0.25 = 0.75. Crouched to height
    // 1 with its centre at -0.5 they lie at -0.25, so the head sinks with the capsule.
    const WalkerCapsule &capsule = Object().Need<WalkerCapsule>();
    return capsule.Centre().y + capsule.Height() * 0.5f - 0.25f;
}

void FP_CameraLook::OnEnabled() {
    // Starts the measurement afresh, so that a move made while switched off does not look like a
    // huge velocity in the next step.
    previousPosition = Position();
    previousVelocity = Zero;
    if (PlayerHead) PlayerHead->SetLocalPose({0, EyeHeight(), 0}, NoRotation);
}

void FP_CameraLook::OnStart() {
    footSteps = Get<FP_FootSteps>();
    input = Get<FP_Input>();
    if (headBob.MainCamera) headRestPosition = headBob.MainCamera->LocalPosition();
    // Both poses start at rest, because OnLateFrame may blend them before the first step has
    // filled them.
    bobBefore.position = bob.position = headRestPosition;
    audioSource = Get<SoundSource>();
    if (!audioSource) audioSource = Object().Add<SoundSource>();
    previousPosition = Position();
    // A setting of 100 gives 3.3, one of 50 gives 1.65. This and the next line replace the values
    // that the fields had before.
    LookSensitivity = static_cast<float>(PlayerData::Instance->GetFPLookSensitivity()) / 100 * 3.3f;
    ScopeSensitivity = 0.15f;
}

// The kick waits for the next frame in which the player has control. A second kick before then
// replaces the first; they do not add up.
void FP_CameraLook::SetRecoil(Vec2 kick) { recoil = ScopeUp() ? kick * 1.5f : kick; }

void FP_CameraLook::OnFrame() {
    if (!controller->canControl) {
        Shake();
        return;
    }
    // A thumb that slides on the fire button turns the view as well. The factor 10 for the mouse
    // cancels the division by 10 below.
    const Vec2 look = input->UseMobileInput ? input->LookInput() + input->ShotInput() : Input::MouseMoved() * 10.0f;
    lookDeltaX = look.x;
    lookDeltaY = look.y;
    // The scope wins over shooting: ShootSensitivity counts only while no scope is up.
    currentSensitivity = ScopeUp() ? ScopeSensitivity : input->Shoot() ? ShootSensitivity : LookSensitivity;
    constexpr float HeadFollows = 36; // a second
    // The exponential makes the pace independent of the frame rate: two frames of 1/60 s leave
    // exp(-1.2) of the way, just as one of 1/30 s does.
    PlayerHead->SetLocalPosition(
        Lerp(PlayerHead->LocalPosition(), Vec3(0, EyeHeight(), 0), 1 - std::exp(-HeadFollows * Time::Delta())));

    // The exchange empties recoil, so each kick is added once.
    toTurn += look + std::exchange(recoil, {0, 0});
    toTurn = {NumberOrZero(toTurn.x), NumberOrZero(toTurn.y)};
    // With Smooth at 25 and 60 frames a second, 25 / 60 or about 42% of the remainder is turned
    // now and the rest is kept for later frames. The clamp matters in frames longer than 0.04 s,
    // which would otherwise turn further than asked.
    smoothedLook = toTurn * Clamp01(Smooth * Time::Delta());
    toTurn -= smoothedLook;
    // Yaw turns the whole body, so the walking direction follows the view. Pitch goes to the head
    // alone and leaves the capsule upright.
    Object().SetRotation(Rotation() * FromAngles(0, smoothedLook.x * currentSensitivity / 10, 0));
    rotationY = Clamp(rotationY + smoothedLook.y * currentSensitivity / 10, minimumY, maximumY);
    PlayerHead->SetLocalAngles({-rotationY, 0, 0});
}

/// The view of somebody who is being tasered.
void FP_CameraLook::Shake() {
    // At most one jolt in a tenth of a second; x holds the time of the last.
    if (!tasered || Time::Now() - taserShake.x <= 0.1f) return;
    const float offset = Random::Shared().Real(0, 0.5f);
    // The side alternates, and roll goes against yaw: after a yaw of 0.3, an offset of 0.2 gives
    // yaw -0.2 and roll 0.2.
    const bool left = taserShake.y > 0;
    taserShake = {Time::Now(), left ? -offset : offset, left ? offset : -offset};
    PlayerHead->SetLocalAngles({PlayerHead->LocalAngles().x, taserShake.y, taserShake.z});
}

void FP_CameraLook::OnStep() {
    // Taken from the way really made, not from the input, so somebody who walks against a wall
    // does not bob.
    velocity = (Position() - previousPosition) / Time::Step;
    velocityChange = velocity - previousVelocity;
    previousPosition = Position();
    previousVelocity = velocity;
    Bob();
    Step();
}

void FP_CameraLook::Bob() {
    // A landing shows as a jump in vertical velocity: from -8 to 0 the change is 8, and a resting
    // spring gets (0 - 8) * 0.8 = -6.4, which dips the head. The clamp below keeps hard landings
    // within 0.3.
    springVelocity = (springVelocity - velocityChange.y - springPosition * springElastic) * springDampen;
    springPosition = Clamp(springPosition + springVelocity * Time::Step, -0.3f, 0.3f);
    if (std::abs(springVelocity) < springVelocityThreshold && std::abs(springPosition) < springPositionThreshold)
        springVelocity = springPosition = 0;

    flatSpeed = Length(Flat(velocity));
    // Longer strides keep the cadence from growing as fast as the speed. With the default values,
    // speed 5 gives 5 / 2.75 / 1.5 = 1.2 cycles a second and speed 7 gives 1.35.
    strideLengthen = 1 + flatSpeed * headBob.strideSpeedLengthen;
    headBobCycle += flatSpeed / strideLengthen * (Time::Step / headBob.BobFrequency);
    const float wave = std::sin(2 * Pi * headBobCycle);
    bobSwayFactor = std::sin(2 * Pi * headBobCycle + Pi / 2);
    // This leaves minus half the wave, and squaring makes it 0 to 0.25 with two peaks in each
    // cycle, one for each foot.
    bobFactor = 1 - (wave * 0.5f + 1);
    bobFactor *= bobFactor;
    // Fades the nod in and out over about a second instead of cutting it off when he stops.
    headBobFade = Lerp(headBobFade, flatSpeed < 0.1f ? 0.0f : 1.0f, Time::Step);
    speedHeightFactor = 1 + flatSpeed * headBob.heightSpeedMultiplier;
    bobX = -headBob.BobSideMovement * bobSwayFactor;
    bobY = springPosition * headBob.jumpLandMove + bobFactor * headBob.BobHeight * headBobFade * speedHeightFactor;
    tiltX = -springPosition * headBob.jumpLandTilt;
    tiltZ = bobSwayFactor * headBob.BobSwayAngle * headBobFade;
    if (GameManager::Instance->PlayerInInterior()) bobY = std::min(bobY, 0.25f); // ceilings are low
    bobBefore = bob;
    bob = {headRestPosition + Vec3(bobX, bobY, 0), FromAngles(tiltX, 0, tiltZ)};
    if (headBob.MainCamera) headBob.MainCamera->SetLocalPose(bob.position, bob.rotation);
}

/// The head nods in steps, the view in frames.
void FP_CameraLook::OnLateFrame() {
    const float t = Time::StepFraction();
    if (headBob.MainCamera)
        headBob.MainCamera->SetLocalPose(
            Lerp(bobBefore.position, bob.position, t), Nlerp(bobBefore.rotation, bob.rotation, t));
}

void FP_CameraLook::Step() {
    if (!controller->IsGrounded()) {
        previousGrounded = false;
        return;
    }
    // True only in the first grounded step after one in the air. The exchange must happen before
    // the return below, or a later step would pass for the landing.
    const bool landed = !std::exchange(previousGrounded, true);
    if (headBobCycle <= nextStepCycle || !footSteps) return;
    // Half a cycle is one footfall. Counting from the present cycle, not from the old mark, keeps
    // a long time in the air from leaving several steps due at once.
    nextStepCycle = headBobCycle + 0.5f;
    if (landed)
        footSteps->ResetFootstepSounds(*audioSource);
    else if (flatSpeed > 1)
        footSteps->PlayFootstepSounds(*audioSource);
}

// Footsteps

void FP_FootSteps::OnStart() { controller = Get<FP_Controller>(); }

static void PlayStep(SoundSource &source, const ClipPtr &clip) {
    source.clip = clip;
    if (Setting(BoolSetting::Sound)) source.Play();
}

// Plays the first clip of the surface without changing the order of the list.
void FP_FootSteps::ResetFootstepSounds(SoundSource &source) {
    if (!controller || !controller->canControl) return;
    for (const Footsteps &entry : footsteps)
        if (entry.SurfaceTag == controller->SurfaceTag() && !entry.stepSounds.empty())
            PlayStep(source, entry.stepSounds.front());
}

void FP_FootSteps::PlayFootstepSounds(SoundSource &source) {
    if (!controller || !controller->canControl) return;
    if (player::Place().y < -1.5f && !GameManager::Instance->PlayerInInterior()) return;
    for (Footsteps &entry : footsteps) {
        if (entry.SurfaceTag != controller->SurfaceTag() || entry.stepSounds.empty()) continue;
        // The clip played last waits in the first place.
        lastStepIndex = entry.stepSounds.size() > 1
                            ? Random::Shared().Inclusive(1, static_cast<int>(entry.stepSounds.size()) - 1)
                            : 0;
        PlayStep(source, entry.stepSounds[static_cast<std::size_t>(lastStepIndex)]);
        // From a, b, c an index of 2 plays c and leaves c, b, a. The next draw starts at index 1,
        // so c cannot come twice running. A single clip is swapped with itself.
        std::swap(entry.stepSounds.front(), entry.stepSounds[static_cast<std::size_t>(lastStepIndex)]);
    }
}

}
