/*
 * Moves settings and progress between memory, local Settings and the web service. EachSetting,
 * EachCameraSetting and EachValue walk over the values with their keys, and for every value a Take
 * overload is chosen by its type: InSettings loads or stores, ToWeb fills a form and FromWeb reads
 * a login answer. A new kind of value therefore needs an overload in each struct that meets it.
 * Loading keeps what is in memory where nothing is stored, so starting values have to be in place
 * first.
 */
#include "core/player_data.h"

#include "core/carried.h"
#include "core/key_value_answer.h"
#include "core/weapons.h"
#include "engine/settings.h"
#include "engine/text.h"

namespace game {

namespace {

using Numbers = std::span<int>;
using Separate = PlayerData::SlotNumbers;
using SlotWeapons = PlayerData::SlotWeapons;
using Looks = PlayerData::Looks;

constexpr int OfAllSlots = -420; // stands before weapons of more than the first slot

std::string Key(const std::string &name, std::size_t number) { return name + std::to_string(number); }

// An empty list becomes "0", so the stored text is never empty.
template <class List> std::string Joined(const List &numbers) { return PlayerData::JoinNumbers(numbers, "0"); }

void ReadLook(const std::string &text, PlayerData::Look &look) {
    // Text that is empty or begins with a comma has no first number, and the look stays as it was.
    // Otherwise the look takes the length of the text, as no reference is given.
    if (!text.empty() && text.front() != ',') look = PlayerData::ParseNumbers(text, {});
}

/// Stores the values that it is given, or fills them in from what is stored. A value that an older game did not know
/// stays as everybody begins.
struct InSettings {
    bool loads;

    // The present value serves as its own fallback, so loading a missing key changes nothing.
    void Take(const std::string &key, int &value) const { Take(key, value, value); }
    void Take(const std::string &key, int &value, int missing) const {
        if (loads)
            value = Settings::GetInt(key, missing);
        else
            Settings::SetInt(key, value);
    }
    void Take(const std::string &key, bool &value, bool missing) const {
        // Flags are kept as numbers, and only 1 reads back as true.
        int number = value;
        Take(key, number, missing);
        value = number == 1;
    }
    void Take(const std::string &key, float &value, float missing) const {
        if (loads)
            value = Settings::GetFloat(key, missing);
        else
            Settings::SetFloat(key, value);
    }
    void Take(const std::string &key, Numbers numbers) const {
        // An empty span must stop here: without a reference ParseNumbers returns as many numbers
        // as the text has, and the copy would run past the end.
        if (numbers.empty()) return;
        if (loads)
            std::ranges::copy(
                PlayerData::ParseNumbers(Settings::GetText(key), {numbers.begin(), numbers.end()}), numbers.begin());
        else
            Settings::SetText(key, Joined(numbers));
    }
    void Take(const std::string &key, Separate &numbers) const {
        // Keys of separate numbers count from 1, while those of weapons and looks count from 0.
        for (std::size_t i = 0; i < numbers.size(); ++i)
            Take(Key(key, i + 1), numbers[i]);
    }
    /// One text for each weapon, with its rounds in all slots.
    void Take(const std::string &key, SlotWeapons &weapons) const {
        for (std::size_t i = 0; i < weapons[0].size(); ++i) {
            // Memory is ordered by slot and then weapon, the stored text the other way round. The
            // present rounds are copied in first, so a text with fewer than three numbers leaves
            // the remaining slots as they were.
            std::array rounds{weapons[0][i], weapons[1][i], weapons[2][i]};
            Take(Key(key, i), Numbers(rounds));
            for (std::size_t slot = 0; slot < rounds.size(); ++slot)
                weapons[slot][i] = rounds[slot];
        }
    }
    void Take(const std::string &key, Looks &looks) const {
        for (std::size_t i = 0; i < looks.size(); ++i)
            if (loads)
                ReadLook(Settings::GetText(Key(key, i)), looks[i]);
            else
                Settings::SetText(Key(key, i), Joined(looks[i]));
    }
};

/// Puts the values into a form for the web service.
struct ToWeb {
    Fields &form;

