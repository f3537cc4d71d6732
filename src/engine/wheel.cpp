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

/// How a body moves while its wheels push it.
struct Motion {
    btVector3 velocity, turning;
    float lightness; // one by its mass
};

/// What an impulse in one direction at one place does to a body, worked out once for all passes of a step.
struct Push {
    btVector3 direction{0, 0, 0}, lever{0, 0, 0}, turn{0, 0, 0};
    float groundSpeed = 0; // of what lies below
    float mass = 0;        // that it feels

    Push() = default;
    Push(const btRigidBody &body, const btVector3 &arm, const btVector3 &along, const btVector3 &groundVelocity)
        : direction(along), lever(arm.cross(along)), turn(body.getInvInertiaTensorWorld() * lever),
          groundSpeed(groundVelocity.dot(along)), mass(1 / (body.getInvMass() + turn.dot(lever))) {}
    float Speed(const Motion &motion) const {
        return motion.velocity.dot(direction) + motion.turning.dot(lever) - groundSpeed;
    }
    void Apply(float impulse, Motion &to) const {
        to.velocity += direction * (impulse * to.lightness);
        to.turning += turn * impulse;
    }
};

/// Impulses are sums over all passes.
struct PhysicsWorld::Rolling {
    Wheel *wheel;
    btVector3 normal;
    Push up, ahead, aside, skid; // skid: sideways where the tyre touches; its force acts higher up
    float load = 0, drive = 0, brake = 0, along = 0, across = 0;
    float softness = 0, bias = 0, massUp = 0;
    float gripAlong = 0, gripAcross = 0;

    void Stand(const Hit &hit, const btRigidBody &bullet, float share);
    void TakeHold(const Motion &motion);
    void Turn(const Motion &motion) const;
};
using Rolling = PhysicsWorld::Rolling;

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

/// A foot brake presses each wheel as hard as its load bears, so that the tail stays behind in a bend. What is strong
/// enough to lock every wheel, as a hand brake is, does so.
static void ShareBrakes(std::vector<Rolling> &rolling) {
    constexpr float locks = 1e5f, holds = 0.8f; // newton metres; share of a tyre's grip, the rest of it steers
    float pressed = 0, bears = 0;
    for (const Rolling &one : rolling) {
        if (one.wheel->brakeTorque <= 0 || one.wheel->brakeTorque > locks) return;
        pressed += one.brake;
        bears += one.load * one.load;
    }
    if (rolling.size() < 3 || bears <= 0) return;
    for (Rolling &one : rolling)
        one.brake = std::min(pressed * one.load * one.load / bears, one.gripAlong * one.load * holds);
}

/// Who lets go of every pedal rolls out. Locked tyres hold a parked car on any slope, but not against another that
/// pushes it; motorcycles weigh too little for that.
static void Rest(std::vector<Rolling> &rolling, float speed) {
    constexpr float locked = 1e5f, holdsAtRest = 0.30f, holds = 0.25f, still = 0.15f; // newton metres; shares; m/s
    const auto all = [&](auto is) { return std::all_of(rolling.begin(), rolling.end(), is); };
    if (all([](const Rolling &one) { return one.wheel->motorTorque == 0 && one.wheel->brakeTorque <= 0; })) {
        for (Rolling &one : rolling)
            one.brake = (0.14f + 0.005f * speed) * one.load;
    } else if (rolling.size() > 2 && all([](const Rolling &one) { return one.wheel->brakeTorque > locked; })) {
        for (Rolling &one : rolling) {
            if (!one.wheel->IsGrounded()) continue;
            const float steep = std::sqrt(std::max(1 - one.normal.y() * one.normal.y(), 0.0f)) / one.normal.y(),
                        most = steep + (speed > still ? holds : holdsAtRest);
            one.gripAlong = std::min(one.gripAlong, most);
            one.gripAcross = std::min(one.gripAcross, most);
        }
    }
}

// The ground below

static std::vector<Collider::Shape *> movingBelow; // other bodies under the wheels of the one at hand

