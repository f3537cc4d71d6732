#include "content/tour/tour.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/scene.h"
#include "menu/mp_main_menu.h"
#include "multiplayer/mp_client.h"
#include "services/web_scripts.h"

/// The online menu: games, friends and blocked players.
namespace content {

using namespace game;

namespace {

void PlayOnlineMenu(Tour &tour) {
    services::WebScripts service;
    const std::string before = std::exchange(MPClient::Instance->db_Address, service.Address());
    if (!Scenes::IsLoaded("MainMenu")) GameController::Instance->LoadMainMenu();
    tour.Wait(0.2f);
    tour.WaitUntil("the main menu", 30, [] { return Scenes::IsLoaded("MainMenu"); });
    tour.Wait(2);
    tour.Tap("Play online");
    tour.Wait(1);
    tour.Picture("waits", "the online menu says that one must wait");
    tour.WaitUntil("the list", 20, [] { return MPMainMenu::Instance->masterServerIdle; });
    tour.Wait(1);
    tour.Picture("games", "games are listed");
    MPClient::Instance->db_Address = before;
}

const Tour::Station OnlineMenuStation(870, "online-menu", PlayOnlineMenu);

}

}
