/*
 * Fills in the stats page for robbers and cops from the player's online figures. UpdateStatsPage
 * packs a team's numbers into Figures and hands them to Show, which writes the labels and the
 * level bar and leaves the weapons to ShowWeapons and the property values to ShowValue. These
 * functions keep nothing between calls, so changed figures appear after another call of
 * UpdateStatsPage.
 */
#include "menu/stats_page.h"

#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/ui.h"
#include "multiplayer/mp_client.h"

#include <algorithm>
#include <span>

namespace game {

namespace {

// By their places in the lists, which count from 0: what is no weapon to fight with
constexpr std::array RobbersWithout{13, 15, 16, 17}, CopsWithout{15, 16, 17, 20};
constexpr float ValueX = 30, ValueY = 4;

// Holds the weapons by reference and the exclusions as a span, so it must not outlive the stats it
// was built from; here it lives for one call of Show.
struct Figures {
    int team, money, kills;
    const std::vector<int> &weapons; // below 0: locked
    std::span<const int> without;
    int houses, businesses;
    Color color;
};

// Zero hides the whole element, and its label keeps the old text unseen.
void ShowValue(UiRect &rect, Label &label, int value, float x, Color color) {
    rect.Object().SetActive(value != 0);
    if (value == 0) return;
    label.SetText("$" + GameController::ShortMoney(value, -1));
    label.color = color;
    rect.SetAnchoredPosition({x, ValueY});
}

/// In the shop's order.
void ShowWeapons(const StatsPage::StatsElements &to, const Figures &from) {
    std::string pictures = " ";
    int counted = 0, unlocked = 0;
    const int count = static_cast<int>(from.weapons.size());
    // The outer loop asks for a place in the shop, the inner one finds the weapon that stands
    // there and stops at the first.
    for (int place = 0; place < count; ++place)
        for (int weapon = 0; weapon < count; ++weapon) {
            if (GameController::WeapSortIndex(weapon) != place) continue;
            if (std::find(from.without.begin(), from.without.end(), weapon) == from.without.end()) {
                ++counted;
                // An entry of 0 is already unlocked: for three weapons that count, with entries 0,
                // -1 and 5, the title reads 2/3.
                if (from.weapons[static_cast<std::size_t>(weapon)] >= 0) {
                    ++unlocked;
                    pictures += fmt::format("<sprite={}> ", weapon);
                }
            }
            break;
        }
    to.weaponsSprites->SetText(pictures);
    to.weaponsTitle->SetText(fmt::format("Unlocked Weapons: {}/{}", unlocked, counted));
    // Measured after SetText, since the width follows from the new pictures.
    to.weaponsContainer->SetWidth(to.weaponsSprites->PreferredWidth() + 20);
}

void Show(const StatsPage::StatsElements &to, const Figures &from) {
    to.moneyText->SetText(fmt::format("${}", from.money));
    const std::string badges = MPClient::LevelBadgesSprites(PlayerData::Instance->AchievementsCompleted(from.team));
    to.levelText->SetText(fmt::format(
        "Level: {} {}  ·  Kills: {}", badges, GameController::GetLevelFromStats(from.kills, 10, 1, 1), from.kills));
    int needed = 0;
    float share = 0;
    GameController::GetStatsForNextLevel(from.kills, needed, share, 10, 1);
    to.levelNextText->SetText(fmt::format("NEXT LEVEL: {} KILLS", needed));
    to.levelNextBar->fill = share;
    ShowWeapons(to, from);
    // Two values stand side by side at -30 and 30; a single one takes the middle.
    const bool both = from.houses != 0 && from.businesses != 0;
    ShowValue(*to.housesRect, *to.housesValue, from.houses, both ? -ValueX : 0, from.color);
    ShowValue(*to.businessesRect, *to.businessesValue, from.businesses, both ? ValueX : 0, from.color);
}

}

void StatsPage::UpdateStatsPage() {
    const PlayerData &player = *PlayerData::Instance;
    // Without a login or stats the page keeps what it last showed.
    if (!player.multiplayerLoggedIn || !player.multiplayerStats) return;
    const MPPlayerStats &stats = *player.multiplayerStats;
    const GameColors &colors = *GameColors::Instance;
    Show(robberStats, {Number(Team::Robbers), stats.robberMoney, stats.robberKills, stats.robberWeapons, RobbersWithout,
                          stats.robberHousesValue, stats.robberBusinessesValue, colors.robberRed});
    Show(copStats, {Number(Team::Cops), stats.copMoney, stats.copKills, stats.copWeapons, CopsWithout,
                       stats.copHousesValue, stats.copBusinessesValue, colors.copBlue});
}

}
