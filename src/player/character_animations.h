/*
 * Declares the state of a character's body and the calls that change it. Movement, the one other
 * animation, the task and the additive flags are kept side by side, so a character can, for
 * example, jog and aim at once. Outside code mostly asks through the small getters, and the
 * collider reads the pose and the crouching bit back whenever OnAnimationChange is raised. The
 * state fields are public: code that writes one directly has to call UpdateAnimatorParameters
 * afterwards, as the uncuffing code does.
 */
#pragma once

#include "core/game.h"

namespace game {

class CharacterHandcuffsV2;
class CharacterInfo;
class RagdollController;

enum class MovementState : int { Idle = 0, Walking = 1, Jogging = 2, Running = 3 };
enum class AdditiveFlag : int { Crouching = 0, Aiming = 1, Blinded = 2, Tasered = 3 }; // bit numbers
// Turns a bit number into its bit: Tasered is 3, so its mask is 1 << 3 = 8.
constexpr int Mask(AdditiveFlag flag) { return 1 << static_cast<int>(flag); }
enum class OtherAnimation : int {
    None = 0,
    WeaponAimOff,
    Surrender1,
    Surrender2,
    Surrender3,
    Surrender4,
    Hide,
    Dance1,
    Dance2,
    Dance3,
    Dance4,
    Dance5,
    Dance6,
    Dance7,
    Dance8,
    Singing,
    Talking1,
    Talking2,
    Talking3,
    PhoneTalking,
    Sit1,
    Sit2,
    Sit3,
    Sit4,
    Lay1,
    Lay2,
    Lay3,
    Sleep,
    Ragdoll
};
// The values count up from None = 0, so an entry put in the middle shifts all the later ones. This
// stops the build when the count before Ragdoll changes, but not when two entries swap places.
static_assert(static_cast<int>(OtherAnimation::Ragdoll) == 28);

/// Work with the hands, while standing.
enum class CharacterTask : int { None, Planting, Drilling, Hacking, FillingBag, CrackingSafe, Reviving, Cuffing };

enum class AnimObjType : int { Microphone = 0, Smartphone = 1 };

/// A prop that characters hold; pooled.
class CharacterAnimObj : public Component {
public:
    AnimObjType objType = AnimObjType::Microphone;
    SkeletonType configType = SkeletonType::Male;
};

/// What a character's body does. Every change is pushed to the animator.
class CharacterAnimations : public Component {
public:
    Ref<CharacterInfo> characterInfo;
    Ref<Animator> animator;
    Ref<RagdollController> ragdollController;
    Event<> OnAnimationChange; // after every push
    int meshQualityLevel = 0;
    MovementState currentMovement = MovementState::Idle, lastMovement = MovementState::Idle;
    // Flags combine here: crouching and aiming together give 1 | 2 = 3.
    int additiveMask = 0;
    OtherAnimation currentOtherAnimation = OtherAnimation::None;
    CharacterTask currentTask = CharacterTask::None;
    int weaponHands = 0;
    Ref<CharacterHandcuffsV2> activeHandcuffs;
    Ref<CharacterAnimObj> animObj;
    Vec3 ragdollForce = Zero;

    void Initialize();
    void ChangeMovement(MovementState state);
    // The last movement changes only when this is called, so a caller can still compare old with
    // new until then.
    void UpdateLastMovement() { lastMovement = currentMovement; }
    MovementState CurrentMovement() const { return currentMovement; }
    MovementState LastMovement() const { return lastMovement; }
    void SetAdditive(AdditiveFlag flag, bool on);
    bool HasAdditive(AdditiveFlag flag) const { return (additiveMask & Mask(flag)) != 0; }
    int CurrentAdditive() const { return additiveMask; }
    void PlayOtherAnimation(OtherAnimation animation);
    OtherAnimation CurrentOtherAnimation() const { return currentOtherAnimation; }
    void SetTask(CharacterTask task);
    void SetWeaponHands(int hands);
    void CopyStates(const CharacterAnimations &other);
    void UpdateAnimatorParameters();

    void TriggerHit();
    void TriggerFire();
    void TriggerJump();
    void TriggerStartled();
    void TriggerDeath(Vec3 force);
    void PlayRagdollAnimation(Vec3 force);
    void TriggerRevive();
    void PreStartRagdoll();
    void ClearRagdoll();

    void SetHandcuffs();
    void RemoveHandcuffs();
    // The reference is the whole test; there is no separate flag to keep in step with it.
    bool IsHandcuffed() const { return static_cast<bool>(activeHandcuffs); }
    void UpdateCharacterAnimObj();
    void RemoveCharacterAnimObj();
    // Takes the distance squared, so 10 units away is passed as 100.
    void SkinnedMeshQuality(float squaredDistance);

private:
    void OnSetUp() override;
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnStreamIn();
    void UpdateRagdollState();
    Routine FallAtEndOfFrame();
    void BorrowRagdoll();
    void StartRagdoll();
    void EndRagdoll();
};

}
