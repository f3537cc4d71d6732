/*
 * Starts the game either for a player or played by itself, as the command line asks. Read turns
 * the words into a Wish and throws on what it can't use. A tour or minutes of fingers lead to
 * PlayItself, which opens the app without window or sound; otherwise main opens the ordinary app
 * at the Logo scene and runs it until it ends. Exceptions from both ways end in main's catch, with
 * exit code 1.
 */
#include "content/scenes/game_scene.h"
#include "content/tour/tour.h"
#include "content/tour/tour_phone.h"
#include "core/desk_games.h"
#include "core/player_data.h"
#include "engine/app.h"
#include "engine/jobs.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "engine/settings.h"

#include <algorithm>
#include <filesystem>
#include <optional>
#include <string_view>
#include <unistd.h>

namespace {

// An empty tour and 0 fingers together mean the ordinary game. If both are given, the tour is
// played and the fingers are ignored.
struct Wish {
    std::string service, player; // address of the web service; with a name: settings and an account of one's own
    std::string tour;            // folder for the pictures; "-" plays without any, which is much faster
    std::string only;            // part of the stations' names
    std::uint64_t seed = 1;      // another one plays other games
    float framesPerSecond = 30;
    bool unevenly = false;          // as on a phone that is busy
    int width = 1280, height = 720; // of the pictures
    float fingers = 0;              // minutes of random fingers
};

bool IsFolderName(std::string_view name) {
    // Only ASCII passes: the test against 128 comes before isalnum, whose answer above that
    // depends on the locale. Taking unsigned char matters too, as isalnum is undefined for most
    // negative values.
    return name.size() >= 3 && name.size() <= 10 &&
           std::ranges::all_of(name, [](unsigned char c) { return c < 128 && std::isalnum(c); });
}

constexpr const char *Usage = R"(usage: tarvello [--service ADDRESS] [--player NAME]
  --service  plays online on the server that prints this address
  --player   with settings and an account of one's own, so that several play on one machine
or, played by itself without a window:
  --tour DIR [--only WORDS] [--share 2/3] [--seed N] [--rate N] [--screen 1600x720]
             visits every corner of the game, or the stations with such words in their names, and leaves pictures
             in DIR; "-" keeps none. The rate is of frames a second, or "uneven" as on a busy phone
  --fingers MINUTES [--seed N]
             random fingers on all controls
)";

/// "2/3": the second of three tours beside each other.
void ReadShare(const char *text) {
    // Written straight into the tour's static fields instead of the Wish. Shares count from 1, so
    // 0/3 and 4/3 are refused.
    std::size_t &share = content::Tour::share, &shares = content::Tour::shares;
    if (std::sscanf(text, "%zu/%zu", &share, &shares) != 2 || share < 1 || share > shares)
        throw std::runtime_error("--share takes one of how many, as 2/3");
}

void ReadScreen(const char *text, Wish &wish) {
    if (std::sscanf(text, "%dx%d", &wish.width, &wish.height) != 2 || wish.width < 1 || wish.height < 1)
        throw std::runtime_error("--screen takes a width and a height, as 1600x720");
}

Wish Read(int count, char **words) {
    Wish wish;
    // Names and values alternate, hence the steps of two. A name at the very end is refused before
    // its value is read, as the word after the last one is null.
    for (int i = 1; i < count; i += 2) {
        const std::string_view word = words[i];
        if (i + 1 == count) throw std::runtime_error(fmt::format("{} needs a value", word));
        if (word == "--service")
            wish.service = words[i + 1];
        else if (word == "--player")
            wish.player = words[i + 1];
        else if (word == "--tour")
            wish.tour = words[i + 1];
        else if (word == "--only")
            wish.only = words[i + 1];
        else if (word == "--share")
            ReadShare(words[i + 1]);
        else if (word == "--seed")
            wish.seed = std::strtoull(words[i + 1], nullptr, 10);
        else if (word == "--rate" && std::string_view(words[i + 1]) == "uneven")
            wish.unevenly = true;
        else if (word == "--rate")
            wish.framesPerSecond = std::strtof(words[i + 1], nullptr);
        else if (word == "--screen")
            ReadScreen(words[i + 1], wish);
        else if (word == "--fingers")
            wish.fingers = std::strtof(words[i + 1], nullptr);
        else
            throw std::runtime_error(fmt::format("{} is unknown\n{}", word, Usage));
    }
    if (!wish.player.empty() && !IsFolderName(wish.player))
        throw std::runtime_error("--player takes a name of 3 to 10 letters or digits");
    // Looks only at the beginning, so http and https both pass.
    if (!wish.service.empty() && !wish.service.starts_with("http"))
        throw std::runtime_error("--service takes the address that the server prints");
    return wish;
}

