/*
 * Hangs the doors of buildings with an inside and connects them with the navigation mesh.
 * LinkDoors lays links for the doors of the whole city; HangDoors later builds the doors of one
 * building, and Join finds each one's link by its shared number. LinkDoors therefore has to come
 * first, or the doors stay without links. Ordinary doors swing, entries are pairs that move people
 * to another place, and the offline garage has a gate with a link of its own.
 */
#include "content/city/doors.h"

#include "characters/ai_character_movement.h"
#include "content/city/brush.h"
#include "content/city/piece_scenes.h"
#include "content/sounds/house_sounds.h"
#include "content/sounds/world_sounds.h"
#include "core/areas.h"
#include "core/game_controller.h"
#include "core/layers.h"
#include "core/tags.h"
#include "engine/graphics.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/sound.h"
#include "houses/door.h"
#include "houses/interiors.h"
#include "multiplayer/shared_objects.h"
#include "world/map_streamer.h"
#include "world/small_components.h"

#include <algorithm>
#include <map>

namespace content::city {

using namespace game;

namespace {

constexpr float leafHeight = 2.24f, leafHalf = 0.035f;

// Doors that belong to no business, by the numbers under which online players share them
constexpr int others[]{3220, 3223, 3257, 3266, 3273, 3302, 3304, 3311, 3312, 3313, 3314, 3315, 3316, 3317, 3318, 3319,
    3320, 3321, 3322, 3323, 3324, 3325, 3326, 3327, 3328, 3329, 3330, 3331, 3332, 3333, 3337, 3338, 3339, 3340, 3346,
    3347, 3348, 3349, 3350, 3352, 3353, 3354, 3355, 3356, 3357, 3368, 3370, 3371, 3372, 3373, 3374, 3375};
// A door without a business carries its position in this list as its element, so inserting a
// number in the middle renumbers the doors after it. The assertion notices a changed count, not a
// changed order.
static_assert(std::size(others) == 52);

constexpr float leafWidth = Cell - 0.1f; // of the one leaf that all doors are hung with

std::shared_ptr<Mesh> LeafMesh() {
    // Built once and shared by all leaves. It is deliberately not destroyed, so it outlives
    // whatever still refers to it when the program ends.
    static const auto &mesh = *new auto([] {
        auto made = std::make_shared<Mesh>();
        Brush brush{*made};
        constexpr float width = leafWidth; // two of them leave no gap to look through
        // Reaches from x = 0 to the full width, which puts the hinge at the origin: turning the
        // leaf swings it.
        Footprint leaf{{width / 2, 0}, {1, 0}, {width / 2, leafHalf}};
        brush.Box(leaf, 0.01f, leafHeight, {0.62f, 0.50f, 0.42f});
        for (float side : {-1.0f, 1.0f}) {
            // The pictures lie 4 mm in front of the wood, or the two surfaces would flicker.
            // Corners start at the left as seen from either side, so the picture is mirrored on
            // one of them to keep the handle away from the hinge.
            Vec3 a{side < 0 ? 0 : width, 0.01f, side * (leafHalf + 0.004f)}, b{side < 0 ? width : 0, 0.01f, a.z},
                up{0, leafHeight, 0};
            constexpr float hinge = 0.034f, handle = 0.216f, foot = 0.03f, head = 0.93f; // in the picture, off its rims
            brush.Quad(a, a + up, b + up, b, Color{1, 1, 1}, Row::Door, {side < 0 ? hinge : handle, foot},
                {side < 0 ? handle : hinge, head});
        }
        return made;
    }());
    return mesh;
}

SceneObject &AddArea(SceneObject &door, Vec3 centre, Vec3 size) {
    SceneObject &area = door.AddChild("Door area");
    area.SetTag(tag::Door);
    area.SetLayer(layer::Trigger);
    auto &box = area.Add<BoxCollider>();
    box.Set(centre, size);
    box.SetTrigger(true);
    return area;
}

/// Hangs the leaves in the frame, the second one on the other side. They stand closed.
std::vector<DoorInfo> AddLeaves(SceneObject &door, const DoorPlace &place) {
    std::vector<DoorInfo> leaves;
    for (int i = 0; i < place.leaves; i++) {
        SceneObject &leaf = door.AddChild("Leaf");
        leaf.SetTag(tag::Wood);
        auto &renderer = leaf.Add<MeshRenderer>();
        renderer.mesh = LeafMesh();
        renderer.materials = {CityMaterial()};
        renderer.castsShadow = false; // the sun would throw it through the roof
        DoorInfo info;
        info.moveRot = true;
        info.closedRot = {0, i == 0 ? 0.0f : 180.0f, 0};
        // The second leaf hangs at the far end, turned round, and reaches back to the middle. It
        // goes from 180 to 278 degrees while the first goes from 0 to -98, so both swing to the
        // same side.
        info.openRot = info.closedRot + Vec3(0, i == 0 ? -98 : 98, 0);
        info.doorTransform = leaf;
        info.collider = leaf.Add<BoxCollider>();
        info.collider->Set({leafWidth / 2, leafHeight / 2, 0}, {leafWidth, leafHeight, 2 * leafHalf});
        leaf.SetLocalPosition({i == 0 ? 0 : place.width, 0, 0});
        leaf.SetLocalAngles(info.closedRot);
        // Stretches the shared leaf to its part of the opening: two leaves in 3 m are 1.5 m each.
        leaf.SetLocalScale({place.width / static_cast<float>(place.leaves) / leafWidth, 1, 1});
        leaves.push_back(info);
    }
    return leaves;
}

// In the door's own space x runs from the hinge along the width and z points outwards. The areas
// and leaves are measured in this space.
Door &AddDoor(SceneObject &building, const char *name, const DoorPlace &place) {
    SceneObject &object = building.AddChild(name);
    object.SetPose(place.hinge, FromAngles(0, place.yaw, 0));
    return object.Add<Door>();
}

void LetSound(Door &door) {
    door.shutClip = HouseSounds::DoorShuts();
    door.audioSource = door.Object().Add<SoundSource>([](SoundSource &source) {
        source.clip = WorldSounds::DoorSwings();
        source.nearest = 4;
        source.farthest = 30;
    });
}

/// Who is led by the mesh gets through a door by its link: there whether the door is loaded or not.
class DoorLinks : public Component {
public:
    static inline Ref<DoorLinks> Instance;
    std::map<int, Ref<NavLink>> in, out; // by the shared number; out: of entries, the others are used both ways

