/*
 * Takes a robber from the main menu into the city, sets him in the sea, first shallow and then too
 * deep, and follows him through death until he is back. Drown moves on when the scenes, the
 * loading screen or his life say so, with short waits for the pictures. The places in the water
 * are found from the height of the ground.
 */
#include "content/tour/stations_life.h"

#include "content/city/city.h"
#include "core/game_controller.h"
#include "core/game_manager.h"
#include "engine/scene.h"
#include "menu/loading_screen.h"
#include "player/character_info.h"
#include "player/player_position.h"

namespace content {

using namespace engine;
using namespace game;

namespace {

constexpr float ToTheHips = -0.9f, TooDeep = -2.8f; // heights of the sea bed

// No GameController yet counts as loading too, so a wait for the end of loading isn't over too
// early.
bool Loading() { return !GameController::Instance || GameController::Instance->loading->IsShown(); }

/// Off the southern beach.
Vec3 InTheSea(float bed) {
    Vec2 place{100, -380};
    // Goes outwards by 0.5 at a time until the ground is as low as asked, so it must fall that low
    // somewhere on this line.
    while (city::TheCity().HeightAt(place) > bed)
        place.y -= 0.5f;
    return {place.x, city::TheCity().HeightAt(place), place.y};
}

}

void Drown(Tour &tour) {
    if (!Scenes::IsLoaded("MainMenu")) GameController::Instance->LoadMainMenu();
    tour.Wait(0.2f);
    tour.WaitUntil("the main menu", 30, [] { return Scenes::IsLoaded("MainMenu") && !Loading(); });
    tour.Wait(0.5f);
    tour.Tap("Robbers");
    tour.WaitUntil("the city", 60, [] { return Scenes::IsLoaded("CityMainScene") && !Loading(); });

    GameManager::Instance->TeleportPlayer(InTheSea(ToTheHips), {0, 180, 0}, false);
    tour.Wait(2);
    tour.Picture("sea", "he stands in the sea and looks out");
    GameManager::Instance->TeleportPlayer(InTheSea(TooDeep), {0, 180, 0}, false);
    tour.Wait(0.6f);
    tour.Picture("deep", "too deep: his health goes, the vest stays");
    tour.WaitUntil("his end", 20, [] { return !GameManager::Instance->playerCharacterInfo->IsAlive(); });
    tour.Wait(2.5f);
    tour.Picture("drowned", "the death screen");
    // Loading has to be seen to begin before its end is awaited; on the death screen the second
    // wait alone could be over at once.
    tour.WaitUntil("the way back", 30, Loading);
    tour.WaitUntil("the city again", 60, [] { return !Loading(); });
    tour.Wait(1);
    tour.Picture("back", "he is back at the next spawn point");
}

}
