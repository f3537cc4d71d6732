#pragma once

#include "content/people/skeleton.h"

#include <functional>
#include <initializer_list>
#include <memory>
#include <string>

namespace content {

/// A body that is being posed, from which clips are recorded. Places are in the model: metres from the ground between
/// the feet.
class Figure {
public:
    explicit Figure(const Skeleton &skeleton);

    // Trunk and head: angles (pitch, yaw, roll) relative to standing
    void Hips(Vec3 shift, Vec3 angles = Zero);
    void Tilt(Quat hips);                               // instead of angles, for those who lie
    void Bend(Vec3 angles);                             // spread over the back
    void Look(Vec3 angles);                             // spread over neck and head
    void Jaw(float open);                               // 0 to 1
    void Shrug(Side side, float up, float forward = 0); // degrees

    // Arms
    /// Hanging arm: swung forward and out, bent at the elbow, turned about itself (thumb inwards). Degrees; the hand's
    /// angles are its own.
    void Arm(Side side, float forward, float out, float elbow, float twist = 0, Vec3 hand = Zero);
    /// The wrist to a place; fingers and thumb point in these directions. The elbow points along `elbow`, seen from the
    /// chest and given for the right side.
    void Hand(Side side, Vec3 wrist, Vec3 fingers, Vec3 thumb, Vec3 elbow = {0, -1, -0.5f});
    void Fingers(Side side, float curl, float thumb = -1, float index = -1); // 0 stretched to 1 a fist; -1: as the rest

    // Legs
    /// The ankle to a place. The knee points along `knee`, by default where the toes point.
    void Foot(Side side, Vec3 ankle, Vec3 angles = Zero, Vec3 knee = Zero);
    void Ankle(Side side, Vec3 ankle, Quat turn, Vec3 knee);
    /// On the ground, so far from the middle; with `heel` degrees the heel is raised and the ball stays.
    void Stand(Side side, float x, float z, float yaw = 0, float heel = 0);
    void Toes(Side side, float up);

    /// Takes the pose between two others. Hands travel straight, feet step: what rests in both does not move.
    void Between(const Figure &from, const Figure &to, float share);

    Pose At(int bone) const;
    Vec3 In(int bone, Vec3 point) const; // from a bone's axes to the model
    Vec3 Along(int bone, Vec3 direction) const;
    Vec3 HipsShift() const { return shift; }
    Quat Turned(int bone) const; // relative to standing, as clips hold it
    const Skeleton &skeleton;

private:
    void Set(int bone, Quat inModel);

    Vec3 shift = Zero;
    std::array<Quat, bone::Count> turns; // seen from the parent
};

/// Poses the figure for a moment of a clip: seconds from its start, and the same as a share of its length.
using Posing = std::function<void(Figure &, float seconds, float share)>;

/// With `only`, the clip moves nothing but these bones.
std::shared_ptr<const Clip> Record(const Skeleton &skeleton, const std::string &name, float length, bool loops,
    const Posing &pose, const std::vector<int> &only = {});

/// A whole pose, and the share of the clip at which it is reached.
struct KeyPose {
    float at;
    std::function<void(Figure &)> pose;
};
/// Passes through poses in the order of their times, without a halt at any of them.
void PassThrough(Figure &figure, std::initializer_list<KeyPose> poses, float share);

// Movement over time
float Wave(float share, float offset = 0); // -1 to 1, one wave for each whole share
/// A value that passes through points (time, value), softly. Round: the last leads to the first at time 1.
float Through(std::initializer_list<Vec2> points, float time, bool round = false);

}
