#pragma once

#include "core/game.h"

namespace game {

/// What each of the crew carries out of one robbery, and what was lost with those who died.
class CrewLoot final : public engine::Referable {
public:
    std::vector<int> teamCash, teamCashLost; // dollars, by the number of the member

    void Clear();
    void Share(int dollars); // among the player and who is near
    int OfPlayer() const;
    int Carriers() const;
    int Losers() const;

private:
    std::string Describe() const override { return "the crew's loot"; }
    void OnLost(int member);
};

}
