/*
 * Lights and breaks things in the street: objects swap baked lightmaps for day and night, flares
 * pulse along a wave, and props come apart under a hard hit. An object with lightmaps enters the
 * list of SkyManager while it is enabled and picks its first state from the sky's lights. Flares
 * work out their colour from the one saved at start, and the player's distance is applied on top.
 * A broken prop borrows its pieces from PoolManager and vanishes from its combined or single mesh.
 */
#include "world/lightmaps.h"

#include "core/tags.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/time.h"
#include "player/player_position.h"
#include "traffic/traffic_light.h"
#include "world/map_streamer.h"
#include "world/pool_manager.h"
#include "world/sky_manager.h"
#include "world/small_components.h"

#include <algorithm>
#include <cmath>

namespace game {

// Baked light

void ObjectLightmap::OnEnabled() {
    SkyManager *sky = SkyManager::Instance.Get();
    if (!sky) return;
    sky->lightedObjects.emplace_back(*this);
    // Night wins if the sky's lights are on and a night map exists. With the lights on and no
    // night map, an object gets its day map only if alwaysDay is set.
    if (mapNightIndex != -1 && sky->LightsOn())
        EnableNightLights();
    else if (mapDayIndex != -1 && (!sky->LightsOn() || alwaysDay))
        EnableDayLights();
}

void ObjectLightmap::OnDisabled() {
    SkyManager *sky = SkyManager::Instance.Get();
    if (!sky) return;
    std::erase_if(sky->lightedObjects, [this](const Ref<ObjectLightmap> &one) { return !one || one == this; });
    DisableLights();
}

void ObjectLightmap::EnableNightLights() {
    if (mapNightIndex == -1 || !myRenderer) return;
    myRenderer->lightmap = mapNightIndex;
    myRenderer->lightmapPlace = mapNightScale;
}

void ObjectLightmap::EnableDayLights() {
    if (mapDayIndex == -1) {
        DisableLights();
    } else if (myRenderer) {
        myRenderer->lightmap = mapDayIndex;
        myRenderer->lightmapPlace = mapDayScale;
    }
}

void ObjectLightmap::DisableLights() {
    if (myRenderer) myRenderer->lightmap = -1;
}

void LightmapsInfo::OnCreated() {
    if (Instance && Instance != this)
        Object().Destroy();
    else
        Instance = *this;
}

// Flares

namespace {

constexpr float FadesWithin = 5000; // squared metres
constexpr float BreakSpeedSquared = 25;
constexpr float HeldDrag = 100, HeldMass = 500000;

}

// x is the fraction of a period: at 3 seconds with phase 0 and frequency 0.5, 1.5 leaves x = 0.5,
// where tri gives 3 - 2 = 1. Amplitude then scales the value and baseStart shifts it. Before that,
// saw and inv lie between 0 and 1, the others between -1 and 1.
float FlickeringLight2::Wave(
    Waveform waveform, float time, float phase, float frequency, float amplitude, float baseStart) {
    float x = (time + phase) * frequency;
    x -= std::floor(x);
    float wave = 1;
    switch (waveform) {
    case Waveform::sin:
        wave = std::sin(2 * Pi * x);
        break;
    case Waveform::tri:
        wave = x < 0.5f ? 4 * x - 1 : 3 - 4 * x;
        break;
    case Waveform::sqr:
        wave = x < 0.5f ? 1.0f : -1.0f;
        break;
    case Waveform::saw:
        wave = x;
        break;
    case Waveform::inv:
        wave = 1 - x;
        break;
    case Waveform::noise:
        wave = 1 - 2 * Random::Shared().Real(0, 1);
        break;
    }
    return wave * amplitude + baseStart;
}

void FlickeringLight2::OnStart() {
    flare = Get<Flare>();
    if (flare) baseColor = flare->color;
}

void FlickeringLight2::OnStep() {
    if (flare) flare->color = baseColor * Wave(waveform, Time::Now(), phase, frequency, amplitude, baseStart);
}

void FlickeringLight::OnStart() {
    FlickeringLight2::OnStart();
    if (!mainMenu) playerPosition = PlayerPosition::Instance;
}

void FlickeringLight::OnStep() {
    // The base step writes the colour afresh, so the fading below does not pile up from step to
    // step.
    FlickeringLight2::OnStep();
    if (!flare || !playerPosition) return;
    // Squared distances are compared, so the flare is dark from about 71 metres on. At 50 metres
    // far is 2500 / 5000 and half the colour is left.
    const float far = std::min(SquaredDistance(Position(), playerPosition->position()), FadesWithin) / FadesWithin;
    flare->color = flare->color * (1 - far);
}

// Street props

void LightHitDestroy::OnStart() {
    if (!rigidBody) return;
    ownMass = rigidBody->Mass();
    ownDrag = rigidBody->Drag();
    ownAngularDrag = rigidBody->AngularDrag();
}

void LightHitDestroy::OnContactBegin(const Contact &contact) {
    if (destroyed) return;
    const float speedSquared = SquaredLength(contact.relativeVelocity);
    // The limit is 5 metres a second. A grenade does not break the prop however fast it comes, and
    // goes on to the second branch.
    if (speedSquared > BreakSpeedSquared && contact.Other().Tag() != tag::Grenade) {
        Break(Normalized(contact.point - contact.Other().Position()), std::sqrt(speedSquared));
        destroyed = true;
    } else if (speedSquared > 0 && rigidBody) { // a slow push does not move it
        rigidBody->SetDrag(HeldDrag);
        rigidBody->SetAngularDrag(HeldDrag);
        rigidBody->SetMass(HeldMass);
    }
}

void LightHitDestroy::OnContactEnd(Collider &) {
    // The mass serves as the mark that the prop is held; without it there is nothing to put back.
    if (destroyed || !rigidBody || rigidBody->Mass() != HeldMass) return;
    rigidBody->SetAngularDrag(ownAngularDrag);
    rigidBody->SetDrag(ownDrag);
    rigidBody->SetMass(ownMass);
    rigidBody->Object().SetPose(defPosition, defRotation);
}

void LightHitDestroy::Break(Vec3 direction, float force) {
    if (rigidBody) {
        rigidBody->SetKinematic(true);
        rigidBody->SetDetectCollisions(false);
    }
    for (const Ref<Collider> &collider : colliders)
        if (collider) collider->SetEnabled(false);
    if (type == DestructiblePropType::TrafficLight && trafficLight && trafficLight->lights)
        trafficLight->lights->SetActive(false);
    for (Light *lamp : Object().AllBelow<Light>())
        lamp->Object().SetActive(false);
    if (DestructiblePropFx *pieces = PoolManager::Instance->GetFreeDestructiblePropFx(type)) {
        pieces->Object().SetPose(Position(), Rotation());
        pieces->PlayFx(direction, force);
    }
    if (meshCombined)
        meshCombined->RemoveProp(triangleIndex, triangles);
    else if (meshSingle)
        meshSingle->SetEnabled(false);
}

}
