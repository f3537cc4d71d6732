/*
 * Holds what a character is doing (movement, additive flags, one other animation, a task, the hold
 * of the weapon) and passes it to the animator. The setters change a member and then call
 * UpdateAnimatorParameters, which sends everything anew and also brings the object in the hand and
 * the ragdoll into line. Falling is thus a state like the others: setting it borrows a ragdoll
 * from the pool, leaving it gives the body back to the animator. Hits, shots and jumps are mere
 * triggers and leave no state behind.
 */
#include "player/character_animations.h"

#include "appearance/generated_character_assets.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/animation.h"
#include "engine/graphics.h"
#include "engine/random.h"
#include "player/character_body.h"
#include "player/character_handcuffs.h"
#include "player/character_info.h"
#include "player/ragdoll.h"
#include "weapons/character_weapon_animations.h"
#include "weapons/character_weapon_info.h"
#include "weapons/character_weapons.h"
#include "world/pool_manager.h"

namespace game {

namespace {

constexpr float RagdollSeconds = 20;

}

// Must run before OnCreated, which does nothing without the info found here. The animator may be
// missing; the states are then kept all the same.
void CharacterAnimations::OnSetUp() {
    characterInfo = Get<CharacterInfo>();
    if (characterInfo) characterInfo->animations = this;
    animator = Object().GetBelow<Animator>();
}

void CharacterAnimations::OnCreated() {
    if (!characterInfo) return;
    characterInfo->OnCharacterStreamIn.Add(this, &CharacterAnimations::OnStreamIn);
    characterInfo->OnCharacterStreamOut.Add(this, &CharacterAnimations::ClearRagdoll);
}

// The members hold the whole state, so sending them again is enough to bring the animator up to
// date. It also begins a fall that was put off while hidden.
void CharacterAnimations::OnEnabled() { UpdateAnimatorParameters(); }

/// Who is hidden before his fall has begun falls when he is seen again.
void CharacterAnimations::OnDisabled() {
    // The borrowed ragdoll goes back, but the wanted animation stays Ragdoll, so the update on
    // enabling starts the fall again.
    if (ragdollController && !ragdollController->ragdollActive) ragdollController->StopRagdoll();
}

void CharacterAnimations::OnStreamIn() {
    // The first pose after streaming in shows at once.
    if (characterInfo->weapons && characterInfo->weapons->currentWeapon)
        characterInfo->weapons->currentWeapon->weaponAnimations->InstantLoad();
    UpdateAnimatorParameters();
}

// Only sets members; the animator learns of them at the next UpdateAnimatorParameters.
void CharacterAnimations::Initialize() {
    weaponHands = 0;
    currentMovement = MovementState::Idle;
    lastMovement = MovementState::Jogging;
    additiveMask = 0;
    currentOtherAnimation = OtherAnimation::None;
    ClearRagdoll();
    RemoveHandcuffs();
}

void CharacterAnimations::ChangeMovement(MovementState state) {
    // Also runs when the state stays the same, and then both members are equal.
    lastMovement = currentMovement;
    currentMovement = state;
    UpdateAnimatorParameters();
}

void CharacterAnimations::SetAdditive(AdditiveFlag flag, bool on) {
    additiveMask = on ? additiveMask | Mask(flag) : additiveMask & ~Mask(flag);
    UpdateAnimatorParameters();
}

void CharacterAnimations::PlayOtherAnimation(OtherAnimation animation) {
    // These three leave the weapon alone: a falling body keeps it in its hand, see StartRagdoll.
    // For the others it is put away before the animation starts.
    const bool needsHands = animation != OtherAnimation::None && animation != OtherAnimation::WeaponAimOff &&
                            animation != OtherAnimation::Ragdoll;
    if (needsHands && characterInfo->weapons) characterInfo->weapons->SetWeapon(0, false);
    currentOtherAnimation = animation;
    UpdateAnimatorParameters();
}

void CharacterAnimations::SetTask(CharacterTask task) {
    currentTask = task;
    UpdateAnimatorParameters();
}

void CharacterAnimations::SetWeaponHands(int hands) {
    weaponHands = hands;
    UpdateAnimatorParameters();
}

// The hold of the weapon, ragdoll and handcuffs are not copied. If the other one is falling, the
// update makes this one fall too, with a ragdoll of its own.
void CharacterAnimations::CopyStates(const CharacterAnimations &other) {
    lastMovement = other.lastMovement;
    currentMovement = other.currentMovement;
    additiveMask = other.additiveMask;
    currentOtherAnimation = other.currentOtherAnimation;
    currentTask = other.currentTask;
    UpdateAnimatorParameters();
}

void CharacterAnimations::UpdateAnimatorParameters() {
    if (animator) {
        if (characterInfo && characterInfo->generatedData && !characterInfo->generatedData->data.empty())
            animator->Set("Gender", characterInfo->generatedData->data.front());
        animator->Set("Idle", currentMovement == MovementState::Idle);
        animator->Set("Walking", currentMovement == MovementState::Walking);
        animator->Set("Jogging", currentMovement == MovementState::Jogging);
        animator->Set("Running", currentMovement == MovementState::Running);
        animator->Set("Crouching", HasAdditive(AdditiveFlag::Crouching));
        animator->Set("Blinded", HasAdditive(AdditiveFlag::Blinded));
        animator->Set("Tasered", HasAdditive(AdditiveFlag::Tasered));
        // Not an animation of its own: it only holds back the aiming. The flag stays set, so the
        // aim returns as soon as this state ends.
        const bool aimOff = currentOtherAnimation == OtherAnimation::WeaponAimOff;
        animator->Set("Aiming", HasAdditive(AdditiveFlag::Aiming) && !aimOff);
        animator->Set("OtherAnimation", aimOff ? 0 : static_cast<int>(currentOtherAnimation));
        // A task shows only while standing still. It is remembered, so it goes on after a walk.
        animator->Set("Task", currentMovement == MovementState::Idle ? static_cast<int>(currentTask) : 0);
        UpdateCharacterAnimObj();
        // Has to come after "OtherAnimation" is set above, because for a fall it puts that back to
        // 0.
        UpdateRagdollState();
        animator->Set("Weapon", weaponHands);
    }
    OnAnimationChange();
}

void CharacterAnimations::TriggerHit() {
    if (!animator) return;
    // Set before the trigger, so that the number is there when the animator picks one of the two
    // hits.
    animator->Set("HitNo", Random::Shared().Inclusive(1, 2));
    animator->Trigger("Hit");
}

void CharacterAnimations::TriggerFire() {
    if (animator) animator->Trigger("Fire");
}

void CharacterAnimations::TriggerJump() {
    if (animator) animator->Trigger("Jump");
}

void CharacterAnimations::TriggerStartled() {
    if (animator) animator->Trigger("Startled");
}

// Ragdoll

void CharacterAnimations::TriggerDeath(Vec3 force) { PlayRagdollAnimation(force); }

void CharacterAnimations::PlayRagdollAnimation(Vec3 force) {
    // Kept until the fall begins at the end of the frame; a later push in the same frame replaces
    // it.
    ragdollForce = force;
    currentOtherAnimation = OtherAnimation::Ragdoll;
    UpdateAnimatorParameters();
}

void CharacterAnimations::TriggerRevive() {
    lastMovement = currentMovement;
    currentMovement = MovementState::Idle;
    // Sends the idle state while the ragdoll still lies there; only the next update, without
    // Ragdoll, puts it away.
    UpdateAnimatorParameters();
    currentOtherAnimation = OtherAnimation::None;
    UpdateAnimatorParameters(); // ends the ragdoll
}

// Compares what is wanted, currentOtherAnimation, with what is there, the borrowed ragdoll, and
// acts only where they differ. The many updates during a fall therefore do not start it again.
void CharacterAnimations::UpdateRagdollState() {
    if (!ragdollController) return;
    if (currentOtherAnimation != OtherAnimation::Ragdoll) {
        if (ragdollController->ragdoll) EndRagdoll();
        return;
    }
    animator->Set("OtherAnimation", 0);
    // A hidden body does not fall yet; OnEnabled comes back here.
    if (!ragdollController->ragdoll && IsActiveAndEnabled()) Start(FallAtEndOfFrame());
}

void CharacterAnimations::BorrowRagdoll() {
    ragdollController->ragdoll = PoolManager::Instance->GetFreeRagdoll(*characterInfo);
}

/// Borrows at once, so that another push in the same frame does not borrow again.
Routine CharacterAnimations::FallAtEndOfFrame() {
    BorrowRagdoll();
    // Things may change during the wait, for example by a revival, so both the ragdoll and the
    // wanted animation are looked at again afterwards.
    co_await EndOfFrame();
    if (!ragdollController->ragdoll) co_return; // put away in the same frame
    if (currentOtherAnimation == OtherAnimation::Ragdoll)
        StartRagdoll();
    else
        EndRagdoll();
}

// Falls at once instead of at the end of the frame, with the force stored at that moment. It does
// not set the Ragdoll state: unless that is set as well, the next update ends the fall.
void CharacterAnimations::PreStartRagdoll() {
    if (!ragdollController || ragdollController->ragdoll) return;
    BorrowRagdoll();
    StartRagdoll();
}

void CharacterAnimations::StartRagdoll() {
    // First the weapon is fixed, so that it goes along with the falling hand.
    if (characterInfo->weapons) characterInfo->weapons->FixWeaponInHand();
    ragdollController->StartRagdoll(ragdollForce, RagdollSeconds);
    // Used up, so that the next fall does not begin with an old push.
    ragdollForce = Zero;
}

// The ragdoll has to be given up before the object is switched: enabling runs
// UpdateAnimatorParameters again, which would otherwise come back here.
void CharacterAnimations::EndRagdoll() {
    if (characterInfo->weapons) characterInfo->weapons->RemoveWeaponFromHand();
    ragdollController->StopRagdoll();
    if (characterInfo->weapons) characterInfo->weapons->ResumeWeaponChange();
    // Off and on again: the animator starts afresh.
    Object().SetActive(!Object().IsActive());
    // Two flips leave the object as it was, so a hidden one ends up hidden again.
    Object().SetActive(!Object().IsActive());
}

// Unlike EndRagdoll, leaves the weapon and the animator alone.
void CharacterAnimations::ClearRagdoll() {
    if (ragdollController) ragdollController->StopRagdoll();
}

// What hands hold

void CharacterAnimations::SetHandcuffs() {
    if (IsHandcuffed()) return;
    // Online, whatever else was being played ends first, such as a phone call with the phone in
    // the hand.
    if (Online()) {
        currentOtherAnimation = OtherAnimation::None;
        UpdateAnimatorParameters();
    }
    if (characterInfo->weapons) characterInfo->weapons->SetWeapon(0, false);
    activeHandcuffs = PoolManager::Instance->GetFreeHandcuffs(characterInfo->skeletonType);
    activeHandcuffs->Setup(*characterInfo);
}

void CharacterAnimations::RemoveHandcuffs() {
    // The member is emptied before the handcuffs are given back, so a second call finds nothing to
    // dispose of.
    if (activeHandcuffs) std::exchange(activeHandcuffs, nullptr)->Dispose();
}

void CharacterAnimations::UpdateCharacterAnimObj() {
    // Gives back the old object at each update and borrows a new one if still needed, so a change
    // from phone to microphone never leaves both.
    RemoveCharacterAnimObj();
    const bool sings = currentOtherAnimation == OtherAnimation::Singing;
    if ((!sings && currentOtherAnimation != OtherAnimation::PhoneTalking) || !characterInfo->boneHierarchy) return;
    SceneObject *hand = (*characterInfo->boneHierarchy)[bone::LeftHand];
    animObj = PoolManager::Instance->GetFreeCharacterAnimObj(
        sings ? AnimObjType::Microphone : AnimObjType::Smartphone, characterInfo->skeletonType);
    // Without a hand the borrowed object stays in animObj, and the next update gives it back.
    if (!animObj || !hand) return;
    animObj->Object().SetParent(hand, false); // the template's place is an offset from the hand
    animObj->Object().SetActive(true);
}

void CharacterAnimations::RemoveCharacterAnimObj() {
    if (animObj) PoolManager::Instance->DisposeCharacterAnimObj(*animObj);
    animObj = nullptr;
}

/// Distant bodies are bent by fewer bones.
void CharacterAnimations::SkinnedMeshQuality(float squaredDistance) {
    // Tripling the square brings the limits closer: four bones last up to about 17 units with high
    // graphics and 10 without, two bones up to about 32 and 18.
    if (!PlayerData::Instance->GetBoolSetting(BoolSetting::HighGraphics)) squaredDistance *= 3;
    const int level = squaredDistance < 300 ? 4 : squaredDistance < 1000 ? 2 : 1;
    // The renderers are touched only when the level changes, however often the distance is
    // reported.
    if (level == meshQualityLevel) return;
    meshQualityLevel = level;
    for (const Ref<SkinnedRenderer> &renderer : characterInfo->renderers)
        if (renderer) renderer->bonesPerVertex = level;
}

}
