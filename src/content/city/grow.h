#pragma once

#include "content/city/city.h"

/// The steps in which the city grows, each on what stands already.
namespace content::city {

/// Ground that differs from the rest of its block.
struct Patch {
    Outline area; // convex
    Surface surface;
    Walk walk;
};

struct Growth {
    City &city;
    std::vector<Footprint> taken{}; // no building here
    std::vector<Footprint> clear{}; // nothing at all here: doors, ways, places where somebody must stand
    std::vector<Patch> patches{};

    bool Free(const Footprint &area) const;
    bool Clear(Vec2 place, float around) const;
    void Keep(Vec2 place, float around) { clear.push_back({place, {1, 0}, {around, around}}); }
    void Add(Thing thing, Vec2 place, float yaw = 0, float size = 1, int variant = 0);
};

void GrowRoads(City &city);
void GrowHouses(Growth &growth);
void GrowFixedPlaces(Growth &growth); // businesses, fuel, garages
void GrowBlocks(Growth &growth);
void GrowStreetThings(Growth &growth);
void GrowGround(Growth &growth);
void GrowShoreThings(Growth &growth); // parasols, palms, boats
void GrowSpots(Growth &growth);
void GrowStreetLife(Growth &growth); // what stands before the shops, where there is room left to walk

/// Turns a floor plan into walls, doors and fittings.
OpenBuilding Furnish(const FloorPlan &plan, Vec2 centre, Vec2 right);
Vec2 RightOfTurn(int quarterTurns);

/// What covers a block where nothing else lies.
Surface SurfaceOf(BlockUse use);

/// Height of the ground inside a block, streets being level.
float BlockHeight(const City &city, const Block &block, Vec2 place);

}
