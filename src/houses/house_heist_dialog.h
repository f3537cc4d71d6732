#pragma once

#include "core/game.h"
#include "ui/rows.h"

namespace game {

struct HouseHeistData;
class HalloweenCandyManager;
class HouseInterior;
class PropertyBidPanel;

/// One row of the dialog's list.
class HouseLootItem : public Component {
public:
    Ref<UiGroup> canvasGroup; // without the word "Stolen", which stays readable
    Ref<Image> previewImage;
    Ref<Label> nameText, valueText, statusText;

    void SetStolen(bool stolen);
};

/// Shows what can be stolen in the house that the player is in.
class HouseHeistDialog : public Component {
public:
    // Set with the scene
    Ref<UiRect> mainRect;
    Ref<Label> titleText, infoText;
    Ref<UiRect> lootListContentRect;
    Template lootItem; // what rows are copied from
    Ref<Label> someInfoText;
    Ref<PropertyBidPanel> bidPanel;

    RoutineHandle refreshRoutine;

    void UpdateInfo();

private:
    void OnEnabled() override;
    Routine RefreshRoutine();
    void AddRow(const std::shared_ptr<Texture> &picture, const std::string &name, const std::string &value,
        Color valueColor, bool stolen);
    int ListThings(const HouseHeistData &house, const HouseInterior &inside); // dollars behind closed covers
    int ListCandy(const HalloweenCandyManager &candies);                      // the reward
    std::string Status(int house) const;                                      // empty: nothing to tell

    Rows<HouseLootItem> rows;
};

}
