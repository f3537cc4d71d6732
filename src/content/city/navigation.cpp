/*
 * Describes the city to the engine's navigation: surfaces that can be walked, sorted by area, and
 * regions that close a space or give it another area. MakeNavSource first takes the open ground,
 * then goes through buildings, houses, open buildings, things and fuel places, adding floors and
 * steps to the surfaces and solid parts to the regions. The surfaces stay in a map until the end,
 * when they are moved into the source, so nothing may be added to them after that.
 */
#include "engine/navigation.h"

#include "content/city/brush.h"
#include "content/city/piece.h"
#include "core/areas.h"

#include <algorithm>
#include <map>

namespace content::city {

namespace {

using engine::NavSource;

void AddFlat(NavSource::Surface &surface, const Outline &outline, float height) {
    // Several outlines share one surface, so indices count from the vertices already there. Four
    // corners give the triangles 0, 2, 1 and 0, 3, 2, turned against the outline as the ground's
    // are; the fan needs a convex outline.
    auto first = static_cast<std::uint32_t>(surface.vertices.size());
    for (Vec2 corner : outline)
        surface.vertices.push_back(OnGround(corner, height));
    for (std::uint32_t i = 2; i < outline.size(); i++)
        surface.triangles.insert(surface.triangles.end(), {first, first + i, first + i - 1});
}

void Close(NavSource &source, const Footprint &area, float low, float high) {
    // -1 stands where the other regions carry the number of an area.
    source.regions.push_back({area.Corners(), low, high, -1});
}

/// Between two houses there may be room for walkers only.
void KeepCarsOutOfGaps(NavSource &source, const std::vector<Footprint> &walls, float low) {
    constexpr float CarNeeds = 4.4f, Step = 1.5f, Touching = 0.3f, High = 2.5f; // metres
    for (const Footprint &wall : walls) {
        // Only walls whose surrounding circles come within 4.4 metres can form a gap with this
        // one; sorting out the rest keeps the many point tests below few.
        std::vector<const Footprint *> near;
        for (const Footprint &other : walls)
            if (&other != &wall &&
                glm::length(other.centre - wall.centre) < glm::length(other.half) + glm::length(wall.half) + CarNeeds)
                near.push_back(&other);
        const auto built = [&](Vec2 place) {
            return std::any_of(near.begin(), near.end(), [&](const Footprint *one) { return one->Contains(place); });
        };
        const auto isGap = [&](Vec2 from, Vec2 out) {
            // A wall within 0.3 metres counts as touching, which leaves no gap. Otherwise points
            // from 0.6 to 4.2 metres out are tried, and the first one inside another wall makes it
            // a gap.
            if (built(from + out * Touching)) return false;
            for (float far = 2 * Touching; far < CarNeeds; far += Touching)
                if (built(from + out * far)) return true;
            return false;
        };
        for (const Vec2 out : {wall.right, -wall.right, wall.Back(), -wall.Back()}) {
            const bool across = std::abs(glm::dot(out, wall.right)) > 0.5f;
            // On the sides along `right` the wall is half.x deep and runs half.y each way; on the
            // other two it is the reverse.
            const float deep = across ? wall.half.x : wall.half.y, half = across ? wall.half.y : wall.half.x;
            const Vec2 side = wall.centre + out * deep, along = LeftOf(out);
            // Each test that finds a gap marks a patch 1.5 metres along the wall and 4.4 outwards.
            // The patches are as wide as the steps between them, so they join into one strip,
            // which stays open to walkers.
            for (float at = -half; at <= half; at += Step)
                if (isGap(side + along * at, out))
                    source.regions.push_back(
                        {Footprint{side + along * at + out * (CarNeeds / 2), along, {Step / 2, CarNeeds / 2}}.Corners(),
                            low, low + High, game::area::NoCars});
        }
    }
}

}

std::shared_ptr<NavSource> MakeNavSource() {
    const City &city = TheCity();
    auto source = std::make_shared<NavSource>();
    std::map<int, NavSource::Surface> surfaces;
    for (const Ground &ground : city.ground) {
        if (ground.walk == Walk::Never) continue;
        // The value of Walk is used as the area's number: it shares these keys with game::area,
        // and the key becomes `surface.area` at the end.
        NavSource::Surface &surface = surfaces[static_cast<int>(ground.walk)];
        auto first = static_cast<std::uint32_t>(surface.vertices.size());
        for (const GroundPoint &point : ground.shape)
            surface.vertices.push_back(point.position);
        for (std::uint32_t i = 2; i < ground.shape.size(); i++)
            surface.triangles.insert(surface.triangles.end(), {first, first + i, first + i - 1});
    }
    constexpr float cellar = 1.5f;
    // All walls are gathered before any gap is looked for, since a gap may lie between a building
    // and a house. Parts that begin half a metre or more above the ground are left out here and
    // below, so the way under them stays open.
    std::vector<Footprint> walls;
    for (const Building &building : city.buildings)
        for (const Massing &part : building.parts)
            if (part.bottom < GroundHeight + 0.5f) walls.push_back(part.area);
    for (const House &house : city.houses)
        for (const Massing &part : house.parts)
            if (part.bottom < GroundHeight + 0.5f) walls.push_back(part.area);
    for (const OpenBuilding &building : city.openBuildings)
        walls.push_back(building.area);
    KeepCarsOutOfGaps(*source, walls, cellar);
    for (const Building &building : city.buildings)
        for (const Massing &part : building.parts)
            if (part.bottom < GroundHeight + 0.5f) Close(*source, part.area, cellar, part.top);
    for (const House &house : city.houses) {
        for (const Massing &part : house.parts)
            if (part.bottom < GroundHeight + 0.5f) Close(*source, part.area, cellar, part.top - 0.2f);
        for (const HouseStep &step : house.steps) {
            constexpr float Headroom = 1.5f;                 // metres
            if (step.bottom > GroundHeight + 0.5f) continue; // on a roof, from where no way leads on
            AddFlat(surfaces[game::area::NoCars], step.area.Corners(), step.top);
            // A high step also closes the space beneath it. The region ends half a metre below the
            // top, clear of the surface that was just added for walking.
            if (step.top > GroundHeight + Headroom) Close(*source, step.area, cellar, step.top - 0.5f);
        }
    }
    for (const OpenBuilding &building : city.openBuildings) {
        float floor = FloorHeight, top = floor + building.plan->height;
        AddFlat(surfaces[game::area::BuildingInterior], building.area.Corners(), floor);
        // The region begins half a metre under the floor, so that the floor itself lies well
        // inside it.
        source->regions.push_back({building.area.Corners(), floor - 0.5f, top, game::area::BuildingInterior});
        for (const InnerWall &wall : building.walls) {
            if (wall.kind == 'O' || wall.kind == 'V' || IsDoor(wall.kind)) continue;
            // 0.1 more at each end lets walls overlap where they meet in a corner; the wall is
            // 0.24 thick.
            const Vec2 half{glm::length(wall.b - wall.a) / 2 + 0.1f, 0.12f};
            Close(*source, {(wall.a + wall.b) * 0.5f, Direction(wall.a, wall.b), half}, floor - 0.5f, top);
        }
        // Closed under every leaf, where it hangs and where it stands open: a link that knows its door joins both
        // sides.
        for (const DoorPlace &door : building.doors) {
            const Vec2 out = FromYaw(door.yaw), right = -LeftOf(out), hinge = FromAbove(door.hinge);
            const float leaf = door.width / static_cast<float>(door.leaves);
            // Only a door whose outer side lies outside the building gets this patch. It begins at
            // the door, is centred on it and reaches 3 or 6 metres out.
            if (!building.area.Contains(FromAbove(door.outside.position))) { // police cars would block the way out
                constexpr float Wide = 7;                                    // metres
                const float deep = building.business < 0 ? 3 : 6;            // other shops are nearer to the road
                const Footprint step{hinge + right * (door.width / 2) + out * (deep / 2), out, {deep / 2, Wide / 2}};
                source->regions.push_back({step.Corners(), floor - 0.8f, floor + 0.5f, game::area::NoCars});
            }
            Close(*source, {hinge + right * (door.width / 2), right, {door.width / 2, 0.1f}}, floor - 0.5f, top);
            // An open leaf stands at a right angle to the doorway, the first at the hinge and the
            // second at the far side. A door of 1.2 metres with two leaves closes 0.6 outwards at
            // each end. Doors with `entry` set get no such regions.
            for (int i = 0; i < door.leaves && !door.entry; i++)
                Close(*source,
                    {hinge + right * (i == 0 ? 0.0f : door.width) + out * (leaf / 2), out, {leaf / 2, 0.05f}},
                    floor - 0.5f, top);
        }
        // Fittings are closed a little smaller than they are, which leaves 0.15 metres more room
        // around each.
        for (const Fitting &fitting : building.fittings)
            Close(*source, fitting.area.Grown(-0.15f), floor - 0.5f, floor + 1);
        for (const Obstacle &obstacle : ObstaclesOf(building))
            Close(*source, obstacle.area, floor - 0.5f, floor + 1);
    }
    for (const PlacedThing &thing : city.things)
        for (const SolidPart &part : SolidPartsOf(thing))
            Close(*source, part.area, part.bottom - 0.2f, part.top);
    for (const FuelPlace &place : city.fuel)
        if (!place.electric) // a shelf with cans
            Close(*source, {FromAbove(place.canShop), {1, 0}, {0.75f, 0.25f}}, place.canShop.y - 1.5f, place.canShop.y);
    // The map goes through the areas in rising order, so the same city gives the same order of
    // surfaces.
    for (auto &[area, surface] : surfaces) {
        surface.area = area;
        source->surfaces.push_back(std::move(surface));
    }
    source->agentClimb = 0.45f; // stairs rise by two steps within a cell and its neighbours
    // The key follows the city's hash alone, so it changes with the city but stays the same when
    // only the numbers in this function change.
    source->cacheKey = "city-" + std::to_string(city.Hash());
    return source;
}

}
