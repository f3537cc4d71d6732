#pragma once

#include "core/game.h"

namespace game {

class Door;
class InteractableObject;
class PlayerPosition;

enum class DestructiblePropType : int {
    StreetLight1 = 0,
    StreetLight2,
    StreetLight3,
    TrafficLight,
    Bench,
    MailBox,
    StreetPhoneCabin,
    TrashCanBlue,
    TrashCanRed
};

class WaterBasic : public Component {
public:
    float moveSpeed = 0.01f; // metres in a thirtieth of a second, at most
    bool smallWater = false;
    Ref<SceneObject> underwaterWaves, underwaterGround;
    Ref<PlayerPosition> playerPosition;
    Vec4 waveSpeed{0, 0, 0, 0}, waveOffset{0, 0, 0, 0};
    float waveScale = 0;
    bool waterNear = false;

private:
    void ShowUnder(bool on);
    std::shared_ptr<Material> material; // shared, so that every water moves together
    float restHeight = 0;
    bool showsUnder = false;
    void OnStart() override;
    void OnLateFrame() override;
};

/// Plays one of its clips, a little different each time.
class SFXAutoplay : public Component {
public:
    bool autoPlay = false;
    Ref<SoundSource> audioSource;
    std::vector<ClipPtr> clips;
    float hardest = 0; // clips lead from soft to this volume; 0: any will do
    float minPitch = 1, maxPitch = 1;
    Ref<Particles> particles;

    void PlaySFX(float volume);

private:
    void OnStart() override;
};

/// The pieces of a broken street prop.
class DestructiblePropFx : public Component {
public:
    DestructiblePropType type = DestructiblePropType::StreetLight1;
    Ref<SFXAutoplay> sfx;
    std::vector<Ref<Body>> bodies;
    std::vector<Vec3> bodiesPos;
    std::vector<Quat> bodiesRot;
    float lifeTime = 5, startTime = 0;

    void PlayFx(Vec3 direction, float force);

private:
    void OnSetUp() override;
    void OnFrame() override;
};

/// A thing that online players share, or that belongs to a robbery.
class SpecialObject : public Component {
public:
    int objectId = 0; // 16 bits
    bool haveMultiplayerHeist = false;
    int heistId = -1, elementId = 0;
    Ref<Door> door;
    Ref<InteractableObject> interactable;

private:
    void OnSetUp() override;
    void OnStart() override;
    void OnDestroyed() override;
};

/// Shows itself for a while.
class SelfDisable : public Component {
public:
    RoutineHandle pendingDisable;
    void Spawn(Vec3 position, float seconds);

private:
    Routine Hide(float seconds);
    void OnStart() override;
};

class SelfDestroy : public Component {
public:
    float liveTime = 0; // seconds; 0: never
    void StartBomb(float seconds);

private:
    void OnStart() override;
};

}
