/*
 * Plays the game on foot through its touch screen: fingers are set down where the real buttons,
 * stick and look pad lie, simulated time is passed, and the player's feet, heading, camera, health
 * and offered controls are read back. The fixture builds a fresh scene for each test, and its
 * helpers turn stick radii and shares of the screen into pixels. A finger stays down until it is
 * lifted or all are released, so touches that overlap need different numbers. Lengths are in
 * metres, angles in degrees and times in seconds.
 */
#include "content/scenes/game_scene.h"
#include "core/layers.h"
#include "core/tags.h"
#include "engine/graphics.h"
#include "engine/input.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "engine/ui.h"
#include "houses/door.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_button.h"
#include "player/fp_camera_look.h"
#include "player/fp_controller.h"
#include "player/fp_joystick.h"
#include "player/game_manager.h"
#include "player/player_position.h"
#include "player/third_person_camera.h"
#include "support/stand_ins.h"
#include "support/thumb.h"
#include "support/world.h"

using namespace content;

namespace {

// Height of the floor's upper face: the box is 2 high around Floor - 1 = 2, so it reaches from 1
// to 3. Feet at rest are compared with this.
constexpr float Floor = 3;

/// The game's own player under the game's own buttons, on a floor.
class OnFootTest : public World {
protected:
    OnFootTest() {
        // The scene builder captures nothing and hands over its result through this static, so it
        // keeps no pointer to a fixture that has since been destroyed.
        static GameScene *made;
        Scenes::Register("Player on a floor", std::function<void(Scene &)>([](Scene &scene) {
            SceneObject::New("floor", nullptr, &scene).Add<BoxCollider>().Set({0, Floor - 1, 0}, {400, 2, 400});
            // Static, because the tests go on using it after the builder has returned. The next
            // build makes its own GameScene first and then frees this one.
            static std::unique_ptr<GameScene> game;
            game = std::make_unique<GameScene>(scene);
            made = game.get();
            MakePlayer(*game);
            MakeControls(*game);
            ConnectPlayer(*game);
            ConnectControls(*game);
            // The object is switched off before the manager is added to it; the manager gets
            // nothing here but the player's character, for code that asks GameManager::Instance
            // for him.
            SceneObject &sleeping = SceneObject::New("Sleeping", nullptr, &scene);
            sleeping.SetActive(false);
            GameManager::Instance = &sleeping.Add<GameManager>(
                [](GameManager &manager) { manager.playerCharacterInfo = *game->playerCharacter; });
            AddStandIns(&scene);
        }));
        Scenes::Load("Player on a floor");
        // The builder must have run before its result is read from the static below.
        PassFrame();
        game = made;
        Put({0, Floor, 0});
        game->playerPosition->UpdatePosition(true);
        game->playerController->ShowControlsCanvases();
        game->playerCharacter->health->SetHealth(100, 0);
        // Time to come to rest on the floor, so that each test begins with a standing player of
        // health 100.
        Pass(0.3f);
    }

    void Put(Vec3 feet) { game->playerPosition->SetPlayerPosition(feet, Zero, true, false); }
    Vec3 Feet() const { return game->playerPosition->GetPlayerPosition(true); }
    // Degrees about the upright axis. The value wraps round, so differences have to be taken with
    // DeltaAngle.
    float Heading() const { return ToAngles(game->player->Rotation()).y; }
    float Health() const { return game->playerCharacter->health->GetHealth(); }

