#pragma once

#include "core/game.h"

namespace game {

class ChristmasMainMenu;
class MainMenuCharacters;
class MenuSettings;

/// Shows one page at a time over the stage, and opens the menu: first what has to be asked, then the home page.
class MainMenu : public Component {
public:
    static inline Ref<MainMenu> Instance;

    // Set with the scene
    std::vector<Ref<SceneObject>> menus; // the first is the home page
    Ref<SceneObject> optimizingNotification;
    Ref<MainMenuCharacters> characters;
    Ref<SceneObject> halloweenDecorations;
    Ref<ChristmasMainMenu> christmasDecorations;
    Ref<MenuSettings> settings;

    Ref<SceneObject> currentMenu; // none until the menu has started
    bool menuAnimating = false;   // a page grows in
    RoutineHandle performanceCheckRoutine;
    bool singleplayerLoadRequested = false;

    void ManualStart(); // each time its scene has been loaded
    void LoadSingleplayer(int team);

    // Pages
    void ShowMenu(SceneObject *menu = nullptr); // none: the current one again, at once
    void TempHideMenu();                        // while a message covers it
    void ForceActiveMenuAnimation();            // after a question that came before the menu
    void ShowSubMenu(SceneObject &menu);        // above the current page, which stays
    void HideSubMenu(SceneObject &menu);

private:
    void OnCreated() override;
    void OnStart() override;
    void MayShowAdvert();
    Routine AnimateMenuIn(Ref<SceneObject> menu);
    Routine RunPerformanceCheck();
};

/// Winter on the menu's stage.
class ChristmasMainMenu : public Component {
public:
    Ref<SceneObject> terrain, policeLights; // what it takes the place of
    Ref<SceneObject> snowingParticles;

    void Show(bool on);
};

}
