/*
 * Moves weapon parts and character bones through stepped animations, with at most one animation
 * per layer. PlayAnimation puts a Playing record into its layer's slot and restarts a single
 * driver routine, which calls Pass each frame; Pass calls Advance for each layer, and Advance
 * blends the objects and fires the finish events. Objects are named by their index in
 * characterHierarchy, so that list must be filled before anything can move. Absolute animations
 * blend from the current pose, relative ones add offsets to a remembered base pose.
 */
#include "weapons/character_weapon_animations.h"

#include "engine/time.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/ik_controller.h"
#include "weapons/character_weapon_info.h"
#include "weapons/character_weapons.h"

namespace game {

namespace {

constexpr float PoseTransition = 0.25f;
constexpr float AtOnce = 1e6f; // seconds that finish any step

}

/// One animation on its way through its steps. The first step played takes the transition time.
struct CharacterWeaponAnimations::Playing {
    // Points into the owner's data, so a list of animations must not be resized while one of them
    // plays.
    CharacterWeaponAnimation *animation;
    float transition;
    // Both first and last are played.
    int first, last, step;
    float stepTime = 0, share = 0;
    bool entered = false, advancing = false;
    std::vector<CharacterWeaponObjectProperties> startPose{}; // its own: other layers move other things meanwhile
};

// The next pose then starts at its step 0 without a transition.
void CharacterWeaponAnimations::OnEnabled() { snapNextPose = true; }
void CharacterWeaponAnimations::OnDisabled() { StopAnimations(); }

CharacterAnimations *CharacterWeaponAnimations::characterAnimations() const {
    return weaponInfo->characterInfo->animations.Get();
}
CharacterWeapons *CharacterWeaponAnimations::characterWeapons() const {
    return weaponInfo->characterInfo->weapons.Get();
}
IKController *CharacterWeaponAnimations::ikController() const { return weaponInfo->characterInfo->ikController.Get(); }

void CharacterWeaponAnimations::FillCharacterHierarchy() {
    // Ids are positions in this list, so it is built once; objects added later get no id.
    if (!characterHierarchy.empty()) return;
    characterAnimations()->RemoveCharacterAnimObj(); // takes no place in the numbering
    weaponInfo->characterInfo->Object().Visit([this](SceneObject &object) { characterHierarchy.emplace_back(object); });
}

void CharacterWeaponAnimations::RecoverIKHandles() {
    for (const Ref<SceneObject> &handle : {rightHandIKH, leftHandIKH, rightElbowIKH, leftElbowIKH})
        if (handle) handle->SetParent(&Object());
}

// Poses

void CharacterWeaponAnimations::UpdateWeaponPose() {
    if (characterWeapons()->FixedWeaponPose()) return;
    const CharacterAnimations &body = *characterAnimations();
    const bool aims =
        body.HasAdditive(AdditiveFlag::Aiming) && body.CurrentOtherAnimation() != OtherAnimation::WeaponAimOff;
    const bool crouches = body.HasAdditive(AdditiveFlag::Crouching);
    // Aiming adds 1 to an even-handed base: walking while crouched and aiming gives 9 + 1 = 10.
    // Running has no aiming pose, as 7 is already the crouched idle one. Crouching makes no
    // difference to jogging or running.
    int pose = 0;
    switch (body.CurrentMovement()) {
    case MovementState::Idle:
        pose = crouches ? 7 : 0;
        break;
    case MovementState::Walking:
        pose = crouches ? 9 : 2;
        break;
    case MovementState::Jogging:
        pose = 4;
        break;
    case MovementState::Running:
        pose = 6;
        break;
    }
    LoadWeaponPose(pose + (aims && pose != 6 ? 1 : 0), false);
}

void CharacterWeaponAnimations::LoadWeaponPose(int pose, bool snap) {
    if (snap) snapNextPose = true;
    // A missing pose throws here, so the list needs entries 0 to 10 for all the states above.
    CharacterWeaponAnimation &animation = weaponPoses.at(static_cast<std::size_t>(pose));
    // A snap goes through step 0 at once and then step 1 in its own time. Otherwise step 1 alone
    // is blended in from the current pose.
    if (std::exchange(snapNextPose, false))
        PlayAnimation(&animation, 0, 0, 1);
    else
        PlayAnimation(&animation, PoseTransition, 1, 1);
}

CharacterWeaponAnimation *CharacterWeaponAnimations::FindAnimation(const std::string &name) {
    // The result points into otherAnimations and is lost if that list grows.
    for (CharacterWeaponAnimation &animation : otherAnimations)
        if (animation.name == name) return &animation;
    return nullptr;
}

// Playing

void CharacterWeaponAnimations::PlayAnimation(CharacterWeaponAnimation *animation, int startStep, int endStep) {
    if (animation) PlayAnimation(animation, animation->transitionTime, startStep, endStep);
}

void CharacterWeaponAnimations::PlayAnimation(
    CharacterWeaponAnimation *animation, float transitionTime, int startStep, int endStep) {
    if (!animation) return;
    // The new driver serves all layers, so the others carry on from their records.
    driverRoutine.Stop();
    const auto slot = static_cast<std::size_t>(animation->layer);
    if (layerRoutines.size() <= slot) layerRoutines.resize(slot + 1);
    // An override counts for one call only; -1 means none is set.
    if (transitionOverride >= 0) transitionTime = std::exchange(transitionOverride, -1.0f);
    // An endStep of -1 stands for the final step.
    const int last = endStep == -1 ? static_cast<int>(animation->steps.size()) - 1 : endStep;
    layerRoutines[slot] = std::make_shared<Playing>(Playing{animation, transitionTime, startStep, last, startStep});
    animation->progress = 0;
    for (int i = startStep; i <= last && i < static_cast<int>(animation->steps.size()); ++i)
        animation->steps[static_cast<std::size_t>(i)].progress = 0;

    if (IsActiveAndEnabled() && !instantPlay) {
        Start(driverRoutine, Drive());
    } else {
        instantPlay = false;
        // One pass may not be enough: a first step with a transition only gets its length in the
        // first pass and finishes in the second.
        while (Pass(AtOnce)) {
        }
    }
}

void CharacterWeaponAnimations::StopAnimations() {
    // Finish events are not fired, and the objects stay where they are.
    driverRoutine.Stop();
    for (std::shared_ptr<Playing> &playing : layerRoutines)
        playing = nullptr;
}

bool CharacterWeaponAnimations::Plays(const CharacterWeaponAnimation &animation) const {
    return std::any_of(layerRoutines.begin(), layerRoutines.end(),
        [&](const std::shared_ptr<Playing> &playing) { return playing && playing->animation == &animation; });
}

Routine CharacterWeaponAnimations::Drive() {
    // An event can start this routine while its own layer is still inside Advance. Pass skips that
    // layer, so without this check the driver could end too early and leave it standing.
    const auto waits = [this] {
        return std::any_of(layerRoutines.begin(), layerRoutines.end(),
            [](const std::shared_ptr<Playing> &playing) { return playing && playing->advancing; });
    };
    while (Pass(Time::Delta()) || waits())
        co_await NextFrame();
}

/// Moves every layer on; false when none runs any more.
bool CharacterWeaponAnimations::Pass(float seconds) {
    bool running = false;
    // Counts by index because an event may enlarge the list, which would break iterators.
    for (std::size_t i = 0; i < layerRoutines.size(); ++i) {
        // This copy keeps the record alive if an event replaces it in the slot.
        const std::shared_ptr<Playing> playing = layerRoutines[i];
        if (!playing || playing->advancing) continue; // one that waits for an event of its own must not go on
        playing->advancing = true;
        const bool goesOn = Advance(*playing, seconds);
        playing->advancing = false;
        if (goesOn)
            running = true;
        else if (layerRoutines[i] == playing)
            layerRoutines[i] = nullptr; // an event may have started another here
        running = running || (layerRoutines[i] && layerRoutines[i] != playing);
    }
    return running;
}

void CharacterWeaponAnimations::EnterStep(Playing &playing) {
    const CharacterWeaponAnimationStep &step = playing.animation->steps[static_cast<std::size_t>(playing.step)];
    const bool relative = playing.animation->relative == 1;
    // The base is recorded afresh only after an absolute animation has moved something. Otherwise
    // the offsets of a relative one still under way would be taken for the resting pose.
    if (relative && std::exchange(basePoseDirty, false)) relativeBase.clear();
    playing.startPose.clear();
    for (const CharacterWeaponObjectProperties &target : step.objectProperties)
        playing.startPose.push_back(
            relative ? CharacterWeaponObjectProperties{target.objectId, Zero, Zero, BaseOf(target.objectId).visible}
                     : Record(target.objectId, step.localSpaceBone));
    // Step times are points on a timeline: 0.2 followed by 0.5 gives 0.3 seconds. The first step
    // keeps 0 here and takes the transition instead.
    if (playing.step > playing.first)
        playing.stepTime = step.time - playing.animation->steps[static_cast<std::size_t>(playing.step) - 1].time;
    playing.entered = true;
}

const CharacterWeaponObjectProperties &CharacterWeaponAnimations::BaseOf(int objectId) {
    const auto known = std::find_if(relativeBase.begin(), relativeBase.end(),
        [&](const CharacterWeaponObjectProperties &base) { return base.objectId == objectId; });
    // The reference is good only until the next call adds an entry.
    return known != relativeBase.end() ? *known : relativeBase.emplace_back(Record(objectId, -1));
}

bool CharacterWeaponAnimations::Advance(Playing &playing, float seconds) {
    std::vector<CharacterWeaponAnimationStep> &steps = playing.animation->steps;
    while (playing.step >= 0 && playing.step <= playing.last && playing.step < static_cast<int>(steps.size())) {
        CharacterWeaponAnimationStep &step = steps[static_cast<std::size_t>(playing.step)];
        if (!playing.entered) EnterStep(playing);
        if (playing.stepTime != 0)
            playing.share += seconds / playing.stepTime;
        else if (playing.transition > 0)
            playing.stepTime = std::exchange(playing.transition, 0.0f);
        else
            playing.share = 1;

        const bool relative = playing.animation->relative == 1;
        for (std::size_t j = 0; j < step.objectProperties.size(); ++j) {
            // Relative steps start from the offsets of the step before, matched by position, so
            // neighbouring steps must list the same objects in the same order.
            const CharacterWeaponObjectProperties &from =
                relative && playing.step > 0 ? steps[static_cast<std::size_t>(playing.step) - 1].objectProperties.at(j)
                                             : playing.startPose[j];
            Apply(from, step.objectProperties[j], playing.share, step.localSpaceBone,
                relative ? &BaseOf(from.objectId) : nullptr);
        }
        if (!relative) basePoseDirty = true;
        step.progress = Clamp01(playing.share);
        float sum = 0;
        for (int i = playing.first; i <= playing.last; ++i)
            sum += steps[static_cast<std::size_t>(i)].progress;
        // The average over the played steps: one finished and one half done give 0.75.
        playing.animation->progress = sum / static_cast<float>(playing.last - playing.first + 1);
        if (playing.share < 1) return true;

        // Runs over a copy, as an event may change the step's own list.
        for (const std::function<void()> &event : std::vector(step.onFinishEvents))
            event();
        // A share of 1.2 leaves 0.2 for the next step. The cap at 1 lets the huge AtOnce time
        // finish each following step just once.
        playing.share = std::min(playing.share - 1, 1.0f);
        ++playing.step;
        // The next start pose is recorded after the events, so it includes what they moved.
        playing.entered = false;
        seconds = 0; // this frame's time is spent; what was left over went into the share
    }
    return false;
}

SceneObject *CharacterWeaponAnimations::ObjectAt(int id) const {
    // Gives null for -1, which callers use to mean the object's own parent space.
    return id >= 0 && id < static_cast<int>(characterHierarchy.size())
               ? characterHierarchy[static_cast<std::size_t>(id)].Get()
               : nullptr;
}

CharacterWeaponObjectProperties CharacterWeaponAnimations::Record(int objectId, int bone) const {
    const SceneObject *object = ObjectAt(objectId);
    if (!object) return {objectId, Zero, Zero, true};
    const SceneObject *space = ObjectAt(bone);
    if (!space) return {objectId, object->LocalPosition(), object->LocalAngles(), object->IsActive()};
    // Expresses the pose as seen from the bone; Apply does the reverse, so the object follows the
    // bone while it moves.
    const Quat into = Inverse(space->Rotation());
    return {objectId, into * (object->Position() - space->Position()), ToAngles(into * object->Rotation()),
        object->IsActive()};
}

void CharacterWeaponAnimations::Apply(const CharacterWeaponObjectProperties &from,
    const CharacterWeaponObjectProperties &to, float f, int bone, const CharacterWeaponObjectProperties *base) {
    SceneObject *object = ObjectAt(from.objectId);
    if (!object) return;
    const Vec3 position = Lerp(from.position, to.position, f);
    if (base) {
        const Quat standing = FromAngles(base->rotation);
        // The position offset is subtracted: a base of 0.10 and an offset of 0.03 give 0.07.
        // Rotation offsets turn about the resting axes, since the base stands on the left.
        object->SetLocalPose(base->position - position,
            Slerp(standing * FromAngles(from.rotation), standing * FromAngles(to.rotation), f));
    } else {
        const Quat rotation = Slerp(FromAngles(from.rotation), FromAngles(to.rotation), f);
        if (const SceneObject *space = ObjectAt(bone))
            object->SetPose(space->Position() + space->Rotation() * position, space->Rotation() * rotation);
        else
            object->SetLocalPose(position, rotation);
    }
    // Visibility cannot be blended, so it changes only when the step is complete.
    const bool visible = f < 1 ? from.visible : to.visible;
    if (object->IsActive() != visible) object->SetActive(visible);
}

}
