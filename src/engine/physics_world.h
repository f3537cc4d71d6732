#pragma once

// The physics library's side of colliders and bodies. For the physics files only.

#include "engine/lifecycle.h"
#include "engine/mesh.h"
#include "engine/physics.h"

#include <BulletCollision/BroadphaseCollision/btDbvt.h>
#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <btBulletDynamicsCommon.h>

namespace engine {

inline btVector3 ToBullet(Vec3 v) { return {v.x, v.y, v.z}; }
inline btQuaternion ToBullet(Quat q) { return {q.x, q.y, q.z, q.w}; }
inline btTransform ToBullet(const Pose &pose) { return btTransform(ToBullet(pose.rotation), ToBullet(pose.position)); }
inline Vec3 ToVec(const btVector3 &v) { return {v.x(), v.y(), v.z()}; }
inline Quat ToQuat(const btQuaternion &q) { return {q.w(), q.x(), q.y(), q.z()}; }

/// A mesh as the physics library reads it, shared by all colliders that use it.
struct CookedMesh {
    explicit CookedMesh(std::shared_ptr<const Mesh> from);
    static std::shared_ptr<CookedMesh> Of(const std::shared_ptr<const Mesh> &mesh);    // made when it is unknown
    static std::shared_ptr<CookedMesh> Known(const std::shared_ptr<const Mesh> &mesh); // or none

    std::shared_ptr<const Mesh> mesh; // kept, so that its address stays its own
    std::vector<Vec3> vertices;
    std::vector<int> corners;
    std::unique_ptr<btTriangleIndexVertexArray> arrays;
    std::unique_ptr<btBvhTriangleMeshShape> form;
};

struct Collider::Shape {
    Shape(Collider &owner, std::uint32_t number) : owner(owner), number(number) {}

    Collider &owner;
    const std::uint32_t number;      // never given twice
    WalkerCapsule *walker = nullptr; // the same as the owner, if he is one
    std::shared_ptr<CookedMesh> cooked;
    std::unique_ptr<btCollisionShape> form;
    Vec3 scale = One;   // with which the form was made
    Vec3 centre = Zero; // in its object
    btTransform place;  // in the world
    btTransform inBody; // seen from the body's object
    btDbvtVolume bounds;
    int layer = 0;

    Body *body = nullptr;
    std::unique_ptr<btCollisionObject> standing; // a solid without a body
    btDbvt *tree = nullptr;
    btDbvtNode *leaf = nullptr;           // while it can be found
    std::vector<Shape *> *list = nullptr; // with the others of its tree and layer
    std::size_t placeInList = 0;
    std::unordered_set<std::uint32_t> ignored;

    std::uint32_t life = 0;  // counts how often it was switched on
    std::uint32_t moved = 0; // counts its poses
    bool on = false;         // switched on, as last taken over
    bool formStale = true, waiting = false;
    bool hearsTriggers = false, hearsContacts = false; // its object or its body's
    bool restless = false;                             // something has changed since touches were looked for

    bool IsMesh() const { return form && form->isConcave(); }
    const btConvexShape &Convex() const { return static_cast<const btConvexShape &>(*form); }
};

struct Surroundings;

/// The quick way for capsules on meshes; what it can't do goes the usual one.
std::unique_ptr<btCollisionAlgorithmCreateFunc> MakesCapsulesOnTriangles(btCollisionAlgorithmCreateFunc &usual);

struct Body::Solid {
    explicit Solid(Body &owner);
    ~Solid();

    Body &owner;
    const std::uint64_t number; // never given twice
    btRigidBody bullet;
    std::unique_ptr<btCompoundShape> compound;
    std::vector<Collider::Shape *> colliders; // of all kinds, while they are on
    std::vector<Collider::Shape *> children;  // the solid ones, in the compound's order
    std::vector<Wheel *> wheels;
    std::unique_ptr<Surroundings> surroundings; // of one with wheels
    LayerMask layers = 0, meets = 0;            // of the children together

