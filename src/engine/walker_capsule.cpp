#include "engine/physics_world.h"

#include "engine/time.h"

#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

namespace engine {

/// One move: the capsule's centre on its way, and what it has touched.
class Walk {
public:
    // `half` is at least the radius, so the cylinder between the round ends cannot get a negative
    // length: height 1 with radius 0.6 becomes a ball.
    Walk(WalkerCapsule &capsule, PhysicsWorld &world)
        : capsule(capsule), world(world), scale(glm::abs(capsule.Object().WorldScale())),
          radius(capsule.Radius() * std::max(scale.x, scale.z)), half(std::max(capsule.Height() * scale.y / 2, radius)),
          form(radius, 2 * (half - radius)), walkable(std::cos(capsule.slopeLimit * ToRadians)),
          at(capsule.Object().ToWorld(capsule.Centre())) {
        search.mover = capsule.shape.get();
    }

    bool Go(Vec3 displacement, bool wasGrounded) {
        going = displacement;
        GetOut();
        // Up comes before sideways, so that a jump can clear an edge in the same move, and down
        // comes last to find the ground at the new place.
        if (displacement.y > 0) Slide(Up * displacement.y, false);
        const Vec3 side = Flat(displacement);
        float down = std::max(-displacement.y, 0.0f);
        if (SquaredLength(side) > 1e-12f) {
            // Steps are climbed from the ground and not while rising. A StepUp that fails has put
            // everything back, so the plain slide starts from the same place.
            if (!wasGrounded || displacement.y > 0 || !StepUp(side)) Slide(side, true);
        }
        // Runs even with nothing to fall, since this is what finds out whether it stands.
        return Sink(down);
    }

    /// Away from whatever it lies in, but not into the ground or a wall beside that.
    void GetOut() {
        // Each round leaves the deepest overlap. That may press it into a neighbour, hence several
        // rounds, with an end to them when it is wedged in.
        for (int round = 0; round < 4; round++) {
            Vec3 push = Zero;
            float deepest = 0.001f;
            const btTransform place(btQuaternion::getIdentity(), ToBullet(at));
            world.Overlapping(search, form, place, [&](Collider::Shape &shape) {
                Vec3 away;
                const float depth = Depth(shape, place, away);
                if (depth <= deepest) return;
                deepest = depth;
                push = away * depth;
            });
            if (push == Zero) return;
            Hit hit;
            // `away` has length one, so dividing by the depth gives back the direction. Advance
            // casts, which keeps the push from going through a wall.
            Advance(push / deepest, deepest, hit);
        }
    }

    /// Along a way, round what stands in it. `level`: what is too steep counts as a wall.
    void Slide(Vec3 way, bool level) {
        const Vec3 wanted = way;
        std::array<Vec3, 4> walls;
        for (std::size_t count = 0; count < walls.size(); count++) {
            const float length = Length(way);
            if (length < 1e-5f) return;
            Hit hit;
            const float gone = Advance(way / length, length, hit);
            if (!hit) return;
            Touch(hit);
            // What is left of the way: 4 of 10 made leaves 6.
            way *= 1 - gone / length;
            Vec3 wall = hit.normal;
            if (level && hit.normal.y < walkable) {
                // The wall is taken as upright, so the capsule slides beside a steep slope instead
                // of up it. A flat ceiling leaves no sideways part, and the slide ends.
                wall = Normalized(Flat(wall));
                if (wall == Zero) return;
            }
            walls[count] = wall;
            way = ProjectOnPlane(way, wall);
            for (std::size_t other = 0; other < count; other++) {
                if (glm::dot(way, walls[other]) >= -1e-5f) continue;
                // Bent off the new wall, the way runs into an earlier one, and both can be
                // followed just along the line where they meet. For two upright walls that line is
                // vertical, so a level way ends there.
                const Vec3 crease = Normalized(glm::cross(wall, walls[other]));
                way = crease * glm::dot(way, crease); // in a corner, along it
                for (std::size_t third = 0; third < count; third++)
                    if (glm::dot(way, walls[third]) < -1e-4f) return;
            }
            if (glm::dot(way, wanted) <= 0) return; // never back: that would tremble
        }
    }

