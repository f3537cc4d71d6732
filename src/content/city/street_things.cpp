/*
 * Sets out the small things along streets, the coast and the pier by adding them to growth, which
 * carries the city being built. Traffic lights go first and don't ask for room; the furniture that
 * follows along a street must pass growth.Clear and then reserves its own place in growth.taken.
 * Chance comes from dice seeded by the plan, so the same plan gives the same things again. Several
 * steps correct city.things.back() just after an Add, so nothing else may be added in between.
 */
#include "content/city/brush.h"
#include "content/city/grow.h"

#include <algorithm>
#include <cmath>

namespace content::city {

// Gives a post to each checkpoint that has a light group, at junctions that have lights. The place
// is worked out from the junction's centre and the checkpoint's heading, not from the checkpoint's
// own position.
static void AddTrafficLights(Growth &growth) {
    City &city = growth.city;
    for (std::size_t j = 0; j < city.junctions.size(); j++) {
        const Junction &junction = city.junctions[j];
        if (!junction.lights) continue;
        for (std::size_t c = 0; c < junction.checkpoints.size(); c++) {
            const Checkpoint &checkpoint = city.checkpoints[static_cast<std::size_t>(junction.checkpoints[c])];
            if (checkpoint.lightGroup < 0) continue;
            // At the stop line, on the pavement to the right of those who wait.
            Vec2 heading = FromYaw(checkpoint.yaw), right = -LeftOf(heading);
            // The post stands 12.2 short of the centre, seen along the heading, and 5.9 to the
            // right. Its yaw is turned by 180 so that it looks back at those who drive towards it.
            Vec2 post = FromAbove(junction.position) - heading * 12.2f + right * 5.9f;
            growth.Add(Thing::TrafficLight, post, checkpoint.yaw + 180);
            // The two numbers count differently: j is a place in city.junctions, while c is a
            // place in this junction's own list and no index into city.checkpoints.
            city.things.back().junction = static_cast<int>(j);
            city.things.back().checkpoint = static_cast<int>(c);
            growth.taken.push_back({post, {1, 0}, {0.6f, 0.6f}});
        }
    }
}

// A use not named here, such as Centre or Industry, falls through to LampA, so a new BlockUse gets
// a lamp without a change.
static Thing LampOf(BlockUse use) {
    switch (use) {
    case BlockUse::Suburb:
    case BlockUse::Park:
    case BlockUse::Terraces:
        return Thing::LampB;
    case BlockUse::Shops:
    case BlockUse::Beachfront:
    case BlockUse::Square:
        return Thing::LampC;
    default:
        return Thing::LampA;
    }
}

// Walks the sides that border a block, paths left out, in slots 7 apart. The slot's number modulo
// 4 decides what is tried: 0 a lamp, 2 a tree, and the odd ones a bench or mixed furniture.
void GrowStreetThings(Growth &growth) {
    AddTrafficLights(growth);
    City &city = growth.city;
    const Network &net = city.network;
    for (std::size_t s = 0; s < net.sides.size(); s++) {
        const Side &side = net.sides[s];
        if (side.block < 0) continue;
        const Block &block = net.blocks[static_cast<std::size_t>(side.block)];
        // Each side has dice of its own, so more or fewer throws on one side leave the others as
        // they were.
        Dice dice(ThePlan().seed * 7 + s);
        StreetWidth width = WidthOf(side.kind);
        Vec2 from = net.crossings[static_cast<std::size_t>(side.from)].place, in = LeftOf(side.along);
        float yaw = YawTowards(-in); // facing the street
        if (side.kind == StreetKind::Path) continue;
        bool town = block.use == BlockUse::Centre || block.use == BlockUse::Shops || block.use == BlockUse::Square;
        bool green =
            side.kind == StreetKind::Traffic && block.use != BlockUse::Industry && block.use != BlockUse::Harbour;
        // Keeps the corners free. With a kerb the row begins 7 past StartOf and ends 5 short of
        // the other end's StartOf; without one the margins are a fixed 6 and 4. On a short side
        // end is no greater than start and the loop places nothing.
        float start = side.Kerb() ? net.StartOf(static_cast<int>(s)) + 7 : 6;
        float end = side.length - (side.Kerb() ? net.StartOf(side.back) + 5 : 4);
        // Distances from the line between the crossings towards the block: kerb is just past the
        // carriageway, wall just short of the pavement's far edge. A carriageway of 4 and a
        // pavement of 3 give 4.95 and 6.55.
        float kerb = width.carriageway + 0.95f, wall = width.carriageway + width.pavement - 0.45f;
        int number = static_cast<int>(s % 2); // lamps of the two sides alternate
        // at and number move together, so slot n lies at start + 7n: from a start of 12, slot 4
        // stands at 40.
        for (float at = start + static_cast<float>(number) * 7; at < end; at += 7, number++) {
            Vec2 outer = from + side.along * at + in * kerb, inner = from + side.along * at + in * wall;
            auto put = [&](Thing thing, Vec2 place, float turned, float room) {
                // A refused place returns before size and variant are thrown, and adds nothing. A
                // caller that wants to change the new thing must first make sure there is one.
                if (!growth.Clear(place, room)) return;
                const float size = dice.Real(0.85f, 1.1f);
                growth.Add(thing, place, turned, size, dice.Below(1000));
                growth.taken.push_back({place, {1, 0}, {room / 2, room / 2}});
            };
            bool narrow = width.pavement < 2.5f;
            switch (number % 4) {
            case 0:
                put(LampOf(block.use), outer, yaw, 0.4f);
                break;
            case 2:
                if (green && !narrow) {
                    // If put refuses, back() is still some earlier thing, and its variant would be
                    // changed instead. Only a longer list proves that the tree was planted.
                    const std::size_t before = city.things.size();
                    put(block.use == BlockUse::Beachfront ? Thing::Palm : Thing::Tree, outer, dice.Real(0, 360), 0.7f);
                    if (city.things.size() > before)
                        city.things.back().variant = StreetTree(city.things.back().variant);
                }
                break;
            default:
                // Narrow pavements get no mixed furniture. The shore gets only benches on the
                // inner line, tried in about 35 of 100 odd slots.
                if (narrow || side.kind == StreetKind::Shore) {
                    if (side.kind == StreetKind::Shore && dice.Chance(35)) put(Thing::Bench, inner, yaw, 0.9f);
                    break;
                }
                // Only 0 to 7 place something, so the larger bound outside town thins things out:
                // a hydrant comes up once in 12 throws in town, once in 22 elsewhere. A 7 gives a
                // bus stop on traffic streets and nothing on others.
                int what = dice.Below(town ? 12 : 22);
                if (what == 0)
                    put(Thing::Hydrant, outer, yaw, 0.4f);
                else if (what == 1)
                    put(Thing::MailBox, outer, yaw + 180, 0.5f);
                else if (what == 2 || what == 3)
                    put(dice.Chance(50) ? Thing::BlueBin : Thing::RedBin, outer, yaw, 0.5f);
                else if (what == 4)
                    put(Thing::PhoneBox, outer, yaw + 180, 0.8f);
                else if (what == 5 || what == 6)
                    put(Thing::Bench, outer + in * 0.1f, yaw + 180, 0.9f);
                else if (what == 7 && side.kind == StreetKind::Traffic)
                    put(Thing::BusStop, inner - in * 0.5f, yaw, 1.6f);
            }
        }
        // The street's name, at one corner of each piece
        if (side.Kerb() && s % 2 == 0 && side.length > 40) {
            // The sign stands 1.5 before the first slot, clear of a lamp there. It passes
            // side.street where other things pass a random number, so this one must not be made
            // random.
            Vec2 corner = from + side.along * (start - 1.5f) + in * kerb;
            if (growth.Clear(corner, 0.4f))
                growth.Add(Thing::StreetName, corner, YawTowards(side.along), 1, side.street);
        }
    }
}

void GrowShoreThings(Growth &growth) {
    City &city = growth.city;
    const auto &shore = ThePlan().shore;
    Dice dice(ThePlan().seed + 99);
    for (std::size_t i = 0; i < shore.size(); i++) {
        // The modulo joins the last point to the first, so the coast is a closed ring. out points
        // to the right of the walk along it, and boats and parasols are set off that way, so the
        // order of the points decides where the sea is taken to be.
        Vec2 a = shore[i].point, b = shore[(i + 1) % shore.size()].point, along = Direction(a, b), out = -LeftOf(along);
        float length = glm::length(b - a);
        // Leaves 8 free at both ends, so a stretch of 16 or less stays empty.
        for (float at = 8; at < length - 8; at += dice.Real(5, 11)) {
            Vec2 place = a + along * at;
            struct Found {
                Thing thing;
                float far, yaw;
            };
            // Called with braces, so that every compiler throws the dice in the same order.
            auto add = [&](const Found &found) {
                const Thing thing = found.thing;
                Vec2 there = place + out * found.far;
                // Boats, too, need ground below them. These tests come before the throws for size
                // and variant, and the whole shore shares one set of dice, so a change in the
                // terrain shifts the later draws.
                const Ground *ground = city.GroundAt(there);
                if (!ground || ground->surface == Surface::Planks) return;
                constexpr float dry = 0.7f; // metres above the sea
                if ((thing == Thing::Palm || thing == Thing::Parasol) && city.HeightAt(there) < dry) return;
                const float size = dice.Real(0.8f, 1.2f);
                growth.Add(thing, there, found.yaw, size, dice.Below(1000));
                // Replaces the height that Add left: boats float at 0, the level of the sea, and
                // the rest stand on the ground.
                city.things.back().position.y = thing == Thing::Boat ? 0 : city.HeightAt(there);
            };
            switch (shore[i].coast) {
            case Coast::Beach:
                if (dice.Chance(40)) add({Thing::Palm, dice.Real(5, 9), dice.Real(0, 360)});
                if (dice.Chance(70)) add({Thing::Parasol, dice.Real(11, 22), YawTowards(out) + dice.Real(-25, 25)});
                break;
            case Coast::Quay:
                if (dice.Chance(30))
                    add({Thing::Boat, dice.Real(5.5f, 7), YawTowards(along) + (dice.Chance(50) ? 180.0f : 0)});
                break;
            case Coast::Rocks:
                for (int rock = 0; rock < 2; rock++)
                    add({Thing::Rock, dice.Real(4, 14), dice.Real(0, 360)});
                break;
            }
        }
    }
    const PierPlan &pier = ThePlan().pier;
    // Pairs of lamps, 0.4 in from the edges and turned to the middle. A pier 50 long gets them at
    // 14, 28 and 42, and its kiosk at 46.
    for (float at = 14; at < pier.length; at += 14)
        for (float side : {-1.0f, 1.0f})
            growth.Add(Thing::LampC, pier.from + pier.out * at + LeftOf(pier.out) * (side * (pier.half - 0.4f)),
                YawTowards(LeftOf(pier.out) * -side));
    growth.Add(Thing::Kiosk, pier.from + pier.out * (pier.length - 4), YawTowards(-pier.out));
}

}
