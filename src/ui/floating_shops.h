/*
 * A shared button with a colour chosen by each kind of shop, and the canvas on which both lie. The
 * buttons reach that canvas through `Instance`, so it must have been created before one is shown,
 * moved or hidden.
 */
#pragma once

#include "core/game.h"

namespace game {

/// A buy button that floats over a shop.
class FloatingShopUI : public Component {
public:
    Ref<UiRect> positionRect;
    Ref<SceneObject> buyButton;
    Ref<Label> priceText, confirmationText;
    Event<> OnButtonPressEvent; // emptied after each show, hide, confirmation and press

    void ShowButton(int price);
    void Hide();
    void UpdatePosition(Vec3 worldPosition);
    void ShowConfirmation(const std::string &text);
    void OnButtonPress();

private:
    // The one thing in which the kinds differ; `ShowButton` asks for it each time.
    virtual Color PriceColor() const = 0;
};

class FloatingFuelShopUI : public FloatingShopUI {
    Color PriceColor() const override;
};

class FloatingFireworksShopUI : public FloatingShopUI {
    Color PriceColor() const override;
};

class FloatingShopsCanvas : public Component {
public:
    static inline Ref<FloatingShopsCanvas> Instance;

    Ref<Canvas> canvas;
    Ref<UiRect> canvasRect;
    Ref<Camera> uiCamera;
    // Either may be missing; `HideAll` passes it by.
    Ref<FloatingFuelShopUI> fuelShopUI;
    Ref<FloatingFireworksShopUI> fireworksShopUI;

    void ShowCanvas();
    void HideCanvas();
    void HideAll();
    // False while the layer is covered; otherwise what `PutOver` answers.
    bool UpdatePosition(UiRect &rect, Vec3 worldPosition);

private:
    void OnCreated() override;
};

}
