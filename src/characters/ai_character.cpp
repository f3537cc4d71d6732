#include "characters/ai_character.h"

#include "characters/actors_manager.h"
#include "characters/ai_aggressive.h"
#include "characters/ai_character_movement.h"
#include "characters/ai_character_revive.h"
#include "characters/ai_pedestrian.h"
#include "core/game_manager.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "player/character_animations.h"
#include "player/character_body.h"
#include "player/character_health.h"
#include "player/character_info.h"

namespace game {

void AICharacter::SetAlerted(CharacterInfo *, bool) { Unbuilt("AICharacter::SetAlerted"); }

void AICharacter::MakeAggressive(CharacterInfo *, int) { Unbuilt("AICharacter::MakeAggressive"); }

void AICharacter::MakePedestrian() { Unbuilt("AICharacter::MakePedestrian"); }

void AICharacter::SendToLocation(SceneObject &) { Unbuilt("AICharacter::SendToLocation"); }

bool AICharacter::IsPedestrianOnly() const { return characterInfo->configType == CharacterConfigType::Civilian; }

bool AICharacter::IsCopAlerted() const {
    Unbuilt("AICharacter::IsCopAlerted");
    return false;
}

bool AICharacter::IsPedAlerted() const { return aiPedestrian && aiPedestrian->IsAlerted(); }

bool AICharacter::CanOpenDoors() const {
    Unbuilt("AICharacter::CanOpenDoors");
    return false;
}

void AICharacter::UnsubscribeOnDeath() { characterInfo->health->OnDeath.Remove(this, &AICharacter::HandleDeath); }

// What happens to a body

void AICharacter::OnSetUp() {
    characterInfo = Get<CharacterInfo>();
    aiAggressive = Get<AIAggressive>();
    aiPedestrian = Get<AIPedestrian>();
    aiCharacterMovement = Get<AICharacterMovement>();
}

void AICharacter::OnCreated() {
    characterInfo->OnCharacterInitialize.Add(this, &AICharacter::HandleInitialize);
    characterInfo->OnCharacterStreamIn.Add(this, &AICharacter::HandleStreamIn);
    characterInfo->OnCharacterStreamOut.Add(this, &AICharacter::HandleStreamOut);
    if (!characterInfo->health) return;
    characterInfo->health->OnDeath.Add(this, &AICharacter::HandleDeath);
    characterInfo->health->OnDeath.Add(this, &AICharacter::TellPlayersKill);
}

void AICharacter::TellPlayersKill() {
    const Ref<CharacterInfo> &killer = characterInfo->health->lastAttacker;
    if (killer && GameManager::Instance && GameManager::Instance->playerCharacterInfo == killer)
        GameManager::Instance->OnPlayerKill();
}

void AICharacter::HandleInitialize() { OnDeathTriggerOnce.Clear(); }

void AICharacter::HandleStreamIn() {
    constexpr float OwnSide = 0.15f, Others = 0.25f; // metres: one's own give way more easily
    if (characterInfo->collider)
        characterInfo->collider->capsuleCollider->SetRadius(characterInfo->SameTeam() ? OwnSide : Others);
}

void AICharacter::HandleStreamOut() {
    disposeBodyTime = 0;
    taserRoutine = blindedRoutine = handcuffsRoutine = {};
}

void AICharacter::OnFrame() {
    if (disposeBodyTime <= 0) return;
    disposeBodyTime -= Time::Delta();
    if (disposeBodyTime > 0) return;
    disposeBodyTime = 0;
    Tell(&ActorsManager::StreamOutActor, *this, true);
}

void AICharacter::HandleDeath() {
    constexpr float BodyStays = 15; // seconds
    characterInfo->TriggerDeath();
    if (autoDisposeBody) disposeBodyTime = BodyStays;
    const Event<CharacterInfo *> told = std::exchange(OnDeathTriggerOnce, {});
    told(characterInfo.Get());
    if (characterInfo->InVehicle() && Object().IsActive()) characterInfo->RemoveVehicle();
}

void AICharacter::OnRevive() {
    SetEnabled(true);
    characterInfo->TriggerRevive();
    characterInfo->health->SetHealth(100);
}

void AICharacter::MakeIdle() { characterInfo->animations->ChangeMovement(MovementState::Idle); }

void AICharacter::GetTasered(float seconds, CharacterInfo *source) {
    taserRoutine.Stop();
    characterInfo->animations->ChangeMovement(MovementState::Idle);
    Start(taserRoutine, Stunned(AdditiveFlag::Tasered, seconds, source));
}

void AICharacter::GetBlinded(float seconds, CharacterInfo *source) {
    blindedRoutine.Stop();
    characterInfo->animations->ChangeMovement(MovementState::Idle);
    Start(blindedRoutine, Stunned(AdditiveFlag::Blinded, seconds, source));
}

Routine AICharacter::Stunned(AdditiveFlag flag, float seconds, Ref<CharacterInfo> source) {
    characterInfo->animations->SetAdditive(flag, true);
    co_await Seconds(seconds);
    characterInfo->animations->SetAdditive(flag, false);
    (flag == AdditiveFlag::Tasered ? taserRoutine : blindedRoutine) = {};
    AfterStunned(source.Get());
}

void AICharacter::PrepareForHandcuffs(CharacterInfo &player) {
    handcuffsRoutine.Stop();
    characterInfo->animations->ChangeMovement(MovementState::Idle);
    characterInfo->animations->PlayOtherAnimation(OtherAnimation::Surrender3);
    Start(handcuffsRoutine, Surrender(player));
}

/// Holds his hands up for a while. Who is not cuffed by then goes on.
Routine AICharacter::Surrender(Ref<CharacterInfo> source) {
    constexpr float Patience = 10; // seconds
    for (float left = Patience; left > 0; left -= Time::Delta())
        co_await NextFrame();
    handcuffsRoutine = {};
    characterInfo->animations->PlayOtherAnimation(OtherAnimation::None);
    AfterStunned(source.Get());
}

void AICharacter::GetHandcuffed() {
    handcuffsRoutine.Stop();
    MakeIdle();
    characterInfo->animations->SetHandcuffs();
}

void AICharacter::AfterStunned(CharacterInfo *source) {
    if (characterInfo->IsAlive() && aiPedestrian) SetAlerted(source, true);
}

}
