#include "menu/main_menu.h"

namespace game {

void MainMenuCharacters::CreatePlayerCharacters() { Unbuilt("MainMenuCharacters::CreatePlayerCharacters"); }

bool MainMenuCharacters::CharactersReady() const {
    Unbuilt("MainMenuCharacters::CharactersReady");
    return true;
}

void MainMenuCharacters::ShowCharacters() { Unbuilt("MainMenuCharacters::ShowCharacters"); }

void MainMenuCharacters::UpdateAllPlayerCharacters() { Unbuilt("MainMenuCharacters::UpdateAllPlayerCharacters"); }

}
