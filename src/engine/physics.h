#pragma once

#include "engine/object.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

namespace engine {

class Body;
class Mesh;

using LayerMask = std::uint32_t; // one bit for each of the 32 layers
constexpr LayerMask AllLayers = 0xffffffff;
constexpr LayerMask Bit(int layer) { return 1u << layer; }
template <class... Numbers> constexpr LayerMask Bits(Numbers... layers) { return (Bit(layers) | ...); }
constexpr LayerMask SeenLayers =
    AllLayers & ~Bit(2); // what lies on layer 2 is found by rays and sweeps only when asked for

/// How a collider grips and bounces. Shared, compared by identity.
struct Surface {
    float friction = 0.6f;
    float bounce = 0;
};

/// A solid or, as a trigger, a volume that reports what lies in it. Its own layer is its object's.
/// Colliders on an object with a `Body`, or below one, belong to that body; the others stand still.
class Collider : public Component {
public:
    Collider();
    ~Collider() override;

    bool IsTrigger() const { return trigger; }
    void SetTrigger(bool on);
    bool IsTarget() const { return target; } // a trigger that queries hit all the same
    void SetTarget(bool on);
    const std::shared_ptr<Surface> &GetSurface() const { return surface; }
    void SetSurface(std::shared_ptr<Surface> to);

    Box Bounds() const; // in the world; right also while off
    Vec3 ClosestPoint(Vec3 point) const;
    bool Contains(Vec3 point) const;
    Body *GetBody() const;
    SceneObject &Owner() const; // the object of its body, or else its own

protected:
    void Rebuild(); // after a change of form

private:
    friend class PhysicsWorld;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;
    void OnPlaceChanged() override;

    bool trigger = false, target = false;
    std::shared_ptr<Surface> surface;

public:
    struct Shape;
    std::unique_ptr<Shape> shape; // the physics library's side
};

class BoxCollider : public Collider {
public:
    Vec3 Centre() const { return centre; }
    Vec3 Size() const { return size; }
    void SetCentre(Vec3 to) {
        centre = to;
        Rebuild();
    }
    void SetSize(Vec3 to) {
        size = to;
        Rebuild();
    }
    void Set(Vec3 newCentre, Vec3 newSize) {
        centre = newCentre;
        size = newSize;
        Rebuild();
    }

private:
    Vec3 centre = Zero, size = One;
};

class SphereCollider : public Collider {
public:
    Vec3 Centre() const { return centre; }
    float Radius() const { return radius; }
    void SetCentre(Vec3 to) {
        centre = to;
        Rebuild();
    }
    void SetRadius(float to) {
        radius = to;
        Rebuild();
    }

private:
    Vec3 centre = Zero;
    float radius = 0.5f;
};

class CapsuleCollider : public Collider {
public:
    Vec3 Centre() const { return centre; }
    float Radius() const { return radius; }
    float Height() const { return height; } // from end to end
    int Axis() const { return axis; }       // 0 x, 1 y, 2 z
    void SetCentre(Vec3 to) {
        centre = to;
        Rebuild();
    }
    void SetRadius(float to) {
        radius = to;
        Rebuild();
    }
    void SetHeight(float to) {
        height = to;
        Rebuild();
    }
    void SetAxis(int to) {
        axis = to;
        Rebuild();
    }

private:
    Vec3 centre = Zero;
    float radius = 0.5f, height = 2;
    int axis = 1;
};

class MeshCollider : public Collider {
public:
    void SetMesh(std::shared_ptr<const Mesh> to, bool convexHull = false);
    const std::shared_ptr<const Mesh> &GetMesh() const { return mesh; }
    bool IsConvex() const { return convex; }

    /// Works out what a collider needs of a large mesh, on any thread. Keep the answer until the colliders have it.
    static std::shared_ptr<const void> Prepare(const std::shared_ptr<const Mesh> &mesh);

private:
    std::shared_ptr<const Mesh> mesh;
    bool convex = false;
};

/// What one side is told of a contact.
struct Contact {
    Collider *other = nullptr;
    Collider *own = nullptr;
    Vec3 point = Zero;            // the first one
    Vec3 normal = Up;             // towards the one who is told
    Vec3 relativeVelocity = Zero; // at impact, the other's minus its own
    SceneObject &Other() const { return other->Owner(); }
};

/// Moves under forces. Whatever is written to it wakes it.
class Body : public Component {
public:
    Body();
    ~Body() override;

