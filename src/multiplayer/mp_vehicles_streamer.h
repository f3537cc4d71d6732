#pragma once

#include "core/game.h"

namespace game {

/// Shows the server's vehicles that are near.
class MPVehiclesStreamer : public Component {
public:
    static inline Ref<MPVehiclesStreamer> Instance;

    void ActivateVehiclesLights();
    void DeactivateVehiclesLights();
};

}
