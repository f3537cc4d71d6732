#include "content/scenes/menu_stage.h"

#include "content/city/city.h"
#include "content/city/piece_scenes.h"
#include "content/city/street_objects.h"
#include "content/scenes/ground_spot.h"
#include "content/vehicles/siren_flashes.h"
#include "content/vehicles/vehicle_tree.h"
#include "core/fixed_fov.h"
#include "core/vehicles.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "menu/main_menu_characters.h"
#include "world/halloween_decorations.h"

namespace content {

namespace {

constexpr Vec2 Street{16.8f, 128}; // they look against the street's direction
constexpr float Southwards = 180;
constexpr Vec3 Eye{0, 1.5f, 6.6f};

/// Breathes a little, as if somebody held it. Turns nothing and stands at the world's origin, so that whatever it holds
/// keeps its own place.
class HandHeld : public Component {
    void OnFrame() override {
        const float now = Time::Now();
        Object().SetLocalPosition(
            {std::sin(now * 0.23f) * 0.04f, std::sin(now * 0.31f) * 0.025f, std::sin(now * 0.17f) * 0.05f});
    }
};

void SetEveningAir() {
    Environment &air = Environment::Get();
    air.outdoors = 1; // who comes from the city may have left it in a house
    air.ambientSky = {0.44f, 0.46f, 0.66f};
    air.ambientEquator = {0.58f, 0.51f, 0.58f};
    air.ambientGround = {0.26f, 0.22f, 0.22f};
    air.fogColor = {0.93f, 0.66f, 0.52f};
    air.fogStart = 70;
    air.fogEnd = 290;
    air.fog = true;
    air.sky = std::make_shared<Material>(Material::Kind::Sky);
}

/// Windows and street lamps are lit already.
class EveningLights : public Component {
    void OnStart() override {
        SetEveningAir(); // not sooner: while the stage was built, the city still had its own hour
        for (city::NightLamps *lamps : Object().Scene().All<city::NightLamps>())
            lamps->Switch(true);
    }
};

void AddSun(Scene &scene) {
    SceneObject &sun = SceneObject::New("Sun", nullptr, &scene);
    sun.SetRotation(FromAngles(17, 12, 0));
    sun.Add<Light>([](Light &light) {
        light.kind = Light::Kind::Sun;
        light.color = {1, 0.62f, 0.36f};
        light.strength = 0.85f;
    });
}

void Park(SceneObject &stage, int model, Vec3 place, float turn, bool siren) {
    SceneObject &root = stage.AddChild("Car", place, FromAngles(0, turn, 0));
    DarkenGround(root, {1.35f, 2.9f});
    VehicleTree tree = GrowVehicle(VehicleModelOf(model), root);
    if (tree.body) tree.body->SetKinematic(true);
    if (tree.beams) tree.beams->SetActive(true);
    for (Light *beam : root.AllBelow<Light>())
        beam->strength *= 0.14f; // people stand right before them
    if (siren) FlashSirens(tree);
}

SceneObject &MakeCamera(Scene &scene, const SceneObject &stage) {
    SceneObject &hand = SceneObject::New("Hand", nullptr, &scene);
    hand.Add<HandHeld>();
    SceneObject &view = hand.AddChild("Camera", stage.ToWorld(Eye), stage.Rotation() * FromAngles(12.8f, 180, 0));
    view.SetTag("MainCamera");
    view.Add<Camera>();
    view.Add<FixedFOV>([](FixedFOV &view) { // nobody is cut off on a narrower screen
        view.horizontalFOV = 71;
        view.leastVertical = 43; // nor hidden by the title on a longer one
        view.alwaysUpdate = true;
    });
    return view;
}

const char *DressedAt(Team team) { return team == Team::Robbers ? "Robber is dressed" : "Cop is dressed"; }

/// A place that the camera sees there: how far to the side, as a share of half the picture, and metres before it.
Vec3 SeenAt(float aside, float ahead) {
    constexpr float HalfWidth = 0.713f; // at 1 m
    constexpr float OnPaint = 0.015f;   // soles would vanish in the lines
    return {-aside * HalfWidth * ahead, OnPaint, Eye.z - ahead};
}

}

SceneObject &DressingPlace(Scene &scene, Team team) { return *scene.Find("Stage")->Find(DressedAt(team)); }
Vec3 MenuStreet() { return {Street.x, city::TheCity().HeightAt(Street), Street.y}; }

void MakeMenuStage(Scene &scene) {
    city::CityMaterial()->SetNumber("_Snow", IsChristmas() ? 1.0f : 0.0f);
    AddSun(scene);
    SceneObject &stage = SceneObject::New("Stage", nullptr, &scene);
    stage.SetPose(MenuStreet(), FromAngles(0, Southwards, 0));
    stage.Add<MainMenuCharacters>([&](MainMenuCharacters &characters) {
        characters.camera3D = MakeCamera(scene, stage);
        for (float side : {-1.0f, 1.0f}) {
            auto &points = side < 0 ? characters.robbersPositions : characters.copsPositions;
            for (Vec3 place : {SeenAt(0.66f * side, 5.0f), SeenAt(0.87f * side, 5.5f), SeenAt(0.5f * side, 6)})
                points.emplace_back(stage.AddChild("Stand point", place));
        }
    });
    for (Team team : {Team::Robbers, Team::Cops}) {
        const float side = team == Team::Robbers ? -1.0f : 1.0f;
        SceneObject &point = stage.AddChild(DressedAt(team), SeenAt(0.49f * side, 3.5f));
        point.SetRotation(LookRotation(Flat(stage.ToWorld(Eye) - point.Position())));
    }
    Park(stage, vehicle::MuscleCar, {1.75f, 0, -2.7f}, -16, false);
    Park(stage, vehicle::PoliceSaloon, {-1.75f, 0, -2.7f}, 16, true);

    stage.AddChild("Street lamp", {0, 4.2f, 4.5f}).Add<Light>([](Light &lamp) {
        lamp.color = {1, 0.86f, 0.7f};
        lamp.strength = 0.25f;
        lamp.range = 12;
    });
    stage.Add<EveningLights>();
}

}
