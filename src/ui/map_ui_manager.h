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
    void SetPlayerArrowColor(Color colour);
    void SetMPlayerColor(int id, Color colour);
    void ShowFuelMarker();
    void HideFuelMarker();
    void ShowBigMap();
    bool BigMapActive() const;
    bool MiniMapActive() const;
};

}
