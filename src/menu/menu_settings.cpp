/*
 * Fills the settings panel from the saved settings and applies what the player changes there.
 * Toggles and the slider write to PlayerData first; music, volume and graphics are then applied
 * from here. Both handlers ignore calls while the main menu has no current menu, so filling the
 * controls does not change the settings.
 */
#include "menu/menu_settings.h"

#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/graphics.h"
#include "engine/sound.h"
#include "engine/ui.h"
#include "menu/main_menu.h"
#include "menu/menu_button.h"
#include "ui/controls_customizations.h"
#include "world/halloween_decorations.h"

#include <array>

namespace game {

namespace {

// Levels, LevelInfos and the keys in UpdateSettingsMenu are matched by index, so their order must
// stay the same.
constexpr std::array Levels{BoolSetting::LowGraphics, BoolSetting::MediumGraphics, BoolSetting::HighGraphics};
constexpr std::array LevelInfos{"* Stream distance reduced, low quality sky, vehicles volumetric beams disabled, "
                                "weapons specularity disabled",
    "* Stream distance reduced, low quality sky", "* All graphics enabled"};

void Flip(BoolSetting setting) { PlayerData::Instance->ToggleBoolSetting(setting); }

}

void MenuSettings::ShowSettingsPanel(int tab) {
    const std::array tabs{audioButton, graphicsButton, controlsButton};
    const std::array panels{audioPanel, graphicsPanel, controlsPanel};
    for (std::size_t i = 0; i < panels.size(); ++i) {
        // Tabs count from 1: 2 opens the graphics, and a number outside 1 to 3 closes all three
        // panels.
        const bool on = tab == static_cast<int>(i) + 1;
        panels.at(i)->SetActive(on);
        tabs.at(i)->SetSelected(on);
    }
}

void MenuSettings::UpdateSettingsMenu() {
    musicToggle->Set(Setting(BoolSetting::Music));
    soundToggle->Set(Setting(BoolSetting::Sound));
    fpsToggle->Set(Setting(BoolSetting::Fps));
    volumeSlider->Set(static_cast<float>(PlayerData::Instance->audioVolume));
    volumeText->SetText(fmt::format("Volume: {}", PlayerData::Instance->audioVolume));
    const std::array keys{lowButton, mediumButton, highButton};
    bool found = false;
    for (std::size_t i = 0; i < Levels.size(); ++i) {
        // The first level that is set wins, so at most one key is marked. If none is set, no key
        // is marked and the info text stays as it was.
        const bool on = !found && Setting(Levels.at(i));
        keys.at(i)->SetSelected(on);
        if (on) graphicsInfo->SetText(LevelInfos.at(i));
        found = found || on;
    }
    controlsMessage->SetText("");
}

void MenuSettings::TogglePressed(int id) {
    if (!Get<MainMenu>()->currentMenu) return; // the controls are being filled
    switch (id) {
    case Music:
        Flip(BoolSetting::Music);
        GameController::Instance->MuteMusic(!Setting(BoolSetting::Music));
        break;
    case Sound:
        Flip(BoolSetting::Sound);
        break;
    case Fps:
        Flip(BoolSetting::Fps);
        break;
    case Low:
    case Medium:
    case High:
        // Turns the id into an index of Levels, which needs Low, Medium and High to be
        // consecutive.
        ChooseGraphics(id - Low);
        break;
    default:
        break;
    }
}

void MenuSettings::ChooseGraphics(int level) {
    // Flip can only reverse a setting, so the levels that are on are cleared first. From Medium to
    // High, Medium goes off and High on; pressing High again turns it off and back on instead of
    // leaving no level.
    for (BoolSetting one : Levels)
        if (Setting(one)) Flip(one);
    Flip(Levels.at(static_cast<std::size_t>(level)));
    ApplyGraphics();
    ChristmasMainMenu *winter = Get<MainMenu>()->christmasDecorations.Get();
    if (winter && IsChristmas()) winter->Show(true);
    UpdateSettingsMenu();
}

/// High: the sky with its clouds and finer shadows; else a plain dome before one colour.
void MenuSettings::ApplyGraphics() {
    const bool high = Setting(BoolSetting::HighGraphics);
    // Low alone loses the fog, while Low and Medium both get the dome: Medium shows fog, dome and
    // a plain background.
    envFogSmoke->SetActive(!Setting(BoolSetting::LowGraphics));
    lowSkydome->SetActive(!high);
    threeDCamera->background = high ? Camera::Background::Sky : Camera::Background::Colour;
    Environment::Get().detailed = high;
}

void MenuSettings::SettingsSliderChanged(int id) {
    if (id != 1 || !Get<MainMenu>()->currentMenu) return;
    // The fraction is dropped for the saved and displayed number but not for the sound: 79.5 is
    // saved as 79 and played at 0.795.
    const int volume = static_cast<int>(volumeSlider->Value());
    PlayerData::Instance->SetAudioVolume(volume);
    volumeText->SetText(fmt::format("Volume: {}", volume));
    engine::Sound::SetVolume(volumeSlider->Value() / 100);
}

void MenuSettings::ResetControlsSettings() {
    controls->ResetEverything();
    controlsMessage->SetText("The controls have been reset to default!");
}

}
