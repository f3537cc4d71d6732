#pragma once

#include "multiplayer/position_records.h"
#include "multiplayer/protocol/net_msg.h"

namespace game {

/// Everything that moves all the time. Its records are made once and used again.
class PositionsUpdateMessage : public NetMsg {
public:
    static constexpr int Number = 6, MostVehicles = 30, MostObjects = 20;
    static constexpr int Header = 4; // bytes: its number, and how many records of each kind follow
    static constexpr int LongestRecord = 45;
    explicit PositionsUpdateMessage(int playerSlots);

    std::vector<PlayerPositionInfo> players; // by the server's limit
    std::vector<VehiclePositionInfo> vehicles{MostVehicles};
    std::vector<ObjectPositionInfo> objects{MostObjects};
    int playerCount = 0, vehicleCount = 0, objectCount = 0; // in use, from the start

    PositionsUpdateMessage &Clear();
    // False when there is no room left for it
    bool AddPlayer(const PlayerPositionInfo &record);
    bool AddVehicle(const VehiclePositionInfo &record);
    bool AddObject(const ObjectPositionInfo &record);
    void Fields(MessageFields &fields) override;

private:
    bool Reserve(int bytes);
    int length = Header;
};

}
