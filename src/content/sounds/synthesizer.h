#pragma once

#include "core/game.h"

#include <initializer_list>
#include <memory>
#include <vector>

namespace content {

using namespace game;

/// A value that changes over a sound's time: one number, or (seconds, value) points with straight lines between.
class Curve {
public:
    Curve(float value) : points{{0, value}} {}
    Curve(std::initializer_list<Vec2> points) : points(points) {}
    explicit Curve(std::vector<Vec2> points) : points(std::move(points)) {}
    /// Strays between the two values, taking a new course every `step` seconds, and ends where it began.
    static Curve Wandering(float seconds, float step, float least, float most, unsigned seed = 1);
    float At(float seconds) const;

private:
    std::vector<Vec2> points;
};

/// A sound in the making, one channel. Every operation changes it and returns it, so that they can be written in a row:
///
///     Wave::Noise(0.4f).LowPass({{0, 4000}, {0.4f, 200}}).Strike(0.002f, 0.08f).Add(Wave::Tone(Wave::Sine, 0.3f,
///     90)).Clip()
class Wave {
public:
    enum Shape { Sine, Triangle, Saw, Square };

    // Beginnings
    static Wave Silence(float seconds);
    static Wave Tone(Shape shape, float seconds, const Curve &hertz, float phase = 0); // phase in turns
    static Wave LoopTone(Shape shape, float seconds,
        const Curve &hertz); // tuned so slightly that it fits a whole number of times; loops
    static Wave Noise(float seconds, unsigned seed = 1); // white
    static Wave Crackle(
        float seconds, const Curve &perSecond, unsigned seed = 1); // single clicks at random times and strengths
    /// Of a throat or a dry hinge, never quite alike: unrest 0 even, 1 torn.
    static Wave Pulses(float seconds, const Curve &hertz, float unrest, unsigned seed = 1);

    /// The end runs on into the beginning from here on, in filters, echoes and additions, so that nothing clicks when
    /// the sound repeats. What is added must itself fit: see `LoopTone`.
    Wave &Loop();

    // Loudness
    Wave &Gain(const Curve &factor);
    Wave &Strike(float attack, float halfLife); // rises within the first seconds, then halves every `halfLife`
    Wave &Drive(float amount);                  // above 1: louder and rougher, never beyond 1
    Wave &Fade(float in, float out);            // seconds

    // Colour, all 12 dB an octave; a narrow band or resonance rings longer
    Wave &LowPass(const Curve &hertz, float resonance = 0.7f);
    Wave &HighPass(const Curve &hertz, float resonance = 0.7f);
    Wave &BandPass(const Curve &hertz, float narrowness = 1);

    // Putting together
    Wave &Add(const Wave &other, float gain = 1,
        float at = 0);                 // beginning at that second; what would stick out makes the sound longer
    Wave &Multiply(const Wave &other); // as a tremolo or ring
    Wave &Raise(float by);             // for what others are multiplied with: 1 leaves them as they are
    Wave &Room(float seconds, float share); // many weak echoes, as between houses

    float Seconds() const;
    float Peak() const;
    /// To the ear, of the loudest eighth of a second, in decibels: a full sine of 1000 hertz has -3.
    float Loudness() const;
    float Power() const; // likewise, with the deep tones that the ear hardly counts
    std::vector<float> &Samples() { return samples; }
    const std::vector<float> &Samples() const { return samples; }

    /// Brought to the given peak. What does not loop begins and ends without a click.
    std::shared_ptr<const SoundClip> Clip(float peak = 0.9f) const;
    /// Brought to the given `Loudness`. What would thump loses its deepest tones, and peaks that would stick out are
    /// rounded off.
    std::shared_ptr<const SoundClip> ClipAsLoudAs(float decibels) const;

private:
    enum class Pass { Low, High, Band };
    static Wave Tuned(Shape shape, float seconds, const Curve &hertz, float phase, double factor);
    Wave &Filter(Pass pass, const Curve &hertz, float resonance);
    Wave Levelled() const; // without an offset, which would click at every beginning and end
    Wave NotTooDeep() const;
    std::shared_ptr<const SoundClip> Recorded(float gain) const;

    std::vector<float> samples;
    bool loops = false;
};

/// The clip that `make` gives, computed beside the game.
ClipPtr Beside(std::function<ClipPtr()> make);

/// Likewise, one for each kind of thing.
template <auto Make, class Kind> ClipPtr Beside(Kind kind) {
    static std::map<Kind, ClipPtr> clips;
    ClipPtr &clip = clips[kind];
    if (!clip) clip = Beside([kind] { return Make(kind); });
    return clip;
}

/// Around the player instead of in the middle of his head: one ear hears a sound that repeats a moment after the other.
ClipPtr BesideInStereo(float later, std::function<ClipPtr()> make);

}
