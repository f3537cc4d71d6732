#pragma once

#include "core/game.h"
#include "traffic/manoeuvre.h"

namespace game {

class CarAIObstacles;
class CarAIPathFind;
class CarController;

/// What the computer's ways of driving share: wheel and pedals of one step, and a way out when the car is stuck.
/// Brakes are drag on the body.
///
/// Speeds are squared, see CarController::CurrentSpeed.
class CarAIDriver : public Component {
public:
    Ref<CarAI> carAI;
    Ref<CarAIObstacles> obstacles;
    Ref<CarAIPathFind> pathFind;
    Ref<CarController> carController;
    float throttle = 1, lookAheadFactor = 0.5f;
    float maxSpeed = 90, cornerSpeed = 30; // km/h

protected:
    static constexpr float Crawling = 6; // km/h
    void OnSetUp() override;
    void OnEnabled() override;
    void OnDisabled() override;

    void BeginStep(Vec3 target); // looks ahead, lets go of the pedals
    void SteerTowards(Vec3 point);
    bool IsBeforeCorner() const; // a sharp one, so near that he must brake
    bool CannotTurnTo(Vec3 point) const;
    void MindTurningCircle();
    virtual bool NeedsManoeuvre();
    virtual std::vector<Vec3> WayAhead() const;
    void LookAround(float barred = 0); // above 0: something unseen is before him, below: behind
    bool GoToAndFro();
    void BackOutWhenBlocked();
    void CountStuck();
    void Drive();
    void MindStanding();
    bool WouldTouch(float metres) const; // a standing vehicle, when he rolls on as far; below 0 backwards
    float Speed(float kilometresPerHour) const;
    void SlideAlongWalls(bool on);
    void GetOffTheRoof();
    void GetOffOthers();

    float steer = 0, accel = 0, footbrake = 0, handbrake = 0, extraDrag = 0;
    float desiredSpeed = 0, currentSpeed = 0, targetDistanceSq = 0;
    float stuckTime = 0;
    bool stuck = false;
    float baseDrag = 0;
    float overturned = 0, blockedBehind = 0, backFor = 0, forwardFor = 0, perched = 0, barredFor = 0; // seconds
    float steerBack = 0;

    // To and fro
    bool hasty = false;                   // drives clumsily, so that somebody can get away from him
    float turningCircle = 6.5f;           // metres, its radius
    std::unique_ptr<Manoeuvre> manoeuvre; // while he looks for it
    std::vector<Leg> legs;
    float legSteer = 0;                // how he steers on them
    float standsFor = 0, lookedAt = 0; // seconds
};

}
