#pragma once

#include "engine/graphics.h"

#include <array>
#include <vector>

namespace engine {

/// What a camera sees: sides and far end.
class Frustum {
public:
    explicit Frustum(const Mat4 &viewProjection);
    bool Sees(Vec3 centre, Vec3 halfSize, Vec3 way = Zero) const { // or anything along that way, as a shadow falls
        for (const Vec4 &plane : planes) {
            const float reach =
                std::abs(plane.x) * halfSize.x + std::abs(plane.y) * halfSize.y + std::abs(plane.z) * halfSize.z;
            const float along = plane.x * way.x + plane.y * way.y + plane.z * way.z;
            if (plane.x * centre.x + plane.y * centre.y + plane.z * centre.z + plane.w + std::max(along, 0.0f) < -reach)
                return false;
        }
        return true;
    }

private:
    std::array<Vec4, 5> planes;
};

/// Everything that can be drawn and is switched on. Knows where it stands and who sees it; the painter draws it.
class GraphicsWorld {
public:
    static GraphicsWorld &Get();

    struct Watched {
        MeshRenderer *renderer;
        const SceneObject *object;
        Vec3 centre, halfSize; // of its bounds
        const Mesh *mesh;
        std::uint64_t meshVersion;
        std::uint32_t poseVersion;
        bool skinned, nearEnough;
        bool seen; // in this frame
    };
    std::vector<Watched> watched;
    std::vector<Camera *> cameras;
    std::vector<Light *> lights;
    std::vector<DetailLevels *> details;
    std::vector<Particles *> particles;
    std::vector<Trail *> trails;
    std::vector<Line *> lines;
    std::vector<Flare *> flares;
    std::vector<SmoothMotion *> smoothMotions;

    float nearForms = 1; // share of the distance up to which they show

    void Add(MeshRenderer &renderer);
    void Remove(MeshRenderer &renderer);

    void Refresh();               // levels of detail and bounds, as things stand now
    void Simulate(float seconds); // particles and trails
    void GiveWay(float seconds);  // what hides whom a camera follows fades
    void Judge();                 // who is seen by any camera
    void TellSeen();              // and lets them know
    std::vector<Camera *> CamerasInOrder() const;

    /// Matrices as drawn: bodies that move in physics steps stand between their last two poses.
    void TakeSmoothPoses();
    Mat4 DrawnMatrix(const SceneObject &object) const;

    // What an effect consists of when seen from a camera: squares, ribbons, sparks
    struct EffectVertex {
        Vec3 position;
        Vec2 place;
        Vec4 color;
    };
    struct Effect {
        const Material *material; // none: a soft round spot
        Vec3 centre;
        std::size_t first, count; // quads of four vertices
        bool glows = false, overAll = false;
    };
    void DrawEffects(const Camera &camera, const Mat4 &cameraMatrix, const Frustum &frustum,
        std::vector<EffectVertex> &vertices, std::vector<Effect> &effects) const;

private:
    void Measure(Watched &one) const;
    void SimulateParticles(Particles &system, float seconds) const;
    void SimulateTrail(Trail &trail) const;
    void GiveWay(const Camera &eye, Watched &one, float seconds) const;

    std::vector<Ref<MeshRenderer>> gone; // were seen until they were switched off
    std::vector<std::pair<const SceneObject *, Mat4>> corrections;
};

template <class T> void Join(std::vector<T *> &list, T *one) {
    if (std::find(list.begin(), list.end(), one) == list.end()) list.push_back(one);
}
template <class T> void Leave(std::vector<T *> &list, T *one) { std::erase(list, one); }

}
