/*
 * Puts one object with the FirstSteps component into the singleplayer scene.
 */
#include "content/scenes/game_scene.h"
#include "ui/first_steps.h"

namespace content {

static const SingleplayerPart part{
    30, [](Scene &scene) { SceneObject::New("First steps", nullptr, &scene).Add<FirstSteps>(); }};

}
