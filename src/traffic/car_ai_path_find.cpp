/*
 * Finds a way over the navigation mesh and reshapes it for something as wide as a car. Once a step
 * GetPath replans when its interval is over, probes for kerbs and moves on to the next corner. A
 * new way gets wider corners and, unless he is hasty, is led round standing vehicles and rounded;
 * then its current corner may snap to a lane. All this works on path.corners and currentCp, which
 * the drivers' questions read as well. currentCp may lie at or beyond the end, which means that no
 * corner is left, so it is compared with the size before it serves as an index.
 */
#include "traffic/car_ai_path_find.h"

#include "core/areas.h"
#include "engine/time.h"
#include "traffic/car_ai_obstacles.h"
#include "traffic/road_checkpoint.h"
#include "traffic/road_intersection.h"
#include "traffic/traffic_manager.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace game {

namespace {

constexpr float Infinite = std::numeric_limits<float>::infinity();
constexpr AreaMask ForCars = AllAreas & ~(AreaBit(area::NoCars) | AreaBit(area::BuildingInterior));
constexpr AreaMask Roads = AreaBit(area::Carriageway) | AreaBit(area::Walkable);
constexpr float GoalReach = 10, StreetHeight = 3.5f, StreetReach = 20, NextStreet = 150; // metres
constexpr float RoomAtCorner = 2.2f;                                                     // metres
constexpr float ProbeAside = 1, ProbeAhead = 20;                                         // metres
constexpr float KerbNearCorner = 50, KerbNearCar = 100;                                  // squared metres
constexpr float RunGap = 25;                                      // squared metres between corners of one bend
constexpr float SnapReach = 50, SnapAngle = 45, TurnsTooFar = 40; // squared metres, degrees
constexpr float NearGoal = 225;                                   // squared metres
constexpr float SharpCorner = 30;                                 // degrees
constexpr float AvoidancePause = 1, PassAside = 4;                // seconds, metres

/// Pavements are driven on when there is no other way.
constexpr AreaCosts OffTheStreet(float dearer) {
    AreaCosts costs = EvenCosts;
    costs[area::CivilianSpawn] = 8 * dearer;
    costs[area::Walkable] = 2 * dearer;
    return costs;
}

}

void CarAIPathFind::OnSetUp() {
    obstacles = Get<CarAIObstacles>();
    areaMask = ForCars;
    SetEnabled(false);
}

/// Straight along the mesh; `end` is where it stops.
bool CarAIPathFind::IsOpen(Vec3 from, Vec3 to, Vec3 *end) const {
    Vec3 hit = to;
    const bool met = Navigation::Ray(from, to, hit, areaMask);
    if (end) *end = hit;
    return !met;
}

void CarAIPathFind::OnDisabled() {
    path.Clear();
    endsEarly = hasty = false;
    keepsToStreetsUntil = 0;
    ForceRepath();
}

void CarAIPathFind::ForceRepath() {
    // Twice the interval, so that the next GetPath passes both checks at once, whatever the timers
    // held.
    repathTimer = 2 * repathInterval;
    probeTimer = 2 * probeInterval;
}

void CarAIPathFind::GetPath(Vec3 goal) {
    repathTimer += Time::Step;
    probeTimer += Time::Step;
    if (repathTimer > repathInterval) {
        repathTimer = 0;
        FindPath(goal);
        SnapCornerToRoad();
    }
    if (currentCp >= path.corners.size()) return;
    if (probeTimer > probeInterval) {
        probeTimer = 0;
        ProbeKerbs();
    }
    Advance();
}

