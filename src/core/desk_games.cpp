/*
 * Answers the game services from local storage: identity comes from two kept random values,
 * achievements from a comma-separated setting. Signing in or out only flips a flag and reports it,
 * so the same player returns after signing out.
 */
#include "core/desk_games.h"

#include "core/player_data.h"
#include "engine/settings.h"
#include "engine/text.h"

#include <algorithm>
#include <random>

#include <fmt/core.h>

namespace game {

namespace {

constexpr const char *Achievements = "desk_achievements";

/// Drawn once and kept.
std::string Secret(const char *name) {
    std::string value = Secrets::Get(name);
    if (!value.empty()) return value;
    std::random_device random;
    // Four draws, each padded to eight hex digits, make 32 characters.
    for (int i = 0; i < 4; i++)
        value += fmt::format("{:08x}", random());
    Secrets::Set(name, value);
    return value;
}

std::vector<std::string> Completed() {
    const std::string stored = Settings::GetText(Achievements);
    return stored.empty() ? std::vector<std::string>() : Split(stored, ',');
}

}

void DeskGames::Authenticate() {
    // Set before the report, so listeners can already ask for the player's id.
    signedIn = true;
    StateChanged(true, "");
}

void DeskGames::SignOut() {
    signedIn = false;
    StateChanged(false, "");
}

std::string DeskGames::PlayerId() { return signedIn ? "desk-" + Secret("desk_player") : ""; }
std::string DeskGames::SignedProof() { return signedIn ? Secret("desk_proof") : ""; }
std::string DeskGames::DisplayName() {
    return PlayerData::Instance ? PlayerData::Instance->GetMultiplayerName() : std::string();
}

void DeskGames::LoadCompletedAchievements(
    std::function<void(const std::vector<std::string> &completed, const std::string &error)> answer) {
    // Answers before returning, signed in or not.
    answer(Completed(), "");
}

void DeskGames::ReportAchievement(const std::string &id, double percent) {
    constexpr double Whole = 100;
    std::vector<std::string> completed = Completed();
    // Partial progress is not stored, and a repeated id is ignored. Ids must not contain a comma,
    // which separates them in the setting.
    if (percent < Whole || std::ranges::find(completed, id) != completed.end()) return;
    completed.push_back(id);
    Settings::SetText(Achievements, Join(completed, ","));
}

}
