#pragma once

#include "engine/object.h"
#include "engine/physics.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

namespace engine {

/// A recorded or computed sound, 44,100 samples a second. One channel has a place in the world; music may have two,
/// left and right in turn, which go to the ears as they are.
class SoundClip {
public:
    static constexpr int Rate = 44100;

    using Recording = std::vector<std::int16_t>;

    explicit SoundClip(Recording samples, int channels = 1);
    explicit SoundClip(std::function<Recording()> compute, int channels = 1); // when it is first needed
    /// Computed beside the game. Whoever needs the samples sooner waits for them.
    static std::shared_ptr<const SoundClip> Beside(std::function<Recording()> compute, int channels = 1);

    bool Ready() const { return ready; }
    const Recording &Samples() const;
    float Length() const { return static_cast<float>(Samples().size()) / static_cast<float>(Rate * channels); }

    const int channels;

    struct Uploaded;
    mutable std::shared_ptr<Uploaded> uploaded;

private:
    mutable std::once_flag asked;
    mutable std::atomic<bool> ready = false;
    mutable std::function<Recording()> compute;
    mutable Recording samples;
};

/// Plays clips at its object's place. Silent without a device, and clips still end in game time.
class SoundSource : public Component {
public:
    std::shared_ptr<const SoundClip> clip;
    float volume = 1, pitch = 1;
    float bright = 1; // what is left of the high tones
    bool loop = false, mute = false;
    bool playOnStart = false;
    float placed = 1; // 0 flat, 1 in space
    float nearest = 1,
          farthest = 50; // metres: full volume up to the first, silence (linear) or no further fading from the second
    bool linear = false;

    void Play(); // from the beginning
    void Stop();
    bool IsPlaying() const;
    void PlayOnce(std::shared_ptr<const SoundClip> once, float scale = 1); // beside what plays
    /// One of several takes, never the last one again, each time a little higher or lower.
    void PlayOneOf(const std::vector<std::shared_ptr<const SoundClip>> &takes, float scale = 1);
    void SetPlayedSeconds(float seconds);

    SoundSource();
    ~SoundSource() override;
    struct Voice;
    std::unique_ptr<Voice> voice;

private:
    friend class SoundWorld;
    const SoundClip *lastTake = nullptr; // to be compared only
    void OnEnabled() override;
    void OnDisabled() override;
};

/// The ears. The last enabled one hears; without any, the main camera does.
class Listener : public Component {
private:
    friend class SoundWorld;
    void OnEnabled() override;
    void OnDisabled() override;
};

class Sound {
public:
    static void SetVolume(float volume);    // of everything, 0 to 1
    static void SetWalls(LayerMask layers); // what keeps sounds out of rooms
    static const std::vector<float> &
    Heard(); // left and right in turn, of the last frame; only under a hand-driven clock
};

}
