/*
 * Checks the kerb places against the map of the city: each lies on the carriageway, clear of doors
 * and of the line of traffic, and the spawn points have a place or open ground near them.
 */
#include "content/city/parking.h"

#include <gtest/gtest.h>

using namespace content::city;

TEST(ParkingTest, SomethingCanStandNearEverySpawnPointWithoutBeingInTheWay) {
    const City &city = TheCity();
    const std::vector<Spot> places = KerbPlaces();
    // Keeps the loop below from passing on an empty or very short list.
    ASSERT_GT(places.size(), 100u);
    for (const Spot &place : places) {
        const Ground *ground = city.GroundAt(FromAbove(place.position));
        ASSERT_TRUE(ground && ground->walk == Walk::Carriageway) << place.position.x << ' ' << place.position.z;
        for (const Vec3 &door : city.noParking)
            ASSERT_GT(glm::distance(door, place.position), 5.9f);
        // Measured to the nearest point of the line between the road's ends, seen from above.
        for (const RoadSegment &road : city.roads)
            ASSERT_GT(DistanceToLine(FromAbove(road.ends[0]), FromAbove(road.ends[1]), FromAbove(place.position)), 2.5f)
                << "traffic passes";
    }
    for (int station : {0, 1})
        EXPECT_TRUE(OpenGround(FromAbove(city.copSpawns[static_cast<std::size_t>(station)].position), 6.5f, 60))
            << "a helicopter's yard";
    for (const auto &spawns : {city.robberSpawns, city.copSpawns})
        for (const Spot &spawn : spawns) {
            float nearest = 1e9f;
            for (const Spot &place : places)
                nearest = std::min(nearest, glm::distance(place.position, spawn.position));
            // Either will do: a kerb place less than 40 m away, or open ground around the spawn
            // point.
            EXPECT_TRUE(nearest < 40 || OpenGround(FromAbove(spawn.position), 2.8f, 40))
                << spawn.position.x << ' ' << spawn.position.z;
        }
}