void CarAIPathFind::FindPath(Vec3 goal) {
    areaMask = ForCars;
    NavPoint nearest = Navigation::Nearest(goal, GoalReach, areaMask);
    // A goal far above or below the street is looked for again at street height, with a wider
    // reach of 20 metres instead of 10.
    if (!nearest) nearest = Navigation::Nearest({goal.x, StreetHeight, goal.z}, StreetReach, areaMask);
    endsEarly = !nearest;
    if (endsEarly) // out of reach: to the street from which one walks
        nearest = Navigation::Nearest({goal.x, StreetHeight, goal.z}, NextStreet, AreaBit(area::Carriageway));
    // Without such a point the old way stays in use, as it does below when no corners were found.
    if (!nearest) return;
    wayEnd = nearest.position;
    targetArea = nearest.Mask();
    NavPath found;
    // For a while after KeepToStreets the factor is 10: Walkable costs 20 instead of 2 and
    // CivilianSpawn 80 instead of 8, so that even a much longer way over the street wins.
    const float dearer = Time::Now() < keepsToStreetsUntil ? 10 : 1;
    Navigation::FindPath(Position(), nearest.position, found, areaMask, OffTheStreet(dearer));
    if (found.state != NavPath::State::Complete) ReturnToRoad(found);
    if (found.corners.empty()) return;
    if (found.state != NavPath::State::Complete) {
        endsEarly = true;
        wayEnd = found.corners.back();
    }
    path = std::move(found);
    // Corner 0 is where he stands. The passes below keep it in front, so this index stays right
    // although they insert points.
    currentCp = 1;
    WidenCorners();
    if (hasty) return;
    // Comes before the rounding, so that the turns which passing a vehicle adds are rounded too.
    KeepOffVehicles();
    RoundCorners();
}

/// Who came into a park or yard, from which no way leads on, crosses it back to the road.
void CarAIPathFind::ReturnToRoad(NavPath &found) {
    constexpr float OnRoad = 2, RoadReach = 90; // metres
    constexpr AreaMask carriageway = AreaBit(area::Carriageway);
    if (Navigation::Nearest(Position(), OnRoad, carriageway)) return;
    const NavPoint road = Navigation::Nearest(Position(), RoadReach, carriageway);
    NavPath back;
    constexpr AreaMask astray = ForCars | AreaBit(area::NoCars);
    if (!road) return;
    if (!Navigation::FindPath(Position(), road.position, back, astray))
        back.corners = {Position(), road.position}; // he left the mesh: straight back
    // The later probes must accept the ground he crosses, or IsOpen would find it blocked. The
    // next FindPath narrows the mask again.
    areaMask = astray;
    found = std::move(back);
}

/// The mesh is made for walkers, whose way touches every corner. A car needs more room.
void CarAIPathFind::WidenCorners() {
    const std::vector<Vec3> narrow = path.corners;
    for (std::size_t i = 1; i + 1 < narrow.size(); ++i) {
        const Vec3 back = Normalized(narrow[i - 1] - narrow[i]), on = Normalized(narrow[i + 1] - narrow[i]);
        // A bend of 15 degrees gets 1.1 metres, one of 30 or more the full 2.2.
        const float room = RoomAtCorner * Clamp01(Angle(-back, on) / SharpCorner);
        Vec3 end; // of the carriageway, which has no lamps and trees
        // The ray leads to the outside of the bend, twice as far as the room, and the corner then
        // moves half as far as the ray got. With the edge 3 metres away that is 1.5, so he passes
        // midway between the inner corner and the outer edge instead of being pushed over it.
        Navigation::Ray(narrow[i], narrow[i] - Normalized(back + on) * room * 2.0f, end, Roads);
        path.corners[i] = Lerp(narrow[i], end, 0.5f);
    }
}

namespace {

struct Passing {
    float along; // metres of the way
    Vec3 place;
};

/// Where a car passes another one that stands in its way, before and behind it.
std::vector<Passing> PassOther(const VehicleInfo &other, Vec3 from, Vec3 to, AreaMask areas) {
    constexpr float Room = 1.4f, Storey = 3;   // metres; from its own middle to the other's side
    constexpr float Before = 1, Behind = 2.5f; // metres; the next corner counts as reached some way before
    const Vec3 way = Flat(to - from), ahead = Normalized(way), right = glm::cross(Up, ahead);
    const Vec3 place = other.Position() - from, half = other.carObstacle->size / 2.0f;
    // Half of what the turned box covers in a direction. A car of 2 by 5 metres in line with the
    // way reaches 2.5 along it and 1 across; when it stands crosswise, the two change places.
    const auto reach = [&](Vec3 direction) {
        return std::abs(glm::dot(other.Object().RightAxis(), direction)) * half.x +
               std::abs(glm::dot(other.ForwardAxis(), direction)) * half.z;
    };
    const float along = glm::dot(place, ahead), aside = glm::dot(place, right), room = reach(right) + Room;
    std::vector<Passing> points;
    if (along < 0 || along > Length(way) || std::abs(aside) >= room || std::abs(place.y) > Storey) return points;
    // Passes on the side where the other's middle is not, which is the smaller shift. With that
    // middle 0.5 metres to the right and a room of 2.4 he shifts 1.9 to the left, which leaves 2.4
    // between the middles.
    const Vec3 off = right * (aside - std::copysign(room, aside));
    // A box that reaches 2.5 metres along the way and has its middle at 20 gives points at 16.5
    // and 25.
    for (const float at : {along - reach(ahead) - Before, along + reach(ahead) + Behind}) {
        if (at < 0 || at > Length(way)) continue;
        const Vec3 on = Lerp(from, to, at / Length(way));
        Vec3 end;
        Navigation::Ray(on, on + off, end, areas);
        points.push_back({at, end});
    }
    return points;
}

}

