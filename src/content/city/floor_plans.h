#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace content::city {

/// Somebody's or something's place on a letter of the plan. Rows below the front wall lie on the pavement.
struct PlanSpot {
    std::string_view name; // several of one name are numbered in their order
    int column, row;
    float looks; // degrees: 0 to the back, 90 to the right, 180 to the street
};

/// Whole letters, from the first to the last column and row.
struct PlanZone {
    std::string_view name;
    int left, top, right, bottom;
};

/// Rows of letters, the back of the building first. One letter is a square of `Cell` metres.
///
///   #  wall            W  window         J  bars         Q  inner glass    O  opening     V  vault door
///   a to y  doors, numbered in this order; two equal letters side by side are one door with two leaves
///   C  counter         D  cash register  K  desk         T  table          S  shelf       G  glass case
///   M  money           R  computers      L  locker       B  bench          X  safe        P  plant
///   H  something low   I  pillar         E  machine      F  fridge
///   *  the assistant   $  the loot       !  where drills, bombs and cables go
///   %  a second such place               +  where visitors and robbers stand
///   1 to 9  guards
struct FloorPlan {
    std::string_view name;
    std::vector<std::string_view> rows;
    float height;             // of the rooms
    int floorsAbove;          // closed storeys on top
    std::string_view entries; // doors that lead in from the street through a change of place
    std::vector<PlanSpot> spots = {};
    std::vector<PlanZone> zones = {};
};

constexpr float Cell = 1.2f;

const FloorPlan &FindFloorPlan(std::string_view name);
const std::vector<FloorPlan> &BusinessPlans();

constexpr bool IsDoor(char letter) { return letter >= 'a' && letter <= 'y'; }
constexpr bool IsWall(char letter) {
    return letter == '#' || letter == 'W' || letter == 'J' || letter == 'Q' || letter == 'O' || letter == 'V' ||
           IsDoor(letter);
}
/// How high a piece of furniture stops walkers and shots, in metres. Nobody looks over the tallest.
constexpr float HeightOf(char fitting, float ceiling) {
    switch (fitting) {
    case 'I':
        return ceiling;
    case 'S':
    case 'R':
    case 'L':
    case 'E':
    case 'F':
        return 1.9f;
    case 'X':
        return 1.2f;
    case 'B':
        return 0.45f;
    case 'K':
    case 'T':
        return 0.8f;
    default:
        return 1.05f;
    }
}

}
