/*
 * Turns a house's stock objects into a furnished interior that follows its plan, and adds what the
 * layout lacks. The constructor fills shared material lists for the house creator; Paint later
 * swaps those shared materials for the house's own. Dress works on one object at a time: it moves
 * or removes it, cuts walls and plates, and gives it colours. Finish adds what belongs to the
 * whole house, such as railings, linings, tiles, rugs, lamps and floor shadows. Results per house
 * are cached by house number, and slow meshes and textures are made in jobs that hand them over
 * afterwards.
 */
#include "content/houses/decorator.h"

#include "content/houses/grand_rooms.h"
#include "content/houses/loose_things.h"
#include "content/houses/models.h"
#include "content/houses/plans.h"
#include "content/houses/potted_plants.h"
#include "content/houses/recipes.h"
#include "content/houses/tastes.h"
#include "content/houses/wall_pictures.h"
#include "content/sounds/house_sounds.h"
#include "core/layers.h"
#include "core/tags.h"
#include "core/world_numbers.h"
#include "engine/graphics.h"
#include "engine/jobs.h"
#include "engine/sound.h"
#include "houses/house_interior.h"
#include "houses/house_interiors_data.h"
#include "world/sky_manager.h"

#include <algorithm>
#include <cmath>
#include <set>

namespace content::houses {

namespace {

// The constructor makes this many of each kind, and Usual has one counter for each, so a
// materialIndex in a layout must lie in 0 to 7.
constexpr int Lists = 8;            // materials of each kind
constexpr std::size_t Panelled = 2; // among the wallpapers
constexpr int Fridges[]{159, 388}, Clock = 494, Television = 326;
constexpr int Stairs[]{0, 466}, FirstSteps[]{406, 467}, StairEdges[]{42, 43};

std::shared_ptr<Material> Surface(std::shared_ptr<Texture> texture, Color color = {}) {
    return std::make_shared<Material>(Material::Kind::Lit, color, std::move(texture));
}

// A house number outside the catalogue throws here, because at() checks the range. The result is a
// reference into the catalogue, so work that may outlive it has to copy the layout.
const HouseInteriorLayout &LayoutOf(int house) {
    return HouseInteriorsData::Instance->interiorData.at(static_cast<std::size_t>(house));
}

/// Planks run the same way through the whole house.
Vec2 PlankPlace(Vec3 local) { return Vec2(local.z, local.x) / FloorPattern; }

// A place counts as upstairs from 20 cm below the upper floor, so that things sunk a little into
// it are not taken for things downstairs.
float FloorBelow(Vec3 place, const Plan &plan) { return plan.FloorOf(place.y > plan.FloorOf(1) - 0.2f ? 1 : 0); }

/// What is left of an area when a hole is cut into it.
std::vector<Plan::Area> Around(const Plan::Area &area, const Plan::Area &hole) {
    // The overlap of area and hole. Without one, even if they touch along an edge, the area comes
    // back unchanged as a single piece, and callers compare with that to see that nothing was cut.
    // A hole over the whole area gives an empty list.
    const Vec2 low = glm::max(area.low, hole.low), high = glm::min(area.high, hole.high);
    if (low.x >= high.x || low.y >= high.y) return {area};
    std::vector<Plan::Area> pieces;
    // Two strips at the sides take the full depth, two more fill in before and behind the hole. An
    // area of 10 by 10 with a hole from 4 to 6 both ways gives strips of 4 by 10 left and right,
    // and two pieces of 2 by 4. Slivers up to 5 mm are dropped.
    for (const Plan::Area &piece :
        {Plan::Area{area.low, {low.x, area.high.y}}, Plan::Area{{high.x, area.low.y}, area.high},
            Plan::Area{{low.x, area.low.y}, {high.x, low.y}}, Plan::Area{{low.x, high.y}, {high.x, area.high.y}}})
        if (piece.high.x - piece.low.x > 0.005f && piece.high.y - piece.low.y > 0.005f) pieces.push_back(piece);
    return pieces;
}

Vec3 MiddleOf(const HeistPropPlacement &object) {
    const ModelKind &kind = KindOf(object.modelId);
    return object.position + FromAngles(object.rotation) * ((kind.low + kind.High()) * 0.5f);
}

/// Some curtains and blinds were hung where the wall has no window, some rails without curtains, some clothes where no
/// wardrobe stands.
bool HangsForNothing(
    const HouseObject &object, const HouseInteriorLayout &layout, const std::map<int, std::optional<Pose>> &elsewhere) {
    constexpr int FirstWardrobe = 123, LastWardrobe = 125, FirstClothes = 134, LastClothes = 137;
    constexpr int FirstBlind = 333, FirstCurtain = 339, FirstRail = 347, LastRail = 349;
    const int model = object.modelId;
    // Read from the scene object, so a pose that was set before the call counts here, while the
    // other things are measured where the layout has them.
    const Vec3 at = object.Object().LocalPosition();
    const Quat back = Inverse(object.Object().LocalRotation());
    // True if nothing wanted stands nearby. Distances are taken in the object's own frame: near
    // limits the way along the ground, and sameWall limits the local x alone, so that a window in
    // another wall close by does not count.
    const auto none = [&](float near, float sameWall, auto wanted) {
        return std::none_of(layout.objects.begin(), layout.objects.end(), [&](const HeistPropPlacement &other) {
            // The keys of elsewhere are places in layout.objects, so the index is worked out from
            // the address. An entry without a pose means that the thing is left out, and then it
            // cannot hold up anything either.
            const auto moved = elsewhere.find(static_cast<int>(&other - layout.objects.data()));
            if (!wanted(other.modelId) || (moved != elsewhere.end() && !moved->second)) return false;
            const Vec3 away = back * (MiddleOf(other) - at);
            return std::hypot(away.x, away.z) < near && std::abs(away.y) < 2 && std::abs(away.x) < sameWall;
        });
    };
    const auto isWindow = [](int other) { return KindOf(other).recipe == Recipe::Window; };
    const auto isCurtain = [](int other) { return other >= FirstCurtain && other < FirstRail; };
    const auto isWardrobe = [](int other) { return other >= FirstWardrobe && other <= LastWardrobe; };
    constexpr float SameWall = 0.45f;
    // Both limits are the same here, so only the distance counts: clothes may hang on any side of
    // the wardrobe.
    if (model >= FirstClothes && model <= LastClothes) return none(0.9f, 0.9f, isWardrobe);
    if (model < FirstBlind || model > LastRail) return false;
    if (model < FirstCurtain) return none(0.45f, SameWall, isWindow);
    // From here on the model is a curtain or a rail. Both need a window within 1.9 m; a rail, 347
    // to 349, also needs a curtain within 1.5 m.
    return none(1.9f, SameWall, isWindow) || (model >= FirstRail && none(1.5f, SameWall, isCurtain));
}

/// A copy of the panel's mesh in a room's colour. The pattern does not stretch with the wall.
std::shared_ptr<Mesh> Paper(const HouseObject &object, Color color) {
    // Works on a copy, since the panel's mesh may be shared with others. The colour is multiplied
    // into what is there, so painting a mesh that has been through here already would darken it
    // twice.
    auto mesh = std::make_shared<Mesh>(*object.renderer->mesh);
    for (std::size_t i = 0; i < mesh->positions.size(); ++i)
        if (mesh->places[i].y <= PaintedShare + 0.001f) {
            // Only the part of the texture up to PaintedShare takes the room's colour; vertices
            // above it keep their own colour and place.
            mesh->colors[i] = mesh->colors[i] * color;
            // On a panel stretched to twice its width, places from 0 to 1 become 0 to 2, so the
            // pattern repeats instead of growing wider.
            mesh->places[i].x *= std::abs(object.Object().LocalScale().x);
        }
    return mesh;
}

template <std::size_t N> bool IsOneOf(int number, const int (&list)[N]) {
    return std::find(list, list + N, number) != list + N;
}

// Goes round when the number is past the end: with three wallpapers, number 7 gives 7 % 3 = 1. The
// list must not be empty, and it must outlive the reference.
template <class List> const auto &Of(const List &list, int number) {
    return list[static_cast<std::size_t>(number) % list.size()];
}

// Eight bits for each channel with red on top, as part of the key in Papered. Channels are
// expected in 0 to 1 and are cut off, so 0.5 becomes 127, and colours that differ by less than
// such a step can share a mesh.
std::uint32_t Packed(Color color) {
    return static_cast<std::uint32_t>(color.r * 255) << 16 | static_cast<std::uint32_t>(color.g * 255) << 8 |
           static_cast<std::uint32_t>(color.b * 255);
}

/// Neither to be seen nor to be touched.
void LeaveOut(HouseObject &object) {
    object.renderer->mesh = nullptr;
    if (object.glassRenderer) object.glassRenderer->mesh = nullptr;
    for (const Ref<SceneObject> &solid : object.colliders)
        solid->Destroy();
    object.colliders.clear();
}

}

Decorator::Decorator(HouseCreator &creator, const Surfaces &surfaces) : glows(surfaces.glows) {
    for (int i = 0; i < Lists; ++i) {
        papers.push_back(Surface(Of(surfaces.wallpapers, i)));
        tiles.push_back(Surface(Of(surfaces.wallTiles, i)));
        floors.push_back(Surface(Of(surfaces.floors, i)));
        // Number 7 shines most, the odd ones more than the even ones.
        floors.back()->shine = i == 7 ? 0.35f : i % 2 ? 0.22f : 0.12f;
        creator.ceilingMaterials.push_back(Surface(nullptr));
        creator.ceilingMaterials.back()->glow = {0.30f, 0.30f, 0.29f}; // what the floor throws back
        // These bare materials mark what is furniture: Paint knows them by their address and gives
        // the house's own sheet instead.
        props.push_back(Surface(nullptr));
    }
    // The lists hold the same materials as the members here, not copies. Paint compares pointers,
    // so a copy of a material would no longer be recognised.
    creator.wallType1Materials = papers;
    creator.wallType2Materials = tiles;
    creator.floorMaterials = floors;
    creator.propsMaterials = props;
    creator.windowsGlassMaterial = std::make_shared<Material>(Material::Kind::Unlit, Color{}, surfaces.daylight);
    creator.models = MakeModels(props.front());
}

// One sheet of dyes for each house, shared by its furniture. Only a weak pointer is kept, so the
// sheet goes when its last user goes, and the next call makes it anew.
std::shared_ptr<Material> Decorator::Furniture(int house) {
    std::weak_ptr<Material> &kept = furniture[house];
    if (std::shared_ptr<Material> known = kept.lock()) return known;
    auto made = Surface(MakeSheet(TasteOf(house).dyes));
    made->SetTexture("_GlowTex", glows);
    made->glow = {1, 1, 1};
    kept = made;
    return made;
}

// Swaps a shared material for the one this house uses. Materials outside the three lists, such as
// wall tiles, ceilings or a house's own sheet, come back unchanged, so painting twice does no
// harm.
std::shared_ptr<Material> Decorator::Paint(const std::shared_ptr<Material> &material, int house) {
    const auto in = [&](const std::vector<std::shared_ptr<Material>> &list) {
        return std::find(list.begin(), list.end(), material) != list.end();
    };
    if (in(props)) return Furniture(house);
    if (house == Mansion && in(papers)) return papers[Panelled];
    return in(floors) ? MainFloor(house) : material;
}

/// Which list number most of a house's plates or panels have.
int Decorator::Usual(int house, Recipe recipe) {
    // The entry is made first and filled below, so the counting is done once for each pair of
    // house and recipe.
    const auto [known, isNew] = usual.try_emplace({house, recipe});
    if (!isNew) return known->second;
    std::array<int, Lists> counts{};
    // Pieces turned about z are not counted. The material index is used without a check and must
    // be below Lists.
    for (const HeistPropPlacement &object : LayoutOf(house).objects)
        if (KindOf(object.modelId).recipe == recipe && object.rotation.z == 0)
            ++counts[static_cast<std::size_t>(object.materialIndex)];
    // With a tie the lowest number wins, since max_element gives the first of the largest; a house
    // without such pieces gets 0. Counts of 2, 5 and 5 give number 1.
    return known->second = static_cast<int>(std::max_element(counts.begin(), counts.end()) - counts.begin());
}

/// One floor runs through the house; bathrooms and kitchens have tiles on it.
std::shared_ptr<Material> Decorator::MainFloor(int house) {
    std::weak_ptr<Material> &kept = mainFloors[house];
    if (std::shared_ptr<Material> known = kept.lock()) return known;
    const int pattern = house == Mansion ? 4 : Usual(house, Recipe::Plate);
    // A copy, because the tint set next would otherwise colour the shared floor in other houses
    // too.
    auto own = std::make_shared<Material>(*floors[static_cast<std::size_t>(pattern)]);
    own->SetColor(TasteOf(house).floor);
    kept = own;
    return own;
}

/// Floors and ceilings leave the stairs open.
void Decorator::CutForStairs(HouseObject &object, const Plan &plan) {
    SceneObject &place = object.Object();
    const ModelKind &kind = KindOf(object.modelId);
    // Two opposite corners in the house's frame, sorted below because a turn or a mirrored scale
    // can swap them. The box they span fits the plate only if it is turned by quarter turns.
    const Vec3 a = place.LocalPosition() + place.LocalRotation() * (kind.low * place.LocalScale()),
               b = place.LocalPosition() + place.LocalRotation() * (kind.High() * place.LocalScale());
    const Vec3 low = glm::min(a, b), high = glm::max(a, b);
    const float floor = plan.FloorOf(1);
    // Only plates near the upper floor can lie in the opening, which takes in the ceiling below
    // it. With the upper floor at 3 m, a plate is passed over if its top is below 2.5 m or its
    // underside above 3.05 m.
    if (high.y < floor - 0.5f || low.y > floor + 0.05f) return;
    constexpr float Slack = 0.02f; // edges lie beside the opening
    // The opening is made 2 cm smaller on each side, so a plate that reaches in by less than that
    // stays whole.
    Plan::Area opening = plan.Opening();
    opening.low += Slack;
    opening.high -= Slack;
    const Plan::Area whole{{low.x, low.z}, {high.x, high.z}};
    const std::vector<Plan::Area> pieces = Around(whole, opening);
    // Around gives an untouched area back as it is, so comparing the numbers exactly is enough.
    // The stock mesh and its colliders then stay.
    if (pieces.size() == 1 && pieces.front().low == whole.low && pieces.front().high == whole.high) return;

    // Has to be read before the pose is reset below, as that loses which way the plate was turned.
    const bool looksUp = (place.LocalRotation() * Up).y > 0;
    // The pieces are measured in the house's frame. The object must therefore stand unturned and
    // unscaled at its origin, or they would be moved a second time.
    place.SetLocalPose(Zero, NoRotation);
    place.SetLocalScale(One);
    Shape cut;
    for (const Plan::Area &piece : pieces) {
        const Vec3 from{piece.low.x, low.y, piece.low.y}, to{piece.high.x, high.y, piece.high.y};
        Joiner(cut.body).Board(from, to, Dye::White, looksUp ? side::Top : side::Bottom);
        cut.solids.push_back({from, to});
    }
    // Replaces the colours that the dye gave, so that the material of the floor or ceiling shows
    // untinted.
    cut.body.colors.assign(cut.body.positions.size(), colors::White);
    Rebuild(object, std::move(cut));
}

/// Every door has its doorway, also where a plain panel was put; and some rooms are open to each other.
bool Decorator::CutOpenings(HouseObject &object, const HouseInteriorLayout &layout, const Plan &plan) {
    const SceneObject &place = object.Object();
    const ModelKind &kind = KindOf(object.modelId);
    const WallOpening own = OpeningOf(object.modelId);
    // Equal ends mean a panel without an opening. One that has a door or window already is left
    // alone.
    if (own.left != own.right) return false;
    const Quat back = Inverse(place.LocalRotation());
    // Takes the two ends of an opening at the foot of the wall, in the house's frame, and tries to
    // cut it into this panel. False means that the opening does not belong here.
    const auto cut = [&](Vec3 from, Vec3 to, float bottom, float top) {
        constexpr float Reach = 0.3f, Least = 0.12f;
        // Into the panel's own frame, where x runs along the wall, y upwards and z through it.
        // Dividing by the scale matters because the new mesh is scaled again by the object.
        from = back * (from - place.LocalPosition()) / place.LocalScale();
        to = back * (to - place.LocalPosition()) / place.LocalScale();
        // The opening must start near the panel's plane and foot, and run along it; a wall that
        // stands across has ends with different z.
        if (std::abs(from.z) > Reach || std::abs(from.y) > Reach || std::abs(to.z - from.z) > 0.1f) return false;
        // Only the part that lies on this panel counts. For a panel from 0 to 3 and a door from
        // 2.5 to 3.4, this one is cut from 2.5 to 3, and the next panel gets the remaining 0.4.
        // The ends are sorted because a mirrored panel swaps them.
        const WallOpening opening{std::max(std::min(from.x, to.x), kind.low.x),
            std::min(std::max(from.x, to.x), kind.low.x + kind.size.x), bottom / place.LocalScale().y,
            top / place.LocalScale().y};
        // Also catches an opening beside the panel, where the right end falls to the left of the
        // left one and the width is negative.
        if (opening.right - opening.left < Least) return false;
        Rebuild(object, MakeWallWith(kind, opening));
        return true;
    };
    for (const HeistInteriorFixture &fixture : layout.doors) {
        const HeistPropPlacement &door = layout.objects.at(static_cast<std::size_t>(fixture.objectIndex));
        const Vec3 size = KindOf(door.modelId).size * door.scale;
        // The door's position is one end of its doorway, and the other lies its width along its
        // local x. The first hit ends the search, so a panel gets at most one opening, and doors
        // come before gaps.
        if (cut(door.position, door.position + FromAngles(door.rotation) * Vec3(size.x, 0, 0), 0, size.y)) return true;
    }
    for (const Plan::Gap &gap : plan.gaps) {
        const float floor = plan.FloorOf(gap.storey);
        const Vec3 from{gap.from.x, floor, gap.from.y}, to{gap.to.x, floor, gap.to.y};
        // A gap that starts above the floor is a niche. Panels that do not face +z are passed
        // over, so the wall behind it stays closed.
        const bool niche = gap.bottom > 0; // only from the side of the safe
        if (niche && (place.LocalRotation() * Forward).z < 0.5f) continue;
        if (cut(from, to, gap.bottom, gap.top)) return true;
    }
    return false;
}

/// In the place of what its model has.
void Decorator::Rebuild(HouseObject &object, Shape shape) {
    int layer = layer::InteriorCollider;
    std::string surface = tag::Untagged;
    for (const Ref<SceneObject> &solid : object.colliders) {
        layer = solid->Layer();
        surface = solid->Tag();
        solid->Destroy();
    }
    object.colliders.clear();
    SceneObject &solid = object.Object().AddChild("Solid");
    solid.SetLayer(layer);
    solid.SetTag(surface);
    // Solids are given as two corners, a collider wants middle and size: corners at 0,0,0 and
    // 2,1,4 give the middle 1,0.5,2 and the size 2,1,4.
    for (const auto &[low, high] : shape.solids)
        solid.Add<BoxCollider>().Set((low + high) * 0.5f, high - low);
    object.colliders.emplace_back(solid);
    object.renderer->mesh = std::make_shared<Mesh>(std::move(shape.body));
}

/// For televisions that would stand on the floor.
void Decorator::PutOnLowboard(HouseObject &object) {
    constexpr float Height = 0.44f, Back = -0.13f, Front = 0.28f, Half = 0.82f;
    Shape shape;
    Joiner joiner(shape.body);
    joiner.Board({Back, 0, -Half}, {Front - 0.02f, Height, Half}, Dye::WoodDark);
    // Two doors side by side, each with a joint of 1 cm round its edges: from -0.81 to -0.01 and
    // from 0.01 to 0.81.
    for (const float z : {-Half, 0.0f}) {
        joiner.Board({Front - 0.02f, 0.05f, z + 0.01f}, {Front, Height - 0.03f, z + Half - 0.01f}, Dye::Wood);
        joiner.Handle({Front, Height * 0.7f, z + Half / 2}, false);
    }
    shape.solids.push_back({{Back, 0, -Half}, {Front, Height, Half}});
    // The television's own mesh is copied on top before Rebuild replaces it. Its colliders go
    // there too, so only the lowboard can be bumped into.
    shape.body.Add(*object.renderer->mesh, glm::translate(Mat4(1), Up * Height));
    Rebuild(object, std::move(shape));
}

// What has to move in this house, by the place in its layout: a pose says where to, an empty value
// that the object is left out, and a missing entry that it stays. It is worked out once for each
// house.
const std::map<int, std::optional<Pose>> &Decorator::Elsewhere(int house) {
    const auto [known, isNew] = elsewhere.try_emplace(house);
    if (isNew) known->second = Rearranged(LayoutOf(house), PlanOf(house));
    return known->second;
}

/// Where a window has been left out, the wall is whole.
bool Decorator::CloseWindow(HouseObject &object, int house) {
    const WallOpening own = OpeningOf(object.modelId);
    if (own.left == own.right) return false;
    const SceneObject &place = object.Object();
    // The middle of the hole in the house's frame, for comparing with the middle of the window
    // that belonged in it.
    const Vec3 middle =
        place.LocalPosition() +
        place.LocalRotation() * (Vec3((own.left + own.right) / 2, (own.bottom + own.top) / 2, 0) * place.LocalScale());
    const std::vector<HeistPropPlacement> &objects = LayoutOf(house).objects;
    for (const auto &[number, moved] : Elsewhere(house)) {
        const HeistPropPlacement &window = objects[static_cast<std::size_t>(number)];
        constexpr float Near = 0.6f;
        // Only windows that are left out count; one that has a new pose does not close the wall.
        if (moved || KindOf(window.modelId).recipe != Recipe::Window || Distance(MiddleOf(window), middle) > Near)
            continue;
        Rebuild(object, MakeWallWith(KindOf(object.modelId), {}));
        if (object.glassRenderer) object.glassRenderer->mesh = nullptr;
        return true;
    }
    return false;
}

/// A panel has the colour of the room that it looks into; some reach past a wall into the next.
void Decorator::PaperWall(HouseObject &object, int house) {
    const Taste &taste = TasteOf(house);
    const Plan &plan = PlanOf(house);
    const SceneObject &place = object.Object();
    const ModelKind &kind = KindOf(object.modelId);
    const float left = kind.low.x, right = left + kind.size.x;
    // The room 35 cm in front of the panel and half a metre up, at a place along its width. The
    // answer is negative where there is no room, as on the outside of the house.
    const auto roomBefore = [&](float along) {
        return plan.RoomAt(
            place.LocalPosition() + place.LocalRotation() * (Vec3(along, 0.5f, 0.35f) * place.LocalScale()));
    };
    // The middle decides for the whole panel whether it is tiled, even where it reaches into a
    // second room.
    const int room = roomBefore((left + right) / 2);
    if (room >= 0) { // the tiler comes to every wall of a bathroom, and to no other
        const std::string &use = plan.rooms[static_cast<std::size_t>(room)].kind;
        object.materialType =
            use == "bathroom" || use == "washroom" ? HouseMaterialType::WallType2 : HouseMaterialType::WallType1;
    }
    // Needs materialType as set just above. Outside any room the first wall colour has to do.
    const auto colorOf = [&](int looksInto) {
        if (looksInto < 0) return taste.walls[0];
        if (object.materialType == HouseMaterialType::WallType2) return taste.tiles;
        return taste.WallOf(plan.rooms[static_cast<std::size_t>(looksInto)].kind, looksInto);
    };
    object.materialIndex = Usual(house, Recipe::Wall); // no single panel has another paper
    // The opening comes first, because the colour is put on whatever mesh the object has
    // afterwards. If a window was closed, no doorway is tried.
    const bool cut = CloseWindow(object, house) || CutOpenings(object, LayoutOf(house), plan);
    // Thirty centimetres in from each end, in the panel's own measure: at a scale of 2 that is
    // 0.15. Right at the ends the test point could fall into a wall.
    const float aside = 0.3f / std::abs(place.LocalScale().x);
    const int first = roomBefore(left + aside), last = roomBefore(right - aside);
    const WallOpening own = OpeningOf(object.modelId);
    if (cut || own.left != own.right || first == last || first < 0 || last < 0) {
        // A mesh that was cut fits this panel only, so it must not go through Papered, whose key
        // knows nothing of openings.
        object.renderer->mesh = cut ? Paper(object, colorOf(room)) : Papered(object, colorOf(room));
        return;
    }
    // Feels its way along in steps of 0.05 until another room begins. Everything after that takes
    // the colour of the last room, even if there is a third one between them.
    float end = left + aside;
    while (end < right && roomBefore(end) == first)
        end += 0.05f;
    auto whole = std::make_shared<Mesh>();
    for (const auto &[from, to, color] :
        {std::tuple(left, end, colorOf(first)), std::tuple(end, right, colorOf(last))}) {
        ModelKind part = kind;
        part.low.x = from;
        part.size.x = to - from;
        // Each part is built in the frame of the whole panel, so the two join without being moved.
        // Paper reads the mesh from the object, which is why each part is put there for a moment.
        // The colliders stay as they are.
        object.renderer->mesh = std::make_shared<Mesh>(MakeWallWith(part, {}).body);
        whole->Add(*Paper(object, color));
    }
    object.renderer->mesh = whole;
}

// Prepares one object after it was made from its model. Its pose is settled first, because the
// walls, floors and televisions below are judged by where they stand. The objectId must be the
// object's place in the layout.
void Decorator::Dress(HouseObject &object, int house) {
    const Plan &plan = PlanOf(house);
    SceneObject &place = object.Object();
    const auto &elsewhere = Elsewhere(house);
    const auto found = elsewhere.find(object.objectId);
    // Three cases: a new pose, an entry without one, and no entry at all. Only in the last is it
    // asked whether the thing hangs for nothing.
    if (found != elsewhere.end() && found->second)
        place.SetLocalPose(found->second->position, found->second->rotation);
    else if (found != elsewhere.end() || HangsForNothing(object, LayoutOf(house), elsewhere))
        LeaveOut(object);
    // Checked after the move, so a television that was given another place is judged there.
    if (object.modelId == Television &&
        std::abs(place.LocalPosition().y - FloorBelow(place.LocalPosition(), plan)) < 0.05f)
        PutOnLowboard(object);
    const HouseInteriorLayout &layout = LayoutOf(house);
    if (const std::shared_ptr<Mesh> whole =
            MissingHalf(layout.objects[static_cast<std::size_t>(object.objectId)], layout))
        object.renderer->mesh = whole;
    if (IsOneOf(object.modelId, StairEdges)) { // the floor goes on over them, the ceiling below
        constexpr float Thick = 0.2f, Above = 0.003f;
        place.SetLocalPosition(place.LocalPosition() + Up * Above);
        // Brings the edge to a thickness of 20 cm whatever its model has: a model 0.4 high gets
        // half its scale in y.
        place.SetLocalScale(place.LocalScale() * Vec3(1, Thick / KindOf(object.modelId).size.y, 1));
    }
    switch (object.materialType) {
    case HouseMaterialType::WallType1:
    case HouseMaterialType::WallType2:
        PaperWall(object, house);
        break;
    case HouseMaterialType::Floor:
        // Cutting comes first, since it gives the plate a new mesh and pose, and LayFloor works
        // out the pattern from both.
        CutForStairs(object, plan);
        LayFloor(object);
        break;
    case HouseMaterialType::Ceiling:
        CutForStairs(object, plan);
        break;
    case HouseMaterialType::Other: {
        const std::shared_ptr<Material> material = Furniture(house);
        if (object.renderer) object.renderer->materials = {material};
        for (const Ref<MeshRenderer> &part : object.childsRenderers)
            part->materials = {material};
        break;
    }
    default:
        break;
    }
    // Stairs lead as the plan says, whichever way they were put
    const bool first = IsOneOf(object.modelId, FirstSteps);
    if (!first && !IsOneOf(object.modelId, Stairs)) return;
    // The flight is centred between foot and head; the first steps lie before the foot by half
    // their own length. Foot and head must differ, or there is no direction to normalise.
    const Vec2 way = glm::normalize(plan.stairsHead - plan.stairsFoot),
               middle = first ? plan.stairsFoot - way * (KindOf(object.modelId).size.x / 2)
                              : (plan.stairsFoot + plan.stairsHead) * 0.5f;
    const Vec3 at = place.LocalPosition();
    constexpr float Near = 1.5f;
    // Stairs more than 1.5 m away from where the plan has them are not part of it and disappear.
    if (glm::distance(middle, Vec2(at.x, at.z)) > Near) return LeaveOut(object);
    // Turns the local x to point from foot to head. For a way along +z, atan2(-1, 0) gives -90
    // degrees, which takes x to z.
    place.SetLocalPose({middle.x, at.y, middle.y}, FromAngles(0, std::atan2(-way.y, way.x) / ToRadians, 0));
    place.SetLocalScale(One); // some are mirrored
}

// Shares one coloured mesh among panels of the same model, width and colour. The object must still
// have its stock mesh, because whatever it holds at the first call is what the others get.
std::shared_ptr<Mesh> Decorator::Papered(const HouseObject &object, Color color) {
    // The scale goes into the key in hundredths: model 12 at 1.25 gives 12 * 1000 + 125 = 12125.
    // Keys of two models stay apart as long as the scale is below 10.
    const int stretched = static_cast<int>(std::abs(object.Object().LocalScale().x) * 100);
    std::weak_ptr<Mesh> &kept = papered[{object.modelId * 1000 + stretched, Packed(color)}];
    std::shared_ptr<Mesh> mesh = kept.lock();
    if (!mesh) kept = mesh = Paper(object, color);
    return mesh;
}

// Gives each vertex its pattern by where it lies in the house, so that planks run on from plate to
// plate. This differs from plate to plate, so each needs its own copy of the mesh.
void Decorator::LayFloor(HouseObject &object) {
    auto mesh = std::make_shared<Mesh>(*object.renderer->mesh);
    const SceneObject &place = object.Object();
    for (std::size_t i = 0; i < mesh->positions.size(); ++i) {
        const Vec3 at = place.LocalPosition() + place.LocalRotation() * (mesh->positions[i] * place.LocalScale());
        mesh->places[i] = PlankPlace(at);
    }
    object.renderer->mesh = mesh;
}

// The last touches

namespace {

/// Balusters and a handrail round the opening above the stairs.
void AddRailings(HouseInterior &house, const Plan &plan, const std::shared_ptr<Material> &material) {
    auto mesh = std::make_shared<Mesh>();
    Joiner joiner(*mesh);
    SceneObject &object = house.Object().AddChild("Railing");
    object.SetLayer(layer::InteriorCollider);
    const float floor = plan.FloorOf(1);
    constexpr float Height = 0.95f, Thick = 0.05f;
    for (const Plan::Rail &rail : plan.rails) {
        const Vec2 along = rail.to - rail.from;
        const float length = glm::length(along);
        const Vec2 step = along / length;
        const auto at = [&](float far, float height) {
            return Vec3(rail.from.x + step.x * far, floor + height, rail.from.y + step.y * far);
        };
        // Rails must run along x or z: the boards are boxes along the axes, and a slanting rail
        // would get one that does not follow it.
        const Vec3 half = step.x != 0 ? Vec3(length / 2, 0, Thick / 2) : Vec3(Thick / 2, 0, length / 2),
                   middle = at(length / 2, 0);
        joiner.Board(middle - half + Vec3(0, Height - 0.05f, 0), middle + half + Vec3(0, Height, 0), Dye::Wood);
        joiner.Board(middle - half, middle + half + Vec3(0, 0.04f, 0), Dye::White);
        // Balusters every 16 cm, the first 8 cm from the end: a rail of 1 m gets six. Their ends
        // are hidden in the boards above and below, so those faces are left out.
        for (float far = 0.08f; far < length; far += 0.16f)
            joiner.Board(at(far, 0.04f) - Vec3(0.013f, 0, 0.013f), at(far, Height - 0.05f) + Vec3(0.013f, 0, 0.013f),
                Dye::White, side::All & ~side::Top & ~side::Bottom);
        // A post with a ball at both ends, a little higher than the handrail.
        for (const float far : {0.0f, length}) {
            joiner.Board(at(far, 0) - Vec3(0.045f, 0, 0.045f), at(far, Height + 0.06f) + Vec3(0.045f, 0, 0.045f),
                Dye::White, side::All & ~side::Bottom);
            joiner.Ball(at(far, Height + 0.10f), {0.05f, 0.05f, 0.05f}, Dye::Wood, 4, 7);
        }
        // One box for the whole rail, so nobody slips between the balusters. The height comes from
        // the added vector alone, as half has none.
        object.Add<BoxCollider>().Set(middle + Vec3(0, Height / 2, 0), half * 2.0f + Vec3(0.04f, Height, 0.04f));
    }
    auto &renderer = object.Add<MeshRenderer>();
    renderer.mesh = mesh;
    renderer.materials = {material};
    renderer.castsShadow = false;
}

/// A safe's niche is open towards +z; beside the safe nobody looks into the room behind.
void LineNiche(Joiner &joiner, const Plan::Gap &gap, float floor) {
    // Five thin boards form a box, each with only the face that looks inwards. It reaches 21.5 cm
    // behind the line of the gap and 3 cm before it. The gap must run from the smaller x to the
    // larger.
    constexpr float Thick = 0.02f, Deep = 0.215f, Front = 0.03f;
    const Vec3 low{gap.from.x, floor + gap.bottom, gap.from.y - Deep},
        high{gap.to.x, floor + gap.top, gap.to.y + Front};
    const Vec3 out(Thick);
    joiner.Board(low - out, {high.x + Thick, high.y + Thick, low.z}, Dye::White, side::Front);
    joiner.Board(low - out, {low.x, high.y, high.z}, Dye::White, side::Right);
    joiner.Board({high.x, low.y, low.z}, high + out, Dye::White, side::Left);
    joiner.Board(low - out, {high.x, low.y, high.z}, Dye::White, side::Top);
    joiner.Board({low.x, high.y, low.z}, high + out, Dye::White, side::Bottom, 1.2f);
}

/// Where rooms are open to each other the wall between them is seen from the side.
void AddLinings(HouseInterior &house, const Plan &plan, const std::shared_ptr<Material> &material) {
    auto mesh = std::make_shared<Mesh>();
    Joiner joiner(*mesh);
    for (const Plan::Gap &gap : plan.gaps) {
        constexpr float Thick = 0.03f, HalfWall = 0.225f;
        const float floor = plan.FloorOf(gap.storey);
        if (gap.bottom > 0) {
            LineNiche(joiner, gap, floor);
            continue;
        }
        // Swapping x and y gives the direction through the wall for gaps along an axis. The gap
        // has to run towards +x or +z; the other way round across would be negative, and the
        // corners of the boards would change places.
        const Vec2 way = glm::normalize(gap.to - gap.from), across = Vec2(way.y, way.x) * HalfWall;
        const auto board = [&](Vec2 from, Vec2 to, float bottom, float top, int sides, float shade = 1) {
            const Vec2 low = glm::min(from, to) - across, high = glm::max(from, to) + across;
            joiner.Board({low.x, floor + bottom, low.y}, {high.x, floor + top, high.y}, Dye::White, sides, shade);
        };
        constexpr int Around = side::All & ~side::Bottom;
        board(gap.from, gap.from + way * Thick, 0, gap.top, Around);
        board(gap.to - way * Thick, gap.to, 0, gap.top, Around);
        // The lintel is made in two goes, so that its underside can have a shade of its own.
        board(gap.from, gap.to, gap.top - Thick, gap.top, Around);
        board(gap.from, gap.to, gap.top - Thick, gap.top, side::Bottom, 1.5f); // where little light falls
    }
    if (mesh->positions.empty()) return;
    auto &renderer = house.Object().AddChild("Linings").Add<MeshRenderer>();
    renderer.mesh = mesh;
    renderer.materials = {material};
    renderer.castsShadow = false;
}

/// Closes the joints of floors and ceilings, so that nobody looks or steps into the void.
void AddBacking(HouseInterior &house, const Plan &plan, const std::shared_ptr<Material> &wood,
    const std::shared_ptr<Material> &plaster) {
    auto floors = std::make_shared<Mesh>(), ceilings = std::make_shared<Mesh>();
    SceneObject &object = house.Object().AddChild("Subfloor");
    object.SetLayer(layer::InteriorCollider);
    object.SetTag(tag::Wood);
    // Over lets the areas reach under the walls until they meet those of the next room. Behind
    // keeps them 6 mm back from the real floor and ceiling, which cover them wherever there is no
    // joint.
    constexpr float Over = 0.32f, Behind = 0.006f, Thick = 0.1f;
    // The stairs go through the floor of the upper storey and the ceiling of the lower one, so
    // these two are cut with the same opening and the others stay whole.
    const auto cut = [&](const Plan::Area &area, bool open) {
        return open ? Around(area, plan.Opening()) : std::vector<Plan::Area>{area};
    };
    for (const Plan::Room &room : plan.rooms)
        for (const Plan::Area &area : room.floors) {
            const Plan::Area whole{area.low - Over, area.high + Over};
            const float floor = plan.FloorOf(room.storey) - Behind,
                        ceiling = plan.FloorOf(room.storey) + WallHeight + Behind;
            for (const auto &[low, high] : cut(whole, room.storey == 1)) {
                floors->AddQuad(
                    {low.x, floor, low.y}, {low.x, floor, high.y}, {high.x, floor, high.y}, {high.x, floor, low.y});
                const Vec2 middle = (low + high) * 0.5f, size = high - low;
                // The top of the box is level with the quad, so whoever steps on a joint sinks in
                // by no more than 6 mm.
                object.Add<BoxCollider>().Set({middle.x, floor - Thick / 2, middle.y}, {size.x, Thick, size.y});
            }
            for (const auto &[low, high] : cut(whole, room.storey == 0))
                ceilings->AddQuad({low.x, ceiling, low.y}, {high.x, ceiling, low.y}, {high.x, ceiling, high.y},
                    {low.x, ceiling, high.y});
        }
    // The same pattern as in LayFloor, so planks seen through a joint fit those beside it.
    for (std::size_t i = 0; i < floors->positions.size(); ++i)
        floors->places[i] = PlankPlace(floors->positions[i]);
    for (const auto &[mesh, material] : {std::pair(floors, wood), std::pair(ceilings, plaster)}) {
        auto &renderer = object.AddChild("Backing").Add<MeshRenderer>();
        renderer.mesh = mesh;
        renderer.materials = {material};
        renderer.castsShadow = false;
    }
}

/// Tiles where it gets wet.
void AddTiles(HouseInterior &house, const Plan &plan, const std::shared_ptr<Material> &plain) {
    auto mesh = std::make_shared<Mesh>();
    for (const Plan::Room &room : plan.rooms) {
        if (room.kind != "bathroom" && room.kind != "washroom" && room.kind != "kitchen" && room.kind != "pantry")
            continue;
        // Three millimetres above the planks, so that the two surfaces do not flicker through each
        // other.
        const float y = plan.FloorOf(room.storey) + 0.003f;
        for (const Plan::Area &area : room.floors)
            mesh->AddQuad({area.low.x, y, area.low.y}, {area.low.x, y, area.high.y}, {area.high.x, y, area.high.y},
                {area.high.x, y, area.low.y}, {}, 0, area.low / FloorPattern, area.high / FloorPattern);
    }
    const Taste &taste = TasteOf(house.interiorId);
    // A copy again, because the tint belongs to this house alone.
    auto material = std::make_shared<Material>(*plain);
    material->SetColor(Lerp(taste.tiles, colors::White, 0.4f));
    auto &renderer = house.Object().AddChild("Tiles").Add<MeshRenderer>();
    renderer.mesh = mesh;
    renderer.materials = {material};
    renderer.castsShadow = false;
}

/// The light that furniture and walls keep from the floor, painted once for each storey.
class FloorShadows {
public:
    FloorShadows(const HouseInteriorLayout &layout, float floor) : layout(layout), floor(floor) {
        low = Vec2(layout.areaCenter.x, layout.areaCenter.z) - Vec2(layout.areaSize.x, layout.areaSize.z) / 2.0f;
        const Vec2 size{layout.areaSize.x, layout.areaSize.z};
        // Cells are at least 7 cm wide, and the longer side has about 512 at most. A house of 10 m
        // gets 10 / 0.07 = 142 whole cells and one more, a side of 51.2 m gets cells of 10 cm.
        cell = std::max(0.07f, std::max(size.x, size.y) / 512);
        width = static_cast<int>(size.x / cell) + 1;
        height = static_cast<int>(size.y / cell) + 1;
        dark.assign(static_cast<std::size_t>(width * height), 0);
        ground = dark;
    }

