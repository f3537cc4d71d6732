/*
 * Makes one picture per vehicle model from vehicles already in the scene and hands the pictures
 * out by model. GenerateVehiclePreviews starts a routine that goes round the templates, borrows an
 * unoccupied vehicle of the model, lets the preview generator picture it and stores the texture in
 * vehiclePreviews. GetVehiclePreview only reads that map, so it answers null until the picture is
 * there.
 */
#include "appearance/preview_generator.h"
#include "core/player_data.h"
#include "engine/graphics.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/mp_vehicles_streamer.h"
#include "vehicles/vehicle_info.h"

#include <algorithm>

namespace game {

namespace {

/// An empty one: who rides it would be in the picture.
VehicleInfo *FirstOf(int model) {
    for (int number = 0; number < MPVehiclesList::Slots; number++)
        if (const auto vehicle = MPClient::Instance->vehiclesList->GetVehicleInfo(number);
            vehicle && vehicle->modelInfo.modelId == model && vehicle->spawnedCar &&
            std::ranges::count(vehicle->seats, 0) == std::ssize(vehicle->seats))
            return vehicle->spawnedCar.Get();
    return nullptr;
}

/// Seen from ahead, a little aside and above.
GeneratePreview &PreviewOf(SceneObject &vehicle) {
    if (GeneratePreview *preview = vehicle.Get<GeneratePreview>()) return *preview;
    return vehicle.Add<GeneratePreview>([](GeneratePreview &preview) {
        preview.cameraPosition = {3.6f, 2.2f, 5.2f};
        preview.cameraRotation = {15, 215, 0};
        preview.lightDirection = {40, 190, 0};
        preview.useLight = true;
    });
}

}

void MPVehiclesStreamer::GenerateVehiclePreviews() {
    if (!previewRoutine) Start(previewRoutine, MakePreviews());
}

std::shared_ptr<Texture> MPVehiclesStreamer::GetVehiclePreview(int model) const {
    const auto found = vehiclePreviews.find(model);
    return found == vehiclePreviews.end() ? nullptr : found->second;
}

/// Model after model, round and round: one that nobody has brought to the server yet may come later.
Routine MPVehiclesStreamer::MakePreviews() {
    const float size = Setting(BoolSetting::HighGraphics) ? 256 : 128;
    const std::size_t models = vehicleTemplates.size();
    // The frame is awaited in the loop's own step, so the continues below also give up a frame
    // instead of spinning. With no templates the condition is 0 < 0, and the remainder by zero is
    // never reached.
    for (std::size_t i = 0; vehiclePreviews.size() < models; i = (i + 1) % models, co_await NextFrame()) {
        const int model = vehicleTemplates[i].first, id = PreviewGenerator::vehicleId + model;
        const Ref<VehicleInfo> car = FirstOf(model);
        if (vehiclePreviews.contains(model) || !car) continue;

        // Lights that were off are lit only for the picture and put out again after it; lights
        // already on are left alone.
        const bool dark = !car->LightsOn();
        if (dark) car->ShowNightLights(false);
        GeneratePreview &preview = PreviewOf(car->Object());
        preview.previewSize = {size, size};
        preview.previewId = id;
        PreviewGenerator::Instance->AddForGenerate(&preview);
        // The vehicle can go away during the wait, so car is tested again after each frame and
        // once more before its lights are touched.
        while (car && !PreviewGenerator::Instance->HavePreview(&preview))
            co_await NextFrame();
        if (!car) continue;
        vehiclePreviews[model] = PreviewGenerator::Instance->PictureOf(id);
        if (dark) car->HideNightLights();
    }
}

}
