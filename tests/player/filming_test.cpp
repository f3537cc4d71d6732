/*
 * Flies the movie camera through a small studio scene and checks where it ends up. The fixture
 * builds the player, the controls and the camera, puts the player in place and switches the camera
 * on. Tests then touch the screen where the real controls lie, or set a target, let time pass, and
 * compare the camera's place and angles or which canvases are drawn. The speeds are kept in
 * PlayerData and are reset for each test, so that one test's settings do not reach the next.
 */
#include "admin/movie_camera.h"
#include "content/scenes/film.h"
#include "core/fixed_interpolation.h"
#include "core/player_data.h"
#include "core/tags.h"
#include "engine/input.h"
#include "engine/physics.h"
#include "engine/ui.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_button.h"
#include "player/fp_joystick.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "support/stand_ins.h"
#include "support/world.h"
#include "ui/single_button.h"
#include "vehicles/vehicle_info.h"

using namespace content;

namespace {

/// The game's own movie camera with its controls, above a plain.
class FilmingTest : public World {
protected:
    FilmingTest() {
        Scenes::Register("Studio", std::function<void(Scene &)>([](Scene &scene) {
            SceneObject::New("Ground", nullptr, &scene).Add<BoxCollider>().Set({0, -1, 0}, {2000, 2, 2000});
            // Static, so that it outlives this function; the next load of the scene replaces it.
            static std::unique_ptr<GameScene> game;
            game = std::make_unique<GameScene>(scene);
            // The parts are all made before the first is connected, so that connecting one can
            // refer to another.
            MakePlayer(*game);
            MakeControls(*game);
            MakeMovieCamera(*game);
            ConnectPlayer(*game);
            ConnectControls(*game);
            ConnectMovieCamera(*game);
            SceneObject &sleeping = SceneObject::New("Sleeping", nullptr, &scene);
            sleeping.SetActive(false);
            GameManager::Instance = &sleeping.Add<GameManager>([](GameManager &manager) {
                manager.playerCharacterInfo = *game->playerCharacter;
                // Ten seconds before the clock starts, so that no change of interior counts as
                // recent.
                manager.lastInteriorChangeTime = -10;
            });
            AddStandIns(&scene);
        }));
        Scenes::Load("Studio");
        PassFrame();
        PlayerData::Instance->ResetMovieCameraSettings();
        PlayerPosition::Instance->SetPlayerPosition({0, 1, 0}, Zero, true, false);
        PlayerPosition::Instance->UpdatePosition(true);
        PassFrame();
        film = MovieCamera::Instance;
        // Comes last, because the camera sets out from where the player stands.
        film->ToggleMovieCamera(true);
    }

    // Taken from the control's own rectangle and turned into screen coordinates, so the tests do
    // not depend on the layout.
    static Vec2 MiddleOf(const Component &control) {
        const UiRect &rect = control.Object().Need<UiRect>();
        return rect.ToScreen(rect.LocalLow() + rect.Size() * 0.5f);
    }
    // Only the direction of the push matters to the tests; 500 pixels are meant to pull the stick
    // all the way. The finger stays down, so the camera flies on until the test lifts it.
    void PushStick(Vec2 push) {
        const Vec2 middle = MiddleOf(*film->joystickInput);
        Input::FingerDown(1, middle);
        Input::FingerMove(1, middle + push * 500.0f);
    }
    // Each touch and each release gets a frame of its own, so that the controls see both.
    void TapTwice(const Component &key) {
        for (int tap = 0; tap < 2; ++tap) {
            Input::FingerDown(1, MiddleOf(key));
            PassFrame();
            Input::FingerUp(1);
            PassFrame();
        }
    }
    // The last value tells where a pose belongs: -1 is outdoors, while the pose saved with 5 is in
    // a house.
    void SavePoseAt(Vec3 place, float yaw) { film->savedPoses.push_back({place, {0, yaw, 0}, -1}); }
    Vec3 Place() const { return film->Position(); }

    Ref<MovieCamera> film;
};

void ExpectNear(Vec3 a, Vec3 b, float most) { EXPECT_LT(Distance(a, b), most) << a.x << ' ' << a.y << ' ' << a.z; }

}

