/*
 * Declares a component that keeps templates for effects, projectiles, ragdolls and handcuffs next
 * to lists of typed references to such things. Callers ask it for one through the GetFree calls,
 * or have it place a sound or an explosion at a position. The three sorts of grenade have lists of
 * their own, as have the two sorts of explosion. Instance is shared by the whole program.
 */
#pragma once

#include "core/game.h"

namespace game {

class CharacterAnimObj;
class CharacterHandcuffsV2;
class CharacterInfo;
class DestructiblePropFx;
class Grenade;
class GrenadeExplosion;
class Ragdoll;
class SFXAutoplay;
class TaserWire;
enum class AnimObjType : int;
enum class DestructiblePropType : int;

/// Lends things that come and go often.
class PoolManager : public Component {
public:
    static inline Ref<PoolManager> Instance;

    // Set with the scene
    Template carCrashSound, taserWireProjectile, grenade, stunGrenade, gunGrenade, grenadeExplosion,
        stunGrenadeExplosion, ragdoll, maleHandcuffs, femaleHandcuffs;
    // Looked up by type and skeleton together, so one type can have a different template for each
    // skeleton.
    struct AnimObjTemplate {
        AnimObjType type;
        SkeletonType skeleton;
        Template object;
    };
    std::vector<AnimObjTemplate> characterAnimObjTemplates;
    struct PropFxTemplate {
        DestructiblePropType type;
        Template effect;
    };
    std::vector<PropFxTemplate> destructiblePropsFxTemplates;

    std::vector<Ref<SFXAutoplay>> carCrashSounds;
    std::vector<Ref<TaserWire>> taserWires;
    std::vector<Ref<Grenade>> grenades, stunGrenades, gunGrenades;
    std::vector<Ref<GrenadeExplosion>> grenadeExplosions, stunGrenadeExplosions;
    std::vector<Ref<Ragdoll>> ragdolls;
    std::vector<Ref<CharacterHandcuffsV2>> handcuffs;
    std::vector<Ref<CharacterAnimObj>> characterAnimObjs;
    std::vector<Ref<DestructiblePropFx>> destructiblePropsFx;
    int nextCarCrashSound = 0;
    float lastCarCrashTime = 0;

    void PlayCarCrashSound(Vec3 position, float volume);
    TaserWire &GetFreeTaserWire();
    Grenade &GetFreeGrenade();
    Grenade &GetFreeStunGrenade();
    Grenade &GetFreeGunGrenade();
    // A pointer, unlike the GetFree calls for grenades: the answer can be null and has to be
    // checked.
    Grenade *GetGrenadeById(int grenadeNumber, int playerNumber);
    Grenade *GetStunGrenadeById(int grenadeNumber, int playerNumber);
    void CreateGrenadeExplosion(Vec3 position, float radius);
    void CreateStunGrenadeExplosion(Vec3 position);
    Ragdoll &GetFreeRagdoll(CharacterInfo &character);
    CharacterHandcuffsV2 &GetFreeHandcuffs(SkeletonType skeleton);
    CharacterAnimObj *GetFreeCharacterAnimObj(AnimObjType type, SkeletonType skeleton);
    void DisposeCharacterAnimObj(CharacterAnimObj &object);
    // Can be null as well, where the explosions and ragdolls come as references.
    DestructiblePropFx *GetFreeDestructiblePropFx(DestructiblePropType type);
    GrenadeExplosion &GetFreeGrenadeExplosion();
    GrenadeExplosion &GetFreeStunGrenadeExplosion();

private:
    void OnCreated() override;
    void OnStart() override;
};

}
