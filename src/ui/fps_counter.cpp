/*
 * Counts frames over spans of 0.4 real seconds. During a check ten such samples make one mean and
 * two means make the result, which takes about 8 seconds.
 */
#include "ui/fps_counter.h"

#include "engine/time.h"

namespace game {

namespace {

constexpr float SampleTime = 0.4f; // seconds

float Now() { return static_cast<float>(Time::RealSeconds()); }

template <class Log> float Mean(const Log &log) {
    float sum = 0, count = 0;
    for (float value : log) {
        sum += value;
        // Zeros are slots not filled yet and don't count: 30, 0 and 60 give 45.
        count += value != 0 ? 1.0f : 0.0f;
    }
    return count > 0 ? sum / count : 0;
}

}

void FPSCounter::OnStart() { nextSampleTime = Now() + SampleTime; }

void FPSCounter::StartDeviceCheck() {
    fpsIndex = avgIndex = 0;
    fpsLog.fill(0);
    avgLog.fill(0);
    checking = true;
    finished = false;
    SetEnabled(true);
}

int FPSCounter::ChecksDone() const {
    return static_cast<int>(std::count_if(avgLog.begin(), avgLog.end(), [](float value) { return value > 0; }));
}

float FPSCounter::GetResult() { return averageTotal = Mean(avgLog); }

void FPSCounter::OnFrame() {
    ++frameCount;
    if (Now() <= nextSampleTime) return;
    // 24 frames in a span give 60.
    currentFps = static_cast<int>(static_cast<float>(frameCount) / SampleTime);
    frameCount = 0;
    nextSampleTime = Now() + SampleTime;
    if (checking) Note(static_cast<float>(currentFps));
}

void FPSCounter::Note(float framesPerSecond) {
    fpsLog.at(static_cast<std::size_t>(fpsIndex++)) = framesPerSecond;
    if (fpsIndex < static_cast<int>(fpsLog.size())) return;
    avgLog.at(static_cast<std::size_t>(avgIndex++)) = Mean(fpsLog);
    // The old samples may stay: all ten are overwritten before the next mean.
    fpsIndex = 0;
    if (avgIndex < static_cast<int>(avgLog.size())) return;
    GetResult();
    avgIndex = 0;
    checking = false;
    finished = true;
}

}
