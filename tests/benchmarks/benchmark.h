#pragma once

#include <functional>
#include <map>
#include <string>

/// BENCHMARK("what is measured") { ...; Report("a step", milliseconds, "ms"); }
/// Run all, or those whose name contains the first argument. Nothing fails on a time.
/// Those that play whole games take more: --games 20 --jobs 3, or --seed 7 for that one game's story, and with --drawn
/// every frame that a player would feel.
#define BENCHMARK_JOIN2(a, b) a##b
#define BENCHMARK_JOIN(a, b) BENCHMARK_JOIN2(a, b)
#define BENCHMARK(name)                                                                                                \
    static void BENCHMARK_JOIN(Benchmark, __LINE__)();                                                                 \
    static const bool BENCHMARK_JOIN(added, __LINE__) = AddBenchmark(name, BENCHMARK_JOIN(Benchmark, __LINE__));       \
    static void BENCHMARK_JOIN(Benchmark, __LINE__)()

bool AddBenchmark(std::string name, void (*run)());
void Report(const std::string &what, double figure, const std::string &unit);

/// Milliseconds that this thread has worked so far: others may be busy on the same machine.
double Worked();

/// Milliseconds of work that one call takes: the median of several.
double Median(int repeats, const std::function<void()> &call);

/// How one game ended: well after so many seconds, or in which other way.
struct Outcome {
    float seconds = 0;
    std::string otherwise, where; // the second only if there are several places
    float noseToNose = 0;         // of these seconds
    std::map<std::string, int> faults = {}; // each kind with its number; without any it ended well
};

constexpr int FirstStart = -1; // instead of a team: nothing has been touched yet

/// Plays that many games, several side by side and each with a seed of its own, and prints how many ended well and how
/// long they took. They have a process each.
void ReportGames(const std::string &wish, int team, const std::function<Outcome()> &play);
int Seed();         // of the game that this process plays
float SinceStart(); // seconds of the program's life: its clock begins later than at 0

/// Settings of this process, which end with it.
std::string SettingsFolder();

/// An empty world, driven by hand, for as long as this lives.
struct EmptyWorld {
    explicit EmptyWorld(bool drawing = false);
    ~EmptyWorld();
};

/// The program, started by somebody new and driven by hand, until the menu has been loaded.
void StartProgram(bool drawing = false);
/// A game for one player that has just begun. Drawing: pictures are drawn when they are asked for.
void StartGame(int team = 0, bool drawing = false);
