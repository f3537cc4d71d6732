/*
 * Keeps what each crew member carries of the loot and what he has lost, in two lists indexed by
 * his place in playerCharacters. Share hands money out and subscribes to the receivers' losses;
 * OnLost then moves a member's sum from one list to the other. Clear must come first, as it sizes
 * both lists to the crew.
 */
#include "characters/crew_loot.h"

#include "characters/player_teammate_ai.h"
#include "characters/single_player_characters.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"

#include <algorithm>

namespace game {

static int CountOfSome(const std::vector<int> &sums) {
    return static_cast<int>(std::ranges::count_if(sums, [](int dollars) { return dollars > 0; }));
}

void CrewLoot::Clear() {
    teamCash.assign(SinglePlayerCharacters::Instance->playerCharacters.size(), 0);
    teamCashLost = teamCash;
}

void CrewLoot::Share(int dollars) {
    SinglePlayerCharacters &crew = *SinglePlayerCharacters::Instance;
    for (const int member :
        crew.ShareHeistMoneyWithNearbyTeammates(teamCash, dollars, SinglePlayerCharacters::SharesWithin)) {
        PlayerTeammateAI *teammate = crew.playerCharacters[static_cast<std::size_t>(member)]->teammateAI.Get();
        if (!teammate) continue;
        // Removing first keeps one subscription however often he gets a share. A second OnLost for
        // the same loss would find 0 in teamCash and write it over the lost sum.
        teammate->OnHeistMoneyLostEvent.Remove(this, &CrewLoot::OnLost);
        teammate->OnHeistMoneyLostEvent.Add(this, &CrewLoot::OnLost);
    }
}

void CrewLoot::OnLost(int member) {
    const auto number = static_cast<std::size_t>(member);
    // A negative number becomes huge in the cast, so this one test rejects it too; OfPlayer relies
    // on the same and gives 0.
    if (number >= teamCash.size()) return;
    teamCashLost.resize(teamCash.size());
    teamCashLost[number] = std::exchange(teamCash[number], 0);
}

int CrewLoot::OfPlayer() const {
    const int player =
        SinglePlayerCharacters::Instance->GetCharacterId(PlayerController::Instance->current3RDCharacter.Get());
    const auto number = static_cast<std::size_t>(player);
    return number < teamCash.size() ? teamCash[number] : 0;
}

int CrewLoot::Carriers() const { return CountOfSome(teamCash); }
int CrewLoot::Losers() const { return CountOfSome(teamCashLost); }

}
