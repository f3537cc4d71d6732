#include "engine/physics_world.h"

#include "engine/time.h"

namespace engine {

static constexpr float StepLength = Time::Step;
static constexpr float FastestTurning = 300; // radians a second

static float Grip(const FrictionCurve &curve, float slip) {
    slip = std::abs(slip);
    float value = curve.asymptoteValue;
    if (slip < curve.extremumSlip) {
        const float t = slip / curve.extremumSlip;
        value = curve.extremumValue * t * (2 - t); // steep at first, level at the extremum
    } else if (slip < curve.asymptoteSlip) {
        value = LerpUnclamped(curve.extremumValue, curve.asymptoteValue,
            (slip - curve.extremumSlip) / (curve.asymptoteSlip - curve.extremumSlip));
    }
    return value * curve.stiffness;
}

static float Peak(const FrictionCurve &curve) {
    return std::max(curve.extremumValue, curve.asymptoteValue) * curve.stiffness;
}

/// The slip at which a tyre that still holds gives this force.
static float SlipFor(const FrictionCurve &curve, float value) {
    const float share = Clamp01(value / std::max(curve.extremumValue * curve.stiffness, 1e-4f));
    return curve.extremumSlip * (1 - std::sqrt(1 - share));
}

Body *Wheel::GetBody() const { return PhysicsWorld::Get().BodyAbove(Object()); }

void Wheel::OnEnabled() {
    PhysicsWorld &world = PhysicsWorld::Get();
    world.wheels.push_back(this);
    world.wheelsStale = true;
}

void Wheel::OnDisabled() {
    PhysicsWorld &world = PhysicsWorld::Get();
    std::erase(world.wheels, this);
    if (Body *body = GetBody()) std::erase(body->solid->wheels, this);
    world.wheelsStale = true;
    ground = {};
    turnsPerMinute = 0;
}

Pose Wheel::WorldPose() const {
    const Quat turn = Rotation();
    return {Position() - turn * Up * (suspensionDistance * (1 - compression)),
        turn * FromAngles(0, steerAngle, 0) * FromAngles(turned, 0, 0)};
}

/// A wheel during one step. Impulses are sums over all passes.
struct Rolling {
    Wheel *wheel;
    btVector3 arm, sideArm, normal, forward, side; // arms from the centre of mass to where the forces act
    btVector3 groundVelocity{0, 0, 0};
    float load = 0, drive = 0, brake = 0, along = 0, across = 0;
    float softness = 0, bias = 0, massUp = 0, massAlong = 0, massAcross = 0;
    float gripAlong = 0, gripAcross = 0;
};

/// Shares the body's weight among its wheels so that it is level: a plane over their places whose moments vanish.
static void ShareWeight(
    const std::vector<Rolling> &rolling, const btTransform &place, float mass, std::vector<float> &shares) {
    glm::mat3 sums(0);
    std::vector<Vec3> rows;
    for (const Rolling &one : rolling) {
        const Vec3 local = ToVec(place.invXform(ToBullet(one.wheel->Position())));
        rows.emplace_back(1, local.x, local.z);
        sums += glm::outerProduct(rows.back(), rows.back());
    }
    for (int i = 1; i < 3; i++)
        sums[i][i] += 1e-3f; // wheels in one line
    const Vec3 plane = glm::inverse(sums) * Vec3(mass, 0, 0);
    for (const Vec3 &row : rows)
        shares.push_back(std::max(glm::dot(plane, row), 0.0f));
}

void PhysicsWorld::RollWheels(Body::Solid &solid) {
    btRigidBody &bullet = solid.bullet;
    const btTransform &place = bullet.getWorldTransform();
    const btVector3 centre = place.getOrigin(), up = place.getBasis().getColumn(1);
    // What pushes the body during the step is part of what the tyres must hold.
    const btVector3 push = bullet.getGravity() + bullet.getTotalForce() * bullet.getInvMass();
    const btVector3 twist = bullet.getInvInertiaTensorWorld() * bullet.getTotalTorque();
    btVector3 velocity = bullet.getLinearVelocity() + push * StepLength,
              turning = bullet.getAngularVelocity() + twist * StepLength;

    std::vector<Rolling> rolling;
    std::vector<float> shares;
    for (Wheel *wheel : solid.wheels) {
        rolling.emplace_back();
        rolling.back().wheel = wheel;
    }
    ShareWeight(rolling, place, solid.owner.Mass(), shares);

    auto massFor = [&](const btVector3 &arm, const btVector3 &axis) {
        return 1 / (bullet.getInvMass() + (bullet.getInvInertiaTensorWorld() * arm.cross(axis)).cross(arm).dot(axis));
    };
    for (std::size_t i = 0; i < rolling.size(); i++) {
        Rolling &one = rolling[i];
        Wheel &wheel = *one.wheel;
        const float lastLoad = std::exchange(wheel.ground, {}).force * StepLength;
        Search search;
        search.layers = meets[wheel.Object().Layer()];
        search.except = &solid.owner;
        search.solidsOnly = true;
        const Vec3 down = -ToVec(up), top = wheel.Position();
        const Hit hit = Cast(search, top - down * wheel.radius, down, 2 * wheel.radius + wheel.suspensionDistance);
        if (!hit || hit.normal.y < 0.1f) {
            wheel.compression = MoveTowards(wheel.compression, 0, StepLength * 5);
            continue;
        }
        const float pressed = 2 * wheel.radius + wheel.suspensionDistance - hit.distance; // metres
        wheel.compression = Clamp01(pressed / std::max(wheel.suspensionDistance, 1e-3f));
        wheel.ground.collider = hit.collider;
        wheel.ground.point = hit.point;
        wheel.ground.normal = hit.normal;

        one.normal = ToBullet(hit.normal);
        one.arm = ToBullet(hit.point) - centre;
        // Sideways forces act high up, or cars with good tyres would fall over.
        one.sideArm = one.arm - up * (0.7f * std::min(one.arm.dot(up), 0.0f));
        const btVector3 heading = ToBullet(wheel.Rotation() * FromAngles(0, wheel.steerAngle, 0) * Forward);
        one.forward = (heading - one.normal * heading.dot(one.normal)).normalized();
        one.side = one.normal.cross(one.forward);
        if (Body *below = hit.collider->shape->body) one.groundVelocity = ToBullet(below->VelocityAt(hit.point));
        one.massAlong = massFor(one.arm, one.forward);
        one.massAcross = massFor(one.sideArm, one.side);

        // The spring, stable at any stiffness: at its target position it carries the wheel's share of the body.
        const float stiffness = std::max(wheel.spring, 1.0f) * (pressed > wheel.suspensionDistance ? 8.0f : 1.0f);
        const float rest = shares[i] * Physics::Gravity / std::max(wheel.spring, 1.0f) -
                           wheel.targetPosition * wheel.suspensionDistance;
        const float denominator = StepLength * (wheel.damper + StepLength * stiffness);
        one.softness = 1 / denominator;
        one.bias = (pressed + rest) * StepLength * stiffness * one.softness;
        one.massUp = 1 / (1 / massFor(one.arm, one.normal) + one.softness);
        one.load = lastLoad; // a good first guess
    }

    // The tyres: at most so much of the load as the curves give
    auto speedAt = [&](const Rolling &one, const btVector3 &arm) {
        return velocity + turning.cross(arm) - one.groundVelocity;
    };
    for (Rolling &one : rolling) {
        if (!one.wheel->IsGrounded()) continue;
        Wheel &wheel = *one.wheel;
        const btVector3 speed = speedAt(one, one.arm);
        const float ahead = speed.dot(one.forward), aside = speed.dot(one.side);
        const float rim = wheel.turnsPerMinute * 2 * Pi / 60 * wheel.radius;
        const float slip = std::clamp((rim - ahead) / std::max({std::abs(rim), std::abs(ahead), 0.5f}), -1.0f, 1.0f);
        const float slipAside =
            std::clamp(aside / std::max(std::abs(ahead), 1.0f), -1.0f, 1.0f); // who creeps sideways does not slide yet
        // Slowly and at rest a tyre holds as well as it can, else the car would creep.
        const float rolls = Clamp01((velocity.length() - 1) / 2);
        one.gripAlong = wheel.sliding ? Grip(wheel.forwardFriction, slip) : Peak(wheel.forwardFriction);
        one.gripAcross = LerpUnclamped(Peak(wheel.sidewaysFriction), Grip(wheel.sidewaysFriction, slipAside), rolls);
        one.drive = std::isfinite(wheel.motorTorque) ? wheel.motorTorque / wheel.radius * StepLength : 0;
        if (wheel.sliding) one.drive += (rim - ahead) * 0.5f * wheel.mass; // what its own turning gives
        one.brake =
            std::min(std::max(wheel.brakeTorque, 0.0f), 1e7f) / wheel.radius * StepLength; // more holds no better
        wheel.ground.sidewaysSlip = slipAside;
    }
    auto apply = [&](const btVector3 &arm, const btVector3 &axis, float impulse) {
        velocity += axis * (impulse * bullet.getInvMass());
        turning += bullet.getInvInertiaTensorWorld() * arm.cross(axis * impulse);
    };
    for (const Rolling &one : rolling)
        apply(one.arm, one.normal, one.load);
    for (int pass = 0; pass < 12; pass++) {
        for (Rolling &one : rolling) {
            if (!one.wheel->IsGrounded()) continue;
            const float rising = speedAt(one, one.arm).dot(one.normal);
            const float load = std::max(one.load - one.massUp * (rising - one.bias + one.softness * one.load), 0.0f);
            apply(one.arm, one.normal, load - one.load);
            one.load = load;

            // The brake holds the wheel as far as it can; the motor turns it; the road takes no more than the tyre
            // gives.
            const float most = one.gripAlong * one.load;
            const float braking = std::clamp(
                one.along - one.drive - speedAt(one, one.arm).dot(one.forward) * one.massAlong, -one.brake, one.brake);
            const float along = std::clamp(one.drive + braking, -most, most);
            apply(one.arm, one.forward, along - one.along);
            one.along = along;

            const float used = most > 0 ? std::abs(one.along) / most : 1;
            const float left = one.gripAcross * one.load * std::sqrt(std::max(1 - 0.96f * used * used, 0.0f));
            const float across =
                std::clamp(one.across - speedAt(one, one.sideArm).dot(one.side) * one.massAcross, -left, left);
            apply(one.sideArm, one.side, across - one.across);
            one.across = across;
        }
    }
    bullet.setLinearVelocity(velocity - push * StepLength);
    bullet.setAngularVelocity(turning - twist * StepLength);

    // The wheels' own turning, and what can be read
    for (Rolling &one : rolling) {
        Wheel &wheel = *one.wheel;
        const float inertia = std::max(0.5f * wheel.mass * wheel.radius * wheel.radius, 1e-3f);
        float turn = wheel.turnsPerMinute * 2 * Pi / 60;
        const float brake = std::min(std::max(wheel.brakeTorque, 0.0f), 1e7f) / inertia * StepLength;
        const float motor = std::isfinite(wheel.motorTorque) ? wheel.motorTorque / inertia * StepLength : 0;
        if (!wheel.IsGrounded()) {
            turn = MoveTowards(turn + motor, 0, brake + StepLength * 0.5f);
            wheel.sliding = false;
        } else {
            const float ahead = speedAt(one, one.arm).dot(one.forward), rolled = ahead / wheel.radius;
            const float most = one.gripAlong * one.load;
            const bool atLimit = std::abs(one.along) >= most * 0.999f && std::abs(ahead) + std::abs(one.drive) > 0.05f;
            if (atLimit || wheel.sliding) {
                // Torque that the road does not take turns the wheel.
                const float before = turn - rolled;
                turn = turn + motor - one.along / StepLength * wheel.radius / inertia * StepLength;
                turn = MoveTowards(turn, 0, brake);
                const float after = turn - rolled;
                wheel.sliding = atLimit || (before * after > 0 && std::abs(after) * wheel.radius > 0.1f);
            }
            if (!wheel.sliding) turn = rolled;
            const float rim = turn * wheel.radius;
            const float real = (rim - ahead) / std::max({std::abs(rim), std::abs(ahead), 0.5f});
            const float used = one.load > 0 ? one.along / one.load : 0;
            wheel.ground.forwardSlip = wheel.sliding
                                           ? std::clamp(real, -1.0f, 1.0f)
                                           : std::copysign(SlipFor(wheel.forwardFriction, std::abs(used)), used);
            wheel.ground.force = one.load / StepLength;
            Body *below = wheel.ground.collider->shape->body;
            if (below && !below->IsKinematic()) below->AddImpulseAt(ToVec(-one.normal * one.load), wheel.ground.point);
        }
        turn = std::clamp(turn, -FastestTurning, FastestTurning);
        wheel.turnsPerMinute = turn * 60 / (2 * Pi);
        wheel.turned = Repeat(wheel.turned + turn * StepLength * ToDegrees, 360);
    }
}

}
