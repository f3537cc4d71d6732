#pragma once

#include "core/game.h"

namespace game {

/// Drives to a point over the streets' mesh, off the lanes.
class CarAIDriveToCheckpoint : public Component {
public:
    Ref<CarAI> carAI;

    void SetTarget(Vec3 position, float arriveDistance);
    void SetDrivingSettings(float throttle, float lookAheadFactor, float maxSpeed, float cornerSpeed); // km/h
    bool IsTargetReached() const { return targetReached; }

private:
    bool targetReached = false;
};

}