    // Fills two fields, dark for what throws shade and ground for where this storey has a floor,
    // then softens the first and writes both into the alpha of a black texture. It reads only the
    // object's own copy of the layout, so it can run in a job.
    std::shared_ptr<Texture> Paint() {
        for (const HeistPropPlacement &object : layout.objects) {
            const ModelKind &kind = KindOf(object.modelId);
            const bool flat = kind.recipe == Recipe::Plate;
            const Vec3 least = kind.low * object.scale, most = kind.High() * object.scale;
            // A mirrored object has a negative scale, which puts the foot at the other corner;
            // hence the smaller value and the absolute one.
            const float foot = object.position.y + std::min(least.y, most.y), tall = std::abs(most.y - least.y);
            if (flat) {
                if (std::abs(object.position.y - floor) < 0.05f) Cover(ground, object, least, most, 1, 0);
            } else if (kind.recipe == Recipe::Wall) {
                if (std::abs(object.position.y - floor) < 0.05f)
                    Cover(dark, object, least, most + Vec3(0, 0, 0.06f), 0.85f, 0);
            } else if (kind.recipe != Recipe::Door && kind.recipe != Recipe::Curtain && kind.recipe != Recipe::Window &&
                       foot > floor - 0.05f && foot < floor + 0.16f && tall > 0.04f && object.rotation.x == 0 &&
                       object.rotation.z == 0) {
                const bool legs = kind.recipe == Recipe::Table || kind.recipe == Recipe::Chair;
                // Tables and chairs let light through between their legs. Other things are darker
                // the taller they are: 0.3 m gives 0.8, and from 0.4 m on it stays at 0.9.
                Cover(dark, object, least, most, legs ? 0.42f : std::min(0.9f, 0.5f + tall), 0.02f);
            }
        }
        for (int pass = 0; pass < 2; ++pass)
            Soften();
        auto texture = std::make_shared<Texture>(width, height, std::vector<std::uint8_t>(), true, false);
        std::vector<std::uint8_t> &pixels = texture->Pixels();
        for (int row = 0; row < height; ++row)
            for (int column = 0; column < width; ++column) {
                // The rows are turned over: the first row of pixels takes the last row of the
                // field.
                const auto from = static_cast<std::size_t>((height - 1 - row) * width + column);
                std::uint8_t *pixel = &pixels[static_cast<std::size_t>(row * width + column) * 4];
                pixel[0] = pixel[1] = pixel[2] = 0;
                // Shade is kept only over cells with a floor, so the softened rim does not hang in
                // the air outside the house. A full 0.9 gives 255 * 0.62 * 0.9, an alpha of 142.
                pixel[3] = static_cast<std::uint8_t>(
                    255 * 0.62f * std::min(1.0f, dark[from]) * (ground[from] > 0 ? 1.0f : 0.0f));
            }
        texture->keepsPixels = false;
        return texture;
    }

