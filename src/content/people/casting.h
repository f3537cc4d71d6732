#pragma once

namespace game {
class CharacterGenerator;
class CharactersManager;
class PoolManager;
}

namespace content {

/// Gives the manager its templates, one for each kind and build, and the generator somebody who dresses them.
void CastCharacters(game::CharactersManager &manager, game::CharacterGenerator &generator);

/// Ragdolls, handcuffs and what characters hold.
void FillPool(game::PoolManager &pool);

}
