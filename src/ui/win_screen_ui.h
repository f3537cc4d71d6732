#pragma once

#include "core/game.h"
#include "ui/hidden_layers.h"

#include <functional>

namespace game {

/// A robbery on the win screen, with its stars and a remark.
struct GrandHeistBoxInfo {
    bool show = false;
    Ref<UiRect> mainRect;
    Ref<Label> heistName, extraInfo;
    Ref<Image> starsClear, starsFull; // rows of three, filled by a third for each star
};

/// All houses robbed, in one box.
struct HouseHeistBoxInfo {
    bool show = false;
    Ref<UiRect> mainRect;
    Ref<Label> heistName, extraInfo;
};

/// Celebrates a mission: what was done, how well, and the money, counted up. First `Clear`, then what was completed,
/// then `Show`.
class WinScreenUI : public Component {
public:
    static inline Ref<WinScreenUI> Instance;

    // Set with the scene
    Ref<Camera> winScreenCamera;
    Ref<Canvas> canvas;
    Ref<Image> background;
    Ref<UiRect> dialogRect;
    Ref<Label> titleText, infoText, moneyText;
    Ref<UiRect> heistsScroll, heistsScrollContent;
    std::function<GrandHeistBoxInfo()> newBox; // into the list
    std::vector<GrandHeistBoxInfo> grandHeists;
    HouseHeistBoxInfo houseHeist;
    Ref<SceneObject> closeButton;

    void Clear();
    void AddGrandHeistComplete(const std::string &heistName, int stars, int maxStars, const std::string &extraInfo);
    void AddHouseHeistsComplete(int houses, int cash);
    void Show(const std::string &title, const std::string &info, int money);
    void Hide();
    bool IsVisible() const;

private:
    void OnCreated() override;
    void LayOut();
    std::string MoneyText(int shown) const;
    Routine Celebrate(int money);
    Routine ScrollList();

    RoutineHandle celebration;
    HiddenLayers hiddenLayers;
};

}