    // Starting from the low corner and adding half the size gives the middle wherever the
    // rectangle's own origin lies.
    static Vec2 MiddleOf(const Component &control) {
        const UiRect &rect = control.Object().Need<UiRect>();
        return rect.ToScreen(rect.LocalLow() + rect.Size() * 0.5f);
    }
    /// Keeps the finger there; `push` in radii of the stick.
    void Push(int finger, Vec2 push) {
        const Vec2 middle = MiddleOf(*game->moveJoystick);
        const UiRect &rect = game->moveJoystick->Object().Need<UiRect>();
        // Mapping two points and subtracting them cancels the position of the stick and leaves its
        // drag radius in pixels, whatever the screen's size.
        const float radius = rect.ToScreen({game->moveJoystick->dragRadius, 0}).x - rect.ToScreen({0, 0}).x;
        Input::FingerDown(finger, middle);
        // The finger lands in the middle and then moves, so a push of {0, 0.5f} ends half a radius
        // ahead, and one longer than 1 ends outside the stick's range.
        Input::FingerMove(finger, middle + push * radius);
    }
    /// Degrees by which a swipe turns him that begins where nothing but the look pad lies.
    float TurnedBy(Vec2 way, float frame = 1 / 30.0f, float hitch = 0) {
        const float before = Heading();
        const Vec2 screen(App::ScreenWidth(), App::ScreenHeight());
        // Finger 0 is used here, so callers must hold other controls with other fingers. On a
        // screen of 1920 x 1080 the swipe begins at 1152, 756.
        Swipe(0, screen * Vec2(0.6f, 0.7f), way, 0.4f, frame, hitch);
        // Lets a turn that lags behind the finger come to its end before the heading is read.
        Pass(1);
        // The signed short way round: from 350 to 10 degrees counts as 20. A swipe must therefore
        // turn him by less than half a circle.
        return DeltaAngle(before, Heading());
    }
    // Mean speed over half a second along the straight line between both ends; it has no sign, so
    // walking back also gives a positive number.
    float SpeedNow() {
        const Vec3 from = Feet();
        Pass(0.5f);
        return Distance(from, Feet()) / 0.5f;
    }

    GameScene *game = nullptr;
};

}

// The player keeps his first heading throughout, so x is sideways and z is ahead. Walking gives 5
// m/s, running 7 and crouching 2, and a slanting push is no faster than a straight one: {1, 1}
// yields 5 / √2 = 3.54 on both axes.
TEST_F(OnFootTest, ThumbsSetTheSpeed) {
    struct Case {
        const char *what;
        Vec2 push;
        bool run, crouch;
        Vec3 speed;
    };
    for (const Case &c :
        {Case{"ahead", {0, 1.5f}, false, false, {0, 0, 5}}, Case{"half way", {0, 0.5f}, false, false, {0, 0, 2.5f}},
            Case{"a thumb is never straight", {0.1f, 1}, false, false, {0.5f, 0, 4.97f}},
            Case{"sideways ahead", {1, 1}, false, false, {3.54f, 0, 3.54f}},
            Case{"run", {0, 0}, true, false, {0, 0, 7}}, Case{"run aslant", {0.5f, 1}, true, false, {2.86f, 0, 6.39f}},
            Case{"back, though run is held", {0, -1.2f}, true, false, {0, 0, -5}},
            Case{"crouched", {0, 1}, false, true, {0, 0, 2}}}) {
        // The crouch button is a toggle and is not pressed again afterwards, so the crouched case
        // has to stay last in the table.
        if (c.crouch) {
            Input::FingerDown(4, MiddleOf(*game->crouchButton));
            Input::FingerUp(4);
            Pass(1);
        }
        if (c.run) Input::FingerDown(2, MiddleOf(*game->runButton));
        if (c.push != Vec2(0, 0)) Push(1, c.push);
        // He gets up to speed before the measurement, which then lasts exactly one second, so the
        // distance covered equals the speed.
        Pass(0.5f);
        const Vec3 from = Feet();
        Pass(1);
        const Vec3 made = Feet() - from;
        EXPECT_NEAR(made.x, c.speed.x, 0.15f) << c.what;
        EXPECT_NEAR(made.z, c.speed.z, 0.15f) << c.what;
        EXPECT_NEAR(Feet().y, Floor, 0.06f) << c.what;
        Input::ReleaseAll();
        // He comes to a halt before the next case, which starts from wherever this one ended.
        Pass(0.5f);
    }
}

// Each swipe covers a fifth of the screen's width, 192 pixels on 960 and 384 on 1920, and must
// turn him by the same angle. A single long frame within the swipe may not change that either.
TEST_F(OnFootTest, ASwipeTurnsTheSameAngleOnEveryScreenAndAtEveryFrameRate) {
    float wanted = 0;
    for (auto [width, height, frame, hitch] :
        {std::tuple{1920, 1080, 1 / 60.0f, 0.0f}, {1920, 1080, 1 / 30.0f, 0.0f}, {1920, 1080, 1 / 144.0f, 0.0f},
            {1920, 1080, 1 / 60.0f, 0.2f}, {960, 540, 1 / 60.0f, 0.0f}, {2400, 1080, 1 / 30.0f, 0.1f}}) {
        App::SetScreenSize(width, height);
        // A frame passes so that the controls can follow the new screen size before they are
        // touched.
        PassFrame(frame);
        const float turned = TurnedBy({static_cast<float>(width) * 0.2f, 0}, frame, hitch);
        if (wanted == 0) wanted = turned;
        // The first case sets the measure for the rest. Without this lower bound a pad that turns
        // nobody would pass, since 0 is within 1 % of 0.
        EXPECT_GT(turned, 20);
        EXPECT_NEAR(turned, wanted, wanted * 0.01f)
            << width << " x " << height << ", frames of " << frame << " s, one of " << hitch;
    }
}

