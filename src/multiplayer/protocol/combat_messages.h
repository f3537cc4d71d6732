#pragma once

#include "multiplayer/protocol/net_msg.h"

namespace game {

class ShootingInfoMessage : public NetMsg {
public:
    ShootingInfoMessage() : NetMsg(11) {}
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
    KillMessage() : NetMsg(12) {}
    int killer = 0, weapon = 0, victim = 0;
    void Fields(MessageFields &fields) override;
};

class PlayerHealthMessage : public NetMsg {
public:
    PlayerHealthMessage() : NetMsg(17) {}
    enum Cause : int { Player = -1, News = 0, Reaper = 1, OwnReport = 2 };
    float time = 0;
    int cause = News;
    std::vector<PlayerHealthEntry> players;
    void Fields(MessageFields &fields) override;
};

class WeaponsDataMessage : public NetMsg {
public:
    WeaponsDataMessage() : NetMsg(18) {}
    struct Entry {
        int weapon = 0;
        int value = 0;
    };
    std::vector<Entry> robbers, cops;
    void Fields(MessageFields &fields) override;
};

class GrenadeThrowMessage : public NetMsg {
public:
    GrenadeThrowMessage() : NetMsg(20) {}
    int thrower = 0, grenadeId = 0;
    int kind = 0; // 1 grenade, 2 stun grenade
    int hold = 0; // not 0: it stays in the hand for half a second
    engine::Vec3 start = engine::Zero;
    void Fields(MessageFields &fields) override;
};

/// Kinds of an explosion.
namespace explosion {
enum : int { Grenade = 1, StunGrenade = 2, AtAPlace = 3 };
}

/// What a client saw an explosion reach.
class GrenadeConfirmationMessage : public NetMsg {
public:
    GrenadeConfirmationMessage() : NetMsg(21) {}
    enum Target : int { Other = 0, Vehicle = 1, Character = 2 };
    int kind = 0, owner = 0, grenadeId = 0;
    std::vector<int> targetKinds, targetIds;
    bool hasPosition = false;
    engine::Vec3 position = engine::Zero;
    void Fields(MessageFields &fields) override;
};

class GrenadeExplosionMessage : public NetMsg {
public:
    GrenadeExplosionMessage() : NetMsg(22) {}
    int kind = 0, owner = 0, grenadeId = 0;
    float time = 0;
    std::vector<PlayerHealthEntry> health;
    bool hasPosition = false;
    engine::Vec3 position = engine::Zero;
    void Fields(MessageFields &fields) override;
};

}
