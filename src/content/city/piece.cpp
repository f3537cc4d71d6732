/*
 * Builds the city in square pieces, with the meshes, colliders and lights that belong to each.
 * Sorted assigns the city's contents to pieces once, and MakePiece then lets the Add functions
 * fill one Piece. Far views, shadow meshes and solids are drawn at once, while most near views are
 * stored in nearForms as drawing functions under an empty mesh as key, for DrawNearForm to run
 * later. These functions hold references into the city and the sorted contents, which must outlive
 * the piece. Finish comes last, prepares the colliders and drops what is no longer needed. The sea
 * and its bed are made whole, outside the pieces.
 */
#include "content/city/piece.h"

#include "content/businesses/inside.h"
#include "content/businesses/props.h"
#include "content/city/brush.h"
#include "content/city/doors.h"
#include "content/city/shop_windows.h"
#include "core/layers.h"
#include "core/tags.h"
#include "engine/physics.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace content::city {

namespace {

// Pieces are numbered row by row. Places beyond the map are clamped to the nearest piece at the
// rim, so the result is always a valid number.
int PieceAt(Vec2 place) {
    int column = static_cast<int>(std::floor((place.x - FirstPiece.x) / PieceSize)),
        row = static_cast<int>(std::floor((place.y - FirstPiece.y) / PieceSize));
    return std::clamp(row, 0, PiecesDeep - 1) * PiecesAcross + std::clamp(column, 0, PiecesAcross - 1);
}

/// What belongs to each piece, sorted once.
struct Contents {
    // Indices into the city's lists of the same kind, not copies.
    std::vector<int> ground, buildings, houses, open, things;
};
// Worked out at the first call and then kept, so references into it stay valid. The language lets
// one thread build it while others wait.
const std::vector<Contents> &Sorted() {
    static const std::vector<Contents> sorted = [] {
        std::vector<Contents> pieces(static_cast<std::size_t>(PieceCount()));
        const City &city = TheCity();
        for (std::size_t g = 0; g < city.ground.size(); g++) {
            // MakeSeaBed draws the sea bed as a whole.
            if (city.ground[g].surface == Surface::SeaBed) continue;
            Vec2 low{1e9f, 1e9f}, high = -low;
            for (const GroundPoint &p : city.ground[g].shape)
                low = glm::min(low, FromAbove(p.position)), high = glm::max(high, FromAbove(p.position));
            // A ground goes to each piece that its bounding box touches, and AddGround later cuts
            // it to size. From the pieces of the low and the high corner, division gives the rows
            // and the remainder the columns.
            int first = PieceAt(low), last = PieceAt(high);
            for (int row = first / PiecesAcross; row <= last / PiecesAcross; row++)
                for (int column = first % PiecesAcross; column <= last % PiecesAcross; column++)
                    pieces[static_cast<std::size_t>(row * PiecesAcross + column)].ground.push_back(static_cast<int>(g));
        }
        // Everything but ground goes to a single piece, the one that holds its centre, even if it
        // reaches over the edge. Otherwise it would be drawn and made solid twice.
        auto sort = [&](const auto &list, std::vector<int> Contents::*into, auto place) {
            for (std::size_t i = 0; i < list.size(); i++)
                (pieces[static_cast<std::size_t>(PieceAt(place(list[i])))].*into).push_back(static_cast<int>(i));
        };
        sort(city.buildings, &Contents::buildings, [](const Building &b) { return b.area.centre; });
        sort(city.houses, &Contents::houses, [](const House &h) { return h.parts[0].area.centre; });
        sort(city.openBuildings, &Contents::open, [](const OpenBuilding &b) { return b.area.centre; });
        sort(city.things, &Contents::things, [](const PlacedThing &t) { return FromAbove(t.position); });
        return pieces;
    }();
    return sorted;
}

// AddGround makes one floor mesh for each tag, so surfaces with the same tag share a collider. A
// surface not listed here counts as pavement.
const char *TagOf(Surface surface) {
    switch (surface) {
    case Surface::Asphalt:
    case Surface::Road:
    case Surface::NarrowRoad:
    case Surface::Zebra:
    case Surface::StopLine:
        return game::tag::Road;
    case Surface::Grass:
    case Surface::Woods:
        return game::tag::Grass;
    case Surface::Sand:
    case Surface::Gravel:
        return game::tag::Sand;
    case Surface::Planks:
        return game::tag::Wood;
    default:
        return game::tag::Pavement;
    }
}

void AddSolid(engine::Mesh &mesh, const Footprint &area, float bottom, float top) {
    Brush{mesh}.Box(area, bottom, top, {}, true, bottom > GroundHeight + 0.5f);
}

void AddSolid(engine::Mesh &mesh, engine::Mesh &panes, const OpenBuilding &building) {
    // The floor slab, the roof slab, then walls, fittings and obstacles. Glass goes to a mesh of
    // its own, so that panes can be told apart from walls.
    float floor = FloorHeight, top = floor + building.plan->height;
    AddSolid(mesh, building.area, GroundHeight - 0.3f, floor);
    AddSolid(mesh, building.area, top, top + 0.15f);
    for (const InnerWall &wall : building.walls) {
        // The height at which the solid part of a wall begins. Plain walls start a little below
        // the floor, so that no slit stays open; doors and openings keep just the part above them,
        // from 2.25 over the floor in the case of a door.
        float from = floor - 0.1f;
        if (IsDoor(wall.kind)) from = floor + 2.25f;
        if (wall.kind == 'O') from = floor + OpeningHeight;
        if (wall.kind == 'V') from = floor + VaultHeight;
        // Walls are lengthened by 0.1 at both ends, so that they overlap where they meet at a
        // corner.
        const Footprint area{
            (wall.a + wall.b) * 0.5f, Direction(wall.a, wall.b), {glm::length(wall.b - wall.a) / 2 + 0.1f, 0.12f}};
        // A window is solid up to 0.7, glass from there to 2.6 and solid again above.
        if (wall.kind == 'W') { // as it is drawn
            AddSolid(mesh, area, from, floor + 0.7f);
            AddSolid(panes, area, floor + 0.7f, floor + 2.6f);
            from = floor + 2.6f;
        }
        AddSolid(mesh, area, from, top);
    }
    // Fittings are a little smaller here than their outline, by 0.15 at the edges.
    for (const Fitting &fitting : building.fittings)
        AddSolid(mesh, fitting.area.Grown(-0.15f), floor, floor + HeightOf(fitting.kind, building.plan->height));
    for (const Obstacle &obstacle : ObstaclesOf(building))
        AddSolid(mesh, obstacle.area, GroundHeight - 0.1f, floor + obstacle.height);
}

void LightFronts(Piece &piece, const Contents &contents) {
    constexpr float apart = 11, high = 2.7f, before = 0.5f; // metres
    const City &city = TheCity();
    for (int b : contents.buildings) {
        const Building &building = city.buildings[static_cast<std::size_t>(b)];
        if (!HasShop(building)) continue;
        const Footprint &area = building.area;
        // About one light for each 11 metres of front and at least one. A front 30 wide gives 30 /
        // 11, rounded to 3, and the lights stand at -10, 0 and 10 from its middle.
        const int count = std::max(1, static_cast<int>(std::lround(area.half.x * 2 / apart)));
        for (int i = 0; i < count; i++) {
            const float across = area.half.x * (static_cast<float>(2 * i + 1) / static_cast<float>(count) - 1);
            // The last value can be true for one light of a building at most: the middle one of an
            // odd number, where the seed is divisible by 17.
            piece.lights.push_back({OnGround(area.At(across, -area.half.y - before), GroundHeight + high),
                YawTowards(-area.Back()), false, count % 2 == 1 && i == count / 2 && building.seed % 17 == 0});
        }
    }
    for (int o : contents.open) {
        const OpenBuilding &open = city.openBuildings[static_cast<std::size_t>(o)];
        for (const DoorPlace &door : open.doors)
            if (const Vec2 out = FromYaw(door.yaw); !open.area.Contains(FromAbove(door.outside.position)))
                piece.lights.push_back(
                    {OnGround(FromAbove(door.hinge) - LeftOf(out) * (door.width / 2) + out * 0.9f, GroundHeight + high),
                        door.yaw, true});
    }
}

/// In small squares, since they are worth their triangles close by only.
void AddShopWindows(Piece &piece, const Contents &contents, Vec2 corner) {
    // A bay 60 and 10 metres from the corner falls into square (2, 0), whose middle is at 62.5 and
    // 12.5. A building may reach over the edge of its piece, so square numbers can be negative
    // too.
    constexpr float square = 25; // metres
    std::map<std::pair<int, int>, std::vector<ShopBay>> squares;
    const City &city = TheCity();
    for (int b : contents.buildings)
        for (const ShopBay &bay : ShopBaysOf(city, city.buildings[static_cast<std::size_t>(b)])) {
            const Vec2 within = glm::floor((bay.Middle() - corner) / square);
            squares[{static_cast<int>(within.x), static_cast<int>(within.y)}].push_back(bay);
        }
    for (auto &[place, bays] : squares) {
        const auto mesh = std::make_shared<engine::Mesh>();
        piece.shopWindows.emplace_back(
            OnGround(corner + Vec2(place.first, place.second) * square + square / 2, GroundHeight), mesh);
        // The bays move into the drawing function, since the map they come from ends with this
        // call. The mesh stays empty and serves as the key.
        piece.nearForms[mesh].emplace_back([bays = std::move(bays)](engine::Mesh &into) {
            for (const ShopBay &bay : bays)
                DrawShopBay(bay, into);
        });
    }
}

/// Whoever leaves the road for a moment is not caught at a garden or by what stands before a shop.
bool HoldsCars(Thing thing) {
    // The answer picks the layer in AddThings: what does not hold cars goes to the hedge layer. A
    // thing not listed here holds them.
    switch (thing) {
    case Thing::Hedge:
    case Thing::Fence:
    case Thing::Hydrant:
    case Thing::Bollards:
    case Thing::BicycleStand:
    case Thing::FlowerTub:
    case Thing::CafeTable:
    case Thing::FruitCrates:
    case Thing::ChalkBoard:
        return false;
    default:
        return true;
    }
}

/// What a bullet leaves on it.
const char *SurfaceOf(Thing thing) {
    // Together with the layer and whether the thing fades, this tag decides which solid mesh a
    // thing shares.
    switch (thing) {
    case Thing::Tree:
    case Thing::Pine:
    case Thing::Palm:
    case Thing::Fence:
    case Thing::Boat:
    case Thing::Kiosk:
    case Thing::CafeTable:
    case Thing::FruitCrates:
    case Thing::ChalkBoard:
    case Thing::Stall:
        return game::tag::Wood;
    case Thing::Hydrant:
    case Thing::Pump:
    case Thing::Charger:
    case Thing::Canopy:
    case Thing::Container:
    case Thing::Crane:
    case Thing::Tank:
    case Thing::BicycleStand:
    case Thing::Bollards:
        return game::tag::Metal;
    case Thing::Hedge:
        return game::tag::Grass;
    default:
        return game::tag::Untagged;
    }
}

/// `contents` and what they name stay for ever.
void AddThings(Piece &piece, const Contents &contents) {
    const City &city = TheCity();
    // The meshes must exist before the lines below, which use three of them as keys of nearForms.
    // Those three stay empty here; the others are filled at once.
    for (MeshPtr *mesh :
        {&piece.things, &piece.thingShade, &piece.fixtures, &piece.fixtureShade, &piece.trees, &piece.farTrees})
        *mesh = std::make_shared<engine::Mesh>();
    // All three references are held at the same time, so nearForms must not move its entries when
    // another is added.
    auto &fixtures = piece.nearForms[piece.fixtures], &trees = piece.nearForms[piece.trees],
         &farTrees = piece.nearForms[piece.farTrees];
    // Copied into two drawing functions that run after this call. What it captures is therefore
    // the lasting city and contents, not the piece.
    const auto drawAwnings = [&city, &contents](engine::Mesh &mesh, bool near) {
        for (int b : contents.buildings) // with the trees, which open before the camera
            DrawAwning(city.buildings[static_cast<std::size_t>(b)], mesh, near);
        for (int o : contents.open)
            DrawAwnings(city.openBuildings[static_cast<std::size_t>(o)], mesh, near);
    };
    trees.emplace_back([drawAwnings](engine::Mesh &mesh) { drawAwnings(mesh, true); });
    farTrees.emplace_back([drawAwnings](engine::Mesh &mesh) { drawAwnings(mesh, false); });
    drawAwnings(*piece.whole, false);
    drawAwnings(*piece.shade, false);
    // Counts the entries in the mesh's first part, which grow as things are drawn into it.
    const auto cornersOf = [](const MeshPtr &mesh) { return static_cast<int>(mesh->parts[0].size()); };
    for (int t : contents.things) {
        const PlacedThing &thing = city.things[static_cast<std::size_t>(t)];
        const Vec2 place = FromAbove(thing.position);
        switch (thing.thing) {
        case Thing::Tree:
        case Thing::Pine:
        case Thing::Palm:
        case Thing::Container: // seen from afar
        case Thing::Crane:
        case Thing::Tank:
        case Thing::Canopy:
        case Thing::Boat:
            trees.emplace_back([&thing](engine::Mesh &mesh) { DrawThing(thing, mesh, true); });
            farTrees.emplace_back([&thing](engine::Mesh &mesh) { DrawThing(thing, mesh, false); });
            DrawThing(thing, *piece.whole, false);
            DrawTreeShade(thing, *piece.shade);
            // A bed is drawn round broad-leaved trees that stand on paving or in a yard, not round
            // pines or palms. It belongs to the fixtures, so it shows with them and not with the
            // tree.
            if (const Ground *below = thing.thing == Thing::Tree ? city.GroundAt(place) : nullptr;
                below && (below->surface == Surface::Pavement || below->surface == Surface::Square ||
                             below->surface == Surface::Yard))
                fixtures.emplace_back([&thing](engine::Mesh &mesh) { DrawTreeBed(thing, mesh); });
            break;
        default: {
            // Things that cannot break share one near mesh. Leaving the switch here leads on to
            // the solid parts below.
            if (!Breaks(thing.thing)) {
                fixtures.emplace_back([&thing](engine::Mesh &mesh) { DrawThing(thing, mesh, true); });
                DrawThingShade(thing, *piece.fixtureShade);
                break;
            }
            // Remembers where this thing begins in both shared meshes, so that it can be taken out
            // alone when it breaks. If the list grows from 90 to 126 entries, the range is 90 with
            // a count of 36.
            const int first = cornersOf(piece.things), firstShade = cornersOf(piece.thingShade);
            DrawThing(thing, *piece.things, true);
            DrawThingShade(thing, *piece.thingShade);
            // The three lists must grow together: the same index names the thing, its range in the
            // mesh and its range in the shade.
            piece.breakable.push_back(&thing);
            piece.breakableTriangles.push_back({first, cornersOf(piece.things) - first});
            piece.breakableShades.push_back({firstShade, cornersOf(piece.thingShade) - firstShade});
            continue; // solid by itself, until it falls
        }
        }
        for (const SolidPart &part : SolidPartsOf(thing)) {
            // Things alike in layer, tag and fading share one mesh and so later one collider.
            MeshPtr &solid = piece.solidThings[{HoldsCars(thing.thing) ? game::layer::Default : game::layer::Hedge,
                SurfaceOf(thing.thing), Fades(thing.thing)}];
            if (!solid) solid = std::make_shared<engine::Mesh>();
            AddSolid(*solid, part.area, part.bottom, part.top);
        }
    }
}

}

