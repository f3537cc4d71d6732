#include "content/tour/road.h"

#include "content/city/city.h"
#include "core/game_controller.h"
#include "core/game_manager.h"
#include "engine/scene.h"
#include "menu/loading_screen.h"
#include "player/fp_camera_look.h"
#include "player/player_controller.h"

namespace content {

using namespace game;

bool Loading() { return !GameController::Instance || GameController::Instance->loading->IsShown(); }
bool InMenu() { return Scenes::IsLoaded("MainMenu") && !Loading(); }
bool InCity() { return Scenes::IsLoaded("CityMainScene") && !Loading() && GameManager::Instance->playerReady(); }

void BeginAnew(Tour &tour, const char *team) {
    if (!Scenes::IsLoaded("MainMenu")) GameController::Instance->LoadMainMenu();
    tour.Wait(0.2f);
    tour.WaitUntil("the main menu", 30, InMenu);
    tour.Wait(0.5f);
    if (tour.Shows("Later")) { // whether he likes the game
        tour.Tap("Later");
        tour.Wait(0.5f);
    }
    tour.Tap(team);
    tour.WaitUntil("the city", 60, InCity);
    tour.Wait(0.5f);
}

void BeInCity(Tour &tour) {
    if (!Scenes::IsLoaded("CityMainScene")) BeginAnew(tour);
}

void Appear(Tour &tour, Vec3 place, Vec3 angles) {
    BeInCity(tour);
    GameManager::Instance->SetNextSpawn(place, {0, angles.y, 0});
    GameManager::Instance->RespawnNow();
    PlayerController::Instance->fP_CameraLook->rotationY = -angles.x; // the head, not the whole body
    tour.Wait(0.5f);
    tour.WaitUntil("the city around", 60, InCity);
}

Vec3 Stretch::At(float forward, float right) const {
    const Vec3 place = middle + along * forward + aside * right;
    return {place.x, city::TheCity().HeightAt({place.x, place.z}), place.z};
}

Stretch StretchNear(Vec3 place) {
    constexpr float Long = 50;
    const auto middle = [](const city::RoadSegment &road) { return (road.ends[0] + road.ends[1]) * 0.5f; };
    const city::RoadSegment *nearest = nullptr;
    for (const city::RoadSegment &road : city::TheCity().roads)
        if (Distance(road.ends[0], road.ends[1]) > Long &&
            (!nearest || Distance(middle(road), place) < Distance(middle(*nearest), place)))
            nearest = &road;
    return {middle(*nearest), FromAngles(0, nearest->yaw, 0) * Forward, FromAngles(0, nearest->yaw, 0) * Right};
}

}
