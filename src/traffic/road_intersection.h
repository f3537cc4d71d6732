#pragma once

#include "core/game.h"

#include <array>

namespace game {

class CarAITrafficDriving;
class RoadCheckpoint;

enum class PriorityType : int { FirstArrived = 0, TrafficLights = 1 };

/// The next checkpoints of a traffic car; the first is the one it drives to.
using RoadAhead = std::array<Ref<RoadCheckpoint>, 4>;

/// A junction: whoever comes first reserves his way across, or the lights decide.
class RoadIntersection : public Component {
public:
    int id = 0;
    std::vector<Ref<RoadCheckpoint>> checkpoints; // on its approaches and exits
    PriorityType priorityType = PriorityType::FirstArrived;

    bool IsFree(const RoadAhead &path, const CarAITrafficDriving &driver) const;
    void HoldIntersection(const RoadAhead &path, CarAITrafficDriving &driver);
    void WaitForTurn(CarAITrafficDriving &driver); // whoever stands longest goes next

private:
    bool IsSomebodysTurn(const CarAITrafficDriving &driver) const;
    Ref<CarAITrafficDriving> waiting;
};

}
