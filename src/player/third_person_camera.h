#pragma once

#include "core/game.h"
#include "engine/physics.h"

namespace game {

class FP_Button;
class FP_Lookpad;

/// Follows the player's body or vehicle from behind and keeps out of walls.
class ThirdPersonCamera : public Component {
public:
    static inline Ref<ThirdPersonCamera> Instance;

    bool inverseView = false, snapToTarget = false, flatVelocity = false, checkEveryFrame = false;
    Vec2 lookpadInput{0, 0};
    float currentSpeed = 0;
    Ref<engine::Camera> Camera;
    Ref<SceneObject> CameraTransform, focusTarget;
    Ref<Body> focusBody;
    float cameraTurnSpeed = 30, baseLookSpeed = 3.4f, maxLookSpeed = 0, followSpeed = 5, lookHoldTime = 2;
    float minDistance = 0, baseDistance = 0, maxDistance = 0, desiredDistance = 0, currentDistance = 0; // metres
    float height = 1.7f;
    Quat heightTilt = NoRotation;
    float rigTurnSpeed = 0;
    Vec3 rigAngles = Zero, lookAngles = Zero;
    bool autoZoom = true;
    float minPitch = 0, maxPitch = 0, autoZoomPitch = -50, autoZoomShrink = 0.2f, collisionPadding = 0.2f,
          autoZoomFactor = 0;
    float lookHoldTimer = 0, lookActiveTimer = 0;
    Vec3 focusVelocity = Zero;
    bool viewDirectionLocked = false;
    int viewDirection = 0;
    std::uint32_t probeMask = 0, collisionMask = 0;
    float minCameraHeight = -50;
    int forcedChecks = 0;

    void SetFocus(SceneObject *target, Body *body, float distance, float farthest, float viewHeight, bool snap,
        bool flat, bool everyFrame);
    void SetVerticalLimits(float lowest, float highest);
    void AdjustDistance(float base, float farthest);
    void AdjustMaxLookSpeed(float factor);
    void AutoZoom(bool on) { autoZoom = on; }
    void ResetCameraOrientation();
    void SetCameraPosition(Vec3 position, Quat rotation);
    void UpdateCamera();
    void LookAhead(); // for who sets off or turns on the spot
    void SetRigAngles(Vec3 angles);
    float FreeWay(Vec3 from, Vec3 way, LayerMask layers) const;

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnStart() override;
    void OnLateFrame() override;
    void ClampPitch();
    Vec3 TravelVelocity();
    void Look();
    void KeepClear();
    bool IsOwn(const Hit &hit) const;
    void HideNearBodies();
    bool IsHidden(const MeshRenderer &part) const;
    void Hide(std::vector<Ref<MeshRenderer>> parts);
    bool followed = false;                 // the way of travel in the last step
    std::vector<Ref<MeshRenderer>> hidden; // of bodies that the view is inside of
};

/// Solid, but the view passes it: what can be seen of it fades there.
class GivesWay : public Component {};

/// What a rider sees of that view. When it changes sides, as behind a car that backs, he is led round the vehicle, and
/// walls on the way bring him closer.
class RidersEye : public Component {
public:
    Ref<ThirdPersonCamera> view;

private:
    void OnDisabled() override;
    void OnStep() override;
    void OnLateFrame() override;
    void LookAlong();
    void GoRound();
    Ref<SceneObject> followed; // by a rider in the last step
    float yaw = 0, away = 0;   // from there, level; degrees, metres
    float room = 1;            // share of the way that is free
};

/// Look and zoom in the third-person view on foot.
class TP_Input : public Component {
public:
    Ref<FP_Lookpad> lookpad;
    Ref<ThirdPersonCamera> cameraLook;
    Ref<FP_Button> zoomButton;
    Ref<Image> zoomButtonImage;
    SpritePtr zoomInSprite, zoomOutSprite;
    float zoomSpeed = 2, zoom = 3, zoomDirection = -1;

    Vec2 LookInput() const;

private:
    void OnEnabled() override;
    void OnStep() override;
};

/// Turns its object towards another.
class CameraFollowTarget : public Component {
public:
    Ref<SceneObject> objectToFollow;
    float lookSpeed = 10;
    void LookAtTarget(float seconds);
};

}
