#pragma once

#include "core/game.h"

namespace game {

class CharacterInfo;
enum class AdditiveFlag : int;

class AIAggressive : public Component {
public:
    enum class Objective : int { None = 0, SeekAndDestroy = 1, ProtectArea = 2, FollowTarget = 3, FallBack = 4 };
    Objective realObjective = Objective::None;
    bool alwaysAim = false;
    Ref<CharacterInfo> followTarget;
    void ChangeObjective(Objective objective);
    void SetTemporaryObjective(Objective objective, float seconds);
    void SetToFallback(CharacterInfo &target);
    void ForceMoveAway();
    void HelpOther(CharacterInfo &attacker);
    void SetProtectedArea(Vec3 centre, float radius, bool forced, Vec3 lookPoint);
    void WeaponChanged();
    void SetHandicap(float value);
};

class AICharacterMovement : public Component {
public:
    void ToggleMovement(bool on);
};

class AIPedestrian : public Component {
public:
    void IncreaseInteligence(float seconds, float value, int areaMask);
};

class AICharacterMapIcon : public Component {
public:
    int IconId = -1;
    void SetupIcon(Color colour);
    void DeleteIcon();
    void UpdateIconStatus();
    void IconPositionUpdate(bool now);
};

/// The mind of a computer character: what stuns, cuffs and kills him, and which behaviour runs.
class AICharacter : public Component {
public:
    Ref<CharacterInfo> characterInfo;
    Ref<AIAggressive> aiAggressive;
    Ref<AICharacterMovement> aiCharacterMovement;
    Ref<AIPedestrian> aiPedestrian;
    Event<CharacterInfo *> OnDeathTriggerOnce; // emptied at each death and new life
    bool autoDisposeBody = true;
    float disposeBodyTime = 0; // seconds until a dead body goes, 0: it stays
    RoutineHandle taserRoutine, blindedRoutine, handcuffsRoutine;

    void SetAutoDisposeBody(bool on) { autoDisposeBody = on; }
    void SetDisposeBodyTime(float seconds) { disposeBodyTime = seconds; }
    void SetAlerted(CharacterInfo *source, bool late);
    void MakeAggressive(CharacterInfo *target, int weapon);
    void MakePedestrian();
    void MakeIdle();
    void OnRevive();

    bool IsStunned() const { return taserRoutine.Running() || blindedRoutine.Running(); }
    void PrepareForHandcuffs(CharacterInfo &player);
    void GetHandcuffed();
    void GetBlinded(float seconds, CharacterInfo *source);
    void GetTasered(float seconds, CharacterInfo *source);

private:
    void OnSetUp() override;
    void OnCreated() override;
    void OnFrame() override;
    void HandleInitialize();
    void HandleStreamIn();
    void HandleStreamOut();
    void HandleDeath();
    void AfterStunned(CharacterInfo *source);
    Routine Stunned(AdditiveFlag flag, float seconds, Ref<CharacterInfo> source);
    Routine Surrender(Ref<CharacterInfo> source);
};

class PlayerTeammateAI : public Component {
public:
    bool isWanted = false;
    int heistMoney = 0; // whole dollars, his share of the current robbery
    void ForceUpdate();
    void UpdateTeammate();
    void OnHeistMoneyRewarded();
};

class HouseInteriorAI : public Component {};

}
