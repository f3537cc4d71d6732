#pragma once

#include "engine/math.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace game::business {
enum Number : int;
}

/// What somebody decided about the city: its streets, districts and fixed places. Everything else grows out of it.
/// Places are (x, z) in metres.
namespace content {
namespace business = game::business;
}

namespace content::city {

using engine::Vec2;
using engine::Vec3;

enum class StreetKind {
    Traffic, // one lane each way, used by computer-driven cars
    Quiet,
    Lane,
    Alley,
    Path,  // for walkers, without kerbs
    Shore, // the promenade where the land ends
};

/// Streets are split where they cross; what sticks out beyond the last crossing is cut off, so there are no dead ends.
struct Street {
    const char *name;
    StreetKind kind;
    std::vector<Vec2> line;
};

/// Half the carriageway and the pavement beside it.
struct StreetWidth {
    float carriageway, pavement;
};
StreetWidth WidthOf(StreetKind kind);

enum class BlockUse {
    Centre,   // towers and offices
    Shops,    // shop fronts with flats above
    Terraces, // rows of town houses
    Suburb,   // the houses that can be entered
    Industry, // halls, tanks and containers
    Park,
    Woods,      // wooded hills
    Beachfront, // hotels and palms
    Square,     // paved, with trees and benches
    Harbour,
    Meadow,
};

struct District {
    const char *name;
    BlockUse use;
    Vec2 low, high;
};

/// A single block that differs from its district; named by any point in it.
struct BlockException {
    Vec2 point;
    BlockUse use;
};

/// Where the land ends, and how it meets the water from this point on.
enum class Coast { Beach, Quay, Rocks };
struct ShorePoint {
    Vec2 point;
    Coast coast;
};

/// A building that can be entered. Its floor plan is drawn with letters, the front at the bottom; see floor_plans.cpp.
struct FixedBuilding {
    business::Number number;
    const char *plan;
    Vec2 centre;
    int turn; // quarter turns to the right; 0 has the front towards -z
};

struct Station {
    Vec3 pump;
    bool electric;
    int turn; // as above
};

struct PierPlan {
    Vec2 from, out; // `out` has unit length
    float length, half;
};

/// Where somebody begins, and what he sees first: degrees, or the most open view.
struct Awakening {
    Vec2 place;
    std::optional<float> looks = std::nullopt;
};

struct Plan {
    std::uint64_t seed;
    std::vector<Street> streets;
    std::vector<ShorePoint> shore;
    std::vector<District> districts; // the first that holds a block's middle decides
    std::vector<BlockException> exceptions;
    std::vector<FixedBuilding> businesses;
    std::vector<Station> stations;
    std::vector<Vec2> garages; // each turned to the nearest street
    std::vector<Awakening> robberSpawns;
    Vec3 jewelrySafe;
    Vec2 fireworks;
    PierPlan pier;
};

const Plan &ThePlan();

constexpr float RoadHeight = 2.95f, GroundHeight = 3.10f, FloorHeight = 3.16f;
constexpr float VaultHeight = 2.4f;                     // of the round door's opening
constexpr Vec2 LakeMiddle{-112, 206}, LakeSize{62, 36}; // in the park
constexpr Vec2 ChristmasTree{52, 226};                  // kept free on the square
constexpr float SlabSize = 7;                           // of squares, and of the net that hills are made of
constexpr float KerbLength = 0.4f;                      // to a wheel the kerb is a slope

}
