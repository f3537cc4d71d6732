#pragma once

#include "engine/time.h"
#include "engine/ui.h"

namespace game {

/// Below a page there is one row of keys at a time: one sinks beneath the screen's edge before the other rises. Places
/// of their middles, from the page's lower edge.
constexpr float KeysInPlace = -30.38f, KeysOutOfSight = -100.38f;

/// A frame's way; whether they have arrived.
inline bool SlideKeys(UiRect &keys, float to, bool instant = false) {
    constexpr float Speed = 300; // units a second
    const Vec2 place = keys.AnchoredPosition();
    const float way = instant ? std::abs(place.y - to) : Speed * Time::Delta();
    keys.SetAnchoredPosition({place.x, place.y > to ? std::max(to, place.y - way) : std::min(to, place.y + way)});
    return keys.AnchoredPosition().y == to;
}

}
