/*
 * Moves grenades from the throw to the explosion, for the player's own ones and for copies of
 * those thrown by others. An own grenade is a physical body with an impulse, and its fuse runs in
 * OnStep. A copy is kinematic and follows the states received over the network, which are kept
 * newest first in snapshots and played back with smoothing. Both kinds come from a pool, so a
 * throw resets what the last use left behind, and at the end the object is just switched off and
 * its snapshots are cleared.
 */
#include "weapons/grenade.h"

#include "core/game_controller.h"
#include "core/tags.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "multiplayer/mp_client.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "world/pool_manager.h"

namespace game {

namespace {

constexpr float ThrowImpulse = 40, LauncherFuse = 3, HandFuse = 4;
constexpr float FarthestSquared = 200 * 200;
constexpr std::size_t Snapshots = 5;
constexpr float StampRange = 655.36f,
                LateWithin = 0.05f; // stamps wrap; a message may be late by this share of the range

}

int Grenade::GetNewGrenadeId() {
    // Runs from 1 to 99 and then starts at 1 again. 0 stays free, because GetMultiplayerGrenadeId
    // returns it for a grenade without snapshots.
    currentGrenadeId = currentGrenadeId >= 99 ? 1 : currentGrenadeId + 1;
    return currentGrenadeId;
}

void Grenade::Place(Vec3 position) {
    Object().SetPosition(position);
    // The body may sit on another object than this component, and then both have to be moved.
    if (&rigidBody->Object() != &Object()) rigidBody->Object().SetPosition(position);
}

void Grenade::LocalThrow(Vec3 position, Vec3 eulerAngles, Vec3 direction, float force) {
    Object().SetAngles(eulerAngles);
    LocalThrow(position, direction, force);
}

void Grenade::LocalThrow(Vec3 position, Vec3 direction, float force) {
    remote = false;
    // Set ahead of the present: OnStep waits until more than one second has passed since this
    // time, so the first range check comes about six seconds after the throw.
    lastRangeCheck = Time::Now() + 5;
    // Keeps the grenade from bouncing off the one who throws it.
    if (PlayerController::Instance->characterController)
        Physics::IgnorePair(*bodyCollider, *PlayerController::Instance->characterController, true);
    if (collisionTrigger) collisionTrigger->SetEnabled(false);
    rigidBody->SetKinematic(false);
    rigidBody->SetGravity(true);
    rigidBody->smooth = false;
    Place(position);
    Object().SetActive(true);
    // A body from the pool may still carry the speed of its last flight.
    rigidBody->SetVelocity(Zero);
    rigidBody->SetAngularVelocity(Zero);
    rigidBody->AddImpulse(direction * force * ThrowImpulse);
    fuse = grenadeType == GrenadeType::ImpactGrenade ? LauncherFuse
           : Online()                                ? 0
                                                     : HandFuse; // online the server decides
}

void Grenade::OnStep() {
    // At 0 no fuse runs, so the subtraction is reached just while one is burning.
    if (fuse > 0 && (fuse -= Time::Step) <= 0) {
        fuse = 0;
        Explode();
        return;
    }
    if (remote && playbackIndex >= 1) PlayBack();
    if (Time::Now() - lastRangeCheck <= 1) return;
    lastRangeCheck = Time::Now();
    // Compares squares, which saves the root: 200 metres are 40000. A grenade beyond that vanishes
    // without an explosion.
    if (SquaredDistance(player::Place(), Position()) <= FarthestSquared) return;
    Object().SetActive(false);
    Release();
}

/// Follows the states that its owner has sent.
void Grenade::PlayBack() {
    if (playbackIndex >= static_cast<int>(snapshots.size())) return;
    // With 0.2 a step, the way from one snapshot to the next takes about five steps. Index 3 leads
    // from snapshot 3 to snapshot 2; at index 0 the newest is reached and OnStep stops calling.
    playbackProgress += 0.2f;
    const ObjectPositionInfo &from = snapshots[static_cast<std::size_t>(playbackIndex)],
                             &to = snapshots[static_cast<std::size_t>(playbackIndex) - 1];
    // Moves just a part of the way to the wanted place in each step, which softens jumps between
    // states.
    smoothedPosition = Lerp(rigidBody->Position(), Lerp(from.position, to.position, playbackProgress), 3 * Time::Step);
    smoothedRotation = Slerp(rigidBody->Rotation(),
        Slerp(FromAngles(from.rotation), FromAngles(to.rotation), playbackProgress), 3 * Time::Step);
    rigidBody->MoveTo(smoothedPosition);
    rigidBody->TurnTo(smoothedRotation);
    if (playbackProgress < 1) return;
    --playbackIndex;
    playbackProgress = 0;
}

// Online

void Grenade::SetMultiplayerId(int grenadeNumber, int playerNumber) {
    snapshots.resize(Snapshots);
    // The ids live in the newest snapshot, so they last until Release clears the list.
    snapshots.front().objectId = grenadeNumber;
    snapshots.front().ownerId = playerNumber;
}

int Grenade::GetMultiplayerGrenadeId() const { return snapshots.empty() ? 0 : snapshots.front().objectId; }
int Grenade::GetMultiplayerPlayerId() const { return snapshots.empty() ? 0 : snapshots.front().ownerId; }

void Grenade::MultiplayerThrow(Vec3 position, Vec3 eulerAngles) {
    remote = true;
    lastRangeCheck = Time::Now() + 5;
    // A kinematic copy gets its impact sound from OnTriggerEnter, which needs this trigger.
    if (collisionTrigger) collisionTrigger->SetEnabled(true);
    rigidBody->SetKinematic(true);
    rigidBody->SetGravity(false);
    rigidBody->smooth = true;
    Object().SetAngles(eulerAngles);
    Place(position);
    snapshots.resize(Snapshots);
    // Goes into the second place; the first is left for the newest state, which the caller sets
    // next.
    snapshots[1].position = position;
    snapshots[1].rotation = eulerAngles;
    Object().SetActive(true);
}

void Grenade::UpdateMultiplayerPosition(Vec3 position, Vec3 eulerAngles, float time) {
    snapshots.resize(Snapshots);
    snapshots.front().position = position;
    snapshots.front().rotation = eulerAngles;
    snapshots.front().timestamp = time;
    // Index 0 means that nothing is played back until a further snapshot comes in.
    playbackIndex = 0;
    playbackProgress = 0;
}

void Grenade::UpdateMultiplayerPosition(const ObjectPositionInfo &snapshot) {
    snapshots.resize(Snapshots);
    // Stamps wrap around: what lies a little behind the newest one is late or repeated.
    const float ahead = Repeat(snapshot.timestamp - snapshots.front().timestamp, StampRange);
    // With 10 as the newest stamp, 9 gives 654.36, above the limit of about 622.59, and is
    // dropped. With 655 as the newest, 0.36 gives 0.72 and is accepted across the wrap. A stamp of
    // 0 in front accepts anything.
    if (snapshots.front().timestamp != 0 && (ahead == 0 || ahead > StampRange * (1 - LateWithin))) return;
    const ObjectPositionInfo newest = snapshots.front();
    std::move_backward(snapshots.begin(), snapshots.end() - 1, snapshots.end());
    snapshots.front() = snapshot;
    // The ids set by SetMultiplayerId are carried over to the new front entry.
    snapshots.front().objectId = newest.objectId;
    snapshots.front().ownerId = newest.ownerId;
    // The states have moved down by one, so the index moves along and playback stays between the
    // same two. From 4 it would become 5, whose state has just fallen off the end; then playback
    // starts anew from the oldest one left.
    if (++playbackIndex >= static_cast<int>(Snapshots)) {
        playbackIndex = static_cast<int>(Snapshots) - 1;
        playbackProgress = 0;
    }
}

// The end

void Grenade::Explode() { Explode(Position()); }

void Grenade::Explode(Vec3 point) {
    fuse = 0;
    PoolManager &pool = *PoolManager::Instance;
    if (grenadeType == GrenadeType::StunGrenade)
        pool.CreateStunGrenadeExplosion(point);
    else
        pool.CreateGrenadeExplosion(point, grenadeType == GrenadeType::ImpactGrenade ? 4 : 6);
    if (Online() && grenadeType == GrenadeType::ImpactGrenade) {
        // CastShot explodes a grenade straight from the pool when the wall is near. It has never
        // been thrown, so it is brought to the point before the message goes out.
        if (!Object().IsActive()) Object().SetPosition(point);
        MPClient::Instance->SendGrenadeConfirmation(this, 0, -1);
    }
    Object().SetActive(false);
    Release();
}

void Grenade::Release() {
    if (!Online()) return;
    lastRangeCheck = Time::Now();
    // Must come before the snapshots are cleared, since they hold the grenade's id.
    if (!remote && grenadeType != GrenadeType::ImpactGrenade) MPClient::Instance->StopSyncingGrenade(*this);
    snapshots.clear();
}

void Grenade::OnContactBegin(const Contact &contact) {
    if (contact.Other().Tag() == tag::Player) return;
    if (grenadeType == GrenadeType::ImpactGrenade)
        Explode();
    else if (audioSource && collisionSound)
        audioSource->PlayOnce(collisionSound);
}

void Grenade::OnTriggerEnter(Collider &) {
    if (remote && audioSource && collisionSound) audioSource->PlayOnce(collisionSound);
}

void GrenadeExplosion::Explode() {
    Object().SetActive(true);
    if (particles) particles->Play();
    if (audio) audio->Play();
    // An earlier timer would otherwise hide the new explosion too soon.
    hideRoutine.Stop();
    Start(hideRoutine, HideLater());
}

Routine GrenadeExplosion::HideLater() {
    co_await Seconds(3);
    Object().SetActive(false);
}

}
