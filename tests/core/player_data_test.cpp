/*
 * Checks that the player's data gets to the disk and back: first start, sudden end, damaged values
 * and the move from an older version. Begin reads the store and returns the data, so most tests
 * write through one PlayerData or straight into Settings, then begin again and compare. Robbers
 * and cops keep separate numbers, each in three slots, and online play uses its own statistics.
 * The last tests cover the limits of money, items, stars and timed rewards.
 */
#include "core/items.h"
#include "core/weapons.h"
#include "services/records.h"
#include "support/progress.h"

#include <filesystem>
#include <set>

using namespace game;

namespace {

class PlayerDataTest : public ProgressTest {
protected:
    /// What lies on the disk at this moment is all that a killed game leaves.
    PlayerData &AfterAKill() {
        // Each kill gets a folder of its own, so several in one test do not mix.
        const std::string left = folder + "/killed" + std::to_string(++kills);
        std::filesystem::create_directory(left);
        // The store is still open while its files are copied, so whatever was not yet written is
        // missing from the copy. Folders are skipped, among them those of earlier kills.
        for (const auto &file : std::filesystem::directory_iterator(folder))
            if (file.is_regular_file()) std::filesystem::copy(file, left);
        return Begin(left);
    }
    int kills = 0;
};

/// Fills any field of a plain struct, an array as a whole. Of a struct within it each field is filled singly.
struct AnyField {
    // A plain struct is refused here, so the compiler goes on to fill its fields one by one.
    // std::array is an aggregate too, but it has a tuple_size and is let in whole. The operator
    // needs no body, as it is used only in a requires expression, which is never run.
    template <class T>
        requires(!std::is_aggregate_v<T> || requires { std::tuple_size<T>::value; })
    operator T() const;
};
// Tries one more initializer until the struct no longer takes it. With three fields, 1, 2 and 3
// compile and 4 does not, so the answer is 3. This works for aggregates only.
template <class Struct, class... Filled> constexpr std::size_t CountFields() {
    if constexpr (requires { Struct{Filled()..., AnyField()}; })
        return CountFields<Struct, Filled..., AnyField>();
    else
        return sizeof...(Filled);
}

}

TEST(StoredValues, EachFieldHasALineAndAKeyOfItsOwn) {
    std::set<std::string> keys;
    // The set drops doubles, so a field left out and a key used twice both make it too small: ten
    // fields of which two share a key give 9. It is emptied for the next struct.
    const auto expectAll = [&](std::size_t fields, const char *where) {
        EXPECT_EQ(keys.size(), fields) << "a field of " << where << " would be lost at the end of the program";
        keys.clear();
    };
    PlayerSettings().EachSetting([&](const char *key, auto &, auto) { keys.insert(key); });
    expectAll(CountFields<PlayerSettings>(), "PlayerSettings");
    MovieCameraSettings().EachCameraSetting([&](const char *key, auto &) { keys.insert(key); });
    expectAll(CountFields<MovieCameraSettings>(), "MovieCameraSettings");
    PlayerProgress().EachValue([&](int, int, const char *key, const char *, auto &&) { keys.insert(key); });
    expectAll(CountFields<PlayerProgress>(), "PlayerProgress");
    services::Progress().EachValue([&](const char *column, const char *, auto &) { keys.insert(column); });
    expectAll(CountFields<services::Progress>(), "the server's Progress");
}

TEST_F(PlayerDataTest, TheFirstStartGivesEverybodyHisFirstThings) {
    const PlayerData &data = Begin();
    EXPECT_TRUE(data.GetBoolSetting(BoolSetting::Music | BoolSetting::Sound | BoolSetting::HighGraphics));
    // Several flags together ask whether all of them are on. Music is, as the line above shows, so
    // Fps alone makes this false.
    EXPECT_FALSE(data.GetBoolSetting(BoolSetting::Music | BoolSetting::Fps));
    EXPECT_EQ(Settings::GetInt("dataVers"), 15);
    EXPECT_EQ(Settings::GetText("r_money"), "3000,3000,3000");
    EXPECT_EQ(Settings::GetText("c_weapon8"), "60,60,60");
    EXPECT_EQ(Settings::GetText("c_special_weaps"), "10000000,10000000,10000000");
    // Only the beginning is compared, because the rest of a name given by the game is not fixed
    // here.
    EXPECT_EQ(data.GetMultiplayerName().substr(0, 6), "Player");
    EXPECT_EQ(data.movieCameraMoveSpeed, 10);
    EXPECT_EQ(data.copsCharacters[1].size(), 38u);
}

