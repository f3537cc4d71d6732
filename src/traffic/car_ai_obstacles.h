#pragma once

#include "core/game.h"

namespace game {

/// Looks ahead of a computer-driven car for people and vehicles.
class CarAIObstacles : public Component {
public:
    Ref<CarAI> carAI;

    void SearchObstacles(float lookAheadFactor);     // once a step; it looks in intervals
    bool Found() const { return found && obstacle; } // what was taken away is in nobody's way
    bool IsVehicle() const;
    float Distance() const { return obstacleDistance; }                     // metres
    SceneObject *Obstacle() const { return obstacle.Get(); }                // found last, even when it is gone
    void SetSearchDirection(int direction) { searchDirection = direction; } // 1 ahead, -1 behind
    float Direction() const { return static_cast<float>(searchDirection); }
    void IgnoreTarget(SceneObject *target) { ignoreTarget = target; }

private:
    void OnSetUp() override;
    void OnEnabled() override { searchDirection = 1; }

    bool found = false;
    float obstacleDistance = 0;
    Ref<SceneObject> obstacle, ignoreTarget;
    float searchInterval = 0.4f, searchTimer = 0; // seconds
    int searchDirection = 1;
};

}
