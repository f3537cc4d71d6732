#pragma once

#include "core/game.h"
#include "vehicles/vehicle_siren.h"

namespace game {

class PlayerPosition;
class PropsMeshCombine;
class TrafficLight;
class VehicleLightmapInfo;
enum class DestructiblePropType : int;

/// Swaps an object's baked light between day and night.
class ObjectLightmap : public Component {
public:
    int nightIndex = -1, dayIndex = -1;
    bool alwaysDay = false;
    Ref<MeshRenderer> myRenderer;
    int mapNightIndex = -1, mapDayIndex = -1;
    Vec4 mapNightScale{1, 1, 0, 0}, mapDayScale{1, 1, 0, 0};

    void EnableNightLights();
    void EnableDayLights();
    void DisableLights();
    Vec4 GetLightmapData() const { return mapNightScale; }

private:
    void OnEnabled() override;
    void OnDisabled() override;
};

class LightmapsInfo : public Component {
public:
    static inline Ref<LightmapsInfo> Instance;
    std::vector<Ref<VehicleLightmapInfo>> vehiclesLightmaps;

private:
    void OnCreated() override;
};

/// A flare that follows a wave.
class FlickeringLight2 : public Component {
public:
    Waveform waveform = Waveform::sin;
    float baseStart = 0, amplitude = 1, phase = 0, frequency = 0.5f;
    bool mainMenu = false;
    Color baseColor;
    Ref<Flare> flare;

    /// The value of a wave at a time in seconds.
    static float Wave(Waveform waveform, float time, float phase, float frequency, float amplitude, float baseStart);

protected:
    void OnStart() override;
    void OnStep() override;
};

/// It also fades with the player's distance.
class FlickeringLight : public FlickeringLight2 {
public:
    Ref<PlayerPosition> playerPosition;

protected:
    void OnStart() override;
    void OnStep() override;
};

/// A street prop that breaks when it is hit hard.
class LightHitDestroy : public Component {
public:
    DestructiblePropType type{};
    Ref<Body> rigidBody;
    std::vector<Ref<Collider>> colliders;
    Ref<TrafficLight> trafficLight;
    Ref<PropsMeshCombine> meshCombined;
    Ref<MeshRenderer> meshSingle;
    Vec3 defPosition = Zero;
    Quat defRotation = NoRotation;
    int triangleIndex = 0, triangles = 0;
    bool destroyed = false;

    bool IsDestroyed() const { return destroyed; }

private:
    void OnContactBegin(const Contact &contact) override;
    void OnContactEnd(Collider &other) override;
    void OnStart() override;
    void Break(Vec3 direction, float force);

    float ownMass = 0, ownDrag = 0, ownAngularDrag = 0; // while nothing leans against it
};

}
