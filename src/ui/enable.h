#pragma once

#include <initializer_list>

namespace game {

/// Switches several parts of the screen at once; those that are missing are passed by.
template <class... Parts> void Enable(bool on, const Parts &...parts) {
    (void)std::initializer_list<int>{(parts ? parts->SetEnabled(on) : void(), 0)...};
}

}
