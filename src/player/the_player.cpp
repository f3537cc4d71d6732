/*
 * Answers questions about the player by looking up the current game objects anew at each call, and
 * keeps nothing itself. Questions about his body, his vehicle and the building he is in go through
 * Himself, while those about side, money and pursuit ask the object that holds them.
 */
#include "player/the_player.h"

#include "characters/singleplayer.h"
#include "core/businesses.h"
#include "core/player_data.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/player_position.h"

namespace game::player {

CharacterInfo *Himself() {
    const PlayerController *controller = PlayerController::Instance.Get();
    return controller ? controller->playerCharacterInfo.Get() : nullptr;
}

Vec3 Place() {
    const PlayerPosition *position = PlayerPosition::Instance.Get();
    return position ? position->position() : Zero;
}

// Without a GameManager the answer is Robbers, which makes IsCop false.
game::Team Team() {
    const GameManager *game = GameManager::Instance.Get();
    return game ? game->playerTeam : game::Team::Robbers;
}

bool IsCop() { return Team() == game::Team::Cops; }

bool Lives() {
    const CharacterInfo *himself = Himself();
    return himself && himself->IsAlive();
}

// Goes through Car, so a missing player and one on foot give the same `false`.
bool Rides() { return Car() != nullptr; }

VehicleInfo *Car() {
    const CharacterInfo *himself = Himself();
    return himself ? himself->GetVehicle() : nullptr;
}

bool Inside() {
    const CharacterInfo *himself = Himself();
    return himself && himself->InInterior();
}

bool Wanted() {
    const GameManager *game = GameManager::Instance.Get();
    return game && game->IsPlayerWanted();
}

int WantedLevel() {
    const Singleplayer *alone = Singleplayer::Instance.Get();
    return alone ? alone->PlayerWantedLevel() : 0;
}

// Adds up the heist statuses of his present side: 3, 0 and 2, with zeros for the rest, make 5.
// After a change of side the sum is another.
int Stars() {
    int sum = 0;
    if (PlayerData *data = PlayerData::Instance.Get())
        for (int heist = 0; heist < business::Count; ++heist)
            sum += data->GetHeistStatus(Number(Team()), heist);
    return sum;
}

int Money() {
    PlayerData *data = PlayerData::Instance.Get();
    return data ? data->GetPlayerMoney() : 0;
}

}
