/*
 * Turns colliders into Bullet forms and answers where they are. Setters that change a form only
 * mark it stale and note it with the PhysicsWorld; PlaceOf and MakeForm then derive place, scale
 * and form from the object and the kind of collider. Questions go through Now, which lets the
 * world catch up and builds the form on the spot for a collider that is off. Triangle meshes are
 * costly to prepare, so colliders share them through a table with a lock.
 */
#include "engine/physics_world.h"

#include <BulletCollision/CollisionShapes/btShapeHull.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

namespace engine {

// Meshes

CookedMesh::CookedMesh(std::shared_ptr<const Mesh> from) : mesh(std::move(from)), vertices(mesh->positions) {
    for (const auto &part : mesh->parts)
        corners.insert(corners.end(), part.begin(), part.end());
    // Without triangles there is no form, so callers check the triangle count first.
    if (corners.empty()) return;
    // Bullet copies neither corners nor vertices but keeps pointers to them: both must stay
    // unchanged, and the arrays alive, as long as the form is used.
    arrays = std::make_unique<btTriangleIndexVertexArray>(static_cast<int>(corners.size() / 3), corners.data(),
        3 * static_cast<int>(sizeof(int)), static_cast<int>(vertices.size()), &vertices[0].x,
        static_cast<int>(sizeof(Vec3)));
    form = std::make_unique<btBvhTriangleMeshShape>(arrays.get(), true);
    form->setMargin(0); // else everything floats above it
}

static std::mutex cookedLock; // pieces of the city are prepared by jobs
// Weak, so the table keeps nothing alive. A cooked mesh holds its mesh, so as long as an entry
// lives no other mesh can have the same address.
static std::map<std::pair<const Mesh *, std::uint64_t>, std::weak_ptr<CookedMesh>> cookedMeshes;

std::shared_ptr<CookedMesh> CookedMesh::Known(const std::shared_ptr<const Mesh> &mesh) {
    const std::lock_guard lock(cookedLock);
    const auto found = cookedMeshes.find({mesh.get(), mesh->Version()});
    return found == cookedMeshes.end() ? nullptr : found->second.lock();
}

// Cooking happens outside the lock, so other threads need not wait. Two may cook the same mesh at
// once; both results work, and the later one stays in the table.
std::shared_ptr<CookedMesh> CookedMesh::Of(const std::shared_ptr<const Mesh> &mesh) {
    if (std::shared_ptr<CookedMesh> known = Known(mesh)) return known;
    auto cooked = std::make_shared<CookedMesh>(mesh);
    const std::lock_guard lock(cookedLock);
    // Entries whose mesh is gone are swept out only when the table has grown large.
    if (cookedMeshes.size() > 1000)
        std::erase_if(cookedMeshes, [](const auto &entry) { return entry.second.expired(); });
    cookedMeshes[{mesh.get(), mesh->Version()}] = cooked;
    return cooked;
}

// The caller must hold on to the result until a collider has taken it, or the work is lost.
std::shared_ptr<const void> MeshCollider::Prepare(const std::shared_ptr<const Mesh> &mesh) {
    return mesh && mesh->TriangleCount() > 0 ? CookedMesh::Of(mesh) : nullptr;
}

// Colliders

static std::uint32_t colliderCount = 0;

Collider::Collider() : shape(std::make_unique<Shape>(*this, ++colliderCount)) {}

Collider::~Collider() {
    if (PhysicsWorld *world = PhysicsWorld::Existing()) world->Forget(*this);
}

void Collider::OnEnabled() {
    // A new number sets this stay apart from the last one, even if the collider was off only for a
    // moment.
    shape->life++;
    PhysicsWorld::Get().Note(*shape);
}

void Collider::OnDisabled() { PhysicsWorld::Get().Note(*shape); }

void Collider::OnDestroyed() {
    PhysicsWorld &world = PhysicsWorld::Get();
    world.Catch(); // whole scenes go at once: all that was just switched off is taken out together
    world.Forget(*this);
}

void Collider::OnPlaceChanged() {
    PhysicsWorld &world = PhysicsWorld::Get();
    // Colliders without a body have nothing to carry them and are noted even while the world
    // writes.
    if (world.writing && shape->body) return; // its body carries it
    world.Note(*shape);
}

void Collider::Rebuild() {
    shape->formStale = true;
    PhysicsWorld::Get().Note(*shape);
}

void Collider::SetTrigger(bool on) {
    if (trigger == on) return;
    trigger = on;
    // MakeForm treats triggers differently too, so the form is made anew below.
    shape->life++; // it begins anew
    Rebuild();
}

void Collider::SetTarget(bool on) { target = on; }
void Collider::SetSurface(std::shared_ptr<Surface> to) { surface = std::move(to); }

Body *Collider::GetBody() const {
    Body *body = PhysicsWorld::Get().BodyAbove(Object());
    return body ? body : Object().GetAbove<Body>(); // one that is off as well
}

SceneObject &Collider::Owner() const {
    Body *body = GetBody();
    return body ? body->Object() : Object();
}

void MeshCollider::SetMesh(std::shared_ptr<const Mesh> to, bool convexHull) {
    mesh = std::move(to);
    convex = convexHull;
    // Known only looks up and never cooks. If nothing is prepared this is null, and MakeForm cooks
    // when it needs the triangles.
    if (mesh && !convex) shape->cooked = CookedMesh::Known(mesh); // kept, though it may be switched on much later
    Rebuild();
}

// Forms

/// Turn and scale of an object's matrix. What is mirrored gets a negative x.
static btMatrix3x3 Split(const Mat4 &matrix, Vec3 &scale) {
    Vec3 axes[3];
    for (int i = 0; i < 3; i++) {
        axes[i] = Vec3(matrix[i]);
        scale[i] = glm::length(axes[i]);
    }
    // An axis flattened to nothing follows from the others.
    for (int i = 0; i < 3; i++) {
        if (scale[i] > 1e-6f)
            axes[i] /= scale[i];
        else
            axes[i] = glm::cross(axes[(i + 1) % 3], axes[(i + 2) % 3]);
    }
    // A turn cannot mirror, so the mirroring moves into the scale. A y scale of -2 alone comes out
    // as a half turn about z with the scale (-1, 2, 1), which is the same matrix.
    if (glm::dot(glm::cross(axes[0], axes[1]), axes[2]) < 0) {
        axes[0] = -axes[0];
        scale.x = -scale.x;
    }
    // Leaning axes, of a turned thing below an unevenly scaled one, are put upright.
    axes[1] = Normalized(axes[1] - axes[0] * glm::dot(axes[0], axes[1]));
    // With two axes lost no turn can be told.
    if (SquaredLength(axes[1]) < 0.5f || SquaredLength(axes[0]) < 0.5f) return btMatrix3x3::getIdentity();
    axes[2] = glm::cross(axes[0], axes[1]);
    // By rows, so each axis fills a column.
    return {axes[0].x, axes[1].x, axes[2].x, axes[0].y, axes[1].y, axes[2].y, axes[0].z, axes[1].z, axes[2].z};
}

static std::unique_ptr<btCollisionShape> Capsule(float radius, float height, int axis) {
    // The height includes both round ends, but Bullet wants only the part between their centres:
    // height 1.8 and radius 0.3 leave 1.2. A height below two radii makes a ball.
    float middle = std::max(height - 2 * radius, 0.0f);
    if (axis == 0) return std::make_unique<btCapsuleShapeX>(radius, middle);
    if (axis == 2) return std::make_unique<btCapsuleShapeZ>(radius, middle);
    return std::make_unique<btCapsuleShape>(radius, middle);
}

// The scale goes into the points themselves, so the form needs none afterwards.
static std::unique_ptr<btCollisionShape> Hull(const Mesh &mesh, Vec3 scale) {
    auto hull = std::make_unique<btConvexHullShape>();
    for (Vec3 vertex : mesh.positions)
        hull->addPoint(ToBullet(vertex * scale), false);
    hull->recalcLocalAabb();
    constexpr int many = 32; // corners, above which a simpler hull does as well
    if (hull->getNumPoints() > many) {
        btShapeHull simple(hull.get());
        // A result of three corners or fewer has no volume, so the full hull is kept then.
        if (simple.buildHull(0) && simple.numVertices() > 3) {
            hull = std::make_unique<btConvexHullShape>(&simple.getVertexPointer()->x(), simple.numVertices());
        }
    }
    hull->setMargin(0.01f);
    return hull;
}

// Builds the form for the scale already stored in the shape. A mesh collider without triangles
// ends up with no form, and users must expect that.
void PhysicsWorld::MakeForm(Collider::Shape &shape, bool moving) {
    constexpr float thin = 0.001f;
    const Vec3 scale = shape.scale, size = glm::abs(scale);
    const Collider &owner = shape.owner;
    std::unique_ptr<btCollisionShape> form;
    if (const auto *box = dynamic_cast<const BoxCollider *>(&owner)) {
        // Bullet takes half sizes: a size of 2 scaled by 3 gives 3. The least thickness keeps a
        // flat box from vanishing.
        form = std::make_unique<btBoxShape>(ToBullet(glm::max(glm::abs(box->Size()) * size * 0.5f, Vec3(thin))));
        if (owner.trigger) form->setMargin(std::min(form->getMargin(), 0.004f)); // exact corners
    } else if (const auto *sphere = dynamic_cast<const SphereCollider *>(&owner)) {
        // A ball stays a ball under uneven scale and takes the largest: radius 0.5 with the scale
        // (1, 2, 3) gives 1.5.
        form = std::make_unique<btSphereShape>(std::max(sphere->Radius() * std::max({size.x, size.y, size.z}), thin));
    } else if (const auto *capsule = dynamic_cast<const CapsuleCollider *>(&owner)) {
        int axis = capsule->Axis();
        // Likewise the larger of the two scales across the axis sets the thickness.
        float wide = std::max(size[(axis + 1) % 3], size[(axis + 2) % 3]);
        form = Capsule(std::max(capsule->Radius() * wide, thin), capsule->Height() * size[axis], axis);
    } else if (const auto *walker = dynamic_cast<const WalkerCapsule *>(&owner)) {
        form = Capsule(std::max(walker->Radius() * std::max(size.x, size.z), thin), walker->Height() * size.y, 1);
    } else if (const auto *solid = dynamic_cast<const MeshCollider *>(&owner)) {
        const auto &mesh = solid->GetMesh();
        if (mesh && mesh->TriangleCount() > 0) {
            // Bullet's triangle meshes are for things that stand still, and being mere surfaces
            // they have no inside for a trigger to notice.
            if (solid->IsConvex() || owner.trigger || moving) {
                form = Hull(*mesh, scale);
            } else {
                // The scaled form has only a bare pointer to the shared one, so the shape holds
                // the cooked mesh as long as it uses it.
                shape.cooked = CookedMesh::Of(mesh);
                form = std::make_unique<btScaledBvhTriangleMeshShape>(shape.cooked->form.get(), ToBullet(scale));
                form->setMargin(0);
            }
        }
    }
    if (form) form->setUserPointer(&shape);
    // This frees the old form, so nothing in Bullet may still point to it.
    shape.form = std::move(form);
    shape.formStale = false;
}

static Vec3 LocalCentre(const Collider &collider) {
    if (const auto *box = dynamic_cast<const BoxCollider *>(&collider)) return box->Centre();
    if (const auto *sphere = dynamic_cast<const SphereCollider *>(&collider)) return sphere->Centre();
    if (const auto *capsule = dynamic_cast<const CapsuleCollider *>(&collider)) return capsule->Centre();
    if (const auto *walker = dynamic_cast<const WalkerCapsule *>(&collider)) return walker->Centre();
    // The vertices of a mesh already lie where they belong on the object.
    return Zero;
}

// The scale is handed back and not stored, so the caller can compare it with the one the form was
// made for.
btTransform PhysicsWorld::PlaceOf(Collider::Shape &shape, Vec3 &scale) {
    const SceneObject &object = shape.owner.Object();
    // The centre is read anew only together with the form, so a change of it has to go through
    // Rebuild.
    if (shape.formStale || !shape.form) shape.centre = LocalCentre(shape.owner);
    btMatrix3x3 turn = Split(object.Matrix(), scale);
    if (shape.walker) turn.setIdentity(); // always upright
    return btTransform(turn, ToBullet(object.ToWorld(shape.centre)));
}

// Where a collider is, also while it is off

/// The form at its present place.
static const Collider::Shape &Now(const Collider &collider) {
    Collider::Shape &shape = *collider.shape;
    PhysicsWorld &world = PhysicsWorld::Get();
    world.Catch();
    // While it is on, Catch has brought place and form up to date.
    if (shape.on) return shape;
    Vec3 scale;
    shape.place = PhysicsWorld::PlaceOf(shape, scale);
    if (shape.formStale || !shape.form || scale != shape.scale) {
        shape.scale = scale;
        // Taken as not moving, so a mesh shows its triangles even below a moving body.
        world.MakeForm(shape, false);
        shape.formStale = true; // whoever switches it on decides again
    }
    return shape;
}

Box Collider::Bounds() const {
    const Shape &now = Now(*this);
    // Without a form the bounds shrink to the object's position.
    if (!now.form) return {Position(), Position()};
    btVector3 low, high;
    now.form->getAabb(now.place, low, high);
    return {ToVec(low), ToVec(high)};
}

/// Nearest point of a convex form; the point itself when it lies inside.
static Vec3 Nearest(const btConvexShape &form, const btTransform &place, Vec3 point) {
    if (form.getShapeType() == BOX_SHAPE_PROXYTYPE) {
        btVector3 half = static_cast<const btBoxShape &>(form).getHalfExtentsWithMargin(),
                  local = place.invXform(ToBullet(point));
        // Each coordinate is clamped in the box's own axes: with half sizes of 1, (3, 0.5, -2)
        // becomes (1, 0.5, -1), and a point inside stays as it is.
        local.setMax(-half);
        local.setMin(half);
        return ToVec(place * local);
    }
    btSphereShape dot(0);
    dot.setMargin(0);
    btGjkEpaSolver2::sResults result;
    btTransform at(btQuaternion::getIdentity(), ToBullet(point));
    // The point is a ball without size. No distance means that the two overlap, so the point is
    // inside.
    if (!btGjkEpaSolver2::Distance(&form, place, &dot, at, place.getOrigin() - at.getOrigin(), result)) return point;
    // The solver knows the form without its rounding.
    btVector3 way = at.getOrigin() - result.witnesses[0];
    float length = way.length(), margin = form.getMargin();
    // The rounding is added back towards the point: with a margin of 0.04 and the core 0.5 away,
    // the answer lies 0.04 out from the core. A point within the margin is inside, which also
    // keeps a length of 0 from dividing.
    return length <= margin ? point : ToVec(result.witnesses[0] + way * (margin / length));
}

// Keeps the best of all triangles it is shown. They come in the collider's own axes with the scale
// applied, so only the place is added.
struct NearestTriangle : btTriangleCallback {
    btTransform place;
    Vec3 point, nearest;
    float best = INFINITY;
    void processTriangle(btVector3 *corners, int, int) override {
        btTriangleShape triangle(corners[0], corners[1], corners[2]);
        triangle.setMargin(0);
        Vec3 candidate = Nearest(triangle, place, point);
        float distance = SquaredDistance(candidate, point);
        if (distance >= best) return;
        best = distance;
        nearest = candidate;
    }
};

Vec3 Collider::ClosestPoint(Vec3 point) const {
    const Shape &now = Now(*this);
    if (!now.form) return Position();
    if (!now.IsMesh()) return Nearest(now.Convex(), now.place, point);
    NearestTriangle search;
    search.place = now.place;
    // Without a nearer triangle the answer is the point itself.
    search.point = search.nearest = point;
    // Wide enough to let every triangle through, so the cost grows with the mesh.
    const btVector3 everywhere(1e9f, 1e9f, 1e9f);
    static_cast<const btConcaveShape &>(*now.form).processAllTriangles(&search, -everywhere, everywhere);
    return search.nearest;
}

bool Collider::Contains(Vec3 point) const {
    const Shape &now = Now(*this);
    // Nearest gives back a point that is inside, so a distance below 0.00001 counts as inside and
    // leaves room for rounding. A triangle mesh contains nothing.
    return now.form && !now.IsMesh() && SquaredDistance(Nearest(now.Convex(), now.place, point), point) < 1e-10f;
}

}
