#pragma once

#include "content/people/person.h"
#include "core/game.h"
#include "player/character_animations.h"

namespace content {

using namespace game;

/// Within a template or scene: fills the root of a character with everything the game expects of one, except weapons:
/// body, capsule, health, animations, inverse kinematics, ragdoll controller, steps. The person has no clothes yet.
Person BuildCharacter(SceneObject &root, SkeletonType skeleton, CharacterConfigType kind);

// What the pool lends to characters
Template RagdollTemplate();
Template HandcuffsTemplate(SkeletonType skeleton);
Template HeldThingTemplate(AnimObjType type, SkeletonType skeleton);

}
