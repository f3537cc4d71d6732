/*
 * Composes the menu's music as tables of notes and renders it into one looping stereo clip.
 * MakeMenuMusic lists the parts; PlayPart goes through a part bar by bar and sends drums, bass,
 * chords and tune to Band::Play, with all times in beats. Band renders each distinct note once,
 * then mixes it into two ears and a shared room channel that feeds the echoes. Record must come
 * last, and once, because it mixes the room into the ears in place before it levels and packs the
 * samples.
 */
#include "content/sounds/menu_music.h"

#include "content/sounds/noises.h"
#include "content/sounds/synthesizer.h"
#include "engine/sound.h"

#include <random>

/// A lazy heist in D minor: bass, drums and an electric piano throughout, with a vibraphone, a wah guitar, brass and
/// strings that come and go.
namespace content {

namespace {

// Beat and Bar are in seconds, about 0.577 and 2.308. Swing is a share of a beat, about 20 ms.
constexpr float Beat = 60.0f / 104, Bar = 4 * Beat, Swing = 0.035f; // the second of two short notes comes a little late
// PartBars also sizes the chord tables. Together they fix the length of the loop: 6 * 8 = 48 bars,
// or 110.8 s.
constexpr int PartBars = 8, Parts = 6;

/// Where an instrument stands: -1 left to 1 right, and how much of it the room throws back.
struct Place {
    float side, room;
};

/// The room answers each ear with other echoes. It is heard once before, so that the end rings on into the beginning.
void Reverberate(const Wave &sent, Wave &ear, bool right) {
    // A ring buffer. The sample at the cursor was written one full length ago, so reading it,
    // overwriting it and stepping on gives a delay of exactly that many samples.
    struct Delay {
        std::vector<float> line;
        std::size_t at = 0;
        float dull = 0;
        explicit Delay(int samples) : line(static_cast<std::size_t>(samples)) {}
        void Next() { at = at + 1 == line.size() ? 0 : at + 1; }
    };
    // The right ear's delays are 23 samples longer, so its echoes differ from the left's and the
    // room sounds wide.
    const int wider = right ? 23 : 0;
    std::vector<Delay> combs, spreads;
    for (const int samples : {1557, 1617, 1491, 1422})
        combs.emplace_back(samples + wider);
    for (const int samples : {556, 225})
        spreads.emplace_back(samples + wider);
    // The delays keep their contents between the rounds. The first only fills them with the end of
    // the song; the second writes to the ear, which must be at least as long as what was sent.
    for (int round = 0; round < 2; ++round)
        for (std::size_t i = 0; i < sent.Samples().size(); ++i) {
            float echo = 0;
            // The combs run side by side and their echoes are summed. Dulling what comes back
            // makes high tones die first, and the factor 0.8 keeps the feedback fading: after ten
            // trips about a tenth is left.
            for (Delay &comb : combs) {
                float &oldest = comb.line[comb.at];
                comb.dull = Lerp(oldest, comb.dull, 0.3f);
                echo += oldest;
                oldest = sent.Samples()[i] + 0.8f * comb.dull;
                comb.Next();
            }
            // These run one after the other, each taking the last one's output, and scatter single
            // echoes into a dense tail.
            for (Delay &spread : spreads) {
                float &oldest = spread.line[spread.at];
                const float late = oldest;
                oldest = echo + 0.5f * late;
                echo = late - echo;
                spread.Next();
            }
            if (round == 1) ear.Samples()[i] += 0.25f * echo;
        }
}

/// Instruments keep the notes that they have played.
class Band {
public:
    using Player = Wave (*)(int note, float seconds);