/// Between furniture and the wall beside it: whoever squeezed in there would not get out again.
static void CloseGaps(const OpenBuilding &building, std::vector<Obstacle> &obstacles) {
    const std::vector<std::string_view> &plan = building.plan->rows;
    // The outermost letters are left out, so that all four neighbours exist. The width is taken
    // from the first row, so the rows must be equally long.
    for (int row = 1; row + 1 < static_cast<int>(plan.size()); row++)
        for (int column = 1; column + 1 < static_cast<int>(plan[0].size()); column++) {
            const auto letter = [&](int across, int down) {
                return plan[static_cast<std::size_t>(row + down)][static_cast<std::size_t>(column + across)];
            };
            const char here = letter(0, 0);
            // Furniture is a capital letter that is no wall. Its neighbour must be a closed wall:
            // doors and openings have to stay passable.
            if (here < 'A' || here > 'Z' || IsWall(here)) continue;
            for (const auto &[across, down] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
                const char beside = letter(across, down);
                if (!IsWall(beside) || IsDoor(beside) || beside == 'O' || beside == 'V') continue;
                // The block lies halfway between the two letters. Furniture in column 4 beside a
                // wall in column 5 gives 4.5. It is 0.6 deep towards the wall and 0.9 wide along
                // it, and as high as the furniture.
                const Spot gap = building.OnLetter(static_cast<float>(column) + static_cast<float>(across) / 2,
                    static_cast<float>(row) + static_cast<float>(down) / 2);
                const Vec2 half = across ? Vec2(0.3f, 0.45f) : Vec2(0.45f, 0.3f);
                obstacles.push_back(
                    {{FromAbove(gap.position), building.area.right, half}, HeightOf(here, building.plan->height)});
            }
        }
}

