#include "ui/single_button.h"

#include "engine/ui.h"

namespace game {

void SingleButton::OnSetUp() {
    rect = Get<UiRect>();
    image = Get<Image>();
    button = Get<Button>();
    text = Object().GetBelow<Label>();
}

}
