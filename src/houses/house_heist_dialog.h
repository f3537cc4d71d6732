#pragma once

#include "core/game.h"

namespace game {

class HouseHeists;
class HouseInterior;
class PropertyBidPanel;

/// One row of the dialog's list.
class HouseLootItem : public Component {
public:
    Ref<UiRect> mainRect;
    Ref<UiGroup> canvasGroup;
    Ref<Image> previewImage;
    Ref<Label> nameText, valueText, statusText;

    void SetStolen(bool stolen);
};

/// Shows what can be stolen in the house that the player is in.
class HouseHeistDialog : public Component {
public:
    Ref<UiRect> mainRect;
    Ref<Label> titleText, infoText;
    Ref<UiRect> lootListContentRect;
    Template lootItemTemplate;
    std::vector<Ref<HouseLootItem>> lootItems;
    Ref<Label> someInfoText;
    Ref<PropertyBidPanel> bidPanel;
    RoutineHandle refreshRoutine;

    void UpdateInfo();

private:
    void OnEnabled() override;
};

/// The entry for robbed houses on the screen of a won robbery.
struct HouseHeistBoxInfo {
    bool show = false;
    Ref<UiRect> mainRect;
    Ref<Label> heistName, extraInfo;
};

}
