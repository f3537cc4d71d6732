#include "characters/ai_character.h"

namespace game {

void AIAggressive::ChangeObjective(Objective)
{
    Unbuilt("AIAggressive::ChangeObjective");
}

void AIAggressive::SetTemporaryObjective(Objective, float)
{
    Unbuilt("AIAggressive::SetTemporaryObjective");
}

void AIAggressive::SetToFallback(CharacterInfo&)
{
    Unbuilt("AIAggressive::SetToFallback");
}

void AIAggressive::ForceMoveAway()
{
    Unbuilt("AIAggressive::ForceMoveAway");
}

void AIAggressive::SetProtectedArea(Vec3, float, bool, Vec3)
{
    Unbuilt("AIAggressive::SetProtectedArea");
}

void AIAggressive::WeaponChanged()
{
    Unbuilt("AIAggressive::WeaponChanged");
}

void AIAggressive::SetHandicap(float)
{
    Unbuilt("AIAggressive::SetHandicap");
}

void AICharacterMovement::ToggleMovement(bool)
{
    Unbuilt("AICharacterMovement::ToggleMovement");
}

void AIPedestrian::IncreaseInteligence(float, float, int)
{
    Unbuilt("AIPedestrian::IncreaseInteligence");
}

void AICharacterMapIcon::SetupIcon(Color)
{
    Unbuilt("AICharacterMapIcon::SetupIcon");
}

void AICharacterMapIcon::DeleteIcon()
{
    Unbuilt("AICharacterMapIcon::DeleteIcon");
}

void AICharacterMapIcon::UpdateIconStatus()
{
    Unbuilt("AICharacterMapIcon::UpdateIconStatus");
}

void AICharacterMapIcon::IconPositionUpdate(bool)
{
    Unbuilt("AICharacterMapIcon::IconPositionUpdate");
}

void AICharacter::SetAutoDisposeBody(bool)
{
    Unbuilt("AICharacter::SetAutoDisposeBody");
}

void AICharacter::SetAlerted(CharacterInfo*, bool)
{
    Unbuilt("AICharacter::SetAlerted");
}

void AICharacter::MakeAggressive(CharacterInfo*, int)
{
    Unbuilt("AICharacter::MakeAggressive");
}

void AICharacter::MakePedestrian()
{
    Unbuilt("AICharacter::MakePedestrian");
}

void AICharacter::OnRevive()
{
    Unbuilt("AICharacter::OnRevive");
}

void AICharacter::PrepareForHandcuffs(CharacterInfo&)
{
    Unbuilt("AICharacter::PrepareForHandcuffs");
}

void AICharacter::GetHandcuffed()
{
    Unbuilt("AICharacter::GetHandcuffed");
}

void PlayerTeammateAI::ForceUpdate()
{
    Unbuilt("PlayerTeammateAI::ForceUpdate");
}

void PlayerTeammateAI::UpdateTeammate()
{
    Unbuilt("PlayerTeammateAI::UpdateTeammate");
}

void PlayerTeammateAI::OnHeistMoneyRewarded()
{
    Unbuilt("PlayerTeammateAI::OnHeistMoneyRewarded");
}

void AIAggressive::HelpOther(CharacterInfo&)
{
    Unbuilt("AIAggressive::HelpOther");
}

void AICharacter::GetBlinded(float, CharacterInfo*)
{
    Unbuilt("AICharacter::GetBlinded");
}

void AICharacter::GetTasered(float, CharacterInfo*)
{
    Unbuilt("AICharacter::GetTasered");
}

}
