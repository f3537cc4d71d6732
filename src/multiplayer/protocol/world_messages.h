#pragma once

#include "multiplayer/protocol/net_msg.h"

#include <array>

namespace game {

class ObjectStatusListMessage : public NetMsg {
public:
    static constexpr int Number = 15;

    ObjectStatusListMessage() : NetMsg(Number) {}
    static constexpr int MostThatFit = 170;
    struct Entry {
        int object = 0, status = 0;
    };
    std::vector<Entry> objects;
    void Fields(MessageFields &fields) override;
};

class ObjectStatusRequestMessage : public NetMsg {
public:
    static constexpr int Number = 23;

    ObjectStatusRequestMessage() : NetMsg(Number) {}
    static constexpr int Most = 255;
    std::vector<int> objects;
    void Fields(MessageFields &fields) override;
};

/// How an online robbery stands.
struct HeistData {
    int heist = 0;
    int currentMoney = 0, heistStep = 0;
    float sinceFinish = 0; // seconds
    std::array<std::uint8_t, 5> crew{};
    void Fields(MessageFields &fields);
};
class HeistsUpdateMessage : public NetMsg {
public:
    static constexpr int Number = 16;

    HeistsUpdateMessage() : NetMsg(Number) {}
    std::vector<HeistData> heists;
    void Fields(MessageFields &fields) override;
};

/// How the robberies of houses stand. How much loot and how many safes a house has stands with the house.
class HouseHeistsDataMessage : public NetMsg {
public:
    static constexpr int Number = 31;

    struct Layout {
        int loot = 0, safes = 0;
    };
    struct Safe {
        int state = 0; // 0 not there, 1 there, 2 drill mounted, 3 drilling, 4 open, 5 emptied
        float money = 0;
    };
    struct House {
        int house = 0;
        int begun = 0;                  // 0 no; otherwise seconds ago + 100
        std::vector<std::uint8_t> loot; // 0 hidden, 1 there, 2 stolen
        std::vector<Safe> safes;
    };

    explicit HouseHeistsDataMessage(std::vector<Layout> layouts) : NetMsg(Number), layouts(std::move(layouts)) {}
    std::vector<Layout> layouts; // of all houses
    std::vector<House> houses;
    void Fields(MessageFields &fields) override;
};

class PropertyOfferMessage : public NetMsg {
public:
    static constexpr int Number = 33;

    PropertyOfferMessage() : NetMsg(Number) {}
    int type = 0, property = 0; // type 1 house, 2 business
    int offer = 0;              // dollars
    void Fields(MessageFields &fields) override;
};

class GrimReaperUpdateMsg : public NetMsg {
public:
    static constexpr int Number = 36;

    GrimReaperUpdateMsg() : NetMsg(Number) {}
    bool active = false;
    engine::Vec3 position = engine::Zero;
    float heading = 0;
    int attack = 0, update = 0;
    bool hasHit = false;
    float hitTime = 0;
    PlayerHealthEntry hit;
    void Fields(MessageFields &fields) override;
};

class CandySpawnMessage : public NetMsg {
public:
    static constexpr int Number = 37;

    CandySpawnMessage() : NetMsg(Number) {}
    int candy = 0, type = 0, place = 0;
    int reward = 0;
    void Fields(MessageFields &fields) override;
};

/// What a client and a ping server tell each other, on a connection of their own.
class PingServerMessage {
public:
    enum Number : int { Hello = 37, Unreliable = 38, Reliable = 39, Result = 40 };
    int OP = Hello;
    int value = 0;
    std::vector<std::uint8_t> Serialize() const;
    bool Deserialize(std::span<const std::uint8_t> bytes);
};

}
