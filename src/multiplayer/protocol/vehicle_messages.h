/*
 * Declares the messages that keep vehicles alike for all players: a list with their places, single
 * actions, and the movements of a water cannon. The members hold ordinary numbers; the Fields
 * methods choose the narrower forms that travel.
 */
#pragma once

#include "multiplayer/protocol/net_msg.h"

namespace game {

class VehicleListMessage : public NetMsg {
public:
    static constexpr int Number = 9;

    VehicleListMessage() : NetMsg(Number) {}
    struct Place {
        engine::Vec3 position = engine::Zero, angles = engine::Zero; // whole degrees
    };
    struct Entry {
        int vehicle = 0, model = 0;
        int color = 0;
        Place spawn;
        bool hasMoved = false;
        Place now; // if so
    };
    std::vector<Entry> vehicles;
    bool spawnNow = false;
    void Fields(MessageFields &fields) override;
};

// One type for all kinds of action. Each kind fills just a few members and the others stay 0:
// Fuel, for example, uses only vehicle and fuel.
struct VehicleActionEntry {
    int player = 0, vehicle = 0, authority = 0, seat = 0;
    std::vector<std::uint8_t> seats;
    int siren = 0;
    float fuel = 0;
};
class VehicleActionMessage : public NetMsg {
public:
    static constexpr int Number = 10;

    VehicleActionMessage() : NetMsg(Number) {}
    // These numbers travel as a byte, so they must stay as they are; 4 has no meaning here.
    enum Kind : int { Enter = 1, Exit = 2, State = 3, Siren = 5, Authority = 6, Fuel = 7, SeatLists = 8 };
    // The highest bit of the byte that carries the siren, which leaves 0 to 127 for the status
    // itself.
    static constexpr int Moment = 128; // in the siren's status: a signal that is not remembered

    int kind = 0;
    std::vector<VehicleActionEntry> vehicles; // one, but for the seat lists
    void Fields(MessageFields &fields) override;
};

class FiretruckCannonMessage : public NetMsg {
public:
    static constexpr int Number = 32;

    FiretruckCannonMessage() : NetMsg(Number) {}
    float time = 0;
    int vehicle = 0;
    float turn = 0, lift = 0; // degrees
    bool spraying = false;
    void Fields(MessageFields &fields) override;
};

}
