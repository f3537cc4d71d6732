/*
 * Carries the view behind a target, on foot and in vehicles. SetFocus has to name the target
 * first; then UpdateCamera, called once a step, picks a direction from travel, hand or a look
 * back, shortens the distance before walls and eases rig and camera there. The late frame puts the
 * rig on its target and hides bodies that fill the view. RidersEye derives from this camera what a
 * rider sees, and TP_Input feeds it look and zoom on foot.
 */
#include "player/third_person_camera.h"

#include "core/layers.h"
#include "core/player_data.h"
#include "engine/graphics.h"
#include "engine/smooth_follow.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "player/character_info.h"
#include "player/fp_button.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "vehicles/car_controller.h"

#include <algorithm>

namespace game {

namespace {

constexpr float HighestCamera = 200;
// Its root is about 3.2, so a slower target does not turn the view by its travel.
constexpr float TravelSquared = 10; // squared speed above which the way of travel counts

}

void ThirdPersonCamera::OnCreated() {
    Instance = this;
    if (CameraTransform) CameraTransform->SetActive(true);
    Object().SetActive(false);
}

void ThirdPersonCamera::OnStart() {
    probeMask = AllLayers & ~Bits(layer::PlayerPosition, layer::VehiclePushCollider, layer::WheelCollider,
                                layer::VehicleColliderFC, layer::Trigger, layer::Water, layer::StreetProps,
                                layer::DestructibleParts, layer::Hedge); // which open before the view
    // People are left out here and so do not push the view closer. The wider probeMask is used to
    // find what is followed.
    collisionMask = probeMask & ~Bits(layer::Character, layer::MpCharCollider, layer::Ragdoll);
    currentDistance = desiredDistance;
}

// Zero makes the next UpdateCamera face along the target afresh.
void ThirdPersonCamera::OnEnabled() { viewDirection = 0; }
// Shows the hidden parts again, since no late frame of this camera will do so while it is off.
void ThirdPersonCamera::OnDisabled() { Hide({}); }

void ThirdPersonCamera::OnLateFrame() {
    if (focusTarget) Object().SetPosition(focusTarget->Position());
    HideNearBodies();
    const PlayerController &player = *PlayerController::Instance;
    constexpr float Person = 0.35f, Vehicle = 0.9f; // half their width
    Camera->followed = Position();
    Camera->followedSize = player.playerState == PlayerState::OnFoot ? Person : Vehicle;
}

/// With his back to a wall the view is pressed into him, and in a crowd people walk through it: then one would see
/// nothing but their coats.
void ThirdPersonCamera::HideNearBodies() {
    constexpr float ArmsLength = 0.75f, Inside = 0.3f; // metres from his middle, and from a passer-by's sides
    const PlayerController &player = *PlayerController::Instance;
    const Vec3 eye = CameraTransform->Position();
    std::vector<Ref<MeshRenderer>> near;
    const auto add = [&](const CharacterInfo &body) {
        // A part that is shadow only but not in `hidden` was made so by somebody else. Taking it
        // in would make Hide show it later against their will.
        for (MeshRenderer *part : body.Object().AllBelow<MeshRenderer>()) // with what he holds
            if (!part->onlyShadow || IsHidden(*part)) near.emplace_back(*part);
    };
    if (player.playerState == PlayerState::OnFoot && focusTarget && player.current3RDCharacter &&
        Distance(eye, focusTarget->Position()) < ArmsLength)
        add(*player.current3RDCharacter->characterInfo);
    for (const Collider *body : Physics::InSphere(eye, Inside, Bits(layer::Character, layer::MpCharCollider)))
        if (const CharacterInfo *somebody = body->Owner().Get<CharacterInfo>()) add(*somebody);
    Hide(std::move(near));
}

bool ThirdPersonCamera::IsHidden(const MeshRenderer &part) const {
    return std::any_of(hidden.begin(), hidden.end(), [&](const Ref<MeshRenderer> &one) { return one == &part; });
}

void ThirdPersonCamera::Hide(std::vector<Ref<MeshRenderer>> parts) {
    // Parts in both lists stay hidden without a change. The test for null skips parts that have
    // been destroyed since they were hidden.
    for (const Ref<MeshRenderer> &part : hidden)
        if (part && std::find(parts.begin(), parts.end(), part) == parts.end()) part->onlyShadow = false;
    for (const Ref<MeshRenderer> &part : parts)
        part->onlyShadow = true;
    hidden = std::move(parts);
}

void ThirdPersonCamera::SetFocus(SceneObject *target, Body *body, float distance, float farthest, float viewHeight,
    bool snap, bool flat, bool everyFrame) {
    focusTarget = target;
    focusBody = body;
    if (SmoothFollow *drawn = Camera->Get<SmoothFollow>()) drawn->carrier = target;
    Object().SetPose(target->Position(), target->Rotation());
    rigAngles = lookAngles = target->Angles();
    baseDistance = desiredDistance = distance;
    maxDistance = farthest + (Setting(BoolSetting::HighGraphics) ? 0 : 1.75f);
    height = viewHeight * (Setting(BoolSetting::HighGraphics) ? 1 : 1.1f);
    // A fixed downward tilt laid over the rig's angles. A height of 2 at a distance of 6 tilts the
    // view by about 18 degrees.
    heightTilt = LookRotation({0, -viewHeight, desiredDistance});
    snapToTarget = snap;
    flatVelocity = flat;
    checkEveryFrame = everyFrame;
    autoZoom = true;
    lookHoldTimer = lookHoldTime;
    SetVerticalLimits(-20, 30);
    // KeepClear runs in each of the next 30 steps, so that a new focus is not judged by an old
    // distance.
    forcedChecks = 30;
}

void ThirdPersonCamera::SetVerticalLimits(float lowest, float highest) {
    minPitch = lowest;
    maxPitch = highest;
}

void ThirdPersonCamera::AdjustDistance(float base, float farthest) {
    baseDistance = base;
    maxDistance = farthest;
}

void ThirdPersonCamera::AdjustMaxLookSpeed(float factor) { maxLookSpeed = baseLookSpeed * factor; }
void ThirdPersonCamera::ResetCameraOrientation() { CameraTransform->SetLocalPose(Zero, NoRotation); }
void ThirdPersonCamera::SetCameraPosition(Vec3 position, Quat rotation) {
    CameraTransform->SetPose(position, rotation);
}
void ThirdPersonCamera::SetRigAngles(Vec3 angles) { rigAngles = lookAngles = angles; }

// Also refreshes focusVelocity, which callers read afterwards. A flat target loses its vertical
// speed, and currentSpeed goes to zero so that the distance does not stretch.
Vec3 ThirdPersonCamera::TravelVelocity() {
    focusVelocity = focusBody ? focusBody->Velocity() : Zero;
    if (flatVelocity) {
        focusVelocity.y = 0;
        currentSpeed = 0;
    }
    return focusVelocity;
}

/// The view follows the way of travel, which a vehicle has none of while it stands: its driver looks ahead before he is
/// under way.
void ThirdPersonCamera::LookAhead() {
    if (!focusTarget || inverseView || lookHoldTimer > 0 || SquaredLength(TravelVelocity()) > TravelSquared) return;
    SetRigAngles({0, YawOf(focusTarget->Rotation()), 0});
}

void ThirdPersonCamera::UpdateCamera() {
    if (!focusTarget) return;
    lookHoldTimer = std::max(lookHoldTimer - Time::Step, 0.0f);
    if (currentSpeed > 1) {
        // Speed stretches the distance: base 6, farthest 10 and a speed of 100 give 6.2. The
        // limits are sorted because the base may be the larger one.
        const float wanted = Clamp(baseDistance + currentSpeed * (maxDistance - baseDistance) / 2000,
            std::min(baseDistance, maxDistance), std::max(baseDistance, maxDistance));
        desiredDistance = Lerp(desiredDistance, wanted, 0.1f);
    } else {
        desiredDistance = baseDistance;
    }
    // The first step after enabling, or after a reset to zero: looks where the target faces
    // instead of where the view last pointed.
    if (viewDirection == 0) {
        viewDirection = 1;
        rigAngles = lookAngles = ToAngles(LookRotation(focusTarget->ForwardAxis()));
        rigTurnSpeed = followSpeed;
    }
    // TravelVelocity is asked last, yet whenever this is true it has run, so focusVelocity below
    // is fresh.
    const bool follows = lookHoldTimer == 0 && !inverseView && SquaredLength(TravelVelocity()) > TravelSquared;
    if (follows) {
        rigAngles = lookAngles = ToAngles(LookRotation(focusVelocity));
        ClampPitch();
        rigTurnSpeed = followSpeed;
    } else if (followed && lookAngles.x < 0) { // a blow has thrown it up at last: the road lies ahead, not the sky
        rigAngles.x = lookAngles.x = 0;
    }
    followed = follows;
    Look();
    // Comes after Look and before the camera is placed, since it reads the new pitch and sets the
    // currentDistance used below.
    KeepClear();
    minCameraHeight = -50;

    Object().SetRotation(Nlerp(Rotation(), FromAngles(rigAngles) * heightTilt, rigTurnSpeed * Time::Step));
    const Vec3 away = Position() - CameraTransform->Position();
    // A camera sitting on the rig has no direction to look in, so its rotation is left alone.
    if (SquaredLength(away) > 1e-8f)
        CameraTransform->SetRotation(
            Nlerp(CameraTransform->Rotation(), LookRotation(away), cameraTurnSpeed * Time::Step));
    Vec3 target = Position() - ForwardAxis() * currentDistance;
    target.y = Clamp(target.y, minCameraHeight, HighestCamera);
    CameraTransform->SetPosition(Lerp(CameraTransform->Position(), target, Time::Step * followSpeed));
    // Snapping places the camera at once, without easing, and holds for a single step.
    if (CameraTransform->Position().y < minCameraHeight || snapToTarget) {
        CameraTransform->SetPosition(target);
        snapToTarget = false;
    }
}

void ThirdPersonCamera::ClampPitch() {
    float pitch = lookAngles.x;
    // Brings angles from the upper half of the circle below zero, so that the limits work: 350
    // becomes -10.
    if (rigAngles.x > 180) {
        rigAngles.x -= 360;
        rigAngles.z = 0;
        pitch = rigAngles.x;
        lookAngles = {pitch, rigAngles.y, 0};
    }
    // With autoZoom the look may pass minPitch as far as autoZoomPitch, while the rig below stops
    // at minPitch. KeepClear turns the surplus into a shorter distance.
    lookAngles.x = Clamp(pitch, autoZoom ? autoZoomPitch : minPitch, maxPitch);
    rigAngles = {Clamp(lookAngles.x, minPitch, maxPitch), lookAngles.y, 0};
}

void ThirdPersonCamera::Look() {
    // One NaN would stay in the angles for good, as each step adds to the last.
    if (std::isnan(lookpadInput.x)) lookpadInput.x = 0;
    if (std::isnan(lookpadInput.y)) lookpadInput.y = 0;
    const bool byHand = glm::dot(lookpadInput, lookpadInput) >= 1e-10f;
    if (inverseView) {
        if (SquaredLength(TravelVelocity()) > TravelSquared)
            rigAngles = lookAngles = ToAngles(LookRotation(-focusVelocity));
        else if (!viewDirectionLocked)
            rigAngles = lookAngles =
                ToAngles(LookRotation(focusTarget->ForwardAxis() * static_cast<float>(viewDirection)));
        rigTurnSpeed = followSpeed;
        // While the target stands, the direction chosen in the first step of a look back is kept
        // until the look ends.
        viewDirectionLocked = true;
    } else if (byHand) {
        lookAngles.y += maxLookSpeed * 2 * lookpadInput.x * Time::Step;
        if (lookAngles.x > maxPitch + 1) lookAngles.x = 0;
        lookAngles.x -= maxLookSpeed * lookpadInput.y * Time::Step;
        ClampPitch();
        // Keeps the way of travel from taking the view back right after the hand has let go.
        lookHoldTimer = lookHoldTime;
        rigTurnSpeed = maxLookSpeed;
    } else if (viewDirectionLocked) {
        viewDirectionLocked = false;
        viewDirection = -viewDirection; // the next slow look back goes the other way
    }
    if (byHand || inverseView)
        lookActiveTimer = 2;
    else if (lookActiveTimer > 0)
        lookActiveTimer -= Time::Step;
}

// Hits on the followed body or on the player's capsule are not obstacles.
bool ThirdPersonCamera::IsOwn(const Hit &hit) const {
    const PlayerController &player = *PlayerController::Instance;
    return (focusBody && hit.collider->GetBody() == focusBody.Get()) ||
           (player.characterController && hit.collider == player.characterController.Get());
}

/// Lies beside its rider or on him: one looks over it.
static bool IsFallenMotorcycle(const Hit &hit) {
    const CarController *vehicle = hit.Object().Get<CarController>();
    return vehicle && vehicle->CarControllerType() == ControllerKind::Motorcycle && vehicle->MotoIsCrashed();
}

/// Metres that the view may go that way. The padding counts square to a wall, or along it one would see the frames of
/// its windows from behind.
float ThirdPersonCamera::FreeWay(Vec3 from, Vec3 way, LayerMask layers) const {
    constexpr float Flattest = 0.2f; // sine of the angle up to which it does
    // A wall a little beyond the wanted place can still claim its padding, so the search goes on
    // that far. With a padding of 0.2 it is one metre.
    const float wanted = Length(way), farthest = wanted + collisionPadding / Flattest;
    const Vec3 direction = Normalized(way);
    // After something that gives way the ray starts again 0.1 metres behind the hit, or it would
    // find the same surface without end.
    for (float passed = 0; passed < farthest; passed += 0.1f) {
        const Hit hit = Physics::Ray(from + direction * passed, direction, farthest - passed, layers);
        if (!hit) break;
        passed += hit.distance;
        if (IsOwn(hit) || IsFallenMotorcycle(hit) || hit.Object().Get<GivesWay>()) continue;
        // With a padding of 0.2 and a hit at 4 metres, a wall met head-on leaves 3.8, one at a
        // sine of 0.5 leaves 3.6, and still flatter ones leave no less than 3.
        const float steep = std::max(-glm::dot(hit.normal, direction), Flattest);
        return Clamp(passed - collisionPadding / steep, 0, wanted);
    }
    return wanted;
}

/// Walls between the view and its focus bring the camera closer.
void ThirdPersonCamera::KeepClear() {
    // Once the forced checks are used up, calls alternate between setting the counter to 1 and
    // checking. In between the last currentDistance stands.
    if (!checkEveryFrame && forcedChecks < 1) {
        forcedChecks = 1; // each second time
        return;
    }
    --forcedChecks;
    const Vec3 focus = Position(), wanted = focus - ForwardAxis() * desiredDistance, back = Normalized(wanted - focus);

    // Never into what is followed, even when something lies on it
    minDistance = lookActiveTimer > 0 ? desiredDistance : 0;
    // Searches from the wanted camera place inwards, so the first own surface met is the outer
    // one. Other things on the way are stepped over.
    for (Vec3 from = wanted; const Hit hit = Physics::Line(from, focus, probeMask, Triggers::Ignore);) {
        if (IsOwn(hit)) {
            minDistance = Distance(hit.point, focus) + collisionPadding;
            break;
        }
        // One centimetre nearer to the focus, past the surface just hit. The loop ends when the
        // focus is reached or passed.
        from = hit.point - back * 0.01f;
        if (SquaredDistance(from, focus) < 1e-4f || glm::dot(focus - from, back) > 0) break;
    }

    const Vec3 way = wanted - focus;
    const float free = FreeWay(focus, way, collisionMask);
    Camera->nearPlane = free < Length(way) ? 0.01f : checkEveryFrame ? 0.1f : 0.2f;
    // A wall leaving 1 metre, with the vehicle's own surface asking for 2.5, gives 2.5. During a
    // look round minDistance starts as desiredDistance, so walls shorten the way then only if an
    // own surface was found.
    currentDistance = std::max(free, std::min(minDistance, desiredDistance));
    if (!autoZoom) return;
    // Falls from 1 at minPitch to 0 at autoZoomPitch. With limits of -20 and, say, -60, a look at
    // -40 gives 0.5.
    autoZoomFactor = lookAngles.x >= minPitch ? 1 : 1 - (lookAngles.x - minPitch) / (autoZoomPitch - minPitch);
    const float shortest = minDistance + (1 - autoZoomFactor * autoZoomShrink);
    // At a factor of 1 the distance stays as it is. Below that it shrinks in proportion, but not
    // past `shortest`, and it does not grow.
    currentDistance = Clamp(
        currentDistance * autoZoomFactor, std::min(shortest, currentDistance), std::max(shortest, currentDistance));
    if (currentDistance < desiredDistance) Camera->nearPlane = 0.01f;
}

// What a rider sees

static const bool afterTheView = (SetHookOrder<RidersEye>(900), true); // which vehicles move in their steps

// With nothing followed, the next GoRound takes its place at once instead of swinging over from an
// old one.
void RidersEye::OnDisabled() { followed = nullptr; }

void RidersEye::OnStep() {
    if (player::Rides()) return GoRound();
    followed = nullptr;
    LookAlong();
}

void RidersEye::OnLateFrame() {
    // On foot the pose is copied again after the step, while in a vehicle the place found by
    // GoRound stands.
    if (!followed) LookAlong();
}

void RidersEye::LookAlong() { Object().SetPose(view->CameraTransform->Position(), view->CameraTransform->Rotation()); }

void RidersEye::GoRound() {
    constexpr float MostTurn = 240, Nearest = 0.3f; // degrees a second, metres
    constexpr float Evades = 0.5f, Returns = 0.1f;  // of the way in a step
    const Vec3 middle = view->Position(), behind = view->CameraTransform->Position() - middle;
    const bool atOnce = followed != view->focusTarget || view->lookActiveTimer > 0; // he looks round himself
    followed = view->focusTarget;
    const float most = atOnce ? 180 : MostTurn * Time::Step;
    // At steps of 0.02 seconds the eye turns by at most 4.8 degrees a step. The 180 used for
    // `atOnce` lets any difference through.
    yaw += Clamp(DeltaAngle(yaw, YawOf(LookRotation(Flat(behind)))), -most, most);
    const float wanted = atOnce ? 0 : view->currentDistance * Length(Flat(view->ForwardAxis()));
    // When the camera eases straight from one side to the other it comes near the middle. With
    // `away` and `wanted` at 6 and the camera only 2 away the eye stays at 6 and goes round.
    away = std::max(Length(Flat(behind)), std::min(away, wanted)); // not across the roof

    const Vec3 place = AngleAxis(yaw, Up) * Forward * away + Up * behind.y;
    const float way = view->FreeWay(middle, place, Bits(layer::Default, layer::Buildings)),
                free = std::min(std::max(way, Nearest) / Length(place), 1.0f);
    // Gives way quickly and comes back slowly: with room 1 and free 0.4 the next steps give 0.7
    // and 0.55, while from 0.4 back to 1 the first step gives 0.46.
    room = Lerp(room, free, atOnce ? 1 : free < room ? Evades : Returns);
    if (free < 1) view->Camera->nearPlane = 0.01f;
    // `room` shortens the whole offset, height included, so the eye stays on the line that FreeWay
    // has tested.
    Object().SetPose(middle + place * room, LookRotation(-place));
}

// On foot

Vec2 TP_Input::LookInput() const { return lookpad ? lookpad->LookInput() : Vec2(0, 0); }

void TP_Input::OnEnabled() {
    if (!cameraLook) return;
    cameraLook->AdjustMaxLookSpeed(static_cast<float>(PlayerData::Instance->GetFPLookSensitivity()) / 100);
    cameraLook->currentSpeed = 0;
    cameraLook->inverseView = false;
    // Starts at the far end of the range and heading inwards, which is why the button shows
    // zoomInSprite.
    zoom = 3;
    zoomDirection = -1;
    if (!zoomButtonImage) return;
    zoomButtonImage->SetEnabled(true);
    zoomButtonImage->sprite = zoomInSprite;
}

void TP_Input::OnStep() {
    cameraLook->lookpadInput = LookInput();
    const bool zooming = zoomButton && zoomButton->IsPressed();
    if (zooming) zoom += Time::Step * zoomSpeed * zoomDirection;
    zoom = Clamp(zoom, 1.5f, 3);
    if (zooming) {
        // A zoom of 2 puts the view 2 metres away and allows up to 4.
        cameraLook->AdjustDistance(zoom, zoom * 2);
    } else if ((zoom >= 3 && zoomDirection > 0) || (zoom <= 1.5f && zoomDirection < 0)) {
        // The direction turns only when the button is up and the zoom is at its end, so holding it
        // stops there and the next press goes back.
        zoomDirection = -zoomDirection;
        if (zoomButtonImage) zoomButtonImage->sprite = zoomDirection < 0 ? zoomInSprite : zoomOutSprite;
    }
    cameraLook->UpdateCamera();
}

// Turns by a share of the remaining angle, lookSpeed times the seconds given, so the turn slows as
// it nears the target.
void CameraFollowTarget::LookAtTarget(float seconds) {
    if (objectToFollow)
        Object().SetRotation(
            Nlerp(Rotation(), LookRotation(objectToFollow->Position() - Position()), lookSpeed * seconds));
}

}
