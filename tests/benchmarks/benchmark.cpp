/*
 * Runs the registered benchmarks, measures work in thread time, and plays whole games in processes
 * of their own. `main` calls the benchmarks whose name matches. One that calls `ReportGames`
 * starts this same executable again through `SideGame`, once per game, with the benchmark's name
 * and a seed. The child comes through `main` to the same `ReportGames`, where `run.seed` above 0
 * makes it play instead of counting, and it answers with one marked line on its output. The parent
 * gathers these lines into medians, failures and faults.
 */
#include "benchmarks/benchmark.h"
#include "benchmarks/waiting.h"

#include "content/scenes/game_scene.h"
#include "content/tour/road.h"
#include "engine/app.h"
#include "engine/random.h"
#include "engine/scene.h"
#include "engine/settings.h"
#include "engine/text.h"
#include "engine/time.h"

#include <algorithm>
#include <ctime>
#include <deque>
#include <filesystem>
#include <map>
#include <unistd.h>

// The list lives inside the function because `AddBenchmark` runs while the static variables of
// other sources are initialised; a plain global might not be constructed by then.
static std::vector<std::pair<std::string, void (*)()>> &Benchmarks() {
    static std::vector<std::pair<std::string, void (*)()>> all;
    return all;
}

// Returns a value just so that the macro can initialise a static variable with the call, which is
// what runs it before `main`.
bool AddBenchmark(std::string name, void (*run)()) {
    Benchmarks().emplace_back(std::move(name), run);
    return true;
}

void Report(const std::string &what, double figure, const std::string &unit) {
    fmt::print("    {:<50} {:>10.3f} {}\n", what, figure, unit);
}

// Time asleep or waiting does not count. 2 s and 500,000 ns give 2000.5.
double Worked() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}

// Needs at least one repeat, since an empty list has no middle. An even number takes the upper of
// the two middle times: of 4 sorted times the one at index 2.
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

// The engine's clock when `StartProgram` had opened the world. Loading the first scene therefore
// counts in `SinceStart`.
static float started = 0;
float SinceStart() { return engine::Time::Now() - started; }

// The process number keeps games that run side by side out of each other's settings.
std::string SettingsFolder() {
    return std::filesystem::temp_directory_path() / fmt::format("tarvello-benchmark-{}", ::getpid());
}

static void OpenWorld(bool drawing) {
    engine::AppOptions options;
    options.window = options.sound = false;
    options.drawing = drawing;
    options.handDriven = true;
    options.settingsFolder = SettingsFolder();
    std::filesystem::remove_all(options.settingsFolder); // somebody new plays
    engine::App::Open(options);
}

EmptyWorld::EmptyWorld(bool drawing) { OpenWorld(drawing); }
EmptyWorld::~EmptyWorld() { engine::App::Close(); }

void StartProgram(bool drawing) {
    using namespace engine;
    OpenWorld(drawing);
    started = Time::Now();
    content::RegisterScenes();
    Settings::SetInt("PerformanceCheck", 1); // which would go by the real clock
    Scenes::Load("GameController");
}

// Team 0 plays the robbers, any other number the cops. `FirstStart` does not come here:
// `ReportGames` stops at `StartProgram` for it.
void StartGame(int team, bool drawing) {
    StartProgram(drawing);
    content::AnswerFirstQuestions();
    content::Tour tour("");
    tour.WaitUntil("the menu", 60, content::InMenu);
    content::BeginAnew(tour, team == 0 ? "Robbers" : "Cops");
}

namespace {

// Filled by `main` from the command line, read by `SideGame` and `ReportGames`.
struct {
    std::string benchmark; // that runs at present
    int games = 4, jobs = 2;
    int seed = 0;       // of the one game that this process plays, or 0
    bool drawn = false; // that game
} run;

constexpr char Mark = '\x1f'; // before each word of the one line that matters among the log's

/// A game in a process of its own.
class SideGame {
public:
    // The path is resolved here and not in the command, because within the shell that `popen`
    // starts, /proc/self would be the shell. The error stream joins the pipe, so a game's log
    // stays off the terminal.
    explicit SideGame(int seed)
        : output(::popen(fmt::format(R"("{}" "{}" --seed {} 2>&1)",
                             std::filesystem::read_symlink("/proc/self/exe").string(), run.benchmark, seed)
                             .c_str(),
              "r")) {}

    // Blocks until the game has closed its output. Without a `Mark` it never reached its report,
    // and the outcome is "crashed" after 0 seconds.
    Outcome Wait() {
        std::vector<std::string> words;
        std::string text;
        // Read to the end before `pclose`, which waits for the child: a child with a full pipe
        // could not finish. `c` is an int so that EOF differs from every byte.
        for (int c; (c = std::fgetc(output)) != EOF;)
            text += static_cast<char>(c);
        ::pclose(output);
        const std::size_t begin = text.find(Mark);
        if (begin == std::string::npos) return {.otherwise = "crashed"};
        words = engine::Split(text.substr(begin + 1), Mark);
        // Four words have fixed places: seconds, failure, place, seconds nose to nose. A game that
        // ended well sends an empty second word, so empty words must keep their place.
        Outcome end{std::stof(words.at(0)), words.at(1), words.at(2), std::stof(words.at(3))};
        // Pairs of fault and number follow. The last word is what stands after the final `Mark`:
        // with one fault there are 7 words, i = 4 passes as 6 < 7, and i = 6 stops.
        for (std::size_t i = 4; i + 2 < words.size(); i += 2)
            end.faults[words[i]] = std::stoi(words[i + 1]);
        return end;
    }

private:
    std::FILE *output;
};

}

