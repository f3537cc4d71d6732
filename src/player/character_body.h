/*
 * Declares the physical side of a character: bone lookup, capsule and rigid body, step sounds and
 * the link from renderers to the seen flag. The parts do not call each other; they meet in
 * CharacterInfo.
 */
#pragma once

#include "core/game.h"

#include <array>

namespace game {

class CharacterInfo;

/// The 55 humanoid bones by number; see `engine::bone`.
class CharacterBoneHierarchy : public Component {
public:
    std::array<Ref<SceneObject>, 55> bones;
    // An index outside 0 to 54 throws, and a negative one does too, as the cast makes it huge. A
    // bone that was never filled in gives null.
    SceneObject *operator[](int bone) const { return bones.at(static_cast<std::size_t>(bone)).Get(); }

private:
    void OnSetUp() override;
};

class CharacterCollider : public Component {
public:
    Ref<CharacterInfo> characterInfo;
    Ref<CapsuleCollider> capsuleCollider;
    Ref<Body> rigidBody;
    // Read from the capsule at set-up, and zero if there is none.
    float defaultColliderCenter = 0, defaultColliderHeight = 0, defaultColliderRadius = 0;

    void Initialize();
    void ToggleCollider(bool on);
    bool IgnoreGravity() const;
    void SetIgnoreGravity(bool ignore);
    bool IgnoreCollisions() const;
    void SetIgnoreCollisions(bool ignore);
    void UpdateColliderShape();

private:
    void OnSetUp() override;
    void OnCreated() override;
};

class CharacterFootsteps : public Component {
public:
    Ref<SoundSource> audioSource;
    ClipPtr jumpSound, landSound;
    std::vector<ClipPtr> footsteps;
    // Cleared by the first call of PlayFootsteps, which also sets both intervals again.
    bool needsSetup = true;
    float runningStepInterval = 0.3f, joggingStepInterval = 0.4f; // seconds
    float lastStepTime = 0;
    // Remembers the jump between calls, so that leaving the ground and landing each sound once.
    bool jumped = false;

    void PlayFootsteps(int movement, bool jumping);

private:
    void OnSetUp() override;
};

/// Stands on an object with a renderer and tells the character whether it is seen.
class CharacterVisiblity : public Component {
public:
    Ref<CharacterInfo> characterInfo;

private:
    void OnSetUp() override;
    void OnSeen() override;
    void OnUnseen() override;
};

}
