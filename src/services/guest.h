#pragma once

#include "multiplayer/mp_players_list.h"

#include <map>

namespace services {

using namespace game;

/// Somebody who plays on a game server.
struct Guest {
    int connection = 0;
    int account = 0;    // in the records
    MPPlayerInfo info;  // its number is 0 until he has joined
    double arrived = 0; // game time
    int Number() const { return info.connId; }
    Team TheTeam() const { return static_cast<Team>(info.playerTeam); }
    bool IsRobber() const { return info.playerTeam == game::Number(Team::Robbers); }
    bool IsCop() const { return info.playerTeam == game::Number(Team::Cops); }

    // Life
    float health = 100, armour = 0; // sent rounded up
    int weapon = 0;                 // in his hand
    bool handcuffed = false;
    double tasered = 0, drugged = 0; // until then, game time
    bool IsSpawned() const { return info.isSpawned == 1; }
    bool Lives() const { return IsSpawned() && health > 0; }
    bool IsFree() const; // lives and has his hands free

    // Where he is
    PlayerPositionInfo place;   // the newest
    bool placeRepeated = false; // to everybody, since he stands
    int vehicle = -1, seat = 0;
    int house = -1;
    Vec3 camera = Zero; // with which he films
    double filmed = -9999;
    Vec3 Eyes() const;
    double jumped = -9999; // when he moved faster than anybody can: nothing near is granted then
    float stride = 0;      // metres that he could have gone and did not
    int confirmedTeleport = 0;
    double teleported = -9999; // when an administrator or his crew's robbery moved him
    Vec3 teleportedTo = Zero;

    // What he carries from robberies and houses, and how long he is still sought for it
    int loot = 0;     // dollars
    float wanted = 0; // seconds

    // Wounds and help; times are game time
    std::map<int, double> hurtBy; // players, and when
    double hurt = -9999;
    float shots = 1; // that his weapon could have fired by now and did not
    double lastShot = 0;
    double diedAt = 0, waitsForHelp = 0; // until then; 0: he does not
    struct {
        int kind = 0; // as in the game's button; 0: none
        double since = 0;
        int told = 0; // percent
    } holds;
    double readyToHelp = -9999; // when he had held the button for reviving long enough
    struct {
        int cop = 0;
        float seconds = 0;
        double last = 0, warned = 0;
    } cuffing; // that he suffers
    double cuffedAt = 0;

    enum class Going { No, Respawns, ChangesTeam, Leaves, Lost } going = Going::No; // lost: the connection broke off

    int reports = 0;           // that he has sent about others
    bool looksWait = false;    // the others have not heard of his new ones
    double videoSince = -9999; // when he wanted to watch one

    // The line to him
    bool saidGoodbye = false;       // left by himself, or was sent away
    int ping = 1;                   // milliseconds
    double probed = 0;              // when, 0: not under way
    double active = 0;              // when he did something last
    float allowance = 120;          // messages that he may still send at once
    std::map<int, double> lastTime; // that he did something, by `rights::InTime`
    double lastMessage = 0, lastTooMany = -9999, tooManySince = 0;
};

}
