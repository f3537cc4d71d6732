/*
 * Builds sounds as arrays of float samples and turns them into 16-bit clips. A generator such as
 * Tone or Noise fills a wave, operations change it in place and return it for chaining, and Clip
 * or ClipAsLoudAs ends the chain on a copy, so the wave itself stays as it was. The loops flag
 * steers later steps: Filter, Add and Recorded act differently once it is set, so Loop belongs
 * before them. Randomness comes from given seeds, so the same calls give the same sound again.
 */
#include "content/sounds/synthesizer.h"

#include "engine/sound.h"

#include <algorithm>
#include <cmath>
#include <random>

namespace content {

namespace {

constexpr float Rate = SoundClip::Rate;

// Rounds to the nearest sample and takes negative times as zero, which keeps the cast to an
// unsigned type valid.
std::size_t SampleCount(float seconds) { return static_cast<std::size_t>(std::lround(std::max(seconds, 0.0f) * Rate)); }

float TimeOf(std::size_t sample) { return static_cast<float>(sample) / Rate; }

// Rounds off a jump at the given phase, so that high tones do not whistle
float SoftenedJump(float phase, float step) {
    // Just after the jump the correction climbs from -1 to 0 within one step; just before it,
    // further down, it climbs from 0 to 1. Added to a wave that leaps from -1 to 1, it makes both
    // sides meet at 0.
    if (phase < step) {
        const float t = phase / step;
        return t + t - t * t - 1;
    }
    if (phase > 1 - step) {
        const float t = (phase - 1) / step;
        return t * t + t + t + 1;
    }
    return 0;
}

float ShapeAt(Wave::Shape shape, float phase, float step) {
    switch (shape) {
    case Wave::Sine:
        return std::sin(phase * 2 * Pi);
    case Wave::Triangle:
        // Runs from -1 at phase 0 up to 1 at phase 0.5 and back. It has corners but no jump, so it
        // needs no softening.
        return 1 - 4 * std::abs(phase - 0.5f);
    case Wave::Saw:
        return 2 * phase - 1 - SoftenedJump(phase, step);
    case Wave::Square: {
        // The square also falls in the middle of a turn. Shifting the phase by half a turn puts
        // that edge at 0, where SoftenedJump expects it; it is subtracted because this jump goes
        // down.
        const float half = phase < 0.5f ? phase + 0.5f : phase - 0.5f;
        return (phase < 0.5f ? 1.0f : -1.0f) + SoftenedJump(phase, step) - SoftenedJump(half, step);
    }
    }
    return 0;
}

}

Curve Curve::Wandering(float seconds, float step, float least, float most, unsigned seed) {
    std::minstd_rand random(seed);
    std::vector<Vec2> points;
    // Stops half a step before the end, so that the closing point does not crowd the last random
    // one. With 1 second and steps of 0.3, points lie at 0, 0.3 and 0.6, then at 1.
    for (float at = 0; at < seconds - step / 2; at += step)
        points.emplace_back(at, Lerp(least, most, static_cast<float>(random()) / static_cast<float>(random.max())));
    // Ending on the first value lets the curve repeat without a leap. A time of half a step or
    // less leaves no random points, and the curve is then constantly `least`.
    points.emplace_back(seconds, points.empty() ? least : points.front().y);
    return Curve(std::move(points));
}

// Before the first point and after the last the curve holds their values; without points it is 0.
// The points must be sorted by time, since they are searched by halving.
float Curve::At(float seconds) const {
    if (points.empty()) return 0;
    if (seconds <= points.front().x) return points.front().y;
    const auto next =
        std::lower_bound(points.begin(), points.end(), seconds, [](Vec2 point, float time) { return point.x < time; });
    if (next == points.end()) return points.back().y;
    // There is a point before `next`, because times up to the first point have already returned.
    const Vec2 last = *std::prev(next);
    return Lerp(last.y, next->y, InverseLerp(last.x, next->x, seconds));
}

Wave Wave::Silence(float seconds) {
    Wave wave;
    wave.samples.resize(SampleCount(seconds));
    return wave;
}

Wave Wave::Tone(Shape shape, float seconds, const Curve &hertz, float phase) {
    return Tuned(shape, seconds, hertz, phase, 1);
}

Wave Wave::LoopTone(Shape shape, float seconds, const Curve &hertz) {
    // Adds up the turns that the tone would make, then scales the pitch so that they come to a
    // whole number, at least one. 180.6 turns become 181 by a factor of about 1.0022, too little
    // to hear as out of tune.
    double turns = 0;
    const std::size_t count = SampleCount(seconds);
    for (std::size_t i = 0; i < count; ++i)
        turns += hertz.At(TimeOf(i)) / Rate;
    return Tuned(shape, seconds, hertz, 0, turns > 0 ? std::max(std::round(turns), 1.0) / turns : 1).Loop();
}

Wave Wave::Tuned(Shape shape, float seconds, const Curve &hertz, float phase, double factor) {
    Wave wave = Silence(seconds);
    // The phase is summed from sample to sample instead of computed as hertz times time, so a
    // changing pitch bends smoothly. Double precision keeps the sum exact over long sounds.
    double turns = phase;
    for (std::size_t i = 0; i < wave.samples.size(); ++i) {
        // The lower limit keeps the step positive, so the phase moves forward even where the curve
        // reaches zero or below.
        const float step = std::max(static_cast<float>(hertz.At(TimeOf(i)) * factor), 0.01f) / Rate;
        wave.samples[i] = ShapeAt(shape, static_cast<float>(turns - std::floor(turns)), step);
        turns += step;
    }
    return wave;
}

Wave Wave::Noise(float seconds, unsigned seed) {
    Wave wave = Silence(seconds);
    std::minstd_rand random(seed);
    for (float &sample : wave.samples)
        sample = static_cast<float>(random()) / static_cast<float>(random.max()) * 2 - 1;
    return wave;
}

Wave Wave::Crackle(float seconds, const Curve &perSecond, unsigned seed) {
    Wave wave = Silence(seconds);
    std::minstd_rand random(seed);
    const auto share = [&] { return static_cast<float>(random()) / static_cast<float>(random.max()); };
    for (std::size_t i = 0; i < wave.samples.size(); ++i) {
        // The wanted clicks per second divided by the sample rate give the chance of a click at
        // this sample.
        if (share() >= perSecond.At(TimeOf(i)) / Rate) continue;
        const float strength = share();
        // Squaring makes weak clicks more common than strong ones: a draw of 0.5 gives 0.25. The
        // last draw picks the sign.
        wave.samples[i] = strength * strength * (share() < 0.5f ? -1.0f : 1.0f);
    }
    return wave;
}

Wave Wave::Pulses(float seconds, const Curve &hertz, float unrest, unsigned seed) {
    Wave wave = Silence(seconds);
    std::minstd_rand random(seed);
    const auto between = [&](float spread) {
        return 1 + spread * (2 * static_cast<float>(random()) / static_cast<float>(random.max()) - 1);
    };
    const float open = 0.68f - 0.2f * unrest; // share of a turn; then it snaps shut
    float phase = 0, pace = 1, strength = 1;
    bool weak = false;
    for (std::size_t i = 0; i < wave.samples.size(); ++i) {
        // The upper limit of a fifth of a turn makes one subtraction enough to wrap the phase
        // below; the lower one keeps it moving.
        const float step = Clamp(hertz.At(TimeOf(i)) * pace / Rate, 0.00001f, 0.2f);
        // `share` is the progress through the open part, `sinceShut` the phase counted from the
        // moment of closing, wrapped to stay within a turn.
        const float share = phase / open, sinceShut = phase < open ? phase + 1 - open : phase - open;
        // While open, the curve rises to a third, crosses zero at two thirds and ends at -1, which
        // balances out to no offset. Closing then leaps from -1 to 0, a jump of 1 and not 2, hence
        // half of SoftenedJump.
        wave.samples[i] =
            strength * ((share < 1 ? 2 * share - 3 * share * share : 0) + 0.5f * SoftenedJump(sinceShut, step));
        if ((phase += step) < 1) continue;
        phase -= 1;
        // Pace and strength are drawn once a turn, so a single pulse keeps its form. Every other
        // pulse is weaker as unrest grows, by 35 percent at 1, which adds roughness an octave
        // below the pitch. At unrest 1 the pace strays by up to 5.6 percent, at 0 by 0.6.
        weak = !weak;
        pace = between(0.006f + 0.05f * unrest * unrest);
        strength = between(0.04f + 0.25f * unrest) * (weak ? 1 - 0.35f * unrest * unrest : 1);
    }
    return wave;
}

Wave &Wave::Loop() {
    loops = true;
    return *this;
}

Wave &Wave::Gain(const Curve &factor) {
    for (std::size_t i = 0; i < samples.size(); ++i)
        samples[i] *= factor.At(TimeOf(i));
    return *this;
}

Wave &Wave::Strike(float attack, float halfLife) {
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const float time = TimeOf(i);
        // With an attack of 0 the first branch is not taken, so nothing is divided by zero. With
        // 0.002 and 0.08 the level is a half at 0.082 seconds and a quarter at 0.162.
        samples[i] *= time < attack ? time / attack : std::exp2(-(time - attack) / halfLife);
    }
    return *this;
}

