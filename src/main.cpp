#include "content/scenes/game_scene.h"
#include "content/tour/tour.h"
#include "engine/app.h"
#include "engine/jobs.h"
#include "engine/scene.h"

#include <filesystem>
#include <string_view>
#include <unistd.h>

namespace {

struct Wish {
    std::string tour;           // folder for the pictures; "-" plays without any, which is much faster
    std::string only;           // part of the stations' names
    std::uint64_t seed = 1;     // another one plays other games
    float framesPerSecond = 30;
    float fingers = 0;          // minutes of random fingers
};

Wish Read(int count, char **words) {
    Wish wish;
    for (int i = 1; i + 1 < count; i += 2) {
        const std::string_view word = words[i];
        if (word == "--tour") wish.tour = words[i + 1];
        if (word == "--only") wish.only = words[i + 1];
        if (word == "--seed") wish.seed = std::strtoull(words[i + 1], nullptr, 10);
        if (word == "--rate") wish.framesPerSecond = std::strtof(words[i + 1], nullptr);
        if (word == "--fingers") wish.fingers = std::strtof(words[i + 1], nullptr);
    }
    return wish;
}

/// Played by the program itself: hand-driven, without a window, with settings of its own.
int PlayItself(const Wish &wish) {
    const std::string pictures = wish.tour == "-" ? "" : wish.tour;
    const std::filesystem::path settings =
        std::filesystem::temp_directory_path() / fmt::format("tarvello-{}", ::getpid());
    std::filesystem::remove_all(settings);
    engine::App::Open({.title = "Tarvello",
        .window = false,
        .drawing = !pictures.empty(),
        .sound = false,
        .handDriven = true,
        .settingsFolder = settings.string()});
    content::Tour::seed = wish.seed;
    content::Tour::frame = 1 / wish.framesPerSecond;
    engine::Scenes::Load("GameController");
    const int failed =
        wish.tour.empty() ? content::PlayRandomFingers(wish.fingers) : content::Tour(pictures, wish.only).Run();
    engine::App::Close();
    std::filesystem::remove_all(settings);
    return failed;
}

}

int main(int count, char **words) {
    try {
        const Wish wish = Read(count, words);
        content::RegisterScenes();
        if (!wish.tour.empty() || wish.fingers > 0) return PlayItself(wish) == 0 ? 0 : 1;
        engine::AppOptions options;
        options.title = "Tarvello";
        engine::App::Open(options);
        engine::Scenes::Load("GameController");
        engine::App::Run();
        engine::App::Close();
        return 0;
    } catch (const std::exception &error) {
        fmt::print(stderr, "{}\n", error.what());
        engine::Jobs::WaitForAll();
        return 1;
    }
}
