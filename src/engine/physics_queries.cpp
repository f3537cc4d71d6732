/*
 * Finds where a ray or a swept form first meets a collider, and which colliders lie in a volume.
 * The public calls build a form and a `Search` and pass them to `Cast` or `Overlapping`, which
 * both call `Catch` before they look at the trees. Those walk the trees of what stands, of what
 * moves and, unless the search has a mover, of the triggers. In a cast, `Way` skips branches by
 * their boxes, and each nearer hit shortens the way for whatever is visited after it, except when
 * all hits are wanted.
 */
#include "engine/physics_world.h"

#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>
#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>

namespace engine {

// With a mover the question is what would stop that collider: triggers are out, the mover itself
// is out, and `Meet` has the last word. Without one, the layers and the treatment of triggers
// decide.
bool Search::Wants(const Collider::Shape &shape) const {
    if (!(layers & Bit(shape.layer))) return false;
    // Targets are there to be hit, not to stand in anybody's way
    if (shape.owner.IsTrigger() && (mover || (triggers == Triggers::Ignore && !shape.owner.IsTarget()))) return false;
    // Tested for null first: otherwise a search that excepts nobody would drop each collider that
    // has no body.
    if (except && shape.body == except) return false;
    return !mover || (&shape != mover && PhysicsWorld::Get().Meet(*mover, shape));
}

// Rays and sweeps

/// Front of a triangle of a mesh, in the world.
static Vec3 FaceNormal(const Collider::Shape &shape, int triangle) {
    // The corner list holds three vertex numbers per triangle, so triangle 5 has entries 15, 16
    // and 17.
    const CookedMesh &mesh = *shape.cooked;
    auto corner = [&](int i) {
        return mesh.vertices[static_cast<std::size_t>(mesh.corners[static_cast<std::size_t>(triangle * 3 + i)])];
    };
    const Vec3 normal = glm::cross(corner(1) - corner(0), corner(2) - corner(0));
    // Dividing by the scale keeps the normal at right angles to a stretched face: (1, 1, 0) under
    // a scale of (2, 1, 1) becomes (0.5, 1, 0), then it is turned and normalized.
    return Normalized(ToVec(shape.place.getBasis() * ToBullet(normal / shape.scale)));
}

/// Nearest answer of one collider: neither what is started inside nor a back face.
template <class Base> struct Answer : Base {
    // `shape` and `way` must be set before the library is asked. `way` is the whole displacement,
    // not a unit vector, which is enough for the signs tested below.
    const Collider::Shape *shape = nullptr;
    btVector3 way;
    Vec3 normal = Up, point = Zero;
    int triangle = -1;

    // Accepts a hit or leaves everything as it was. After a refusal the closest fraction is
    // unchanged, so a back face does not hide a valid hit behind it. A triangle of -1 skips the
    // tests of the face.
    bool Take(float fraction, Vec3 newNormal, int newTriangle) {
        if (fraction <= 0) return false;
        if (newTriangle >= 0) {
            const Vec3 face = FaceNormal(*shape, newTriangle);
            if (glm::dot(face, ToVec(way)) >= 0) return false;
            // A sweep can report a normal that points along the movement even on a front face; the
            // face's own normal then takes its place.
            if (glm::dot(newNormal, ToVec(way)) >= 0) newNormal = face;
        }
        normal = newNormal;
        triangle = newTriangle;
        this->m_closestHitFraction = fraction;
        return true;
    }
    static int TriangleOf(const Collider::Shape &of, const btCollisionWorld::LocalShapeInfo *info) {
        return of.IsMesh() && info ? info->m_triangleIndex : -1;
    }
};

struct RayAnswer : Answer<btCollisionWorld::RayResultCallback> {
    RayAnswer() {
        m_flags = btTriangleRaycastCallback::kF_FilterBackfaces | btTriangleRaycastCallback::kF_UseGjkConvexCastRaytest;
    }
    // The returned fraction is the library's limit for what it still looks at in this collider.
    // After a refused hit that is the former limit.
    btScalar addSingleResult(btCollisionWorld::LocalRayResult &result, bool) override {
        const int face = TriangleOf(*shape, result.m_localShapeInfo);
        if (Take(result.m_hitFraction, ToVec(result.m_hitNormalLocal), face) && face >= 0)
            normal = FaceNormal(*shape, face);
        return m_closestHitFraction;
    }
};

struct SweepAnswer : Answer<btCollisionWorld::ConvexResultCallback> {
    // The point is stored only along with an accepted hit, so that point, normal and fraction
    // describe the same contact.
    btScalar addSingleResult(btCollisionWorld::LocalConvexResult &result, bool) override {
        if (Take(result.m_hitFraction, ToVec(result.m_hitNormalLocal), TriangleOf(*shape, result.m_localShapeInfo))) {
            point = ToVec(result.m_hitPointLocal);
        }
        return m_closestHitFraction;
    }
};

/// A straight way through a tree, nearer branches first. `visit` may shorten it.
struct Way {
    // `inverse` holds one divided by `way` for each axis. For a ray `half` is zero.
    btVector3 from, way, inverse, half; // half: size of what goes along
    float most = 1;                     // share of the way that still counts

