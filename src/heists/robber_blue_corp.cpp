/*
 * Runs the robbery of the servers room as a chain of steps, from hacking a console over copying
 * its data to the escape. Entering the room sets the objective, and reaching it starts the
 * hacking; OnObjectiveReached then goes by the step it finds. The room's zone stays in use for
 * both parts, so its handlers test the step as well. The two console objects stand in for each
 * other, one for hacking and one for copying.
 */
#include "heists/robber_blue_corp.h"

#include "characters/ai_aggressive.h"
#include "characters/ai_character.h"
#include "heists/heist_props.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/interact_area.h"
#include "traffic/car_ai.h"
#include "traffic/car_ai_police_chase.h"
#include "ui/objectives_ui.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"
#include "world/small_components.h"

namespace game {

namespace {

// Adds up to 1 in 12.5 seconds.
constexpr float HackingSpeed = 0.08f; // a second

}

RobberBlueCorp::RobberBlueCorp()
    : BusinessRobbery({.reward = "$45000", .finished = "Blue Corporation", .wantedLevel = 3, .doors = 9}) {}

void RobberBlueCorp::MakeZones() {
    collectTrigger = AddZone("Servers room", places.collectTrigger);
    exitTrigger = AddZone("Foyer", places.exitTrigger);
}

// The sum is set with an offer, and a reset without one leaves it as it is. Both zones stay off
// until their step: the room's until Begin, the foyer's until the hacking is done.
void RobberBlueCorp::Reset(bool offered) {
    if (offered) totalCashAvailable = 45000;
    collectTrigger->Object().SetActive(false);
    exitTrigger->Object().SetActive(false);
    ShowConsoles(false);
}

// Shows one console and hides the other. Either may still be unset, because TakePiece brings them
// one by one.
void RobberBlueCorp::ShowConsoles(bool copying) {
    if (consoleHacking) {
        consoleHacking->hacking = false;
        consoleHacking->Object().SetActive(!copying);
    }
    if (consoleCopying) consoleCopying->Object().SetActive(copying);
}

void RobberBlueCorp::TakePiece(SpecialObject &piece) {
    if (piece.elementId == pieces::servers::Console) {
        consoleHacking = piece.Object().GetBelow<ConsoleHacking>();
        consoleHacking->hacking = false;
    } else if (piece.elementId == pieces::servers::Screen) {
        consoleCopying = piece.Object().GetBelow<ConsoleCopying>();
        consoleCopying->Object().SetActive(false);
    }
}

void RobberBlueCorp::Begin() {
    SendReinforcement(false);
    Notify(Green("Robbery Started!"), "Find the servers room!", 5);
    collectTrigger->Object().SetActive(true);
    for (std::size_t i = 0; i < 4; ++i) {
        const HeistSpot &post = places.securitySpawns.at(i);
        // The first two get weapon 3 and keep within 3 of their post; the other two get weapon 2
        // and no circle.
        AICharacter *guard = SendAgainstPlayer(CharacterConfigType::Security, post, i < 2 ? 3 : 2);
        if (i < 2) GuardCircle(guard, post.position, 3);
    }
}

// Before the hacking this shows where to go. During the copying it resumes for a player who had
// left the room.
void RobberBlueCorp::OnZoneEntered(CustomTrigger &zone) {
    if (!heistRunning || collectTrigger != &zone) return;
    if (heistStep == Hack) SetObjective(places.startHackingObjective, 1);
    if (heistStep == CopyData) Copy(true);
}

void RobberBlueCorp::OnZoneLeft(CustomTrigger &zone) {
    if (!heistRunning || collectTrigger != &zone || heistStep != CopyData) return;
    LeaveCollecting(4);
    Copy(false);
}

// Switching off stops the console alone; the collecting itself is ended by LeaveCollecting when
// the player walks out.
void RobberBlueCorp::Copy(bool on) {
    if (consoleCopying) consoleCopying->SetEnabled(on);
    if (on) Collect(120);
}

/// The bag waits until the notification has been read.
bool RobberBlueCorp::ShowsCashBar() const { return !ObjectivesUI::Instance->NotificationVisible(); }

void RobberBlueCorp::OnObjectiveReached() {
    switch (heistStep) {
    case Hack:
        StartAction("HACKING", CharacterTask::Hacking, HackingSpeed);
        if (consoleHacking) consoleHacking->hacking = true;
        break;
    case Hacked:
        // The copying console has to be shown before Copy switches it on further down.
        ShowConsoles(true);
        exitTrigger->Object().SetActive(true);
        PlaySound(sounds.consoleDone, places.startHackingObjective);
        StopObjective();
        CallFbiCar(5);
        SendFbi(0);
        ClearTheStreets(2);
        heistStep = CopyData;
        Notify(Green("Access granted!"), "Wait here until all data is copied!", 4);
        // Started directly, because OnZoneEntered would come only if the player left and entered
        // anew.
        Copy(true);
        break;
    case Copied:
        Copy(false);
        ShareCash();
        Notify(PlayerCashText(true), "Escape the police to keep the money!", 5);
        heistStep = Escape;
        // Posts 2 and 3, as 0 and 1 were sent after the hacking.
        SendFbi(2);
        SendFbiCar();
        break;
    default:
        break;
    }
}

void RobberBlueCorp::OnObjectiveLeft() {
    if (heistStep != Hack) return;
    // Silent if no hacking had got going, as when the player merely passes the console.
    if (actionProgress > 0) PlaySound(sounds.consoleRefuses, places.startHackingObjective);
    StopAction();
}

void RobberBlueCorp::OnActionStopped() {
    if (consoleHacking) consoleHacking->hacking = false;
}

// The FBI

void RobberBlueCorp::SendFbi(std::size_t first) {
    // Sends two agents, and the spawn and the place to protect share a number. One without
    // aiAggressive gets no circle.
    for (std::size_t i = first; i < first + 2; ++i) {
        AICharacter *agent = SendAgainstPlayer(CharacterConfigType::FBI, places.fbiSpawns.at(i), -1);
        if (!agent || !agent->aiAggressive) continue;
        agent->aiAggressive->increasedAggressivity = true;
        GuardCircle(agent, places.fbiProtectPos.at(i).position, 5);
    }
}

void RobberBlueCorp::SendFbiCar() {
    VehicleStreamer &streamer = *VehicleStreamer::Instance;
    VehicleInfo *car = streamer.SpawnVehicle(static_cast<int>(VehicleType::FBICar), places.fbiCarSpawn.position,
        places.fbiCarSpawn.angles.y, false, true, true);
    if (!car) return;
    // How many cops the car brings and whom it tells of them are set before its AI is enabled, so
    // that it starts with both known.
    car->carAI->aiPoliceChase->copsToSpawn = 4;
    car->carAI->aiPoliceChase->waitToSpawnCops = Object();
    car->carAI->SetEnabled(true);
    car->carAI->MakeCopOnDuty(GameManager::Instance->Player.Get());
}

void RobberBlueCorp::OnCopsSpawned(CarAIPoliceChase &chase) {
    // Goes no further than the shorter of the two lists, so a cop beyond the last post is left
    // without a circle. The circle of 20 is wider than the 5 of the agents sent by SendFbi.
    for (std::size_t i = 0; i < std::min(chase.cops.size(), places.fbiSpawns.size()); ++i) {
        if (!chase.cops[i] || !chase.cops[i]->aiAggressive) continue;
        chase.cops[i]->aiAggressive->increasedAggressivity = true;
        GuardCircle(chase.cops[i].Get(), places.fbiSpawns[i].position, 20);
    }
}

}