/// Walkers would touch the sides of parked cars, which it passes with some room.
void CarAIPathFind::KeepOffVehicles() {
    constexpr float Far = 40, Stands = 1; // metres, squared speed
    const VehicleInfo *own = Get<VehicleInfo>();
    std::vector<const VehicleInfo *> parked;
    for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles)
        if (const VehicleInfo *other = entry->vehicleInfo.Get();
            other && other != own && other->Object().IsActiveInTree() && other->carObstacle &&
            other->GetSpeed() <= Stands && SquaredDistance(other->Position(), Position()) <= Far * Far)
            parked.push_back(other);
    const std::vector<Vec3> close = std::exchange(path.corners, {});
    for (std::size_t i = 0; i < close.size(); ++i) {
        path.corners.push_back(close[i]);
        if (i + 1 == close.size()) break;
        std::vector<Passing> points;
        for (const VehicleInfo *other : parked)
            for (const Passing &point : PassOther(*other, close[i], close[i + 1], areaMask))
                points.push_back(point);
        // Several vehicles beside one leg give their points in mixed order; unsorted, the way
        // would lead back and forth.
        std::sort(points.begin(), points.end(), [](auto &a, auto &b) { return a.along < b.along; });
        for (const Passing &point : points)
            path.corners.push_back(point.place);
    }
}

/// A car needs more than a point to turn, or it ends beyond the kerb.
void CarAIPathFind::RoundCorners() {
    constexpr float Turn = 7, Least = 3; // metres before and behind the corner
    const std::vector<Vec3> sharp = std::exchange(path.corners, {});
    for (std::size_t i = 0; i < sharp.size(); ++i) {
        const Vec3 corner = sharp[i];
        if (i > 0 && i + 1 < sharp.size()) {
            const Vec3 back = sharp[i - 1] - corner, on = sharp[i + 1] - corner;
            // At most half of a leg, so that the rounding of two neighbours does not overlap:
            // corners 10 metres apart take 5 each. A leg of 6 metres or less leaves no more than
            // 3, and the corner stays a point.
            const float turn = std::min({Turn, Length(back) / 2, Length(on) / 2});
            const Vec3 from = corner + Normalized(back) * turn, to = corner + Normalized(on) * turn;
            Vec3 edge;
            if (turn > Least && Angle(-back, on) > SharpCorner && !Navigation::Ray(from, to, edge, Roads)) {
                path.corners.push_back(from);
                path.corners.push_back(to);
                continue;
            }
        }
        path.corners.push_back(corner);
    }
}

void CarAIPathFind::Advance() {
    const std::size_t before = currentCp;
    // The reach of 10 is squared, so about 3.2 metres. Several corners may go in one step, as
    // SnapCornerToRoad puts a whole bend on one spot.
    while (currentCp < path.corners.size() &&
           SquaredDistance(Position(), path.corners[currentCp]) < cornerReachDistanceSq) {
        ++currentCp;
        ForgetPush();
    }
    // At the end of the way the next GetPath replans, rather than leave him without a corner for
    // the rest of the interval.
    if (currentCp == path.corners.size()) repathTimer += repathInterval;
    if (currentCp != before) SnapCornerToRoad();
}

// Kerbs and walls

void CarAIPathFind::ForgetPush() {
    cornerPushed = false;
    unpushedCorner = pushedCorner = Zero;
}