// CloseGaps adds to the finished list, so whoever asks for the obstacles also gets the filled
// gaps.
std::vector<Obstacle> ObstaclesOf(const OpenBuilding &building) {
    std::vector<Obstacle> all = LooseFurniture(building), before = BeforeFront(building);
    all.insert(all.end(), before.begin(), before.end());
    CloseGaps(building, all);
    return all;
}

// Half the width, the full height and half the depth. Zero height means nothing solid; cranes and
// canopies end there as well, because SolidPartsOf puts them together from several boxes.
Vec3 SolidSize(const PlacedThing &thing) {
    switch (thing.thing) {
    case Thing::LampA:
    case Thing::LampB:
    case Thing::LampC:
    case Thing::TrafficLight:
        return {0.12f, 3.5f, 0.12f};
    case Thing::Bench:
        return {0.9f, 0.5f, 0.3f};
    case Thing::MailBox:
        return {0.24f, 1.3f, 0.2f};
    case Thing::PhoneBox:
        return {0.5f, 2.4f, 0.5f};
    case Thing::BlueBin:
    case Thing::RedBin:
        return {0.3f, 1, 0.3f};
    case Thing::Hydrant:
        return {0.16f, 0.8f, 0.16f};
    case Thing::Tree:
    case Thing::Pine:
    case Thing::Palm:
        return {0.2f, 3, 0.2f};
    case Thing::Hedge:
        return {thing.size / 2, 0.95f, 0.3f};
    case Thing::Fence:
        return {thing.size / 2, 1, 0.06f};
    case Thing::Planter:
        return {0.8f, 1.2f, 0.8f}; // with its bushes, or cars come to lie on it
    case Thing::Fountain:
        return {3.2f, 0.6f, 3.2f};
    case Thing::Pump:
        return {0.4f, 2, 0.5f};
    case Thing::Charger:
        return {0.3f, 2, 0.3f};
    case Thing::Container:
        // The number of containers on top of each other is drawn from the variant, so it depends
        // on the thing and not on the moment of the call. Two of them are 5.2 high.
        return {1.25f, 2.6f * static_cast<float>(Dice(static_cast<std::uint64_t>(thing.variant)).Between(1, 3)), 3.05f};
    case Thing::Tank:
        return {3.8f, 7.5f, 3.8f};
    case Thing::Rock:
        return {0.8f * thing.size, 0.9f * thing.size, 0.8f * thing.size};
    case Thing::Kiosk:
        return {1.8f, 2.8f, 1.3f};
    case Thing::Boat:
        return {1.2f, 0.6f, 3.5f};
    case Thing::Wall:
        return {thing.size / 2, 2.2f, 0.2f};
    case Thing::FlowerTub:
        return {0.36f, 0.8f, 0.36f};
    case Thing::CafeTable:
        return {0.85f, 0.75f, 0.36f};
    case Thing::FruitCrates:
        return {0.76f, 0.9f, 0.45f};
    case Thing::ChalkBoard:
        return {0.3f, 1, 0.2f};
    case Thing::BicycleStand:
        return {1.8f, 0.9f, 0.22f};
    case Thing::Bollards:
        return {0.76f, 0.85f, 0.08f};
    case Thing::Stall:
        return {1.45f, 1.2f, 0.8f};
    default:
        return {0, 0, 0};
    }
}

