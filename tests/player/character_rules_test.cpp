/*
 * Checks rules for characters and the things around them: how armour and health share damage, how
 * an object goes through its states, when footsteps sound, and which seat a player may take. Each
 * test builds a few bare objects in the World fixture, sets their public fields directly and calls
 * the method in question. Where a rule depends on time, the test lets simulated time pass.
 */
#include "engine/physics.h"
#include "engine/sound.h"
#include "multiplayer/mp_vehicles_list.h"
#include "player/character_animations.h"
#include "player/character_body.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/interactable_object.h"
#include "player/player_controller.h"
#include "support/world.h"

using namespace game;

namespace {

class CharacterRulesTest : public World {};

/// Counts the messages of a safe, a drawer …
class Owner : public Component {
public:
    int told = 0;

private:
    // The message is matched by its name, so this text has to be the same as the one the drawer
    // sends.
    void OnSetUp() override { Receive("OnInteractableSelected", &Owner::Hear); }
    void Hear() { ++told; }
};

}

TEST_F(CharacterRulesTest, ArmourTakesWhatItCan) {
    // The last two fields count events: how often OnTakeDamage and OnDeath are raised by the one
    // blow.
    struct Case {
        float health, armour, damage;
        bool ignoreArmour;
        float healthLeft, armourLeft;
        int hurt, dead;
    };
    // Armour is used up first: 50 damage against 30 armour leaves 20 for the health, 100 - 20 =
    // 80. With ignoreArmour the health takes all 50 and the armour keeps its 30. A deadly blow
    // raises OnDeath but not OnTakeDamage, and a body already at 0 raises neither.
    for (const Case &c : {Case{100, 30, 50, false, 80, 0, 1, 0}, Case{100, 30, 30, false, 100, 0, 1, 0},
             Case{100, 30, 50, true, 50, 30, 1, 0}, Case{10, 0, 50, false, 0, 0, 0, 1},
             Case{0, 0, 50, false, 0, 0, 0, 0}}) {
        // Each case gets its own body, because the handlers refer to counters that end with this
        // pass of the loop.
        SceneObject &body = SceneObject::New("body");
        body.Add<CharacterInfo>();
        CharacterHealth &health = body.Add<CharacterHealth>();
        health.currentHealth = c.health;
        health.currentArmour = c.armour;
        int hurt = 0, dead = 0;
        health.OnTakeDamage.Add(&health, [&](CharacterInfo *) { ++hurt; });
        health.OnDeath.Add(&health, [&] { ++dead; });
        health.TakeDamage(c.damage, Zero, nullptr, c.ignoreArmour);
        EXPECT_EQ(health.GetHealth(), c.healthLeft);
        EXPECT_EQ(health.GetArmour(), c.armourLeft);
        EXPECT_EQ(hurt, c.hurt);
        EXPECT_EQ(dead, c.dead);
    }
}

TEST_F(CharacterRulesTest, ThingsGoRoundTheirStates) {
    SceneObject &owner = SceneObject::New("owner");
    const Owner &listener = owner.Add<Owner>();
    InteractableObject &drawer = SceneObject::New("drawer").Add<InteractableObject>();
    StateInfo shut, open, gone;
    shut.transitionType = transition::Move;
    open.transitionType = transition::Move;
    open.position = {0, 0, 1};
    gone.transitionType = transition::Hide | transition::Message;
    gone.objectHidden = true;
    gone.messageReceiver = owner;
    // The order is the cycle: state 0 shut, 1 open and one unit along z, 2 hidden with a message
    // to the owner.
    drawer.states = {shut, open, gone};
    EXPECT_FALSE(drawer.available()) << "until its owner sets the first state";
    drawer.TransitionToState(0, true);
    Pass(3);
    drawer.ChangeState(false);
    EXPECT_FALSE(drawer.available());
    Pass(0.25f);
    // Half of the way after a quarter of a second, so the drawer is still moving and not
    // available.
    EXPECT_NEAR(drawer.Object().LocalPosition().z, 0.5f, 0.1f);
    // Being switched off must finish the movement at once. Otherwise the drawer would stay between
    // two states and remain unavailable.
    drawer.Object().SetActive(false); // in the middle of it
    EXPECT_EQ(drawer.Object().LocalPosition(), Vec3(0, 0, 1));
    EXPECT_TRUE(drawer.available());
    drawer.Object().SetActive(true);

    // The step from 1 to 2 carries two flags, and both take effect: the object is switched off and
    // the owner is told once.
    drawer.ChangeState(true);
    EXPECT_FALSE(drawer.Object().IsActive());
    EXPECT_EQ(listener.told, 1);
    // After the last state comes the first again: 2 + 1 wraps to 0 in a list of three.
    EXPECT_EQ(drawer.NextStateId(), 0);
    drawer.TransitionToState(3, true); // there is none
    EXPECT_EQ(drawer.currentStateIndex, 2);

    EXPECT_FALSE(drawer.IsCoolDown());
    drawer.BlockCommands();
    // A block does not wear off with time; only UnblockCommands ends it.
    Pass(5);
    EXPECT_TRUE(drawer.IsCoolDown());
    drawer.UnblockCommands();
    EXPECT_FALSE(drawer.IsCoolDown());
}

TEST_F(CharacterRulesTest, StepsGoOnAfterAJump) {
    SceneObject &body = SceneObject::New("body");
    body.Add<CharacterInfo>();
    body.Add<SoundSource>();
    CharacterFootsteps &steps = body.Add<CharacterFootsteps>();
    const auto clip = std::make_shared<SoundClip>(std::vector<std::int16_t>(100));
    steps.footsteps = {clip};
    steps.jumpSound = steps.landSound = clip;
    constexpr int Running = static_cast<int>(MovementState::Running);
    // Counts steps by watching lastStepTime change from frame to frame. It starts from the current
    // value, so an earlier step is not counted again.
    const auto stepsWithin = [&](float seconds) {
        int count = 0;
        for (float last = steps.lastStepTime; seconds > 0; seconds -= 0.02f) {
            PassFrame(0.02f);
            steps.PlayFootsteps(Running, false);
            if (steps.lastStepTime != last) ++count;
            last = steps.lastStepTime;
        }
        return count;
    };
    // Eight steps in 3 seconds means one at least about every 0.375 seconds. The same pace is
    // demanded after the jump, so the jump must not hold back the steps that follow.
    EXPECT_GE(stepsWithin(3), 8);
    steps.PlayFootsteps(Running, true);
    PassFrame();
    EXPECT_GE(stepsWithin(3), 8);
}

TEST_F(CharacterRulesTest, AHandcuffedPlayerDoesNotDrive) {
    SceneObject &sleeping = SceneObject::New("sleeping");
    sleeping.SetActive(false);
    PlayerController &player = sleeping.Add<PlayerController>();
    MPVehicleIdentity &vehicle = sleeping.Add<MPVehicleIdentity>();
    vehicle.mpVehicleInfo = std::make_shared<MPVehicleInfo>();
    // A seat is free when its entry is 0, and the first free one is taken. Seat 0 is closed to a
    // handcuffed player: {0, 7, 0} gives him 2, and {0} gives him -1, the answer for no seat.
    for (auto [seats, cuffed, seat] : {std::tuple{std::vector<std::uint8_t>{0, 0}, false, 0}, {{7, 0, 0}, false, 1},
             {{0, 7, 0}, true, 2}, {{0}, true, -1}, {{7, 8}, false, -1}}) {
        vehicle.mpVehicleInfo->seats = seats;
        player.handcuffed = cuffed;
        EXPECT_EQ(player.FindFreeSeat(vehicle), seat);
    }
}
