/*
 * Drives a robbery forward through the steps in heistStep: arriving at an objective, entering a
 * zone and a timed fuse each move it on or react to the step it stands at. The charge's routine
 * ends by calling OnObjectiveReached itself, so the blast goes through the same switch as the
 * player's arrivals. The first entry into the open vault calls the alarm, which sends guards, SWAT
 * and cars at once and a second wave later. The bank and the casino at the end supply their own
 * guards and small differences through virtual methods.
 */
#include "heists/robber_vault.h"

#include "characters/ai_aggressive.h"
#include "characters/ai_character.h"
#include "core/items.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/fp_weapon_list.h"
#include "player/interact_area.h"
#include "player/the_player.h"
#include "traffic/car_ai.h"
#include "traffic/car_ai_police_chase.h"
#include "traffic/traffic_manager.h"
#include "ui/objectives_ui.h"
#include "vehicles/vehicle_info.h"
#include "weapons/weaps_manager.h"
#include "world/small_components.h"

namespace game {

namespace {

constexpr int BoughtC4 = 2;              // what the shop sets
// An action measured from 0 to 1 takes 12.5 seconds at this rate.
constexpr float PlantingSpeed = 0.08f;   // a second
constexpr float CollectingSeconds = 120; // for the whole vault

}

void VaultRobbery::MakeZones() {
    objectiveTrigger = AddZone("Before the vault", places.objectiveTrigger);
    collectTrigger = AddZone("Vault", places.collectTrigger);
}

void VaultRobbery::Reset(bool offered) {
    // A fuse left burning would call OnObjectiveReached in the next round and move its step. The
    // late SWAT wave has its own handle and is not stopped here.
    Stop(blowRoutine);
    swatCalled = false;
    if (offered) totalCashAvailable = 60000;
    objectiveTrigger->Object().SetActive(offered);
    collectTrigger->Object().SetActive(false);
    vault.Set(Vault::Closed);
}

// Both zones end up here and the argument is not looked at: the step alone decides what an entry
// means. This works because the zone before the vault is switched off once the bomb is planted,
// and the one in the vault is switched on only after the blast.
void VaultRobbery::OnZoneEntered(CustomTrigger &) {
    if (!heistRunning) return;
    if (heistStep == PlantBomb) SetObjective(places.plantBombObjective, 1);
    if (heistStep != VaultOpen) return;
    StopObjective();
    Tell(&ObjectivesUI::HideNotification);
    Collect(CollectingSeconds);
    // The exchange hands back the old value: false on the first entry, which calls the alarm, and
    // true on later ones, so walking out and in again brings no second force. Reset clears it.
    if (!std::exchange(swatCalled, true)) AnswerAlarm();
}

void VaultRobbery::OnZoneLeft(CustomTrigger &) {
    if (heistRunning && heistStep == VaultOpen) LeaveCollecting(7);
}

void VaultRobbery::OnObjectiveReached() {
    switch (heistStep) {
    case PlantBomb:
        // The count must match exactly; with any other value the player is asked for the tool, and
        // toolNeeded stays set until he leaves the objective.
        if (FP_WeaponList::Instance->HaveC4() == BoughtC4) {
            StartAction("PLANTING C4 BOMB", CharacterTask::Planting, PlantingSpeed);
        } else {
            Tell(&WeapsManager::AskForTool, int(item::C4));
            toolNeeded = true;
        }
        break;
    case Planted:
        FP_WeaponList::Instance->UseUpC4();
        StopObjective();
        Notify(Green("Bomb Planted!"), "10 seconds until detonation!", 5);
        vault.Set(Vault::Mined);
        objectiveTrigger->Object().SetActive(false);
        // The step has to change before the routine starts, since its call of OnObjectiveReached
        // must find WaitForBlast to open the vault.
        heistStep = WaitForBlast;
        Start(blowRoutine, BlowVaultDoor());
        break;
    // Reached from BlowVaultDoor when the charge goes off, not by the player walking up: his
    // objective was stopped when the bomb was planted.
    case WaitForBlast:
        collectTrigger->Object().SetActive(true);
        Notify(Green("Vault Open!"), "Now you can collect the\nmoney from the vault!", 5);
        SetObjective(places.collectObjective, 1);
        heistStep = VaultOpen;
        OnVaultOpen();
        break;
    case Emptied:
        ShareCash();
        Notify(PlayerCashText(true), "Escape the police to keep the money!", 5);
        vault.Set(Vault::Emptied);
        // Moving on to Escape makes a further arrival fall through to the default, so the cash is
        // not shared twice.
        heistStep = Escape;
        break;
    default:
        break;
    }
}

void VaultRobbery::OnObjectiveLeft() {
    // Walking away breaks off the planting only. In later steps the charge stays where it is and
    // the fuse burns on.
    if (heistStep != PlantBomb) return;
    toolNeeded = false;
    StopAction();
}

// The fuse lasts five single seconds and then five more, which makes the 10 seconds promised in
// the notification. Change both together.
Routine VaultRobbery::BlowVaultDoor() {
    const Vec3 door = places.plantBombObjective;
    PlaySound(sounds.chargeSet, door);
    for (int second = 0; second < 5; ++second) {
        co_await Seconds(1);
        // Seconds 0 to 3 give four beeps; the fifth starts the countdown sound, which has the
        // remaining five seconds to play.
        PlaySound(second < 4 ? sounds.chargeBeep : sounds.chargeCountdown, door);
    }
    co_await Seconds(5);
    vault.Blow();
    OnObjectiveReached();
    // The robbery is already at VaultOpen here; only the sound of the landing door is still due.
    // Reset during this wait cuts it off.
    co_await Seconds(0.9f);
    PlaySound(sounds.vaultLands, places.collectObjective);
}

// The alarm is answered

AICharacter *VaultRobbery::SendSwat(const HeistSpot &from, int weapon) {
    AICharacter *officer = SendAgainstPlayer(CharacterConfigType::SWAT, from, weapon);
    // No officer may have come, so the result can be null and callers have to check it before they
    // use it.
    if (officer && officer->aiAggressive) officer->aiAggressive->increasedAggressivity = true;
    return officer;
}

void VaultRobbery::AnswerAlarm() {
    constexpr int LateOnes = 3, Cars = 2;
    constexpr float LateSeconds = 45, GuardCars = 30;
    GuardVault();
    // The remainder spreads the officers over the spots there are: two spots get one each, a
    // single spot gets both. The list must not be empty, as the division would have nothing to
    // divide by.
    for (int i = 0; i < 2; ++i)
        SendSwat(places.swatSpawns.at(static_cast<std::size_t>(i) % places.swatSpawns.size()));
    Start(swatWaveRoutine, SpawnSwatWave(LateOnes, LateSeconds));
    for (int i = 0; i < Cars; ++i)
        if (VehicleInfo *car = TrafficManager::Instance->RequestSwatCar(player::Himself()))
            car->carAI->aiPoliceChase->protectCarDistance = GuardCars;
    ClearTheStreets(2);
}

/// They come even when the robbery is over by then.
Routine VaultRobbery::SpawnSwatWave(int numberOfSwats, float timer) {
    co_await Seconds(timer);
    for (int i = 0; i < numberOfSwats; ++i)
        SendSwat(places.swatSpawns.at(static_cast<std::size_t>(i) % places.swatSpawns.size()));
}

// Central Bank

RobberBank::RobberBank() : VaultRobbery({.reward = "$60000", .finished = "Bank", .wantedLevel = 3, .doors = 5}) {}

void RobberBank::Begin() {
    SendReinforcement(false);
    Notify(Green("Robbery Started!"), "Find the safe!", 5);
    constexpr int weapons[]{1, 2, 3, 3};
    // Guards take posts 0 to 3 and GuardVault takes 4 and 5, so the bank needs six posts in this
    // order; at() throws if there are fewer. The last two guards keep to a circle round their
    // posts, the first two are free to roam.
    for (std::size_t i = 0; i < 4; ++i) {
        const HeistSpot &post = places.otherActorsSpawns.at(i);
        AICharacter *guard = SendAgainstPlayer(CharacterConfigType::Security, post, weapons[i]);
        if (i >= 2) GuardCircle(guard, post.position, 10);
    }
}

void RobberBank::GuardVault() {
    for (std::size_t i = 4; i < 6; ++i) {
        const HeistSpot &post = places.otherActorsSpawns.at(i);
        // Posts 4 and 5 give weapons 1 and 2.
        AICharacter *officer = SendSwat(post, static_cast<int>(i) - 3);
        GuardCircle(officer, post.position, 10);
        if (officer) officer->aiAggressive->SetShootingDistance(35);
    }
}

// Casino

RobberCasino::RobberCasino() : VaultRobbery({.reward = "$60000", .finished = "Casino", .wantedLevel = 3, .doors = 5}) {}

void RobberCasino::Begin() {
    SendReinforcement(false);
    Notify(Green("Robbery Started!"), "Find the safe!", 5);
    // Here guards take posts 0 to 2 and GuardVault takes 3 and 4, so five posts are enough. Only
    // the third guard is bound to his post.
    for (std::size_t i = 0; i < 3; ++i) {
        const HeistSpot &post = places.otherActorsSpawns.at(i);
        AICharacter *guard = SendAgainstPlayer(CharacterConfigType::Security, post, static_cast<int>(i) + 1);
        if (i == 2) GuardCircle(guard, post.position, 15);
    }
}

void RobberCasino::GuardVault() {
    for (std::size_t i = 3; i < 5; ++i) {
        const HeistSpot &post = places.otherActorsSpawns.at(i);
        AICharacter *officer = SendSwat(post, static_cast<int>(i) - 2);
        GuardCircle(officer, post.position, 5);
        if (officer) officer->aiAggressive->SetShootingDistance(35);
    }
}

void RobberCasino::OnZoneLeft(CustomTrigger &zone) {
    // Undoes what entering did in this step; coming back sets the objective again. The base method
    // does nothing before the vault is open, so it can follow in any case.
    if (heistRunning && heistStep == PlantBomb) StopObjective();
    VaultRobbery::OnZoneLeft(zone);
}

void RobberCasino::OnVaultOpen() {
    // These two come with the blast, before anyone has entered the vault, and in addition to those
    // AnswerAlarm sends.
    for (int i = 0; i < 2; ++i)
        SendSwat(places.swatSpawns.at(0));
}

}
