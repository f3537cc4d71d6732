#pragma once

#include "engine/ui.h"

/// How the keys of a desk find the controls of menus and dialogs.
namespace engine {

/// The uppermost control that answers to the key, if a finger would reach it.
SceneObject *ControlAnswering(const std::string &key);

/// The arrow keys lead from control to control. The one where they have arrived is framed, and Return presses it. A
/// text that is longer than its window counts as one, and is scrolled to its end first.
bool FollowArrow(const std::string &key); // false: no arrow key
SceneObject *FramedControl();
void Surround(SceneObject &object);
void ForgetFrame(std::optional<Vec2> place = {}); // where the next arrow begins, in pixels

}
