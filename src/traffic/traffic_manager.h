#pragma once

#include "core/game.h"

namespace game {

class TrafficManager : public Component {
public:
    static inline Ref<TrafficManager> Instance;
    bool requestCars = false;
    int activeVehicles = 0, activePoliceVehicles = 0;
};

class TrafficLight : public Component {
public:
    Ref<SceneObject> lights;
};

}
