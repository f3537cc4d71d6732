#pragma once

#include "engine/object.h"

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

/// Numbered areas 0 to 14, one bit each.
using AreaMask = std::uint32_t;
constexpr AreaMask AllAreas = 0x7fff;
constexpr AreaMask AreaBit(int area) { return 1u << area; }

struct NavPoint {
    bool found = false;
    Vec3 position = Zero;
    int area = -1;
    float distance = 0;
    explicit operator bool() const { return found; }
    AreaMask Mask() const { return found ? AreaBit(area) : 0; }
};

struct NavPath {
    enum class State { Invalid, Partial, Complete };
    State state = State::Invalid;
    std::vector<Vec3> corners; // the caller may edit them
    float Length() const;
    void Clear() {
        state = State::Invalid;
        corners.clear();
    }
};

using AreaCosts = std::array<float, 16>;
constexpr AreaCosts EvenCosts{1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1};

/// Triangles and areas from which the mesh is made.
struct NavSource {
    struct Surface {
        std::vector<Vec3> vertices;
        std::vector<std::uint32_t> triangles;
        int area = 0;
    };
    struct Region {                // prism that changes the area beneath; -1 closes it, and a walker's radius around it
        std::vector<Vec2> outline; // x, z; convex
        float low = 0, high = 0;
        int area = 0;
    };
    std::vector<Surface> surfaces;
    std::vector<Region> regions;
    float agentRadius = 0.35f, agentHeight = 1.8f, agentClimb = 0.35f, agentSlope = 45;
    std::string cacheKey; // names the result on disk; none: built anew
};

/// One mesh for the whole city, whatever part of it is loaded.
class Navigation {
public:
    static void Build(NavSource source, std::function<void()> done = {}); // in the background
    static bool IsReady();
    static void Clear();

    static NavPoint Nearest(Vec3 position, float radius, AreaMask areas = AllAreas);
    static NavPoint NearestEdge(Vec3 position, AreaMask areas = AllAreas);
    /// Walks straight along the mesh. True when an edge was met; `hit` is where it ended.
    static bool Ray(Vec3 from, Vec3 to, Vec3 &hit, AreaMask areas = AllAreas);
    static bool FindPath(
        Vec3 from, Vec3 to, NavPath &path, AreaMask areas = AllAreas, const AreaCosts &costs = EvenCosts);
};

/// Ground of its own that lies on the mesh while this is enabled, such as the inside of a house. It is made in the
/// background and joined within some frames; `NavLink`s lead to it.
class NavPatch : public Component {
public:
    NavSource source; // in the world's places; set before it is first enabled
    bool IsReady() const;

    struct Laid;
    std::shared_ptr<Laid> laid;

private:
    void OnEnabled() override;
    void OnDisabled() override;
};

/// Cuts the mesh once it stands still.
class NavObstacle : public Component {
public:
    float radius = 0.5f, height = 2;
    Vec3 size = Zero; // a box when not zero
    Vec3 centre = Zero;
    bool cuts = true;
    float moveThreshold = 0.5f, stillSeconds = 1;

    struct Cut;
    std::shared_ptr<Cut> cut;

private:
    friend class NavigationWorld;
    void OnEnabled() override;
    void OnDisabled() override;
};

/// Joins two places at most 16 m apart, any height. Can be switched off and wait for a door.
class NavLink : public Component {
public:
    Vec3 from = Zero, to = Zero; // world
    bool bothWays = true;
    int area = 0;
    float width = 0.5f;
    Ref<Component> marker; // what the game hangs on it, such as a door

    bool IsOpen() const { return open; }
    void SetOpen(bool on);

    struct Joined;
    std::shared_ptr<Joined> joined;

private:
    friend class NavigationWorld;
    void OnEnabled() override;
    void OnDisabled() override;
    bool open = true;
};

/// Walks along the mesh. Disabled or off the mesh, reads give 0 or true and writes are ignored.
class NavAgent : public Component {
public:
    AreaMask areas = AllAreas;
    AreaCosts costs = EvenCosts;
    float radius = 0.35f, height = 1.8f;
    float speed = 3.5f, acceleration = 8, turnSpeed = 360, stoppingDistance = 0;
    float baseOffset = 0;    // of the object above the mesh
    bool movesObject = true; // off: read `NextPosition` and move it yourself
    bool turnsObject = true;
    bool avoids = true;       // other agents
    bool crossesLinks = true; // off: waits on a link until CompleteLink

    bool IsOnMesh() const;
    bool SetDestination(Vec3 to);
    Vec3 Destination() const;
    const NavPath &Path() const;
    bool HasPath() const;
    float RemainingDistance() const; // infinite while unknown
    bool stopped = false;
    Vec3 Velocity() const;
    void SetVelocity(Vec3 to);
    Vec3 DesiredVelocity() const;
    Vec3 NextPosition() const;
    bool Warp(Vec3 to);

    bool IsOnLink() const;
    NavLink *Link() const;
    Vec3 LinkStart() const;
    Vec3 LinkEnd() const;
    void CompleteLink();

    NavAgent();
    ~NavAgent() override;
    struct Walking;
    std::unique_ptr<Walking> walking;

private:
    friend class NavigationWorld;
    void OnEnabled() override;
    void OnDisabled() override;
};

}
