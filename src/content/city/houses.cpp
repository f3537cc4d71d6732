/*
 * Builds the outside of each house from the lists of its walls and exits: storeys with roofs,
 * doors, steps, balconies and terraces. The place of a house in houseGrounds is its number, by
 * which the other lists refer to it. GrowHouses first works out the height of the upper floor from
 * the exits, since walls, doors and steps depend on it. Along the way it notes in growth which
 * ground is taken or must stay clear, and the mansion's grounds come last because their planters
 * avoid those places.
 */
#include "content/city/grow.h"
#include "content/city/house_places.h"
#include "content/city/quarters.h"
#include "core/world_numbers.h"

#include <algorithm>
#include <cmath>

namespace content::city {

namespace {

constexpr float upperFloor = 5.45f; // what lies lower has steps to the ground
constexpr float stepRise = 0.2f, stepRun = 0.3f;

const Color tiles[]{
    {0.62f, 0.30f, 0.22f}, {0.36f, 0.38f, 0.42f}, {0.50f, 0.27f, 0.22f}, {0.28f, 0.33f, 0.40f}, {0.45f, 0.36f, 0.28f}};

/// Steps from the landing before a door down to the ground, in the first direction in which nobody's place is taken.
void AddSteps(Growth &growth, House &house, Vec2 point, Vec2 out, float floor, float ground) {
    // The quarter taken off lets a rise be slightly higher than 0.2 rather than adding a very low
    // step. A drop of 0.7 gives 3.5 - 0.25, rounded up to 4 steps of 0.175, and a drop of 0.04
    // gives none.
    int steps = static_cast<int>(std::ceil((floor - ground) / stepRise - 0.25f));
    if (steps <= 0) return;
    constexpr float landing = 0.75f, width = 1.1f;
    house.steps.push_back({{point, -LeftOf(out), {landing, 0.8f}}, ground - 0.1f, floor});
    Vec2 ways[]{out, -LeftOf(out), LeftOf(out)};
    Vec2 best = out;
    // The landing is the topmost step, so the flight has one fewer than the count. A single step
    // needs only the landing, and the length is 0.
    float length = static_cast<float>(steps - 1) * stepRun;
    for (Vec2 way : ways) {
        // The tested area is 0.3 wider than the stairs on each side, to leave room beside them.
        Footprint stairs{point + way * (landing + length / 2), -LeftOf(way), {width / 2 + 0.3f, length / 2 + 0.3f}};
        bool free = true;
        for (const WaitingPlace &waiting : waitingPlaces)
            free = free && !stairs.Contains(waiting.place);
        // Looks at the ground storeys of all houses, this one included, so stairs never turn into
        // their own wall. Upper storeys do not count, as the stairs pass below them.
        for (const HouseWalls &walls : houseWalls)
            free = free && (walls.storey > 0 || !Overlap(stairs, BoxBetween(walls.low, walls.high)));
        for (const HouseExit &exit : houseExits)
            free = free && (FromAbove(exit.point) == point || exit.point.y - 1 > upperFloor ||
                               !stairs.Contains(FromAbove(exit.point)));
        if (!free) continue;
        best = way;
        break;
    }
    for (int i = 1; i < steps; i++) {
        // The drop is shared evenly, and the last step stays one rise above the ground: for 0.7 in
        // 4 steps the tops lie 0.175, 0.35 and 0.525 below the floor.
        float top = floor - (floor - ground) * static_cast<float>(i) / static_cast<float>(steps);
        Vec2 middle = point + best * (landing + (static_cast<float>(i) - 0.5f) * stepRun);
        house.steps.push_back({{middle, -LeftOf(best), {width / 2, stepRun / 2}}, ground - 0.1f, top});
    }
    // Keeps the foot of the stairs open, where whoever comes down steps off.
    growth.Keep(point + best * (landing + length + 0.8f), 1.2f);
}

/// An avenue to the front door, a way to the garden, and a wall round both.
void LayOutMansionGrounds(Growth &growth) {
    constexpr Vec2 front{368.6f, -220.6f}, back{392.2f, -220.6f};
    constexpr float west = 344, east = 416, south = -252, north = -172, half = 2.6f;
    // The same box becomes gravel and is kept clear, so nothing grown later stands on the way.
    auto way = [&](Vec2 low, Vec2 high) {
        growth.patches.push_back({BoxBetween(low, high).Corners(), Surface::Gravel, Walk::Free});
        growth.clear.push_back(BoxBetween(low, high));
    };
    way({312.6f, front.y - half}, {front.x - 1.4f, front.y + half});
    way({back.x + 1.4f, back.y - 1.2f}, {431.9f, back.y + 1.2f});
    for (float x = 318; x < west - 4; x += 7)
        for (float side : {-1.0f, 1.0f}) {
            Vec2 place{x, front.y + side * (half + 1.8f)};
            growth.Add(Thing::Tree, place, x * 40, 1.1f, 4);
            growth.taken.push_back({place, {1, 0}, {1, 1}});
        }
    auto wall = [&](Vec2 a, Vec2 b) {
        // Pieces are at most 12 long and share the length evenly, so the side of 72 gets six. Each
        // is drawn 0.1 longer than its part, which closes the joints.
        auto pieces = static_cast<int>(std::ceil(glm::length(b - a) / 12));
        for (int i = 0; i < pieces; i++) {
            Vec2 from = a + (b - a) * (static_cast<float>(i) / static_cast<float>(pieces)),
                 to = a + (b - a) * (static_cast<float>(i + 1) / static_cast<float>(pieces));
            growth.Add(
                Thing::Wall, (from + to) * 0.5f, YawTowards(LeftOf(Direction(a, b))), glm::length(to - from) + 0.1f);
            growth.taken.push_back({(from + to) * 0.5f, Direction(a, b), {glm::length(to - from) / 2, 0.3f}});
        }
    };
    wall({west, south}, {east, south});
    wall({west, north}, {east, north});
    // The two halves of this side stop 3.6 from the middle of the avenue, leaving a gateway of 7.2
    // for a way 5.2 wide. The garden side leaves 4.4 for 2.4.
    wall({west, south}, {west, front.y - half - 1});
    wall({west, front.y + half + 1}, {west, north});
    wall({east, south}, {east, back.y - 2.2f});
    wall({east, back.y + 2.2f}, {east, north});
    growth.Add(Thing::Fountain, {355.5f, -232}, 0);
    growth.taken.push_back({{355.5f, -232}, {1, 0}, {4, 4}});
    for (Vec2 place : {Vec2(350, -214), Vec2(350, -227), Vec2(408, -200), Vec2(408, -240), Vec2(400, -180),
             Vec2(352, -180), Vec2(352, -245), Vec2(380, -246)})
        if (growth.Clear(place, 1)) growth.Add(Thing::Planter, place);
}

}

void GrowHouses(Growth &growth) {
    City &city = growth.city;
    for (std::size_t h = 0; h < houseGrounds.size(); h++) {
        int number = static_cast<int>(h);
        // Each house has dice of its own, so a change to one does not alter the looks of the next.
        // Within a house the order of the throws matters: wall colour, tiles, then roof.
        Dice dice(ThePlan().seed + h * 77);
        House house{number, {}, {}, {}, {}};
        bool mansion = number == game::Mansion;
        float ground = mansion ? 2.8f : GroundHeight;

        float upper = 0, highestDoor = ground;
        bool storeys = false;
        for (const HouseExit &exit : houseExits) {
            if (exit.house != number) continue;
            // An exit is given at the middle of the body, 1 above the floor.
            float floor = exit.point.y - 1;
            if (floor > upperFloor)
                upper = upper == 0 ? floor : std::min(upper, floor);
            else
                highestDoor = std::max(highestDoor, floor);
        }
        for (const HouseWalls &walls : houseWalls)
            storeys = storeys || (walls.house == number && walls.storey > 0);
        // Without an upper door the height is reckoned from the highest door below: at 3.5 a house
        // with storeys gets its upper floor at 6.3, one without gets its eaves at 6.5.
        if (upper == 0) upper = highestDoor + (storeys ? 2.8f : 3.0f);
        float top = upper + (mansion ? 3.6f : 2.8f);

        Color color = mansion ? Color{0.80f, 0.76f, 0.70f}
                              : dice.Pick(QuarterAt((houseGrounds[h].low + houseGrounds[h].high) * 0.5f).walls),
              roof = mansion ? Color{0.25f, 0.24f, 0.28f} : dice.Pick(tiles);
        const Row wall = mansion ? Row::Manor : Row::Villa;
        Roof kind = dice.Chance(60) ? Roof::Gable : Roof::Hip;
        for (const HouseWalls &walls : houseWalls) {
            if (walls.house != number) continue;
            Footprint area = BoxBetween(walls.low, walls.high);
            if (walls.storey > 0) {
                house.parts.push_back({area, upper, top, top - upper, wall, kind, color, roof});
                continue;
            }
            bool covered = false; // by the storey above, or else it is a terrace
            // One upper box has to cover the whole lower one, give or take 0.3. A box that is only
            // partly covered is given a terrace roof.
            for (const HouseWalls &above : houseWalls)
                covered = covered || (above.house == number && above.storey > 0 && above.low.x <= walls.low.x + 0.3f &&
                                         above.low.y <= walls.low.y + 0.3f && above.high.x >= walls.high.x - 0.3f &&
                                         above.high.y >= walls.high.y - 0.3f);
            Roof over = !storeys ? kind : covered ? Roof::None : Roof::Terrace;
            // Begins 0.3 below the ground, so no gap shows under the walls.
            house.parts.push_back({area, ground - 0.3f, upper, upper - ground, wall, over, color * 0.96f, roof});
        }

        for (const HouseExit &exit : houseExits) {
            if (exit.house != number) continue;
            float floor = exit.point.y - 1;
            Vec2 point = FromAbove(exit.point), out = FromYaw(exit.heading);
            float back = 0.8f; // to the wall
            for (const HouseWalls &walls : houseWalls) {
                // A door on an upper floor is matched with upper walls only if the house has them;
                // otherwise the ground storey is searched.
                if (walls.house != number || (walls.storey > 0) != (floor > upperFloor && storeys)) continue;
                Footprint box = BoxBetween(walls.low, walls.high);
                // Feels its way from the exit back towards the house in steps of 0.02 until it is
                // inside the walls. The door is then set 0.03 in front of that point. If nothing
                // is met before 1.5, the distance stays 0.8.
                for (float far = 0.3f; far < 1.5f; far += 0.02f)
                    if (box.Contains(point - out * far)) {
                        back = far;
                        break;
                    }
            }
            house.doors.push_back({OnGround(point - out * (back - 0.03f), floor), exit.heading});
            growth.Keep(point, 1.3f);
            if (floor <= upperFloor + 0.05f) {
                AddSteps(growth, house, point, out, floor, ground);
                continue;
            }
            bool terrace = false;
            for (const HouseWalls &walls : houseWalls)
                terrace = terrace || (walls.house == number && walls.storey == 0 &&
                                         BoxBetween(walls.low, walls.high).Grown(-0.3f).Contains(point));
            if (!terrace)
                house.balconies.push_back({{point + out * 0.1f, -LeftOf(out), {1.6f, 0.9f}}, floor - 0.18f, floor});
            else if (floor > upper + 0.05f)
                house.steps.push_back({{point, -LeftOf(out), {0.7f, 0.7f}}, upper, floor});
        }
        const HouseGround &kept = houseGrounds[h];
        growth.taken.push_back(BoxBetween(kept.low, kept.high).Grown(mansion ? 12 : 0.8f));
        city.houses.push_back(std::move(house));
    }
    for (const WaitingPlace &waiting : waitingPlaces)
        growth.Keep(waiting.place, 0.9f);
    LayOutMansionGrounds(growth);
}

}
