#include "core/player_data.h"

#include "engine/settings.h"
#include "engine/text.h"

namespace game {

PlayerData::Look PlayerData::ReadLook(const std::string &text, const Look &builtIn) {
    const std::vector<std::string> fields = Split(text, ',');
    if (fields.front().empty()) return builtIn;
    Look look;
    for (const std::string &field : fields)
        look.push_back(ToInt(field));
    return look;
}

void PlayerData::LoadCharacters() {
    currentRobberCharacter = Settings::GetInt("currentRobberCharacter");
    currentCopCharacter = Settings::GetInt("currentCopCharacter");
    currentMpRobberCharacter = Settings::GetInt("currentMpRobberCharacter");
    currentMpCopCharacter = Settings::GetInt("currentMpCopCharacter");
    // A slot that does not exist would make every look-up of money and weapons fail.
    for (int *slot : {&currentRobberCharacter, &currentCopCharacter})
        if (*slot < 0 || *slot >= Slots) *slot = 0;
    // Online, ready-made characters follow one's own in the choice
    for (int *entry : {&currentMpRobberCharacter, &currentMpCopCharacter})
        *entry = std::max(*entry, 0);
    for (std::size_t i = 0; i < Slots; ++i) {
        robbersCharacters[i] =
            ReadLook(Settings::GetText("robbersCharacter" + std::to_string(i)), defaultRobbersCharacters[i]);
        copsCharacters[i] = ReadLook(Settings::GetText("copsCharacter" + std::to_string(i)), defaultCopsCharacters[i]);
    }
}

void PlayerData::SaveCharacters() {
    for (std::size_t i = 0; i < Slots; ++i) {
        Settings::SetText("robbersCharacter" + std::to_string(i), JoinNumbers(robbersCharacters[i], "0"));
        Settings::SetText("copsCharacter" + std::to_string(i), JoinNumbers(copsCharacters[i], "0"));
    }
}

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
