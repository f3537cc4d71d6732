#pragma once

#include "core/game.h"

namespace game {

/// A free camera; in use while it is active and enabled.
class MovieCamera : public Component {
public:
    static inline Ref<MovieCamera> Instance;
    Ref<Camera> movieMainCamera;
    bool InUse() const { return IsActiveAndEnabled(); }
    static bool Filming() { return Instance && Instance->InUse(); }
    void ToggleMovieCamera(bool on);
    void ToggleCanvas(bool on); // its own layer, which shows only while it is in use
};

}
