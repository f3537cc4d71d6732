#pragma once

#include "heists/business_places.h"

#include <array>
#include <map>
#include <vector>

namespace services {

/// A box on the ground; `across` says how it is turned.
struct Area {
    engine::Vec3 middle = engine::Zero, half = engine::Zero, across = engine::Right;
    bool Holds(engine::Vec3 place, float margin = 0) const {
        if (half.x <= 0) return false; // there is none
        const engine::Vec3 from = place - middle;
        return std::abs(from.x * across.x + from.z * across.z) <= half.x + margin &&
               std::abs(from.y) <= half.y + margin &&
               std::abs(from.z * across.x - from.x * across.z) <= half.z + margin;
    }
};

/// Where things stand in the city. Whoever makes a server hands it over; a server without any asks nobody to be near.
struct CityPlaces {
    struct Pump {
        Area fills, pays; // where one has to stand; where one may still be with an open bill
        bool electric = false, fast = false;
    };
    std::map<int, engine::Vec3> doors;           // by the object's number
    std::vector<engine::Vec3> houseExits;        // where one comes up from a house, whose rooms lie below the city
    std::vector<Pump> pumps;                     // by the station's number
    std::array<Area, 2> stations;                // of the police
    std::vector<engine::Vec3> businesses;        // their middles, with a high-risk area around each
    std::vector<game::BusinessPlaces> robberies; // what one has to reach in each of them
    bool Known() const { return !doors.empty(); }
};

}
