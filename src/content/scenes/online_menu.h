#pragma once

#include "content/scenes/kit.h"

namespace game {
class MainMenu;
class MPMainMenu;
}

/// The online menu: a bar of keys, a line of text, and below them one page at a time. Each page has a file of its own.
namespace content {

/// Hidden at first; the main menu shows it as one of its pages.
SceneObject &MakeOnlineMenu(Scene &scene, game::MainMenu &menu);

namespace online_menu {
constexpr float BelowBar = 62, AboveEdge = 8; // where pages begin and end

/// A page on its ground, a stack of rows. Hidden at first.
SceneObject &Page(SceneObject &mainPanel, const char *name, float belowPage = AboveEdge);
/// A row of the long lists: the rules lay them below each other.
constexpr float RowGap = 4;
UiRect &ListRow(SceneObject &row, float high);
Label &RowText(SceneObject &row, const char *name, float size, Label::Align align = Label::Align::Left);
/// What is shown in the place of everything else, with a question or a form. Hidden at first.
SceneObject &Dialog(SceneObject &menu, const char *name, float width, float high = 0, Vec2 place = {0, 0});

/// Makes a page on the main panel, and then what lies over all pages.
using PagePart = PartOf<SceneObject, game::MPMainMenu>;
}

}
