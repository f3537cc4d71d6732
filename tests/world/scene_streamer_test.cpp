/*
 * Checks when pieces of the world are loaded and released around the player, using registered
 * scenes that build next to nothing. The fixture makes the streamer with an empty list; tests add
 * pieces with Know, move the player along x with Place and let time pass for the loading. House
 * interiors go another way: they are one scene, asked for directly, whose centre follows the
 * houses reported to it.
 */
#include "engine/physics.h"
#include "player/player_position.h"
#include "support/world.h"
#include "world/scene_streamer.h"

#include <stdexcept>

using namespace game;

namespace {

class SceneStreamerTest : public World {
protected:
    SceneStreamerTest() {
        for (const char *name : {"Near", "Far", "House interiors"})
            Scenes::Register(name, std::function<void(Scene &)>([](Scene &) {}));
        Scenes::Register("Broken", std::function<void(Scene &)>([this](Scene &) {
            // Fails for as long as the flag is set, so a test can mend the scene halfway. The
            // function holds a pointer to the fixture and must not run after it is gone.
            if (broken) throw std::runtime_error("broken on purpose");
        }));
        SceneObject &rig = SceneObject::New("Rig");
        rig.Add<WalkerCapsule>();
        PlayerPosition &position = SceneObject::New("Player position").Add<PlayerPosition>([&](PlayerPosition &player) {
            player.Player = rig;
        });
        streamer = SceneObject::New("Streamer").Add<SceneStreamer>([&](SceneStreamer &made) {
            made.playerPosition = position;
            made.streamScenes = true;
            made.houseInteriorsScene.name = made.houseInteriorsScene.sceneAssetReference = "House interiors";
        });
    }
    void Know(const char *name, float x) {
        SceneInfo info;
        info.name = info.sceneAssetReference = name;
        info.position = {x, 0, 0};
        streamer->scenes.push_back(info);
    }
    static void Place(float x) { PlayerPosition::Instance->Object().SetPosition({x, 0, 0}); }

    Ref<SceneStreamer> streamer;
    bool broken = true;
};

}

TEST_F(SceneStreamerTest, PiecesComeAndGoWithThePlayer) {
    // The two lie on either side of the 500 m within which a piece is loaded.
    Know("Near", 499);
    Know("Far", 501);
    Pass(1);
    EXPECT_TRUE(Scenes::IsLoaded("Near"));
    EXPECT_FALSE(Scenes::IsLoaded("Far"));
    EXPECT_TRUE(streamer->IsReady());
    // Near is now 499 + 102 = 601 m away. It outlasts the first two seconds and is gone after
    // seven.
    Place(-102); // beyond 600 m, but it has just come
    Pass(2);
    EXPECT_TRUE(Scenes::IsLoaded("Near"));
    Pass(5);
    EXPECT_FALSE(Scenes::IsLoaded("Near"));
    EXPECT_EQ(streamer->unloadsSinceRelease, 1);
}

TEST_F(SceneStreamerTest, APieceThatFailsHoldsUpNobodyAndIsTriedAgain) {
    expectedErrors = 2; // what went wrong, and the scene's name
    Know("Broken", 0);
    Know("Near", 10);
    Pass(1);
    EXPECT_TRUE(streamer->IsReady());
    EXPECT_TRUE(Scenes::IsLoaded("Near"));
    // A failed piece goes back to unloaded and does not stay in loading, which is what lets a
    // later pass try it again.
    EXPECT_EQ(streamer->scenes[0].loadingState, SceneLoadingState::unloaded);
    broken = false;
    Pass(6);
    EXPECT_TRUE(Scenes::IsLoaded("Broken"));
}

TEST_F(SceneStreamerTest, EverythingCanBeAskedForAtOnce) {
    Know("Near", 0);
    Know("Far", 100);
    PassFrame();
    // True means that the request was accepted: the second call meets one still running and is
    // refused, and after the loading a new one is accepted.
    EXPECT_TRUE(streamer->ForceStreamAll());
    EXPECT_FALSE(streamer->ForceStreamAll());
    EXPECT_FALSE(streamer->IsReady());
    Pass(0.5f);
    EXPECT_TRUE(streamer->IsReady() && Scenes::IsLoaded("Near") && Scenes::IsLoaded("Far"));
    EXPECT_TRUE(streamer->ForceStreamAll());
}

TEST_F(SceneStreamerTest, HouseInteriorsFollowTheHousesVisited) {
    Pass(0.1f);
    streamer->LoadHouseInteriorsScene({50, 0, 0});
    Pass(0.2f);
    ASSERT_TRUE(streamer->IsHouseInteriorsSceneLoaded());
    // Houses at 0 to 40 put the centre at 20; the 50 given when loading no longer counts. The
    // fifth house reaches the maximum, and the unload distance is compared as a square.
    for (int house = 0; house < 5; house++)
        streamer->AddHouseInteriorsPosition({static_cast<float>(house) * 10, 0, 0});
    EXPECT_TRUE(streamer->MaxHouseInteriorsReached());
    EXPECT_FLOAT_EQ(streamer->houseInteriorsScene.position.x, 20);
    EXPECT_FLOAT_EQ(streamer->houseInteriorsUnloadDistance, 220 * 220);
    streamer->ForceUnloadHouseInteriors();
    streamer->LoadHouseInteriorsScene({70, 0, 0}); // while it is still leaving
    Pass(0.2f);
    // The request made during the unloading is not lost, and the count of houses begins anew.
    EXPECT_TRUE(streamer->IsHouseInteriorsSceneLoaded());
    EXPECT_FALSE(streamer->MaxHouseInteriorsReached());
    EXPECT_FLOAT_EQ(streamer->houseInteriorsScene.position.x, 70);
    // 430 m from the centre at 70, far enough for the interiors to go.
    Place(500);
    Pass(0.2f);
    EXPECT_FALSE(Scenes::IsLoaded("House interiors"));
}

TEST_F(SceneStreamerTest, WhatComesAfterItsStreamerLeavesAgain) {
    // The builder asks for another turn while the slice number is below 5, so after two frames the
    // scene is still being built when its streamer is destroyed. Once finished it has no owner
    // left and has to be unloaded.
    Scenes::Register("Slow", SceneBuilder([](Scene &, int slice) { return slice < 5; }));
    Know("Slow", 0);
    PassFrame();
    PassFrame();
    streamer->Object().Destroy();
    Pass(1);
    EXPECT_FALSE(Scenes::IsLoaded("Slow"));
}
