/*
 * Fills the player's lists of achievements: stars to earn at businesses, money or kills to reach,
 * and fights to win with the weapons. Heist, Score and WeaponMaster each build one entry from what
 * they are given, and AddAchievements puts the entries into the PlayerData in a fixed order. No
 * progress is kept here, just ids, goals, texts and pictures.
 */
#include "content/scenes/game_scene.h"

#include "content/icons/businesses.h"
#include "content/icons/icons.h"
#include "core/businesses.h"
#include "core/player_data.h"

namespace content {

namespace {

using icons::Icon;

/// The gas stations are told apart by their districts.
std::string NameOf(int number) {
    // The space after the district is part of it, so a business without one gets its bare name.
    const char *district = number == business::GasStation         ? "Centre "
                           : number == business::SecondGasStation ? "Docks "
                                                                  : "";
    return std::string(district) + business::facts[number].name;
}

HeistAchievements Heist(Team team, int number) {
    const int most = business::facts[number].stars;
    const std::string name = NameOf(number);
    const bool robbers = team == Team::Robbers;
    const std::string stars = most == 1 ? "a star" : fmt::format("{} stars", most);
    // The team goes into the id, as both teams can have an entry for one business: number 3 would
    // give robbery_3 for robbers and defence_3 for cops.
    return {.id = fmt::format("{}_{}", robbers ? "robbery" : "defence", number),
        .team = Number(team),
        .heistId = number,
        .stars = most,
        .thumbnailSprite = icons::ForBusiness(number, !robbers),
        .title = name,
        .description = fmt::format("{} the {} and earn {}", robbers ? "Rob" : "Defend", name, stars)};
}

ScoreAchievements Score(Team team, const char *id, int score, Icon icon, const char *title, const char *description,
    const char *scoreText) {
    return {.id = id,
        .team = Number(team),
        .score = score,
        .thumbnailSprite = icons::Get(icon),
        .title = title,
        .description = description,
        .scoreText = scoreText};
}

WeaponMasterAchievement WeaponMaster(Team team, const char *id) {
    return {.id = id,
        .team = Number(team),
        .kills = 10,
        .thumbnailSprite = icons::Get(Icon::Crosshair),
        .title = "Weapon Master",
        .description = "Win 10 online fights with each weapon"};
}

}

void AddAchievements(PlayerData &player) {
    // These entries are appended, while the lists below are replaced, so a second call for the
    // same player would double the heists.
    for (int number = 0; number < business::Count; ++number)
        player.heistAchievementsInfo.push_back(Heist(Team::Robbers, number));
    // Stations are left out for cops, so a position in the list is no business number; heistId
    // tells which business is meant.
    for (int number = 0; number < business::Count; ++number)
        if (!business::IsStation(number)) player.heistAchievementsInfo.push_back(Heist(Team::Cops, number));
    // The order counts: house robberies; online the robber's money and the cop's kills
    player.sgScoreAchievementsInfo = {
        Score(Team::Robbers, "burglar", 100000, Icon::House, "Burglar", "Steal $100000 from houses", "{0} ${1}")};
    player.mpScoreAchievementsInfo = {
        Score(Team::Robbers, "rich", 200000, Icon::MoneyBag, "Rich Robber", "Own $200000 online", "{0} ${1}"),
        Score(Team::Cops, "sheriff", 100, Icon::Badge, "Sheriff", "Stop 100 robbers online", "{0} {1}")};
    player.weaponMasterAchievementsInfo = {
        WeaponMaster(Team::Robbers, "robber_weapons"), WeaponMaster(Team::Cops, "cop_weapons")};
}

}
