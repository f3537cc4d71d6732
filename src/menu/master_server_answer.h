#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

namespace game {

/// What the service's list says. It comes from outside and may be cut or damaged anywhere, so it is read as a whole
/// before anything of it is used.
struct MasterServerAnswer {
    struct Server {
        int id = 0, region = 0;
        std::string name, players, mostPlayers, mode, address;
        int playersOnline = 0, maxPlayers = 0, port = 0;
        bool isPrivate = false, locked = false, clansOnly = false;
        std::array<int, 6> transportSettings{};
        bool IsFull() const { return players == mostPlayers; }
    };
    struct Friend {
        int id = 0;
        std::string name;
        int secondsSinceActive = 0, server = 0, clan = 0;
        std::string tag, color; // of the clan
    };
    struct Blocked {
        std::string id, relation, nameThen, nameNow;
    };
    struct Member {
        int id = 0, secondsSinceActive = 0, server = 0;
    };

    std::vector<std::string> regions; // count and fields of each, as PingServers reads them; empty: none were asked for
    std::vector<Server> servers;
    std::vector<Friend> friends; // the last active first
    std::vector<Blocked> blocked;
    int clan = 0;         // 0: none
    int clanRevision = 0; // below 0: removed from it
    int clanNews = 0;     // its changes that the player has not seen
    std::string clanTag, clanColor;
    int clanMembers = 0;
    std::vector<Member> membersOnline;
    bool christmas = false, halloween = false;
    int time = 0; // the service's clock, seconds

    static std::optional<MasterServerAnswer> Read(const std::string &text, bool withRegions);
};

}
