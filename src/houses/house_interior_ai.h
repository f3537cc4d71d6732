#pragma once

#include "core/game.h"
#include "engine/navigation.h"

namespace game {

class InteriorConfig;
class Player3RDCharacter;

/// Leads a member of the player's crew through the doors of houses, after him. Houses lie below the city, and no way
/// on foot leads there.
class HouseInteriorAI : public Component {
public:
    // What the answer may be besides a point to walk to
    static constexpr Vec3 Handled{1, 1, 1}, NothingToDo{0, 0, 0};

    Ref<Player3RDCharacter> character;
    Vec3 targetPoint = Zero;
    NavPath path;
    Ref<Door> entryDoor, lastEntryDoor;
    std::vector<Ref<Door>> unreachableDoors;
    float entryDoorChoiceTime = 0;
    int exitIndex = -1; // among the doors of the layout

    Vec3 GetHouseInteriorDestination(Vec3 target);
    void CameOut(int house) { leftHouse = house; } // as the player, who may go on as somebody else
    void ResetState();
    void ChooseEntryDoor(InteriorConfig *interior);
    void ChooseExitDoor(int interiorId);
    Vec3 FindStandingSpot(Vec3 point, Vec3 angles) const; // beside an arrival point; zero: none is free

    static Vec3 ExitDoorPosition(int interiorId, int door); // where it stands inside
    static Vec3 ExitTeleportPosition(int interiorId, int door);
    static Quat ExitTeleportRotation(int interiorId, int door);

private:
    void OnSetUp() override;
    Vec3 GoIn();
    Vec3 GoOut(int interiorId, Vec3 target);
    Vec3 LeaveBy(int interiorId, int door);
    Vec3 ComeDown(Vec3 target);
    int DoorDownstairs(int interiorId, Vec3 from, Vec3 target) const;
    bool Near(Vec3 point) const;
    bool Armed() const;
    void Arrive(Vec3 spot, Quat rotation);

    int leftHouse = -1; // by one of its doors, and has not walked on since
};

}