TEST_F(FilmingTest, FliesWithWeightAsFarAsWallsAndTheWorldLetIt) {
    const float eye = Place().y;
    PushStick({0, 1});
    Pass(0.02f * 3);
    // At full speed 0.06 seconds would already give 0.6 m.
    EXPECT_LT(Place().z, 0.1f); // it has to gain speed
    Pass(3);
    // 3.06 seconds at 10 m/s would be 30.6 m; the start costs some of that.
    EXPECT_NEAR(Place().z, 28, 2); // 10 m/s
    Input::FingerUp(1);
    // Gives the camera time to run out before its resting place is noted.
    Pass(2);
    const float rest = Place().z;
    Pass(1);
    EXPECT_NEAR(Place().z, rest, 0.02f);
    EXPECT_NEAR(Place().y, eye, 0.01f);

    SceneObject &wall = SceneObject::New("Wall");
    wall.SetPosition({0, 5, rest + 20});
    wall.Add<BoxCollider>().SetSize({50, 10, 1});
    PushStick({0, 1});
    Pass(5);
    // The wall is 1 thick with its middle at 20, so its near side is at 19.5. The camera stops 0.3
    // before it.
    EXPECT_NEAR(Place().z, rest + 19.2f, 0.1f);
    wall.Destroy();
    PlayerData::Instance->SetMovieCameraMoveSpeed(50);
    Pass(30);
    // 30 seconds at 50 m/s would carry it 1500 m, so here the limit of the world holds it back.
    EXPECT_NEAR(Place().z, film->zLimits.y, 0.01f);
}

TEST_F(FilmingTest, ClimbsAtTheSpeedThatADragHasSet) {
    PlayerData::Instance->SetMovieCameraMoveStartSmooth(0);
    const Vec2 middle = MiddleOf(*film->updownInput);
    Input::FingerDown(1, middle);
    for (int pulled = 1; pulled <= 100; ++pulled) {
        // The finger moves by 1/1080 of the screen's height per frame, so the drag is the same at
        // other resolutions.
        Input::FingerMove(1, middle + Vec2(0, static_cast<float>(pulled * App::ScreenHeight()) / 1080));
        PassFrame(0.02f);
    }
    PassFrame(0.02f);
    const float height = Place().y;
    Pass(2);                                   // the finger rests
    // 10 m in 2 seconds is 5 m/s. The finger no longer moves, so the speed must come from how far
    // it was pulled and must last while it is held.
    EXPECT_NEAR(Place().y - height, 10, 0.6f); // half of the full speed
}

TEST_F(FilmingTest, TwoTapsHideTheInterfaceAndBringItBack) {
    // Hiding takes away the map, made with 14, but spares the question, made with 50, so that the
    // player can still answer it.
    Canvas &map = *ui::NewCanvas("Small map", nullptr, 14).Get<Canvas>(),
           &dialog = *ui::NewCanvas("Question", nullptr, 50).Get<Canvas>();
    const Button &hide = *film->movieCanvas->Object().Find("Hide interface")->Get<Button>();
    hide.Object().Get<Button>()->Press();
    Pass(1.1f);
    hide.Object().Get<Button>()->Press();
    EXPECT_TRUE(map.drawn); // too slowly
    // Keeps the slow second press from forming a pair with the first of the next taps.
    Pass(1.1f);
    TapTwice(hide);
    EXPECT_FALSE(map.drawn);
    EXPECT_TRUE(dialog.drawn);
    // The camera's own canvas turns invisible but is not switched off, so its controls still feel
    // the taps that bring everything back.
    EXPECT_EQ(film->movieCanvas->Object().Get<UiGroup>()->opacity, 0);
    Pass(0.85f);
    TapTwice(*film->lookpadInput); // at once, wherever he taps
    EXPECT_TRUE(map.drawn);
    Pass(1.1f);
    TapTwice(hide);
    // Leaving the camera while the interface is hidden has to bring it back too, or the player
    // would go on without it.
    film->ToggleMovieCamera(false);
    EXPECT_TRUE(map.drawn);
}

