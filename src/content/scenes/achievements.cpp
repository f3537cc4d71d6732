#include "content/scenes/game_scene.h"

#include "content/icons/icons.h"
#include "core/player_data.h"

#include <array>

namespace content {

namespace {

using icons::Icon;

struct Business {
    const char *name;
    int stars; // for a robbery without a flaw, and for catching everybody
    Icon icon;
};

/// By heist number. The last two are the police stations, which no cop has to retake.
constexpr std::array businesses{Business{"Gas Station", 1, Icon::Fuel}, Business{"Harbour Gas Station", 1, Icon::Fuel},
    Business{"Bet Center", 2, Icon::Flag}, Business{"Jewelry Store", 2, Icon::Crown}, Business{"Casino", 3, Icon::Star},
    Business{"Central Bank", 3, Icon::Dollar}, Business{"Watch Shop", 2, Icon::Clock},
    Business{"Blue Corp", 3, Icon::Globe}, Business{"Death Wish A", 3, Icon::Skull},
    Business{"Death Wish B", 3, Icon::Skull}};
constexpr std::size_t CopBusinesses = 8;

HeistAchievements Heist(Team team, int number) {
    const Business &business = businesses.at(static_cast<std::size_t>(number));
    const bool robbers = team == Team::Robbers;
    const std::string stars = business.stars == 1 ? "a star" : fmt::format("{} stars", business.stars);
    return {.id = fmt::format("{}_{}", robbers ? "robbery" : "defence", number),
        .team = Number(team),
        .heistId = number,
        .stars = business.stars,
        .thumbnailSprite = icons::Get(business.icon),
        .title = business.name,
        .description = fmt::format("{} the {} and earn {}", robbers ? "Rob" : "Defend", business.name, stars)};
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
    for (std::size_t number = 0; number < businesses.size(); ++number)
        player.heistAchievementsInfo.push_back(Heist(Team::Robbers, static_cast<int>(number)));
    for (std::size_t number = 0; number < CopBusinesses; ++number)
        player.heistAchievementsInfo.push_back(Heist(Team::Cops, static_cast<int>(number)));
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
