#pragma once

#include "core/game.h"

namespace game {

class CustomAgent;

/// A mate stands neither in the player's face nor in his way, nor in his line of fire.
class CrewManners : public Component {
private:
    void OnSetUp() override;
    void OnStep() override;
    Vec3 LineToLeave(Vec3 fromPlayer); // that he stands on, or zero
    void StepAside(Vec3 fromPlayer, Vec3 line);

    Ref<AICharacter> mind;
    Ref<CustomAgent> agent;
    Vec3 playerWas = Zero, playerWay = Zero; // and metres a second
    float inView = 0;                        // seconds
};

}
