#pragma once

#include "core/game.h"

namespace game {

class SpecialObject;

/// The things of the world that all players of an online game share.
class MPObjects : public Component {
public:
    static inline Ref<MPObjects> Instance;

    void ObjectLoaded(SpecialObject &object);
    void ObjectUnloaded(SpecialObject &object);
};

}
