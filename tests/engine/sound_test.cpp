/*
 * Checks how long sound sources play and what is heard of them. SoundTest has no sound opened and
 * asks whether a source still plays as game time passes. HeardTest opens the sound, and its Play
 * starts the source, lets 0.2 s pass and measures both sides in the samples from Sound::Heard.
 * Volume, walls and the environment are shared state, so they are set back afterwards.
 */
#include "engine/graphics.h"
#include "engine/sound.h"
#include "support/world.h"

using namespace engine;

namespace {

std::shared_ptr<SoundClip> Tone(float seconds) {
    std::vector<std::int16_t> samples(static_cast<std::size_t>(seconds * SoundClip::Rate));
    // 12000 of 32767 is about 0.37 of full scale, and 0.06 radians a sample make a wave of about
    // 105 samples.
    for (std::size_t i = 0; i < samples.size(); ++i)
        samples[i] = static_cast<std::int16_t>(12000 * std::sin(static_cast<float>(i) * 0.06f));
    return std::make_shared<SoundClip>(std::move(samples));
}

class SoundTest : public World {
protected:
    SoundTest() : source(SceneObject::New("speaker").Add<SoundSource>()) {
        source.clip = Tone(1);
        SceneObject::New("ears").Add<Listener>();
    }
    SoundSource &source;
};

TEST_F(SoundTest, ClipsEndInGameTimeWithoutADevice) {
    // At double pitch the clip of one second lasts 0.5 s: it still plays after 0.4 s and has ended
    // after 0.6 s.
    source.pitch = 2;
    source.Play();
    Pass(0.4f);
    EXPECT_TRUE(source.IsPlaying());
    Pass(0.2f);
    EXPECT_FALSE(source.IsPlaying());

    source.loop = true;
    source.Play();
    Pass(5);
    EXPECT_TRUE(source.IsPlaying());
    source.Object().SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
    source.Play(); // one that is off stays silent
    EXPECT_FALSE(source.IsPlaying());
    source.Object().SetActive(true);
    EXPECT_FALSE(source.IsPlaying());
}

class HeardTest : public SoundTest {
protected:
    HeardTest() {
        AppOptions options = App::Options();
        options.sound = true;
        phase::OpenSound(options);
    }
    ~HeardTest() override {
        Sound::SetVolume(1);
        phase::CloseSound();
    }

    /// How loud it is on the left and on the right, from 0.1 s after the beginning.
    Vec2 Play() {
        source.Play();
        Pass(0.1f);
        PassFrame(0.1f);
        Vec2 loud(0);
        // Samples alternate between left and right, so half of them belong to one side and the sum
        // is doubled before the division: 0.2, 0, -0.4, 0 gives 0.3 and 0. The maximum with 1
        // keeps an empty buffer from dividing by zero.
        for (std::size_t i = 0; i < Sound::Heard().size(); ++i)
            loud[static_cast<int>(i % 2)] += std::abs(Sound::Heard()[i]);
        return loud * 2.0f / static_cast<float>(std::max<std::size_t>(Sound::Heard().size(), 1));
    }
};

TEST_F(HeardTest, SoundsComeFromWhereTheyAre) {
    source.Object().SetPosition({-3, 0, 0});
    Vec2 loud = Play();
    EXPECT_GT(loud.x, 2 * loud.y);
    source.Object().SetPosition({3, 0, 0});
    loud = Play();
    EXPECT_GT(loud.y, 2 * loud.x);

    source.placed = 0; // flat: everywhere the same
    loud = Play();
    EXPECT_NEAR(loud.x, loud.y, loud.x * 0.01f);
    source.Object().SetPosition({300, 0, 0});
    EXPECT_NEAR(Play().x, loud.x, loud.x * 0.01f);

    source.placed = 1;
    source.linear = true;
    EXPECT_LT(Play().x, 0.001f); // the street still answers to the last one
    source.placed = 0;
    Sound::SetVolume(0.5f);
    EXPECT_NEAR(Play().x, loud.x / 2, loud.x * 0.02f);
    source.mute = true;
    EXPECT_LT(Play().x, 0.001f);
}

TEST_F(HeardTest, ARoomKeepsTheStreetOut) {
    SceneObject &wall = SceneObject::New("wall");
    wall.SetPosition({0, 0, 4});
    wall.Add<BoxCollider>().Set(Zero, {10, 10, 0.2f});
    source.Object().SetPosition({0, 0, 8});
    source.nearest = 8;
    Sound::SetWalls(Bit(0));
    const float outdoors = Play().x;
    // The wall stood there in the first measurement too; it muffles the sound once the place
    // counts as indoors.
    Environment::Get().outdoors = 0;
    EXPECT_LT(Play().x, outdoors * 0.6f);
    wall.SetActive(false);
    EXPECT_GT(Play().x, outdoors * 0.8f) << "in the same room";
    Environment::Get().outdoors = 1;
    Sound::SetWalls(0);
}

TEST_F(HeardTest, MusicKeepsItsSides) {
    SoundClip::Recording left(2 * SoundClip::Rate);
    // Steps of two leave the right side at zero, and i * 0.03 then advances by 0.06 each time, as
    // in Tone.
    for (std::size_t i = 0; i < left.size(); i += 2)
        left[i] = static_cast<std::int16_t>(12000 * std::sin(static_cast<float>(i) * 0.03f));
    source.clip = std::make_shared<SoundClip>(std::move(left), 2);
    EXPECT_FLOAT_EQ(source.clip->Length(), 1);
    source.placed = 0;
    const Vec2 loud = Play();
    EXPECT_GT(loud.x, 0.1f);
    EXPECT_LT(loud.y, loud.x * 0.01f);
}

TEST_F(HeardTest, ManyLoudSoundsNeverExceedFullScale) {
    // Added up without a limit, 20 tones of about 0.37 could reach about 7.3.
    for (int i = 0; i < 20; ++i)
        source.PlayOnce(source.clip);
    float peak = 0;
    for (int frame = 0; frame < 20; ++frame) {
        PassFrame();
        for (const float sample : Sound::Heard())
            peak = std::max(peak, std::abs(sample));
    }
    EXPECT_GT(peak, 0.5f);
    EXPECT_LT(peak, 1.0001f); // but for rounding
}

TEST_F(HeardTest, AmongHundredsTheNearestAreHeard) {
    source.volume = 0.5f;
    source.Object().SetPosition({0, 0, 2});
    const Vec2 alone = Play();
    source.Stop();
    for (int i = 0; i < 300; ++i) {
        SceneObject &far = SceneObject::New("far");
        far.SetPosition({0, 0, 400});
        far.Add<SoundSource>([&](SoundSource &made) {
            made.clip = Tone(0.05f);
            // Looped, since a clip of 0.05 s would be over before the measuring starts.
            made.loop = made.playOnStart = true;
            made.volume = 0.3f;
            made.farthest = 100;
        });
    }
    PassFrame();
    // Sources 400 away with a reach of 100 must not take the place of the near one.
    EXPECT_GT(Play().x, alone.x * 0.7f);
}

}
