/*
 * Measures how long the game takes to reach its menu, to begin a game and to come back, with
 * window, drawing and sound off. Frames run at no more than sixty a real second until a condition
 * holds; then the time passed and the work done in the frames are reported. The steps build on one
 * another: a game is begun from the menu and left for it again, twice.
 */
#include "benchmarks/benchmark.h"
#include "content/scenes/game_scene.h"
#include "core/game_controller.h"
#include "engine/app.h"
#include "menu/loading_screen.h"
#include "player/game_manager.h"

#include <chrono>
#include <numeric>
#include <thread>

using namespace game;

namespace {

/// Frames go on until `there`, as on a phone: jobs have only the time that passes meanwhile.
template <class Condition> void Load(const std::string &what, Condition there) {
    constexpr float Frame = 1.0f / 60;
    std::vector<double> frames;
    const auto begin = std::chrono::steady_clock::now();
    // The cap of 6000 frames, 100 seconds at a sixtieth each, ends a wait whose condition never
    // comes true; its figures are reported all the same.
    while (!there() && frames.size() < 6000) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(Frame);
        const double before = Worked();
        App::RunFrame(Frame);
        frames.push_back(Worked() - before);
        // The sleep comes after the work was recorded, so it counts in the passed time only.
        std::this_thread::sleep_until(end);
    }
    const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - begin;
    Report(what, passed.count(), "s");
    Report("    work in the game's thread", std::accumulate(frames.begin(), frames.end(), 0.0), "ms");
    std::sort(frames.rbegin(), frames.rend());
    Report("    the longest frame", frames[0], "ms");
    Report("    the tenth", frames[9], "ms");
}

bool Shown() { return GameController::Instance && GameController::Instance->loading->IsShown(); }

}

BENCHMARK("loading the game") {
    AppOptions options;
    options.window = options.drawing = options.sound = false;
    options.settingsFolder = SettingsFolder();
    App::Open(options);
    content::RegisterScenes();
    content::AnswerFirstQuestions();
    Scenes::Load("GameController");
    App::RunFrame(1.0f / 60);
    Load("the menu stands", [] { return Scenes::IsLoaded("MainMenu") && !Shown(); });
    for (const char *time : {"the game begins", "the game begins once more"}) {
        GameController::Instance->LoadSingleplayer(0);
        Load(time, [] { return GameManager::Instance && GameManager::Instance->playerReady() && !Shown(); });
        App::Advance(6); // he plays
        GameController::Instance->LoadMainMenu();
        Load("back in the menu", [] { return Scenes::IsLoaded("MainMenu") && !Shown(); });
    }
    App::Close();
}
