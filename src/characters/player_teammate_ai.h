#pragma once

#include "core/game.h"

namespace game {

class Player3RDCharacter;

/// What a crew member does by himself: joins the player's fights, is wanted or not, carries his share of the loot.
class PlayerTeammateAI : public Component {
public:
    Ref<Player3RDCharacter> character;
    float lastUpdateTime = 0;
    bool isWanted = false;
    int heistMoney = 0;               // whole dollars, his share of the current robbery
    float streamOutTime = 0;          // when he last left the world
    Event<int> OnHeistMoneyLostEvent; // his character id

    void UpdateTeammate();
    void ForceUpdate() { lastUpdateTime = 0; }
    void OnHeistMoneyRewarded() { OnHeistMoneyLostEvent.Clear(); }

private:
    void OnSetUp() override;
    void OnCreated() override;
    void HandleInitialize();
    void HandleStreamOut();
    void HandleDamage(CharacterInfo *attacker);
    void WantedCheck();
};

}
