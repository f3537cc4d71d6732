/*
 * Plays online against a game server running on this machine. JoinServer goes home to the menu,
 * connects, waits for the city scene, sets the spawn and then passes the lobby. OnlineVisit holds
 * the server and the other players for a station; its objects outlive scene changes because they
 * are made through NewOnlineObject, which also lists them for EndOnlineObjects.
 */
#include "content/tour/online.h"

#include "content/online_city.h"
#include "content/tour/road.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/scene.h"
#include "multiplayer/mp_client.h"
#include "player/game_manager.h"
#include "services/bare_client.h"
#include "services/game_server.h"

namespace content {

using namespace game;
using services::BareClient, services::GameServer;

static std::vector<Ref<SceneObject>> onlineObjects;

SceneObject &NewOnlineObject(const char *name) {
    SceneObject &object = SceneObject::New(name);
    object.SurviveSceneChanges();
    onlineObjects.emplace_back(object);
    return object;
}

void EndOnlineObjects() {
    // The list is emptied before the loop, so a second call finds nothing left to destroy.
    for (const Ref<SceneObject> &object : std::exchange(onlineObjects, {}))
        if (object) object->Destroy();
}

void JoinServer(Tour &tour, Vec3 feet, float heading, const char *side) {
    GoHome(tour);
    MPClient::Instance->ConnectToServer(
        "127.0.0.1", services::GameServer::Port, 24, 1, services::GameServer::Transport);
    tour.WaitUntil("the city of the server", 120, [] { return Scenes::IsLoaded("MultiplayerOnly"); });
    // Set before the lobby's last tap brings him into the city. The spawn is the body's middle,
    // hence the feet plus Up.
    GameManager::Instance->SetNextSpawn(feet + Up, {0, heading, 0});
    PassLobby(tour, side);
}

void LeaveServer(Tour &tour) {
    MPClient::Instance->DisconnectFromServer(MPClient::Voluntarily);
    tour.WaitUntil("the main menu again", 60, InMenu);
}

OnlineVisit::OnlineVisit() {
    GameServer::furnish = FurnishServer;
    server = NewOnline<GameServer>("Game server");
}

OnlineVisit::~OnlineVisit() {
    // Clients go first and the server last, so nobody is still connected when it ends.
    if (Online()) MPClient::Instance->DisconnectFromServer(MPClient::Voluntarily);
    GameServer::furnish = nullptr;
    for (const Ref<BareClient> &other : others)
        if (other) other->Object().Destroy();
    if (server) server->Object().Destroy();
}

BareClient &OnlineVisit::Invite(Tour &tour, const char *name, Vec3 place, float yaw, Team team) {
    auto &client = NewOnline<BareClient>(name, [&](BareClient &one) {
        one.name = name;
        one.team = team;
        one.character = team == Team::Cops ? -4 : -5;
    });
    others.emplace_back(client);
    tour.WaitUntil(std::string(name) + " on the server", 10, [&] { return client.number > 0; });
    client.Spawn(place, yaw);
    tour.Wait(0.5f);
    return client;
}

services::Guest &OnlineVisit::Player() const { return *server->Find(MPClient::Instance->myPlayerId); }

void OnlineVisit::GiveMoney(int dollars) const {
    // Booked with the server and with the local player data, so that both hold the same sum.
    server->records->Earn(Player().account, Player().TheTeam(), 0, dollars);
    PlayerData::Instance->GivePlayerMoney(dollars);
}

}
