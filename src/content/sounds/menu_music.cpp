#include "content/sounds/menu_music.h"

#include "content/sounds/synthesizer.h"
#include "engine/sound.h"

namespace content {

namespace {

constexpr float Beat = 60.0f / 104, Bar = 4 * Beat, Swing = 0.035f; // the second of two short notes comes a little late
constexpr int Bars = 40;

float Hertz(int note) { return 440 * std::exp2(static_cast<float>(note - 69) / 12); }

/// Instruments keep the notes that they have played.
class Band {
public:
    Band() : song(Wave::Silence(Bar * Bars).Loop()) {}

    using Player = Wave (*)(int note, float seconds);
    void Play(Player player, int note, float beats, float at, float gain) {
        const float seconds = beats * Beat;
        const auto key = std::tuple{player, note, static_cast<int>(seconds * 1000)};
        auto found = played.find(key);
        if (found == played.end()) found = played.emplace(key, player(note, seconds)).first;
        const float place = at - std::floor(at);
        const float late = std::abs(place - 0.25f) < 0.01f || std::abs(place - 0.75f) < 0.01f ? Swing * Beat : 0;
        song.Add(found->second, gain, at * Beat + late);
    }
    Wave &Song() { return song; }

private:
    std::map<std::tuple<Player, int, int>, Wave> played;
    Wave song;
};

Wave Kick(int, float) {
    return Wave::Tone(Wave::Sine, 0.28f, {{0, 170}, {0.03f, 72}, {0.28f, 46}})
        .Strike(0.001f, 0.05f)
        .Add(Wave::Noise(0.01f, 1).LowPass(5000).Strike(0.0003f, 0.002f), 0.3f);
}
Wave Snare(int, float) {
    return Wave::Noise(0.2f, 2)
        .BandPass(2100, 0.5f)
        .Strike(0.001f, 0.028f)
        .Add(Wave::Tone(Wave::Sine, 0.12f, {{0, 250}, {0.05f, 185}}).Strike(0.001f, 0.022f), 0.6f);
}
Wave Rim(int, float) { return Wave::Noise(0.05f, 3).BandPass(1700, 4).Strike(0.0005f, 0.006f); }
Wave Hat(int open, float) {
    return Wave::Noise(open ? 0.3f : 0.06f, 4).HighPass(7800).Strike(0.0008f, open ? 0.05f : 0.009f);
}
Wave Shaker(int, float) { return Wave::Noise(0.09f, 5).BandPass(6200, 1).Gain({{0, 0}, {0.03f, 1}, {0.09f, 0}}); }

Wave Bass(int note, float seconds) {
    const float hertz = Hertz(note), length = seconds + 0.04f;
    return Wave::Tone(Wave::Saw, length, hertz)
        .LowPass({{0, 1100}, {0.08f, 420}, {length, 260}}, 1.3f)
        .Add(Wave::Tone(Wave::Sine, length, hertz), 0.9f)
        .Gain({{0, 0}, {0.006f, 1}, {seconds * 0.8f, 0.7f}, {length, 0}});
}

struct Partial {
    float hertz, gain, halfLife;
};

/// What rings after one blow. Each partial follows from its last two samples, which is much quicker than asking for
/// sines.
Wave Struck(float length, std::initializer_list<Partial> partials) {
    Wave wave = Wave::Silence(length);
    for (const auto &[hertz, gain, halfLife] : partials) {
        const double turn = 2 * Pi * hertz / SoundClip::Rate,
                     fading = std::exp2(-1.0 / (static_cast<double>(halfLife) * SoundClip::Rate));
        const double first = 2 * fading * std::cos(turn), second = fading * fading;
        double last = 0, now = gain * std::sin(turn);
        for (float &sample : wave.Samples()) {
            sample += static_cast<float>(last);
            const double next = first * now - second * last;
            last = now;
            now = next;
        }
    }
    return wave;
}

/// An electric piano: a struck fork and its bell.
Wave Keys(int note, float seconds) {
    const float hertz = Hertz(note);
    return Struck(seconds + 0.2f, {{hertz, 1, 0.5f}, {hertz * 2, 0.22f, 0.18f}, {hertz * 7, 0.06f, 0.03f}})
        .Fade(0.002f, 0.2f);
}

Wave Strings(int note, float seconds) {
    const float hertz = Hertz(note), length = seconds + 0.3f;
    return Wave::Tone(Wave::Saw, length, hertz * 0.997f)
        .Add(Wave::Tone(Wave::Saw, length, hertz * 1.004f, 0.3f))
        .LowPass(1500)
        .Gain({{0, 0}, {0.28f, 1}, {seconds, 0.9f}, {length, 0}});
}

/// A vibraphone for the tune; two close tones make it tremble.
Wave Vibes(int note, float seconds) {
    const float hertz = Hertz(note);
    return Struck(
        std::max(seconds, 0.5f) + 0.35f, {{hertz, 0.85f, 0.34f}, {hertz + 5, 0.2f, 0.34f}, {hertz * 4, 0.25f, 0.06f}})
        .Fade(0.001f, 0.25f);
}

/// A damped guitar through a wah pedal.
Wave Guitar(int note, float) {
    return Wave::Tone(Wave::Saw, 0.16f, Hertz(note))
        .BandPass({{0, 700}, {0.06f, 1900}, {0.16f, 800}}, 2.5f)
        .Strike(0.002f, 0.035f);
}

struct Chord {
    int root; // of the bass
    std::array<int, 4> tones;
};
constexpr Chord Dm9{38, {53, 57, 60, 64}}, Gm9{43, {53, 58, 62, 65}}, A7{45, {55, 58, 61, 65}},
    Bb{46, {53, 57, 62, 65}}, Em{40, {55, 58, 62, 64}}, C9{36, {52, 58, 62, 67}}, F9{41, {52, 57, 60, 67}},
    Am7{45, {55, 60, 64, 67}};
constexpr std::array<Chord, 8> Verse{Dm9, Dm9, Gm9, A7, Dm9, Bb, Em, A7}, Chorus{Bb, C9, Am7, Dm9, Gm9, C9, F9, A7};

struct Tone {
    float at; // beats from the part's start
    int note;
    float beats;
};
const std::vector<Tone> VerseTune{{0.5f, 69, 0.5f}, {1, 74, 0.5f}, {1.5f, 77, 1}, {2.5f, 76, 1}, {3.5f, 74, 0.5f},
    {4, 72, 0.5f}, {4.5f, 74, 2.5f}, {8.5f, 70, 0.5f}, {9, 74, 0.5f}, {9.5f, 77, 1}, {10.5f, 79, 1}, {11.5f, 77, 0.5f},
    {12, 76, 1}, {13, 73, 2}, {16.5f, 69, 0.5f}, {17, 74, 0.5f}, {17.5f, 77, 1}, {18.5f, 81, 1}, {19.5f, 79, 0.5f},
    {20, 77, 0.5f}, {20.5f, 76, 0.5f}, {21, 74, 2}, {23, 77, 1}, {24, 79, 1}, {25, 82, 1}, {26, 81, 1}, {27, 79, 1},
    {28, 76, 1.5f}, {29.5f, 77, 0.5f}, {30, 76, 0.5f}, {30.5f, 73, 1.5f}};
const std::vector<Tone> ChorusTune{{0, 74, 2}, {2, 77, 2}, {4, 76, 3}, {7, 79, 1}, {8, 72, 2}, {10, 76, 2}, {12, 77, 3},
    {15, 69, 1}, {16, 70, 1}, {17, 74, 1}, {18, 79, 2}, {20, 76, 2}, {22, 72, 1}, {23, 70, 1}, {24, 69, 2}, {26, 72, 1},
    {27, 77, 1}, {28, 76, 2}, {30, 73, 2}};

void PlayPart(Band &band, int firstBar, const std::array<Chord, 8> &chords, const std::vector<Tone> *tune,
    Band::Player lead, bool drums, bool chorus) {
    for (int bar = 0; bar < 8; ++bar) {
        const float at = 4.0f * static_cast<float>(firstBar + bar);
        const Chord &chord = chords[static_cast<std::size_t>(bar)];
        const int next = chords[static_cast<std::size_t>((bar + 1) % 8)].root;
        const bool last = bar == 7;

        for (const auto &[step, note, beats] :
            {Tone{0, chord.root, 0.7f}, {0.75f, chord.root, 0.25f}, {1.5f, chord.root + 12, 0.4f},
                {2, chord.root + 7, 0.6f}, {2.75f, chord.root, 0.3f}, {3.5f, next - 1, 0.45f}})
            band.Play(Bass, note, beats, at + step, 0.52f);

        for (int tone : chord.tones) {
            if (chorus) band.Play(Strings, tone + 12, 4, at, 0.035f);
            band.Play(Keys, tone, chorus ? 1.4f : 0.9f, at, 0.15f);
            band.Play(Keys, tone, 0.4f, at + 1.5f, 0.12f);
            band.Play(Keys, tone, 0.9f, at + (bar % 2 ? 2.75f : 2.5f), 0.11f);
        }
        if (!drums) {
            for (int i = 0; i < 8; ++i)
                band.Play(Shaker, 0, 0.1f, at + 0.5f * static_cast<float>(i), i % 2 ? 0.12f : 0.07f);
            band.Play(Rim, 0, 0.1f, at + 1, 0.3f);
            band.Play(Rim, 0, 0.1f, at + 3, 0.3f);
            continue;
        }
        for (float beat : {0.0f, 1.75f, 2.5f})
            band.Play(Kick, 0, 0.1f, at + beat, 0.85f);
        for (float beat : {1.0f, 3.0f})
            band.Play(Snare, 0, 0.1f, at + beat, 0.42f);
        band.Play(Snare, 0, 0.1f, at + 2.25f, 0.07f);
        if (last)
            for (float beat : {3.25f, 3.5f, 3.75f})
                band.Play(Snare, 0, 0.1f, at + beat, 0.2f + 0.2f * (beat - 3));
        for (int i = 0; i < 16; ++i) {
            const bool open = i == 14;
            band.Play(Hat, open, 0.1f, at + 0.25f * static_cast<float>(i),
                open         ? 0.09f
                : i % 4 == 2 ? 0.13f
                : i % 2      ? 0.04f
                             : 0.08f);
        }
        if (!chorus)
            for (float beat : {0.75f, 1.25f, 2.25f, 3.25f, 3.75f})
                band.Play(Guitar, chord.tones[2] + 12, 0.2f, at + beat, 0.11f);
    }
    if (tune)
        for (const Tone &tone : *tune)
            band.Play(lead, tone.note, tone.beats, 4.0f * static_cast<float>(firstBar) + tone.at, 0.26f);
}

}

ClipPtr MakeMenuMusic() {
    Band band;
    PlayPart(band, 0, Verse, nullptr, Vibes, false, false);
    PlayPart(band, 8, Verse, &VerseTune, Vibes, true, false);
    PlayPart(band, 16, Chorus, &ChorusTune, Vibes, true, true);
    PlayPart(band, 24, Verse, &VerseTune, Vibes, true, false);
    PlayPart(band, 32, Chorus, &ChorusTune, Keys, true, true);
    return band.Song().Clip(0.85f);
}

}
