#include "content/vehicles/night_lights.h"

#include "content/vehicles/vehicle_models.h"
#include "engine/graphics.h"
#include "engine/mesh.h"
#include "engine/scene.h"
#include "vehicles/vehicle_details.h"
#include "world/lightmaps.h"

namespace content {

using namespace game;

void MapNightLight(Mesh &body) {
    const Box bounds = body.Bounds();
    body.lightmapPlaces.clear();
    for (const Vec3 &point : body.positions)
        body.lightmapPlaces.emplace_back(InverseLerp(bounds.low.z, bounds.high.z, point.z), 0.5f);
}

static std::shared_ptr<Texture> PaintNightLight() {
    constexpr int Length = 64, Height = 2;
    constexpr Vec3 Night{0.13f, 0.18f, 0.27f}, Tail{0.55f, 0.03f, 0.02f}, Nose{0.34f, 0.30f, 0.20f};
    auto picture = std::make_shared<Texture>(Length, Height, std::vector<std::uint8_t>{}, true, false);
    for (int x = 0; x < Length; ++x) {
        const float along = (static_cast<float>(x) + 0.5f) / Length;
        const auto fading = [](float away) { return std::exp(-away * 14); };
        const Vec3 light = Night + Tail * fading(along) + Nose * fading(1 - along);
        for (int y = 0; y < Height; ++y)
            picture->SetPixel(x, y, {light.x, light.y, light.z, 1});
    }
    return picture;
}

void ListNightLights(Scene &scene) {
    static const std::shared_ptr<Texture> picture = PaintNightLight();
    auto &pictures = Environment::Get().lightmaps;
    auto found = std::find(pictures.begin(), pictures.end(), picture);
    if (found == pictures.end()) found = pictures.insert(pictures.end(), picture);
    const int number = static_cast<int>(found - pictures.begin());

    SceneObject &root = SceneObject::New("Lightmaps", nullptr, &scene);
    LightmapsInfo &list = root.Add<LightmapsInfo>();
    for (const VehicleModel &model : VehicleModels()) {
        SceneObject &reference = root.AddChild(fmt::format("{0} Vehicle{0}", model.number));
        MeshRenderer &renderer = reference.Add<MeshRenderer>([&](MeshRenderer &made) { made.lightmap = number; });
        renderer.SetEnabled(false);
        list.vehiclesLightmaps.emplace_back(reference.Add<VehicleLightmapInfo>([&](VehicleLightmapInfo &info) {
            info.id = model.number;
            info.renderer = &renderer;
        }));
    }
}

}
