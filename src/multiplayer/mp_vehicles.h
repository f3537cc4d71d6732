#pragma once

#include "core/game.h"
#include "vehicles/firetruck_cannon.h"

namespace game {

/// An online vehicle as the server lists it.
struct MPVehicleInfo {
    int vehicleId = 0, modelId = 0;
    std::vector<std::uint8_t> seats; // number of the player in each, 0 free
    int authority = 0;
    std::uint8_t siren = 0;
    FiretruckCannonInfo firetruckCannonInfo;
};

class MPVehiclesStreamer : public Component {
public:
    static inline Ref<MPVehiclesStreamer> Instance;

    void ActivateVehiclesLights();
    void DeactivateVehiclesLights();
};

class MPVehicleIdentity : public Component {
public:
    std::shared_ptr<MPVehicleInfo> mpVehicleInfo;
};

}
