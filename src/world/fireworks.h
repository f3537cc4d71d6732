#pragma once

#include "core/game.h"

namespace game {

class FloatingFireworksShopArea;

/// One firework of a show: rockets that start, fly and burst.
class FireworksParticleSystem : public Component {
public:
    Ref<Particles> particleSystem;
    float startDelayTime = 0;    // seconds after the show's start
    float totalDurationTime = 0; // seconds after which it may end
    float startTime = 0;         // game time
    std::vector<ClipPtr> audioShot, audioExplosion;
    float shootDisposeTimer = 2.5f, explosionDisposeTimer = 1.5f; // seconds that a sound takes
    float shootMinVolume = 0.05f, shootMaxVolume = 0.1f, shootPitchMin = 0.75f, shootPitchMax = 1.25f;
    float explosionMinVolume = 0.3f, explosionMaxVolume = 0.7f, explosionPitchMin = 0.75f, explosionPitchMax = 1.25f;

    void StartFirework();
    float PlayTime() const;

private:
    void OnSetUp() override;
};

/// A show: fireworks that start one after the other. It runs while this is enabled.
class FireworksGroup : public Component {
public:
    int id = 0;                                          // also on the server
    std::vector<Ref<FireworksParticleSystem>> fireworks; // by their delays
    Ref<FloatingFireworksShopArea> floatingShopArea;
    Template shootSoundTemplate, explosionSoundTemplate;
    std::vector<Ref<SoundSource>> shootSources, explosionSources; // free while switched off
    float startTime = 0;                                          // game time
    float shownUntil = -1; // seconds of the show that have been seen to
    int lastDueIndex = -1;                                        // -1: none is due yet

    void StartFireworks(float start);
    void StopFireworks() { SetEnabled(false); }
    bool Started() const { return IsEnabled(); }

private:
    void OnCreated() override;
    void OnLateFrame() override;
    void ResetFireworks();
    void PlaySounds(const FireworksParticleSystem &firework);
    void PlayShootSound(const FireworksParticleSystem &firework);
    void PlayExplosionSound(const FireworksParticleSystem &firework, Vec3 position);
    Ref<SoundSource> FreeSource(std::vector<Ref<SoundSource>> &pool, const Template &source, Vec3 position);
    void Play(SoundSource &source, const std::vector<ClipPtr> &clips, Vec2 volume, Vec2 pitch, float ends);
    Routine DisableSourceAfter(Ref<SoundSource> source, float seconds);
    float lastFrame = 0; // seconds
};

/// The shows of the city by their numbers.
class FireworksGroups : public Component {
public:
    static inline Ref<FireworksGroups> Instance;

    std::vector<Ref<FireworksGroup>> fireworks; // with gaps

    FireworksGroup *Item(int id) const; // none: not registered
    void SetItem(FireworksGroup &group);

private:
    void OnCreated() override { Instance = *this; }
};

/// Sells a show to whoever stands in it.
class FloatingFireworksShopArea : public Component {
public:
    Ref<SceneObject> floatingLocation;
    Ref<FireworksGroup> fireworks;
    int price = 10000; // dollars
    bool playerInArea = false, offerShown = false, purchasePending = false;

    void OnBuyPressed();
    void OnMPResponse(int response); // 1 accepted, 0 refused

private:
    void OnTriggerEnter(Collider &other) override;
    void OnTriggerStay(Collider &other) override;
    void OnTriggerLeave(Collider &other) override;
    void OnDisabled() override;
    void ShowOffer();
    void HideOffer();
    void Accept();
    Routine HideOfferAfter(float seconds);
    float askedAt = 0; // seconds
    RoutineHandle hiding;
};

}
