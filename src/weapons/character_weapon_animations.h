/*
 * Holds the data of weapon poses and animations, and declares the component that plays them. An
 * animation is a list of timed steps, and a step names objects of the character by id, with the
 * position, rotation and visibility meant for them. CharacterWeapons hangs the weapon under the
 * character and has the hierarchy collected before it turns the weapon active. CharacterWeaponInfo
 * then starts animations by name and asks from frame to frame whether they still play.
 */
#pragma once

#include "core/game.h"

#include <array>

namespace game {

class CharacterAnimations;
class CharacterWeaponInfo;
class CharacterWeapons;
class IKController;

struct CharacterWeaponObjectProperties {
    int objectId = 0; // in the character's hierarchy
    Vec3 position = Zero, rotation = Zero;
    bool visible = true;
};

struct CharacterWeaponAnimationStep {
    std::vector<CharacterWeaponObjectProperties> objectProperties;
    std::vector<std::function<void()>> onFinishEvents;
    float time = 0;
    int localSpaceBone = -1;
    float progress = 0;
};

struct CharacterWeaponAnimation {
    std::string name;
    std::vector<CharacterWeaponAnimationStep> steps;
    float transitionTime = 0;
    int layer = 0, relative = 0;
    float progress = 0;
};

/// Moves a held weapon and its grips through poses and animations of its own.
class CharacterWeaponAnimations : public Component {
public:
    Ref<CharacterWeaponInfo> weaponInfo;
    std::vector<Ref<SceneObject>> characterHierarchy; // every transform of the character, root first, depth first
    Ref<SceneObject> rightHandIKH, leftHandIKH, rightElbowIKH, leftElbowIKH;
    std::array<CharacterWeaponAnimation, 11> weaponPoses;
    std::vector<CharacterWeaponAnimation> otherAnimations;
    std::vector<CharacterWeaponObjectProperties> relativeBase; // where things stand without relative animations
    RoutineHandle driverRoutine;
    struct Playing; // one animation on its way through its steps
    std::vector<std::shared_ptr<Playing>> layerRoutines;
    bool basePoseDirty = false, snapNextPose = false, instantPlay = false;
    float transitionOverride = -1;

    // Called once the weapon and its elbow handles hang under the character, because the ids in
    // the steps refer to this hierarchy.
    void FillCharacterHierarchy();
    // The counterpart to the parenting in CharacterWeapons::SetWeapon, called when a weapon leaves
    // the hands.
    void RecoverIKHandles();
    void UpdateWeaponPose();
    void LoadWeaponPose(int pose, bool snap);
    void PlayAnimation(CharacterWeaponAnimation *animation, float transitionTime, int startStep, int endStep);
    void PlayAnimation(CharacterWeaponAnimation *animation, int startStep, int endStep);
    // The result can be null, so callers test it before they wait on the animation.
    CharacterWeaponAnimation *FindAnimation(const std::string &name);
    void StopAnimations();
    bool Plays(const CharacterWeaponAnimation &animation) const; // false as well when another took its place
    // Comes before the pose change it is meant for: CharacterWeaponInfo::LoadShells sets 0.4
    // seconds and then calls UpdateWeaponPose.
    void OverrideTransitionTime(float seconds) { transitionOverride = seconds; }
    // CharacterWeapons::SetWeapon sets this while the weapon is still inactive.
    void InstantLoad() { instantPlay = true; }
    CharacterAnimations *characterAnimations() const;
    CharacterWeapons *characterWeapons() const;
    IKController *ikController() const;

private:
    void OnEnabled() override;
    void OnDisabled() override;
    Routine Drive();
    bool Pass(float seconds);
    const CharacterWeaponObjectProperties &BaseOf(int objectId);
    void EnterStep(Playing &playing);
    bool Advance(Playing &playing, float seconds);
    void Apply(const CharacterWeaponObjectProperties &from, const CharacterWeaponObjectProperties &to, float f,
        int bone, const CharacterWeaponObjectProperties *base);
    CharacterWeaponObjectProperties Record(int objectId, int bone) const;
    SceneObject *ObjectAt(int id) const;
};

}