    /// Over a low step: up, along, down again. False when that leads nowhere.
    bool StepUp(Vec3 side) {
        const Vec3 start = at;
        // Kept so that a failed step also forgets what it touched.
        const std::size_t touched = touches.size();
        Hit hit;
        // Under a low ceiling this is less than the step height; going down by the same amount
        // brings it back to the old level.
        const float lifted = Advance(Up, capsule.stepHeight, hit);
        Slide(side, true);
        Advance(-Up, lifted, hit);
        // Down on something too steep, or higher than a step: as if there had been no step.
        const float feet = start.y - half - capsule.Skin();
        // Nothing below is fine as well, since Sink follows. With feet at 0 and a step height of
        // 0.3, a ledge at 0.3 is climbed and one at 0.35 is refused.
        if (!hit || (IsWalkable(hit) && hit.point.y - feet <= capsule.stepHeight + 0.01f)) {
            if (hit) Touch(hit);
            const Vec3 over = at, ahead = Normalized(side);
            if (glm::dot(over - start, ahead) > Length(side) / 2) return true;
            at = start; // a lintel stops who lifts his feet, but not who just walks on
            Slide(side, true);
            // Of the two tries the one that got farther ahead counts; on a tie the stepped one
            // stays.
            if (glm::dot(at - over, ahead) <= 0) at = over;
            return true;
        }
        at = start;
        touches.resize(touched);
        return false;
    }

    /// Down until it stands. True when it does.
    bool Sink(float down) {
        Vec3 way = -Up * std::max(down, 0.0f);
        constexpr float reach = 0.01f; // what is so close below is stood on
        for (int round = 0; round < 4; round++) {
            const float length = Length(way);
            Hit hit;
            const Vec3 direction = length > 1e-5f ? way / length : -Up;
            // Looks at least `reach` ahead but moves no more than `length`, so ground just below
            // is noticed without pulling the capsule down.
            const float gone = Advance(direction, std::max(length, reach), hit, length);
            if (!hit) return false;
            Touch(hit);
            if (IsWalkable(hit)) return true;
            // On something too steep with no fall left to spend: it touches but does not stand.
            if (length < 1e-5f) return false;
            const Vec3 before = way * (1 - gone / length);
            // The rest of the fall is bent along the slope, so it slides down what is too steep.
            way = ProjectOnPlane(before, hit.normal);
            if (round > 0 && Length(way) < 0.05f * length) return true; // stuck between steep walls
        }
        return false;
    }

    struct Touched {
        Ref<Collider> other;
        Vec3 point, normal;
    };
    std::vector<Touched> touches;
    Vec3 At() const { return at; }

private:
    /// Moves until the gap to what lies ahead is the skin. Returns the way made; `hit` is none when nothing was met.
    float Advance(Vec3 direction, float length, Hit &hit, float most = 1e9f) {
        const float skin = std::max(capsule.Skin(), 0.002f);
        // Looks farther than it goes, because at a slant the skin is up to four times as long
        // along the way as across it.
        hit = world.Cast(search, at, direction, length + 4 * skin, &form);
        float free = length;
        if (hit) {
            const float facing = std::clamp(-glm::dot(hit.normal, direction), 0.25f, 1.0f);
            // With a skin of 0.02 and a wall met at a facing of 0.5, it stops 0.04 short along the
            // way, which is 0.02 from the wall. When already closer it stays and does not move
            // back.
            free = std::max(hit.distance - skin / facing, 0.0f);
            if (free >= length) {
                free = length;
                hit = {};
            }
        }
        // Caps the way but leaves `hit` as it is, which Sink relies on to see ground it does not
        // move to.
        free = std::min(free, most);
        at += direction * free;
        return free;
    }

    /// Whether one can stand on what was hit. At a step's edge the rounded capsule reports a steep normal: ask the
    /// surface behind it.
    bool IsWalkable(const Hit &hit) {
        if (hit.normal.y >= walkable) return true;
        if (hit.normal.y <= 0.01f) return false;
        // Against the normal, so a little way in over the step. A cast without a form then looks
        // from 0.05 above to 0.05 below, and the surface has to be within 0.03 of the height that
        // was hit.
        const Vec3 behind = hit.point - Normalized(Flat(hit.normal)) * 0.02f;
        const Hit top = world.Cast(search, behind + Up * 0.05f, -Up, 0.1f);
        return top && top.normal.y >= walkable && std::abs(top.point.y - hit.point.y) < 0.03f;
    }

