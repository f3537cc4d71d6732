#include "traffic/car_ai_traffic_driving.h"

namespace game {

void CarAITrafficDriving::SetTarget(RoadCheckpoint *) { Unbuilt("CarAITrafficDriving::SetTarget"); }

}
