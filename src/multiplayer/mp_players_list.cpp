/*
 * Keeps the server's players in slots and passes changes in a player's state on to whatever shows
 * him. Numbers run from 1 while the vector starts at 0, so each access checks the range and takes
 * 1 off. AddPlayer sets connected and mpPlayerInfo together, and the lookups rely on that pair.
 * The setters of MPPlayerData store a value first or last, but also without a character; name tag
 * and map icon are told only if they exist.
 */
#include "multiplayer/mp_players_list.h"

#include "core/game_colors.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_floating_nickname.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "ui/map_ui_manager.h"

#include <algorithm>

namespace game {

constexpr float PingLasts = 5; // seconds
constexpr int NoPing = 9999;

// Merges a partial update: unmarked fields keep their values, and connId and this object's own
// change mask stay as they are.
void MPPlayerInfo::TakeChanges(const MPPlayerInfo &other) {
    if (other.HasChange(MPPlayerInfoField::playerName)) playerName = other.playerName;
    if (other.HasChange(MPPlayerInfoField::playerTeam)) playerTeam = other.playerTeam;
    // One bit covers both, so the values always belong to the character they came with.
    if (other.HasChange(MPPlayerInfoField::playerCharacter)) {
        playerCharacter = other.playerCharacter;
        playerCharacterData = other.playerCharacterData;
    }
    if (other.HasChange(MPPlayerInfoField::playerLevel)) playerLevel = other.playerLevel;
    if (other.HasChange(MPPlayerInfoField::playerWanted)) playerWanted = other.playerWanted;
    if (other.HasChange(MPPlayerInfoField::isSpawned)) isSpawned = other.isSpawned;
    if (other.HasChange(MPPlayerInfoField::levelBadges)) levelBadges = other.levelBadges;
    if (other.HasChange(MPPlayerInfoField::playerClan)) playerClan = other.playerClan;
    if (other.HasChange(MPPlayerInfoField::isFriend)) isFriend = other.isFriend;
    if (other.HasChange(MPPlayerInfoField::isAdmin)) isAdmin = other.isAdmin;
}

// A ping of 80 heard six seconds ago reads as 9999.
int MPPlayerData::LastPing() const { return Time::Now() - lastSuccessfullPing > PingLasts ? NoPing : lastPing; }

void MPPlayerData::SetLastPing(int milliseconds) {
    lastPing = milliseconds;
    lastSuccessfullPing = Time::Now();
}

void MPPlayerData::SetHealthAndArmour(int newHealth, int newArmour) {
    health = newHealth;
    armour = newArmour;
    const MPCharacterIdentity *character = controlledCharacter.Get();
    if (!character) return;
    const auto healthValue = static_cast<float>(health), armourValue = static_cast<float>(armour);
    if (character->characterInfo && character->characterInfo->health)
        character->characterInfo->health->SetHealth(healthValue, armourValue);
    if (character->floatingName) {
        character->floatingName->UpdateHealth(healthValue);
        character->floatingName->UpdateArmour(armourValue);
    }
    // An iconId of -1 means that he has no icon on the map.
    if (character->iconId != -1) Tell(&MapUIManager::UpdateMPlayerStatus, character->iconId, healthValue);
}

bool MPPlayerData::IsAlive(bool includeDowned) const {
    // With health 0 and waitingRevive 12 he is alive here, but not without includeDowned. This
    // branch does not ask whether he has spawned.
    if (includeDowned) return health > 0 || waitingRevive > 0;
    return health > 0 && mpPlayerInfo && mpPlayerInfo->isSpawned == 1;
}

void MPPlayerData::SetPlayerColor(Color colour) {
    const MPCharacterIdentity *character = controlledCharacter.Get();
    if (character && !(colour == playerColor)) {
        if (character->floatingName) character->floatingName->SetNameColor(colour);
        if (character->iconId != -1) Tell(&MapUIManager::SetMPlayerColor, character->iconId, colour);
    }
    // Stored last, because the test above needs the old colour to skip needless repainting.
    playerColor = colour;
}

void MPPlayerData::SetWanted(int level) {
    wanted = level;
    // The level is kept twice; TotalWantedPlayers counts by wanted, not by this copy.
    if (mpPlayerInfo) mpPlayerInfo->playerWanted = level;
}

void MPPlayersList::Resize(int slots) {
    // Clamped because connId is a byte: 300 gives 255 slots, -5 gives none. References from
    // GetPlayerData do not outlive this.
    playersList.assign(static_cast<std::size_t>(std::clamp(slots, 0, 255)), MPPlayerData());
}

void MPPlayersList::ClearSlot(int id) {
    if (id >= 1 && id <= Count()) playersList[static_cast<std::size_t>(id - 1)] = MPPlayerData();
}

void MPPlayersList::ResetAll() { Resize(Count()); }

void MPPlayersList::AddPlayer(int id) {
    if (id < 1 || id > Count()) return;
    MPPlayerData &player = playersList[static_cast<std::size_t>(id - 1)];
    // Wipes what the slot's last holder left behind.
    player = MPPlayerData();
    player.connected = true;
    player.mpPlayerInfo.emplace(id);
    // Counts as a ping heard now, so LastPing gives the initial 255 instead of 9999 for the first
    // five seconds.
    player.lastPingTime = player.lastSuccessfullPing = Time::Now();
}

MPPlayerData &MPPlayersList::GetPlayerData(int id) {
    if (id >= 1 && id <= Count()) return playersList[static_cast<std::size_t>(id - 1)];
    // Emptied at each such call, so what a caller writes into it is lost at the next, and two such
    // references are the same object.
    return nobody = MPPlayerData();
}

MPPlayerInfo *MPPlayersList::GetPlayerInfo(int id) {
    return IsPlayerConnected(id) ? &*playersList[static_cast<std::size_t>(id - 1)].mpPlayerInfo : nullptr;
}

bool MPPlayersList::IsPlayerConnected(int id) const {
    return id >= 1 && id <= Count() && playersList[static_cast<std::size_t>(id - 1)].connected;
}

Vec3 MPPlayersList::GetCurrentPosition(int id) const {
    // Zero also stands for nobody, so callers who must know ask IsPlayerConnected.
    if (!IsPlayerConnected(id)) return Zero;
    const MPPlayerData &player = playersList[static_cast<std::size_t>(id - 1)];
    // The place his character has come to, which may be older than the newest one at index 0.
    return player.playerPositions[static_cast<std::size_t>(player.currentPosIndex)].position;
}

int MPPlayersList::TotalWantedPlayers() const {
    return static_cast<int>(std::ranges::count_if(
        playersList, [](const MPPlayerData &player) { return player.connected && player.wanted > 0; }));
}

std::string MPPlayersList::GetDisplayName(int id, bool withClan, bool withColor) const {
    if (!IsPlayerConnected(id)) return "-";
    const MPPlayerData &player = playersList[static_cast<std::size_t>(id - 1)];
    // Others' names are shown as text, never as tags.
    const std::string name = Label::Plain(player.mpPlayerInfo->playerName);
    const std::string opening = withColor ? "<color=#" + GameColors::ColorToHexString(player.playerColor) + ">" : "",
                      closing = withColor ? "</color>" : "";
    const int clanId = player.mpPlayerInfo->playerClan;
    // Clan numbers of 0 and -1, the latter an invitation, are not looked up.
    const auto clan = withClan && clanId > 0 ? MPClient::Instance->clanList.FindClanById(clanId) : nullptr;
    if (!clan) return opening + name + closing;
    const std::string tag = "[" + Label::Plain(clan->tag) + "]";
    // A white tag goes inside the colour of the name; any other clan colour gets its own pair of
    // tags. Without colours the result is like "[ABC] Name".
    if (!withColor || clan->color == "FFFFFF") return opening + tag + " " + name + closing;
    return "<color=#" + clan->color + ">" + tag + "</color> " + opening + name + closing;
}

bool MPPlayersList::HasRelationFlag(int id, int bit) const {
    // Takes 10 off and tests the bit: 18 leaves 8, which is bit 3, so the identity is hidden but
    // messages are not blocked. IsBlocked comes first, as it also proves that the slot exists.
    return IsBlocked(id) && (playersList[static_cast<std::size_t>(id - 1)].isFriend - relation::Blocked) >> bit & 1;
}

bool MPPlayersList::IsBlocked(int id) const {
    // Exactly 10 carries no bits and does not count as blocked.
    return IsPlayerConnected(id) && playersList[static_cast<std::size_t>(id - 1)].isFriend > relation::Blocked;
}

}
