/*
 * Builds the house interiors and checks each against its expected counts, then on foot and by eye.
 * The fixture sets up the catalogue and the scene; the first test reads only the layout data,
 * while the others load the real interior and flood it with Walk from the first arrival point.
 * Walk gathers the places where a body can stand, and the tests ask whether doors, areas, loot and
 * safes can be reached or seen from them. The house number is the test parameter and indexes the
 * counts, the layouts and the robberies alike.
 */
#include "content/houses/house_scene.h"
#include "content/houses/plans.h"
#include "content/houses/recipes.h"
#include "core/layers.h"
#include "engine/physics.h"
#include "houses/door.h"
#include "houses/house_creator.h"
#include "houses/house_heist_table.h"
#include "houses/house_interior.h"
#include "houses/house_interiors_data.h"
#include "houses/house_safe.h"
#include "houses/network_numbers.h"
#include "player/interact_area.h"
#include "player/interactable_object.h"
#include "support/stand_ins.h"
#include "support/world.h"

#include <deque>
#include <map>
#include <set>
#include <thread>

using namespace engine;
using namespace game;
namespace houses = content::houses;

// What one house must contain, along with the first and last of its network numbers.
struct HouseCounts {
    std::size_t objects, areas, doors, waitingSpots;
    int firstNumber, lastNumber;
};
// One row for each house, in order. The network numbers run downwards without a gap from house to
// house: the first ends at 3134, the second begins at 3133, and the last row ends at 0.
const HouseCounts counts[]{{671, 18, 12, 10, 3197, 3134}, {656, 21, 12, 10, 3133, 3058}, {661, 16, 12, 10, 3057, 3000},
    {646, 17, 12, 10, 2999, 2942}, {655, 19, 12, 10, 2941, 2879}, {621, 17, 12, 10, 2878, 2823},
    {695, 21, 10, 10, 2822, 2755}, {724, 22, 12, 10, 2754, 2682}, {596, 20, 9, 10, 2681, 2622},
    {649, 23, 10, 10, 2621, 2554}, {399, 15, 8, 10, 2553, 2508}, {427, 15, 8, 10, 2507, 2460},
    {713, 24, 10, 10, 2459, 2383}, {703, 22, 10, 10, 2382, 2313}, {732, 27, 10, 10, 2312, 2229},
    {762, 30, 12, 10, 2228, 2141}, {774, 27, 12, 10, 2140, 2046}, {757, 20, 12, 10, 2045, 1977},
    {596, 19, 9, 10, 1976, 1925}, {601, 23, 9, 10, 1924, 1864}, {680, 23, 10, 10, 1863, 1797},
    {659, 20, 10, 10, 1796, 1735}, {421, 12, 8, 10, 1734, 1699}, {437, 16, 8, 10, 1698, 1653},
    {455, 17, 8, 10, 1652, 1603}, {443, 15, 8, 10, 1602, 1555}, {436, 16, 8, 10, 1554, 1509},
    {439, 18, 8, 10, 1508, 1461}, {560, 23, 9, 10, 1460, 1402}, {589, 18, 12, 10, 1401, 1342},
    {554, 15, 9, 10, 1341, 1296}, {541, 14, 11, 9, 1295, 1251}, {693, 20, 12, 10, 1250, 1188},
    {829, 23, 13, 10, 1187, 1112}, {1434, 39, 24, 10, 1111, 985}, {566, 22, 9, 10, 984, 919}, {574, 20, 9, 9, 918, 861},
    {597, 18, 12, 10, 860, 805}, {622, 21, 12, 10, 804, 739}, {619, 21, 12, 10, 738, 677}, {575, 16, 9, 10, 676, 625},
    {574, 15, 9, 10, 624, 576}, {600, 16, 9, 10, 575, 524}, {591, 14, 9, 10, 523, 475}, {567, 13, 9, 10, 474, 428},
    {560, 18, 9, 10, 427, 370}, {553, 20, 11, 9, 369, 312}, {560, 13, 11, 9, 311, 268}, {677, 19, 12, 10, 267, 208},
    {700, 23, 12, 10, 207, 134}, {672, 22, 12, 10, 133, 67}, {688, 23, 12, 10, 66, 0}};

