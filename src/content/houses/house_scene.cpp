#include "content/houses/house_scene.h"

#include "content/businesses/props.h"
#include "content/houses/decorator.h"
#include "content/houses/plans.h"
#include "content/houses/recipes.h"
#include "content/houses/tastes.h"
#include "content/sounds/house_sounds.h"
#include "core/world_numbers.h"
#include "engine/graphics.h"
#include "engine/jobs.h"
#include "engine/physics.h"
#include "engine/scene.h"
#include "houses/house_interior.h"
#include "player/interact_area.h"

#include <thread>

namespace content::houses {

using namespace game;

namespace {

void BuildInteractArea(SceneObject &root) {
    root.SetTag(tag::InteractArea);
    root.SetLayer(layer::Trigger);
    root.Add<BoxCollider>().SetTrigger(true);
    root.Add<InteractArea>();
}

void BuildRoomCenter(SceneObject &root) {
    auto &renderer = root.Add<MeshRenderer>();
    renderer.castsShadow = false;
    root.Add<HouseRoomCenter>().meshRenderer = renderer;
}

void BuildInteriorRoot(SceneObject &root) {
    HouseInterior &house = root.Add<HouseInterior>();
    house.interactAreaTemplate = Template("Interact area", BuildInteractArea);
    house.roomCenterTemplate = Template("Room", BuildRoomCenter);
}

}

bool BuildHouseScene(Scene &scene, int slice) {
    static std::shared_ptr<Surfaces> surfaces;
    static Preparation preparation;
    if (slice == 0) {
        surfaces = std::make_shared<Surfaces>();
        preparation = {};
        preparation.Run([painted = surfaces] {
            *painted = PaintSurfaces();
            PaintedSheet();
            TasteOf(0);
            PrepareProps();
            HouseSounds::Fridge();
            HouseSounds::Clock();
            HouseSounds::DoorOpens();
        });
    }
    if (!preparation.Done()) {
        std::this_thread::yield();
        return true;
    }
    HouseCreator &creator = SceneObject::New("House creator", nullptr, &scene).Add<HouseCreator>();
    creator.style = std::make_shared<Decorator>(creator, *surfaces);
    creator.interiorRootTemplate = Template("House", BuildInteriorRoot);
    surfaces.reset();
    return false;
}

std::vector<Arrival> ArrivalsOf(int house, const HouseInteriorLayout &layout) {
    constexpr float Away = 0.85f, Waist = 1; // from the door; the middle of a body above the floor
    const Plan &plan = PlanOf(house);
    std::vector<Arrival> arrivals;
    for (const HeistInteriorFixture &door : layout.doors) {
        if (!door.hasTeleport) continue;
        const HeistPropPlacement &leaf = layout.objects.at(static_cast<std::size_t>(door.objectIndex));
        const Quat turn = FromAngles(leaf.rotation);
        const Vec3 middle = leaf.position + turn * Vec3(KindOf(leaf.modelId).size.x / 2 * leaf.scale.x, 0, 0);
        const auto inside = [&](float side) { return plan.RoomAt(middle + turn * Vec3(0, 0.2f, side * 0.9f)); };
        const float side = inside(1) >= 0 ? 1.0f : -1.0f;
        const Vec3 in = FromAngles(layout.rotation) * turn * Vec3(0, 0, side);
        arrivals.push_back({layout.ToWorld(middle) + in * Away + Up * Waist, std::atan2(in.x, in.z) / ToRadians});
    }
    return arrivals;
}

}
