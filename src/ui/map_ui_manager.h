#pragma once

#include "core/game.h"

namespace game {

class MapUIManager : public Component {
public:
    static inline Ref<MapUIManager> Instance;
    void ShowMiniMap();
    void HideMiniMap();
    void HideBigMap(bool restoreControls);
    void HideAdminPanel(bool showBigMap);
    void SetInInterior(bool inside);
    void SetMPlayerColor(int id, Color colour);
    void ShowFuelPointer(bool on);
};

}
