/*
 * Carries the game's calls on bodies and joints over to Bullet. Settings such as mass or frozen
 * axes are only marked and noted with the PhysicsWorld, while pushes and most questions let it
 * catch up first, so they meet the body as last set. Whatever should move a body also wakes it,
 * since Bullet leaves sleeping ones alone. A joint is a description that lasts, and its Bullet
 * constraint exists only while both bodies are in the world.
 */
#include "engine/physics_world.h"

#include "engine/time.h"

#include <BulletDynamics/ConstraintSolver/btGeneric6DofSpring2Constraint.h>

namespace engine {

static btEmptyShape nothing;

Body::Solid::~Solid() = default;

static std::uint64_t bodyCount = 0;

// Mass and inertia of 1 are only a start. setFlags overwrites Bullet's default flags, which drops
// its gyroscopic term, and with world gravity disabled a body feels only what SetGravity gives it.
Body::Solid::Solid(Body &owner)
    : owner(owner), number(++bodyCount),
      bullet(btRigidBody::btRigidBodyConstructionInfo(1, nullptr, &nothing, btVector3(1, 1, 1))) {
    // The way back from a Bullet object to its Solid.
    bullet.setUserPointer(this);
    bullet.setUserIndex(1);
    // The default treatment of spinning makes bodies explode whose inertias differ much.
    bullet.setFlags(BT_DISABLE_WORLD_GRAVITY);
    bullet.setSleepingThresholds(0.05f, 0.05f);
}

Body::Body() : solid(std::make_unique<Solid>(*this)) {}

Body::~Body() {
    // The world may be gone already; then there is nothing to forget.
    if (PhysicsWorld *world = PhysicsWorld::Existing()) world->Forget(*this);
}

void Body::OnEnabled() { PhysicsWorld::Get().SetBody(*this, true); }

// Speed, forces and goals not yet reached are dropped, so the body comes back at rest.
void Body::OnDisabled() {
    PhysicsWorld::Get().SetBody(*this, false);
    solid->bullet.setLinearVelocity(btVector3(0, 0, 0));
    solid->bullet.setAngularVelocity(btVector3(0, 0, 0));
    solid->bullet.clearForces();
    solid->moveTo.reset();
    solid->turnTo.reset();
}

// Outside the world's own writing the game has moved the object, and the body must follow. During
// it, the body being written is where it belongs, but another one may have been carried along, say
// on a child object. That one is queued for rewriting, once, however often it is moved.
void Body::OnPlaceChanged() {
    PhysicsWorld &world = PhysicsWorld::Get();
    if (!world.writing) return world.Note(*solid);
    if (world.writing != this && solid->inWorld && !std::exchange(solid->rewrite, true))
        world.rewriting.push_back(solid.get());
}

/// The body as it stands after all that was written.
static btRigidBody &Now(const Body &body) {
    PhysicsWorld::Get().Catch();
    return body.solid->bullet;
}

/// The same, woken.
static btRigidBody &Woken(const Body &body) {
    btRigidBody &bullet = Now(body);
    body.solid->Wake();
    return bullet;
}

// Bullet wants points as offsets from the centre of mass, in world axes; a body's origin in Bullet
// is that centre.
static btVector3 Arm(const btRigidBody &bullet, Vec3 worldPoint) {
    return ToBullet(worldPoint) - bullet.getWorldTransform().getOrigin();
}

// Velocity

Vec3 Body::Velocity() const { return ToVec(solid->bullet.getLinearVelocity()); }
void Body::SetVelocity(Vec3 to) { Woken(*this).setLinearVelocity(ToBullet(to)); }
// Degrees per second outside, radians in Bullet.
Vec3 Body::AngularVelocity() const { return ToVec(solid->bullet.getAngularVelocity()) * ToDegrees; }
void Body::SetAngularVelocity(Vec3 to) { Woken(*this).setAngularVelocity(ToBullet(to * ToRadians)); }

Vec3 Body::VelocityAt(Vec3 worldPoint) const {
    const btRigidBody &bullet = Now(*this);
    return ToVec(bullet.getVelocityInLocalPoint(Arm(bullet, worldPoint)));
}

// What it is

static void Change(Body &body) {
    body.solid->stale = true;
    PhysicsWorld::Get().Note(*body.solid);
}

void Body::SetMass(float kilograms) {
    // Bullet takes a mass of 0 for a body that cannot move, so SetMass(0) gives 0.001.
    mass = std::max(kilograms, 1e-3f);
    Change(*this);
}

void Body::SetDrag(float to) { drag = to; }
void Body::SetAngularDrag(float to) { angularDrag = to; }

Vec3 Body::CentreOfMass() const {
    // Work still waiting may move the centre, so it is done before the centre is read.
    Now(*this);
    return solid->centre;
}

void Body::SetCentreOfMass(Vec3 local) {
    solid->centre = local;
    solid->ownCentre = true;
    Change(*this);
}

void Body::SetKinematic(bool on) {
    if (kinematic == on) return;
    kinematic = on;
    solid->bullet.setLinearVelocity(btVector3(0, 0, 0));
    solid->bullet.setAngularVelocity(btVector3(0, 0, 0));
    for (Collider::Shape *shape : solid->colliders) {
        // A mesh can only move as its hull.
        if (!dynamic_cast<MeshCollider *>(&shape->owner)) continue;
        // MakeForm decides between hull and triangles when the form is made, so the old form no
        // longer fits.
        shape->formStale = true;
        PhysicsWorld::Get().Note(*shape);
    }
    Change(*this);
}

void Body::SetGravity(bool on) {
    if (gravity == on) return;
    gravity = on;
    solid->bullet.setGravity(btVector3(0, on ? -Physics::Gravity : 0, 0));
    // A sleeping body would not notice the change and would stay where it hangs.
    solid->Wake();
}

void Body::SetDetectCollisions(bool on) {
    if (collisions == on) return;
    collisions = on;
    for (Collider::Shape *shape : solid->colliders) {
        shape->life++; // triggers notice, however short it was
        PhysicsWorld::Get().Stir(*shape);
    }
    Change(*this);
}

void Body::FreezeRotation(bool x, bool y, bool z) {
    const bool frozen[3] = {x, y, z};
    if (std::equal(frozen, frozen + 3, solid->frozen)) return;
    std::copy(frozen, frozen + 3, solid->frozen);
    Change(*this);
}

// Pushing

void Body::AddForce(Vec3 force) { Woken(*this).applyCentralForce(ToBullet(force)); }

void Body::AddImpulse(Vec3 impulse) { Woken(*this).applyCentralImpulse(ToBullet(impulse)); }

void Body::AddImpulseAt(Vec3 impulse, Vec3 worldPoint) {
    btRigidBody &bullet = Woken(*this);
    bullet.applyImpulse(ToBullet(impulse), Arm(bullet, worldPoint));
}

void Body::AddVelocity(Vec3 change) { SetVelocity(Velocity() + change); }
// As an impulse: 2 kg and a change of 3 give 6. The centre gains the full 3, and a point off the
// centre adds spin.
void Body::AddVelocityAt(Vec3 change, Vec3 worldPoint) { AddImpulseAt(change * mass, worldPoint); }
void Body::AddTorque(Vec3 torque) { Woken(*this).applyTorque(ToBullet(torque)); }

// The push fades evenly with distance: force 100, radius 10 and a distance of 4 leave a share of
// 0.6, an impulse of 60. At the radius and beyond there is none. The distance counts from the true
// centre; only the direction comes from the lowered one.
void Body::AddExplosion(float force, Vec3 centre, float radius, float upwards) {
    if (kinematic) return;
    const Vec3 middle = ToVec(Now(*this).getWorldTransform().getOrigin());
    const float share = 1 - Distance(middle, centre) / std::max(radius, 1e-3f);
    if (share <= 0) return;
    Vec3 away = Normalized(middle - (centre - Up * upwards)); // as if it came from further below
    // A body exactly at the lowered centre has no direction of its own.
    if (away == Zero) away = Up;
    AddImpulse(away * (force * share));
}

// Moving and resting

void Body::MoveTo(Vec3 position) {
    Woken(*this);
    // Only the goal is stored; a later call replaces it, and OnDisabled drops it.
    solid->moveTo = position;
}

void Body::TurnTo(Quat rotation) {
    Woken(*this);
    solid->turnTo = glm::normalize(rotation);
}

void Body::WakeUp() { Woken(*this); }

// Velocities and forces go first, or the body would carry on with them when woken. The state is
// forced because Bullet's plain setter leaves some states as they are.
void Body::Sleep() {
    btRigidBody &bullet = solid->bullet;
    bullet.setLinearVelocity(btVector3(0, 0, 0));
    bullet.setAngularVelocity(btVector3(0, 0, 0));
    bullet.clearForces();
    bullet.forceActivationState(ISLAND_SLEEPING);
}

bool Body::IsAsleep() const { return !Now(*this).isActive(); }

// Between the last two steps, so drawing runs up to one step behind but moves evenly. With x at 1
// before and 2 after the step, a fraction of 0.25 draws 1.25. A body outside the world is drawn
// where its object is.
Pose Body::DrawnPose() const {
    Now(*this);
    if (!solid->inWorld) return {Position(), Rotation()};
    const float t = Time::StepFraction();
    return {
        Lerp(solid->before.position, solid->pose.position, t), Nlerp(solid->before.rotation, solid->pose.rotation, t)};
}

// Joints

struct Joint::Link {
    ~Link() { Loosen(); }
    void Loosen();
    void Tighten();
    void Limit();

