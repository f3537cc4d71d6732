#pragma once

#include "core/game.h"

namespace game {

class MultiplayerUI : public Component {
public:
    static inline Ref<MultiplayerUI> Instance;
    Ref<Canvas> myCanvas;
    void ShowMultiplayerUI();
    void HideMultiplayerUI();
};

}
