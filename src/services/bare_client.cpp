/*
 * Plays one scripted participant by exchanging protocol messages with a game server on the same
 * machine. Once OnStart has made the transport and joined, OnFrame drives the rest: it drains the
 * events, passes data to Take, which files it in the public fields, and then moves him along his
 * route. The first server info gives him his number and is answered with his record. Walk and
 * Drive just set a route, which Move uses up frame by frame, and nothing moves before Spawn.
 */
#include "services/bare_client.h"

#include "engine/time.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_client_positions_update.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/positions_update_message.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "multiplayer/protocol/vehicle_messages.h"
#include "multiplayer/protocol/world_messages.h"
#include "services/game_server.h"

#include <algorithm>

namespace services {

BareClient::BareClient() : players(24) {}
BareClient::~BareClient() = default;

void BareClient::OnStart() {
    TransportSettings settings;
    // Channels are set up from the client's own list, so that indices such as
    // MPClient::Unreliable, given to Send, mean the same here.
    settings.channels = {MPClient::ChannelKinds.begin(), MPClient::ChannelKinds.end()};
    settings.ownThread = false;
    settings.onlyHere = true;
    transport = std::make_unique<TransportHost>(settings);
    Join();
}

// Needs the transport from OnStart, so a call from outside must come after that. A port of 0 falls
// back to GameServer::Port.
void BareClient::Join() { connection = transport->Connect("127.0.0.1", port ? port : GameServer::Port); }

void BareClient::Send(const NetMsg &message, int channel) { transport->Send(connection, channel, message.Serialize()); }
void BareClient::Command(int command, int argument, int value) { Send(ClientCommandMessage(command, argument, value)); }

void BareClient::Leave() {
    Command(client_command::Leaves, 0, 0);
    // Take accepts a server info only while the number is 0, so this reset lets a later Join be
    // answered with a new number.
    number = 0;
}

void BareClient::Say(const std::string &text) {
    ChatMessage message;
    message.text = text;
    Send(message);
}

void BareClient::OnFrame() {
    // Stamps shots and positions. It wraps round below maxLocalTime, so a later stamp can be
    // smaller than an earlier one.
    clock = std::fmod(clock + Time::Delta(), MPClient::maxLocalTime);
    transport->Serve();
    // Empties the whole queue in one frame; an event of kind None marks its end.
    for (TransportEvent event = transport->Next(); event.kind != TransportEvent::Kind::None;
         event = transport->Next()) {
        if (event.kind == TransportEvent::Kind::Data) Take(event.data);
        if (event.kind == TransportEvent::Kind::Disconnected) number = 0;
        // What follows in the loop belongs to a fresh connection: the join request is the first
        // thing sent on it.
        if (event.kind != TransportEvent::Kind::Connected) continue;
        JoinRequestMessage request;
        request.joinNumber = 500;
        request.userId = key.empty() ? name : key;
        request.password = password;
        Send(request);
    }
    if (spawned) Move();
    // A second turn for the transport, now that this frame's answers and positions have been
    // handed to it.
    transport->Serve();
}

// Offers the same bytes to one message type after another and relies on Deserialize to return
// false for those that do not match. The first byte is the message number, hence the early return
// for empty data.
void BareClient::Take(std::span<const std::uint8_t> bytes) {
    if (bytes.empty()) return;
    received[bytes[0]]++;
    if (overhears) overhears(bytes);
    // A repeated info is ignored while he has a number. Leave and a lost connection set it back to
    // 0, so his record is told again after he rejoins.
    if (ServerInfoMessage info; info.Deserialize(bytes) && number == 0) {
        number = info.playerNumber;
        TellRecord();
    }
    if (PlayerInfoListMessage list; list.Deserialize(bytes))
        for (const MPPlayerInfo &entry : list.players) {
            // The slot must exist before its info is fetched. Changes are then taken into the kept
            // record, which outlives this message.
            if (!players.IsPlayerConnected(entry.connId)) players.AddPlayer(entry.connId);
            if (MPPlayerInfo *info = players.GetPlayerInfo(entry.connId)) info->TakeChanges(entry);
        }
    if (PositionsUpdateMessage positions(24); positions.Deserialize(bytes))
        for (int i = 0; i < positions.playerCount; i++) {
            const PlayerPositionInfo &record = positions.players[static_cast<std::size_t>(i)];
            players.GetPlayerData(record.forPlayer).newestPosition() = record;
        }
    if (PingListMessage ping; ping.Deserialize(bytes)) {
        PingListMessage answer;
        // The probe goes back as it came.
        answer.probe = ping.probe;
        Send(answer, MPClient::Unreliable);
    }
    if (ObjectStatusListMessage list; list.Deserialize(bytes))
        for (const auto &[object, status] : list.objects)
            objects[object] = status;
    // Health arrives both in its own message and along with shots; the latest entry for a player
    // replaces the one before.
    const auto take = [&](const std::vector<PlayerHealthEntry> &entries) {
        for (const PlayerHealthEntry &entry : entries)
            health[entry.player] = {entry.health, entry.armour};
    };
    if (PlayerHealthMessage told; told.Deserialize(bytes)) take(told.players);
    if (ShootingInfoMessage shots; shots.Deserialize(bytes)) take(shots.health);
    if (KillMessage kill; kill.Deserialize(bytes) && kill.victim == number) diedAt = Time::Precise();
    if (ChatMessage chat; chat.Deserialize(bytes)) heard.push_back(ShownText(chat.text));
    if (ServerCommandMessage order; order.Deserialize(bytes)) {
        orders[order.command].emplace_back(order.argument, order.values[0]);
        // The two orders carry their number in different places: the reason for a refusal is the
        // argument, the slot of a player who left is the first value.
        if (order.command == server_command::Disconnect) refused = order.argument;
        if (order.command == server_command::PlayerLeft) players.ClearSlot(order.values[0]);
    }
}

// Sent on joining with `spawned` as it stands, and again by Spawn, which is how the server learns
// that he has entered the game.
void BareClient::TellRecord() {
    MPPlayerInfo info;
    info.playerName = name;
    info.playerTeam = Number(team);
    info.playerCharacter = character;
    info.isSpawned = spawned;
    for (auto field : {MPPlayerInfoField::playerName, MPPlayerInfoField::playerTeam, MPPlayerInfoField::playerCharacter,
             MPPlayerInfoField::isSpawned})
        info.MarkChanged(field);
    PlayerInfoListMessage message;
    message.players = {info};
    Send(message, MPClient::OwnRecord);
}

void BareClient::Spawn(Vec3 position, float towards) {
    spawned = true;
    diedAt = 0;
    place = position;
    heading = towards;
    // An old route would pull him away from the new place, and an old standing time would keep
    // Move from reporting it.
    way.clear();
    standing = 0;
    TellRecord();
}

void BareClient::Draw(int weapon) { Command(client_command::HoldsWeapon, 0, weapon); }

void BareClient::Shoot(int target, Vec3 point) {
    ShootingInfoMessage message;
    message.firing = true;
    message.time = clock;
    // Without a target the message still says that he fires, but lists no hit.
    if (target != 0) message.hits = {{target, point}};
    Send(message, MPClient::Unreliable);
}

void BareClient::Walk(std::vector<Vec3> points, float speed) {
    // Reversed, so that Move can take reached points off the end cheaply. An empty list stops him.
    way.assign(points.rbegin(), points.rend());
    pace = speed;
}

void BareClient::SitIn(int vehicleNumber, int seat) {
    VehicleActionMessage message;
    message.kind = VehicleActionMessage::Enter;
    message.vehicles.resize(1);
    message.vehicles[0].vehicle = vehicleNumber;
    message.vehicles[0].seat = seat;
    Send(message, MPClient::Vehicle);
    // Set without waiting for an answer; from here on TellPlace reports this vehicle instead of
    // the player.
    vehicle = vehicleNumber;
}

void BareClient::Drive(std::vector<Vec3> points, float speed) {
    // Puts him on the first point at once instead of driving there, so the list must not be empty.
    place = points.front();
    Walk(std::move(points), speed);
}

void BareClient::Move() {
    // With gains of 3 and a pace of 12, full speed takes four seconds. An empty route drops the
    // speed to 0, so the next one starts from rest.
    speed = way.empty() ? 0 : gains > 0 ? std::min(speed + gains * Time::Delta(), pace) : pace;
    // One frame may pass several points. With 1 metre left and the next point 0.4 away, that point
    // is reached and removed, and 0.6 goes towards the one after it.
    for (float left = speed * Time::Delta(); left > 0 && !way.empty();) {
        const Vec3 step = way.back() - place;
        const float distance = Length(step);
        // A step of a centimetre or less gives no useful direction, so the old heading stays.
        if (distance > 0.01f) heading = YawOf(LookRotation(Flat(step)));
        place = distance <= left ? way.back() : place + step * (left / distance);
        if (distance <= left) way.pop_back();
        left -= distance;
    }
    standing = way.empty() ? standing + Time::Delta() : 0;
    // Reports keep to the update rate and go on for half a second after he stops, so that his
    // resting place can still be told on the unreliable channel.
    if (Time::Precise() - lastTold < MPClientPositionsUpdate::positionsUpdateRate || standing > 0.5f) return;
    lastTold = Time::Precise();
    TellPlace(!way.empty());
}

void BareClient::TellPlace(bool moves) {
    PositionsUpdateMessage message(1);
    if (vehicle >= 0) {
        VehiclePositionInfo record;
        record.forVehicle = static_cast<std::uint8_t>(vehicle);
        record.position = place;
        record.rotation = FromAngles(0, heading, 0);
        record.velocity = moves ? record.rotation * Forward * speed : Zero;
        record.revs = moves ? speed * speed * 3.6f : 0; // as a car's controller tells its speed
        record.timestamp = clock;
        message.AddVehicle(record);
    } else {
        PlayerPositionInfo record;
        record.position = place;
        record.rotation = heading;
        record.timestamp = clock;
        // Chosen by the wanted pace, not the present speed: 1.8 walks, 3 jogs and 5 runs, even
        // while he is still gaining speed.
        record.movementType = static_cast<std::uint8_t>(!moves      ? movement::Idle
                                                        : pace <= 2 ? movement::Walks
                                                        : pace <= 4 ? movement::Jogs
                                                                    : movement::Runs);
        message.AddPlayer(record);
    }
    Send(message, MPClient::Unreliable);
}

}