TEST_F(PlayerDataTest, AGameKilledAtAnyMomentHasLostNothing) {
    PlayAlone(Team::Robbers);
    // The robber now plays in slot 2, so the 500 given below belong to the third number of
    // sgRobberMoney.
    Begin().SetCurrentCharacter(0, 2);
    player->SetCurrentCharacter(1, 1);
    player->GivePlayerMoney(500);
    player->AdjustWeaponAmmo(5, 30);
    player->SetSpecialWeaponAmmo(item::MedKitAt, 2);
    player->UpdateWeaponsData();
    player->SetHeistComplete(0, 4, 3);
    player->SetHeistComplete(1, 2, 1);
    player->SetFPLookSensitivity(77, false);
    // Music is on after a first start, so toggling it stores a change to off.
    player->ToggleBoolSetting(BoolSetting::Music);
    player->SetMultiplayerName("Ada (one)");
    player->SetCustomCharacterData(1, 0, {5, 0, 7});
    player->SaveControlCustomData(3, {false, {12.5f, -40}, {150, 150}, {0, 1}});

    PlayerData &again = AfterAKill();
    // 3000 + 500. It also shows that the chosen slot came back, since the other two hold 3000.
    EXPECT_EQ(again.GetPlayerMoney(), 3500);
    EXPECT_EQ(again.sgRobberMoney, (PlayerData::SlotNumbers{3000, 3000, 3500}));
    EXPECT_EQ(again.GetWeaponAmmo(5), 30);
    EXPECT_EQ(again.GetSpecialWeaponAmmo(item::MedKitAt), 2);
    EXPECT_EQ(again.GetHeistStatus(0, 4), 3);
    EXPECT_EQ(again.GetHeistStatus(1, 2), 1) << "a cop's stars are his own";
    EXPECT_EQ(again.GetHeistStatus(1, 4), 0);
    EXPECT_EQ(again.GetCurrentCharacter(1), 1) << "he was another cop";
    EXPECT_EQ(again.GetFPLookSensitivity(), 77);
    EXPECT_FALSE(again.GetBoolSetting(BoolSetting::Music));
    EXPECT_EQ(again.GetMultiplayerName(), "Ada (one)");
    EXPECT_EQ(again.GetCustomCharacterData(1, 0), (PlayerData::Look{5, 0, 7}));
    const ControlCustomLayout layout = again.GetControlCustomData(3);
    EXPECT_FALSE(layout.useDefault);
    EXPECT_EQ(layout.position, Vec2(12.5f, -40));
    EXPECT_EQ(layout.anchors, Vec2(0, 1));
}

TEST_F(PlayerDataTest, DamagedAndForeignValuesHarmNobody) {
    Begin();
    // One number where three belong fills the first slot, and the others keep their first value of
    // 3000.
    Settings::SetText("r_money", "5000");
    // What is no number becomes 0, and numbers beyond the third are dropped.
    Settings::SetText("c_money", "5000,x,7,9,9");
    Settings::SetText("r_weapon_master", "1,2,3,4,5,6,7,8,9,10,11,12,13,14,15,16,17,18,19,20,21,22,23");
    Settings::SetText("copsCharacter1", "");
    Settings::SetText("robbersCharacter0", "5,,7");
    // There is no such slot. The first one is used instead, which is why the cop has 5000 below.
    Settings::SetInt("currentCopCharacter", 77);
    Settings::SetText("multiplayer_name", "__");
    // Too few numbers for a layout, so the default one is used rather than a half-read one.
    Settings::SetText("control4CustomData", "0,5");
    PlayAlone(Team::Cops);
    PlayerData &data = Begin();
    EXPECT_EQ(data.sgRobberMoney, (PlayerData::SlotNumbers{5000, 3000, 3000}));
    EXPECT_EQ(data.sgCopMoney, (PlayerData::SlotNumbers{5000, 0, 7}));
    // Weapons count from 1 here: weapon 21 reads the twenty-first number of the text.
    EXPECT_EQ(data.GetWeaponKills(0, 21), 21);
    EXPECT_EQ(data.copsCharacters[1], data.defaultCopsCharacters[1]);
    EXPECT_EQ(data.robbersCharacters[0], (PlayerData::Look{5, 0, 7}));
    EXPECT_EQ(data.GetPlayerMoney(), 5000);
    EXPECT_EQ(data.GetMultiplayerName().substr(0, 6), "Player");
    EXPECT_TRUE(data.GetControlCustomData(4).useDefault);
}

