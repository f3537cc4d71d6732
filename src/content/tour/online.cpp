#include "content/tour/online.h"

#include "content/tour/road.h"
#include "core/game_controller.h"
#include "core/game_manager.h"
#include "engine/scene.h"
#include "multiplayer/mp_client.h"
#include "services/game_server.h"

namespace content {

using namespace game;

static std::vector<Ref<SceneObject>> onlineObjects;

SceneObject &NewOnlineObject(const char *name) {
    SceneObject &object = SceneObject::New(name);
    object.SurviveSceneChanges();
    onlineObjects.emplace_back(object);
    return object;
}

void EndOnlineObjects() {
    for (const Ref<SceneObject> &object : std::exchange(onlineObjects, {}))
        if (object) object->Destroy();
}

void JoinServer(Tour &tour, Vec3 feet, float heading, const char *side) {
    GoHome(tour);
    MPClient::Instance->ConnectToServer(
        "127.0.0.1", services::GameServer::Port, 24, 1, services::GameServer::Transport);
    tour.WaitUntil("the city of the server", 120, [] { return Scenes::IsLoaded("MultiplayerOnly"); });
    GameManager::Instance->SetNextSpawn(feet + Up, {0, heading, 0});
    PassLobby(tour, side);
}

void LeaveServer(Tour &tour) {
    MPClient::Instance->DisconnectFromServer(MPClient::Voluntarily);
    tour.WaitUntil("the main menu again", 60, InMenu);
}

}
