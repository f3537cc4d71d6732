/*
 * Keeps the vehicle records, their spawned cars and the players' seats in step with the server. A
 * vehicle's seats hold player numbers and a player's inVehicle points back at the vehicle;
 * TakeSeat and LeaveSeat write both sides. Most news is applied at once and dropped if the vehicle
 * is unknown, but seat lists go to a routine that can wait for vehicles still to be listed. A
 * record may exist without a spawned car, so the two are checked separately.
 */
#include "engine/time.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/mp_vehicles_streamer.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/vehicle_messages.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "ui/map_ui_manager.h"
#include "ui/vehicle_fuel_ui.h"
#include "vehicles/firetruck_cannon.h"

/// Which vehicles there are, and who sits in them.
namespace game {

namespace {

constexpr float SeatsWait = 10; // seconds for a vehicle that is still to be listed

std::shared_ptr<MPVehicleInfo> Find(int vehicle) { return Client().vehiclesList->GetVehicleInfo(vehicle); }

/// False when there is no such player or seat.
bool TakeSeat(MPVehicleInfo &vehicle, int seat, int playerNumber) {
    MPPlayersList &players = *Client().playersList;
    if (seat < 0 || seat >= static_cast<int>(vehicle.seats.size()) || !players.IsPlayerConnected(playerNumber))
        return false;
    MPPlayerData &player = players.GetPlayerData(playerNumber);
    // One is added so that 0 can mean no vehicle: vehicle 0 is stored as 1.
    player.inVehicle = vehicle.vehicleId + 1;
    vehicle.seats[static_cast<std::size_t>(seat)] = static_cast<std::uint8_t>(playerNumber);
    VehicleInfo *car = vehicle.spawnedCar.Get();
    // Seat 0 is the driver's, so only taking that one readies the car and starts its engine.
    if (seat == 0 && car && car->Object().IsActive()) {
        car->PrepareForMultiplayerDrive();
        car->PowerEngine(true);
    }
    MPCharacterIdentity *shown = player.controlledCharacter.Get();
    // The seat was checked against the record; the spawned car has its own list of seats, which is
    // checked as well.
    if (shown && shown->iconId != -1 && car && seat < static_cast<int>(car->seats.size()))
        Tell(&MapUIManager::SetMPlayerPosition, shown->iconId, car->seats[static_cast<std::size_t>(seat)]->Position(),
            true, true, false);
    if (Client().charactersStreamer) Client().charactersStreamer->SyncCharacterWithVehicle(shown);
    return true;
}

// The vehicle may be null: the player is then still freed from it, and only the seat and engine
// are passed over.
void LeaveSeat(MPVehicleInfo *vehicle, int seat, int playerNumber) {
    if (!Client().playersList->IsPlayerConnected(playerNumber)) return;
    MPPlayerData &player = Client().playersList->GetPlayerData(playerNumber);
    player.inVehicle = 0;
    if (vehicle && seat < static_cast<int>(vehicle->seats.size())) {
        vehicle->seats[static_cast<std::size_t>(seat)] = 0;
        VehicleInfo *car = vehicle->spawnedCar.Get();
        if (seat == 0 && car && car->Object().IsActive()) {
            car->ClearAfterMultiplayerDrive();
            car->PowerEngine(false);
        }
    }
    if (Client().charactersStreamer)
        Client().charactersStreamer->SyncCharacterWithVehicle(player.controlledCharacter.Get());
}

/// A vehicle may be listed a little after who sits in it.
Routine ApplySeatLists(std::shared_ptr<VehicleActionMessage> message) {
    const int joined = Client().PlayerSalt;
    // One allowance for the whole list, not for each vehicle: if the first is waited for 6
    // seconds, 4 are left for the rest. When it runs out, all remaining entries are dropped.
    float left = SeatsWait;
    for (std::size_t i = 0; i < message->vehicles.size();) {
        const VehicleActionEntry &entry = message->vehicles[i];
        const auto vehicle = Find(entry.vehicle);
        // Only a number that has a slot is worth waiting for; one beyond the slots is skipped
        // below. The index is not raised while waiting, so the same entry is tried again in the
        // next frame.
        if (!vehicle && entry.vehicle < MPVehiclesList::Slots) {
            left -= Time::Delta();
            if (left <= 0) co_return;
            co_await NextFrame();
            if (joined != Client().PlayerSalt) co_return; // another server by now
            continue;
        }
        i++;
        if (!vehicle) continue;
        vehicle->newestPosition().lastUpdate = Time::Now();
        for (std::size_t seat = 0; seat < vehicle->seats.size(); seat++) {
            // Cleared first, so that a seat TakeSeat refuses, or one the entry does not reach,
            // ends up empty instead of keeping its former player.
            vehicle->seats[seat] = 0;
            if (seat < entry.seats.size()) TakeSeat(*vehicle, static_cast<int>(seat), entry.seats[seat]);
        }
    }
}

void TakeFuel(MPVehicleInfo &vehicle, float fuel) {
    vehicle.SetFuel(fuel);
    // The fuel is read back from the record, so the car and the gauge get the value kept there.
    if (vehicle.spawnedCar) vehicle.spawnedCar->SetFuel(vehicle.fuelInfo.fuel);
    if (!vehicle.spawnedCar || vehicle.spawnedCar != player::Car()) return; // all hear of all vehicles
    // Anyone sees the gauge in an ordinary vehicle. In a police car only a robber does, and in a
    // police helicopter nobody.
    if (!vehicle.IsPoliceVehicle() || (!vehicle.IsHelicopter() && player::Team() == Team::Robbers)) {
        Tell(&VehicleFuelUI::ShowCarFuel);
        Tell(&VehicleFuelUI::UpdateCarFuel, vehicle.fuelInfo.fuel);
    }
}

}

/// While the city still loads, only the records are made.
const Hears<VehicleListMessage> list([](const VehicleListMessage &message) {
    for (const VehicleListMessage::Entry &entry : message.vehicles) {
        // A vehicle already known is left untouched, so a list may come again without adding or
        // moving anything.
        if (Client().vehiclesList->HasVehicle(entry.vehicle)) continue;
        MPVehicleInfo *vehicle = Client().vehiclesList->AddVehicle(
            entry.vehicle, entry.model, entry.spawn.position, entry.spawn.angles, entry.color);
        if (!vehicle) continue;
        // AddVehicle was given the spawn place; where the vehicle has moved since is written over
        // it before the car is spawned.
        if (entry.hasMoved) {
            vehicle->newestPosition().position = entry.now.position;
            vehicle->newestPosition().rotation = FromAngles(entry.now.angles);
        }
        if (Client().vehiclesStreamer) Client().vehiclesStreamer->SpawnVehicle(*vehicle, message.spawnNow);
    }
});

const Hears<VehicleActionMessage> actions([](const VehicleActionMessage &message) {
    if (message.kind == VehicleActionMessage::SeatLists) {
        // The routine can outlive this call by many frames, so it gets a copy of the message to
        // own.
        Client().Start(ApplySeatLists(std::make_shared<VehicleActionMessage>(message)));
        return;
    }
    const VehicleActionEntry &entry = message.vehicles.front();
    const auto vehicle = Find(entry.vehicle);
    // Handled before the check for a missing vehicle, because LeaveSeat frees the player even
    // without one.
    if (message.kind == VehicleActionMessage::Exit) return LeaveSeat(vehicle.get(), entry.seat, entry.player);
    if (!vehicle) return;
    switch (message.kind) {
    case VehicleActionMessage::Enter:
        if (!TakeSeat(*vehicle, entry.seat, entry.player)) return;
        // Whoever takes the driver's seat decides authority: 1 if he is this player, 0 if somebody
        // else. The other seats leave it as it was, and so does a refused seat.
        if (entry.seat == 0) vehicle->SetAuthority(entry.player == Client().myPlayerId ? 1 : 0);
        break;
    case VehicleActionMessage::State:
        for (std::size_t seat = 0; seat < entry.seats.size(); seat++)
            TakeSeat(*vehicle, static_cast<int>(seat), entry.seats[seat]);
        vehicle->SetAuthority(entry.authority);
        Client().ApplySirenStatus(entry.vehicle, entry.siren);
        break;
    case VehicleActionMessage::Siren:
        Client().ApplySirenStatus(entry.vehicle, entry.siren);
        break;
    case VehicleActionMessage::Authority:
        vehicle->SetAuthority(entry.authority);
        break;
    case VehicleActionMessage::Fuel:
        TakeFuel(*vehicle, entry.fuel);
    }
});

const Hears<FiretruckCannonMessage> cannon([](const FiretruckCannonMessage &message) {
    const auto vehicle = Find(message.vehicle);
    VehicleInfo *car = vehicle && vehicle->IsFiretruck() ? vehicle->spawnedCar.Get() : nullptr;
    if (car && car->firetruckCannon)
        car->firetruckCannon->MpUpdateReceived(message.time, message.turn, message.lift, message.spraying);
});

// The vehicle's number is the command's argument here, but its first value in VehicleColor and
// SitInVehicle, so the order of the two parameters differs.
const Obeys takeAuthority(server_command::TakeAuthority, [](int number, int) {
    if (const auto vehicle = Find(number)) vehicle->SetAuthority(0);
});

const Obeys vehicleColor(server_command::VehicleColor, [](int color, int number) {
    const auto vehicle = Find(number);
    if (!vehicle || !vehicle->spawnedCar) return;
    vehicle->color = static_cast<std::int8_t>(color);
    vehicle->spawnedCar->SetColor(vehicle->color);
});

// The player's own seat

const Obeys leaveVehicle(server_command::LeaveVehicle, [](int, int) { Tell(&PlayerController::LoseSeat); });

// Seats the player at the wheel, seat 0, and only in a car that is spawned and active. Otherwise
// he stays where he is.
const Obeys sitInVehicle(server_command::SitInVehicle, [](int, int number) {
    const auto vehicle = Find(number);
    VehicleInfo *car = vehicle ? vehicle->spawnedCar.Get() : nullptr;
    PlayerController *player = PlayerController::Instance.Get();
    if (!player || !car || !car->Object().IsActive()) return;
    if (player->currentVehicle) player->RemoveFromVehicle(true); // he may sit in another
    player->PutPlayerInVehicle(&car->Object(), 0);
});

const Obeys vehicleDeleted(server_command::VehicleDeleted, [](int number, int) {
    const auto vehicle = Find(number);
    if (!vehicle) return;
    PlayerController *player = PlayerController::Instance.Get(); // his seat may have been taken from him already
    // Checking currentVehicle first matters: with the player on foot and no car spawned, both
    // pointers would be null and compare equal.
    if (player && player->currentVehicle && player->currentVehicle.Get() == vehicle->spawnedCar.Get())
        player->RemoveFromVehicle(true);
    MPClient &client = Client();
    // Done while the record still holds its seats. The car goes next and the slot last, after the
    // player himself has been taken out.
    for (int seated : vehicle->seats)
        if (client.playersList->IsPlayerConnected(seated)) client.playersList->GetPlayerData(seated).inVehicle = 0;
    if (client.vehiclesStreamer) client.vehiclesStreamer->DeleteVehicle(vehicle->spawnedCar.Get());
    client.vehiclesList->ClearSlot(number);
});

}
