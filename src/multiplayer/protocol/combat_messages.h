/*
 * Declares the messages about shots, kills, health, weapons and grenades. Each passes its `Number`
 * to `NetMsg` and describes its content in `Fields`, which serves both directions, so a changed
 * member needs the same change there. A grenade's number goes together with its thrower or owner
 * through throw, confirmation and explosion.
 */
#pragma once

#include "multiplayer/protocol/net_msg.h"

namespace game {

// Goes both ways: a client lists what it hit, the server answers with health. Without either list
// the shooter, the firing state and the time still count.
class ShootingInfoMessage : public NetMsg {
public:
    static constexpr int Number = 11;

    ShootingInfoMessage() : NetMsg(Number) {}
    // Holds in both directions: a sender with more hits sends none, and a reader drops the
    // message.
    static constexpr int MostHits = 10;
    static constexpr int Reaper = 250; // as a target

    struct Hit {
        int target = 0;
        engine::Vec3 point = engine::Zero;
    };
    int shooter = 0;
    bool firing = false;
    float time = 0;
    std::vector<Hit> hits;                 // a client's
    std::vector<PlayerHealthEntry> health; // the server's; a message has one list or the other
    void Fields(MessageFields &fields) override;
};

class KillMessage : public NetMsg {
public:
    static constexpr int Number = 12;

    KillMessage() : NetMsg(Number) {}
    int killer = 0, weapon = 0, victim = 0;
    void Fields(MessageFields &fields) override;
};

class PlayerHealthMessage : public NetMsg {
public:
    static constexpr int Number = 17;

    PlayerHealthMessage() : NetMsg(Number) {}
    // `Player` is negative, so the cause travels as a signed byte.
    enum Cause : int { Player = -1, News = 0, Reaper = 1, OwnReport = 2 };
    float time = 0;
    int cause = News;
    std::vector<PlayerHealthEntry> players;
    void Fields(MessageFields &fields) override;
};

class WeaponsDataMessage : public NetMsg {
public:
    static constexpr int Number = 18;

    WeaponsDataMessage() : NetMsg(Number) {}
    // The same pair serves both teams; which team it belongs to follows from the list it is in.
    struct Entry {
        int weapon = 0;
        int value = 0;
    };
    std::vector<Entry> robbers, cops;
    void Fields(MessageFields &fields) override;
};

class GrenadeThrowMessage : public NetMsg {
public:
    static constexpr int Number = 20;

    GrenadeThrowMessage() : NetMsg(Number) {}
    int thrower = 0, grenadeId = 0;
    int kind = 0; // 1 grenade, 2 stun grenade
    int hold = 0; // not 0: it stays in the hand for half a second
    engine::Vec3 start = engine::Zero;
    void Fields(MessageFields &fields) override;
};

/// Kinds of an explosion.
namespace explosion {
// `GrenadeConfirmationMessage::Fields` accepts the range from the first to the last, so a new kind
// has to extend it without a gap. A throw uses the same 1 and 2.
enum : int { Grenade = 1, StunGrenade = 2, AtAPlace = 3 };
}

/// What a client saw an explosion reach.
class GrenadeConfirmationMessage : public NetMsg {
public:
    // The server asks for it with its command `ConfirmGrenade`.
    static constexpr int Number = 21;

    GrenadeConfirmationMessage() : NetMsg(Number) {}
    enum Target : int { Other = 0, Vehicle = 1, Character = 2 };
    int kind = 0, owner = 0, grenadeId = 0;
    // Entries at the same place belong together: kind 1 with id 7 is vehicle 7.
    std::vector<int> targetKinds, targetIds;
    bool hasPosition = false;
    engine::Vec3 position = engine::Zero;
    void Fields(MessageFields &fields) override;
};

class GrenadeExplosionMessage : public NetMsg {
public:
    static constexpr int Number = 22;

    GrenadeExplosionMessage() : NetMsg(Number) {}
    int kind = 0, owner = 0, grenadeId = 0;
    float time = 0;
    std::vector<PlayerHealthEntry> health;
    // Without it the position is not sent, and a reader leaves `position` as it was.
    bool hasPosition = false;
    engine::Vec3 position = engine::Zero;
    void Fields(MessageFields &fields) override;
};

}
