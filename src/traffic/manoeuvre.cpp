#include "traffic/manoeuvre.h"

#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <queue>

namespace game {

namespace {

constexpr float Reach = 22, Cell = 0.25f; // metres
constexpr int Cells = static_cast<int>(2 * Reach / Cell);
constexpr float Step = 1.2f;                    // metres, from one pose to the next
constexpr int Poses = 44, Headings = 18;        // kept apart, in each direction
constexpr float OtherWay = 3, Backwards = 1.3f; // metres that a change between to and fro is worth; times the length
constexpr float TurnsWheel = 0.3f;              // metres
constexpr float Greed = 1.5f;                   // above 1: finds a fair way sooner than the shortest
constexpr std::size_t MostTried = 4000;
constexpr float AimsFrom = 8, AimsTo = 18; // metres along the way
constexpr float Aside = 2.5f;              // metres off the way at the end
/// The mesh keeps a walker's room from all walls, so the car may be a little smaller on it than it is. Where there is
/// no room else he gets out of it in small steps, and so near that it scratches; but never another car.
constexpr float KeepsOff = 0.1f, Scratches = 0.4f; // metres

Vec2 FromAbove(Vec3 place) { return {place.x, place.z}; }
Vec2 Ahead(float yaw) { return {std::sin(yaw * ToRadians), std::cos(yaw * ToRadians)}; }
Vec2 RightOf(Vec2 ahead) { return {ahead.y, -ahead.x}; }

/// What is in the way around the car, looked at where it matters.
class Ground {
public:
    Ground(const VehicleInfo &car, AreaMask areas) : middle(car.Position()), areas(areas) {
        for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles) {
            const VehicleInfo *other = entry->vehicleInfo.Get();
            if (!other || other == &car || !other->Object().IsActiveInTree() || !other->carObstacle) continue;
            constexpr float Driving = 4, Near = 81; // squared speed, squared metres
            const float far = SquaredDistance(other->Position(), middle);
            if (far < Near || (far < Reach * Reach && other->GetSpeed() < Driving)) Block(*other);
        }
    }
    bool IsFree(Vec2 from) { // counted from the car
        State *state = At(from);
        if (!state) return false;
        if (*state == State::Unknown) {
            ++asked;
            constexpr float OnEdge = 0.0025f; // squared metres
            const Vec2 centre = (glm::floor((from + Reach) / Cell) + 0.5f) * Cell - Reach;
            const Vec3 place = middle + Vec3(centre.x, 0, centre.y);
            const NavPoint point = Navigation::Nearest(place, 0.8f, areas);
            *state =
                point && SquaredDistance(Flat(point.position), Flat(place)) < OnEdge ? State::Free : State::Blocked;
        }
        return *state == State::Free;
    }
    int asked = 0; // cells that were looked at, which takes its time

private:
    enum class State : char { Unknown, Free, Blocked };
    void Block(const VehicleInfo &other) {
        const NavObstacle &body = *other.carObstacle;
        const Vec2 half = Vec2(body.size.x, body.size.z) * 0.5f + Scratches - 0.05f,
                   ahead = Ahead(YawOf(other.Rotation()));
        const Vec2 right = RightOf(ahead), at = FromAbove(other.Position() + other.Rotation() * body.centre - middle);
        const float far = glm::length(half);
        for (float x = -far; x <= far; x += Cell)
            for (float z = -far; z <= far; z += Cell)
                if (std::abs(glm::dot(Vec2(x, z), right)) <= half.x && std::abs(glm::dot(Vec2(x, z), ahead)) <= half.y)
                    if (State *state = At(at + Vec2(x, z))) *state = State::Blocked;
    }
    State *At(Vec2 from) {
        const int x = static_cast<int>((from.x + Reach) / Cell), z = static_cast<int>((from.y + Reach) / Cell);
        if (x < 0 || z < 0 || x >= Cells || z >= Cells) return nullptr;
        return &cells[static_cast<std::size_t>(z * Cells + x)];
    }
    Vec3 middle;
    AreaMask areas;
    std::array<State, Cells * Cells> cells{};
};

struct Stand {
    Vec2 place = Vec2(0); // of the car's middle, counted from where it begins
    float yaw = 0;
};

struct End : Stand {
    float askew = 25; // degrees
};

struct Tried : Stand {
    float cost = 0, steer = 0, way = 0; // 1: came here forwards, -1: backwards
    int before = -1;
    int touches[2] = {}; // behind and before its middle
};

/// Where he would like to be next, a little farther on.
std::vector<End> EndsAlong(const std::vector<Vec3> &way, Vec3 from) {
    std::vector<End> ends;
    Vec2 at(0);
    float along = 0;
    for (const Vec3 &corner : way) {
        const Vec2 to = FromAbove(corner - from);
        const float length = glm::length(to - at);
        if (length < 0.1f) continue;
        const float yaw = std::atan2(to.x - at.x, to.y - at.y) * ToDegrees;
        for (float far = std::max(0.0f, std::ceil(AimsFrom - along)); far <= length && along + far <= AimsTo; far += 1)
            ends.push_back({{at + (to - at) * (far / length), yaw}});
        at = to;
        along += length;
        if (&corner == &way.back() && ends.empty()) ends.push_back({{to, yaw}, 180});
    }
    return ends;
}

}

