#pragma once

#include "content/vehicles/vehicle_part.h"
#include "core/game.h"
#include "engine/mesh.h"

#include <memory>

namespace content {

using namespace game;

/// Builds the meshes of a motorcycle. The road lies at y = 0, half-way between the axles at z = 0.
///
/// What moves is built around its own joint: handlebar and fork look down along the steering axis, the swing arm
/// backwards to its wheel, the stand backwards when folded.
class BikeBody {
public:
    explicit BikeBody(bool police) : police(police) {}

    static constexpr float WheelRadius = 0.315f, FrontAxle = 0.73f, RearAxle = -0.71f;
    static constexpr float Rake = 25;                 // of the fork, degrees from upright
    static constexpr Vec3 Steering{0, 0.96f, 0.428f}; // upper yoke
    static constexpr float ForkLength = 0.712f;       // from there to the front axle
    static constexpr Vec3 ArmJoint{0, 0.40f, -0.17f}; // of the swing arm
    static constexpr Vec3 StandJoint{-0.13f, 0.30f, -0.02f};
    static constexpr Vec3 Grip{0.36f, 1.02f, 0.33f}, Peg{0.20f, 0.34f, -0.22f}; // right ones; the left ones mirror them
    static constexpr float SeatHeight = 0.83f;
    static constexpr float RiderSeat = -0.24f, PillionSeat = -0.56f; // z

    std::shared_ptr<Mesh> Frame() const; // tank, seat, engine, tail
    std::shared_ptr<Mesh> Handlebar() const;
    std::shared_ptr<Mesh> Fork() const;
    std::shared_ptr<Mesh> SwingArm() const;
    std::shared_ptr<Mesh> Wheel(bool front) const;
    std::shared_ptr<Mesh> Stand() const;
    std::shared_ptr<Mesh> Far() const;

    static Quat SteeringAxis() { return FromAngles(90 - Rake, 0, 0); }
    static Quat ArmAxis() { return LookRotation(Vec3(0, WheelRadius, RearAxle) - ArmJoint); }

private:
    void AddFairing(Mesh &mesh) const;
    void AddTank(Mesh &mesh, int sides) const;

    bool police;
};

}
