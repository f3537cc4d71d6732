#pragma once

#include "core/game.h"

namespace game {

class ControlMove;
struct ControlCustomLayout;

/// A touch control that the player can move and size. It knows how it was designed, and takes the player's own layout.
class ControlInfo : public Component {
public:
    int controlId = 0;                     // one of its own in all layouts: the stored layout bears it
    int controlType = 1;                   // 1 on foot, 2 car, 3 helicopter
    Ref<UiRect> controlRect, controlChild; // the second scales with it, and may be none
    bool useScale = false;                 // resized by its scale, not by its width and height
    bool isJoystick = false;
    bool isLookpad = false; // reaches from the right edge inwards, as high as the screen

    bool defaultsRead = false;
    Vec2 DefaultPosition{0, 0}, DefaultSize{0, 0}, DefaultAnchor{0, 0}, DefaultChildSize{0, 0};
    Ref<game::ControlMove> ControlMove; // in the menu only

    void GetDefaultData();
    void ApplyCustomData();
    void SaveCustomData(bool reset);
    void ResetControl();
    void AdjustSensitivity(int value, bool reset); // of what looks
    void AdjustSize(float factor);
    void AdjustSize(float width, float height);
    void AdjustAnchor(); // hangs it from the nearer side of the screen
    void KeepOnScreen();
    float CurrentSize() const; // its scale or width

private:
    void OnSetUp() override;
    void OnEnabled() override;
    Routine TakeLayout();
    void SetSize(Vec2 size);
    bool layoutTaken = false;
};

}