    NavLink &Add(const DoorPlace &place, Vec3 from, Vec3 to) {
        SceneObject &object = Object().AddChild("Door link");
        auto &marker = object.Add<OMLInfo>();
        return object.Add<NavLink>([&](NavLink &link) {
            link.from = from;
            link.to = to;
            // An entry gets two links of one direction each, because its two sides are separate
            // doors. Other doors share one link for both ways.
            link.bothWays = !place.entry;
            link.area = area::BuildingInterior;
            link.marker = marker;
        });
    }

private:
    void OnCreated() override { Instance = this; }
};

/// A locked door closes its link, which stays so while the door's piece is away.
void Join(Door &door, std::map<int, Ref<NavLink>> DoorLinks::*side, int number) {
    if (!DoorLinks::Instance) return; // a part of the city without its mesh
    // side chooses between the ways in and out, since both doors of an entry have the same number.
    const auto &links = (*DoorLinks::Instance).*side;
    const auto found = links.find(number);
    if (found == links.end() || !found->second) return;
    door.offMeshLink = found->second;
    // Door and link now know each other. The link belongs to the object of DoorLinks, not to the
    // door, and so remains when the door is removed.
    found->second->Object().Get<OMLInfo>()->door = door;
    found->second->SetOpen(!door.isLocked);
}

/// What online players share of a door, and what robberies know it by.
void Share(Door &door, const DoorPlace &place) {
    auto &shared = door.Object().Add<SpecialObject>();
    shared.objectId = SharedNumber(place);
    shared.heistId = place.business;
    shared.elementId = place.element;
    shared.haveMultiplayerHeist = place.business >= 0;
    // Looks the link up by objectId, which must be set by now.
    Join(door, &DoorLinks::in, shared.objectId);
}

/// Through these one changes place: one door for each side. Only the way in is shared, and may be locked.
void AddEntry(SceneObject &building, const DoorPlace &place, InteriorConfig &inside) {
    Door &in = AddDoor(building, "Way in", place);
    // The leaves are not handed to the door as in HangDoors: here one is moved through, and
    // nothing has to swing.
    AddLeaves(in.Object(), place);
    // From 0.1 to 1.9 m in front of the door; the area of the way out covers the same stretch
    // behind it. They do not overlap, so a single point lies in one of them at most.
    AddArea(in.Object(), {place.width / 2, 1.1f, 1}, {place.width + 0.7f, 2.2f, 1.8f});
    in.teleport = in.Object().AddChild("Arrival");
    in.teleport->SetPose(place.inside.position, FromAngles(0, place.inside.yaw, 0));
    in.interiorConfig = inside;
    inside.exteriorDoors.emplace_back(in);
    in.availableForRobbers = SharedObjectAt(SharedNumber(place)).availableForRobbers;
    Share(in, place);

    Door &out = AddDoor(building, "Way out", place);
    AddArea(out.Object(), {place.width / 2, 1.1f, -1}, {place.width + 0.7f, 2.2f, 1.8f});
    out.teleport = out.Object().AddChild("Arrival");
    out.teleport->SetPose(place.outside.position, FromAngles(0, place.outside.yaw, 0));
    Join(out, &DoorLinks::out, SharedNumber(place));
}

/// Four sections that run up under the ceiling. A driver works it from his seat, but not while he stands beneath it.
void HangGate(SceneObject &building, const OpenBuilding &garage) {
    constexpr int sections = 4;
    constexpr float high = OpeningHeight / sections, thick = 0.05f, clear = 2.9f, drive = 2.6f; // metres
    // The garage must have a wall piece of kind O, as the result is used without a check.
    const auto opening = std::ranges::find_if(garage.walls, [](const InnerWall &wall) { return wall.kind == 'O'; });
    const float wide = glm::length(opening->b - opening->a), deep = 2 * garage.area.half.y - clear;
    SceneObject &object = building.AddChild("Gate");
    object.SetPose(
        OnGround((opening->a + opening->b) * 0.5f, FloorHeight), FromAngles(0, YawTowards(garage.area.Back()), 0));
    Door &gate = object.Add<Door>();
    gate.fromVehicle = true;
    gate.speed = 0.6f;
    // Here z points into the garage. With 12 m of depth this area reaches from 2.9 to 12 m behind
    // the gate, the next from 2.9 to 5.5 m before it. The stretch between belongs to neither.
    AddArea(object, {0, 1.1f, clear + deep / 2}, {wide, 2.2f, deep});
    AddArea(object, {0, 1.1f, -clear - drive / 2}, {wide, 2.2f, drive});

    auto mesh = std::make_shared<Mesh>();
    Brush brush{*mesh};
    brush.Box({{0, 0}, {1, 0}, {wide / 2, thick / 2}}, -high / 2, high / 2, {0.58f, 0.61f, 0.64f}, true, true);
    // A darker strip, twice as thick, along the lowest 5 cm, which marks where one section ends.
    brush.Box({{0, 0}, {1, 0}, {wide / 2, thick}}, -high / 2, 0.05f - high / 2, {0.40f, 0.42f, 0.45f}, true, true);
    for (int i = 0; i < sections; i++) { // the uppermost first
        SceneObject &section = object.AddChild("Section");
        section.SetTag(tag::Metal);
        MeshRenderer &renderer = section.Add<MeshRenderer>();
        renderer.mesh = mesh;
        renderer.materials = {CityMaterial()};
        DoorInfo &info = gate.doors.emplace_back();
        info.movePos = info.moveRot = true;
        // The middle of each section: half a section below the top for the first, half a section
        // above the floor for the fourth.
        info.closedPos = {0, OpeningHeight - high * (static_cast<float>(i) + 0.5f), 0};
        // Open sections lie flat, 15 cm above the opening and one behind another. The uppermost
        // goes in farthest, so they keep their order and do not overlap.
        info.openPos = {0, OpeningHeight + 0.15f, 0.2f + high * (static_cast<float>(sections - i) - 0.5f)};
        info.openRot = {90, 0, 0};
        info.doorTransform = section;
        info.collider = section.Add<BoxCollider>();
        info.collider->SetSize({wide, high, thick});
        // The lowest section alone blocks the way for navigation; the others hang above it.
        if (i < sections - 1) continue;
        section.Add<NavObstacle>([&](NavObstacle &shut) {
            shut.size = {wide, high, thick};
            shut.stillSeconds = 0;
        });
    }
    LetSound(gate);
    gate.FastOpen();

    auto name = std::make_shared<Mesh>(); // only where cars are kept for the next game
    Brush(*name).Sign({0, OpeningHeight + 0.95f, -0.62f}, {1, 0}, 0.62f, GarageSign, {1, 0.92f, 0.74f});
    MeshRenderer &letters = object.AddChild("Name").Add<MeshRenderer>();
    letters.mesh = name;
    letters.materials = {CityMaterial()};
    letters.castsShadow = false;

    constexpr float SeenWithin = 150; // metres
    DetailLevels::Level near{SeenWithin, {}};
    // Gathers the renderers that exist now, so sections and name have to be added before.
    for (MeshRenderer *part : object.AllBelow<MeshRenderer>())
        near.renderers.emplace_back(part);
    object.Add<DetailLevels>().levels = {std::move(near)};

    auto &marker = object.Add<OMLInfo>(); // who is led by the mesh opens it, too
    marker.door = gate;
    object.Add<NavLink>([&](NavLink &link) {
        link.from = object.ToWorld({0, 0, -1.2f});
        link.to = object.ToWorld({0, 0, 1.2f});
        link.area = area::BuildingInterior;
        link.marker = marker;
    });
}

}

int SharedNumber(const DoorPlace &door) {
    return door.business >= 0 ? ObjectOf(door.business, door.element) : others[door.element];
}

void LinkDoors(Scene &scene) {
    auto &links = SceneObject::New("Door links", nullptr, &scene).Add<DoorLinks>();
    for (const OpenBuilding &building : TheCity().openBuildings)
        for (const DoorPlace &door : building.doors) {
            // These spots are the middle of a body; a link needs the floor beneath.
            Vec3 outside = door.outside.position - Up, inside = door.inside.position - Up;
            if (!door.entry) { // beyond the way of its leaves, and close behind it
                const Vec3 out = FromAngles(0, door.yaw, 0) * Forward,
                           middle = door.hinge + FromAngles(0, door.yaw, 0) * Vec3(door.width / 2, 0, 0);
                outside = middle + out * 1.35f;
                inside = middle - out * 0.75f;
            }
            const int number = SharedNumber(door);
            links.in[number] = links.Add(door, outside, inside);
            // The first link of an entry leads in only, so the way back needs its own.
            if (door.entry) links.out[number] = links.Add(door, inside, outside);
        }
}

void HangDoors(SceneObject &building, const OpenBuilding &open, MapStreamerBuilding &streamed) {
    // Offline the gate replaces the garage's listed doors altogether. Online the garage goes on
    // like other buildings.
    if (open.name == "Garage" && !Online())
        return HangGate(building, open); // the server's doors have all been given out
    InteriorConfig *inside = nullptr;
    if (!open.plan->entries.empty()) {
        constexpr int firstNumber = 100;
        SceneObject &object = building.AddChild("Inside");
        object.SetLayer(layer::Trigger);
        object.SetPose(OnGround(open.area.centre, FloorHeight), FromAngles(0, YawTowards(open.area.Back()), 0));
        inside = &object.Add<InteriorConfig>();
        inside->interiorId = firstNumber + open.business;
        inside->keepBuildingsStreamed = {streamed};
        auto &box = object.Add<BoxCollider>();
        // Ends 0.4 m inside the outline on each side, so that somebody close to the outer wall
        // does not count as being inside. It stands on the floor, hence half the height for its
        // centre.
        box.Set({0, open.plan->height / 2, 0},
            {open.area.half.x * 2 - 0.8f, open.plan->height, open.area.half.y * 2 - 0.8f});
        box.SetTrigger(true);
        inside->interiorTrigger = box;
        object.Add<InteriorRegister>();
    }
    for (const DoorPlace &place : open.doors) {
        if (place.entry && inside) {
            AddEntry(building, place, *inside);
            continue;
        }
        Door &door = AddDoor(building, "Door", place);
        door.doors = AddLeaves(door.Object(), place);
        door.Object().Add<LeavesSwingPast>();
        // Reaches 1.3 m to both sides, so one area serves either way.
        AddArea(door.Object(), {place.width / 2, 1.1f, 0}, {place.width + 0.6f, 2.2f, 2.6f});
        LetSound(door);
        const SharedObject &shared = SharedObjectAt(SharedNumber(place));
        door.availableForRobbers = shared.availableForRobbers;
        Share(door, place);
        // A door already open in the shared state has to stand open when its building is loaded.
        // This comes after the leaves are handed over, since they are what moves.
        if (shared.status == 1) door.FastOpen();
    }
}

}
