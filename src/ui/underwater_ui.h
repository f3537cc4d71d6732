#pragma once

#include "core/game.h"

namespace game {

class UnderwaterUI : public Component {
public:
    static inline Ref<UnderwaterUI> Instance;
    void ShowUnderwaterEffect(float waterHeight);
    void HideUnderwaterEffect();
    bool IsUnderwater() const;
};

}