/// With slanting ends that reach into the wall behind it: whoever runs along the houses slips by.
static void AddBeforeWall(std::vector<SolidPart> &parts, const PlacedThing &thing, Vec2 right, Vec3 size) {
    constexpr float Overhang = 0.3f; // metres of it that the slant cuts off
    // The thing's wall vector leads from the thing to the wall, so out points away from the wall
    // and foot lies on it.
    const Vec2 out = Direction(thing.wall, {0, 0}), along = LeftOf(out), foot = FromAbove(thing.position) + thing.wall;
    // Half the extent of the turned box in one direction. This makes the shape right for things
    // that do not stand parallel to the wall.
    const auto reach = [&](Vec2 way) {
        return std::abs(glm::dot(way, right)) * size.x + std::abs(glm::dot(way, LeftOf(right))) * size.z;
    };
    // A cafe table parallel to a wall 0.5 away reaches 0.5 + 0.36 = 0.86 from it, and its straight
    // part is 0.85 - 0.3 = 0.55 to either side. The lower bound keeps narrow things from getting
    // no width.
    const float far = glm::length(thing.wall) + reach(out), half = std::max(reach(along) - Overhang, 0.05f),
                low = thing.position.y - 0.3f, high = thing.position.y + size.y;
    parts.push_back({{foot + out * (far / 2), along, {half, far / 2}}, low, high});
    for (const float side : {-half, half})
        parts.push_back({{foot + along * side, Direction({0, 0}, along + out), Vec2(far, far) * 0.7071f}, low, high});
}

