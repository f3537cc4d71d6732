#pragma once

#include "core/game.h"

namespace game {

/// A name tag over a character's head, with health and armour.
class MPFloatingNickname : public Component {
public:
    Ref<Camera> uiCamera;
    Ref<UiRect> canvasRect;
    bool dead = false;
    void UpdateNameTag(const std::string &text);
    void UpdateHealth(float value);
    void UpdateArmour(float value);
    void UpdatePosition(Vec3 position, Vec3 up, bool visible, bool inVehicle);
    void SetActive(bool on);
};

}
