#include "content/tour/recording.h"

#include "engine/sound.h"

#include <cmath>
#include <fstream>

namespace content {

void Recording::Go(Tour &tour, float seconds) {
    for (float t = 0; t < seconds; t += Tour::frame) {
        tour.Wait(Tour::frame);
        const std::vector<float> &heard = Sound::Heard();
        for (std::size_t i = 0; i < heard.size(); ++i)
            sides[i % 2].Samples().push_back(heard[i]);
    }
}

static float Power(const Wave &side) { return std::pow(10.0f, side.Loudness() / 10); }

float Recording::Loudness() const { return 10 * std::log10((Power(sides[0]) + Power(sides[1])) / 2); }
float Recording::Loudness(float hertz) const {
    constexpr float Narrow = 4;
    Recording near = *this;
    for (Wave &side : near.sides)
        side.BandPass(hertz, Narrow);
    return near.Loudness();
}
float Recording::Lean() const { return std::abs(sides[0].Loudness() - sides[1].Loudness()); }
float Recording::Peak() const { return std::max(sides[0].Peak(), sides[1].Peak()); }

float Recording::Silence() const {
    constexpr float Nothing = 1.0f / 32768;
    std::size_t now = 0, longest = 0;
    for (std::size_t i = 0; i < sides[0].Samples().size(); ++i) {
        const bool silent = std::abs(sides[0].Samples()[i]) < Nothing && std::abs(sides[1].Samples()[i]) < Nothing;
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
        most = std::max(most, std::abs(sum) / static_cast<double>(std::max<std::size_t>(side.Samples().size(), 1)));
    }
    return static_cast<float>(most);
}

void Recording::Save(const std::string &path) const {
    std::ofstream file(path, std::ios::binary);
    const auto write = [&](auto value) { file.write(reinterpret_cast<const char *>(&value), sizeof(value)); };
    const auto count = static_cast<std::uint32_t>(sides[0].Samples().size());
    constexpr std::uint16_t Channels = 2, Bytes = 2, Plain = 1;
    const std::uint32_t size = count * Channels * Bytes;
    file << "RIFF";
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

}
