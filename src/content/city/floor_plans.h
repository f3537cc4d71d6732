#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace content::city {

/// Rows of letters, the back of the building first. One letter is a square of `Cell` metres.
///
///   #  wall            W  window         J  bars         O  opening        V  vault door
///   a to y  doors, numbered in this order
///   C  counter         D  cash register  K  desk         T  table          S  shelf
///   G  glass case      M  money          R  computers    L  locker         B  bench
///   X  safe            P  plant
///   *  the assistant   $  the loot       !  where drills, bombs and cables go
///   %  a second such place               +  where visitors and robbers stand
///   1 to 9  guards
struct FloorPlan {
    std::string_view name;
    std::vector<std::string_view> rows;
    float height;             // of the rooms
    int floorsAbove;          // closed storeys on top
    std::string_view entries; // doors that lead in from the street through a change of place
};

constexpr float Cell = 1.2f;

const FloorPlan &FindFloorPlan(std::string_view name);

constexpr bool IsDoor(char letter) { return letter >= 'a' && letter <= 'y'; }
constexpr bool IsWall(char letter) {
    return letter == '#' || letter == 'W' || letter == 'J' || letter == 'O' || letter == 'V' || IsDoor(letter);
}

}
