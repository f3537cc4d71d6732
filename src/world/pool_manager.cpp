/*
 * Keeps copies of short-lived things ready, such as grenades, explosions, ragdolls and handcuffs,
 * and lends them out to save making new ones. OnStart fills pools from templates; a getter looks
 * for a free copy and makes another from the template when there is none. The pools keep no record
 * of loans: a copy counts as free by its own state, be it inactive, with its line switched off,
 * available, or a child of this object. The explosion methods also deal damage in the offline
 * game.
 */
#include "world/pool_manager.h"

#include "characters/singleplayer.h"
#include "core/game_controller.h"
#include "core/world_numbers.h"
#include "engine/graphics.h"
#include "engine/time.h"
#include "player/character_animations.h"
#include "player/character_handcuffs.h"
#include "player/game_manager.h"
#include "player/ragdoll.h"
#include "weapons/grenade.h"
#include "weapons/shooting_controller.h"
#include "weapons/taser_wire.h"
#include "world/small_components.h"

namespace game {

namespace {

constexpr int CrashSounds = 5, FewItems = 3, Ragdolls = 10;
constexpr float CrashPause = 0.15f; // seconds
constexpr float StunRadius = 30;    // metres

// Returns the component and not its slot, so the reference holds when the pool's vector grows.
template <class T> T &Grow(std::vector<Ref<T>> &pool, const Template &from, Scene &scene, Vec3 position = Zero) {
    T &added = from.Copy(nullptr, position, NoRotation, &scene).Need<T>();
    pool.emplace_back(added);
    return added;
}

// Free means inactive, and nothing is reserved: until the taker switches the copy on, the next
// call can give the same one. When all are in use the pool grows past its first size.
template <class T> T &Free(std::vector<Ref<T>> &pool, const Template &from, Scene &scene) {
    for (const Ref<T> &one : pool)
        if (one && !one->IsActiveAndEnabled()) return *one;
    return Grow(pool, from, scene);
}

Grenade *ById(const std::vector<Ref<Grenade>> &pool, int grenadeNumber, int playerNumber) {
    // Both numbers must match, so the same grenade number from two players stays apart.
    for (const Ref<Grenade> &one : pool)
        if (one && one->GetMultiplayerGrenadeId() == grenadeNumber && one->GetMultiplayerPlayerId() == playerNumber)
            return one.Get();
    return nullptr;
}

Singleplayer *SingleGame() { return Online() ? nullptr : Singleplayer::Instance.Get(); }

}

void PoolManager::OnCreated() { Instance = *this; }

void PoolManager::OnStart() {
    Scene &scene = Object().Scene();
    const auto fill = [&scene](auto &pool, const Template &from, int count, Vec3 position = Zero) {
        for (int i = 0; from && i < count; ++i)
            Grow(pool, from, scene, position);
    };
    fill(carCrashSounds, carCrashSound, CrashSounds);
    fill(taserWires, taserWireProjectile, FewItems);
    fill(grenades, grenade, FewItems);
    fill(stunGrenades, stunGrenade, FewItems);
    fill(gunGrenades, gunGrenade, FewItems);
    fill(grenadeExplosions, grenadeExplosion, FewItems);
    fill(stunGrenadeExplosions, stunGrenadeExplosion, FewItems);
    fill(ragdolls, ragdoll, Ragdolls, parked::Things);
    for (const AnimObjTemplate &one : characterAnimObjTemplates)
        characterAnimObjs.emplace_back(one.object.Copy(&Object()).Need<CharacterAnimObj>());
    for (const PropFxTemplate &one : destructiblePropsFxTemplates) {
        auto &effect = Grow(destructiblePropsFx, one.effect, scene);
        // Grow leaves the copy as the template has it, and an active one would not count as free.
        effect.Object().SetActive(false);
    }
}

// One pause covers the whole pool: a crash within 0.15 seconds of the last played one is dropped
// and does not prolong the pause. The sounds take turns, 0 to 4 and back to 0, so with five of
// them the same one starts again after 0.75 seconds at the earliest.
void PoolManager::PlayCarCrashSound(Vec3 position, float volume) {
    if (Time::Now() - lastCarCrashTime < CrashPause || carCrashSounds.empty()) return;
    lastCarCrashTime = Time::Now();
    SFXAutoplay &sound = *carCrashSounds[static_cast<std::size_t>(nextCarCrashSound)];
    sound.Object().SetPosition(position);
    sound.PlaySFX(volume);
    nextCarCrashSound = (nextCarCrashSound + 1) % static_cast<int>(carCrashSounds.size());
}

TaserWire &PoolManager::GetFreeTaserWire() {
    // A wire is free when its line is off, whether or not its object is active.
    for (const Ref<TaserWire> &one : taserWires)
        if (one && one->lineRenderer && !one->lineRenderer->IsEnabled()) return *one;
    return Grow(taserWires, taserWireProjectile, Object().Scene());
}

Grenade &PoolManager::GetFreeGrenade() { return Free(grenades, grenade, Object().Scene()); }
Grenade &PoolManager::GetFreeStunGrenade() { return Free(stunGrenades, stunGrenade, Object().Scene()); }
Grenade &PoolManager::GetFreeGunGrenade() { return Free(gunGrenades, gunGrenade, Object().Scene()); }
GrenadeExplosion &PoolManager::GetFreeGrenadeExplosion() {
    return Free(grenadeExplosions, grenadeExplosion, Object().Scene());
}
GrenadeExplosion &PoolManager::GetFreeStunGrenadeExplosion() {
    return Free(stunGrenadeExplosions, stunGrenadeExplosion, Object().Scene());
}

Grenade *PoolManager::GetGrenadeById(int grenadeNumber, int playerNumber) {
    return ById(grenades, grenadeNumber, playerNumber);
}
Grenade *PoolManager::GetStunGrenadeById(int grenadeNumber, int playerNumber) {
    return ById(stunGrenades, grenadeNumber, playerNumber);
}

void PoolManager::CreateGrenadeExplosion(Vec3 position, float radius) {
    GrenadeExplosion &explosion = GetFreeGrenadeExplosion();
    explosion.Object().SetPosition(position);
    explosion.Explode();
    Singleplayer *single = SingleGame();
    // Online there is no single game here, so the explosion is shown and no damage is dealt by
    // this method.
    if (!single) return;
    single->ApplyGrenadeExplosionDamage(GameManager::Instance->GetExplosionHits(position, radius));
    TargetHitInfo blast;
    blast.transform = explosion.Object();
    blast.point = position;
    single->OnPlayerShoot({blast}, false);
}

void PoolManager::CreateStunGrenadeExplosion(Vec3 position) {
    GrenadeExplosion &explosion = GetFreeStunGrenadeExplosion();
    explosion.Object().SetPosition(position);
    explosion.Explode();
    Singleplayer *single = SingleGame();
    if (single)
        single->ApplyStunGrenadeExplosionDamage(
            position, GameManager::Instance->GetExplosionHits(position, StunRadius));
}

Ragdoll &PoolManager::GetFreeRagdoll(CharacterInfo &character) {
    Ragdoll *found = nullptr;
    for (const Ref<Ragdoll> &one : ragdolls) {
        if (!one || !one->IsAvailable()) continue;
        found = one.Get();
        break;
    }
    // An extra ragdoll starts at parked::Things like those from OnStart, and SetCharacter runs
    // before the caller gets it.
    if (!found) found = &Grow(ragdolls, ragdoll, Object().Scene(), parked::Things);
    found->SetCharacter(character);
    return *found;
}

CharacterHandcuffsV2 &PoolManager::GetFreeHandcuffs(SkeletonType skeleton) {
    // A child of the pool is free, so the taker must hang it elsewhere, and giving it back means
    // hanging it here again.
    for (const Ref<CharacterHandcuffsV2> &one : handcuffs)
        if (one && one->configType == skeleton && one->Object().Parent() == &Object()) return *one;
    const Template &from = skeleton == SkeletonType::Male ? maleHandcuffs : femaleHandcuffs;
    handcuffs.emplace_back(from.Copy(&Object()).Need<CharacterHandcuffsV2>());
    return *handcuffs.back();
}

CharacterAnimObj *PoolManager::GetFreeCharacterAnimObj(AnimObjType type, SkeletonType skeleton) {
    for (const Ref<CharacterAnimObj> &one : characterAnimObjs)
        if (one && one->objType == type && one->configType == skeleton && one->Object().Parent() == &Object())
            return one.Get();
    for (const AnimObjTemplate &one : characterAnimObjTemplates) {
        if (one.type != type || one.skeleton != skeleton) continue;
        characterAnimObjs.emplace_back(one.object.Copy(&Object()).Need<CharacterAnimObj>());
        return characterAnimObjs.back().Get();
    }
    return nullptr;
}

void PoolManager::DisposeCharacterAnimObj(CharacterAnimObj &object) {
    // The parent is what frees the object for the next search. It comes back inactive, and
    // GetFreeCharacterAnimObj does not switch it on.
    object.Object().SetParent(&Object(), false);
    object.Object().SetActive(false);
}

DestructiblePropFx *PoolManager::GetFreeDestructiblePropFx(DestructiblePropType type) {
    for (const Ref<DestructiblePropFx> &one : destructiblePropsFx)
        if (one && one->type == type && !one->IsActiveAndEnabled()) return one.Get();
    for (const PropFxTemplate &one : destructiblePropsFxTemplates) {
        if (one.type != type) continue;
        DestructiblePropFx &added = Grow(destructiblePropsFx, one.effect, Object().Scene());
        // A new effect is handed out inactive like one from the pool, so the caller need not tell
        // them apart. A type without a template gives null, which LightHitDestroy takes as no
        // pieces.
        added.Object().SetActive(false);
        return &added;
    }
    return nullptr;
}

}
