#pragma once

#include "engine/event.h"
#include "engine/object.h"

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

namespace engine {

/// The humanoid skeleton's bones by number.
namespace bone {
enum : int {
    Hips = 0,
    LeftUpperLeg = 1,
    RightUpperLeg = 2,
    LeftLowerLeg = 3,
    RightLowerLeg = 4,
    LeftFoot = 5,
    RightFoot = 6,
    Spine = 7,
    Chest = 8,
    Neck = 9,
    Head = 10,
    LeftShoulder = 11,
    RightShoulder = 12,
    LeftUpperArm = 13,
    RightUpperArm = 14,
    LeftLowerArm = 15,
    RightLowerArm = 16,
    LeftHand = 17,
    RightHand = 18,
    LeftToes = 19,
    RightToes = 20,
    LeftEye = 21,
    RightEye = 22,
    Jaw = 23,
    LeftThumb1 = 24, // three joints each: thumb, index, middle, ring, little; then the right hand from 39
    RightThumb1 = 39,
    UpperChest = 54,
    Count = 55
};
}

/// Turns of a limb's two bones that bring its end to a goal. Both bones bend about their own x axis.
struct LimbTurns {
    Quat upper = NoRotation, lower = NoRotation; // in the same space as the points given
};
/// `toJoint` and `toEnd` are the next bone's places, each seen from the bone before. The joint points towards `pole`.
LimbTurns ReachWithLimb(Vec3 root, Vec3 toJoint, Vec3 toEnd, Vec3 goal, Vec3 pole, bool isLeg);

/// Movement over time: local rotations and positions of bones, or of named objects below the animator.
class Clip {
public:
    template <class Value> struct Key {
        float time;
        Value value;
    };
    struct Track {
        int bone = -1;      // of the humanoid, or
        std::string object; // path below the animator's object
        std::vector<Key<Quat>> rotations;
        std::vector<Key<Vec3>> positions; // humanoid: of the hips only, as offsets in metres from the standing pose
        std::vector<Key<Vec3>> scales;
    };

    Clip(std::string name, float length, bool loops = true) : name(std::move(name)), length(length), loops(loops) {}
    std::string name;
    float length; // seconds
    bool loops;
    std::vector<Track> tracks;
    std::vector<std::pair<float, std::string>> messages; // sent to the animator's object when passed

    // Keys of one bone or object are added in the order of their times.
    Clip &Turn(int bone, float time, Vec3 degrees); // rotations are relative to the standing pose
    Clip &Shift(int bone, float time, Vec3 metres);
    Clip &Turn(const std::string &object, float time, Vec3 degrees);
    Clip &Shift(const std::string &object, float time, Vec3 metres);
};

/// States, and the ways between them, that named parameters open. Shared by all animators that play it.
class AnimatorPlan {
public:
    struct Condition {
        enum class Test { On, Off, Equals, NotEquals, Greater, Less, Triggered };
        std::string parameter;
        Test test = Test::On;
        float value = 0;
    };
    struct Way {
        std::string to;
        std::vector<Condition> conditions;
        float fade = 0.15f;    // seconds
        float exitTime = -1;   // share of the clip that must have been played; -1: at once
        bool eachLoop = false; // only in the moment in which a loop passes that share
    };
    struct State {
        std::string name;
        std::shared_ptr<const Clip> clip; // none: holds the pose beneath
        float speed = 1;
        std::string speedParameter; // multiplied in when named
        std::vector<Way> ways;
    };
    struct Layer {
        std::string name;
        std::vector<State> states; // the first is the entry
        std::vector<Way>
            anyState;           // the first that is open counts; nothing happens when it leads to the state that plays
        std::vector<int> bones; // none: all
        bool additive = false;
    };
    std::vector<Layer> layers;
    std::map<std::string, float> parameters; // with their first values

    State &AddState(int layer, std::string name, std::shared_ptr<const Clip> clip, float speed = 1);

    /// Resamples the clips, from any thread: then the first animator that plays the plan need not.
    void Prepare() const;

private:
    friend class Animator;
    mutable std::once_flag asked;
    mutable std::shared_ptr<const void> ready;
};

/// Plays a plan on the skeleton or the objects below. Begins anew when its object is switched off and on; leaves the
/// bones alone while it is off.
class Animator : public Component {
public:
    enum class Goal { LeftFoot, RightFoot, LeftHand, RightHand };
    enum class Hint { LeftKnee, RightKnee, LeftElbow, RightElbow };

    std::shared_ptr<const AnimatorPlan> Plan() const { return plan; }
    void SetPlan(std::shared_ptr<const AnimatorPlan> to);
    float speed = 1;
    std::array<Ref<SceneObject>, bone::Count> bones; // none where absent; empty for animators of objects

    // Parameters
    void Set(const std::string &parameter, bool on) { SetNumber(parameter, on ? 1.0f : 0.0f); }
    void Set(const std::string &parameter, int number) { SetNumber(parameter, static_cast<float>(number)); }
    void Set(const std::string &parameter, float number) { SetNumber(parameter, number); }
    void Trigger(const std::string &parameter);
    void ResetTrigger(const std::string &parameter);
    float Get(const std::string &parameter) const;

    // What plays
    bool IsIn(const std::string &state, int layer = 0) const;
    const std::string &StateName(int layer = 0) const;
    float StateTime(int layer = 0) const; // share of the clip played, counting loops: 2.7 is the third loop at 70 %
    void Play(const std::string &state, int layer = 0, float time = 0);
    void Advance(float seconds); // by hand, also outside the frame

    // Inside OnInverseKinematics, anew each frame
    void SetBoneRotation(int bone, Quat local);
    void SetGoal(Goal goal, Vec3 position, float positionWeight, Quat rotation = NoRotation, float rotationWeight = 0);
    void SetHint(Hint hint, Vec3 position, float weight);

    struct Playing;
    std::unique_ptr<Playing> playing;

    Animator();
    ~Animator() override;

private:
    friend class AnimationWorld;
    void SetNumber(const std::string &parameter, float value);
    void OnSetUp() override;
    void OnEnabled() override;
    void OnDisabled() override;

    std::shared_ptr<const AnimatorPlan> plan;
};

}
