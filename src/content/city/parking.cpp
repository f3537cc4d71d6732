/*
 * Finds places for cars and checks views in the finished city. KerbPlaces walks the sides of the
 * street net and drops places that KeptFree reserves, while OpenGround searches in widening rings
 * and lets IsEmpty judge each candidate. InSight samples a straight line against the outlines of
 * buildings. All three read the shared city and change nothing in it.
 */
#include "content/city/parking.h"

#include <algorithm>
#include <cmath>

namespace content::city {

namespace {

constexpr float FromJunction = 12, FromKerb = 1.3f, BeforeDoors = 6; // metres

// True near doors that must stay clear, near the paying areas of fuel stations and near garages.
bool KeptFree(const City &city, Vec2 place) {
    const auto covers = [&](const Footprint &area) { return area.IsNear(place, 4); };
    return std::any_of(city.noParking.begin(), city.noParking.end(), [&](Vec3 door) {
        return glm::distance(FromAbove(door), place) < BeforeDoors;
    }) || std::any_of(city.fuel.begin(), city.fuel.end(), [&](const FuelPlace &fuel) {
        return covers(fuel.payArea.Grown(6));
    }) || std::any_of(city.garages.begin(), city.garages.end(), [&](const Footprint &garage) {
        return covers(garage.Grown(8));
    });
}

// Tests twelve points on each of two rings, one at the full radius and one at half of it, then
// what stands there. Missing ground, a zebra crossing or a height more than 0.2 from the middle's
// rules the place out. Squares pass in either mode; without onlySquares, ground marked NoCars or
// Pavement passes too.
bool IsEmpty(const City &city, Vec2 place, float radius, bool onlySquares) {
    const float height = city.HeightAt(place);
    for (float ring : {radius, radius * 0.5f})
        for (int turn = 0; turn < 12; turn++) {
            const Vec2 point = place + FromYaw(30.0f * static_cast<float>(turn)) * ring;
            const Ground *ground = city.GroundAt(point);
            if (!ground || ground->surface == Surface::Zebra) return false;
            if (ground->walk != Walk::Free && ground->surface != Surface::Square &&
                (onlySquares || (ground->walk != Walk::NoCars && ground->walk != Walk::Pavement)))
                return false;
            if (std::abs(city.HeightAt(point) - height) > 0.2f) return false;
        }
    const auto touches = [&](const Footprint &area) { return area.IsNear(place, radius); };
    const auto stands = [&](const Spot &spot) {
        return glm::distance(FromAbove(spot.position), place) < radius + 0.5f;
    };
    for (const auto &spots : {city.crewSpots, city.robberSpawns, city.copSpawns})
        if (std::any_of(spots.begin(), spots.end(), stands)) return false;
    return std::none_of(city.buildings.begin(), city.buildings.end(), [&](const Building &one) {
        return touches(one.area);
    }) && std::none_of(city.openBuildings.begin(), city.openBuildings.end(), [&](const OpenBuilding &one) {
        return touches(one.area);
    }) && std::none_of(city.things.begin(), city.things.end(), [&](const PlacedThing &one) {
        return glm::distance(FromAbove(one.position), place) < radius + 0.5f;
    });
}

}

std::vector<Spot> KerbPlaces() {
    const City &city = TheCity();
    std::vector<Spot> places;
    for (std::size_t i = 0; i < city.network.sides.size(); i++) {
        const Side &side = city.network.sides[i];
        // Quiet streets take cars on both sides. A lane takes them on one, the side with the lower
        // number of the pair.
        const bool room =
            side.kind == StreetKind::Quiet || (side.kind == StreetKind::Lane && static_cast<int>(i) < side.back);
        if (!room) continue;
        const Vec2 from = city.network.crossings[static_cast<std::size_t>(side.from)].place;
        const Vec2 kerb = LeftOf(side.along) * (WidthOf(side.kind).carriageway - FromKerb);
        // A side of length 80 with starts of 5 at both ends is used from 17 to below 63, which
        // gives 17, 24 and so on up to 59: seven places. A short side gives none.
        const float end = side.length - city.network.StartOf(side.back) - FromJunction;
        for (float along = city.network.StartOf(static_cast<int>(i)) + FromJunction; along < end;
             along += ParkingLength) {
            const Vec2 place = from + side.along * along + kerb;
            // The kerb lies to the left of the side, so a car with the kerb on its right faces
            // against it.
            if (!KeptFree(city, place))
                places.push_back({OnGround(place, city.HeightAt(place)), YawTowards(-side.along)});
        }
    }
    return places;
}

std::optional<Spot> OpenGround(Vec2 near, float radius, float within) {
    const City &city = TheCity();
    // The whole range is searched for squares first, so a distant square is preferred to a nearer
    // yard.
    for (bool onlySquares : {true, false})
        for (float far = radius; far < within; far += 2)
            for (int turn = 0; turn < 24; turn++) {
                const Vec2 place = near + FromYaw(15.0f * static_cast<float>(turn)) * far;
                // The heading is rounded down to a quarter turn: direction 13 of 24 gives 13 / 6 =
                // 2 and so 180 degrees.
                if (IsEmpty(city, place, radius, onlySquares))
                    return Spot{OnGround(place, city.HeightAt(place)), 90.0f * static_cast<float>(turn / 6)};
            }
    return {};
}

bool InSight(Vec2 from, Vec2 to) {
    const City &city = TheCity();
    const float far = glm::distance(from, to);
    // If both places are the same, the loop does not run, which avoids dividing by zero, and the
    // answer is true.
    for (float way = 0; way < far; way += 1.5f) {
        const Vec2 point = from + (to - from) * (way / far);
        const auto covers = [&](const auto &one) { return one.area.Contains(point); };
        if (std::any_of(city.buildings.begin(), city.buildings.end(), covers) ||
            std::any_of(city.openBuildings.begin(), city.openBuildings.end(), covers))
            return false;
        for (const House &house : city.houses)
            if (std::any_of(house.parts.begin(), house.parts.end(), covers)) return false;
    }
    return true;
}

}
