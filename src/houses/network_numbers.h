#pragma once

#include <vector>

namespace game {

/// The number under which all players of an online game know a door or a usable part of a house. Server and clients
/// must agree on every one.
struct NetworkNumber {
    int object = 0, part = -1; // -1: the object's door
    int number = 0;
};

/// In the order of the objects. They follow from how the houses are furnished.
const std::vector<NetworkNumber> &NetworkNumbersOf(int house);

}
