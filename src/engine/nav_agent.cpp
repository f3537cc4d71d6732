#include "engine/navigation_world.h"

#include <recastnavigation/DetourCommon.h>

namespace engine {

struct NavAgent::Walking {
    dtPolyRef polygon = 0; // 0: off the mesh
    Vec3 position = Zero;  // on the mesh
    Vec3 velocity = Zero, wanted = Zero;
    Vec3 destination = Zero;
    NavPath path;
    std::size_t corner = 0; // the next one
    bool ownPath = false;   // given by the game: not looked for anew
    float hindered = 0;     // seconds without getting on
    Vec3 object = Zero;     // where the object was when last looked at

    Ref<NavLink> link;
    Vec3 linkStart = Zero, linkEnd = Zero;

    bool Locate(const NavAgent &agent, Vec3 at, float reach = 1);
    bool HasPath() const { return corner < path.corners.size(); }
    void Stop() {
        path.Clear();
        corner = 0;
        link = nullptr;
        velocity = wanted = Zero;
    }
};

NavAgent::NavAgent() : walking(std::make_unique<Walking>()) {}
NavAgent::~NavAgent() = default;

void NavAgent::OnEnabled() {
    NavigationWorld::Get().agents.push_back(this);
    walking->Stop();
    walking->polygon = 0;
    walking->object = Vec3(INFINITY);
}

void NavAgent::OnDisabled() {
    std::erase(NavigationWorld::Get().agents, this);
    walking->Stop();
    walking->polygon = 0;
}

bool NavAgent::Walking::Locate(const NavAgent &agent, Vec3 at, float reach) {
    Vec3 found;
    polygon = NavigationWorld::Get().Find(at - Up * agent.baseOffset, reach, agent.areas, found);
    if (polygon) position = found;
    return polygon != 0;
}

/// The agent's state, once it is known to stand on the mesh. None while it is disabled or off it.
static NavAgent::Walking *OnMesh(const NavAgent &agent) {
    NavigationWorld &world = NavigationWorld::Get();
    if (!world.mesh || !agent.IsActiveAndEnabled()) return nullptr;
    NavAgent::Walking &walking = *agent.walking;
    // Somebody else has moved the object
    constexpr float notice = 0.05f, leash = 3;
    const float away = agent.movesObject ? notice : leash;
    const Vec3 place = agent.Position();
    const bool moved = SquaredDistance(place, walking.object) > away * away && !walking.link;
    const bool made = walking.polygon && !world.mesh->mesh->isValidPolyRef(walking.polygon); // its tile was made anew
    if (moved || made || !walking.polygon) {
        walking.Locate(agent, made && !moved ? walking.position + Up * agent.baseOffset : place);
        walking.object = place;
    }
    return walking.polygon ? &walking : nullptr;
}

bool NavAgent::IsOnMesh() const { return OnMesh(*this) != nullptr; }

// Where to

bool NavAgent::SetDestination(Vec3 to) {
    Walking *now = OnMesh(*this);
    if (!now || now->link) {
        if (now) now->destination = to; // looked for at the link's end
        return now != nullptr;
    }
    NavPath path;
    if (!Navigation::FindPath(now->position, to, path, areas, costs)) return false;
    now->path = std::move(path);
    now->corner = std::min<std::size_t>(1, now->path.corners.size() - 1);
    now->destination = to;
    now->ownPath = false;
    now->hindered = 0;
    return true;
}

Vec3 NavAgent::Destination() const { return walking->destination; }

void NavAgent::SetPath(const NavPath &path) {
    Walking *now = OnMesh(*this);
    if (!now || path.corners.empty()) return;
    now->path = path;
    now->corner = std::min<std::size_t>(1, path.corners.size() - 1);
    now->destination = path.corners.back();
    now->ownPath = true;
    now->hindered = 0;
}

const NavPath &NavAgent::Path() const { return walking->path; }
bool NavAgent::HasPath() const { return walking->HasPath(); }

void NavAgent::ResetPath() {
    const Ref<NavLink> link = walking->link;
    walking->Stop();
    walking->destination = Zero; // else it would be looked for again at the link's end
    walking->link = link;
}

float NavAgent::RemainingDistance() const {
    const Walking *now = OnMesh(*this);
    if (!now || !now->HasPath()) return 0;
    float length = Distance(now->position, now->path.corners[now->corner]);
    for (std::size_t i = now->corner + 1; i < now->path.corners.size(); i++)
        length += Distance(now->path.corners[i - 1], now->path.corners[i]);
    return length;
}

Vec3 NavAgent::SteeringTarget() const {
    return walking->HasPath() ? walking->path.corners[walking->corner] : NextPosition();
}

// Moving

Vec3 NavAgent::Velocity() const { return OnMesh(*this) ? walking->velocity : Zero; }
Vec3 NavAgent::DesiredVelocity() const { return OnMesh(*this) ? walking->wanted : Zero; }

void NavAgent::SetVelocity(Vec3 to) {
    if (Walking *now = OnMesh(*this)) now->velocity = to;
}

Vec3 NavAgent::NextPosition() const {
    const Walking *now = OnMesh(*this);
    return now ? now->position + Up * baseOffset : Position();
}

void NavAgent::SetNextPosition(Vec3 to) {
    Walking *now = OnMesh(*this);
    if (!now || now->link) return;
    const dtQueryFilter filter = NavigationWorld::Filter(areas);
    const Vec3 goal = to - Up * baseOffset;
    std::array<dtPolyRef, 16> passed;
    int count = 0;
    Vec3 reached;
    NavigationWorld::Get().mesh->query->moveAlongSurface(now->polygon, &now->position.x, &goal.x, &filter, &reached.x,
        passed.data(), &count, static_cast<int>(passed.size()));
    if (count == 0 || SquaredDistance(Flat(reached), Flat(goal)) > 0.25f) {
        now->Locate(*this, to);
        return;
    }
    now->polygon = passed[static_cast<std::size_t>(count - 1)];
    now->position = reached;
}

bool NavAgent::Warp(Vec3 to) {
    if (!IsActiveAndEnabled() || !NavigationWorld::Get().mesh) return false;
    walking->Stop();
    if (!walking->Locate(*this, to, 2)) return false;
    if (movesObject) Object().SetPosition(walking->position + Up * baseOffset);
    walking->object = Position();
    return true;
}

// Links

bool NavAgent::IsOnLink() const { return walking->link && IsActiveAndEnabled(); }
NavLink *NavAgent::Link() const { return walking->link.Get(); }
Vec3 NavAgent::LinkStart() const { return walking->linkStart; }
Vec3 NavAgent::LinkEnd() const { return walking->linkEnd; }

void NavAgent::CompleteLink() {
    if (!walking->link) return;
    walking->link = nullptr;
    walking->Locate(*this, walking->linkEnd + Up * baseOffset, 2);
    if (movesObject) Object().SetPosition(walking->position + Up * baseOffset);
    walking->object = Position();
    if (walking->HasPath()) walking->corner++;
    if (!walking->ownPath && walking->destination != Zero) SetDestination(walking->destination);
}

/// The link that leads from this corner to the next one.
static NavLink *LinkBetween(Vec3 corner, Vec3 next) {
    constexpr float same = 0.1f;
    for (const NavLink *link : NavigationWorld::Get().links) {
        if (!link->joined || !link->IsOpen()) continue;
        const Vec3 from = link->joined->from, to = link->joined->to;
        auto near = [](Vec3 a, Vec3 b) { return SquaredDistance(Flat(a), Flat(b)) < same && std::abs(a.y - b.y) < 1; };
        if ((near(corner, from) && near(next, to)) || (link->bothWays && near(corner, to) && near(next, from)))
            return const_cast<NavLink *>(link);
    }
    return nullptr;
}

// A frame

void NavigationWorld::MoveAgents(float seconds) {
    if (seconds <= 0) return;
    replans = 4;
    const std::vector<NavAgent *> now = agents;
    for (NavAgent *agent : now)
        Prepare(*agent, seconds);
    for (NavAgent *agent : now)
        Advance(*agent, seconds);
}

/// Where it would like to go.
void NavigationWorld::Prepare(NavAgent &agent, float seconds) {
    NavAgent::Walking *now = OnMesh(agent);
    if (!now) return;
    now->wanted = Zero;
    if (agent.stopped || !now->HasPath() || now->link) return;

    const std::vector<Vec3> &corners = now->path.corners;
    const float step = std::max(agent.speed * seconds, 0.1f);
    while (now->corner + 1 < corners.size() &&
           SquaredDistance(Flat(corners[now->corner]), Flat(now->position)) < step * step) {
        if (NavLink *link = LinkBetween(corners[now->corner], corners[now->corner + 1])) {
            now->link = link;
            now->linkStart = corners[now->corner];
            now->linkEnd = corners[now->corner + 1];
            return;
        }
        now->corner++;
    }
    const Vec3 way = Flat(corners[now->corner] - now->position);
    const float left = agent.RemainingDistance() - agent.stoppingDistance;
    if (left < 0.05f) {
        now->path.Clear(); // arrived
        now->corner = 0;
        return;
    }
    const float braking = std::sqrt(2 * std::max(agent.acceleration, 0.1f) * left);
    now->wanted = Normalized(way) * std::min({agent.speed, braking, left / seconds});
}

/// The nearest way to the wanted one that meets nobody within the next seconds.
Vec3 NavigationWorld::RoundOthers(const NavAgent &agent, Vec3 wanted) const {
    struct Other {
        Vec3 way, velocity;
        float reach;
    };
    std::array<Other, 16> others;
    std::size_t count = 0;
    constexpr float sight = 7, horizon = 2; // two who run towards each other need a second to part
    const NavAgent::Walking &own = *agent.walking;
    for (const NavAgent *one : agents) {
        if (one == &agent || !one->walking->polygon || count == others.size()) continue;
        const Vec3 way = one->walking->position - own.position;
        if (std::abs(way.x) > sight || std::abs(way.z) > sight || std::abs(way.y) > 2) continue;
        // Each gives way by half.
        others[count++] = {Flat(way), (one->walking->velocity + own.velocity) / 2.0f, agent.radius + one->radius};
    }
    for (const NavObstacle *one : obstacles) {
        if (one->cut->obstacle || count == others.size()) continue; // the mesh leads round those that cut it
        const Vec3 way = one->cut->place - own.position;
        const float reach = agent.radius + std::max({one->radius, one->size.x / 2, one->size.z / 2});
        if (std::abs(way.x) > sight + reach || std::abs(way.z) > sight + reach || std::abs(way.y) > 2 ||
            SquaredLength(Flat(way)) < 0.01f)
            continue;
        others[count++] = {Flat(way), Zero, reach};
    }
    if (count == 0) return wanted;

    Vec3 best = wanted;
    float least = INFINITY;
    for (float turn : {0.0f, 20.0f, -20.0f, 45.0f, -45.0f, 75.0f, -75.0f, 110.0f}) {
        for (float pace : {1.0f, 0.4f}) {
            const Vec3 candidate = FromAngles(0, turn, 0) * wanted * pace;
            float cost = std::abs(turn) / 90 + (1 - pace) * 0.6f + (turn < 0 ? 0.05f : 0); // rather to the right
            for (std::size_t i = 0; i < count; i++) {
                const Other &other = others[i];
                const Vec3 closing = candidate - other.velocity;
                const float distance = SquaredLength(other.way) - other.reach * other.reach,
                            ahead = glm::dot(other.way, closing);
                if (ahead <= 0) continue;
                if (distance <= 0) {
                    cost += 2; // already too near: only away from it
                    continue;
                }
                const float speed = SquaredLength(closing), root = ahead * ahead - speed * distance;
                if (root <= 0) continue;
                const float meets = (ahead - std::sqrt(root)) / speed;
                if (meets < horizon) cost += 2 * (1 - meets / horizon);
            }
            if (cost >= least) continue;
            least = cost;
            best = candidate;
        }
    }
    return best;
}

void NavigationWorld::Advance(NavAgent &agent, float seconds) {
    NavAgent::Walking *now = OnMesh(agent);
    if (!now) return;
    SceneObject &object = agent.Object();
    if (now->link) {
        if (!agent.crossesLinks || agent.stopped) return;
        now->position = MoveTowards(now->position, now->linkEnd, std::max(agent.speed, 0.1f) * seconds);
        now->velocity = Normalized(now->linkEnd - now->linkStart) * agent.speed;
        if (now->position == now->linkEnd) return agent.CompleteLink();
    } else {
        const Vec3 goal = agent.avoids && now->wanted != Zero ? RoundOthers(agent, now->wanted) : now->wanted;
        now->velocity = MoveTowards(now->velocity, goal, agent.acceleration * seconds);
        if (now->velocity == Zero) return;
        const Vec3 to = now->position + now->velocity * seconds;
        const Vec3 start = now->position;
        // An agent that is only read waits for its object.
        constexpr float ahead = 0.15f;
        if (agent.movesObject || SquaredDistance(Flat(to), Flat(object.Position())) <
                                     std::max(ahead, SquaredDistance(Flat(start), Flat(object.Position())))) {
            const dtQueryFilter filter = Filter(agent.areas);
            std::array<dtPolyRef, 16> passed;
            int count = 0;
            Vec3 reached;
            mesh->query->moveAlongSurface(now->polygon, &start.x, &to.x, &filter, &reached.x, passed.data(), &count,
                static_cast<int>(passed.size()));
            if (count > 0) {
                now->polygon = passed[static_cast<std::size_t>(count - 1)];
                now->position = reached;
                mesh->query->getPolyHeight(now->polygon, &reached.x, &now->position.y);
            }
        }
        if (!agent.movesObject) now->object = object.Position();
        // Not getting on: the way has changed, or others have pushed it aside.
        const float made = Distance(Flat(now->position), Flat(start));
        now->hindered = made < Length(now->wanted) * seconds * 0.2f ? now->hindered + seconds : 0;
        if (now->hindered > 0.7f && !now->ownPath && now->HasPath() && replans > 0) {
            replans--;
            agent.SetDestination(Vec3(now->destination));
        }
    }
    if (agent.turnsObject && SquaredLength(Flat(now->velocity)) > 0.01f) {
        object.SetRotation(
            RotateTowards(object.Rotation(), LookRotation(Flat(now->velocity)), agent.turnSpeed * seconds));
    }
    if (!agent.movesObject) return;
    object.SetPosition(now->position + Up * agent.baseOffset);
    now->object = object.Position();
}

}
