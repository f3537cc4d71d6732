/*
 * Starts the complete game in a test world and moves it between menu and city, passing frames
 * until the wanted scene is loaded and the loading screen is gone. The constructor registers the
 * scenes and answers the first questions before it loads the first scene, so a test body begins in
 * the main menu.
 */
#pragma once

#include "content/city/piece_scenes.h"
#include "content/scenes/game_scene.h"
#include "core/game_controller.h"
#include "engine/graphics_world.h"
#include "engine/jobs.h"
#include "menu/loading_screen.h"
#include "support/world.h"

namespace game {

/// The whole game as it is shipped, from its first scene on.
class WholeGame : public World {
protected:
    WholeGame() {
        content::city::keepsPieces = true;
        content::RegisterScenes();
        content::AnswerFirstQuestions();
        Start();
    }
    static void Start() {
        Scenes::Load("GameController");
        Arrive("MainMenu");
    }
    // The frame before the first look gives a request just made a chance to begin, in case a scene
    // of that name is already loaded. Waiting for the jobs makes the limit of 3000 count frames,
    // whatever the speed of the machine. FAIL leaves just this function, so the calling test runs
    // on.
    static void Arrive(const char *scene) {
        PassFrame();
        for (int i = 0; i < 3000; i++) {
            if (Scenes::IsLoaded(scene) && !GameController::Instance->loading->IsShown()) return;
            Jobs::WaitForAll();
            PassFrame();
        }
        FAIL() << scene << " never came";
    }
    /// How far apart the next picture shows them.
    static float ShownApart(const SceneObject &one, const SceneObject &two) {
        GraphicsWorld &world = GraphicsWorld::Get();
        // Has to come before the matrices are read, so that they hold the poses of the next
        // picture. Their fourth column is the position.
        world.TakeSmoothPoses();
        return Distance(Vec3(world.DrawnMatrix(one)[3]), Vec3(world.DrawnMatrix(two)[3]));
    }
    static void ToCity(Team team) {
        // Both requests are made before a frame passes, and together they must still lead to one
        // arrival.
        for (int finger = 0; finger < 2; finger++) // two at once
            GameController::Instance->LoadSingleplayer(Number(team));
        Arrive("CityMainScene");
    }
    static void ToMenu() {
        for (int finger = 0; finger < 2; finger++)
            GameController::Instance->LoadMainMenu();
        Arrive("MainMenu");
    }
};

}
