#pragma once

#include "content/icons/icons.h"
#include "content/scenes/game_scene.h"
#include "engine/ui.h"

/// One family of shapes for everything that lies on the screen.
namespace content {

namespace look {
constexpr Color Ground{0.07f, 0.09f, 0.14f, 0.82f}, Raised{0.29f, 0.34f, 0.45f, 0.94f}, Quiet{1, 1, 1, 0.75f};
constexpr Color Gold{1, 0.8f, 0.25f}, Alarm{0.95f, 0.27f, 0.22f};
constexpr Vec2 Middle{0.5f, 0.5f}, Above{0.5f, 1}, Below{0.5f, 0}, UpperLeft{0, 1}, UpperRight{1, 1}, LowerRight{1, 0},
    Left{0, 0.5f};

/// Screens narrower than the layout show it smaller, not cut.
void FitNarrow(SceneObject &canvas);
/// What layers that the player can scale are laid out for.
constexpr Vec2 ControlsReference{648, 468};
/// A drawing layer of the game; higher orders lie on top.
SceneObject &NewLayer(GameScene &game, const char *name, int order, Vec2 reference = {800, 450});
/// A rounded ground.
Image &Panel(SceneObject &parent, const char *name, Vec2 anchor, Vec2 place, Vec2 size, Color color = Ground);
/// A picture in its own proportions that lets fingers through.
Image &Picture(
    SceneObject &parent, const char *name, Vec2 anchor, Vec2 place, Vec2 size, SpritePtr sprite, Color color = {});
/// Writing with a dark edge, readable on a bright street.
Label &Text(SceneObject &parent, const char *name, Vec2 anchor, Vec2 place, Vec2 size, std::string text, float textSize,
    Label::Align align = Label::Align::Middle);
/// The game's name: white letters on an orange depth, with a dark rim around both.
void GameName(SceneObject &parent, Vec2 anchor, Vec2 place, float size);
Button &Tappable(Image &image);
/// A round button; its picture is the object's child "Icon".
Button &RoundButton(SceneObject &parent, const char *name, Vec2 anchor, Vec2 place, float size, icons::Icon icon);
/// Shows the parts exactly while the leader is enabled: the rules switch single pictures, these belong to them.
void ShowWith(Component &leader, std::initializer_list<Graphic *> parts);
/// Two rows of three stars, of which fewer may be offered: those end where three would.
void EndAlike(Image &offered, Image &earned);
/// A golden frame that beats around a button while it is what he should press next.
void Invite(SceneObject &button, std::function<bool()> isNext);
}

// The screen's layers: screen_part.cpp and screen_messages.cpp
void MakeStatistics(GameScene &game);
void MakeFuelGauge(SceneObject &canvas);
void MakeObjectives(GameScene &game);
void MakeDeathScreen(GameScene &game);
Template CrewBox(); // one of the crew who can go on in the dead player's place
void MakeDialogs(GameScene &game);
void MakeMap(GameScene &game); // map_part.cpp
void ConnectMap(GameScene &game);

}
