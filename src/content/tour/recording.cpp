/*
 * Records what is heard while the tour runs, as one wave per ear, and measures it: loudness, tone,
 * silence, offset, and where a known clip occurs. Listening opens the sound for its own lifetime,
 * makes or takes recordings, saves them if the tour has a folder and prints their loudness. Faults
 * are gathered along the way, and Finish throws them together, so one bad sound does not hide the
 * next.
 */
#include "content/tour/recording.h"

#include "engine/app.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <numeric>
#include <stdexcept>

namespace content {

void Recording::Go(Tour &tour, float seconds) {
    // Repeated calls append. Samples come interleaved: even indexes belong to the first side, odd
    // ones to the second. The time is rounded up to whole frames.
    for (float t = 0; t < seconds; t += Tour::frame) {
        tour.Wait(Tour::frame);
        const std::vector<float> &heard = Sound::Heard();
        for (std::size_t i = 0; i < heard.size(); ++i)
            sides[i % 2].Samples().push_back(heard[i]);
    }
}

static float Power(const Wave &side) { return std::pow(10.0f, side.Loudness() / 10); }

// Decibels cannot be averaged directly, so both sides are turned into power first: 60 and 50 dB
// give (1000000 + 100000) / 2 = 550000, which is 57.4 dB.
float Recording::Loudness() const { return 10 * std::log10((Power(sides[0]) + Power(sides[1])) / 2); }
float Recording::Loudness(float hertz) const {
    constexpr float Narrow = 4;
    // A copy, because BandPass changes the wave in place and this recording must stay whole for
    // later measures.
    Recording near = *this;
    for (Wave &side : near.sides)
        side.BandPass(hertz, Narrow);
    return near.Loudness();
}
float Recording::Differs(const Recording &other) const {
    float most = 0;
    // Seven octaves, from 125 to 8000 Hz; the greatest difference counts, not the mean.
    for (float hertz = 125; hertz <= 8000; hertz *= 2)
        most = std::max(most, std::abs(Loudness(hertz) - other.Loudness(hertz)));
    return most;
}
float Recording::Lean() const { return std::abs(sides[0].Loudness() - sides[1].Loudness()); }
float Recording::Peak() const { return std::max(sides[0].Peak(), sides[1].Peak()); }

/// The ear tells a sound from all that has other tones, so only what is near its own counts. Its beginning and half of
/// the samples are enough.
std::vector<Recording::Heard> Recording::Find(const SoundClip &sound) const {
    constexpr float Likeness = 0.35f, Beginning = 0.5f; // noise alone is never as like to it; seconds
    constexpr std::size_t Step = 2;
    Wave both = sides[0], wanted = Wave::Silence(std::min(sound.Length(), Beginning));
    both.Add(sides[1]);
    int crossings = 0;
    for (std::size_t i = 0; i < wanted.Samples().size(); ++i) {
        wanted.Samples()[i] = static_cast<float>(sound.Samples()[i]);
        crossings += i > 0 && (wanted.Samples()[i] < 0) != (wanted.Samples()[i - 1] < 0);
    }
    // A tone crosses zero twice in each cycle: 440 crossings in 0.5 seconds make 440 / 2 / 0.5 =
    // 440 Hz.
    const float hertz = static_cast<float>(crossings) / 2 / wanted.Seconds();
    // Recording and clip must pass the same filter and the same thinning, or their samples could
    // not be compared one to one.
    const auto sketch = [=](Wave &wave) {
        wave.BandPass(hertz, 2);
        std::vector<float> made;
        for (std::size_t i = 0; i < wave.Samples().size(); i += Step)
            made.push_back(wave.Samples()[i]);
        return made;
    };
    const std::vector<float> all = sketch(both), one = sketch(wanted);
    // The sum starts a little above zero, so that silence does not lead to a division by zero
    // below.
    const auto power = [](auto first, auto last) { return std::inner_product(first, last, first, 1e-9f); };
    const auto size = static_cast<std::ptrdiff_t>(one.size());
    const float own = power(one.begin(), one.end());
    std::vector<Heard> found;
    float best = 0;
    // Tries each place where the whole beginning still fits; a recording shorter than that yields
    // an empty list.
    for (auto from = all.begin(); all.end() - from >= size; ++from) {
        // The correlation is divided by both powers, so it measures likeness of shape, whatever
        // the loudness: 1 is the same shape, 0 is unrelated.
        const float like =
            std::inner_product(one.begin(), one.end(), from, 0.0f) / std::sqrt(own * power(from, from + size));
        if (like < Likeness) continue;
        const float at = static_cast<float>((from - all.begin()) * static_cast<std::ptrdiff_t>(Step)) / SoundClip::Rate;
        // Neighbouring places match the same occurrence too. Within one length of the last hit
        // only a better match replaces it; further on a new hit begins.
        const bool same = !found.empty() && at - found.back().at < wanted.Seconds();
        if (same && like <= best) continue;
        if (!same) found.emplace_back();
        best = like;
        // The squared likeness is the sound's share of the power there, the rest is everything
        // else: 0.5 gives 0.25 / 0.75, or -4.8 dB. The lower bound caps a perfect match at 60 dB.
        found.back() = {at, 10 * std::log10(like * like / std::max(1 - like * like, 1e-6f))};
    }
    return found;
}

float Recording::Silence() const {
    constexpr float Nothing = 1.0f / 32768;
    std::size_t now = 0, longest = 0;
    for (std::size_t i = 0; i < sides[0].Samples().size(); ++i) {
        const bool silent = std::abs(sides[0].Samples()[i]) < Nothing && std::abs(sides[1].Samples()[i]) < Nothing;
        // A sample counts only if both sides are silent; the first that is not sets the run back
        // to zero.
        longest = std::max(longest, now = silent ? now + 1 : 0);
    }
    return static_cast<float>(longest) / SoundClip::Rate;
}

float Recording::Offset() const {
    double most = 0;
    for (const Wave &side : sides) {
        double sum = 0;
        for (const float sample : side.Samples())
            sum += sample;
        // The mean of each side, and the larger of the two without its sign. An empty recording
        // gives 0 rather than a division by zero.
        most = std::max(most, std::abs(sum) / static_cast<double>(std::max<std::size_t>(side.Samples().size(), 1)));
    }
    return static_cast<float>(most);
}

void Recording::Save(const std::string &path) const {
    std::ofstream file(path, std::ios::binary);
    // The type of each value decides how many bytes are written, so the casts below are part of
    // the file's layout.
    const auto write = [&](auto value) { file.write(reinterpret_cast<const char *>(&value), sizeof(value)); };
    const auto count = static_cast<std::uint32_t>(sides[0].Samples().size());
    constexpr std::uint16_t Channels = 2, Bytes = 2, Plain = 1;
    const std::uint32_t size = count * Channels * Bytes;
    file << "RIFF";
    // 36 is what follows this field before the samples: 4 bytes of WAVE, 8 + 16 of the format
    // chunk and 8 of the data chunk's head.
    write(size + 36);
    file << "WAVEfmt ";
    write(std::uint32_t{16});
    write(Plain);
    write(Channels);
    write(std::uint32_t{SoundClip::Rate});
    write(std::uint32_t{SoundClip::Rate} * Channels * Bytes);
    write(static_cast<std::uint16_t>(Channels * Bytes));
    write(static_cast<std::uint16_t>(Bytes * 8));
    file << "data";
    write(size);
    for (std::uint32_t i = 0; i < count; ++i)
        for (const Wave &side : sides)
            write(static_cast<std::int16_t>(std::lround(Clamp(side.Samples()[i], -1, 1) * 32767)));
}

// Listening

Listening::Listening(Tour &tour) : tour(tour) {
    AppOptions options = App::Options();
    options.sound = true;
    phase::OpenSound(options);
}
Listening::~Listening() { phase::CloseSound(); }

const Recording &Listening::Record(const std::string &name, float seconds) {
    Recording recording;
    recording.Go(tour, seconds);
    return Keep(name, std::move(recording));
}

const Recording &Listening::Keep(const std::string &name, Recording recording) {
    // The returned reference points to this member, so the next Keep or Record overwrites it; copy
    // a recording to compare it with a later one.
    last = std::move(recording);
    if (!tour.Folder().empty()) last.Save((std::filesystem::path(tour.Folder()) / (name + ".wav")).string());
    // The line stays open so that the caller can add its own findings; Measure just ends it.
    fmt::print("{}: {:.1f} dB(A), peak {:.2f}", name, last.Loudness(), last.Peak());
    if (last.Peak() > 1.0001f) Complain(name + " is louder than can be played");
    return last;
}

float Listening::Measure(const std::string &name, float seconds) {
    const float loud = Record(name, seconds).Loudness();
    fmt::print("\n");
    return loud;
}

void Listening::Finish() const {
    if (!faults.empty()) throw std::runtime_error(fmt::format("{}", fmt::join(faults, "; ")));
}

}
