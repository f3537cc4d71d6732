#include "admin/movie_camera.h"
#include "content/tour/road.h"
#include "core/player_data.h"
#include "player/player_controller.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"
#include "world/sky_manager.h"

/// Somebody cuts a trailer of the game with its own camera.
namespace content {

using namespace game;

namespace {

MovieCamera &Film() { return *MovieCamera::Instance; }

void TapTwice(Tour &tour, const char *key) {
    tour.Tap(key);
    tour.Tap(key);
    tour.Wait(1.1f);
}

/// The camera knows the place as a pose, so it needs no finger to get there.
void GoTo(Tour &tour, Vec3 place, float yaw, float pitch) {
    Film().savedPoses = {{place, {pitch, yaw, 0}, -1}};
    Film().LoadCameraPose(0);
    tour.Wait(4); // the city arrives around it
}

struct Shot {
    const char *name, *seen;
    Vec3 place;
    float yaw, pitch, hour;
};
constexpr Shot Shots[]{
    {"harbour", "the towers from the coast road before sunset", {215, 22, -338}, 290, 4, 18.2f},
    {"bank", "the Central Bank over the square in the morning", {27, 9, 246}, 26, -4, 8.5f},
    {"night", "the busiest crossing by night", {165.8f, 14, 260}, 318, 16, 22},
};

const VehicleInfo *DrivenCar() {
    const VehicleInfo *nearest = nullptr;
    const Vec3 here = Film().Position();
    for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles) {
        const VehicleInfo *car = entry->vehicleInfo.Get();
        if (!car || car->GetSpeed() < 150) continue; // 6 m/s
        if (!nearest || Distance(car->Position(), here) < Distance(nearest->Position(), here)) nearest = car;
    }
    return nearest;
}

void FollowCar(Tour &tour) {
    GoTo(tour, {165.8f, 8, 260}, 318, 8);
    SkyManager::Instance->SetTime(17.5f, true);
    tour.WaitUntil("a car that drives", 60, [] { return DrivenCar() != nullptr; });
    const VehicleInfo &car = *DrivenCar();
    Film().savedPoses = {{car.Position() - car.ForwardAxis() * 5.5f + car.Object().RightAxis() * 2.0f + Up * 1.6f,
        {5, car.Object().Angles().y, 0}, -1}};
    Film().LoadCameraPose(0);
    Film().SetTarget(&car.Object());
    Film().AlwaysLookAtTarget = Film().MoveWithTarget = Film().RotateWithTarget = true;
    PlayerData::Instance->SetMovieCameraMoveSpeed(50);
    PlayerData::Instance->SetMovieCameraLookSpeed(50);
    tour.Wait(2);
    tour.Picture("car", "the camera drives with a car");
    PlayerData::Instance->ResetMovieCameraSettings();
    Film().AlwaysLookAtTarget = Film().MoveWithTarget = Film().RotateWithTarget = false;
}

void CutTrailer(Tour &tour) {
    BeginAnew(tour);
    PlayerController::Instance->ToggleMovieCamera(true);
    tour.Wait(1);
    tour.Hold("Move stick", 2, {0, -0.9f});
    tour.Picture("controls", "the player stands in the street, seen by the camera that flies with its own controls");
    TapTwice(tour, "Hide interface");
    for (const Shot &shot : Shots) {
        SkyManager::Instance->SetTime(shot.hour, true);
        GoTo(tour, shot.place, shot.yaw, shot.pitch);
        AwaitStreetLife(tour, shot.place, shot.yaw);
        tour.Picture(shot.name, shot.seen);
    }
    FollowCar(tour);
    TapTwice(tour, "Hide interface");
    PlayerController::Instance->ToggleMovieCamera(false);
    SkyManager::Instance->SetTime(12, false);
    tour.Wait(0.5f);
    tour.Picture("back", "the player is where he was");
}

const Tour::Station filmStation{1180, "film", CutTrailer};

}

}
