/*
 * Holds the settings and fade state of one engine sound, for a vehicle with either a car or a
 * helicopter controller.
 */
#pragma once

#include "core/game.h"

namespace game {

class CarController;
class HeliController;
class PlayerPosition;

class CarAudio : public Component {
public:
    enum class Rolloff { Logarithmic, Linear };

    Ref<PlayerPosition> listener;
    ClipPtr highAccelClip;
    float pitchMultiplier = 1, lowPitchMin = 1, lowPitchMax = 6, highPitchMultiplier = 0.25f, maxRolloffDistance = 50;
    float targetVolume = 1, spatialMix = 1;
    Rolloff rolloffCurve = Rolloff::Logarithmic;
    Ref<SoundSource> engineSource;
    // True from the moment FadeIn reaches its target until ForceStop.
    bool m_SoundStarted = false;
    Ref<CarController> m_CarController;
    Ref<HeliController> m_HeliController;
    // Worked out once in OnStart, so a later change of maxRolloffDistance does not move it.
    float audibleRangeSq = 0;
    float volume = 0; // as it fades in and out
    float strain = 0; // how much gas is heard, 0 to 1

    void UpdateAudio();
    void AudioSettings(float volume, float mix, Rolloff curve);
    void ForceStop();
    void RefreshAudioClip();
    bool NoFuel() const;

private:
    float lastSpeed = 0;
    void OnStart() override;
    void HearPedal();
    void FadeIn(float rate);
    void FadeOut(float rate);
    void ApplyPlacing();
};

}
