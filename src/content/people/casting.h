#pragma once

namespace engine {
class SceneObject;
}
namespace game {
class PoolManager;
}

namespace content {

/// Gives the characters manager on this object its templates, one for each kind and build, and the generator beside it
/// the catalogue of all looks.
void CastCharacters(engine::SceneObject &managers);

/// Ragdolls, handcuffs and what characters hold.
void FillPool(game::PoolManager &pool);

}
