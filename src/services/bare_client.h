#pragma once

#include "engine/transport.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/protocol/message_fields.h"

#include <map>
#include <span>

namespace game {
class NetMsg;
}

namespace services {

using namespace game;

/// Another player on the game server, made of the same messages but without a city: he walks, drives, shoots and talks
/// as he is told.
class BareClient : public Component {
public:
    std::string name = "Max", password;
    std::string key; // of an account; without one the server must welcome everybody
    int port = 0;    // of the game server; 0: the usual one
    Team team = Team::Robbers;
    int character = -5; // the second ready-made one

    float gains = 0; // metres a second more each second, as cars start; 0: at full speed at once

    int number = 0;        // 0 before he is in
    int refused = 0;       // why the server sent him away
    double diedAt = 0;     // game time; 0: he lives
    MPPlayersList players; // as he knows them
    std::vector<std::string> heard;
    std::map<int, int> received;                            // messages by their number
    std::map<int, std::vector<std::pair<int, int>>> orders; // argument and value of server commands, by their number
    std::map<int, int> objects;                             // statuses that he was told
    std::map<int, std::pair<int, int>> health;              // and armour, of players

    std::function<void(std::span<const std::uint8_t>)> overhears; // every message that arrives

    BareClient();
    ~BareClient() override;

    void Send(const NetMsg &message, int channel = 0);
    void Command(int command, int argument, int value);
    void Spawn(Vec3 position, float heading);
    void Join(); // as he does by himself at first
    void Leave();
    void Say(const std::string &text);
    void Draw(int weapon); // into his hand
    /// Fires it; `target` is the player who is hit there, or 0.
    void Shoot(int target = 0, Vec3 point = Zero);
    /// Goes along these points, sending his place as games do.
    void Walk(std::vector<Vec3> points, float speed = 1.8f);
    void SitIn(int vehicleNumber, int seat);
    void Drive(std::vector<Vec3> points, float speed); // the vehicle at whose wheel he sits
    bool Arrived() const { return way.empty(); }
    Vec3 Place() const { return place; }

private:
    void OnStart() override;
    void OnFrame() override;
    void Take(std::span<const std::uint8_t> bytes);
    void TellRecord();
    void Move();
    void TellPlace(bool moves);

    std::unique_ptr<TransportHost> transport;
    int connection = -1;
    bool spawned = false;
    Vec3 place = Zero;
    float heading = 0, pace = 0, speed = 0; // wanted and present one
    std::vector<Vec3> way;                  // the next point last
    int vehicle = -1;
    float clock = 0, standing = 0;
    double lastTold = 0;
};

}
