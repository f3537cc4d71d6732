/*
 * Sets tubs, tables, crates, boards, bicycle stands and bollards along the pavements of squares,
 * centre and shopping blocks. GrowStreetLife walks along each suitable side in steps of random
 * length, draws a thing for each step, places it at the wall or the kerb, and lets Fits turn it
 * down. What is accepted goes into growth.taken as well as city.things, so later candidates keep
 * clear of it.
 */
#include "content/city/brush.h"
#include "content/city/grow.h"
#include "content/city/piece.h"
#include "content/city/shop_windows.h"

#include <algorithm>
#include <cmath>

namespace content::city {

namespace {

/// A shop that one passes at the given place beside the pavement.
const Building *ShopBeside(const City &city, Vec2 place) {
    const auto near = std::find_if(city.buildings.begin(), city.buildings.end(),
        [&](const Building &building) { return HasShop(building) && building.area.IsNear(place, 1.2f); });
    return near == city.buildings.end() ? nullptr : &*near;
}

/// Free itself, with room for walkers on its way along the street.
bool Fits(const Growth &growth, const PlacedThing &thing, bool atKerb) {
    constexpr float way = 0.62f; // metres to each side of who passes
    const Vec3 size = SolidSize(thing);
    const Vec2 place = FromAbove(thing.position), front = FromYaw(thing.yaw), along = LeftOf(front);
    constexpr int Probes = 4; // to each side: a lamp post is thin
    // At each of nine points across the thing two circles must be clear: one on its own ground,
    // and one of 0.62 m radius beyond it, starting 0.12 m off its edge. The second lies on the
    // street side of things at the wall and on the wall side of things at the kerb.
    for (int probe = -Probes; probe <= Probes; ++probe) {
        const Vec2 at = place + along * (static_cast<float>(probe) / Probes * (size.x + 0.1f));
        if (!growth.Clear(at, std::min(size.z, 0.4f)) ||
            !growth.Clear(at + front * ((size.z + way + 0.12f) * (atKerb ? -1.0f : 1.0f)), way))
            return false;
    }
    const Vec2 aside = LeftOf(Direction({0, 0}, thing.wall)) * (size.x + 0.45f); // what stops people slants to the wall
    return thing.wall == Vec2(0, 0) || (growth.Clear(place + aside, 0.3f) && growth.Clear(place - aside, 0.3f));
}

}

void GrowStreetLife(Growth &growth) {
    City &city = growth.city;
    const Network &net = city.network;
    for (std::size_t s = 0; s < net.sides.size(); s++) {
        const Side &side = net.sides[s];
        const StreetWidth width = WidthOf(side.kind);
        if (side.block < 0 || !side.Kerb() || width.pavement < 2.5f) continue;
        const BlockUse use = net.blocks[static_cast<std::size_t>(side.block)].use;
        const bool square = use == BlockUse::Square;
        if (!square && use != BlockUse::Centre && use != BlockUse::Shops) continue;
        // Seeded per side, so a different number of throws on one side does not shift the sequence
        // on the others.
        Dice dice(ThePlan().seed * 13 + s);
        const Vec2 from = net.crossings[static_cast<std::size_t>(side.from)].place, in = LeftOf(side.along);
        const float end = side.length - net.StartOf(side.back) - 4, wall = width.carriageway + width.pavement;
        for (float at = net.StartOf(static_cast<int>(s)) + 4; at < end; at += dice.Real(2.6f, 4.6f)) {
            const int what = dice.Below(20), variant = dice.Below(1000) * CafeKinds;
            // Weights out of twenty: 3, 3, 2, 2, 1 and 3, which leaves 6 for nothing at all.
            const Thing thing = what < 3    ? Thing::FlowerTub
                                : what < 6  ? Thing::CafeTable
                                : what < 8  ? Thing::FruitCrates
                                : what < 10 ? Thing::ChalkBoard
                                : what < 11 ? Thing::BicycleStand
                                : what < 14 ? Thing::Bollards
                                            : Thing::Count;
            if (thing == Thing::Count) continue;
            const bool atKerb = thing == Thing::BicycleStand || thing == Thing::Bollards;
            const Building *shop = ShopBeside(city, from + side.along * at + in * wall);
            // Things at the wall need a shop behind them, except on a square; those at the kerb do
            // without.
            if (!atKerb && !square && !shop) continue;
            if (shop && BeforeShopDoor(*shop, from + side.along * at + in * (wall - 0.5f))) continue;
            PlacedThing placed{thing, engine::Zero, YawTowards(-in), 1, variant};
            const float deep = SolidSize(placed).z;
            // Both leave a gap behind the thing. With wall at 8 m and deep 0.3, across is 7.55 at
            // the wall, and placed.wall below becomes 0.45 m long.
            const float across = atKerb ? width.carriageway + KerbLength + deep + 0.2f : wall - deep - 0.15f;
            placed.position = OnGround(from + side.along * at + in * across, GroundHeight);
            // Chance comes first in the test, so each table costs one throw, awning or not.
            if (thing == Thing::CafeTable && dice.Chance(55) && !(shop && HasAwning(*shop))) placed.variant++;
            if (thing == Thing::ChalkBoard) placed.yaw += 90 + dice.Real(-12, 12); // read by who comes along
            if (shop && !atKerb) placed.wall = in * (wall - across);
            if (!Fits(growth, placed, atKerb)) continue;
            const Vec3 size = SolidSize(placed);
            growth.taken.push_back(
                {FromAbove(placed.position), -LeftOf(FromYaw(placed.yaw)), {size.x + 0.2f, size.z + 0.2f}});
            city.things.push_back(placed);
        }
    }
}

}