    // How deep the capsule lies in a shape, with `away` as the direction out. The result may be
    // negative when they are apart, so callers compare it with a threshold.
    float Depth(const Collider::Shape &shape, const btTransform &place, Vec3 &away) {
        auto depth = [&](const btConvexShape &other, const btTransform &otherPlace, Vec3 &normal) {
            btGjkEpaSolver2::sResults result;
            btVector3 guess = otherPlace.getOrigin() - place.getOrigin();
            // The solver needs a direction to start from, and two shapes with the same centre give
            // none.
            if (guess.fuzzyZero()) guess = btVector3(0, 1, 0);
            const float round = form.getMargin() + other.getMargin();
            if (btGjkEpaSolver2::Distance(&form, place, &other, otherPlace, guess, result)) {
                normal = Normalized(ToVec(result.witnesses[0] - result.witnesses[1]));
                // Distance measures between the shapes without their margins, and a capsule's
                // margin is its radius. Margins of 0.34 together and a gap of 0.3 mean an overlap
                // of 0.04.
                return round - result.distance;
            }
            if (!btGjkEpaSolver2::Penetration(&form, place, &other, otherPlace, guess, result)) return 0.0f;
            normal = Normalized(ToVec(result.witnesses[1] - result.witnesses[0])); // out by the shortest way
            return std::abs(result.distance) + round;
        };
        if (!shape.IsMesh()) return depth(shape.Convex(), shape.place, away);
        // A mesh is no convex shape, so each triangle near the capsule is measured by itself and
        // the deepest one counts.
        struct Deepest : btTriangleCallback {
            std::function<float(const btConvexShape &, const btTransform &, Vec3 &)> depth;
            btTransform place;
            btVector3 centre;
            Vec3 away = Zero;
            float most = 0;
            bool mirrored = false;
            void processTriangle(btVector3 *corners, int, int) override {
                const btVector3 a = place * corners[0], b = place * corners[1], c = place * corners[2];
                // A mirrored mesh has its corners running the other way round, which would turn
                // front into back.
                btVector3 front = (b - a).cross(c - a) * (mirrored ? -1.0f : 1.0f);
                if ((centre - a).dot(front) < 0) return; // from behind it is no obstacle
                btTriangleShape triangle(a, b, c);
                triangle.setMargin(0);
                Vec3 normal;
                const float found = depth(triangle, btTransform::getIdentity(), normal);
                if (found <= most) return;
                most = found;
                away = normal;
            }
        } deepest;
        deepest.depth = depth;
        deepest.place = shape.place;
        deepest.centre = place.getOrigin();
        // An odd number of negative scales mirrors; two of them are just a turn.
        deepest.mirrored = shape.scale.x * shape.scale.y * shape.scale.z < 0;
        btVector3 low, high;
        // The box is wanted in the mesh's own space, whereas the corners are brought into the
        // world above.
        form.getAabb(shape.place.inverse() * place, low, high);
        static_cast<const btConcaveShape &>(*shape.form).processAllTriangles(&deepest, low, high);
        away = deepest.away;
        return deepest.most;
    }

    void Touch(const Hit &hit) {
        // One entry for each collider, with the place where it was first met.
        for (const Touched &one : touches)
            if (one.other == hit.collider) return;
        touches.push_back({hit.collider, hit.point, hit.normal});
    }