/// Triangles are copied out of their meshes once, then each wheel tries the few that lie under it.
void PhysicsWorld::LookBelow(Body::Solid &solid, LayerMask layers, const btVector3 &low, const btVector3 &high) {
    Catch();
    const btVector3 reach(0.8f, 0.8f, 0.8f); // a ray starts and ends a little beyond its wheel
    const btDbvtVolume bounds = btDbvtVolume::FromMM(low - reach, high + reach);
    movingBelow.clear();
    InBounds(moving.m_root, bounds, [&](Collider::Shape &shape) {
        if ((layers & Bit(shape.layer)) && shape.body != &solid.owner) movingBelow.push_back(&shape);
    });
    if (!solid.surroundings) solid.surroundings = std::make_unique<Surroundings>();
    Surroundings &around = *solid.surroundings;
    if (around.changes == standingChanges && around.layers == layers && around.room.Contain(bounds)) return;
    around.changes = standingChanges;
    around.layers = layers;
    around.faces.clear();
    around.others.clear();
    const btVector3 room(2, 1, 2);
    around.room = btDbvtVolume::FromMM(bounds.Mins() - room, bounds.Maxs() + room);

    struct Collector : btTriangleCallback {
        Collider::Shape *shape;
        std::vector<RoadFace> *faces;
        void processTriangle(btVector3 *corners, int, int triangle) override {
            const Vec3 a = ToVec(shape->place * corners[0]), b = ToVec(shape->place * corners[1]),
                       c = ToVec(shape->place * corners[2]);
            const Vec3 normal = glm::cross(b - a, c - a);
            const float length = Length(normal);
            if (length < 1e-8f) return;
            const Vec3 low = glm::min(a, glm::min(b, c)), high = glm::max(a, glm::max(b, c));
            const float mirrored = shape->scale.x * shape->scale.y * shape->scale.z < 0 ? -1.0f : 1.0f;
            faces->push_back({a, b - a, c - a, normal * (mirrored / length), {low.x, low.z}, {high.x, high.z},
                &shape->owner, triangle});
        }
    } collector;
    collector.faces = &around.faces;
    InBounds(standing.m_root, around.room, [&](Collider::Shape &shape) {
        if (!(layers & Bit(shape.layer))) return;
        if (!shape.IsMesh()) {
            around.others.push_back(&shape);
            return;
        }
        const btVector3 middle = shape.place.invXform(around.room.Center()),
                        half = shape.place.getBasis().transpose().absolute() * around.room.Extents();
        collector.shape = &shape;
        static_cast<const btConcaveShape &>(*shape.form).processAllTriangles(&collector, middle - half, middle + half);
    });
}

Hit PhysicsWorld::WheelRay(const Body::Solid &solid, const Wheel &wheel, Vec3 down) {
    const LayerMask layers = meets[wheel.Object().Layer()];
    const Vec3 from = wheel.Position() - down * wheel.radius;
    const float length = 2 * wheel.radius + wheel.suspensionDistance;
    Search search;
    search.layers = layers;
    search.among = &movingBelow;
    Hit nearest = movingBelow.empty() ? Hit{} : Cast(search, from, down, length);
    const Surroundings &around = *solid.surroundings;
    if (!around.others.empty()) {
        search.among = &around.others;
        const Hit hit = Cast(search, from, down, length);
        if (hit && (!nearest || hit.distance < nearest.distance)) nearest = hit;
    }
    const Vec3 to = from + down * length;
    const Vec2 low(std::min(from.x, to.x), std::min(from.z, to.z)),
        high(std::max(from.x, to.x), std::max(from.z, to.z));
    float best = nearest ? nearest.distance : length;
    for (const RoadFace &face : around.faces) {
        if (face.low.x > high.x || face.high.x < low.x || face.low.y > high.y || face.high.y < low.y) continue;
        const float towards = glm::dot(face.normal, down);
        if (towards >= 0 || !(layers & Bit(face.collider->Object().Layer()))) continue;
        const float distance = glm::dot(face.normal, face.corner - from) / towards;
        if (distance <= 0 || distance >= best) continue;
        const Vec3 point = from + down * distance, inside = point - face.corner;
        const float aa = glm::dot(face.side, face.side), ab = glm::dot(face.side, face.otherSide),
                    bb = glm::dot(face.otherSide, face.otherSide), pa = glm::dot(inside, face.side),
                    pb = glm::dot(inside, face.otherSide), whole = aa * bb - ab * ab;
        const float u = (bb * pa - ab * pb) / whole, v = (aa * pb - ab * pa) / whole;
        constexpr float seam = -1e-4f; // nobody falls between two triangles
        if (u < seam || v < seam || u + v > 1 - seam) continue;
        best = distance;
        nearest.collider = face.collider;
        nearest.point = point;
        nearest.normal = face.normal;
        nearest.distance = distance;
        nearest.triangle = face.triangle;
    }
    return nearest;
}

// A step

