/*
 * Keeps track of who wants something, so that the wish lasts until the last of them takes it back
 * or is destroyed.
 */
#pragma once

#include "engine/component.h"

#include <algorithm>

namespace engine {

/// Who wants something. Whoever is destroyed wants it no longer.
class Holders {
public:
    void Add(const Component &who) {
        // Removing first keeps a component listed once, so one Remove undoes several Adds.
        Remove(who);
        all.emplace_back(who);
    }
    void Remove(const Component &who) {
        std::erase_if(all, [&](const Ref<const Component> &one) { return !one || one == &who; });
    }
    bool Has(const Component &who) const { return std::find(all.begin(), all.end(), &who) != all.end(); }
    bool Any() const {
        return std::any_of(all.begin(), all.end(), [](const Ref<const Component> &one) { return bool(one); });
    }

private:
    std::vector<Ref<const Component>> all;
};

}