Wave &Wave::Drive(float amount) {
    for (float &sample : samples)
        sample = std::tanh(sample * amount);
    return *this;
}

Wave &Wave::Fade(float in, float out) {
    const float length = Seconds();
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const float time = TimeOf(i);
        if (time < in) samples[i] *= time / in;
        if (length - time < out) samples[i] *= (length - time) / out;
    }
    return *this;
}

Wave &Wave::LowPass(const Curve &hertz, float resonance) { return Filter(Pass::Low, hertz, resonance); }
Wave &Wave::HighPass(const Curve &hertz, float resonance) { return Filter(Pass::High, hertz, resonance); }
Wave &Wave::BandPass(const Curve &hertz, float narrowness) { return Filter(Pass::Band, hertz, narrowness); }

// A state variable filter: two memories yield low and band at once, and high is what remains of
// the input. It stays stable while the cutoff moves, which the curves rely on.
Wave &Wave::Filter(Pass pass, const Curve &hertz, float resonance) {
    const float damping = 1 / std::max(resonance, 0.05f);
    float memory1 = 0, memory2 = 0;
    // A loop is heard once before, so that the filter is already ringing from its end when it begins
    for (int round = loops ? 0 : 1; round < 2; ++round) {
        float g = 0, a1 = 0;
        for (std::size_t i = 0; i < samples.size(); ++i) {
            if (i % 16 == 0) {
                // The tangent grows without bound towards half the sample rate, so the cutoff is
                // held below that. It is renewed every 16 samples, which is often enough for
                // gliding curves and saves most of the tangents.
                g = std::tan(Pi * Clamp(hertz.At(TimeOf(i)), 5, Rate * 0.45f) / Rate);
                a1 = 1 / (1 + g * (g + damping));
            }
            const float input = samples[i];
            const float v3 = input - memory2;
            const float band = a1 * memory1 + g * a1 * v3;
            const float low = memory2 + g * a1 * memory1 + g * g * a1 * v3;
            memory1 = 2 * band - memory1;
            memory2 = 2 * low - memory2;
            // The first round over a loop fills the memories and must leave the samples alone, or
            // they would be filtered twice.
            if (round == 0) continue;
            samples[i] = pass == Pass::Low ? low : pass == Pass::Band ? band * damping : input - damping * band - low;
        }
    }
    return *this;
}

