#include "content/scenes/game_scene.h"

#include "engine/graphics.h"
#include "world/sky_manager.h"

#include <cmath>

namespace content {

namespace {

enum DomePart { Clouds = 1, Stars = 2, Plain = 3 };
constexpr float DomeRadius = 3000; // metres: so far away that its middle need not follow the player

std::shared_ptr<Material> DomeMaterial(DomePart part) {
    auto material = std::make_shared<Material>(Material::Kind::Sky);
    material->SetNumber("_Part", static_cast<float>(part));
    return material;
}

SceneObject &AddDome(SceneObject &sky, const char *name, std::shared_ptr<Material> material) {
    static const auto sphere = [] {
        auto mesh = std::make_shared<Mesh>();
        mesh->AddSphere(Zero, Vec3(DomeRadius), 12, 24);
        return mesh;
    }();
    SceneObject &dome = sky.AddChild(name);
    dome.Add<MeshRenderer>([&](MeshRenderer &renderer) {
        renderer.mesh = sphere;
        renderer.materials = {std::move(material)};
        renderer.castsShadow = false;
    });
    return dome;
}

/// Whoever has a plain sky sees the sun on it while this is switched on.
class SunOnDome : public Component {
public:
    std::shared_ptr<Material> dome;

private:
    void OnEnabled() override { dome->SetNumber("_Sun", 1); }
    void OnDisabled() override { dome->SetNumber("_Sun", 0); }
};

/// A low ring of haze that closes the view where the city ends, thinner above. It follows who is high up and stays
/// within his view.
SceneObject &AddFogCurtain(SceneObject &sky) {
    constexpr float Radius = 600, Height = 6; // metres
    constexpr int Sides = 40;
    auto mesh = std::make_shared<Mesh>();
    for (int i = 0; i < Sides; ++i) {
        const float from = 2 * Pi * static_cast<float>(i) / Sides, to = 2 * Pi * static_cast<float>(i + 1) / Sides;
        const Vec3 a{std::sin(from) * Radius, 0, std::cos(from) * Radius},
            b{std::sin(to) * Radius, 0, std::cos(to) * Radius};
        mesh->AddQuad(a, a + Up * Height, b + Up * Height, b, {1, 1, 1, 0.25f});
    }
    for (std::size_t i = 0; i < mesh->positions.size(); ++i)
        if (mesh->positions[i].y > 0) mesh->colors[i].a = 0;
    SceneObject &curtain = sky.AddChild("Fog curtain", {0, -1, 0});
    curtain.Add<MeshRenderer>([&](MeshRenderer &renderer) {
        renderer.mesh = std::move(mesh);
        auto haze = std::make_shared<Material>(Material::Kind::Transparent);
        haze->twoSided = true;
        renderer.materials = {haze};
        renderer.castsShadow = false;
    });
    return curtain;
}

}

static void MakeSky(GameScene &game) {
    SceneObject &sky = SceneObject::New("Sky", nullptr, &game.scene);
    SkyManager &manager = sky.Add<SkyManager>();

    // The sun rises and sets as the hour says, but never stands straight above: streets have a lit and a shaded side.
    SceneObject &way = sky.AddChild("Way of the sun");
    way.SetLocalAngles({0, 32, 36});
    SceneObject &sun = way.AddChild("Sun");
    sun.Add<Light>([](Light &light) {
        light.kind = Light::Kind::Sun;
        light.color = {1, 0.96f, 0.88f};
    });
    manager.Sun = sun;
    manager.proSkyboxMat = std::make_shared<Material>(Material::Kind::Sky);
    manager.lowSkyboxMat = DomeMaterial(Plain);
    manager.lowSun = sky.AddChild("Low sun");
    manager.lowSun->Add<SunOnDome>([&](SunOnDome &sun) { sun.dome = manager.lowSkyboxMat; });
    manager.cloudsMat = DomeMaterial(Clouds);
    manager.nightMat = DomeMaterial(Stars);
    manager.skydomeLow = AddDome(sky, "Plain dome", manager.lowSkyboxMat);
    manager.skydomeClouds = AddDome(sky, "Clouds dome", manager.cloudsMat);
    manager.skydomeNight = AddDome(sky, "Night dome", manager.nightMat);
    manager.backgroundFog = AddFogCurtain(sky);

    manager.lowDayColor = {0.45f, 0.70f, 0.92f};
    manager.lowEveColor = {0.90f, 0.52f, 0.34f};
    manager.lowNightColor = {0.04f, 0.06f, 0.14f};
    manager.fogColor = {0.70f, 0.81f, 0.91f};
    manager.lowFogColor = {0.62f, 0.78f, 0.92f};

    Environment &air = Environment::Get();
    air.sky = manager.proSkyboxMat;
    air.outdoors = 1;
    air.fog = true;
    air.fogStart = 130; // metres; a piece's ground may end 280 m away
    air.fogEnd = 275;
    air.waterLevel = 0;
}

static const ScenePart part{20, MakeSky};

}
