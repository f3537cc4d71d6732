#include "menu/main_menu.h"

#include "core/game_controller.h"
#include "core/player_data.h"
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

void MainMenu::PlayRobbers() { GameController::Instance->LoadSingleplayer(Number(Team::Robbers)); }
void MainMenu::PlayCops() { GameController::Instance->LoadSingleplayer(Number(Team::Cops)); }

}
