/*
 * Keeps the achievement scores and reports finished achievements to the platform's game services.
 * Each description carries a complete flag: once it is set, the achievement is neither checked nor
 * reported again. Two sources feed this: multiplayer statistics copied after a login, and the list
 * of completed achievements loaded from the platform after a sign-in. That list is marked first,
 * and then whatever the player has reached but the platform did not list is reported.
 */
#include "core/player_data.h"

#include "core/carried.h"
#include "core/weapons_catalog.h"
#include "engine/device.h"
#include "engine/time.h"
#include "multiplayer/mp_client.h"

namespace game {

int PlayerData::GetAchievementScore(int kind, int index) {
    if (kind != 0 && kind != 1) return 0;
    const std::vector<int> &scores = kind == 0 ? sgScoreAchievements : mpScoreAchievements;
    return index >= 0 && index < static_cast<int>(scores.size()) ? scores[static_cast<std::size_t>(index)] : 0;
}

void PlayerData::SetAchievementScore(int kind, int index, int value) {
    if (kind == 0 || kind == 1) {
        std::vector<int> &scores = kind == 0 ? sgScoreAchievements : mpScoreAchievements;
        if (index >= 0 && index < static_cast<int>(scores.size())) scores[static_cast<std::size_t>(index)] = value;
    }
    // Saving comes before reporting, so the score is stored whatever becomes of the report.
    SaveProgress(Scores, BothTeams);
    GSReportAchievementsProgress(2);
}

void PlayerData::GiveAchievementScore(int kind, int index, int amount) {
    SetAchievementScore(kind, index, GetAchievementScore(kind, index) + amount);
}

void PlayerData::GSReportAchievementsProgress(int kind) {
    // Leaving before a flag is set matters: what is reached while signed out stays unmarked, and a
    // later call reports it.
    if (!Device::Games().Authenticated()) return;
    // Generic, because the three kinds of description share just the members complete and id.
    const auto finish = [this](auto &achievement) {
        achievement.complete = true;
        ReportAchievement(achievement.id, 100);
    };
    if (kind == 1 || kind == -1)
        for (HeistAchievements &heist : heistAchievementsInfo)
            if (!heist.complete && GetHeistStatus(heist.team, heist.heistId) == heist.stars) finish(heist);
    if (kind == 2 || kind == -1)
        for (int game : {0, 1}) {
            std::vector<ScoreAchievements> &infos = game == 0 ? sgScoreAchievementsInfo : mpScoreAchievementsInfo;
            for (std::size_t i = 0; i < infos.size(); ++i)
                if (!infos[i].complete && GetAchievementScore(game, static_cast<int>(i)) >= infos[i].score)
                    finish(infos[i]);
        }
    if (kind == 3 || kind == -1)
        for (int team : {0, 1})
            if (static_cast<std::size_t>(team) < weaponMasterAchievementsInfo.size() &&
                !weaponMasterAchievementsInfo[static_cast<std::size_t>(team)].complete && WeaponMasterReached(team))
                finish(weaponMasterAchievementsInfo[static_cast<std::size_t>(team)]);
}

/// Enough kills with every weapon that counts for the team. A weapon that was never used blocks.
bool PlayerData::WeaponMasterReached(int team) const {
    // at() throws for a team without an entry, so callers compare the team with the list's size
    // first.
    const int needed = weaponMasterAchievementsInfo.at(static_cast<std::size_t>(team)).kills;
    const WeaponNumbers &kills = team == 0 ? robberWeaponMaster : copWeaponMaster;
    // Weapon numbers start at 1 and the kills at index 0, so weapon 1 is counted in kills[0]. If
    // 50 kills are needed, a single counting weapon with 49 is enough to fail.
    for (std::size_t number = 1; number <= WeaponsCatalog::WeaponsCount; ++number) {
        const WeaponDefinition &definition = WeaponsCatalog::Weapon(static_cast<int>(number));
        const bool counts = definition.countsForWeaponMaster &&
                            (team == 0 ? definition.availableForRobbers : definition.availableForCops);
        if (counts && kills[number - 1] < needed) return false;
    }
    return true;
}

bool PlayerData::AchievementsCompleted(int team) {
    // A team of -1 takes in both teams; otherwise entries of the other team are passed over and
    // cannot block.
    const auto asked = [team](int of) { return team == -1 || team == of; };
    // Either the flag or the player's own progress will do, so an achievement the platform lists
    // as completed counts even if the progress on this device is lower. Empty lists block nothing.
    for (const HeistAchievements &heist : heistAchievementsInfo)
        if (!heist.complete && asked(heist.team) && GetHeistStatus(heist.team, heist.heistId) != heist.stars)
            return false;
    for (int game : {0, 1}) {
        const std::vector<ScoreAchievements> &infos = game == 0 ? sgScoreAchievementsInfo : mpScoreAchievementsInfo;
        for (std::size_t i = 0; i < infos.size(); ++i)
            if (!infos[i].complete && asked(infos[i].team) &&
                GetAchievementScore(game, static_cast<int>(i)) < infos[i].score)
                return false;
    }
    for (int of : {0, 1})
        if (asked(of) && static_cast<std::size_t>(of) < weaponMasterAchievementsInfo.size() &&
            !weaponMasterAchievementsInfo[static_cast<std::size_t>(of)].complete && !WeaponMasterReached(of))
            return false;
    return true;
}

void PlayerData::GSClearAchievementsStatus() {
    for (HeistAchievements &one : heistAchievementsInfo)
        one.complete = false;
    for (ScoreAchievements &one : mpScoreAchievementsInfo)
        one.complete = false;
    for (WeaponMasterAchievement &one : weaponMasterAchievementsInfo)
        one.complete = false;
}

void PlayerData::ReportAchievement(const std::string &id, double percent) {
    if (Device::Games().Authenticated()) Device::Games().ReportAchievement(id, percent);
}

void PlayerData::CopyStatsFromServer() {
    if (!multiplayerStats) return;
    // Copies only as many numbers as both sides have: with 40 from the server and room for 45, the
    // last 5 keep their values. Those copied replace the device's numbers even when they are
    // lower.
    const auto copy = [](const std::vector<int> &from, auto &to) {
        std::copy_n(from.begin(), std::min(from.size(), to.size()), to.begin());
    };
    copy(multiplayerStats->robberWeaponsKills, robberWeaponMaster);
    copy(multiplayerStats->copWeaponsKills, copWeaponMaster);
    copy(multiplayerStats->scoreAchievements, mpScoreAchievements);
    SaveProgress(Scores, BothTeams);
    SaveProgress(WeaponMaster, BothTeams);
}

Routine PlayerData::LoadCompletedAchievements() {
    // Waits ten seconds at most for the platform's sign-in, then gives up without loading
    // anything.
    const float end = Time::Now() + 10;
    while (!Device::Games().Authenticated()) {
        if (Time::Now() > end) co_return;
        co_await NextFrame();
    }
    Device::Games().LoadCompletedAchievements(
        [self = Ref<PlayerData>(this)](const std::vector<std::string> &completed, const std::string &error) {
            if (self) self->OnCompletedAchievements(completed, error);
        });
}

void PlayerData::OnCompletedAchievements(const std::vector<std::string> &completed, const std::string &error) {
    // After an error the flags stay as they were and nothing is reported, because the list would
    // not show what the platform already has.
    if (!error.empty()) {
        Log::Warning("Couldn't load achievement list with error = {}", error);
        return;
    }
    // A flag that is already set stays set, even if the platform's list does not contain the
    // achievement.
    const auto mark = [&](auto &list) {
        for (auto &one : list)
            one.complete = one.complete || std::find(completed.begin(), completed.end(), one.id) != completed.end();
    };
    mark(heistAchievementsInfo);
    mark(mpScoreAchievementsInfo);
    mark(weaponMasterAchievementsInfo);
    // Must follow the marking, or achievements the platform already has would be reported again.
    GSReportAchievementsProgress(-1);
}

}
