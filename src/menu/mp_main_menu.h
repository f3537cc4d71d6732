#pragma once

#include "core/game.h"

namespace game {

/// The online part of the menu.
class MPMainMenu : public Component {
public:
    static inline Ref<MPMainMenu> Instance;

    void UpdateServersPing(int region);
    void ListRecommendedServers(bool onlyWhenEmpty);
};

}
