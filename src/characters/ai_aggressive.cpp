#include "characters/ai_aggressive.h"

namespace game {

int AggressiveTargetList::Count() const {
    Unbuilt("AggressiveTargetList::Count");
    return static_cast<int>(characters.size());
}

CharacterInfo *AggressiveTargetList::Get(int) const {
    Unbuilt("AggressiveTargetList::Get");
    return nullptr;
}

void AggressiveTargetList::Add(CharacterInfo &) { Unbuilt("AggressiveTargetList::Add"); }

void AIAggressive::UpdateAggressiveAI() { Unbuilt("AIAggressive::UpdateAggressiveAI"); }

void AIAggressive::ResetSettings() { Unbuilt("AIAggressive::ResetSettings"); }

void AIAggressive::AddTarget(CharacterInfo &) { Unbuilt("AIAggressive::AddTarget"); }

AggressiveObjective AIAggressive::realObjective() const {
    Unbuilt("AIAggressive::realObjective");
    return objective;
}

void AIAggressive::ChangeObjective(AggressiveObjective) { Unbuilt("AIAggressive::ChangeObjective"); }

void AIAggressive::SetTemporaryObjective(AggressiveObjective, float) { Unbuilt("AIAggressive::SetTemporaryObjective"); }

void AIAggressive::SetProtectedArea(Vec3, float, bool, ProtectReason) { Unbuilt("AIAggressive::SetProtectedArea"); }

void AIAggressive::SetProtectedArea(Vec3, float, bool, Vec3) { Unbuilt("AIAggressive::SetProtectedArea"); }

void AIAggressive::SetTargetToFollow(CharacterInfo *) { Unbuilt("AIAggressive::SetTargetToFollow"); }

void AIAggressive::SetShootingDistance(float) { Unbuilt("AIAggressive::SetShootingDistance"); }

void AIAggressive::SetToFallback(CharacterInfo &) { Unbuilt("AIAggressive::SetToFallback"); }

void AIAggressive::ForceMoveAway() { Unbuilt("AIAggressive::ForceMoveAway"); }

void AIAggressive::SetLookTowards(Vec3) { Unbuilt("AIAggressive::SetLookTowards"); }

void AIAggressive::HelpOther(CharacterInfo *) { Unbuilt("AIAggressive::HelpOther"); }

void AIAggressive::GetHit(CharacterInfo *, bool) { Unbuilt("AIAggressive::GetHit"); }

void AIAggressive::SetHandicap(float) { Unbuilt("AIAggressive::SetHandicap"); }

bool AIAggressive::LateAlert(bool, int) {
    Unbuilt("AIAggressive::LateAlert");
    return false;
}

void AIAggressive::WeaponChanged() { Unbuilt("AIAggressive::WeaponChanged"); }

bool AIAggressive::UnstreamInVehicle() {
    Unbuilt("AIAggressive::UnstreamInVehicle");
    return false;
}

void AIAggressive::SetAnimation(MovementState, bool) { Unbuilt("AIAggressive::SetAnimation"); }

}