TEST_F(FilmingTest, VisitsItsPosesInTurn) {
    SavePoseAt({0, 10, 0}, 0);
    SavePoseAt({40, 10, 0}, 90);
    SavePoseAt({40, 30, 0}, -90);
    film->savedPoses.push_back({{0, -15, 0}, Zero, 5}); // in a house
    film->CustomAction = CustomActionType::TeleportToCameraPose;
    PassFrame();
    // Each double tap leads to the next pose in the list, beginning with the first: x is 0, then
    // 40 and 40.
    for (float x : {0.0f, 40.0f, 40.0f}) {
        TapTwice(*film->customActionButton);
        EXPECT_NEAR(Place().x, x, 0.01f);
        Pass(1);
    }
    TapTwice(*film->customActionButton);
    // The fourth pose is in a house and is not visited from outdoors, so the camera stays at the
    // third.
    ExpectNear(Place(), {40, 30, 0}, 0.01f);

    film->DeleteCameraPose(3);
    film->CustomAction = CustomActionType::MoveToCameraPose;
    PlayerData::Instance->SetMovieCameraLookSpeed(20);
    // Loading a pose also sets the place in the turn, so the next flight goes from pose 0 to pose
    // 1.
    film->LoadCameraPose(0);
    Pass(1);
    TapTwice(*film->customActionButton);
    Pass(10);
    // Still between the two poses after 10 seconds, which shows that it flies there and does not
    // jump.
    EXPECT_GT(Place().x, 5);
    EXPECT_LT(Place().x, 35);
    film->LoadCameraPose(0); // ends the flight
    Pass(1);
    ExpectNear(Place(), {0, 10, 0}, 0.01f);
    TapTwice(*film->customActionButton);
    Pass(40);
    ExpectNear(Place(), {40, 10, 0}, 0.02f);
    EXPECT_NEAR(film->Object().Angles().y, 90, 0.1f);
}

TEST_F(FilmingTest, FollowsACarRoundACornerUntilItIsGone) {
    SceneObject &car = SceneObject::New("Car");
    car.SetTag(tag::Car);
    car.SetPosition({0, 0, 10});
    car.Add<VehicleInfo>([&](VehicleInfo &info) { info.cameraFocus = car.AddChild("Focus", {0, 1, 0}); });
    PlayerData::Instance->SetMovieCameraMoveSpeed(50);
    PlayerData::Instance->SetMovieCameraLookSpeed(50);
    // The camera's offset from the car, noted before the car becomes the target. Following means
    // keeping this offset.
    const Vec3 behind = Place() - car.Position();
    film->SetTarget(&car);
    film->AlwaysLookAtTarget = film->MoveWithTarget = film->RotateWithTarget = true;
    Pass(0.1f);
    // 50 steps of 0.2 m in 0.02 seconds each make 10 m/s, well below the camera's 50, so it can
    // keep up.
    for (int step = 0; step < 50; ++step) {
        car.SetPosition(car.Position() + Forward * 0.2f);
        Pass(0.02f);
    }
    ExpectNear(Place(), car.Position() + behind, 0.5f);
    car.SetAngles({0, 90, 0});
    Pass(1);
    // The offset turns with the car. A quarter turn makes (x, y, z) into (z, y, -x): 10 behind
    // along z becomes 10 behind along x.
    ExpectNear(Place(), car.Position() + Vec3(behind.z, behind.y, -behind.x), 0.1f);
    EXPECT_NEAR(film->Object().Angles().y, 90, 0.5f);

    SceneObject &man = SceneObject::New("Man"); // he sits down in it, and his body is switched off
    man.SetTag(tag::Character);
    CharacterInfo &info = man.Add<CharacterInfo>();
    film->SetTarget(&man);
    // He takes his seat before his body is switched off. The camera must then follow the car for
    // him and not give him up as gone, so the target type stays Character.
    info.SetInVehicle(car.Get<VehicleInfo>(), 0);
    man.SetActive(false);
    const Vec3 beside = Place() - car.Position();
    Pass(0.1f);
    car.SetPosition(car.Position() + Forward * 4.0f);
    Pass(1);
    EXPECT_EQ(film->CurrentTargetType, CameraTargetType::Character);
    ExpectNear(Place(), car.Position() + beside, 0.2f);
    film->SetTarget(&car);

    const Vec3 last = Place();
    // Moved far away and switched off in the same frame: the camera must drop the target and stay,
    // not chase it to the new place.
    car.SetPosition({300, 0, 300});
    car.SetActive(false);
    Pass(1);
    ExpectNear(Place(), last, 0.05f);
    EXPECT_EQ(film->CurrentTargetType, CameraTargetType::None);
}
