/*
 * Lets a cop notice a wanted player, and ties his map icon to his streaming in and out.
 * UpdateOffDutyCop is meant to be polled: it says yes only in a call in which its countdown has
 * run out and the check succeeds, so a no between checks tells nothing about the player.
 */
#include "characters/ai_cop.h"

#include "characters/ai_character.h"
#include "characters/ai_character_map_icon.h"
#include "characters/singleplayer.h"
#include "core/game_colors.h"
#include "core/layers.h"
#include "core/tags.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/time.h"
#include "player/character_info.h"
#include "player/player_position.h"
#include "player/the_player.h"

namespace game {

void AICop::OnSetUp() {
    characterAI = Get<AICharacter>();
    characterMapIcon = Get<AICharacterMapIcon>();
    if (characterAI) characterAI->aiCop = this;
}

void AICop::OnCreated() {
    characterAI->characterInfo->OnCharacterStreamIn.Add(this, &AICop::HandleStreamIn);
    characterAI->characterInfo->OnCharacterStreamOut.Add(this, &AICop::HandleStreamOut);
}

void AICop::HandleStreamIn() {
    if (characterMapIcon && player::WantedLevel() > 0) characterMapIcon->SetupIcon(GameColors::Instance->copBlue);
}

void AICop::HandleStreamOut() {
    if (characterMapIcon) characterMapIcon->DeleteIcon();
}

bool AICop::UpdateOffDutyCop() {
    constexpr float SeesWithin = 60, Eyes = 1; // metres
    if (checkCountdown > 0) {
        checkCountdown -= Time::Delta();
        return false;
    }
    checkCountdown = Random::Shared().Real(0.5f, 1.5f);
    const Singleplayer &game = *Singleplayer::Instance;
    if (game.wantedLevel <= 0) return false;
    // With both inside the wanted area he needs no sight of the player.
    if (game.PlayerInWantedArea() && game.InWantedArea(Position())) return true;

    const Vec3 player = player::Place(), way = player - Position();
    // Only the half before him counts: a player 30 m ahead and 40 m aside passes, as 2500 is below
    // 3600 and the dot product is positive.
    if (SquaredLength(way) >= SeesWithin * SeesWithin || glm::dot(way, ForwardAxis()) <= 0) return false;
    const Hit seen = Physics::Line(Position() + Up * Eyes, player, AllLayers & ~Bit(layer::Trigger));
    // Anything else that stops the line, such as a wall, hides the player.
    return seen && seen.Object().Tag() == tag::PlayerPosition;
}

}
