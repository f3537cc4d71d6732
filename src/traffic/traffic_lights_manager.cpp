/*
 * Turns the lights of the listed junctions in two alternating phases. When the clock passes
 * nextSwitchTime, green becomes yellow; YellowSeconds later activePhase flips, its groups get
 * green and the rest red. The clock is game time when alone and the time of day online, while the
 * yellow is measured in game time in both cases.
 */
#include "traffic/traffic_lights_manager.h"

#include "core/game_controller.h"
#include "engine/time.h"
#include "multiplayer/mp_client.h"
#include "traffic/road_checkpoint.h"
#include "traffic/road_intersection.h"
#include "world/sky_manager.h"

#include <cmath>

namespace game {

namespace {
constexpr float YellowSeconds = 3;
constexpr float UsualTimeSpeed = 0.02f; // hours a second
}

void TrafficLightsManager::OnCreated() {
    if (Instance && Instance != this) {
        Object().Destroy();
        return;
    }
    Instance = *this;
}

void TrafficLightsManager::OnStart() { MeasurePhase(); }

float TrafficLightsManager::GetClock() const {
    if (!Online()) return Time::Now();
    return SkyManager::Instance->GetTime();
}

/// Online a phase is as long as alone, but told in hours of the day. While the day stands still it keeps its length.
void TrafficLightsManager::MeasurePhase() {
    if (!Online()) return;
    // Only the first call online converts: phaseSeconds keeps the 20 seconds and the interval
    // becomes 0.4 hours. Later calls start from phaseSeconds, so nothing is converted twice.
    if (phaseSeconds == 0) phaseSeconds = std::exchange(trafficLightsInterval, trafficLightsInterval * UsualTimeSpeed);
    const float speed = MPClient::Instance->serverInfo.gameTimeSpeed;
    if (speed > 0) trafficLightsInterval = phaseSeconds * speed;
}

void TrafficLightsManager::OnFrame() {
    const float clock = GetClock();
    if (clock > nextSwitchTime) {
        MeasurePhase();
        const float next = clock + trafficLightsInterval;
        // Rounds down to a whole multiple of the interval, so the switch does not depend on when
        // somebody joined: at clock 47 with interval 20, next is 67 and the switch falls on 60.
        nextSwitchTime = next - std::fmod(next, trafficLightsInterval);
        Change([](const RoadCheckpoint &checkpoint) {
            return checkpoint.getTrafficColor() == TrafficColor::Green ? TrafficColor::Yellow
                                                                       : checkpoint.getTrafficColor();
        });
        yellowStartTime = Time::Now();
    }
    // The day jumped
    if (Online() && std::abs(clock - nextSwitchTime) > 2 * trafficLightsInterval) nextSwitchTime = clock;
    // Until the yellow has run out each frame ends here.
    if (yellowStartTime <= 0 || Time::Now() - yellowStartTime <= YellowSeconds) return;
    activePhase = activePhase == 1 ? 2 : 1;
    yellowStartTime = 0;
    Change([phase = activePhase](const RoadCheckpoint &checkpoint) {
        const int group = checkpoint.trafficLightId;
        // Phase 1 gives green to groups 1 and 3; group -1 fits neither phase and gets red.
        return group == phase || group == phase + 2 ? TrafficColor::Green : TrafficColor::Red;
    });
}

template <class Color> void TrafficLightsManager::Change(Color color) {
    for (const Ref<RoadIntersection> &junction : intersections)
        for (const Ref<RoadCheckpoint> &checkpoint : junction->checkpoints)
            if (const TrafficColor next = color(*checkpoint); next != checkpoint->getTrafficColor())
                checkpoint->setTrafficColor(next);
}

}
