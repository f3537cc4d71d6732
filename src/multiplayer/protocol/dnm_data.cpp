/*
 * Sends or reads a row of values whose types are given by a string of letters, one letter per
 * value, each value preceded by a mark for its type.
 */
#include "multiplayer/protocol/dnm_data.h"

namespace game {

/// Makes it a value of that type, if it is none.
template <class T> static T &As(DnmValue &value) {
    if (!std::holds_alternative<T>(value)) value = T();
    return std::get<T>(value);
}

void DnmData::Fields(MessageFields &fields, std::string_view types) {
    // Surplus values are cut and absent ones added; `As` then gives each the type its letter
    // demands, losing a value of another type.
    values.resize(types.size());
    for (std::size_t i = 0; i < types.size() && fields.Good(); i++) {
        DnmValue &value = values[i];
        switch (types[i]) {
        case 'b':
            fields.Mark(1);
            fields.Byte(As<std::uint8_t>(value));
            break;
        case 'i':
            fields.Mark(4);
            fields.Int(As<int>(value));
            break;
        case 'f':
            fields.Mark(5);
            fields.Float(As<float>(value));
            break;
        case 't':
            fields.Mark(6);
            fields.ShortText(As<std::string>(value), LongestText);
        }
    }
}

}