class Manoeuvre::Search {
public:
    Search(const VehicleInfo &car, float circle, const std::vector<Vec3> &way, AreaMask areas, float barred)
        : ground(car, areas), circle(circle), barred(barred), ends(EndsAlong(way, car.Position())) {
        std::erase_if(ends, [&](const End &end) { return !ground.IsFree(end.place); });
        size = Vec2(car.carObstacle->size.x, car.carObstacle->size.z);
        centre = Vec2(car.carObstacle->centre.x, car.carObstacle->centre.z);
        yaw = YawOf(car.Rotation());
        if (!ends.empty()) Begin(1, KeepsOff);
    }

    /// True when it is over.
    bool Run(std::vector<Leg> &legs) {
        constexpr int PosesAtOnce = 30, CellsAtOnce = 300;
        ground.asked = 0;
        for (int i = 0; i < PosesAtOnce && ground.asked < CellsAtOnce; ++i) {
            if (open.empty() || tried.size() > MostTried) {
                if (nearest > 0) legs = LegsTo(nearest);
                if (nearest > 0 || finer > 1 || ends.empty()) return true;
                Begin(2, Scratches);
            }
            const int index = open.top().second;
            open.pop();
            if (IsEnd(tried[static_cast<std::size_t>(index)])) {
                legs = LegsTo(index);
                return true;
            }
            for (const float way : {1.0f, -1.0f})
                for (const float steer : {0.0f, 1.0f, -1.0f})
                    Try(index, steer, way);
        }
        return false;
    }

private:
    void Begin(int newFiner, float smaller) {
        finer = newFiner;
        step = Step / static_cast<float>(finer);
        points.clear();
        tried.clear();
        open = {};
        costs.assign(static_cast<std::size_t>(Poses * Poses * Headings * finer), std::numeric_limits<float>::max());
        constexpr int Across = 5, Along = 9; // so close that no lamp post slips through
        for (int x = 0; x < Across; ++x)
            for (int z = 0; z < Along; ++z)
                points.push_back(centre + (size - 2 * smaller) * (Vec2(x, z) / Vec2(Across - 1, Along - 1) - 0.5f));
        Tried first;
        first.yaw = yaw;
        Touch(first);
        Add(first);
    }

    bool IsEnd(const Tried &stand) const {
        return stand.touches[0] + stand.touches[1] == 0 && std::any_of(ends.begin(), ends.end(), [&](const End &end) {
            return glm::length(end.place - stand.place) < Aside &&
                   std::abs(DeltaAngle(end.yaw, stand.yaw)) <= end.askew;
        });
    }

