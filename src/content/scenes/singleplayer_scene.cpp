#include "content/scenes/game_scene.h"

#include "characters/actors_manager.h"
#include "characters/passers_by.h"

namespace content {

/// Who fills the city when one plays alone. The game waits for the managers before the player appears.
static void MakeManagers(Scene &scene) {
    SceneObject &managers = SceneObject::New("Single-player managers", nullptr, &scene);
    managers.Add<ActorsManager>();
    managers.Add<PassersBy>();
}

static const SingleplayerPart part{0, MakeManagers};

}
