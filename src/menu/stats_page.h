#pragma once

#include "core/game.h"

namespace game {

/// The player's own figures online, for both teams.
class StatsPage : public Component {
public:
    struct StatsElements {
        Ref<Label> moneyText, levelText, levelNextText;
        Ref<Image> levelNextBar;
        Ref<Label> weaponsTitle, weaponsSprites;
        Ref<UiRect> weaponsContainer, housesRect, businessesRect;
        Ref<Label> housesValue, businessesValue;
    };

    // Set with the scene
    Ref<SceneObject> myStatsPanel;
    StatsElements robberStats, copStats;

    void UpdateStatsPage();
};

}
