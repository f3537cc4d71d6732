/*
 * Looks up the rectangle and title unless already set.
 */
#include "ui/ui_header_line.h"

#include "engine/ui.h"

namespace game {

void UIHeaderLine::OnSetUp() {
    if (!rect) rect = Get<UiRect>();
    if (!title) title = Object().GetBelow<Label>();
}

}
