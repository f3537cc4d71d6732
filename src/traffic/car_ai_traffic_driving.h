#pragma once

#include "core/game.h"
#include "traffic/road_intersection.h"

namespace game {

/// Drives along the lanes, gives way and obeys the lights.
class CarAITrafficDriving : public Component {
public:
    Ref<CarAI> carAI;
    RoadAhead target;
    Ref<RoadCheckpoint> lastTarget; // passed last
    float throttle = 0.5f, lookAheadFactor = 0.5f;
    float maxSpeed = 40, turnSpeed = 30; // km/h
    float pauseDriving = 0;              // seconds

    void SetTarget(RoadCheckpoint *checkpoint);
};

}
