#pragma once

#include "core/game.h"

namespace game {

class Player3RDCharacter;

/// Offers to revive a fallen crew member when the player stands beside him.
class AICharacterRevive : public Component {
public:
    Ref<Player3RDCharacter> character;
    float reviveDistanceSqr = 9; // square metres
    Vec3 revivePosition = Zero;  // between his middle and his head
    float checkCountdown = 0;    // seconds

    // One is offered at a time, the nearest
    static inline Ref<AICharacterRevive> offered;
    static inline float offeredDistanceSqr = 0;

    void ReviveUpdate(); // in each physics step

private:
    void OnSetUp() override;
    void OnDisabled() override;
    bool IsDown();
    bool PlayerCanHelp(Vec3 point) const;
    void Offer(Vec3 point);
    void ShowHelping(bool on);
    void ClearOffer();
    void Revive();
};

}
