#pragma once

#include "core/game.h"
#include "engine/navigation.h"

namespace game {

class CarAIObstacles;

/// A way over the streets for a car that chases or flees, kept in its lanes and off the kerbs.
class CarAIPathFind : public Component {
public:
    Ref<CarAIObstacles> obstacles;
    NavPath path;
    AreaMask areaMask = AllAreas;
    bool hasty = false; // drives up to the corner before turning

    void GetPath(Vec3 goal); // once a step
    Vec3 GetCurrentCheckpoint() const;
    bool IsLastCheckpoint() const { return currentCp >= path.corners.size(); }
    float GetCornerDistance() const; // squared, to a sharp corner; infinite without one
    float GetBendDistance() const;   // metres to where the way has turned as much, be it in several small corners
    float GetCheckpointAngle();      // degrees off the car's heading
    bool CanGoForward();
    bool IsStreetTo(Vec3 place) const; // straight on
    std::vector<Vec3> WayAhead() const;
    bool EndsEarlyWithin(float metres) const; // the way to somebody whom no car can reach
    void FindAvoidance(const SceneObject &obstacle);
    AreaMask GetTargetArea() const { return targetArea; }
    void ForceRepath();
    void KeepToStreets(); // for a while: the way over pavements and yards was too narrow

private:
    void OnSetUp() override;
    void OnDisabled() override;
    void FindPath(Vec3 goal);
    void ReturnToRoad(NavPath &found);
    void WidenCorners();
    void KeepOffVehicles();
    void RoundCorners();
    void ProbeKerbs();
    void Advance();
    void SnapCornerToRoad();
    void PushCorner(Vec3 by);
    void ForgetPush();
    bool IsOpen(Vec3 from, Vec3 to, Vec3 *end = nullptr) const;

    float repathInterval = 1, probeInterval = 0.2f; // seconds
    float repathTimer = 1, probeTimer = 0;
    std::size_t currentCp = 0; // the corner driven to
    float cornerReachDistanceSq = 10;
    bool cornerPushed = false;
    Vec3 unpushedCorner = Zero, pushedCorner = Zero, wayEnd = Zero;
    bool canGoForward = true, endsEarly = false;
    float checkpointAngle = 0;
    float lastForwardCheck = 0, lastAngleCheck = 0, lastAvoidanceTime = 0, keepsToStreetsUntil = 0;
    AreaMask targetArea = 0;
};

}
