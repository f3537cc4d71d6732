/*
 * Starts the main menu when its scene has loaded and brings in one page at a time, each growing
 * from nothing. ManualStart first settles the review dialog, an advert and the question of
 * consent, and lets the home page in at once only if no question is open. Pages then go through
 * ShowSubMenu into AnimateMenuIn, which keeps menuAnimating set until the page is whole; ShowMenu
 * turns down another page for that long. A measurement of the frame rate may run beside this and
 * lower the graphics.
 */
#include "menu/main_menu.h"

#include "ads/ads_consent.h"
#include "ads/custom_ads_manager.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/settings.h"
#include "engine/time.h"
#include "menu/main_dialog.h"
#include "menu/menu_settings.h"
#include "ui/fps_counter.h"
#include "world/halloween_decorations.h"

namespace game {

namespace {

constexpr const char *PerformanceCheck = "PerformanceCheck"; // 1: done
constexpr float CheckGivenUp = 15, BetweenAdverts = 120;     // seconds
constexpr float FewestFrames = 10, EnoughFrames = 50;        // a second; below the first, something else held it up

// The scale is zero as well, so activating such a page is not enough to see it: AnimateMenuIn or
// ShowMenu without a page has to give the size back.
void Hide(SceneObject &page) {
    page.SetLocalScale(Zero);
    page.SetActive(false);
}

/// What became of his stored progress and keys, once.
void TellTrouble() {
    std::string title, text;
    switch (Settings::TakeTrouble()) {
    case Settings::Trouble::None:
        break;
    case Settings::Trouble::Restored:
        title = "Progress restored";
        text = "A part of your progress was damaged. That part is as it was when you last played.";
        break;
    case Settings::Trouble::PartlyLost:
        title = "Progress damaged";
        text = "Your progress was damaged, and not all of it could be restored.";
        break;
    case Settings::Trouble::CannotBeSaved:
        title = "Progress is not saved";
        text = "This device has no room for your progress, or does not let it be saved.";
        break;
    }
    // The exchange clears the flag as it reads it, so the lost account is told once. With trouble
    // in the progress too, that title stays and this text follows on a new line, so one dialog
    // tells both.
    if (std::exchange(PlayerData::Instance->accountLost, false)) {
        if (title.empty()) title = "Account damaged";
        text += (text.empty() ? "" : "\n") +
                std::string("The key of your online account was lost. You begin there with a new one.");
    }
    if (!text.empty())
        GameController::Instance->mainDialog->ShowMessage(title, text, "OK", 320, 180, MainDialog::Nothing);
}

}

void MainMenu::OnCreated() {
    // A second menu removes itself before it touches its pages, and Instance stays with the first.
    if (Instance) {
        Object().Destroy();
        return;
    }
    Instance = this;
    for (const Ref<SceneObject> &menu : menus)
        Hide(*menu);
    if (halloweenDecorations && IsHalloween()) halloweenDecorations->SetActive(true);
    if (christmasDecorations && IsChristmas()) christmasDecorations->Show(true);
}

void MainMenu::OnStart() { PlayerData::CalculateControlsRefResolution(); }

void MainMenu::ManualStart() {
    GameController &game = *GameController::Instance;
    // Counted before MayShowAdvert reads it: the first load makes it 1, which is too few for an
    // advert, the second makes it 2.
    ++game.mainMenuLoadedTimes;
    if (!game.mainDialog->ShowReviewDialog_MainMenu()) MayShowAdvert();
    settings->ApplyGraphics();
    settings->UpdateSettingsMenu();
    currentMenu = menus.front();
    // With a question open the home page stays hidden, but currentMenu is already set, so a later
    // ForceActiveMenuAnimation knows what to let in.
    const bool asked = game.mainDialog->IsActive() || (game.adsConsent && game.adsConsent->NeedConsent());
    if (!asked) ForceActiveMenuAnimation();
    game.isSingleplayer = game.isMultiplayer = false;
}

/// Between two games, never at the start.
void MainMenu::MayShowAdvert() {
    const CustomAdsManager *adverts = CustomAdsManager::Instance.Get();
    if (!adverts || GameController::Instance->mainMenuLoadedTimes < 2) return;
    // Zero is taken as no advert so far. Otherwise, after one at 300 seconds, 420 is still too
    // early and 421 is not.
    if (adverts->lastInterstitialTime == 0 || Time::Now() - adverts->lastInterstitialTime > BetweenAdverts)
        Tell(&CustomAdsManager::ShowInterstitialAd, 0);
}

void MainMenu::LoadSingleplayer(int team) {
    // Ends the loop in RunPerformanceCheck, and its result then no longer changes the graphics, as
    // the measurement was cut short.
    if (performanceCheckRoutine.Running()) singleplayerLoadRequested = true;
    GameController::Instance->LoadSingleplayer(team);
}

// Pages

void MainMenu::ShowMenu(SceneObject *menu) {
    if (!menu) {
        if (!currentMenu) return;
        currentMenu->SetLocalScale(One);
        currentMenu->SetActive(true);
        return;
    }
    // A page asked for while another grows is dropped, not queued.
    if (menuAnimating) return;
    if (currentMenu && currentMenu.Get() != menu) Hide(*currentMenu);
    currentMenu = menu;
    ShowSubMenu(*menu);
}

void MainMenu::TempHideMenu() {
    if (!menuAnimating && currentMenu) Hide(*currentMenu);
}

void MainMenu::ForceActiveMenuAnimation() {
    if (Settings::GetInt(PerformanceCheck) == 0) {
        optimizingNotification->SetActive(true);
        Start(performanceCheckRoutine, RunPerformanceCheck());
    }
    if (currentMenu) ShowSubMenu(*currentMenu);
}

void MainMenu::ShowSubMenu(SceneObject &menu) {
    menuAnimating = true;
    Start(AnimateMenuIn(menu));
}

void MainMenu::HideSubMenu(SceneObject &menu) { menu.SetActive(false); }

// The page is held as a Ref and tested after each wait, because it may be gone by then;
// menuAnimating is cleared even so, or ShowMenu would stay blocked. At 60 frames a second each
// step adds 0.05, so a page is whole after about 20 frames, a third of a second.
Routine MainMenu::AnimateMenuIn(Ref<SceneObject> menu) {
    constexpr float GrowthSpeed = 3; // of the whole, a second
    co_await NextFrame();
    if (menu) menu->SetActive(true);
    for (float scale = 0; menu && scale < 1; co_await NextFrame()) {
        scale = Clamp01(scale + GrowthSpeed * Time::Delta());
        menu->SetLocalScale(One * scale);
    }
    menuAnimating = false;
    // A page opened above the current one brings no message; it waits until the current page
    // itself has grown in.
    if (menu && menu == currentMenu) TellTrouble();
}

// What this machine can show, found out once while the player looks around

Routine MainMenu::RunPerformanceCheck() {
    FPSCounter &counter = *GameController::Instance->Get<FPSCounter>();
    const float start = Time::Now();
    counter.StartDeviceCheck();
    while (!counter.IsFinished() && !singleplayerLoadRequested) {
        if (Time::Now() - start > CheckGivenUp) { // tried again next time
            optimizingNotification->SetActive(false);
            co_return;
        }
        co_await NextFrame();
    }
    const float result = counter.GetResult();
    // 30 frames a second turn high graphics down to medium, 50 leave them alone, and so do 5.
    const bool slow = result >= FewestFrames && result < EnoughFrames;
    if (!singleplayerLoadRequested && slow && Setting(BoolSetting::HighGraphics))
        settings->TogglePressed(MenuSettings::Medium);
    Settings::SetInt(PerformanceCheck, 1);
    optimizingNotification->SetActive(false);
    counter.SetEnabled(false);
}

void ChristmasMainMenu::Show(bool on) {
    Object().SetActive(on);
    if (terrain) terrain->SetActive(!on);
    if (policeLights) policeLights->SetActive(!on);
    // The graphics setting is read at the moment of showing; without Show(true) a later change
    // does not reach the snow from here.
    if (on) snowingParticles->SetActive(!Setting(BoolSetting::LowGraphics));
}

}
