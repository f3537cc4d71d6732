#pragma once

#include "core/game.h"

namespace game {

class MapStreamerProp;
class MapStreamerProps;

/// Whether the city is dressed for a holiday. The menu writes these settings when the server says so.
bool IsHalloween();
bool IsChristmas();
void HolidayGoesOn();  // today, says the server
void EndOldHolidays(); // before each scene: who no longer asks the server would celebrate for ever

/// Black smoke that announces the reaper and hides where a candy was.
class HalloweenBlackMyst : public Component {
public:
    Ref<Particles> particleSystem;
    Ref<SoundSource> audioSource;

    void Play();
    void Stop();

private:
    void OnSetUp() override;
    void OnStart() override;
};

/// What stands in the mansion is there only while the player is.
class HalloweenInteriorDecorations : public Component {
public:
    std::vector<Ref<SceneObject>> props;
    bool SkipOneTriggerEnter = false, SkipOneTriggerExit = false; // he is moved within the mansion

private:
    void OnTriggerEnter(Collider &other) override;
    void OnTriggerLeave(Collider &other) override;
    void Show(const Collider &visitor, bool &skip, bool on);
};

/// Hangs in the air before the mansion and tells what happens inside.
class HalloweenInfoPickup : public Component {
public:
    Ref<SceneObject> modelTransform;
    float rotationSpeed = 200; // degrees a second
    float moveSpeed = 1;       // ways up or down a second
    float moveAmount = 0.5f;   // metres above and below the middle
    int moveDirection = -1;
    float moveProgress = 0;

private:
    void OnFrame() override;
    void OnTriggerEnter(Collider &other) override;
};

/// Glides through the walls from one point to another, then rests unseen and comes back elsewhere.
class HalloweenGhost : public Component {
public:
    Ref<SceneObject> ghostTransform;
    Ref<MeshRenderer> ghostMeshRenderer;
    std::vector<Ref<SceneObject>> checkpoints; // in pairs
    float moveSpeed = 2;                       // hundredths of the way a second
    float levitationSpeed = 1;
    Vec2 levitationHeights{-0.4f, 0.4f}; // metres
    float cooldownTime = 1;              // seconds
    std::shared_ptr<Material> ghostMaterial;
    int checkpointIndex = 0; // the first of its pair
    float moveProgress = 0, levitationProgress = 0, fadeAlpha = 0, cooldownTimer = 0;

private:
    void OnCreated() override;
    void OnFrame() override;
    void NextWay();
};

/// Takes the holiday's things out of a block before the streamer uses it, when there is no holiday.
class HalloweenMapUpdate : public Component {
public:
    Ref<MapStreamerProps> blockProps;
    std::vector<Ref<MapStreamerProp>> halloweenProps;
    Ref<SceneObject> dustStorm, interiorDecorations; // these may be none

private:
    void OnStart() override;
};

}
