#pragma once

#include "core/game.h"

namespace game {

/// Opens the links of a text of the game's own. Never put it on what players write.
class OpenHyperLinks : public Component {
public:
    Ref<Camera> UICamera;
    Ref<Label> text;

private:
    void OnSetUp() override;
    void OnPointerClick(PointerEvent &event) override;
};

}
