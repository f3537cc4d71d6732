/*
 * Looks up and changes money, ammunition, kills and heist results. Private helpers such as MoneyOf
 * and AmmoOf turn a team and slot into a pointer to the live number, in multiplayerStats when
 * online and in the single-player slots otherwise, and the public methods read or write through
 * it. A null pointer means there is nothing to change, and readers then return a neutral value.
 * Changing ammunition does not save it: UpdateWeaponsData has to follow.
 */
#include "core/player_data.h"

#include "core/carried.h"
#include "core/game_controller.h"
#include "core/weapons.h"
#include "core/weapons_catalog.h"
#include "multiplayer/mp_client.h"
#include "player/game_manager.h"
#include "player/the_player.h"

#include <limits>

namespace game {

namespace {

/// Stops at the largest number instead of running over into debts.
int Sum(int a, int b) {
    // The sum is made in 64 bits, where two ints cannot overflow, and then clamped: 2147483647 + 1
    // stays 2147483647.
    return static_cast<int>(std::clamp<std::int64_t>(
        std::int64_t(a) + b, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

}

// Without a GameManager the CurrentTeam marker is handed back unresolved, so callers must still
// cope with a team that is neither 0 nor 1.
int PlayerData::PlayersTeam(int team) const {
    if (team != CurrentTeam) return team;
    return GameManager::Instance ? Number(player::Team()) : CurrentTeam;
}

// The team must already be resolved by PlayersTeam, since the chosen slot differs between robbers
// and cops. An explicit slot passes through unchecked.
int PlayerData::SlotOf(int team, int slot) const {
    if (slot != CurrentSlot) return slot;
    return team == 1 ? currentCopCharacter : team == 0 ? currentRobberCharacter : 0;
}

// Online the slot is ignored, as an account has one sum per team. The result points into live
// storage, so use it at once and do not keep it.
int *PlayerData::MoneyOf(int team, int slot) {
    if (Online())
        return !multiplayerStats ? nullptr
               : team == 0       ? &multiplayerStats->robberMoney
               : team == 1       ? &multiplayerStats->copMoney
                                 : nullptr;
    if (!Alone()) return nullptr;
    if (team == 0) return &sgRobberMoney.at(static_cast<std::size_t>(slot));
    if (team == 1) return &sgCopMoney.at(static_cast<std::size_t>(slot));
    return nullptr;
}

int PlayerData::GetPlayerMoney(int slot) {
    // Anything but robbers counts as cops here, so a number is returned even before a team is
    // known.
    const int team = PlayersTeam(CurrentTeam) == 0 ? 0 : 1;
    const int *money = MoneyOf(team, SlotOf(team, slot));
    return money ? *money : 0;
}

void PlayerData::GivePlayerMoney(int amount, int team, int slot) {
    // The slot is that of the player's own team, whatever team the money goes to.
    if (int *money = MoneyOf(PlayersTeam(team), SlotOf(PlayersTeam(CurrentTeam), slot))) *money = Sum(*money, amount);
    if (Alone()) SaveProgress(Money, team);
    if (GameManager::Instance) GameManager::Instance->UpdatePlayerMoney();
}

void PlayerData::SetPlayerMoney(int amount, int slot) {
    // Unlike GivePlayerMoney, this replaces the sum of the player's own team only.
    const int team = PlayersTeam(CurrentTeam);
    if (int *money = MoneyOf(team, SlotOf(team, slot))) *money = amount;
    if (Alone()) SaveProgress(Money, BothTeams);
    if (GameManager::Instance) GameManager::Instance->UpdatePlayerMoney();
}

// Weapons are numbered from 1 but stored from 0, so weapon 1 is at index 0. Null covers a bad
// weapon, a bad team and the lack of any statistics to look in.
int *PlayerData::AmmoOf(int weapon, int team, int slot) {
    team = PlayersTeam(team);
    if ((team != 0 && team != 1) || weapon < 1 || weapon > WeaponsCatalog::WeaponsCount) return nullptr;
    const auto at = static_cast<std::size_t>(weapon - 1);
    if (Online())
        return multiplayerStats ? &(team == 0 ? multiplayerStats->robberWeapons : multiplayerStats->copWeapons).at(at)
                                : nullptr;
    if (!Alone()) return nullptr;
    return &(team == 0 ? sgRobberWeapons : sgCopWeapons).at(static_cast<std::size_t>(SlotOf(team, slot)))[at];
}

int PlayerData::GetWeaponAmmo(int weapon, int team, int slot) {
    const int *ammo = AmmoOf(weapon, team, slot);
    return ammo ? *ammo : weapon::NotOwned;
}

void PlayerData::AdjustWeaponAmmo(int weapon, int delta, int team, int slot) {
    // A negative count, such as that of a weapon not owned, starts from 0: -1 with a delta of 30
    // gives 30, not 29. The delta itself may still take the result below 0.
    if (int *ammo = AmmoOf(weapon, team, slot)) *ammo = Sum(std::max(*ammo, 0), delta);
}

void PlayerData::UpdateWeaponsData(int team) {
    if (Alone()) SaveProgress(Weapons, team);
    SendChangedWeapons();
}

/// Reports online ammunition that has changed since the last report.
void PlayerData::SendChangedWeapons() {
    if (!multiplayerStats) return;
    const std::array<const std::vector<int> *, 2> teams{
        &multiplayerStats->robberWeapons, &multiplayerStats->copWeapons};
    // The first call only remembers the present state, against which later calls compare. Nothing
    // is sent then.
    if (sentWeaponsData.empty()) {
        sentWeaponsData.resize(2 * WeaponsCatalog::WeaponsCount);
        // Teams alternate in this list: even places are robbers, odd ones cops. Place 7 is team 1
        // (7 % 2) and weapon index 3 (7 / 2).
        for (std::size_t i = 0; i < sentWeaponsData.size(); ++i)
            sentWeaponsData[i] = teams[i % 2]->at(i / 2);
        return;
    }
    std::vector<int> changes; // team, weapon index, ammunition
    for (std::size_t i = 0; i < sentWeaponsData.size(); ++i) {
        const int ammo = teams[i % 2]->at(i / 2);
        if (sentWeaponsData[i] == ammo) continue;
        // Remembered before sending, so the same change is not reported again by the next call.
        sentWeaponsData[i] = ammo;
        changes.insert(changes.end(), {static_cast<int>(i % 2), static_cast<int>(i / 2), ammo});
    }
    if (!changes.empty()) MPClient::Instance->SendWeaponsData(changes);
}

int *PlayerData::SpecialWeaponsOf(int team, int slot) {
    team = PlayersTeam(team);
    if (team != 0 && team != 1) return nullptr;
    if (Online())
        return !multiplayerStats ? nullptr
               : team == 0       ? &multiplayerStats->robberSpecialWeapons
                                 : &multiplayerStats->copSpecialWeapons;
    // When not online, this gives the slot's own number without asking Alone(), which MoneyOf and
    // AmmoOf do.
    return &(team == 0 ? sgRobberSpecialWeapons : sgCopSpecialWeapons).at(static_cast<std::size_t>(SlotOf(team, slot)));
}

int PlayerData::GetSpecialWeapsData(int team, int slot) {
    const int *packed = SpecialWeaponsOf(team, slot);
    return packed ? *packed : ItemCounts::None;
}

int PlayerData::GetSpecialWeaponAmmo(int position, int team, int slot) {
    return ItemCounts{GetSpecialWeapsData(team, slot)}.At(position);
}

void PlayerData::SetSpecialWeaponAmmo(int position, int count, int team, int slot) {
    int *packed = SpecialWeaponsOf(team, slot);
    if (!packed) return;
    // All counts of a slot share one packed int, so it is unpacked into a copy, changed at one
    // position and written back whole.
    ItemCounts items{*packed};
    items.Set(position, count);
    *packed = items.packed;
}

void PlayerData::GiveSpecialWeaponAmmo(int position, int count, int team, int slot) {
    SetSpecialWeaponAmmo(position, Sum(GetSpecialWeaponAmmo(position, team, slot), count), team, slot);
}

void PlayerData::GivePlayerKills(int count) {
    if (!Online() || !multiplayerStats) return;
    (PlayersTeam(CurrentTeam) == 0 ? multiplayerStats->robberKills : multiplayerStats->copKills) += count;
}

void PlayerData::GiveWeaponKill(int weapon) {
    if (!Online() || !multiplayerStats || weapon < 1 || weapon > WeaponsCatalog::WeaponsCount) return;
    const bool robber = PlayersTeam(CurrentTeam) == 0;
    const auto at = static_cast<std::size_t>(weapon - 1);
    // Two counters go up together: the online statistics and the weapon master record that is
    // saved. A negative count is raised to 0 first, so the first kill always gives 1.
    for (int *kills : {&(robber ? multiplayerStats->robberWeaponsKills : multiplayerStats->copWeaponsKills).at(at),
             &(robber ? robberWeaponMaster : copWeaponMaster)[at]})
        *kills = std::max(*kills, 0) + 1;
    SaveProgress(WeaponMaster, robber ? 0 : 1);
    GSReportAchievementsProgress(3);
}

int PlayerData::GetWeaponKills(int team, int weapon) {
    if ((team != 0 && team != 1) || weapon < 1 || weapon > WeaponsCatalog::WeaponsCount) return 0;
    // This reads the saved record, not the online statistics, so it also works offline.
    return (team == 0 ? robberWeaponMaster : copWeaponMaster)[static_cast<std::size_t>(weapon - 1)];
}

bool PlayerData::IsLevelReached(int level, int team) {
    if (!multiplayerStats) return false;
    const auto reached = [&](int kills) { return GameController::GetLevelFromStats(kills, 10, 1, 1) >= level; };
    // Team -1 asks whether either team has reached the level. The kills of the two teams are not
    // added up.
    return ((team == 0 || team == -1) && reached(multiplayerStats->robberKills)) ||
           ((team == 1 || team == -1) && reached(multiplayerStats->copKills));
}

int PlayerData::GetHeistStatus(int team, int heist) {
    if ((team != 0 && team != 1) || heist < 0 || heist > 31) return 0;
    const SlotNumbers &masks = team == 0 ? robberJobsStatus : copJobsStatus;
    // There is one mask per number of stars, with a bit for each heist. The best result is tried
    // first: heist 5 done with 2 stars has bit 5 in masks[1], so masks[2] fails and 2 is returned.
    for (int stars = 3; stars >= 1; --stars)
        if ((static_cast<std::uint32_t>(masks[static_cast<std::size_t>(stars - 1)]) >> heist & 1u) != 0) return stars;
    return 0;
}

void PlayerData::SetHeistComplete(int team, int heist, int stars) {
    if ((team == 0 || team == 1) && heist >= 0 && heist <= 31 && stars >= 1 && stars <= 3) {
        int &mask = (team == 0 ? robberJobsStatus : copJobsStatus)[static_cast<std::size_t>(stars - 1)];
        // Bits are only added, so a worse result later does not lower the stars that
        // GetHeistStatus finds. The shift is unsigned because heist 31 uses the sign bit.
        mask = static_cast<int>(static_cast<std::uint32_t>(mask) | 1u << heist);
    }
    SaveProgress(Robberies, team);
    GSReportAchievementsProgress(1);
}

}
