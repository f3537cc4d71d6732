/*
 * Decides which behaviour drives a computer character and what interrupts it. activeAI holds the
 * choice: the Make methods reset the behaviours and set it, OnFrame runs the matching part, and
 * events from health and streaming cut in. The routine handles double as state, because IsStunned
 * asks whether they run and OnFrame holds the behaviours back meanwhile. OnSetUp has to run before
 * OnCreated, which subscribes to the characterInfo fetched there.
 */
#include "characters/ai_character.h"

#include "characters/actors_manager.h"
#include "characters/ai_aggressive.h"
#include "characters/ai_character_movement.h"
#include "characters/ai_cop.h"
#include "characters/ai_pedestrian.h"
#include "characters/custom_agent.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "player/character_animations.h"
#include "player/character_body.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/the_player.h"
#include "weapons/character_weapons.h"

namespace game {

namespace {

constexpr int ServiceWeapon = 1;

}

void AICharacter::OnSetUp() { characterInfo = Get<CharacterInfo>(); }

void AICharacter::OnCreated() {
    characterInfo->OnCharacterInitialize.Add(this, &AICharacter::HandleInitialize);
    characterInfo->OnCharacterStreamIn.Add(this, &AICharacter::HandleStreamIn);
    characterInfo->OnCharacterStreamOut.Add(this, &AICharacter::HandleStreamOut);
    if (!characterInfo->health) return;
    characterInfo->health->OnTakeDamage.Add(this, &AICharacter::HandleTakeDamage);
    characterInfo->health->OnDeath.Add(this, &AICharacter::HandleDeath);
    // Subscribed apart from HandleDeath, so that UnsubscribeOnDeath leaves the player's kill
    // counted.
    characterInfo->health->OnDeath.Add(this, &AICharacter::TellPlayersKill);
}

void AICharacter::TellPlayersKill() {
    const Ref<CharacterInfo> &killer = characterInfo->health->lastAttacker;
    if (killer && GameManager::Instance->playerCharacterInfo == killer) GameManager::Instance->OnPlayerKill();
}

void AICharacter::HandleInitialize() {
    ResetBehaviours();
    OnDeathTriggerOnce.Clear();
    activeAI = ActiveAIType::None;
}

void AICharacter::HandleStreamIn() {
    constexpr float OwnSide = 0.15f, Others = 0.25f; // metres: one's own give way more easily
    if (characterInfo->collider)
        characterInfo->collider->capsuleCollider->SetRadius(characterInfo->SameTeam() ? OwnSide : Others);

    // What stunned him or threw him down when he left is over
    if (!IsEnabled() || !characterInfo->IsAlive()) return;
    CharacterAnimations &body = *characterInfo->animations;
    for (AdditiveFlag stun : {AdditiveFlag::Tasered, AdditiveFlag::Blinded})
        if (body.HasAdditive(stun)) body.SetAdditive(stun, false);
    if (body.CurrentOtherAnimation() == OtherAnimation::Ragdoll) body.PlayOtherAnimation(OtherAnimation::None);
    if (aiCharacterMovement && !aiCharacterMovement->agent->IsAvailable()) aiCharacterMovement->ToggleMovement(true);
}

void AICharacter::HandleStreamOut() {
    disposeBodyTime = 0;
    // Emptied handles make IsStunned false again; the flags and the ragdoll left on the body wait
    // for HandleStreamIn.
    taserRoutine = blindedRoutine = handcuffsRoutine = downRoutine = {};
}

void AICharacter::OnFrame() {
    // Counted ahead of the check for the living, since it is the dead who wait here. The 15
    // seconds from HandleDeath take about 750 frames of 0.02; 0 means no countdown.
    if (disposeBodyTime > 0) {
        disposeBodyTime -= Time::Delta();
        if (disposeBodyTime <= 0) {
            disposeBodyTime = 0;
            Tell(&ActorsManager::StreamOutActor, *this, true);
            return;
        }
    }
    if (IsStunned() || !characterInfo->IsAlive()) return;
    if (activeAI == ActiveAIType::Aggressive) {
        aiAggressive->UpdateAggressiveAI();
    } else if (activeAI == ActiveAIType::Pedestrian) {
        aiPedestrian->UpdatePedestrian();
        if (aiCop && aiCop->UpdateOffDutyCop()) SetAlerted(player::Himself(), true);
    }
}

// What he is at

void AICharacter::ResetBehaviours() {
    if (aiPedestrian) aiPedestrian->ResetSettings();
    if (aiAggressive) aiAggressive->ResetSettings();
}

void AICharacter::MakePedestrian() {
    if (!aiPedestrian) return;
    ResetBehaviours();
    activeAI = ActiveAIType::Pedestrian;
    aiPedestrian->SetMoving(true);
}

// Does nothing for who is aggressive already: a second call neither adds its target nor changes
// his weapon. The reset comes before AddTarget, so that it can't touch the new target.
void AICharacter::MakeAggressive(CharacterInfo *target, int weapon) {
    constexpr float DrawsLater = 0.5f; // seconds
    if (!aiAggressive || activeAI == ActiveAIType::Aggressive || !characterInfo->IsAlive()) return;
    ResetBehaviours();
    if (target) aiAggressive->AddTarget(*target);
    if (weapon != 0) {
        if (aiAggressive->LateAlert(false)) {
            aiAggressive->LateAlert(true, weapon);
            aiAggressive->SetHandicap(DrawsLater);
        } else if (characterInfo->weapons) {
            characterInfo->weapons->SetWeapon(weapon, false);
        }
    }
    activeAI = ActiveAIType::Aggressive;
}

void AICharacter::MakeIdle() {
    ResetBehaviours();
    activeAI = ActiveAIType::None;
    // DoMovement skips who has no behaviour, so it is this change that halts him: Idle has a pace
    // of 0, for which HandleMovementChange stops the agent and takes his speed.
    characterInfo->animations->ChangeMovement(MovementState::Idle);
}

// Works only on living pedestrians who are not stunned. A civilian stays a pedestrian, and
// lateAlert goes unused for him.
void AICharacter::SetAlerted(CharacterInfo *source, bool lateAlert) {
    if (IsStunned() || activeAI != ActiveAIType::Pedestrian || !characterInfo->IsAlive() || !source) return;
    if (IsPedestrianOnly()) {
        aiPedestrian->SetAlerted(&source->Object());
    } else if (aiCop && aiAggressive) {
        // Told first, because MakeAggressive asks LateAlert how to hand out the weapon.
        aiAggressive->LateAlert(lateAlert);
        MakeAggressive(source, ServiceWeapon);
    }
}

void AICharacter::SendToLocation(SceneObject &target) {
    aiPedestrian->ResetSettings();
    aiPedestrian->SetMoving(true);
    aiPedestrian->SetObjective(target);
    activeAI = ActiveAIType::Pedestrian;
}

bool AICharacter::IsPedestrianOnly() const { return characterInfo->configType == CharacterConfigType::Civilian; }

bool AICharacter::IsCopAlerted() const {
    return aiCop && activeAI == ActiveAIType::Aggressive && characterInfo->IsAlive() && aiAggressive &&
           !aiAggressive->LateAlert(false);
}

bool AICharacter::IsPedAlerted() const { return aiPedestrian && aiPedestrian->IsAlerted(); }

bool AICharacter::CanOpenDoors() const {
    return activeAI == ActiveAIType::Aggressive ||
           (activeAI == ActiveAIType::Pedestrian && aiPedestrian->IncreasedInteligence());
}

// Blows, death and revival

void AICharacter::HandleTakeDamage(CharacterInfo *attacker) {
    constexpr float GuardsAround = 20; // metres
    if (!aiAggressive || !characterInfo->IsAlive()) return;
    if (activeAI == ActiveAIType::Aggressive) {
        aiAggressive->GetHit(attacker, false);
        return;
    }
    if (activeAI == ActiveAIType::Pedestrian) characterInfo->animations->ChangeMovement(MovementState::Idle);
    aiAggressive->GetHit(attacker, true);
    // activeAI is read after GetHit, so a behaviour begun there is left alone. Only an idle
    // HeistActorAggresive takes up the fight here.
    if (activeAI != ActiveAIType::None || characterInfo->configType != CharacterConfigType::HeistActorAggresive) return;
    MakeAggressive(attacker, ServiceWeapon);
    aiAggressive->SetProtectedArea(Position(), GuardsAround, false);
}

void AICharacter::HandleDeath() {
    constexpr float BodyStays = 15; // seconds
    characterInfo->TriggerDeath();
    if (aiCharacterMovement) aiCharacterMovement->ToggleMovement(false);
    if (activeAI == ActiveAIType::Pedestrian) aiPedestrian->ResetSettings();
    if (autoDisposeBody) disposeBodyTime = BodyStays;
    // Emptied before the call, so a listener that subscribes anew while being told is neither
    // called in this round nor wiped after it.
    const Event<CharacterInfo *> told = std::exchange(OnDeathTriggerOnce, {});
    told(characterInfo.Get());
    if (characterInfo->InVehicle() && Object().IsActive()) characterInfo->RemoveVehicle();
}

// Whoever calls this takes over what HandleDeath did: TriggerDeath, halting the movement, the
// countdown for the body and OnDeathTriggerOnce.
void AICharacter::UnsubscribeOnDeath() { characterInfo->health->OnDeath.Remove(this, &AICharacter::HandleDeath); }

void AICharacter::OnRevive() {
    SetEnabled(true);
    characterInfo->TriggerRevive();
    if (aiCharacterMovement) aiCharacterMovement->ToggleMovement(true);
    characterInfo->health->SetHealth(100);
    // downRoutine counts as stunned, so OnFrame holds his behaviour back until GetUp is through.
    Start(downRoutine, GetUp(nullptr));
}

// Stunned and cuffed

void AICharacter::GetTasered(float seconds, CharacterInfo *source) {
    // A new hit starts the time afresh. Tasered for 5 seconds and again 3 seconds later, he is
    // free at 8; without the stop the first routine would clear the flag at 5.
    taserRoutine.Stop();
    characterInfo->animations->ChangeMovement(MovementState::Idle);
    Start(taserRoutine, Stunned(AdditiveFlag::Tasered, seconds, source));
}

void AICharacter::GetBlinded(float seconds, CharacterInfo *source) {
    blindedRoutine.Stop();
    characterInfo->animations->ChangeMovement(MovementState::Idle);
    Start(blindedRoutine, Stunned(AdditiveFlag::Blinded, seconds, source));
}

// Taser and blinding have a handle each and may overlap; IsStunned holds until the later one ends.
// The handle is emptied before AfterStunned, since SetAlerted turns away who is still stunned.
Routine AICharacter::Stunned(AdditiveFlag flag, float seconds, Ref<CharacterInfo> source) {
    characterInfo->animations->SetAdditive(flag, true);
    co_await Seconds(seconds);
    characterInfo->animations->SetAdditive(flag, false);
    (flag == AdditiveFlag::Tasered ? taserRoutine : blindedRoutine) = {};
    AfterStunned(source.Get());
}

void AICharacter::PrepareForHandcuffs(CharacterInfo &source) {
    handcuffsRoutine.Stop();
    characterInfo->animations->ChangeMovement(MovementState::Idle);
    characterInfo->animations->PlayOtherAnimation(OtherAnimation::Surrender3);
    // handcuffsRoutine does not count as stunned, so UpdatePedestrian goes on while he surrenders
    // and has to be told that he stands.
    if (activeAI == ActiveAIType::Pedestrian) aiPedestrian->SetMoving(false);
    Start(handcuffsRoutine, Surrender(source));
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
    // Left running, Surrender would play OtherAnimation::None over the cuffs once its 10 seconds
    // are up.
    handcuffsRoutine.Stop();
    MakeIdle();
    characterInfo->animations->SetHandcuffs();
}

// Gives a pedestrian something to do again, since the stun left him idle: a civilian with a source
// is alerted, one without walks on, and so do teammates. A cop of the other side turns on the
// source only if the player is with the robbers. Who was aggressive is left out, as OnFrame
// resumes him by itself.
void AICharacter::AfterStunned(CharacterInfo *source) {
    if (!characterInfo->IsAlive() || activeAI != ActiveAIType::Pedestrian) return;
    if (IsPedestrianOnly() && source)
        aiPedestrian->ForceAlerted(&source->Object());
    else if (IsPedestrianOnly())
        aiPedestrian->SetMoving(true);
    else if (characterInfo->SameTeam())
        aiPedestrian->SetMoving(true);
    else if (aiCop && player::Team() == Team::Robbers)
        SetAlerted(source, true);
}

}
