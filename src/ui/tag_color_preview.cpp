/*
 * Follows the colour picker from start until destruction. At the start only the colour is taken
 * over; the tag with its hex code beneath is written upon a change.
 */
#include "ui/tag_color_preview.h"

#include "core/game_colors.h"
#include "engine/ui.h"

namespace game {

void TagColorPreview::OnStart() {
    previewText->color = colorPicker->Value();
    colorPicker->Changed.Add(this, &TagColorPreview::OnColorChanged);
}

void TagColorPreview::OnDestroyed() {
    if (colorPicker) colorPicker->Changed.Remove(this, &TagColorPreview::OnColorChanged);
}

void TagColorPreview::OnColorChanged(Color color) {
    previewText->color = color;
    previewText->SetText(tag + "\n<size=14><color=white>#" + GameColors::ColorToHexString(color) + "</color></size>");
}

}
