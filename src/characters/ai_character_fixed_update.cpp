/*
 * Passes the physics step on to whichever parts have registered, DoMovement before PassPlayer,
 * which may replace the velocity set by the first.
 */
#include "characters/ai_character_fixed_update.h"

#include "characters/ai_character_map_icon.h"
#include "characters/ai_character_movement.h"
#include "characters/ai_character_revive.h"

namespace game {

void AICharacterFixedUpdate::OnStep() {
    if (aiMovement) {
        aiMovement->DoMovement();
        aiMovement->PassPlayer();
    }
    if (aiMapIcon) aiMapIcon->IconPositionUpdate(false);
    if (aiRevive) aiRevive->ReviveUpdate();
}

}
