/*
 * Dresses the menu's stage with haze, a plain sky, pumpkins and a winter, and hands each to the
 * menu or its settings. Nothing here picks the season: pumpkins and winter are built switched off
 * and wait to be turned on. The ground's colour is not kept in the scene but in the city's shared
 * material, which the two Ground components write to.
 */
#include "content/scenes/menu_seasons.h"

#include "content/city/city.h"
#include "content/city/piece_scenes.h"
#include "content/holidays/street_dress.h"
#include "content/scenes/menu_stage.h"
#include "engine/graphics.h"
#include "menu/main_menu.h"
#include "menu/main_menu_characters.h"
#include "menu/menu_settings.h"

namespace content {

namespace {

constexpr Color Evening{0.93f, 0.66f, 0.52f};

/// Round and soft, for haze and flakes.
std::shared_ptr<Material> SoftDot(Color color) {
    constexpr int Size = 32;
    auto picture = std::make_shared<Texture>(Size, Size, std::vector<std::uint8_t>(), true, false);
    for (int y = 0; y < Size; ++y)
        for (int x = 0; x < Size; ++x) {
            // Measures from the pixel's middle to the picture's, so that 1 is the edge. Pixel (15,
            // 15) lies 0.04 away and gets an alpha of about 0.99; the corner (0, 0) lies 1.37 away
            // and is clamped to 0.
            const float away = glm::length((Vec2(x, y) + 0.5f) * 2.0f / static_cast<float>(Size) - 1.0f);
            const float left = Clamp01(1 - away);
            picture->SetPixel(x, y, colors::White.WithAlpha(left * left * (3 - 2 * left)));
        }
    return std::make_shared<Material>(Material::Kind::Transparent, color, picture);
}

SceneObject &MakeHaze(SceneObject &stage) {
    SceneObject &haze = stage.AddChild("Evening haze", {0, 0.2f, -16});
    haze.Add<Particles>([](Particles &smoke) {
        smoke.material = SoftDot(colors::White);
        // Five a second, living 8 to 12 seconds, make 40 to 60 at once, so the limit below just
        // suffices.
        smoke.rate = 5;
        smoke.most = 60;
        smoke.startRadius = 13;
        smoke.spread = 60;
        smoke.lifeLow = 8, smoke.lifeHigh = 12;
        smoke.speedLow = 0.05f, smoke.speedHigh = 0.3f;
        smoke.sizeLow = 4, smoke.sizeHigh = 7;
        smoke.colorLow = smoke.colorHigh = Evening.WithAlpha(0.1f);
        smoke.endColor = Evening.WithAlpha(0);
    });
    return haze;
}

SceneObject &MakePlainSky(SceneObject &stage) {
    SceneObject &dome = stage.AddChild("Plain sky");
    dome.Add<MeshRenderer>([](MeshRenderer &renderer) {
        auto mesh = std::make_shared<Mesh>();
        mesh->AddSphere(Zero, Vec3(3000), 12, 24);
        renderer.mesh = std::move(mesh);
        auto material = std::make_shared<Material>(Material::Kind::Sky, Color{0.62f, 0.62f, 0.78f});
        material->SetNumber("_Part", 3);
        renderer.materials = {std::move(material)};
        // The dome encloses the stage and would otherwise shade it.
        renderer.castsShadow = false;
    });
    return dome;
}

SceneObject &MakePumpkins(SceneObject &stage) {
    SceneObject &halloween = stage.AddChild("Halloween");
    Mesh shapes, lights;
    // Between the cars, and on the robbers' one
    holidays::AddPumpkin(shapes, lights, {0.05f, 0, -1.9f}, 0, 1.9f);
    holidays::AddPumpkin(shapes, lights, {0.5f, 0, -2.5f}, 0, 1.3f);
    holidays::AddPumpkin(shapes, lights, {1.75f, 1.28f, -3.1f}, 0, 1.2f);
    // Moves the mesh out, so each can be drawn only once. Shapes and lights are apart because they
    // need different materials.
    const auto draw = [&](const char *name, Mesh &mesh, std::shared_ptr<Material> material) {
        halloween.AddChild(name).Add<MeshRenderer>([&](MeshRenderer &renderer) {
            renderer.mesh = std::make_shared<Mesh>(std::move(mesh));
            renderer.materials = {std::move(material)};
        });
    };
    draw("Pumpkins", shapes, city::CityMaterial());
    draw("Their eyes", lights, holidays::LightsMaterial());
    halloween.SetActive(false);
    return halloween;
}

/// Ground and roofs turn white, or green again, when it comes.
class Ground : public Component {
public:
    float snow = 0;

private:
    // Switching a Ground off writes nothing, so the snow stays until the one with 0 is enabled.
    // That one hangs on the stage, as below winter it would go off together with it.
    void OnEnabled() override { city::CityMaterial()->SetNumber("_Snow", snow); }
};

ChristmasMainMenu &MakeWinter(SceneObject &stage) {
    SceneObject &winter = stage.AddChild("Christmas");
    winter.AddChild("White ground").Add<Ground>().snow = 1;
    SceneObject &green = stage.AddChild("Green ground");
    green.Add<Ground>();
    SceneObject &snow = winter.AddChild("Snowfall", {0, 7, 1}, FromAngles(90, 0, 0)); // downwards
    snow.Add<Particles>([](Particles &flakes) {
        flakes.material = SoftDot(colors::White);
        flakes.rate = 420;
        // At 420 a second and 4.75 seconds on average, about 1995 flakes are in the air, which
        // leaves some room.
        flakes.most = 2200;
        flakes.startRadius = 12;
        flakes.spread = 14;
        flakes.lifeLow = 4, flakes.lifeHigh = 5.5f;
        flakes.speedLow = 1.6f, flakes.speedHigh = 2.6f;
        flakes.sizeLow = 0.04f, flakes.sizeHigh = 0.085f;
        flakes.colorLow = flakes.colorHigh = {0.95f, 0.97f, 1, 0.9f};
        flakes.endColor = colors::White;
    });
    winter.SetActive(false);
    return winter.Add<ChristmasMainMenu>([&](ChristmasMainMenu &made) {
        made.terrain = green;
        made.snowingParticles = snow;
    });
}

}

// Finds the stage by name and does not check for null, so it must exist. The caller must have set
// menu.settings and menu.characters before. The camera's background shares its colour with the
// haze.
void DressMenuStage(Scene &scene, MainMenu &menu) {
    SceneObject &stage = *scene.Find("Stage");
    menu.settings->envFogSmoke = MakeHaze(stage);
    menu.settings->lowSkydome = MakePlainSky(stage);
    menu.settings->threeDCamera = menu.characters->camera3D->Get<Camera>();
    menu.settings->threeDCamera->backgroundColor = Evening;
    menu.halloweenDecorations = MakePumpkins(stage);
    menu.christmasDecorations = MakeWinter(stage);
}

}
