/*
 * Finds the contact between a capsule and a single triangle by direct geometry. It looks for the
 * nearest points of the capsule's middle line and the triangle, and reports one contact from their
 * distance. Where that gives no clear direction, as when the line pierces the triangle, the work
 * goes to Bullet's general algorithm. MakesCapsulesOnTriangles supplies the factory through which
 * a dispatcher gets this algorithm.
 */
#include "engine/physics_world.h"

#include <BulletCollision/CollisionDispatch/btConvexConvexAlgorithm.h>
#include <BulletCollision/CollisionShapes/btCapsuleShape.h>

namespace engine {

namespace {

// A start and the whole way to the end: At(0) is the start, At(1) the end.
struct Segment {
    btVector3 from, way;
    btVector3 At(btScalar share) const { return from + way * share; }
};

/// Where two points lie on a capsule's middle line and on a triangle that are nearest to each other.
struct Nearest {
    btVector3 line{0, 0, 0}, ground{0, 0, 0};
    btScalar squared = BT_LARGE_FLOAT; // distance

    void Consider(const btVector3 &onLine, const btVector3 &onGround) {
        const btScalar distance = onLine.distance2(onGround);
        if (distance < squared) *this = {onLine, onGround, distance};
    }

    // Nearest points of two segments. The place on the line is found as if both had no ends, then
    // clamped; the edge answers to that, and the line once more to the edge. A line from (0,1,0)
    // along (2,0,0) and an edge from (1,0,-1) along (0,0,2) both give 0.5: points (1,1,0) and
    // (1,0,0), 1 apart.
    void Consider(const Segment &line_, const Segment &edge) {
        const btVector3 between = line_.from - edge.from;
        const btScalar a = line_.way.length2(), e = edge.way.length2(), b = line_.way.dot(edge.way),
                       c = line_.way.dot(between), f = edge.way.dot(between), turned = a * e - b * b;
        // Neither length is 0 here: processCollision has already sent away flat triangles and
        // capsules without a middle line.
        const auto share = [](btScalar way, btScalar length) {
            return btClamped(way / length, btScalar(0), btScalar(1));
        };
        // Parallel segments have no single nearest place, so it starts at 0 and the next two lines
        // settle it.
        btScalar onLine = turned > 1e-6f * a * e ? share(b * f - c * e, turned) : btScalar(0);
        const btScalar onEdge = share(b * onLine + f, e);
        onLine = share(b * onEdge - c, a);
        Consider(line_.At(onLine), edge.At(onEdge));
    }
};

/// People and what falls of them touch the ground in every step. The library's way for shapes of all kinds takes
/// several times as long.
class CapsuleOnTriangle : public btConvexConvexAlgorithm {
public:
    using btConvexConvexAlgorithm::btConvexConvexAlgorithm;

    // The first must be a capsule and the second a triangle; the casts do not check.
    void processCollision(const btCollisionObjectWrapper *one, const btCollisionObjectWrapper *other,
        const btDispatcherInfo &info, btManifoldResult *result) override {
        const auto &capsule = static_cast<const btCapsuleShape &>(*one->getCollisionShape());
        const auto &triangle = static_cast<const btTriangleShape &>(*other->getCollisionShape());
        const btTransform &place = one->getWorldTransform();
        const btVector3 half = place.getBasis().getColumn(capsule.getUpAxis()) * capsule.getHalfHeight();
        const Segment line{place.getOrigin() - half, half * 2};
        btVector3 corners[3];
        for (int i = 0; i < 3; i++)
            corners[i] = other->getWorldTransform() * triangle.m_vertices1[i];
        btVector3 normal = (corners[1] - corners[0]).cross(corners[2] - corners[0]);
        if (normal.fuzzyZero() || half.fuzzyZero()) return Usual(one, other, info, result);
        normal.normalize();
        const auto above = [&](const btVector3 &point) { return (point - corners[0]).dot(normal); };
        // A point counts as inside when it is on the inner side of all three edges, seen along the
        // normal; its height does not matter, and the edge itself belongs to it.
        const auto inside = [&](const btVector3 &point) {
            for (int i = 0; i < 3; i++)
                if ((corners[(i + 1) % 3] - corners[i]).cross(point - corners[i]).dot(normal) < 0) return false;
            return true;
        };

        const btVector3 ends[] = {line.from, line.from + line.way};
        const btScalar heights[] = {above(ends[0]), above(ends[1])};
        const btScalar reach = capsule.getRadius() + triangle.getMargin();
        // The ends lie on different sides of the plane, or one lies in it.
        const bool through = heights[0] * heights[1] <= 0;
        // Contacts are kept a little before they touch. With radius 0.3, no margin and a threshold
        // of 0.02, nothing is reported once the nearer end is more than 0.32 away.
        if (!through && std::min(std::abs(heights[0]), std::abs(heights[1])) >
                            reach + result->getPersistentManifold()->getContactBreakingThreshold())
            return;
        // Heights of 0.3 and -0.1 cross the plane at a share of 0.75. If that point is in the
        // triangle the distance is 0 and shows no way out.
        if (through && inside(line.At(heights[0] / (heights[0] - heights[1])))) return Usual(one, other, info, result);

        // Unless the line pierces the triangle, the nearest pair is an end above the face or a
        // point on an edge, so these five candidates are enough.
        Nearest nearest;
        for (int i = 0; i < 2; i++)
            if (const btVector3 foot = ends[i] - normal * heights[i]; inside(foot)) nearest.Consider(ends[i], foot);
        for (int i = 0; i < 3; i++)
            nearest.Consider(line, {corners[i], corners[(i + 1) % 3] - corners[i]});
        const btScalar distance = std::sqrt(nearest.squared);
        if (distance < 1e-4f) return Usual(one, other, info, result);
        const btVector3 towards = (nearest.line - nearest.ground) / distance;
        // Bullet wants the direction from the triangle to the capsule, a point on the triangle's
        // surface and a depth that is negative when they overlap: a distance of 0.25 with a reach
        // of 0.3 gives -0.05.
        result->addContactPoint(towards, nearest.ground + towards * triangle.getMargin(), distance - reach);
    }

private:
    void Usual(const btCollisionObjectWrapper *one, const btCollisionObjectWrapper *other, const btDispatcherInfo &info,
        btManifoldResult *result) {
        btConvexConvexAlgorithm::processCollision(one, other, info, result);
    }
};

struct Maker : btConvexConvexAlgorithm::CreateFunc {
    using CreateFunc::CreateFunc;
    btCollisionAlgorithm *CreateCollisionAlgorithm(btCollisionAlgorithmConstructionInfo &info,
        const btCollisionObjectWrapper *one, const btCollisionObjectWrapper *other) override {
        // The dispatcher lends the memory and takes it back, so the object is built in place.
        void *room = info.m_dispatcher1->allocateCollisionAlgorithm(sizeof(CapsuleOnTriangle));
        return new (room) CapsuleOnTriangle(info.m_manifold, info, one, other, m_pdSolver, m_numPerturbationIterations,
            m_minimumPointsPerturbationThreshold);
    }
};

}

// The usual maker must be the one for convex pairs, which the cast does not check. Its solver is
// borrowed and must outlive the new maker.
std::unique_ptr<btCollisionAlgorithmCreateFunc> MakesCapsulesOnTriangles(btCollisionAlgorithmCreateFunc &usual) {
    return std::make_unique<Maker>(static_cast<btConvexConvexAlgorithm::CreateFunc &>(usual).m_pdSolver);
}

}
