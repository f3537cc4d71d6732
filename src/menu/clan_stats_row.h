#pragma once

#include "core/game.h"

namespace game {

/// A box in a list of clans or of members: what each side that the clan plays has done, below whatever the box is
/// headed with.
class ClanStatsRow : public Component {
public:
    struct Deeds {
        int kills = 0, money = 0, trophies = 0; // dollars
    };

    // Set with the scene
    Ref<UiRect> mainRect;
    Ref<UiRect> robberStatsRect, copStatsRect;
    Ref<Label> robberStats, copStats;

    float SetFocusTeam(int focusTeam); // 0 both, 1 robbers, 2 cops. Returns the box's height, or 0 for any other
    void SetRobberStats(const Deeds &month, const Deeds &total);
    void SetCopStats(const Deeds &month, const Deeds &total);
};

}
