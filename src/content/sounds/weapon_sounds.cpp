/*
 * Builds the sounds of weapons by layering filtered noise, tones and clicks. For firearms, VoiceOf
 * gives a few numbers per weapon, from which Shot and MagazineChange derive pitches, decays and
 * levels; other weapons get recipes of their own in MakeShots. Shots and Reloads keep one list of
 * clips per weapon, while the remaining methods hold a single static clip. The work itself is
 * wrapped in Beside, so a call hands back clips without computing them on the spot.
 */
#include "content/sounds/weapon_sounds.h"

#include "content/once_each.h"
#include "content/sounds/handling_sounds.h"
#include "content/sounds/noises.h"
#include "content/weapons/moves.h"
#include "core/weapons.h"
#include "engine/sound.h"

namespace content {

namespace {

/// How a shot sounds: its weight from a pocket pistol to a cannon, how sharp its crack is, how long its tail.
struct Voice {
    // Weight runs from 0 to 1 and is used to blend between light and heavy settings. Crack scales
    // the level of the sharp layer. Tail is in seconds and lengthens the shot and its answer from
    // the street.
    float weight, crack, tail;
};

Voice VoiceOf(int weapon) {
    using namespace weapons;
    switch (weapon) {
    case weapon::Pistol2:
        return {0.3f, 0.9f, 0.34f};
    case weapon::Deagle:
        return {0.75f, 0.8f, 0.6f};
    case weapon::MicroSmg:
        return {0.25f, 1.0f, 0.26f};
    case weapon::Mp7:
        return {0.22f, 0.75f, 0.24f};
    case weapon::Mp5:
        return {0.28f, 0.7f, 0.26f};
    case weapon::R90:
        return {0.3f, 0.85f, 0.28f};
    case weapon::Shotgun:
        return {0.95f, 0.6f, 0.75f};
    case weapon::CopShotgun:
        return {0.88f, 0.7f, 0.65f};
    case weapon::M416:
        return {0.55f, 0.95f, 0.42f};
    case weapon::M4:
        return {0.5f, 1.0f, 0.42f};
    case weapon::Scar:
        return {0.68f, 0.9f, 0.5f};
    case weapon::Sniper:
        return {1.0f, 1.0f, 1.1f};
    case weapon::Ak47u:
        return {0.62f, 1.0f, 0.46f};
    case weapon::G36c:
        return {0.52f, 0.9f, 0.38f};
    case weapon::Ump:
        return {0.4f, 0.65f, 0.3f};
    // Also serves weapons without an entry, with the values of a light gun.
    default:
        return {0.32f, 0.85f, 0.32f};
    }
}

/// The pressure itself, up and down within a millisecond: the ear takes it for a shot.
Wave Bang(float milliseconds, float seconds) {
    Wave wave = Wave::Silence(seconds);
    // The width in samples. `seconds` must be longer than the pulse, because the loop writes into
    // the samples without checking their number.
    const float width = milliseconds / 1000 * SoundClip::Rate;
    for (int i = 0; static_cast<float>(i) < width; ++i)
        wave.Samples()[static_cast<std::size_t>(i)] = 1 - 2 * static_cast<float>(i) / width;
    return wave;
}

Wave Shot(const Voice &voice, unsigned seed) {
    const float weight = voice.weight, length = 0.25f + voice.tail;
    // Heavier weapons crack lower and longer: at a weight of 0.5 the cutoff is 900 hertz and the
    // half-life 9 milliseconds. The layers use different seeds, since equal noise would add up to
    // one louder layer.
    const Wave crack =
        Wave::Noise(length, seed).HighPass(Lerp(1100, 700, weight)).Strike(0.0002f, Lerp(0.006f, 0.012f, weight));
    const Wave body =
        Wave::Noise(length, seed + 50)
            .BandPass({{0, Lerp(1500, 900, weight)}, {0.06f, Lerp(600, 380, weight)}, {length, 300}}, 0.5f)
            .Strike(0.0005f, Lerp(0.022f, 0.046f, weight));
    // The pitch drops fast in the first 40 milliseconds, which is heard as a punch and not as a
    // note.
    const Curve falls{{0, Lerp(240, 170, weight)}, {0.04f, Lerp(120, 70, weight)}, {length, 55}};
    const Wave thump = Wave::Tone(Wave::Sine, length, falls).Strike(0.001f, Lerp(0.014f, 0.03f, weight));
    // The street answers: late, dark and much softer
    const Wave street = Wave::Noise(length, seed + 90)
                            .BandPass({{0, 1400}, {length, 450}}, 0.5f)
                            .Strike(0.02f, 0.1f * voice.tail + 0.02f);
    // The action throws out the shell
    const Wave shell = Wave::Noise(0.03f, seed + 7).BandPass(3600, 3).Strike(0.001f, 0.005f);
    // The street comes twice, the second time as a duller copy up to 0.18 seconds late, which also
    // makes the shot longer than `length`. Low pass and Drive follow the mixing so that the layers
    // are pressed together into one sound, and the fade comes last to catch the lengthened end.
    return Bang(Lerp(0.5f, 1, weight), length)
        .Add(crack, 0.75f * voice.crack)
        .Add(body, 1.7f + 0.7f * weight)
        .Add(thump, 0.45f + 0.5f * weight)
        .Add(street, 0.22f + 0.18f * weight, 0.015f)
        .Add(Wave(street).LowPass(1800), 0.2f + 0.16f * weight, 0.09f + 0.09f * weight)
        .Add(shell, 0.12f, 0.05f)
        .LowPass({{0, 18000}, {0.02f, 9000}, {0.08f, 3000}, {length, 900}})
        .Drive(2)
        .Fade(0, 0.08f);
}

/// Heard in time with the movement of the hands: magazine out, in, and the bolt.
Wave MagazineChange(int weapon) {
    // All moments are fractions of the reload time, so the sounds keep pace with weapons of
    // different speed. For 2 seconds the clicks fall at 0.38, 1.19 and 1.69. Heavier weapons click
    // lower.
    const float length = weapons::ReloadLength(weapon), heavy = VoiceOf(weapon).weight;
    Wave wave = Wave::Silence(length);
    wave.Add(Click(2600 - 900 * heavy, 1), 0.6f, 0.19f * length)
        .Add(Rub(0.16f, {{0, 1500}, {0.16f, 900}}, 2), 0.35f, 0.21f * length);
    wave.Add(Wave::Noise(0.25f, 9).BandPass(900, 0.8f).Gain({{0, 0}, {0.1f, 1}, {0.25f, 0}}), 0.09f,
        0.38f * length); // cloth
    wave.Add(Rub(0.12f, {{0, 1000}, {0.12f, 1700}}, 3), 0.35f, 0.55f * length)
        .Add(Click(1700 - 600 * heavy, 4), 1, 0.595f * length);
    wave.Add(Rub(0.13f, {{0, 1300}, {0.13f, 2300}}, 5), 0.5f, 0.75f * length)
        .Add(Click(2100 - 600 * heavy, 6), 1, 0.845f * length);
    return wave;
}

/// Size 1 is a grenade.
Wave Explosion(float size) {
    // Size 1 lasts 3.2 seconds and size 0.2 lasts 1.6. The size must be above zero, as it also
    // sets half-lives, and the curves below need `length` to come after their other points.
    const float length = 1.2f + 2 * size;
    const Wave crack = Wave::Noise(length, 3).HighPass(700).Strike(0.0003f, 0.02f);
    const Wave body = Wave::Noise(length, 4)
                          .BandPass({{0, 800}, {0.15f, 330}, {length, 130}}, 0.6f)
                          .Strike(0.002f, 0.05f + 0.08f * size)
                          .Gain(4)
                          .Drive(2);
    const Wave thump =
        Wave::Tone(Wave::Sine, length, {{0, 110}, {0.15f, 52}, {length, 34}}).Strike(0.003f, 0.12f * size);
    // It rolls: dark noise that swells a dozen times a second
    const Wave roll = Wave::Noise(length, 5)
                          .BandPass({{0, 700}, {length, 180}}, 0.5f)
                          .Multiply(Wave::Noise(length, 6).LowPass(11).Gain(22).Raise(1))
                          .Strike(0.05f, 0.42f * size);
    // The clicks grow dense towards 0.8 seconds and then thin out, well after the blast itself.
    const Wave pieces =
        Wave::Crackle(length, {{0, 0}, {0.35f, 60}, {0.8f, 220}, {length, 5}}, 5).BandPass(2300, 0.8f); // fall
    return Bang(2.2f, length)
        .Add(crack, 0.7f)
        .Add(body)
        .Add(thump, 0.7f)
        .Add(roll, 1.1f, 0.04f)
        .Add(pieces, 0.9f * size)
        .LowPass({{0, 18000}, {0.05f, 7000}, {0.3f, 2500}, {length, 1200}})
        .Drive(1.2f)
        .Fade(0, 0.5f);
}

std::vector<ClipPtr> MakeShots(int weapon) {
    std::vector<ClipPtr> clips;
    switch (weapon) {
    case weapon::Hands:
        break;
    case weapon::Grenade:
    case weapon::StunGrenade:
        // Two different sounds and not two takes of one: a metallic double click, then a rush of
        // air that swells until 0.13 seconds. Their order in the list therefore matters.
        clips = {Beside([] {
                     return Click(4200, 1)
                         .Add(Wave::Tone(Wave::Sine, 0.25f, 5200).Strike(0.001f, 0.04f), 0.25f, 0.02f)
                         .Add(Click(2800, 2), 0.6f, 0.17f)
                         .Clip(0.4f);
                 }),
            Beside([] {
                return Wave::Noise(0.34f, 4)
                    .BandPass({{0, 500}, {0.14f, 1500}, {0.34f, 500}}, 0.9f)
                    .Gain({{0, 0}, {0.13f, 1}, {0.34f, 0}})
                    .Clip(0.35f);
            })};
        break;
    case weapon::GrenadeGun:
        clips = {Beside([] {
            return Wave::Tone(Wave::Sine, 0.4f, {{0, 240}, {0.08f, 95}, {0.4f, 60}})
                .Strike(0.002f, 0.06f)
                .Add(Wave::Noise(0.4f, 2).LowPass({{0, 2600}, {0.4f, 400}}).Strike(0.003f, 0.05f), 0.9f)
                .Drive(2)
                .Room(0.2f, 0.3f)
                .ClipAsLoudAs(-15);
        })};
        break;
    case weapon::Taser:
        clips = {Beside([] {
            Wave spark = Wave::Crackle(0.9f, {{0, 3000}, {0.9f, 700}}, 3).HighPass(1500).Gain({{0, 1}, {0.9f, 0.2f}});
            // The high pass leaves little more than the edges of the square, so 62 hertz is heard
            // as a buzz and not as a hum.
            spark.Add(Wave::Tone(Wave::Square, 0.9f, 62).HighPass(700).Gain({{0, 0.35f}, {0.9f, 0}}))
                .Add(Click(1500, 6), 2.4f);
            return spark.ClipAsLoudAs(-17);
        })};
        break;
    case weapon::Handcuffs:
        clips = {HandlingSounds::Cuffs()};
        break;
    default:
        for (unsigned take = 0; take < 3; ++take)
            clips.push_back(Beside([=] {
                // Take and weapon both enter the seed, so that the three takes differ. Loudness
                // follows the weight: 0.5 gives -13.6 decibels.
                return Shot(VoiceOf(weapon), 11 + take * 17 + static_cast<unsigned>(weapon))
                    .ClipAsLoudAs(Lerp(-15.6f, -11.6f, VoiceOf(weapon).weight));
            }));
    }
    return clips;
}

std::vector<ClipPtr> MakeReloads(int weapon) {
    // Goes by how the weapon is held and not by its number. A pump gun gets two separate clips,
    // the pump and a single shell, while others get one clip that covers the whole reload.
    const weapons::Hold hold = weapons::ModelOf(weapon).hold;
    if (hold == weapons::Hold::None || hold == weapons::Hold::Ball || hold == weapons::Hold::Cuffs) return {};
    if (hold == weapons::Hold::Pump) return {HandlingSounds::Pump(), HandlingSounds::Shell()};
    return {Beside([=] { return MagazineChange(weapon).ClipAsLoudAs(-25); })};
}

}

const std::vector<ClipPtr> &WeaponSounds::Shots(int weapon) {
    static OnceEach<std::vector<ClipPtr>, weapon::Count> made;
    return made.Get(weapon, MakeShots);
}

const std::vector<ClipPtr> &WeaponSounds::Reloads(int weapon) {
    static OnceEach<std::vector<ClipPtr>, weapon::Count> made;
    return made.Get(weapon, MakeReloads);
}

ClipPtr WeaponSounds::Bounce() {
    static const ClipPtr made = Beside([] {
        // A hard knock, a short ring at 2350 hertz and a low thud that falls from 190 to 110
        // hertz.
        return Hit(1500, 0.022f, 1, 5)
            .Add(Wave::Tone(Wave::Sine, 0.16f, 2350).Strike(0.0008f, 0.022f), 0.35f)
            .Add(Wave::Tone(Wave::Sine, 0.1f, {{0, 190}, {0.1f, 110}}).Strike(0.001f, 0.02f), 0.8f)
            .Clip(0.5f);
    });
    return made;
}

ClipPtr WeaponSounds::Blast() {
    static const ClipPtr made = Beside([] { return Explosion(1).ClipAsLoudAs(-5.5f); });
    return made;
}

ClipPtr WeaponSounds::StunBlast() {
    static const ClipPtr made = Beside([] {
        // A small blast of 1.6 seconds without its deep part, under a high ringing tone of the
        // same length that swells for 0.1 seconds and then dies away. It is set by peak and not by
        // loudness.
        return Explosion(0.2f)
            .HighPass(160)
            .Add(Wave::Tone(Wave::Sine, 1.6f, 3900).Gain({{0, 0}, {0.1f, 0.16f}, {1.6f, 0}}))
            .Clip(0.95f);
    });
    return made;
}

ClipPtr WeaponSounds::TaserHit() {
    static const ClipPtr made = Beside([] {
        return Wave::Crackle(1.2f, {{0, 1800}, {1.2f, 500}}, 8)
            .BandPass(3400, 0.7f)
            .Gain({{0, 1}, {1.2f, 0}})
            .Add(Wave::Tone(Wave::Saw, 1.2f, 50).HighPass(900).Gain({{0, 0.5f}, {1.2f, 0}}))
            .ClipAsLoudAs(-18);
    });
    return made;
}

}
