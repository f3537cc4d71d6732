/*
 * Drives a car to a single point, step by step. While the point is out of reach DriveOn sets
 * steering, throttle and drag along the found path; within reach, drag and handbrake hold the car.
 * Either way Drive passes the values on at the end of the step. SetTarget belongs before enabling,
 * as the target is otherwise the zero point.
 */
#include "traffic/car_ai_drive_to_checkpoint.h"

#include "traffic/car_ai.h"
#include "traffic/car_ai_obstacles.h"
#include "traffic/car_ai_path_find.h"

namespace game {

namespace {

constexpr float AvoidsWithin = 15; // metres
constexpr float BrakeDrag = 0.7f, ArrivalDrag = 0.3f, StandDrag = 0.8f;
constexpr float ArrivesSoon = 5; // times the squared distance of arrival

}

void CarAIDriveToCheckpoint::SetTarget(Vec3 position, float arriveDistance) {
    targetPosition = position;
    arriveDistanceSq = arriveDistance * arriveDistance;
    targetReached = false;
}

void CarAIDriveToCheckpoint::SetDrivingSettings(float newThrottle, float lookAhead, float speed, float speedAtCorners) {
    throttle = newThrottle;
    lookAheadFactor = lookAhead;
    maxSpeed = speed;
    cornerSpeed = speedAtCorners;
}

void CarAIDriveToCheckpoint::OnEnabled() {
    CarAIDriver::OnEnabled();
    SlideAlongWalls(true);
}

void CarAIDriveToCheckpoint::OnDisabled() {
    CarAIDriver::OnDisabled();
    SlideAlongWalls(false);
}

void CarAIDriveToCheckpoint::OnStep() {
    BeginStep(targetPosition);
    steer = 0;
    if (targetDistanceSq > arriveDistanceSq) {
        DriveOn();
    } else {
        extraDrag = StandDrag;
        handbrake = 1;
        if (!targetReached) {
            // Set before the call: a SetTarget made during it clears the flag again, and setting
            // it afterwards would swallow the next arrival.
            targetReached = true;
            carAI->OnDriveToCheckpointArrive(); // may choose a new target
        }
    }
    Drive();
}

void CarAIDriveToCheckpoint::DriveOn() {
    pathFind->GetPath(targetPosition);
    SteerTowards(pathFind->GetCurrentCheckpoint());
    desiredSpeed = Speed(IsBeforeCorner() ? cornerSpeed : maxSpeed);
    MindTurningCircle();
    if (obstacles->Found() && obstacles->Distance() < AvoidsWithin) pathFind->FindAvoidance(*obstacles->Obstacle());
    if (currentSpeed > desiredSpeed) {
        extraDrag = BrakeDrag;
    } else {
        accel = throttle;
        extraDrag = 0;
    }
    // May replace the steering and throttle chosen above, so it follows them, and CountStuck then
    // judges what is really applied.
    BackOutWhenBlocked();
    // For an arrival distance of 15 m this begins below 1125 squared metres, about 33.5 m away.
    if (targetDistanceSq < ArrivesSoon * arriveDistanceSq) extraDrag += ArrivalDrag;
    CountStuck();
}

}
