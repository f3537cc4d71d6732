/*
 * Builds the interface's sounds from short synthesized waves and keeps each in a function-local
 * static, so the first call sets it up and later calls hand out the same clip. The recipes layer
 * helpers such as Tap, Hit and Chime with Add, whose second and third arguments are gain and start
 * in seconds, and end in ClipAsLoudAs, which sets how loud the whole is. Won and Lost count in
 * beats instead, so their times are multiplied by the length of a beat. They hold one clip for
 * each team.
 */
#include "content/sounds/interface_sounds.h"

#include "content/sounds/noises.h"

namespace content {

namespace {

/// Like a marimba: wood, and over at once.
Wave Tap(float note, float halfLife = 0.03f) {
    // Two weaker partials above the note die sooner than it does: with the default half-life of 30
    // ms they have 9 ms and 3 ms. That leaves a bright knock on a short tone.
    const float hertz = Hertz(note);
    return Ring({{hertz, halfLife}, {hertz * 3.93f, halfLife * 0.3f, 0.35f}, {hertz * 9.2f, halfLife * 0.1f, 0.15f}});
}

// Start and length are in beats, not seconds; Melody converts both with the same beat.
struct Tone {
    float at, note, beats;
};

Wave Melody(const std::vector<Tone> &tones, float beat, Wave (*instrument)(float note, float seconds)) {
    // The wave grows as tones are added, so the silence only gives it something to begin with.
    // With a beat of 0.09 s, a tone at beat 3 starts at 0.27 s. Tones may overlap, since each is
    // added to what is there.
    Wave wave = Wave::Silence(0.1f);
    for (const Tone &tone : tones)
        wave.Add(instrument(tone.note, tone.beats * beat), 1, tone.at * beat);
    return wave;
}

Wave PluckedBass(float note, float seconds) {
    // The string rings 0.15 s past its written length, and longer notes also fade more slowly:
    // 0.17 s gives a half-life of about 0.14 s. The filter closes from 2600 to 400 hertz
    // meanwhile, and the final Hit is the finger on the string.
    const float hertz = Hertz(note);
    return Wave::Tone(Wave::Saw, seconds + 0.15f, hertz)
        .Add(Wave::Tone(Wave::Square, seconds + 0.15f, hertz * 2), 0.3f)
        .LowPass({{0, 2600}, {0.12f, 900}, {seconds + 0.15f, 400}}, 1.6f)
        .Strike(0.003f, 0.10f + 0.25f * seconds)
        .Add(Hit(1900, 0.003f, 2), 0.4f);
}

}

ClipPtr InterfaceSounds::Press() {
    static const ClipPtr made =
        Beside([] { return Tap(84, 0.012f).Add(Hit(3200, 0.0015f, 1), 0.5f).ClipAsLoudAs(-32); });
    return made;
}

ClipPtr InterfaceSounds::Back() {
    // The second tap lies five semitones below the first, so going back falls; it has the same
    // level as Press.
    static const ClipPtr made =
        Beside([] { return Tap(79, 0.012f).Add(Tap(74, 0.016f), 0.9f, 0.055f).ClipAsLoudAs(-32); });
    return made;
}

ClipPtr InterfaceSounds::Refuse() {
    // Two taps only a semitone apart, 77 then 76, sound like a no. The gap of 0.11 s is twice that
    // in Back, so the two stay distinct.
    static const ClipPtr made = Beside([] { return Tap(77, 0.025f).Add(Tap(76, 0.04f), 1, 0.11f).ClipAsLoudAs(-28); });
    return made;
}

ClipPtr InterfaceSounds::MapOpens() { // paper unfolds
    static const ClipPtr made = Beside([] {
        return Rub(0.16f, {{0, 1800}, {0.16f, 3800}}, 1)
            .Add(Wave::Crackle(0.2f, {{0, 500}, {0.2f, 60}}, 2).BandPass(3600, 0.8f), 1.2f, 0.03f)
            .Add(Hit(1100, 0.009f, 3), 0.8f, 0.15f)
            .ClipAsLoudAs(-30);
    });
    return made;
}

ClipPtr InterfaceSounds::MapMark() {
    // A dull knock comes first, then two taps that rise by seven semitones.
    static const ClipPtr made = Beside([] {
        return Hit(900, 0.006f, 1).Add(Tap(88, 0.05f), 0.9f, 0.01f).Add(Tap(95, 0.07f), 0.6f, 0.07f).ClipAsLoudAs(-28);
    });
    return made;
}

ClipPtr InterfaceSounds::Notification() {
    static const ClipPtr made = Beside([] { return Chime(83, 0.7f).Add(Chime(88, 1.1f), 1, 0.11f).ClipAsLoudAs(-24); });
    return made;
}

ClipPtr InterfaceSounds::Chat() { // two drops, higher than any engine
    static const ClipPtr made = Beside([] {
        return Wave::Tone(Wave::Sine, 0.07f, {{0, 1700}, {0.06f, 2900}})
            .Strike(0.004f, 0.03f)
            .Add(Wave::Tone(Wave::Sine, 0.08f, {{0, 2100}, {0.06f, 3600}}).Strike(0.004f, 0.03f), 0.9f, 0.085f)
            .ClipAsLoudAs(-27);
    });
    return made;
}

ClipPtr InterfaceSounds::CountdownTick() {
    // 660 hertz is note 76, so the tap strikes the same pitch as the tone. CountdownGo plays an
    // octave higher; keep the two in step if either is retuned.
    static const ClipPtr made = Beside([] {
        return Wave::Tone(Wave::Triangle, 0.16f, 660).Fade(0.003f, 0.05f).Add(Tap(76, 0.04f), 0.8f).ClipAsLoudAs(-21);
    });
    return made;
}

ClipPtr InterfaceSounds::CountdownGo() {
    static const ClipPtr made = Beside([] {
        // 1320 hertz is twice the tick's 660, and the 990 below it fills in the chord.
        return Wave::Tone(Wave::Triangle, 0.6f, 1320)
            .Add(Wave::Tone(Wave::Triangle, 0.6f, 990), 0.5f)
            .Gain({{0, 1}, {0.25f, 0.8f}, {0.6f, 0}})
            .Add(Tap(88, 0.08f), 0.8f)
            .ClipAsLoudAs(-18);
    });
    return made;
}

ClipPtr InterfaceSounds::Money() {
    static const ClipPtr made = Beside([] {
        return Tinkle(0.16f, 90, {3600, 7600, 0.03f}, 4)
            .Add(Chime(95, 0.6f), 0.7f, 0.05f)
            .Add(Chime(100, 0.8f), 0.7f, 0.12f)
            .ClipAsLoudAs(-25);
    });
    return made;
}

ClipPtr InterfaceSounds::LevelUp() {
    static const ClipPtr made = Beside([] {
        // The fourth tone starts at 3 * 0.09 = 0.27 s and lasts 5 * 0.09 = 0.45 s. The two extra
        // brass tones and the first chime use these same numbers, so a new beat length means
        // changing them too.
        Wave rise = Melody({{0, 72, 1}, {1, 76, 1}, {2, 79, 1}, {3, 84, 5}}, 0.09f, Brass).Gain(0.5f);
        rise.Add(Brass(76, 0.45f), 0.35f, 0.27f).Add(Brass(79, 0.45f), 0.35f, 0.27f);
        float at = 0.27f;
        // The chimes climb 60 ms apart, the last at 0.57 s, while the brass chord is still held.
        for (float note : {84.0f, 88.0f, 91.0f, 96.0f, 100.0f, 103.0f}) {
            rise.Add(Chime(note, 1.2f), 0.35f, at);
            at += 0.06f;
        }
        return rise.Room(0.4f, 0.25f).ClipAsLoudAs(-18);
    });
    return made;
}

ClipPtr InterfaceSounds::Won(Team team) {
    // Both teams' clips are set up on the first call, whichever team is asked for.
    static const ClipPtr cops = Beside([] { // a bugle call over a marching drum, and the whole band on the last tone
        constexpr float Beat = 0.155f;
        Wave band = Melody({{0, 67, 1}, {1, 67, 0.5f}, {1.5f, 67, 0.5f}, {2, 72, 1.5f}, {3.5f, 67, 0.5f}, {4, 72, 0.9f},
                               {5, 76, 0.9f}, {6, 79, 8}},
            Beat, Brass);
        // The chord enters at beat 6, together with the call's last tone, and is held for the same
        // 8 beats.
        for (float note : {48.0f, 60.0f, 64.0f, 67.0f, 72.0f, 76.0f})
            band.Add(Brass(note, 8 * Beat), 0.45f, 6 * Beat);
        // Twelve strokes on half beats fill beats 0 to 5.5 and stop just before the chord. Each
        // fourth one is louder and falls on beats 0, 2 and 4, where the drum also strikes. The
        // seed changes with the stroke, so the noise doesn't repeat.
        for (int i = 0; i < 12; ++i)
            band.Add(Snare(0.16f, static_cast<unsigned>(i) + 1), i % 4 == 0 ? 0.5f : 0.3f,
                0.5f * Beat * static_cast<float>(i));
        return band.Add(Drum(62, 0.5f), 1, 0)
            .Add(Drum(62, 0.5f), 1, 2 * Beat)
            .Add(Drum(62, 0.5f), 1, 4 * Beat)
            .Add(Drum(55, 0.9f), 1.4f, 6 * Beat)
            .Add(Hit(6500, 0.25f, 3, 0.4f), 0.5f, 6 * Beat) // cymbals
            .Room(0.7f, 0.3f)
            .ClipAsLoudAs(-15);
    });
    static const ClipPtr robbers = Beside([] { // a walking bass sneaks off, brass laughs, the till rings
        constexpr float Beat = 0.17f;
        Wave band = Melody({{0, 45, 1}, {1, 48, 0.5f}, {1.5f, 50, 0.5f}, {2, 51, 1}, {3, 52, 1}, {4, 55, 0.5f},
                               {4.5f, 57, 0.5f}, {5, 45, 4}},
            Beat, PluckedBass);
        // The laugh comes on beats 5, 5.66 and 6.33, thirds of a beat like the hat's swing, and
        // its last chord is two semitones higher and held.
        for (float note : {61.0f, 64.0f, 67.0f, 73.0f})
            band.Add(Brass(note, 0.07f), 0.45f, 5 * Beat)
                .Add(Brass(note, 0.07f), 0.45f, 5.66f * Beat)
                .Add(Brass(note + 2, 0.6f), 0.5f, 6.33f * Beat);
        // Even strokes fall on the beat, odd ones two thirds into it: i = 3 gives 1.66 beats, or
        // 0.28 s. The last is at 4.66, before the brass enters.
        for (int i = 0; i < 10; ++i) // a swinging hat
            band.Add(Hit(8500, i % 2 ? 0.006f : 0.014f, 4, 0.6f), 0.5f,
                Beat * (static_cast<float>(i / 2) + (i % 2 ? 0.66f : 0)));
        band.Add(Drum(58, 0.4f), 1, 5 * Beat).Add(Drum(58, 0.4f), 1.2f, 6.33f * Beat);
        // The same pair of chimes, a fifth of a semitone apart, rings in RobberySounds::Till.
        return band.Add(Chime(98, 1.3f), 0.5f, 8.3f * Beat)
            .Add(Chime(98.2f, 1.2f), 0.4f, 8.75f * Beat)
            .Add(Tinkle(0.5f, {{0, 120}, {0.5f, 10}}, {3300, 7800, 0.03f}, 6), 0.4f, 8.8f * Beat)
            .Room(0.5f, 0.25f)
            .ClipAsLoudAs(-15);
    });
    return team == Team::Cops ? cops : robbers;
}

ClipPtr InterfaceSounds::Lost(Team team) {
    static const ClipPtr cops = Beside([] { // the call again, in minor, and it sinks
        constexpr float Beat = 0.24f;
        Wave band = Melody({{0, 67, 1}, {1, 63, 1}, {2, 60, 1}, {3, 56, 5}}, Beat, Brass);
        // Three low tones join the call's last one at beat 3 and end with it.
        for (float note : {44.0f, 51.0f, 59.0f})
            band.Add(Brass(note, 5 * Beat), 0.5f, 3 * Beat);
        return band.Add(Drum(50, 0.9f), 1.3f, 3 * Beat).Room(0.9f, 0.35f).ClipAsLoudAs(-17);
    });
    static const ClipPtr robbers = Beside([] { // the bass stumbles down the stairs, and a cell door falls shut
        constexpr float Beat = 0.2f;
        Wave band = Melody({{0, 57, 0.8f}, {1, 56, 0.8f}, {2, 55, 0.8f}, {3, 54, 0.8f}, {4, 45, 3}}, Beat, PluckedBass);
        // Each tone lies an octave above the bass note on the same beat, 69 over 57 down to 66
        // over 54, so both fall by semitones together.
        const float sad[] = {69, 68, 67, 66};
        for (int i = 0; i < 4; ++i)
            band.Add(Brass(sad[i], i < 3 ? 0.13f : 0.9f), 0.5f, Beat * static_cast<float>(i));
        // The door falls at 6.5 * 0.2 = 1.3 s, while the last bass note still sounds.
        return band
            .Add(Ring({{311, 0.12f}, {487, 0.10f, 0.8f}, {1130, 0.08f, 0.7f}, {1890, 0.05f, 0.5f}})
                     .Add(Thump(70, 0.06f), 1.5f)
                     .Add(Hit(1500, 0.02f, 3), 1.5f),
                0.6f, 6.5f * Beat)
            .Room(0.9f, 0.35f)
            .ClipAsLoudAs(-17);
    });
    return team == Team::Cops ? cops : robbers;
}

}
