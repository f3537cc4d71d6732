/*
 * Plays the engine sound of a car or helicopter. OnStart builds a silent, looping source; after
 * that UpdateAudio picks a fade from distance, engine state and fuel, then sets loudness, tone and
 * pitch. The member volume is only the fade level: HearPedal multiplies it by the pedal's share
 * before it reaches the source. Loudness and pitch are left alone until FadeIn has set
 * m_SoundStarted.
 */
#include "vehicles/car_audio.h"

#include "engine/random.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "player/player_position.h"
#include "vehicles/car_controller.h"
#include "vehicles/heli_controller.h"
#include "vehicles/vehicle_info.h"

#include <algorithm>
#include <utility>

namespace game {

void CarAudio::OnStart() {
    listener = PlayerPosition::Instance;
    // Kept squared to compare without a root. With 50 metres it is 2600, so the sound reaches
    // about 51.
    audibleRangeSq = maxRolloffDistance * maxRolloffDistance + 100;
    engineSource = Object().Add<SoundSource>([this](SoundSource &source) {
        source.clip = highAccelClip;
        source.volume = 0;
        source.loop = true;
        source.nearest = 1;
        source.farthest = maxRolloffDistance + 10;
    });
    engineSource->SetPlayedSeconds(Random::Shared().Real(0, 10)); // several engines never play in step
    engineSource->Play();
    engineSource->SetEnabled(false);
}

bool CarAudio::NoFuel() const {
    return m_CarController && !m_CarController->selfDrive && !m_CarController->multiplayerControlled &&
           m_CarController->vehicleInfo->GetFuel() <= 0;
}

// The source is switched on only when the level arrives at its target. From 0 to 1 at rate 2 that
// takes half a second.
void CarAudio::FadeIn(float rate) {
    if (volume < targetVolume) {
        volume += Time::Step * rate;
        if (volume < targetVolume) return;
    }
    volume = targetVolume;
    if (!engineSource->IsEnabled()) {
        engineSource->SetEnabled(true);
        if (!engineSource->IsPlaying()) engineSource->Play();
    }
    ApplyPlacing();
    m_SoundStarted = true;
}

void CarAudio::FadeOut(float rate) {
    volume -= Time::Step * rate;
    if (volume <= 0) ForceStop();
}

void CarAudio::UpdateAudio() {
    if (!engineSource || !listener) return;
    const bool near = SquaredDistance(listener->GetPlayerPosition(), Position()) <= audibleRangeSq;
    const bool running =
        (m_CarController && m_CarController->EngineStarted) || (m_HeliController && m_HeliController->EngineStarted);
    if (m_SoundStarted) {
        // From level 1 the sound dies in one second out of range, in two without fuel and in half
        // a second after the engine stops.
        if (!near)
            FadeOut(1);
        else if (!running || NoFuel())
            FadeOut(NoFuel() ? 0.5f : 2);
        else if (volume < targetVolume)
            FadeIn(2);
    }
    if (!m_SoundStarted && near && running && !NoFuel()) FadeIn(2);
    if (!m_SoundStarted) return;

    HearPedal();
    float revs = 0;
    if (m_HeliController)
        revs = m_HeliController->Revs / 60;
    else if (m_CarController)
        revs = m_CarController->vehicleInfo->electricVehicle ? m_CarController->CurrentSpeed / 10000
                                                             : m_CarController->Revs;
    // The cap holds when revs pass 1. With the default settings, revs of 0.5 give 3.5 * 0.25 =
    // 0.875.
    engineSource->pitch =
        highPitchMultiplier * pitchMultiplier * std::min(lowPitchMax, LerpUnclamped(lowPitchMin, lowPitchMax, revs));
}

/// An engine that pulls is louder and sharper than one that idles or is pushed by the car.
void CarAudio::HearPedal() {
    constexpr float Idling = 0.5f, Dull = 0.25f, Opens = 0.12f, Closes = 0.3f; // volume, high tones, seconds
    float gas = 1;
    if (const CarController *car = m_CarController.Get()) {
        // The exchange stores this speed for the next call and hands back the last one. For a
        // remote car, rising speed stands in for the pedal.
        const bool faster = car->CurrentSpeed > std::exchange(lastSpeed, car->CurrentSpeed) + 0.01f;
        gas = car->multiplayerControlled ? static_cast<float>(faster || car->noGearReving)
                                         : std::max(car->AccelInput, car->Reversing ? car->BrakeInput : 0);
    }
    strain = MoveTowards(strain, gas, Time::Step / (gas > strain ? Opens : Closes));
    engineSource->volume = volume * Lerp(Idling, 1, strain);
    engineSource->bright = Lerp(Dull, 1, strain);
}

void CarAudio::ApplyPlacing() {
    engineSource->placed = spatialMix;
    engineSource->linear = rolloffCurve == Rolloff::Linear;
}

// Sets the fade level at once, without a fade. Before OnStart the values are just kept, and FadeIn
// applies the placing later.
void CarAudio::AudioSettings(float volume, float mix, Rolloff curve) {
    targetVolume = this->volume = volume;
    spatialMix = mix;
    rolloffCurve = curve;
    if (!engineSource) return;
    ApplyPlacing();
}

void CarAudio::ForceStop() {
    m_SoundStarted = false;
    volume = strain = 0;
    if (!engineSource) return;
    engineSource->SetEnabled(false);
}

// Call after changing highAccelClip; the source keeps its old clip until then.
void CarAudio::RefreshAudioClip() {
    if (!engineSource) return;
    engineSource->Stop();
    engineSource->clip = highAccelClip;
    engineSource->Play();
}

}