TEST_F(OnFootTest, FingersDoNotDisturbEachOther) {
    const float alone = TurnedBy({300, 0});
    Input::FingerDown(5, {1100, 600}); // rests on the look pad, too
    // The swipe is made by finger 0 while finger 5 rests, and the pad must follow the one that
    // moves.
    EXPECT_NEAR(TurnedBy({300, 0}), alone, 0.5f);
    // Finger 0 has been lifted by now, but finger 5 still holds the pad.
    EXPECT_TRUE(game->lookPad->IsPressed());

    Push(1, {0, 1});
    Input::FingerDown(2, MiddleOf(*game->runButton));
    Pass(0.5f);
    EXPECT_NEAR(TurnedBy({-300, 0}), -alone, 0.5f);
    EXPECT_NEAR(SpeedNow(), 7, 0.2f);

    // Fingers 1 and 2 came first, so a second touch on the stick or on the run button, and its
    // lifting, may change nothing.
    Push(6, {0, 0.9f}); // another one touches what is held already
    Input::FingerDown(7, MiddleOf(*game->runButton));
    for (int finger : {6, 7})
        Input::FingerUp(finger);
    EXPECT_NEAR(SpeedNow(), 7, 0.2f);
    Push(6, {0, -1}); // and takes over
    // With finger 1 gone the stick obeys finger 6, which pulls back. Finger 2 was the last one on
    // the run button, so the speed falls from 7 to 5.
    Input::FingerUp(1);
    Input::FingerUp(2);
    Pass(0.2f);
    EXPECT_FALSE(game->runButton->IsPressed());
    EXPECT_NEAR(SpeedNow(), 5, 0.2f);
    // SpeedNow cannot tell back from ahead, so the direction is checked on the input itself.
    EXPECT_LT(game->fpController->inputZ, 0);
    Input::FingerUp(6);
    Pass(0.2f);
    EXPECT_NEAR(SpeedNow(), 0, 0.01f);
}

TEST_F(OnFootTest, AShortTapJumpsHoweverLongAFrameTakes) {
    for (const float frame : {1 / 15.0f, 1 / 30.0f, 1 / 144.0f}) {
        for (int tap = 0; tap < 4; ++tap) { // each between other steps
            Input::FingerDown(2, MiddleOf(*game->jumpButton));
            // No frame passes between down and up, so the press must be remembered until the next
            // step or the jump is lost.
            Input::FingerUp(2);
            // Whole frames until at least 0.15 s are over: 3 frames of 1/15 s make 0.2 s, and 22
            // of 1/144 s make about 0.153 s. He is then still well above the floor.
            for (float passed = 0; passed < 0.15f; passed += frame)
                PassFrame(frame);
            EXPECT_GT(Feet().y, Floor + 0.3f) << frame;
            // Time to land again. The odd length shifts the next tap against the physics steps.
            Pass(1.21f);
        }
    }
}

TEST_F(OnFootTest, AJumpClearsAWallOfAMetreAndHarmsNobody) {
    // The wall stands from the floor to 1 m above it and from z = 5.8 to 6.2.
    SceneObject::New("wall").Add<BoxCollider>().Set({0, Floor + 0.5f, 6}, {20, 1, 0.4f});
    Push(1, {0, 1});
    // At 5 m/s he would come about 7.5 m far on open ground, so a z below 6 shows that the wall
    // has stopped him.
    Pass(1.5f);
    EXPECT_LT(Feet().z, 6) << "a metre is no step";
    Input::FingerDown(2, MiddleOf(*game->jumpButton));
    Pass(0.1f);
    Input::FingerUp(2);
    EXPECT_FALSE(game->fpController->IsGrounded());
    // The stick is still pushed ahead, which carries him over the top and on to the far side.
    Pass(1.5f);
    EXPECT_GT(Feet().z, 6.5f);
    EXPECT_EQ(Health(), 100);
}

