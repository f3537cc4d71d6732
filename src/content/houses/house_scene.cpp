/*
 * Builds the scene of the houses over several calls. The first call hands the painting of
 * surfaces, the props and the sounds to a preparation, and the following ones wait for it. Once it
 * is done, one object gets the house creator, its style and the nested templates for house, room
 * and interact area. The same object carries the light that tints the window panes by the hour.
 */
#include "content/houses/house_scene.h"

#include "content/businesses/props.h"
#include "content/houses/decorator.h"
#include "content/houses/tastes.h"
#include "content/sounds/house_sounds.h"
#include "core/layers.h"
#include "core/tags.h"
#include "engine/graphics.h"
#include "engine/jobs.h"
#include "engine/physics.h"
#include "engine/scene.h"
#include "houses/house_interior.h"
#include "player/game_manager.h"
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

/// It gets dark with the day, behind the panes and in the house where the player is.
class WindowLight : public Component {
public:
    std::shared_ptr<Material> panes;

private:
    // The panes follow the sky wherever the player is. The ambient light is shared by the whole
    // world, so it is written only while the player is inside a house.
    void OnFrame() override {
        constexpr float LeastChange = 0.02f; // hours
        const SkyManager *sky = SkyManager::Instance.Get();
        if (!sky) return;
        // As shown starts at -1, the first frame sets a colour at any hour. The absolute
        // difference also catches the jump from 24 back to 0.
        if (std::abs(sky->GetTime() - shown) >= LeastChange) Show(sky->GetTime());
        const GameManager *game = GameManager::Instance.Get();
        if (!game || !game->playerCharacterInfo || game->PlayerInHouseInterior() < 0) return;
        Environment &air = Environment::Get();
        air.ambientSky = Lerp(Color{0.75f, 0.75f, 0.75f}, Color{0.52f, 0.48f, 0.46f}, evening);
        air.ambientEquator = Lerp(colors::White, Color{0.70f, 0.63f, 0.58f}, evening);
    }

    // Finds the two sights around the hour and blends them. At 5.3 the share between 5 and 5.6 is
    // 0.5, so evening becomes 0.8. Rows must stay sorted with distinct hours, or the share divides
    // by zero.
    void Show(float hour) {
        constexpr Color Moonlight{0.20f, 0.27f, 0.46f};
        constexpr struct {
            float hour;
            Color light;
            float evening;
        } sights[]{{0, Moonlight, 1}, {5, Moonlight, 1}, {5.6f, {0.62f, 0.50f, 0.52f}, 0.6f}, {6.3f, {1, 1, 1}, 0},
            {17.6f, {1, 1, 1}, 0}, {18.5f, {0.85f, 0.52f, 0.38f}, 0.6f}, {19.2f, Moonlight, 1}, {24, Moonlight, 1}};
        shown = hour;
        for (std::size_t next = 1; next < std::size(sights); ++next) {
            const auto &before = sights[next - 1], &after = sights[next];
            if (shown > after.hour) continue;
            const float share = (shown - before.hour) / (after.hour - before.hour);
            panes->SetColor(Lerp(before.light, after.light, share));
            evening = Lerp(before.evening, after.evening, share);
            return;
        }
    }

    float shown = -1, evening = 0;
};

void BuildInteriorRoot(SceneObject &root) {
    HouseInterior &house = root.Add<HouseInterior>();
    house.interactAreaTemplate = Template("Interact area", BuildInteractArea);
    house.roomCenterTemplate = Template("Room", BuildRoomCenter);
}

}

// The slices share static state, so slice 0 has to come first; it also starts everything afresh.
bool BuildHouseScene(Scene &scene, int slice) {
    static std::shared_ptr<Surfaces> surfaces;
    static Preparation preparation;
    if (slice == 0) {
        surfaces = std::make_shared<Surfaces>();
        preparation = {};
        // The captured pointer keeps the surfaces alive for as long as the work holds them.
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