Wave &Wave::Add(const Wave &other, float gain, float at) {
    const std::size_t first = SampleCount(at);
    // A loop keeps its length, and what reaches past its end comes in again at the beginning.
    // Other waves grow first, so `place` does not wrap while they are being written.
    if (!loops && samples.size() < first + other.samples.size()) samples.resize(first + other.samples.size());
    if (samples.empty()) return *this;
    std::size_t place = first % samples.size();
    for (const float sample : other.samples) {
        samples[place] += sample * gain;
        if (++place == samples.size()) place = 0;
    }
    return *this;
}

Wave &Wave::Multiply(const Wave &other) {
    if (other.samples.empty()) return *this;
    // A shorter `other` is repeated to cover the whole wave.
    for (std::size_t i = 0; i < samples.size(); ++i)
        samples[i] *= other.samples[i % other.samples.size()];
    return *this;
}

Wave &Wave::Raise(float by) {
    for (float &sample : samples)
        sample += by;
    return *this;
}

Wave &Wave::Room(float seconds, float share) {
    const Wave dry = *this;
    Wave wet = dry;
    std::minstd_rand random(7);
    constexpr int Echoes = 24;
    for (int i = 0; i < Echoes; ++i) {
        // Time is cut into 24 equal slots with one echo at a random place in each, so they spread
        // evenly without a regular beat. Signs alternate, and the level falls by 2 to the power of
        // 5, to a thirty-second, over the given seconds.
        const float late = (static_cast<float>(i) + static_cast<float>(random() % 1000) / 1000) / Echoes;
        wet.Add(dry, (i % 2 ? -0.35f : 0.35f) * std::exp2(-5 * late), 0.011f + late * seconds);
    }
    wet.LowPass(2600);
    return Add(wet, share);
}

float Wave::Seconds() const { return TimeOf(samples.size()); }