    Ref<Body> first, second;
    btTransform inFirst, inSecond;                 // from the bodies' objects
    float limits[3][2] = {{0, 0}, {0, 0}, {0, 0}}; // radians
    std::unique_ptr<btGeneric6DofSpring2Constraint> bullet;
};

// The world keeps a bare pointer to the constraint, so it is taken out before it is freed. Calling
// this twice does no harm.
void Joint::Link::Loosen() {
    if (!bullet) return;
    if (PhysicsWorld *world = PhysicsWorld::Existing()) world->bullet->removeConstraint(bullet.get());
    bullet.reset();
}

// Bullet counts the three shifts as 0 to 2 and the three turns as 3 to 5. While the joint is loose
// the limits just wait in the array, and Tighten applies them.
void Joint::Link::Limit() {
    if (!bullet) return;
    for (int axis = 0; axis < 3; axis++)
        bullet->setLimit(3 + axis, limits[axis][0], limits[axis][1]);
    first->solid->Wake();
    second->solid->Wake();
}

// May be called at any time: it does nothing when the joint is tight already or a body is not in
// the world.
void Joint::Link::Tighten() {
    if (bullet || !first || !second || !first->solid->inWorld || !second->solid->inWorld) return;
    // Frames are kept from the objects, but Bullet measures from the centre of mass: an anchor at
    // height 0.5 with the centre at 0.2 becomes 0.3. The centre is thereby built in, so after it
    // moves the joint must be loosened and tightened again.
    auto fromCentre = [](const Body &body, const btTransform &at) {
        return btTransform(btQuaternion::getIdentity(), -ToBullet(body.solid->centre)) * at;
    };
    bullet = std::make_unique<btGeneric6DofSpring2Constraint>(
        first->solid->bullet, second->solid->bullet, fromCentre(*first, inFirst), fromCentre(*second, inSecond));
    // Equal limits lock an axis: the anchors stay together and only turning is left.
    bullet->setLinearLowerLimit(btVector3(0, 0, 0));
    bullet->setLinearUpperLimit(btVector3(0, 0, 0));
    bullet->calculateTransforms();
    Limit();
    PhysicsWorld::Get().bullet->addConstraint(bullet.get(), true); // neighbours do not collide
}

// A constraint refers to both bodies, so it must go before one of them leaves the world. The
// joints stay listed, to be tightened again later.
void PhysicsWorld::LoosenJoints(const Body &body) {
    for (Joint *joint : joints)
        if (joint->link->first == &body || joint->link->second == &body) joint->link->Loosen();
    jointsStale = true;
}

void PhysicsWorld::TightenJoints() {
    jointsStale = false;
    for (Joint *joint : joints)
        joint->link->Tighten();
}

Joint::Joint() : link(std::make_shared<Link>()) {}

Joint::~Joint() {
    if (PhysicsWorld *world = PhysicsWorld::Existing()) std::erase(world->joints, this);
}

// Builds one frame at the anchor, x along the twist and y near the swing axis, and expresses it
// from both bodies. As they stand during this call is the zero from which the limits count, so
// pose them first.
void Joint::Connect(Body &to, Vec3 localAnchor, Vec3 twistAxis, Vec3 swingAxis) {
    Body *own = Object().GetAbove<Body>();
    if (!own) throw std::runtime_error("a joint needs a body on its object");
    // Otherwise Tighten would find the old constraint and leave it.
    link->Loosen();
    link->first = to;
    link->second = own;
    const Vec3 x = Length(twistAxis) > 0 ? Normalized(twistAxis) : Right;
    // A swing axis along the twist, or of length 0, spans no plane with it. Forward stands in, or
    // Right when the twist itself points nearly forward.
    const bool same = SquaredLength(glm::cross(x, swingAxis)) < 1e-4f;
    const Vec3 z = Normalized(glm::cross(x, !same                  ? swingAxis
                                            : std::abs(x.z) < 0.9f ? Forward
                                                                   : Right)),
               y = glm::cross(z, x);
    // The matrix is given by rows, so each axis fills a column.
    link->inSecond = btTransform(btMatrix3x3(x.x, y.x, z.x, x.y, y.y, z.y, x.z, y.z, z.z), ToBullet(localAnchor));
    auto poseOf = [](const Body &body) { return ToBullet(Pose{body.Position(), body.Rotation()}); };
    link->inFirst = poseOf(to).inverse() * poseOf(*own) * link->inSecond;
    PhysicsWorld::Get().jointsStale = true;
}

void Joint::SetLimits(float twistLow, float twistHigh, float swing1, float swing2) {
    // The library measures the first body against the second.
    const float degrees[3][2] = {{-twistHigh, -twistLow}, {-swing1, swing1}, {-swing2, swing2}};
    for (int axis = 0; axis < 3; axis++)
        for (int end = 0; end < 2; end++)
            link->limits[axis][end] = degrees[axis][end] * ToRadians;
    link->Limit();
}

void Joint::OnEnabled() {
    PhysicsWorld &world = PhysicsWorld::Get();
    world.joints.push_back(this);
    world.jointsStale = true;
}

// The link keeps bodies, frames and limits, so switching on again needs no new Connect.
void Joint::OnDisabled() {
    std::erase(PhysicsWorld::Get().joints, this);
    link->Loosen();
}

}
