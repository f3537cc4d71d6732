/*
 * Ties one crew member to the events of his own character and gives him, in single player, what he
 * does without orders. UpdateTeammate may be called as often as the caller likes and holds itself
 * back; it calls him to the player's fights, runs WantedCheck, and then may bring back one who was
 * left behind. HandleStreamOut notes the time which that last step counts from. HandleInitialize
 * empties his loot and tells the listeners who wait for that.
 */
#include "characters/player_teammate_ai.h"

#include "characters/ai_character.h"
#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "core/game_controller.h"
#include "engine/random.h"
#include "engine/time.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/player_position.h"
#include "player/the_player.h"

namespace game {

namespace {

constexpr int FollowMe = 1; // command

}

void PlayerTeammateAI::OnSetUp() {
    character = Get<Player3RDCharacter>();
    if (character) character->teammateAI = this;
}

void PlayerTeammateAI::OnCreated() {
    if (Online() || !character) return;
    Singleplayer::Instance->OnWantedLevelChangeEvent.Add(this, &PlayerTeammateAI::WantedCheck);
    character->characterInfo->OnCharacterInitialize.Add(this, &PlayerTeammateAI::HandleInitialize);
    character->characterInfo->OnCharacterStreamOut.Add(this, &PlayerTeammateAI::HandleStreamOut);
    character->characterInfo->health->OnTakeDamage.Add(this, &PlayerTeammateAI::HandleDamage);
}

/// A new life begins with empty pockets.
void PlayerTeammateAI::HandleInitialize() {
    isWanted = false;
    heistMoney = 0;
    // The list is emptied before the call, so whoever signs up again while being told is kept for
    // the next loss.
    const Event<int> told = std::exchange(OnHeistMoneyLostEvent, {});
    told(SinglePlayerCharacters::Instance->GetCharacterId(character.Get()));
}

void PlayerTeammateAI::HandleStreamOut() { streamOutTime = Time::Now(); }

/// In a closed car his mind is not there to cry out.
void PlayerTeammateAI::HandleDamage(CharacterInfo *attacker) {
    if (character->characterInfo->InVehicle())
        SinglePlayerCharacters::Instance->AskForHelp(&PlayerPosition::Instance->Object(), attacker);
}

void PlayerTeammateAI::UpdateTeammate() {
    constexpr float Pause = 2, JoinsWithin = 100, LeftBehindFor = 20; // seconds, metres, seconds
    if (Time::Now() - lastUpdateTime < Pause) return;
    // Set back by up to a second, so the crew do not all think in the same step: with 0.4 drawn at
    // 10.0 he is due at 11.6.
    lastUpdateTime = Time::Now() - Random::Shared().Real(0, 1);

    const SinglePlayerCharacters &crew = *SinglePlayerCharacters::Instance;
    const AICharacter *mind = character->characterAI.Get();
    if (mind && mind->GetActiveAI() != ActiveAIType::Aggressive && !crew.playerEnemies.empty() &&
        SquaredDistance(Position(), player::Place()) < JoinsWithin * JoinsWithin)
        character->TeammateCommand(FollowMe);
    WantedCheck();
    // WantedCheck ran just before, so isWanted is fresh here; the 20 seconds count from the last
    // stream-out, and one who rides is not fetched.
    if (isWanted && !IsActiveAndEnabled() && !character->characterInfo->InVehicle() &&
        Time::Now() - streamOutTime > LeftBehindFor)
        SinglePlayerCharacters::Instance->RespawnPlayerCharacter(
            *character, GameManager::Instance->GetNextPlayerSpawn(), false);
}

/// He is wanted with the player once he has fought or fallen, and no longer when he has calmed down.
void PlayerTeammateAI::WantedCheck() {
    const bool alive = character->characterInfo->IsAlive();
    const bool fights = character->characterAI && character->characterAI->GetActiveAI() == ActiveAIType::Aggressive;
    const int level = player::WantedLevel();
    const bool wanted = level > 0 && (fights || !alive);
    if (wanted == isWanted) return;
    isWanted = wanted;
    character->UpdateWantedIcon();
}

}
