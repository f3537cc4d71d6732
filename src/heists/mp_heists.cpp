#include "heists/mp_heists.h"

#include <algorithm>

namespace game {

void MPHeist::ShowHeistInfoDialog() { Unbuilt("MPHeist::ShowHeistInfoDialog"); }

int MPHeist::CrewCount() const {
    return static_cast<int>(std::ranges::count_if(crew, [](int player) { return player != 0; }));
}

bool MPHeist::IsMember(int playerNumber) const {
    return playerNumber > 0 && std::ranges::find(crew, playerNumber) != crew.end();
}

bool MPDeathWishHeist::InProgress() const { return heistStep >= 2 && heistStep != Finished; }

MPHeist *MPHeists::HeistInfo(int number) const {
    for (const Ref<MPHeist> &heist : heistInfo)
        if (heist && heist->heistId == number) return heist.Get();
    return nullptr;
}

int MPHeists::FindPlayerHeistId(int playerNumber) const {
    for (std::size_t i = 0; i < heistInfo.size(); i++)
        if (heistInfo[i] && heistInfo[i]->IsMember(playerNumber)) return static_cast<int>(i);
    return -1;
}

void MPHeists::UpdateAllHeists() { Unbuilt("MPHeists::UpdateAllHeists"); }

void MPHeists::HeistsUpdateReceived(const HeistsUpdateMessage &) { Unbuilt("MPHeists::HeistsUpdateReceived"); }

}