    Pose pose;          // of the object, as last written or read
    Vec3 centre = Zero; // of mass, local
    bool ownCentre = false;
    bool frozen[3] = {false, false, false};
    std::optional<Vec3> moveTo;
    std::optional<Quat> turnTo;
    Vec3 velocityBefore = Zero; // the step
    btVector3 keptVelocity, keptTurning;
    bool keepsVelocity = false, keepsTurning = false;
    Pose before;         // one step ago
    Vec3 sureTo = Zero; // how far the way of its centre is known to be free
    int movedInStep = 0;

    bool inWorld = false, stale = true, waiting = false, rewrite = false;

    btTransform BulletPlace(const Pose &of) const {
        return ToBullet(of) * btTransform(btQuaternion::getIdentity(), ToBullet(centre));
    }
    Pose ObjectPose() const;
    void Wake() {
        if (!bullet.isActive()) bullet.forceActivationState(ACTIVE_TAG);
        bullet.setDeactivationTime(0);
    }
};

struct WalkerCapsule::Pushed {
    std::unique_ptr<btRigidBody> bullet;
    Vec3 velocity = Zero; // of the push
};

/// A triangle that a wheel may stand on.
struct RoadFace {
    Vec3 corner, side, otherSide, normal;
    Vec2 low, high; // seen from above
    Collider *collider;
    int triangle;
};

/// What stands around a body with wheels. Collected anew only when it leaves that room, or something in the world has
/// changed.
struct Surroundings {
    btDbvtVolume room = btDbvtVolume::FromMM({0, 0, 0}, {0, 0, 0});
    std::uint32_t changes = 0;
    LayerMask layers = 0;
    std::vector<RoadFace> faces;
    std::vector<Collider::Shape *> others; // boxes and the like
};

/// Two colliders that touch or may touch.
struct Meeting {
    Collider::Shape *a, *b;
    std::uint32_t lifeA, lifeB, movedA, movedB;
    bool inside = false;
    Contact contact; // of solids: what a is told

    Meeting(Collider::Shape &one, Collider::Shape &two);
    std::pair<std::uint32_t, std::uint32_t> Key() const { return {a->number, b->number}; }
    bool SameLives(const Meeting &other) const { return lifeA == other.lifeA && lifeB == other.lifeB; }
    bool SamePlaces(const Meeting &other) const { return movedA == other.movedA && movedB == other.movedB; }
};

/// What a query looks for.
struct Search {
    LayerMask layers = AllLayers;
    Triggers triggers = Triggers::Ignore;
    const Collider::Shape *mover = nullptr; // meets what the tables say, and not itself
    const Body *except = nullptr;
    const std::vector<Collider::Shape *> *among = nullptr; // collected before; none: everything there is

    bool Wants(const Collider::Shape &shape) const;
};

class PhysicsWorld {
public:
    static constexpr float Parking = 900; // beyond this x nothing touches anything
    static PhysicsWorld &Get();
    static PhysicsWorld *Existing();
    static void Close();
    PhysicsWorld();
    ~PhysicsWorld();

    void Step();

    // What was written since is taken over by the next query or step
    void Note(Collider::Shape &shape);
    void Note(Body::Solid &solid);
    void Catch() {
        if (!waitingShapes.empty() || !waitingSolids.empty()) TakeChanges();
    }
    void Forget(Collider &collider);
    void Forget(Body &body);
    void SetBody(Body &body, bool on);
    Body *BodyAbove(const SceneObject &object) const;
    void MakeForm(Collider::Shape &shape, bool moving);
    static btTransform PlaceOf(Collider::Shape &shape, Vec3 &scale);
    void WakeAround(const btDbvtVolume &bounds);

    // Who meets whom
    LayerMask meets[32];
    bool Meet(const Collider::Shape &a, const Collider::Shape &b) const {
        return (meets[a.layer] & Bit(b.layer)) && (a.ignored.empty() || !a.ignored.contains(b.number));
    }
    bool MayCollide(const btCollisionObject &a, const btCollisionObject &b) const;
    void MeetAnew(Collider::Shape &shape); // after a change of the above
    void Stir(Collider::Shape &shape) {    // it may touch others than before
        if (!std::exchange(shape.restless, true)) restless.push_back(&shape);
    }

