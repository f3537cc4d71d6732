/*
 * Keeps the hour of the day and derives from it the sun, sky material, clouds, stars, ambient
 * light, lamps and fog. OnFrame moves the clock each frame while time runs, but every third frame
 * only does it call UpdateDay and then ApplyLook. During day and night the look is set once and
 * remembered in appliedState; in the morning and evening hours it is blended anew at each look.
 * ApplyFog writes appliedState, so it must stay the last step: the steps before it compare with
 * the old value. SetTime clears appliedState to have everything set again.
 */
#include "world/sky_manager.h"

#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/graphics.h"
#include "engine/settings.h"
#include "engine/time.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_vehicles_streamer.h"
#include "multiplayer/protocol/server_commands.h"
#include "player/character_info.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"
#include "world/lightmaps.h"

#include <cmath>

namespace game {

namespace {

// Needed because ApplySun leaves the pitch as it is at night and turns only the yaw.
constexpr float NightPitch = -14.923f; // of the sun, when the hour is set at night
constexpr float HighAbove = 30;        // metres: from there on the fog curtain follows the player
constexpr float FollowSeconds = 4,
                HomeSeconds = 2; // of the curtain; the second: the last ones, in which it drifts back
constexpr int FramesBetweenLooks = 3;

Color Grey(float value) { return {value, value, value, 1}; }

Color Dimmed(Color base, float share) { return {base.r * share, base.g * share, base.b * share, 1}; }

// Accepts an empty reference, and touches the object only if its state really changes.
void Switch(const Ref<SceneObject> &object, bool on) {
    if (object && object->IsActive() != on) object->SetActive(on);
}

}

void SkyManager::OnCreated() {
    if (Instance && Instance != this) {
        Object().Destroy();
        return;
    }
    Instance = *this;
}

void SkyManager::OnStart() {
    if (skydomeClouds) cloudsRenderer = skydomeClouds->Get<MeshRenderer>();
    if (skydomeNight) nightRenderer = skydomeNight->Get<MeshRenderer>();
    skyCamera = PlayerController::Instance->SkyCamera;
    if (backgroundFog) {
        // Remembered before the curtain first moves, since MoveFogCurtain brings it back to this
        // place and size.
        fogHomePosition = backgroundFog->Position();
        fogHomeScale = backgroundFog->LocalScale();
    }
    const bool high = Setting(BoolSetting::HighGraphics);
    if (skyCamera) skyCamera->background = high ? Camera::Background::Sky : Camera::Background::Colour;
    const int order = high ? 3000 : 1000;
    for (const auto &material : {cloudsMat, nightMat})
        if (material) material->order = order;
    if (!high && lowSkyboxMat) lowSkyboxMat->order = order;
    Switch(skydomeLow, !high);
    Switch(lowSun, !high);
    // Last, because it applies the whole look and needs the renderers found above.
    SetTime(14, false);
}

void SkyManager::SetTime(float hour, bool frozen) {
    // Offline, this setting overrides any hour asked for: it is midnight and stays so.
    if (!Online() && Settings::GetInt("halloweenDecorations") == 1) {
        hour = 0;
        frozen = true;
    }
    timeRunning = !frozen;
    hours = hour;
    // No period has the value 0, so each step does its work even if the period is the same as
    // before.
    appliedState = 0;
    UpdateDay();
    // UpdateDay must have run for the new hour. A sun last placed by day would otherwise keep its
    // daytime pitch.
    if (!isDay && Sun) Sun->SetLocalAngles({NightPitch, 0, 0});
    ApplyLook();
}

void SkyManager::GetTime(int &wholeHours, int &minutes) const {
    wholeHours = static_cast<int>(hours);
    // 13.75 hours are 825 minutes, and 825 % 60 leaves 45.
    minutes = static_cast<int>(hours * 60) % 60;
}

void SkyManager::InteriorRenderLightAdjustments(bool inInterior, Color sky, Color equator) {
    interiorLighting = inInterior;
    Environment &air = Environment::Get();
    air.outdoors = inInterior ? 0.0f : 1.0f;
    if (inInterior) {
        air.ambientSky = sky;
        air.ambientEquator = equator;
    } else {
        // Forced, because by day or night the period already counts as applied and the colours of
        // the interior would stay. interiorLighting must be false by now, or ApplyAmbient returns
        // at once.
        ApplyAmbient(true);
    }
}

void SkyManager::OnFrame() {
    if (frameCounter < FramesBetweenLooks) ++frameCounter;
    const bool due = frameCounter == FramesBetweenLooks;
    if (timeRunning) {
        // Online the speed comes from the server, offline from timeSpeed.
        hours += Time::Delta() * (Online() ? MPClient::Instance->serverInfo.gameTimeSpeed : timeSpeed);
        if (hours > 24) hours = 0;
        if (due) {
            UpdateDay();
            ApplyLook();
        }
    }
    if (due) {
        // Renewed at each look while the player is high, so the countdown effectively starts when
        // he comes down: two more seconds of following, then two of drifting home.
        if (PlayerIsHigh()) highFogTimer = FollowSeconds;
        frameCounter = 0;
    }
    MoveFogCurtain();
}

// Someone in a helicopter counts as high even on the ground.
bool SkyManager::PlayerIsHigh() const {
    if (player::Place().y > HighAbove) return true;
    const CharacterInfo *player = player::Himself();
    return player && player->InVehicle() && player->GetVehicle()->helicopter();
}

void SkyManager::MoveFogCurtain() {
    if (highFogTimer <= 0 || !backgroundFog) return;
    highFogTimer -= Time::Delta();
    // The part of the remaining way covered in this frame, about a sixtieth at 60 frames a second.
    // The clamp keeps a frame longer than a second from overshooting.
    const float share = Clamp01(Time::Delta());
    if (highFogTimer > HomeSeconds) {
        backgroundFog->SetLocalScale({1, 40, 1});
        backgroundFog->SetPosition(Lerp(backgroundFog->Position(), player::Place() - Up * 2.0f, share));
        return;
    }
    backgroundFog->SetLocalScale(fogHomeScale);
    // Lerp only comes nearer and never quite arrives, so the last step sets the home position
    // exactly. After that the timer is spent and the curtain is left alone.
    backgroundFog->SetPosition(
        highFogTimer > 0 ? Lerp(backgroundFog->Position(), fogHomePosition, share) : fogHomePosition);
}

// The look

void SkyManager::UpdateDay() { isDay = hours > 5 && hours < 19; }

// Relies on isDay, so UpdateDay has to come first. The bounds are strict: exactly 18 and 6 are
// still Day, exactly 19 and 5 are Night.
SkyManager::Period SkyManager::CurrentPeriod() const {
    if (hours > 18 && hours < 19) return Period::Evening;
    if (hours > 5 && hours < 6) return Period::Morning;
    return isDay ? Period::Day : Period::Night;
}

// Never true for Evening or Morning, since ApplyFog stores only Day and Night. That is what keeps
// the blending going.
bool SkyManager::IsApplied(Period period) const { return static_cast<int>(period) == appliedState; }

void SkyManager::ApplyLook() {
    ApplySun();
    ApplySkybox();
    ApplyClouds();
    ApplyAmbient(false);
    ApplyLights();
    ApplyFog();
}

void SkyManager::ApplySun() {
    // 6 o'clock gives 0 degrees, noon 90 and 18 o'clock 180.
    sunAngle = hours / 24 * 360 - 90;
    if (!Sun) return;
    if (isDay) {
        Sun->SetLocalAngles({sunAngle, 0, 0});
    } else {
        // Runs smoothly through midnight: 19 o'clock gives 180 degrees, 24 and 0 both give 90, and
        // 5 o'clock gives 0. The added 24 joins the hours before midnight to those after it.
        moonYaw = Lerp(0, 180, ((hours > 6 ? 24 : 0) - hours + 5) / 10);
        Sun->SetLocalAngles({Sun->LocalAngles().x, moonYaw, 0});
    }
    Sun->SetPosition({player::Place().x, 0, 0});
}

void SkyManager::ApplySkybox() {
    const Period period = CurrentPeriod();
    if (IsApplied(period)) return;
    const float h = hours, morning = h - 5;
    if (Setting(BoolSetting::HighGraphics)) {
        if (!proSkyboxMat) return;
        float thickness = dayAtmosphereThickness, exposure = dayExposure;
        switch (period) {
        case Period::Evening:
            // The thickness changes only in the second half hour, the exposure during the whole
            // hour. At 18.75 the thickness is halfway between night and day, while the exposure
            // has gone three quarters of the way to night.
            if (h > 18.5f) thickness = Lerp(nightAtmosphereThickness, dayAtmosphereThickness, 2 * (19 - h));
            exposure = Lerp(dayExposure, nightExposure, h - 18);
            break;
        case Period::Morning:
            thickness = Lerp(nightAtmosphereThickness, dayAtmosphereThickness, morning);
            exposure = Lerp(dayExposure, nightExposure, 1 - morning);
            break;
        case Period::Day:
            break;
        case Period::Night:
            thickness = nightAtmosphereThickness;
            exposure = nightExposure;
            break;
        }
        proSkyboxMat->SetNumber("_AtmosphereThickness", thickness);
        proSkyboxMat->SetNumber("_Exposure", exposure);
        return;
    }
    if (!lowSkyboxMat) return;
    switch (period) {
    case Period::Evening:
        // Two blends of half an hour that meet in lowEveColor at 18.5. At 18.25 the colour is
        // halfway from day to evening, at 18.75 halfway from evening to night.
        lowSkyboxMat->SetColor(h < 18.5f ? Lerp(lowDayColor, lowEveColor, 1 - 2 * (18.5f - h))
                                         : Lerp(lowEveColor, lowNightColor, 2 * (h - 18.5f)));
        break;
    case Period::Morning:
        lowSkyboxMat->SetColor(Lerp(lowNightColor, lowDayColor, morning));
        break;
    case Period::Day:
        lowSkyboxMat->SetColor(lowDayColor);
        break;
    case Period::Night:
        lowSkyboxMat->SetColor(lowNightColor);
        break;
    }
}

void SkyManager::ApplyClouds() {
    // Stands before the test for the period, so the clouds go on turning through day and night.
    if (skydomeClouds)
        skydomeClouds->SetLocalRotation(skydomeClouds->LocalRotation() * AngleAxis(Time::Delta() * timeSpeed * 4, Up));
    const Period period = CurrentPeriod();
    if (IsApplied(period)) return;
    const float evening = 19 - hours, morning = hours - 5;
    const auto setStars = [this](bool on, float brightness) {
        Switch(skydomeNight, on);
        if (on && nightRenderer) nightRenderer->OwnMaterial().SetColor("_EmisColor", Grey(brightness));
    };
    float clouds = 1;
    switch (period) {
    case Period::Evening:
        // The stars appear at 18.5 with half their brightness and reach 1 at 19.
        setStars(hours > 18.5f, 1 - Clamp(evening, 0, 0.5f));
        // Falls with the evening, 0.5 at 18.5, and stops at 0.2 from 18.8 on. Night uses the same
        // 0.2, so there is no jump.
        clouds = Clamp(evening, 0.2f, 1);
        break;
    case Period::Morning:
        // The reverse of the evening: from 1 at 5 o'clock down to a half at 5.5, where the stars
        // are switched off.
        setStars(hours < 5.5f, 1 - morning);
        clouds = Clamp(morning, 0.2f, 1);
        break;
    case Period::Day:
        Switch(skydomeNight, false);
        break;
    case Period::Night:
        Switch(skydomeNight, true);
        clouds = 0.2f;
        break;
    }
    if (cloudsRenderer) cloudsRenderer->OwnMaterial().SetColor("_EmisColor", Grey(clouds));
    if (!Setting(BoolSetting::HighGraphics) && (period == Period::Day || period == Period::Night))
        Switch(lowSun, period == Period::Day);
}

void SkyManager::ApplyAmbient(bool force) {
    // Inside, the colours given to InteriorRenderLightAdjustments hold until it is called for
    // outdoors.
    if (interiorLighting) return;
    const Period period = CurrentPeriod();
    if (!force && IsApplied(period)) return;
    // How much of the day is left
    const float day = period == Period::Evening   ? 19 - hours
                      : period == Period::Morning ? hours - 5
                      : period == Period::Day     ? 1.0f
                                                  : 0.0f;
    Environment &air = Environment::Get();
    // At 18.25, day is 0.75: the equator gets 0.75 + 0.6 * 0.25 = 0.9 and the blue of the sky 0.7.
    // At night they end at 0.6 and 0.55.
    air.ambientEquator = Grey(day + 0.6f * (1 - day));
    air.ambientSky = {0.75f, 0.75f, 0.75f - 0.2f * (1 - day), 1};
    air.ambientGround = colors::Black;
}

void SkyManager::ApplyLights() {
    // Goes by the hour and not by the period, so the lamps come on late in the evening and go off
    // in the middle of the morning hour.
    const bool on = hours > 18.7f || hours <= 5.6f;
    if (on == lightsOn) return;
    // Set before the event, so that listeners who ask LightsOn() get the new state.
    lightsOn = on;
    OnLightsSwitched(on);
    // Walks a copy, so the list may change while the objects switch their lightmaps.
    for (const Ref<ObjectLightmap> &object : std::vector(lightedObjects)) {
        if (!object) continue;
        if (on)
            object->EnableNightLights();
        else
            object->EnableDayLights();
    }
    const auto switchVehicles = [on](auto *streamer) {
        if (!streamer) return;
        if (on)
            streamer->ActivateVehiclesLights();
        else
            streamer->DeactivateVehiclesLights();
    };
    switchVehicles(VehicleStreamer::Instance.Get());
    switchVehicles(MPVehiclesStreamer::Instance.Get());
}

void SkyManager::ApplyFog() {
    const Period period = CurrentPeriod();
    if (IsApplied(period)) return;
    const Color base = Setting(BoolSetting::HighGraphics) ? fogColor : lowFogColor;
    Color &fog = Environment::Get().fogColor;
    switch (period) {
    case Period::Evening:
        // Ends where Night begins: at 18.5 the share is 0.5 + 0.2 = 0.7, at 19 it is 0.4. The
        // morning climbs from 0.4 back to 1 in the same way.
        fog = Dimmed(base, 19 - hours + 0.4f * (hours - 18));
        break;
    case Period::Morning:
        fog = Dimmed(base, hours - 5 + 0.4f * (6 - hours));
        break;
    case Period::Day:
        fog = base;
        break;
    case Period::Night:
        fog = Dimmed(base, 0.4f);
        break;
    }
    // Evening and Morning leave the old value standing. It differs from the period that follows
    // them, so that one is applied in full.
    if (period == Period::Day || period == Period::Night) appliedState = static_cast<int>(period);
}

/// A hundred times the hour, and a thousand times its speed.
const Obeys timeOfDay(server_command::TimeOfDay, [](const std::vector<int> &values) {
    if (!SkyManager::Instance) return;
    constexpr float Unseen = 0.05f; // hours: the server repeats the time, and nothing shall twitch
    ServerInfo &server = Client().serverInfo;
    // The values 1450 and 20 mean half past two in the afternoon at 0.02 hours a second. If the
    // second value is absent, the speed stays as it was.
    const float hour = static_cast<float>(values[0]) / 100,
                speed = values.size() > 1 ? static_cast<float>(values[1]) / 1000 : server.gameTimeSpeed;
    // Only a running clock of unchanged speed may ignore a small difference, here three minutes of
    // game time. A frozen one is always set, since it has to show the exact hour.
    if (speed == server.gameTimeSpeed && speed != 0 && std::abs(hour - SkyManager::Instance->GetTime()) < Unseen)
        return;
    server.gameTime = hour;
    server.gameTimeSpeed = speed;
    SkyManager::Instance->SetTime(hour, speed == 0);
});

}
