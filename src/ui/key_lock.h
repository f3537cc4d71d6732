#pragma once

#include "core/game.h"
#include "engine/object.h"

#include <vector>

namespace game {

/// Keys, fields or whole pages that can't be used while something is awaited: an object of the routine that waits.
/// However that ends, they are free again, unless another one waits as well.
///
///     const KeyLock lock(backButton, createButton);
///     co_await Answered(request);
///
/// What the rules say of a key (`SetInteractable`) goes on meanwhile: neither overwrites the other.
class KeyLock {
public:
    template <class... Parts> explicit KeyLock(const Parts &...parts) { (Add(parts), ...); }
    ~KeyLock();
    KeyLock(const KeyLock &) = delete;
    KeyLock &operator=(const KeyLock &) = delete;

private:
    void Add(SceneObject &object);
    void Add(const Component &part) { Add(part.Object()); }
    template <class T> void Add(const Ref<T> &part) { Add(*part); }
    template <class T> void Add(const std::vector<T> &parts) {
        for (const T &part : parts)
            Add(part);
    }

    std::vector<Ref<UiGroup>> locked;
};

}
