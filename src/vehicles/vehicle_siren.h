#pragma once

#include "core/game.h"

namespace game {

class FlickeringLight;
class PlayerPosition;

enum class SirenMode : int { None = 0, Wail = 1, Yelp = 2, Priority = 3 };
enum class Waveform : int { sin = 0, tri, sqr, saw, inv, noise };

class VehicleSiren : public Component {
public:
    static constexpr int STATUS_MAX = 7; // bit that marks a horn status
    int sirenType = 0;                   // 1 police, 2 ambulance

    virtual void ToggleEngine(bool) {}
    virtual void ToggleMute() {}
    virtual void ToggleHorn() {}
    virtual void ToggleKeepLightsRunning() {}
    virtual int GetStatus(bool /*horn*/) { return 0; }
    virtual void SetStatus(int) {}
};

class PoliceSiren : public VehicleSiren {
public:
    Ref<SoundSource> sirenAudioSource, hornAudioSource;
    ClipPtr wailSirenClip, yelpSirenClip, prioritySirenClip, hornClip;
    std::vector<Ref<FlickeringLight>> lights;
    SirenMode mode = SirenMode::None, lightsMode = SirenMode::None, soundMode = SirenMode::None;
    bool muted = false, hornPending = false, engineOn = false, keepLightsRunning = false;
    int hornEvents = 0;
    RoutineHandle fadeRoutine;

    void ToggleEngine(bool on) override;
    void ToggleSiren(SirenMode to);
    void ToggleMute() override;
    void ToggleHorn() override;
    void ToggleKeepLightsRunning() override;
    int GetStatus(bool horn) override;
    void SetStatus(int status) override;

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnStart() override;
    void OnDisabled() override;
};

class AmbulanceSirenLights : public Component {
public:
    Ref<PlayerPosition> playerPosition;
    Waveform waveform = Waveform::sin;
    float baseStart = 0, amplitude = 1, phase = 0, frequency = 0.5f;
    std::vector<Ref<Flare>> flares;
    std::vector<Color> baseColours;

private:
    void OnStart() override;
    void OnStep() override;
};

class AmbulanceSiren : public VehicleSiren {
public:
    Ref<SoundSource> sirenAudioSource, hornAudioSource;
    ClipPtr sirenClip, hornClip;
    std::vector<Ref<AmbulanceSirenLights>> lights;
    bool sirenOn = false, soundOn = false, lightsOn = false, muted = false, hornPending = false, engineOn = false, keepLightsRunning = false;
    int hornEvents = 0;
    RoutineHandle fadeRoutine;

    void ToggleEngine(bool on) override;
    void ToggleSiren();
    void ToggleMute() override;
    void ToggleHorn() override;
    void ToggleKeepLightsRunning() override;
    int GetStatus(bool horn) override;
    void SetStatus(int status) override;

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnStart() override;
    void OnDisabled() override;
};

}
