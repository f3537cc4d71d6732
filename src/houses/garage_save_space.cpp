#include "houses/garage_save_space.h"

#include "core/game_controller.h"
#include "core/tags.h"
#include "engine/physics.h"
#include "engine/settings.h"
#include "engine/time.h"
#include "ui/first_steps.h"
#include "vehicles/vehicle_info.h"

#include <fmt/format.h>

#include <algorithm>

namespace game {

namespace {

constexpr float SaveInterval = 5, SoonerAfterOneLeft = 3; // seconds
constexpr std::size_t Places = 3;
constexpr int Unsaved = -1;   // instead of a number of cars
constexpr float Moved = 0.1f; // squared metres

}

void GarageSaveSpace::OnStart() {
    if (Online()) return SetEnabled(false);
    // Garages are read up to the first that is unknown: one that was never used must not hide the next
    if (!Settings::Has(Key())) Settings::SetText(Key(), "");
}

std::string GarageSaveSpace::Key() const { return fmt::format("garage{}", garageId); }

void GarageSaveSpace::OnTriggerEnter(Collider &other) {
    if (other.Object().Tag() != tag::Car) return;
    VehicleInfo *car = other.Object().GetAbove<VehicleInfo>();
    const auto known = [&](const VehicleInsideInfo &inside) { return inside.vehicleInfo == car; };
    if (!car || std::any_of(vehiclesInside.begin(), vehiclesInside.end(), known)) return;
    vehiclesInside.push_back({*car, Zero});
}

void GarageSaveSpace::OnFrame() {
    if (Time::Now() - lastSaveCheckTime <= SaveInterval) return;
    lastSaveCheckTime = Time::Now();
    Save();
}

/// The list is written when a car has moved or their number has changed, and only while all motors are off.
void GarageSaveSpace::Save() {
    std::string text;
    bool moved = false;
    for (std::size_t i = 0; i < std::min(vehiclesInside.size(), Places); ++i) {
        VehicleInsideInfo &inside = vehiclesInside[i];
        VehicleInfo *car = inside.vehicleInfo.Get();
        const Vec3 place = car ? car->Position() : Zero;
        if (car && inside.lastSavedPosition != Zero && !car->savedInGarage) {
            --lastSavedCount; // its body went back to the pool; a copy stands here and is noted when it awakes
            Forget(i);
            return;
        }
        if (!car || !trigger->Bounds().Contains(place)) {
            if (car && std::exchange(car->savedInGarage, false)) lastSavedCount = Unsaved;
            Forget(i);
            return;
        }
        if (car->EngineStarted()) return;
        text += fmt::format("{},{},{},{},{},{},{},", car->modelId, place.x, place.y, place.z, car->Object().Angles().y,
            car->currentColor, car->GetFuel());
        moved |= SquaredDistance(place, inside.lastSavedPosition) > Moved;
        if (!moved) continue;
        if (!car->savedInGarage) Tell(&FirstSteps::Parked, place);
        inside.lastSavedPosition = place;
        car->savedInGarage = true;
    }
    const int count = static_cast<int>(vehiclesInside.size());
    if (moved || count != lastSavedCount) Settings::SetText(Key(), text);
    lastSavedCount = count;
}

void GarageSaveSpace::Forget(std::size_t place) {
    vehiclesInside.erase(vehiclesInside.begin() + static_cast<std::ptrdiff_t>(place));
    lastSaveCheckTime -= SoonerAfterOneLeft;
}

}
