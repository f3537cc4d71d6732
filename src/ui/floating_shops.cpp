/*
 * Shows a buy button over a shop in the world, then a confirmation in its place. A shop calls
 * `ShowButton`, subscribes to `OnButtonPressEvent` afterwards, since showing empties it, and keeps
 * calling `UpdatePosition` to hold the button over its place. Both kinds of shop share one canvas,
 * which `UpdatePosition` also switches off while the map or a dialog covers the game.
 */
#include "ui/floating_shops.h"

#include "core/game_colors.h"
#include "engine/graphics.h"
#include "engine/ui.h"
#include "player/the_player.h"
#include "ui/map_ui_manager.h"
#include "ui/world_point.h"

namespace game {

// Buttons

void FloatingShopUI::ShowButton(int price) {
    // 0 and less read "FREE"; 1 is the first price shown in dollars.
    priceText->SetText(price < 1 ? "FREE" : Dollars(price));
    priceText->color = PriceColor();
    buyButton->SetActive(true);
    confirmationText->SetEnabled(false);
    Object().SetActive(true);
    FloatingShopsCanvas::Instance->ShowCanvas();
    OnButtonPressEvent.Clear();
}

void FloatingShopUI::Hide() {
    Object().SetActive(false);
    // The canvas is shared, so the other shop's button goes with it until that one's next
    // `UpdatePosition`.
    FloatingShopsCanvas::Instance->HideCanvas();
    OnButtonPressEvent.Clear();
}

void FloatingShopUI::UpdatePosition(Vec3 worldPosition) {
    FloatingShopsCanvas::Instance->UpdatePosition(*positionRect, worldPosition);
}

void FloatingShopUI::ShowConfirmation(const std::string &text) {
    buyButton->SetActive(false);
    confirmationText->SetText(text);
    confirmationText->SetEnabled(true);
    OnButtonPressEvent.Clear();
}

/// A press reaches the shop once.
void FloatingShopUI::OnButtonPress() {
    // Copied and emptied before the call, because a handler may show the button again and
    // subscribe anew. Emptying afterwards would throw that subscription away.
    const Event<> handlers = OnButtonPressEvent;
    OnButtonPressEvent.Clear();
    handlers();
}

Color FloatingFuelShopUI::PriceColor() const {
    return player::IsCop() ? GameColors::Instance->robberGreen : GameColors::Instance->robberRed;
}

Color FloatingFireworksShopUI::PriceColor() const { return GameColors::Instance->teamColor(); }

// Their layer

void FloatingShopsCanvas::OnCreated() { Instance = *this; }
void FloatingShopsCanvas::ShowCanvas() { canvas->SetEnabled(true); }
void FloatingShopsCanvas::HideCanvas() { canvas->SetEnabled(false); }

void FloatingShopsCanvas::HideAll() {
    if (fuelShopUI) fuelShopUI->Hide();
    if (fireworksShopUI) fireworksShopUI->Hide();
}

bool FloatingShopsCanvas::UpdatePosition(UiRect &rect, Vec3 worldPosition) {
    const bool visible =
        !MapUIManager::Instance || MapUIManager::Instance->MiniMapActive(); // covered by the big map and full dialogs
    if (canvas->IsEnabled() != visible) canvas->SetEnabled(visible);
    // While covered, the button is not moved and the answer is false.
    return visible && PutOver(rect, worldPosition, *canvasRect, *uiCamera);
}

}
