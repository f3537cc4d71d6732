#pragma once

#include "content/scenes/game_scene.h"

namespace content {

/// The movie camera with its controls. Needs the player and his controls.
void MakeMovieCamera(GameScene &game);
void ConnectMovieCamera(GameScene &game);

}