// A random walk among obstacles in a walled yard. The fixed seed gives the same yard and the same
// pushes on every run, so a failure can be repeated.
TEST_F(OnFootTest, NothingHoldsHimNorLetsHimThrough) {
    constexpr float Yard = 10;
    Random random(7);
    for (int side = 0; side < 4; ++side) {
        SceneObject &wall = SceneObject::New("wall");
        // The middle of each wall, 1 m thick, lies half a metre beyond Yard, so the inner faces
        // enclose exactly -10 to 10.
        wall.SetPose(FromAngles(0, static_cast<float>(side) * 90, 0) * Vec3(0, 0, Yard + 0.5f) + Up * Floor,
            FromAngles(0, static_cast<float>(side) * 90, 0));
        // 2 m longer than the yard is wide, so the walls meet at the corners, and reaching 15 m
        // above the floor, so no jump from a crate gets over them.
        wall.Add<BoxCollider>().Set({0, 5, 0}, {2 * Yard + 2, 20, 1});
    }
    for (int i = 0; i < 40; ++i) { // kerbs, steps, crates and slopes, all askew
        SceneObject &thing = SceneObject::New("thing");
        const Vec3 place{random.Real(-Yard, Yard), Floor, random.Real(-Yard, Yard)};
        // Keeps the starting place free; a thing that would lie there stays without a collider.
        if (Length(Flat(place)) < 1.5f) continue;
        // Every fourth thing is tilted by up to 30 degrees and serves as a slope, the others stay
        // level.
        thing.SetPose(place, FromAngles(i % 4 == 0 ? random.Real(-30, 30) : 0, random.Real(0, 360), 0));
        thing.Add<BoxCollider>().Set(Zero, {random.Real(0.3f, 3), random.Real(0.2f, 3), random.Real(0.3f, 3)});
    }
    float way = 0;
    Vec3 from = Feet();
    for (int i = 0; i < 300; ++i) {
        const float angle = random.Real(0, 2 * Pi);
        Push(1, Vec2(std::cos(angle), std::sin(angle)));
        if (random.Chance(0.3f)) Input::FingerDown(2, MiddleOf(*game->jumpButton));
        // Checked after each frame, because he might slip through a wall or the floor and be back
        // before the push ends.
        for (float left = random.Real(0.1f, 1); left > 0; left -= 0.02f) {
            PassFrame(0.02f);
            ASSERT_GT(Feet().y, Floor - 0.03f) << "after " << i << " pushes";
            ASSERT_LT(std::max(std::abs(Feet().x), std::abs(Feet().z)), Yard);
        }
        Input::ReleaseAll();
        way += Distance(from, Feet());
        from = Feet();
        if (i % 20 != 19) continue;
        // Twenty pushes of 0.1 to 1 s cover far more than 5 m for anyone who can move; less means
        // that he is wedged in somewhere.
        EXPECT_GT(way, 5) << "stuck at " << from.x << ", " << from.z << " after " << i << " pushes";
        way = 0;
        // No finger is down now. He may still be falling or sliding, so he gets time to settle
        // before his stillness is measured.
        Pass(1.5f);
        const Vec3 still = Feet();
        Pass(0.5f);
        EXPECT_LT(Distance(still, Feet()), 0.01f) << "he trembles";
        // What he moved while settling does not count towards the next twenty pushes.
        from = Feet();
    }
}

TEST_F(OnFootTest, UnderALowRoofOneStaysCrouched) {
    Input::FingerDown(0, MiddleOf(*game->crouchButton));
    Input::FingerUp(0);
    Pass(1);
    const float low = game->playerCamera->Position().y;
    EXPECT_LT(low, Floor + 1.1f);
    SceneObject &roof = SceneObject::New("roof");
    // The underside of the roof is at Floor + 1.4, above the crouched eyes but below those of
    // somebody standing.
    roof.Add<BoxCollider>().Set({0, Floor + 1.6f, 0}, {4, 0.4f, 4});
    const auto tap = [&] {
        Input::FingerDown(0, MiddleOf(*game->crouchButton));
        Input::FingerUp(0);
        Pass(1);
    };
    // This tap asks him to stand up, which the roof prevents.
    tap();
    EXPECT_NEAR(game->playerCamera->Position().y, low, 0.1f);
    EXPECT_TRUE(game->fpController->IsCrouching());
    roof.Destroy();
    // Nothing is tapped again: the wish to stand is kept and carried out once there is room.
    Pass(1);
    EXPECT_GT(game->playerCamera->Position().y, Floor + 1.5f);
}