    void AddTo(Mesh &mesh, float above) const {
        // Reckoned from whole cells and not from the area, which is slightly smaller. Otherwise
        // the picture would be squeezed and the shadows would slip from under the furniture.
        const Vec2 high = low + Vec2(static_cast<float>(width), static_cast<float>(height)) * cell;
        const float y = floor + above;
        mesh.AddQuad({low.x, y, low.y}, {low.x, y, high.y}, {high.x, y, high.y}, {high.x, y, low.y});
    }

private:
    using Field = std::vector<float>;

    // Marks the cells whose middle lies in the object's turned outline, made wider by grow on each
    // side.
    void Cover(
        Field &field, const HeistPropPlacement &object, Vec3 least, Vec3 most, float strength, float grow) const {
        const Quat turn = FromAngles(object.rotation);
        const Vec3 middle = object.position + turn * ((least + most) * 0.5f),
                   half = glm::abs(most - least) * 0.5f + grow;
        const Vec3 right = turn * Right, ahead = turn * Forward;
        // Half the diagonal, so the square of cells searched holds the outline whichever way it is
        // turned. Outside the field the limits cross and the loops do nothing.
        const float reach = std::hypot(half.x, half.z);
        const int x0 = std::max(0, static_cast<int>((middle.x - reach - low.x) / cell)),
                  x1 = std::min(width - 1, static_cast<int>((middle.x + reach - low.x) / cell) + 1);
        const int z0 = std::max(0, static_cast<int>((middle.z - reach - low.y) / cell)),
                  z1 = std::min(height - 1, static_cast<int>((middle.z + reach - low.y) / cell) + 1);
        for (int z = z0; z <= z1; ++z)
            for (int x = x0; x <= x1; ++x) {
                const Vec2 away =
                    low + (Vec2(static_cast<float>(x), static_cast<float>(z)) + 0.5f) * cell - Vec2(middle.x, middle.z);
                // Measures along the object's own two axes, which is the test for a turned
                // rectangle.
                if (std::abs(away.x * right.x + away.y * right.z) > half.x ||
                    std::abs(away.x * ahead.x + away.y * ahead.z) > half.z)
                    continue;
                float &at = field[static_cast<std::size_t>(z * width + x)];
                // The darkest wins instead of adding up, so things that stand close together or
                // overlap make no black spots.
                at = std::max(at, strength);
            }
    }

