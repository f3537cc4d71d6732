#pragma once

#include "core/game.h"

namespace content {

/// Within a template: gives a character the mind that suits his kind, and legs that follow the walkable mesh.
void GiveMind(engine::SceneObject &root, game::CharacterConfigType kind);

/// Who lives in the streets and who can be called, for the actors manager of a scene.
void CastActors(game::ActorsManager &actors);

}
