#pragma once

#include "core/game.h"

namespace game {

class MultiplayerUI : public Component {
public:
    static inline Ref<MultiplayerUI> Instance;
    Ref<Canvas> myCanvas;
    Ref<UiGroup> myCanvasGroup;
    Template nameTag; // a floating name with health and armour
    void ShowMultiplayerUI();
    void HideMultiplayerUI();
};

}
