#pragma once

#include "content/scenes/screen.h"

/// Every touch control that the player can move, as it was designed: the game and its editor show the same.
namespace content {

struct TouchControl {
    enum Layout { OnFoot = 1, Car = 2, Helicopter = 3 };
    enum class Kind { Button, Stick, LookPad };

    int id; // never given to another: stored layouts bear it
    Layout layout;
    const char *name;
    Vec2 corner, place; // of its middle; look pads reach from the right edge inwards
    float size;
    icons::Icon icon;
    Kind kind = Kind::Button;
};

const std::vector<TouchControl> &TouchControls();
const TouchControl &TouchControlOf(std::string_view name);

void PlaceLookPad(UiRect &pad); // the right half, until its layout is taken
/// The finished control takes the player's own layout.
void LetAdjust(SceneObject &control);

}