    Vec3 Velocity() const;
    void SetVelocity(Vec3 to);
    Vec3 AngularVelocity() const; // degrees a second about each axis
    void SetAngularVelocity(Vec3 to);
    Vec3 VelocityAt(Vec3 worldPoint) const;

    float Mass() const { return mass; }
    void SetMass(float kilograms);
    float Drag() const { return drag; } // damping per second
    void SetDrag(float to);
    float AngularDrag() const { return angularDrag; }
    void SetAngularDrag(float to);
    Vec3 CentreOfMass() const; // local
    void SetCentreOfMass(Vec3 local);
    bool IsKinematic() const { return kinematic; }
    void SetKinematic(bool on);
    bool UsesGravity() const { return gravity; }
    void SetGravity(bool on);
    bool DetectsCollisions() const { return collisions; }
    void SetDetectCollisions(bool on);
    void FreezeRotation(bool x, bool y, bool z); // about the body's own axes

    void AddForce(Vec3 force); // over the next step
    void AddImpulse(Vec3 impulse);
    void AddImpulseAt(Vec3 impulse, Vec3 worldPoint);
    void AddVelocity(Vec3 change); // whatever the mass
    void AddVelocityAt(Vec3 change, Vec3 worldPoint);
    void AddTorque(Vec3 torque);
    void AddExplosion(float force, Vec3 centre, float radius, float upwards = 0); // impulse that fades with distance

    void MoveTo(Vec3 position); // arrives within the step unless something blocks it
    void TurnTo(Quat rotation);
    void WakeUp();
    void Sleep();
    bool IsAsleep() const;

    bool smooth = false;    // drawn between its last two poses
    Pose DrawnPose() const; // of its object, in the world

    struct Solid;
    std::unique_ptr<Solid> solid; // the physics library's side

private:
    friend class PhysicsWorld;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnPlaceChanged() override;

    float mass = 1, drag = 0, angularDrag = 0.05f;
    bool kinematic = false, gravity = true, collisions = true;
};

/// Holds two bodies together, as a ragdoll's bones. Belongs to the object of the second body.
class Joint : public Component {
public:
    Joint();
    ~Joint() override;
    void Connect(Body &to, Vec3 localAnchor, Vec3 twistAxis = Right, Vec3 swingAxis = Up); // in their present poses
    void SetLimits(float twistLow, float twistHigh, float swing1,
        float swing2); // degrees; positive as `AngleAxis` turns the second body; swings to both sides

    struct Link;
    std::shared_ptr<Link> link; // the physics library's side

private:
    void OnEnabled() override;
    void OnDisabled() override;
};

struct CapsuleTouch {
    Collider *other = nullptr;
    Vec3 point = Zero, normal = Up;
    Vec3 motion = Zero; // the capsule's direction of movement
    SceneObject &Other() const { return other->Owner(); }
};

/// A walker's upright capsule: moves by displacements, slides, climbs steps, gives way to bodies that push it. Has no
/// gravity of its own.
class WalkerCapsule : public Collider {
public:
    WalkerCapsule();
    ~WalkerCapsule() override;
    bool Move(Vec3 displacement); // true when the ground was touched; "capsule touch" hooks run inside the call
    bool IsGrounded() const { return grounded; } // after the last move
    Vec3 Velocity() const { return velocity; }   // of the last move

    float Height() const { return height; }
    float Radius() const { return radius; }
    Vec3 Centre() const { return centre; }
    float Skin() const { return skin; }
    void SetHeight(float to);
    void SetRadius(float to);
    void SetCentre(Vec3 to);
    void SetSkin(float to) { skin = to; } // gap that is kept to everything
    /// Off: bodies and triggers do not notice it, but it still stands on the ground and stops at walls.
    void SetDetectCollisions(bool on);
    bool DetectsCollisions() const { return detected; }

    float slopeLimit = 45; // degrees
    float stepHeight = 0.3f;
    bool givesWay = true; // to bodies that push it

