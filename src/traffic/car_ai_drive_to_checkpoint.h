#pragma once

#include "traffic/car_ai_driver.h"

namespace game {

/// Drives to a point over the streets' mesh, off the lanes.
class CarAIDriveToCheckpoint : public CarAIDriver {
public:
    void SetTarget(Vec3 position, float arriveDistance);
    void SetDrivingSettings(float newThrottle, float lookAhead, float speed, float speedAtCorners); // km/h

private:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnStep() override;
    void DriveOn();

    Vec3 targetPosition = Zero;
    float arriveDistanceSq = 15;
    bool targetReached = false;
};

}
