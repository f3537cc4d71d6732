#include "traffic/road_intersection.h"

namespace game {

bool RoadIntersection::IsFree(const RoadAhead &, const CarAITrafficDriving &) const {
    Unbuilt("RoadIntersection::IsFree");
    return true;
}

void RoadIntersection::HoldIntersection(const RoadAhead &, CarAITrafficDriving &) {
    Unbuilt("RoadIntersection::HoldIntersection");
}

}