std::vector<SolidPart> SolidPartsOf(const PlacedThing &thing) {
    const Vec2 place = FromAbove(thing.position), right = -LeftOf(FromYaw(thing.yaw));
    const float foot = thing.position.y;
    std::vector<SolidPart> parts;
    if (thing.thing == Thing::Crane) {
        // Four legs, with room to pass between them.
        for (float x : {-5.0f, 5.0f})
            for (float z : {-4.0f, 4.0f})
                parts.push_back({{place + right * x + LeftOf(right) * z, right, {0.45f, 0.45f}}, foot, foot + 18});
    } else if (thing.thing == Thing::Canopy) {
        for (float x : {-4.4f, 4.4f})
            parts.push_back({{place + right * x, right, {0.18f, 0.18f}}, foot, foot + 4.7f});
        // Two posts and a roof above them; below 4.7 the way between the posts stays open.
        parts.push_back({{place, right, {6.5f, 4}}, foot + 4.7f, foot + 5.4f});
    } else if (const Vec3 size = SolidSize(thing); thing.wall != Vec2(0, 0)) {
        AddBeforeWall(parts, thing, right, size);
    } else if (size.y > 0) {
        // Goes 0.3 into the ground, so that no gap opens where the ground slopes.
        parts.push_back({{place, right, {size.x, size.z}}, foot - 0.3f, foot + size.y});
    }
    return parts;
}

int PieceCount() { return PiecesAcross * PiecesDeep; }

// The row comes first, then the column: with eight pieces to a row, number 21 is "City 2 5".
std::string PieceName(int piece) {
    return "City " + std::to_string(piece / PiecesAcross) + " " + std::to_string(piece % PiecesAcross);
}

// Undoes PieceAt: the remainder gives the column and the whole division the row.
Vec3 PieceMiddle(int piece) {
    Vec2 corner = FirstPiece + Vec2(piece % PiecesAcross, piece / PiecesAcross) * PieceSize;
    return OnGround(corner + Vec2(PieceSize / 2, PieceSize / 2), GroundHeight);
}

// Nothing but sea bed, or nothing at all, lies there. A number out of range throws, here as in
// MakePiece.
bool PieceIsEmpty(int piece) { return Sorted().at(static_cast<std::size_t>(piece)).ground.empty(); }

/// Gives back the room that a mesh has left for more.
static void Fit(engine::Mesh &mesh) {
    const auto fit = [](auto &...lists) { (lists.shrink_to_fit(), ...); };
    fit(mesh.positions, mesh.normals, mesh.places, mesh.colors);
    for (auto &part : mesh.parts)
        part.shrink_to_fit();
}

/// Nobody sees it itself.
static void ThrowsShadows(engine::Mesh &mesh) {
    // Positions and triangles are enough for shadows. Emptying a list need not give back its
    // memory, so the callers run Fit afterwards.
    mesh.normals = {};
    mesh.places = {};
    mesh.colors = {};
}

