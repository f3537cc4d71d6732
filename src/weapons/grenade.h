/*
 * Declares the grenade, which serves both as the player's own and as a copy of somebody else's,
 * and the effect shown when one goes off. LocalThrow starts the first kind and MultiplayerThrow
 * the second, and remote tells them apart afterwards. A copy then lives on
 * UpdateMultiplayerPosition, and Explode ends either kind.
 */
#pragma once

#include "core/game.h"
#include "multiplayer/position_records.h"

#include <array>

namespace game {

enum class GrenadeType : int { Grenade, StunGrenade, ImpactGrenade };

class Grenade : public Component {
public:
    GrenadeType grenadeType = GrenadeType::Grenade;
    Ref<Collider> bodyCollider;
    Ref<Body> rigidBody;
    Ref<Collider> collisionTrigger; // of copies of other players' grenades
    Ref<SoundSource> audioSource;
    ClipPtr collisionSound;
    float fuse = 0; // seconds; 0: none runs
    bool remote = false;
    std::vector<ObjectPositionInfo> snapshots; // online, five; the first is the newest
    Vec3 smoothedPosition = Zero;
    Quat smoothedRotation = NoRotation;
    // The snapshot from which playback is moving to the next newer one; 0 means that it has
    // arrived.
    int playbackIndex = 0;
    // The share of that way already covered, from 0 to 1.
    float playbackProgress = 0;
    static inline int currentGrenadeId = 0;
    float lastRangeCheck = 0;

    static int GetNewGrenadeId(); // 1 to 99
    void LocalThrow(Vec3 position, Vec3 eulerAngles, Vec3 direction, float force);
    void LocalThrow(Vec3 position, Vec3 direction, float force);
    void SetMultiplayerId(int grenadeNumber, int playerNumber);
    int GetMultiplayerGrenadeId() const;
    int GetMultiplayerPlayerId() const;
    void MultiplayerThrow(Vec3 position, Vec3 eulerAngles);
    void UpdateMultiplayerPosition(Vec3 position, Vec3 eulerAngles, float time);
    void UpdateMultiplayerPosition(const ObjectPositionInfo &snapshot);
    void Explode();
    void Explode(Vec3 point);

private:
    void OnStep() override;
    void OnContactBegin(const Contact &contact) override;
    void OnTriggerEnter(Collider &other) override;
    void PlayBack();
    void Release();
    void Place(Vec3 position);
};

// Shows itself with particles and sound, and hides again after three seconds. A new call in the
// meantime starts that time over.
class GrenadeExplosion : public Component {
public:
    Ref<Particles> particles;
    Ref<SoundSource> audio;

    void Explode();

private:
    Routine HideLater();
    RoutineHandle hideRoutine;
};

}
