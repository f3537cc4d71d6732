#pragma once

#include <functional>
#include <string>

/// BENCHMARK("what is measured") { ...; Report("a step", milliseconds, "ms"); }
/// Run all, or those whose name contains the first argument. Nothing fails on a time.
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

/// A game for one player that has just begun, driven by hand. Drawing: pictures are drawn when they are asked for.
void StartGame(int team = 0, bool drawing = false);
