#include "content/city/doors.h"

#include "content/city/brush.h"
#include "content/city/piece_scenes.h"
#include "content/sounds/world_sounds.h"
#include "core/world_numbers.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/sound.h"
#include "houses/door.h"
#include "houses/interiors.h"
#include "world/map_streamer.h"
#include "world/small_components.h"

#include <utility>

namespace content::city {

using namespace game;

namespace {

constexpr float leafHeight = 2.24f, leafHalf = 0.035f;

// The numbers under which online players share the doors: each business's in their order, then the others
constexpr int gas1[]{3227, 3259, 3271}, gas2[]{3290, 3213, 3207}, bets[]{3200, 3232}, jewelry[]{3224, 3252, 3210, 3241},
    casino[]{3369, 3216, 3218, 3226, 3212}, bank[]{3306, 3307, 3277, 3278, 3281}, watches[]{3225, 3201, 3203},
    blueCorp[]{3206, 3262, 3202, 3215, 3230, 3295, 3294, 3293, 3265},
    policeA[]{3288, 3237, 3209, 3274, 3300, 3298, 3363, 3362, 3361, 3359, 3358, 3360, 3341, 3344, 3343, 3342, 3263,
        3198, 3287, 3219, 3244, 3211, 3269, 3240, 3272},
    policeB[]{3292, 3249, 3291, 3221, 3260, 3255, 3251, 3254, 3239, 3286, 3268, 3235, 3222, 3246, 3284, 3247, 3214,
        3250, 3289, 3296, 3233, 3283, 3261, 3243, 3267};
constexpr const int *businesses[]{gas1, gas2, bets, jewelry, casino, bank, watches, blueCorp, policeA, policeB};
constexpr int others[]{3220, 3223, 3257, 3266, 3273, 3302, 3304, 3311, 3312, 3313, 3314, 3315, 3316, 3317, 3318, 3319,
    3320, 3321, 3322, 3323, 3324, 3325, 3326, 3327, 3328, 3329, 3330, 3331, 3332, 3333, 3337, 3338, 3339, 3340, 3346,
    3347, 3348, 3349, 3350, 3352, 3353, 3354, 3355, 3356, 3357, 3368, 3370, 3371, 3372, 3373, 3374, 3375};
static_assert(std::size(others) == 52);

bool StandsOpenAtFirst(int number) { return number == 3220 || number == 3257; }
bool ClosedToRobbers(const DoorPlace &door) { return door.business >= 8 && door.element >= 16 && door.element <= 19; }

std::shared_ptr<Mesh> LeafMesh() {
    static const auto &mesh = *new auto([] {
        auto made = std::make_shared<Mesh>();
        Brush brush{*made};
        constexpr float width = Cell - 0.12f;
        Footprint leaf{{width / 2, 0}, {1, 0}, {width / 2, leafHalf}};
        brush.Box(leaf, 0.01f, leafHeight, {0.62f, 0.50f, 0.42f});
        for (float side : {-1.0f, 1.0f}) {
            Vec3 a{side < 0 ? 0 : width, 0.01f, side * (leafHalf + 0.004f)}, b{side < 0 ? width : 0, 0.01f, a.z},
                up{0, leafHeight, 0};
            brush.Quad(a, a + up, b + up, b, Color{1, 1, 1}, Row::Door, {0.03f, 0}, {0.22f, 0.94f});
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

SceneObject &AddLeaf(SceneObject &door, float width) {
    SceneObject &leaf = door.AddChild("Leaf");
    auto &renderer = leaf.Add<MeshRenderer>();
    renderer.mesh = LeafMesh();
    renderer.materials = {CityMaterial()};
    leaf.Add<BoxCollider>().Set({width / 2, leafHeight / 2, 0}, {width, leafHeight, 2 * leafHalf});
    return leaf;
}

Door &AddDoor(SceneObject &building, const char *name, const DoorPlace &place) {
    SceneObject &object = building.AddChild(name);
    object.SetPose(place.hinge, FromAngles(0, place.yaw, 0));
    return object.Add<Door>();
}

/// Through these one changes place: one door for each side.
void AddEntry(SceneObject &building, const DoorPlace &place, InteriorConfig &inside) {
    Door &in = AddDoor(building, "Way in", place);
    AddLeaf(in.Object(), place.width);
    AddArea(in.Object(), {place.width / 2, 1.1f, 1}, {1.8f, 2.2f, 1.8f});
    in.teleport = in.Object().AddChild("Arrival");
    in.teleport->SetPose(place.inside.position, FromAngles(0, place.inside.yaw, 0));
    in.interiorConfig = inside;
    inside.exteriorDoors.emplace_back(in);
    if (ClosedToRobbers(place)) in.availableForRobbers = false;

    Door &out = AddDoor(building, "Way out", place);
    AddArea(out.Object(), {place.width / 2, 1.1f, -1}, {1.8f, 2.2f, 1.8f});
    out.teleport = out.Object().AddChild("Arrival");
    out.teleport->SetPose(place.outside.position, FromAngles(0, place.outside.yaw, 0));
}

}

void HangDoors(SceneObject &building, const OpenBuilding &open, MapStreamerBuilding &streamed) {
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
        SceneObject &leaf = AddLeaf(door.Object(), place.width);
        AddArea(door.Object(), {place.width / 2, 1.1f, 0}, {1.7f, 2.2f, 2.6f});
        DoorInfo info;
        info.moveRot = true;
        info.openRot = {0, -98, 0};
        info.doorTransform = leaf;
        info.collider = leaf.Get<BoxCollider>();
        door.doors.push_back(info);
        door.audioSource = door.Object().Add<SoundSource>([](SoundSource &source) {
            source.clip = WorldSounds::DoorSwings();
            source.nearest = 2;
            source.farthest = 30;
        });
        if (ClosedToRobbers(place)) door.availableForRobbers = false;

        auto &shared = door.Object().Add<SpecialObject>();
        shared.objectId = place.business >= 0 ? businesses[place.business][place.element] : others[place.element];
        shared.heistId = place.business;
        shared.elementId = place.element;
        shared.haveMultiplayerHeist = place.business >= 0;
        if (!StandsOpenAtFirst(shared.objectId)) continue;
        door.isOpen = true;
        leaf.SetLocalAngles(info.openRot);
        leaf.SetLayer(layer::InteriorProps);
    }
}

}
