#pragma once

#include "core/game.h"

namespace engine {
class NavAgent;
}

namespace game {

class CharacterHealth;
class GrimReaperUpdateMsg;
class HalloweenBlackMyst;

/// The apparition in the Halloween mansion. Playing alone he hunts the player and the crew; online the server says what
/// he does.
class GrimReaperController : public Component {
public:
    static inline Ref<GrimReaperController> Instance;

    // Set with the scene
    Ref<Collider> collider;
    Ref<Body> rigidBody;
    Ref<NavAgent> navAgent;
    Ref<SceneObject> spawnsRoot;
    std::vector<Ref<SkinnedRenderer>> renderers;
    std::vector<Ref<MeshRenderer>> belongings; // what he carries
    Ref<Animator> animator;
    Ref<HalloweenBlackMyst> blackMyst;
    Ref<SoundSource> sfxAudio, breathAudio;
    std::vector<ClipPtr> scream1Clip, scream2Clip; // takes
    ClipPtr swingClip, hitClip;

    Ref<CharacterInfo> characterInfo; // playing alone only
    Ref<CharacterHealth> characterHealth;
    std::shared_ptr<GrimReaperUpdateMsg> updateMsg; // the last one received
    float hitPoints = 100;
    bool appeared = false;
    float appearTimer = 5; // seconds
    Ref<SceneObject> victim;

    void GetHit(float damage, bool updateHealth);
    void OnStateUpdateReceived();
    void OnMultiplayerGiveDamage();
    void CandyFoundPause();

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;
    void OnStep() override;
    void JoinGame();
    void HandleDamage(CharacterInfo *attacker);
    void HandleDeath();
    void SetAppeared(bool shown);
    void CountAmongEnemies(bool on);

    void UpdateAppearTimer();
    void CheckDefeated();
    void UpdateBreath();

    // Whom he hunts
    void ChooseVictim();
    CharacterInfo *VictimCharacter(SceneObject *one) const;
    bool IsValidVictim(SceneObject *one) const;
    Vec3 VictimPoint() const;
    bool InReach(float squaredDistance) const;

    // Moving and striking
    void ChaseVictim();
    void RenewDestination();
    void FollowNetworkState();
    void TryAttack();
    void StartAttack(int type);
    void PlayReceivedAttack(int type);
    void TurnWhileAttacking();
    void PlayAttackSounds(int type);
    Routine SwingSoundRoutine(float delay);
    Routine DamageRoutine(float delay);

    float lastVictimSearchTime = 0, lastAttackTime = 0, lastDestinationTime = 0; // 0: not yet
    float attackTurnTime = 0, breathVolume = 0;
    bool directChase = false; // the victim stands off the mesh
    Vec3 networkPosition = Zero;
    float networkYaw = 0;
    int pendingAttack = 0, lastSequence = 0;
};

}
