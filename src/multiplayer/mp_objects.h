#pragma once

#include "core/game.h"

namespace game {

class SpecialObject;

/// The things of the world that all players of an online game share.
class MPObjects : public Component {
public:
    static inline Ref<MPObjects> Instance;

    static constexpr int Count = 3376;

    void ObjectStatusChanged(int objectId, int status);
    void ObjectLoaded(SpecialObject &object);
    void ObjectUnloaded(SpecialObject &object);
};

}
