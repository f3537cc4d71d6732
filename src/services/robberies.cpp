#include "services/robberies.h"

#include "engine/log.h"

namespace services {

void Robberies::OnCommand(Guest &, const game::ClientCommandMessage &) { engine::Unbuilt("Robberies::OnCommand"); }

std::vector<int> Robberies::CrewOf(const Guest &) const { return {}; }
bool Robberies::IsRaided(int) const { return false; }

}
