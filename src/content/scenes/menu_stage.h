#pragma once

#include "core/game.h"
#include "engine/scene.h"

/// The street at sunset where both sides wait for the player, behind every page of the menu.
namespace content {

using namespace game;

Vec3 MenuStreet();                // where the stage stands in the city
void MakeMenuStage(Scene &scene); // with its `MainMenuCharacters`

/// Where somebody steps forward to be dressed.
SceneObject &DressingPlace(Scene &scene, Team team);

}