    // Queries
    Hit Cast(const Search &search, Vec3 from, Vec3 direction, float length, const btConvexShape *form = nullptr,
        Quat rotation = NoRotation, std::vector<Hit> *all = nullptr);
    void Overlapping(const Search &search, const btConvexShape &form, const btTransform &place,
        const std::function<void(Collider::Shape &)> &found);
    static bool Overlap(const btConvexShape &form, const btTransform &place, const Collider::Shape &shape);
    static bool Overlap(const Collider::Shape &a, const Collider::Shape &b);

    template <class Visit>
    static void InBounds(const btDbvtNode *node, const btDbvtVolume &bounds, const Visit &visit) {
        if (!node || !Intersect(node->volume, bounds)) return;
        if (node->isleaf()) return visit(*static_cast<Collider::Shape *>(node->data));
        InBounds(node->childs[0], bounds, visit);
        InBounds(node->childs[1], bounds, visit);
    }

    Body *writing = nullptr; // whose pose is being written to its object
    std::vector<Body::Solid *> rewriting;
    std::vector<WalkerCapsule *> walkers;
    std::vector<Joint *> joints;
    bool jointsStale = false;
    void LoosenJoints(const Body &body); // until the next step
    const std::unordered_map<const SceneObject *, Body *> &Bodies() const { return bodies; }
    std::vector<Wheel *> wheels;
    bool wheelsStale = false;
    btDbvt standing, moving, triggers; // every collider that can be found lies in one of them
    std::uint32_t standingChanges = 1; // counts whatever comes, goes or moves among those that stand
    struct Rolling;                    // a wheel during a step

private:
    void TakeChanges();
    void Take(Body::Solid &solid);
    void Take(Collider::Shape &shape);
    void TakeOff(Collider::Shape &shape);
    void Stand(Collider::Shape &shape);
    void SetLeaf(Collider::Shape &shape);
    void List(Collider::Shape &shape);
    void Unlist(Collider::Shape &shape);
    template <class Visit> void InTree(btDbvt &tree, const Collider::Shape &around, const Visit &visit);
    void SetBodyOf(Collider::Shape &shape, Body *body);
    void Rebuild(Body::Solid &solid);

    void Prepare(Body::Solid &solid);
    void KeepOut(Body::Solid &solid);
    void StopAtWall(Body::Solid &solid);
    void WriteBack(Body::Solid &solid);
    void WritePose(Body::Solid &solid);
    void TightenJoints();
    void RollWheels(Body::Solid &solid);
    void LookBelow(Body::Solid &solid, LayerMask layers, const btVector3 &low, const btVector3 &high);
    Hit WheelRay(const Body::Solid &solid, const Wheel &wheel, Vec3 down);
    void SetWalker(WalkerCapsule &walker, bool on);
    void PrepareWalker(WalkerCapsule &walker);
    void PushWalker(WalkerCapsule &walker);

    void FindContacts();
    void FindTouches();
    void Compare(std::vector<Meeting> &last, bool contact);
    void TellNews();

    btDefaultCollisionConfiguration configuration;
    std::unique_ptr<btCollisionDispatcher> dispatcher;
    std::unique_ptr<btCollisionAlgorithmCreateFunc> capsulesOnTriangles;
    std::unique_ptr<btOverlapFilterCallback> filter;
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;

public:
    std::unique_ptr<btDiscreteDynamicsWorld> bullet;

private:
    /// Something to tell after a step.
    struct News {
        std::uint32_t hook;
        Ref<Collider> a, b;
        Contact contact;
    };
    void Tell(const News &news);

    std::array<std::array<std::vector<Collider::Shape *>, 32>, 3> lists; // what each tree holds, by layer
    std::array<LayerMask, 3> listed{};                                   // layers of which it has ever held anything
    std::vector<Collider::Shape *> waitingShapes, restless;
    std::vector<Body::Solid *> waitingSolids, solids;
    int contactListeners = 0;
    std::vector<std::unique_ptr<btCollisionShape>>
        retired; // forms that the library may still look at until all is rebuilt
    std::unordered_map<const SceneObject *, Body *> bodies;
    std::vector<Meeting> contacts, touches, found;
    std::vector<News> news;
    friend class Physics;
};

}
