#include "traffic/car_ai_path_find.h"

namespace game {

void CarAIPathFind::GetPath(Vec3) { Unbuilt("CarAIPathFind::GetPath"); }
Vec3 CarAIPathFind::GetCurrentCheckpoint() const { return Zero; }
bool CarAIPathFind::IsLastCheckpoint() const { return true; }
float CarAIPathFind::GetCornerDistance() const { return 0; }
float CarAIPathFind::GetCheckpointAngle() { return 0; }
bool CarAIPathFind::CanGoForward() { return true; }
void CarAIPathFind::FindAvoidance(SceneObject &) { Unbuilt("CarAIPathFind::FindAvoidance"); }
void CarAIPathFind::ForceRepath() { Unbuilt("CarAIPathFind::ForceRepath"); }

}
