#pragma once

#include "core/game.h"

namespace game {

class CharacterAnimations;
class CharacterBoneHierarchy;
class CharacterCollider;
class CharacterFootsteps;
class CharacterHealth;
class CharacterWeapons;
class GeneratedCharacterAssets;
class IKController;
class InteriorConfig;
class VehicleInfo;

/// The root of every live character: the player, other players, computer characters. Any of its parts may be absent.
class CharacterInfo : public Component {
public:
    int CharacterID() const { return characterId; } // of this life

    SkeletonType skeletonType = SkeletonType::Male;
    std::string dataString; // appearance codes, joined by ","
    CharacterConfigType configType = CharacterConfigType::Player;
    Team team = Team::Robbers;
    std::shared_ptr<GeneratedCharacterAssets> generatedData;
    std::shared_ptr<Mesh> handsMesh; // for the first-person hands
    bool isVisible = false;          // to any camera
    std::vector<Ref<SkinnedRenderer>> renderers;

    // Parts; each registers itself when the character is set up
    Ref<CharacterBoneHierarchy> boneHierarchy;
    Ref<CharacterCollider> collider;
    Ref<CharacterHealth> health;
    Ref<CharacterAnimations> animations;
    Ref<CharacterWeapons> weapons;
    Ref<CharacterFootsteps> footsteps;
    Ref<IKController> ikController;

    Event<> OnCharacterInitialize, OnCharacterGenerated, OnCharacterStreamIn, OnCharacterStreamOut;
    Event<SceneObject *, int, bool> OnShotInfo;         // shooter, shooter's id, hit
    Event<VehicleInfo *, int> OnCharacterVehicleChange; // vehicle or none, seat

    int interiorId = -1; // -1 outside
    Ref<VehicleInfo> vehicle;
    int vehicleSeat = -1;

    // Life
    void Initialize();
    void DeleteCharacter();
    void CharacterStreamedIn();
    void CharacterStreamedOut();
    bool GenerationComplete() const { return generationComplete; }
    void SetGenerationComplete(bool complete);
    void TriggerDeath();
    void TriggerDeath(Vec3 force);
    void TriggerRevive();
    void ShowShotInfo(SceneObject *shooter, int shooterId, bool hit);
    bool IsAlive() const;
    bool IsCrouching() const;
    bool IsAiming() const;
    bool IsTasered() const;
    bool SameTeam() const;

    // Where it is
    void SetInterior(InteriorConfig *config);
    InteriorConfig *GetInterior() const;
    bool InInterior() const { return interiorId != -1; }
    int GetInteriorId() const { return interiorId; }
    void SetInVehicle(VehicleInfo *to, int seat);
    void SetVehicleSeat(int seat) { vehicleSeat = seat; }
    void RemoveVehicle();
    bool InVehicle() const { return static_cast<bool>(vehicle); }
    VehicleInfo *GetVehicle() const;
    int GetVehicleSeat() const { return vehicleSeat; }
    SceneObject *GetVehicleSeatTransform() const;

private:
    void OnSetUp() override;

    int characterId = 0;
    bool generationComplete = false;
};

}
