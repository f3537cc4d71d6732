#include "content/scenes/game_scene.h"

#include "characters/actors_manager.h"
#include "characters/waiting_spots.h"
#include "content/people/minds.h"
#include "content/people/street_life.h"
#include "content/people/voice.h"

namespace content {

/// Who fills the city when one plays alone. The game waits for the managers before the player appears.
static void MakeManagers(Scene &scene) {
    SceneObject &managers = SceneObject::New("Single-player managers", nullptr, &scene);
    CastActors(managers.Add<ActorsManager>());
    managers.Add<WaitingSpots>();
    managers.Add<StreetLife>();
    Voice::Prepare();
}

static const SingleplayerPart part{0, MakeManagers};

}
