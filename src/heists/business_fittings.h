#pragma once

#include "heists/business_places.h"

namespace game {

class SpecialObject;
class TheDrill;
class TheExplosion;
class VaultDoorPieces;

/// A drawer of a till, with the notes in it.
class Till {
public:
    Ref<SceneObject> drawer, cash;
    std::optional<Vec3> closedPosition; // local
    bool opened = false;

    void TakeDrawer(SceneObject &piece);
    void Close();
    Routine OpenDrawer();
};

/// A safe that is drilled open.
class DrilledSafe {
public:
    struct DoorTurn {
        float closed, openLow, openHigh; // degrees
    };
    explicit DrilledSafe(DoorTurn door) : doorTurn(door) {}

    Ref<Body> safeDoor;
    Ref<TheDrill> theDrill;
    Vec3 safeDoorTurnSpeed{0, -50, 0}; // degrees a second

    void TakeDoor(SceneObject &piece);
    void TakeDrill(SceneObject &piece);
    void CloseDoor();
    Routine OpenSafeDoor();
    void HangDrill();           // on the closed door
    void LayDrill(Vec3 before); // beside the open safe, seen from who stands there
    void LayDrill(const HeistSpot &place);

private:
    DoorTurn doorTurn;
    std::optional<Pose> drillRest;
};

/// A vault whose round door is blown open.
class Vault {
public:
    enum State { Closed, Mined, Open, Emptied };
    State state = Closed;
    Ref<SceneObject> safeDoor, theBombs, theCash, theCashChange;
    Ref<TheExplosion> theExplosion;
    Ref<VaultDoorPieces> vaultDoorPieces;

    void Take(SpecialObject &piece);
    void Set(State now); // at once
    void Blow();

private:
    void Show() const;
};

constexpr DrilledSafe::DoorTurn SafeAtBets{180, 0, 80}, SafeAtJewels{0, 10, 280};
constexpr HeistSpot DrillAtJewels{{29.704f, 3.257f, 717.285f}, {-90, 0, 50}}; // beside the open safe

}
