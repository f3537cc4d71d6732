#include "content/city/doors.h"
#include "content/city/house_places.h"
#include "content/city/piece.h"
#include "content/city/piece_scenes.h"
#include "core/world_numbers.h"
#include "engine/jobs.h"
#include "engine/navigation.h"
#include "support/world.h"

using namespace content::city;
using namespace engine;

class CityNavigation : public World {
protected:
    CityNavigation() {
        std::shared_ptr<NavSource> source = MakeNavSource();
        source->cacheKey.clear();
        Navigation::Build(*source);
        Jobs::WaitForAll();
        LinkDoors(Scenes::Main());
        Pass(0.5f);
    }
    static bool Leads(Vec3 from, Vec3 to, AreaMask areas = AllAreas) {
        NavPath path;
        return Navigation::FindPath(from, to, path, areas) && path.state == NavPath::State::Complete;
    }
};

TEST_F(CityNavigation, OneGetsEverywhere) {
    const City &city = TheCity();
    const Vec3 start = city.robberSpawns[0].position - Up;
    for (const Spot &spot : city.copSpawns)
        EXPECT_TRUE(Leads(start, spot.position - Up));
    for (const HouseExit &exit : houseExits) {
        const bool balcony = exit.point.y > 6.5f;
        EXPECT_TRUE(balcony || Leads(start, exit.point - Up)) << "house " << exit.house << " exit " << exit.exit;
    }
    for (const WaitingPlace &waiting : waitingPlaces)
        EXPECT_TRUE(Leads(start, OnGround(waiting.place, GroundHeight))) << "house " << waiting.house;
    for (std::size_t business = 0; business < 10; business++)
        for (const NamedSpot &spot : city.openBuildings[business].spots) {
            EXPECT_TRUE(Leads(start, spot.spot.position - Up))
                << city.openBuildings[business].name << ", " << spot.name;
            const bool inside = city.openBuildings[business].area.Contains(FromAbove(spot.spot.position));
            EXPECT_EQ(Navigation::Nearest(spot.spot.position - Up, 1.5f).area == game::area::BuildingInterior, inside);
        }
    const AreaMask forCars = AllAreas & ~(AreaBit(game::area::NoCars) | AreaBit(game::area::BuildingInterior));
    for (const Checkpoint &checkpoint : city.checkpoints)
        EXPECT_TRUE(Leads(city.checkpoints[0].position, checkpoint.position, forCars));
}
