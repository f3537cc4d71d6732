/*
 * Grows the one shared city on first use and answers what ground lies at a place and how high it
 * is. Such questions look up a cell of a square grid and test the few pieces listed there, so
 * IndexGround has to run after the ground is complete and before the first question. Hash
 * condenses the result into one number by which two grown cities can be compared.
 */
#include "content/city/city.h"

#include "content/city/grow.h"

#include <algorithm>
#include <cmath>

namespace content::city {

namespace {

constexpr float cellSize = 20;
// Covers -800 to 800 m both ways; CellOf gives -1 for places beyond.
constexpr int cellsAcross = 80, firstCell = -40;

int CellOf(float x, float z) {
    int column = static_cast<int>(std::floor(x / cellSize)) - firstCell,
        row = static_cast<int>(std::floor(z / cellSize)) - firstCell;
    return column < 0 || row < 0 || column >= cellsAcross || row >= cellsAcross ? -1 : row * cellsAcross + column;
}

bool Holds(const GroundShape &shape, Vec2 place) {
    for (std::size_t i = 0; i < shape.size(); i++) {
        Vec2 a = FromAbove(shape[i].position), b = FromAbove(shape[(i + 1) % shape.size()].position);
        // The cross product is the distance from the edge times its length, so this allows 1 mm
        // outside. Otherwise a place on a common edge could fall between two pieces.
        if (Cross(b - a, place - a) < -1e-3f * glm::length(b - a)) return false;
    }
    return true;
}

}

void City::IndexGround() {
    groundNear.assign(static_cast<std::size_t>(cellsAcross * cellsAcross), {});
    for (std::size_t g = 0; g < ground.size(); g++) {
        // An empty shape leaves low above high and enters no cell. That matters, because Holds
        // would accept any place for it.
        Vec2 low{1e9f, 1e9f}, high = -low;
        for (const GroundPoint &p : ground[g].shape)
            low = glm::min(low, FromAbove(p.position)), high = glm::max(high, FromAbove(p.position));
        // Goes by the bounding box, so a cell may list pieces that miss it; Holds decides later.
        // The added metre keeps rounding from picking the cell before.
        for (float x = std::floor(low.x / cellSize) * cellSize; x <= high.x; x += cellSize)
            for (float z = std::floor(low.y / cellSize) * cellSize; z <= high.y; z += cellSize)
                if (int cell = CellOf(x + 1, z + 1); cell >= 0)
                    groundNear[static_cast<std::size_t>(cell)].push_back(static_cast<int>(g));
    }
}

const Ground *City::GroundAt(Vec2 place) const {
    int cell = CellOf(place.x, place.y);
    if (cell < 0) return nullptr;
    // Where pieces overlap, the one added first wins.
    for (int g : groundNear.at(static_cast<std::size_t>(cell)))
        if (Holds(ground[static_cast<std::size_t>(g)].shape, place)) return &ground[static_cast<std::size_t>(g)];
    return nullptr;
}

float City::HeightAt(Vec2 place) const {
    const Ground *at = GroundAt(place);
    if (!at) return -7;
    const GroundShape &shape = at->shape;
    for (std::size_t i = 2; i < shape.size(); i++) {
        Vec3 a = shape[0].position, b = shape[i - 1].position, c = shape[i].position;
        float whole = Cross(FromAbove(b - a), FromAbove(c - a));
        if (whole < 1e-5f) continue;
        float v = Cross(place - FromAbove(a), FromAbove(c - a)) / whole,
              w = Cross(FromAbove(b - a), place - FromAbove(a)) / whole;
        // The height is weighted from the triangle's three corners. The slack catches places on
        // the line between two triangles of the fan.
        if (v >= -0.01f && w >= -0.01f && v + w <= 1.02f) return a.y + (b.y - a.y) * v + (c.y - a.y) * w;
    }
    return shape[0].position.y;
}

std::uint64_t City::Hash() const {
    std::uint64_t hash = 1469598103934665603u;
    auto add = [&](std::int64_t value) { hash = (hash ^ static_cast<std::uint64_t>(value)) * 1099511628211u; };
    // Tenths of a metre: 12.34 counts as 123, so most tiny differences vanish. The order of the
    // elements counts as well.
    auto place = [&](Vec2 at) { add(std::llround(at.x * 10)), add(std::llround(at.y * 10)); };
    for (const Building &building : buildings) {
        place(building.area.centre);
        for (const Massing &part : building.parts)
            add(std::llround(part.top * 10)), add(static_cast<int>(part.wall));
    }
    for (const OpenBuilding &building : openBuildings) {
        place(building.area.centre);
        for (const InnerWall &wall : building.walls)
            add(wall.kind), place(wall.a), place(wall.b);
        for (const Fitting &fitting : building.fittings)
            add(fitting.kind), place(fitting.area.centre), place(fitting.area.half);
    }
    for (const PlacedThing &thing : things)
        add(static_cast<int>(thing.thing)), place(FromAbove(thing.position));
    for (const Checkpoint &checkpoint : checkpoints)
        place(FromAbove(checkpoint.position)), add(checkpoint.forward), add(checkpoint.left), add(checkpoint.right);
    for (const Spot &spot : robberSpawns)
        place(FromAbove(spot.position));
    return hash;
}

const City &TheCity() {
    // Made once, even if several threads ask. The steps share one Growth and build on each other's
    // results, and none may call TheCity itself, which would enter this initialisation again.
    static const City *city = [] {
        static City grown;
        Growth growth{grown};
        GrowRoads(grown);
        GrowHouses(growth);
        GrowFixedPlaces(growth);
        GrowBlocks(growth);
        GrowStreetThings(growth);
        GrowGround(growth);
        GrowShoreThings(growth);
        GrowSpots(growth);
        GrowStreetLife(growth);
        return &grown;
    }();
    return *city;
}

}
