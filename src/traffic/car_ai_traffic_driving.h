#pragma once

#include "traffic/car_ai_driver.h"
#include "traffic/road_intersection.h"

namespace game {

/// Drives along the lanes, gives way and obeys the lights.
class CarAITrafficDriving : public CarAIDriver {
public:
    CarAITrafficDriving() {
        throttle = 0.5f;
        maxSpeed = 40;
    }

    RoadAhead target;
    Ref<RoadCheckpoint> lastTarget; // passed last
    float turnSpeed = 30;           // km/h at full throttle
    float pauseDriving = 0;         // seconds
    float stopDistanceSq = 200;     // nobody creeps on nearer to a closed junction

    void SetTarget(RoadCheckpoint *checkpoint);
    float StandsFor() const { return stuckTime; } // seconds

private:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnStep() override;
    bool NeedsManoeuvre() override;
    std::vector<Vec3> WayAhead() const override;
    void PassOther();
    void Steer();
    void MindObstacles();
    void MindJunction();
    bool RollsOverLine() const;
    void Brake();
    int GetCrossingKind() const;
    RoadCheckpoint *NextTarget() const;

    float steerTarget = 0, steerBlend = 0, lastSteerTime = 0;
    float approachDistanceSq = 0;
    float missedFor = 0;  // seconds
    int crossingKind = 0; // 0: not yet known
    float lastFreeCheck = 0;
    bool intersectionFree = false;
};

}
