#pragma once

#include "multiplayer/protocol/message_fields.h"

#include <variant>

namespace game {

using DnmValue = std::variant<std::uint8_t, int, float, std::string>;

/// The values of an administration message, each of which travels with its type.
class DnmData {
public:
    static constexpr int LongestText = 250;

    DnmData(std::vector<DnmValue> values = {}) : values(std::move(values)) {}
    std::vector<DnmValue> values;

    /// One letter for each value: b byte, i whole number, f real number, t text.
    void Fields(MessageFields &fields, std::string_view types);
    template <class T> T GetValue(std::size_t number) const {
        const T *value = number < values.size() ? std::get_if<T>(&values[number]) : nullptr;
        return value ? *value : T();
    }
};

}
