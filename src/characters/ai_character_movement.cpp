#include "characters/ai_character_movement.h"

namespace game {

void AICharacterMovement::DoMovement() { Unbuilt("AICharacterMovement::DoMovement"); }

void AICharacterMovement::ToggleMovement(bool) { Unbuilt("AICharacterMovement::ToggleMovement"); }

void AICharacterMovement::SetInHouseInterior(bool) { Unbuilt("AICharacterMovement::SetInHouseInterior"); }

}
