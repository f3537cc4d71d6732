/*
 * Declares the clock of the game world together with the scene objects, materials and colours that
 * its look is made of. Others set or read the hour, ask for the lamps or listen for their
 * switching; everything else is private and driven by the frame. The hour runs from 0 to 24 with
 * minutes as a fraction.
 */
#pragma once

#include "core/game.h"

namespace game {

class ObjectLightmap;

/// The time of day, and how sky, sun, fog and lights follow it.
class SkyManager : public Component {
public:
    static inline Ref<SkyManager> Instance;

    Ref<SceneObject> Sun, lowSun;
    std::shared_ptr<Material> proSkyboxMat, lowSkyboxMat, cloudsMat, nightMat;
    Ref<SceneObject> skydomeLow, skydomeClouds, skydomeNight, backgroundFog;
    Color lowDayColor, lowEveColor, lowNightColor, fogColor, lowFogColor;

    float hours = 0;
    bool timeRunning = false;
    // Used offline; a full day at this default takes 24 / 0.02 = 1200 seconds, or 20 minutes.
    float timeSpeed = 0.02f; // hours a second
    bool isDay = false;
    // The value of Day or Night once its look is set, 0 to have it set anew.
    int appliedState = 0;
    float sunAngle = 0, moonYaw = 0;
    bool lightsOn = false;
    std::vector<Ref<ObjectLightmap>> lightedObjects;
    Event<bool> OnLightsSwitched; // at dusk and dawn
    bool interiorLighting = false;
    float dayAtmosphereThickness = 0.8f, nightAtmosphereThickness = 0.15f, dayExposure = 1.5f, nightExposure = 5;
    int frameCounter = 0;
    // Seconds left; at 0 or below the fog curtain rests.
    float highFogTimer = 0;
    Vec3 fogHomePosition = Zero, fogHomeScale = One;
    Ref<Camera> skyCamera;
    Ref<MeshRenderer> cloudsRenderer, nightRenderer;

    void SetTime(float hour, bool frozen);
    void GetTime(int &wholeHours, int &minutes) const;
    float GetTime() const { return hours; }
    bool LightsOn() const { return lightsOn; }
    // The two colours matter only when inInterior is true.
    void InteriorRenderLightAdjustments(bool inInterior, Color sky = {1, 1, 1, 1}, Color equator = {1, 1, 1, 1});

private:
    void OnCreated() override;
    void OnStart() override;
    void OnFrame() override;

    enum class Period { Evening = -2, Morning = -1, Day = 1, Night = 2 }; // the last two stay until the next begins
    Period CurrentPeriod() const;
    bool IsApplied(Period period) const;
    void UpdateDay();
    void ApplyLook();
    void ApplySun();
    void ApplySkybox();
    void ApplyClouds();
    void ApplyAmbient(bool force);
    void ApplyLights();
    void ApplyFog();
    bool PlayerIsHigh() const;
    void MoveFogCurtain();
};

}
