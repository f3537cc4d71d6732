#pragma once

#include "multiplayer/position_records.h"
#include "multiplayer/protocol/net_msg.h"

namespace game {

/// Everything that moves all the time. Its records are made once and used again.
class PositionsUpdateMessage : public NetMsg {
public:
    explicit PositionsUpdateMessage(int playerSlots);

    std::vector<PlayerPositionInfo> players; // by the server's limit
    std::vector<VehiclePositionInfo> vehicles{30};
    std::vector<ObjectPositionInfo> objects{20};
    int playerCount = 0, vehicleCount = 0, objectCount = 0; // in use, from the start

    PositionsUpdateMessage &Clear();
    // False when there is no room left for it
    bool AddPlayer(const PlayerPositionInfo &record);
    bool AddVehicle(const VehiclePositionInfo &record);
    bool AddObject(const ObjectPositionInfo &record);
    void Fields(MessageFields &fields) override;

private:
    bool Reserve(int bytes);
    int length = 4;
};

}
