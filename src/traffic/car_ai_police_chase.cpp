#include "traffic/car_ai_police_chase.h"

namespace game {

void CarAIPoliceChase::SetTarget(SceneObject *) { Unbuilt("CarAIPoliceChase::SetTarget"); }
void CarAIPoliceChase::EnterCar(AICharacter &) { Unbuilt("CarAIPoliceChase::EnterCar"); }
void CarAIPoliceChase::ClearCops() { Unbuilt("CarAIPoliceChase::ClearCops"); }
void CarAIPoliceChase::OnVehicleUnstreamed(bool) { Unbuilt("CarAIPoliceChase::OnVehicleUnstreamed"); }

}
