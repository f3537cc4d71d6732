#pragma once

#include "engine/random.h"
#include "engine/transport.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/server_info.h"
#include "services/guest.h"
#include "services/places.h"
#include "services/records.h"

#include <array>
#include <functional>
#include <list>
#include <span>

namespace game {
class AdminCommandMessage;
class ClientCommandMessage;
class JoinRequestMessage;
class NetMsg;
class PingListMessage;
class PositionsUpdateMessage;
}

namespace services {

class Festivals;
class Fights;
class Houses;
class Office;
class People;
class Purse;
class Robberies;
class Subject;
class Things;
class Vehicles;
class Wanted;

/// A game server: it decides, games only ask and show. It keeps the connections and hands each message to the subject
/// concerned. Who sends is known by his connection, whatever the message says.
class GameServer : public Component {
public:
    static constexpr int Port = 7700;
    static constexpr std::array Transport{4, 500, 10000, 256, 10, 0}; // what clients are to use

    // Set before it starts
    int id = 0; // in the list of servers; 0: the next free one
    int region = 1;
    int port = Port; // 0: any; once it runs: something else uses it
    int mostPlayers = 24;
    int owner = 0; // account of who made a private game
    ServerInfo info;
    bool quiet = false;       // takes connections but never answers
    bool welcomesAll = false; // who has no account gets one, as in tests and the tour, where nobody logs in
    /// How bad the way to the guests is.
    struct {
        float delay = 0, varies = 0; // seconds, and at most so many more
        float loses = 0;             // share of the unreliable messages, in both directions
    } line;

    CityPlaces places;
    /// Gives a new server its places and parked cars. Set by whoever knows the city.
    static inline std::function<void(GameServer &)> furnish;

    // The subjects
    std::unique_ptr<Wanted> wanted;
    std::unique_ptr<Fights> fights;
    std::unique_ptr<Robberies> robberies;
    std::unique_ptr<Houses> houses;
    std::unique_ptr<Vehicles> cars;
    std::unique_ptr<Things> things;
    std::unique_ptr<Purse> purse;
    std::unique_ptr<People> people;
    std::unique_ptr<Office> office;
    std::unique_ptr<Festivals> festivals;

    // What is there
    std::shared_ptr<Records> records = Records::Shared();
    std::list<Guest> guests; // also those who have not joined yet
    MPVehiclesList vehicles;
    float clock = 0;                                              // 0 to 655 seconds; stamps whatever carries health
    std::int64_t sent = 0;                                        // messages
    std::function<void(std::span<const std::uint8_t>)> overhears; // every message that arrives

    GameServer();
    ~GameServer() override;

    int Online() const;
    Guest *Find(int playerNumber);                           // none: nobody there has it
    int AddVehicle(int model, Vec3 position, float heading); // its number

    // Sending. All: everybody who has joined
    void Send(const Guest &to, const NetMsg &message, int channel = 0);
    void SendToAll(const NetMsg &message, int except = 0, int channel = 0);
    void Command(const Guest &to, int command, int argument, int value);
    void CommandAll(int command, int argument, int value, int except = 0);
    void SendSettings(const Guest &to); // as they are
    void TellSettings();                // they have changed
    void TellPlaces(const Guest &to);   // of everybody: who stands still sends none

    void Drop(Guest &guest);                                     // ends the connection once all is sent
    void HangUp();                                               // breaks every connection without a word
    bool Take(Guest &from, std::span<const std::uint8_t> bytes); // false: there is no such message
    /// Tells all subjects that his present life, team or visit is over.
    void Gone(Guest &guest, Guest::Going why);
    void EachSubject(const std::function<void(Subject &)> &call);

private:
    void OnCreated() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroyed() override;

    void Announce(); // in the list of servers
    void Poll();
    void Left(int connection);
    void Carry(int connection, int channel, std::span<const std::uint8_t> bytes);
    bool MaySend(Guest &from);
    void Probe();
    void PassOnPositions();
    void EverySecond();
    void RepeatPlace(Guest &guest);

    void OnJoin(Guest &from, const JoinRequestMessage &message);
    void OnPositions(Guest &from, const PositionsUpdateMessage &message);
    void OnPing(Guest &from, const PingListMessage &message);
    void OnCommand(Guest &from, const ClientCommandMessage &message);

    std::unique_ptr<TransportHost> transport;
    std::map<int, Guest *> connected; // by connection
    double lastPositions = 0, lastProbe = 0, lastSecond = 0, emptySince = 0;
    struct Moved;
    std::array<std::vector<Moved>, 3> moved; // since places were passed on last: players, vehicles, things
    int round = 0;                           // of passing them on
    struct Late {
        int connection, channel;
        std::vector<std::uint8_t> bytes;
    };
    std::multimap<double, Late> underWay; // on a bad line, by the time when they leave
    double lastReliable = 0;
    Random luck{1};
};

}
