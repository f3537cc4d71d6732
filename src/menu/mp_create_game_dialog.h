#pragma once

#include "core/game.h"
#include "engine/ui.h"

namespace game {

class MenuButton;
class MPMainMenu;

/// Founds a private game: a host, a name, and a password if wanted.
class MPCreateGameDialog : public Component {
public:
    // Set with the scene
    Ref<MPMainMenu> mpMainMenu;
    Ref<Dropdown> hostDropdown;
    Ref<TextInput> nameInput;
    Ref<Image> passwordNoButton, passwordYesButton;
    Ref<TextInput> passwordInput;
    Ref<MenuButton> createButton, backButton;
    Ref<Label> noticeText;

    bool passwordEnabled = false;
    float lastFlashTime = -2; // game clock
    RoutineHandle createRoutine;

    void Show(MPMainMenu &menu);
    void UpdateHosts();
    void PasswordButtonPressed(bool on);
    std::string ValidateGameSettings() const; // what is wrong, or nothing
    void CreateGameButtonPressed();

private:
    void OnEnabled() override;
    Routine FlashNoticeRoutine();
    Routine CreateGameRoutine();
    void Notice(const std::string &text, Color color);
    void End(const std::string &error);
    RoutineHandle flashing;
};

}
