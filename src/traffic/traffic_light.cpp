#include "traffic/traffic_light.h"

namespace game {

void TrafficLight::SetColor(TrafficColor color) { currentColor = color; }

}
