/*
 * Keeps the online game's business people hidden until the player comes near. CreateHeistActor
 * adds one, hidden, to heistActors, and OnFrame walks that list with a cursor, showing or hiding
 * by distance once Stream has been switched on. The distances are squared, so OnStart has to
 * square the limit before the first check.
 */
#include "multiplayer/mp_actors_manager.h"

#include "appearance/characters_manager.h"
#include "core/player_data.h"
#include "heists/mp_heists.h"
#include "player/character_info.h"
#include "player/player_position.h"
#include "player/the_player.h"

namespace game {

MPHeistActor *MPActorsManager::CreateHeistActor(const std::string &look, Vec3 position, Vec3 angles) {
    CharacterInfo *actor = CharactersManager::Instance->CreateCharacter(
        PlayerData::ParseNumbers(look, {}), CharacterConfigType::MPHeistActor, true, true, false, false, true);
    if (!actor) return nullptr;
    heistActors.emplace_back(actor);
    actor->Object().SetActive(false);
    actor->Object().SetPose(position, FromAngles(angles));
    MPHeistActor *mind = actor->Get<MPHeistActor>();
    return mind ? mind : &actor->Object().Add<MPHeistActor>();
}

// While streaming stays on, OnFrame shows the near ones again, so Stream(false) is needed as well
// to keep them away.
void MPActorsManager::ForceUnstreamAll() {
    for (const Ref<CharacterInfo> &actor : heistActors) {
        if (!actor) continue;
        actor->Object().SetActive(false);
        actor->CharacterStreamedOut();
    }
}

/// One actor every fourth frame.
void MPActorsManager::OnFrame() {
    // Four additions of 0.25 make 1, so a list of 8 actors takes 32 frames to go round.
    if (!streamingActive || (checkAccumulator += checkRate) < 1) return;
    checkAccumulator = 0;
    if (++actorCursor >= static_cast<int>(heistActors.size())) actorCursor = 0;
    CharacterInfo *actor = heistActors.empty() ? nullptr : heistActors[static_cast<std::size_t>(actorCursor)].Get();
    if (!actor || !PlayerPosition::Instance) return;
    const float distance = SquaredDistance(actor->Position(), player::Place());
    if (actor->Object().IsActive() && distance > actorsStreamDistance) {
        actor->Object().SetActive(false);
        actor->CharacterStreamedOut();
    } else if (!actor->Object().IsActive() && distance < actorsStreamDistance) {
        actor->Object().SetActive(true);
        actor->CharacterStreamedIn();
    }
}

}