    void Take(const std::string &name, int &value) const { form.emplace_back(name, std::to_string(value)); }
    void Take(const std::string &name, Numbers numbers) const { form.emplace_back(name, Joined(numbers)); }
    void Take(const std::string &name, Separate &numbers) const {
        for (std::size_t i = 0; i < numbers.size(); ++i)
            Take(Key(name, i + 1), numbers[i]);
    }
    void Take(const std::string &name, SlotWeapons &weapons) const {
        // The marker comes first, then all weapons of slot 0, of slot 1 and so on. This grouping
        // by slot differs from the one in InSettings.
        form.emplace_back(name, std::to_string(OfAllSlots));
        for (const WeaponNumbers &slot : weapons)
            form.back().second += "," + Joined(slot);
    }
    void Take(const std::string &name, Looks &looks) const {
        for (std::size_t i = 0; i < looks.size(); ++i)
            form.emplace_back(Key(name, i), Joined(looks[i]));
    }
};

/// Fills the values in from the answer to a login. What is missing or unreadable there stays as it is.
struct FromWeb {
    const KeyValueAnswer &answer;

    static void Fill(Numbers numbers, std::span<const std::string> fields) {
        // The shorter side ends the loop, so neither a short nor a long answer can write outside
        // the numbers.
        for (std::size_t i = 0; i < numbers.size() && i < fields.size(); ++i)
            numbers[i] = ToInt(fields[i], numbers[i]);
    }
    void Take(const std::string &name, int &value) const { value = ToInt(answer.Text(NameAtLogin(name)), value); }
    void Take(const std::string &name, Numbers numbers) const { Fill(numbers, answer.List(NameAtLogin(name))); }
    void Take(const std::string &name, Separate &numbers) const {
        for (std::size_t i = 0; i < numbers.size(); ++i)
            Take(Key(name, i + 1), numbers[i]);
    }
    void Take(const std::string &name, SlotWeapons &weapons) const {
        const std::vector<std::string> fields = answer.List(NameAtLogin(name));
        if (fields.empty()) return;
        const std::span rounds = std::span(fields).subspan(1);
        // The first field is dropped in either case. After the marker the rest is shared out
        // evenly: 60 numbers over three slots are 20 each. Without it everything belongs to the
        // first slot and the others stay unchanged.
        const std::size_t slots = ToInt(fields.front()) == OfAllSlots ? weapons.size() : 1,
                          each = rounds.size() / slots;
        for (std::size_t slot = 0; slot < slots; ++slot)
            Fill(weapons[slot], rounds.subspan(slot * each, each));
    }
    void Take(const std::string &name, Looks &looks) const {
        for (std::size_t i = 0; i < looks.size(); ++i)
            ReadLook(answer.Text(NameAtLogin(Key(name, i))), looks[i]);
    }
};

}

// Settings

void PlayerData::SaveSettings() {
    // The missing value plays no part when storing. It is passed because saving and loading share
    // one signature.
    EachSetting([](const char *key, auto &value, auto missing) { InSettings{false}.Take(key, value, missing); });
}
void PlayerData::LoadSettings() {
    EachSetting([](const char *key, auto &value, auto missing) { InSettings{true}.Take(key, value, missing); });
}

void PlayerData::SaveMovieCameraSettings() {
    EachCameraSetting([](const char *key, auto &value) { InSettings{false}.Take(key, value, {}); });
}
void PlayerData::LoadMovieCameraSettings() {
    // A move speed of 0 counts as having no camera settings, and all of them start afresh.
    // Otherwise single missing values load as 0 or false.
    if (Settings::GetFloat("movieCameraMoveSpeed") == 0)
        ResetMovieCameraSettings();
    else
        EachCameraSetting([](const char *key, auto &value) { InSettings{true}.Take(key, value, {}); });
}
void PlayerData::ResetMovieCameraSettings() {
    // Only the MovieCameraSettings part of the object is replaced. Everything else in PlayerData
    // stays.
    static_cast<MovieCameraSettings &>(*this) = {};
    SaveMovieCameraSettings();
}

// Progress

/// No kills yet with the weapons that somebody has. Handcuffs never have any.
WeaponNumbers PlayerProgress::Unused(WeaponNumbers rounds) {
    // Ownership carries over from the rounds: 30 rounds or 0 rounds both become 0 kills, and a
    // weapon not owned stays marked so.
    for (int &one : rounds)
        one = one == weapon::NotOwned ? weapon::NotOwned : 0;
    rounds[weapon::Handcuffs - 1] = weapon::NotOwned;
    return rounds;
}

void PlayerData::ResetPlayerProgress() {
    // As with the camera, only the base part is replaced. Nothing is saved here, so stored
    // progress survives until the next save.
    static_cast<PlayerProgress &>(*this) = {};
    sgScoreAchievements.resize(sgScoreAchievementsInfo.size());
    mpScoreAchievements.resize(mpScoreAchievementsInfo.size());
    robbersCharacters = defaultRobbersCharacters;
    copsCharacters = defaultCopsCharacters;
}

void PlayerData::SaveProgress(int section, int team) {
    if (section == Everything || (section >= Money && section <= Robberies)) WebSaveSingleplayerChanges(false, false);
    EachValue([=](int part, int whose, const char *key, const char *, auto &&value) {
        // A value is written if its section and team both match. Values shared by both teams go
        // along with either, so saving one team's money never leaves shared values of that section
        // behind.
        if ((section == Everything || section == part) && (whose == BothTeams || team == BothTeams || team == whose))
            InSettings{false}.Take(key, value);
    });
}

void PlayerData::SaveCharacters() { SaveProgress(Characters, BothTeams); }

void PlayerData::LoadProgress() {
    EachValue([](int, int, const char *key, const char *, auto &&value) { InSettings{true}.Take(key, value); });
    // A slot that does not exist would make every look-up of money and weapons fail.
    for (int *slot : {&currentRobberCharacter, &currentCopCharacter})
        if (*slot < 0 || *slot >= Slots) *slot = 0;
    // Online, ready-made characters follow one's own in the choice
    for (int *entry : {&currentMpRobberCharacter, &currentMpCopCharacter})
        *entry = std::max(*entry, 0);
}

void PlayerData::AddProgress(Fields &form) {
    EachValue([&](int, int, const char *, const char *name, auto &&value) {
        // An empty name marks a value that is kept locally only. TakeProgress skips the same ones.
        if (*name) ToWeb{form}.Take(name, value);
    });
}

void PlayerData::TakeProgress(const KeyValueAnswer &answer) {
    EachValue([&](int, int, const char *, const char *name, auto &&value) {
        if (*name) FromWeb{answer}.Take(name, value);
    });
}

std::string PlayerData::JoinRange(const int *numbers, int count, const std::string &fallback) {
    // This check comes before numbers[0] is read, so a null pointer is fine with a count of 0.
    if (count == 0) return fallback;
    std::string text = std::to_string(numbers[0]);
    for (int i = 1; i < count; ++i)
        text += "," + std::to_string(numbers[i]);
    return text;
}

std::vector<int> PlayerData::ParseNumbers(const std::string &text, const std::vector<int> &reference, int fill) {
    // Empty text with a reference is not split, so the reference comes back unchanged instead of
    // having its first number overwritten.
    const std::vector<std::string> fields =
        text.empty() && !reference.empty() ? std::vector<std::string>() : Split(text, ',');
    // A reference fixes the length: "5,6" with {1, 2, 3} gives {5, 6, 3}, and surplus fields are
    // dropped. Without one there are as many numbers as fields.
    std::vector<int> numbers = reference.empty() ? std::vector<int>(fields.size(), fill) : reference;
    for (std::size_t i = 0; i < numbers.size() && i < fields.size(); ++i)
        numbers[i] = ToInt(fields[i]);
    return numbers;
}

}