    /// Spreads by a running mean along rows and columns.
    void Soften() {
        // About 11 cm to each side: with cells of 7 cm that is 2, so five cells are averaged.
        const int reach = std::max(1, static_cast<int>(0.11f / cell + 0.5f));
        Field line;
        const auto pass = [&](int count, int length, int stride, int next) {
            line.resize(static_cast<std::size_t>(length));
            for (int i = 0; i < count; ++i) {
                float *first = &dark[static_cast<std::size_t>(i * next)];
                float sum = 0;
                // The sum starts before the line to take in the first cells, then gains one in
                // front and loses one behind at each step. Cells beyond the ends count as zero, so
                // shade fades towards the border.
                for (int k = -reach; k < length; ++k) {
                    if (k + reach < length) sum += first[(k + reach) * stride];
                    if (k - reach - 1 >= 0) sum -= first[(k - reach - 1) * stride];
                    if (k >= 0) line[static_cast<std::size_t>(k)] = sum / static_cast<float>(2 * reach + 1);
                }
                // Written back only when the line is done, because the sum still has to subtract
                // the old values.
                for (int k = 0; k < length; ++k)
                    first[k * stride] = line[static_cast<std::size_t>(k)];
            }
        };
        pass(height, width, 1, width);
        pass(width, height, width, 1);
    }

