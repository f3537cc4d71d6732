#pragma once

#include "core/game.h"

namespace game {

class MPCharacterCollider;
class MPFloatingNickname;
class MPPlayerData;
class MPPlayerInfo;
struct PlayerPositionInfo;

/// On the character that shows another player.
class MPCharacterIdentity : public Component {
public:
    Ref<CharacterInfo> characterInfo;
    Ref<MPCharacterCollider> mpCharacterCollider; // lent while it is near
    std::uint8_t owner = 0;                       // the player's number
    Ref<MPFloatingNickname> floatingName;
    Ref<SceneObject> characterHead;
    int iconId = -1;                    // on the map
    bool outdated = false;              // he has other looks by now
    Ref<MPCharacterIdentity> successor; // who is being dressed in them

    Team team() const;
    void Initialize();
    void SetWeapon(int weapon);
    void DisableMPCharacterCollider();

private:
    void OnSetUp() override;
    void OnCreated() override;
    void OnEnabled() override;
    void OnVehicleChanged(VehicleInfo *vehicle, int seat);
};

/// The solid body of another player's character. As a ghost it lets the player through.
class MPCharacterCollider : public Component {
public:
    Ref<Body> rigidBody;
    Ref<CapsuleCollider> capsuleCollider;
    Ref<MPCharacterIdentity> used; // whom it follows
    float driftCheckTime = 0, rearmDistance = 0, ghostSince = 0;
    Vec3 lastVelocity = Zero;

    void Move(Vec3 target, float distance);
    void Teleport(Vec3 position);
    void Disable(bool ghost);
    void MakeKinematic(bool on);
    bool IsGhost() const;
    void OnPlayerEnterCharCollider();
    void OnPlayerExitCharCollider();

private:
    void OnSetUp() override;
    bool CheckDrift(Vec3 target);
    void CountDownRearm(float distance);
    void MatchCharacterCapsule();
};

/// Shows the characters of the other players who are near, and moves them along the places received.
class MPCharactersStreamer : public Component {
public:
    static inline Ref<MPCharactersStreamer> Instance;

    // Set with the scene
    std::vector<std::string> defaultRobberCharacters, defaultCopCharacters; // ready-made looks
    Template colliderTemplate;
    float streamDistance = 200; // metres; squared from the start on

    std::vector<Ref<MPCharacterIdentity>> spawnedCharacters;
    std::vector<Ref<MPCharacterCollider>> mpCharacterColliders;
    float lastSqrDistance = 0;
    int streamCursor = 0;
    float idleSqrDistance = 0.1f, positionStep = 0;
    int catchUpCount = 0;
    float reviveSqrRange = 9;
    int reviveTarget = 0; // the player for whom the prompt is offered
    float reviveTargetSqrDistance = 0;
    Vec3 revivePoint = Zero;
    float lastReviveTime = 0;

    void SyncCharactersWithPlayersList(bool createAll);
    void UpdateCharactersWithPlayerInfo();
    void DeleteCharacter(MPCharacterIdentity &character);
    void SyncCharacterWithVehicle(MPCharacterIdentity *character);
    void OnPlayerEnterCharCollider(SceneObject &object);
    void OnPlayerExitCharCollider(SceneObject &object);
    void DisableMpCharacterColliders();
    bool IsSeatedInVehicle(const CharacterInfo &character) const;
    CharacterInfo *CreateCharacter(const MPPlayerInfo &info, CharacterConfigType kind) const; // none: no such choice

    // Reviving others
    void ReviveLoadingComplete();
    void OnReviveStatusChanged(int playerNumber, float seconds);
    void ClearReviveInfo();
    int GetReviveId() const { return reviveTarget; }
    bool CanRevive() const;

private:
    void OnCreated() override;
    void OnStart() override;
    void OnStep() override;
    void OnLateFrame() override;
    MPCharacterIdentity *Dress(int playerNumber);
    void Renew(int index);
    void Replace(int index, MPCharacterIdentity &successor);
    void CreateNameTag(MPCharacterIdentity &character);
    void PlaceName(MPCharacterIdentity &character);
    MPCharacterCollider &GetFreeCollider();
    void StreamNext();
    void StreamShown(MPCharacterIdentity &character, int index, float distance);
    void StreamHidden(MPCharacterIdentity &character, int index, float distance);
    void CheckRevive(MPCharacterIdentity &character);
    void WithdrawRevive();

    // mp_characters_motion.cpp
    void MoveAll();
    void MoveOne(MPCharacterIdentity &character, MPPlayerData &player);
    void Hold(MPCharacterIdentity &character, const PlayerPositionInfo &place);
    void Snap(MPCharacterIdentity &character, MPPlayerData &player);
    void Place(MPCharacterIdentity &character, MPPlayerData &player, float progress, float smoothing);
    void Animate(MPCharacterIdentity &character, MPPlayerData &player);
};

}
