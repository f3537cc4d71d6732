/*
 * Keeps a list of saved camera poses and brings the camera back to them, either by a jump at once
 * or by a flight spread over physics steps. A press of the action button picks the next pose and
 * does one or the other. A flight has two halves, the way and the turn, each with its own flag and
 * its own step method. Both measure against the start and target stored at take-off, and the turn
 * is held back by the way covered. Switching the chosen action ends a flight under way.
 */
#include "admin/movie_camera.h"

#include "core/player_data.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "multiplayer/protocol/social_messages.h"
#include "ui/multiplayer_ui.h"

/// Places that the movie camera comes back to, by jumps or by flights.
namespace game {

namespace {

// At look speed 10 this makes half of the way round a second, so an unsmoothed turn needs at least
// two seconds, however large the angle is.
constexpr float TurnRate = 0.05f;                           // of the way round a second for each unit of look speed
// Without these floors a smoothed flight would begin with speed nought, since nothing is covered
// yet, and would never leave its start.
constexpr float SlowestStart = 0.01f, SlowestStop = 0.001f; // shares of the full speed
constexpr float SamePlace = 0.01f;                          // metres

/// Over which share of the way a flight gains or loses its speed.
float RampFraction(float smoothSpeed) { return (101 - 10 * smoothSpeed) / 100; }

}

void MovieCamera::SaveCameraPose() { savedPoses.push_back({Position(), cameraAngles, cameraInterior}); }

// An index outside the list is ignored without a word, so callers may pass one that has gone
// stale.
void MovieCamera::LoadCameraPose(int index) {
    if (index < 0 || index >= static_cast<int>(savedPoses.size())) return;
    const MovieCameraPose &pose = savedPoses[static_cast<std::size_t>(index)];
    // A pose belongs to the interior it was saved in, with -1 for outdoors. On a mismatch the
    // player is told which way to go, and the camera and the running flight stay as they are.
    if (pose.interior != cameraInterior) {
        for (const char *line : {"Failed to load because the pose interior does not match your current interior!",
                 pose.interior == -1 ? "You will have to exit the interior manually."
                                     : "You will have to enter the interior manually."})
            Tell(&MultiplayerUI::AddChatMessage, 0, ChatColor::Red, line, 0);
        return;
    }
    // A running flight has to end first, or its next step would pull the camera off the pose
    // again.
    EndPoseMove();
    JumpTo(pose.position, pose.rotation);
    // This may be one past the end. CustomActionButtonPressed brings it back to 0 before it is
    // used.
    nextPoseIndex = index + 1;
}

void MovieCamera::DeleteCameraPose(int index) { savedPoses.erase(savedPoses.begin() + index); }

// Swaps the pose with the one before it, so the index must be at least 1: for 0 the second at()
// throws.
void MovieCamera::MoveCameraPose(int index) {
    std::swap(savedPoses.at(static_cast<std::size_t>(index)), savedPoses.at(static_cast<std::size_t>(index - 1)));
}

void MovieCamera::CustomActionButtonPressed() {
    if (!actionTaps.Press()) return;
    // With three poses, loading number 2 leaves 3 here, and the next press begins again at 0. An
    // empty list gives 0 as well, which both actions below refuse.
    if (nextPoseIndex >= static_cast<int>(savedPoses.size())) nextPoseIndex = 0;
    if (CustomAction == CustomActionType::TeleportToCameraPose)
        LoadCameraPose(nextPoseIndex);
    else if (CustomAction == CustomActionType::MoveToCameraPose)
        StartMoveToNextPose();
}

/// Along a straight line, through whatever stands there.
void MovieCamera::StartMoveToNextPose() {
    // With a single pose there would be nowhere to go on to.
    if (savedPoses.size() < 2) return;
    // The caller has already wrapped the index. It moves on at take-off, so a press in mid-flight
    // heads for the following pose from wherever the camera is.
    const MovieCameraPose &pose = savedPoses[static_cast<std::size_t>(nextPoseIndex++)];
    ResetMotion();
    poseTurnProgress = 0;
    poseMoveStartPosition = Position();
    poseMoveStartAngles = cameraAngles;
    poseMoveTargetPosition = pose.position;
    poseMoveTargetAngles = pose.rotation;
    poseMoveDistance = Distance(poseMoveStartPosition, poseMoveTargetPosition);
    poseMoveActive = poseTurnActive = true;
    colRigidbody->SetDetectCollisions(false);
}

// Stops way and turn together and gives back the collisions that StartMoveToNextPose took away.
void MovieCamera::EndPoseMove() {
    poseMoveActive = poseTurnActive = false;
    colRigidbody->SetDetectCollisions(true);
}

bool MovieCamera::StepPoseMove() {
    if (!poseMoveActive) return false;
    if (CustomAction != CustomActionType::MoveToCameraPose) {
        EndPoseMove();
        return false;
    }
    const PlayerData &wishes = *PlayerData::Instance;
    // What is covered is taken from the distance left, not summed up step by step, so it cannot
    // drift.
    const float left = Distance(colRigidbody->Position(), poseMoveTargetPosition), covered = poseMoveDistance - left;
    float speed = wishes.GetMovieCameraMoveSpeed();
    const auto ease = [&](float way, float smoothSpeed, float slowest) {
        // On a way of 20 metres, smooth speed 5 gives a share of 0.51 and a ramp of 10.2 metres;
        // 5.1 metres in, the speed is halved. Start and stop ramps may overlap, and then both
        // factors apply.
        const float ramp = poseMoveDistance * RampFraction(smoothSpeed);
        if (way < ramp) speed *= Clamp(way / ramp, slowest, 1);
    };
    if (wishes.GetMovieCameraMoveStartSmooth())
        ease(covered, wishes.GetMovieCameraMoveStartSmoothSpeed(), SlowestStart);
    if (wishes.GetMovieCameraMoveStopSmooth()) ease(left, wishes.GetMovieCameraMoveStopSmoothSpeed(), SlowestStop);
    colRigidbody->SetVelocity(Normalized(poseMoveTargetPosition - poseMoveStartPosition) * speed);
    // Arrival is judged by the distance from the start, so a step that overshoots the target still
    // ends the flight. A way of no length ends at once.
    if (Distance(colRigidbody->Position(), poseMoveStartPosition) < poseMoveDistance) return true;
    colRigidbody->Object().SetPosition(poseMoveTargetPosition);
    colRigidbody->SetDetectCollisions(true);
    // Only the way is finished here. The turn keeps its own flag and may go on at the target.
    poseMoveActive = false;
    return false;
}

/// The view turns no faster than the player allows, and never ahead of the way covered.
bool MovieCamera::StepPoseTurn() {
    // The assignment is meant: another chosen action also cancels the turn for good.
    if (!poseTurnActive || CustomAction != CustomActionType::MoveToCameraPose) return poseTurnActive = false;
    const PlayerData &wishes = *PlayerData::Instance;
    float turned = wishes.GetMovieCameraLookSpeed() * TurnRate * Time::Step;
    const auto ease = [&](float way, float smoothSpeed, float slowest) {
        const float ramp = RampFraction(smoothSpeed);
        if (way < ramp) turned *= Clamp(way / ramp, slowest, 1);
    };
    const float progress = poseTurnProgress;
    if (wishes.GetMovieCameraLookStartSmooth())
        ease(progress, wishes.GetMovieCameraLookStartSmoothSpeed(), SlowestStart);
    if (wishes.GetMovieCameraLookStopSmooth())
        ease(1 - progress, wishes.GetMovieCameraLookStopSmoothSpeed(), SlowestStop);
    poseTurnProgress += turned;

    // So short a way counts as done, which keeps the division below from a divisor near nought and
    // leaves the turn to its own pace.
    const bool arrived =
        poseMoveDistance <= SamePlace || Distance(Position(), poseMoveStartPosition) >= poseMoveDistance;
    const float poseMoveFraction =
        arrived ? 1 : (poseMoveDistance - Distance(Position(), poseMoveTargetPosition)) / poseMoveDistance;
    // The slower of the two leads: with 0.7 turned but 0.4 of the way covered, the view stands at
    // 0.4.
    const float share = std::min(poseTurnProgress, poseMoveFraction);
    // Blended from the stored start angles by the whole share, not from the present ones, so the
    // share alone decides the view.
    cameraAngles.x = LerpAngle(poseMoveStartAngles.x, poseMoveTargetAngles.x, share);
    cameraAngles.y = LerpAngle(poseMoveStartAngles.y, poseMoveTargetAngles.y, share);
    return poseTurnActive = share < 1;
}

}
