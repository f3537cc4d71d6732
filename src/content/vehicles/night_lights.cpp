/*
 * Paints one small picture of lamp light, enters it in the list of lightmaps and gives bodies
 * their places in it. The lower half of the picture holds the light along a car, the upper half an
 * even light for writing. `MapNightLight` chooses between the halves by height, so its two
 * constants and the painted rows have to agree. `ListNightLights` then makes one entry for each
 * vehicle model, all with the same picture number.
 */
#include "content/vehicles/night_lights.h"

#include "content/vehicles/vehicle_models.h"
#include "engine/graphics.h"
#include "engine/mesh.h"
#include "engine/scene.h"
#include "vehicles/vehicle_details.h"
#include "world/lightmaps.h"

namespace content {

using namespace game;

constexpr float OnBody = 0.25f, OnWriting = 0.8f; // places across the picture

void MapNightLight(Mesh &body, Vec2 length, std::size_t written) {
    body.lightmapPlaces.clear();
    for (const Vec3 &point : body.positions)
        body.lightmapPlaces.emplace_back(InverseLerp(length.x, length.y, point.z), OnBody);
    // The default for `written` is larger than any part number, so a body without writing stops
    // here.
    if (written >= body.parts.size()) return;
    // Goes by vertex, so a corner that the written part shared with another would be lit as
    // writing in both.
    for (const std::uint32_t corner : body.parts[written])
        body.lightmapPlaces[corner].y = OnWriting;
}

static std::shared_ptr<Texture> PaintNightLight() {
    constexpr int Length = 64, Height = 8;
    constexpr Vec3 Night{0.27f, 0.32f, 0.43f}, Tail{0.15f, 0.01f, 0.01f}, Nose{0.34f, 0.30f, 0.20f},
        Plate{0.80f, 0.78f, 0.70f};
    auto picture = std::make_shared<Texture>(Length, Height, std::vector<std::uint8_t>{}, true, false);
    for (int x = 0; x < Length; ++x) {
        const float along = (static_cast<float>(x) + 0.5f) / Length;
        // Falls quickly: a tenth of the length away, about a quarter of the lamp's light is left.
        const auto fading = [](float away) { return std::exp(-away * 14); };
        const auto colour = [](Vec3 tone) { return Color{tone.x, tone.y, tone.z, 1}; };
        const Vec3 light = Night + Tail * fading(along) + Nose * fading(1 - along);
        for (int y = 0; y < Height; ++y)
            picture->SetPixel(x, y, colour(y < Height / 2 ? Plate : light)); // rows count from the top
    }
    return picture;
}

void ListNightLights(Scene &scene) {
    // The picture is painted once and kept. A second call finds it in the list and uses its number
    // again instead of adding a copy.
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
        // The renderer draws nothing; it only carries the picture number for the entry that points
        // to it.
        renderer.SetEnabled(false);
        list.vehiclesLightmaps.emplace_back(reference.Add<VehicleLightmapInfo>([&](VehicleLightmapInfo &info) {
            info.id = model.number;
            info.renderer = &renderer;
        }));
    }
}

}
