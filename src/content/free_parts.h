#pragma once

#include <algorithm>
#include <utility>
#include <vector>

namespace content {

using Part = std::pair<float, float>; // from and to, in metres along a wall

/// What the taken parts, which may overlap, leave of a wall between its corners.
inline std::vector<Part> FreeParts(std::vector<Part> taken, float from, float to) {
    constexpr float Least = 0.5f;
    taken.emplace_back(to, to);
    std::sort(taken.begin(), taken.end());
    std::vector<Part> free;
    for (const auto &[left, right] : taken) {
        if (std::min(left, to) - from >= Least) free.emplace_back(from, std::min(left, to));
        from = std::max(from, right);
    }
    return free;
}

}