    struct Pushed;
    std::unique_ptr<Pushed> pushed; // what bodies bump into

private:
    friend class PhysicsWorld;
    float height = 2, radius = 0.5f, skin = 0.02f;
    Vec3 centre = Zero, velocity = Zero;
    bool grounded = false, detected = true;
};

/// A tyre's grip: rises to the extremum, falls to the asymptote. Slip on one axis, force as a share of the load on the
/// other.
struct FrictionCurve {
    float extremumSlip = 0.4f, extremumValue = 1, asymptoteSlip = 0.8f, asymptoteValue = 0.5f, stiffness = 1;
    bool operator==(const FrictionCurve &) const = default;
};

/// A wheel of the body above it. Its object's place is the top of the suspension.
class Wheel : public Component {
public:
    // Written; values persist until rewritten
    float motorTorque = 0, brakeTorque = 0; // newton metres; brakes up to the largest float
    float steerAngle = 0;                   // degrees
    FrictionCurve forwardFriction, sidewaysFriction;
    float radius = 0.35f, mass = 20;
    float suspensionDistance = 0.2f, spring = 35000, damper = 4500;
    float targetPosition = 0.5f; // where the body's weight rests: 0 stretched, 1 pressed

    // Read
    float TurnsPerMinute() const { return turnsPerMinute; }
    Pose WorldPose() const; // where the wheel is drawn
    bool IsGrounded() const { return ground.collider != nullptr; }
    struct Ground {
        Collider *collider = nullptr;
        Vec3 point = Zero, normal = Zero;
        float forwardSlip = 0;  // -1 to 1: rim speed minus road speed, divided by the greater
        float sidewaysSlip = 0; // -1 to 1: sideways speed divided by forward speed
        float force = 0;        // newtons on the spring
    };
    const Ground &GetGround() const { return ground; }
    Body *GetBody() const;

private:
    friend class PhysicsWorld;
    void OnEnabled() override;
    void OnDisabled() override;

    float turnsPerMinute = 0, turned = 0, compression = 0;
    float lastMotor = 0, lastBrake = 0, lastSteer = 0; // a sleeping body wakes when they are rewritten
    bool sliding = false;
    Ground ground;
};

enum class Triggers { Ignore, Hit }; // triggers marked as targets are always hit

struct Hit {
    Collider *collider = nullptr; // none: nothing was hit
    Vec3 point = Zero, normal = Up;
    float distance = 0;
    int triangle = -1; // of a mesh
    explicit operator bool() const { return collider != nullptr; }
    SceneObject &Object() const { return collider->Owner(); } // of its body, or else its own
};

/// Queries see what was moved or switched just before. They do not report what they start inside, nor back faces.
class Physics {
public:
    static constexpr float Gravity = 9.81f;

    static Hit Ray(
        Vec3 from, Vec3 direction, float length, LayerMask layers = SeenLayers, Triggers triggers = Triggers::Ignore);
    static std::vector<Hit> RayAll(Vec3 from, Vec3 direction, float length, LayerMask layers = SeenLayers,
        Triggers triggers = Triggers::Ignore); // nearest first
    static Hit Line(Vec3 from, Vec3 to, LayerMask layers = SeenLayers, Triggers triggers = Triggers::Ignore);
    static Hit SweepSphere(Vec3 from, float radius, Vec3 direction, float length, LayerMask layers = SeenLayers,
        Triggers triggers = Triggers::Ignore);
    static Hit SweepBox(Vec3 from, Vec3 halfSize, Quat rotation, Vec3 direction, float length,
        LayerMask layers = SeenLayers, Triggers triggers = Triggers::Ignore);
    static Hit SweepCapsule(Vec3 end1, Vec3 end2, float radius, Vec3 direction, float length,
        LayerMask layers = SeenLayers, Triggers triggers = Triggers::Ignore);
    static std::vector<Collider *> InSphere(
        Vec3 centre, float radius, LayerMask layers = AllLayers, Triggers triggers = Triggers::Ignore);
    static std::vector<Collider *> InBox(Vec3 centre, Vec3 halfSize, Quat rotation = NoRotation,
        LayerMask layers = AllLayers, Triggers triggers = Triggers::Ignore);
    static std::vector<Collider *> InCapsule(
        Vec3 end1, Vec3 end2, float radius, LayerMask layers = AllLayers, Triggers triggers = Triggers::Ignore);

    static void SetLayersMeet(int a, int b, bool meet); // solid or trigger; may change while playing
    static bool LayersMeet(int a, int b);
    static void IgnorePair(Collider &a, Collider &b, bool ignore); // survives switching off and reuse
    static int AwakeBodies();
};

}
