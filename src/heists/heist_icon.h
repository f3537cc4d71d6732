#pragma once

#include "core/game.h"

namespace game {

/// A robbery on the map, with a ring around it while it is an objective.
class HeistIcon : public Component {
public:
    Ref<UiRect> mainRect, imageRect, objectiveRect;
    Ref<Image> image, objective; // the ring
    Ref<Button> button;
    bool animateObjective = false; // the ring is wanted; the map turns it

    void Show();
    void Hide();
    void FullHide();
    void EnableButton();
    void DisableButton();
    void AnimateObjective(bool on);
    void SetObjectiveColor(Color colour);
};

}
