#pragma once

#include "content/people/person.h"

#include "appearance/customizations.h"

namespace game {
class CharacterGenerator;
}

namespace content {

/// Builds all choices and parts below the generator, which then can dress everybody.
void BuildCatalogue(game::CharacterGenerator &generator);

/// Somebody who is no character of the game, in clothes from the catalogue.
Person BuildPerson(SceneObject &root, const game::CustomCharacterData &look);

/// Anybody of that role, as numbers. The same generator gives the same people.
game::CustomCharacterData DrawLook(game::CharacterGenerator &generator, PersonRole role, Random &random);

/// Always the same people, as the lists of the game's characters hold them.
std::vector<std::string> LooksOf(PersonRole role, int count);

}
