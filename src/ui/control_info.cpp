/*
 * Keeps one touch control in the layout that the player gave it, and can return it to its design.
 * After enabling, TakeLayout waits for a canvas with a size, reads the design into the Default
 * fields and lays the stored layout over it. The Adjust methods change the control and store the
 * result through SaveCustomData under controlId. Sizes are reckoned from DefaultSize, so the
 * defaults have to be read before a size is changed.
 */
#include "ui/control_info.h"

#include "core/player_data.h"
#include "engine/ui.h"
#include "player/fp_joystick.h"
#include "ui/controls_customizations.h"

namespace game {

constexpr float LookpadShare = 1.9f; // of the layer's width

void ControlInfo::OnSetUp() {
    if (!controlRect) controlRect = Get<UiRect>();
}

/// The layer may be switched off before it got that far.
void ControlInfo::OnEnabled() {
    if (!layoutTaken) Start(TakeLayout());
}

// The defaults are read before the stored layout is applied, or the player's layout would pass for
// the design. layoutTaken is set last, so a run that was cut short can start again at the next
// enabling.
Routine ControlInfo::TakeLayout() {
    co_await NextFrame();
    co_await Until([this] { return controlRect->GetCanvas()->Size().x > 0; });
    GetDefaultData();
    co_await NextFrame();
    ApplyCustomData();
    layoutTaken = true;
}

void ControlInfo::GetDefaultData() {
    if (defaultsRead) return;
    defaultsRead = true;
    DefaultPosition = controlRect->AnchoredPosition();
    // Set before DefaultSize is read, so that it becomes the pad's default: a canvas 1900 wide
    // gives 1000.
    if (isLookpad) controlRect->SetWidth(controlRect->GetCanvas()->Size().x / LookpadShare);
    DefaultSize = useScale ? Vec2(Object().LocalScale()) : controlRect->Size();
    DefaultAnchor = {controlRect->AnchorLow().x, controlRect->AnchorHigh().x};
    if (controlChild) DefaultChildSize = controlChild->Size();
}

void ControlInfo::SetSize(Vec2 size) {
    if (useScale) {
        Object().SetLocalScale({size.x, size.x, 1});
    } else {
        controlRect->SetWidth(size.x);
        if (!isLookpad) controlRect->SetHeight(size.y);
    }
    // Taken from the child's default, not its present size, so repeated calls don't add up: 150
    // over a default of 100 always gives 1.5 times the designed size.
    if (controlChild) controlChild->SetSizeDelta(DefaultChildSize * (size.x / DefaultSize.x));
}

void ControlInfo::ApplyCustomData() {
    const ControlCustomLayout layout = PlayerData::Instance->GetControlCustomData(controlId);
    // A layout without a size would make the control vanish, so it is passed over and the design
    // stays. The height counts only where SetSize uses it.
    const bool hidden = layout.size.x <= 0 || (!useScale && !isLookpad && layout.size.y <= 0);
    if (layout.useDefault || hidden) return;
    controlRect->SetAnchors(
        {layout.anchors.x, controlRect->AnchorLow().y}, {layout.anchors.y, controlRect->AnchorHigh().y});
    controlRect->SetAnchoredPosition(layout.position);
    SetSize(layout.size);
    if (FP_Joystick *stick = isJoystick ? Get<FP_Joystick>() : nullptr)
        stick->dragRadius *= layout.size.x / DefaultSize.x;
    KeepOnScreen(); // it may come from another screen
}

void ControlInfo::KeepOnScreen() {
    if (isLookpad) {
        controlRect->SetWidth(Clamp(controlRect->Size().x, 60, controlRect->GetCanvas()->Size().x));
        return;
    }
    const Vec2 screen = controlRect->GetCanvas()->Size();
    // Held to half the screen, or the limits below would cross for a control larger than the
    // screen. On a screen 1000 wide, a control 200 wide keeps x from -400 to 400.
    const Vec2 half = glm::min(controlRect->Size() * Vec2(Object().LocalScale()) / 2.0f, screen / 2.0f);
    const Vec2 place = controlRect->PivotPlace();
    const Vec2 kept = glm::clamp(place, half - screen / 2.0f, screen / 2.0f - half);
    if (kept != place) controlRect->SetPivotPlace(kept);
}

void ControlInfo::SaveCustomData(bool reset) {
    ControlCustomLayout layout;
    layout.useDefault = reset;
    if (!reset) {
        layout.position = controlRect->AnchoredPosition();
        layout.size = useScale ? Vec2(Object().LocalScale()) : controlRect->Size();
        layout.anchors = {controlRect->AnchorLow().x, controlRect->AnchorHigh().x};
    }
    PlayerData::Instance->SaveControlCustomData(controlId, layout);
}

void ControlInfo::ResetControl() {
    // Before the defaults are read there is nothing to put back, so dropping the stored layout is
    // enough.
    if (!defaultsRead) {
        PlayerData::Instance->DeleteControlCustomData(controlId);
        return;
    }
    SetSize(DefaultSize);
    controlRect->SetAnchors(
        {DefaultAnchor.x, controlRect->AnchorLow().y}, {DefaultAnchor.y, controlRect->AnchorHigh().y});
    controlRect->SetAnchoredPosition(DefaultPosition);
    AdjustSensitivity(0, true);
    SaveCustomData(true);
}

// Other ids fall through without effect, so ResetControl can call this for whatever control it is.
void ControlInfo::AdjustSensitivity(int value, bool reset) {
    PlayerData &data = *PlayerData::Instance;
    switch (controlId) {
    case 1:
        return data.SetFPLookSensitivity(value, reset);
    case 3:
        return data.SetShootLookSensitivity(value, reset);
    case 5:
        return data.SetScopeLookSensitivity(value, reset);
    case 10:
        return data.SetCarLookSensitivity(value, reset);
    case 20:
        return data.SetHeliLookSensitivity(value, reset);
    default:
        break;
    }
}

void ControlInfo::AdjustSize(float factor) {
    SetSize(DefaultSize * factor);
    KeepOnScreen();
    SaveCustomData(false);
}

void ControlInfo::AdjustSize(float width, float height) {
    SetSize({width, height});
    SaveCustomData(false);
}

void ControlInfo::AdjustAnchor() {
    const Vec2 anchor = ControlsCustomizations::Instance->GetAnchorForPos(controlRect->AnchoredPosition().x);
    // Read before the anchors change and put back afterwards, so the control stays where it is on
    // the screen.
    const Vec2 place = controlRect->PivotPlace();
    controlRect->SetAnchors({anchor.x, controlRect->AnchorLow().y}, {anchor.y, controlRect->AnchorHigh().y});
    controlRect->SetPivotPlace(place);
    SaveCustomData(false);
}

float ControlInfo::CurrentSize() const { return useScale ? Object().LocalScale().x : controlRect->Size().x; }

}