/// Nobody changes it any more.
static void Finish(engine::Mesh &mesh) {
    // Meant for meshes that have all their triangles. Fit and the bounds would have to be repeated
    // after a change.
    mesh.keepsVertices = false;
    Fit(mesh);
    mesh.Bounds(); // reckoned here, beside the game
}

/// The ground, cut at the edges. Pieces at the rim of the map keep what lies beyond.
static void AddGround(Piece &piece, const Contents &contents, int number, Vec2 low, Vec2 high) {
    const City &city = TheCity();
    // Each cut keeps what lies to the left of the given direction: upwards along the high edge,
    // that is the side with smaller x. Neighbouring pieces cut at the same line, so a ground
    // shared by them is drawn without overlap.
    const auto partOf = [low, high, column = number % PiecesAcross, row = number / PiecesAcross](const Ground &ground) {
        GroundShape shape = ground.shape;
        if (column > 0) shape = Cut(shape, low, {0, -1});
        if (column < PiecesAcross - 1) shape = Cut(shape, high, {0, 1});
        if (row > 0) shape = Cut(shape, low, {1, 0});
        if (row < PiecesDeep - 1) shape = Cut(shape, high, {-1, 0});
        return shape;
    };
    // Draws later, so it keeps its own copy of partOf and the corners. Joints, borders and
    // markings are added just here and are missing from the far view.
    piece.nearForms[piece.ground].emplace_back([&city, &contents, partOf, low, high](engine::Mesh &mesh) {
        for (int g : contents.ground) {
            const Ground &ground = city.ground[static_cast<std::size_t>(g)];
            const GroundShape shape = partOf(ground);
            if (shape.size() < 3) continue;
            DrawGround(city, ground, shape, mesh);
            if (ground.surface == Surface::Yard) DrawJoints(ground, shape, mesh);
            if (ground.surface == Surface::Pavement) DrawBorder(ground, shape, mesh);
            DrawLanes(ground, shape, mesh);
        }
        DrawPaving(city, low, high, mesh);
        DrawMarkings(city, low, high, mesh);
    });
    // The key is a string_view, so that tags are compared by their text and not by their address.
    std::map<std::string_view, std::pair<const char *, MeshPtr>> floors;
    for (int g : contents.ground) {
        const Ground &ground = city.ground[static_cast<std::size_t>(g)];
        const GroundShape shape = partOf(ground);
        // After cutting, a ground whose box touched the piece may have no area left in it.
        if (shape.size() < 3) continue;
        const char *tag = TagOf(ground.surface);
        auto &floor = floors[tag];
        if (!floor.second) floor = {tag, std::make_shared<engine::Mesh>()};
        for (const MeshPtr &mesh : {piece.whole, floor.second})
            DrawGround(city, ground, shape, *mesh);
        DrawLanes(ground, shape, *piece.whole);
    }
    DrawPaving(city, low, high, *piece.whole);
    for (auto &[name, floor] : floors)
        piece.floors.push_back(floor);
}

// Gives walls an empty mesh, ready to fill, and leaves near, far, inside and panes unset.
static PieceHouses HousesAround(Vec2 middle) {
    PieceHouses houses;
    houses.middle = OnGround(middle, GroundHeight);
    houses.walls = std::make_shared<engine::Mesh>();
    return houses;
}

/// In quarters, so that each is near its own middle.
static void AddHouses(Piece &piece, const Contents &contents, Vec2 low) {
    const City &city = TheCity();
    std::map<int, PieceHouses> quarters;
    const auto quarterOf = [&](Vec2 place) -> PieceHouses & {
        // With pieces of 100, a place 70 and 20 from the corner gives 1.4 and 0.4, so column 1,
        // row 0 and a middle at 75 and 25. Places beyond the edge fall to the nearest quarter.
        const Vec2 within = (place - low) / (PieceSize / 2);
        const int column = within.x >= 1, row = within.y >= 1;
        PieceHouses &quarter = quarters[column + 2 * row];
        // A quarter is made when something first falls into it; the missing near mesh shows that
        // it is new.
        if (!quarter.near) {
            quarter = HousesAround(
                low +
                Vec2(static_cast<float>(column) * 0.5f + 0.25f, static_cast<float>(row) * 0.5f + 0.25f) * PieceSize);
            quarter.near = std::make_shared<engine::Mesh>();
        }
        return quarter;
    };
    for (int b : contents.buildings) {
        const Building &building = city.buildings[static_cast<std::size_t>(b)];
        PieceHouses &quarter = quarterOf(building.area.centre);
        piece.nearForms[quarter.near].emplace_back(
            [&building](engine::Mesh &mesh) { DrawBuilding(building, mesh, true); });
        for (const MeshPtr &mesh : {piece.whole, piece.shade})
            DrawBuilding(building, *mesh, false);
        // The walls of shared quarters come from the simple boxes of the building, not from the
        // drawn mesh.
        for (const Massing &part : building.parts)
            AddSolid(*quarter.walls, part.area, part.bottom, part.top);
    }
    for (int h : contents.houses) {
        const House &house = city.houses[static_cast<std::size_t>(h)];
        piece.nearForms[quarterOf(house.parts[0].area.centre).near].emplace_back(
            [&house](engine::Mesh &mesh) { DrawHouse(house, mesh, true); });
        for (const MeshPtr &mesh : {piece.whole, piece.shade})
            DrawHouse(house, *mesh, false);
        // A house is drawn with its quarter but has its own entry for its walls, with steps and
        // balconies, round its own centre. That entry has no near mesh.
        PieceHouses houses = HousesAround(house.parts[0].area.centre);
        for (const Massing &part : house.parts)
            AddSolid(*houses.walls, part.area, part.bottom, part.top);
        for (const auto *list : {&house.steps, &house.balconies})
            for (const HouseStep &step : *list)
                AddSolid(*houses.walls, step.area, step.bottom, step.top);
        piece.houses.push_back(std::move(houses));
    }
    for (auto &[number, quarter] : quarters)
        piece.houses.push_back(std::move(quarter));
}

