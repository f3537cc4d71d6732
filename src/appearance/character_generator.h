#pragma once

#include "core/game.h"

namespace game {

class CharacterInfo;

class CharacterGenerator : public Component {
public:
    static inline Ref<CharacterGenerator> Instance;
    void CancelGeneration(CharacterInfo& character);
};

}
