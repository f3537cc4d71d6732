/*
 * Sweeps a box ahead of the car or behind it at intervals and keeps the result for the steps
 * between, so what drivers are told can be some 0.4 seconds old.
 */
#include "traffic/car_ai_obstacles.h"

#include "core/layers.h"
#include "core/tags.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "traffic/car_ai.h"

namespace game {

namespace {

constexpr float Reach = 60, ReachBehind = 10; // metres
constexpr float HalfWidth = 1.5f;             // metres, of what is swept along
constexpr float SoonerWhileBlocked = 0.2f;    // seconds
constexpr std::uint32_t Obstacles = Bits(layer::Character, layer::Vehicle, layer::VehicleCollider);

}

void CarAIObstacles::OnSetUp() {
    carAI = Get<CarAI>();
    SetEnabled(false);
}

void CarAIObstacles::SearchObstacles(float lookAheadFactor) {
    if (searchTimer < searchInterval) {
        searchTimer += Time::Step;
        return;
    }
    const Hit hit = Physics::SweepBox(Position() + Up * 0.5f, Vec3(HalfWidth), Rotation(),
        ForwardAxis() * static_cast<float>(searchDirection),
        searchDirection == 1 ? lookAheadFactor * Reach : ReachBehind, Obstacles);
    // A hit on the ignored target counts as nothing in the way.
    found = hit && &hit.Object() != ignoreTarget.Get();
    if (!found) {
        obstacleDistance = 0;
        searchTimer = 0;
        return;
    }
    obstacleDistance = hit.distance;
    obstacle = hit.Object();
    // The timer starts at 0.2 instead of 0, so the next look comes after 0.2 seconds rather than
    // 0.4 and a cleared way is noticed sooner.
    searchTimer = searchInterval - SoonerWhileBlocked;
}

bool CarAIObstacles::IsVehicle() const { return Found() && obstacle->Tag() == tag::Car; }

}