    WalkerCapsule &capsule;
    PhysicsWorld &world;
    Search search;
    // Members are initialised in this order: `radius` needs `scale`, `half` needs `radius`, and
    // `form` needs both. Do not rearrange them.
    Vec3 scale;
    float radius, half;
    btCapsuleShape form;
    // A cosine, to be compared with the normal's y: a limit of 60 degrees gives 0.5, and a larger
    // y is flatter ground.
    float walkable;
    Vec3 at, going = Zero;
};

WalkerCapsule::WalkerCapsule() : pushed(std::make_unique<Pushed>()) { shape->walker = this; }

WalkerCapsule::~WalkerCapsule() {
    PhysicsWorld *world = PhysicsWorld::Existing();
    if (world) std::erase(world->walkers, this);
    // Has to leave the world before `pushed` frees the body, or Bullet would keep a pointer to
    // nothing.
    if (world && pushed->bullet) world->bullet->removeRigidBody(pushed->bullet.get());
}

bool WalkerCapsule::Move(Vec3 displacement) {
    // One sum tests all three, since a NaN or an infinity in any of them makes it not finite.
    if (!IsActiveAndEnabled() || !std::isfinite(displacement.x + displacement.y + displacement.z)) return false;
    PhysicsWorld &world = PhysicsWorld::Get();
    world.Catch();
    shape->layer = Object().Layer();
    Walk walk(*this, world);
    const Vec3 start = walk.At();
    const bool touchesGround = walk.Go(displacement, grounded);
    const Vec3 way = walk.At() - start;
    if (way != Zero) Object().SetPosition(Position() + way);
    // From the way made, not the way asked for: 0.04 in a frame of 0.02 is a speed of 2, even if
    // 0.1 was wanted. The lower bound avoids dividing by zero.
    velocity = way / std::max(Time::Delta(), 1e-4f);

    if (Lifecycle::Listens(Object(), hook::CapsuleTouch)) {
        for (const Walk::Touched &one : walk.touches) {
            Lifecycle::Tell(Object(), hook::CapsuleTouch, [&](Component &told) {
                if (one.other) told.OnCapsuleTouch({one.other.Get(), one.point, one.normal, Normalized(displacement)});
            });
        }
    }
    // Set after the listeners were told, so during their calls it still holds the result of the
    // move before.
    grounded = touchesGround;
    return touchesGround;
}

void WalkerCapsule::SetHeight(float to) {
    if (height == to) return;
    height = to;
    Rebuild();
}

void WalkerCapsule::SetRadius(float to) {
    if (radius == to) return;
    radius = to;
    Rebuild();
}

void WalkerCapsule::SetCentre(Vec3 to) {
    if (centre == to) return;
    centre = to;
    Rebuild();
}

void WalkerCapsule::SetDetectCollisions(bool on) {
    if (detected == on) return;
    detected = on;
    if (on) shape->life++;
    PhysicsWorld::Get().Note(*shape);
}

// What bodies bump into: a light body of the same form, which is put back to the capsule before each step.

void PhysicsWorld::SetWalker(WalkerCapsule &walker, bool on) {
    WalkerCapsule::Pushed &pushed = *walker.pushed;
    // Undone first in either case, so switching on twice leaves one entry and one body.
    std::erase(walkers, &walker);
    if (pushed.bullet) bullet->removeRigidBody(pushed.bullet.get());
    pushed.bullet.reset();
    pushed.velocity = Zero;
    if (!on) return;
    constexpr float kilograms = 80;
    // No inertia means that Bullet does not turn it, so it stays upright. Bullet keeps just the
    // pointer to the form, which must outlive the body.
    pushed.bullet = std::make_unique<btRigidBody>(kilograms, nullptr, walker.shape->form.get(), btVector3(0, 0, 0));
    btRigidBody &body = *pushed.bullet;
    body.setUserPointer(walker.shape.get());
    body.setUserIndex(2);
    body.setFlags(BT_DISABLE_WORLD_GRAVITY);
    body.setCollisionFlags(btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK);
    // Bodies push it sideways, not up or down.
    body.setLinearFactor(btVector3(1, 0, 1));
    body.setWorldTransform(walker.shape->place);
    bullet->addRigidBody(&body);
    walkers.push_back(&walker);
}

void PhysicsWorld::PrepareWalker(WalkerCapsule &walker) {
    WalkerCapsule::Pushed &pushed = *walker.pushed;
    // A push fades by a fifth each time, 1 to 0.8 to 0.64, and ends once it is slower than 0.1.
    pushed.velocity = SquaredLength(pushed.velocity) < 0.01f ? Zero : pushed.velocity * 0.8f;
    btRigidBody &body = *pushed.bullet;
    // Neither pushed nor out of place: left alone, so that the body can fall asleep.
    if (pushed.velocity == Zero &&
        (body.getWorldTransform().getOrigin() - walker.shape->place.getOrigin()).length2() < 1e-8f)
        return;
    body.setWorldTransform(walker.shape->place);
    body.setInterpolationWorldTransform(walker.shape->place);
    body.setLinearVelocity(ToBullet(pushed.velocity));
    body.activate(true);
}

void PhysicsWorld::PushWalker(WalkerCapsule &walker) {
    WalkerCapsule::Pushed &pushed = *walker.pushed;
    pushed.velocity = Zero;
    if (!walker.givesWay) return;
    pushed.velocity = Flat(ToVec(pushed.bullet->getLinearVelocity()));
    // How far the step carried the body away from the capsule.
    const Vec3 push = Flat(ToVec(pushed.bullet->getWorldTransform().getOrigin() - walker.shape->place.getOrigin()));
    if (SquaredLength(push) < 1e-8f) return;
    Walk walk(walker, *this);
    const Vec3 start = walk.At();
    // Slid rather than set, so a push cannot carry the walker through a wall. Ground state,
    // velocity and listeners are left out of it.
    walk.Slide(push, true);
    walker.Object().SetPosition(walker.Position() + walk.At() - start);
}

}
