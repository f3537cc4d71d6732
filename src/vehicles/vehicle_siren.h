/*
 * Declares a siren base class and its police and ambulance forms. The base holds the horn, mute
 * and engine state and decides when to refresh; the subclasses supply the status bits and apply
 * the state to their own lights and tones. Both keep the wanted state beside a record of what was
 * last applied, and Forget clears that record when the vehicle is enabled.
 */
#pragma once

#include "core/game.h"

namespace game {

class FlickeringLight;
class PlayerPosition;

// The values are also bit positions in the status, so renumbering changes what PoliceSiren sends
// and reads.
enum class SirenMode : int { None = 0, Wail = 1, Yelp = 2, Priority = 3 };
enum class Waveform : int { sin = 0, tri, sqr, saw, inv, noise };

/// What both sirens share: a horn, a mute switch, lights that may outlast the engine, and a state that fits a byte.
class VehicleSiren : public Component {
public:
    static constexpr int STATUS_MAX = 7; // bit that marks a horn status

    int sirenType = 0; // 1 police, 2 ambulance
    Ref<SoundSource> sirenAudioSource, hornAudioSource;
    ClipPtr hornClip;
    bool muted = false, hornPending = false, engineOn = false, keepLightsRunning = false;
    // Set by ToggleHorn and emptied by GetStatus(true).
    int hornEvents = 0;
    RoutineHandle fadeRoutine;

    void ToggleEngine(bool on);
    void ToggleMute();
    void ToggleHorn();
    void ToggleKeepLightsRunning();
    int GetStatus(bool horn);
    void SetStatus(int status);

protected:
    // Must leave bit 7 free, which marks a horn status.
    virtual int StateBits() const = 0;
    virtual void TakeStateBits(int status) = 0;
    // Changes state only; Refresh applies it afterwards.
    virtual void SwitchOff() = 0;
    virtual void UpdateLights() = 0;
    // Called only when sirenAudioSource is set and the component is active.
    virtual void UpdateSound() = 0;
    virtual void Forget() = 0; // what lights and sound were last set up for

    void Refresh();
    void PlayTone(const ClipPtr &clip);
    void FadeOut();

private:
    void OnEnabled() override;
    Routine Fade();
};

class PoliceSiren : public VehicleSiren {
public:
    PoliceSiren() { sirenType = 1; }

    ClipPtr wailSirenClip, yelpSirenClip, prioritySirenClip;
    std::vector<Ref<FlickeringLight>> lights;
    // The wanted mode, then the modes that lights and sound were last set up for. Muting makes
    // soundMode differ from mode.
    SirenMode mode = SirenMode::None, lightsMode = SirenMode::None, soundMode = SirenMode::None;

    void ToggleSiren(SirenMode to);

private:
    int StateBits() const override;
    void TakeStateBits(int status) override;
    void SwitchOff() override { mode = SirenMode::None; }
    void UpdateLights() override;
    void UpdateSound() override;
    void Forget() override { lightsMode = soundMode = SirenMode::None; }
};

class AmbulanceSirenLights : public Component {
public:
    Ref<PlayerPosition> playerPosition;
    Waveform waveform = Waveform::sin;
    float baseStart = 0, amplitude = 1, phase = 0, frequency = 0.5f;
    std::vector<Ref<Flare>> flares;
    // Runs parallel to flares, one colour for each.
    std::vector<Color> baseColours;

private:
    void OnStart() override;
    void OnFrame() override;
};

class AmbulanceSiren : public VehicleSiren {
public:
    AmbulanceSiren() { sirenType = 2; }

    ClipPtr sirenClip;
    std::vector<Ref<AmbulanceSirenLights>> lights;
    bool sirenOn = false, soundOn = false, lightsOn = false;

    void ToggleSiren();

private:
    int StateBits() const override;
    void TakeStateBits(int status) override;
    void SwitchOff() override { sirenOn = false; }
    void UpdateLights() override;
    void UpdateSound() override;
    void Forget() override { lightsOn = soundOn = false; }
};

}
