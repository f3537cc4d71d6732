#pragma once

#include "engine/ref.h"

#include <any>
#include <functional>
#include <optional>
#include <string>
#include <type_traits>

namespace engine {

/// What a named message carries: one value or none.
class Message {
public:
    Message() = default;
    template <class T>
        requires(!std::is_same_v<std::decay_t<T>, Message>)
    explicit Message(T value) : value(std::move(value)) {}

    bool HasValue() const { return value.has_value(); }
    template <class T>
    const T* Get() const { return std::any_cast<T>(&value); } // none when empty or of another type

private:
    std::any value;
};

}