/// Keeps the corner away from an edge that the car is about to brush.
void CarAIPathFind::ProbeKerbs() {
    const Vec3 corner = path.corners[currentCp], aside = Rotation() * Right * ProbeAside;
    const auto probe = [&](Vec3 side, float &cornerDistance) { // squared distance to the edge
        const Vec3 from = Position() + side;
        Vec3 edge;
        if (IsOpen(from, from + ForwardAxis() * ProbeAhead, &edge)) return Infinite;
        cornerDistance = std::min(cornerDistance, SquaredDistance(corner, edge));
        return SquaredDistance(from, edge);
    };
    float cornerDistance = Infinite;
    const float right = probe(aside, cornerDistance), left = probe(-aside, cornerDistance);
    // A corner is pushed once, and only when an edge that a probe met lies within about 7 metres
    // of it. Below, it goes 2 metres away from the nearer edge, if that is less than 10 metres
    // off.
    if (cornerPushed || cornerDistance >= KerbNearCorner) return;
    if (right < KerbNearCar && right < left)
        PushCorner(aside * -2.0f);
    else if (left < KerbNearCar && left < right)
        PushCorner(aside * 2.0f);
}

void CarAIPathFind::PushCorner(Vec3 by) {
    Vec3 &corner = path.corners[currentCp];
    unpushedCorner = corner;
    pushedCorner = corner += by;
    cornerPushed = true;
    if (IsOpen(Position(), corner)) return;
    // The moved corner can't be reached straight on, so it goes back, before ForgetPush wipes the
    // old place. The next probe then comes after about half the interval.
    corner = unpushedCorner;
    ForgetPush();
    probeTimer = probeInterval / 2;
}

// Lanes

/// Moves a corner at a junction onto the lane in which one drives on from there.
void CarAIPathFind::SnapCornerToRoad() {
    std::vector<Vec3> &corners = path.corners;
    if (currentCp >= corners.size()) return;
    // Replanning may yield the same corner again without its push. It is pushed again when the
    // place is exactly equal; otherwise the push belonged to another way and is forgotten.
    if (cornerPushed && corners[currentCp] == unpushedCorner)
        corners[currentCp] = pushedCorner;
    else if (cornerPushed)
        ForgetPush();

    const Vec3 corner = corners[currentCp];
    if (SquaredDistance(corner, wayEnd) < NearGoal) return; // he would drive past it
    std::size_t last = currentCp;
    while (last + 1 < corners.size() && SquaredDistance(corners[last], corners[last + 1]) < RunGap)
        ++last;
    const RoadIntersection *junction = TrafficManager::Instance->FindNearestRoadIntersection(corner);
    if (!junction || last == 0) return;

    const Vec3 direction = corners[last] - corners[last - 1];
    const RoadCheckpoint *best = nullptr;
    float nearest = SnapReach;
    for (const Ref<RoadCheckpoint> &checkpoint : junction->checkpoints) {
        const float distance = SquaredDistance(checkpoint->Position(), corner);
        if (distance >= nearest) continue;
        const Vec3 ahead = checkpoint->ForwardAxis(), aside = checkpoint->Object().RightAxis();
        // 180 fits nowhere. Of the directions set for a checkpoint the one closest to his own
        // counts: with 80 degrees to its front and 10 to its right, it fits below 45 only if right
        // is set.
        float angle = 180;
        if (checkpoint->forward) angle = std::min(angle, Angle(direction, ahead));
        if (checkpoint->right) angle = std::min(angle, Angle(direction, aside));
        if (checkpoint->left) angle = std::min(angle, Angle(direction, -aside));
        if (angle >= SnapAngle) continue;
        best = checkpoint.Get();
        nearest = distance;
    }
    if (!best || !IsOpen(Position(), best->Position())) return;
    // So close to the corner, about 7 metres, a lane far off his heading would need too tight a
    // turn.
    if (Angle(ForwardAxis(), best->Position() - Position()) > TurnsTooFar &&
        SquaredDistance(Position(), corner) < SnapReach)
        return;
    // The whole bend collapses to one point, so equal corners may follow each other;
    // GetCornerDistance steps over them.
    std::fill(corners.begin() + static_cast<std::ptrdiff_t>(currentCp),
        corners.begin() + static_cast<std::ptrdiff_t>(last) + 1, best->Position());
}

void CarAIPathFind::KeepToStreets() {
    constexpr float For = 30; // seconds
    keepsToStreetsUntil = Time::Now() + For;
    ForceRepath();
}

// What drivers ask

Vec3 CarAIPathFind::GetCurrentCheckpoint() const {
    return currentCp < path.corners.size() ? path.corners[currentCp] : Zero;
}

