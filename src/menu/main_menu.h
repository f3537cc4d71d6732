#pragma once

#include "core/game.h"

namespace game {

class MainMenuCharacters : public Component {
public:
    void CreatePlayerCharacters();
    bool CharactersReady() const;
    void ShowCharacters();
    void UpdateAllPlayerCharacters();
};

/// The first screen after the start.
class MainMenu : public Component {
public:
    static inline Ref<MainMenu> Instance;
    Ref<MainMenuCharacters> characters;
    Ref<Canvas> canvas;
    Ref<Button> copsButton, robbersButton;
    bool menuAnimating = false; // a page grows in

    void ManualStart();
    void ShowSubMenu(SceneObject &menu); // above the current page, which stays
    void HideSubMenu(SceneObject &menu);
    void TempHideMenu(); // while a message covers it
    void ShowMenu();

private:
    void OnCreated() override;
    void OnStart() override;
    void PlayRobbers();
    void PlayCops();
    Routine AnimateMenuIn(Ref<SceneObject> menu);
};

}