// Switching the player off in the middle of a movement may leave neither a half-finished turn nor
// a half-raised body behind.
TEST_F(OnFootTest, WhoGetsIntoACarWhileHeStandsUpAndTurnsStandsStraightAfterwards) {
    const auto tap = [&](const Component &control) {
        Input::FingerDown(0, MiddleOf(control));
        Input::FingerUp(0);
    };
    tap(*game->crouchButton);
    Pass(1);
    // Neither tap passes time, so standing up and the fast turn begin together and both are under
    // way when he is switched off 0.1 s later.
    tap(*game->crouchButton);
    tap(*game->player->Get<FP_FastTurn>()->leftTurn);
    Pass(0.1f);
    game->player->SetActive(false);
    Pass(1);
    game->player->SetActive(true);
    // Whatever angle the turn had reached is kept; the rest of it must not follow now.
    const float heading = Heading();
    Pass(1);
    EXPECT_NEAR(Heading(), heading, 0.1f);
    EXPECT_EQ(game->fpController->controller->Height(), game->fpController->standHeight);
    EXPECT_FALSE(game->playerCharacter->IsCrouching());
}

TEST_F(OnFootTest, HighFallsHurt) {
    // Height of the fall with the least and the most health it may cost: nothing at 9 m, 20 to 40
    // at 13 m, and at least 100 at 33 m.
    for (auto [metres, least, most] : {std::tuple{9.0f, 0.0f, 0.0f}, {13.0f, 20.0f, 40.0f}, {33.0f, 100.0f, 200.0f}}) {
        // A health of 200 leaves room to measure losses above 100 and undoes those of the fall
        // before.
        game->playerCharacter->health->SetHealth(200, 0);
        Put({0, Floor + metres, 0});
        // Long enough for the highest fall, which takes about 2.6 s under the earth's gravity.
        Pass(4);
        EXPECT_GE(200 - Health(), least) << metres;
        EXPECT_LE(200 - Health(), most) << metres;
        EXPECT_NEAR(Feet().y, Floor, 0.06f);
    }
}

TEST_F(OnFootTest, TheHandleOfADoorIsOfferedOnlyBesideIt) {
    const auto offered = [&] { return game->playerController->fpDoorHandle->IsEnabled(); };
    SceneObject *door = nullptr;
    // Brings him and the door together again after any of the cases: a door that was switched off
    // is switched on, and one that was taken down is built anew.
    const auto walkUp = [&] {
        Put({0, Floor, 0});
        if (door) door->SetActive(true);
        if (!door) {
            door = &SceneObject::New("door");
            door->SetPosition({0, Floor, 0.5f});
            door->Add<Door>();
            SceneObject &area = door->AddChild("area");
            area.SetTag(tag::Door);
            area.SetLayer(layer::Trigger);
            area.Add<BoxCollider>([](BoxCollider &box) {
                // A cube of 2 m around the point 1 m above the door's foot. With the door at z =
                // 0.5 it reaches from -0.5 to 1.5, so he stands inside it at 0.
                box.Set(Up, {2, 2, 2});
                box.SetTrigger(true);
            });
        }
        Pass(1.5f);
    };
    struct Case {
        const char *what;
        std::function<void()> leave;
    };
    for (const Case &c : {Case{"he is put elsewhere",
                              [&] {
                                  Put({50, Floor, 0});
                              }},
             Case{"his controls are taken",
                 [&] { game->playerController->TogglePlayerControllable(false, false, false); }},
             Case{"he appears anew elsewhere",
                 [&] {
                     game->player->SetActive(false);
                     Put({50, Floor, 0});
                     game->player->SetActive(true);
                 }},
             Case{"the house is switched off", [&] { door->SetActive(false); }}, Case{"the house is taken down", [&] {
                                                                                          door->Destroy();
                                                                                          // Cleared, so that walkUp builds a new door instead
                                                                                          // of touching the destroyed one.
                                                                                          door = nullptr;
                                                                                      }}}) {
        walkUp();
        EXPECT_TRUE(offered()) << c.what;
        c.leave();
        Pass(1.5f);
        EXPECT_FALSE(offered()) << c.what;
        // Away from the door he gets his controls back, and a door remembered from before must not
        // bring the handle back with them.
        Put({50, Floor, 0});
        Pass(0.5f);
        game->playerController->TogglePlayerControllable(true, false, false);
        Pass(1.5f);
        EXPECT_FALSE(offered()) << c.what;
    }
    walkUp();
    // He does not move here, so the handle has to return by itself together with his controls.
    for (const bool controllable : {false, true}) {
        game->playerController->TogglePlayerControllable(controllable, false, false);
        Pass(0.5f);
        EXPECT_EQ(offered(), controllable) << "a taser hits him before the door, and lets go";
    }
}

