#pragma once

#include "core/game.h"

namespace game {

class RoadIntersection;

/// Turns the lights of all junctions. Online it follows the time of day, so that everybody sees the same.
class TrafficLightsManager : public Component {
public:
    static inline Ref<TrafficLightsManager> Instance;

    float trafficLightsInterval = 20; // of the clock
    std::vector<Ref<RoadIntersection>> intersections;
    float nextSwitchTime = 0;  // of the clock
    float yellowStartTime = 0; // game time; 0: not yellow
    int activePhase = 0;       // light groups 1 and 3, or 2 and 4

    float GetClock() const; // seconds, online hours

private:
    void OnCreated() override;
    void OnStart() override;
    void OnFrame() override;
    void MeasurePhase();
    template <class Color> void Change(Color color);

    float phaseSeconds = 0; // online, where the interval is told in hours
};

}
