/*
 * Builds the settings page of the main menu: a row of tabs and three panels, for sound, graphics
 * and controls. The page keeps no state of its own. Widgets that must be reached later are stored
 * in fields of the menu's MenuSettings, and most presses and changes go back to it, with an id
 * where several widgets share a method. The controls panel also talks straight to the layout
 * editor in settings.controls, so that one must be set before the page is built.
 */
#include "content/scenes/menu_pages.h"

#include "content/scenes/controls_editor.h"
#include "content/scenes/kit.h"
#include "menu/main_menu.h"
#include "menu/menu_settings.h"
#include "ui/controls_customizations.h"

namespace content {

using namespace kit;

namespace {

// Every switch reports through the same TogglePressed, told apart by the id alone. The caller
// stores the returned toggle in the settings.
Toggle &SwitchWithSign(SceneObject &parent, Icon icon, const char *title, MenuSettings &settings, int id) {
    SceneObject &line = Line(parent, title, {0, 0, 1});
    line.Get<Stack>()->gap = Gap;
    Sign(line, icons::Get(icon), 22);
    Toggle &toggle = Switch(line, title, false);
    // Both rows around the switch are renamed, so that of these three objects only the switch
    // itself bears the title.
    for (SceneObject *around : {&line, toggle.Object().Parent()})
        around->SetName("Line");
    toggle.Object().SetName(title);
    // The new value is dropped: TogglePressed learns only which switch it was. The id is copied
    // because the parameter is gone once this function returns.
    toggle.Changed.Add(&settings, [&settings, id](bool) { settings.TogglePressed(id); });
    return toggle;
}

SceneObject &MakeSound(SceneObject &box, MenuSettings &settings) {
    SceneObject &panel = Column(box, "Sound panel", {0, 0, 1}, 6);
    SceneObject &switches = Across(panel, "Switches", {0, 0, 1});
    settings.musicToggle = SwitchWithSign(switches, Icon::Note, "Music", settings, MenuSettings::Music);
    settings.soundToggle = SwitchWithSign(switches, Icon::Sound, "Sounds", settings, MenuSettings::Sound);
    SceneObject &card = Card(panel, "Volume");
    // Two empty columns with equal shares, above and below, keep the slider in the middle of the
    // card.
    Column(card, "Above", {0, 0, 1});
    // The number in the text is written by hand and agrees with the starting value, the last 100.
    // Change both together.
    Slider &volume = Scale(card, "Volume: 100", 0, 100, 100);
    Column(card, "Below", {0, 0, 1});
    volume.Object().SetName("Volume slider");
    volume.Changed.Add(&settings, [&settings](float) { settings.SettingsSliderChanged(1); });
    settings.volumeSlider = volume;
    settings.volumeText = TextOf(volume);
    return panel;
}

SceneObject &MakeGraphics(SceneObject &box, MenuSettings &settings) {
    SceneObject &panel = Column(box, "Graphics panel", {0, 0, 1}, 6);
    SceneObject &card = Card(panel, "Level", {0, 0, 1.4f}); // the longest text takes two lines
    SceneObject &levels = Across(card, "Levels");
    const auto level = [&](const char *name, int id) {
        MenuButton &tab = Tab(levels, name);
        // This handler outlives the lambda around it, so it takes a copy of the id and refers to
        // nothing local.
        tab.buttonButton->Pressed.Add(&settings, [&settings, id] { settings.TogglePressed(id); });
        return Ref(tab);
    };
    settings.lowButton = level("Low", MenuSettings::Low);
    settings.mediumButton = level("Medium", MenuSettings::Medium);
    settings.highButton = level("High", MenuSettings::High);
    settings.graphicsInfo = Words(card, "", 14, {0, 0, 1}, Label::Align::Middle, Soft);
    settings.fpsToggle = SwitchWithSign(
        panel, Icon::Stopwatch, "Save power: 30 frames per second while playing", settings, MenuSettings::Fps);
    return panel;
}

SceneObject &MakeControls(SceneObject &box, MenuSettings &settings) {
    SceneObject &panel = Column(box, "Controls panel", {0, 0, 1}, 6);
    SceneObject &card = Card(panel, "Layouts", {0, 92});
    Words(card, "Arrange your buttons", 14, {0, 20}, Label::Align::Left, Soft);
    SceneObject &keys = Across(card, "Keys");
    // The editor is looked up while the page is built, not on a press: each key binds to the
    // object that settings.controls refers to now.
    const auto layout = [&](const char *text, const char *name, Icon icon, int kind) {
        Key(
            keys, text, Plain, *settings.controls,
            [&editor = *settings.controls, kind] { editor.ShowControlsCustomization(kind); }, icon)
            .Object()
            .SetName(name);
    };
    layout("On foot", "Customize on foot", Icon::Run, ControlsCustomizations::OnFoot);
    layout("Car", "Customize car", Icon::Car, ControlsCustomizations::Car);
    layout("Helicopter", "Customize helicopter", Icon::Helicopter, ControlsCustomizations::Helicopter);
    SceneObject &reset = Line(panel, "Reset line", {0, 60});
    reset.Get<Stack>()->gap = Gap;
    Key(reset, "Look sensitivity", Plain, *settings.controls, &ControlsCustomizations::ShowLookSensitivity, Icon::Count,
        {170, Row});
    // The message starts empty and takes the width that the two keys leave, which keeps them at
    // opposite ends of the line.
    settings.controlsMessage = Words(reset, "", 14, {0, 0, 1});
    Key(reset, "Reset", Plain, settings, &MenuSettings::ResetControlsSettings, Icon::Count, {110, Row});
    return panel;
}

}

SceneObject &MakeSettingsPage(SceneObject &canvas, MainMenu &menu) {
    MenuSettings &settings = *menu.settings;
    SceneObject &page = Box(canvas, "Settings page", 560, 300);
    // The first menu is looked up on the press, so the list may still be filled after this page is
    // built, but it must not be empty by then.
    Head(page, "Settings").close.Pressed.Add(&menu, [&menu] { menu.ShowMenu(menu.menus.front().Get()); });
    SceneObject &tabs = Across(page, "Tabs");
    const auto tab = [&](const char *name, Icon icon, int which) {
        MenuButton &made = Tab(tabs, name, icon);
        made.buttonButton->Pressed.Add(&settings, [&settings, which] { settings.ShowSettingsPanel(which); });
        return Ref(made);
    };
    settings.audioButton = tab("Sound", Icon::Sound, MenuSettings::Audio);
    settings.graphicsButton = tab("Graphics", Icon::Screen, MenuSettings::Graphics);
    settings.controlsButton = tab("Controls", Icon::Finger, MenuSettings::Controls);
    // All panels are built at once as siblings under the tabs; a tab only passes its number to
    // ShowSettingsPanel.
    settings.audioPanel = MakeSound(page, settings);
    settings.graphicsPanel = MakeGraphics(page, settings);
    settings.controlsPanel = MakeControls(page, settings);
    return page;
}

}
