#pragma once

#include "content/tour/tour.h"
#include "engine/object.h"

#include <functional>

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

}
