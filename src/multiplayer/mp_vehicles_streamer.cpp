#include "multiplayer/mp_vehicles_streamer.h"

namespace game {

void MPVehiclesStreamer::SpawnVehicle(MPVehicleInfo &, bool) { Unbuilt("MPVehiclesStreamer::SpawnVehicle"); }

void MPVehiclesStreamer::DeleteVehicle(VehicleInfo *) { Unbuilt("MPVehiclesStreamer::DeleteVehicle"); }

void MPVehiclesStreamer::ActivateVehiclesLights() { Unbuilt("MPVehiclesStreamer::ActivateVehiclesLights"); }

void MPVehiclesStreamer::DeactivateVehiclesLights() { Unbuilt("MPVehiclesStreamer::DeactivateVehiclesLights"); }

}
