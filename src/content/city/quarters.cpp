/*
 * Decides which colours a part of the city wears: paving, kerbs, cloth, leaves and walls. A table
 * holds one row per quarter, and a place is turned into a row by finding the first district of the
 * plan that contains it and then the row of the same name. Districts without a row, and places
 * outside all districts, get the last row. A piece of ground is looked up by a point slightly
 * beside its middle. The results are references into the constant table, so nobody owns or frees
 * them.
 */
#include "content/city/quarters.h"

#include <algorithm>

namespace content::city {

namespace {

// Five leaf colours as red, green and blue from 0 to 1. The other palettes have the same length,
// because a row's leaves take any one of them.
constexpr std::array<Color, 5> Green{{{0.36f, 0.58f, 0.25f}, {0.29f, 0.52f, 0.25f}, {0.43f, 0.62f, 0.26f},
    {0.52f, 0.60f, 0.23f}, {0.26f, 0.49f, 0.30f}}};
// The first colour stands again in fourth place, so it fills two of the five entries.
constexpr std::array<Color, 5> Lime{{{0.46f, 0.66f, 0.24f}, {0.40f, 0.62f, 0.24f}, {0.54f, 0.70f, 0.26f},
    {0.46f, 0.66f, 0.24f}, {0.36f, 0.58f, 0.26f}}};
// The fourth entry is a green borrowed from Green, so that not all the leaves are pink; Amber and
// Lilac mix in greens in the same way.
constexpr std::array<Color, 5> Cherry{{{0.90f, 0.56f, 0.64f}, {0.95f, 0.68f, 0.74f}, {0.86f, 0.48f, 0.58f},
    {0.43f, 0.62f, 0.26f}, {0.92f, 0.62f, 0.70f}}};
constexpr std::array<Color, 5> Amber{{{0.86f, 0.58f, 0.20f}, {0.80f, 0.46f, 0.18f}, {0.88f, 0.68f, 0.24f},
    {0.52f, 0.60f, 0.23f}, {0.76f, 0.38f, 0.18f}}};
constexpr std::array<Color, 5> Lilac{{{0.64f, 0.52f, 0.80f}, {0.43f, 0.62f, 0.26f}, {0.72f, 0.60f, 0.86f},
    {0.40f, 0.62f, 0.24f}, {0.58f, 0.46f, 0.76f}}};
constexpr std::array<Color, 5> Olive{{{0.50f, 0.60f, 0.32f}, {0.42f, 0.56f, 0.30f}, {0.56f, 0.64f, 0.34f},
    {0.62f, 0.64f, 0.28f}, {0.40f, 0.52f, 0.34f}}};

// Each name must match a district in plan.cpp letter for letter, otherwise the row is never found
// through a place and that district falls back to the last one. The fallback is chosen by
// position, not by name, so new quarters belong above the last row. Lake Park, Mansion Grounds,
// Heights and Shore have no row and use it. Rows that leave out `lane` or `bunting` get whatever
// default Quarter gives them.
constexpr Quarter quarters[]{
    {.district = "Centre",
        .paving = {0.60f, 0.64f, 0.71f},
        .kerb = {0.76f, 0.78f, 0.82f},
        .road = {0.92f, 0.95f, 1},
        .crossing = {0.50f, 0.53f, 0.60f},
        .lane = Color{0.60f, 0.33f, 0.30f},
        .bay = {0.47f, 0.50f, 0.55f},
        .cloth = {0.16f, 0.36f, 0.78f},
        .stripe = {0.96f, 0.96f, 0.94f},
        .leaves = Lime,
        .walls = {{{0.92f, 0.90f, 0.86f}, {0.52f, 0.66f, 0.82f}, {0.88f, 0.72f, 0.52f}, {0.42f, 0.62f, 0.70f},
            {0.84f, 0.84f, 0.88f}, {0.40f, 0.53f, 0.74f}, {0.94f, 0.92f, 0.88f}, {0.62f, 0.70f, 0.86f}}}},
    {.district = "Old Town",
        .paving = {0.78f, 0.60f, 0.52f},
        .kerb = {0.86f, 0.78f, 0.71f},
        .road = {1, 0.92f, 0.90f},
        .crossing = {0.56f, 0.42f, 0.38f},
        .lane = Color{0.62f, 0.50f, 0.45f},
        .bay = {0.56f, 0.43f, 0.37f},
        .cloth = {0.74f, 0.16f, 0.22f},
        .stripe = {0.98f, 0.90f, 0.76f},
        .bunting = true,
        .leaves = Cherry,
        .walls = {{{0.92f, 0.66f, 0.60f}, {0.96f, 0.88f, 0.74f}, {0.80f, 0.40f, 0.34f}, {0.94f, 0.78f, 0.74f},
            {0.86f, 0.54f, 0.46f}, {0.96f, 0.92f, 0.86f}, {0.72f, 0.34f, 0.34f}, {0.90f, 0.74f, 0.66f}}}},
    {.district = "Market",
        .paving = {0.83f, 0.68f, 0.47f},
        .kerb = {0.90f, 0.85f, 0.76f},
        .road = {1, 0.95f, 0.89f},
        .crossing = {0.58f, 0.48f, 0.37f},
        .lane = Color{0.72f, 0.55f, 0.30f},
        .bay = {0.62f, 0.51f, 0.36f},
        .cloth = {0.94f, 0.60f, 0.14f},
        .stripe = {0.20f, 0.50f, 0.48f},
        .bunting = true,
        .leaves = Olive,
        .walls = {{{0.94f, 0.74f, 0.36f}, {0.96f, 0.86f, 0.60f}, {0.90f, 0.56f, 0.30f}, {0.34f, 0.60f, 0.58f},
            {0.96f, 0.80f, 0.50f}, {0.84f, 0.48f, 0.28f}, {0.96f, 0.92f, 0.80f}, {0.46f, 0.68f, 0.64f}}}},
    {.district = "Seaside",
        .paving = {0.82f, 0.73f, 0.59f},
        .kerb = {0.86f, 0.84f, 0.79f},
        .road = {0.95f, 0.98f, 1},
        .crossing = {0.42f, 0.52f, 0.56f},
        .lane = Color{0.34f, 0.60f, 0.65f},
        .bay = {0.63f, 0.58f, 0.48f},
        .cloth = {0.12f, 0.66f, 0.72f},
        .stripe = {1, 0.98f, 0.94f},
        .leaves = Green,
        .walls = {{{0.98f, 0.94f, 0.88f}, {0.98f, 0.72f, 0.64f}, {0.56f, 0.86f, 0.84f}, {0.98f, 0.88f, 0.60f},
            {0.98f, 0.94f, 0.88f}, {0.98f, 0.72f, 0.64f}, {0.56f, 0.86f, 0.84f}, {0.98f, 0.88f, 0.60f}}}},
    {.district = "Docks",
        .paving = {0.58f, 0.62f, 0.66f},
        .kerb = {0.86f, 0.68f, 0.24f},
        .road = {0.90f, 0.94f, 0.98f},
        .crossing = {0.46f, 0.46f, 0.48f},
        .bay = {0.42f, 0.45f, 0.48f},
        .cloth = {0.92f, 0.70f, 0.14f},
        .stripe = {0.16f, 0.18f, 0.20f},
        .leaves = Olive,
        .walls = {{{0.74f, 0.36f, 0.26f}, {0.30f, 0.52f, 0.56f}, {0.84f, 0.62f, 0.30f}, {0.34f, 0.44f, 0.60f},
            {0.62f, 0.66f, 0.68f}, {0.74f, 0.36f, 0.26f}, {0.36f, 0.56f, 0.48f}, {0.84f, 0.80f, 0.72f}}}},
    {.district = "Suburb",
        .paving = {0.70f, 0.72f, 0.69f},
        .kerb = {0.82f, 0.82f, 0.79f},
        .road = {0.94f, 0.97f, 1},
        .crossing = {0.42f, 0.44f, 0.46f},
        .bay = {0.48f, 0.58f, 0.36f},
        .cloth = {0.36f, 0.62f, 0.36f},
        .stripe = {0.98f, 0.96f, 0.90f},
        .leaves = Lilac,
        .walls = {{{0.86f, 0.62f, 0.45f}, {0.93f, 0.83f, 0.62f}, {0.80f, 0.48f, 0.38f}, {0.62f, 0.72f, 0.70f},
            {0.90f, 0.74f, 0.66f}, {0.72f, 0.78f, 0.62f}, {0.95f, 0.92f, 0.84f}, {0.58f, 0.66f, 0.78f}}}},
    {.district = "Terraces",
        .paving = {0.67f, 0.63f, 0.66f},
        .kerb = {0.82f, 0.78f, 0.75f},
        .road = {0.97f, 0.94f, 1},
        .crossing = {0.47f, 0.42f, 0.47f},
        .lane = Color{0.48f, 0.41f, 0.47f},
        .bay = {0.48f, 0.43f, 0.47f},
        .cloth = {0.52f, 0.24f, 0.34f},
        .stripe = {0.94f, 0.86f, 0.70f},
        .leaves = Amber,
        .walls = {{{0.72f, 0.40f, 0.32f}, {0.90f, 0.84f, 0.74f}, {0.60f, 0.44f, 0.38f}, {0.54f, 0.64f, 0.70f},
            {0.80f, 0.54f, 0.40f}, {0.64f, 0.70f, 0.56f}, {0.88f, 0.74f, 0.54f}, {0.68f, 0.38f, 0.32f}}}},
    {.district = "",
        .paving = {0.74f, 0.72f, 0.66f},
        .kerb = {0.84f, 0.83f, 0.79f},
        .road = {0.95f, 0.97f, 1},
        .crossing = {0.40f, 0.42f, 0.46f},
        .bay = {0.53f, 0.52f, 0.48f},
        .cloth = {0.30f, 0.54f, 0.40f},
        .stripe = {0.96f, 0.94f, 0.88f},
        .leaves = Green,
        .walls = {{{0.86f, 0.62f, 0.45f}, {0.93f, 0.83f, 0.62f}, {0.80f, 0.48f, 0.38f}, {0.62f, 0.72f, 0.70f},
            {0.90f, 0.74f, 0.66f}, {0.72f, 0.78f, 0.62f}, {0.95f, 0.92f, 0.84f}, {0.58f, 0.66f, 0.78f}}}},
};

}

// Compares the text of the names, so upper and lower case count. An unknown name is no error:
// "Lake Park" yields the last row.
const Quarter &QuarterOf(std::string_view district) {
    const auto found = std::ranges::find(quarters, district, &Quarter::district);
    // The end of the array must not be dereferenced, so a failed search is answered with the
    // element just before it.
    return found == std::end(quarters) ? std::end(quarters)[-1] : *found;
}

// Only the districts count here, not the exceptions for single blocks: {52, 240} is made a Square
// by the plan but keeps the colours of Centre.
const Quarter &QuarterAt(Vec2 place) {
    // Entry i belongs to district i of the plan. It is filled once, at the first call, which
    // spares a comparison of names at each lookup. The pointers stay good because the table is a
    // constant array that never moves.
    static const std::vector<const Quarter *> rows = [] {
        std::vector<const Quarter *> made;
        for (const District &district : ThePlan().districts)
            made.push_back(&QuarterOf(district.name));
        return made;
    }();
    const std::vector<District> &districts = ThePlan().districts;
    const auto holds = [&](const District &one) {
        // The `y` of a place is z on the map. All four edges count as inside, so neighbours share
        // their border: {304, 200} lies in both Suburb and Market.
        return place.x >= one.low.x && place.y >= one.low.y && place.x <= one.high.x && place.y <= one.high.y;
    };
    // Takes the first match, so the order in the plan settles overlaps; at {304, 200} it is
    // Suburb, which is listed before Market.
    const auto found = std::ranges::find_if(districts, holds);
    // The position in the districts is also the position in `rows`. For {0, 100} the first match
    // is Centre at index 3, and rows[3] points to its colours. A place beyond every district, such
    // as {0, 950}, has no index and must be caught before the subtraction is used.
    return found == districts.end() ? std::end(quarters)[-1]
                                    : *rows[static_cast<std::size_t>(found - districts.begin())];
}

// Streets lie on the line between two quarters: a little beside it all their pieces agree.
const Quarter &QuarterOf(const Ground &ground) { return QuarterAt(FromAbove(MiddleOf(ground.shape)) + 0.3f); }

}
