#include "ui/first_steps.h"

#include "characters/ai_character.h"
#include "characters/single_player_characters.h"
#include "core/game_colors.h"
#include "core/player_data.h"
#include "engine/settings.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "player/character_info.h"
#include "player/player_3rd_character.h"
#include "player/the_player.h"
#include "ui/characters_dialog.h"
#include "ui/dialogs_ui.h"
#include "ui/game_screen.h"
#include "ui/map_ui_manager.h"
#include "ui/objectives_ui.h"
#include "weapons/weaps_manager.h"

namespace game {

namespace {

constexpr const char *Key = "firstSteps";
constexpr float Near = 15; // metres around what he is told of; a gas station is 17 long

int BitOf(FirstSteps::Step step) { return 1 << static_cast<int>(step); }

}

void FirstSteps::OnCreated() {
    Instance = this;
    constexpr int All = ~0;
    known = Settings::GetInt(Key, player::Stars() > 0 ? All : 0); // who has robbed before knows his way
}

bool FirstSteps::Invites(Step step) {
    const FirstSteps *self = Instance.Get();
    return self && self->current == step && Time::Now() < self->framedUntil;
}

bool FirstSteps::MayAdvise(Step step) const {
    return !(known & BitOf(step)) && (Time::Now() >= framedUntil || step == Step::Weapon) && player::Lives() &&
           !player::Wanted() && SinglePlayerCharacters::Instance->playerEnemies.empty() && !GameScreen::Covered() &&
           !ObjectivesUI::Instance->NotificationVisible();
}

void FirstSteps::Advise(
    Step step, const std::string &title, const std::string &info, float noticeSeconds, float frameSeconds) {
    ObjectivesUI::Instance->ShowNotification(Colored(title, GameColors::Instance->teamColor()), info, noticeSeconds);
    known |= BitOf(step);
    Settings::SetInt(Key, known);
    current = step;
    toldAt = player::Place();
    framedUntil = Time::Now() + frameSeconds;
}

void FirstSteps::ComeUpon(Step step, Vec3 place) {
    if (known & BitOf(step)) return;
    found = step;
    foundAt = place;
}

void FirstSteps::StandsUnarmed() {
    if (player::Stars() == 0) ComeUpon(Step::Weapon, player::Place()); // else he has robbed before
}
void FirstSteps::Parked(Vec3 place) { ComeUpon(Step::Garage, place); }
void FirstSteps::SeesHouse() {
    if (!player::IsCop()) ComeUpon(Step::House, player::Place());
}

void FirstSteps::TellOfFound() {
    constexpr float AsLongAsItTakes = 120; // seconds
    if (Distance(foundAt, player::Place()) > Near) return found.reset();
    if (player::Rides() || !MayAdvise(*found)) return;
    const Step step = *found;
    found.reset();
    if (step == Step::Garage) return Advise(step, "Parked!", "It stands here in your next game, too.", 5, 0);
    if (step == Step::House) return Advise(step, "ROB THIS HOUSE?", "Go in by its red door!", 5, 0);
    if (!WeapsManager::Instance->CurrentWeapon())
        Advise(step, "ROB THIS PLACE?", "Take a weapon in your hand!", 5, AsLongAsItTakes);
}

/// He has done what the frame asks for, or gone on without.
bool FirstSteps::IsDone(Step step) const {
    switch (step) {
    case Step::Weapon:
        return WeapsManager::Instance->CurrentWeapon() || Distance(toldAt, player::Place()) > Near;
    case Step::Crew:
        return DialogsUI::Instance->charactersDialog->IsActiveAndEnabled();
    case Step::Call:
        return MapUIManager::Instance->BigMapActive();
    default:
        return true;
    }
}

/// Somebody stands calmly a little way off.
bool FirstSteps::CrewWaits() const {
    constexpr float Left = 15, Near = 60; // metres
    const CharacterInfo *himself = player::Himself();
    return std::ranges::any_of(SinglePlayerCharacters::Instance->playerCharacters, [&](const auto &member) {
        const AICharacter *mind = member ? member->characterAI.Get() : nullptr;
        if (!mind || member->characterInfo == himself || !member->characterInfo->IsAlive()) return false;
        const float away = Distance(member->Position(), player::Place());
        return mind->GetActiveAI() != ActiveAIType::Aggressive && away > Left && away < Near;
    });
}

void FirstSteps::OnFrame() {
    constexpr float Pause = 0.5f, Settled = 4; // seconds
    if (Time::Now() < nextLook) return;
    nextLook = Time::Now() + Pause;
    if (Time::Now() < framedUntil && (IsDone(current) || !player::Lives() || player::Wanted())) framedUntil = 0;
    if (!player::Lives() || GameScreen::Covered()) {
        inStreetSince = Time::Now();
        return;
    }
    if (found) return TellOfFound();
    // Who has earned a star on this side knows his way
    if (Time::Now() - inStreetSince < Settled || player::Inside() || player::Stars() > 0) return;
    const bool mapKnown = PlayerData::Instance->GetTutorialStatus() & 1; // until then a finger points at it
    if (player::IsCop()) {
        if (MayAdvise(Step::Call))
            Advise(Step::Call, "Robberies are reported!", "Open the map and answer a call!", 7, mapKnown ? 60 : 0);
    } else if (mapKnown && !player::Rides() && CrewWaits() && MayAdvise(Step::Crew)) {
        Advise(Step::Crew, "Your crew is waiting!", "Tell them to follow you!", 6, 20);
    }
}

}
