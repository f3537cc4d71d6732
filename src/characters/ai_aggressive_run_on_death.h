#pragma once

#include "core/game.h"

namespace game {

/// Takes to his heels instead of dying.
class AIAggressiveRunOnDeath : public Component {
public:
    Ref<AICharacter> characterAI;

private:
    void OnSetUp() override;
    void OnStart() override;
    void HandleDeath();
};

}
