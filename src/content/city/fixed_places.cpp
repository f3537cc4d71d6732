/*
 * Puts the places with a fixed spot in the plan into the growing city: businesses, fuel stations
 * and garages. Businesses and garages are furnished from a floor plan, get their paving, and then
 * pass through Open, which books their ground, adds what stands on top and hands them to the city.
 * Stations have no rooms here and consist of paving, fuel places and single things. Ground that is
 * used goes into the shared lists of Growth as each place is made.
 */
#include "content/city/grow.h"
#include "core/businesses.h"

#include <algorithm>

namespace content::city {

namespace {

struct Look {
    Color color;
    Row upper;
};
// The index is the business number, so the order must follow that numbering. The assertion below
// checks only the count.
const Look looks[]{
    {{0.92f, 0.35f, 0.20f}, Row::Plain}, // gas stations
    {{0.20f, 0.55f, 0.95f}, Row::Plain},
    {{0.30f, 0.62f, 0.35f}, Row::TownHouse}, // Bet Center
    {{0.90f, 0.84f, 0.70f}, Row::Arches},    // jewelry
    {{0.62f, 0.16f, 0.24f}, Row::Hotel},     // casino
    {{0.92f, 0.87f, 0.76f}, Row::Arches},    // bank
    {{0.22f, 0.30f, 0.34f}, Row::Homes},     // watches
    {{0.35f, 0.55f, 0.85f}, Row::Glass},     // Blue Corp
    {{0.80f, 0.84f, 0.90f}, Row::Office},    // police
    {{0.80f, 0.84f, 0.90f}, Row::Office},
};
static_assert(std::size(looks) == business::Count);

/// What stands on the rooms: closed storeys, or only the edge of a flat roof.
void AddUpperStoreys(Growth &growth, const OpenBuilding &open, Row wall) {
    // There are three cases. No floors gives only a rim 0.7 high, one to six floors stand straight
    // on the rooms, and from seven on a tower stands 2.5 back from the edge, with the rim round
    // its foot. Eight floors of 3.3 make a tower of 26.4.
    float bottom = FloorHeight + open.plan->height + 0.15f;
    Building above;
    above.front = false;
    above.seed = open.seed;
    above.area = open.area;
    Color roof{0.42f, 0.42f, 0.45f};
    int floors = open.plan->floorsAbove;
    bool tower = floors > 6;
    if (floors == 0 || tower)
        above.parts.push_back(
            {open.area.Grown(0.25f), bottom, bottom + 0.7f, 0.7f, Row::Plain, Roof::Terrace, open.color, roof});
    if (floors > 0) {
        Footprint area = tower ? open.area.Grown(-2.5f) : open.area.Grown(0.1f);
        float storey = open.business == business::CentralBank ? 4.6f : open.business == business::Casino ? 4.0f : 3.3f;
        float from = tower ? bottom + 0.2f : bottom;
        above.parts.push_back(
            {area, from, from + storey * static_cast<float>(floors), storey, wall, Roof::Flat, open.color, roof});
    }
    growth.city.buildings.push_back(std::move(above));
}

// Takes the building by value and moves it into the city last, since the steps before still read
// it.
void Open(Growth &growth, OpenBuilding open, Row wall) {
    for (const DoorPlace &door : open.doors) {
        Vec2 outside = FromAbove(door.outside.position);
        // An inner door has its outer side within the same building, so it needs no free ground
        // and no parking ban.
        if (open.area.Contains(outside)) continue;
        growth.Keep(outside, 1.4f);
        growth.city.noParking.push_back(OnGround(outside, GroundHeight));
    }
    growth.taken.push_back(open.area.Grown(0.4f));
    AddUpperStoreys(growth, open, wall);
    growth.city.openBuildings.push_back(std::move(open));
}

/// From its front over the lawn to the pavement.
void PaveWay(Growth &growth, const OpenBuilding &open) {
    // Starts one metre before the front, so the point lies on the lawn and not on the building's
    // edge.
    const Vec2 out = -open.area.Back(), from = open.area.At(0, -open.area.half.y - 1);
    for (const Block &block : growth.city.network.blocks) {
        if (SurfaceOf(block.use) != Surface::Grass || !Contains(block.ground, from)) continue;
        float length = 0;
        // Goes forward in half metres until the point has left the block. An edge 3.2 ahead gives
        // 3.5, so the way overlaps it a little and leaves no strip of grass. The start was found
        // inside the block, so the length is at least 0.5.
        while (Contains(block.ground, from + out * length))
            length += 0.5f;
        const Footprint way{from + out * (length / 2), -LeftOf(out), {2.4f, length / 2}};
        growth.patches.push_back({way.Corners(), Surface::Square, Walk::Free});
        growth.clear.push_back(way);
    }
}

void AddBusinesses(Growth &growth) {
    for (const FixedBuilding &fixed : ThePlan().businesses) {
        OpenBuilding open = Furnish(FindFloorPlan(fixed.plan), fixed.centre, RightOfTurn(fixed.turn));
        const Look &look = looks[fixed.number];
        // The number chooses the look and the name and is copied to each door too, so it must be a
        // valid index for both tables.
        open.business = fixed.number;
        open.name = business::facts[fixed.number].name;
        open.color = look.color;
        open.seed = static_cast<std::uint32_t>(fixed.number) + 5;
        for (DoorPlace &door : open.doors)
            door.business = fixed.number;
        const bool station = business::IsGasStation(fixed.number);
        Footprint forecourt = open.area.Grown(station ? 1.5f : 5);
        growth.patches.push_back({forecourt.Corners(), Surface::Square, Walk::Free});
        growth.taken.push_back(forecourt);
        PaveWay(growth, open);
        Vec2 front = -open.area.Back();
        // The planters stand two metres before the front and two in from its corners, which is
        // still on the forecourt of five metres.
        if (!station)
            for (float side : {-1.0f, 1.0f})
                growth.Add(Thing::Planter,
                    open.area.centre + front * (open.area.half.y + 2) +
                        open.area.right * (side * (open.area.half.x - 2)),
                    YawTowards(front));
        // Must come last, as the building is moved away here and its area is read above.
        Open(growth, std::move(open), look.upper);
    }
}

void AddStations(Growth &growth) {
    for (const Station &station : ThePlan().stations) {
        Vec2 pump = FromAbove(station.pump), right = RightOfTurn(station.turn), back = LeftOf(right);
        // Seen from the pump, the court reaches 18 metres to the street and 12 to the back. The
        // cleared strip goes further out, to 26, so that the way in stays open too.
        Footprint court{pump - back * 3.0f, right, {15, 15}};
        growth.patches.push_back({court.Corners(), Surface::Parking, Walk::Free});
        growth.taken.push_back(court);
        growth.clear.push_back({pump - back * 9.0f, right, {14, 17}}); // free way from the street
        float yaw = YawTowards(-back);
        growth.Add(Thing::Canopy, pump + right * 2.6f, yaw, 1, station.electric);
        // The two lanes lie either side of the pumps at 2.6. With half a width of 2.1 they cover
        // -2.1 to 2.1 and 3.1 to 7.3, which leaves one metre between them for the pumps.
        for (float lane : {0.0f, 5.2f}) {
            Vec2 place = pump + right * lane;
            growth.city.fuel.push_back({OnGround(place, station.pump.y), station.electric, {place, right, {2.1f, 3.2f}},
                {place, right, {5, 8}}, OnGround(pump + right * 2.6f + back * 7.0f, GroundHeight + 1)});
        }
        for (float deep : {-1.6f, 1.6f})
            growth.Add(station.electric ? Thing::Charger : Thing::Pump, pump + right * 2.6f + back * deep, yaw);
        growth.Add(Thing::Sign, pump - back * 11.0f - right * 12.0f, yaw, 1, station.electric ? 1 : 0);
        if (station.electric) growth.Add(Thing::Kiosk, pump + back * 9.0f, yaw);
    }
}

void AddGarages(Growth &growth) {
    City &city = growth.city;
    for (Vec2 wish : ThePlan().garages) {
        // Looks for the closest kerb among the sides of blocks that contain the wished place. If
        // there is none, the wish itself and the direction (0, 1) remain.
        float nearest = 1e9f;
        Vec2 at = wish, in{0, 1};
        for (const Block &block : city.network.blocks)
            for (std::size_t s = 0; s < block.sides.size(); s++) {
                const Side &side = city.network.sides[static_cast<std::size_t>(block.sides[s])];
                // Side s runs from the corner before s to corner s, so side 0 starts at the last
                // corner. The added size keeps the index from going below zero.
                Vec2 a = block.ground[(s + block.ground.size() - 1) % block.ground.size()], b = block.ground[s];
                float far = DistanceToLine(a, b, wish);
                if (!side.Kerb() || far >= nearest || !Contains(block.ground, wish)) continue;
                nearest = far;
                in = LeftOf(side.along);
                at = a + side.along * glm::dot(wish - a, side.along);
            }
        // Buildings stand only in quarter turns, so the one whose back points most nearly into the
        // block wins. For (0.6, 0.8) that is the back (0, 1), as 0.8 beats 0.6.
        int turn = 0;
        for (int t = 1; t < 4; t++)
            if (glm::dot(LeftOf(RightOfTurn(t)), in) > glm::dot(LeftOf(RightOfTurn(turn)), in)) turn = t;
        OpenBuilding open = Furnish(FindFloorPlan("Garage"), at + in * 9.5f, RightOfTurn(turn));
        open.name = "Garage";
        open.color = {0.72f, 0.70f, 0.66f};
        city.garages.push_back(open.area.Grown(-0.2f));
        // The drive reaches from 3 metres behind the garage's centre to 15 before it. The kerb is
        // 9.5 away, so the paving runs under the building and 5.5 beyond the kerb line.
        Footprint drive{open.area.centre - open.area.Back() * 6.0f, open.area.right, {5.5f, 9}};
        growth.patches.push_back({drive.Corners(), Surface::Parking, Walk::Free});
        growth.clear.push_back(drive.Grown(1));
        // The garage plan has openings but no doors, so Open adds no parking ban and it has to be
        // set here.
        city.noParking.push_back(OnGround(at, GroundHeight));
        Open(growth, std::move(open), Row::Plain);
    }
}

}

void GrowFixedPlaces(Growth &growth) {
    AddBusinesses(growth);
    AddStations(growth);
    AddGarages(growth);
}

}