    /// Share of the way at which the box is entered; beyond `most` when it is missed.
    float Enters(const btDbvtVolume &box) const {
        // Each box is grown by `half`, so that the moving form can be treated as a point. From 0
        // along 10 with half 1, a box from 4 to 6 is entered at (4 - 1) / 10 = 0.3 and left at
        // 0.7. A start inside gives 0.
        float low = 0, high = most;
        for (int axis = 0; axis < 3; axis++) {
            const float a = (box.Mins()[axis] - half[axis] - from[axis]) * inverse[axis],
                        b = (box.Maxs()[axis] + half[axis] - from[axis]) * inverse[axis];
            low = std::max(low, std::min(a, b));
            high = std::min(high, std::max(a, b));
        }
        // 2 lies beyond any `most`, which starts at 1 and only shrinks.
        return low <= high ? low : 2;
    }
    template <class Visit> void Through(const btDbvtNode *node, const Visit &visit) {
        if (!node || Enters(node->volume) > most) return;
        Inside(node, visit);
    }
    // The caller has already tested this node's box. Both children are measured before the first
    // is visited, but the second is compared with `most` afterwards, so a hit in the nearer branch
    // can spare the farther one.
    template <class Visit> void Inside(const btDbvtNode *node, const Visit &visit) {
        if (node->isleaf()) return visit(*static_cast<Collider::Shape *>(node->data));
        const btDbvtNode *first = node->childs[0], *second = node->childs[1];
        float enterFirst = Enters(first->volume), enterSecond = Enters(second->volume);
        if (enterSecond < enterFirst) {
            std::swap(first, second);
            std::swap(enterFirst, enterSecond);
        }
        if (enterFirst <= most) Inside(first, visit);
        if (enterSecond <= most) Inside(second, visit);
    }
};

/// Where a ray enters a box, the form of most things. The library's way is right for all forms but slow.
static float EnterBox(const Collider::Shape &shape, const Way &ray, Vec3 &normal) {
    // Requires a box form, which `ask` checks before it calls.
    const btVector3 half = static_cast<const btBoxShape &>(*shape.form).getHalfExtentsWithMargin();
    // A vector times the basis is turned by its inverse, so both are now in the box's own space.
    // Lengths stay the same, and with them the shares of the way.
    const btVector3 from = shape.place.invXform(ray.from), way = ray.way * shape.place.getBasis();
    float enter = -1, leave = 2;
    int side = 0;
    for (int axis = 0; axis < 3; axis++) {
        // Parallel to these two faces: either the ray misses the box altogether or this axis sets
        // no limit. Going on would divide by almost nothing.
        if (std::abs(way[axis]) < 1e-9f) {
            if (std::abs(from[axis]) > half[axis]) return 2;
            continue;
        }
        // `toward` is the face on the far side. From -5 along 10 with half 1, the near face is met
        // at (-1 + 5) / 10 = 0.4 and the far one at 0.6. The last near face entered gives the
        // normal.
        const float toward = std::copysign(half[axis], way[axis]);
        const float in = (-toward - from[axis]) / way[axis], out = (toward - from[axis]) / way[axis];
        if (in > enter) {
            enter = in;
            side = axis;
        }
        leave = std::min(leave, out);
    }
    if (enter > leave || enter <= 0) return 2; // missed, or started inside
    normal = ToVec(shape.place.getBasis().getColumn(side)) * (way[side] > 0 ? -1.0f : 1.0f);
    return enter;
}

// Returns the nearest hit, or with `all` fills that list and returns an empty hit. `form` null
// means a ray; `rotation` stays the same from start to end.
Hit PhysicsWorld::Cast(const Search &search, Vec3 from, Vec3 direction, float length, const btConvexShape *form,
    Quat rotation, std::vector<Hit> *all) {
    Catch();
    direction = Normalized(direction);
    // The sum is not finite as soon as one coordinate is not, so one test covers all three.
    if (direction == Zero || length <= 0 || !std::isfinite(from.x + from.y + from.z)) return {};
    length = std::min(length, 10000.0f);

    Way way;
    way.from = ToBullet(from);
    way.way = ToBullet(direction * length);
    way.half.setZero();
    for (int axis = 0; axis < 3; axis++) {
        const float along = way.way[axis];
        // A large finite number stands in for infinity, because zero times infinity in `Enters`
        // would be no number at all.
        way.inverse[axis] = std::abs(along) > 1e-12f ? 1 / along : std::copysign(1e12f, along);
    }
    btTransform start(ToBullet(rotation), way.from), end(start.getRotation(), way.from + way.way);
    if (form) {
        btVector3 low, high;
        form->getAabb(btTransform(start.getRotation()), low, high);
        // Only the half size is kept, so the form is taken to be centred on its own origin.
        way.half = (high - low) / 2;
    }

    Hit nearest;
    static btCollisionObject anybody; // the library wants one, and does not look at it
    auto ask = [&](Collider::Shape &shape, auto &answer) {
        answer.shape = &shape;
        answer.way = way.way;
        // Starting from `most` makes the library report just what is nearer than the best so far.
        // With `all`, `most` remains 1 and each collider is measured over the full way.
        answer.m_closestHitFraction = way.most;
        if constexpr (std::is_same_v<std::decay_t<decltype(answer)>, RayAnswer>) {
            if (shape.form->getShapeType() == BOX_SHAPE_PROXYTYPE)
                answer.m_closestHitFraction = std::min(way.most, EnterBox(shape, way, answer.normal));
            else
                btCollisionWorld::rayTestSingle(start, end, &anybody, shape.form.get(), shape.place, answer);
        } else {
            btCollisionWorld::objectQuerySingle(form, start, end, &anybody, shape.form.get(), shape.place, answer, 0);
        }
        // Equal counts as no hit: of two at the same distance the first one visited stays, and
        // what is met exactly at the end of the way is left out.
        if (answer.m_closestHitFraction >= way.most) return;
        Hit hit;
        hit.collider = &shape.owner;
        hit.distance = answer.m_closestHitFraction * length;
        hit.point = form ? answer.point : from + direction * hit.distance;
        hit.normal = answer.normal;
        hit.triangle = answer.triangle;
        if (all) {
            all->push_back(hit);
            return;
        }
        nearest = hit;
        way.most = answer.m_closestHitFraction;
    };
    auto visit = [&](Collider::Shape &shape) {
        // Leaves in the tree may be larger than their colliders, so the exact bounds are tested
        // once more before the costly question.
        if (!search.Wants(shape) || way.Enters(shape.bounds) > way.most) return;
        if (form) {
            SweepAnswer answer;
            ask(shape, answer);
        } else {
            RayAnswer answer;
            ask(shape, answer);
        }
    };
    if (search.among) {
        for (Collider::Shape *shape : *search.among)
            visit(*shape);
    } else {
        way.Through(standing.m_root, visit);
        way.Through(moving.m_root, visit);
        if (!search.mover) way.Through(triggers.m_root, visit);
    }
    if (all)
        std::stable_sort(all->begin(), all->end(), [](const Hit &a, const Hit &b) { return a.distance < b.distance; });
    return nearest;
}

// Overlaps

static bool ConvexOverlap(
    const btConvexShape &a, const btTransform &placeA, const btConvexShape &b, const btTransform &placeB) {
    btGjkEpaSolver2::sResults result;
    const btVector3 guess = placeB.getOrigin() - placeA.getOrigin();
    // The solver answers false when the two penetrate, and then there is no distance to compare.
    // Its first guess must have a direction, so coinciding centres get the x axis.
    if (!btGjkEpaSolver2::Distance(&a, placeA, &b, placeB, guess.fuzzyZero() ? btVector3(1, 0, 0) : guess, result))
        return true;
    // Two spheres of radius 0.5 are points to the solver; 0.9 apart they overlap, as 0.9 is less
    // than 0.5 + 0.5.
    return result.distance <= a.getMargin() + b.getMargin(); // the solver knows forms without their rounding
}

// A mesh is tested in its own space: the form is brought there and compared with the triangles
// near its box.
bool PhysicsWorld::Overlap(const btConvexShape &form, const btTransform &place, const Collider::Shape &shape) {
    if (!shape.IsMesh()) return ConvexOverlap(form, place, shape.Convex(), shape.place);
    struct AnyTriangle : btTriangleCallback {
        const btConvexShape *form;
        btTransform place;
        bool found = false;
        void processTriangle(btVector3 *corners, int, int) override {
            // The library goes on through the remaining triangles, so they are skipped here once
            // one has been found.
            if (found) return;
            btTriangleShape triangle(corners[0], corners[1], corners[2]);
            triangle.setMargin(0);
            found = ConvexOverlap(*form, place, triangle, btTransform::getIdentity());
        }
    } any;
    any.form = &form;
    any.place = shape.place.inverse() * place;
    btVector3 low, high;
    form.getAabb(any.place, low, high);
    static_cast<const btConcaveShape &>(*shape.form).processAllTriangles(&any, low, high);
    return any.found;
}

// At least one side must be convex; two meshes count as not overlapping.
bool PhysicsWorld::Overlap(const Collider::Shape &a, const Collider::Shape &b) {
    if (!a.IsMesh()) return Overlap(a.Convex(), a.place, b);
    return !b.IsMesh() && Overlap(b.Convex(), b.place, a);
}

// `found` runs in the middle of a walk through a tree, so it must leave the trees alone; `Found`
// collects first and sorts later.
void PhysicsWorld::Overlapping(const Search &search, const btConvexShape &form, const btTransform &place,
    const std::function<void(Collider::Shape &)> &found) {
    Catch();
    btVector3 low, high;
    form.getAabb(place, low, high);
    const btDbvtVolume bounds = btDbvtVolume::FromMM(low, high);
    auto visit = [&](Collider::Shape &shape) {
        if (search.Wants(shape) && Intersect(bounds, shape.bounds) && Overlap(form, place, shape)) found(shape);
    };
    InBounds(standing.m_root, bounds, visit);
    InBounds(moving.m_root, bounds, visit);
    if (!search.mover) InBounds(triggers.m_root, bounds, visit);
}

// For the game

/// A capsule between two points, and its place.
static btCapsuleShape CapsuleBetween(Vec3 end1, Vec3 end2, float radius, Quat &turn) {
    // The ends are the centres of the two round caps, as the library measures height without them:
    // ends 2 apart with radius 0.5 give a capsule 3 long. Equal ends give an upright one of height
    // 0, which is a sphere.
    const Vec3 axis = end2 - end1;
    turn = FromToRotation(Up, Length(axis) > 0 ? axis : Up);
    return {radius, Length(axis)};
}

static std::vector<Collider *> Found(
    const btConvexShape &form, Vec3 at, Quat turn, LayerMask layers, Triggers triggers) {
    std::vector<Collider::Shape *> shapes;
    Search search;
    search.layers = layers;
    search.triggers = triggers;
    PhysicsWorld::Get().Overlapping(
        search, form, ToBullet(Pose{at, turn}), [&](Collider::Shape &shape) { shapes.push_back(&shape); });
    std::sort(shapes.begin(), shapes.end(),
        [](const auto *a, const auto *b) { return a->number < b->number; }); // the tree's order changes
    std::vector<Collider *> colliders;
    for (Collider::Shape *shape : shapes)
        colliders.push_back(&shape->owner);
    return colliders;
}

Hit Physics::Ray(Vec3 from, Vec3 direction, float length, LayerMask layers, Triggers triggers) {
    return PhysicsWorld::Get().Cast({layers, triggers}, from, direction, length);
}

std::vector<Hit> Physics::RayAll(Vec3 from, Vec3 direction, float length, LayerMask layers, Triggers triggers) {
    std::vector<Hit> all;
    PhysicsWorld::Get().Cast({layers, triggers}, from, direction, length, nullptr, NoRotation, &all);
    return all;
}

// `Cast` normalizes the direction. Two equal points give length 0 and so no hit.
Hit Physics::Line(Vec3 from, Vec3 to, LayerMask layers, Triggers triggers) {
    return Ray(from, to - from, Distance(from, to), layers, triggers);
}

Hit Physics::SweepSphere(Vec3 from, float radius, Vec3 direction, float length, LayerMask layers, Triggers triggers) {
    const btSphereShape form(radius);
    return PhysicsWorld::Get().Cast({layers, triggers}, from, direction, length, &form);
}

Hit Physics::SweepBox(
    Vec3 from, Vec3 halfSize, Quat rotation, Vec3 direction, float length, LayerMask layers, Triggers triggers) {
    // A flat box is given at least a millimetre to each side.
    const btBoxShape form(ToBullet(glm::max(halfSize, Vec3(0.001f))));
    return PhysicsWorld::Get().Cast({layers, triggers}, from, direction, length, &form, rotation);
}

Hit Physics::SweepCapsule(
    Vec3 end1, Vec3 end2, float radius, Vec3 direction, float length, LayerMask layers, Triggers triggers) {
    Quat turn;
    const btCapsuleShape form = CapsuleBetween(end1, end2, radius, turn);
    return PhysicsWorld::Get().Cast({layers, triggers}, (end1 + end2) / 2.0f, direction, length, &form, turn);
}

std::vector<Collider *> Physics::InSphere(Vec3 centre, float radius, LayerMask layers, Triggers triggers) {
    return Found(btSphereShape(radius), centre, NoRotation, layers, triggers);
}

std::vector<Collider *> Physics::InBox(Vec3 centre, Vec3 halfSize, Quat rotation, LayerMask layers, Triggers triggers) {
    btBoxShape form(ToBullet(glm::max(halfSize, Vec3(0.001f))));
    // The margin rounds the corners in `ConvexOverlap` while the outer size stays, so a small one
    // makes the box sharper. The minimum keeps a margin that is already smaller.
    form.setMargin(std::min(form.getMargin(), 0.004f));
    return Found(form, centre, rotation, layers, triggers);
}

std::vector<Collider *> Physics::InCapsule(Vec3 end1, Vec3 end2, float radius, LayerMask layers, Triggers triggers) {
    Quat turn;
    const btCapsuleShape form = CapsuleBetween(end1, end2, radius, turn);
    return Found(form, (end1 + end2) / 2.0f, turn, layers, triggers);
}

}
