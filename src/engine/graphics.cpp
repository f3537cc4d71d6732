/*
 * Keeps lists of the renderers, cameras, lights and other components that are on, and works out
 * what shows and where it is drawn. Components enter and leave the lists through their enable and
 * disable hooks. Refresh picks detail levels and copies bounds, mesh and nearness into the watched
 * entries; GiveWay and Judge read those copies and so rely on it having run, and TellSeen reports
 * what Judge found. DrawnMatrix looks up the corrections that TakeSmoothPoses last computed.
 */
#include "engine/graphics_world.h"

#include "engine/app.h"
#include "engine/drawing.h"
#include "engine/lifecycle.h"
#include "engine/smooth_follow.h"
#include "engine/time.h"

namespace engine {

// Renderers

void MeshRenderer::OnEnabled() { GraphicsWorld::Get().Add(*this); }
void MeshRenderer::OnDisabled() { GraphicsWorld::Get().Remove(*this); }

// Grows the list by repeating its last entry: with one material, OwnMaterial(2) makes three
// pointers to it and replaces only the third by a copy. The flag in `ownMaterials` lets later
// calls return that same copy; added entries start without it, so they are copied even where they
// repeat an own one. A negative part counts as 0.
Material &MeshRenderer::OwnMaterial(int part) {
    const std::size_t index = std::max(part, 0);
    if (materials.empty()) materials.push_back(std::make_shared<Material>());
    while (materials.size() <= index)
        materials.push_back(materials.back());
    ownMaterials.resize(std::max(ownMaterials.size(), materials.size()));
    if (!materials[index])
        materials[index] = std::make_shared<Material>();
    else if (!ownMaterials[index])
        materials[index] = std::make_shared<Material>(*materials[index]);
    ownMaterials[index] = true;
    return *materials[index];
}

static Box Transformed(const Box &box, const Mat4 &matrix) {
    const Vec3 centre = Vec3(matrix * Vec4(box.Centre(), 1)), half = box.Size() * 0.5f;
    // Absolute values make the result enclose the turned box: half sizes of 1, turned 45 degrees
    // about y, reach 0.71 + 0.71 = 1.41 along x and z.
    const Vec3 reach =
        glm::abs(Vec3(matrix[0])) * half.x + glm::abs(Vec3(matrix[1])) * half.y + glm::abs(Vec3(matrix[2])) * half.z;
    return {centre - reach, centre + reach};
}

Box MeshRenderer::Bounds() const {
    return mesh ? Transformed(mesh->Bounds(), Object().Matrix()) : Box{Position(), Position()};
}

// The first bone leads the others, also where a fall has carried them away from the object.
Box SkinnedRenderer::Bounds() const {
    if (!mesh || bones.empty() || !bones.front()) return MeshRenderer::Bounds();
    const Vec3 scale = glm::abs(Object().WorldScale());
    // Half the diagonal would just reach the corners of the mesh's box; 0.6 leaves a margin for
    // poses that stretch beyond it.
    const float reach = glm::length(mesh->Bounds().Size()) * 0.6f * std::max({scale.x, scale.y, scale.z});
    const Vec3 middle = bones.front()->Position();
    return {middle - Vec3(reach), middle + Vec3(reach)};
}

void DetailLevels::OnEnabled() { Join(GraphicsWorld::Get().details, this); }
void DetailLevels::OnDisabled() { Leave(GraphicsWorld::Get().details, this); }

// Cameras

void Camera::OnEnabled() { Join(GraphicsWorld::Get().cameras, this); }
void Camera::OnDisabled() { Leave(GraphicsWorld::Get().cameras, this); }

// Null only when the list is empty, since rank 0 is taken too if nothing better is there. Equal
// ranks go to the lower order, equal orders to the one earlier in the list.
Camera *Camera::Main() {
    Camera *best = nullptr;
    const auto rank = [](const Camera &camera) { // the tag counts most, then who draws the world on the screen
        return camera.Object().Tag() == "MainCamera" ? 2 : !camera.target && (camera.layers & 1) ? 1 : 0;
    };
    for (Camera *camera : GraphicsWorld::Get().cameras) {
        if (!best || rank(*camera) > rank(*best) || (rank(*camera) == rank(*best) && camera->order < best->order))
            best = camera;
    }
    return best;
}

Mat4 Camera::View() const {
    Mat4 placed = glm::mat4_cast(Rotation());
    placed[3] = Vec4(Position(), 1);
    return glm::inverse(placed);
}

static float AspectOf(const Camera &camera) {
    if (camera.aspect > 0) return camera.aspect;
    if (camera.target) return static_cast<float>(camera.target->Width()) / camera.target->Height();
    return static_cast<float>(std::max(App::ScreenWidth(), 1)) / std::max(App::ScreenHeight(), 1);
}

// Depth runs from -1 at the near plane to 1 at the far one, with z pointing forwards: in
// perspective w equals z, so z = nearest gives -nearest / nearest. The far plane is held at least
// 0.01 behind the near one, or the divisor could reach 0.
Mat4 Camera::Projection() const {
    const float width = AspectOf(*this), nearest = nearPlane, farthest = std::max(farPlane, nearPlane + 0.01f);
    Mat4 projection(0);
    if (orthographic) {
        const float half = std::max(orthographicSize, 1e-4f);
        projection[0][0] = 1 / (half * width);
        projection[1][1] = 1 / half;
        projection[2][2] = 2 / (farthest - nearest);
        projection[3][2] = -(farthest + nearest) / (farthest - nearest);
        projection[3][3] = 1;
    } else {
        // 60 degrees give 1 / tan(30) = 1.73; the clamp keeps the halved angle away from 0 and 90,
        // where this breaks down.
        const float zoom = 1 / std::tan(std::clamp(fieldOfView, 1.0f, 179.0f) * ToRadians / 2);
        projection[0][0] = zoom / width;
        projection[1][1] = zoom;
        projection[2][2] = (farthest + nearest) / (farthest - nearest);
        projection[2][3] = 1;
        projection[3][2] = -2 * farthest * nearest / (farthest - nearest);
    }
    return projection;
}

Vec3 Camera::ToViewport(Vec3 worldPoint) const {
    const Vec4 seen = View() * Vec4(worldPoint, 1);
    const Vec4 projected = Projection() * seen;
    // In perspective w is negative behind the eye, which mirrors x and y, so a caller has to check
    // the sign of z before using them.
    const float divisor = std::abs(projected.w) > 1e-6f ? projected.w : 1e-6f;
    return {projected.x / divisor * 0.5f + 0.5f, projected.y / divisor * 0.5f + 0.5f, seen.z};
}

bool Camera::Sees(const Box &box) const { return Frustum(Projection() * View()).Sees(box.Centre(), box.Size() * 0.5f); }

// Lights and effects

void Light::OnEnabled() { Join(GraphicsWorld::Get().lights, this); }
void Light::OnDisabled() { Leave(GraphicsWorld::Get().lights, this); }

static const bool smoothMotionIsLast = (SetHookOrder<SmoothMotion>(1000), true); // after whatever moves the object

void SmoothMotion::OnEnabled() {
    // Both start at the present place, or the object would glide in from where it stood when it
    // was last on.
    before = latest = {Position(), Rotation()};
    Join(GraphicsWorld::Get().smoothMotions, this);
}
void SmoothMotion::OnDisabled() { Leave(GraphicsWorld::Get().smoothMotions, this); }

void SmoothMotion::OnStep() {
    before = latest;
    latest = {Position(), Rotation()};
}

Environment &Environment::Get() {
    static Environment environment;
    return environment;
}

// The world

Frustum::Frustum(const Mat4 &matrix) {
    // A point is inside while -w <= x <= w, and likewise for y, so row 3 plus or minus row 0 or 1
    // gives the side planes; glm stores columns, hence the transpose. The last plane is the far
    // one, and none is made for the near side.
    const Mat4 rows = glm::transpose(matrix);
    planes = {rows[3] + rows[0], rows[3] - rows[0], rows[3] + rows[1], rows[3] - rows[1], rows[3] - rows[2]};
}

GraphicsWorld &GraphicsWorld::Get() {
    static GraphicsWorld world;
    return world;
}

void GraphicsWorld::Add(MeshRenderer &renderer) {
    if (renderer.place >= 0) return;
    renderer.place = static_cast<int>(watched.size());
    Watched one{};
    one.renderer = &renderer;
    one.object = &renderer.Object();
    one.skinned = dynamic_cast<SkinnedRenderer *>(&renderer) != nullptr;
    // Differs from the real version on purpose, so that Refresh measures the new entry.
    one.poseVersion = renderer.Object().PoseVersion() - 1;
    watched.push_back(one);
}

void GraphicsWorld::Remove(MeshRenderer &renderer) {
    if (renderer.place < 0) return;
    // Once out of `watched` it is no longer compared, so `gone` carries it to TellSeen.
    if (renderer.seen) gone.push_back(renderer);
    // The last entry fills the gap, so the list's order is not kept. If the renderer is itself the
    // last, the next line writes its old place back, which is why -1 is set only after that.
    watched[renderer.place] = watched.back();
    watched[renderer.place].renderer->place = renderer.place;
    watched.pop_back();
    renderer.place = -1;
    renderer.seen = false;
}

std::vector<Camera *> GraphicsWorld::CamerasInOrder() const {
    std::vector<Camera *> ordered = cameras;
    std::stable_sort(
        ordered.begin(), ordered.end(), [](const Camera *a, const Camera *b) { return a->order < b->order; });
    return ordered;
}

void GraphicsWorld::Measure(Watched &one) const {
    const Box bounds = one.renderer->Bounds();
    one.centre = bounds.Centre();
    one.halfSize = bounds.Size() * 0.5f;
    one.mesh = one.renderer->mesh.get();
    one.meshVersion = one.mesh ? one.mesh->Version() : 0;
    one.poseVersion = one.object->PoseVersion();
}

void GraphicsWorld::Refresh() {
    if (const Camera *eye = details.empty() ? nullptr : Camera::Main()) {
        constexpr float Narrowest = 50; // degrees, without a scope
        const Vec3 from = eye->Position();
        // A view of 60 degrees gives 0.81, raised to 1; one of 10 degrees gives 0.466 / 0.087 =
        // 5.3, so near forms last 5.3 times as far.
        const float zoom = std::tan(Narrowest / 2 * ToRadians) /
                           std::tan(std::max(eye->fieldOfView, 1.0f) / 2 * ToRadians),
                    reach = nearForms * std::max(zoom, 1.0f); // a scope brings near forms as well
        // A level's listener may switch things on and off
        for (std::size_t i = 0; i < details.size(); ++i) {
            DetailLevels &detail = *details[i];
            int level = detail.forced;
            if (level < 0 || level >= static_cast<int>(detail.levels.size())) {
                const float distance = SquaredDistance(detail.Position(), from);
                level = 0;
                const int last = static_cast<int>(detail.levels.size()) - 1;
                // With levels up to 20 and 80 m and a reach of 1.5, the first holds to 30 m while
                // the last still ends at 80, beyond which nothing shows. The loop tests `level`
                // before it calls this, so it does not read past the list.
                const auto ends = [&] { return detail.levels[level].upTo * (level < last ? reach : 1); };
                while (level <= last && distance > ends() * ends())
                    ++level;
                if (level > last) level = -1;
            }
            // `current` starts at -1, which also means too far; without `applied`, renderers that
            // begin out of range would not be switched off.
            if (level == detail.current && detail.applied) continue;
            detail.applied = true;
            const bool changed = level != detail.current;
            detail.current = level;
            for (std::size_t other = 0; other < detail.levels.size(); ++other) {
                for (const Ref<MeshRenderer> &renderer : detail.levels[other].renderers)
                    if (renderer) renderer->nearEnough = false;
            }
            if (level >= 0) {
                for (const Ref<MeshRenderer> &renderer : detail.levels[level].renderers)
                    if (renderer) renderer->nearEnough = true; // one that serves several levels stays
            }
            if (changed) detail.Changed(level);
        }
    }
    for (Watched &one : watched) {
        one.nearEnough = one.renderer->nearEnough;
        if (!one.nearEnough) continue; // measured when its form shows
        const Mesh *mesh = one.renderer->mesh.get();
        // A skinned box follows the first bone, which these versions do not track, so it is
        // measured each time.
        if (one.skinned || one.poseVersion != one.object->PoseVersion() || mesh != one.mesh ||
            (mesh && mesh->Version() != one.meshVersion))
            Measure(one);
    }
}

/// Whether it stands between them, or does by so many metres more.
static bool IsBetween(const Box &body, Vec3 eye, Vec3 followed, float size, float margin) {
    constexpr float Near = 0.25f, Flat = 1.5f; // metres kept free before the eye; what is followed is wider than high
    const Vec3 way = followed - eye;
    const float length = Length(way), end = 1 - 1.5f * size / length; // what stands beside it hides nothing
    float along = 0;
    Vec3 gap = Zero, nearest = body.Centre();
    for (int turn = 0; turn < 3; ++turn) {
        // Going back and forth between the nearest point on the line and the nearest in the body
        // closes in on the smallest gap. `length` is not 0, as GiveWay asks only when the followed
        // point is farther from the eye than the renderer's box. For a size of 1 at 10 m the line
        // ends at 0.85.
        along = Clamp(glm::dot(nearest - eye, way) / (length * length), 0, std::max(end, 0.0f));
        const Vec3 on = eye + way * along;
        nearest = glm::clamp(on, body.low, body.high);
        gap = nearest - on;
    }
    gap.y *= Flat;
    // The room needed grows along the line: with a size of 1 it is 0.25 at the eye and 0.625
    // halfway.
    return Length(gap) < Lerp(Near, size, along) + margin;
}

/// Things in a mesh fade as a whole while they hide what the camera follows.
void GraphicsWorld::GiveWay(const Camera &eye, Watched &one, float seconds) const {
    constexpr float Fades = 0.18f, Stays = 0.3f; // seconds; metres that it must be out of the way before it comes back
    std::vector<MeshRenderer::Faded> &faded = one.renderer->faded;
    const Vec3 from = eye.Position();
    const Vec3 away = glm::max(glm::abs(one.centre - from) - one.halfSize, Zero);
    const bool near = one.nearEnough && one.mesh && eye.followedSize > 0 && Length(away) < Distance(from, eye.followed);
    // What had faded must still come back after the camera has moved off, so only an empty list
    // ends it here.
    if (!near && faded.empty()) return;
    for (MeshRenderer::Faded &thing : faded)
        thing.hides = false;
    if (near) {
        const Mat4 toMesh = glm::inverse(one.object->Matrix());
        const Vec3 here(toMesh * Vec4(from, 1)), there(toMesh * Vec4(eye.followed, 1));
        for (const Mesh::Thing &thing : one.mesh->things) {
            const auto known = std::find_if(faded.begin(), faded.end(),
                [&](const MeshRenderer::Faded &other) { return other.first == thing.first; });
            // What already fades has to clear the line by `Stays` more, or it would flicker at the
            // limit.
            if (!IsBetween(thing.body, here, there, eye.followedSize, known == faded.end() ? 0 : Stays)) continue;
            if (known == faded.end())
                faded.push_back({thing.first, thing.end, 1, true});
            else
                known->hides = true;
        }
    }
    // A full fade takes 11 frames at 60 a second, each a step of about 0.093. Clamp01 ends at
    // exactly 1, on which the comparison below relies.
    for (MeshRenderer::Faded &thing : faded)
        thing.opacity = Clamp01(thing.opacity + (thing.hides ? -1 : 1) * seconds / Fades);
    std::erase_if(faded, [](const MeshRenderer::Faded &thing) { return !thing.hides && thing.opacity == 1; });
}

void GraphicsWorld::GiveWay(float seconds) {
    if (const Camera *eye = Camera::Main())
        for (Watched &one : watched)
            if (one.renderer->givesWay) GiveWay(*eye, one, seconds);
}

void GraphicsWorld::Judge() {
    for (Watched &one : watched)
        one.seen = false;
    for (const Camera *camera : cameras) {
        const Frustum frustum(camera->Projection() * camera->View());
        const LayerMask layers = camera->layers;
        for (Watched &one : watched) {
            if (one.seen || !one.mesh || !one.nearEnough || !(layers & Bit(one.object->Layer()))) continue;
            // A shadow can fall into the view from outside it, so what only casts one passes
            // without the frustum test.
            one.seen = one.renderer->onlyShadow || frustum.Sees(one.centre, one.halfSize);
        }
    }
}

void GraphicsWorld::TellSeen() {
    // Listeners may switch renderers on and off, which changes `watched`, so changes are gathered
    // first and told afterwards. Those in `gone` come first: a renderer switched off and on again
    // is told unseen before seen.
    std::vector<std::pair<Ref<MeshRenderer>, bool>> changes;
    for (const Ref<MeshRenderer> &renderer : gone)
        if (renderer && !renderer->seen) changes.emplace_back(renderer, false);
    gone.clear();
    for (const Watched &one : watched) {
        if (one.seen == one.renderer->seen) continue;
        one.renderer->seen = one.seen;
        if (Lifecycle::Listens(*one.object, hook::Seen | hook::Unseen)) changes.emplace_back(*one.renderer, one.seen);
    }
    for (const auto &[renderer, seen] : changes) {
        if (!renderer) continue;
        if (seen)
            Lifecycle::Tell(
                renderer->Object(), hook::Seen, [](Component &one) { one.OnSeen(); }, true);
        else
            Lifecycle::Tell(
                renderer->Object(), hook::Unseen, [](Component &one) { one.OnUnseen(); }, true);
    }
}

void GraphicsWorld::TakeSmoothPoses() {
    corrections.clear();
    static std::vector<drawing::SmoothPose> poses;
    poses.clear();
    drawing::FindSmoothBodies(poses);
    for (const SmoothMotion *motion : smoothMotions) {
        constexpr float Jump = 3; // metres in a step; nobody walks that fast
        const Pose now{motion->Position(), motion->Rotation()}, &before = motion->before, &latest = motion->latest;
        const float way = Distance(before.position, latest.position);
        if (way == 0 && Nearly(before.rotation, latest.rotation)) continue;
        if (way > Jump || !Nearly(now.position, latest.position)) continue;
        const float t = Time::StepFraction();
        // Between x = 2.0 and 2.1, a quarter into the step, it is drawn at 2.025. A rotation
        // changed since the step is taken as it is while the position still glides.
        poses.push_back({&motion->Object(),
            {Lerp(before.position, latest.position, t),
                Nearly(now.rotation, latest.rotation) ? Nlerp(before.rotation, latest.rotation, t) : now.rotation}});
    }
    // A correction leads from where an object stands to where it is drawn, and carries what is
    // below it along: standing at 5 and drawn unturned at 4.9, it shows a child at 6 at 5.9.
    // Sorting by address serves the binary search in DrawnMatrix; clearing `poses` leaves only the
    // cameras for the second call.
    const auto correct = [this] {
        for (const drawing::SmoothPose &pose : poses) {
            Mat4 drawn = glm::mat4_cast(pose.drawn.rotation), stands = glm::mat4_cast(pose.object->Rotation());
            drawn[3] = Vec4(pose.drawn.position, 1);
            stands[3] = Vec4(pose.object->Position(), 1);
            corrections.emplace_back(pose.object, drawn * glm::inverse(stands));
        }
        std::sort(
            corrections.begin(), corrections.end(), [](const auto &a, const auto &b) { return a.first < b.first; });
        poses.clear();
    };
    // Has to run before the cameras are placed, because DrawnMatrix needs the corrections of their
    // carriers.
    correct();
    for (const SmoothFollow *camera : SmoothFollow::All())
        if (camera->carrier) poses.push_back({&camera->Object(), camera->Drawn(DrawnMatrix(*camera->carrier)[3])});
    correct();
}

Mat4 GraphicsWorld::DrawnMatrix(const SceneObject &object) const {
    const Mat4 &stands = object.Matrix();
    if (corrections.empty()) return stands;
    // The nearest corrected object upwards decides alone: its drawn place is already one in the
    // world, so adding corrections from farther up would count their shift twice.
    for (const SceneObject *above = &object; above; above = above->Parent()) {
        const auto found = std::lower_bound(corrections.begin(), corrections.end(), above,
            [](const auto &entry, const SceneObject *wanted) { return entry.first < wanted; });
        if (found != corrections.end() && found->first == above) return found->second * stands;
    }
    return stands;
}

}
