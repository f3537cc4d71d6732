/*
 * Runs the sirens, horns and flashing lights of police cars and ambulances. The toggles and
 * SetStatus change plain state and then call Refresh, which brings horn, lights and sound into
 * line with it. The subclasses remember what lights and sound were last set up for, so a Refresh
 * without a change does not restart a tone. A state travels as a small number from GetStatus to
 * SetStatus, with horn events kept apart by a bit of their own.
 */
#include "vehicles/vehicle_siren.h"

#include "core/player_data.h"
#include "engine/graphics.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "player/player_position.h"
#include "world/lightmaps.h"

#include <algorithm>

namespace game {

// Bit 7, or 128. State bits reach 32 at most, so the two kinds of status cannot be confused.
constexpr int HornStatus = 1 << VehicleSiren::STATUS_MAX;
constexpr float FadesPerSecond = 2;
// About 71 m.
constexpr float SeenWithin = 5000; // squared metres

// What both share

void VehicleSiren::ToggleEngine(bool on) {
    engineOn = on;
    Refresh();
}

void VehicleSiren::ToggleMute() {
    muted = !muted;
    Refresh();
}

void VehicleSiren::ToggleHorn() {
    hornPending = !hornPending;
    // Kept for GetStatus, since Refresh uses up hornPending at once.
    hornEvents |= 1;
    Refresh();
}

void VehicleSiren::ToggleKeepLightsRunning() {
    keepLightsRunning = !keepLightsRunning;
    Refresh();
}

// Reading the horn empties it: after one ToggleHorn the first call gives 1 | 128 = 129, the next
// 128.
int VehicleSiren::GetStatus(bool horn) { return horn ? std::exchange(hornEvents, 0) | HornStatus : StateBits(); }

void VehicleSiren::SetStatus(int status) {
    // A horn status leaves siren and mute alone. It does not touch hornEvents either, so a horn
    // taken from a status is not reported again by GetStatus.
    if (status & HornStatus)
        hornPending = (status & 1) != 0;
    else
        TakeStateBits(status);
    Refresh();
}

void VehicleSiren::OnEnabled() {
    if (hornAudioSource) hornAudioSource->SetEnabled(false);
    if (sirenAudioSource) sirenAudioSource->Stop();
    // Makes the following Refresh set up lights and sound afresh for a siren that is already on.
    Forget();
    Refresh();
}

void VehicleSiren::Refresh() {
    // The request is taken back first, so a horn asked for while sound is off is dropped and does
    // not blow later.
    if (std::exchange(hornPending, false) && hornAudioSource && Setting(BoolSetting::Sound)) {
        hornAudioSource->SetEnabled(true);
        hornAudioSource->loop = false;
        hornAudioSource->Stop();
        hornAudioSource->clip = hornClip;
        hornAudioSource->Play();
    }
    // Comes before the test below, so the state is right even on an inactive vehicle; OnEnabled
    // applies it later.
    if (!engineOn && !keepLightsRunning) SwitchOff();
    if (!IsActiveAndEnabled()) return;
    UpdateLights();
    // A fade still running would go on lowering the volume of a new tone. If the fade is still
    // due, UpdateSound starts it again.
    Stop(fadeRoutine);
    if (sirenAudioSource) UpdateSound();
}

void VehicleSiren::PlayTone(const ClipPtr &clip) {
    // An interrupted fade may have left the volume low.
    sirenAudioSource->volume = 1;
    sirenAudioSource->clip = clip;
    sirenAudioSource->Play();
}

void VehicleSiren::FadeOut() { Start(fadeRoutine, Fade()); }

Routine VehicleSiren::Fade() {
    while (sirenAudioSource->volume > 0) {
        // From full volume the fade lasts half a second; a frame of 0.02 s takes 0.04.
        sirenAudioSource->volume -= FadesPerSecond * Time::Delta();
        co_await NextFrame();
    }
    sirenAudioSource->Stop();
    sirenAudioSource->volume = 1;
}

// Police

void PoliceSiren::ToggleSiren(SirenMode to) {
    // Choosing the running mode again turns the siren off.
    mode = mode == to ? SirenMode::None : to;
    Refresh();
}

int PoliceSiren::StateBits() const {
    // Wail is 2, Yelp 4 and Priority 8, so a muted Yelp gives 4 + 16 = 20. The engine is not part
    // of the status.
    return (mode == SirenMode::None ? 0 : 1 << static_cast<int>(mode)) | (muted ? 16 : 0) |
           (keepLightsRunning ? 32 : 0);
}

void PoliceSiren::TakeStateBits(int status) {
    // With several mode bits set, the lowest wins.
    mode = status & 2   ? SirenMode::Wail
           : status & 4 ? SirenMode::Yelp
           : status & 8 ? SirenMode::Priority
                        : SirenMode::None;
    muted = (status & 16) != 0;
    keepLightsRunning = (status & 32) != 0;
}

void PoliceSiren::UpdateLights() {
    // Mode None does not end here, so that lights still active in a freshly enabled vehicle go
    // out.
    if (lightsMode != SirenMode::None && lightsMode == mode) return;
    if (lights.empty())
        for (FlickeringLight *light : Object().AllBelow<FlickeringLight>())
            lights.emplace_back(*light);
    for (std::size_t i = 0; i < lights.size(); ++i) {
        FlickeringLight &light = *lights[i];
        light.waveform = Waveform::sqr;
        switch (mode) {
        case SirenMode::None:
            break;
        case SirenMode::Wail:
            light.frequency = 2.6f;
            // The first two lights flash together and the rest follow at another phase; in
            // Priority, below, even and odd ones take turns.
            light.phase = i < 2 ? 0 : 0.1f;
            break;
        case SirenMode::Yelp:
            light.frequency = 2.1f;
            light.phase = i < 2 ? 0.2f : 0.5f;
            break;
        case SirenMode::Priority:
            light.frequency = 3.5f;
            light.phase = i % 2 == 0 ? 0.1f : 2.5f;
            break;
        }
        light.Object().SetActive(mode != SirenMode::None);
    }
    lightsMode = mode;
}

void PoliceSiren::UpdateSound() {
    if (soundMode != mode && !muted && engineOn) {
        switch (mode) {
        case SirenMode::None:
            FadeOut();
            break;
        case SirenMode::Wail:
            PlayTone(wailSirenClip);
            break;
        case SirenMode::Yelp:
            PlayTone(yelpSirenClip);
            break;
        case SirenMode::Priority:
            PlayTone(prioritySirenClip);
            break;
        }
        soundMode = mode;
    } else if (sirenAudioSource->IsPlaying() &&
               (muted || !engineOn || mode == SirenMode::None)) { // the last also ends a fade that was interrupted
        FadeOut();
        // Forgetting the mode lets the tone return: after unmuting, Wail differs from None and
        // plays again.
        soundMode = SirenMode::None;
    }
}

// Ambulance

void AmbulanceSiren::ToggleSiren() {
    sirenOn = !sirenOn;
    Refresh();
}

// The bits differ from those of the police: 4 is muted here but Yelp there, so a status suits only
// its own kind of siren.
int AmbulanceSiren::StateBits() const { return (sirenOn ? 2 : 0) | (muted ? 4 : 0) | (keepLightsRunning ? 8 : 0); }

void AmbulanceSiren::TakeStateBits(int status) {
    sirenOn = (status & 2) != 0;
    muted = (status & 4) != 0;
    keepLightsRunning = (status & 8) != 0;
}

void AmbulanceSiren::UpdateLights() {
    if (lightsOn == sirenOn) return;
    if (lights.empty())
        for (AmbulanceSirenLights *light : Object().AllBelow<AmbulanceSirenLights>())
            lights.emplace_back(*light);
    for (const Ref<AmbulanceSirenLights> &light : lights)
        light->Object().SetActive(sirenOn);
    lightsOn = sirenOn;
}

void AmbulanceSiren::UpdateSound() {
    if (sirenOn && !muted && engineOn) {
        // The tone already plays and must not start over at each Refresh.
        if (soundOn) return;
        PlayTone(sirenClip);
        soundOn = true;
    } else if (sirenAudioSource->IsPlaying()) {
        FadeOut();
        soundOn = false;
    }
}

void AmbulanceSirenLights::OnStart() {
    playerPosition = PlayerPosition::Instance;
    for (Flare *flare : Object().AllBelow<Flare>()) {
        flares.emplace_back(*flare);
        baseColours.push_back(flare->color);
    }
}

void AmbulanceSirenLights::OnFrame() {
    // Capped so that the strength cannot turn negative. Without a player the distance counts as 0,
    // which gives full strength.
    const float distance =
        playerPosition ? std::min(SquaredDistance(Position(), playerPosition->position()), SeenWithin) : 0;
    // Falls evenly with the squared distance: at 50 m it is (5000 - 2500) / 5000 = 0.5 of the
    // wave.
    const float strength = (SeenWithin - distance) / SeenWithin *
                           FlickeringLight::Wave(waveform, Time::Now(), phase, frequency, amplitude, baseStart);
    // Starts from the stored colour, since scaling the current one would add up from frame to
    // frame.
    for (std::size_t i = 0; i < flares.size(); ++i)
        flares[i]->color = baseColours[i] * strength;
}

}
