#include "characters/player_teammate_ai.h"

namespace game {

void PlayerTeammateAI::UpdateTeammate() { Unbuilt("PlayerTeammateAI::UpdateTeammate"); }

}
