/*
 * Runs a game server beside the game and goes through the lobby as a player would: for each side
 * he chooses a character, enters the city and returns to the lobby. Then he leaves, joins the same
 * server again and loses it while choosing. The server object must exist before EnterLobby
 * connects to it.
 */
#include "content/tour/online.h"
#include "content/tour/road.h"

#include "core/game_controller.h"
#include "multiplayer/mp_client.h"
#include "player/game_manager.h"
#include "services/game_server.h"

/// Joins a game, looks at its lobby, changes sides and comes back.
namespace content {

using namespace game;

namespace {

// Starts from the main menu. The key alone isn't enough, since it may be there while the loading
// screen still covers it.
void EnterLobby(Tour &tour) {
    MPClient::Instance->ConnectToServer(
        "127.0.0.1", services::GameServer::Port, 24, 1, services::GameServer::Transport);
    tour.WaitUntil("the lobby", 120, [&] { return tour.Shows("Join the cops") && !Loading(); });
    tour.Wait(3);
}

void SeeLobby(Tour &tour) {
    GoHome(tour);
    auto &server = NewOnline<services::GameServer>("Game server");
    tour.Wait(0.1f);
    EnterLobby(tour);
    tour.Picture("lobby", "robbers or cops?");
    // Each round ends in the lobby again by way of ChangePlayerTeam, which is where the next one
    // has to begin.
    for (const char *side : {"Join the cops", "Join the robbers"}) {
        tour.Tap(side);
        tour.Wait(0.3f);
        tour.Picture("asked", "the server is asked");
        tour.WaitUntil("the characters to choose from", 30, [&] { return tour.Shows("Play"); });
        tour.Wait(2.2f);
        tour.Picture("character", "his own character is offered first");
        for (int i = 0; i < 4; i++) {
            tour.Tap("Next character");
            tour.Wait(1);
        }
        tour.Picture("ready-made", "a ready-made one");
        tour.Tap("Play");
        tour.WaitUntil("the player's place in the city", 120, InCity);
        tour.Wait(1);
        tour.Picture("city", "he is there");
        GameManager::Instance->ChangePlayerTeam();
        tour.WaitUntil("the lobby again", 60, [&] { return tour.Shows("Join the robbers") && !Loading(); });
        tour.Wait(3);
    }
    tour.Tap("Exit");
    tour.WaitUntil("the main menu again", 60, InMenu);

    EnterLobby(tour);
    tour.Tap("Join the cops");
    tour.WaitUntil("the characters to choose from", 30, [&] { return tour.Shows("Play"); });
    // Destroyed while the choice of characters is open; the message must then appear without a
    // tap.
    server.Object().Destroy();
    tour.WaitUntil("the end of the connection", 30, [&] { return tour.Shows("Message"); });
    tour.Wait(0.5f);
    tour.Picture("lost", "the server has died while he chose");
    tour.Tap("OK");
    tour.Wait(0.2f);
    tour.WaitUntil("the main menu after that", 60, InMenu);
}

const Tour::Station station{1190, "lobby", SeeLobby};

}

}
