/*
 * Declares messages about what people write and about what clans and administrators do. Each type
 * hands its Number to NetMsg, and that number tells one kind from another, so no two may share it.
 * The contents are plain public members with starting values: a sender fills them, and after
 * reception the game finds them there. The Fields override names the members to a MessageFields,
 * one method for both reading and writing. Both ends must therefore agree on it.
 */
#pragma once

#include "multiplayer/protocol/dnm_data.h"
#include "multiplayer/protocol/net_msg.h"

namespace game {

// The numbers follow from the order, White 0 to Orange 7, so a color put in the middle would shift
// those behind it.
enum class ChatColor : int { White, Red, RobberGrey, CopBlue, RobberGreen, RobberRed, CopBlueBr, Orange };

/// What somebody has written, safe to show between tags: "<" opens none, and odd signs become blanks.
std::string ShownText(const std::string &received);

class ChatMessage : public NetMsg {
public:
    static constexpr int Number = 13;

    ChatMessage() : NetMsg(Number) {}
    // Counts from 1, so a chat of 0 names neither kind. Being unscoped, its values fit the plain
    // int that travels.
    enum Chat : int { Public = 1, Team = 2 };
    int sender = 0, color = 0, chat = Public;
    std::string text;
    void Fields(MessageFields &fields) override;
};

class PrivateMessage : public NetMsg {
public:
    static constexpr int Number = 14;

    PrivateMessage() : NetMsg(Number) {}
    int player = 0; // to whom; received: from whom
    std::string text;
    void Fields(MessageFields &fields) override;
};

class PlayerReportMessage : public NetMsg {
public:
    static constexpr int Number = 30;

    PlayerReportMessage() : NetMsg(Number) {}
    int player = 0;
    std::string name, reason;
    bool includeChat = false;
    void Fields(MessageFields &fields) override;
};

class ClanListMessage : public NetMsg {
public:
    static constexpr int Number = 27;

    ClanListMessage() : NetMsg(Number) {}
    struct Entry {
        int clanId = 0, updates = 0;
        // The color is text, not a number: six digits without a sign in front.
        std::string name, tag, color = "FFFFFF";
        int totalLevel = 0;
    };
    std::vector<Entry> clans;
    void Fields(MessageFields &fields) override;
};

class ClanRanksMessage : public NetMsg {
public:
    static constexpr int Number = 28;

    ClanRanksMessage() : NetMsg(Number) {}
    // Kept apart from the names. The class does not tie the two lengths together, so whoever fills
    // or reads both has to mind that.
    std::vector<int> permissions;
    std::vector<std::string> names;
    void Fields(MessageFields &fields) override;
};

class ClanMemberRanksMessage : public NetMsg {
public:
    static constexpr int Number = 29;

    ClanMemberRanksMessage() : NetMsg(Number) {}
    // An entry left at its starting values says that somebody has gone; for those who stay the
    // rank must be filled in.
    struct Entry {
        int player = 0, rank = 0; // rank 0: no longer a member
    };
    std::vector<Entry> members;
    void Fields(MessageFields &fields) override;
};

class AdminCommandMessage : public NetMsg {
public:
    static constexpr int Number = 25;

    // The 0 of a message made without a command matches none of the commands below.
    AdminCommandMessage(int command = 0) : NetMsg(Number), command(command) {}
    enum Command : int { GameSettings = 1, TimeWeather = 2, KickOrBan = 3, SpawnVehicle = 4, ClanKick = 5 };
    int command;
    DnmData data;
    void Fields(MessageFields &fields) override;
};

class BannedPlayersMessage : public NetMsg {
public:
    static constexpr int Number = 26;

    BannedPlayersMessage() : NetMsg(Number) {}
    // A new message adds. Whoever sends a list that takes the place of the old one has to set
    // Replace.
    enum Kind : int { Add = 1, Remove = 2, Replace = 3 };
    struct Entry {
        int number = 0;
        std::string name;
    };
    int kind = Add;
    std::vector<Entry> players;
    void Fields(MessageFields &fields) override;
};

class TeleportMessage : public NetMsg {
public:
    static constexpr int Number = 34;

    TeleportMessage() : NetMsg(Number) {}
    int player = 0;
    // Starts as true, so a teleport without the vehicle must clear it.
    bool withVehicle = true;
    engine::Vec3 position = engine::Zero;
    void Fields(MessageFields &fields) override;
};

}
