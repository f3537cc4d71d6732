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
    float hindered = 0;     // seconds without getting on
    bool exact = false;     // he was caught at an edge beside a corner: now he goes to the corner itself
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
    now->Locate(*this, now->position + Up * baseOffset); // of two pieces that touch here, the way begins on the same
    NavPath path;
    if (!Navigation::FindPath(now->position, to, path, areas, costs)) return false;
    now->path = std::move(path);
    now->corner = std::min<std::size_t>(1, now->path.corners.size() - 1);
    now->destination = to;
    now->hindered = 0;
    return true;
}

Vec3 NavAgent::Destination() const { return walking->destination; }

const NavPath &NavAgent::Path() const { return walking->path; }
bool NavAgent::HasPath() const { return walking->HasPath(); }

float NavAgent::RemainingDistance() const {
    const Walking *now = OnMesh(*this);
    if (!now || !now->HasPath()) return 0;
    float length = Distance(now->position, now->path.corners[now->corner]);
    for (std::size_t i = now->corner + 1; i < now->path.corners.size(); i++)
        length += Distance(now->path.corners[i - 1], now->path.corners[i]);
    return length;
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
    if (walking->destination != Zero) SetDestination(walking->destination);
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

/// Where all agents stood when this step began, side by side: whoever looks for those around him passes most by.
static std::vector<Vec2> stood;
static void NoteAgents(const std::vector<NavAgent *> &agents) {
    stood.clear();
    for (const NavAgent *one : agents)
        stood.emplace_back(one->walking->position.x, one->walking->position.z);
}

void NavigationWorld::MoveAgents(float seconds) {
    if (seconds <= 0) return;
    replans = 4;
    const std::vector<NavAgent *> now = agents;
    for (NavAgent *agent : now)
        Prepare(*agent, seconds);
    NoteAgents(agents);
    for (NavAgent *agent : now)
        Advance(*agent, seconds);
}

static constexpr float BendRoom = 0.7f; // metres round a corner in which the way bends

/// Where it would like to go.
void NavigationWorld::Prepare(NavAgent &agent, float seconds) {
    NavAgent::Walking *now = OnMesh(agent);
    if (!now) return;
    now->wanted = Zero;
    if (agent.stopped || !now->HasPath() || now->link) return;

    constexpr float Caught = 0.2f, Touched = 0.02f, Beyond = 0.05f; // seconds, metres
    const std::vector<Vec3> &corners = now->path.corners;
    const float step = std::max(agent.speed * seconds, 0.1f);
    now->exact |= now->hindered > Caught;
    NavLink *link = nullptr; // that begins at the next corner, when it is near
    while (now->corner + 1 < corners.size()) {
        const Vec3 next = corners[now->corner + 1];
        const float away = SquaredDistance(Flat(corners[now->corner]), Flat(now->position));
        link = away < BendRoom * BendRoom ? LinkBetween(corners[now->corner], next) : nullptr;
        if (away < step * step) {
            if (link) {
                now->link = link;
                now->linkStart = corners[now->corner];
                now->linkEnd = next;
                return;
            }
            Vec3 hit;
            if (Navigation::Ray(now->position, next, hit, agent.areas)) {
                if (away > Touched * Touched) {
                    now->exact = true;
                    break;
                }
                // Of two pieces that touch here, he stands on the one from which the way does not go on.
                now->Locate(agent, MoveTowards(corners[now->corner], next, Beyond) + Up * agent.baseOffset);
            }
        } else {
            // Whoever sees past a bend need not touch its corner.
            Vec3 hit;
            if (away >= BendRoom * BendRoom || link || Navigation::Ray(now->position, next, hit, agent.areas)) break;
        }
        now->corner++;
        now->exact = false;
        link = nullptr;
    }
    const Vec3 way = Flat(corners[now->corner] - now->position);
    const float left = agent.RemainingDistance() - agent.stoppingDistance;
    if (left < 0.05f) {
        now->path.Clear(); // arrived
        now->corner = 0;
        return;
    }
    const float braking = std::sqrt(2 * std::max(agent.acceleration, 0.1f) * left);
    // Who has run past a corner would circle round it at full pace.
    const bool past = Length(way) < BendRoom && glm::dot(now->velocity, way) < 0;
    now->wanted = Normalized(way) * std::min({agent.speed * (past ? 0.4f : 1.0f), braking, left / seconds});
    if ((now->exact || link) && Length(way) < BendRoom) // at once, or he would circle round it
        now->velocity = now->wanted = ClampLength(way / seconds, agent.speed * (link ? 1.0f : 0.4f));
}

namespace {

float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

/// Velocities to the left of the line meet nobody.
struct Limit {
    Vec2 point, along;
};

/// What keeps clear of somebody for the next seconds. Of two who both give way, each makes half of the change.
Limit KeepClear(Vec2 way, Vec2 own, Vec2 other, float reach, float share, float step) {
    constexpr float horizon = 2;
    const float distance = glm::dot(way, way);
    const Vec2 closing = own - other;
    Vec2 along, change;
    const bool apart = distance > reach * reach;
    const float seconds = apart ? horizon : step; // who already touches parts at once
    const Vec2 from = closing - way / seconds;
    const float length = std::max(glm::length(from), 1e-5f), ahead = glm::dot(from, way);
    if (!apart || (ahead < 0 && ahead * ahead > reach * reach * length * length)) {
        const Vec2 out = from / length;
        along = {out.y, -out.x};
        change = out * (reach / seconds - length);
    } else {
        const float leg = std::sqrt(distance - reach * reach);
        along = Cross(way, from) > 0 ? Vec2(way.x * leg - way.y * reach, way.x * reach + way.y * leg) / distance
                                     : -Vec2(way.x * leg + way.y * reach, -way.x * reach + way.y * leg) / distance;
        change = along * glm::dot(closing, along) - closing;
    }
    return {own + change * share, along};
}

/// The nearest velocity to the wanted one on a limit's line that respects those before it.
bool OnLine(const std::vector<Limit> &limits, std::size_t index, float most, Vec2 wanted, bool furthest, Vec2 &found) {
    const Limit &line = limits[index];
    const float middle = glm::dot(line.point, line.along),
                inside = middle * middle + most * most - glm::dot(line.point, line.point);
    if (inside < 0) return false;
    float low = -middle - std::sqrt(inside), high = -middle + std::sqrt(inside);
    for (std::size_t i = 0; i < index; i++) {
        const float bottom = Cross(line.along, limits[i].along),
                    top = Cross(limits[i].along, line.point - limits[i].point);
        if (std::abs(bottom) < 1e-5f) {
            if (top < 0) return false;
            continue;
        }
        if (bottom >= 0)
            high = std::min(high, top / bottom);
        else
            low = std::max(low, top / bottom);
        if (low > high) return false;
    }
    const float at = furthest ? (glm::dot(wanted, line.along) > 0 ? high : low)
                              : std::clamp(glm::dot(line.along, wanted - line.point), low, high);
    found = line.point + line.along * at;
    return true;
}

/// How many limits could be respected; all when that is their number.
std::size_t Choose(const std::vector<Limit> &limits, float most, Vec2 wanted, bool furthest, Vec2 &found) {
    const float length = glm::length(wanted);
    found = furthest ? wanted * most : length > most ? wanted * (most / length) : wanted;
    for (std::size_t i = 0; i < limits.size(); i++) {
        if (Cross(limits[i].along, limits[i].point - found) <= 0) continue;
        const Vec2 before = found;
        if (OnLine(limits, i, most, wanted, furthest, found)) continue;
        found = before;
        return i;
    }
    return limits.size();
}

/// In a throng that leaves no free way, the one that comes least near to anybody.
void ChooseLeastBad(const std::vector<Limit> &limits, std::size_t from, float most, Vec2 &found) {
    float worst = 0;
    std::vector<Limit> between;
    for (std::size_t i = from; i < limits.size(); i++) {
        if (Cross(limits[i].along, limits[i].point - found) <= worst) continue;
        between.clear();
        for (std::size_t k = 0; k < i; k++) {
            const float turn = Cross(limits[i].along, limits[k].along);
            Vec2 point;
            if (std::abs(turn) < 1e-5f) {
                if (glm::dot(limits[i].along, limits[k].along) > 0) continue;
                point = (limits[i].point + limits[k].point) * 0.5f;
            } else {
                point = limits[i].point +
                        limits[i].along * (Cross(limits[k].along, limits[i].point - limits[k].point) / turn);
            }
            const Vec2 along = limits[k].along - limits[i].along;
            between.push_back({point, along / std::max(glm::length(along), 1e-5f)});
        }
        const Vec2 before = found;
        if (Choose(between, most, {-limits[i].along.y, limits[i].along.x}, true, found) < between.size())
            found = before;
        worst = Cross(limits[i].along, limits[i].point - found);
    }
}

}

/// The nearest velocity to the wanted one that meets nobody within the next seconds.
Vec3 NavigationWorld::RoundOthers(const NavAgent &agent, Vec3 wanted, float seconds) const {
    struct Other {
        Vec2 way, velocity;
        float reach, share, distance;
    };
    static std::vector<Other> others;
    static std::vector<Limit> limits;
    others.clear();
    constexpr float sight = 8;
    const NavAgent::Walking &own = *agent.walking;
    const auto add = [&](Vec3 way, Vec3 velocity, float reach, float share) {
        if (std::abs(way.x) > sight || std::abs(way.z) > sight || std::abs(way.y) > 2) return;
        const float distance = SquaredLength(Flat(way));
        if (distance > 1e-4f) others.push_back({{way.x, way.z}, {velocity.x, velocity.z}, reach, share, distance});
    };
    if (stood.size() != agents.size()) NoteAgents(agents);
    constexpr float reached = sight + 1; // within the step
    for (std::size_t i = 0; i < agents.size(); ++i) {
        if (std::abs(stood[i].x - own.position.x) > reached || std::abs(stood[i].y - own.position.z) > reached)
            continue;
        const NavAgent *one = agents[i];
        if (one == &agent || !one->walking->polygon) continue;
        const bool givesWay = one->avoids && one->walking->wanted != Zero;
        add(one->walking->position - own.position, one->walking->velocity, agent.radius + one->radius,
            givesWay ? 0.5f : 1);
    }
    for (const NavObstacle *one : obstacles)
        if (!one->cut->obstacle) // the mesh leads round those that cut it
            add(one->cut->place - own.position, Zero,
                agent.radius + std::max({one->radius, one->size.x / 2, one->size.z / 2}), 1);
    if (others.empty()) return wanted;
    constexpr std::size_t most = 12;
    if (others.size() > most) {
        std::nth_element(others.begin(), others.begin() + most, others.end(),
            [](const Other &a, const Other &b) { return a.distance < b.distance; });
        others.resize(most);
    }
    limits.clear();
    const Vec2 velocity(own.velocity.x, own.velocity.z);
    for (const Other &other : others)
        limits.push_back(KeepClear(other.way, velocity, other.velocity, other.reach, other.share, seconds));
    const bool free = std::all_of(limits.begin(), limits.end(),
        [&](const Limit &one) { return Cross(one.along, one.point - Vec2(wanted.x, wanted.z)) <= 0; });
    if (free) return wanted;
    const Vec3 aside = FromAngles(0, 3, 0) * wanted; // two who meet head on both pass on their right
    Vec2 found;
    const std::size_t kept = Choose(limits, agent.speed, {aside.x, aside.z}, false, found);
    if (kept < limits.size()) ChooseLeastBad(limits, kept, agent.speed, found);
    return {found.x, 0, found.y};
}

/// Whoever walks turns on his heel: a bend costs no pace.
static Vec3 Steer(Vec3 velocity, Vec3 goal, float change, float seconds) {
    constexpr float turn = 600; // degrees a second
    const float speed = Length(velocity), wanted = Length(goal);
    if (speed < 0.1f || wanted < 0.1f) return MoveTowards(velocity, goal, change);
    return RotateTowards(velocity, goal, turn * seconds) * (MoveTowards(speed, wanted, change) / speed);
}

/// Upright and as good as along the way. Turning any further would only set all in motion that hangs on an object.
static bool Faces(Quat rotation, Vec3 way) {
    constexpr float noticed = 0.002f; // radians
    if (std::abs(rotation.x) + std::abs(rotation.z) > 1e-4f) return false;
    const Vec3 ahead = rotation * Forward;
    return glm::dot(ahead, way) > 0 && std::abs(ahead.x * way.z - ahead.z * way.x) < noticed * Length(way);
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
        const Vec3 goal = agent.avoids && now->wanted != Zero ? RoundOthers(agent, now->wanted, seconds) : now->wanted;
        // Somebody in the way makes one quicker than one's own will does.
        constexpr float dodge = 20; // metres a second squared
        now->velocity = goal == now->wanted ? Steer(now->velocity, goal, agent.acceleration * seconds, seconds)
                                            : MoveTowards(now->velocity, goal, dodge * seconds);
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
            Vec3 reached, within;
            // An edge between two tiles counts as open on its whole length: where it is not, he would stand caught.
            mesh->query->closestPointOnPoly(now->polygon, &to.x, &within.x, nullptr);
            mesh->query->moveAlongSurface(now->polygon, &start.x, &to.x, &filter, &reached.x, passed.data(), &count,
                static_cast<int>(passed.size()));
            if (count > 0 && SquaredDistance(Flat(reached), Flat(to)) <= SquaredDistance(Flat(within), Flat(to))) {
                now->polygon = passed[static_cast<std::size_t>(count - 1)];
                now->position = reached;
                mesh->query->getPolyHeight(now->polygon, &reached.x, &now->position.y);
            } else {
                now->position = within;
            }
        }
        if (!agent.movesObject) now->object = object.Position();
        // Not getting on: the way has changed, or others have pushed it aside.
        const float made = Distance(Flat(now->position), Flat(start));
        now->hindered = made < Length(now->wanted) * seconds * 0.2f ? now->hindered + seconds : 0;
        if (now->hindered > 0.7f && now->HasPath() && replans > 0) {
            replans--;
            agent.SetDestination(Vec3(now->destination));
        }
    }
    const Vec3 way = Flat(now->velocity);
    if (agent.turnsObject && SquaredLength(way) > 0.01f && !Faces(object.Rotation(), way))
        object.SetRotation(RotateTowards(object.Rotation(), LookRotation(way), agent.turnSpeed * seconds));
    if (!agent.movesObject) return;
    object.SetPosition(now->position + Up * agent.baseOffset);
    now->object = object.Position();
}

}