    void Try(int index, float steer, float way) {
        const Tried &from = tried[static_cast<std::size_t>(index)];
        if (from.before < 0 && way * barred > 0) return;
        Tried to;
        const float rear = circle / CirclePerWheelbase / 2; // the axle that does not steer, behind the middle
        to.yaw = from.yaw + steer * way * step / circle * ToDegrees;
        const Vec2 axle = from.place - Ahead(from.yaw) * rear + Ahead((from.yaw + to.yaw) / 2) * (way * step);
        to.place = axle + Ahead(to.yaw) * rear;
        Touch(to);
        const int front = way > 0 ? 1 : 0; // who stands against something may leave it
        if (to.touches[front] > 0) return;
        if (to.touches[1 - front] > 0 && from.touches[0] + from.touches[1] == 0) return;
        to.steer = steer;
        to.way = way;
        to.before = index;
        to.cost = from.cost + step * (way < 0 ? Backwards : 1) + (from.way == -way ? OtherWay : 0) +
                  (from.steer == steer ? 0 : TurnsWheel);
        Add(to);
    }

    void Touch(Tried &stand) {
        const Vec2 ahead = Ahead(stand.yaw), right = RightOf(ahead);
        for (const Vec2 point : points)
            stand.touches[point.y > 0] += !ground.IsFree(stand.place + right * point.x + ahead * point.y);
    }

    void Add(const Tried &stand) {
        const float far = Reach / static_cast<float>(finer), cell = 2 * far / Poses;
        const int x = static_cast<int>((stand.place.x + far) / cell),
                  z = static_cast<int>((stand.place.y + far) / cell), turns = Headings * finer;
        if (x < 0 || z < 0 || x >= Poses || z >= Poses) return;
        const int heading = static_cast<int>(Repeat(stand.yaw, 360) / 360 * static_cast<float>(turns)) % turns;
        float &best = costs[static_cast<std::size_t>((z * Poses + x) * turns + heading)];
        if (best <= stand.cost) return;
        best = stand.cost;
        const End &aim = ends.front();
        const float turn = std::max(0.0f, std::abs(DeltaAngle(stand.yaw, aim.yaw)) - aim.askew) * ToRadians * circle;
        const float left = std::max(glm::length(aim.place - stand.place), turn);
        const int index = static_cast<int>(tried.size());
        tried.push_back(stand);
        open.emplace(-(stand.cost + Greed * left), index);
        constexpr float WorthIt = 2; // metres
        if (index == 0) leftThere = left - WorthIt;
        if (left >= leftThere || stand.touches[0] + stand.touches[1] > 0) return;
        leftThere = left;
        nearest = index;
    }

    std::vector<Leg> LegsTo(int index) const {
        std::vector<Leg> legs;
        for (const Tried *at = &tried[static_cast<std::size_t>(index)]; at->before >= 0;
             at = &tried[static_cast<std::size_t>(at->before)]) {
            if (legs.empty() || legs.back().steer != at->steer || legs.back().length * at->way < 0)
                legs.push_back({at->steer, 0});
            legs.back().length += at->way * step;
        }
        std::reverse(legs.begin(), legs.end());
        return legs;
    }

    Ground ground;
    float circle, barred;
    std::vector<End> ends;
    float yaw = 0;                         // at the beginning
    Vec2 size = Vec2(0), centre = Vec2(0); // of the car's body
    int finer = 1;                         // times
    float step = Step;
    std::vector<Vec2> points; // of it
    std::vector<Tried> tried;
    std::priority_queue<std::pair<float, int>> open;
    int nearest = 0; // to the end
    float leftThere = 0;
    std::vector<float> costs; // the least to every pose
};

Manoeuvre::Manoeuvre(
    const VehicleInfo &car, float turningCircle, const std::vector<Vec3> &way, AreaMask ground, float barred)
    : search(std::make_unique<Search>(car, turningCircle, way, ground, barred)) {}

Manoeuvre::~Manoeuvre() = default;

bool Manoeuvre::LookAround() { return search->Run(legs); }

}
