/*
 * Brings the characters of the other players along the places received, one pass over
 * spawnedCharacters per MoveAll. MoveOne first decides whether a character is held at its last
 * place, set down at the newest one or moved on. In the last case AdvancePosition yields a
 * progress between two places, Place turns it into a smoothed pose, and Animate fits movement,
 * gesture and crouching to the record ahead. Hidden characters are carried along too, so the
 * distance by which they are shown is up to date. The records and counters live in MPPlayerData
 * and change on the way, so the order of these steps matters.
 */
#include "engine/physics.h"
#include "engine/time.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "player/character_animations.h"
#include "player/character_body.h"
#include "player/character_info.h"
#include "player/ik_controller.h"

/// Moves the other players' characters along the places received.
namespace game {

namespace {

constexpr float GrowsIdle = 0.5f, GrowsStale = 2; // seconds without news
constexpr int MostCatchUps = 20;
enum MoveType : int { ByTransform = 0, ByBody = 1 };

void MakeIdle(PlayerPositionInfo &record) {
    // Jogs with Crouches becomes Idle with Crouches; jump and teleport bits are dropped.
    record.movementType = static_cast<std::uint8_t>(movement::Idle | (record.movementType & movement::Crouches));
}

/// Without the speed that his body has gained by falling since.
void Put(MPCharacterIdentity &character, Vec3 place, Quat rotation) {
    character.Object().SetPose(place, rotation);
    const CharacterCollider *own = character.characterInfo->collider.Get();
    if (own && own->rigidBody && !own->rigidBody->IsKinematic()) own->rigidBody->SetVelocity(Zero);
}

float SmoothingFor(int movementType, int current, float boost) {
    // The result times the step is the share of the gap closed in one step. Running is asked
    // before jogging and walking, so the fastest bit wins.
    if (current & movement::InTheAir || boost > 0 || movementType & movement::Runs) return 15;
    if (movementType & movement::Jogs) return 5;
    return movementType & movement::Walks ? 3 : 7;
}

}

void MPCharactersStreamer::MoveAll() {
    for (const Ref<MPCharacterIdentity> &character : spawnedCharacters) {
        // An owner of 0 marks a character that has been given up.
        if (!character || character->owner == 0) continue;
        MPPlayerData &player = MPClient::Instance->playersList->GetPlayerData(character->owner);
        if (!player.mpPlayerInfo || player.mpPlayerInfo->isSpawned == 0) continue;
        if (player.inVehicle != 0 && IsSeatedInVehicle(*character->characterInfo)) continue;
        MoveOne(*character, player);
    }
}

void MPCharactersStreamer::MoveOne(MPCharacterIdentity &character, MPPlayerData &player) {
    CharacterInfo &info = *character.characterInfo;
    PlayerPositionInfo &newest = player.newestPosition();
    const float silent = Time::Now() - newest.lastUpdate;
    if (player.currentPosIndex == 1 && player.positionExtrapolated >= 1 && silent > GrowsIdle)
        player.StopAtNewest(); // whose messages stop does not run on
    if (player.currentPosIndex == 0) {
        // After 2 seconds the solid body is frozen so that nothing pushes it. Hidden characters do
        // not return here but go on to Snap.
        if (silent > GrowsStale) {
            if (character.mpCharacterCollider) character.mpCharacterCollider->MakeKinematic(true);
            if (newest.movementType & movement::Idle && info.animations->CurrentMovement() != MovementState::Idle) {
                MakeIdle(newest);
                info.animations->ChangeMovement(MovementState::Idle);
            }
            if (character.Object().IsActive()) return Hold(character, newest);
        } else if (silent > GrowsIdle) {
            MakeIdle(newest);
        }
    }
    PlayerPositionInfo &towards = player.nextPosition();
    // Copied before AdvancePosition is called and before the jump bit is cleared, so that the
    // tests below see one and the same state.
    const int next = towards.movementType;
    if (!character.Object().IsActive() || !info.IsAlive() || next & movement::Teleport) return Snap(character, player);

    if (player.positionExtrapolated > 0 && player.currentPosIndex >= 2) {
        // A lead of 2.5 becomes 1.5 when at least 1 comes back, and 0 otherwise.
        const float reached = player.AdvancePosition(player.positionExtrapolated, true);
        player.positionExtrapolated = reached < 1 ? 0 : player.positionExtrapolated - 1;
    }
    float progress = player.AdvancePosition(positionStep, false);
    // Progress beyond 1 is handed on: 1.3 passes 0.3 to the next call. The cap of 20 bounds the
    // work done in one step.
    for (catchUpCount = 0; progress > 1 && player.positionExtrapolated == 0 && catchUpCount < MostCatchUps;
         catchUpCount++)
        progress = player.AdvancePosition(progress - 1, true);
    Place(character, player, progress, SmoothingFor(next, player.currentPosition().movementType, player.lerpBoost));
    if (next & movement::Jumped) {
        // The record can stay ahead for several steps; without clearing the bit the jump would be
        // triggered again in them.
        towards.movementType &= ~movement::Jumped;
        info.animations->TriggerJump();
    }
    Animate(character, player);
}

/// He stands on a car that moves a little here, or the ground below him is not there yet.
void MPCharactersStreamer::Hold(MPCharacterIdentity &character, const PlayerPositionInfo &place) {
    constexpr float Strays = 0.01f; // metres
    if (SquaredDistance(character.Position(), place.position) < Strays * Strays) return;
    Put(character, place.position, FromAngles(0, place.rotation, 0));
}

/// Hidden, dead and teleported ones stand at their newest place.
void MPCharactersStreamer::Snap(MPCharacterIdentity &character, MPPlayerData &player) {
    player.ResetPositions();
    const PlayerPositionInfo &place = player.currentPosition();
    character.Object().SetPose(place.position, FromAngles(0, place.rotation, 0));
    if (character.Object().IsActive() && character.mpCharacterCollider)
        character.mpCharacterCollider->Teleport(place.position);
}

void MPCharactersStreamer::Place(
    MPCharacterIdentity &character, MPPlayerData &player, float progress, float smoothing) {
    const PlayerPositionInfo &from = player.currentPosition(), &to = player.nextPosition();
    SceneObject &object = character.Object();
    if (player.positionReached && player.lastPosDistance == 0) {
        Put(character, from.position, FromAngles(0, from.rotation, 0));
        if (character.mpCharacterCollider) character.mpCharacterCollider->Teleport(from.position);
        return;
    }
    // Progress above 1 runs past the place while the turn stops there: from 0 to 2 metres, 1.5
    // gives 3 metres.
    const Vec3 target = LerpUnclamped(from.position, to.position, progress);
    const Quat turned = Nlerp(FromAngles(0, from.rotation, 0), FromAngles(0, to.rotation, 0), Clamp01(progress));
    // With a step of 0.02 and a smoothing of 15 the share is 0.3, so a gap of 1 metre shrinks to
    // 0.7.
    const float share = Time::Step * smoothing;
    const int type = MPClient::Instance->serverInfo.playerMoveType;
    Body *body = character.characterInfo->collider ? character.characterInfo->collider->rigidBody.Get() : nullptr;
    const Vec3 place = object.Position() + (target - object.Position()) * share;
    const Quat rotation = NlerpUnclamped(object.Rotation(), turned, share);
    // A character without a body is moved by its pose even in body mode. With a move type other
    // than 0 and 1 the character is not moved here, though its solid body still follows.
    if (type == ByTransform || (type == ByBody && !body)) {
        Put(character, place, rotation);
    } else if (type == ByBody) {
        body->MoveTo(place);
        body->TurnTo(rotation);
    }
    if (character.mpCharacterCollider)
        character.mpCharacterCollider->Move(object.Position(), player.currentPosDistance);
}

void MPCharactersStreamer::Animate(MPCharacterIdentity &character, MPPlayerData &player) {
    CharacterInfo &info = *character.characterInfo;
    CharacterAnimations &body = *info.animations;
    const PlayerPositionInfo &next = player.nextPosition();
    if (info.ikController) info.ikController->SetAimAngle(player.currentPosition().aim);

    const int bits = next.movementType;
    const MovementState now = body.CurrentMovement();
    // Returns true when it has changed something, so the chain below makes at most one change in a
    // call.
    const auto change = [&](int bit, MovementState to) {
        if (!(bits & bit) || now == to) return false;
        body.ChangeMovement(to);
        return true;
    };
    // Idle waits until he is near the newest place, or he would slide the rest of the way
    // standing.
    const bool arrived = SquaredDistance(character.Position(), player.newestPosition().position) < idleSqrDistance;
    change(movement::Walks, MovementState::Walking) || change(movement::Jogs, MovementState::Jogging) ||
        change(movement::Runs, MovementState::Running) || (arrived && change(movement::Idle, MovementState::Idle));

    // He makes his gesture once he stands, and ends it when he walks on.
    const auto gesture = next.otherAnimation <= static_cast<int>(OtherAnimation::Ragdoll)
                             ? static_cast<OtherAnimation>(next.otherAnimation)
                             : OtherAnimation::None;
    // While he moves, None alone is due, so walking ends a gesture but starts none.
    const bool due =
        bits & movement::Idle ? body.CurrentMovement() == MovementState::Idle : gesture == OtherAnimation::None;
    if (due && body.CurrentOtherAnimation() != gesture) body.PlayOtherAnimation(gesture);

    const bool crouches = bits & movement::Crouches;
    if (crouches != info.IsCrouching()) body.SetAdditive(AdditiveFlag::Crouching, crouches);
    if (bits & (movement::Jogs | movement::Runs) && info.footsteps)
        info.footsteps->PlayFootsteps(static_cast<int>(body.CurrentMovement()), false);
}

}
