/*
 * Turns each block of the street network into houses, gardens, shops, trees and market stalls.
 * Buildings are set along the kerbs first, then come suburban paths and hedges, then a square's
 * fountain and stalls, and scattered things fill what is left. The steps share `growth.taken` and
 * `growth.clear`: each tests a place against both lists and enters its own footprint, so whoever
 * comes earlier gets the ground. The dice are seeded per block, so adding, dropping or reordering
 * a throw changes everything that follows in that block.
 */
#include "content/city/atlas.h"
#include "content/city/grow.h"
#include "content/city/quarters.h"

#include <algorithm>
#include <cmath>

namespace content::city {

// Tests a whole rectangle, where `Clear` tests the surroundings of a point. Comparing squared
// distances of the centres with the half diagonals first spares most calls of `Overlap`: two areas
// with halves of 5 by 6 m reach 7.8 m each, so beyond 15.6 m they cannot touch.
bool Growth::Free(const Footprint &area) const {
    float reach = glm::length(area.half);
    auto meets = [&](const Footprint &other) {
        Vec2 way = other.centre - area.centre;
        float far = reach + glm::length(other.half);
        return glm::dot(way, way) < far * far && Overlap(area, other);
    };
    return std::none_of(taken.begin(), taken.end(), meets) && std::none_of(clear.begin(), clear.end(), meets);
}

bool Growth::Clear(Vec2 place, float around) const {
    auto near = [&](const Footprint &other) { return other.IsNear(place, around); };
    return std::none_of(clear.begin(), clear.end(), near) && std::none_of(taken.begin(), taken.end(), near);
}

// Enters nothing in `taken`; callers do that themselves when later things must keep off. The
// height is that of flat ground, which `Scatter` corrects afterwards.
void Growth::Add(Thing thing, Vec2 place, float yaw, float size, int variant) {
    city.things.push_back({thing, OnGround(place, GroundHeight), yaw, size, variant, -1, -1});
}

namespace {

/// How the houses of a district stand along the street; metres.
struct Rule {
    // Whole metres, thrown with `Between`. A `widthMost` of 0 means that no houses are built, and
    // a `gapMost` of 0 makes a closed row whose last house may be stretched.
    int widthLeast, widthMost, depthLeast, depthMost;
    float yard; // before the house
    int gapMost;
    int floorsLeast, floorsMost;
};

Rule RuleOf(BlockUse use) {
    switch (use) {
    case BlockUse::Centre:
        return {17, 26, 17, 23, 0, 3, 5, 14};
    case BlockUse::Shops:
        return {9, 16, 11, 14, 0, 0, 2, 4};
    case BlockUse::Terraces:
        return {7, 10, 10, 12, 2.5f, 0, 2, 3};
    case BlockUse::Industry:
        return {22, 40, 18, 30, 5, 9, 1, 1};
    case BlockUse::Beachfront:
        return {20, 30, 14, 17, 6, 10, 4, 8};
    case BlockUse::Suburb:
        return {10, 14, 9, 11, 5, 7, 1, 2};
    case BlockUse::Harbour:
        return {16, 26, 12, 16, 4, 24, 1, 1};
    // Parks, woods, squares and meadows end here; `BuildAlong` sees the zero width and leaves
    // before any dice are thrown.
    default:
        return {0, 0, 0, 0, 0, 0, 0, 0};
    }
}

const Color glass[]{{0.50f, 0.66f, 0.78f}, {0.46f, 0.74f, 0.72f}, {0.72f, 0.80f, 0.86f}};
const Color roofs[]{{0.58f, 0.30f, 0.24f}, {0.38f, 0.39f, 0.43f}, {0.48f, 0.28f, 0.23f}, {0.33f, 0.36f, 0.42f}};
constexpr Color tar{0.40f, 0.40f, 0.43f};

/// The place nearest to the wished one that cuts no window: between two, in a villa's bay without any, below an arch.
float DoorBesideWindows(float half, Row wall, float wished) {
    // The wall is cut into bays of about 3 m, at least two. A brick front with half 5 has
    // floor(3.33 + 0.35) = 3 bays of 3.33 m, so the joints lie at -1.67 and 1.67; a wish of 0.5
    // goes to 1.67.
    const float bays = std::max(2.0f, std::floor(2 * half / BayWidth + 0.35f)), wide = 2 * half / bays;
    // `first` is measured from the left corner: the middle of a bay for villas and arches,
    // otherwise the first joint. Villas skip every second bay. The 0.1 rules out the right corner,
    // which would otherwise count as one more joint.
    const float first = wall == Row::Villa || wall == Row::Arches ? wide / 2 : wide,
                apart = wall == Row::Villa ? 2 * wide : wide, most = std::floor((2 * half - first - 0.1f) / apart);
    // The inner `max` keeps the upper limit from falling below the lower one, which `std::clamp`
    // does not allow.
    return first - half + apart * std::clamp(std::round((wished + half - first) / apart), 0.0f, std::max(most, 0.0f));
}

// Only makes the building; the caller puts it into the city and claims its lot. Parts are stacked
// from the ground up, and the lowest must come first because the door is fitted to its wall.
Building Construct(Dice &dice, const Block &block, const Footprint &area) {
    const BlockUse use = block.use;
    const auto &walls = QuarterOf(block.district).walls;
    Building made;
    made.area = area;
    made.seed = dice.Next();
    const float wished = area.half.x * dice.Real(-0.45f, 0.45f);
    Rule rule = RuleOf(use);
    int floors = dice.Between(rule.floorsLeast, rule.floorsMost);
    // Walls start a little below the ground, so the lowest storey shows 0.2 m less than its
    // height.
    float ground = GroundHeight - 0.2f;
    struct Storeys {
        Footprint part;
        float bottom;
        int count;
        float height;
        Row wall;
        Roof roof;
        Color color, top;
    };
    // Called with braces, so that every compiler throws the dice in the same order.
    auto add = [&](const Storeys &of) {
        // The returned top is the bottom of the next part, which keeps stacked parts free of gaps.
        float end = of.bottom + of.height * static_cast<float>(of.count);
        made.parts.push_back({of.part, of.bottom, end, of.height, of.wall, of.roof, of.color, of.top});
        return end;
    };
    switch (use) {
    case BlockUse::Centre: {
        const Row rows[]{Row::Office, Row::Glass, Row::Office, Row::Hotel, Row::Balconies, Row::Homes};
        Row wall = dice.Pick(rows);
        Color color = dice.Pick(walls);
        // Taken from the seed instead of a further throw, so a glass tower uses as many throws as
        // the others.
        if (wall == Row::Glass) color = glass[made.seed % std::size(glass)];
        // Here `floors` counts only the storeys above the shop, unlike in the other uses with a
        // separate ground floor, where one is taken off.
        const bool setBack = floors > 7; // else the tower's wall goes on where the shop's ends
        float top = add({area, ground, 1, 4.6f, Row::ShopFront, setBack ? Roof::Flat : Roof::None, color, tar});
        made.sign = dice.Below(24);
        Footprint tower = area.Grown(setBack ? -1.6f : 0);
        // From ten floors on the tower has a second step: 14 floors give 14 * 2 / 3 = 9 below and
        // 5 above. Multiplying first matters, as 2 / 3 alone is 0 in whole numbers.
        int low = floors > 9 ? floors * 2 / 3 : floors;
        top = add({tower, top, low, 3.3f, wall, Roof::Flat, color, tar});
        if (low < floors) add({tower.Grown(-2.2f), top, floors - low, 3.3f, wall, Roof::Flat, color, tar});
        break;
    }
    case BlockUse::Shops: {
        const Row rows[]{Row::Homes, Row::TownHouse, Row::Brick, Row::Balconies, Row::Arches};
        Color color = dice.Pick(walls);
        float top = add({area, ground, 1, 3.8f, Row::ShopFront, Roof::None, color, tar});
        made.sign = dice.Below(24);
        // The rule asks for at least two floors, so one is always left above the shop.
        add({area, top, floors - 1, 3.1f, dice.Pick(rows), dice.Chance(45) ? Roof::Gable : Roof::Flat, color,
            dice.Pick(roofs)});
        break;
    }
    case BlockUse::Terraces:
        add({area, ground, floors, 3.0f, dice.Chance(60) ? Row::Brick : Row::TownHouse, Roof::Gable, dice.Pick(walls),
            dice.Pick(roofs)});
        break;
    case BlockUse::Industry:
    case BlockUse::Harbour:
        // A hall is one tall storey; the number of floors thrown above is not used.
        add({area, ground, 1, dice.Real(6.5f, 9.5f), Row::Hall, dice.Chance(50) ? Roof::Saw : Roof::Gable,
            dice.Pick(walls), {0.52f, 0.54f, 0.57f}});
        break;
    case BlockUse::Beachfront: {
        Color color = dice.Pick(walls);
        float top = add({area, ground, 1, 4.2f, Row::Arches, Roof::Flat, color, tar});
        add({area.Grown(-0.8f), top, floors - 1, 3.2f, dice.Chance(60) ? Row::Balconies : Row::Hotel, Roof::Flat, color,
            {0.75f, 0.72f, 0.68f}});
        break;
    }
    default:
        add({area, ground, floors, 2.9f, Row::Villa, dice.Chance(60) ? Roof::Gable : Roof::Hip, dice.Pick(walls),
            dice.Pick(roofs)});
        break;
    }
    // Fitted only now, since the wish was thrown before the wall of the ground floor was known.
    made.door = DoorBesideWindows(area.half.x, made.parts[0].wall, wished);
    return made;
}

/// A hedge or fence between two points, where nobody has to stand or pass.
void Enclose(Growth &growth, Vec2 a, Vec2 b, Thing thing, int variant) {
    float length = glm::length(b - a);
    // Also keeps `Direction` from being asked for two points that coincide.
    if (length < 0.8f) return;
    // Five points from end to end need 0.45 m of room each; if one fails, the whole piece is left
    // out, not shortened.
    for (float at = 0; at <= 1.001f; at += 0.25f)
        if (!growth.Clear(a + (b - a) * at, 0.45f)) return;
    growth.Add(thing, (a + b) * 0.5f, YawTowards(LeftOf(Direction(a, b))), length, variant);
    growth.taken.push_back({(a + b) * 0.5f, Direction(a, b), {length / 2, 0.3f}});
}

/// A way to the door, and something between the garden and the pavement.
void AddFrontGarden(Growth &growth, Dice &dice, const Building &building, float yard) {
    const Footprint &area = building.area;
    // In the house's own measures the front lies at -half.y, and the yard goes on from there to
    // the street.
    float edge = -area.half.y - yard;
    Footprint way{area.At(building.door, -area.half.y - yard / 2), area.right, {0.75f, yard / 2 + 0.1f}};
    growth.patches.push_back({way.Corners(), Surface::Gravel, Walk::NoCars});
    // Entered before the hedges are tried, so they are tested against the path too.
    growth.clear.push_back(way);
    Thing thing = dice.Chance(55) ? Thing::Hedge : Thing::Fence;
    int variant = dice.Below(1000);
    // The path stays even when nothing encloses the garden.
    if (dice.Chance(20)) return;
    // The opening fits the path: its half width of 0.75 and the 0.45 that `Enclose` demands make
    // 1.20, just under 1.25. A wider path needs a wider opening, or both pieces would be refused.
    Enclose(
        growth, area.At(-area.half.x + 0.1f, edge + 0.4f), area.At(building.door - 1.25f, edge + 0.4f), thing, variant);
    Enclose(
        growth, area.At(building.door + 1.25f, edge + 0.4f), area.At(area.half.x - 0.1f, edge + 0.4f), thing, variant);
}

/// The same for the houses that can be entered: ways from their doors to the street, hedges along it.
void AddGardens(Growth &growth, Dice &dice, const Block &block) {
    City &city = growth.city;
    for (const House &house : city.houses) {
        if (!Contains(block.ground, house.parts[0].area.centre)) continue;
        for (const Spot &door : house.doors) {
            // Doors of upper storeys get no path.
            if (door.position.y > 5.2f) continue;
            Vec2 out = FromYaw(door.yaw), from = FromAbove(door.position) + out * 0.5f;
            float far = 0;
            auto blocked = [&](Vec2 place) {
                return std::any_of(city.houses.begin(), city.houses.end(), [&](const House &other) {
                    return std::any_of(other.parts.begin(), other.parts.end(),
                        [&](const Massing &part) { return part.area.IsNear(place, 0.8f); });
                });
            };
            bool free = true;
            // Goes outwards in half metres until it leaves the block, so `far` ends as the length
            // of the path. Meeting a house, or still being inside after 22 m, means no path at
            // all.
            while (free && far < 22 && Contains(block.ground, from + out * far)) {
                far += 0.5f;
                // The first metre is not tested, because the house's own wall is still close to
                // it.
                free = far < 1.5f || !blocked(from + out * far);
            }
            if (!free || far >= 22) continue;
            Footprint way{from + out * (far / 2), -LeftOf(out), {0.8f, far / 2}};
            growth.patches.push_back({way.Corners(), Surface::Gravel, Walk::NoCars});
            growth.clear.push_back(way);
        }
    }
    for (std::size_t s = 0; s < block.sides.size(); s++) {
        if (!city.network.sides[static_cast<std::size_t>(block.sides[s])].Kerb()) continue;
        // Side `s` runs from the corner before it to corner `s`. Adding the size before taking 1
        // off keeps the unsigned index from wrapping: with four corners, side 0 starts at corner
        // 3. The block must lie to the left of that direction.
        Vec2 from = block.ground[(s + block.ground.size() - 1) % block.ground.size()], to = block.ground[s],
             along = Direction(from, to), in = LeftOf(along);
        for (float at = 1.5f, length = glm::length(to - from); at + 4 < length;) {
            // Thrown on its own line because both the end of the hedge and the next start need it.
            float piece = dice.Real(3, 6.5f);
            Enclose(growth, from + along * at + in * 0.45f,
                from + along * std::min(at + piece, length - 1) + in * 0.45f, Thing::Hedge, dice.Below(1000));
            at += piece + dice.Real(0.2f, 3);
        }
    }
}

constexpr int smallShops = 26; // two doors each: all the other doors of the city

/// Opens a small shop on the lot, when one is still wanted.
bool OpenShop(Growth &growth, Dice &dice, Vec2 corner, Vec2 along, const Block &block) {
    City &city = growth.city;
    // The count is both the limit and the number of the new shop, so every shop must carry exactly
    // this name.
    int open = static_cast<int>(std::count_if(
        city.openBuildings.begin(), city.openBuildings.end(), [](const OpenBuilding &b) { return b.name == "Shop"; }));
    // Once the limit is reached, the `||` leaves before the dice are thrown. On false the lot goes
    // to an ordinary house.
    if (open >= smallShops || !dice.Chance(28)) return false;
    OpenBuilding shop = Furnish(FindFloorPlan("Shop"), corner + along * 4.4f + LeftOf(along) * 4.6f, along);
    if (!Inside(shop.area, block.ground) || !growth.Free(shop.area.Grown(0.2f))) return false;
    shop.name = "Shop";
    shop.color = dice.Pick(QuarterOf(block.district).walls);
    shop.seed = dice.Next();
    // The shop itself is only the ground floor; the flats above are an ordinary building without a
    // front, starting just over the shop's ceiling.
    Building above;
    above.area = shop.area;
    above.front = false;
    float bottom = FloorHeight + shop.plan->height + 0.15f;
    above.parts.push_back({shop.area.Grown(0.1f), bottom, bottom + 3.1f * static_cast<float>(shop.plan->floorsAbove),
        3.1f, Row::Homes, Roof::Gable, shop.color, dice.Pick(roofs)});
    city.buildings.push_back(above);
    growth.taken.push_back(shop.area);
    for (DoorPlace &door : shop.doors) {
        // Gives each shop its own pair of numbers: with three shops already open, the doors are
        // moved up by 6.
        door.element += 2 * open;
        growth.Keep(FromAbove(door.outside.position), 1.2f);
        city.noParking.push_back(OnGround(FromAbove(door.outside.position), GroundHeight));
    }
    // Must come last, as moving empties `shop`, whose area, plan and doors are read above.
    city.openBuildings.push_back(std::move(shop));
    return true;
}

void BuildAlong(Growth &growth, Dice &dice, const Block &block, std::size_t s) {
    const Side &side = growth.city.network.sides[static_cast<std::size_t>(block.sides[s])];
    Rule rule = RuleOf(block.use);
    if (!side.Kerb() || rule.widthMost == 0) return;
    Vec2 from = block.ground[(s + block.ground.size() - 1) % block.ground.size()], to = block.ground[s];
    Vec2 along = Direction(from, to), in = LeftOf(along);
    float length = glm::length(to - from), at = 0;
    bool shops = block.use == BlockUse::Shops || block.use == BlockUse::Centre;
    // `at` is the distance from the first corner, and every way through the loop increases it, so
    // the walk comes to an end.
    while (at < length - static_cast<float>(rule.widthLeast)) {
        if (shops && OpenShop(growth, dice, from + along * at, along, block)) {
            // Belongs with the 4.4 m at which `OpenShop` sets the shop; change them together.
            at += 8.9f;
            continue;
        }
        auto width = static_cast<float>(dice.Between(rule.widthLeast, rule.widthMost));
        auto depth = static_cast<float>(dice.Between(rule.depthLeast, rule.depthMost));
        // In a closed row the last house takes the remainder if nothing else would fit there. With
        // 12 m left in a terrace, a width of 8 would leave 4, less than the least 7, so the house
        // becomes 12 wide; more than 13 m would be too much to stretch.
        if (length - at - width < static_cast<float>(rule.widthLeast) &&
            length - at <= static_cast<float>(rule.widthMost) * 1.3f && rule.gapMost == 0)
            width = length - at;
        // The 0.02 on each side leaves 4 cm between neighbours in a row, so they do not count as
        // overlapping, and 0.05 keeps the front off the block's edge.
        Footprint lot{from + along * (at + width / 2) + in * (rule.yard + depth / 2 + 0.05f), along,
            {width / 2 - 0.02f, depth / 2}};
        // Loose houses want a metre around them; in closed rows that would forbid every neighbour.
        Footprint room = rule.gapMost > 2 ? lot.Grown(1) : lot;
        if (!Inside(lot, block.ground) || !growth.Free(room)) {
            // Tries again a little further on, with newly thrown measures.
            at += 1.5f;
            continue;
        }
        growth.city.buildings.push_back(Construct(dice, block, lot));
        growth.taken.push_back(lot);
        // The reference to the last building stays good because laying out a garden adds no
        // buildings.
        if (rule.yard > 1 && block.use != BlockUse::Industry && block.use != BlockUse::Harbour)
            AddFrontGarden(growth, dice, growth.city.buildings.back(), rule.yard);
        // Halved in whole numbers: a suburb's 7 gives gaps from 3 to 7 m.
        at += width + static_cast<float>(dice.Between(rule.gapMost / 2, rule.gapMost));
    }
}

/// Trees and whatever else stands about in a block.
void Scatter(Growth &growth, Dice &dice, const Block &block) {
    struct Kind {
        Thing thing;
        float every; // square metres for each
        // Distance in metres to the block's edge and to what is already there.
        float room;
    };
    std::vector<Kind> kinds;
    switch (block.use) {
    case BlockUse::Park:
        kinds = {{Thing::Tree, 190, 2.2f}, {Thing::Bush, 420, 1.2f}, {Thing::Bench, 1600, 1.5f}};
        break;
    case BlockUse::Woods:
        kinds = {{Thing::Pine, 110, 1.8f}, {Thing::Tree, 420, 2}, {Thing::Rock, 700, 2}};
        break;
    case BlockUse::Suburb:
        kinds = {{Thing::Tree, 320, 2.2f}, {Thing::Bush, 240, 1.3f}};
        break;
    case BlockUse::Terraces:
        kinds = {{Thing::Tree, 380, 2.4f}, {Thing::Bush, 500, 1.2f}};
        break;
    case BlockUse::Shops:
        kinds = {{Thing::Tree, 300, 2.4f}, {Thing::Bush, 700, 1.2f}};
        break;
    case BlockUse::Centre:
        kinds = {{Thing::Tree, 800, 2.4f}, {Thing::Planter, 1500, 2}};
        break;
    case BlockUse::Square:
        kinds = {{Thing::Tree, 260, 2.4f}, {Thing::Bench, 420, 1.6f}, {Thing::Planter, 600, 2}};
        break;
    case BlockUse::Industry:
        kinds = {{Thing::Container, 420, 4.5f}, {Thing::Tank, 2600, 5.5f}};
        break;
    case BlockUse::Harbour:
        kinds = {{Thing::Container, 170, 4.2f}, {Thing::Crane, 5200, 9}};
        break;
    case BlockUse::Beachfront:
        kinds = {{Thing::Palm, 190, 1.8f}, {Thing::Bush, 500, 1.2f}};
        break;
    case BlockUse::Meadow:
        kinds = {{Thing::Tree, 420, 2.2f}, {Thing::Bush, 380, 1.2f}, {Thing::Rock, 1500, 1.8f}};
        break;
    }
    Vec2 low = block.ground[0], high = low;
    for (Vec2 corner : block.ground)
        low = glm::min(low, corner), high = glm::max(high, corner);
    // Tries are counted for the surrounding box, and those outside the block are dropped, so
    // slanted blocks are filled as densely as square ones. A suburb's box of 8000 square metres
    // gives 8000 / 320 = 25 tries for trees, fewer of which succeed.
    float box = (high.x - low.x) * (high.y - low.y);
    bool rows = block.use == BlockUse::Industry || block.use == BlockUse::Harbour;
    for (const Kind &kind : kinds)
        for (int i = 0, many = static_cast<int>(box / kind.every); i < many; i++) {
            Vec2 place{dice.Real(low.x, high.x), dice.Real(low.y, high.y)};
            float yaw = rows ? static_cast<float>(dice.Below(2)) * 90 : dice.Real(0, 360),
                  size = dice.Real(0.8f, 1.25f);
            // Everything is thrown before the place is judged, so a refused try uses as many
            // throws as a successful one.
            int variant = dice.Below(1000);
            if (!Contains(block.ground, place) || DistanceToEdge(block.ground, place) < kind.room ||
                !growth.Clear(place, kind.room))
                continue;
            float height = BlockHeight(growth.city, block, place);
            if (height < 1.5f) continue; // in the lake
            growth.Add(kind.thing, place, yaw, size, variant);
            // `Add` has just put it last in the list, at the height of flat ground.
            growth.city.things.back().position.y = height;
            // Claims half the room to each side, while the next thing brings its own full
            // distance: two trees with 2.2 stand at least 1.1 + 2.2 = 3.3 m apart.
            growth.taken.push_back({place, {1, 0}, {kind.room / 2, kind.room / 2}});
        }
}

/// Stalls round the fountain, each towards those who come from the street.
void AddMarket(Growth &growth, Vec2 middle) {
    constexpr float far = 10.5f;
    for (int stall = 0; stall < 6; stall++) {
        // Six places 60 degrees apart on a ring, so neighbours' centres are 10.5 m from each
        // other. A stall's inner edge is 9 m out, which leaves a way round the fountain's 5 m.
        const Vec2 out = FromYaw(30 + 60.0f * static_cast<float>(stall)), place = middle + out * far;
        const Footprint area{place, LeftOf(out), {1.8f, 1.5f}};
        // A blocked place stays empty; the other stalls do not move up.
        if (!growth.Free(area)) continue;
        growth.Add(Thing::Stall, place, YawTowards(out), 1, stall);
        growth.taken.push_back(area);
    }
}

}

void GrowBlocks(Growth &growth) {
    for (std::size_t b = 0; b < growth.city.network.blocks.size(); b++) {
        const Block &block = growth.city.network.blocks[b];
        // Each block has its own dice, so a change in the throws of one does not shift those of
        // the next. Blocks still depend on their order through the taken ground and the number of
        // shops.
        Dice dice(ThePlan().seed * 31 + b);
        for (std::size_t s = 0; s < block.sides.size(); s++)
            BuildAlong(growth, dice, block, s);
        if (block.use == BlockUse::Suburb) AddGardens(growth, dice, block);
        if (block.use == BlockUse::Square) {
            // Entered before the fountain is tried, so fountain, stalls and trees all keep off.
            if (Contains(block.ground, ChristmasTree)) // with a snow cannon on each side
                growth.clear.push_back({ChristmasTree - Vec2(0, 4), {1, 0}, {11, 5.8f}});
            // The mean of the corners. If it is not clear for 5 m around, the square gets neither
            // fountain nor market.
            Vec2 middle{0, 0};
            for (Vec2 corner : block.ground)
                middle += corner / static_cast<float>(block.ground.size());
            if (growth.Clear(middle, 5)) {
                growth.Add(Thing::Fountain, middle);
                growth.taken.push_back({middle, {1, 0}, {5, 5}});
                AddMarket(growth, middle);
            }
        }
        // Comes last, so trees and the rest only take ground that nothing else wanted.
        Scatter(growth, dice, block);
    }
}

}