/// What the ground at a wheel can push, and how hard the spring presses the wheel onto it.
inline void Rolling::Stand(const Hit &hit, const btRigidBody &bullet, float share) {
    const float pressed = 2 * wheel->radius + wheel->suspensionDistance - hit.distance; // metres
    wheel->compression = Clamp01(pressed / std::max(wheel->suspensionDistance, 1e-3f));
    wheel->ground.collider = hit.collider;
    wheel->ground.point = hit.point;
    wheel->ground.normal = hit.normal;

    normal = ToBullet(hit.normal);
    const btTransform &place = bullet.getWorldTransform();
    const btVector3 upright = place.getBasis().getColumn(1), arm = ToBullet(hit.point) - place.getOrigin();
    // Sideways forces act high up, or cars with good tyres would fall over.
    const btVector3 sideArm = arm - upright * (0.7f * std::min(arm.dot(upright), 0.0f));
    const btVector3 heading = ToBullet(wheel->Rotation() * FromAngles(0, wheel->steerAngle, 0) * Forward);
    const btVector3 forward = (heading - normal * heading.dot(normal)).normalized(), side = normal.cross(forward);
    btVector3 groundVelocity(0, 0, 0);
    if (Body *under = hit.collider->shape->body) groundVelocity = ToBullet(under->VelocityAt(hit.point));
    up = {bullet, arm, normal, groundVelocity};
    ahead = {bullet, arm, forward, groundVelocity};
    aside = {bullet, sideArm, side, groundVelocity};
    skid = {bullet, arm, side, groundVelocity};

    // The spring, stable at any stiffness: at its target position it carries the wheel's share of the body.
    const float stiffness = std::max(wheel->spring, 1.0f) * (pressed > wheel->suspensionDistance ? 8.0f : 1.0f);
    const float rest =
        share * Physics::Gravity / std::max(wheel->spring, 1.0f) - wheel->targetPosition * wheel->suspensionDistance;
    const float denominator = StepLength * (wheel->damper + StepLength * stiffness);
    softness = 1 / denominator;
    bias = (pressed + rest) * StepLength * stiffness * softness;
    massUp = 1 / (1 / up.mass + softness);
}

/// How much of its load a tyre can hold, as its curves say, and what drives it.
inline void Rolling::TakeHold(const Motion &motion) {
    const float speed = ahead.Speed(motion), sideways = skid.Speed(motion);
    const float rim = wheel->turnsPerMinute * 2 * Pi / 60 * wheel->radius;
    const float slip = std::clamp((rim - speed) / std::max({std::abs(rim), std::abs(speed), 0.5f}), -1.0f, 1.0f);
    const float slipAside =
        std::clamp(sideways / std::max(std::abs(speed), 1.0f), -1.0f, 1.0f); // who creeps sideways does not slide yet
    // Slowly and at rest a tyre holds as well as it can, else the car would creep.
    const float rolls = Clamp01((motion.velocity.length() - 1) / 2);
    gripAlong = wheel->sliding ? Grip(wheel->forwardFriction, slip) : Peak(wheel->forwardFriction);
    gripAcross = LerpUnclamped(Peak(wheel->sidewaysFriction), Grip(wheel->sidewaysFriction, slipAside), rolls);
    drive = std::isfinite(wheel->motorTorque) ? wheel->motorTorque / wheel->radius * StepLength : 0;
    if (wheel->sliding) drive += (rim - speed) * 0.5f * wheel->mass; // what its own turning gives
    wheel->ground.sidewaysSlip = slipAside;
}

/// Changes each of the wheel's impulses as the others demand. Returns by how much at most.
static float Balance(Rolling &one, Motion &motion) {
    float change = 0;
    const auto correct = [&](const Push &way, float &impulse, float wanted) {
        way.Apply(wanted - impulse, motion);
        change = std::max(change, std::abs(wanted - impulse));
        impulse = wanted;
    };
    const float rising = one.up.Speed(motion);
    correct(one.up, one.load, std::max(one.load - one.massUp * (rising - one.bias + one.softness * one.load), 0.0f));

    // The brake holds the wheel as far as it can; the motor turns it; the road takes no more than the tyre gives.
    const float most = one.gripAlong * one.load;
    const float braking =
        std::clamp(one.along - one.drive - one.ahead.Speed(motion) * one.ahead.mass, -one.brake, one.brake);
    correct(one.ahead, one.along, std::clamp(one.drive + braking, -most, most));

    const float used = most > 0 ? std::abs(one.along) / most : 1;
    const float left = one.gripAcross * one.load * std::sqrt(std::max(1 - 0.96f * used * used, 0.0f));
    correct(one.aside, one.across, std::clamp(one.across - one.aside.Speed(motion) * one.aside.mass, -left, left));
    return change;
}

