#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <typeinfo>

namespace engine {

class Referable;

struct RefSlot {
    Referable *target = nullptr;
    std::uint32_t generation = 0;
};

/// Whatever a `Ref` can point to: scene objects and components.
class Referable {
public:
    Referable();
    Referable(const Referable &) = delete;
    Referable &operator=(const Referable &) = delete;

    virtual std::string Describe() const = 0; // for the log: what it is and where

protected:
    ~Referable();

private:
    template <class> friend class Ref;
    friend class Lifecycle;
    void Vanish() { slot->target = nullptr; } // references read as none from now on
    RefSlot *slot;
};

[[noreturn]] void ThrowNone(const std::type_info &type);
std::string TypeName(const std::type_info &type); // as written in the code, without its namespace

/// A reference that reads as none once its target is destroyed. Using one that is none throws an error that names the
/// type.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T *target) {
        if (target) Take(static_cast<const Referable *>(target));
    }
    Ref(T &target) { Take(static_cast<const Referable *>(&target)); }
    // Unconstrained on purpose: T may only be declared where a conversion is first considered.
    template <class U> Ref(const Ref<U> &other) : slot(other.slot), generation(other.generation) {}

    T *Get() const { return static_cast<T *>(Target()); }
    T *operator->() const { return &**this; }
    T &operator*() const {
        if (T *target = Get()) return *target;
        ThrowNone(typeid(T));
    }
    explicit operator bool() const { return Target() != nullptr; }

    Referable *Target() const { return slot && slot->generation == generation ? slot->target : nullptr; }

private:
    template <class> friend class Ref;
    void Take(const Referable *target) {
        slot = target->slot;
        generation = slot->generation;
    }

    RefSlot *slot = nullptr;
    std::uint32_t generation = 0;
};

template <class T, class U> bool operator==(const Ref<T> &a, const Ref<U> &b) { return a.Target() == b.Target(); }
template <class T> bool operator==(const Ref<T> &a, std::nullptr_t) { return !a; }
template <class T, class U> bool operator==(const Ref<T> &a, U *b) { return a.Get() == b; }

}
