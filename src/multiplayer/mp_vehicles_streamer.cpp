#include "multiplayer/mp_vehicles_streamer.h"

namespace game {

void MPVehiclesStreamer::ActivateVehiclesLights() { Unbuilt("MPVehiclesStreamer::ActivateVehiclesLights"); }

void MPVehiclesStreamer::DeactivateVehiclesLights() { Unbuilt("MPVehiclesStreamer::DeactivateVehiclesLights"); }

}
