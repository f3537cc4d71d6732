#pragma once

#include "core/game.h"

namespace game {

/// A button of the menus whose label and picture dim while it cannot be used.
class MenuButton : public Component {
public:
    Ref<Button> button;
    Ref<Image> image, icon;
    Ref<Label> text;

    bool Interactable() const;
    void SetInteractable(bool on);

private:
    void OnSetUp() override;
};

/// A button that must be held until a ring has filled.
class HoldToLoad : public Component {
public:
    Ref<Image> loading;
    float seconds = 1;
    Event<> Completed;
    RoutineHandle holdRoutine;

private:
    void OnDisabled() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerLeave(PointerEvent& event) override;
    Routine Hold();
};

}
