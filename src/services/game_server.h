#pragma once

#include "engine/random.h"
#include "engine/transport.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/protocol/world_messages.h"
#include "multiplayer/server_info.h"

#include <array>
#include <functional>
#include <map>
#include <span>

namespace game {
class AdminCommandMessage;
class ChatMessage;
class ClientCommandMessage;
class GrenadeConfirmationMessage;
class GrenadeThrowMessage;
class JoinRequestMessage;
class NetMsg;
class ObjectStatusRequestMessage;
class PingListMessage;
class PlayerHealthMessage;
class PlayerInfoListMessage;
class PositionsUpdateMessage;
class PrivateMessage;
class ShootingInfoMessage;
class TeleportMessage;
class VehicleActionMessage;
}

namespace services {

using namespace game;

/// Somebody who plays on the stand-in server.
struct Guest {
    int connection = 0;
    MPPlayerInfo info; // its number is 0 until he has joined
    int health = 100, armour = 0, weapon = 0;
    bool handcuffed = false, drugged = false;
    int house = -1;
    PlayerPositionInfo place;
    int confirmedTeleport = 0;
    std::map<int, int> relations; // to other players, by number
    int ping = 1;                 // milliseconds
    double probed = 0;            // when, 0: not under way
    int Number() const { return info.connId; }
};

/// Stands in for a game server, for tests, the tour and a second player at another desk. It is strict where the game is
/// open: who sends is known by his connection, and administration needs the mark.
class GameServer : public Component {
public:
    static inline Ref<GameServer> Instance;
    static constexpr int Port = 7700;
    static constexpr std::array Transport{4, 500, 10000, 256, 10, 0}; // what clients are to use

    int port = Port, mostPlayers = 24;
    ServerInfo info;
    bool quiet = false; // takes connections but never answers
    /// How bad the way to the guests is.
    struct {
        float delay = 0, varies = 0; // seconds, and at most so many more
        float loses = 0;             // share of the unreliable messages, in both directions
    } line;

    // What is there
    std::vector<Guest> guests;
    MPVehiclesList vehicles;
    std::map<int, int> objects;     // changed statuses
    std::map<int, float> fireworks; // when they began
    CandySpawnMessage candy;        // the one hidden now
    int sent = 0;                   // messages
    std::vector<std::string> talk;
    std::function<void(std::span<const std::uint8_t>)> overhears; // every message that arrives

    int Online() const;
    int AddVehicle(int model, Vec3 position, float heading); // its number
    void Send(const Guest &to, const NetMsg &message, int channel = 0);
    void SendToAll(const NetMsg &message, int except = 0, int channel = 0);
    void Command(const Guest &to, int command, int argument, int value);
    void CommandAll(int command, int argument, int value, int except = 0);
    void ThrowOut(int playerNumber, int reason); // server command 1 with this argument
    void HangUp();                               // breaks every connection without a word
    Guest *Find(int playerNumber);
    void Take(Guest &from, std::span<const std::uint8_t> bytes);

private:
    void OnCreated() override;
    void OnStart() override;
    void OnFrame() override;

    void Poll();
    void Left(int connection);
    void Drop(int connection);
    void Carry(int connection, int channel, std::vector<std::uint8_t> bytes);
    void Probe();
    void PassOnPositions();

    // game_server_answers.cpp
    void OnJoin(Guest &from, const JoinRequestMessage &message);
    void OnOwnRecord(Guest &from, const PlayerInfoListMessage &message);
    void OnPositions(Guest &from, const PositionsUpdateMessage &message);
    void OnCommand(Guest &from, const ClientCommandMessage &message);
    void OnAdminCommand(Guest &from, const AdminCommandMessage &message);
    void OnVehicleAction(Guest &from, const VehicleActionMessage &message);
    void OnShooting(Guest &from, const ShootingInfoMessage &message);
    void OnHealth(Guest &from, const PlayerHealthMessage &message);
    void AskForExplosions();
    void OnGrenadeThrow(Guest &from, const GrenadeThrowMessage &message);
    void OnGrenadeConfirmation(Guest &from, const GrenadeConfirmationMessage &message);
    void OnChat(Guest &from, const ChatMessage &message);
    void OnPrivateMessage(Guest &from, const PrivateMessage &message);
    void OnObjectRequest(Guest &from, const ObjectStatusRequestMessage &message);
    void OnPing(Guest &from, const PingListMessage &message);
    void OnTeleport(Guest &from, const TeleportMessage &message);

    void TellSettings();
    void TellVehicles(const Guest &to, int only = -1);
    void TellRecord(const Guest &about, int changes, int except = 0);
    void TellHealth(const Guest &about, int cause);
    void TellState(const Guest &to, const MPVehicleInfo &vehicle);
    void Hurt(Guest &victim, int killer, int weapon, float damage);
    void LeaveSeat(const Guest &guest);
    void LendParked(const Guest &driver, Vec3 place);
    void SetObject(int object, int status);

    std::unique_ptr<TransportHost> transport;
    double lastPositions = 0, lastProbe = 0;
    // Everything that was told since it was passed on last
    std::vector<PlayerPositionInfo> movedPlayers;
    std::vector<VehiclePositionInfo> movedVehicles;
    std::vector<ObjectPositionInfo> movedObjects;
    struct Thrown {
        int thrower, number;
        float explodes;
        bool asked = false; // whom it reaches
    };
    std::vector<Thrown> grenades;
    struct Late {
        int connection, channel;
        std::vector<std::uint8_t> bytes;
    };
    std::multimap<float, Late> underWay; // on a bad line, by the time when they leave
    float lastReliable = 0;
    Random luck{1};
    float clock = 0; // 0 to 655 seconds
};

}
