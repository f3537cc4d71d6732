/*
 * Renders sounds and inspects their 16-bit samples directly. Three tests chain Wave steps into a
 * clip and check the seam of a loop, the peak and the ending, and loudness as the ear judges it.
 * The last one calls a long list of sound makers, gathers their clips in one vector and looks for
 * a sample that rises clearly above silence.
 */
#include "content/sounds/synthesizer.h"

#include "content/sounds/handling_sounds.h"
#include "content/sounds/holiday_sounds.h"
#include "content/sounds/house_sounds.h"
#include "content/sounds/interface_sounds.h"
#include "content/sounds/robbery_sounds.h"
#include "content/sounds/street_sounds.h"
#include "content/sounds/voices.h"
#include "content/sounds/weapon_sounds.h"
#include "content/sounds/world_sounds.h"
#include "content/weapons/models.h"
#include "core/weapons.h"
#include "engine/sound.h"
#include "support/world.h"

namespace content {
namespace {

TEST(Synthesizer, ALoopRunsOnIntoItsBeginning) {
    // The tone starts at 0.11 s and lasts 0.5 s, so it reaches to 0.61 s, past the end of the
    // half-second loop. The seam is thus tested with a sound that runs over it.
    const auto clip = Wave::Noise(0.5f).Loop().LowPass(300).Add(Wave::Tone(Wave::Sine, 0.5f, 80), 0.5f, 0.11f).Clip();

    int greatestStep = 0;
    // The largest step between neighbouring samples shows how rough the wave is anyway. The step
    // from the last sample back to the first may be no larger, or the seam would be heard as a
    // click.
    for (std::size_t i = 1; i < clip->Samples().size(); ++i)
        greatestStep = std::max(greatestStep, std::abs(clip->Samples()[i] - clip->Samples()[i - 1]));
    EXPECT_LE(std::abs(clip->Samples().front() - clip->Samples().back()), greatestStep);
}

TEST(Synthesizer, AClipKeepsItsPeakAndEndsInSilence) {
    // The saw enters at 0.1 s and lasts 0.2 s, which stretches the 0.2 s of noise to the 0.3 s
    // expected below. Driven noise and a gain of 3 go far beyond full scale, so the peak of 0.5
    // has to come from Clip: 0.5 × 32768 = 16384.
    const auto clip =
        Wave::Noise(0.2f).Drive(4).Add(Wave::Tone(Wave::Saw, 0.2f, {{0, 900}, {0.2f, 200}}), 3, 0.1f).Clip(0.5f);

    EXPECT_NEAR(clip->Length(), 0.3f, 0.001f);
    const auto [lowest, highest] = std::minmax_element(clip->Samples().begin(), clip->Samples().end());
    // The minus and plus signs turn both samples into int. That gives std::max a single type, and
    // even -32768 can be negated without overflow.
    EXPECT_NEAR(std::max(-*lowest, +*highest), 16384, 2); // to whichever side it swings further
    // About 2.4 percent of the peak, low enough for the end not to click.
    EXPECT_LT(std::abs(clip->Samples().back()), 400);
}

TEST(Synthesizer, WhatIsSoftToTheEarDoesNotThump) {
    // Faint noise around 2000 Hz under a strong tone of 50 Hz, to which the ear is much less
    // sensitive. A clip levelled by the ear alone could raise the bass until it thumps.
    const auto clip =
        Wave::Noise(0.3f).BandPass(2000).Gain(0.1f).Add(Wave::Tone(Wave::Sine, 0.3f, 50)).ClipAsLoudAs(-20);
    // The finished clip is turned back into a Wave, with samples scaled to between -1 and 1, so
    // that the measurement covers what is really stored.
    Wave heard = Wave::Silence(0);
    for (const std::int16_t sample : clip->Samples())
        heard.Samples().push_back(static_cast<float>(sample) / 32768);
    EXPECT_NEAR(heard.Loudness(), -20, 1);
    // Power may exceed the heard loudness of -20 by less than 6, which limits how far the hardly
    // audible bass is raised.
    EXPECT_LT(heard.Power(), -14);
}

class SoundsTest : public World {};

/// Other tests compute only what plays in them.
TEST_F(SoundsTest, NoneIsSilent) {
    std::vector<ClipPtr> sounds;
    // Holds the makers that take no argument and return one clip. The list is kept by hand: a new
    // sound goes unchecked until it is added here or to one of the groups below.
    for (ClipPtr (*make)() : {HandlingSounds::Pump, HandlingSounds::Shell, HandlingSounds::Bolt, HandlingSounds::Empty,
             HandlingSounds::Cuffs, HolidaySounds::ReaperBreathes, HolidaySounds::ScytheSwings,
             HolidaySounds::ScytheHits, HolidaySounds::Mist, HolidaySounds::CandyFound, HolidaySounds::Ghost,
             HolidaySounds::WitchLaughs, HolidaySounds::HauntedHouse, HolidaySounds::SleighBells,
             HolidaySounds::ChurchBells, HolidaySounds::RocketCrackles, HolidaySounds::RocketEcho, HouseSounds::Fridge,
             HouseSounds::Clock, HouseSounds::DoorOpens, HouseSounds::DoorShuts, InterfaceSounds::Press,
             InterfaceSounds::Back, InterfaceSounds::Refuse, InterfaceSounds::MapOpens, InterfaceSounds::MapMark,
             InterfaceSounds::Notification, InterfaceSounds::Chat, InterfaceSounds::CountdownTick,
             InterfaceSounds::CountdownGo, InterfaceSounds::Money, InterfaceSounds::LevelUp, RobberySounds::DrillStarts,
             RobberySounds::Drills, RobberySounds::DrillBreaksThrough, RobberySounds::Hacking, RobberySounds::Copying,
             RobberySounds::ConsoleDone, RobberySounds::ConsoleRefuses, RobberySounds::VaultSwings,
             RobberySounds::VaultSlams, RobberySounds::Drawer, RobberySounds::Till, RobberySounds::GlassCaseBreaks,
             RobberySounds::ChargeSet, RobberySounds::ChargeBeep, RobberySounds::ChargeCountdown,
             RobberySounds::ReelsSpin, RobberySounds::ReelStops, RobberySounds::SlotPays, RobberySounds::SlotKeeps,
             StreetSounds::CarDoorOpens, StreetSounds::CarDoorSlams, StreetSounds::CrossingWait,
             StreetSounds::CrossingWalk, StreetSounds::CityAir, StreetSounds::Surf, StreetSounds::Crickets,
             StreetSounds::Birds, WeaponSounds::Bounce, WeaponSounds::Blast, WeaponSounds::StunBlast,
             WeaponSounds::TaserHit, WorldSounds::Jump, WorldSounds::Land, WorldSounds::DoorSwings, WorldSounds::Death,
             WorldSounds::Blinded, Voices::Murmur})
        sounds.push_back(make());
    const auto add = [&](const std::vector<ClipPtr> &more) { sounds.insert(sounds.end(), more.begin(), more.end()); };
    // These makers return several clips and take a flag, so they are called once for either value.
    for (const auto make :
        {Voices::Startled, Voices::Screams, Voices::CallsForHelp, Voices::Pain, Voices::Effort, Voices::Orders}) {
        add(make(false));
        add(make(true));
    }
    add(HolidaySounds::ReaperScreams());
    add(HolidaySounds::ReaperShrieks());
    // Weapon numbers start at 1 here; 0 is left out.
    for (int weapon = 1; weapon < weapon::Count; ++weapon) {
        add(WeaponSounds::Shots(weapon));
        add(WeaponSounds::Reloads(weapon));
    }
    // 300 is just under one percent of full scale. A failure prints the index in the order of
    // collection: the list of single sounds first, then voices, reaper and weapons. A clip must
    // have at least one sample for max to be defined.
    for (std::size_t i = 0; i < sounds.size(); ++i)
        EXPECT_GT(std::ranges::max(sounds[i]->Samples()), 300) << i;
}

}
}