float Wave::Peak() const {
    float peak = 0;
    for (const float sample : samples)
        peak = std::max(peak, std::abs(sample));
    return peak;
}

float Wave::Power() const {
    const std::size_t window = std::min(samples.size(), SampleCount(0.125f));
    double sum = 0, loudest = 0;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        sum += samples[i] * samples[i];
        // Takes out the sample that leaves the window, so `sum` covers the latest eighth of a
        // second without adding it all up again.
        if (i >= window) sum -= samples[i - window] * samples[i - window];
        loudest = std::max(loudest, sum);
    }
    // Divides by a full window even if the sound is shorter, so a brief click counts as quieter.
    // The tiny addend keeps silence at -120 instead of minus infinity.
    return 10 * std::log10(static_cast<float>(loudest) / static_cast<float>(SampleCount(0.125f)) + 1e-12f);
}

float Wave::Loudness() const {
    // The ear is deaf to the deep and the highest tones (A-weighting)
    Wave heard = *this;
    return heard.HighPass(20.6f, 0.5f).HighPass(281.9f, 0.333f).LowPass(12194, 0.5f).Power() + 2;
}

Wave Wave::Levelled() const {
    Wave wave = *this;
    return wave.HighPass(20);
}

/// On headphones one feels what the ear hardly counts: a step would thump harder than a shot.
Wave Wave::NotTooDeep() const {
    constexpr float Most = 4.5f, Lowest = 60, Highest = 400; // decibels of power above the loudness; hertz
    Wave wave = *this;
    // Each try filters the original afresh, so that filters do not pile up. The cutoff climbs from
    // 60 hertz by a fifth at a time and ends at about 372 at most, even if the sound is still too
    // deep.
    for (float hertz = Lowest; hertz < Highest && wave.Power() - wave.Loudness() > Most; hertz *= 1.2f)
        wave = Wave(*this).HighPass(hertz);
    return wave;
}

std::shared_ptr<const SoundClip> Wave::ClipAsLoudAs(float decibels) const {
    Wave wave = Levelled().NotTooDeep();
    // Loudness must be measured after the deep tones are gone. 6 decibels too quiet gives a factor
    // of about 2.
    wave.Gain(std::pow(10.0f, (decibels - wave.Loudness()) / 20));
    constexpr float Knee = 0.6f;
    for (float &sample : wave.samples) {
        const float beyond = std::abs(sample) - Knee;
        // Up to 0.6 nothing changes; beyond it samples bend towards 0.98 without passing it, so
        // 1.0 becomes about 0.9. The bend joins at the same slope, which avoids a harsh edge.
        if (beyond > 0) sample = std::copysign(Knee + (0.98f - Knee) * std::tanh(beyond / (0.98f - Knee)), sample);
    }
    return wave.Recorded(1);
}

std::shared_ptr<const SoundClip> Wave::Clip(float peak) const {
    const Wave wave = Levelled();
    const float found = wave.Peak();
    return wave.Recorded(found > 0 ? peak / found : 0);
}

// The caller must choose a gain that keeps samples within -1 and 1, since the cast to 16 bits does
// not limit them. A loop is not faded, as that would leave a gap at its seam.
std::shared_ptr<const SoundClip> Wave::Recorded(float gain) const {
    Wave wave = *this;
    if (!loops) wave.Fade(0.001f, std::min(0.01f, Seconds() / 4));
    std::vector<std::int16_t> result;
    result.reserve(wave.samples.size());
    for (const float sample : wave.samples)
        result.push_back(static_cast<std::int16_t>(std::lround(sample * gain * 32767)));
    return std::make_shared<const SoundClip>(std::move(result));
}

ClipPtr Beside(std::function<ClipPtr()> make) {
    // The lambda returns the samples by value, so they are copied before the temporary clip goes
    // away.
    return SoundClip::Beside([make = std::move(make)] { return make()->Samples(); });
}

ClipPtr BesideInStereo(float later, std::function<ClipPtr()> make) {
    return SoundClip::Beside(
        [later, make = std::move(make)] {
            const ClipPtr whole = make();
            const SoundClip::Recording &left = whole->Samples();
            SoundClip::Recording both;
            both.reserve(left.size() * 2);
            for (std::size_t i = 0; i < left.size(); ++i) {
                both.push_back(left[i]);
                // Left and right samples alternate. The right one is read `later` seconds further
                // on and wraps at the end, which is why the sound must repeat cleanly.
                both.push_back(left[(i + static_cast<std::size_t>(later * SoundClip::Rate)) % left.size()]);
            }
            return both;
        },
        2);
}

}
