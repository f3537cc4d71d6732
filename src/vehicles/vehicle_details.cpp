/*
 * Holds small parts of vehicle models: they borrow a baked lightmap, note whether the vehicle is
 * seen, and lift the point that the camera looks at. The visibility parts write their result into
 * components found above them in the object tree. CameraFocus works out its height in steps and
 * places itself again late in the frame.
 */
#include "vehicles/vehicle_details.h"

#include "engine/graphics.h"
#include "engine/time.h"
#include "player/third_person_camera.h"
#include "vehicles/car_controller.h"
#include "vehicles/vehicle_info.h"
#include "world/lightmaps.h"

#include <algorithm>

namespace game {

void VehicleLightmap::OnSetUp() {
    if (!renderer) renderer = Get<MeshRenderer>();
}

// Must run before ShowLightmap, which does nothing without an entry. The first entry with this id
// wins.
void VehicleLightmap::CollectInfo() {
    for (const Ref<VehicleLightmapInfo> &info : LightmapsInfo::Instance->vehiclesLightmaps) {
        if (!info || info->id != infoId) continue;
        lightmapInfo = info;
        return;
    }
}

void VehicleLightmap::ShowLightmap() {
    if (!lightmapInfo) return;
    renderer->lightmap = lightmapInfo->renderer->lightmap;
    renderer->lightmapPlace = lightmapInfo->renderer->lightmapPlace;
}

void VehicleLightmap::HideLightmap() { renderer->lightmap = -1; }

void VehicleVisibility::OnSetUp() {
    if (!vehicleInfo) vehicleInfo = Object().GetAbove<VehicleInfo>();
}

void VehicleVisibility::OnSeen() { vehicleInfo->visibleToCamera = true; }

/// When one level of detail gives way to another, the vehicle is still seen.
void VehicleVisibility::OnUnseen() {
    const std::vector<VehicleVisibility *> forms = vehicleInfo->Object().AllBelow<VehicleVisibility>();
    vehicleInfo->visibleToCamera = std::any_of(forms.begin(), forms.end(), [](const VehicleVisibility *form) {
        const auto *renderer = form->Get<MeshRenderer>();
        return renderer && renderer->IsSeen();
    });
}

void CarLodInfo::OnSetUp() {
    if (!carController) carController = Object().GetAbove<CarController>();
}

void CarLodInfo::OnSeen() { carController->currentLOD = 1; }
void CarLodInfo::OnUnseen() { carController->currentLOD = 0; }

// The comma runs SetHookOrder during static initialisation; the bool only gives the call a place.
static const bool beforeTheView = (SetHookOrder<CameraFocus>(-100), true);

/// However suddenly a blow turns the vehicle, the view rises at its own pace.
void CameraFocus::OnStep() {
    const ThirdPersonCamera *view = ThirdPersonCamera::Instance.Get();
    if (!view || view->focusTarget != &Object()) {
        // Zero marks a fresh start: when the camera comes back, the height is taken at once
        // instead of rising.
        above = 0;
        return;
    }
    constexpr float Slope = 0.1f; // of a street, which changes nothing
    constexpr float Rises = 2.5f; // metres a second
    const Quat turn = Object().Parent()->Rotation();
    const auto rises = [&](Vec3 axis, float length) {
        return Clamp01((std::abs((turn * axis).y) - Slope) / (1 - Slope)) * length / 2;
    };
    // Each axis adds half its length as far as it points up or down. A car 1.6 high and 5 long
    // needs 0.8 when level and 2.5 on its nose, a rise that takes 0.68 seconds.
    const float wanted = std::max(height / 2, rises(Right, width) + rises(Up, height) + rises(Forward, length));
    above = above == 0 ? wanted : MoveTowards(above, wanted, Rises * Time::Step);
    StandAbove();
}

void CameraFocus::OnLateFrame() {
    if (above > 0) StandAbove(); // the steps have turned the vehicle meanwhile
}

// Goes half the height along the vehicle's own up axis, then straight up in the world, so the
// point stays above a car lying on its roof.
void CameraFocus::StandAbove() { Object().SetPosition(Object().Parent()->ToWorld(Up * (height / 2)) + Up * above); }

}