    // Start and length are in beats, the start counted from the beginning of the song.
    void Play(Player player, int note, float beats, float at, float gain, Place place) {
        const float seconds = beats * Beat;
        // A note is rendered once for each player, pitch and length in whole milliseconds: 0.9
        // beats become 519. A player must therefore depend on its arguments alone, as its first
        // wave serves all later strokes with that key.
        const auto key = std::tuple{player, note, static_cast<int>(seconds * 1000)};
        auto found = played.find(key);
        if (found == played.end()) found = played.emplace(key, player(note, seconds)).first;
        // Only notes a quarter or three quarters into a beat are delayed, as at 33.75. The
        // tolerance of 0.01 absorbs rounding in the sums that led to the time.
        const float between = at - std::floor(at);
        const float late = std::abs(between - 0.25f) < 0.01f || std::abs(between - 0.75f) < 0.01f ? Swing * Beat : 0;
        // The factor runs from 0.9 to just under 1.1. One random number is drawn per note, so
        // adding or moving a note changes the touch of those after it.
        const float touch = gain * (0.9f + 0.2f * static_cast<float>(random() % 1000) / 1000); // no two strokes alike
        // Side -1 to 1 becomes an angle from 0 to a quarter turn. Squares of cosine and sine add
        // up to 1, so a note keeps its power wherever it stands; in the middle both ears get 0.71.
        const float turn = (place.side + 1) * Pi / 4, second = at * Beat + late;
        ears[0].Add(found->second, touch * std::cos(turn), second);
        ears[1].Add(found->second, touch * std::sin(turn), second);
        // The room gets the note without its side; Reverberate makes the difference between the
        // ears.
        if (place.room > 0) room.Add(found->second, touch * place.room, second);
    }

    ClipPtr Record(float decibels) {
        for (int ear = 0; ear < 2; ++ear) {
            Reverberate(room, ears[ear], ear == 1);
            // The filters change a wave in place, so the treble is taken from a copy and added
            // back on top of the whole.
            const Wave air = Wave(ears[ear]).HighPass(1400, 0.6f);
            ears[ear].Add(air, 1.9f).HighPass(60); // a phone's loudspeaker has no more below
        }
        // One gain for both ears, taken from the louder, keeps the balance between them. If that
        // ear is 6 decibels below the target, the factor is about 2.
        const float gain = std::pow(10.0f, (decibels - std::max(ears[0].Loudness(), ears[1].Loudness())) / 20);
        SoundClip::Recording samples;
        samples.reserve(ears[0].Samples().size() * 2);
        // Samples alternate left and right, as the two channels of the clip need. Tamed stays
        // within 0.9, so the product is at most about 29490 and fits 16 bits.
        for (std::size_t i = 0; i < ears[0].Samples().size(); ++i)
            for (const Wave &ear : ears)
                samples.push_back(static_cast<std::int16_t>(std::lround(Tamed(ear.Samples()[i] * gain) * 32767)));
        return std::make_shared<const SoundClip>(std::move(samples), 2);
    }

private:
    static float Tamed(float sample) {
        // Up to the knee a sample passes unchanged; beyond it the rise flattens towards 0.9. The
        // curve has slope 1 at the knee, so there is no audible corner: 0.7 becomes 0.685 and 1.5
        // becomes 0.895.
        constexpr float Knee = 0.5f, Most = 0.9f;
        const float beyond = std::abs(sample) - Knee;
        return beyond > 0 ? std::copysign(Knee + (Most - Knee) * std::tanh(beyond / (Most - Knee)), sample) : sample;
    }
    // Both ears and the room start from this, equally long; Reverberate walks ear and room with
    // one index.
    static Wave Song() { return Wave::Silence(Bar * PartBars * Parts).Loop(); }

