/*
 * Chooses a target for the movie camera and makes the camera look at it and travel with it. A
 * probe along the view finds a character or car and offers it through a button over the world; a
 * press makes it the target. From then on the look step turns the view and the follow step sets
 * the velocity, both working from the same aim point. A target is a fixed place, a character or a
 * vehicle, and the current type says which of the stored ones counts.
 */
#include "admin/movie_camera.h"

#include "core/game_colors.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "core/tags.h"
#include "engine/graphics.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "player/character_body.h"
#include "player/character_info.h"
#include "player/fp_button.h"
#include "player/fp_joystick.h"
#include "ui/objectives_ui.h"
#include "vehicles/vehicle_info.h"

/// Whom or what the movie camera looks at and moves with.
namespace game {

namespace {

constexpr float ProbeInterval = 1, ProbeLength = 10; // seconds, metres
// About 0.7 metres, as it is compared with a squared length.
constexpr float TooClose = 0.5f;                     // square metres: there is no direction to look in
constexpr float AtOnce = 50;                         // the look speed that does not turn but jump

// These must stay the tags that SetTarget takes, or the button would offer something a press does
// nothing with.
bool CanBeTarget(const SceneObject &object) { return object.Tag() == tag::Character || object.Tag() == tag::Car; }

}

void MovieCamera::SetTarget(Vec3 position) {
    fixedTargetPosition = position;
    CurrentTargetType = CameraTargetType::Position;
}

void MovieCamera::SetTarget(SceneObject *object) {
    // Nothing, or an object with another tag, leaves the former target in place.
    if (!object) return;
    if (object->Tag() == tag::Character) {
        targetCharacter = object->Get<CharacterInfo>();
        // Remembered beside the reference, so that DropLostTarget can tell when the same body has
        // been given to another character.
        targetCharacterId = targetCharacter ? targetCharacter->CharacterID() : 0;
        CurrentTargetType = CameraTargetType::Character;
    } else if (object->Tag() == tag::Car) {
        targetVehicle = object->Get<VehicleInfo>();
        CurrentTargetType = CameraTargetType::Vehicle;
    }
}

SceneObject *MovieCamera::GetTargetTransform() const {
    if (CurrentTargetType == CameraTargetType::Character && targetCharacter) { // whose body is switched off in a car
        const VehicleInfo *vehicle = targetCharacter->GetVehicle();
        // The answer therefore changes when the character gets in or out, and StepFollowTarget
        // notices that by comparing objects.
        return vehicle ? &vehicle->Object() : &targetCharacter->Object();
    }
    if (CurrentTargetType == CameraTargetType::Vehicle && targetVehicle) return &targetVehicle->Object();
    return nullptr;
}

/// Somewhat above the middle.
static Vec3 AimPoint(const SceneObject &object) {
    if (const VehicleInfo *vehicle = object.Get<VehicleInfo>()) return vehicle->cameraFocus->Position();
    const CharacterInfo &character = object.Need<CharacterInfo>();
    // For a capsule 1.8 metres high this is 1.2 metres above the object's position.
    return object.Position() + Up * (character.collider->capsuleCollider->Height() / 1.5f);
}

Vec3 MovieCamera::GetTargetPoint() const {
    if (CurrentTargetType == CameraTargetType::Position) return fixedTargetPosition;
    const SceneObject *object = GetTargetTransform();
    // A lost target yields the world's origin, so DropLostTarget should have run before anyone
    // looks or moves by this point.
    if (!object) return Zero;
    return AimPoint(*object);
}

/// Who is gone, or whose body serves somebody else by now, is no longer followed.
void MovieCamera::DropLostTarget() {
    // A fixed place cannot be lost, and without a target there is nothing to check.
    if (CurrentTargetType != CameraTargetType::Character && CurrentTargetType != CameraTargetType::Vehicle) return;
    const SceneObject *object = GetTargetTransform();
    // The object is tested first, since only a found one proves that targetCharacter may be used.
    const bool another = CurrentTargetType == CameraTargetType::Character && object &&
                         targetCharacter->CharacterID() != targetCharacterId;
    if (!object || !object->IsActiveInTree() || another) CurrentTargetType = CameraTargetType::None;
}

// Tells whether it has set the view. It has not when looking is switched off, there is no target,
// or the camera is too close to it.
bool MovieCamera::StepLookAtTarget() {
    if (!AlwaysLookAtTarget || CurrentTargetType == CameraTargetType::None) return false;
    const Vec3 way = GetTargetPoint() - colRigidbody->Position();
    if (SquaredLength(way) <= TooClose) return false;
    const Quat wanted = LookRotation(way);
    const float speed = PlayerData::Instance->GetMovieCameraLookSpeed();
    // The comparison is exact: 50 jumps, while 49 still turns, by 98 a second.
    cameraAngles =
        ToAngles(speed == AtOnce ? wanted : RotateTowards(FromAngles(cameraAngles), wanted, speed * 2 * Time::Step));
    return true;
}

/// Keeps its distance and side, also round corners; a touched control suspends it.
void MovieCamera::StepFollowTarget() {
    SceneObject *object = GetTargetTransform();
    const bool follows = MoveWithTarget && object && !joystickInput->IsPressed() && !updownInput->IsPressed();
    // A new object, be it another target or the car its character has just entered, starts afresh
    // from where the camera now is. So does letting go of the controls, and the player's own
    // placing becomes the new distance.
    if (!follows || followed != object) {
        followOffset.reset();
        followYawReference.reset();
    }
    followed = object;
    if (!follows) return;
    const Vec3 point = GetTargetPoint(), place = colRigidbody->Position();
    // Points from the camera to the target, and is turned round below to lead from the target to
    // the camera.
    if (!followOffset) followOffset = point - place;
    Vec3 offset = -*followOffset;
    if (RotateWithTarget) {
        const float yaw = object->Angles().y;
        // The first step only notes the heading, so switching this on does not swing the camera.
        // If the target stood at 90 degrees then and is at 120 now, the offset turns by 30.
        if (!followYawReference) followYawReference = yaw;
        offset = AngleAxis(DeltaAngle(*followYawReference, yaw), Up) * offset;
    }
    // The speed that would close the whole gap in one step, up to the player's limit: 0.1 metres
    // in a step of 0.02 seconds asks for 5 metres a second. Behind a faster target the camera
    // falls back and catches up later.
    colRigidbody->SetVelocity(
        ClampLength((point + offset - place) / Time::Step, PlayerData::Instance->GetMovieCameraMoveSpeed()));
}

// Choosing one by looking at it

/// The button over the world is shared: another may have taken it since.
bool MovieCamera::ShowsCandidate() const {
    return ObjectivesUI::Instance && ObjectivesUI::Instance->buttonOwner.Get() == &Object();
}

void MovieCamera::DropCandidate() {
    candidateTarget = nullptr;
    // Hiding it without asking would take away a button that now belongs to somebody else.
    if (ShowsCandidate()) ObjectivesUI::Instance->HideObjectiveButton();
}

void MovieCamera::UpdateTargetCandidate() {
    if (!interfaceVisible || !movieCanvas->IsEnabled()) {
        // Long past, so that the first update after the interface returns probes without waiting
        // out the interval.
        lastTargetProbeTime = 0;
        DropCandidate();
        return;
    }
    if (Time::Now() - lastTargetProbeTime > ProbeInterval) {
        lastTargetProbeTime = Time::Now();
        ProbeForTarget();
    }
    // Between probes the button still moves with its candidate, and goes when the candidate is
    // switched off.
    if (!ShowsCandidate()) return;
    if (candidateTarget && candidateTarget->IsActiveInTree())
        ObjectivesUI::Instance->UpdateButtonLocation(AimPoint(*candidateTarget));
    else
        DropCandidate();
}

void MovieCamera::ProbeForTarget() {
    const SceneObject &eye = movieMainCamera->Object();
    const Hit hit =
        Physics::Ray(eye.Position(), eye.ForwardAxis(), ProbeLength, Bits(layer::Character, layer::VehicleCollider));
    if (!hit || !CanBeTarget(hit.Object())) return DropCandidate();
    ObjectivesUI *screen = ObjectivesUI::Instance.Get();
    SceneObject &seen = hit.Object();
    // Who is already the target is not offered again.
    if (!screen || &seen == GetTargetTransform()) return;
    // The button is already up for this one, and UpdateTargetCandidate moves it along.
    if (&seen == candidateTarget.Get() && screen->ObjectiveButtonVisible()) return;
    candidateTarget = seen;
    screen->ShowObjectiveButton(AimPoint(seen), "Select Target", GameColors::Instance->robberRed, &Object(), false);
}

void MovieCamera::OnButtonPress() {
    // Before the candidate is dropped, as that clears the reference. If it is gone by now, the old
    // target stays.
    SetTarget(candidateTarget.Get());
    DropCandidate();
}

}
