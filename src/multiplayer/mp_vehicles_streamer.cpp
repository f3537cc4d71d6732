/*
 * Gives the listed vehicles their scene objects, shows those near the player and hides the far
 * ones. OnStart makes objects for vehicles listed earlier; from then on OnStep first examines a
 * few slots for distance and then lets MoveVehicle move the vehicles. Objects come from
 * vehiclePool or are copied from a template, and DeleteVehicle returns them to the pool. The
 * client is told when a vehicle streams in or out.
 */
#include "multiplayer/mp_vehicles_streamer.h"

#include "engine/physics.h"
#include "engine/time.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_client_positions_update.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/multiplayer.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "vehicles/car_controller.h"
#include "vehicles/heli_controller.h"

#include <algorithm>

namespace game {

// At 2 a step, a round of the 200 slots takes 100 steps, so a vehicle may show up that much late.
constexpr int ExaminedInAStep = 2;

void MPVehiclesStreamer::OnCreated() { Instance = this; }

/// Vehicles that were listed while the city loaded get their objects now.
void MPVehiclesStreamer::OnStart() {
    MPClient::Instance->vehiclesStreamer = this;
    // Must be set before the first MoveVehicle, whose paces are multiples of it.
    positionStep = Time::Step / MPClientPositionsUpdate::positionsUpdateRate;
    for (int number = 0; number < MPVehiclesList::Slots; number++)
        if (const auto vehicle = MPClient::Instance->vehiclesList->GetVehicleInfo(number);
            vehicle && !vehicle->spawnedCar)
            SpawnVehicle(*vehicle, false);
}

void MPVehiclesStreamer::OnStep() {
    StreamStep();
    for (int number = 0; number < MPVehiclesList::Slots; number++)
        if (const auto vehicle = MPClient::Instance->vehiclesList->GetVehicleInfo(number)) MoveVehicle(*vehicle);
}

// Objects

VehicleInfo *MPVehiclesStreamer::TakeObject(int model) {
    // Pooled references whose object is gone are passed over. The model has to match, as a pooled
    // object keeps its shape.
    const auto pooled =
        std::ranges::find_if(vehiclePool, [=](const auto &one) { return one && one->modelId == model; });
    if (pooled != vehiclePool.end()) {
        VehicleInfo *vehicle = pooled->Get();
        vehiclePool.erase(pooled);
        return vehicle;
    }
    const auto made = std::ranges::find(vehicleTemplates, model, &std::pair<int, Template>::first);
    if (made == vehicleTemplates.end()) return nullptr;
    return made->second
        .Copy(&Object(), Zero, NoRotation,
            [](SceneObject &object) {
                // Copies start hidden, so that none is seen at the origin before SpawnVehicle has
                // placed it.
                object.SetActive(false);
                if (!object.Get<MPVehicleIdentity>()) object.Add<MPVehicleIdentity>();
            })
        .Get<VehicleInfo>();
}

// The record must already stand in the list under its vehicleId, because the identity takes its
// shared pointer from there. A model without a template leaves the vehicle without an object.
void MPVehiclesStreamer::SpawnVehicle(MPVehicleInfo &vehicle, bool now) {
    VehicleInfo *car = TakeObject(vehicle.modelInfo.modelId);
    if (!car) return;
    MPVehicleIdentity &identity = car->Object().Need<MPVehicleIdentity>();
    // Comes before Initialize, which uses it to link the vehicle back to this identity.
    identity.vehicleInfo = car;
    identity.Initialize(MPClient::Instance->vehiclesList->GetVehicleInfo(vehicle.vehicleId));
    vehicle.spawnedCar = car;
    if (car->carController) {
        vehicle.rigidBody = car->carController->m_Rigidbody;
        // Set anew on each spawn, whether the object is fresh or pooled.
        car->carController->multiplayerControlled = true;
    } else if (car->heliController) {
        vehicle.rigidBody = car->heliController->m_Rigidbody;
        car->heliController->multiplayerControlled = true;
    }
    // Pose, colour and fuel are set before it is shown, as a pooled object still has those of its
    // last use.
    car->Object().SetPose(vehicle.newestPosition().position, vehicle.newestPosition().rotation);
    car->SetColor(vehicle.color);
    car->SetFuel(vehicle.fuelInfo.fuel);
    car->Object().SetActive(now);
    if (now) MPClient::Instance->OnVehicleStreamedIn(vehicle.vehicleId);
}

// Hiding the object also makes its identity forget its contacts. The record's spawnedCar is left
// to the caller, and the client is not told.
void MPVehiclesStreamer::DeleteVehicle(VehicleInfo *vehicle) {
    if (!vehicle) return;
    vehiclePool.emplace_back(vehicle);
    vehicle->Object().SetActive(false);
}

// Near and far

void MPVehiclesStreamer::StreamStep() {
    // This holds for HurryStreamOut too: with streaming off, it hides nothing.
    if (!streamingActive) return;
    for (int left = hurryStreamOut ? MPVehiclesList::Slots : ExaminedInAStep; left > 0; left--) {
        StreamOne(streamCursor);
        streamCursor = (streamCursor + 1) % MPVehiclesList::Slots;
    }
}

void MPVehiclesStreamer::StreamOne(int number) {
    const auto vehicle = MPClient::Instance->vehiclesList->GetVehicleInfo(number);
    VehicleInfo *car = vehicle ? vehicle->spawnedCar.Get() : nullptr;
    if (!car || !PlayerPosition::Instance) return;
    const bool spawned = Multiplayer::Instance && Multiplayer::Instance->isSpawned;
    // Squared like streamSqrDistance, which saves the root; a limit in plain metres would not fit
    // here.
    const float distance = SquaredDistance(car->Position(), player::Place());
    if (car->Object().IsActive()) {
        // Before the player has spawned, no vehicle stays shown, however near it is.
        if (!spawned || distance > streamSqrDistance) Hide(*vehicle);
    } else if (!hurryStreamOut && spawned && distance < streamSqrDistance &&
               !(vehicle->newestPosition().actions & driving::Vanishes)) {
        // The Vanishes test above is needed because MoveVehicle would hide the vehicle again in
        // the same step, and the client would hear of both.
        car->Object().SetActive(true);
        MPClient::Instance->OnVehicleStreamedIn(number);
    }
}

void MPVehiclesStreamer::Hide(MPVehicleInfo &vehicle) {
    const VehiclePositionInfo &place = vehicle.newestPosition();
    vehicle.spawnedCar->Object().SetActive(false);
    // Put at the newest place, because the next distance test measures from the object and not
    // from the record.
    vehicle.spawnedCar->Object().SetPose(place.position, place.rotation);
    MPClient::Instance->OnVehicleStreamedOut(vehicle.vehicleId);
}

// Goes through the 200 slots in one call instead of 100 steps. It only hides: near vehicles of a
// spawned player stay, and none is shown meanwhile.
void MPVehiclesStreamer::HurryStreamOut() {
    hurryStreamOut = true;
    streamCursor = 0;
    StreamStep();
    hurryStreamOut = false;
}

// Night lights, of vehicles whose engine runs

template <class Do> void MPVehiclesStreamer::EachRunning(Do each) const {
    // Hidden vehicles are included, so their lights are right when they stream in.
    for (int number = 0; number < MPVehiclesList::Slots; number++) {
        const auto vehicle = MPClient::Instance->vehiclesList->GetVehicleInfo(number);
        if (vehicle && vehicle->spawnedCar && vehicle->spawnedCar->EngineStarted()) each(*vehicle->spawnedCar);
    }
}

void MPVehiclesStreamer::ActivateVehiclesLights() {
    EachRunning([](VehicleInfo &car) { car.ShowNightLights(false); });
}

void MPVehiclesStreamer::DeactivateVehiclesLights() {
    EachRunning([](VehicleInfo &car) { car.HideNightLights(); });
}

}
