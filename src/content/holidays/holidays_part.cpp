/*
 * Builds the holiday objects of the city in two passes. MakeHolidays sets up one root with
 * fireworks, snowfall, bells, tree lights and the haunted mansion, and hands them to
 * ChristmasMapUpdate and HalloweenMapUpdate, which work on what they are given here.
 * ConnectHolidays then searches the scene for the dialogs and the footsteps, so those must exist
 * before it runs. Much is built on any day and starts switched off, while the bells and the snowy
 * steps depend on the date at the moment of building.
 */
#include "content/scenes/kit.h"

#include "content/city/piece_scenes.h"
#include "content/holidays/fireworks_show.h"
#include "content/holidays/mansion.h"
#include "content/holidays/street_dress.h"
#include "content/sounds/holiday_sounds.h"
#include "core/tags.h"
#include "engine/graphics.h"
#include "engine/sound.h"
#include "player/fp_camera_look.h"
#include "player/fp_controller.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "ui/dialogs_ui.h"
#include "ui/game_screen.h"
#include "world/christmas.h"
#include "world/fireworks.h"
#include "world/halloween_decorations.h"

/// What Halloween and Christmas bring to the whole city. The streets are dressed with their pieces.
namespace content {

namespace {

/// Snow falls around whoever looks, but not under a roof.
class FallsAroundTheView : public Component {
    void OnFrame() override {
        const Camera *view =
            PlayerController::Instance ? PlayerController::Instance->GetCurrentPlayerCamera() : nullptr;
        Particles &flakes = *Get<Particles>();
        // Without a camera, or with the player indoors, no new flakes start.
        flakes.emitting = view && !(GameManager::Instance && GameManager::Instance->PlayerInInterior());
        // The emitter hangs 7 ahead along the line of sight and 9 above that point: 9 over the eye
        // for a level look, but 2 for a look straight down. Without a camera it stays where it
        // was.
        if (view) Object().SetPosition(view->Position() + view->ForwardAxis() * 7.0f + Up * 9.0f);
    }
};

SceneObject &MakeSnowfall(SceneObject &parent) {
    SceneObject &snow = parent.AddChild("Snowfall", Zero, FromAngles(90, 0, 0)); // downwards
    snow.SetActive(false);
    snow.Add<Particles>([](Particles &flakes) {
        constexpr int Size = 16;
        auto picture = std::make_shared<Texture>(Size, Size, std::vector<std::uint8_t>(), true, false);
        for (int y = 0; y < Size; ++y)
            for (int x = 0; x < Size; ++x) {
                const Vec2 at = (Vec2(x, y) + 0.5f) * 2.0f / static_cast<float>(Size) - 1.0f;
                // Opaque up to half the radius, then fading: a distance of 0.75 gives 0.5. The
                // corners lie beyond 1, where the clamp keeps them clear.
                picture->SetPixel(x, y, colors::White.WithAlpha(Clamp01((1 - glm::length(at)) * 2)));
            }
        flakes.material = std::make_shared<Material>(Material::Kind::Transparent, colors::White, picture);
        flakes.rate = 190;
        flakes.most = 1000;
        flakes.startRadius = 17;
        flakes.spread = 14;
        // Life and speed go together: the slowest flake with the shortest life falls 2.1 * 4 =
        // 8.4, about from the emitter down to a level eye.
        flakes.lifeLow = 4, flakes.lifeHigh = 5.5f;
        flakes.speedLow = 2.1f, flakes.speedHigh = 3.4f;
        flakes.sizeLow = 0.035f, flakes.sizeHigh = 0.075f;
        flakes.colorLow = flakes.colorHigh = {0.95f, 0.97f, 1, 0.9f};
        flakes.endColor = colors::White;
    });
    snow.Add<FallsAroundTheView>();
    return snow;
}

/// Bells from the old town.
void MakeBells(SceneObject &parent) {
    // The day is asked once, while building. On other days there is no tower object to switch on
    // later.
    if (holidays::Today() != holidays::Holiday::Christmas) return;
    SceneObject &tower = parent.AddChild("Church bells", {100, 40, 640});
    tower.Add<SoundSource>([](SoundSource &bells) {
        bells.clip = HolidaySounds::ChurchBells();
        bells.loop = bells.playOnStart = true;
        bells.volume = 0.35f;
        bells.nearest = 60;
        bells.farthest = 420;
        bells.linear = true;
    });
}

/// The one material of everything that is built turns white.
void AddWinter(
    SceneObject &to, const std::function<void(ChristmasMapUpdate &)> &fill = [](ChristmasMapUpdate &) {}) {
    SceneObject &winter = to.AddChild("Winter");
    // The lambda holds references to this function's arguments, so it relies on being run before
    // AddWinter returns. The material list is set first, which lets `fill` replace it.
    winter.Add<ChristmasMapUpdate>([&](ChristmasMapUpdate &update) {
        update.winterMaterials = {city::CityMaterial()};
        fill(update);
    });
}

void MakeHolidays(GameScene &game) {
    SceneObject &root = SceneObject::New("Holidays", nullptr, &game.scene);
    root.Add<FireworksGroups>();
    // Both are made before the winter object, because its update takes references to them.
    SceneObject &stand = holidays::MakeFireworks(root), &snowfall = MakeSnowfall(root);
    AddWinter(root, [&](ChristmasMapUpdate &update) {
        update.snowingParticles = snowfall;
        update.fireworksBuyArea = stand;
    });
    MakeBells(root);
    SceneObject &lights = root.AddChild("Christmas lights");
    MeshRenderer &bulbs = lights.Add<MeshRenderer>();
    bulbs.materials = {holidays::LightsMaterial()}; // of every tree and garland
    lights.Add<ChristmasTreeLights>().lightsRenderer = bulbs;

    SceneObject &haunted = root.AddChild("Halloween");
    SceneObject &mist = holidays::MakeMansionGrounds(haunted);
    HalloweenMapUpdate &update = haunted.Add<HalloweenMapUpdate>();
    update.dustStorm = mist;
    // The hunt hangs on the root and not on the Halloween object, so switching that one off does
    // not reach it. It starts inactive and is handled through this field.
    update.interiorDecorations = holidays::MakeMansionHunt(root);
}

/// What the pumpkin before the mansion has to tell.
void MakeMansionDialog(DialogsUI &dialogs) {
    constexpr float Size = 450 / kit::High; // of that layer's units
    SceneObject &layer = dialogs.dialogsCanvas->Object();
    SceneObject &place = ui::NewRect(layer, "Mansion", look::Middle, {0, 0}, {0, 0}).Object();
    place.SetLocalScale(One * Size);
    SceneObject &box = kit::Box(place, "The haunted mansion", 380);
    kit::Words(box, "<color=#ff6800>The haunted mansion</color>", kit::Title, {}, Label::Align::Middle);
    kit::Words(box,
        "Somewhere in its rooms lies a candy. Whoever finds it first is paid well, and then the next one is hidden.\n\n"
        "But the Grim Reaper lives here, and he doesn't like visitors. Bullets slow him down. A candy found makes him "
        "pause for a moment.",
        kit::Body, {}, Label::Align::Middle);
    kit::LeadsBack(kit::GoesOn(kit::Key(box, "I'm not afraid", kit::Yes, icons::Icon::Count, {0, kit::Row})))
        .Pressed.Add(&dialogs, &DialogsUI::HideHalloweenMansionDialog);
    // Made on any day and hidden until DialogsUI shows it through the field set below.
    place.SetActive(false);
    place.Add<CoversGame>();
    dialogs.halloweenMansionDialog = place;
}

void ConnectHolidays(GameScene &game) {
    // Needs at least one DialogsUI in the scene, since `front` of an empty list is undefined.
    MakeMansionDialog(*game.scene.All<DialogsUI>().front());
    if (holidays::Today() != holidays::Holiday::Christmas) return;
    // Surfaces with other tags keep the sounds they have.
    for (FP_FootSteps *steps : game.scene.All<FP_FootSteps>())
        for (Footsteps &surface : steps->footsteps)
            for (const char *outdoors : {tag::Pavement, tag::Grass, tag::Sand})
                if (surface.SurfaceTag == outdoors) surface.stepSounds = HolidaySounds::SnowSteps();
}

const ScenePart part{89, MakeHolidays, ConnectHolidays};

}

}
