#include "traffic/car_ai.h"

namespace game {

void CarAI::MakeTrafficCar(RoadCheckpoint *) { Unbuilt("CarAI::MakeTrafficCar"); }
void CarAI::MakeCopOnDuty(SceneObject *) { Unbuilt("CarAI::MakeCopOnDuty"); }
void CarAI::MakeRunFromPlayer(SceneObject *) { Unbuilt("CarAI::MakeRunFromPlayer"); }
void CarAI::MakeTrafficDrivingToLocation(Vec3, Vec3) { Unbuilt("CarAI::MakeTrafficDrivingToLocation"); }
void CarAI::DisableCarAI() { Unbuilt("CarAI::DisableCarAI"); }

bool CarAI::CopOnDuty() const { return IsCopCar() && currentAIType == CarAIType::PoliceChase && IsEnabled(); }
void CarAI::StartOffDutyCopUpdate() { Unbuilt("CarAI::StartOffDutyCopUpdate"); }

void CarAI::CollisionEnter(SceneObject *, float) { Unbuilt("CarAI::CollisionEnter"); }
void CarAI::OnDriveToCheckpointArrive() { Unbuilt("CarAI::OnDriveToCheckpointArrive"); }
void CarAI::OnVehicleUnstreamed(bool) { Unbuilt("CarAI::OnVehicleUnstreamed"); }

void CarAI::SetupIcon(Color) { Unbuilt("CarAI::SetupIcon"); }
void CarAI::UpdateIconPosition() { Unbuilt("CarAI::UpdateIconPosition"); }
void CarAI::DeleteIcon() { Unbuilt("CarAI::DeleteIcon"); }

}
