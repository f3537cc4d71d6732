#pragma once

#include "core/game.h"

namespace game {

class AICharacterMapIcon;
class AICharacterMovement;
class AICharacterRevive;

/// Moves the character, his dot on the map and the offer to revive him, once in each physics step.
class AICharacterFixedUpdate : public Component {
public:
    // Parts; each registers itself when the character is set up
    Ref<AICharacterMovement> aiMovement;
    Ref<AICharacterMapIcon> aiMapIcon;
    Ref<AICharacterRevive> aiRevive;

private:
    void OnStep() override;
};

}