    const HouseInteriorLayout layout; // a copy: the catalogue goes with its scene
    float floor, cell;
    Vec2 low;
    int width, height;
    Field dark, ground;
};

/// Painted beside the game's thread: they may come a little later than the house.
void AddShadows(HouseInterior &house, float floor) {
    SceneObject &object = house.Object().AddChild("Shadows");
    auto &renderer = object.Add<MeshRenderer>();
    renderer.castsShadow = false;
    const auto shadows = std::make_shared<FloorShadows>(*house.data, floor);
    // A place for the result that both steps share: the first fills it, the second takes the
    // finished texture out.
    const auto texture = std::make_shared<std::shared_ptr<Texture>>();
    const Ref<MeshRenderer> target = renderer;
    Jobs::Run([shadows, texture] { *texture = shadows->Paint(); },
        [shadows, texture, target] {
            // The house may have been left while the picture was painted.
            if (!target) return;
            auto mesh = std::make_shared<Mesh>();
            // Higher than the tiles at 3 mm and the rugs, whose highest layer lies at about 14 mm,
            // so furniture throws shade on them as well.
            shadows->AddTo(*mesh, 0.018f);
            auto material = std::make_shared<Material>(Material::Kind::Unlit, Color{}, *texture);
            material->order = 2600;
            target->mesh = mesh;
            target->materials = {material};
        });
}

/// The lamps of the storey on which one stands shine: few lamps light one place, and those below are hidden anyway.
class HouseLamps : public Component {
public:
    float upperFloor = 0; // in the world
    Ref<SceneObject> storeys[2];

private:
    void OnFrame() override {
        const SkyManager *sky = SkyManager::Instance.Get();
        // Acts only in the frame in which the state changes; otherwise the factor would be applied
        // again and again. Multiplying and later dividing keeps the lamps' strengths in
        // proportion: 0.75 becomes 1.2 and goes back.
        if (const bool dark = sky && sky->LightsOn(); std::exchange(evening, dark) != dark)
            for (const Ref<SceneObject> &storey : storeys)
                for (Light *lamp : storey->AllBelow<Light>())
                    lamp->strength *= dark ? InTheEvening : 1 / InTheEvening;
        const Camera *eye = Camera::Main();
        // Judged by the height of the eye, so on the stairs the lamps change over as the eye rises
        // past 30 cm above the upper floor. Without a camera the lower storey shines.
        const bool above = eye && eye->Position().y > upperFloor + 0.3f;
        for (int storey = 0; storey < 2; ++storey)
            if (const bool on = above == (storey == 1); storeys[storey]->IsActive() != on)
                storeys[storey]->SetActive(on);
    }

