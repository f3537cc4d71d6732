#pragma once

#include <algorithm>
#include <utility>
#include <vector>

namespace content {

/// A part of something that several files make together, kept as a constant in its own file: no list has to name it.
/// All are made before the first is connected; `connect` may be none. The order leaves room between two.
template <class... Given> class PartOf {
public:
    using Step = void (*)(Given &...);
    PartOf(int order, Step make, Step connect = nullptr) {
        Add({{false, order}, make});
        if (connect) Add({{true, order}, connect});
    }

    struct Turn {
        std::pair<bool, int> when; // it connects, order
        Step take;
    };
    static const std::vector<Turn> &Turns() { return Kept(); }

private:
    static std::vector<Turn> &Kept() {
        static std::vector<Turn> turns;
        return turns;
    }
    static void Add(const Turn &turn) {
        Kept().insert(std::ranges::upper_bound(Kept(), turn.when, {}, &Turn::when), turn);
    }
};

}
