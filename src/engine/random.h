#pragma once

#include "engine/math.h"

#include <cstdint>

namespace engine {

/// A small generator that can be seeded. The game shares one: `Shared()`.
class Random {
public:
    explicit Random(std::uint64_t seed = 0);

    int Inclusive(int low, int high); // both ends can come
    int Below(int low, int end);      // low <= result < end; low when the range is empty
    int Below(int end) { return Below(0, end); }
    float Real(float low, float high); // both ends included
    bool Chance(float probability);
    Vec2 InCircle(); // within the unit circle
    Vec3 InSphere(); // within the unit sphere

    template <class List> auto &Pick(List &list) { return list.at(Below(static_cast<int>(list.size()))); }

    static Random &Shared();

private:
    std::uint64_t Next();

    std::uint64_t state;
};

}
