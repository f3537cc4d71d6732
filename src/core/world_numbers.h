#pragma once

#include "engine/math.h"

namespace game {

namespace house {
constexpr int Count = 52;
}
/// The house whose doors open to everybody at Halloween.
constexpr int Mansion = 34;

/// Who is deeper drowns: the middle of a body, or the seat in a vehicle.
namespace drowning {
constexpr float OnFoot = -1.4f, Seated = -1;
}

/// Where those wait who are not in the world. Nothing touches there.
namespace parked {
constexpr engine::Vec3 People{999, 999, 999}, Things{9999, 9999, 9999}, OthersOnline{9999, 123, 9999};
}

}
