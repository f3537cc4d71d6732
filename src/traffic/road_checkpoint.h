#pragma once

#include "core/game.h"

namespace game {

class CarAITrafficDriving;
class RoadIntersection;
class TrafficLight;

enum class TrafficColor : int { Green = 1, Yellow = 2, Red = 3 };

/// A point in the middle of a lane from which traffic cars drive on to the next one.
class RoadCheckpoint : public Component {
public:
    int id = 0;               // without gaps over the whole graph
    bool privateRoad = false; // traffic never turns in here
    Ref<RoadIntersection> intersection;

    // Turns
    bool forward = false, left = false, right = false, leftSpecial = false;
    Ref<RoadCheckpoint> forwardNeighbor, leftNeighbor, rightNeighbor, leftSpecialNeighbor, changeLane;
    float forwardNeighborDistance = 0, leftNeighborDistance = 0, rightNeighborDistance = 0,
          leftSpecialNeighborDistance = 0, changeLaneDistance = 0; // metres
    float checkpointSize = 6; // metres within which it counts as reached; squared from the start on

    // Who is about to cross
    std::vector<Ref<RoadCheckpoint>> closes; // nobody passes these meanwhile
    Ref<CarAITrafficDriving> crossingVehicle;
    float holdDuration = 0, holdStartTime = 0; // seconds; 0: not held for a time
    void HoldCheckpoint(CarAITrafficDriving &driver, float seconds);
    CarAITrafficDriving *VehicleCrossing();

    // Lights
    int trafficLightId = -1; // group: none, or 1 to 4
    TrafficColor trafficColor = TrafficColor::Red;
    Ref<TrafficLight> lightsController;
    TrafficColor getTrafficColor() const { return trafficColor; }
    void setTrafficColor(TrafficColor color);

private:
    void OnStart() override;
};

}
