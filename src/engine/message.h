/*
 * Carries at most one value of any copyable type from sender to receiver, who must ask for exactly
 * the type that was put in.
 */
#pragma once

#include "engine/ref.h"

#include <any>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <type_traits>

namespace engine {

/// What a named message carries: one value or none.
class Message {
public:
    Message() = default;
    template <class T>
    requires(!std::is_same_v<std::decay_t<T>, Message>) explicit Message(T value) : value(std::move(value)) {}

    bool HasValue() const { return value.has_value(); }
    // The result points into this message, so it must not outlive it.
    template <class T>
    const T *Get() const // none when empty
    {
        const T *found = std::any_cast<T>(&value);
        // any_cast converts nothing: an int asked for as float ends here, while an empty message
        // gives null.
        if (!found && HasValue()) throw std::runtime_error("a message came with a value of another kind");
        return found;
    }

private:
    std::any value;
};

}
