#pragma once

#include "core/game.h"

namespace game {

struct SpotInfo {
    Vec3 position = Zero;
    float lastUsed = 0; // game time; 0: free
};

/// A spot held by somebody. Reads as none once its group is gone.
struct WaitingSpot {
    int groupId = 0, spot = -1;
};

/// Places where computer characters stand and wait, in groups: around a house, before a business.
class WaitingSpots : public Component {
public:
    static inline Ref<WaitingSpots> Instance;

    struct GroupInfo {
        int id = 0; // from 1 upward
        Vec3 position = Zero;
        std::vector<SpotInfo> spots;
    };
    std::vector<GroupInfo> groups;
    int lastGroupId = 0;

    // Groups
    int AddGroup(Vec3 centre, bool listPosition); // the group's place in the list, or its id
    int GetGroupListIndex(int id) const;          // -1: none
    void AddSpots(int listPosition, std::vector<SpotInfo> spots);
    void RemoveGroup(int id);

    // Spots; each stays reserved for ten seconds after its last use
    WaitingSpot GetNearestSpot(Vec3 point, int groupId = -1) const; // -1: of any group
    bool Exists(WaitingSpot spot);
    void UpdateSpot(WaitingSpot spot);
    void RemoveOwner(WaitingSpot spot);
    Vec3 SpotPosition(WaitingSpot spot);

private:
    void OnCreated() override;
    SpotInfo *Find(WaitingSpot spot);
};

/// One group of the scene; its children are the spots.
class WaitingSpotsGroup : public Component {
private:
    void OnStart() override;
};

}
