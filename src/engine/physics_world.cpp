/*
 * Keeps the one Bullet world in step with the scene and tells the scene what has met. Changed
 * colliders and bodies wait in lists until `TakeChanges` carries them over: bodies, then
 * colliders, then the forms of bodies whose colliders changed. `Step` sets velocities, simulates
 * once, writes poses back to the objects, and compares contacts and touches with those of the step
 * before; hooks run last. Triggers are not given to Bullet: touches come from three trees of
 * bounds, for what stands, what moves and what triggers, which the queries use too.
 */
#include "engine/physics_world.h"

#include "engine/app.h"
#include "engine/time.h"

#include <bit>

#include <BulletCollision/CollisionDispatch/btCollisionDispatcher.h>
#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
#include <BulletCollision/CollisionDispatch/btCompoundCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btManifoldResult.h>

namespace engine {

// `KeepOut` divides by it to get the thickness back: 0.2 metres thick gives a radius of 0.06, and
// 0.06 / 0.3 is 0.2 again.
static constexpr float SweptShare = 0.3f; // of a body's thickness: the sphere that goes ahead of it

/// What a collision object's user index says.
enum Kind { Standing, Moving, Walking };

// The one world

static std::unique_ptr<PhysicsWorld> theWorld;

// Null while there is no world; unlike `Get` it does not make one.
PhysicsWorld *PhysicsWorld::Existing() { return theWorld.get(); }

PhysicsWorld &PhysicsWorld::Get() {
    if (!theWorld) theWorld = std::make_unique<PhysicsWorld>();
    return *theWorld;
}

// The next `Get` after this makes a new, empty world.
void PhysicsWorld::Close() { theWorld.reset(); }
void phase::SimulatePhysics() { PhysicsWorld::Get().Step(); }
void phase::ClosePhysics() { PhysicsWorld::Close(); }

/// While fast bodies are swept ahead, only what stands may stop them: the limbs of somebody who is thrown would hold up
/// each other, and his head stay behind.
static bool sweeping = false;

struct SweptWorld : btDiscreteDynamicsWorld {
    using btDiscreteDynamicsWorld::btDiscreteDynamicsWorld;
    // Bullet sweeps its fast bodies inside this call. The flag is up for just that long, and
    // `Dispatcher` reads it.
    void integrateTransforms(btScalar seconds) override {
        sweeping = true;
        btDiscreteDynamicsWorld::integrateTransforms(seconds);
        sweeping = false;
    }
};

struct Dispatcher : btCollisionDispatcher {
    using btCollisionDispatcher::btCollisionDispatcher;
    bool needsCollision(const btCollisionObject *a, const btCollisionObject *b) override {
        if (sweeping && !a->isStaticOrKinematicObject() && !b->isStaticOrKinematicObject()) return false;
        // The pair filter is asked when two boxes come together, this one when their contacts are
        // worked out, so a pair that was let in earlier is still checked.
        return btCollisionDispatcher::needsCollision(a, b) && PhysicsWorld::Get().MayCollide(*a, *b);
    }
};

struct PairFilter : btOverlapFilterCallback {
    bool needBroadphaseCollision(btBroadphaseProxy *a, btBroadphaseProxy *b) const override {
        return PhysicsWorld::Get().MayCollide(
            *static_cast<btCollisionObject *>(a->m_clientObject), *static_cast<btCollisionObject *>(b->m_clientObject));
    }
};

// For a body of several colliders `MayCollide` knows just the sum of their layers, so each pair of
// parts is checked here. A part without a collider behind it is let through.
static bool ChildrenMeet(const btCollisionShape *a, const btCollisionShape *b) {
    const auto *one = static_cast<Collider::Shape *>(a->getUserPointer());
    const auto *two = static_cast<Collider::Shape *>(b->getUserPointer());
    return !one || !two || PhysicsWorld::Get().Meet(*one, *two);
}

/// Each pair of colliders has its own grip and bounce. What slips along one side slips along both.
static bool MixSurfaces(
    btManifoldPoint &point, const btCollisionObjectWrapper *a, int, int, const btCollisionObjectWrapper *b, int, int) {
    static const Surface plain;
    // Climbs from the smallest part, such as one triangle of a mesh, to the first that carries a
    // collider. A collider without a surface counts as plain.
    auto surfaceOf = [](const btCollisionObjectWrapper *part) -> const Surface & {
        for (; part; part = part->m_parent) {
            const auto *shape = static_cast<Collider::Shape *>(part->getCollisionShape()->getUserPointer());
            if (shape) return shape->owner.GetSurface() ? *shape->owner.GetSurface() : plain;
        }
        return plain;
    };
    const Surface &one = surfaceOf(a), &two = surfaceOf(b);
    // Friction 0.6 on 0.1 gives 0.1; bounce 0 on 0.5 gives 0.25.
    point.m_combinedFriction = std::min(one.friction, two.friction);
    point.m_combinedRestitution = (one.bounce + two.bounce) / 2;
    return true;
}

PhysicsWorld::PhysicsWorld() {
    std::fill(std::begin(meets), std::end(meets), AllLayers);
    dispatcher = std::make_unique<Dispatcher>(&configuration);
    // The dispatcher keeps a bare pointer to this, and the pair cache one to the filter, so both
    // are held as members.
    capsulesOnTriangles = MakesCapsulesOnTriangles(
        *configuration.getCollisionAlgorithmCreateFunc(CAPSULE_SHAPE_PROXYTYPE, TRIANGLE_SHAPE_PROXYTYPE));
    dispatcher->registerCollisionCreateFunc(
        CAPSULE_SHAPE_PROXYTYPE, TRIANGLE_SHAPE_PROXYTYPE, capsulesOnTriangles.get());
    filter = std::make_unique<PairFilter>();
    broadphase.getOverlappingPairCache()->setOverlapFilterCallback(filter.get());
    bullet = std::make_unique<SweptWorld>(dispatcher.get(), &broadphase, &solver, &configuration);
    // Boxes of sleeping objects are no longer refreshed at each step, so whoever moves a standing
    // object by hand must call `updateSingleAabb`.
    bullet->setForceUpdateAllAabbs(false);
    constexpr float still = 1e-4f; // metres a second: once nothing changes by more, a group of bodies is solved
    // Bullet compares squares, so the limit is squared too: 1e-8.
    bullet->getSolverInfo().m_leastSquaresResidualThreshold = still * still;
    bullet->getSolverInfo().m_minimumSolverBatchSize = 1;
    // These are globals of the library and hold for each Bullet world in the process.
    gCompoundChildShapePairCallback = gCompoundCompoundChildShapePairCallback = ChildrenMeet;
    gContactAddedCallback = MixSurfaces;
}

PhysicsWorld::~PhysicsWorld() {
    // Marked as out, so that a body which is forgotten later does not ask to be removed a second
    // time.
    for (Body::Solid *solid : solids) {
        if (solid->inWorld) bullet->removeRigidBody(&solid->bullet);
        solid->inWorld = false;
    }
    for (int i = bullet->getNumCollisionObjects() - 1; i >= 0; i--)
        bullet->removeCollisionObject(bullet->getCollisionObjectArray()[i]);
}

// Who meets whom

static bool IsParked(const btTransform &place) { return place.getOrigin().x() > PhysicsWorld::Parking; }

// Answers for whole objects. Masks are a coarse test; where both sides consist of a single
// collider, `Meet` gives the exact answer at once.
bool PhysicsWorld::MayCollide(const btCollisionObject &a, const btCollisionObject &b) const {
    if (a.isStaticOrKinematicObject() && b.isStaticOrKinematicObject()) return false;
    if (IsParked(a.getWorldTransform()) || IsParked(b.getWorldTransform())) return false;
    struct Side {
        LayerMask layers, meets;
        const Collider::Shape *only;
    };
    auto sideOf = [this](const btCollisionObject &object) -> Side {
        // The user index tells what the user pointer is: a body's solid for Moving, otherwise a
        // collider's shape.
        if (object.getUserIndex() != Moving) {
            const auto *shape = static_cast<Collider::Shape *>(object.getUserPointer());
            return {Bit(shape->layer), meets[shape->layer], shape};
        }
        const auto *solid = static_cast<Body::Solid *>(object.getUserPointer());
        // Empty masks meet nobody, whichever side this body is on.
        if (!solid->owner.DetectsCollisions()) return {0, 0, nullptr};
        return {solid->layers, solid->meets, solid->children.size() == 1 ? solid->children[0] : nullptr};
    };
    if (a.getUserIndex() != Moving && b.getUserIndex() != Moving) return false; // walkers look after walls themselves
    const Side one = sideOf(a), two = sideOf(b);
    // One direction is enough because `SetLayersMeet` writes both.
    if (!(one.meets & two.layers)) return false;
    return !one.only || !two.only || Meet(*one.only, *two.only);
}

// Pairs that Bullet has cached are not filtered anew by themselves. Refreshing the proxy drops
// them, so that they are formed again under the present rules.
void PhysicsWorld::MeetAnew(Collider::Shape &shape) {
    Stir(shape);
    if (shape.standing) bullet->refreshBroadphaseProxy(shape.standing.get());
    if (shape.body && shape.body->solid->inWorld) {
        shape.body->solid->Wake();
        bullet->refreshBroadphaseProxy(&shape.body->solid->bullet);
    }
}

// The nearest body wins, the object's own before its parent's. Null means that the collider stands
// still.
Body *PhysicsWorld::BodyAbove(const SceneObject &object) const {
    for (const SceneObject *above = &object; above; above = above->Parent()) {
        auto found = bodies.find(above);
        if (found != bodies.end()) return found->second;
    }
    return nullptr;
}

// Taking over what was written

void PhysicsWorld::Note(Collider::Shape &shape) {
    // The flag keeps each shape in the list once, however often it changes.
    if (std::exchange(shape.waiting, true)) return;
    waitingShapes.push_back(&shape);
}

void PhysicsWorld::Note(Body::Solid &solid) {
    if (std::exchange(solid.waiting, true)) return;
    waitingSolids.push_back(&solid);
}

/// By age: who is told first of a change depends on who has looked at places before, a picture for example.
template <class One> static std::vector<One *> TakeOldestFirst(std::vector<One *> &waiting) {
    // The list is emptied before work begins, so what is noted during the work goes into a fresh
    // one. The waiting flags are left to the caller.
    std::vector<One *> taken = std::exchange(waiting, {});
    std::sort(taken.begin(), taken.end(), [](const One *a, const One *b) { return a->number < b->number; });
    return taken;
}

void PhysicsWorld::TakeChanges() {
    // Bodies first: colliders are placed relative to them.
    std::vector<Body::Solid *> changed = TakeOldestFirst(waitingSolids);
    // These keep their waiting flag until the last loop. A collider that notes one of them again
    // therefore adds nothing, and the second batch holds just bodies that were not in the first.
    for (Body::Solid *solid : changed)
        Take(*solid);
    for (Collider::Shape *shape : TakeOldestFirst(waitingShapes))
        Take(*shape);
    for (Body::Solid *solid : TakeOldestFirst(waitingSolids))
        changed.push_back(solid); // whose colliders have changed
    for (Body::Solid *solid : changed) {
        solid->waiting = false;
        if (solid->stale) Rebuild(*solid);
    }
    // Old forms are held until here because Bullet objects and compounds point to them until
    // `Stand` or `Rebuild` has given them new ones.
    retired.clear();
}

void PhysicsWorld::SetBody(Body &body, bool on) {
    if (on)
        bodies[&body.Object()] = &body;
    else
        bodies.erase(&body.Object());
    body.solid->stale = wheelsStale = true;
    Note(*body.solid);
    // What lies below belongs to it now, or no longer.
    for (Collider *collider : body.Object().AllBelow<Collider>())
        Note(*collider->shape);
}

// Leaves no list that points to the body. Its colliders are noted and look for another body above
// them at the next `TakeChanges`; by then it is gone from `bodies`.
void PhysicsWorld::Forget(Body &body) {
    Body::Solid &solid = *body.solid;
    for (Collider::Shape *shape : std::exchange(solid.colliders, {})) {
        shape->body = nullptr;
        Note(*shape);
    }
    // Joints go first, as they refer to the rigid body that is removed next.
    LoosenJoints(body);
    if (solid.inWorld) {
        bullet->removeRigidBody(&solid.bullet);
        solid.inWorld = false;
    }
    std::erase(solids, &solid);
    if (std::exchange(solid.waiting, false)) std::erase(waitingSolids, &solid);
    std::erase(rewriting, &solid);
    std::erase_if(bodies, [&](const auto &entry) { return entry.second == &body; });
}

void PhysicsWorld::Take(Body::Solid &solid) {
    Body &body = solid.owner;
    if (!body.IsActiveAndEnabled()) return;
    const Pose now{body.Position(), body.Rotation()};
    // A pose that the simulation itself wrote is the same as `solid.pose` and must not wake the
    // body. Exact comparison is right here, as it is a copy.
    if (solid.inWorld && now.position == solid.pose.position && now.rotation == solid.pose.rotation) return;
    // Measured before the pose is overwritten. More than a metre counts as a jump.
    const bool far = SquaredDistance(now.position, solid.pose.position) > 1;
    solid.pose = solid.before = now;
    const btTransform place = solid.BulletPlace(now);
    // Otherwise `KeepOut` would take the jump for a movement through whatever lies between.
    solid.sureTo = ToVec(place.getOrigin());
    solid.bullet.setWorldTransform(place);
    // Bullet derives a kinematic body's velocity from the difference between these two places;
    // setting both keeps a jump from turning into speed.
    solid.bullet.setInterpolationWorldTransform(place);
    solid.bullet.updateInertiaTensor();
    solid.Wake();
    // Not yet in the world: `Rebuild` will add it at this place.
    if (!solid.inWorld) return;
    if (far)
        bullet->refreshBroadphaseProxy(&solid.bullet); // the contacts of the old place are gone
    else
        bullet->updateSingleAabb(&solid.bullet);
}

// Tells movement from rounding: 0.1 millimetres, or about 0.006 degrees. A turn by 0.01 degrees
// shifts the axes by 0.00017 and counts.
static bool Differ(const btTransform &a, const btTransform &b) {
    constexpr float noise = 1e-4f;
    if ((a.getOrigin() - b.getOrigin()).length2() > noise * noise) return true;
    for (int i = 0; i < 3; i++) {
        if ((a.getBasis()[i] - b.getBasis()[i]).length2() > noise * noise) return true;
    }
    return false;
}

void PhysicsWorld::Take(Collider::Shape &shape) {
    // Cleared first, so that a change that comes during the work is noted again.
    shape.waiting = false;
    Collider &owner = shape.owner;
    WalkerCapsule *walker = shape.walker;
    if (!owner.IsActiveAndEnabled() || (walker && !walker->DetectsCollisions())) return TakeOff(shape);

    Vec3 scale;
    const btTransform place = PlaceOf(shape, scale);
    Body *body = BodyAbove(owner.Object());
    const int layer = owner.Object().Layer();
    bool changed = !shape.on || layer != shape.layer;
    shape.layer = layer;
    if (body != shape.body) {
        SetBodyOf(shape, body);
        changed = true;
    }
    // The limit grows with the scale, as rounding does: at scale 1 on each axis it is about
    // 0.00017, at scale 10 about 0.0017.
    const Vec3 growth = glm::abs(scale - shape.scale);
    if (shape.formStale || !shape.form ||
        std::max({growth.x, growth.y, growth.z}) > 1e-4f * std::max(Length(scale), 1.0f)) {
        shape.scale = scale;
        // Whatever still points to the old form goes on working until `TakeChanges` has finished.
        if (shape.form) retired.push_back(std::move(shape.form));
        MakeForm(shape, body && !body->IsKinematic());
        changed = true;
    }
    if (!shape.form) return TakeOff(shape);
    shape.on = true;
    shape.place = place;

    const bool solid = !owner.IsTrigger() && !walker;
    if (body) {
        // The bodies were taken first, so this pose is current. When body and collider move
        // together their relation stays the same and nothing is rebuilt.
        const btTransform inBody = ToBullet(body->solid->pose).inverse() * place;
        if (changed || Differ(inBody, shape.inBody)) {
            shape.inBody = inBody;
            body->solid->stale = true;
            Note(*body->solid);
        }
    }
    if (solid && !body && !IsParked(place)) {
        if (changed || !shape.standing)
            Stand(shape);
        else if (Differ(place, shape.standing->getWorldTransform())) {
            // `bounds` still describes the old place, since `SetLeaf` comes later. What rested
            // there has to wake and fall.
            WakeAround(shape.bounds);
            shape.standing->setWorldTransform(place);
            bullet->updateSingleAabb(shape.standing.get());
        }
    } else if (shape.standing) {
        // It no longer stands by itself: it became a trigger, joined a body or was parked.
        WakeAround(shape.bounds);
        bullet->removeCollisionObject(shape.standing.get());
        shape.standing.reset();
    }
    // The second half is true when state and wish disagree: parked but still with its Bullet
    // object, or not parked and without one.
    if (walker && (changed || IsParked(place) == (walker->pushed->bullet != nullptr)))
        SetWalker(*walker, !IsParked(place));
    SetLeaf(shape);

    // Hooks count on the collider's object and on its body's, the same two that `Tell` addresses.
    auto hears = [&](std::uint32_t hooks) {
        return Lifecycle::Listens(owner.Object(), hooks) || (body && Lifecycle::Listens(body->Object(), hooks));
    };
    const bool hearsContacts = hears(hook::ContactBegin | hook::ContactEnd);
    // Adds 1, 0 or -1. While the sum is 0 and no contact is remembered, `FindContacts` has nothing
    // to do.
    contactListeners += hearsContacts - shape.hearsContacts;
    shape.hearsContacts = hearsContacts;
    shape.hearsTriggers = hears(hook::TriggerEnter | hook::TriggerStay | hook::TriggerLeave);
}

// An object that stands already is kept and given the new form. Its proxy is refreshed because
// cached contacts belong to the old one.
void PhysicsWorld::Stand(Collider::Shape &shape) {
    if (shape.standing) {
        shape.standing->setCollisionShape(shape.form.get());
        shape.standing->setWorldTransform(shape.place);
        WakeAround(shape.bounds);
        bullet->refreshBroadphaseProxy(shape.standing.get());
        return;
    }
    shape.standing = std::make_unique<btCollisionObject>();
    btCollisionObject &object = *shape.standing;
    object.setCollisionShape(shape.form.get());
    object.setWorldTransform(shape.place);
    object.setCollisionFlags(btCollisionObject::CF_STATIC_OBJECT | btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK);
    // Asleep, it is passed over when Bullet refreshes the boxes of active objects.
    object.forceActivationState(ISLAND_SLEEPING);
    // Pointer and index must be set before the object is added, as `MayCollide` reads them for
    // each pair it forms.
    object.setUserPointer(&shape);
    object.setUserIndex(Standing);
    bullet->addCollisionObject(&object);
}

// Leaves Bullet, the trees and the body. Each part checks whether there is something to undo, so
// it also serves colliders that were off already.
void PhysicsWorld::TakeOff(Collider::Shape &shape) {
    shape.on = false;
    if (shape.standing) {
        WakeAround(shape.bounds);
        bullet->removeCollisionObject(shape.standing.get());
        shape.standing.reset();
    }
    if (shape.body) SetBodyOf(shape, nullptr);
    Unlist(shape);
    if (std::exchange(shape.hearsContacts, false)) contactListeners--;
    if (shape.walker) SetWalker(*shape.walker, false);
}

void PhysicsWorld::Forget(Collider &collider) {
    Collider::Shape &shape = *collider.shape;
    if (std::exchange(shape.waiting, false)) std::erase(waitingShapes, &shape);
    for (Wheel *wheel : wheels)
        if (wheel->ground.collider == &collider) wheel->ground = {};
    // The last news is collected while the meetings still exist and told after they are erased and
    // the collider is taken off, so that hooks find the world in its new state.
    auto concerns = [&](const Meeting &one) { return one.a == &shape || one.b == &shape; };
    // Whoever it was with is told while it can still be looked at.
    std::vector<News> last;
    for (auto *list : {&contacts, &touches}) {
        for (const Meeting &one : *list) {
            if (!concerns(one) || !one.inside) continue;
            const Collider::Shape &other = one.a == &shape ? *one.b : *one.a;
            // A contact that ends is told whatever the two are. A touch is told when the other
            // side is a trigger that is on; what the departing trigger itself held ends silently.
            if (list == &contacts)
                last.push_back({hook::ContactEnd, one.a->owner, one.b->owner, {}});
            else if (other.owner.IsTrigger() && other.on)
                last.push_back({hook::TriggerLeave, one.a->owner, one.b->owner, {}});
        }
        std::erase_if(*list, concerns);
    }
    if (shape.on) TakeOff(shape);
    for (const News &one : last)
        Tell(one);
    // `TakeOff` and the hooks may have put it back into these lists, so both are searched after
    // them.
    if (std::exchange(shape.restless, false)) std::erase(restless, &shape);
    if (std::exchange(shape.waiting, false)) std::erase(waitingShapes, &shape);
    // The body must not keep the form that goes now.
    if (!waitingSolids.empty()) TakeChanges();
}

// Moves the shape from one body's list to another's. The old body is rebuilt only if the shape was
// among its solid parts; the new one is marked by `Take`, which calls this.
void PhysicsWorld::SetBodyOf(Collider::Shape &shape, Body *body) {
    if (shape.body) {
        Body::Solid &solid = *shape.body->solid;
        std::erase(solid.colliders, &shape);
        if (std::find(solid.children.begin(), solid.children.end(), &shape) != solid.children.end()) {
            WakeAround(shape.bounds);
            solid.stale = true;
            Note(solid);
        }
    }
    shape.body = body;
    if (body) body->solid->colliders.push_back(&shape);
}

void PhysicsWorld::SetLeaf(Collider::Shape &shape) {
    // `Compare` uses this count to see whether a pair can have changed.
    shape.moved++;
    Stir(shape);
    btDbvt *tree = shape.owner.IsTrigger() ? &triggers : shape.body || shape.walker ? &moving : &standing;
    if (IsParked(shape.place)) tree = nullptr; // not to be found either
    // `Unlist` needs the old tree, so it runs before `shape.tree` is overwritten.
    if (shape.tree != tree) Unlist(shape);
    btVector3 low, high;
    shape.form->getAabb(shape.place, low, high);
    shape.bounds = btDbvtVolume::FromMM(low, high);
    shape.tree = tree;
    if (!tree) return;
    if (tree == &standing) standingChanges++;
    List(shape);
    if (!shape.leaf) {
        shape.leaf = tree->insert(shape.bounds, &shape);
        return;
    }
    btDbvtVolume wide = shape.bounds;
    // The leaf is left alone while it still covers the exact bounds. With 0.15 metres of room,
    // something that creeps by a centimetre a step changes the tree about once in 15 steps.
    if (!shape.leaf->volume.Contain(wide)) {
        constexpr float room = 0.15f; // so that slow things seldom change the tree
        if (tree != &standing) wide.Expand({room, room, room});
        tree->update(shape.leaf, wide);
    }
}

// Keeps each collider in the list of its tree and layer. The numbers 0, 1 and 2 must match those
// in `InTree`.
void PhysicsWorld::List(Collider::Shape &shape) {
    const std::size_t tree = shape.tree == &standing ? 0 : shape.tree == &moving ? 1 : 2;
    auto &list = lists[tree][static_cast<std::size_t>(shape.layer)];
    if (shape.list == &list) return;
    if (shape.list) {
        // Removes without shifting the rest: the last entry takes over the place, then the two
        // swap and the end is cut off. This also works when the shape is the last itself.
        shape.list->back()->placeInList = shape.placeInList;
        std::swap((*shape.list)[shape.placeInList], shape.list->back());
        shape.list->pop_back();
    }
    shape.list = &list;
    shape.placeInList = list.size();
    list.push_back(&shape);
    // The bit stays set when `Unlist` empties the list again; `InTree` then merely counts an empty
    // list.
    listed[tree] |= Bit(shape.layer);
}

// Without a leaf it is in no list either. The tree is still needed here, so `shape.tree` must not
// have changed since the leaf was made.
void PhysicsWorld::Unlist(Collider::Shape &shape) {
    if (!shape.leaf) return;
    if (shape.tree == &standing) standingChanges++;
    shape.tree->remove(shape.leaf);
    shape.leaf = nullptr;
    shape.list->back()->placeInList = shape.placeInList;
    std::swap((*shape.list)[shape.placeInList], shape.list->back());
    shape.list->pop_back();
    shape.list = nullptr;
}

/// Visits what a tree holds near a collider that meets it. Of those who meet few, each is looked at.
template <class Visit> void PhysicsWorld::InTree(btDbvt &tree, const Collider::Shape &around, const Visit &visit) {
    // Up to 12 candidates are all passed to `visit`, near or not; with more, the tree is searched
    // by bounds but without regard to layers. So `visit` has to test both bounds and `Meet`
    // itself.
    constexpr std::size_t few = 12;
    const std::size_t which = &tree == &standing ? 0 : &tree == &moving ? 1 : 2;
    const auto each = [&](const auto &call) {
        // Takes one set bit after the other from the lowest: 101000 in binary gives layers 3 and
        // 5.
        for (LayerMask left = meets[around.layer] & listed[which]; left; left &= left - 1)
            call(lists[which][static_cast<std::size_t>(std::countr_zero(left))]);
    };
    std::size_t count = 0;
    each([&](const auto &list) { count += list.size(); });
    if (count > few) return InBounds(tree.m_root, around.bounds, visit);
    if (count > 0)
        each([&](const auto &list) {
            for (Collider::Shape *shape : list)
                visit(*shape);
        });
}

void PhysicsWorld::WakeAround(const btDbvtVolume &bounds) {
    btDbvtVolume near = bounds;
    near.Expand({0.05f, 0.05f, 0.05f});
    // Upwards only: over a floor whose top is at 0, bodies are woken up to a height of 1.05
    // metres.
    near.SignedExpand({0, 1, 0}); // a car stands above the ground on its springs
    InBounds(moving.m_root, near, [](Collider::Shape &shape) {
        if (shape.body) shape.body->solid->Wake();
    });
}

// Bodies

void PhysicsWorld::Rebuild(Body::Solid &solid) {
    // Builds the Bullet form, mass and place of a body from its colliders. Their forms and
    // `inBody` must be current, which is why `TakeChanges` does this last.
    solid.stale = false;
    Body &body = solid.owner;
    btRigidBody &bullet = solid.bullet;
    // Joints are loosened before the centre of mass can shift under them; the flag makes the next
    // `Step` tighten them again.
    if (bullet.getNumConstraintRefs() > 0) LoosenJoints(body);
    jointsStale |= !joints.empty();
    if (!body.IsActiveAndEnabled()) {
        solid.children.clear();
        if (solid.inWorld) {
            this->bullet->removeRigidBody(&bullet);
            std::erase(solids, &solid);
        }
        solid.inWorld = false;
        return;
    }
    solid.children.clear();
    solid.layers = solid.meets = 0;
    Box around;
    Vec3 middle = Zero;
    float room = 0;
    for (Collider::Shape *shape : solid.colliders) {
        if (shape->owner.IsTrigger() || shape->walker) continue;
        btVector3 low, high;
        shape->form->getAabb(shape->inBody, low, high);
        const Box bounds{ToVec(low), ToVec(high)};
        const Vec3 size = bounds.Size();
        const float volume = size.x * size.y * size.z;
        // Boxes stand in for the real volumes. A box of volume 1 at x = 0 and one of volume 2 at x
        // = 3 put the centre at x = 2.
        middle += bounds.Centre() * volume;
        room += volume;
        if (solid.children.empty()) around = bounds;
        around.Include(bounds.low);
        around.Include(bounds.high);
        solid.children.push_back(shape);
        solid.layers |= Bit(shape->layer);
        solid.meets |= meets[shape->layer];
    }
    // A centre that was set stays. Without volume, as for flat colliders or none, the object's own
    // origin serves.
    if (!solid.ownCentre) solid.centre = room > 0 ? middle / room : Zero;

    // One collider round the centre of mass needs no compound.
    static btEmptyShape nothing;
    // Bullet puts a body's origin at its centre of mass, so each part is shifted back by that
    // much.
    const btTransform toCentre(btQuaternion::getIdentity(), -ToBullet(solid.centre));
    std::unique_ptr<btCompoundShape> compound;
    btCollisionShape *form = &nothing;
    if (solid.children.size() == 1 && !Differ(toCentre * solid.children[0]->inBody, btTransform::getIdentity())) {
        form = solid.children[0]->form.get();
    } else if (!solid.children.empty()) {
        // More than three parts get a tree of their own inside the compound.
        compound =
            std::make_unique<btCompoundShape>(solid.children.size() > 3, static_cast<int>(solid.children.size()));
        for (Collider::Shape *shape : solid.children)
            compound->addChildShape(toCentre * shape->inBody, shape->form.get());
        form = compound.get();
    }
    bullet.setCollisionShape(form);

    // Inertia for a mass of 1, taken from a box round all solid parts. A size of 1 by 2 by 1 gives
    // (4 + 1) / 12 = 0.42 about x and (1 + 1) / 12 = 0.17 about y; the mass is multiplied in
    // below.
    btVector3 inertia(1, 1, 1);
    const Vec3 size = around.Size();
    if (!solid.children.empty()) {
        const btVector3 squares(size.x * size.x, size.y * size.y, size.z * size.z);
        inertia = btVector3(squares.y() + squares.z(), squares.x() + squares.z(), squares.x() + squares.y()) / 12;
    }
    if (form->getShapeType() == SPHERE_SHAPE_PROXYTYPE) form->calculateLocalInertia(1, inertia);
    // Very small things would otherwise spin wildly at the slightest torque.
    inertia.setMax(btVector3(1e-4f, 1e-4f, 1e-4f));
    int flags = btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK;
    if (body.kinematic) {
        bullet.setMassProps(0, btVector3(0, 0, 0));
        flags |= btCollisionObject::CF_KINEMATIC_OBJECT;
    } else {
        bullet.setMassProps(body.mass, inertia * body.mass);
        btVector3 inverse = bullet.getInvInertiaDiagLocal();
        for (int axis = 0; axis < 3; axis++)
            if (solid.frozen[axis]) inverse[axis] = 0;
        bullet.setInvInertiaDiagLocal(inverse);
    }
    // Comes after `setMassProps`, which changes the static flag by itself when the mass is 0.
    bullet.setCollisionFlags(flags);
    bullet.setGravity(btVector3(0, body.gravity ? -Physics::Gravity : 0, 0));
    // Fast ones are kept from passing through walls.
    const float thickness = std::min({size.x, size.y, size.z});
    // A body 0.2 metres thick is swept once it moves more than 0.1 metres in a step. 0 switches
    // sweeping off.
    bullet.setCcdMotionThreshold(body.kinematic || solid.children.empty() ? 0 : thickness * 0.5f);
    bullet.setCcdSweptSphereRadius(thickness * SweptShare);

    const btTransform place = solid.BulletPlace(solid.pose);
    bullet.setWorldTransform(place);
    bullet.setInterpolationWorldTransform(place);
    bullet.updateInertiaTensor();
    solid.Wake();
    if (solid.inWorld) {
        this->bullet->refreshBroadphaseProxy(&bullet);
    } else {
        this->bullet->addRigidBody(&bullet);
        solids.push_back(&solid);
        solid.inWorld = true;
        // What hangs in the air and nobody moves rests from the beginning: a street's lamps and signs.
        if (!body.gravity && bullet.getLinearVelocity().isZero() && bullet.getAngularVelocity().isZero())
            bullet.forceActivationState(ISLAND_SLEEPING);
    }
    // The old compound is released here and not before, when the rigid body has its new form and
    // the proxy has been refreshed.
    solid.compound = std::move(compound);
}

// A step

void PhysicsWorld::Step() {
    // One fixed step. What was written goes in first, joints and wheels are put in order before
    // velocities are set, and news is told when lists and trees are no longer being walked, as
    // hooks may change them.
    Catch();
    if (jointsStale) TightenJoints();
    if (std::exchange(wheelsStale, false)) {
        for (Body::Solid *solid : solids)
            solid->wheels.clear();
        for (Wheel *wheel : wheels)
            if (Body *body = wheel->GetBody()) body->solid->wheels.push_back(wheel);
    }
    for (Body::Solid *solid : solids)
        Prepare(*solid);
    for (WalkerCapsule *walker : walkers)
        PrepareWalker(*walker);
    // With 0 substeps Bullet simulates exactly this span once and interpolates nothing.
    bullet->stepSimulation(Time::Step, 0);
    for (Body::Solid *solid : solids)
        WriteBack(*solid);
    for (WalkerCapsule *walker : walkers)
        PushWalker(*walker);
    // Improves each tree a little at every step, so that it does not degrade as leaves move.
    standing.optimizeIncremental(1);
    moving.optimizeIncremental(1);
    triggers.optimizeIncremental(1);
    // Brings in what changed while poses were written and walkers were pushed, before the pairs
    // are looked for.
    Catch();
    FindContacts();
    FindTouches();
    TellNews();
}

void PhysicsWorld::Prepare(Body::Solid &solid) {
    btRigidBody &bullet = solid.bullet;
    Body &body = solid.owner;
    constexpr float step = Time::Step;
    if (body.kinematic) {
        if (!solid.moveTo && !solid.turnTo) return;
        // Where only a position or only a rotation was asked for, the other stays as it is.
        const Pose goal{solid.moveTo.value_or(solid.pose.position), solid.turnTo.value_or(solid.pose.rotation)};
        solid.Wake();
        bullet.setWorldTransform(
            solid.BulletPlace(goal)); // the way there gives its velocity, which carries what stands on it
        return;
    }
    for (Wheel *wheel : solid.wheels) {
        if (wheel->motorTorque == wheel->lastMotor && wheel->brakeTorque == wheel->lastBrake &&
            wheel->steerAngle == wheel->lastSteer)
            continue;
        wheel->lastMotor = wheel->motorTorque;
        wheel->lastBrake = wheel->brakeTorque;
        wheel->lastSteer = wheel->steerAngle;
        solid.Wake();
    }
    // A sleeping body keeps its state; its new wheel inputs have woken it above if there were any.
    if (!bullet.isActive()) return;
    if (IsParked(bullet.getWorldTransform())) {
        body.Sleep();
        return;
    }
    // Held at 0, because drag times step of 1.2 would give a factor of -0.2 and send the body
    // backwards.
    btVector3 velocity = bullet.getLinearVelocity() * std::max(0.0f, 1 - body.drag * step);
    btVector3 turning = bullet.getAngularVelocity() * std::max(0.0f, 1 - body.angularDrag * step);
    const btMatrix3x3 &axes = bullet.getWorldTransform().getBasis();
    for (int axis = 0; axis < 3; axis++) {
        // Removes the share of the turning that goes about a frozen axis of the body.
        if (solid.frozen[axis]) turning -= axes.getColumn(axis) * axes.getColumn(axis).dot(turning);
    }
    // The velocity that carries out a move is meant for this step alone. The damped one is kept
    // aside and `WriteBack` restores it, so that the body does not fly on after the move.
    solid.keepsVelocity = solid.moveTo.has_value();
    solid.keepsTurning = solid.turnTo.has_value();
    solid.keptVelocity = velocity;
    solid.keptTurning = turning;
    if (solid.turnTo) {
        // One step turns by 45 degrees at most: what goes beyond is turned at once.
        Quat way = *solid.turnTo * Inverse(solid.pose.rotation);
        // A rotation and its negative are the same; this sign gives the shorter way.
        if (way.w < 0) way = -way;
        constexpr float most = 40;
        const float angle = 2 * std::acos(std::min(way.w, 1.0f)) * ToDegrees;
        if (angle > most) {
            // For a turn of 100 degrees the share is (100 - 40) / 100 = 0.6: 60 degrees are turned
            // at once and 40 remain for the step.
            const Quat first = Slerp(NoRotation, way, (angle - most) / angle);
            solid.pose.rotation = first * solid.pose.rotation;
            bullet.setWorldTransform(solid.BulletPlace(solid.pose));
            bullet.updateInertiaTensor();
            way = *solid.turnTo * Inverse(solid.pose.rotation);
            if (way.w < 0) way = -way;
        }
        const Vec3 axis = Normalized(Vec3(way.x, way.y, way.z));
        turning = ToBullet(axis * (2 * std::acos(std::min(way.w, 1.0f)) / step));
    }
    if (solid.moveTo) {
        const Pose goal{*solid.moveTo, solid.turnTo.value_or(solid.pose.rotation)};
        // Measured between centres of mass, which the turn shifts too when the centre lies beside
        // the origin.
        const btVector3 way = solid.BulletPlace(goal).getOrigin() - bullet.getWorldTransform().getOrigin();
        // Gravity is subtracted because Bullet adds it again during the step.
        velocity = way / step - bullet.getGravity() * step;
    }
    // Kept for the reports: after the step the solver has already changed the velocity by the
    // impact.
    solid.velocityBefore = ToVec(velocity);
    bullet.setLinearVelocity(velocity);
    bullet.setAngularVelocity(turning);
    if (!solid.wheels.empty()) RollWheels(solid);
}

Pose Body::Solid::ObjectPose() const {
    const btTransform &place = bullet.getWorldTransform();
    // The way back from the centre of mass to the object's own origin.
    return {ToVec(place * -ToBullet(centre)), ToQuat(place.getRotation())};
}

/// The library loses small things between triangles. Whose middle has passed through a wall or the ground is put back
/// before it and rebounds. Who has moved by little is looked at later.
void PhysicsWorld::KeepOut(Body::Solid &solid) {
    constexpr float small = 0.4f; // metres
    btRigidBody &bullet = solid.bullet;
    const float thickness = bullet.getCcdSweptSphereRadius() / SweptShare;
    const Vec3 to = ToVec(bullet.getWorldTransform().getOrigin());
    // Only small bodies with solid parts and without joints are put back. For the others `sureTo`
    // just follows along.
    const bool kept = thickness <= small && !solid.children.empty() && bullet.getNumConstraintRefs() == 0;
    // `sureTo` is left where it is, so slow movements add up until they reach half the thickness,
    // for example 0.1 metres at 0.2.
    if (kept && SquaredDistance(solid.sureTo, to) < thickness * thickness / 4) return;
    const Vec3 from = std::exchange(solid.sureTo, to);
    if (!kept) return;
    Search search;
    search.layers = solid.meets;
    search.mover = solid.children[0];
    search.except = &solid.owner;
    const float way = Distance(from, to);
    const Hit hit = Cast(search, from, to - from, way);
    // Only what stands still puts the body back; when a body is hit first, the place is accepted.
    if (!hit || hit.collider->shape->body) return;
    // Half a thickness in front of the wall, so that the middle lies before it.
    solid.sureTo = hit.point + hit.normal * (thickness / 2);
    bullet.getWorldTransform().setOrigin(ToBullet(solid.sureTo));
    static const Surface plain;
    const auto &own = solid.children[0]->owner.GetSurface(), &other = hit.collider->GetSurface();
    const float bounce = ((own ? *own : plain).bounce + (other ? *other : plain).bounce) / 2;
    const btVector3 normal = ToBullet(hit.normal), velocity = bullet.getLinearVelocity();
    // Only speed into the wall is turned round. At -4 along the normal with bounce 0.5, -4 * 1.5
    // is taken away, which leaves +2. Speed away from it stays.
    const float into = std::min(velocity.dot(normal), 0.0f);
    bullet.setLinearVelocity(velocity - normal * (into * (1 + bounce)));
}

/// A fast car would end half inside a wall and never get out again. It arrives at the wall's face instead, with all its
/// speed.
void PhysicsWorld::StopAtWall(Body::Solid &solid) {
    constexpr float fast = 0.6f, into = 0.2f; // metres in a step, metres
    btRigidBody &bullet = solid.bullet;
    const btTransform before = solid.BulletPlace(solid.before);
    const btVector3 way = bullet.getWorldTransform().getOrigin() - before.getOrigin();
    const float length = way.length();
    if (length < fast || solid.children.empty() || bullet.getNumConstraintRefs() > 0) return;
    btVector3 low, high;
    bullet.getCollisionShape()->getAabb(btTransform::getIdentity(), low, high);
    // Sweeps a core of the body's box: 70 percent of its width, 30 of its height and 95 of its
    // length.
    const btBoxShape core(
        (high - low) / 2 * btVector3(0.7f, 0.3f, 0.95f)); // kerbs and walls that it grazes don't count
    Search search;
    search.layers = solid.meets;
    search.mover = solid.children[0];
    search.except = &solid.owner;
    const Hit hit =
        Cast(search, ToVec(before * ((low + high) / 2)), ToVec(way), length, &core, ToQuat(before.getRotation()));
    // Left alone if nothing is hit, if a body is hit, or if it would get no deeper than 0.2 metres
    // anyway.
    if (!hit || hit.collider->shape->body || hit.distance + into > length) return;
    // On a way of 1.5 metres with the wall at 0.5, the body ends at 0.7. The slight overlap lets
    // Bullet find the contact at the next step; the velocity is not touched.
    bullet.getWorldTransform().setOrigin(before.getOrigin() + way * ((hit.distance + into) / length));
}

void PhysicsWorld::WriteBack(Body::Solid &solid) {
    btRigidBody &bullet = solid.bullet;
    // `StopAtWall` starts its sweep from this pose.
    solid.before = solid.pose;
    if (solid.owner.kinematic) {
        solid.velocityBefore = ToVec(bullet.getLinearVelocity());
        if (!solid.moveTo && !solid.turnTo) return;
        solid.pose = {solid.moveTo.value_or(solid.pose.position), solid.turnTo.value_or(solid.pose.rotation)};
        solid.moveTo.reset();
        solid.turnTo.reset();
        solid.sureTo = ToVec(solid.BulletPlace(solid.pose).getOrigin());
        return WritePose(solid);
    }
    // Done before the test for sleep, so that the velocity of a move does not linger in a body
    // that has just fallen asleep.
    if (solid.keepsVelocity) bullet.setLinearVelocity(solid.keptVelocity);
    if (solid.keepsTurning) bullet.setAngularVelocity(solid.keptTurning);
    solid.keepsVelocity = solid.keepsTurning = false;
    solid.moveTo.reset();
    solid.turnTo.reset();
    if (!bullet.isActive()) return;
    KeepOut(solid);
    StopAtWall(solid);
    const Pose now = solid.ObjectPose();
    if (!std::isfinite(now.position.x + now.position.y + now.position.z + now.rotation.w)) { // out of reach of all sums
        // Goes back to the last good pose, which has not been overwritten yet.
        bullet.setWorldTransform(solid.BulletPlace(solid.pose));
        solid.owner.Sleep();
        return;
    }
    if (now.position == solid.pose.position && now.rotation == solid.pose.rotation) return;
    solid.pose = now;
    WritePose(solid);
}

void PhysicsWorld::WritePose(Body::Solid &solid) {
    // Saved and restored, because the call below can come back here for a body further down.
    Body *outer = std::exchange(writing, &solid.owner);
    solid.owner.Object().SetPose(solid.pose.position, solid.pose.rotation);
    solid.owner.Object().Matrix(); // looked at, so that the next change is told
    const btTransform place = ToBullet(solid.pose);
    for (Collider::Shape *shape : solid.colliders) {
        shape->owner.Object().Matrix();
        // Colliders are carried along by their fixed place in the body, without going through
        // `Take`.
        shape->place = place * shape->inBody;
        SetLeaf(*shape);
    }
    // Bodies below have a place of their own, but those that nothing pushes are carried along.
    for (Body::Solid *below : std::exchange(rewriting, {})) {
        below->rewrite = false;
        // A kinematic body takes its pose from the object that was just moved; the others have
        // their own pose written over it.
        if (below->owner.kinematic) Take(*below);
        WritePose(*below);
    }
    writing = outer;
}

// Reports

Meeting::Meeting(Collider::Shape &one, Collider::Shape &two)
    : a(one.number < two.number ? &one : &two), b(one.number < two.number ? &two : &one), lifeA(a->life),
      lifeB(b->life), movedA(a->moved), movedB(b->moved) {}

void PhysicsWorld::FindContacts() {
    found.clear();
    // Goes on without listeners as long as contacts are remembered, so that these can end.
    if (contactListeners == 0 && contacts.empty()) return;
    // A compound reports the number of the part. With a single solid part the number is not
    // needed; one out of range gives null.
    auto colliderAt = [](const btCollisionObject &object, int index) -> Collider::Shape * {
        if (object.getUserIndex() != Moving) return static_cast<Collider::Shape *>(object.getUserPointer());
        const auto &children = static_cast<Body::Solid *>(object.getUserPointer())->children;
        if (children.size() == 1) return children[0];
        return index >= 0 && index < static_cast<int>(children.size()) ? children[static_cast<std::size_t>(index)]
                                                                       : nullptr;
    };
    auto velocityOf = [](const btCollisionObject &object) {
        return object.getUserIndex() == Moving ? static_cast<Body::Solid *>(object.getUserPointer())->velocityBefore
                                               : Zero;
    };
    for (int i = 0; i < dispatcher->getNumManifolds(); i++) {
        const btPersistentManifold &manifold = *dispatcher->getManifoldByIndexInternal(i);
        const btCollisionObject &first = *manifold.getBody0(), &second = *manifold.getBody1();
        if (manifold.getNumContacts() == 0) continue;
        // Near is enough to stay in contact, not to begin one: resting things would begin again and again.
        int touching = 0;
        auto touches = [&](int index) {
            return manifold.getContactPoint(index).getDistance() <= 0 ||
                   manifold.getContactPoint(index).getAppliedImpulse() > 0;
        };
        // Looks for the first point that really touches, by depth or by an impulse. If there is
        // none the pair is kept as near, and `Compare` decides from the step before.
        while (touching < manifold.getNumContacts() && !touches(touching))
            touching++;
        const bool near = touching == manifold.getNumContacts();
        const btManifoldPoint &point = manifold.getContactPoint(near ? 0 : touching);
        Collider::Shape *one = colliderAt(first, point.m_index0);
        Collider::Shape *two = colliderAt(second, point.m_index1);
        if (!one || !two || !(one->hearsContacts || two->hearsContacts)) continue;
        Meeting met(*one, *two);
        met.inside = !near;
        // Bullet's normal points from the second object to the first, while a meeting is ordered
        // by number. Its values are given as its `a` sees them.
        const float sign = met.a == one ? 1.0f : -1.0f;
        met.contact.point = ToVec(point.getPositionWorldOnB());
        met.contact.normal = ToVec(point.m_normalWorldOnB) * sign;
        met.contact.relativeVelocity = (velocityOf(second) - velocityOf(first)) * sign;
        found.push_back(met);
    }
    Compare(contacts, true);
}

/// Who rests among others that rest touches the same as before.
void PhysicsWorld::FindTouches() {
    found.clear();
    // Carried over with the old counts, so `Compare` finds the same places and spares the exact
    // test.
    for (const Meeting &one : touches)
        if (!one.a->restless && !one.b->restless && one.a->leaf && one.b->leaf) found.push_back(one);
    for (Collider::Shape *shape : restless) {
        if (!shape->leaf || (shape->body && !shape->body->DetectsCollisions())) continue;
        auto consider = [&](Collider::Shape &other) {
            if (&other == shape || !(shape->hearsTriggers || other.hearsTriggers)) return;
            // Of two restless ones the one with the lower number reports the pair.
            if (other.restless && other.number < shape->number) return; // the other one has found it
            if (!Meet(*shape, other) || !Intersect(shape->bounds, other.bounds)) return;
            if (&shape->owner.Object() == &other.owner.Object() || (shape->body && shape->body == other.body)) return;
            if (other.body && !other.body->DetectsCollisions()) return;
            found.emplace_back(*shape, other);
        };
        InTree(triggers, *shape, consider);
        // One of the two must be a trigger, so anything else has looked far enough.
        if (!shape->owner.IsTrigger()) continue;
        InTree(moving, *shape, consider);
        InTree(standing, *shape, consider);
    }
    // Cleared only after the whole loop, as `consider` asks for the flag of the other side.
    for (Collider::Shape *shape : restless)
        shape->restless = false;
    restless.clear();
    Compare(touches, false);
}

/// Tells what has changed since the last step.
void PhysicsWorld::Compare(std::vector<Meeting> &last, bool contact) {
    // A pair may be found several times, for instance through several manifolds. The one that is
    // inside sorts first, and `unique` keeps the first.
    std::stable_sort(found.begin(), found.end(), [](const Meeting &a, const Meeting &b) {
        return a.Key() != b.Key() ? a.Key() < b.Key() : a.inside > b.inside;
    });
    found.erase(
        std::unique(found.begin(), found.end(), [](const Meeting &a, const Meeting &b) { return a.Key() == b.Key(); }),
        found.end());

    auto add = [&](std::uint32_t hook, const Meeting &one) {
        news.push_back({hook, one.a->owner, one.b->owner, one.contact});
    };
    auto end = [&](const Meeting &one) {
        if (!one.inside) return;
        if (contact) return add(hook::ContactEnd, one);
        // A trigger that was switched off forgets what it held.
        const bool a = one.a->owner.IsTrigger() && one.a->on && one.a->life == one.lifeA;
        const bool b = one.b->owner.IsTrigger() && one.b->on && one.b->life == one.lifeB;
        if (a || b) add(hook::TriggerLeave, one);
    };
    // Both lists are sorted by key, `last` since its own turn here, so one walk through both is
    // enough. Old pairs that were passed over have ended.
    auto old = last.begin();
    for (Meeting &now : found) {
        while (old != last.end() && old->Key() < now.Key())
            end(*old++);
        const Meeting *before = old != last.end() && old->Key() == now.Key() ? &*old++ : nullptr;
        if (contact)
            now.inside |= before && before->inside;
        else
            now.inside = before && before->SamePlaces(now) ? before->inside : Overlap(*now.a, *now.b);
        // The same two in the same lives: the meeting ends or goes on. A contact that goes on is
        // not told, a touch is told as staying.
        if (before && before->inside && before->SameLives(now)) {
            if (!now.inside)
                end(*before);
            else if (!contact)
                add(hook::TriggerStay, now);
            continue;
        }
        // Reached when the meeting is new, was not inside before, or one side was switched off and
        // on again. Then the old one ends before the new one begins.
        if (before) end(*before);
        if (now.inside) add(contact ? hook::ContactBegin : hook::TriggerEnter, now);
    }
    while (old != last.end())
        end(*old++);
    last.swap(found);
}

void PhysicsWorld::TellNews() {
    // Taken out first, so that a hook which causes more news does not disturb this loop.
    for (const News &one : std::exchange(news, {}))
        Tell(one);
}

void PhysicsWorld::Tell(const News &news) {
    auto tell = [&](Collider &own, const Ref<Collider> &other, bool first) {
        // Both the collider's object and its body's are told, but once if they are the same.
        SceneObject *objects[2] = {&own.Object(), &own.Owner()};
        const std::size_t count = objects[0] == objects[1] ? 1 : 2;
        for (std::size_t i = 0; i < count; i++) {
            Lifecycle::Tell(*objects[i], news.hook, [&](Component &told) {
                // An earlier hook may have destroyed the other side, so it is asked before each
                // call.
                if (!other) return;
                switch (news.hook) {
                case hook::TriggerEnter:
                    return told.OnTriggerEnter(*other);
                case hook::TriggerStay:
                    return told.OnTriggerStay(*other);
                case hook::TriggerLeave:
                    return told.OnTriggerLeave(*other);
                case hook::ContactEnd:
                    return told.OnContactEnd(*other);
                default:
                    break;
                }
                Contact contact = news.contact;
                contact.own = &own;
                contact.other = other.Get();
                // The stored contact is the view of `a`; for the other side both directions are
                // reversed.
                if (!first) {
                    contact.normal = -contact.normal;
                    contact.relativeVelocity = -contact.relativeVelocity;
                }
                told.OnContactBegin(contact);
            });
        }
    };
    if (news.a && news.b) tell(*news.a, news.b, true);
    // Asked again, because the hooks of the first side may have destroyed either.
    if (news.a && news.b) tell(*news.b, news.a, false);
}

// Settings for all

void Physics::SetLayersMeet(int a, int b, bool meet) {
    PhysicsWorld &world = PhysicsWorld::Get();
    if (LayersMeet(a, b) == meet) return;
    // Written both ways, which `MayCollide` relies on.
    for (auto [one, other] : {std::pair(a, b), std::pair(b, a)}) {
        if (meet)
            world.meets[one] |= Bit(other);
        else
            world.meets[one] &= ~Bit(other);
    }
    for (auto &tree : world.lists)
        for (int layer : {a, b})
            for (Collider::Shape *shape : tree[static_cast<std::size_t>(layer)])
                world.Stir(*shape);
    for (Body::Solid *solid : world.solids) {
        if (!(solid->layers & Bits(a, b))) continue;
        // The sums of layers in a body are worked out by `Rebuild`, which also refreshes its pairs
        // with others.
        solid->stale = true;
        world.Note(*solid);
    }
}

bool Physics::LayersMeet(int a, int b) { return (PhysicsWorld::Get().meets[a] & Bit(b)) != 0; }

void Physics::IgnorePair(Collider &a, Collider &b, bool ignore) {
    for (auto [one, other] : {std::pair(&a, &b), std::pair(&b, &a)}) {
        // Kept by number on both sides and not by pointer, so either one can be asked.
        if (ignore)
            one->shape->ignored.insert(other->shape->number);
        else
            one->shape->ignored.erase(other->shape->number);
    }
    PhysicsWorld &world = PhysicsWorld::Get();
    world.Catch();
    // One side is enough, as refreshing it renews the pairs it is part of. The one with a body is
    // preferred, since pairs need something that moves.
    world.MeetAnew(*(a.GetBody() ? a : b).shape);
}

int Physics::AwakeBodies() {
    PhysicsWorld &world = PhysicsWorld::Get();
    // Kinematic bodies are not counted, even while they are being moved.
    return static_cast<int>(std::count_if(world.solids.begin(), world.solids.end(),
        [](const Body::Solid *solid) { return !solid->owner.IsKinematic() && solid->bullet.isActive(); }));
}

}
