#pragma once

#include "multiplayer/mp_players_list.h"
#include "multiplayer/protocol/net_msg.h"
#include "multiplayer/server_info.h"

namespace game {

/// What the server orders or tells; `server_command` names the commands.
class ServerCommandMessage : public NetMsg {
public:
    ServerCommandMessage() : NetMsg(1) {}
    int command = 0, argument = 0;
    std::vector<int> values{0}; // at least one
    void Fields(MessageFields &fields) override;
};

class ClientCommandMessage : public NetMsg {
public:
    ClientCommandMessage(int command = 0, int argument = 0, int value = 0)
        : NetMsg(2), command(command), argument(argument), value(value) {}
    int command, argument, value;
    void Fields(MessageFields &fields) override;
};

class JoinRequestMessage : public NetMsg {
public:
    JoinRequestMessage() : NetMsg(3) {}
    int joinNumber = 0, clanId = 0;
    std::string userId, password;
    void Fields(MessageFields &fields) override;
};

/// The answer to joining, and later every change of the settings. What it lacks keeps its value.
class ServerInfoMessage : public NetMsg {
public:
    ServerInfoMessage() : NetMsg(4) {}
    int playerNumber = 0, accountId = 0;
    ServerInfo serverInfo;
    void Fields(MessageFields &fields) override;
};

class PlayerInfoListMessage : public NetMsg {
public:
    PlayerInfoListMessage() : NetMsg(5) {}
    std::vector<MPPlayerInfo> players;
    void Fields(MessageFields &fields) override;
};

struct PlayerStatusEntry {
    int player = 0, health = 0, armour = 0, weapon = 0, drugged = 0, handcuffed = 0;
};
class PlayerStatusListMessage : public NetMsg {
public:
    PlayerStatusListMessage() : NetMsg(8) {}
    std::vector<PlayerStatusEntry> players;
    void Fields(MessageFields &fields) override;
};

/// What everybody carries from robberies. Who is not listed carries nothing.
class HeistMoneyListMessage : public NetMsg {
public:
    HeistMoneyListMessage() : NetMsg(19) {}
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
    PingListMessage() : NetMsg(24) {}
    int probe = 0;
    std::vector<int> players, pings; // milliseconds
    void Fields(MessageFields &fields) override;
};

class ClientReportMessage : public NetMsg {
public:
    ClientReportMessage() : NetMsg(35) {}
    int kind = 0;
    std::string text;
    void Fields(MessageFields &fields) override;
};

}
