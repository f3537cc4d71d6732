#pragma once

#include "core/game.h"

namespace game {

class CharacterInfo;

class AIAggressive : public Component {
public:
    enum class Objective : int { None = 0, SeekAndDestroy = 1, ProtectArea = 2, FollowTarget = 3, FallBack = 4 };
    Objective realObjective = Objective::None;
    bool alwaysAim = false;
    Ref<CharacterInfo> followTarget;
    void ChangeObjective(Objective objective);
    void SetTemporaryObjective(Objective objective, float seconds);
    void SetToFallback(CharacterInfo& target);
    void ForceMoveAway();
    void HelpOther(CharacterInfo& attacker);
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

/// The mind of a computer character.
class AICharacter : public Component {
public:
    Ref<CharacterInfo> characterInfo;
    Ref<AIAggressive> aiAggressive;
    Ref<AICharacterMovement> aiCharacterMovement;
    Ref<AIPedestrian> aiPedestrian;
    void SetAutoDisposeBody(bool on);
    void SetAlerted(CharacterInfo* source, bool late);
    void MakeAggressive(CharacterInfo* target, int weapon);
    void MakePedestrian();
    void OnRevive();
    void PrepareForHandcuffs(CharacterInfo& player);
    void GetHandcuffed();
    void GetBlinded(float strength, CharacterInfo* source);
    void GetTasered(float damage, CharacterInfo* source);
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