int Seed() { return run.seed; }

void ReportGames(const std::string &wish, int team, const std::function<Outcome()> &play) {
    if (run.seed > 0) {
        team == FirstStart ? StartProgram(run.drawn) : StartGame(team, run.drawn);
        if (run.drawn) WatchFrames();
        // Seeded after the start, so the game begins from the same random state however many
        // numbers loading has drawn.
        engine::Random::Shared() = engine::Random(static_cast<std::uint64_t>(run.seed));
        const Outcome end = play();
        ReportFrames();
        fmt::print("{0}{1}{0}{2}{0}{3}{0}{4}{0}", Mark, end.seconds, end.otherwise, end.where, end.noseToNose);
        for (const auto &[what, count] : end.faults)
            fmt::print("{}{}{}{}", what, Mark, count, Mark);
        // `_Exit` neither flushes streams nor returns to `main`, so the report is flushed and the
        // settings folder removed by hand first.
        std::fflush(stdout);
        std::filesystem::remove_all(SettingsFolder());
        std::_Exit(0);
    }
    std::deque<SideGame> playing;
    std::vector<float> times;
    std::map<std::string, std::vector<float>> failures;
    std::map<std::string, std::pair<int, int>> faults; // how often, in how many games
    std::map<std::string, std::pair<int, int>> places; // how many ended well, how many there were
    float played = 0, noseToNose = 0;                  // seconds
    // Waits for the oldest game, even if a later one is done already. A game with faults but no
    // failure enters neither `times` nor `failures`, just `faults`.
    const auto finish = [&] {
        const Outcome end = playing.front().Wait();
        playing.pop_front();
        const bool well = end.otherwise.empty() && end.faults.empty();
        if (well) times.push_back(end.seconds);
        if (!end.otherwise.empty()) failures[end.otherwise].push_back(end.seconds);
        // 3 of a kind in one game and 2 in another make {5, 2}.
        for (const auto &[what, count] : end.faults)
            faults[what].first += count, ++faults[what].second;
        places[end.where].first += well;
        ++places[end.where].second;
        played += end.seconds;
        noseToNose += end.noseToNose;
    };
    // The number of the game is its seed, so --seed 7 repeats the seventh. With 2 jobs, game 3
    // starts once game 1 has been read.
    for (int game = 1; game <= run.games; ++game) {
        if (static_cast<int>(playing.size()) == run.jobs) finish();
        playing.emplace_back(game);
    }
    while (!playing.empty())
        finish();

    // Sorts a copy. The list must not be empty: `times` is checked before, and a list in
    // `failures` has at least one entry.
    const auto median = [](std::vector<float> seconds) {
        std::sort(seconds.begin(), seconds.end());
        return seconds[seconds.size() / 2];
    };
    fmt::print("    {} of {}", times.size(), run.games);
    if (!times.empty()) fmt::print(", after {:.0f} s", median(times));
    fmt::print("; wished: {}\n", wish);
    if (noseToNose > 0) fmt::print("        {:.1f} % of the time nose to nose\n", 100 * noseToNose / played);
    if (places.size() > 1)
        for (const auto &[where, count] : places)
            fmt::print("        {}: {} of {}\n", where, count.first, count.second);
    for (const auto &[how, seconds] : failures)
        fmt::print("        {} times after {:.0f} s: {}\n", seconds.size(), median(seconds), how);
    for (const auto &[what, count] : faults)
        fmt::print("        {} times, in {} of them: {}\n", count.first, count.second, what);
    std::fflush(stdout);
}

int main(int count, char **arguments) {
    std::string wanted;
    for (int i = 1; i < count; ++i) {
        const std::string word = arguments[i];
        // Points to the setting that the next argument fills. Values below 1, or words that are no
        // number, become 1.
        int *number = word == "--games"  ? &run.games
                      : word == "--jobs" ? &run.jobs
                      : word == "--seed" ? &run.seed
                                         : nullptr;
        if (number && i + 1 < count)
            *number = std::max(1, std::atoi(arguments[++i]));
        else if (word == "--drawn")
            run.drawn = true;
        else
            wanted = word;
    }
    for (auto &[name, benchmark] : Benchmarks()) {
        // Without a name `wanted` is empty, which is found in every name, so all run.
        if (name.find(wanted) == std::string::npos) continue;
        fmt::print("{}\n", name);
        std::fflush(stdout);
        run.benchmark = name;
        benchmark();
    }
    std::filesystem::remove_all(SettingsFolder());
}
