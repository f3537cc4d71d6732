/*
 * Gives a character its bones, its capsule, its step sounds and its seen flag. During set-up each
 * component looks up the CharacterInfo, and all but the visibility one register themselves there,
 * which is how other code reaches them. The collider subscribes to animation changes only in
 * OnCreated, because the animations part must have registered first. From then on each change of
 * pose reshapes the capsule, starting from the standing measures noted at set-up.
 */
#include "player/character_body.h"

#include "engine/animation.h"
#include "engine/physics.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "vehicles/vehicle_info.h"

namespace game {

void CharacterBoneHierarchy::OnSetUp() {
    if (const Animator *animator = Get<Animator>()) bones = animator->bones;
    // The hierarchy may sit on an object below the root, so the character is looked for upwards.
    if (CharacterInfo *info = Object().GetAbove<CharacterInfo>()) info->boneHierarchy = this;
}

// Collider

void CharacterCollider::OnSetUp() {
    characterInfo = Get<CharacterInfo>();
    if (characterInfo) characterInfo->collider = this;
    rigidBody = Get<Body>();
    capsuleCollider = Get<CapsuleCollider>();
    if (!capsuleCollider) return;
    // These measures are the standing shape that Initialize and UpdateColliderShape return to, so
    // they must be read before anything reshapes the capsule.
    defaultColliderCenter = capsuleCollider->Centre().y;
    defaultColliderHeight = capsuleCollider->Height();
    defaultColliderRadius = capsuleCollider->Radius();
}

void CharacterCollider::OnCreated() {
    if (characterInfo && characterInfo->animations)
        characterInfo->animations->OnAnimationChange.Add(this, &CharacterCollider::UpdateColliderShape);
}

// Undoes what an earlier life left behind. Only the height of the centre is restored, while its x
// and z stay as they are; the axis is left to UpdateColliderShape.
void CharacterCollider::Initialize() {
    const Vec3 centre = capsuleCollider->Centre();
    capsuleCollider->SetCentre({centre.x, defaultColliderCenter, centre.z});
    capsuleCollider->SetHeight(defaultColliderHeight);
    capsuleCollider->SetRadius(defaultColliderRadius);
    ToggleCollider(true);
}

void CharacterCollider::ToggleCollider(bool on) {
    capsuleCollider->SetEnabled(on);
    if (!rigidBody) return;
    // Gravity goes off together with the capsule, since a body without one would fall through the
    // ground.
    rigidBody->SetGravity(on);
    // Except for multiplayer characters, a switched-off body also turns kinematic, so forces no
    // longer move it.
    if (characterInfo->configType != CharacterConfigType::MultiPlayer)
        rigidBody->SetKinematic(!on);
    else if (!on)
        rigidBody->SetVelocity(Zero); // others' bodies follow the network, and wait for it where they are
}

bool CharacterCollider::IgnoreGravity() const { return !rigidBody->UsesGravity(); }
void CharacterCollider::SetIgnoreGravity(bool ignore) { rigidBody->SetGravity(!ignore); }
bool CharacterCollider::IgnoreCollisions() const { return rigidBody->IsKinematic(); }
void CharacterCollider::SetIgnoreCollisions(bool ignore) { rigidBody->SetKinematic(ignore); }

/// The capsule sits, lies and crouches with the body.
void CharacterCollider::UpdateColliderShape() {
    const VehicleInfo *vehicle = characterInfo->GetVehicle();
    const int seat = characterInfo->GetVehicleSeat();
    // Riders get their shape from their place in the vehicle. With four places, seats 0 to 3 pass;
    // seat -1 or 4 falls through to the shapes for poses below.
    if (vehicle && seat >= 0 && seat < static_cast<int>(vehicle->vehicleCharacters.size())) {
        if (VehicleCharacter *rider = vehicle->vehicleCharacters[static_cast<std::size_t>(seat)].Get())
            rider->UpdateCharacterCollider();
        // Returns even when the place holds no rider, and the capsule then keeps its last shape.
        return;
    }
    constexpr int Upright = 1, Lying = 2; // axes
    // The radius is never touched here, so all poses share the one set in Initialize.
    const auto shape = [this](Vec3 centre, float height, int axis) {
        capsuleCollider->SetCentre(centre);
        capsuleCollider->SetHeight(height);
        capsuleCollider->SetAxis(axis);
    };
    const OtherAnimation pose = characterInfo->animations->CurrentOtherAnimation();
    switch (pose) {
    case OtherAnimation::Surrender4:
        return shape({0, 0.15f, -0.15f}, defaultColliderHeight, Lying);
    case OtherAnimation::Sit1:
    case OtherAnimation::Sit2:
    case OtherAnimation::Sit4:
        // The centre is half the height, which keeps the capsule's foot on the ground: 0.45 - 0.9
        // / 2 = 0. The other upright shapes with fixed numbers, except the ragdoll's, follow the
        // same rule.
        return shape({0, 0.45f, 0}, 0.9f, Upright);
    case OtherAnimation::Sit3:
        return shape({0, 0.5f, 0}, 1, Upright);
    case OtherAnimation::Lay1:
    case OtherAnimation::Lay2:
        return shape({0, 0.3f, -0.2f}, defaultColliderHeight, Lying);
    case OtherAnimation::Lay3:
    case OtherAnimation::Sleep:
        return shape({0, 0.2f, -0.2f}, defaultColliderHeight, Lying);
    default:
        break;
    }
    // Sitting and lying poses have returned by now, so the crouching flag cannot override them.
    if (pose == OtherAnimation::Surrender3 || pose == OtherAnimation::Hide || characterInfo->IsCrouching())
        shape({0, 0.55f, 0}, 1.1f, Upright);
    else if (pose == OtherAnimation::Ragdoll)
        shape(Zero, 0.5f, Upright);
    else
        shape({0, defaultColliderCenter, 0}, defaultColliderHeight, Upright);
}

// Footsteps

void CharacterFootsteps::OnSetUp() {
    audioSource = Get<SoundSource>();
    if (CharacterInfo *info = Get<CharacterInfo>()) info->footsteps = this;
}

// Meant to be called again and again while the character moves or is in the air; it decides by
// itself whether a sound is due. The first call only prepares the sound source and plays nothing.
void CharacterFootsteps::PlayFootsteps(int movement, bool jumping) {
    if (needsSetup) {
        needsSetup = false;
        runningStepInterval = 0.3f;
        joggingStepInterval = 0.4f;
        audioSource = Get<SoundSource>();
        audioSource->playOnStart = false;
        audioSource->nearest = 1;
        audioSource->farthest = 30;
        audioSource->placed = 1;
        audioSource->volume = 0.4f;
        return;
    }
    if (jumping) {
        // The flag lets the jump sound play once, however many calls arrive during the same jump.
        if (!jumped) audioSource->PlayOnce(jumpSound);
        jumped = true;
        return;
    }
    if (jumped) { // on the ground again
        jumped = false;
        // Restarting the clock here keeps a step from sounding right on top of the landing.
        lastStepTime = Time::Now();
        audioSource->PlayOnce(landSound);
        return;
    }
    // With the last step at 10 s and a call at 14 s, the clock restarts at 14, and a jogger's
    // first step sounds just after 14.4 s.
    if (Time::Now() - lastStepTime > 3) lastStepTime = Time::Now(); // after a pause the first step takes its time
    if (Time::Now() - lastStepTime <=
        (movement == static_cast<int>(MovementState::Running) ? runningStepInterval : joggingStepInterval))
        return;
    lastStepTime = Time::Now();
    audioSource->PlayOneOf(footsteps);
}

// Visibility

void CharacterVisiblity::OnSetUp() { characterInfo = Object().GetAbove<CharacterInfo>(); }

void CharacterVisiblity::OnSeen() {
    if (characterInfo) characterInfo->isVisible = true;
}

void CharacterVisiblity::OnUnseen() {
    if (characterInfo) characterInfo->isVisible = false;
}

}
