/*
 * Keeps the look of each custom character and the character chosen per team, offline and online. A
 * new look is stored in the team's list and saved at once, while a new choice goes straight to
 * Settings. Looks treat a team other than 0 as cops, and a slot outside the list throws from at().
 */
#include "core/player_data.h"

#include "engine/settings.h"

namespace game {

void PlayerData::SetCustomCharacterData(int team, int slot, const Look &data) {
    (team == 0 ? robbersCharacters : copsCharacters).at(static_cast<std::size_t>(slot)) = data;
    SaveCharacters();
    WebSaveSingleplayerChanges(false, false);
}

const PlayerData::Look &PlayerData::GetCustomCharacterData(int team, int slot) {
    return (team == 0 ? robbersCharacters : copsCharacters).at(static_cast<std::size_t>(slot));
}

int PlayerData::GetCustomCharacterDataCount(int team, int slot) {
    return static_cast<int>(GetCustomCharacterData(team, slot).size());
}

std::string PlayerData::GetCustomCharacterDataString(int team, int slot) {
    return team == 0 || team == 1 ? JoinNumbers(GetCustomCharacterData(team, slot), "") : std::string();
}

int PlayerData::CustomCharactersCount(int team) { return team == 0 || team == 1 ? Slots : 0; }

void PlayerData::SetCurrentCharacter(int team, int slot) {
    // This range matters beyond the menu: SlotOf turns the chosen slot into an index for money and
    // weapons.
    if (slot < 0 || slot >= Slots) return;
    if (team == 0) currentRobberCharacter = slot;
    if (team == 1) currentCopCharacter = slot;
    Settings::SetInt("currentRobberCharacter", currentRobberCharacter);
    Settings::SetInt("currentCopCharacter", currentCopCharacter);
}

int PlayerData::GetCurrentCharacter(int team) {
    return team == 0 ? currentRobberCharacter : team == 1 ? currentCopCharacter : 0;
}

void PlayerData::SetCurrentMpCharacter(int team, int slot) {
    // There is no upper limit here, because online the ready-made characters are numbered after
    // the player's own.
    if (slot < 0) return;
    if (team == 0) currentMpRobberCharacter = slot;
    if (team == 1) currentMpCopCharacter = slot;
    Settings::SetInt("currentMpRobberCharacter", currentMpRobberCharacter);
    Settings::SetInt("currentMpCopCharacter", currentMpCopCharacter);
}

int PlayerData::GetCurrentMpCharacter(int team) {
    return team == 0 ? currentMpRobberCharacter : team == 1 ? currentMpCopCharacter : 0;
}

}
