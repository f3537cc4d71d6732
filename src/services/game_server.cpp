#include "services/game_server.h"

#include "engine/time.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/commands.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/positions_update_message.h"
#include "multiplayer/protocol/social_messages.h"
#include "multiplayer/protocol/vehicle_messages.h"
#include "multiplayer/protocol/world_messages.h"

#include <algorithm>
#include <cmath>

namespace services {

namespace {
constexpr double PositionsEvery = 0.06, ProbeEvery = 2; // seconds
}

void GameServer::OnCreated() {
    Instance = this;
    candy.candy = 1;
    candy.reward = 1000;
}

void GameServer::OnStart() {
    if (info.gameName == "-") {
        info.gameName = "Night drive";
        info.gameTime = 9;
        info.gameTimeSpeed = 24.0f / 2880; // a day in 48 minutes
        info.index = 1;
    }
    TransportSettings settings;
    settings.channels = {ChannelKind::Reliable, ChannelKind::Unreliable, ChannelKind::NewestOnly,
        ChannelKind::ReliableInOrder, ChannelKind::ReliableInOrder, ChannelKind::ReliableInOrder,
        ChannelKind::ReliableInOrder};
    settings.mostConnections = mostPlayers + 8; // who is too much is told so
    transport = std::make_unique<TransportHost>(settings, port);
}

void GameServer::OnFrame() {
    clock = std::fmod(clock + Time::Delta(), MPClient::maxLocalTime);
    info.gameTime = std::fmod(info.gameTime + Time::Delta() * info.gameTimeSpeed, 24.0f);
    info.msTimestamp = static_cast<int>(Time::UniversalSeconds());
    Poll();
    while (!underWay.empty() && underWay.begin()->first <= Time::Now()) {
        const Late message = std::move(underWay.extract(underWay.begin()).mapped());
        transport->Send(message.connection, message.channel, message.bytes);
    }
    AskForExplosions();
    if (Time::Precise() - lastPositions >= PositionsEvery) PassOnPositions();
    if (Time::Precise() - lastProbe >= ProbeEvery) Probe();
}

// Guests

int GameServer::Online() const {
    return static_cast<int>(std::ranges::count_if(guests, [](const Guest &guest) { return guest.Number() != 0; }));
}

Guest *GameServer::Find(int playerNumber) {
    const auto found = std::ranges::find_if(guests, [=](const Guest &guest) { return guest.Number() == playerNumber; });
    return playerNumber == 0 || found == guests.end() ? nullptr : &*found;
}

void GameServer::Poll() {
    for (TransportEvent event = transport->Next(); event.kind != TransportEvent::Kind::None;
         event = transport->Next()) {
        if (event.kind == TransportEvent::Kind::Connected) {
            guests.emplace_back().connection = event.connection;
        } else if (event.kind == TransportEvent::Kind::Disconnected) {
            Left(event.connection);
        } else if (!quiet && (event.channel != MPClient::Unreliable || !luck.Chance(line.loses))) {
            const auto from = std::ranges::find(guests, event.connection, &Guest::connection);
            if (from != guests.end()) Take(*from, event.data);
        }
    }
}

void GameServer::Left(int connection) {
    const auto guest = std::ranges::find(guests, connection, &Guest::connection);
    if (guest == guests.end()) return;
    const int number = guest->Number();
    if (number != 0) LeaveSeat(*guest);
    guests.erase(guest);
    if (number == 0) return;
    // The next to get his number must not inherit anything.
    for (Guest &other : guests)
        other.relations.erase(number);
    for (int i = 0; i < MPVehiclesList::Slots; i++)
        if (const auto vehicle = vehicles.GetVehicleInfo(i); vehicle && vehicle->authority() == number)
            vehicle->SetAuthority(0);
    CommandAll(server_command::PlayerLeft, 0, number);
}

/// Without waiting for his goodbye.
void GameServer::Drop(int connection) {
    if (!transport) return;
    transport->Disconnect(connection);
    Left(connection);
}

void GameServer::ThrowOut(int playerNumber, int reason) {
    if (const Guest *guest = Find(playerNumber)) Command(*guest, server_command::Disconnect, reason, 0);
}

void GameServer::HangUp() {
    std::vector<int> connections;
    for (const Guest &guest : guests)
        connections.push_back(guest.connection);
    for (int connection : connections)
        Drop(connection);
}

// Sending

void GameServer::Send(const Guest &to, const NetMsg &message, int channel) {
    sent++;
    if (transport) Carry(to.connection, channel, message.Serialize(NetMsg::Sender::Server));
}

void GameServer::Carry(int connection, int channel, std::vector<std::uint8_t> bytes) {
    if (line.delay + line.varies + line.loses == 0) {
        transport->Send(connection, channel, bytes);
        return;
    }
    const bool reliable = channel != MPClient::Unreliable;
    if (!reliable && luck.Chance(line.loses)) return;
    float leaves = Time::Now() + line.delay + luck.Real(0, line.varies);
    if (reliable) leaves = lastReliable = std::max(leaves, lastReliable); // in their order
    underWay.emplace(leaves, Late{connection, channel, std::move(bytes)});
}

void GameServer::SendToAll(const NetMsg &message, int except, int channel) {
    for (const Guest &guest : guests)
        if (guest.Number() != 0 && guest.Number() != except) Send(guest, message, channel);
}

static ServerCommandMessage Order(int command, int argument, int value) {
    ServerCommandMessage message;
    message.command = command;
    message.argument = argument;
    message.values = {value};
    return message;
}

void GameServer::Command(const Guest &to, int command, int argument, int value) {
    Send(to, Order(command, argument, value));
}

void GameServer::CommandAll(int command, int argument, int value, int except) {
    SendToAll(Order(command, argument, value), except);
}

void GameServer::Probe() {
    lastProbe = Time::Precise();
    PingListMessage message;
    message.probe = static_cast<int>(lastProbe) & 0xFF;
    for (const Guest &guest : guests) {
        if (guest.Number() == 0) continue;
        message.players.push_back(guest.Number());
        message.pings.push_back(guest.ping);
    }
    for (Guest &guest : guests) {
        if (guest.Number() == 0) continue;
        guest.probed = Time::Precise();
        Send(guest, message, MPClient::Unreliable);
    }
}

/// Everybody hears of all others, but not of himself or of what he drives.
void GameServer::PassOnPositions() {
    lastPositions = Time::Precise();
    if (movedPlayers.empty() && movedVehicles.empty() && movedObjects.empty()) return;
    for (const Guest &to : guests) {
        if (to.Number() == 0) continue;
        PositionsUpdateMessage message(mostPlayers);
        const auto flush = [&] {
            if (message.playerCount + message.vehicleCount + message.objectCount > 0)
                Send(to, message, MPClient::Unreliable);
            message.Clear();
        };
        for (const PlayerPositionInfo &place : movedPlayers)
            if (place.forPlayer != to.Number() && !message.AddPlayer(place)) {
                flush();
                message.AddPlayer(place);
            }
        for (const VehiclePositionInfo &vehicle : movedVehicles) {
            const auto record = vehicles.GetVehicleInfo(vehicle.forVehicle);
            if (record && !record->seats.empty() && record->seats[0] == to.Number()) continue;
            if (!message.AddVehicle(vehicle)) {
                flush();
                message.AddVehicle(vehicle);
            }
        }
        for (const ObjectPositionInfo &object : movedObjects)
            if (object.ownerId != to.Number()) message.AddObject(object);
        flush();
    }
    movedPlayers.clear();
    movedVehicles.clear();
    movedObjects.clear();
}

// Vehicles

int GameServer::AddVehicle(int model, Vec3 position, float heading) {
    int number = 1; // 0 is easily mistaken for none
    while (vehicles.IsVehicleCreated(number))
        number++;
    if (!vehicles.AddVehicle(number, model, position, {0, heading, 0}, MPVehiclesList::RandomColor)) return -1;
    vehicles.GetVehicleInfo(number)->SetFuel(60);
    for (const Guest &guest : guests)
        if (guest.Number() != 0) TellVehicles(guest, number);
    return number;
}

void GameServer::TellVehicles(const Guest &to, int only) {
    constexpr std::size_t MostThatFit = 28; // of 36 bytes each
    VehicleListMessage message;
    message.spawnNow = only != -1;
    const auto flush = [&] {
        if (!message.vehicles.empty()) Send(to, message);
        message.vehicles.clear();
    };
    for (int number = 0; number < MPVehiclesList::Slots; number++) {
        const auto vehicle = vehicles.GetVehicleInfo(number);
        if (!vehicle || (only != -1 && only != number)) continue;
        VehicleListMessage::Entry entry;
        entry.vehicle = number;
        entry.model = vehicle->modelInfo.modelId;
        entry.color = vehicle->color;
        entry.spawn = {vehicle->spawnPosition.position, ToAngles(vehicle->spawnPosition.rotation)};
        entry.hasMoved = true;
        entry.now = {vehicle->newestPosition().position, ToAngles(vehicle->newestPosition().rotation)};
        message.vehicles.push_back(entry);
        if (message.vehicles.size() == MostThatFit) flush();
    }
    flush();
}

}
