#pragma once

#include "core/game.h"

namespace game {

/// A title between the rows of a page.
class UIHeaderLine : public Component {
public:
    Ref<UiRect> rect;
    Ref<Label> title;

    void Show() { Object().SetActive(true); }
    void Hide() { Object().SetActive(false); }

private:
    void OnSetUp() override;
};

}
