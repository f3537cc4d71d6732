#pragma once

#include "content/vehicles/vehicle_part.h"

#include <array>
#include <memory>

namespace content {

/// Builds the meshes of the police helicopter. It stands on its skids at y = 0; the rotor mast is at z = 0.
class HelicopterBody {
public:
    static constexpr Vec3 Mast{0, 3.02f, 0}, TailHub{0.20f, 2.62f, -6.02f};
    static constexpr float RotorLength = 5.1f;
    static constexpr std::array<Vec3, 5> Seats{{{-0.40f, 1.14f, 1.35f}, {0.40f, 1.14f, 1.35f}, {-0.50f, 1.14f, 0.10f},
        {0.50f, 1.14f, 0.10f}, {0, 1.14f, 0.10f}}};
    static constexpr Vec3 BellyLight{0, 0.62f, 0.3f}, FinLight{0, 3.30f, -6.15f};

    static std::shared_ptr<Mesh> Near();
    static std::shared_ptr<Mesh> Far();
    static std::shared_ptr<Mesh> MainRotor(); // turns about its own y
    static std::shared_ptr<Mesh> TailRotor(); // turns about its own x
};

}