float CarAIPathFind::GetCornerDistance() const {
    const std::vector<Vec3> &corners = path.corners;
    if (currentCp + 1 >= corners.size()) return Infinite;
    const Vec3 corner = corners[currentCp];
    std::size_t before = currentCp, after = currentCp + 1;
    // Equal neighbours give no direction, so the nearest different corners on both sides are
    // taken.
    while (before > 0 && corners[before] == corner)
        --before;
    while (after + 1 < corners.size() && corners[after] == corner)
        ++after;
    const bool sharp = Angle(corners[after] - corner, corner - corners[before]) > SharpCorner;
    return sharp ? SquaredDistance(Position(), corner) : Infinite;
}

float CarAIPathFind::GetBendDistance() const {
    constexpr float Farthest = 100, Chord = 4; // metres
    const std::vector<Vec3> &corners = path.corners;
    if (currentCp >= corners.size()) return Infinite;
    const Vec3 heading = corners[currentCp] - Position();
    float along = Length(heading);
    // Each stretch is compared with the first heading, not with the one before it, so small turns
    // add up: after turns to 12, 24 and 36 degrees it returns the metres to the third corner,
    // though none is sharp alone.
    for (std::size_t i = currentCp; i + 1 < corners.size() && along < Farthest; ++i) {
        std::size_t on = i + 1;
        while (on + 1 < corners.size() && SquaredDistance(corners[i], corners[on]) < Chord * Chord)
            ++on;
        if (Angle(heading, corners[on] - corners[i]) > SharpCorner) return along;
        along += Distance(corners[i], corners[i + 1]);
    }
    return Infinite;
}

bool CarAIPathFind::EndsEarlyWithin(float metres) const {
    return endsEarly && SquaredDistance(Position(), wayEnd) < metres * metres;
}

float CarAIPathFind::GetCheckpointAngle() {
    if (Time::Now() - lastAngleCheck <= probeInterval) return checkpointAngle;
    lastAngleCheck = Time::Now();
    checkpointAngle = currentCp < path.corners.size() ? Angle(ForwardAxis(), path.corners[currentCp] - Position()) : 0;
    return checkpointAngle;
}

bool CarAIPathFind::CanGoForward() {
    constexpr float Ahead = 5, Aside = 1; // metres
    if (Time::Now() - lastForwardCheck <= probeInterval) return canGoForward;
    lastForwardCheck = Time::Now();
    const Vec3 ahead = Position() + ForwardAxis() * Ahead, aside = Rotation() * Right * Aside;
    // Two rays spread from his middle to 1 metre on either side, 5 metres ahead. Both must be
    // free, as one alone would miss what stands before the other flank.
    canGoForward = IsOpen(Position(), ahead + aside) && IsOpen(Position(), ahead - aside);
    return canGoForward;
}

bool CarAIPathFind::IsStreetTo(Vec3 place) const {
    Vec3 edge;
    return !Navigation::Ray(Position(), place, edge, Roads);
}

std::vector<Vec3> CarAIPathFind::WayAhead() const {
    // After OnDisabled has cleared the way the index can exceed the size; capped, it gives an
    // empty way instead of reading past the end.
    return {path.corners.begin() + static_cast<std::ptrdiff_t>(std::min(currentCp, path.corners.size())),
        path.corners.end()};
}

/// Passes on the side away from the obstacle, or on the other one when there is no room; over a kerb only if it must.
void CarAIPathFind::FindAvoidance(const SceneObject &obstacle) {
    if (currentCp >= path.corners.size() || Time::Now() - lastAvoidanceTime < AvoidancePause) return;
    const Vec3 right = Rotation() * Right, place = obstacle.Position();
    if (!Navigation::Nearest(place, 0.5f, AllAreas)) return; // parked: the way leads round it
    lastAvoidanceTime = Time::Now();
    const float side = glm::dot(place - Position(), right) > 0 ? -1.0f : 1.0f;
    // Tried in this order: the side away from the obstacle on road ground, the other side on it,
    // then both again on all ground open to him. When every ray is blocked the corner stays, and
    // the next try still waits for the pause.
    for (const AreaMask ground : {Roads, areaMask}) {
        for (const float way : {side, -side}) {
            const Vec3 aim = place + right * (way * PassAside);
            Vec3 edge;
            if (Navigation::Ray(place, aim, edge, ground)) continue;
            path.corners[currentCp] = aim;
            return;
        }
    }
}

}
