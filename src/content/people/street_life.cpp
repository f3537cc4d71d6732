/*
 * Once a second of game time, sets how many pedestrians and police cars the managers aim for,
 * judged by the player's surroundings, role and wanted level. The same step makes the waiting
 * spots before the businesses, once, as soon as navigation is ready.
 */
#include "content/people/street_life.h"

#include "characters/actors_manager.h"
#include "characters/waiting_spots.h"
#include "content/city/city.h"
#include "core/areas.h"
#include "engine/navigation.h"
#include "engine/time.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "traffic/traffic_manager.h"

#include <algorithm>

namespace content {

using namespace game;

void StreetLife::OnStep() {
    constexpr float Pause = 1; // seconds
    if (Time::Now() < nextLook || !ActorsManager::Instance || !PlayerPosition::Instance) return;
    nextLook = Time::Now() + Pause;
    SetDensity(*ActorsManager::Instance);
    SetPatrols();
    if (!spotsMade && Navigation::IsReady()) MakeWaitingSpots();
}

void StreetLife::SetDensity(ActorsManager &actors) const {
    constexpr int InTheCentre = 36, InTheSuburb = 4, HousesAround = 3;
    constexpr float Around = 100; // metres
    const Vec3 here = player::Place();
    const auto &houses = city::TheCity().houses;
    // A house counts by its first door, on the ground plane. Three within 100 m make a suburb with
    // density 4; with two it is still the centre with 36.
    const auto near = std::count_if(houses.begin(), houses.end(), [here](const city::House &house) {
        return !house.doors.empty() && Distance(Flat(house.doors.front().position), Flat(here)) < Around;
    });
    actors.pedsDensity = near >= HousesAround ? InTheSuburb : InTheCentre;
}

/// A cop always finds a colleague's car in the street. A robber meets patrols by chance only, until he is wanted most.
void StreetLife::SetPatrols() const {
    constexpr int WantedMost = 3; // stars
    if (!TrafficManager::Instance) return;
    const bool cop = player::IsCop();
    // Written on each look, so the minimum drops back to 0 when a robber's stars fall below three.
    TrafficManager::Instance->minPoliceCars = cop || player::WantedLevel() >= WantedMost ? 1 : 0;
}

/// Six for each business, 3 to 8 m before its doors.
void StreetLife::MakeWaitingSpots() {
    constexpr std::size_t Most = 6;
    constexpr float Nearest = 3, Farthest = 8, Between = 1.5f; // metres
    constexpr AreaMask Outdoors = AreaBit(area::CivilianSpawn) | AreaBit(area::Walkable) | AreaBit(area::NoCars);
    // Set before the work, so there is one pass only, even if some business finds no place.
    spotsMade = true;
    for (const city::OpenBuilding &building : city::TheCity().openBuildings) {
        if (building.business < 0) continue;
        SceneObject &group = Object().AddChild("Waiting before " + building.name);
        group.SetPosition({building.area.centre.x, city::FloorHeight, building.area.centre.y});
        std::vector<Vec3> spots;
        const auto add = [&](const city::DoorPlace &door, float ahead, float aside) {
            const Quat out = FromAngles(0, door.yaw, 0);
            const Vec3 step = door.outside.position - Up;
            // Snapping to the navigation mesh can shift the point, so distance and spacing are
            // checked on the result. If nothing is found, `far` is 0 and the test for Nearest
            // rejects it.
            const NavPoint place = Navigation::Nearest(step + out * Vec3(aside, 0, ahead), 1, Outdoors);
            const float far = place ? Distance(Flat(place.position), Flat(step)) : 0;
            if (spots.size() >= Most || far < Nearest || far > Farthest) return;
            if (std::any_of(
                    spots.begin(), spots.end(), [&](Vec3 spot) { return Distance(spot, place.position) < Between; }))
                return;
            spots.push_back(place.position);
        };
        // x is aside, y ahead. Offsets form the outer loop so that the doors take turns: two outer
        // doors get up to three spots each before the limit of six.
        for (const Vec2 from : {Vec2(-2, 4), Vec2(2, 4), Vec2(0, 6), Vec2(-4, 5), Vec2(4, 5), Vec2(-5, 3), Vec2(5, 3)})
            for (const city::DoorPlace &door : building.doors) {
                const Vec3 step = door.outside.position;
                // A door that opens into the building's own area gets no spots.
                if (!building.area.Contains({step.x, step.z})) add(door, from.y, from.x);
            }
        for (Vec3 spot : spots)
            group.AddChild("Spot").SetPosition(spot);
        group.Add<WaitingSpotsGroup>();
    }
}

}
