#pragma once

#include "core/game.h"

namespace game {

class SpecialObject;

/// Keeps the robberies of the businesses.
class HeistsManager : public Component {
public:
    static inline Ref<HeistsManager> Instance;
    void OnElementCreated(SpecialObject& element);
    void OnElementDestroyed(SpecialObject& element);
};

}
