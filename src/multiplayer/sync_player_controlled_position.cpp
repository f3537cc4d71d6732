/*
 * Places its object at the player's position late in the frame, turned by heading alone, unless
 * the player is missing, frozen or in a vehicle.
 */
#include "multiplayer/sync_player_controlled_position.h"

#include "player/player_position.h"

namespace game {

void SyncPlayerControlledPosition::OnLateFrame() {
    const PlayerPosition *player = PlayerPosition::Instance.Get();
    if (player && !player->IsFrozen() && !player->InVehicle())
        Object().SetPose(player->GetPlayerPosition(true), FromAngles(0, player->GetPlayerRotation(), 0));
}

}