TEST_F(PlayerDataTest, AnOldGamesNumbersMoveIntoTheFirstSlot) {
    for (const bool interrupted : {false, true}) {
        // The second round must not find the converted values of the first.
        Settings::Clear();
        // Together these marks say: not a first start, but data of version 8, so the conversion
        // has to run.
        Settings::SetInt("FirstTime", 1);
        Settings::SetInt("dataVers", 8);
        Settings::SetInt("boolSettings", 3);
        for (const char *team : {"r_", "c_"}) {
            // The old form is a single number under each key, where the new one is a text of
            // three.
            Settings::SetInt(team + std::string("money"), 42000);
            Settings::SetInt(team + std::string("special_weaps"), 10000002);
            for (int i = 0; i < 20; i++)
                Settings::SetInt(team + ("weapon" + std::to_string(i)), 100 + i);
        }
        // The version still says 8, so the conversion runs again and meets a value already in the
        // new form. It must take it as it is and still convert the rest.
        if (interrupted) Settings::SetText("r_money", "42000,3000,3000"); // the new game was killed while it did this
        const PlayerData &data = Begin();
        EXPECT_EQ(data.sgRobberMoney, (PlayerData::SlotNumbers{42000, 3000, 3000}));
        EXPECT_EQ(data.sgCopMoney, (PlayerData::SlotNumbers{42000, 1000, 1000}));
        EXPECT_EQ(data.sgRobberWeapons[0][19], 119);
        // The old data holds weapons 0 to 19, so the one after them must come out as not owned,
        // not as 0 rounds.
        EXPECT_EQ(data.sgRobberWeapons[0][20], weapon::NotOwned);
        EXPECT_EQ(data.sgRobberSpecialWeapons[0], 10000002);
        EXPECT_TRUE(data.VersionUpdate_ResetAllControls);
        EXPECT_EQ(data.GetShootLookSensitivity(), 40);
        EXPECT_EQ(Settings::GetInt("dataVers"), 15);
    }
}

TEST_F(PlayerDataTest, MoneyAndWeaponsBelongToTeamAndCharacter) {
    PlayerData &data = Begin();
    EXPECT_EQ(data.GetPlayerMoney(), 0) << "in the menu nobody has money";
    PlayAlone(Team::Robbers);
    // There is no team 7, so nobody gets anything and the 3000 stay as they were.
    data.GivePlayerMoney(500, 7);
    EXPECT_EQ(data.GetPlayerMoney(), 3000);
    // A team and a slot may be named: the cops' second slot goes from 1000 to 1500, though a
    // robber is playing.
    data.GivePlayerMoney(500, Number(Team::Cops), 1);
    EXPECT_EQ(data.sgCopMoney[1], 1500);
    // Added plainly to 3000 this would overflow an int and turn negative.
    data.GivePlayerMoney(std::numeric_limits<int>::max());
    EXPECT_GT(data.GetPlayerMoney(), 0) << "too much money must not become debts";

    data.AdjustWeaponAmmo(5, 30);
    // The 30 must not be added to the mark for "not owned", and the cops' weapon 5 stays
    // untouched.
    EXPECT_EQ(data.GetWeaponAmmo(5), 30) << "a weapon that was not owned begins at nothing";
    EXPECT_EQ(data.GetWeaponAmmo(5, Number(Team::Cops)), weapon::NotOwned);
    for (const int nonsense : {0, int{weapon::Count}, -1})
        EXPECT_EQ(data.GetWeaponAmmo(nonsense), weapon::NotOwned);

    PlayOnline(Team::Cops);
    data.SetPlayerMoney(90);
    // Online money goes to the multiplayer statistics, and the cop's slot keeps its 1000.
    EXPECT_EQ(data.multiplayerStats->copMoney, 90);
    EXPECT_EQ(data.sgCopMoney[0], 1000);
    data.GiveWeaponKill(3);
    data.GiveWeaponKill(3);
    EXPECT_EQ(data.GetWeaponKills(Number(Team::Cops), 3), 2);
    // With 10 kills for the first level and 1 more for each after it, level 3 begins at exactly
    // 21. The robbers' kills are counted apart.
    data.GivePlayerKills(21);
    EXPECT_TRUE(data.IsLevelReached(3));
    EXPECT_FALSE(data.IsLevelReached(2, Number(Team::Robbers)));
}

