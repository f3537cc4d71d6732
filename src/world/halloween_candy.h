#pragma once

#include "core/game.h"

namespace game {

class GeneratePreview;
class HalloweenBlackMyst;
class HalloweenInteriorDecorations;

/// A kind of candy, of which at most one lies in the mansion.
class HalloweenCandy : public Component {
public:
    static constexpr int Demonstration = 250; // shown to a hunter who comes back

    Ref<SceneObject> candyTransform; // spins
    Ref<GeneratePreview> preview;
    float animationSpeed = 200; // degrees a second
    std::string candyName;
    int reward = 1000; // dollars
    int CandyId = -1;  // 0: not in play
    bool previewReady = false;

    void SetVisible(bool on);

private:
    void OnFrame() override;
    void OnTriggerEnter(Collider &other) override;
};

/// A place where a candy can be hidden. It is seen from within the place's volume only.
class HalloweenCandySpawn : public Component {
public:
    Ref<HalloweenCandy> candy;

    void Spawn(HalloweenCandy &hidden);
    void Kill();

private:
    void OnTriggerEnter(Collider &other) override;
    void OnTriggerLeave(Collider &other) override;
};

/// The hunt for candies in the haunted mansion. Online the server hides them and says who was first.
class HalloweenCandyManager : public Component {
public:
    static inline Ref<HalloweenCandyManager> Instance;

    // Set with the scene
    Ref<HalloweenInteriorDecorations> interiorDecorations;
    std::vector<Ref<HalloweenCandy>> candyTypes;
    std::vector<Ref<HalloweenCandySpawn>> candySpawns;
    Ref<SceneObject> playerSpawn, demoCandyPos;
    Ref<HalloweenBlackMyst> candyMyst;
    Ref<SoundSource> candyAudio;

    int CurrentCandyType = -1;
    float newCandyTimer = -1; // alone, seconds; -1: never started
    int lastSpawnIndex = -1;
    float lastPickupRequestTime = 0;
    bool previewsQueued = false;

    void SpawnNewCandy(int candyId, int type, int place, int reward);
    void GiveCandyReward(int amount); // online: a factor for the candy's reward
    void RespawnPlayer(int type);
    void NewCandyCountdown(int seconds);
    void HideAllCandies();
    int HuntersCount() const;
    void SendCandyPickupRequest(HalloweenCandy &candy);

private:
    void OnEnabled() override;
    void OnFrame() override;
    void UpdateNewCandyTimer();
    void QueuePreviews();
};

}
