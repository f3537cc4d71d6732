/*
 * Draws ints, floats, yes-or-no answers and points from one 64-bit state. Whatever is drawn goes
 * through Next(), which moves that state on, so equal seeds give equal results only with the same
 * calls in the same order.
 */
#include "engine/random.h"

#include <random>

namespace engine {

Random::Random(std::uint64_t seed) : state(seed) {}

// SplitMix64
std::uint64_t Random::Next() {
    std::uint64_t mixed = state += 0x9e3779b97f4a7c15;
    mixed = (mixed ^ (mixed >> 30)) * 0xbf58476d1ce4e5b9;
    mixed = (mixed ^ (mixed >> 27)) * 0x94d049bb133111eb;
    return mixed ^ (mixed >> 31);
}

int Random::Inclusive(int low, int high) {
    if (high <= low) return low;
    auto count = static_cast<std::uint64_t>(static_cast<std::int64_t>(high) - low + 1);
    // Scales the upper 32 bits to the range: for 1 to 6, a draw of 0x80000000 times 6, shifted,
    // gives 3, so 4 comes out.
    return static_cast<int>(low + static_cast<std::int64_t>((Next() >> 32) * count >> 32));
}

int Random::Below(int low, int end) { return end <= low ? low : Inclusive(low, end - 1); }

float Random::Real(float low, float high) {
    // Divided by the largest 53-bit number, so that part can reach 1 and high can come.
    double part = static_cast<double>(Next() >> 11) / static_cast<double>((1ull << 53) - 1);
    return static_cast<float>(low + (static_cast<double>(high) - low) * part);
}

// Divided by 2^53, the draw stays below 1: probability 1 always succeeds, 0 never.
bool Random::Chance(float probability) { return static_cast<double>(Next() >> 11) / (1ull << 53) < probability; }

Vec2 Random::InCircle() {
    while (true) {
        // Points outside are drawn again, which keeps the spread even but uses up a varying number
        // of draws.
        Vec2 point{Real(-1, 1), Real(-1, 1)};
        if (glm::dot(point, point) <= 1) return point;
    }
}

Vec3 Random::InSphere() {
    while (true) {
        Vec3 point{Real(-1, 1), Real(-1, 1), Real(-1, 1)};
        if (glm::dot(point, point) <= 1) return point;
    }
}

Random &Random::Shared() {
    static Random shared(std::random_device{}() * 0x100000001ull);
    return shared;
}

}
