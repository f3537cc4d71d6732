/*
 * Declares the tracker that answers where the player is and which way he faces, and that can be
 * frozen or made to teleport him.
 */
#pragma once

#include "core/game.h"

namespace game {

class PlayerController;

/// The one place that everybody asks where the player is, on foot and in vehicles.
class PlayerPosition : public Component {
public:
    static inline Ref<PlayerPosition> Instance;

    Ref<SceneObject> Player;
    Ref<PlayerController> playerController;
    Ref<Body> trackerBody;
    Ref<WalkerCapsule> characterController;
    Ref<SceneObject> ground; // plate kept under the player
    // Starts frozen: OnFrame follows nothing until UpdatePosition(true) is called.
    bool frozen = true, inVehicle = false;
    Ref<Collider> lastTrigger;
    // What EnteredDoorArea answered for the door entered last. While it is true, OnTriggerStay
    // keeps calling UpdateDoor; leaving a door's area in the vehicle clears it.
    bool doorUsableFromVehicle = false;

    Vec3 position() const;
    Quat rotation() const;
    Vec3 forward() const;
    Vec3 GetPlayerPosition() const { return position(); }
    Vec3 GetPlayerPosition(bool feet) const;
    float GetPlayerRotation() const;
    void UpdatePosition(bool update) { frozen = !update; }
    bool IsFrozen() const { return frozen; }
    bool InVehicle() const { return inVehicle; }
    void SetPlayerPosition(Vec3 to, bool feet, bool rigOnly);
    void SetPlayerPosition(Vec3 to, Vec3 angles, bool feet, bool rigOnly);
    void ToggleGround(bool on);

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnTriggerEnter(Collider &other) override;
    void OnTriggerStay(Collider &other) override;
    void OnTriggerLeave(Collider &other) override;
};

}
