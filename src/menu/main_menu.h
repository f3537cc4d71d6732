#pragma once

#include "core/game.h"

namespace game {

class MainMenuCharacters;

/// The first screen after the start.
class MainMenu : public Component {
public:
    static inline Ref<MainMenu> Instance;
    std::vector<Ref<SceneObject>> menus; // the first is the home page
    Ref<MainMenuCharacters> characters;
    Ref<Canvas> canvas;
    Ref<Button> copsButton, robbersButton;
    bool menuAnimating = false; // a page grows in

    void ManualStart();
    void ShowSubMenu(SceneObject &menu); // above the current page, which stays
    void HideSubMenu(SceneObject &menu);
    void TempHideMenu();                        // while a message covers it
    void ShowMenu(SceneObject *menu = nullptr); // none: the current one again, at once

private:
    void OnCreated() override;
    void OnStart() override;
    void PlayRobbers();
    void PlayCops();
    Routine AnimateMenuIn(Ref<SceneObject> menu);
};

}
