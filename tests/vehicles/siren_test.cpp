/*
 * Drives the police and ambulance sirens through their toggles and checks the status byte they
 * exchange and when their tone is heard. Each siren gets a car and sound sources of its own, so
 * two of them can stand for the sender and the receiver of a byte. The tone depends on time, as it
 * fades after being switched off, so the order and length of the waits are part of what is tested.
 */
#include "engine/sound.h"
#include "support/world.h"
#include "vehicles/firetruck_cannon.h"
#include "vehicles/vehicle_siren.h"
#include "world/lightmaps.h"

using namespace game;

namespace {

class SirenTest : public World {
protected:
    template <class Siren> static Siren &Make() {
        SceneObject &car = SceneObject::New("Car");
        // The samples are all zero; the tests ask whether a source is playing, not what it sounds
        // like.
        const auto clip = std::make_shared<SoundClip>(std::vector<std::int16_t>(SoundClip::Rate));
        return car.Add<Siren>([&](Siren &siren) {
            siren.sirenAudioSource =
                car.AddChild("Tone").Add<SoundSource>([](SoundSource &source) { source.loop = true; });
            siren.hornAudioSource = car.AddChild("Horn").Add<SoundSource>();
            // The police siren has a clip for each of three tones, the other kind just one. The
            // choice must be made at compile time, because neither type has the other's members.
            if constexpr (std::is_same_v<Siren, PoliceSiren>)
                siren.wailSirenClip = siren.yelpSirenClip = siren.prioritySirenClip = clip;
            else
                siren.sirenClip = clip;
        });
    }
};

}

TEST_F(SirenTest, ItsStateFitsAByteThatAnotherPlayerCanApply) {
    PoliceSiren &siren = Make<PoliceSiren>(), &copy = Make<PoliceSiren>();
    siren.ToggleEngine(true);
    copy.ToggleEngine(true);
    siren.ToggleSiren(SirenMode::Yelp);
    // Wail is pressed while Yelp is on: it replaces the tone instead of switching the siren off.
    siren.ToggleSiren(SirenMode::Wail);
    siren.ToggleMute();
    siren.ToggleKeepLightsRunning();
    // The tone, here 2, shares the byte with flags of 16 and 32 for mute and the lights, 50 in
    // all.
    EXPECT_EQ(siren.GetStatus(false), 2 + 16 + 32);
    copy.SetStatus(siren.GetStatus(false));
    EXPECT_EQ(copy.mode, SirenMode::Wail);
    EXPECT_TRUE(copy.muted && copy.keepLightsRunning);
    siren.ToggleHorn();
    EXPECT_EQ(siren.GetStatus(true), 129);
    // Reading the horn status uses up the press: 128 marks a byte about the horn, and the added 1
    // is there once.
    EXPECT_EQ(siren.GetStatus(true), 128);
    copy.SetStatus(129);
    EXPECT_EQ(copy.mode, SirenMode::Wail) << "a horn leaves the tone alone";

    AmbulanceSiren &ambulance = Make<AmbulanceSiren>();
    ambulance.SetStatus(14);
    EXPECT_EQ(ambulance.GetStatus(false), 14);
}

TEST_F(SirenTest, FallsSilentWhateverIsPressedMeanwhile) {
    // Takes the toggle as a callable because the police siren needs a mode and the ambulance
    // doesn't.
    const auto check = [](auto &siren, auto toggle) {
        const auto sounds = [&] { return siren.sirenAudioSource->IsPlaying(); };
        siren.ToggleEngine(true);
        toggle();
        Pass(0.1f);
        EXPECT_TRUE(sounds());
        toggle();
        Pass(0.2f);
        EXPECT_TRUE(sounds()) << "it fades";
        // Pressed in the middle of the fade; the tone must still end, within 0.8 s of being
        // switched off.
        siren.ToggleHorn();
        Pass(0.6f);
        EXPECT_FALSE(sounds());

        toggle();
        siren.ToggleKeepLightsRunning();
        siren.ToggleEngine(false);
        Pass(0.6f);
        EXPECT_FALSE(sounds()) << "the lights go on without the engine, the tone does not";
        // The mode is still set while the lights run on, although the tone is silent.
        EXPECT_NE(siren.GetStatus(false) & 2, 0);
        siren.ToggleKeepLightsRunning();
        siren.ToggleEngine(true);
        Pass(0.1f);
        EXPECT_FALSE(sounds()) << "it howls as soon as somebody starts the engine again";
    };
    PoliceSiren &police = Make<PoliceSiren>();
    check(police, [&] { police.ToggleSiren(SirenMode::Wail); });
    AmbulanceSiren &ambulance = Make<AmbulanceSiren>();
    check(ambulance, [&] { ambulance.ToggleSiren(); });
}