static void AddOpenBuilding(Piece &piece, const OpenBuilding &open) {
    PieceHouses houses = HousesAround(open.area.centre);
    houses.near = std::make_shared<engine::Mesh>();
    piece.nearForms[houses.near].emplace_back([&open](engine::Mesh &mesh) { DrawOpenBuilding(open, mesh, true); });
    // A shop without a business goes into the far view and the shade of the whole piece. One with
    // a business gets a far mesh of its own and an inside that is drawn on demand.
    if (open.business < 0) {
        for (const MeshPtr &mesh : {piece.whole, piece.shade})
            DrawFarShop(open, *mesh);
    } else {
        houses.far = std::make_shared<engine::Mesh>();
        DrawOpenBuilding(open, *houses.far, false);
        houses.inside = std::make_shared<engine::Mesh>();
        // This replaces the mesh instead of adding to it, so it must stay the first function for
        // that mesh.
        piece.nearForms[houses.inside].emplace_back(
            [&open](engine::Mesh &mesh) { mesh = std::move(*DrawInside(open)); });
        PrepareProps();
        PrepareRiches(open);
        PrepareSounds(open.business);
    }
    houses.panes = std::make_shared<engine::Mesh>();
    AddSolid(*houses.walls, *houses.panes, open);
    houses.open = &open;
    piece.houses.push_back(std::move(houses));
}

/// The lake lies in several pieces; each has its share of the water.
static void AddWater(Piece &piece, Vec2 low, Vec2 high) {
    // The part of the lake's box, taken 5 percent larger, that lies in this piece. Without any,
    // water stays unset.
    const Vec2 from = glm::max(low, LakeMiddle - LakeSize * 1.05f), to = glm::min(high, LakeMiddle + LakeSize * 1.05f);
    if (from.x >= to.x || from.y >= to.y) return;
    piece.water = std::make_shared<engine::Mesh>();
    const Vec3 middle = piece.waterMiddle = OnGround((from + to) * 0.5f, 0);
    // Squares of 10 metres; the last ones are cut short at the edge, so a stretch of 34 gives
    // three full ones and one of 4.
    for (float x = from.x; x < to.x; x += 10)
        for (float z = from.y; z < to.y; z += 10) {
            const float right = std::min(x + 10, to.x), far = std::min(z + 10, to.y);
            // Positions are relative to the middle of this share, but the texture places come from
            // the map, so that the pattern runs on across the edges of pieces.
            const Vec3 a = Vec3(x, 0, z) - middle, b = Vec3(right, 0, far) - middle;
            piece.water->AddQuad(
                a, {a.x, 0, b.z}, b, {b.x, 0, a.z}, {}, 0, Vec2(x, z) / 20.0f, Vec2(right, far) / 20.0f);
        }
}

/// Nothing is added to the piece any more: what it needs for colliders and shadows is worked out beside the game.
static void Finish(Piece &piece) {
    // Adds an entry even where there is no mesh, as with the panes of plain houses. The solids
    // thus stand in a fixed order: the floors, then walls and panes for each entry of houses, then
    // the solid things. Whoever reads them must go the same way.
    const auto solid = [&](const MeshPtr &mesh) {
        piece.solids.push_back(engine::MeshCollider::Prepare(mesh));
        if (!mesh) return;
        // Comes after the collider has been prepared from the full mesh; what is left serves for
        // shadows.
        ThrowsShadows(*mesh);
        Fit(*mesh);
    };
    for (const auto &[tag, mesh] : piece.floors)
        solid(mesh);
    for (const PieceHouses &houses : piece.houses) {
        solid(houses.walls);
        solid(houses.panes);
    }
    for (const auto &[kind, mesh] : piece.solidThings)
        solid(mesh);

    for (const MeshPtr &mesh : {piece.shade, piece.thingShade, piece.fixtureShade})
        ThrowsShadows(*mesh);
    // The drawing functions' empty key meshes are left alone here.
    for (const MeshPtr &mesh : {piece.whole, piece.shade, piece.fixtureShade})
        Finish(*mesh);
    for (const MeshPtr &mesh : {piece.things, piece.thingShade}) // copied when one of the things breaks
        Fit(*mesh);
    for (const PieceHouses &houses : piece.houses)
        if (houses.far) Finish(*houses.far);
}

