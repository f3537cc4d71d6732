#pragma once

#include "core/game.h"

#include <array>

namespace game {

/// Frames a second, and how the device does in eight seconds.
class FPSCounter : public Component {
public:
    int frameCount = 0;
    float nextSampleTime = 0; // real seconds
    int currentFps = 0;
    bool checking = false, finished = false;
    int fpsIndex = 0, avgIndex = 0;
    std::array<float, 10> fpsLog{};
    std::array<float, 2> avgLog{}; // 8 seconds, more on slow machines, which must be done within 15
    float averageTotal = 60;

    void StartDeviceCheck();
    bool IsFinished() const { return finished; }
    int ChecksDone() const; // 0 to 2
    float GetResult();

private:
    void OnStart() override;
    void OnFrame() override;
    void Note(float framesPerSecond);
};

}
