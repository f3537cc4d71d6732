#pragma once

#include "core/game.h"

namespace game {

/// Shows the server's vehicles that are near.
class MPVehiclesStreamer : public Component {
public:
    static inline Ref<MPVehiclesStreamer> Instance;

    void SpawnVehicle(MPVehicleInfo &vehicle, bool now);
    void DeleteVehicle(VehicleInfo *vehicle);
    void ActivateVehiclesLights();
    void DeactivateVehiclesLights();
};

}
