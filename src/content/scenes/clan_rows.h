#pragma once

#include "content/scenes/kit.h"

namespace game {
class ClanStatsRow;
}

/// The boxes of clans and of their members are the same but for their headings.
namespace content {

/// Fills the box's figures and returns the place above them, 40 high, less what its keys need on the right.
SceneObject &MakeStatsRow(SceneObject &box, game::ClanStatsRow &row, float forKeys);
/// What stands in the heading, left or right.
Label &HeadingText(SceneObject &heading, const char *name, Label::Align align, float size);
/// At the right of the heading.
Button &HeadingKey(SceneObject &box, const char *name, std::string text, Color color, icons::Icon icon, float wide);

/// Pages with a row of keys below them end this far above the screen's edge. Rows of keys hang from there.
constexpr float AboveKeys = 62;
SceneObject &BelowPage(SceneObject &page);
SceneObject &KeysBelow(SceneObject &below, const char *name);

}
