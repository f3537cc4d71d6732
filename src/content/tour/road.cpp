/*
 * Brings the player to where a station begins: the menu, the city, a chosen spot, a lobby, a
 * driver's seat or the door of a house. Loading, InMenu and InCity are the conditions that the
 * waits here poll. Menus and vehicles are used through their buttons, while places and directions
 * are set directly. The short fixed waits let animations and scene changes get under way before
 * the next condition is asked or button tapped.
 */
#include "content/tour/road.h"

#include "characters/actors_manager.h"
#include "characters/ai_character.h"
#include "content/city/city.h"
#include "content/city/parking.h"
#include "core/game_controller.h"
#include "engine/scene.h"
#include "houses/door.h"
#include "houses/interiors.h"
#include "menu/loading_screen.h"
#include "menu/main_menu.h"
#include "player/fp_camera_look.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"

#include <algorithm>

namespace content {

using namespace game;

// Without a controller it counts as loading, so InMenu and InCity are false that early.
bool Loading() { return !GameController::Instance || GameController::Instance->loading->IsShown(); }
bool InMenu() {
    return Scenes::IsLoaded("MainMenu") && !Loading() && MainMenu::Instance && !MainMenu::Instance->menuAnimating;
}
bool InCity() { return Scenes::IsLoaded("CityMainScene") && !Loading() && GameManager::Instance->playerReady(); }

void ToSettings(Tour &tour, const char *tab) {
    tour.Tap("Settings");
    tour.Wait(0.6f);
    tour.Tap(tab);
    tour.Wait(0.1f);
}

void GoHome(Tour &tour) {
    // The button tells whether the first page is open; from another page the menu is loaded
    // afresh.
    if (!Scenes::IsLoaded("MainMenu") || !tour.Shows("Play online")) GameController::Instance->LoadMainMenu();
    tour.Wait(0.2f);
    tour.WaitUntil("the main menu", 30, InMenu);
    tour.Wait(0.5f);
    if (tour.Shows("Later")) { // whether he likes the game
        tour.Tap("Later");
        tour.Wait(0.5f);
    }
}

void BeginAnew(Tour &tour, const char *team) {
    GoHome(tour);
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
    // This angle grows upwards, as LookAt sets it too, hence the minus.
    PlayerController::Instance->fP_CameraLook->rotationY = -angles.x; // the head, not the whole body
    tour.Wait(0.5f);
    tour.WaitUntil("the city around", 60, InCity);
}

void PassLobby(Tour &tour, const char *side) {
    const std::string join = std::string("Join the ") + side;
    tour.WaitUntil("the lobby", 120, [&] { return tour.Shows(join) && !Loading(); });
    tour.Wait(1); // it grows
    tour.Tap(join);
    tour.WaitUntil("the characters to choose from", 30, [&] { return tour.Shows("Play"); });
    tour.Wait(2.2f); // the camera flies there
    tour.Tap("Play");
    tour.WaitUntil("the player's place in the city", 120, InCity);
}

void AwaitStreetLife(Tour &tour, Vec3 eye, float yaw) {
    constexpr float Near = 5, Far = 45, Longest = 40; // metres, seconds
    // Seen means 5 to 45 metres away on the flat, within about 32 degrees of straight ahead (the
    // cosine is above 0.85) and with a free line of sight through the city.
    const Vec3 ahead = FromAngles(0, yaw, 0) * Forward;
    const auto seen = [&](Vec3 place) {
        const Vec3 way = Flat(place - eye);
        const float far = glm::length(way);
        return far > Near && far < Far && glm::dot(way, ahead) > 0.85f * far &&
               city::InSight({eye.x, eye.z}, {place.x, place.z});
    };
    for (float waited = 0; waited < Longest; waited += 0.5f) {
        int cars = 0, people = 0;
        bool covered = false; // by somebody right before the eyes
        for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles)
            cars += entry->vehicleInfo && seen(entry->vehicleInfo->Position());
        for (const auto &one : ActorsManager::Instance->activePeds) {
            if (!one) continue;
            people += seen(one->Position());
            const Vec3 way = Flat(one->Position() - eye);
            // Wider than the view above: anybody nearer than 5 metres in the front half blocks the
            // picture, and the wait goes on.
            covered |= glm::length(way) < Near && glm::dot(way, ahead) > 0;
        }
        // Three cars and two people for the first 8 seconds, two and two until 16, then one of
        // each. After 40 seconds it returns with whatever is there.
        const int wished = waited < 8 ? 3 : waited < 16 ? 2 : 1; // rather few than none
        if (!covered && cars >= wished && people >= std::min(wished, 2)) return;
        tour.Wait(0.5f);
    }
}

