/*
 * Keeps one navigation mesh for the whole program, answers point, ray and path queries on it, and
 * alters its tiles as links, patches and obstacles come and go. Build loads or makes the tiles in
 * a job and hands the finished mesh to Use, which drops all state tied to the old one and joins
 * the registered links and patches again. Components put themselves in the world's lists when
 * enabled, whether or not a mesh exists yet. Tile rebuilds and cuts are queued, and Update works
 * them off a little each frame. Queries start with Find, whose zero answer also covers a missing
 * mesh, so its result is tested before the mesh is touched.
 */
#include "engine/navigation_world.h"

#include "engine/app.h"
#include "engine/jobs.h"
#include "engine/log.h"

#include <recastnavigation/DetourCommon.h>

namespace engine {

NavigationWorld &NavigationWorld::Get() {
    static NavigationWorld world;
    return world;
}

void phase::UpdateNavigation(float seconds) { NavigationWorld::Get().Update(seconds); }

// Building

void Navigation::Build(NavSource source, std::function<void()> done) {
    // The first function fills this slot and the second empties it. The pointer to the mesh is
    // itself shared, since a lambda holding a unique_ptr directly could not be copied.
    auto tiles = std::make_shared<std::unique_ptr<NavMesh>>();
    // Build and Clear both raise the counter, and a result is used only if its number is still the
    // latest. If a second Build takes 2 while the first still runs, the first ends with 1, its
    // mesh is dropped and its callback is not called.
    const int number = ++NavigationWorld::Get().builds;
    // A whole city is large: it is not copied, however often the job changes hands.
    Jobs::Run(
        [source = std::make_shared<const NavSource>(std::move(source)), tiles] {
            const std::string file = NavTiles::CacheFile(*source);
            NavTiles made;
            // An empty name means no caching, so neither Load nor Save is tried. A missing or
            // refused file leads to the same place as a first run: the tiles are made and saved.
            if (file.empty() || !made.Load(file)) {
                made = NavTiles::Make(*source);
                if (!file.empty()) made.Save(file);
            }
            *tiles = std::make_unique<NavMesh>(std::move(made));
        },
        [tiles, number, done] {
            NavigationWorld &world = NavigationWorld::Get();
            if (number != world.builds || !*tiles) return;
            // The mesh is put in place before the callback, so the callback can already query it.
            world.Use(std::move(*tiles));
            if (done) done();
        });
}

bool Navigation::IsReady() { return NavigationWorld::Get().mesh != nullptr; }

void Navigation::Clear() {
    NavigationWorld &world = NavigationWorld::Get();
    // Makes a build that is still running outdated, or it would bring a mesh back after the
    // clearing.
    world.builds++;
    world.Use(nullptr);
}

// Takes the new mesh, or null to have none. The queues hold tile places and obstacle references of
// the old tile cache, which mean nothing in the next one, so they go together with the cut
// records.
void NavigationWorld::Use(std::unique_ptr<NavMesh> made) {
    mesh = std::move(made);
    toCut.clear();
    toFill.clear();
    staleTiles.clear();
    for (NavObstacle *obstacle : obstacles)
        *obstacle->cut = {};
    if (!mesh) return;
    // Links come before patches. One whose end lies on a patch finds no ground yet and stays
    // unjoined until JoinPatches tries it again.
    for (NavLink *link : links)
        Join(*link);
    for (NavPatch *patch : patches)
        Lay(*patch);
}

// Queries

dtQueryFilter NavigationWorld::Filter(AreaMask areas, const AreaCosts *costs) {
    dtQueryFilter filter;
    filter.setIncludeFlags(static_cast<unsigned short>(areas & AllAreas)); // the highest bit marks closed links
    // A cost multiplies the distance walked, so it is kept above zero: a free or negative area
    // would upset the search for the cheapest way. Without costs the filter keeps the library's
    // own, which are even.
    if (costs)
        for (int i = 0; i < 16; i++)
            filter.setAreaCost(i, std::max((*costs)[static_cast<std::size_t>(i)], 0.01f));
    return filter;
}

// Returns zero without a mesh, without an area to look in, or when a coordinate is infinite or not
// a number, which the sum of the three shows at once. `nearest` counts only when the result is not
// zero, as a rejected try may have written to it.
dtPolyRef NavigationWorld::Find(Vec3 position, float radius, AreaMask areas, Vec3 &nearest) const {
    if (!mesh || !(areas & AllAreas) || !std::isfinite(position.x + position.y + position.z)) return 0;
    const dtQueryFilter filter = Filter(areas);
    // Seldom is the nearest far away: every polygon within the room is looked at.
    for (float room = std::min(radius, 4.0f);; room = std::min(room * 3, radius)) {
        // The box grows threefold up to the radius asked for. A radius of 50 tries 4, 12, 36 and
        // 50; a radius of 2 is tried once.
        const Vec3 half(room);
        dtPolyRef found = 0;
        // A point near a corner of the box can be farther away than `room`. It is refused in this
        // round, as a nearer one may lie outside the box, and may be accepted in the next. The
        // small factor allows for rounding at the limit.
        mesh->query->findNearestPoly(&position.x, &half.x, &filter, &found, &nearest.x);
        // It may answer with a point outside the box it was given.
        if (found && SquaredDistance(position, nearest) <= room * room * 1.0001f) return found;
        if (room >= radius) return 0;
    }
}

static int AreaOf(dtPolyRef polygon) {
    unsigned char area = 0;
    NavigationWorld::Get().mesh->mesh->getPolyArea(polygon, &area);
    return area;
}

NavPoint Navigation::Nearest(Vec3 position, float radius, AreaMask areas) {
    NavPoint point;
    // Find writes straight into the answer, so a failure returns a fresh point instead of this
    // one.
    const dtPolyRef polygon = NavigationWorld::Get().Find(position, radius, areas, point.position);
    if (!polygon) return {};
    point.found = true;
    point.area = AreaOf(polygon);
    point.distance = Distance(position, point.position);
    return point;
}

static constexpr float EndRoom = 2; // metres that the ends of a path may lie off the mesh

NavPoint Navigation::NearestEdge(Vec3 position, AreaMask areas) {
    const NavigationWorld &world = NavigationWorld::Get();
    Vec3 start;
    const dtPolyRef polygon = world.Find(position, EndRoom, areas, start);
    if (!polygon) return {};
    const dtQueryFilter filter = NavigationWorld::Filter(areas);
    constexpr float furthest = 100;
    NavPoint point;
    Vec3 normal;
    world.mesh->query->findDistanceToWall(
        polygon, &start.x, furthest, &filter, &point.distance, &point.position.x, &normal.x);
    // When no edge lies within reach the library gives back the search radius itself, so this
    // value means that none was found.
    if (point.distance >= furthest) return {};
    point.found = true;
    point.area = AreaOf(polygon);
    // The library measured from `start`, the place moved onto the mesh; the answer is measured
    // from the place that was asked about.
    point.distance = Distance(position, point.position);
    return point;
}

bool Navigation::Ray(Vec3 from, Vec3 to, Vec3 &hit, AreaMask areas) {
    const NavigationWorld &world = NavigationWorld::Get();
    Vec3 start;
    const dtPolyRef polygon = world.Find(from, EndRoom, areas, start);
    // A start off the mesh counts as blocked on the spot: the result is true and `hit` stays at
    // `from`.
    hit = from;
    if (!polygon) return true;
    const dtQueryFilter filter = NavigationWorld::Filter(areas);
    float share = 0;
    Vec3 normal;
    std::array<dtPolyRef, 256> passed;
    int count = 0;
    world.mesh->query->raycast(
        polygon, &start.x, &to.x, &filter, &share, &normal.x, passed.data(), &count, static_cast<int>(passed.size()));
    const bool edge = share < 1; // the greatest number when the end was reached
    // With a share of 0.25, a ray from x = 0 to x = 8 ends at x = 2. Without an edge the share is
    // a huge number and must not be used as a factor, so 1 stands in for it.
    hit = LerpUnclamped(start, to, edge ? share : 1);
    // The ray ignores height, so a point on the straight line may float above or lie below the
    // ground. The last polygon passed gives the true height; if it has none for this point, the
    // line's height stays.
    float height = hit.y;
    if (count > 0 &&
        dtStatusSucceed(world.mesh->query->getPolyHeight(passed[static_cast<std::size_t>(count - 1)], &hit.x, &height)))
        hit.y = height;
    return edge;
}

/// Along the edge between two tiles the way may lead on to some corner and back.
static bool Overshoots(const std::vector<Vec3> &way, Vec3 next) {
    constexpr float Same = 0.01f; // metres
    if (way.size() < 2) return false;
    const Vec3 from = way[way.size() - 2], on = way.back() - from, back = next - way.back();
    // Share of the last stretch at which `next` lies when dropped onto it. With corners at 0 and
    // 10 and `next` at 6 on one line, it is 60 / 100 = 0.6 and the way turns back, so the corner
    // at 10 is an overshoot. The lower limit avoids dividing by zero when two corners coincide.
    const float along = glm::dot(next - from, on) / std::max(SquaredLength(on), 1e-6f);
    return glm::dot(on, back) < 0 && along >= 0 && Distance(from + on * along, next) < Same;
}

bool Navigation::FindPath(Vec3 from, Vec3 to, NavPath &path, AreaMask areas, const AreaCosts &costs) {
    // Each failure below leaves the path invalid and without corners, not with those of an earlier
    // search.
    path.Clear();
    const NavigationWorld &world = NavigationWorld::Get();
    Vec3 start, end;
    const dtPolyRef first = world.Find(from, EndRoom, areas, start), last = world.Find(to, EndRoom, areas, end);
    if (!first || !last) return false;
    const dtQueryFilter filter = NavigationWorld::Filter(areas, &costs);
    // This buffer, `corners` and the query object are shared by all calls, so two searches must
    // not run at once.
    static std::vector<dtPolyRef> polygons(4096);
    int count = 0;
    dtNavMeshQuery &query = *world.mesh->query;
    // Where no way leads, every other place would be looked at: too long a search ends with the best way so far.
    const int places = 1500 + static_cast<int>(25 * Distance(start, end));
    // The search is run in slices just to be able to limit it; one slice does it all. Ends 200 m
    // apart allow 1500 + 25 * 200 = 6500 steps.
    query.initSlicedFindPath(first, last, &start.x, &end.x, &filter);
    query.updateSlicedFindPath(places, nullptr);
    if (dtStatusFailed(query.finalizeSlicedFindPath(polygons.data(), &count, static_cast<int>(polygons.size()))) ||
        count == 0) {
        return false;
    }
    // If the limit or a gap stopped the search, the last polygon is another than the goal's. The
    // end is then moved onto that polygon, so that the corners lead to a place that can be
    // reached.
    const bool whole = polygons[static_cast<std::size_t>(count - 1)] == last;
    if (!whole) query.closestPointOnPoly(polygons[static_cast<std::size_t>(count - 1)], &end.x, &end.x, nullptr);
    static std::vector<Vec3> corners(1024);
    int cornerCount = 0;
    query.findStraightPath(&start.x, &end.x, polygons.data(), count, &corners[0].x, nullptr, nullptr, &cornerCount,
        static_cast<int>(corners.size()));
    if (cornerCount == 0) return false;
    path.corners.clear();
    for (int i = 0; i < cornerCount; ++i) {
        const Vec3 next = corners[static_cast<std::size_t>(i)];
        // A loop, because taking one corner away can show that the one before it overshoots too.
        while (Overshoots(path.corners, next))
            path.corners.pop_back();
        path.corners.push_back(next);
    }
    // A full corner buffer may have cut off the end of the way, so that counts as partial as well.
    // Partial also returns true; callers that need the goal itself must look at the state.
    path.state =
        whole && cornerCount < static_cast<int>(corners.size()) ? NavPath::State::Complete : NavPath::State::Partial;
    return true;
}

float NavPath::Length() const {
    float length = 0;
    for (std::size_t i = 1; i < corners.size(); i++)
        length += Distance(corners[i - 1], corners[i]);
    return length;
}

// Links

void NavLink::OnEnabled() {
    NavigationWorld &world = NavigationWorld::Get();
    world.links.push_back(this);
    world.Join(*this);
}

void NavLink::OnDisabled() {
    NavigationWorld &world = NavigationWorld::Get();
    std::erase(world.links, this);
    world.Part(*this);
}

void NavLink::SetOpen(bool on) {
    open = on;
    // Without a mesh record the wish is just remembered, and Join copies it later.
    if (!joined) return;
    joined->open = on; // for when its tile is made anew
    // Changes the polygon's flags in place, so a door opens or closes at once and no tile has to
    // be rebuilt.
    NavigationWorld::Get().mesh->SetFlags(*joined);
}

void NavigationWorld::Join(NavLink &link) {
    // Where this gives up, `joined` stays empty, which is how JoinPatches knows the links to try
    // again.
    link.joined.reset();
    if (!mesh) return;
    auto joined = std::make_shared<NavLink::Joined>();
    constexpr float reach = 2; // metres from an end to the mesh
    if (!Find(link.from, reach, AllAreas, joined->from) || !Find(link.to, reach, AllAreas, joined->to)) {
        // While there are patches the end may lie on one that is not joined yet, so a miss is no
        // cause for a warning.
        if (patches.empty())
            Log::Warning("navigation: an end of the link {} lies off the mesh", link.Object().Describe());
        return;
    }
    joined->bothWays = link.bothWays;
    joined->open = link.open;
    // Bit 15 marks closed links, so 14 is the highest area whose flag can be told apart from it.
    joined->area = std::clamp(link.area, 0, 14);
    joined->width = std::max(link.width, 0.3f);
    joined->number = ++linkCount;
    std::tie(joined->tileX, joined->tileY) = mesh->TileOf(joined->from);
    const auto [x, y] = mesh->TileOf(joined->to);
    // The library connects a link only within its tile and the tiles next to it. From tile 3 to
    // tile 4 works, to tile 5 would lead nowhere.
    if (std::abs(x - joined->tileX) > 1 || std::abs(y - joined->tileY) > 1) {
        Log::Warning("navigation: the link {} is too long", link.Object().Describe());
        return;
    }
    link.joined = joined;
    mesh->links.push_back(joined);
    // The connection is stored in the tile of its start, so that one is rebuilt; NavMesh::process
    // adds the link then.
    staleTiles.emplace(joined->tileX, joined->tileY);
}

void NavigationWorld::Part(NavLink &link) {
    if (!link.joined) return;
    if (mesh) {
        // The closed flag bars the way until the rebuild, which leaves the link out because it is
        // no longer in the mesh's list.
        link.joined->open = false; // at once; its tile follows
        mesh->SetFlags(*link.joined);
        std::erase(mesh->links, link.joined);
        staleTiles.emplace(link.joined->tileX, link.joined->tileY);
    }
    link.joined.reset();
}

// Patches

bool NavPatch::IsReady() const { return laid && !laid->tiles.empty() && laid->joined == laid->tiles.size(); }

void NavPatch::OnEnabled() {
    NavigationWorld &world = NavigationWorld::Get();
    world.patches.push_back(this);
    world.Lay(*this);
}

void NavPatch::OnDisabled() {
    NavigationWorld &world = NavigationWorld::Get();
    std::erase(world.patches, this);
    world.TakeUp(*this);
}

void NavigationWorld::Lay(NavPatch &patch) {
    patch.laid = nullptr;
    if (!mesh) return; // once there is one
    auto laid = std::make_shared<NavPatch::Laid>();
    patch.laid = laid;
    constexpr int most = 16; // layers on one another within a patch
    // Tiles at the same place are told apart by layer number, so each laying reserves 16 of its
    // own. From 32 this patch gets 32 to 47 and the next one starts at 48.
    const int first = patchLayers;
    patchLayers += most;
    Jobs::Run([laid, source = patch.source, origin = mesh->origin,
                  first] { laid->layers = NavTiles::MakePatch(source, origin, first); },
        [laid, patch = Ref<NavPatch>(patch)] {
            // A patch switched off and on again has a new record, so the result of its earlier job
            // is dropped here too.
            if (!patch || patch->laid != laid) return; // taken up before it lay
            for (const auto &layer : laid->layers)
                if (const dtCompressedTileRef tile = Get().mesh->Add(layer)) laid->tiles.push_back(tile);
            laid->layers.clear();
        });
}

void NavigationWorld::TakeUp(NavPatch &patch) {
    const auto laid = std::exchange(patch.laid, nullptr);
    if (!laid || !mesh) return;
    for (const dtCompressedTileRef ref : laid->tiles) {
        // The header lies in the cache's tile and goes with it, so the mesh tile is looked up and
        // removed first.
        const dtTileCacheLayerHeader &header = *mesh->cache->getTileByRef(ref)->header;
        mesh->mesh->removeTile(mesh->mesh->getTileRefAt(header.tx, header.ty, header.tlayer), nullptr, nullptr);
        mesh->cache->removeTile(ref, nullptr, nullptr);
    }
}

/// One tile a frame. Links that wait for the ground at their end follow.
void NavigationWorld::JoinPatches() {
    for (NavPatch *patch : patches) {
        // `joined` counts the tiles built and is the index of the next one. A patch of four tiles
        // takes four turns; one without tiles is passed over and does not become ready.
        if (!patch->laid || patch->laid->joined == patch->laid->tiles.size()) continue;
        mesh->cache->buildNavMeshTile(patch->laid->tiles[patch->laid->joined++], mesh->mesh);
        if (!patch->IsReady()) return;
        for (NavLink *link : links)
            if (!link->joined) Join(*link);
        return;
    }
}

// Obstacles

void NavObstacle::OnEnabled() {
    cut = std::make_shared<Cut>();
    cut->place = Position();
    NavigationWorld::Get().obstacles.push_back(this);
}

void NavObstacle::OnDisabled() {
    NavigationWorld &world = NavigationWorld::Get();
    world.Remove(*this);
    std::erase(world.obstacles, this);
}

void NavigationWorld::Remove(NavObstacle &obstacle) {
    obstacle.cut->cutting = false;
    // The reference is taken out as it is queued, so it is given back once. An obstacle still
    // waiting to be cut has none and just loses its `cutting` mark, which CutNext checks.
    if (const dtObstacleRef old = std::exchange(obstacle.cut->obstacle, 0)) toFill.push_back(old);
}

void NavigationWorld::WatchObstacles(float seconds) {
    for (NavObstacle *obstacle : obstacles) {
        NavObstacle::Cut &cut = *obstacle->cut;
        const Vec3 place = obstacle->Position();
        // Measured from the last recorded place, not from the last frame, so a slow drift adds up
        // until it passes the threshold and the standing time starts anew.
        if (SquaredDistance(place, cut.place) > obstacle->moveThreshold * obstacle->moveThreshold ||
            Angle(obstacle->Rotation(), cut.turn) > 15) {
            cut.place = place;
            cut.turn = obstacle->Rotation();
            cut.still = 0;
            if (cut.cutting) Remove(*obstacle);
            continue;
        }
        cut.still += seconds;
        const bool cuts = obstacle->cuts && cut.still >= obstacle->stillSeconds;
        if (cuts == cut.cutting) continue;
        if (!cuts) {
            Remove(*obstacle);
            continue;
        }
        // Set when queued, not when cut, or the obstacle would be queued again every frame until
        // its turn. With one second to stand and frames of 0.25 s it is queued in the fourth.
        cut.cutting = true;
        toCut.push_back(obstacle);
    }
}

void NavigationWorld::Cut(NavObstacle &obstacle) {
    const SceneObject &object = obstacle.Object();
    const Vec3 scale = glm::abs(object.WorldScale()), centre = object.ToWorld(obstacle.centre);
    // The mesh ends a walker's radius before a wall, so the cut is wider by that.
    const float around = mesh->agentRadius;
    dtObstacleRef &ref = obstacle.cut->obstacle;
    if (obstacle.size == Zero) {
        const float radius = obstacle.radius * std::max(scale.x, scale.z) + around, height = obstacle.height * scale.y;
        // With height 2, scale 1 and centre at 1, the foot is at -0.5 and the cylinder 2.5 tall:
        // the top stays at 2 and only the bottom is lowered.
        const Vec3 foot = centre - Up * (height / 2 + 0.5f); // reaches down to the ground it stands on
        mesh->cache->addObstacle(&foot.x, radius, height + 0.5f, &ref);
        return;
    }
    const Vec3 half = obstacle.size * scale / 2.0f + Vec3(around, 0.5f, around);
    // Only the turn about the vertical is passed on, so a tilted box is cut as if it stood
    // upright.
    mesh->cache->addBoxObstacle(&centre.x, &half.x, YawOf(object.Rotation()) * ToRadians, &ref);
}

/// The library forgets what it is handed too fast: a few at a time, and the next ones when those are done.
void NavigationWorld::CutNext() {
    constexpr int batch = 6, tilesPerFrame = 1;
    bool done = true;
    for (int i = 0; i < tilesPerFrame; i++) {
        mesh->cache->update(0, mesh->mesh, &done);
        if (done) break;
    }
    // New work waits until the library has finished the tiles touched by the last batch.
    if (!done) return;
    for (int i = 0; i < tilesPerFrame && !staleTiles.empty(); i++) {
        const auto [x, y] = *staleTiles.begin();
        staleTiles.erase(staleTiles.begin());
        mesh->cache->buildNavMeshTilesAt(x, y, mesh->mesh);
    }
    // Holes are filled before new ones are cut, so an obstacle that moved gives up its old place
    // first.
    for (int i = 0; i < batch && !toFill.empty(); i++) {
        mesh->cache->removeObstacle(toFill.front());
        toFill.pop_front();
    }
    for (int i = 0; i < batch && !toCut.empty(); i++) {
        const Ref<NavObstacle> next = toCut.front();
        toCut.pop_front();
        // Much can change while waiting: the obstacle may be gone, disabled or moving again. It
        // may also be queued twice after a short move, and the second entry finds the reference
        // already set.
        if (next && next->cut->cutting && !next->cut->obstacle && next->IsActiveAndEnabled()) Cut(*next);
    }
}

void NavigationWorld::Update(float seconds) {
    // The steps below use the mesh without asking for it, so none of them runs while there is
    // none.
    if (!mesh) return;
    WatchObstacles(seconds);
    CutNext();
    JoinPatches();
    MoveAgents(seconds);
}

}