/// The wheel's own turning, and what can be read of it.
inline void Rolling::Turn(const Motion &motion) const {
    const float inertia = std::max(0.5f * wheel->mass * wheel->radius * wheel->radius, 1e-3f);
    float turn = wheel->turnsPerMinute * 2 * Pi / 60;
    const float braking = brake * wheel->radius / inertia;
    const float motor = std::isfinite(wheel->motorTorque) ? wheel->motorTorque / inertia * StepLength : 0;
    if (!wheel->IsGrounded()) {
        turn = MoveTowards(turn + motor, 0, braking + StepLength * 0.5f);
        wheel->sliding = false;
    } else {
        const float speed = ahead.Speed(motion), rolled = speed / wheel->radius;
        const float most = gripAlong * load;
        const bool atLimit = std::abs(along) >= most * 0.999f && std::abs(speed) + std::abs(drive) > 0.05f;
        if (atLimit || wheel->sliding) {
            // Torque that the road does not take turns the wheel.
            const float before = turn - rolled;
            turn = turn + motor - along / StepLength * wheel->radius / inertia * StepLength;
            turn = MoveTowards(turn, 0, braking);
            const float after = turn - rolled;
            wheel->sliding = atLimit || (before * after > 0 && std::abs(after) * wheel->radius > 0.1f);
        }
        if (!wheel->sliding) turn = rolled;
        const float rim = turn * wheel->radius;
        const float real = (rim - speed) / std::max({std::abs(rim), std::abs(speed), 0.5f});
        const float used = load > 0 ? along / load : 0;
        wheel->ground.forwardSlip = wheel->sliding
                                        ? std::clamp(real, -1.0f, 1.0f)
                                        : std::copysign(SlipFor(wheel->forwardFriction, std::abs(used)), used);
        wheel->ground.force = load / StepLength;
        Body *below = wheel->ground.collider->shape->body;
        if (below && !below->IsKinematic()) below->AddImpulseAt(ToVec(-normal * load), wheel->ground.point);
    }
    turn = std::clamp(turn, -FastestTurning, FastestTurning);
    wheel->turnsPerMinute = turn * 60 / (2 * Pi);
    wheel->turned = Repeat(wheel->turned + turn * StepLength * ToDegrees, 360);
}

void PhysicsWorld::RollWheels(Body::Solid &solid) {
    btRigidBody &bullet = solid.bullet;
    const btTransform &place = bullet.getWorldTransform();
    const btVector3 up = place.getBasis().getColumn(1);
    // What pushes the body during the step is part of what the tyres must hold.
    const btVector3 push = bullet.getGravity() + bullet.getTotalForce() * bullet.getInvMass();
    const btVector3 twist = bullet.getInvInertiaTensorWorld() * bullet.getTotalTorque();
    Motion motion{bullet.getLinearVelocity() + push * StepLength, bullet.getAngularVelocity() + twist * StepLength,
        bullet.getInvMass()};

    static std::vector<Rolling> rolling;
    static std::vector<float> shares;
    rolling.clear();
    shares.clear();
    btVector3 low(1e9f, 1e9f, 1e9f), high = -low;
    LayerMask layers = 0;
    for (Wheel *wheel : solid.wheels) {
        rolling.emplace_back();
        rolling.back().wheel = wheel;
        const btVector3 top = ToBullet(wheel->Position()),
                        foot = top - up * (wheel->radius + wheel->suspensionDistance);
        low.setMin(top);
        low.setMin(foot);
        high.setMax(top);
        high.setMax(foot);
        layers |= meets[wheel->Object().Layer()];
    }
    LookBelow(solid, layers, low, high);
    ShareWeight(rolling, place, solid.owner.Mass(), shares);
    for (std::size_t i = 0; i < rolling.size(); i++) {
        Rolling &one = rolling[i];
        Wheel &wheel = *one.wheel;
        const float lastLoad = std::exchange(wheel.ground, {}).force * StepLength;
        // More holds no better.
        one.brake = std::min(std::max(wheel.brakeTorque, 0.0f), 1e7f) / wheel.radius * StepLength;
        const Hit hit = WheelRay(solid, wheel, -ToVec(up));
        if (!hit || hit.normal.y < 0.1f) {
            wheel.compression = MoveTowards(wheel.compression, 0, StepLength * 5);
            continue;
        }
        one.Stand(hit, bullet, shares[i]);
        one.load = lastLoad; // a good first guess
    }
    for (Rolling &one : rolling)
        if (one.wheel->IsGrounded()) one.TakeHold(motion);
    ShareBrakes(rolling);
    Rest(rolling, rolling.size() > 2 ? motion.velocity.length() : 0); // a motorcycle must throw its rider at walls

    for (const Rolling &one : rolling)
        one.up.Apply(one.load, motion);
    const float settled = solid.owner.Mass() * 4e-5f; // newton seconds that nobody notices
    float change = settled;
    for (int pass = 0; pass < 12 && change >= settled; pass++) {
        change = 0;
        for (Rolling &one : rolling)
            if (one.wheel->IsGrounded()) change = std::max(change, Balance(one, motion));
    }
    bullet.setLinearVelocity(motion.velocity - push * StepLength);
    bullet.setAngularVelocity(motion.turning - twist * StepLength);
    for (const Rolling &one : rolling)
        one.Turn(motion);
}

}