class Houses : public World, public testing::WithParamInterface<int> {
protected:
    Houses() {
        SceneObject::New("Catalogue").Add<HouseInteriorsData>();
        AddStandIns();
        for (int slice = 0; houses::BuildHouseScene(Scenes::Main(), slice); ++slice)
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    const HouseInteriorLayout &Layout() const {
        return HouseInteriorsData::Instance->interiorData.at(static_cast<std::size_t>(GetParam()));
    }
    HouseInterior &Built() {
        HouseCreator &creator = *HouseCreator::Instance;
        creator.LoadInterior(GetParam());
        // Loading is spread over frames. The limit of 1000 turns a load that never ends into a
        // failed check instead of a hanging test.
        for (int frame = 0; frame < 1000 && creator.IsInteriorLoading(GetParam()); ++frame)
            PassFrame();
        EXPECT_TRUE(creator.IsInteriorLoaded(GetParam()));
        HouseInterior &house = *creator.Interior(GetParam());
        // Switched on by hand, since no player walks in here to cause it.
        house.Object().SetActive(true);
        return house;
    }
};

/// Where somebody gets on foot, in steps of a quarter of a metre.
class Walk {
public:
    // Opens the doors at once, so that no shut leaf stops the walk between two rooms.
    explicit Walk(HouseInterior &house) {
        for (const Ref<Door> &door : house.interiorDoors)
            door->FastOpen();
    }
    // Spreads out breadth first from the given feet to the four neighbours of each place. If the
    // start itself has no floor or no room for a body, places stays empty and every later question
    // is answered with no.
    void From(Vec3 feet) {
        std::deque<Vec3> open;
        const auto visit = [&](Vec3 from, Vec3 to) {
            // The ray starts a metre above the old feet and reaches 0.8 below them. A stair 0.2
            // higher is accepted, while a table top at 0.75 is found but refused as too high a
            // step. Drops are limited in the same way.
            const Hit floor = Physics::Ray(Vec3(to.x, from.y + 1, to.z), -Up, 1.8f, Solid);
            if (!floor || std::abs(floor.point.y - from.y) > MostStep) return;
            const Vec3 at{to.x, floor.point.y, to.z};
            // Marked before the test for room, so a blocked cell isn't examined again from its
            // other neighbours.
            if (!reached.insert(Key(at)).second) return;
            // The lower end lies 0.65 above the floor with a radius of 0.3, so the capsule begins
            // 0.35 up. Whatever is low enough to step over therefore doesn't block the way.
            if (!Physics::InCapsule(at + Up * (Radius + MostStep), at + Up * 1.55f, Radius, Solid).empty()) return;
            places.push_back(at);
            open.push_back(at);
        };
        visit(feet, feet);
        while (!open.empty()) {
            const Vec3 at = open.front();
            open.pop_front();
            for (const Vec3 way : {Right, -Right, Forward, -Forward})
                visit(at, at + way * Step);
        }
    }
    template <class Test> bool Reaches(Test test) const { return std::any_of(places.begin(), places.end(), test); }
    bool Near(Vec3 point, float metres) const {
        return Reaches([&](Vec3 feet) {
            // The limits on height keep a point on the other storey from counting as near just
            // because it lies above or below the feet.
            return std::hypot(feet.x - point.x, feet.z - point.z) < metres && point.y > feet.y - 0.3f &&
                   point.y < feet.y + 2.6f;
        });
    }
    /// Whether somebody in the area can look at the part, which offers its action then.
    bool Sees(const InteractableObject &part, const BoxCollider &area) const {
        constexpr float Edge = 0.1f, Aside = 0.15f; // share of its size; metres between two places
        const Box bounds = part.objCollider->Bounds();
        // Seven points to look at: the centre, and two for each axis at 10 and 90 percent of the
        // size with the other two coordinates left at the centre. A part that spans 0 to 1 in x is
        // tried at 0.1 and 0.9.
        std::vector<Vec3> points{bounds.Centre()};
        for (int axis = 0; axis < 3; ++axis)
            for (const float share : {Edge, 1 - Edge})
                points.emplace_back(bounds.Centre())[axis] = Lerp(bounds.low[axis], bounds.high[axis], share);
        return Reaches([&](Vec3 feet) {
            // Rules out most places cheaply before rays are cast. The body, taken a metre above
            // the feet, must also be in the area or within 0.28 of it.
            if (Distance(Flat(feet), Flat(bounds.Centre())) > 3 ||
                Distance(area.ClosestPoint(feet + Up), feet + Up) > 0.28f)
                return false;
            // Leaning a little to each side makes up for the coarse grid, at the price of up to 35
            // rays for one place.
            for (const Vec3 aside : {Zero, Right, -Right, Forward, -Forward})
                for (const Vec3 point : points) {
                    const Vec3 eye = feet + Up * 1.7f + aside * Aside;
                    const Hit hit =
                        Physics::Ray(eye, Normalized(point - eye), 10, SeenLayers & ~Bit(layer::PlayerPosition));
                    // The first thing hit has to be the part's own object; anything in front of it
                    // hides it.
                    if (hit && &hit.Object() == &part.Object()) return true;
                }
            return false;
        });
    }

private:
    // Step is the distance between neighbouring places, MostStep the greatest change of floor
    // height between them, and Radius that of the body, all in metres.
    static constexpr float Step = 0.15f, MostStep = 0.35f, Radius = 0.3f;
    static constexpr LayerMask Solid = Bits(layer::Default, layer::InteriorCollider, layer::InteriorProps);
    using Cell = std::tuple<int, int, int>;
    static Cell Key(Vec3 at) {
        // Rounds to the nearest cell: x = 0.31 falls into cell 2 of 0.15 metres. Height is rounded
        // to whole metres, which keeps storeys apart while small differences in the floor share a
        // cell.
        const auto number = [](float value, float size) { return static_cast<int>(std::lround(value / size)); };
        return {number(at.x, Step), number(at.y, 1), number(at.z, Step)};
    }
    // Also holds cells where a floor was found but no body fits; only places lists where somebody
    // can stand.
    std::set<Cell> reached;
    std::vector<Vec3> places;
};

TEST_P(Houses, AreFurnishedAsCounted) {
    const HouseInteriorLayout &layout = Layout();
    const HouseCounts &counted = counts[GetParam()];
    EXPECT_EQ(layout.objects.size(), counted.objects);
    EXPECT_EQ(layout.interactAreas.size(), counted.areas);
    EXPECT_EQ(layout.doors.size(), counted.doors);
    EXPECT_EQ(layout.waitingSpots.size(), counted.waitingSpots);
    const std::vector<NetworkNumber> &numbers = NetworkNumbersOf(GetParam());
    EXPECT_EQ(numbers.front().number, counted.firstNumber);
    EXPECT_EQ(numbers.back().number, counted.lastNumber);

    const houses::Plan &plan = houses::PlanOf(GetParam());
    for (const HeistPropPlacement &object : layout.objects) {
        const houses::ModelKind &kind = houses::KindOf(object.modelId);
        using houses::Recipe;
        // Only furniture that must stand on the floor is measured; other kinds may hang or lie on
        // something.
        if (kind.recipe != Recipe::Bed && kind.recipe != Recipe::Sofa && kind.recipe != Recipe::Table &&
            kind.recipe != Recipe::Chair)
            continue;
        // A negative scale turns the model over, so its lowest point may come from the upper
        // bound: with bounds 0 and 1 and a scale of -1 the foot is at -1.
        const float foot = object.position.y + std::min(kind.low.y * object.scale.y, kind.High().y * object.scale.y);
        EXPECT_TRUE(std::abs(foot - plan.FloorOf(0)) < 0.13f || std::abs(foot - plan.FloorOf(1)) < 0.13f)
            << "model " << object.modelId << " floats at " << foot;
    }
}

TEST_P(Houses, CanBeWalkedThrough) {
    HouseInterior &house = Built();
    Walk walk(house);
    const std::vector<houses::Arrival> arrivals = houses::ArrivalsOf(GetParam(), Layout());
    // Arrival positions lie a metre above the feet, whereas the walk starts from the floor.
    walk.From(arrivals.front().position - Up);
    for (const houses::Arrival &arrival : arrivals)
        EXPECT_TRUE(walk.Near(arrival.position, 0.5f))
            << "a way out at " << arrival.position.x << ' ' << arrival.position.y << ' ' << arrival.position.z;
    for (const houses::Arrival &arrival : arrivals) {
        // Looks the way the arriving player faces, from about 1.6 metres above the floor. Seeing
        // nothing within nine metres is fine; only something closer than 1.5 fails.
        const Hit seen = Physics::Ray(arrival.position + Up * 0.6f, FromAngles(0, arrival.yaw, 0) * Forward, 9,
            Bits(layer::Default, layer::InteriorCollider, layer::InteriorProps));
        EXPECT_FALSE(seen && seen.distance < 1.5f) << "who comes in sees a wall at " << seen.distance << " metres";
    }
    for (const Ref<Door> &door : house.interiorDoors)
        EXPECT_TRUE(walk.Near(door->Position() + Up, 1.6f))
            << "a door at " << door->Object().LocalPosition().x << ' ' << door->Object().LocalPosition().z;
    for (std::size_t area = 0; area < house.interactAreas.size(); ++area) {
        const auto &space = house.interactAreas[area]->Object().Need<BoxCollider>();
        EXPECT_TRUE(walk.Reaches([&](Vec3 feet) {
            // Three heights stand in for the upright body, so low and high areas both count when
            // it comes within 0.28 metres of them.
            for (const float height : {0.3f, 1.0f, 1.7f})
                if (Distance(space.ClosestPoint(feet + Up * height), feet + Up * height) < 0.28f) return true;
            return false;
        })) << "area "
            << area;
    }
    std::vector<HouseHeistData> robberies;
    HouseHeistTable::Create(robberies);
    const HouseHeistData &robbery = robberies.at(static_cast<std::size_t>(GetParam()));
    // Checks that the object can be approached, then returns it so the caller can see whether it
    // really carries loot or a safe.
    const auto reached = [&](int object) {
        const HouseObject &thing = *house.objectList.at(static_cast<std::size_t>(object));
        EXPECT_TRUE(walk.Near(thing.Position(), 1.4f)) << "object " << object;
        return &thing;
    };
    for (const HouseLootData &loot : robbery.loot)
        EXPECT_TRUE(reached(loot.objectId)->houseLoot) << loot.objectId;
    for (const HouseSafeData &record : robbery.safes) {
        const HouseSafe *safe = reached(record.objectId)->houseSafe.Get();
        // Has to stop the test here, because the safe is dereferenced next.
        ASSERT_TRUE(safe) << record.objectId;
        EXPECT_TRUE(walk.Reaches([&](Vec3 feet) { // or the drill does not begin
            return safe->Object().Need<BoxCollider>().Contains(feet + Up);
        })) << "nobody gets to the safe "
            << record.objectId;
    }
}

TEST_P(Houses, EveryCupboardCanBeOpened) {
    HouseInterior &house = Built();
    Walk walk(house);
    // The walk has opened the doors already; taking them away altogether means that no open leaf
    // can hide a cupboard or stand in the way.
    for (const Ref<Door> &door : house.interiorDoors)
        door->Object().SetActive(false); // he closes them behind him
    walk.From(houses::ArrivalsOf(GetParam(), Layout()).front().position - Up);
    // The first round checks the parts without loot and opens them, the second looks for the loot,
    // which may only be visible by then.
    for (const bool inside : {false, true}) { // things lie in drawers, which open first
        for (const Ref<InteractArea> &area : house.interactAreas)
            for (const Ref<InteractableObject> &part : area->interactableObjects) {
                const HouseObject &thing = *part->Object().GetAbove<HouseObject>();
                if ((thing.houseLoot != nullptr) != inside) continue;
                EXPECT_TRUE(walk.Sees(*part, area->Object().Need<BoxCollider>()))
                    << "object " << thing.objectId << " can't be opened";
                if (!inside) part->ChangeState(true);
            }
        // Lets the opened parts take effect before the next round casts its rays.
        PassFrame();
    }
}

// The range must match the number of rows in counts, which GetParam indexes without a check.
INSTANTIATE_TEST_SUITE_P(All, Houses, testing::Range(0, 52));
