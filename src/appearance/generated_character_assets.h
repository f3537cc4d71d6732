#pragma once

#include "core/game.h"

namespace game {

/// What was made for one character's look.
class GeneratedCharacterAssets {
public:
    std::vector<int> appearanceData; // element 0 is the gender
    void ReleaseAll();
};

}
