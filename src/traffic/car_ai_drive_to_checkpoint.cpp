#include "traffic/car_ai_drive_to_checkpoint.h"

namespace game {

void CarAIDriveToCheckpoint::SetTarget(Vec3, float) { Unbuilt("CarAIDriveToCheckpoint::SetTarget"); }

void CarAIDriveToCheckpoint::SetDrivingSettings(float, float, float, float) {
    Unbuilt("CarAIDriveToCheckpoint::SetDrivingSettings");
}

}
