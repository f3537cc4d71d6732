#pragma once

#include "core/game.h"

namespace game {

class CarAIObstacles;

/// A way over the streets for a car that chases or flees, kept in its lanes and off the kerbs.
class CarAIPathFind : public Component {
public:
    Ref<CarAIObstacles> obstacles;

    void GetPath(Vec3 goal); // once a step
    Vec3 GetCurrentCheckpoint() const;
    bool IsLastCheckpoint() const;
    float GetCornerDistance() const; // squared, to a sharp corner; infinite without one
    float GetCheckpointAngle();      // degrees off the car's heading
    bool CanGoForward();
    void FindAvoidance(SceneObject &obstacle);
    std::uint32_t GetTargetArea() const { return targetArea; }
    void ForceRepath();

private:
    std::uint32_t targetArea = 0;
};

}
