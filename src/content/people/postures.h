#pragma once

#include "content/people/figure.h"

namespace content {

using MotionPtr = std::shared_ptr<const Clip>;

constexpr Side Both[] = {Side::Left, Side::Right};

/// Where handcuffs hang before the chest and hold the wrists, for a man of 1.82 m: so that everybody sees them. Fingers
/// and thumb point in these directions.
constexpr Vec3 CuffsPlace{0, -0.17f, 0.25f};
inline Vec3 CuffedWrist(Side side) { return {0.064f * Sign(side), side == Side::Left ? 0.0f : 0.008f, 0}; }
inline Vec3 CuffedFingers(Side side) { return {-0.34f * Sign(side), -0.42f, 0.8f}; }
inline Vec3 CuffedThumb(Side side) { return {-0.25f * Sign(side), 0.85f, 0.4f}; }

/// Records the clips of one build, and knows the postures that many of them share.
class Postures {
public:
    // Which bones a clip moves that leaves the others alone
    static std::vector<int> Trunk();
    static std::vector<int> FingerBones();
    static std::vector<int> UpperBody();

protected:
    explicit Postures(Build build)
        : skeleton(Skeleton::Of(build)), woman(build == Build::Female), size(skeleton.height / 1.82f) {}

    MotionPtr Record(
        const char *name, float length, bool loops, const Posing &pose, const std::vector<int> &only = {}) {
        return content::Record(skeleton, name, length, loops, pose, only);
    }

    // On the feet
    void Standing(Figure &f, float t, float liveliness, bool arms = true); // breathes, shifts the weight now and then
    void OnOneLeg(Figure &f, Side side, float t); // the weight on that leg, the other one loose; no arms yet
    void ReadyHands(Figure &f, float breath);     // bare, before the chest
    void HangingArm(Figure &f, Side side, float t);
    void HandOnHip(Figure &f, Side side);
    void HandInPocket(Figure &f, Side side);
    void CuffedArms(Figure &f);
    Vec3 FoldedWrist(const Figure &f, Side side) const;

    // At the head, all seen from there
    void AtHead(Figure &f, Side side, Vec3 wrist, Vec3 fingers, Vec3 thumb, Vec3 elbow);
    void HandsBehindHead(Figure &f, float forward = 0.25f);
    void Speak(Figure &f, float t);

    // On the ground
    void Kneel(Figure &f, float sway);
    void KneelOnOne(Figure &f, Side knee, float lean); // the other foot stands in front
    void Prone(Figure &f, float up);                   // face down, head to the front
    void Supine(Figure &f, float z, float pitch);      // face up, feet to the front

    /// A blow that throws the trunk forward, round and to the left, in degrees; the head stays behind.
    MotionPtr Blow(const char *name, Vec3 trunk, Vec3 head);

    const Skeleton &skeleton;
    const bool woman;
    const float size;
};

// By what they are for. Each clip is the state of the same name in the plan.
std::vector<MotionPtr> MannerClips(Build build); // in the order of `Manner`
std::vector<MotionPtr> TaskClips(Build build);   // in the order of `Task`
std::vector<MotionPtr> SeatClips(Build build);   // in the order of `SeatKind`
std::vector<MotionPtr> SuddenClips(Build build); // played once, when triggered
MotionPtr Startled(Build build);
MotionPtr PanicRun(Build build);
MotionPtr CallForHelp(Build build);
MotionPtr CuffedIdle(Build build);
MotionPtr CuffedWalk(Build build);

}