Vec3 Stretch::At(float forward, float right) const {
    // The height of the middle is dropped and taken anew from the ground, so points on a slope fit
    // it.
    const Vec3 place = middle + along * forward + aside * right;
    return OnGround({place.x, place.z});
}

Stretch StretchNear(Vec3 place) {
    constexpr float Long = 50;
    // Nearness is measured to a road's middle, not to its closest point. The city needs at least
    // one road longer than 50 metres, since the result is used without a check.
    const auto middle = [](const city::RoadSegment &road) { return (road.ends[0] + road.ends[1]) * 0.5f; };
    const city::RoadSegment *nearest = nullptr;
    for (const city::RoadSegment &road : city::TheCity().roads)
        if (Distance(road.ends[0], road.ends[1]) > Long &&
            (!nearest || Distance(middle(road), place) < Distance(middle(*nearest), place)))
            nearest = &road;
    return {middle(*nearest), FromAngles(0, nearest->yaw, 0) * Forward, FromAngles(0, nearest->yaw, 0) * Right};
}

void TakeWheel(Tour &tour, VehicleInfo &vehicle) {
    const float side = vehicle.vehicleType == VehicleType::CivMoto ? 1.0f : 1.4f;
    // Worked out at each call, because the vehicle may move between the tries. It lies to the left
    // of the front seat, nearer for a motorcycle, which is narrower.
    const auto door = [&] { return vehicle.seats.front()->Position() - vehicle.Object().RightAxis() * side + Up; };
    Appear(tour, door(), {0, vehicle.Object().Angles().y, 0});
    // The first round runs in any case; up to two more follow while the button is not offered.
    for (int tries = 0; tries < 3 && (tries == 0 || !tour.Shows("Enter vehicle")); ++tries) {
        PlayerPosition::Instance->SetPlayerPosition(
            door(), {0, vehicle.Object().Angles().y, 0}, false, false); // it may have been put back or pushed meanwhile
        tour.Wait(2);
    }
    tour.Tap("Enter vehicle");
    tour.WaitUntil("getting in", 2, player::Rides);
    tour.Wait(0.5f);
}

Vec3 OnGround(Vec2 place) { return city::OnGround(place, city::TheCity().HeightAt(place)); }

city::Spot BeforeHouse(int house, std::size_t door, float metres) {
    // An unknown house or door number throws here instead of leading to a wrong place.
    const city::Spot &wall = city::TheCity().houses.at(static_cast<std::size_t>(house)).doors.at(door);
    // He stands out from the wall along its yaw and looks back at it: a wall facing 90 gives him
    // 270.
    return {wall.position + FromAngles(0, wall.yaw, 0) * Forward * metres + Up * 1.1f, wall.yaw + 180};
}

void ComeToHouse(Tour &tour, int house, std::size_t door) {
    const city::Spot before = BeforeHouse(house, door);
    Appear(tour, before.position, {0, before.yaw, 0});
    AwaitHouse(tour, house);
}

void AwaitHouse(Tour &tour, int house) {
    tour.Wait(2); // a neighbouring house may take its place first
    tour.WaitUntil("the house to be built", 40, [house] {
        // The current door may still be a neighbour's, so the house number is compared as well,
        // and the interior must exist already.
        const Door *front = PlayerController::Instance->currentDoor.Get();
        const InteriorConfig *inside = front ? front->interiorConfig.Get() : nullptr;
        return inside && inside->interiorId == house && inside->interior;
    });
    tour.Wait(1);
}

void LookAt(Vec3 point) {
    constexpr float Eyes = 0.65f; // above the player's middle
    // Measured from the eyes: a point 1 metre above them and 1 metre away gives a tilt of 45
    // degrees, one at their height gives 0.
    const Vec3 here = player::Place(), way = point - here - Up * Eyes;
    // The body gets the heading alone; the tilt goes to the camera.
    PlayerPosition::Instance->SetPlayerPosition(here, {0, YawOf(LookRotation(Flat(way))), 0}, false, false);
    GameManager::Instance->Player->Need<FP_CameraLook>().rotationY = glm::degrees(std::atan2(way.y, Length(Flat(way))));
}

}
