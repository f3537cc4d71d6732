/*
 * Turns raw numbers into what the player sees: times, shortened sums of money, levels and
 * progress, and the sorting place of a weapon. The functions work on their arguments alone, apart
 * from the weapon's place, which comes from the catalog. Overloads that take text convert it and
 * pass it on.
 */
#include "core/game_controller.h"

#include "core/weapons_catalog.h"
#include "engine/text.h"

#include <array>

namespace game {

std::string GameController::TimeToString(int seconds, bool spaced) {
    // Minutes are not wrapped at the hour: 3725 seconds give "62:05", where TimeToStringFull gives
    // "01:02:05".
    return fmt::format("{:02}{}{:02}", seconds / 60, spaced ? " : " : ":", seconds % 60);
}

std::string GameController::TimeToStringFull(int seconds) {
    return fmt::format("{:02}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

/// Shown rounded down: half a unit of the last digit is taken off first, where that does not change the unit.
std::string GameController::ShortMoney(int amount, int decimals) {
    struct Unit {
        int above;
        double divisor;
        char suffix;
    };
    static constexpr std::array units{Unit{999999999, 1e9, 'B'}, Unit{999999, 1e6, 'M'}, Unit{9999, 1e3, 'K'}};

    // With -1 the amount decides: one decimal from 999999 upwards, none below.
    if (decimals == -1) decimals = amount > 999998 ? 1 : 0;
    if (decimals < 0 || decimals > 2) return std::to_string(amount);
    for (const Unit &unit : units) {
        if (amount <= unit.above) continue;
        static constexpr int shares[] = {2, 20, 200};
        const int half = static_cast<int>(unit.divisor) / shares[decimals];
        // With no decimals, 12999 loses 500 and shows as 12K instead of 13K. For 10200 the same
        // step would give 9700, below the K range, so it stays and still shows as 10K.
        if (amount - half > unit.above) amount -= half;
        return ToText(amount / unit.divisor, decimals) + unit.suffix;
    }
    return std::to_string(amount);
}

std::string GameController::ShortMoney(const std::string &amount, int decimals) {
    return ShortMoney(ToInt(amount), decimals);
}

int GameController::ClanTrophies(int a, int b) { return a / 3 + b / 15000; }
int GameController::ClanTrophies(const std::string &a, const std::string &b) {
    return ClanTrophies(ToInt(a), ToInt(b));
}

// Each level costs stepIncrease more than the one before. With 250 points, steps of 100 and then
// 150, and start level 1, both steps are paid exactly and the result is 3. The two step values
// must not both be zero, or positive stats would loop forever.
int GameController::GetLevelFromStats(int stats, int firstStep, int stepIncrease, int startLevel) {
    for (int step = firstStep, level = startLevel;; step += stepIncrease, ++level) {
        if (stats <= 0) return level;
        stats -= step;
        if (stats < 0) return level;
    }
}

void GameController::GetStatsForNextLevel(int stats, int &remaining, float &progress, int firstStep, int stepIncrease) {
    int step = firstStep;
    while (stats >= 1) {
        stats -= step;
        if (stats >= 0) step += stepIncrease;
    }
    // Uses the same steps as GetLevelFromStats. With steps of 100 and 150, 200 points leave 50 to
    // go and a progress of two thirds; 250 points land on the boundary, so the whole next step of
    // 200 remains and progress is 0.
    remaining = stats == 0 ? step : -stats;
    progress = 1 - static_cast<float>(remaining) / static_cast<float>(step);
}

int GameController::WeapSortIndex(int weapon) {
    // Weapons count from 0 here, but the catalog is asked with numbers from 1.
    if (weapon >= 0 && weapon < WeaponsCatalog::WeaponsCount) return WeaponsCatalog::Weapon(weapon + 1).menuPlace;
    Log::Error("Weapons Count does not match! Check GameController.WeapSortIndex(int weaponid);");
    return 0;
}

}
