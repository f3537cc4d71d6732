#pragma once

#include "core/game.h"

namespace game {

/// Takes layers of the interface out of the picture, and brings back what it has taken.
class HiddenLayers {
public:
    void HideBelow(int order, const std::vector<const Canvas *> &kept = {});
    void Show();
    bool Empty() const { return hidden.empty(); }

private:
    std::vector<Ref<Canvas>> hidden;
};

}
