/*
 * Starts the game from its first scene, goes through the main menu with taps and key presses, and
 * checks what is shown and what is stored. Start loads the controller scene and waits in Arrive
 * for the menu; StartAgain does the same after a restart. Settings that decide which questions
 * come before the menu have to be written before Start. The tests reach pages and dialogs through
 * singletons, which have to be asked anew once a menu has been loaded again.
 */
#include "support/world.h"

#include "ads/ads_consent.h"
#include "content/scenes/game_scene.h"
#include "content/tour/road.h"
#include "content/tour/tour_phone.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/input.h"
#include "engine/settings.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/achievements_page.h"
#include "menu/main_dialog.h"
#include "menu/main_menu.h"
#include "menu/menu_input_field.h"
#include "menu/menu_settings.h"
#include "menu/mp_main_menu.h"
#include "services/web_scripts.h"

#include <fstream>

namespace game {

/// The first minute of the game, by fingers.
class MainMenuTest : public World {
protected:
    void Start() {
        content::RegisterScenes();
        Scenes::Load("GameController");
        Arrive();
    }
    // Goes through the whole start once more, which separates what was stored from what merely
    // lived in memory.
    void StartAgain() {
        Restart();
        Start();
    }
    /// A desk has neither adverts nor a store.
    static void BeOnAPhone() {
        Device::Use(std::make_unique<content::TourAdverts>());
        Device::Use(std::make_unique<content::TourStore>());
    }
    // Device outlives the test, so the adverts and the store are taken out again; otherwise the
    // next test would start on a phone. This does no harm where BeOnAPhone wasn't called.
    ~MainMenuTest() override {
        Device::Use(std::unique_ptr<Adverts>());
        Device::Use(std::unique_ptr<Store>());
    }
    // Callers may come from a menu that is still open, so a frame passes before the question
    // whether the menu is there.
    void Arrive() {
        PassFrame();
        WaitUntil(content::InMenu);
        Pass(1);
    }
    // A key is held for one frame so that the game can notice it, and the pause lets a page finish
    // opening or closing before the next key.
    void Press(std::initializer_list<const char *> keys) {
        for (const char *key : keys) {
            Input::KeyDown(key);
            PassFrame();
            Input::KeyUp(key);
            Pass(0.6f);
        }
    }
    content::Tour fingers{""};
};

TEST_F(MainMenuTest, TheFirstStartAtADeskAsksNothing) {
    // With a store two wins are enough to be asked for a review, as a later test shows. Here there
    // are three, and still nothing may stand before the menu.
    Settings::SetInt("GameReviewWins", 3);
    Start();
    EXPECT_TRUE(fingers.Shows("Robbers"));
    EXPECT_EQ(Settings::GetInt("ConsentStatus"), AdsConsent::NotAsked)
        << "he may still be asked when there are adverts";
    EXPECT_TRUE(MainMenu::Instance->optimizingNotification->IsActive()) << "it finds out what the machine can show";
}

TEST_F(MainMenuTest, TheFirstStartOfAPhoneAsksOnceAboutAdverts) {
    BeOnAPhone();
    Settings::SetInt("PerformanceCheck", 1);
    Start();
    EXPECT_FALSE(fingers.Shows("Robbers"));
    fingers.Tap("Options");
    fingers.Tap("Accept");
    Pass(0.6f);
    EXPECT_TRUE(fingers.Shows("Robbers"));
    EXPECT_EQ(Settings::GetInt("ConsentStatus"), AdsConsent::NotPersonalized);

    // The menu is loaded a second time in the same run: the stored answer has to keep the question
    // away.
    GameController::Instance->LoadMainMenu();
    Arrive();
    EXPECT_TRUE(fingers.Shows("Robbers"));
    EXPECT_FALSE(fingers.Shows("Accept"));
}

TEST_F(MainMenuTest, AWinnerIsAskedForAReviewBeforeTheMenuOpens) {
    BeOnAPhone();
    // Leaves the review as the one question between the start and the menu.
    content::AnswerFirstQuestions();
    Settings::SetInt("GameReviewWins", 2);
    Start();
    EXPECT_FALSE(fingers.Shows("Robbers"));
    fingers.Tap("Later");
    Pass(0.6f);
    EXPECT_TRUE(fingers.Shows("Robbers"));
    EXPECT_NE(Settings::GetInt("GameReviewed"), 1) << "he may be asked again";

    // A message takes the page's place and gives it back at once
    GameController::Instance->mainDialog->ShowMessage("Connection lost!", "Try again.", "OK", 320, 180, 0);
    EXPECT_FALSE(fingers.Shows("Robbers"));
    fingers.Tap("OK");
    EXPECT_TRUE(fingers.Shows("Robbers"));
}

TEST_F(MainMenuTest, KeysOpenEveryPageAndEscLeadsBack) {
    content::AnswerFirstQuestions();
    Start();
    // Two steps down reach the key of the first page in the list. Escape has to bring the
    // selection back to the key that opened the page, because a single Right must then lead to the
    // next one.
    Press({"Down", "Down"});
    for (const char *shown : {"Back to the main menu", "Dress robbers", "Weapon master", "Sound"}) {
        Press({"Return"});
        EXPECT_TRUE(fingers.Shows(shown) && !fingers.Shows("Robbers")) << shown;
        Press({"Escape"});
        EXPECT_TRUE(fingers.Shows("Robbers")) << shown;
        Press({"Right"});
    }
    fingers.Tap("Achievements");
    Pass(0.6f);
    const auto scrolled = [] { // either list
        const auto &lists = MainMenu::Instance->Get<AchievementsPage>()->achievementsParents;
        return lists[0]->AnchoredPosition().y + lists[1]->AnchoredPosition().y;
    };
    for (const char *key : {"Down", "PageDown"}) {
        // Read anew for each key: PageDown has to add more than 50 to wherever Down has left the
        // lists.
        const float before = scrolled();
        Press({key});
        Pass(1);
        EXPECT_GT(scrolled(), before + 50) << key;
    }
    Press({"Escape"});
    // Both keys have to close the message and give the menu back.
    for (const char *answer : {"Return", "Escape"}) {
        GameController::Instance->mainDialog->ShowMessage("Connection lost!", "Try again.", "OK", 320, 180, 0);
        Press({answer});
        EXPECT_TRUE(fingers.Shows("Robbers")) << answer;
    }
}

TEST_F(MainMenuTest, WhatBecameOfDamagedProgressIsToldOnce) {
    Settings::SetInt("FirstTime", 1);
    Settings::SetInt("multiplayer_id", 52);
    Secrets::Set("multiplayer_uid", "key");
    // Opening another folder lets go of the files in this one. They can then be overwritten, and
    // the next Open has to read them from the disk.
    Settings::Open(folder + "/elsewhere");
    // The secrets lose their copies as well, while of the settings just the main file is spoilt.
    // That is why the message has two sentences: one part falls back to an earlier state, the
    // other is lost.
    for (const char *file : {"/settings.db", "/secrets.db", "/secrets.db.copy", "/secrets.db.copy2"})
        std::ofstream(folder + file) << "no such thing";
    Settings::Open(folder);
    content::AnswerFirstQuestions();
    Start();
    EXPECT_EQ(GameController::Instance->mainDialog->messageText->Text(),
        "A part of your progress was damaged. That part is as it was when you last played.\n"
        "The key of your online account was lost. You begin there with a new one.");
    EXPECT_FALSE(fingers.Shows("Robbers"));
    fingers.Tap("OK");
    EXPECT_TRUE(fingers.Shows("Robbers"));
    GameController::Instance->LoadMainMenu();
    Arrive();
    EXPECT_TRUE(fingers.Shows("Robbers"));
}

TEST_F(MainMenuTest, AnAbsentWebServiceDelaysNothingAndIsSaidOnline) {
    using services::WebScripts;
    content::AnswerFirstQuestions();
    WebScripts service;
    Settings::SetText("webService", service.Address());
    Start();
    float usual = 0;
    // Well has to come first: its round merely measures how long the menu usually takes, and the
    // two bad moods are compared with that time.
    for (const auto mood : {WebScripts::Mood::Well, WebScripts::Mood::BreaksOff, WebScripts::Mood::Slow}) {
        service.Feel(mood);
        const float before = Time::Now();
        GameController::Instance->LoadMainMenu();
        Arrive();
        if (mood == WebScripts::Mood::Well) {
            usual = Time::Now() - before;
            continue;
        }
        EXPECT_NEAR(Time::Now() - before, usual, 0.5f);
        fingers.Tap("Play online");
        const Label &message = *MPMainMenu::Instance->messageText;
        // The first text is a request to wait, so the test waits for any other text and then looks
        // at how it begins. The slow service needs the long limit.
        fingers.WaitUntil("a sentence about it", 50, [&] { return message.Text() != "Please Wait!"; });
        EXPECT_TRUE(message.Text().starts_with("Failed to connect to multiplayer!")) << message.Text();
        EXPECT_TRUE(message.IsActiveAndEnabled());
    }
}

TEST_F(MainMenuTest, SettingsWorkAtOnceAndAreKept) {
    content::AnswerFirstQuestions();
    Start();
    MenuSettings &settings = *MainMenu::Instance->settings;
    content::ToSettings(fingers, "Sound");
    fingers.Tap("Music");
    // Stopped or muted, either will do as silence.
    EXPECT_FALSE(
        GameController::Instance->musicAudioSource->IsPlaying() && !GameController::Instance->musicAudioSource->mute);
    // The fraction is cut off and not rounded: 57.8 is shown and stored as 57.
    settings.volumeSlider->Change(57.8f);
    EXPECT_EQ(settings.volumeText->Text(), "Volume: 57");
    fingers.Tap("Graphics");
    fingers.Tap("Low");
    EXPECT_FALSE(settings.envFogSmoke->IsActive());
    EXPECT_TRUE(settings.lowSkydome->IsActive());
    constexpr int Jump = 4;
    fingers.Tap("Controls");
    fingers.Tap("Customize on foot");
    Pass(1);
    fingers.Tap("Begin");
    fingers.Drag("Jump", {-180, -120}, 0.5f);
    const Vec2 dragged = PlayerData::Instance->GetControlCustomData(Jump).position;
    // The old menu is gone after this, so the reference to its settings page may no longer be
    // used; the last check asks MainMenu::Instance again.
    StartAgain();
    EXPECT_FALSE(PlayerData::Instance->GetControlCustomData(Jump).useDefault);
    EXPECT_EQ(PlayerData::Instance->GetControlCustomData(Jump).position, dragged);
    EXPECT_FALSE(Setting(BoolSetting::Music));
    EXPECT_TRUE(Setting(BoolSetting::LowGraphics));
    EXPECT_FALSE(Setting(BoolSetting::HighGraphics));
    EXPECT_EQ(Settings::GetInt("audioVolume"), 57);
    EXPECT_FALSE(MainMenu::Instance->settings->envFogSmoke->IsActive());
}

TEST_F(MainMenuTest, AchievementsAreCountedForBothTeams) {
    content::AnswerFirstQuestions();
    Start();
    PlayerData &player = *PlayerData::Instance;
    player.SetHeistComplete(Number(Team::Robbers), 5, 2); // the bank, with two of three stars
    player.SetHeistComplete(Number(Team::Cops), 0, 1);
    // Makes the cops' second point: one star from the heist and one for this weapon. The robbers
    // get both of theirs from the bank's two stars.
    player.copWeaponMaster[0] = 10;
    fingers.Tap("Achievements");
    Pass(0.6f);
    AchievementsPage &page = *MainMenu::Instance->Get<AchievementsPage>();
    EXPECT_TRUE(page.achievementsTitles[0]->Text().starts_with("Robbers 2/")) << page.achievementsTitles[0]->Text();
    EXPECT_TRUE(page.achievementsTitles[1]->Text().starts_with("Cops 2/")) << page.achievementsTitles[1]->Text();
    const auto bank = page.heistAchievementBoxes.at(5);
    // Two stars of three are drawn with a fixed 0.66; an exact 2/3 would fail this comparison.
    EXPECT_FLOAT_EQ(bank->starsFull->fill, 0.66f);
    EXPECT_TRUE(bank->starsClear->IsEnabled());
    const std::size_t boxes = page.heistAchievementBoxes.size();
    page.UpdateAchievementsMenu();
    EXPECT_EQ(page.heistAchievementBoxes.size(), boxes) << "used again";
}

TEST(MenuInputField, KnowsArabicLetters) {
    // One Arabic letter anywhere is enough, even after Latin ones. The last two cases are
    // neighbours at the upper end of the range: FEFF still belongs to it, FF00 doesn't.
    for (const auto &[text, rightToLeft] : std::vector<std::pair<std::string, bool>>{
             {"", false}, {"Ada", false}, {"Ada \u0645", true}, {"\uFEFF", true}, {"\uFF00", false}})
        EXPECT_EQ(IsRightToLeft(text), rightToLeft) << text;
}

}
