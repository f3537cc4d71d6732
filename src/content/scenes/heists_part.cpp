#include "content/scenes/game_scene.h"

#include "heists/heists_manager.h"

namespace content {

/// The robberies of the ten businesses, when one plays alone.
static void MakeHeists(Scene &scene) {
    HeistsManager &manager = SceneObject::New("Heists", nullptr, &scene).Add<HeistsManager>();
    constexpr std::size_t Businesses = 10;
    manager.heists.resize(Businesses);
}

static const SingleplayerPart part{20, MakeHeists};

}