TEST_F(PlayerDataTest, ItemsAreCountedInDigits) {
    struct Case {
        int packed, position, given, expected;
    };
    PlayAlone(Team::Robbers);
    PlayerData &data = Begin();
    // Each item has one decimal digit behind a leading 1: armour the last, the drill the third
    // from the right, drugs the sixth. A digit stays within 0 and 9 and never carries: 9 + 3 is 9,
    // and 2 - 5 is 0. A number too small to be such a row, as 1000000, 0 or -7, is first replaced
    // by 10000000. The positions 0 and 9 change nothing.
    for (const Case &one : {Case{10000000, item::ArmourAt, 1, 10000001}, Case{1000000, item::ArmourAt, 2, 10000002},
             Case{10000009, item::ArmourAt, 3, 10000009}, Case{10200000, item::DrugsAt, -5, 10000000},
             Case{10000000, 9, 1, 10000000}, Case{10000000, 0, 1, 10000000}, Case{0, item::DrillAt, 1, 10000100},
             Case{-7, item::DrillAt, 1, 10000100}}) {
        data.sgRobberSpecialWeapons[0] = one.packed;
        data.GiveSpecialWeaponAmmo(one.position, one.given);
        EXPECT_EQ(data.sgRobberSpecialWeapons[0], one.expected) << one.packed << " at " << one.position;
    }
    PlayOnline(Team::Robbers);
    // Online the row is one digit shorter, and reading an item from it must still give 0.
    EXPECT_EQ(data.GetSpecialWeapsData(), 1000000);
    EXPECT_EQ(data.GetSpecialWeaponAmmo(item::ArmourAt), 0);
}

TEST_F(PlayerDataTest, OnlyTheStarsEarnedAreRemembered) {
    PlayerData &data = Begin();
    data.SetHeistComplete(1, 31, 1);
    // A better result replaces the 1 star. Heist 32 lies past the last one, 31, and 4 stars are
    // more than can be earned, so the next two calls store nothing.
    data.SetHeistComplete(1, 31, 3);
    data.SetHeistComplete(1, 32, 3);
    data.SetHeistComplete(1, 5, 4);
    EXPECT_EQ(data.GetHeistStatus(1, 31), 3);
    EXPECT_EQ(data.GetHeistStatus(0, 31), 0);
    for (const int heist : {-1, 0, 5, 32})
        EXPECT_EQ(data.GetHeistStatus(1, heist), 0) << heist;
}

TEST(TimedRewards, BelongToTheirTeamAndComeSoonerOnceClaimed) {
    MPPlayerStats stats(1);
    // Both teams get the same progress for reward 0, so only the team can explain the different
    // answers below.
    for (const int team : {0, 1})
        stats.SetRewardProgress(team, 0, 1000);
    EXPECT_TRUE(stats.HasRewardReady(0));
    EXPECT_FALSE(stats.HasRewardReady(1)) << "the first reward is the robbers'";
    stats.AddRewardClaimState(0, 0, 9);
    stats.AdjustRewardEntries(900);
    EXPECT_EQ(stats.GetRewardProgress(0, 0), 400);
    EXPECT_FALSE(stats.HasRewardReady(0));
    // The smallest int has no positive counterpart, so turning its sign or subtracting it
    // overflows. The progress must not drop to 0 or below through that.
    stats.AdjustRewardEntries(std::numeric_limits<int>::min());
    EXPECT_GT(stats.GetRewardProgress(0, 0), 0);
    // Numbers outside the rewards read as 0 instead of reaching past the array.
    for (const int nonsense : {-1, 4})
        EXPECT_EQ(stats.GetRewardProgress(0, nonsense), 0);
}
