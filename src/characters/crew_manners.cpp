/*
 * Decides in each step whether a standing teammate blocks the player, and moves him aside if he
 * does. OnStep first sets how far from the goal the path finder halts, then measures the player's
 * speed, then asks LineToLeave which line the mate stands on and hands it to StepAside. The speed
 * is taken before the early return, so the player's last place stays fresh even while the mate is
 * walking or riding.
 */
#include "characters/crew_manners.h"

#include "characters/ai_aggressive.h"
#include "characters/ai_character.h"
#include "characters/ai_character_movement.h"
#include "characters/custom_agent.h"
#include "characters/single_player_characters.h"
#include "engine/graphics.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "player/character_info.h"
#include "player/the_player.h"
#include "weapons/weaps_manager.h"

namespace game {

namespace {

/// How far a place lies beside a line that begins at the player; far when it lies behind him.
float Beside(Vec3 fromPlayer, Vec3 line) {
    // With a line of length one, the dot product is the distance along it. A mate 3 m ahead and
    // 0.5 m to the right gives along 3 and the result 0.5.
    const float along = glm::dot(fromPlayer, line);
    return along > 0 ? Length(fromPlayer - line * along) : 1e6f;
}

}

void CrewManners::OnSetUp() {
    mind = Get<AICharacter>();
    agent = Get<CustomAgent>();
}

void CrewManners::OnStep() {
    constexpr float KeepsAway = 2.2f, Storey = 1.5f; // metres
    const AIAggressive &fighter = *mind->aiAggressive;
    const Vec3 player = player::Place();
    const bool follows = fighter.realObjective() == AggressiveObjective::FollowTarget && !fighter.HaveTarget();
    const bool toPlayer = Distance(agent->agent->Destination() + Up, player) < KeepsAway; // a door he walks to the end
    agent->agent->stoppingDistance = follows && toPlayer ? KeepsAway : 0;

    playerWay = Flat(player - std::exchange(playerWas, player)) / Time::Step;
    const Vec3 fromPlayer = Position() + Up - player;
    if (!agent->IsStopped() || !mind->characterInfo->IsAlive() || mind->characterInfo->InVehicle() || player::Rides() ||
        !player::Lives() || std::abs(fromPlayer.y) > Storey || !fighter.IsTeammate()) {
        inView = 0;
        return;
    }
    if (const Vec3 line = LineToLeave(Flat(fromPlayer)); line != Zero) StepAside(Flat(fromPlayer), line);
}

Vec3 CrewManners::LineToLeave(Vec3 fromPlayer) {
    constexpr float Walks = 0.5f, WalksInto = 2.6f, WayWide = 0.75f; // metres a second; metres
    constexpr float Seen = 4, ViewWide = 0.35f, Widens = 0.45f, After = 0.25f;
    constexpr float Fire = 15, FireWide = 0.55f;
    const Camera *camera = Camera::Main();
    const float distance = Length(fromPlayer);
    if (!camera) return Zero;
    const Vec3 view = Normalized(Flat(camera->ForwardAxis())), fromEyes = Flat(Position() - camera->Position());
    const float beside = Beside(fromEyes, view);
    // Time in view must build up without a break, for one step outside starts it at zero again.
    // The strip widens with distance: 2 m from the eyes it reaches 0.35 + 0.45 * 2 = 1.25 m to
    // either side.
    inView = distance < Seen && beside < ViewWide + Widens * Length(fromEyes) ? inView + Time::Step : 0;
    if (Length(playerWay) > Walks && distance < WalksInto && Beside(fromPlayer, Normalized(playerWay)) < WayWide)
        return Normalized(playerWay);
    const bool fights =
        !SinglePlayerCharacters::Instance->playerEnemies.empty() && WeapsManager::Instance->CurrentWeapon();
    return inView > After || (fights && distance < Fire && beside < FireWide) ? view : Zero;
}

/// To the nearer side; past a wall to the other one. Between two walls he walks on ahead.
void CrewManners::StepAside(Vec3 fromPlayer, Vec3 line) {
    constexpr float Speed = 2.5f, Room = 0.7f, TooClose = 1.3f; // metres a second; metres
    AICharacterMovement &legs = *mind->aiCharacterMovement;
    // Taking away the part that runs along the line leaves the sideways part, which points to the
    // side he already stands on.
    Vec3 side = Normalized(fromPlayer - line * glm::dot(fromPlayer, line));
    // Dead centre on the line neither side is nearer, so the cross product supplies one.
    if (side == Zero) side = glm::cross(Up, line);
    if (!legs.HasRoom(side, Room)) side = -side;
    if (!legs.HasRoom(side, Room)) side = line;
    if (Length(fromPlayer) < TooClose) side = Normalized(side + Normalized(fromPlayer));
    legs.Step(side, Speed);
}

}
