/*
 * Moves one trigger sphere to a wanted place and, by name, sends its owner a message when the
 * player's collider enters or leaves it. The owner is also the switch: while there is none, the
 * trigger callbacks send nothing.
 */
#include "player/player_objective.h"

#include "engine/physics.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "vehicles/vehicle_info.h"

namespace game {

namespace {

constexpr float LeastForVehicles = 10; // metres; smaller areas are reached on foot

}

void PlayerObjective::SetObjective(SceneObject *owner, Vec3 position, float radius) {
    Object().SetActive(true);
    rigidBody->Object().SetPosition(position);
    triggerCollider->SetRadius(radius);
    objectiveOwner = owner;
}

void PlayerObjective::StopObjective() {
    Object().SetActive(false);
    objectiveOwner = nullptr;
}

bool PlayerObjective::IsPlayer(Collider &other) const {
    const GameManager &game = *GameManager::Instance;
    if (game.Player == &other.Object()) return true;
    const VehicleInfo *vehicle = game.playerCharacterInfo->GetVehicle();
    // At a radius of exactly 10 the vehicle does not count yet. At 12 a collider whose body
    // belongs to the player's vehicle does.
    return triggerCollider->Radius() > LeastForVehicles && vehicle && other.GetBody() &&
           &other.GetBody()->Object() == &vehicle->Object();
}

void PlayerObjective::OnTriggerEnter(Collider &other) {
    if (objectiveOwner && IsPlayer(other)) objectiveOwner->Send("ObjectiveAreaEntered");
}

void PlayerObjective::OnTriggerLeave(Collider &other) {
    if (objectiveOwner && IsPlayer(other)) objectiveOwner->Send("ObjectiveAreaExited");
}

}