/// Played by the program itself: hand-driven, without a window, with settings of its own.
int PlayItself(const Wish &wish) {
    // "-" becomes an empty folder, which turns drawing off as well. wish.tour keeps its "-", so a
    // tour is still chosen over fingers further down.
    const std::string pictures = wish.tour == "-" ? "" : wish.tour;
    const std::filesystem::path settings =
        std::filesystem::temp_directory_path() / fmt::format("tarvello-{}", ::getpid());
    // The process id keeps tours beside each other apart. Ids come round again, though, and a run
    // that broke off may have left its folder, so it is cleared at the start too.
    std::filesystem::remove_all(settings);
    engine::App::Open({.title = "Tarvello",
        .width = wish.width,
        .height = wish.height,
        .window = false,
        .drawing = !pictures.empty(),
        .sound = false,
        .handDriven = true,
        .settingsFolder = settings.string()});
    content::Tour::seed = wish.seed;
    // Seconds for each frame: a rate of 30 gives about 0.033.
    content::Tour::frame = 1 / wish.framesPerSecond;
    // Exists only for the uneven rate, and then until this function returns.
    std::optional<content::BusyPhone> phone;
    if (wish.unevenly) phone.emplace();
    // These are put in once the app is open and before the first scene loads, so that its objects
    // already find them.
    engine::Device::Use(std::make_unique<game::DeskGames>());
    engine::Device::Use(std::make_unique<content::TourAdverts>());
    engine::Device::Use(std::make_unique<content::TourStore>());
    if (wish.tour.empty())
        content::AnswerFirstQuestions(); // the tour answers as a player would
    else
        engine::Settings::SetInt("PerformanceCheck", 1); // which would go by the real clock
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
        // Counts only as the single word; with others beside it, it goes through Read like any
        // name or value.
        if (count == 2 && std::string_view(words[1]) == "--help") {
            fmt::print("{}", Usage);
            return 0;
        }
        const Wish wish = Read(count, words);
        // Both ways load their first scene by name, so the scenes are registered before they part.
        content::RegisterScenes();
        // An exit status keeps only eight bits, so 256 failures handed on as they are would look
        // like success; hence just 0 or 1.
        if (!wish.tour.empty() || wish.fingers > 0) return PlayItself(wish) == 0 ? 0 : 1;
        engine::AppOptions options;
        options.title = wish.player.empty() ? "Tarvello" : "Tarvello " + wish.player; // names the folder, too
        engine::App::Open(options);
        engine::Device::Use(std::make_unique<game::DeskGames>());
        game::PlayerData::nameForNewAccount = wish.player;
        // Comes after App::Open, whose title decides on the settings folder, and before the first
        // scene. Without --service the setting is left as it is.
        if (!wish.service.empty()) engine::Settings::SetText("webService", wish.service);
        engine::Scenes::Load("Logo");
        engine::App::Run();
        engine::App::Close();
        return 0;
    } catch (const std::exception &error) {
        engine::Log::Info("{}", error.what());
        // Jobs still at work might use static objects, which are destroyed once main returns.
        engine::Jobs::WaitForAll();
        return 1;
    }
}
