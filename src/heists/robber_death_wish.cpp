/*
 * Leads the player through three rooms to the evidence room, where he collects the money. One zone
 * is on at a time: entering a room sends its guards, switches its zone off and the next one on,
 * and sets the step. From SwatWave on, the step also tells which wave comes next, so it keeps
 * changing while the money is collected. A timer that runs every second sends those waves, or a
 * few cops when hardly any are on duty.
 */
#include "heists/robber_death_wish.h"

#include "characters/actors_manager.h"
#include "characters/ai_character.h"
#include "engine/random.h"
#include "player/character_info.h"
#include "player/interact_area.h"
#include "world/small_components.h"

#include <algorithm>

namespace game {

RobberDeathWish::RobberDeathWish()
    : BusinessRobbery({.reward = "$75000", .wantedLevel = 3, .doors = 25, .leaveRadius = 60}) {}

void RobberDeathWish::MakeZones() {
    customTrigger1 = AddZone("First room", places.customTrigger1);
    customTrigger2 = AddZone("Second room", places.customTrigger2);
    customTrigger3 = AddZone("Third room", places.customTrigger3);
    collectTrigger = AddZone("Evidence room", places.collectTrigger);
}

/// The money lies there from the start: one sees it through the bars.
void RobberDeathWish::Reset(bool offered) {
    if (offered) totalCashAvailable = 75000;
    for (const Ref<CustomTrigger> &zone : {customTrigger1, customTrigger2, customTrigger3, collectTrigger})
        zone->Object().SetActive(false);
    Show(theCash, true);
    Show(theCashChange, false);
}

// A piece may turn up in the middle of a robbery, so it is shown as the step demands: full before
// the money is gone, bare after.
void RobberDeathWish::TakePiece(SpecialObject &piece) {
    const bool emptied = heistStep == Emptied;
    if (piece.elementId == pieces::evidence::Money) {
        theCash = piece.Object();
        Show(theCash, !emptied);
    } else if (piece.elementId == pieces::evidence::Bare) {
        theCashChange = piece.Object();
        Show(theCashChange, emptied);
    }
}

void RobberDeathWish::Begin() {
    SendReinforcement(false);
    Notify(Green("Robbery Started!"), "Find the evidence room!", 5);
    customTrigger1->Object().SetActive(true);
    wavesTimer = 0;
    enemies.clear();
    const std::size_t posts = places.randomCops.size();
    // Four neighbouring posts from a random one on, wrapping at the end: with 6 posts and a start
    // at 4 they are 4, 5, 0 and 1. With fewer than four posts some would be used twice.
    const auto first = static_cast<std::size_t>(Random::Shared().Below(static_cast<int>(posts)));
    for (std::size_t i = 0; i < 4; ++i)
        SendAgainstPlayer(CharacterConfigType::StreetCop, places.randomCops.at((first + i) % posts), 1);
}

// The rooms

void RobberDeathWish::OnZoneEntered(CustomTrigger &zone) {
    if (!heistRunning) return;
    if (customTrigger1 == &zone) {
        Guard(0, 2, true);
        Guard(1, 1, true);
        EnterRoom(zone, *customTrigger2, SecondRoom);
    } else if (customTrigger2 == &zone) {
        Guard(2, 1, false);
        Guard(3, 2, false);
        Guard(4, 2, false);
        EnterRoom(zone, *customTrigger3, ThirdRoom);
    } else if (customTrigger3 == &zone) {
        for (std::size_t post = 5; post < 8; ++post)
            Guard(post, 2, true);
        // SwatWave both opens the collecting and makes SendWave possible.
        EnterRoom(zone, *collectTrigger, SwatWave);
    } else if (heistStep >= SwatWave && heistStep != Emptied) {
        Collect(120);
    }
}

// Switching off the entered zone keeps its guards from being sent again when the player walks
// back.
void RobberDeathWish::EnterRoom(CustomTrigger &room, CustomTrigger &next, int step) {
    heistStep = step;
    room.Object().SetActive(false);
    next.Object().SetActive(true);
}

void RobberDeathWish::Guard(std::size_t post, int weapon, bool stays) {
    const HeistSpot &place = places.staticCops.at(post);
    AICharacter *cop = SendAgainstPlayer(CharacterConfigType::StreetCop, place, weapon);
    // Those who stay keep within 5 of their post; the others get no circle.
    if (stays) GuardCircle(cop, place.position, 5);
}

void RobberDeathWish::OnZoneLeft(CustomTrigger &zone) {
    if (heistRunning && collectTrigger == &zone && heistStep >= SwatWave && heistStep != Emptied) LeaveCollecting(7);
}

void RobberDeathWish::AllCollected() {
    // Has to come first, as OnObjectiveReached ignores every other step.
    heistStep = Emptied;
    OnObjectiveReached();
}

void RobberDeathWish::OnObjectiveReached() {
    if (heistStep != Emptied) return;
    ShareCash();
    Notify(PlayerCashText(true), "Escape the police to keep the money!", 5);
    Show(theCash, false);
    Show(theCashChange, true);
    collectTrigger->Object().SetActive(false);
    ClearTheStreets(10);
}

// Waves

int RobberDeathWish::EnemiesAlive() const {
    // The number noted when he was sent must still be the character's own. If it has changed, the
    // character is somebody else by now and does not count.
    return static_cast<int>(std::count_if(enemies.begin(), enemies.end(), [](const Enemy &enemy) {
        return enemy.character && enemy.character->CharacterID() == enemy.life && enemy.character->IsAlive() &&
               enemy.character->Object().IsActiveInTree();
    }));
}

void RobberDeathWish::EverySecond() {
    constexpr float Pause = 60;
    // The 61st call gets through, and then the count starts again from 0.
    if (++wavesTimer <= Pause) return;
    wavesTimer = 0;
    // A wave waits until fewer than two of the earlier attackers live. Until then, and in the
    // rooms before, the other branch can still send 2 or 3 cops, who are not counted as attackers.
    if (heistStep >= SwatWave && EnemiesAlive() < 2) {
        SendWave();
    } else if (ActorsManager::Instance->CopsOnDuty() <= 1) {
        SendCops(Random::Shared().Inclusive(2, 3), false);
    }
}

void RobberDeathWish::SendWave() {
    // The three waves follow in a circle: SWAT, FBI, police, and SWAT again.
    switch (heistStep) {
    case SwatWave:
        for (std::size_t i = 0; i < 3; ++i)
            SendAttacker(CharacterConfigType::SWAT, places.swatSpawns.at(i));
        heistStep = FbiWave;
        break;
    case FbiWave:
        for (std::size_t i = 0; i < 3; ++i)
            SendAttacker(CharacterConfigType::FBI, places.fbiSpawns.at(i));
        heistStep = PoliceWave;
        break;
    case PoliceWave:
        SendCops(Random::Shared().Inclusive(4, 6), true);
        heistStep = SwatWave;
        break;
    // A mixed wave of two of each kind, six in all. The step stays, so the next wave is the same.
    default:
        for (std::size_t i = 0; i < 2; ++i) {
            SendAttacker(CharacterConfigType::SWAT, places.swatSpawns.at(i));
            SendAttacker(CharacterConfigType::FBI, places.fbiSpawns.at(i));
            SendAttacker(CharacterConfigType::StreetCop, CopSpawn(i));
        }
        break;
    }
}

void RobberDeathWish::SendAttacker(CharacterConfigType kind, const HeistSpot &from) {
    AICharacter *attacker = SendAgainstPlayer(kind, from, -1);
    // Nobody is struck off when he dies: EnemiesAlive sorts them out, and Begin empties the list.
    if (attacker) enemies.push_back({attacker->characterInfo, attacker->characterInfo->CharacterID()});
}

void RobberDeathWish::SendCops(int count, bool counted) {
    const std::size_t spawns = places.copsSpawns.size();
    // Starts at random and wraps: with 5 spawns, a start at 3 and a count of 4 it takes 3, 4, 0
    // and 1.
    const auto first = static_cast<std::size_t>(Random::Shared().Below(static_cast<int>(spawns)));
    for (std::size_t i = 0; i < static_cast<std::size_t>(count); ++i) {
        const HeistSpot from = CopSpawn((first + i) % spawns);
        if (counted) {
            SendAttacker(CharacterConfigType::StreetCop, from);
        } else {
            SendAgainstPlayer(CharacterConfigType::StreetCop, from, -1);
        }
    }
}

HeistSpot RobberDeathWish::CopSpawn(std::size_t number) const {
    // Both lists must reach this number, as at() throws past the end.
    return {places.copsSpawns.at(number).position, places.staticCops.at(number).angles};
}

}
