/*
 * Tells the time by several clocks. Game time is read from `Clock`, real seconds from a steady
 * clock that begins with the program, and local time from the device's clock, asked anew at each
 * call. Universal seconds add the counter since boot to a moment that was worked out once.
 */
#include "engine/time.h"

#include "engine/clock.h"

#include <ctime>

namespace engine {

static const auto programStart = std::chrono::steady_clock::now();
static float targetFrameRate = 60;

float Time::Now() { return static_cast<float>(Clock::now); }
double Time::Precise() { return Clock::now; }
float Time::Delta() { return Clock::delta; }
bool Time::InStep() { return Clock::inStep; }
int Time::Frame() { return Clock::frame; }
float Time::StepFraction() { return Clock::stepFraction; }

double Time::RealSeconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - programStart).count();
}

/// Goes on while the device sleeps.
static std::int64_t SecondsSinceBoot() {
    timespec since{};
    clock_gettime(CLOCK_BOOTTIME, &since);
    return since.tv_sec;
}

/// Asked once: setting the device's clock while the game runs must not move what is due.
static const std::int64_t bootedAt = std::time(nullptr) - SecondsSinceBoot();

std::int64_t Time::UniversalSeconds() { return bootedAt + SecondsSinceBoot(); }

static std::tm Local() {
    std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return local;
}

std::int64_t Time::LocalSeconds() {
    std::tm local = Local();
    // Takes the local fields as if they were UTC. Two hours east of it, the first moment of 1970
    // in UTC gives 7200.
    return timegm(&local);
}

Time::Date Time::LocalDate() {
    std::tm local = Local();
    // The system counts years from 1900 and months from 0.
    return {local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour, local.tm_min, local.tm_sec};
}

void Time::SetTargetFrameRate(float framesPerSecond) { targetFrameRate = std::max(framesPerSecond, 1.0f); }
float Time::TargetFrameRate() { return targetFrameRate; }

}
