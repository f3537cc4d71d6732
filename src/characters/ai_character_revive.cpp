#include "characters/ai_character_revive.h"

namespace game {

void AICharacterRevive::ReviveUpdate() { Unbuilt("AICharacterRevive::ReviveUpdate"); }

}
