/*
 * Checks that weapon models, pictures, sounds and animator plans fit each other and the catalogue.
 * The first test reads data alone, while the others give an Animator a plan, pull its triggers and
 * step it through short frames to time its states. A trigger needs a frame to pass before the new
 * state can be seen.
 */
#include "content/icons/icons.h"
#include "content/sounds/weapon_sounds.h"
#include "content/weapons/models.h"
#include "content/weapons/moves.h"
#include "core/weapons.h"
#include "core/weapons_catalog.h"
#include "engine/sound.h"
#include "support/world.h"

namespace content::weapons {
namespace {

using namespace game::weapon;

TEST(Weapons, EveryOneCanBeSeenHeardAndHeld) {
    for (int weapon = 1; weapon < Count; ++weapon) {
        SCOPED_TRACE(game::WeaponsCatalog().weapons.at(static_cast<std::size_t>(weapon)).name);
        const Model &model = ModelOf(weapon);
        int triangles = 0;
        for (const auto &[mesh, at] : ForPicture(weapon))
            triangles += mesh->TriangleCount();
        EXPECT_GE(triangles, 300);
        EXPECT_LE(triangles, 1200);
        EXPECT_GE(WeaponSounds::Shots(weapon).size(), model.hold == Hold::Ball ? 2u : 1u);
        // Compares with the next weapon and wraps at the end: if Count were 10, weapon 8 would be
        // compared with 9, and 9 with 1.
        EXPECT_NE(icons::Weapon(weapon), icons::Weapon(weapon % (Count - 1) + 1));

        // The animators look for the parts by name
        for (const AnimatorPlan::State &state : PartsPlan(weapon)->layers.at(0).states) {
            for (const Clip::Track &track : state.clip->tracks)
                EXPECT_TRUE(track.object == "Body" || model.Find(track.object)) << track.object;
        }
    }
}

class HandsTest : public World {
protected:
    /// Seconds until the hands have left a state.
    float TimeIn(const char *state) {
        // Measures in steps of 0.02 s, so the result can be off by about one step. The limit of 20
        // s turns a state that is never left into a failed comparison instead of an endless loop.
        // Returns 0 if the state is not playing.
        float time = 0;
        for (; hands->IsIn(state) && time < 20; time += 0.02f)
            PassFrame(0.02f);
        return time;
    }
    // Creates new hands at each call, so triggers and switches of the previous weapon have no
    // effect on them.
    void Take(int weapon) {
        hands =
            &SceneObject::New("hands").Add<Animator>([&](Animator &animator) { animator.SetPlan(HandsPlan(weapon)); });
        PassFrame();
    }
    Animator *hands = nullptr;
};

TEST_F(HandsTest, AReloadTakesAsLongAsTheCatalogueSays) {
    // The catalogue's time includes half a second after the movement: for 2.5 s in the catalogue,
    // the Reload state should last about 2 s.
    constexpr float PauseAfter = 0.5f;
    const game::WeaponsCatalog catalog;
    for (int weapon : {Glock, Mp7, Scar, Sniper, Taser}) {
        Take(weapon);
        hands->Trigger("reload");
        PassFrame(0.02f);
        ASSERT_TRUE(hands->IsIn("Reload"));
        EXPECT_NEAR(
            TimeIn("Reload") + PauseAfter, catalog.weapons.at(static_cast<std::size_t>(weapon)).reloadTime, 0.05f);
    }
}

TEST_F(HandsTest, AShellInHandGoesInBeforeTheShotgunIsReady) {
    for (bool empty : {false, true}) {
        Take(Shotgun);
        hands->Set("empty", empty);
        hands->Trigger("reload");
        PassFrame(0.02f);
        // StateTime counts rounds of the clip, so this stops in the third round with 0.7 of it
        // left. After reload_done that round must still be played to its end, which gives the 0.7
        // × ReloadLength below.
        while (hands->StateTime() < 2.3f)
            PassFrame(0.02f);
        ASSERT_TRUE(hands->IsIn("Reload"));
        hands->Trigger("reload_done");
        EXPECT_NEAR(TimeIn("Reload"), 0.7f * ReloadLength(Shotgun), 0.05f);
        EXPECT_EQ(hands->StateName(), empty ? "Pump" : "Idle");
    }
}

TEST_F(HandsTest, TheViewTellsWhenItIsHidden) {
    Animator &view = SceneObject::New("view").Add<Animator>([](Animator &animator) { animator.SetPlan(ViewPlan()); });
    Pass(0.5f);
    view.Trigger("hide");
    Pass(0.6f);
    EXPECT_TRUE(view.IsIn("WeapsHide", 1));
    // At most 0.6 s have passed since the trigger, so this is no count of seconds: above 1 means
    // that the clip has played through once.
    EXPECT_GT(view.StateTime(1), 1);
    view.Trigger("show");
    Pass(1);
    EXPECT_TRUE(view.IsIn("WeapsShown", 1));
}

}
}