TEST_F(OnFootTest, HiddenControlsKeepTheirStateUntilTheyAreReset) {
    Input::FingerDown(0, MiddleOf(*game->crouchButton));
    Input::FingerUp(0);
    PassFrame();
    game->playerController->HideControlsCanvases();
    PassFrame();
    game->playerController->ShowControlsCanvases();
    // Hiding and showing may not clear the toggle; ResetInputs below does.
    EXPECT_TRUE(game->crouchButton->Toggle());
    game->playerController->ResetInputs();
    EXPECT_FALSE(game->crouchButton->Toggle());
    PassFrame();
    // Had showing the controls registered the press a second time, one tap would flip the toggle
    // twice and leave it off.
    Input::FingerDown(0, MiddleOf(*game->crouchButton));
    Input::FingerUp(0);
    EXPECT_TRUE(game->crouchButton->Toggle()) << "one press is told once, however often the controls were shown";
}

TEST_F(OnFootTest, StepsSoundOnEverySurface) {
    // The clips hold the same samples but are separate objects, and the checks compare pointers.
    const auto clip = [] { return std::make_shared<SoundClip>(std::vector<std::int16_t>(100)); };
    const ClipPtr landing = clip(), only = clip(), left = clip(), right = clip();
    FP_FootSteps &steps = game->player->Need<FP_FootSteps>();
    SoundSource &source = game->player->Need<SoundSource>();
    steps.footsteps = {{"Untagged", {landing, left, right}}};
    ClipPtr last;
    for (int i = 0; i < 20; ++i) {
        steps.PlayFootstepSounds(source);
        // Since last is empty at first, the first round also proves that some clip was chosen;
        // later ones prove that no clip follows itself.
        EXPECT_NE(source.clip, last);
        last = source.clip;
    }
    // One clip leaves nothing to alternate with, and the second entry for the same tag has none at
    // all. The clip must be chosen nevertheless.
    steps.footsteps = {{"Untagged", {only}}, {"Untagged", {}}};
    steps.PlayFootstepSounds(source);
    EXPECT_EQ(source.clip, only);
}

TEST_F(OnFootTest, TheViewFromBehindKeepsOutOfWalls) {
    ThirdPersonCamera &view = *game->thirdPersonCamera;
    SceneObject &focus = SceneObject::New("focus");
    focus.SetPosition({50, Floor + 1.5f, 0});
    view.Object().SetActive(true);
    view.SetFocus(&focus, nullptr, 3, 5, 1, true, false, true);
    view.AutoZoom(false);
    // Runs the camera for 4 s, until it no longer glides, and returns its distance from the focus.
    const auto settle = [&] {
        for (int i = 0; i < 200; ++i) {
            view.UpdateCamera();
            PassFrame(0.02f);
        }
        return Distance(view.CameraTransform->Position(), focus.Position());
    };
    SceneObject &tree = SceneObject::New("tree");
    tree.Add<BoxCollider>().Set({50, Floor + 2, -1.5f}, {0.4f, 6, 0.4f});
    // The tree stands between focus and camera, but this component lets the camera ignore it and
    // keep its full 3 m.
    tree.Add<GivesWay>();
    EXPECT_NEAR(settle(), 3, 0.1f);
    SceneObject::New("wall").Add<BoxCollider>().Set({50, Floor + 2, -2.1f}, {10, 6, 0.2f});
    const float beforeWall = settle();
    // The near face of the wall is at z = -2, so the camera has to stay on the focus's side of it,
    // yet not be drawn in much closer than needed.
    EXPECT_GT(view.CameraTransform->Position().z, -2);
    EXPECT_GT(beforeWall, 1.5f);

    SceneObject &passerBy = SceneObject::New("passer-by");
    const SkinnedRenderer &coat = passerBy.Add<SkinnedRenderer>();
    passerBy.Add<SphereCollider>();
    passerBy.Add<CharacterInfo>();
    // Somebody standing where the camera is would fill the picture, so just his shadow is drawn
    // until he is elsewhere again.
    for (const bool inside : {true, false}) {
        passerBy.SetPosition(inside ? view.CameraTransform->Position() : Vec3(60, Floor, 0));
        PassFrame(0.02f);
        EXPECT_EQ(coat.onlyShadow, inside);
    }
}
