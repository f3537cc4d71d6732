#pragma once

#include "core/game.h"

namespace game {

class CustomAgent;
enum class MovementState : int;

/// Marks a link of the walkers' mesh and names the door that stands in it.
class OMLInfo : public Component {
public:
    Ref<Door> door;
};

/// Carries out where the behaviours want to go: moves and turns the body, opens doors on the way.
class AICharacterMovement : public Component {
public:
    Ref<AICharacter> characterAI;
    Ref<Body> rigidBody;
    Ref<CustomAgent> agent;
    float defaultWalkingSpeed = 1; // metres a second
    bool inHouseInterior = false;
    float stuckTimer = 0; // seconds
    Vec3 lastCheckedPosition = Zero, nextPosition = Zero;

    // A link with a door
    Vec3 linkTarget = Zero;
    bool onLink = false, waitingForDoor = false;
    float doorWaitTime = 0; // seconds
    Ref<OMLInfo> linkInfo;
    Ref<Door> linkDoor;

    void DoMovement(); // in each physics step
    void PassPlayer(); // after it
    void ToggleMovement(bool on);
    void SetInHouseInterior(bool inside);
    void MakeRoom(Vec3 away, Vec3 way); // for the player, who walks that way against him
    bool HasRoom(Vec3 way, float metres) const;
    Vec3 WayOut(Vec3 goal) const;
    void Step(Vec3 way, float speed); // while he stands

private:
    float FreeWay(Vec3 way, float most) const;
    bool HasGround(Vec3 way, float metres) const;
    Vec3 Past(Vec3 feet, Vec3 velocity) const;
    Vec3 PastPlayer(Vec3 velocity) const;
    void OnSetUp() override;
    void OnCreated() override;
    void HandleInitialize();
    void HandleMovementChange();
    void ResetLinkState();
    void LetFall(bool on); // and bump into things

    void StandStill(bool onDoorLink);
    void StandFirm();
    void KeepDistance();
    void StepBack(const std::vector<Vec3> &enemies);
    Vec3 WayFrom(const std::vector<Vec3> &enemies) const;
    bool CrossLink();
    void CheckStuck();
    void CheckCrowd();
    void FindWayOut();
    void Turn(bool onDoorLink);
    void Place();

    MovementState carriedOut{};
    bool passesPlayer = false;
    float barred = 0;   // seconds, by the player
    float hindered = 0; // seconds; below 0 he makes his way
    float walksFor = 0; // seconds since he was last looked at
    Vec3 walksFrom = Zero;
    float slipsUntil = 0; // along a vehicle
    float weight = 0;     // kilograms, while he stands firm
    Vec3 retreat = Zero;  // from an enemy
    float retreatsUntil = 0;
};

}
