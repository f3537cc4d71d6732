#pragma once

#include "content/tour/tour.h"
#include "core/game.h"
#include "engine/object.h"

#include <functional>
#include <vector>

namespace services {
class BareClient;
class GameServer;
struct Guest;
}

/// The way into an online game on this machine.
namespace content {

/// Lives through changes of scene, as servers and other players must, until the station ends.
engine::SceneObject &NewOnlineObject(const char *name);
void EndOnlineObjects();

template <typename T>
T &NewOnline(
    const char *name, const std::function<void(T &)> &setUp = [](T &) {}) {
    return NewOnlineObject(name).Add<T>(setUp);
}

/// From the menu to the game server of this machine, as somebody who begins there.
void JoinServer(Tour &tour, engine::Vec3 feet, float heading, const char *side = "robbers");
void LeaveServer(Tour &tour);

/// A furnished game server, and who plays on it, for as long as the station lasts.
class OnlineVisit {
public:
    OnlineVisit();
    ~OnlineVisit();
    services::BareClient &Invite(
        Tour &tour, const char *name, engine::Vec3 place, float yaw, game::Team team = game::Team::Robbers);
    services::Guest &Player() const;
    void GiveMoney(int dollars) const; // to the player

    engine::Ref<services::GameServer> server;

private:
    std::vector<engine::Ref<services::BareClient>> others;
};

}
