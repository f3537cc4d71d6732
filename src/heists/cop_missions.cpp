/*
 * Fits one shared defence mission to the bank, the casino, the shops and an office. Each place
 * hands BusinessDefence its fixed terms in the constructor, then answers what the base asks: how a
 * robber, numbered from 0, is armed and posted, and what becomes of a piece of scenery. Places
 * with a vault add a charge: a reset arms a trigger box, the player entering it during a running
 * heist starts a timed routine, and withdrawal stops that routine. The gas store holds back its
 * clerk until the player is far off.
 */
#include "heists/cop_missions.h"

#include "core/layers.h"
#include "core/vehicles.h"
#include "engine/physics.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "traffic/car_ai_police_chase.h"
#include "ui/weaps_stats_ui.h"
#include "vehicles/vehicle_info.h"
#include "world/small_components.h"

namespace game {

// Bank and casino

void VaultDefence::OnStart() {
    Object().SetLayer(layer::Trigger);
    bombTrigger = Object().Add<BoxCollider>([this](BoxCollider &box) {
        // The place is in world coordinates, the box wants an offset from this object: with the
        // object at x = 10 and the zone at x = 13, it sits at 3.
        box.Set(places.bombTrigger.centre - Position(), places.bombTrigger.size);
        box.SetTrigger(true);
        box.SetEnabled(false);
    });
}

void VaultDefence::ResetHeistElements() {
    BusinessDefence::ResetHeistElements();
    vault.Set(Vault::Closed);
    bombTrigger->SetEnabled(true);
}

void VaultDefence::OnTriggerEnter(Collider &other) {
    // Others may pass through the box without using it up, and so may the player while no heist
    // runs.
    if (!heistRunning || &other.Owner() != &PlayerPosition::Instance->Object()) return;
    // Off at once, so that walking out and in again cannot start a second countdown before the
    // next reset.
    bombTrigger->SetEnabled(false);
    Start(blast, BlowVaultDoor());
}

Routine VaultDefence::BlowVaultDoor() {
    vault.Set(Vault::Mined);
    co_await Seconds(10);
    vault.Blow();
}

void VaultDefence::OnUnavailable() {
    // Without this the routine could still blow a vault that has just been closed. One already
    // blown stays so until the next reset.
    Stop(blast);
    if (vault.state == Vault::Mined) vault.Set(Vault::Closed);
    if (bombTrigger) bombTrigger->SetEnabled(false);
}

CopBank::CopBank()
    : VaultDefence({.finished = "Bank",
          .inside = "Bank",
          .reward = 10000,
          .doors = 5,
          .policeCar = VehicleType::SwatCar,
          .robbersCar = vehicle::Van,
          .robbersColour = 2,
          .robbers = CharacterConfigType::RobberRifle}) {}

BusinessDefence::Post CopBank::PostOf(std::size_t robber) const {
    return {.weapon = robber == 0 || robber == 7 ? 1 : 2, .guardRadius = 15};
}

/// Two more appear when the player has arrived.
std::size_t CopBank::RobbersAtAlarm() const { return places.robbersSpawns.size() - 2; }

CopCasino::CopCasino()
    : VaultDefence({.reward = 10000,
          .doors = 5,
          .policeCar = VehicleType::SwatCar,
          .robbersCar = vehicle::Van,
          .robbersColour = 2,
          .robbers = CharacterConfigType::RobberRifle}) {}

BusinessDefence::Post CopCasino::PostOf(std::size_t robber) const {
    // The conditions overlap: robber 5 gets weapon -1 and a shooting distance of 60, robber 6 only
    // that weapon, robber 2 only the wider radius.
    return {.weapon = robber == 5 || robber == 6 ? -1 : 2,
        .guardRadius = robber == 2 ? 35.0f : 15.0f,
        .shootingDistance = robber >= 3 && robber <= 5 ? 60.0f : 0.0f};
}

void CopCasino::OnArrived() { Tell(&WeapsStatsUI::UpdateWeapsStats); }

// Shops

CopJewelryStore::CopJewelryStore()
    : BusinessDefence({.reward = 5000,
          .doors = 4,
          .policeCar = VehicleType::PoliceCar,
          .robbersCar = vehicle::OffRoader,
          .robbersColour = 0,
          .robbers = CharacterConfigType::RobberMedium,
          .escaped = "The robbers escaped!"}) {}

BusinessDefence::Post CopJewelryStore::PostOf(std::size_t robber) const {
    return {.guardRadius = robber == 2 || robber == 6 ? 15.0f : 7.0f};
}

void CopJewelryStore::TakePiece(SpecialObject &piece) {
    if (piece.elementId >= 5 && piece.elementId <= 7) piece.Object().SetActive(false); // drill, cash
}

CopWatchShop::CopWatchShop()
    : BusinessDefence({.reward = 5000,
          .doors = 3,
          .policeCar = VehicleType::PoliceCar,
          .robbersCar = vehicle::Van,
          .robbersColour = 2,
          .robbers = CharacterConfigType::RobberMedium,
          .escaped = "The robbers escaped!"}) {}

BusinessDefence::Post CopWatchShop::PostOf(std::size_t robber) const {
    return {.guardRadius = robber == 5 || robber == 6 ? 30.0f : 5.0f};
}

CopBetCenter::CopBetCenter()
    : BusinessDefence({.reward = 5000,
          .doors = 2,
          .policeCar = VehicleType::PoliceCar,
          .robbersCar = vehicle::Van,
          .robbersColour = 2,
          .robbers = CharacterConfigType::RobberMedium}) {}

BusinessDefence::Post CopBetCenter::PostOf(std::size_t) const { return {.guardRadius = 8}; }

void CopBetCenter::TakePiece(SpecialObject &piece) {
    // Tested first, so this piece is turned and not hidden, even if its number falls in the range
    // below.
    if (piece.elementId == pieces::safe::FirstAtBets)
        piece.Object().SetAngles({0, 180, 0});
    else if (piece.elementId <= 5)
        piece.Object().SetActive(false); // drill, cash
}

CopGasStore::CopGasStore()
    : BusinessDefence({.reward = 2500,
          .doors = 3,
          .policeCar = VehicleType::PoliceCar,
          .robbersCar = vehicle::MuscleCar,
          .robbersColour = 4,
          .robbers = CharacterConfigType::RobberGangster}) {}

BusinessDefence::Post CopGasStore::PostOf(std::size_t) const { return {.weapon = 3, .guardRadius = 8}; }

void CopGasStore::TakePiece(SpecialObject &piece) {
    if (piece.elementId >= pieces::tills::Notes) piece.Object().SetActive(false);
}

// No handle is kept: the routine ends by itself, once there is a worker or the heist is no longer
// available.
void CopGasStore::EmployWorker() { Start(SpawnWorkerWhenAway()); }

Routine CopGasStore::SpawnWorkerWhenAway() {
    constexpr float Away = 150; // metres
    while (heistAvailable && !worker) {
        // Both sides are squared, which spares a root: 150 metres is compared as 22500.
        if (SquaredDistance(player::Place(), places.centre) >= Away * Away) {
            // Named with its class because the plain call would come back to the override above
            // and start another waiting routine.
            BusinessDefence::EmployWorker();
            co_return;
        }
        co_await Seconds(1);
    }
}

void CopGasStore::HideWorker() { DismissWorker(); }
void CopGasStore::OnUnavailable() { DismissWorker(); }

// Offices

CopBlueCorp::CopBlueCorp()
    : BusinessDefence({.finished = "Blue Corporation",
          .inside = "building",
          .reward = 10000,
          .doors = 9,
          .policeCar = VehicleType::FBICar,
          .robbersCar = vehicle::Van,
          .robbersColour = 2,
          .robbers = CharacterConfigType::RobberRifle}) {}

BusinessDefence::Post CopBlueCorp::PostOf(std::size_t robber) const {
    // Robbers 0 and 1 stop here, 2 and 3 at the next line, and the others get the last; fields not
    // named keep the defaults of Post.
    if (robber < 2) return {.weapon = 1, .guardRadius = 20};
    if (robber < 4) return {.weapon = 2, .guardRadius = 5, .shootingDistance = 30};
    return {.guardRadius = 10};
}

void CopBlueCorp::TakePiece(SpecialObject &piece) {
    if (piece.elementId == pieces::servers::Screen) piece.Object().SetActive(false);
}

void CopBlueCorp::PreparePoliceCar(CarAIPoliceChase &chase) { chase.copsToSpawn = 2; }

}