    std::map<std::tuple<Player, int, int>, Wave> played;
    // The fixed seed makes the song come out the same each time.
    std::minstd_rand random{3};
    Wave ears[2]{Song(), Song()}, room = Song();
};

// Drums

Wave Kick(int, float) {
    return Wave::Tone(Wave::Sine, 0.28f, {{0, 190}, {0.03f, 78}, {0.28f, 50}})
        .Strike(0.001f, 0.045f)
        .Add(Wave::Noise(0.012f, 1).BandPass(3200, 0.6f).Strike(0.0003f, 0.003f), 0.6f);
}
// Four bursts 9 ms apart sound like several hands; only the last, at 27 ms, rings on. Each has its
// own seed, so they don't sound like one noise echoed.
Wave Clap(int, float) {
    Wave hands = Wave::Silence(0);
    for (unsigned i = 0; i < 4; ++i)
        hands.Add(Hit(1500 + 150 * static_cast<float>(i), i == 3 ? 0.03f : 0.004f, 20 + i, 0.9f), 0.8f,
            0.009f * static_cast<float>(i));
    return hands;
}
Wave SnareDrum(int, float) {
    return Wave::Noise(0.22f, 2)
        .BandPass(2900, 0.4f)
        .Strike(0.0006f, 0.03f)
        .Add(Wave::Tone(Wave::Sine, 0.12f, {{0, 270}, {0.05f, 196}}).Strike(0.0006f, 0.02f), 0.6f);
}
Wave Rim(int, float) { return Ring({{1680, 0.006f}, {2530, 0.005f, 0.6f}}).Add(Hit(3400, 0.003f, 3), 0.7f); }
// The note is no pitch here but a switch: 0 is closed, anything else open. As it is part of Band's
// key, both kinds are kept.
Wave Hat(int open, float) {
    return Wave::Noise(open ? 0.34f : 0.07f, 4).HighPass(7200).Strike(0.0006f, open ? 0.055f : 0.01f);
}
Wave Shaker(int, float) { return Wave::Noise(0.09f, 5).BandPass(6800, 0.9f).Gain({{0, 0}, {0.03f, 1}, {0.09f, 0}}); }
Wave Cymbal(int, float) {
    return Wave::Noise(2.4f, 6)
        .HighPass(4200)
        .Strike(0.001f, 0.33f)
        .Add(Ring({{3170, 0.2f}, {4410, 0.25f}, {5230, 0.2f}, {6890, 0.15f}}), 0.07f);
}

// Strings that are plucked, bowed and struck

Wave Bass(int note, float seconds) {
    // The extra 0.04 s is for the release: the gain reaches zero exactly at the end, so the note
    // stops without a click.
    const float hertz = Hertz(static_cast<float>(note)), length = seconds + 0.04f;
    // The finger leaves the string with a snap, which small loudspeakers still play
    return Wave::Tone(Wave::Saw, length, hertz)
        .LowPass({{0, 2600}, {0.05f, 900}, {length, 380}}, 1.2f)
        .Drive(1.6f)
        .Add(Wave::Tone(Wave::Sine, length, hertz), 0.6f)
        .Gain({{0, 0}, {0.005f, 1}, {seconds * 0.8f, 0.7f}, {length, 0}});
}

/// What rings after one blow. Each partial follows from its last two samples, which is much quicker than asking for
/// sines.
Wave Struck(float length, std::initializer_list<Partial> partials) {
    Wave wave = Wave::Silence(length);
    for (const auto &[hertz, halfLife, gain] : partials) {
        // Fading is the factor per sample that halves the tone after halfLife seconds: with 0.5 s,
        // a quarter is left after one second.
        const double turn = 2 * Pi * hertz / SoundClip::Rate,
                     fading = std::exp2(-1.0 / (static_cast<double>(halfLife) * SoundClip::Rate));
        // A fading sine obeys next = 2 * fading * cos(turn) * now - fading² * last. It starts from
        // 0, so there is no click. Doubles matter, because each rounding error feeds into all
        // later samples.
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
    const float hertz = Hertz(static_cast<float>(note));
    return Struck(seconds + 0.2f, {{hertz, 0.5f}, {hertz * 2, 0.22f, 0.3f}, {hertz * 3, 0.14f, 0.12f},
                                      {hertz * 7, 0.04f, 0.12f}, {hertz * 11, 0.02f, 0.05f}})
        .Fade(0.002f, 0.2f);
}

/// A vibraphone for the tune; two close tones make it tremble.
Wave Vibes(int note, float seconds) {
    // The second tone is 5 hertz higher at any pitch, so the trembling stays at five times a
    // second. Notes shorter than half a second are lengthened, as a bar rings on after the blow.
    const float hertz = Hertz(static_cast<float>(note));
    return Struck(std::max(seconds, 0.5f) + 0.5f,
        {{hertz, 0.4f, 0.8f}, {hertz + 5, 0.4f, 0.22f}, {hertz * 4, 0.1f, 0.3f}, {hertz * 10, 0.02f, 0.12f}})
        .Fade(0.001f, 0.3f);
}

/// Two desks of violins play it, one on either side, never quite in tune with each other.
template <int Desk> Wave Strings(int note, float seconds) {
    // Desk 0 is a little flat and desk 1 a little sharp: 439.1 and 441.3 for a 440 hertz note. As
    // a template, each desk is a function of its own, so Band keeps their waves apart.
    const float hertz = Hertz(static_cast<float>(note)) * (Desk ? 1.003f : 0.998f), length = seconds + 0.3f;
    return Wave::Tone(Wave::Saw, length, hertz)
        .Add(Wave::Tone(Wave::Saw, length, hertz * 1.0045f, 0.37f))
        .LowPass(3600)
        .HighPass(300)
        .Gain({{0, 0}, {0.28f, 1}, {seconds, 0.9f}, {length, 0}});
}

/// Damped, through a wah pedal.
Wave Guitar(int note, float) {
    return Wave::Tone(Wave::Saw, 0.18f, Hertz(static_cast<float>(note)))
        .BandPass({{0, 800}, {0.06f, 2600}, {0.18f, 1000}}, 2.2f)
        .Strike(0.002f, 0.04f);
}

// Brass takes a fractional note; this gives it the signature that Band::Player needs.
Wave Horns(int note, float seconds) { return Brass(static_cast<float>(note), seconds); }

Wave Flute(int note, float seconds) {
    const float hertz = Hertz(static_cast<float>(note)), length = seconds + 0.08f;
    // The pitch drifts by up to 0.4 percent either way. The seed is the note, so each pitch has
    // its own drift.
    Curve breathes = Curve::Wandering(length, 0.09f, hertz * 0.996f, hertz * 1.004f, static_cast<unsigned>(note));
    return Wave::Tone(Wave::Triangle, length, breathes)
        .Add(Wave::Tone(Wave::Sine, length, hertz * 2), 0.22f)
        .Add(Wave::Noise(length, 9).BandPass(hertz * 2, 3), 0.12f)
        .Gain({{0, 0}, {0.05f, 1}, {seconds * 0.7f, 0.85f}, {length, 0}});
}

// What they play

struct Chord {
    // Tones run from low to high. PlayPart picks them by index, so their order decides what
    // guitar, strings and horns get.
    int root; // of the bass
    std::array<int, 4> tones;
};
// The tones stay between 52 and 67, so the piano moves little from chord to chord. Most leave the
// root to the bass: Dm9 has 53, 57, 60 and 64 over 38.
constexpr Chord Dm9{38, {53, 57, 60, 64}}, Gm9{43, {53, 57, 58, 62}}, A7{45, {55, 58, 61, 65}},
    Bb{46, {53, 57, 62, 65}}, Em{40, {55, 58, 62, 64}}, C9{36, {52, 58, 62, 67}}, F9{41, {52, 57, 60, 67}},
    Am7{45, {55, 60, 64, 67}};
using Chords = std::array<Chord, PartBars>;
// One chord for each bar. Each of the three ends on A7, which pulls back to D minor.
constexpr Chords Verse{Dm9, Dm9, Gm9, A7, Dm9, Bb, Em, A7}, Chorus{Bb, C9, Am7, Dm9, Gm9, C9, F9, A7},
    Bridge{Gm9, C9, F9, Bb, Em, A7, Dm9, A7};

// PlayBass and PlayPart use it as well, but there the times count from the start of the bar.
struct Tone {
    float at; // beats from the part's start
    int note;
    float beats;
};
using Tune = std::vector<Tone>;
// A part has 32 beats. Each of the three tunes ends exactly there, as here with 30.5 + 1.5; longer
// ones would run into the next part.
const Tune VerseTune{{0.5f, 69, 0.5f}, {1, 74, 0.5f}, {1.5f, 77, 1}, {2.5f, 76, 1}, {3.5f, 74, 0.5f}, {4, 72, 0.5f},
    {4.5f, 74, 2.5f}, {8.5f, 70, 0.5f}, {9, 74, 0.5f}, {9.5f, 77, 1}, {10.5f, 79, 1}, {11.5f, 77, 0.5f}, {12, 76, 1},
    {13, 73, 2}, {16.5f, 69, 0.5f}, {17, 74, 0.5f}, {17.5f, 77, 1}, {18.5f, 81, 1}, {19.5f, 79, 0.5f}, {20, 77, 0.5f},
    {20.5f, 76, 0.5f}, {21, 74, 2}, {23, 77, 1}, {24, 79, 1}, {25, 82, 1}, {26, 81, 1}, {27, 79, 1}, {28, 76, 1.5f},
    {29.5f, 77, 0.5f}, {30, 76, 0.5f}, {30.5f, 73, 1.5f}};
const Tune ChorusTune{{0, 74, 2}, {2, 77, 2}, {4, 76, 3}, {7, 79, 1}, {8, 72, 2}, {10, 76, 2}, {12, 77, 3}, {15, 69, 1},
    {16, 70, 1}, {17, 74, 1}, {18, 79, 2}, {20, 76, 2}, {22, 72, 1}, {23, 70, 1}, {24, 69, 2}, {26, 72, 1}, {27, 77, 1},
    {28, 76, 2}, {30, 73, 2}};
const Tune BridgeTune{{0, 77, 1.5f}, {1.5f, 74, 0.5f}, {2, 70, 2}, {4, 76, 1.5f}, {5.5f, 74, 0.5f}, {6, 67, 2},
    {8, 72, 1.5f}, {9.5f, 69, 0.5f}, {10, 76, 2}, {12, 74, 1.5f}, {13.5f, 72, 0.5f}, {14, 69, 2}, {16, 70, 1.5f},
    {17.5f, 74, 0.5f}, {18, 79, 2}, {20, 77, 1}, {21, 76, 1}, {22, 73, 2}, {24, 74, 3}, {27, 76, 1}, {28, 77, 0.5f},
    {28.5f, 76, 1.5f}, {30, 73, 1}, {31, 69, 1}};

enum class Drums { Light, Full, Half };

// Plays one bar. First and last tell whether it opens or closes the part.
void PlayDrums(Band &band, float at, Drums drums, bool first, bool last) {
    constexpr Place Middle{0, 0.03f}, HatSide{0.35f, 0.02f}, ShakerSide{-0.5f, 0.04f};
    const auto play = [&](Band::Player drum, std::initializer_list<float> beats, float gain, Place place) {
        for (const float beat : beats)
            band.Play(drum, 0, 0.1f, at + beat, gain, place);
    };
    // The shaker runs through all three styles, louder between the beats than on them.
    for (int i = 0; i < 8; ++i)
        band.Play(Shaker, 0, 0.1f, at + 0.5f * static_cast<float>(i), i % 2 ? 0.14f : 0.07f, ShakerSide);
    if (first && drums != Drums::Light) band.Play(Cymbal, 0, 0.1f, at, 0.13f, {-0.3f, 0.1f});
    if (drums == Drums::Light) {
        play(Kick, {0, 2.5f}, 0.5f, Middle);
        play(Rim, {1, 3}, 0.3f, {0.15f, 0.15f});
        return;
    }
    if (drums == Drums::Half) {
        play(Kick, {0, 1.75f}, 0.6f, Middle);
        play(Rim, {2}, 0.4f, {0.15f, 0.3f});
        play(Hat, {0.5f, 1.5f, 2.5f, 3.5f}, 0.12f, HatSide);
        return;
    }
    play(Kick, {0, 1.75f, 2.5f}, 0.75f, Middle);
    play(SnareDrum, {1, 3}, 0.5f, {0, 0.12f});
    play(Clap, {1, 3}, 0.16f, {-0.15f, 0.15f});
    play(SnareDrum, {2.25f}, 0.07f, Middle);
    // The closing bar leads into the next part with three strokes that grow louder and move from
    // left to right.
    if (last) {
        play(SnareDrum, {3.25f}, 0.2f, {-0.2f, 0.1f});
        play(SnareDrum, {3.5f}, 0.28f, {0, 0.1f});
        play(SnareDrum, {3.75f}, 0.36f, {0.2f, 0.1f});
    }
    // Sixteen strokes a bar. Those halfway between beats are loudest, except the open one at beat
    // 3.5; the odd ones are faint, and Band::Play delays them for the swing.
    for (int i = 0; i < 16; ++i) {
        const bool open = i == 14;
        const float gain = open ? 0.1f : i % 4 == 2 ? 0.15f : i % 2 ? 0.05f : 0.09f;
        band.Play(Hat, open, 0.1f, at + 0.25f * static_cast<float>(i), gain, HatSide);
    }
}

// The last note of each bar is a semitone below the next root, so the line leans into the change:
// from 38 to 43 it plays 42. Odd bars take a variant to avoid monotony.
void PlayBass(Band &band, float at, int root, int next, bool odd) {
    const int fifth = root + 7, octave = root + 12;
    const Tune line = odd ? Tune{{0, root, 0.7f}, {0.75f, root, 0.25f}, {1.5f, octave, 0.4f}, {2, octave - 2, 0.4f},
                                {2.5f, fifth, 0.5f}, {3, root, 0.4f}, {3.5f, next - 1, 0.45f}}
                          : Tune{{0, root, 0.7f}, {0.75f, root, 0.25f}, {1.5f, octave, 0.4f}, {2, fifth, 0.6f},
                                {2.75f, root, 0.3f}, {3.5f, next - 1, 0.45f}};
    for (const auto &[step, note, beats] : line)
        band.Play(Bass, note, beats, at + step, 0.24f, {0, 0});
}

// The chords are held by reference and the tune by pointer, so both tables must outlive the part.
// Without a tune, lead goes unused.
struct Part {
    const Chords &chords;
    Drums drums;
    const Tune *tune = nullptr;
    Band::Player lead = Vibes;
    bool guitar = false, strings = false, horns = false;
};

void PlayPart(Band &band, int number, const Part &part) {
    const float begins = 4.0f * PartBars * static_cast<float>(number);
    for (std::size_t bar = 0; bar < PartBars; ++bar) {
        const float at = begins + 4.0f * static_cast<float>(bar);
        const Chord &chord = part.chords[bar];
        PlayDrums(band, at, part.drums, bar == 0, bar + 1 == PartBars);
        // After the last bar the index wraps, so the bass leads to the first root of this same
        // part.
        PlayBass(band, at, chord.root, part.chords[(bar + 1) % PartBars].root, bar % 2);

        // The piano wanders from one side to the other, stroke by stroke
        const std::array<Tone, 3> strokes{
            {{0, 0, part.strings ? 1.4f : 0.9f}, {1.5f, 0, 0.4f}, {bar % 2 ? 2.75f : 2.5f, 0, 0.9f}}};
        // Each stroke plays all four tones of the chord. The third comes a quarter beat later in
        // odd bars.
        for (std::size_t i = 0; i < strokes.size(); ++i)
            for (const int tone : chord.tones)
                band.Play(Keys, tone, strokes[i].beats, at + strokes[i].at, i ? 0.12f : 0.15f,
                    {i % 2 ? 0.45f : -0.45f, 0.12f});
        // The two upper tones, an octave up, all fall on quarter positions and so get the swing.
        if (part.guitar)
            for (const float beat : {0.75f, 1.25f, 2.25f, 3.25f, 3.75f})
                for (const int tone : {chord.tones[2], chord.tones[3]})
                    band.Play(Guitar, tone + 12, 0.2f, at + beat, 0.3f, {0.65f, 0.08f});
        if (part.strings)
            for (const int tone : {chord.tones[1], chord.tones[3]}) {
                // Each note is held for the bar, and its 0.3 s tail covers the 0.28 s in which the
                // next one swells.
                band.Play(Strings<0>, tone + 12, 4, at, 0.065f, {-0.8f, 0.15f});
                band.Play(Strings<1>, tone + 12, 4, at, 0.065f, {0.8f, 0.15f});
            }
        // The three upper tones stand side by side on the left, at -0.55, -0.35 and -0.15.
        if (part.horns)
            for (const auto &[beat, note, beats] : {Tone{0, 0, 0.3f}, {1.5f, 0, 0.25f}, {bar % 2 ? 3.5f : 3, 0, 0.4f}})
                for (std::size_t i = 1; i < chord.tones.size(); ++i)
                    band.Play(Horns, chord.tones[i] + 12, beats, at + beat, 0.15f,
                        {-0.75f + 0.2f * static_cast<float>(i), 0.2f});
    }
    if (part.tune)
        for (const Tone &tone : *part.tune)
            band.Play(
                part.lead, tone.note, tone.beats, begins + tone.at, part.lead == Flute ? 0.17f : 0.24f, {-0.1f, 0.3f});
}

}

ClipPtr MakeMenuMusic() {
    Band band;
    // A verse without tune opens; guitar, strings and horns then come and go, and the last chorus
    // has all of them. Its closing A7 leads back to the opening Dm9 when the clip repeats.
    const std::array<Part, Parts> song{{{Verse, Drums::Light, nullptr, Vibes, true},
        {Verse, Drums::Full, &VerseTune, Vibes, true}, {Chorus, Drums::Full, &ChorusTune, Vibes, false, true, true},
        {Verse, Drums::Full, &VerseTune, Flute, true, true}, {Bridge, Drums::Half, &BridgeTune, Flute, false, true},
        {Chorus, Drums::Full, &ChorusTune, Vibes, true, true, true}}};
    for (int i = 0; i < Parts; ++i)
        PlayPart(band, i, song[static_cast<std::size_t>(i)]);
    return band.Record(-17);
}

}
