#pragma once

#include "core/game.h"

namespace game {

class InteriorConfig;

/// One leaf of a door.
struct DoorInfo {
    bool movePos = false, moveRot = false;
    Vec3 closedPos = Zero, openPos = Zero, closedRot = Zero, openRot = Zero; // local
    Ref<SceneObject> doorTransform;
    Ref<BoxCollider> collider;
};

class Door : public Component {
public:
    std::vector<DoorInfo> doors;
    Ref<SceneObject> teleport; // where its user arrives
    Ref<game::InteriorConfig> interiorConfig;
    Ref<NavLink> offMeshLink;
    float speed = 1.2f;
    bool fromVehicle = false;
    Ref<SoundSource> audioSource;         // sounds as long as it moves
    ClipPtr shutClip;                     // when it falls shut
    static inline Event<> LeadsElsewhere; // the player went through to another place
    bool isOpen = false, isMoving = false, isLocked = false;
    bool availableForRobbers = true, availableForCops = true;
    bool waitForInterior = false, wantedOnEnter = false;
    RoutineHandle moveRoutine;
    float coolDownStart = 0;

    void OpenDoor();
    void CloseDoor();
    void FastOpen();
    void FastClose();
    void LockDoor();
    void UnlockDoor();
    bool CanOpen() const;
    bool HaveTeleport() const { return static_cast<bool>(teleport); }
    bool HaveInterior() const;
    void TeleportPosition(Vec3 &position, Vec3 &rotation) const;
    void CoolDown();
    bool IsCoolDown() const;
    bool IsOpen() const { return isOpen; }
    bool FromVehicle() const { return fromVehicle; }
    game::InteriorConfig *InteriorConfig() const;

private:
    void OnDisabled() override;
    void Swing(bool open);
    void Put(bool open);
    void Settle(bool open);
    Routine Move(bool open);
    bool IsBlocked() const;
};

/// Leaves pass through people while they swing: who opens a door stays in front of it.
class LeavesSwingPast : public Component {
    void OnStep() override;
};

}
