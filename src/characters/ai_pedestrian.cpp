#include "characters/ai_pedestrian.h"

namespace game {

void AIPedestrian::ResetSettings() { Unbuilt("AIPedestrian::ResetSettings"); }

void AIPedestrian::UpdatePedestrian() { Unbuilt("AIPedestrian::UpdatePedestrian"); }

void AIPedestrian::SetMoving(bool) { Unbuilt("AIPedestrian::SetMoving"); }

void AIPedestrian::SetObjective(SceneObject &) { Unbuilt("AIPedestrian::SetObjective"); }

void AIPedestrian::SetAlerted(SceneObject *) { Unbuilt("AIPedestrian::SetAlerted"); }

void AIPedestrian::ForceAlerted(SceneObject *) { Unbuilt("AIPedestrian::ForceAlerted"); }

void AIPedestrian::IncreaseInteligence(float, float, AreaMask) { Unbuilt("AIPedestrian::IncreaseInteligence"); }

bool AICop::UpdateOffDutyCop() {
    Unbuilt("AICop::UpdateOffDutyCop");
    return false;
}

}
