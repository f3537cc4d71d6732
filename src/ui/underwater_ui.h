#pragma once

#include "core/game.h"

namespace game {

/// Covers what lies below the waterline while the camera dips into the sea.
class UnderwaterUI : public Component {
public:
    static inline Ref<UnderwaterUI> Instance;

    Ref<Canvas> canvas;
    Ref<UiRect> screenRect;
    Ref<Image> screenImage; // its height reaches up to the waterline
    Vec2 waterlinePoint{0, 0};
    float lastUnderwaterTime = -1; // game clock

    void ShowUnderwaterEffect(float waterHeight);
    void HideUnderwaterEffect();
    bool IsUnderwater() const;

private:
    void OnCreated() override;
    bool IsShown() const;
};

}
