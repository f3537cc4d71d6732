#include "content/scenes/menu_stage.h"

#include "content/scenes/characters_page.h"
#include "content/scenes/controls_editor.h"
#include "content/scenes/kit.h"
#include "content/scenes/online_menu.h"

#include "content/city/city.h"
#include "content/city/piece_scenes.h"
#include "content/people/clips.h"
#include "content/people/skeleton.h"
#include "content/weapons/models.h"
#include "engine/animation.h"
#include "engine/jobs.h"
#include "menu/main_menu.h"
#include "menu/main_menu_characters.h"
#include "ui/controls_customizations.h"

/// The main menu: both sides wait for the player on a street at sunset.
namespace content {

using namespace look;
using icons::Icon;

namespace {

Button &MakeTeamButton(
    SceneObject &canvas, const char *name, float x, const char *title, const char *line, Icon icon, Color colour) {
    Button &button = ui::NewButton(canvas, name, Below, {x, 50}, {250, 76}, "", colour);
    Picture(button.Object(), "Icon", Left, {36, 2}, {44, 44}, icons::Get(icon));
    Label &text = Text(button.Object(), "Title", Middle, {28, 14}, {178, 40}, title, 31, Label::Align::Left);
    text.bold = true;
    text.outline = {0, 0, 0, 0.28f};
    ui::NewLabel(button.Object(), "Line", Middle, {28, -17}, {178, 24}, line, 14, Label::Align::Left, {1, 1, 1, 0.92f});
    return button;
}

}

namespace {

void MakeScreen(Scene &scene) {
    SceneObject &canvas = ui::NewCanvas("Main menu", &SceneObject::New("Interface", nullptr, &scene), 10);
    FitNarrow(canvas);
    Image &shade = ui::NewImage(canvas, "Shade", Middle, {0, 0}, {0, 0}, {0.05f, 0.02f, 0.08f, 0.6f}, icons::Shade());
    shade.Get<UiRect>()->Fill();
    shade.takesFingers = false;
    Label &title = Text(canvas, "Title", Above, {0, -62}, {760, 100}, "TARVELLO", 88);
    title.bold = true;
    title.outline = {0.12f, 0.06f, 0.14f, 1};
    Text(canvas, "Subtitle", Above, {0, -118}, {600, 30}, "Choose your side", 20);

    MainMenu &menu = SceneObject::New("Menu", nullptr, &scene).Add<MainMenu>();
    menu.menus = {canvas, MakeCharactersPage(scene)};
    kit::Key(
        canvas, "Characters", kit::Plain, menu, [&menu] { menu.ShowMenu(menu.menus[1].Get()); }, Icon::Person)
        .Get<UiRect>()
        ->Place(UpperLeft, {90, -40}, {150, 62});
    menu.canvas = canvas.Need<Canvas>();
    menu.characters = scene.All<MainMenuCharacters>().front();
    menu.robbersButton = MakeTeamButton(
        canvas, "Robbers", -132, "ROBBERS", "Rob the city, outrun the law", Icon::Mask, {0.86f, 0.2f, 0.18f});
    menu.copsButton =
        MakeTeamButton(canvas, "Cops", 132, "COPS", "Stop them, keep the peace", Icon::Badge, {0.16f, 0.42f, 0.9f});

    SceneObject &online = MakeOnlineMenu(scene, menu);
    kit::Key(
        canvas, "Play online", kit::Yes, menu,
        [&menu, &online] {
            menu.TempHideMenu();
            menu.ShowSubMenu(online);
        },
        Icon::Globe)
        .Get<UiRect>()
        ->Place(Middle, {0, -90}, {180, 52});
    ControlsCustomizations &editor = MakeControlsEditor(scene, menu);
    Image &panel = Panel(canvas, "Own controls", UpperRight, {-84, -40}, {146, 62});
    Text(panel.Object(), "Title", Above, {0, -10}, {146, 20}, "Your controls", 15);
    const auto layout = [&](const char *name, float x, Icon icon, int kind) {
        RoundButton(panel.Object(), name, Below, {x, 24}, 40, icon).Pressed.Add(&editor, [&editor, kind] {
            editor.ShowControlsCustomization(kind);
        });
    };
    layout("Customize on foot", -46, Icon::Run, ControlsCustomizations::OnFoot);
    layout("Customize car", 0, Icon::Car, ControlsCustomizations::Car);
    layout("Customize helicopter", 46, Icon::Helicopter, ControlsCustomizations::Helicopter);
}

}

bool BuildMenuScene(Scene &scene, int slice) {
    static Preparation ready;
    static std::unique_ptr<city::Surroundings> street;
    static std::vector<void (*)(Scene &)> left;
    if (slice == 0) {
        ready.Run([] { city::TheCity(); });
        ready.Run([] { city::CityMaterial(); });
        for (Build build : {Build::Male, Build::Female})
            ready.Run([build] { PersonPlan(build)->Prepare(); });
        ready.Run([] {
            for (int weapon = 1; weapon < weapons::NumberCount; ++weapon)
                weapons::InOnePiece(weapon);
        });
        street = nullptr;
        left = {MakeScreen, MakeMenuStage};
    }
    if (!ready.Done()) return true;
    if (!street) street = std::make_unique<city::Surroundings>(MenuStreet(), 300);
    constexpr int PiecesAtOnce = 4;
    for (int i = 1; street->BuildNext(scene); ++i)
        if (i == PiecesAtOnce) return true;
    left.back()(scene);
    left.pop_back();
    return !left.empty();
}

}
