/*
 * Picks where police, robbers, crews and mission cars are set down in the grown city, and which
 * way they face. GrowSpots gathers the spawn places, turns them to an open view, clears street
 * names from around them, then puts crew beside each and plans ten missions. StandNear reads
 * growth.taken and AddCrew adds to it, so what is placed earlier narrows the choice for what comes
 * later. That is why views are measured before a crew takes its ground.
 */
#include "content/city/grow.h"
#include "core/businesses.h"

#include <algorithm>
#include <cmath>

namespace content::city {

namespace {

/// Free ground for somebody to stand on, as near as can be.
Spot StandNear(const Growth &growth, Vec2 wish, float least, float yaw) {
    // Rings 0.7 m apart with sixteen directions each, counted from yaw, so the first place that
    // passes lies in the nearest ring that has one. With least at 0 the first ring is the wish
    // itself.
    for (float far = least; far < 40; far += 0.7f)
        for (int turn = 0; turn < 16; turn++) {
            Vec2 place = wish + FromYaw(yaw + 22.5f * static_cast<float>(turn)) * far;
            const Ground *ground = growth.city.GroundAt(place);
            if (!ground || (ground->walk != Walk::Pavement && ground->walk != Walk::Free) ||
                ground->surface == Surface::Zebra)
                continue;
            bool kerb = false;
            for (Vec2 side : {Vec2(0.9f, 0), Vec2(-0.9f, 0), Vec2(0, 0.9f), Vec2(0, -0.9f)}) {
                const Ground *beside = growth.city.GroundAt(place + side);
                kerb = kerb || !beside || beside->walk == Walk::Carriageway;
            }
            if (kerb) continue;
            bool blocked = std::any_of(
                growth.taken.begin(), growth.taken.end(), [&](const Footprint &f) { return f.IsNear(place, 0.6f); });
            if (!blocked) return {OnGround(place, growth.city.HeightAt(place) + 1), yaw};
        }
    return {OnGround(wish, GroundHeight + 1), yaw};
}

/// Down the nearest street, where it is longest.
float AlongStreet(const City &city, Vec2 place) {
    const Network &net = city.network;
    float nearest = 1e9f, yaw = 0;
    for (const Side &side : net.sides) {
        Vec2 from = net.crossings[static_cast<std::size_t>(side.from)].place,
             to = net.crossings[static_cast<std::size_t>(side.to)].place;
        // Each metre of length counts as a centimetre nearer. At a corner equally far from both, a
        // 200 m street wins over a 100 m one by a metre.
        float far = DistanceToLine(from, to, place) - 0.01f * glm::length(to - place);
        if (!side.Kerb() || far >= nearest) continue;
        nearest = far;
        yaw = YawTowards(side.along);
    }
    return yaw;
}

/// Turned to where the eye reaches farthest, with no wall close beside its way.
float OpenView(const Growth &growth, Vec2 place, float yaw) {
    constexpr float Farthest = 45, Beside = 6, WorthTurning = 0.15f; // metres; metres for each degree
    std::vector<Footprint> around;
    std::ranges::copy_if(growth.taken, std::back_inserter(around),
        [&](const Footprint &area) { return area.IsNear(place, Farthest + 1); });
    const auto reach = [&](float heading, float most) {
        const Vec2 way = FromYaw(heading);
        float far = 1;
        while (far < most && std::ranges::none_of(
                                 around, [&](const Footprint &area) { return area.IsNear(place + way * far, 0.5f); }))
            far += 1;
        return far;
    };
    float best = -1e9f, chosen = yaw;
    for (float turn = -180; turn < 180; turn += 22.5f) {
        // Each degree costs 0.15 m of sight, so a turn of 90 must gain more than 13.5 m. A wall
        // close beside the way costs up to 4 * (6 - 1) = 20 m on its side.
        const float heading = yaw + turn, worth = reach(heading, Farthest) - std::abs(turn) * WorthTurning +
                                                  4 * (reach(heading - 22.5f, Beside) + reach(heading + 22.5f, Beside));
        if (worth > best) best = worth, chosen = heading;
    }
    return chosen;
}

/// Beside him and behind him. His own place stays free, and what he sees first.
void AddCrew(Growth &growth, const Spot &beside) {
    const Vec2 ahead = FromYaw(beside.yaw);
    // Centred 2 m ahead and 2.8 m long each way, so it covers 0.8 m behind him to 4.8 m ahead. It
    // goes in before the search below, which could otherwise put crew there.
    growth.taken.push_back({FromAbove(beside.position) + ahead * 2.0f, LeftOf(ahead), {0.9f, 2.8f}});
    for (float aside : {125.0f, -125.0f, 180.0f}) { // out of the picture
        Spot spot = StandNear(growth, FromAbove(beside.position) + FromYaw(beside.yaw + aside) * 2.1f, 0, beside.yaw);
        growth.city.crewSpots.push_back(spot);
        // Taken at once, or the next of the three could get the same ground.
        growth.taken.push_back({FromAbove(spot.position), {1, 0}, {0.4f, 0.4f}});
    }
}

/// A place on the lane some way before the given one, along the roads.
Spot Upstream(const City &city, std::size_t road, float along, float way) {
    // With 50 m behind it on this road and 125 to go, 50 and 20 for the junction come off, and the
    // other 55 are measured back from the end of the road before. A negative way leads forward and
    // returns in the first pass.
    for (int pieces = 0; pieces < 6; pieces++) {
        const RoadSegment &segment = city.roads[road];
        Vec3 heading = segment.ends[1] - segment.ends[0];
        float length = glm::length(heading);
        if (way <= along) return {segment.ends[0] + heading * ((along - way) / length) - Vec3(0, 0.3f, 0), segment.yaw};
        way -= along + 20; // across the junction
        // Whoever came straight on
        float best = -2;
        std::size_t before = road;
        for (std::size_t r = 0; r < city.roads.size(); r++) {
            const RoadSegment &other = city.roads[r];
            if (other.junctions[1] != segment.junctions[0] || other.junctions[0] == segment.junctions[1]) continue;
            float straight = std::cos((other.yaw - segment.yaw) * engine::ToRadians);
            if (straight > best) best = straight, before = r;
        }
        road = before;
        along = glm::length(city.roads[road].ends[1] - city.roads[road].ends[0]);
        // The place may fall inside the junction: 60 to go with 50 on the road gives -10, raised
        // to 1, so it moves to a metre before the junction.
        way = std::max(way, 1.0f);
    }
    return {city.roads[road].ends[0], city.roads[road].yaw};
}

// Measures everything along the road nearest to the door: the first one marked as entry, else the
// first in the list, but for a station its front door. The building needs at least one door.
void PlanMission(Growth &growth, OpenBuilding &business) {
    City &city = growth.city;
    Vec2 door = FromAbove(business.doors[0].outside.position);
    for (const DoorPlace &one : business.doors)
        if (one.entry) {
            door = FromAbove(one.outside.position);
            break;
        }
    if (business::IsStation(business.business)) door = FromAbove(business.FrontDoor().outside.position);
    std::size_t nearest = 0;
    float best = 1e9f, along = 0;
    for (std::size_t r = 0; r < city.roads.size(); r++) {
        Vec2 a = FromAbove(city.roads[r].ends[0]), b = FromAbove(city.roads[r].ends[1]);
        float far = DistanceToLine(a, b, door);
        if (far >= best) continue;
        best = far, nearest = r;
        // Keeps 2 m from both ends, which std::clamp allows only on a road of 4 m or more.
        // getawayCar relies on the room this leaves ahead.
        along = std::clamp(glm::dot(door - a, Direction(a, b)), 2.0f, glm::length(b - a) - 2);
    }
    business.arrival = Upstream(city, nearest, along, 0);
    // A negative way, so forward: 14 m, or less to stop a metre before the end. On a 60 m road
    // with the door at 50, it is 9.
    business.getawayCar = Upstream(city, nearest, along,
        -std::min(14.0f, glm::length(city.roads[nearest].ends[1] - city.roads[nearest].ends[0]) - along - 1));
    business.policeCar = Upstream(city, nearest, along, 125);
    Vec2 heading = FromYaw(business.policeCar.yaw);
    business.missionStart = StandNear(growth,
        FromAbove(business.policeCar.position) + heading * 12.0f - LeftOf(heading) * 4.5f, 0, business.policeCar.yaw);
    AddCrew(growth, business.missionStart);
}

}

// Needs buildings, roads, things and taken ground to be in place already, and at least ten open
// buildings, since the mission loop indexes them unchecked.
void GrowSpots(Growth &growth) {
    City &city = growth.city;
    // Before the front doors of the two police stations
    for (const OpenBuilding &building : city.openBuildings)
        if (business::IsStation(building.business)) {
            const Spot &door = building.FrontDoor().outside;
            city.copSpawns.push_back(
                StandNear(growth, FromAbove(door.position) + FromYaw(door.yaw) * 9.0f, 0, door.yaw));
        }
    for (std::size_t number : {business::WatchShop, business::CentralBank, business::Casino}) {
        const OpenBuilding &building = city.openBuildings.at(number);
        city.copSpawns.push_back(
            StandNear(growth, building.area.centre - building.area.Back() * (building.area.half.y + 16), 0, 90));
    }
    for (Spot &spot : city.copSpawns)
        spot.yaw = OpenView(growth, FromAbove(spot.position), spot.yaw);
    for (const Awakening &wish : ThePlan().robberSpawns) {
        // The street's direction is where OpenView starts counting the cost of a turn; a given
        // wish.looks overrides the result.
        Spot spot = StandNear(growth, wish.place, 0, AlongStreet(city, wish.place));
        spot.yaw = wish.looks.value_or(OpenView(growth, FromAbove(spot.position), spot.yaw));
        city.robberSpawns.push_back(spot);
    }
    std::erase_if(city.things, [&](const PlacedThing &thing) { // nobody appears with a street's name before his eyes
        const auto faces = [&](const Spot &spot) { return engine::Distance(spot.position, thing.position) < 4; };
        return thing.thing == Thing::StreetName &&
               (std::ranges::any_of(city.copSpawns, faces) || std::ranges::any_of(city.robberSpawns, faces));
    });
    for (const Spot &spot : city.copSpawns)
        AddCrew(growth, spot);
    for (const Spot &spot : city.robberSpawns)
        AddCrew(growth, spot);
    for (std::size_t b = 0; b < 10; b++)
        PlanMission(growth, city.openBuildings[b]);

    for (PlacedThing &thing : city.things)
        if (thing.thing == Thing::Bench) city.seats.push_back({thing.position, thing.yaw});
}

}
