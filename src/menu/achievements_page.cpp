/*
 * Fills the achievement lists of both teams anew at each call of UpdateAchievementsMenu. All heist
 * and score boxes are first put aside; then, for each team, heists, scores, online scores and
 * weapon master are stacked in that order. A Count goes through these steps and gathers the height
 * of the stack for placing and the goals for the title. Boxes are kept from call to call and may
 * change teams.
 */
#include "menu/achievements_page.h"

#include "core/game_controller.h"
#include "core/player_data.h"
#include "core/weapons_catalog.h"
#include "engine/ui.h"

namespace game {

namespace {

constexpr float BoxHeight = 57.5f, BoxX = 108, BoxY = 26.2f, WeaponMasterY = -31, StarShare = 0.33f;

// Two stars fill 0.66 of the picture, three 0.99.
float Stars(int count) { return static_cast<float>(count) * StarShare; }

// The heist, score and weapon master types need no common base, only members with these names.
template <class Box, class Info> void Introduce(Box &box, const Info &info) {
    box.thumbnail->sprite = info.thumbnailSprite;
    box.title->SetText(info.title);
    box.description->SetText(info.description);
}

/// Which weapon the shop shows at that place, or 0.
int WeaponAt(int place) {
    // Weapons count from 1 but the sort index from 0, hence the minus one.
    for (int weapon = 1; weapon <= WeaponsCatalog::WeaponsCount; ++weapon)
        if (GameController::WeapSortIndex(weapon - 1) == place) return weapon;
    return 0;
}

}

void AchievementsPage::UpdateAchievementsMenu() {
    // Must run once before both teams, not for each: the second team would otherwise take away the
    // boxes just filled for the first. Boxes that are not taken again stay hidden.
    const auto putAside = [](auto &boxes) {
        for (const auto &box : boxes) {
            box->used = false;
            box->Object().SetActive(false);
        }
    };
    putAside(heistAchievementBoxes);
    putAside(scoreAchievementBoxes);
    for (int team = 0; team < 2; ++team) {
        Count count;
        AddHeists(team, count);
        AddScores(team, false, count);
        AddScores(team, true, count);
        AddWeaponMaster(team, count);
        // Has to follow the four steps above, which fill the count.
        achievementsTitles.at(static_cast<std::size_t>(team))
            ->SetText(fmt::format("{} {}/{}<voffset=0.1em><size=10><sprite=0></size></voffset>",
                team == Number(Team::Robbers) ? "Robbers" : "Cops", count.reached, count.goals));
    }
}

// Takes the first free box, whichever team had it, and copies the template only when none is free.
// The result refers to the box itself and not to the list's entry, so it outlasts a growing list.
template <class Box> Box &AchievementsPage::TakeBox(std::vector<Ref<Box>> &boxes, const Template &made, int team) {
    SceneObject &parent = achievementsParents.at(static_cast<std::size_t>(team))->Object();
    for (const Ref<Box> &box : boxes)
        if (!box->used) {
            box->Object().SetParent(&parent, false);
            box->used = true;
            return *box;
        }
    boxes.emplace_back(made.Copy(&parent).template Need<Box>());
    boxes.back()->used = true;
    return *boxes.back();
}

/// Below those that stand already.
void AchievementsPage::Place(Component &box, int team, Count &count) {
    // The height is raised first, so the first box stands at 26.2 - 57.5 = -31.3 and the second at
    // -88.8, while the parent grows to 57.5 and 115.
    count.height += BoxHeight;
    achievementsParents.at(static_cast<std::size_t>(team))->SetSizeDelta({0, count.height});
    box.Get<UiRect>()->SetAnchoredPosition({BoxX, BoxY - count.height});
    box.Object().SetActive(true);
}

void AchievementsPage::AddHeists(int team, Count &count) {
    for (const HeistAchievements &info : PlayerData::Instance->heistAchievementsInfo) {
        if (info.team != team) continue;
        StarHeistAchievementMenuBox &box = TakeBox(heistAchievementBoxes, jobAchievementTemplate, team);
        Introduce(box, info);
        const int earned = PlayerData::Instance->GetHeistStatus(team, info.heistId);
        // With one of three stars the full row is filled to 0.33 and the clear one to 0.99. The
        // clear row goes off when all are earned, the full one when none is.
        box.starsFull->fill = Stars(earned);
        box.starsClear->fill = Stars(info.stars);
        box.starsClear->SetEnabled(earned < info.stars);
        box.starsFull->SetEnabled(earned > 0);
        // Here each star is a goal, whereas a score achievement counts as one.
        count.reached += earned;
        count.goals += info.stars;
        Place(box, team, count);
    }
}

void AchievementsPage::AddScores(int team, bool online, Count &count) {
    PlayerData &player = *PlayerData::Instance;
    const std::vector<ScoreAchievements> &infos =
        online ? player.mpScoreAchievementsInfo : player.sgScoreAchievementsInfo;
    // i runs over the entries of both teams, because GetAchievementScore expects the place in the
    // whole list.
    for (int i = 0; i < static_cast<int>(infos.size()); ++i) {
        const ScoreAchievements &info = infos[static_cast<std::size_t>(i)];
        if (info.team != team) continue;
        ScoreAchievementMenuBox &box = TakeBox(scoreAchievementBoxes, scoreAchievementTemplate, team);
        Introduce(box, info);
        const int score = player.GetAchievementScore(online, i);
        const bool reached = score >= info.score;
        // The pattern comes with the data, so it can't be checked while compiling. It gets the
        // star first and the score second; one that asks for more arguments throws.
        box.score->SetText(fmt::format(
            fmt::runtime(info.scoreText), fmt::format("<size=9><sprite={}></size>", reached ? 0 : 1), score));
        count.reached += reached;
        ++count.goals;
        Place(box, team, count);
    }
}

void AchievementsPage::AddWeaponMaster(int team, Count &count) {
    const auto side = static_cast<std::size_t>(team);
    const Ref<UiRect> &parent = achievementsParents.at(side);
    Ref<WeaponMasterAchievementMenuBox> &box = weaponMasterBoxes.at(side);
    // Made at the first call and then kept for its team, outside the boxes that are put aside and
    // shared.
    if (!box) box = weaponMasterAchievementTemplate.Copy(&parent->Object()).Need<WeaponMasterAchievementMenuBox>();
    const WeaponMasterAchievement &info = PlayerData::Instance->weaponMasterAchievementsInfo.at(side);
    Introduce(*box, info);
    std::string weapons, kills;
    for (int place = 0; place < WeaponsCatalog::WeaponsCount; ++place) {
        const int weapon = WeaponAt(place);
        const WeaponDefinition &definition = WeaponsCatalog::Weapon(weapon);
        const bool forTeam =
            team == Number(Team::Robbers) ? definition.availableForRobbers : definition.availableForCops;
        if (weapon == 0 || !forTeam || !definition.countsForWeaponMaster) continue;
        const int own = PlayerData::Instance->GetWeaponKills(team, weapon); // below 0: none yet
        // Both columns add two line breaks for each weapon, which keeps stars and kills in the
        // same row. A count below 0 gives a grey weapon and a dash, 0 a white one and "0".
        weapons += fmt::format("<size=9><sprite name=\"inlineAchievementStar{}\"></size> <sprite={} color=#{}>\n\n",
            own < info.kills ? "Clear" : "", weapon - 1, own < 0 ? "646464" : "FFFFFF");
        kills += own < 0 ? "-\n\n" : fmt::format("{}\n\n", own);
        count.reached += own >= info.kills;
        ++count.goals;
    }
    box->starsAndWeapons->SetText(weapons);
    box->killsCount->SetText(kills);
    // Unlike in Place, the height is added only afterwards. Below two boxes this one stands at -31
    // - 115 = -146, about where Place would put a third.
    box->achievementBoxRect->SetAnchoredPosition({BoxX, WeaponMasterY - count.height});
    // Depends on the number of lines, so the text has to be set before.
    count.height += box->killsCount->PreferredHeight() + BoxHeight;
    parent->SetSizeDelta({0, count.height});
}

}
