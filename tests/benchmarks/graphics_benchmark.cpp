/*
 * Builds a street of a thousand houses and times two things: finding out what the camera sees,
 * without drawing, and a complete picture. Both runs build the same street in a fresh world, so
 * their figures can be set side by side. The houses share twenty meshes and two materials, which
 * leaves the renderer something to combine.
 */
#include "benchmarks/benchmark.h"
#include "engine/app.h"
#include "engine/graphics.h"
#include "engine/object.h"
#include "engine/scene.h"

using namespace engine;

/// A street of 1,000 things: houses with windows, lamps, trees; twenty kinds of mesh, 70,000 triangles in all.
static void BuildStreet() {
    std::vector<std::shared_ptr<Mesh>> kinds;
    const auto wall = std::make_shared<Material>(),
               glass = std::make_shared<Material>(Material::Kind::Lit, Color{0.2f, 0.3f, 0.4f, 1});
    glass->shine = 0.7f;
    for (int kind = 0; kind < 20; ++kind) {
        auto mesh = std::make_shared<Mesh>();
        mesh->AddBox({0, 3, 0}, {5, 6, 5}, {0.9f, 0.7f, 0.5f, 1});
        for (int window = 0; window < 25; ++window)
            mesh->AddQuad({-2, 1, -2.6f}, {-2, 2, -2.6f}, {-1, 2, -2.6f}, {-1, 1, -2.6f}, {}, 1);
        kinds.push_back(std::move(mesh));
    }
    for (int i = 0; i < 1000; ++i) {
        SceneObject &object = SceneObject::New("house");
        // Odd numbers stand to the right, even ones to the left, ten to a row: number 37 gets x =
        // 10 + 3 * 8 = 34 and z = 3 * 7 = 21. The last row is at z = 693.
        object.SetPosition({(i % 2 ? 10.0f : -10.0f) + static_cast<float>(i % 10 / 2) * (i % 2 ? 8.0f : -8.0f), 0,
            static_cast<float>(i / 10) * 7.0f});
        object.Add<MeshRenderer>([&](MeshRenderer &made) {
            made.mesh = kinds[static_cast<std::size_t>(i) % kinds.size()];
            made.materials = {wall, glass};
        });
    }
    SceneObject &sun = SceneObject::New("sun");
    sun.SetAngles({50, 30, 0});
    sun.Add<Light>([](Light &light) { light.kind = Light::Kind::Sun; });
    // From z = -5 the camera reaches to about z = 395, so the further rows of the street lie out
    // of its sight and have to be sorted out.
    SceneObject &eye = SceneObject::New("eye");
    eye.SetPosition({0, 1.7f, -5});
    eye.Add<Camera>([](Camera &camera) { camera.farPlane = 400; });
}

BENCHMARK("a street of 1,000 renderers") {
    for (const bool drawing : {false, true}) {
        const EmptyWorld world(drawing);
        BuildStreet();
        App::RunFrame(0.02f);
        if (drawing) {
            // One picture goes ahead unmeasured, so that work done only for the first does not
            // count.
            Screen::Capture();
            Report("a picture of 1280 x 720", Median(9, [] { Screen::Capture(); }), "ms");
            Report("its triangles", Screen::Triangles(), "");
            Report("its calls", Screen::DrawCalls(), "");
        } else {
            Report("who is seen, without drawing", Median(99, [] { phase::Draw(); }), "ms");
        }
    }
}