// The order counts: the meshes made first are filled by the functions after them, and Finish must
// come last because it strips and shrinks them.
std::shared_ptr<Piece> MakePiece(int number, holidays::Holiday holiday) {
    const City &city = TheCity();
    const Contents &contents = Sorted().at(static_cast<std::size_t>(number));
    auto piece = std::make_shared<Piece>();
    piece->middle = PieceMiddle(number);
    const Vec2 low = FromAbove(piece->middle) - Vec2(PieceSize / 2, PieceSize / 2),
               high = low + Vec2(PieceSize, PieceSize);
    for (MeshPtr *mesh : {&piece->ground, &piece->whole, &piece->shade})
        *mesh = std::make_shared<engine::Mesh>();
    AddGround(*piece, contents, number, low, high);
    AddHouses(*piece, contents, low);
    for (int o : contents.open)
        AddOpenBuilding(*piece, city.openBuildings[static_cast<std::size_t>(o)]);
    AddShopWindows(*piece, contents, low);
    AddThings(*piece, contents);
    LightFronts(*piece, contents);
    // The fixtures mesh is made in AddThings, so this can only follow it; before that the key
    // would be empty and the entry lost to the later mesh.
    auto &fixtures = piece->nearForms[piece->fixtures];
    fixtures.emplace_back([&city, low, high](engine::Mesh &mesh) { DrawBunting(city, low, high, mesh); });
    const bool winter = holiday == holidays::Holiday::Christmas;
    // A lawn that spans several pieces is listed in each, so the corners are passed on to limit
    // what is drawn.
    for (int g : contents.ground)
        if (const Ground &ground = city.ground[static_cast<std::size_t>(g)]; ground.surface == Surface::Grass)
            fixtures.emplace_back(
                [&ground, low, high, winter](engine::Mesh &mesh) { DrawLawn(ground.shape, low, high, mesh, winter); });
    AddWater(*piece, low, high);
    piece->dress = holidays::DressStreet(city, low, high, holiday);
    Finish(*piece);
    return piece;
}

// Runs the stored functions in order into a new mesh and finishes it; the mesh that serves as key
// in nearForms is not touched.
MeshPtr DrawNearForm(const std::vector<DrawForm> &parts) {
    auto mesh = std::make_shared<engine::Mesh>();
    for (const DrawForm &draw : parts)
        draw(*mesh);
    Finish(*mesh);
    return mesh;
}

MeshPtr MakeSeaBed() {
    auto mesh = std::make_shared<engine::Mesh>();
    const City &city = TheCity();
    for (const Ground &ground : city.ground)
        if (ground.surface == Surface::SeaBed) DrawGround(city, ground, ground.shape, *mesh);
    // The open sea's bed, a little lower than where the shore's ends
    for (auto [low, high] : OpenSeaBed) {
        // A ground made up for the moment, so that the open sea's bed is drawn by the same
        // function as the rest.
        Ground plain{Surface::SeaBed, Walk::Never, {}};
        for (Vec2 corner : BoxBetween(low, high).Corners())
            plain.shape.push_back({OnGround(corner, OpenSeaDepth), corner});
        DrawGround(city, plain, plain.shape, *mesh);
    }
    return mesh;
}

MeshPtr MakeSea() {
    // Rings from just inside the shore outwards, so that nothing lies below the town.
    auto mesh = std::make_shared<engine::Mesh>();
    const auto &shore = ThePlan().shore;
    // The centre from which the shore is scaled. The shore has to run round it, or the rings would
    // not lie outside one another.
    Vec2 middle{60, 200};
    // A shore point 500 from the middle gets its first ring at 492.5 and the last at 2250. The
    // shore itself lies within the first band, which hides the edge of the water below the land.
    const float rings[]{0.985f, 1.08f, 1.25f, 1.6f, 2.4f, 4.5f};
    for (std::size_t i = 0; i < shore.size(); i++) {
        Vec2 a = shore[i].point - middle, b = shore[(i + 1) % shore.size()].point - middle;
        for (std::size_t ring = 1; ring < std::size(rings); ring++) {
            auto corner = [&](Vec2 way, std::size_t r) { return OnGround(middle + way * rings[r], 0); };
            auto vertex = [&](Vec3 place) { return mesh->AddVertex(place, {0, 1, 0}, FromAbove(place) / 20.0f, {}); };
            // Each field has four vertices of its own. Their numbers follow one another, so the
            // triangles need just the first.
            int first = vertex(corner(a, ring - 1));
            vertex(corner(b, ring - 1));
            vertex(corner(b, ring));
            vertex(corner(a, ring));
            mesh->AddTriangle(first, first + 1, first + 2);
            mesh->AddTriangle(first, first + 2, first + 3);
        }
    }
    return mesh;
}

}
