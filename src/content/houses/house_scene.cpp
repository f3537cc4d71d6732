#include "content/houses/house_scene.h"

#include "content/businesses/props.h"
#include "content/houses/decorator.h"
#include "content/houses/tastes.h"
#include "content/sounds/house_sounds.h"
#include "core/world_numbers.h"
#include "engine/graphics.h"
#include "engine/jobs.h"
#include "engine/physics.h"
#include "engine/scene.h"
#include "houses/house_interior.h"
#include "player/interact_area.h"
#include "world/sky_manager.h"

#include <cmath>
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

/// Behind the panes it gets dark with the day.
class WindowLight : public Component {
public:
    std::shared_ptr<Material> panes;

private:
    void OnFrame() override {
        constexpr float LeastChange = 0.02f; // hours
        const SkyManager *sky = SkyManager::Instance.Get();
        if (!sky || std::abs(sky->GetTime() - shown) < LeastChange) return;
        shown = sky->GetTime();
        constexpr struct {
            float hour;
            Color light;
        } sights[]{{0, {0.05f, 0.07f, 0.13f}}, {5, {0.05f, 0.07f, 0.13f}}, {5.6f, {0.62f, 0.50f, 0.52f}},
            {6.3f, {1, 1, 1}}, {17.6f, {1, 1, 1}}, {18.5f, {0.85f, 0.52f, 0.38f}}, {19.2f, {0.05f, 0.07f, 0.13f}},
            {24, {0.05f, 0.07f, 0.13f}}};
        for (std::size_t next = 1; next < std::size(sights); ++next) {
            const auto &[since, before] = sights[next - 1];
            const auto &[until, after] = sights[next];
            if (shown > until) continue;
            panes->SetColor(Lerp(before, after, (shown - since) / (until - since)));
            return;
        }
    }

    float shown = -1;
};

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
            HouseSounds::DoorShuts();
        });
    }
    if (!preparation.Done()) {
        std::this_thread::yield();
        return true;
    }
    HouseCreator &creator = SceneObject::New("House creator", nullptr, &scene).Add<HouseCreator>();
    creator.style = std::make_shared<Decorator>(creator, *surfaces);
    creator.interiorRootTemplate = Template("House", BuildInteriorRoot);
    creator.Object().Add<WindowLight>().panes = creator.windowsGlassMaterial;
    surfaces.reset();
    return false;
}

}
