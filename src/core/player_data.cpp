/*
 * Sets up the player's stored data when the object is created and brings older stored forms up to
 * date. Defaults go into the members first, then the migration rewrites the stored keys, and then
 * either a first save or a load follows. That order matters, because the migration fills gaps from
 * the members and loading expects the current form. Values of the robbers' side are stored under
 * "r_" keys and those of the cops' side under "c_" keys.
 */
#include "core/player_data.h"

#include "core/carried.h"
#include "core/name_validator.h"
#include "core/weapons_catalog.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "engine/text.h"

namespace game {

namespace {

const PlayerData::Look BuiltInRobbers[] = {
    {0, 36, 1, 3, 94, 1, 1, 38, 2, 7, 0, 39, 1, 0, 37, 1, 0, 40, 1, 8, 68, 1, 0, 69, 1, 1, 19, 2, 0, 5, 70, 1, 1, 12, 2,
        0, 17, 62, 1, 2, 21, 1, 0, 139, 1, 0, 101, 1, 1, 105, 1, 2, 145, 1, 0, 134, 1, 0, 103, 1, 5},
    {0, 36, 1, 2, 94, 1, 1, 38, 2, 7, 0, 39, 2, 5, 2, 37, 1, 0, 40, 1, 6, 63, 1, 0, 6, 2, 0, 8, 7, 2, 0, 4, 64, 1, 0, 8,
        2, 0, 8, 9, 2, 0, 11, 139, 1, 0, 101, 1, 0, 105, 1, 1, 107, 2, 0, 11, 145, 1, 0, 134, 1, 0, 103, 1, 10},
    {0, 36, 1, 2, 94, 1, 1, 38, 2, 2, 2, 39, 2, 3, 0, 37, 1, 1, 40, 1, 5, 59, 1, 0, 60, 1, 2, 15, 2, 0, 55, 61, 1, 0, 4,
        2, 0, 6, 62, 1, 1, 20, 2, 0, 7, 139, 1, 0, 101, 1, 0, 105, 1, 3, 109, 2, 0, 79, 145, 1, 0, 134, 1, 0, 103, 1,
        8}};
const PlayerData::Look BuiltInCops[] = {{0, 36, 1, 0, 94, 1, 1, 38, 2, 3, 0, 39, 1, 0, 37, 1, 0, 40, 1, 0, 41, 1, 0, 95,
                                            1, 0, 96, 1, 0, 42, 1, 0, 145, 1, 0, 134, 1, 0, 103, 1, 1},
    {1, 71, 1, 0, 94, 1, 2, 73, 2, 0, 3, 72, 1, 0, 74, 1, 0, 75, 1, 0, 95, 1, 0, 96, 1, 0, 76, 1, 0, 148, 1, 0, 135, 1,
        0, 103, 1, 14},
    {0, 36, 1, 3, 94, 1, 0, 38, 2, 0, 0, 39, 1, 0, 37, 1, 2, 40, 1, 1, 43, 1, 0, 45, 1, 0, 0, 1, 0, 44, 1, 0, 103, 1,
        11}};

// Builds numbered keys, such as "r_weapon13" for weapon 13.
std::string Key(const char *name, int number) { return name + std::to_string(number); }

/// The three slots' values of one weapon, as they are stored together.
std::array<int, PlayerData::Slots> SlotsAt(const std::array<WeaponNumbers, PlayerData::Slots> &weapons, int index) {
    // The index must be valid for the arrays, as it is not checked here.
    const auto at = static_cast<std::size_t>(index);
    return {weapons[0][at], weapons[1][at], weapons[2][at]};
}

}

// The money of either side is enough to show that a game has been saved before.
static bool HasStoredProgress() { return Settings::Has("r_money") || Settings::Has("c_money"); }

void PlayerData::OnCreated() {
    // The first instance keeps the data; a second one goes before it can reset or store anything.
    if (Instance) {
        Object().Destroy();
        return;
    }
    Instance = this;
    Object().SurviveSceneChanges();
    // The copy does not check the target's size, so the member arrays need room for every built-in
    // look.
    std::copy(std::begin(BuiltInRobbers), std::end(BuiltInRobbers), defaultRobbersCharacters.begin());
    std::copy(std::begin(BuiltInCops), std::end(BuiltInCops), defaultCopsCharacters.begin());

    // Has to run before MigrateStoredData, which writes the members' present values wherever an
    // older form has no value of its own.
    ResetPlayerProgress();
    multiplayerName = Key("Player", Random::Shared().Inclusive(500, 9998));
    ForceMultiplayerLogout();
    MigrateStoredData();

    // This branch is taken on a first start and also when the mark is missing from a file that
    // still has progress. In the second case the saves fill gaps, and loading continues below.
    if (Settings::GetInt("FirstTime") == 0) {
        const bool anew = !HasStoredProgress();
        {
            const Settings::OnlyMissing careful(!anew); // the mark may be all that a damaged file has lost
            SaveSettings();
            SaveProgress(Everything, BothTeams);
            SaveMultiplayerName();
            ResetMovieCameraSettings();
        }
        // The block above has ended the guard, so the mark is written without regard to what is
        // stored under it.
        Settings::SetInt("FirstTime", 1); // last: a first start that was cut short is made again
        // On a new start the members already hold what was just saved, so there is nothing to
        // load.
        if (anew) return;
    }
    LoadSettings();
    LoadProgress();
    LoadAccountIds();
    RestoreSignInState();
    LoadMovieCameraSettings();
}

/// Brings what an older game has stored into the form that this one reads, a version at a time.
void PlayerData::MigrateStoredData() {
    const auto slotZero = [](const auto &weapons, int index) { return weapons[0][static_cast<std::size_t>(index)]; };
    // Writes the first slot of a range of weapons, both ends included, as single numbers. Steps
    // before 8 use this form, and step 8 turns it into three slots.
    const auto writeSlotZero = [&](int first, int last) {
        for (int i = first; i <= last; ++i) {
            Settings::SetInt(Key("r_weapon", i), slotZero(sgRobberWeapons, i));
            Settings::SetInt(Key("c_weapon", i), slotZero(sgCopWeapons, i));
        }
    };
    // One number became three: the old one stays in the first slot. What is text already was spread before the game was
    // cut short, and what is missing came later.
    const auto spread = [](const std::string &key, const SlotNumbers &slots) {
        // A stored 5000 becomes a text of three numbers: 5000 first, then the present values of
        // the second and third slots. The test for a number makes it harmless to run this twice.
        if (Settings::KindOf(key) != Settings::Kind::Int) return;
        Settings::SetText(key, JoinNumbers(SlotNumbers{Settings::GetInt(key), slots[1], slots[2]}, "0"));
    };
    const auto saveLook = [&] {
        Settings::SetInt("fpLookSensitivity", fpLookSensitivity);
        Settings::SetInt("shootLookSensitivity", shootLookSensitivity);
        Settings::SetInt("scopeLookSensitivity", scopeLookSensitivity);
        Settings::SetInt("carLookSensitivity", carLookSensitivity);
    };

    // Without its number, the form of the values tells the version: text came with the ninth. What an even older one
    // has stays as it is.
    const bool unknown = !Settings::Has("dataVers") && HasStoredProgress();
    // One side in text form is enough, as the other may be missing.
    const bool spreadAlready =
        Settings::KindOf("r_money") == Settings::Kind::Text || Settings::KindOf("c_money") == Settings::Kind::Text;
    // Progress without a number that is already text counts as current, so the loop below does not
    // run. Otherwise a missing or negative number starts at step 0.
    const int stored = unknown && spreadAlready ? dataVersion : std::max(Settings::GetInt("dataVers"), 0);
    if (unknown && spreadAlready) Settings::SetInt("dataVers", dataVersion);
    // Each case lifts the data from its own number to the next: data of version 6 passes through
    // case 6 and every later one. A new version therefore needs a new case at the end, and old
    // cases must keep writing the form of their time.
    for (int version = stored; version < dataVersion; ++version) {
        // When the version is unknown, the early steps may meet values that are already there, so
        // they fill gaps instead of overwriting. From step 8 on, values have to be replaced to
        // change their form.
        const Settings::OnlyMissing careful(unknown && version < 8);
        switch (version) {
        case 0:
            Settings::SetInt("r_special_weaps", sgRobberSpecialWeapons[0]);
            Settings::SetInt("c_special_weaps", sgCopSpecialWeapons[0]);
            break;
        case 1:
            Settings::SetInt("boolSettings", boolSettings);
            break;
        case 2:
            writeSlotZero(13, 14);
            break;
        case 3:
            Settings::SetInt("audioVolume", audioVolume);
            saveLook();
            break;
        case 4:
            SaveProgress(WeaponMaster, BothTeams);
            break;
        case 5:
            Settings::SetInt("heliLookSensitivity", heliLookSensitivity);
            break;
        case 6:
            writeSlotZero(15, 17);
            break;
        case 7:
            writeSlotZero(18, 19);
            break;
        case 8:
            // Without a finished first start there is nothing old to spread, unless progress was
            // found without a version. OnCreated saves the progress itself after this.
            if (Settings::GetInt("FirstTime") != 1 && !unknown) break;
            spread("r_money", sgRobberMoney);
            spread("c_money", sgCopMoney);
            for (int i = 0; i < WeaponsCatalog::WeaponsCount; ++i) {
                spread(Key("r_weapon", i), SlotsAt(sgRobberWeapons, i));
                spread(Key("c_weapon", i), SlotsAt(sgCopWeapons, i));
            }
            spread("r_special_weaps", sgRobberSpecialWeapons);
            spread("c_special_weaps", sgCopSpecialWeapons);
            break;
        case 9:
            // Runs after the spreading, so weapon 20 is written with its three slots at once.
            Settings::SetText("r_weapon20", JoinNumbers(SlotsAt(sgRobberWeapons, 20), "0"));
            Settings::SetText("c_weapon20", JoinNumbers(SlotsAt(sgCopWeapons, 20), "0"));
            break;
        case 10:
            if (stored > 0) Settings::SetInt("PerformanceCheck", 0); // else nothing has been measured yet
            break;
        case 13:
            // This step stores nothing itself. The version moves on right after it, so a later
            // start does not come through here again.
            VersionUpdate_ResetAllControls = true;
            break;
        case 14:
            // The reset changes the members, so it must come before they are saved.
            ResetLookSensitivity(false);
            saveLook();
            Settings::SetInt("heliLookSensitivity", heliLookSensitivity);
            break;
        // Versions without a step of their own, such as 11 and 12, just count on.
        default:
            break;
        }
        // Lifts the guard for the version number, which must replace the old one. Storing it after
        // each step means that a migration that is cut short resumes at the unfinished step.
        const Settings::OnlyMissing no(false);
        Settings::SetInt("dataVers", version + 1);
    }
}

}
