#include "benchmarks/benchmark.h"

#include "content/scenes/game_scene.h"
#include "core/game_controller.h"
#include "core/game_manager.h"
#include "engine/app.h"
#include "engine/jobs.h"
#include "engine/scene.h"

#include <ctime>
#include <filesystem>

static std::vector<std::pair<std::string, void (*)()>> &Benchmarks() {
    static std::vector<std::pair<std::string, void (*)()>> all;
    return all;
}

bool AddBenchmark(std::string name, void (*run)()) {
    Benchmarks().emplace_back(std::move(name), run);
    return true;
}

void Report(const std::string &what, double figure, const std::string &unit) {
    fmt::print("    {:<50} {:>10.3f} {}\n", what, figure, unit);
}

double Worked() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}

double Median(int repeats, const std::function<void()> &call) {
    std::vector<double> times;
    for (int i = 0; i < repeats; i++) {
        const double before = Worked();
        call();
        times.push_back(Worked() - before);
    }
    std::sort(times.begin(), times.end());
    return times[times.size() / 2];
}

void StartGame(int team, bool drawing) {
    using namespace game;
    AppOptions options;
    options.window = options.sound = false;
    options.drawing = drawing;
    options.handDriven = true;
    options.settingsFolder = std::filesystem::temp_directory_path() / "tarvello-benchmark";
    App::Open(options);
    content::RegisterScenes();
    content::AnswerFirstQuestions();
    Scenes::Load("GameController");
    while (!Scenes::IsLoaded("MainMenu"))
        App::Advance(0.1f);
    GameController::Instance->LoadSingleplayer(team);
    for (int i = 0; i < 20000 && !(GameManager::Instance && GameManager::Instance->playerReady()); ++i) {
        Jobs::WaitForAll();
        App::RunFrame(1.0f / 30);
    }
}

int main(int count, char **arguments) {
    std::string wanted = count > 1 ? arguments[1] : "";
    for (auto &[name, run] : Benchmarks()) {
        if (name.find(wanted) == std::string::npos) continue;
        fmt::print("{}\n", name);
        run();
    }
}
