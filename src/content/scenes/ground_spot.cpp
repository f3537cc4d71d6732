/*
 * Lays a flat quad with a round dark stain under an object; the picture and material are made on
 * the first call and shared by later ones, while each call builds a mesh of its own size.
 */
#include "content/scenes/ground_spot.h"

#include "engine/graphics.h"

namespace content {

using namespace engine;

void DarkenGround(SceneObject &thing, Vec2 half) {
    static const std::shared_ptr<Material> dark = [] {
        constexpr int Size = 32;
        auto picture = std::make_shared<Texture>(Size, Size, std::vector<std::uint8_t>(), true, false);
        for (int y = 0; y < Size; ++y)
            for (int x = 0; x < Size; ++x) {
                // Turns the middle of a pixel into -1 to 1: x = 0 gives 0.5 * 2 / 32 - 1 = -0.97,
                // so the corners lie beyond length 1.
                const Vec2 at = (Vec2(x, y) + 0.5f) * 2.0f / static_cast<float>(Size) - 1.0f;
                picture->SetPixel(x, y, Color{0.02f, 0.02f, 0.05f, 0.75f * Smooth(1.4f * (1 - glm::length(at)))});
            }
        return std::make_shared<Material>(Material::Kind::Transparent, colors::White, picture);
    }();
    constexpr float High = 0.03f; // above the lines on the road
    thing.AddChild("Dark ground").Add<MeshRenderer>([&](MeshRenderer &renderer) {
        renderer.mesh = std::make_shared<Mesh>();
        renderer.mesh->AddQuad(
            {-half.x, High, -half.y}, {-half.x, High, half.y}, {half.x, High, half.y}, {half.x, High, -half.y});
        renderer.materials = {dark};
        renderer.castsShadow = false;
    });
}

}
