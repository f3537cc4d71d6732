#include "traffic/car_ai.h"

namespace game {

void CarAIPoliceChase::ClearCops() { Unbuilt("CarAIPoliceChase::ClearCops"); }

bool CarAI::CopOnDuty() const {
    Unbuilt("CarAI::CopOnDuty");
    return false;
}

void CarAI::MakeCopOnDuty(SceneObject *) { Unbuilt("CarAI::MakeCopOnDuty"); }

void CarAI::StartOffDutyCopUpdate() { Unbuilt("CarAI::StartOffDutyCopUpdate"); }

bool CarAI::IsSearching() const {
    Unbuilt("CarAI::IsSearching");
    return false;
}

void CarAI::MakeRunFromPlayer(SceneObject *) { Unbuilt("CarAI::MakeRunFromPlayer"); }

void CarAI::DeleteIcon() { Unbuilt("CarAI::DeleteIcon"); }

void CarAI::OnVehicleUnstreamed(bool) { Unbuilt("CarAI::OnVehicleUnstreamed"); }

void CarAI::CollisionEnter(SceneObject *, float) { Unbuilt("CarAI::CollisionEnter"); }

}
