#pragma once

#include "core/game.h"

namespace game {

/// A name tag over a character's head, with health and armour.
class MPFloatingNickname : public Component {
public:
    Ref<Camera> uiCamera;
    Ref<UiRect> canvasRect;
    bool dead = false;
    bool waitingRevive = false; // calls for help

    void UpdateNameTag(const std::string &text);
    void SetNameColor(Color colour);
    void UpdateHealth(float value);
    void UpdateArmour(float value);
    void SetDrugged(bool on);
    void SetWaitingRevive(bool on) { waitingRevive = on; }
    void UpdatePosition(Vec3 position, Vec3 up, bool visible, bool inVehicle, bool helicopter = false);
    void SetActive(bool on);
};

}
