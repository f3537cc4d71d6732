/*
 * Gives the other players' characters a second, solid capsule that the player at this device bumps
 * into, taken from a pool and returned to it. The body is either solid and driven by velocity, or
 * a ghost: a larger kinematic trigger that blocks nobody. Teleport and Disable choose between the
 * two, Move follows the character and turns a ghost solid after some distance, and the enter and
 * exit events can do so sooner. `used` ties a body to its character and must be set before
 * Teleport, because the capsule's size is read through it. Weapons and getting in and out of
 * vehicles are handled here too.
 */
#include "engine/animation.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "multiplayer/mp_characters_streamer.h"
#include "player/character_animations.h"
#include "player/character_body.h"
#include "player/character_info.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "vehicles/vehicle_info.h"
#include "weapons/character_weapons.h"

#include <cmath>

namespace game {

namespace {

constexpr float GhostRadius = 0.5f, GhostHeight = 0.7f; // metres more than the character's own
constexpr float RearmAfter = 5;                         // metres that the character goes
// Seconds between two checks, and a squared distance: 10 is about 3.2 metres.
constexpr float DriftCheck = 5, MostDriftSquared = 10;

// With no player the distance is infinite, so the closeness tests fail and a body becomes solid.
float SquaredToPlayer(Vec3 place) {
    return PlayerPosition::Instance ? SquaredDistance(player::Place(), place) : INFINITY;
}

CapsuleCollider *OwnCapsule(const MPCharacterIdentity &character) {
    const CharacterCollider *own = character.characterInfo->collider.Get();
    return own ? own->capsuleCollider.Get() : nullptr;
}

}

// The character

Team MPCharacterIdentity::team() const { return characterInfo->team; }

void MPCharacterIdentity::OnSetUp() {
    characterInfo = Get<CharacterInfo>();
    if (const Animator *animator = Object().GetBelow<Animator>()) characterHead = animator->bones[bone::Head];
}

void MPCharacterIdentity::OnCreated() {
    characterInfo->OnCharacterVehicleChange.Add(this, &MPCharacterIdentity::OnVehicleChanged);
}

/// Only the player at this device bumps into the solid bodies. More of them may have come while this one was hidden.
void MPCharacterIdentity::OnEnabled() {
    CapsuleCollider *own = OwnCapsule(*this);
    if (!own || !MPCharactersStreamer::Instance) return;
    for (const Ref<MPCharacterCollider> &collider : MPCharactersStreamer::Instance->mpCharacterColliders)
        Physics::IgnorePair(*own, *collider->capsuleCollider, true);
}

void MPCharacterIdentity::Initialize() {
    if (characterInfo->collider) characterInfo->collider->Initialize();
    if (characterInfo->animations) characterInfo->animations->ClearRagdoll();
}

void MPCharacterIdentity::SetWeapon(int weapon) {
    CharacterWeapons *weapons = characterInfo->weapons.Get();
    if (!weapons || weapons->NeedWeaponChangePostpone(weapon)) return;
    if (weapon < 1)
        weapons->RemoveWeapon();
    else
        weapons->SetWeapon(weapon, false);
    characterInfo->animations->SetAdditive(AdditiveFlag::Aiming, weapon > 0);
}

void MPCharacterIdentity::DisableMPCharacterCollider() {
    if (!mpCharacterCollider) return;
    // A null `used` is what GetFreeCollider looks for, so both links are cut together.
    mpCharacterCollider->used = nullptr;
    mpCharacterCollider->Object().SetActive(false);
    mpCharacterCollider = nullptr;
}

void MPCharacterIdentity::OnVehicleChanged(VehicleInfo *vehicle, int seat) {
    // On leaving, `vehicle` is null and the car comes from characterInfo. A seat outside the car's
    // list ends the call before anything changes.
    VehicleInfo *place = vehicle ? vehicle : characterInfo->GetVehicle();
    if (seat < 0 || !place || seat >= static_cast<int>(place->vehicleCharacters.size())) return;
    VehicleCharacter *slot = place->vehicleCharacters[static_cast<std::size_t>(seat)].Get();
    CharacterAnimations &body = *characterInfo->animations;
    if (vehicle) {
        body.ChangeMovement(MovementState::Idle);
        body.SetAdditive(AdditiveFlag::Crouching, false);
        body.PlayOtherAnimation(OtherAnimation::None);
        DisableMPCharacterCollider();
        if (characterInfo->collider) {
            characterInfo->collider->ToggleCollider(true);
            characterInfo->collider->SetIgnoreCollisions(true); // a free body would stay behind
        }
        if (slot) slot->Mount(*characterInfo);
        Object().SetActive(true);
    } else {
        if (characterInfo->collider) {
            characterInfo->collider->SetIgnoreCollisions(false);
            characterInfo->collider->ToggleCollider(characterInfo->IsAlive());
        }
        if (slot) slot->Dismount();
        Object().SetActive(false); // shown again when he is near
    }
}

// Its solid body

void MPCharacterCollider::OnSetUp() {
    rigidBody = Get<Body>();
    capsuleCollider = Get<CapsuleCollider>();
}

bool MPCharacterCollider::IsGhost() const { return capsuleCollider->IsTrigger(); }

// Despite the name, false makes the body solid. Calling it with true again restarts both the 5
// metre countdown and the ghost's age. The capsule is matched last because its size depends on the
// trigger flag set above.
void MPCharacterCollider::Disable(bool ghost) {
    rigidBody->SetKinematic(ghost);
    rigidBody->SetGravity(!ghost);
    capsuleCollider->SetTrigger(ghost);
    rearmDistance = ghost ? RearmAfter : 0;
    ghostSince = ghost ? Time::Now() : 0;
    MatchCharacterCapsule();
}

void MPCharacterCollider::MatchCharacterCapsule() {
    const CapsuleCollider *own = used ? OwnCapsule(*used) : nullptr;
    if (!own) return;
    const float radius = own->Radius() + (IsGhost() ? GhostRadius : 0),
                height = own->Height() + (IsGhost() ? GhostHeight : 0);
    if (capsuleCollider->Radius() != radius) capsuleCollider->SetRadius(radius);
    if (capsuleCollider->Height() != height) capsuleCollider->SetHeight(height);
    if (!(capsuleCollider->Centre() == own->Centre())) capsuleCollider->SetCentre(own->Centre());
}

void MPCharacterCollider::Move(Vec3 target, float distance) {
    if (CheckDrift(target)) return;
    CountDownRearm(distance);
    MatchCharacterCapsule();
    if (IsGhost()) return rigidBody->MoveTo(target);
    MakeKinematic(false);
    // The velocity closes the gap in one step: 0.1 metres with a step of 0.02 seconds gives 5
    // metres a second.
    lastVelocity = (target - Position()) / Time::Step;
    rigidBody->SetVelocity(lastVelocity);
}

// True tells Move that Teleport has already placed the body in this step.
bool MPCharacterCollider::CheckDrift(Vec3 target) {
    driftCheckTime += Time::Step;
    if (driftCheckTime <= DriftCheck) return false;
    driftCheckTime = 0;
    if (SquaredDistance(Position(), target) <= MostDriftSquared) return false;
    Teleport(target);
    return true;
}

void MPCharacterCollider::CountDownRearm(float distance) {
    constexpr float CloseSquared = 16;
    if (rearmDistance <= 0) return;
    rearmDistance -= distance;
    // If the player is within 4 metres when the countdown ends, the body stays a ghost and starts
    // over at 5 metres.
    if (rearmDistance <= 0) Disable(SquaredToPlayer(Position()) < CloseSquared);
}

void MPCharacterCollider::Teleport(Vec3 position) {
    // The state is chosen before the move, so a solid body is not put down on a player within a
    // metre.
    Disable(SquaredToPlayer(position) <= 1);
    Object().SetPosition(position);
}

// Unlike Disable it leaves the trigger flag alone, so a solid body can be halted and still block.
void MPCharacterCollider::MakeKinematic(bool on) {
    if (rigidBody->IsKinematic() == on) return;
    rigidBody->SetKinematic(on);
    rigidBody->SetGravity(!on);
}

void MPCharacterCollider::OnPlayerEnterCharCollider() {
    constexpr float GhostFor = 3;
    if (IsGhost() && Time::Now() - ghostSince > GhostFor && SquaredToPlayer(Position()) > 1) Disable(false);
}

void MPCharacterCollider::OnPlayerExitCharCollider() {
    if (used) Disable(false);
}

// The pool

MPCharacterCollider &MPCharactersStreamer::GetFreeCollider() {
    // The body is handed out unclaimed: the caller has to set `used` before asking again, or it
    // gets the same one.
    for (const Ref<MPCharacterCollider> &collider : mpCharacterColliders)
        if (!collider->used) return *collider;
    MPCharacterCollider &collider = *colliderTemplate.Copy(&Object()).Get<MPCharacterCollider>();
    // A new body must not push the characters already there; OnEnabled does the same for
    // characters shown later.
    for (const Ref<MPCharacterIdentity> &character : spawnedCharacters)
        if (CapsuleCollider *own = OwnCapsule(*character)) Physics::IgnorePair(*own, *collider.capsuleCollider, true);
    mpCharacterColliders.emplace_back(collider);
    return collider;
}

static MPCharacterCollider *On(SceneObject &object) { return object.Get<MPCharacterCollider>(); }

void MPCharactersStreamer::OnPlayerEnterCharCollider(SceneObject &object) {
    if (MPCharacterCollider *collider = On(object)) collider->OnPlayerEnterCharCollider();
}

void MPCharactersStreamer::OnPlayerExitCharCollider(SceneObject &object) {
    if (MPCharacterCollider *collider = On(object)) collider->OnPlayerExitCharCollider();
}

void MPCharactersStreamer::DisableMpCharacterColliders() {
    // They become ghosts but stay with their characters, and can turn solid again by distance or
    // by the events.
    for (const Ref<MPCharacterCollider> &collider : mpCharacterColliders)
        if (collider->used) collider->Disable(true);
}

}
