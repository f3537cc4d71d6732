#pragma once

#include "core/game.h"

namespace game {

class AICharacterMapIcon;
class AICharacterMovement;
class AICop;
class AIPedestrian;

enum class ActiveAIType : int { None = 0, Pedestrian = 1, Aggressive = 2 };

/// The mind of a computer character: which behaviour runs, and what stuns, cuffs, kills and revives him.
class AICharacter : public Component {
public:
    Ref<CharacterInfo> characterInfo;

    // Parts; each registers itself when the character is set up
    Ref<AIPedestrian> aiPedestrian;
    Ref<AIAggressive> aiAggressive;
    Ref<AICop> aiCop; // cops have one
    Ref<AICharacterMovement> aiCharacterMovement;

    ActiveAIType activeAI = ActiveAIType::None;
    Event<CharacterInfo *> OnDeathTriggerOnce; // emptied at each death and new life
    bool autoDisposeBody = true;
    float disposeBodyTime = 0; // seconds until a dead body goes, 0: it stays
    RoutineHandle taserRoutine, blindedRoutine, handcuffsRoutine, downRoutine;

    // What he is at
    ActiveAIType GetActiveAI() const { return activeAI; }
    void MakePedestrian();
    void MakeAggressive(CharacterInfo *target, int weapon); // either may be none
    void MakeIdle();
    void SetAlerted(CharacterInfo *source, bool lateAlert); // civilians flee, cops fight
    void SendToLocation(SceneObject &target);
    bool IsCop() const { return static_cast<bool>(aiCop); }
    bool IsPedestrianOnly() const;
    bool IsCopAlerted() const; // chases somebody
    bool IsPedAlerted() const;
    bool CanOpenDoors() const;

    // Stunned and cuffed
    bool IsStunned() const { return taserRoutine.Running() || blindedRoutine.Running() || downRoutine.Running(); }
    void GetTasered(float seconds, CharacterInfo *source);
    void GetBlinded(float seconds, CharacterInfo *source);
    void PrepareForHandcuffs(CharacterInfo &source);
    void GetHandcuffed();

    // Life and death
    void OnRevive();
    void SetAutoDisposeBody(bool on) { autoDisposeBody = on; }
    void SetDisposeBodyTime(float seconds) { disposeBodyTime = seconds; }
    void UnsubscribeOnDeath(); // for who reacts to his death himself

private:
    void OnSetUp() override;
    void OnCreated() override;
    void OnFrame() override;
    void OnContactBegin(const Contact &contact) override;
    void HandleInitialize();
    void HandleStreamIn();
    void HandleStreamOut();
    void HandleTakeDamage(CharacterInfo *attacker);
    void HandleDeath();
    void TellPlayersKill();
    void ResetBehaviours();
    void AfterStunned(CharacterInfo *source);
    Routine Stunned(AdditiveFlag flag, float seconds, Ref<CharacterInfo> source);
    Routine Surrender(Ref<CharacterInfo> source);
    Routine RunOver(Ref<CharacterInfo> driver);
    Routine GetUp(Ref<CharacterInfo> driver);
};

}
