#include "content/scenes/game_scene.h"

#include "core/game_colors.h"
#include "engine/graphics.h"
#include "engine/ui.h"
#include "menu/main_menu.h"

namespace content {

namespace {

Button& MakeTeamButton(SceneObject& canvas, const char* name, float x, const char* title, const char* line, Color colour)
{
    Button& button = ui::NewButton(canvas, name, {0.5f, 0}, {x, 104}, {300, 104}, "", colour);
    Label& text = ui::NewLabel(button.Object(), "Title", {0.5f, 0.5f}, {0, 16}, {280, 44}, title, 34);
    text.bold = true;
    text.takesFingers = false;
    ui::NewLabel(button.Object(), "Line", {0.5f, 0.5f}, {0, -22}, {280, 26}, line, 16, Label::Align::Middle, {1, 1, 1, 0.85f}).takesFingers = false;
    return button;
}

}

void BuildMenuScene(Scene& scene)
{
    SceneObject& view = SceneObject::New("Camera", nullptr, &scene);
    view.SetTag("MainCamera");
    view.SetPosition({0, 12, -40});
    view.Add<Camera>();

    SceneObject& canvas = ui::NewCanvas("Main menu", &SceneObject::New("Interface", nullptr, &scene), 10);
    Label& title = ui::NewLabel(canvas, "Title", {0.5f, 1}, {0, -84}, {700, 96}, "TARVELLO", 84);
    title.bold = true;
    title.outline = {0, 0, 0, 0.6f};
    ui::NewLabel(canvas, "Subtitle", {0.5f, 1}, {0, -140}, {600, 30}, "Choose your side", 20);

    const GameColors* colours = GameColors::Instance.Get();
    MainMenu& menu = canvas.Add<MainMenu>();
    menu.canvas = canvas.Need<Canvas>();
    menu.characters = canvas.Add<MainMenuCharacters>();
    menu.robbersButton = MakeTeamButton(canvas, "Robbers", -165, "ROBBERS", "Rob the city, outrun the law", colours ? colours->robberRed : colors::Red);
    menu.copsButton = MakeTeamButton(canvas, "Cops", 165, "COPS", "Stop them, keep the peace", colours ? colours->copBlue : colors::Blue);
}

}