    static constexpr float InTheEvening = 1.6f; // stronger than by day
    bool evening = false;
};

/// The chandeliers, then what the layout hangs up. The answer: where ceilings need one more, so that no room is dark.
std::vector<Vec3> AddLamps(HouseInterior &house, const Plan &plan, const std::vector<Vec3> &grand) {
    constexpr float Apart = 2.4f; // metres between two that shine
    constexpr float Cell = 8;     // so large are the places that share lamps
    constexpr int MostInCell = 8;
    HouseLamps &lamps = house.Object().Add<HouseLamps>();
    // Brought into the world's frame, because the camera's position is compared with it.
    lamps.upperFloor = house.Object().ToWorld({0, plan.FloorOf(1), 0}).y;
    std::vector<Vec3> added;
    for (int storey = 0; storey < 2; ++storey) {
        SceneObject &group = house.Object().AddChild("Lamps");
        lamps.storeys[storey] = group;
        std::vector<Vec3> lit;
        // Counted anew for each storey, since the two never shine together.
        std::map<std::pair<int, int>, int> cells;
        // Tries to light one place and says whether it did. It refuses a place too close to a lamp
        // that shines, or one whose light would reach into a cell that is full.
        const auto shine = [&](Vec3 place, float strength, float reach) {
            if (std::any_of(lit.begin(), lit.end(), [&](Vec3 other) { return Distance(other, place) < Apart; }))
                return false;
            const Vec3 world = house.Object().ToWorld(place);
            const Vec2 middle{world.x, world.z};
            const auto reached = [&](const auto &use) { // true for each cell that it shines into
                const Vec2 low = glm::floor((middle - reach) / Cell), high = glm::floor((middle + reach) / Cell);
                for (float x = low.x; x <= high.x; ++x)
                    for (float z = low.y; z <= high.y; ++z) {
                        const Vec2 corner = Vec2(x, z) * Cell;
                        // Clamping gives the point of the cell nearest to the lamp, so corners
                        // that the circle misses do not count. A lamp at 7,4 with a reach of 3
                        // touches the cells from 0 and from 8 in x.
                        if (glm::distance(middle, glm::clamp(middle, corner, corner + Cell)) < reach)
                            use(cells[{static_cast<int>(x), static_cast<int>(z)}]);
                    }
            };
            bool room = true;
            // All cells are asked before any is counted up, so a lamp that is refused takes no
            // room from others.
            reached([&](int count) { room &= count < MostInCell; });
            if (!room) return false;
            reached([](int &count) { ++count; });
            lit.push_back(place);
            group.AddChild("Lamp", place).Add<Light>([&](Light &light) {
                light.color = {1, 0.86f, 0.68f};
                light.strength = strength;
                light.range = reach;
            });
            return true;
        };
        if (storey == 0)
            for (const Vec3 &ceiling : grand)
                shine(ceiling - Up * 0.9f, 0.75f, 7);
        std::set<int> bright; // rooms
        // Goes through the layout's lamps on this storey. In the first round a room that has a
        // lamp is passed over, in the second it may get more.
        const auto hang = [&](bool further) {
            for (const bool chandeliers : {true, false}) // the grand ones first
                for (const HeistPropPlacement &object : house.data->objects) {
                    if (((object.modelId >= 193 && object.modelId <= 196) || object.modelId == 387) != chandeliers)
                        continue;
                    const float above = object.position.y - plan.FloorOf(storey);
                    if (above < -0.1f || above > 3.6f) continue;
                    // Looked up half a metre below the fixture, to land in the room's air and not
                    // in the ceiling.
                    const int room = plan.RoomAt(object.position - Up * 0.5f);
                    if (!further && bright.contains(room)) continue;
                    for (const LampSpot &lamp : LampsOf(object.modelId))
                        if (shine(object.position + FromAngles(object.rotation) * (lamp.place * object.scale),
                                lamp.strength, lamp.range) &&
                            KindOf(object.modelId).recipe == Recipe::Lamp)
                            bright.insert(room); // a fire is not enough
                }
        };
        hang(false);                                // one for each room before any gets a second
        constexpr float Lights = 4.5f, Dark = 3.2f; // metres that one lamp is for, and from which it is too far away
        for (const Plan::Room &room : plan.rooms)
            for (const Plan::Area &area : room.floors) {
                if (room.storey != storey) continue;
                // A floor of 6 by 4 m is split into two by one, so the places tried are at a
                // quarter and three quarters of its length.
                const Vec2 size = area.high - area.low, count = glm::ceil(size / Lights);
                for (int x = 0; x < static_cast<int>(count.x); ++x)
                    for (int z = 0; z < static_cast<int>(count.y); ++z) {
                        const Vec2 at = area.low + size * (Vec2(x, z) + 0.5f) / count;
                        const Vec3 ceiling{at.x, plan.FloorOf(storey) + WallHeight, at.y};
                        // Measured flat on the plan, so the height at which a lamp hangs makes no
                        // difference.
                        const bool near = std::any_of(lit.begin(), lit.end(),
                            [&](Vec3 lamp) { return glm::distance(Vec2(lamp.x, lamp.z), at) < Dark; });
                        // Over the opening the lower storey has no ceiling that could carry a
                        // lamp.
                        const bool stairs = storey == 0 && !plan.rails.empty() && plan.Opening().Contains(at);
                        if (near || stairs) continue;
                        for (const float reach : {4.4f, 3.6f, 3.0f}) // a small one finds room more often
                            if (shine(ceiling - Up * 0.35f, 0.5f, reach)) {
                                added.push_back(ceiling);
                                break;
                            }
                    }
            }
        // Lamps that shine already are refused this time because they are too close to themselves.
        hang(true);
    }
    return added;
}

void DrawCeilingLamps(Mesh &mesh, const std::vector<Vec3> &places) {
    Joiner joiner(mesh);
    for (const Vec3 &place : places) {
        // A brass plate on the ceiling and a glowing bowl below it, whose rim at -0.12 + 0.09 just
        // meets the plate.
        joiner.Turned(place - Up * 0.03f, {{0.15f, 0}, {0.17f, 0.03f}}, 14, Dye::Brass);
        joiner.Turned(place - Up * 0.12f, {{0, 0}, {0.09f, 0.012f}, {0.14f, 0.05f}, {0.15f, 0.09f}}, 14, Dye::Glow);
    }
}

/// Made beside the game's thread, too. One surface for all.
void AddLater(HouseInterior &house, const char *name, const std::shared_ptr<Material> &material,
    std::function<void(Mesh &)> make) {
    SceneObject &object = house.Object().AddChild(name);
    const Ref<MeshRenderer> target = object.Add<MeshRenderer>();
    target->castsShadow = false;
    const auto mesh = std::make_shared<Mesh>();
    Jobs::Run([mesh, make = std::move(make)] { make(*mesh); },
        [mesh, material, target] {
            if (!target) return;
            target->mesh = mesh;
            target->materials = {material};
        });
}

/// The mansion has room for stairs that are worth looking at.
void AddGrandStairs(HouseInterior &house, const Plan &plan, const std::shared_ptr<Material> &material) {
    const Vec2 way = plan.stairsHead - plan.stairsFoot, middle = (plan.stairsFoot + plan.stairsHead) * 0.5f;
    const float rise = plan.FloorOf(1);
    ModelKind kind{Stairs[0], Recipe::Stairs, {glm::length(way), rise, plan.stairsWidth}};
    // Centred on its middle, which is why the object is placed at half the rise. It is not turned,
    // so the plan's stairs must climb towards +x.
    kind.low = -kind.size * 0.5f;
    Shape shape = MakeShape(kind);
    Joiner joiner(shape.body);
    constexpr int Steps = 20; // as the recipe makes them of this height
    // The runner covers 56 percent of the width. Its steps fit those of the flight only as long as
    // both have the same number.
    const float run = kind.size.x / Steps, half = plan.stairsWidth * 0.28f;
    for (int step = 0; step < Steps; ++step) { // a runner down the middle
        // Shifted 3 cm towards the foot and 6 mm up, so that the cloth lies before the riser and
        // on the tread instead of in the wood. With a rise of 3 m each step is 15 cm high.
        const float x = kind.low.x + run * static_cast<float>(step) - 0.03f,
                    y = kind.low.y + rise / Steps * static_cast<float>(step + 1) + 0.006f;
        joiner.Sheet({x, y, -half}, {x, y, half}, {x + run, y, half}, {x + run, y, -half}, Dye::Cloth1);
        joiner.Sheet(
            {x, y - rise / Steps, half}, {x, y, half}, {x, y, -half}, {x, y - rise / Steps, -half}, Dye::Cloth1, 0.8f);
    }
    SceneObject &object = house.Object().AddChild("Grand stairs", {middle.x, rise / 2, middle.y});
    auto &renderer = object.Add<MeshRenderer>();
    renderer.mesh = std::make_shared<Mesh>(std::move(shape.body));
    renderer.materials = {material};
    renderer.castsShadow = false;
    SceneObject &solid = object.AddChild("Solid");
    solid.SetLayer(layer::InteriorProps);
    solid.SetTag(tag::Wood);
    // The solid is a ramp, while the steps are only to be seen.
    AddRamp(solid, kind.size);
}

/// Before sofas and beside beds.
void AddRugs(HouseInterior &house, const std::shared_ptr<Material> &material) {
    constexpr int Coffee[]{313, 314, 316, 317}, Beds[]{111, 112, 113};
    auto mesh = std::make_shared<Mesh>();
    Joiner joiner(*mesh);
    // Lays one rug of four bands, at an offset in the object's own frame. Only the turn about the
    // upright axis is taken, so that the rug lies level.
    const auto rug = [&](const HeistPropPlacement &object, Vec3 at, Vec2 half, int pattern) {
        const Quat turn = FromAngles(0, object.rotation.y, 0);
        const Vec3 middle = object.position + turn * at;
        constexpr Dye bands[][4]{{Dye::Cloth3, Dye::Linen, Dye::Cloth4, Dye::Linen},
            {Dye::Linen, Dye::Cloth1, Dye::Linen, Dye::Cloth2}, {Dye::Cloth4, Dye::Cloth3, Dye::Linen, Dye::Cloth4},
            {Dye::Cloth1, Dye::CurtainHem, Dye::Cloth4, Dye::Cloth1}};
        for (int band = 0; band < 4; ++band) {
            // What each band is smaller than the first on every side. Half a width of 0.85 gives
            // 0.85, 0.75, 0.69 and 0.43, and each band lies 1.5 mm higher so that it shows on top.
            constexpr float Widths[]{0, 0.10f, 0.16f, 0.42f};
            const Vec2 size = half - Widths[band];
            if (std::min(size.x, size.y) <= 0.05f) break;
            // The object's own height is taken off again and the floor's put in, so the rug lies
            // on the floor however high the object's origin is.
            const float y = 0.004f + 0.0015f * static_cast<float>(band) - object.position.y +
                            FloorBelow(object.position, PlanOf(house.interiorId));
            joiner.Sheet(middle + turn * Vec3(-size.x, y, -size.y), middle + turn * Vec3(-size.x, y, size.y),
                middle + turn * Vec3(size.x, y, size.y), middle + turn * Vec3(size.x, y, -size.y), bands[pattern][band],
                0.95f);
        }
    };
    for (const HeistPropPlacement &object : house.data->objects) {
        if (IsOneOf(object.modelId, Coffee)) rug(object, Zero, {0.85f, 1.25f}, house.interiorId % 3);
        // Mirrored beds get no rug. The rug lies to one side and reaches 55 cm past the bed's half
        // size at both ends.
        if (IsOneOf(object.modelId, Beds) && object.scale.x > 0)
            rug(object, {0.55f, 0, 0}, {0.75f, KindOf(object.modelId).size.x / 2 + 0.55f},
                (house.interiorId + object.roomId) % 3);
    }
    if (house.interiorId == Mansion)
        for (const Plan::Room &room : PlanOf(Mansion).rooms)
            if (room.kind != "bathroom" && room.kind != "washroom" && room.kind != "kitchen" &&
                room.kind != "back_hall") {
                const Plan::Area &area = room.floors.front();
                HeistPropPlacement carpet;
                const Vec2 at = (area.low + area.high) * 0.5f;
                carpet.position = {at.x, PlanOf(Mansion).FloorOf(room.storey), at.y};
                // The carpet takes 64 percent of the room each way, which leaves the floor to be
                // seen all round it.
                const Vec2 half = (area.high - area.low) * 0.32f;
                // Around gives the carpet back in one piece when the opening does not touch it.
                if (room.storey == 1 && Around({at - half, at + half}, PlanOf(Mansion).Opening()).size() != 1)
                    continue; // the stairs come up there
                rug(carpet, Zero, half, 3);
                const float y = carpet.position.y + 0.0105f; // with a star in its middle
                // Four diamonds, from large to small. The smaller the size, the higher it lies,
                // from about 0.2 to 3.5 mm above y, so each shows on the one before.
                for (const auto &[size, dye] : {std::pair(0.62f, Dye::CurtainHem), std::pair(0.56f, Dye::Cloth4),
                         std::pair(0.25f, Dye::CurtainHem), std::pair(0.20f, Dye::Cloth1)}) {
                    const Vec2 tip = half * size;
                    joiner.Sheet({at.x - tip.x, y + (0.64f - size) * 0.008f, at.y},
                        {at.x, y + (0.64f - size) * 0.008f, at.y + tip.y},
                        {at.x + tip.x, y + (0.64f - size) * 0.008f, at.y},
                        {at.x, y + (0.64f - size) * 0.008f, at.y - tip.y}, dye, 0.95f);
                }
            }
    if (mesh->positions.empty()) return;
    auto &renderer = house.Object().AddChild("Rugs").Add<MeshRenderer>();
    renderer.mesh = mesh;
    renderer.materials = {material};
    renderer.castsShadow = false;
}

void AddHum(SceneObject &object, const ClipPtr &clip, float farthest) {
    object.Add<SoundSource>([&](SoundSource &source) {
        source.clip = clip;
        source.loop = source.playOnStart = true;
        source.nearest = 1;
        source.farthest = farthest;
        source.linear = true;
    });
}

}

// Adds what belongs to the house and not to one object. HouseCreator::Instance must be set by now,
// as the ceiling material is taken from it.
void Decorator::Finish(HouseInterior &house) {
    const Plan &plan = PlanOf(house.interiorId);
    AddRailings(house, plan, Furniture(house.interiorId));
    AddLinings(house, plan, Furniture(house.interiorId));
    AddBacking(house, plan, MainFloor(house.interiorId), HouseCreator::Instance->ceilingMaterials.front());
    // Picked by house number: house 6 gives 6 % 4 = 2 and so pattern 5.
    constexpr int TilePatterns[]{1, 3, 5, 1};
    AddTiles(house, plan, floors[static_cast<std::size_t>(TilePatterns[house.interiorId % 4])]);
    AddRugs(house, Furniture(house.interiorId));
    AddLater(house, "Pictures", Furniture(house.interiorId),
        [layout = *house.data, number = house.interiorId](Mesh &mesh) { HangPictures(mesh, number, layout); });
    std::vector<Vec3> chandeliers;
    if (house.interiorId == Mansion) {
        AddGrandStairs(house, plan, Furniture(Mansion));
        const GrandRooms rooms(plan, *house.data);
        // The corner pieces can be bumped into at once, while what is to be seen of the rooms
        // comes later from the job.
        for (const Vec3 &corner : rooms.corners) {
            SceneObject &solid = house.Object().AddChild("Corner piece", corner);
            solid.SetLayer(layer::InteriorProps);
            solid.Add<BoxCollider>().Set(
                {0, CornerPieceHeight / 2, 0}, {CornerPieceHalf * 2, CornerPieceHeight, CornerPieceHalf * 2});
        }
        AddLater(house, "Grand rooms", Furniture(Mansion), [rooms, &plan](Mesh &mesh) { rooms.Draw(mesh, plan); });
        chandeliers = rooms.chandeliers;
    }
    AddLater(house, "Ceiling lamps", Furniture(house.interiorId),
        [places = AddLamps(house, plan, chandeliers)](Mesh &mesh) { DrawCeilingLamps(mesh, places); });
    for (int storey = 0; storey < 2; ++storey)
        AddShadows(house, plan.FloorOf(storey));
    for (const Ref<HouseObject> &object : house.objectList)
        if (IsOneOf(object->modelId, Fridges))
            AddHum(object->Object(), HouseSounds::Fridge(), 6);
        else if (object->modelId == Clock)
            AddHum(object->Object(), HouseSounds::Clock(), 5);
}

}
