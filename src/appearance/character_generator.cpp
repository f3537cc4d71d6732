#include "appearance/character_generator.h"

namespace game {

void CharacterGenerator::CancelGeneration(CharacterInfo&)
{
    Unbuilt("CharacterGenerator::CancelGeneration");
}

}
