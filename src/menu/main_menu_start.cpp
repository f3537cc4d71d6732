/*
 * Shows the main menu and leads from it into singleplayer. The two play keys are bound at the
 * start and load the game for their team. ManualStart clears both game modes before it enables the
 * canvas, and sub menus grow in through a routine.
 */
#include "menu/main_menu.h"

#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/time.h"
#include "engine/ui.h"

namespace game {

void MainMenu::OnCreated() { Instance = this; }

void MainMenu::OnStart() {
    PlayerData::CalculateControlsRefResolution();
    robbersButton->Pressed.Add(this, &MainMenu::PlayRobbers);
    copsButton->Pressed.Add(this, &MainMenu::PlayCops);
}

void MainMenu::ManualStart() {
    ++GameController::Instance->mainMenuLoadedTimes;
    GameController::Instance->isSingleplayer = GameController::Instance->isMultiplayer = false;
    canvas->SetEnabled(true);
}

void MainMenu::TempHideMenu() { canvas->SetEnabled(false); }

void MainMenu::ShowMenu(SceneObject *menu) {
    canvas->SetEnabled(true);
    // With a null menu the panels stay as they are, and just the canvas comes back.
    for (const Ref<SceneObject> &one : menus)
        if (menu) one->SetActive(one == menu);
}

void MainMenu::PlayRobbers() { GameController::Instance->LoadSingleplayer(Number(Team::Robbers)); }
void MainMenu::PlayCops() { GameController::Instance->LoadSingleplayer(Number(Team::Cops)); }

void MainMenu::ShowSubMenu(SceneObject &menu) {
    // Set before the routine starts and cleared at its end, so it also covers the frame before the
    // panel appears.
    menuAnimating = true;
    Start(AnimateMenuIn(menu));
}

void MainMenu::HideSubMenu(SceneObject &menu) { menu.SetActive(false); }

Routine MainMenu::AnimateMenuIn(Ref<SceneObject> menu) {
    constexpr float GrowthSpeed = 3; // of the whole, a second
    co_await NextFrame();
    menu->SetActive(true);
    // Frames of 0.1 s give 0.3, 0.6, 0.9 and then 1, where the clamp ends the growth.
    for (float scale = 0; scale < 1; co_await NextFrame()) {
        scale = Clamp01(scale + GrowthSpeed * Time::Delta());
        menu->SetLocalScale(One * scale);
    }
    menuAnimating = false;
}

}
