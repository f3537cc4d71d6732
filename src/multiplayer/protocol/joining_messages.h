#pragma once

#include "multiplayer/mp_players_list.h"
#include "multiplayer/protocol/net_msg.h"
#include "multiplayer/server_info.h"

namespace game {

/// What the server orders or tells; `server_command` names the commands.
class ServerCommandMessage : public NetMsg {
public:
    static constexpr int Number = 1;

    ServerCommandMessage() : NetMsg(Number) {}
    int command = 0, argument = 0;
    std::vector<int> values{0}; // at least one
    void Fields(MessageFields &fields) override;
};

class ClientCommandMessage : public NetMsg {
public:
    static constexpr int Number = 2;

    ClientCommandMessage(int command = 0, int argument = 0, int value = 0)
        : NetMsg(Number), command(command), argument(argument), value(value) {}
    int command, argument, value;
    void Fields(MessageFields &fields) override;
};

class JoinRequestMessage : public NetMsg {
public:
    static constexpr int Number = 3;

    JoinRequestMessage() : NetMsg(Number) {}
    int joinNumber = 0, clanId = 0;
    std::string userId, password;
    void Fields(MessageFields &fields) override;
};

/// The answer to joining, and later every change of the settings. What it lacks keeps its value.
class ServerInfoMessage : public NetMsg {
public:
    static constexpr int Number = 4;

    ServerInfoMessage() : NetMsg(Number) {}
    int playerNumber = 0, accountId = 0;
    ServerInfo serverInfo;
    void Fields(MessageFields &fields) override;
};

class PlayerInfoListMessage : public NetMsg {
public:
    static constexpr int Number = 5;

    PlayerInfoListMessage() : NetMsg(Number) {}
    std::vector<MPPlayerInfo> players;
    void Fields(MessageFields &fields) override;
};

struct PlayerStatusEntry {
    int player = 0, health = 0, armour = 0, weapon = 0, drugged = 0, handcuffed = 0;
};
class PlayerStatusListMessage : public NetMsg {
public:
    static constexpr int Number = 8;

    PlayerStatusListMessage() : NetMsg(Number) {}
    std::vector<PlayerStatusEntry> players;
    void Fields(MessageFields &fields) override;
};

/// What everybody carries from robberies. Who is not listed carries nothing.
class HeistMoneyListMessage : public NetMsg {
public:
    static constexpr int Number = 19;

    HeistMoneyListMessage() : NetMsg(Number) {}
    struct Entry {
        int player = 0;
        float money = 0;
    };
    std::vector<Entry> players;
    void Fields(MessageFields &fields) override;
};

/// Goes back at once without its lists, so that the server can measure the way.
class PingListMessage : public NetMsg {
public:
    static constexpr int Number = 24;

    PingListMessage() : NetMsg(Number) {}
    int probe = 0;
    std::vector<int> players, pings; // milliseconds
    void Fields(MessageFields &fields) override;
};

class ClientReportMessage : public NetMsg {
public:
    static constexpr int Number = 35;

    ClientReportMessage() : NetMsg(Number) {}
    int kind = 0;
    std::string text;
    void Fields(MessageFields &fields) override;
};

}
