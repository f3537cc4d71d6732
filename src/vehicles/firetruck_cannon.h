/*
 * Declares the cannon of a fire truck, turned by its driver or by network messages, and the
 * component that splashes where the water hits.
 */
#pragma once

#include "core/game.h"
#include "engine/physics.h"

namespace game {

class VehicleInfo;

struct FiretruckCannonInfo {
    float time = 0;
    std::int16_t horizontal = 0, vertical = 0;
};

class FiretruckCannon : public Component {
public:
    Ref<VehicleInfo> vehicleInfo;
    Ref<SceneObject> horizontalTransform, verticalTransform;
    float rotateSpeed = 20, verticalOffset = -25;
    /* Degrees of pitch. Aim adds 360 to x, so x must not be above zero, nor y below it. */
    Vec2 verticalClampRange{-25, 15};
    std::vector<Ref<Particles>> fireParticles;
    SpritePtr fireInputSprite;
    bool firing = false;
    /* lastSyncTime is read from this machine's clock but lastMpUpdateReceived from the sender's,
       so the two can't be compared. */
    float mpRotateSpeed = 2, sendInterval = 0.1f, lastSyncTime = 0, lastMpUpdateReceived = 0, targetYaw = 0,
          targetPitch = 0;

    void ForceStop();
    void MpUpdateReceived(float time, float yaw, float pitch, bool fire);

private:
    void OnFrame() override;
    void Aim();
    void Spray(bool on);
};

class WaterHoseCollision : public Component {
public:
    Ref<Particles> waterHose, waterSplash;

private:
    void OnStart() override;
    void OnWaterHits(const Hit &hit);
};

}
