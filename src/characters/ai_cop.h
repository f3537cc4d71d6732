#pragma once

#include "core/game.h"

namespace game {

class AICharacterMapIcon;

/// Makes a pedestrian a cop: he looks out for a wanted player, and is on the map while there is one.
class AICop : public Component {
public:
    Ref<AICharacter> characterAI;
    Ref<AICharacterMapIcon> characterMapIcon;
    float checkCountdown = 0; // seconds

    bool UpdateOffDutyCop(); // true when he has found him

private:
    void OnSetUp() override;
    void OnCreated() override;
    void HandleStreamIn();
    void HandleStreamOut();
};

}
