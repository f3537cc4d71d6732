#include "content/scenes/controls_editor.h"

#include "appearance/characters_manager.h"
#include "content/city/city.h"
#include "content/city/piece_scenes.h"
#include "content/city/street_objects.h"
#include "content/people/clips.h"
#include "content/vehicles/vehicle_tree.h"
#include "content/weapons/models.h"
#include "core/fixed_fov.h"
#include "engine/animation.h"
#include "engine/graphics.h"
#include "engine/jobs.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "menu/main_menu.h"
#include "player/character_info.h"
#include "ui/controls_customizations.h"
#include "weapons/character_weapons.h"
#include "world/halloween_decorations.h"

/// The main menu: both sides wait for the player on a street at sunset.
namespace content {

using namespace look;
using icons::Icon;

namespace {

constexpr Vec2 Street{18, 128}; // where they stand, looking against the street's direction
constexpr float Southwards = 180;

/// Breathes a little, as if somebody held it.
class HandHeld : public Component {
    void OnStart() override { home = Object().LocalPosition(); }
    void OnFrame() override {
        const float now = Time::Now();
        Object().SetLocalPosition(
            home + Vec3(std::sin(now * 0.23f) * 0.1f, std::sin(now * 0.31f) * 0.04f, std::sin(now * 0.17f) * 0.12f));
    }
    Vec3 home = Zero;
};

/// Windows and street lamps are lit already.
class EveningLights : public Component {
    void OnStart() override {
        for (city::NightLamps *lamps : Object().Scene().All<city::NightLamps>())
            lamps->Switch(true);
    }
};

/// Red and blue shine all the time and flash in turn.
class Flashes : public Component {
public:
    std::vector<Ref<Flare>> lamps; // the first half on the left

private:
    void OnFrame() override {
        const float beat = std::fmod(Time::Now(), 0.9f);
        for (std::size_t i = 0; i < lamps.size(); ++i) {
            const bool left = i < lamps.size() / 2;
            lamps[i]->size = (beat < 0.45f) == left && std::fmod(beat, 0.15f) < 0.1f ? 1.9f : 0.8f;
        }
    }
};

void AddEvening(Scene &scene) {
    SceneObject &sun = SceneObject::New("Sun", nullptr, &scene);
    sun.SetRotation(FromAngles(15, -42, 0));
    sun.Add<Light>([](Light &light) {
        light.kind = Light::Kind::Sun;
        light.color = {1, 0.66f, 0.40f};
        light.strength = 1.0f;
    });
    Environment &air = Environment::Get();
    air.ambientSky = {0.46f, 0.44f, 0.56f};
    air.ambientEquator = {0.52f, 0.42f, 0.40f};
    air.ambientGround = {0.26f, 0.22f, 0.22f};
    air.fogColor = {0.93f, 0.66f, 0.52f};
    air.fogStart = 70;
    air.fogEnd = 290;
    air.fog = true;
    air.sky = std::make_shared<Material>(Material::Kind::Sky);
}

/// One of the game's people, who takes his place once he is dressed.
class Extra : public Component {
public:
    std::vector<int> look;
    Manner manner = Manner::Plain;
    int weapon = 0;

private:
    void OnStart() override {
        who = CharactersManager::Instance->CreateCharacter(
            look, CharacterConfigType::MainMenu, true, true, false, false, true, &Object().Scene());
        if (who) who->OnCharacterGenerated.Add(this, &Extra::Enter);
    }
    void Enter() {
        SceneObject &body = who->Object();
        body.Need<Body>().SetKinematic(true);
        body.SetPose(Position(), Rotation());
        body.SetActive(true);
        body.GetBelow<Animator>()->Set("Manner", static_cast<int>(manner));
        who->weapons->SetWeapon(weapon, true);
    }
    Ref<CharacterInfo> who;
};

void Stand(SceneObject &stage, Vec3 place, float turn, std::vector<int> look, Manner manner, int weapon = 0) {
    stage.AddChild("Somebody", place, FromAngles(0, turn, 0)).Add<Extra>([&](Extra &extra) {
        extra.look = std::move(look);
        extra.manner = manner;
        extra.weapon = weapon;
    });
}

void Park(SceneObject &stage, int model, Vec3 place, float turn, bool siren) {
    SceneObject &root = stage.AddChild("Car", place, FromAngles(0, turn, 0));
    VehicleTree tree = GrowVehicle(VehicleModelOf(model), root);
    if (tree.body) tree.body->SetKinematic(true);
    if (tree.beams) tree.beams->SetActive(true);
    if (!siren) return;
    root.Add<Flashes>([&](Flashes &flashes) {
        for (SceneObject *lamp : tree.sirenLights) {
            lamp->SetActive(true);
            flashes.lamps.emplace_back(*lamp->GetBelow<Flare>());
        }
    });
}

Vec3 OnStreet() { return {Street.x, city::TheCity().HeightAt(Street), Street.y}; }

void MakeStage(Scene &scene) {
    city::CityMaterial()->SetNumber("_Snow", IsChristmas() ? 1.0f : 0.0f);
    AddEvening(scene);
    SceneObject &stage = SceneObject::New("Stage", nullptr, &scene);
    stage.SetPose(OnStreet(), FromAngles(0, Southwards, 0));
    // Seen from the camera: the robbers on the left, the cops on the right
    Stand(stage, {1.38f, 0, 3.9f}, -16,
        {1, 71, 1, 0, 94, 1, 3, 73, 2, 1, 4, 72, 1, 1, 74, 1, 3, 84, 1, 1, 55, 2, 0, 8, 85, 1, 0, 22, 2, 0, 0, 86, 1, 0,
            23, 2, 0, 5, 87, 1, 1, 106, 1, 2, 135, 1, 1},
        Manner::Plain, weapons::Mp7);
    Stand(stage, {0.72f, 0, -1.0f}, -6,
        {0, 36, 1, 1, 38, 2, 3, 0, 37, 1, 2, 40, 1, 6, 63, 1, 1, 26, 2, 0, 8, 33, 2, 0, 0, 8, 2, 0, 8, 9, 2, 0, 11, 105,
            1, 3, 109, 2, 0, 0, 134, 1, 1},
        Manner::Leaning);
    Stand(stage, {-1.47f, 0, 3.9f}, 16,
        {0, 36, 1, 0, 94, 1, 2, 38, 2, 0, 2, 37, 1, 0, 40, 1, 0, 41, 1, 0, 95, 1, 0, 96, 1, 0}, Manner::FoldedArms);
    Stand(stage, {-0.55f, 0, -0.6f}, 4, {0, 37, 1, 3, 40, 1, 1, 0, 1, 0}, Manner::Plain, weapons::M4);
    Park(stage, 113, {2.25f, 0, -1.6f}, -20, false);
    Park(stage, 107, {-2.25f, 0, -1.6f}, 20, true);

    stage.AddChild("Street lamp", {0, 4.2f, 4.5f}).Add<Light>([](Light &lamp) {
        lamp.color = {1, 0.86f, 0.7f};
        lamp.strength = 0.7f;
        lamp.range = 12;
    });
    SceneObject &view = stage.AddChild("Camera", {0, 1.5f, 6.6f}, FromAngles(4.5f, 180, 0));
    view.SetTag("MainCamera");
    view.Add<Camera>();
    view.Add<FixedFOV>([](FixedFOV &view) { // nobody is cut off on a narrower screen
        view.horizontalFOV = 71;
        view.alwaysUpdate = true;
    });
    view.Add<HandHeld>();
    stage.Add<EveningLights>();
}

Button &MakeTeamButton(
    SceneObject &canvas, const char *name, float x, const char *title, const char *line, Icon icon, Color colour) {
    Button &button = ui::NewButton(canvas, name, Below, {x, 50}, {250, 76}, "", colour);
    Picture(button.Object(), "Icon", Left, {36, 2}, {44, 44}, icons::Get(icon));
    Label &text = Text(button.Object(), "Title", Middle, {28, 14}, {178, 40}, title, 31, Label::Align::Left);
    text.bold = true;
    text.outline = {0, 0, 0, 0.28f};
    ui::NewLabel(button.Object(), "Line", Middle, {28, -17}, {178, 24}, line, 14, Label::Align::Left, {1, 1, 1, 0.92f});
    return button;
}

}

namespace {

void MakeScreen(Scene &scene) {
    SceneObject &canvas = ui::NewCanvas("Main menu", &SceneObject::New("Interface", nullptr, &scene), 10);
    FitNarrow(canvas);
    Image &shade = ui::NewImage(canvas, "Shade", Middle, {0, 0}, {0, 0}, {0.05f, 0.02f, 0.08f, 0.6f}, icons::Shade());
    shade.Get<UiRect>()->Fill();
    shade.takesFingers = false;
    Label &title = Text(canvas, "Title", Above, {0, -62}, {760, 100}, "TARVELLO", 88);
    title.bold = true;
    title.outline = {0.12f, 0.06f, 0.14f, 1};
    Text(canvas, "Subtitle", Above, {0, -118}, {600, 30}, "Choose your side", 20);

    MainMenu &menu = canvas.Add<MainMenu>();
    menu.canvas = canvas.Need<Canvas>();
    menu.characters = canvas.Add<MainMenuCharacters>();
    menu.robbersButton = MakeTeamButton(
        canvas, "Robbers", -132, "ROBBERS", "Rob the city, outrun the law", Icon::Mask, {0.86f, 0.2f, 0.18f});
    menu.copsButton =
        MakeTeamButton(canvas, "Cops", 132, "COPS", "Stop them, keep the peace", Icon::Badge, {0.16f, 0.42f, 0.9f});

    ControlsCustomizations &editor = MakeControlsEditor(scene, menu);
    Image &panel = Panel(canvas, "Own controls", UpperRight, {-84, -40}, {146, 62});
    Text(panel.Object(), "Title", Above, {0, -10}, {146, 20}, "Your controls", 15);
    const auto layout = [&](const char *name, float x, Icon icon, int kind) {
        RoundButton(panel.Object(), name, Below, {x, 24}, 40, icon).Pressed.Add(&editor, [&editor, kind] {
            editor.ShowControlsCustomization(kind);
        });
    };
    layout("Customize on foot", -46, Icon::Run, ControlsCustomizations::OnFoot);
    layout("Customize car", 0, Icon::Car, ControlsCustomizations::Car);
    layout("Customize helicopter", 46, Icon::Helicopter, ControlsCustomizations::Helicopter);
}

}

bool BuildMenuScene(Scene &scene, int slice) {
    static Preparation ready;
    static std::unique_ptr<city::Surroundings> street;
    static std::vector<void (*)(Scene &)> left;
    if (slice == 0) {
        ready.Run([] { city::TheCity(); });
        ready.Run([] { city::CityMaterial(); });
        for (Build build : {Build::Male, Build::Female})
            ready.Run([build] { PersonPlan(build)->Prepare(); });
        ready.Run([] {
            for (int weapon = 1; weapon < weapons::NumberCount; ++weapon)
                weapons::InOnePiece(weapon);
        });
        street = nullptr;
        left = {MakeScreen, MakeStage};
    }
    if (!ready.Done()) return true;
    if (!street) street = std::make_unique<city::Surroundings>(OnStreet(), 300);
    constexpr int PiecesAtOnce = 4;
    for (int i = 1; street->BuildNext(scene); ++i)
        if (i == PiecesAtOnce) return true;
    left.back()(scene);
    left.pop_back();
    return !left.empty();
}

}
