#pragma once

#include "core/game.h"

namespace game {

/// What was made for one character's look, and from what.
class GeneratedCharacterAssets {
public:
    std::vector<int> data; // the look; element 0 is the skeleton's kind
    bool combined = false; // one mesh with one texture
    std::vector<Vec4> uvRects;
    std::shared_ptr<Mesh> handsMesh;                            // for the first-person view
    std::vector<std::string> meshReferences, textureReferences; // addresses of the parts

    void ReleaseAll();
};

}
