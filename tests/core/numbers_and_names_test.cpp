/*
 * Checks the small functions that turn numbers, names and colours into text or judge them, mostly
 * by tables of input and expected result. Nearly all are static and need no world. Only the filter
 * for bad words needs a running controller, because its list is filled there, so that test builds
 * a scene and passes a frame first.
 */
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/name_validator.h"
#include "menu/loading_screen.h"
#include "support/world.h"

using namespace game;

TEST(Numbers, AreShownAsTheWholeGameShowsThem) {
    struct Money {
        int amount, decimals;
        const char *shown;
    };
    // Digits are cut, not rounded: 999999 gives 999.9K, where rounding would give 1000.0K. With -1
    // the function picks the decimals itself: none for 15700, one for 1234567, and none for an
    // even billion. Sums below 10000, debts and a request for 5 decimals are written in full.
    for (const Money &one : {Money{1500000, -1, "1.5M"}, Money{1234567, -1, "1.2M"}, Money{999999, -1, "999.9K"},
             Money{15700, -1, "15K"}, Money{10400, -1, "10K"}, Money{9999, -1, "9999"}, Money{1234567890, -1, "1.2B"},
             Money{1234567, 2, "1.23M"}, Money{1500000, 0, "1M"}, Money{1000000000, -1, "1B"},
             Money{1234567, 5, "1234567"}, Money{-25000, -1, "-25000"}})
        EXPECT_EQ(GameController::ShortMoney(one.amount, one.decimals), one.shown);
    EXPECT_EQ(GameController::ShortMoney("much", -1), "0");
    // Minutes run on past the hour: 3725 is 62 * 60 + 5. In the full form the hours may likewise
    // take three digits.
    EXPECT_EQ(GameController::TimeToString(3725, false), "62:05");
    EXPECT_EQ(GameController::TimeToString(59, true), "00 : 59");
    EXPECT_EQ(GameController::TimeToStringFull(360000), "100:00:00");
}

TEST(Numbers, LevelsGrowHarder) {
    struct Level {
        int kills, level, remaining;
        float progress;
    };
    // The first level takes 10 kills and each further one 1 more, so levels begin at 0, 10, 21 and
    // 33. At 15 kills 5 of the 11 for level 2 are done: 6 remain and progress is 5/11.
    for (const Level &one :
        {Level{0, 1, 10, 0}, Level{9, 1, 1, 0.9f}, Level{10, 2, 11, 0}, Level{15, 2, 6, 1 - 6 / 11.0f},
            Level{20, 2, 1, 1 - 1 / 11.0f}, Level{21, 3, 12, 0}, Level{33, 4, 13, 0}}) {
        int remaining = 0;
        float progress = 0;
        GameController::GetStatsForNextLevel(one.kills, remaining, progress, 10, 1);
        EXPECT_EQ(GameController::GetLevelFromStats(one.kills, 10, 1, 1), one.level) << one.kills;
        EXPECT_EQ(remaining, one.remaining) << one.kills;
        EXPECT_FLOAT_EQ(progress, one.progress) << one.kills;
    }
}

TEST(Names, AreReadableAndHonest) {
    struct Name {
        const char *text;
        bool player, game;
    };
    // The two rules differ both ways: a single & and 25 letters suit a game but not a player,
    // while "a_b_c" suits a player but not a game. Letters outside ASCII, line breaks and doubled
    // signs are refused by both.
    for (const Name &one : {Name{"Bob_1", true, true}, Name{"Bob (Cop)", true, true}, Name{"Bob [(x)]", false, false},
             Name{"ab", false, false}, Name{"__Bob", false, false}, Name{"Bob  One", false, false},
             Name{"A1234", false, false}, Name{"Cops & Robbers", false, true}, Name{"A&&B", false, false},
             Name{"Bob\n", false, false}, Name{"J\xC3\xB6rg", false, false},
             Name{"abcdefghijklmnopqrstuvwxy", false, true}, Name{"a_b_c", true, false}}) {
        EXPECT_EQ(NameValidator::IsValidPlayerName(one.text), one.player) << one.text;
        EXPECT_EQ(NameValidator::IsValidGameName(one.text), one.game) << one.text;
    }
    for (const char *good : {"", "abc123"})
        EXPECT_TRUE(NameValidator::IsValidGamePassword(good)) << good;
    // Too short, a sign that is neither letter nor digit, and 11 characters, which is too long.
    for (const char *bad : {"ab", "abc-12", "abcdefghijk"})
        EXPECT_FALSE(NameValidator::IsValidGamePassword(bad)) << bad;
    EXPECT_EQ(NameValidator::GameSettingsError("Ночная езда по городу", false, ""), // 21 letters, 38 bytes
        "ERROR: Invalid game name! Please try something else!");
    EXPECT_EQ(NameValidator::ClanTextError(" Night Owls", NameValidator::ClanText::Name),
        "The clan name can't begin with ' ' character!");
    // %1, %2 and %3 stand for "(", ")" and "=". Before another letter, or at the very end, the
    // percent sign is simply dropped.
    EXPECT_EQ(NameValidator::DecodeNameEscapes("Bob%1x%2%3a%b%"), "Bob(x)=ab");
}

TEST(Colours, AreReadFromTheirDigits) {
    // Three or four digits count double, so f00 is FF0000; the # and the alpha may be missing, and
    // case does not matter.
    for (const char *red : {"FF0000", "#ff0000", "f00", "#F00F", "FF0000FF", "red"})
        EXPECT_EQ(GameColors::HexStringToColor(red), colors::Red) << red;
    // 0.5 * 255 is 127.5 and is rounded up to 128, hex 80. -3 is held at 0, and alpha is not
    // written.
    EXPECT_EQ(GameColors::ColorToHexString({1, 0.5f, -3, 0}), "FF8000");
    EXPECT_NE(GameColors::HexStringToColor("#12"), colors::White);
}

class WordsTest : public World {};

TEST_F(WordsTest, BadWordsStandAlone) {
    // loading is set while the controller is being added, so it is there before the first frame.
    GameController &controller = SceneObject::New("controller").Add<GameController>([](GameController &made) {
        made.loading =
            SceneObject::New("loading").Add<LoadingScreen>([](LoadingScreen &screen) { screen.SetEnabled(false); });
    });
    Scenes::Register("CharacterGeneratorRuntime", std::function<void(Scene &)>([](Scene &) {}));
    PassFrame();
    // Stops here if the list is not filled: with an empty one every harmless text below would pass
    // and prove nothing.
    ASSERT_EQ(controller.badWords.size(), 65u);
    // Case is ignored, punctuation ends a word, and an entry may be a phrase of several words.
    for (const char *bad : {"what CRAP is this", "ass", "you, sir, are an ass!", "a Son Of A Bitch.", "black cock"})
        EXPECT_TRUE(controller.BadWordFilter(bad)) << bad;
    for (const char *harmless :
        {"Classic", "black  cock_", "suck_", "assess the Dickens novel", "Scunthorpe", "", "grass \xC3\xA4ss"})
        EXPECT_FALSE(controller.BadWordFilter(harmless)) << harmless;
}
