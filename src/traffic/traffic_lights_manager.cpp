#include "traffic/traffic_lights_manager.h"

namespace game {

float TrafficLightsManager::GetClock() const {
    Unbuilt("TrafficLightsManager::GetClock");
    return 0;
}

}
