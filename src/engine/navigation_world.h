#pragma once

// The navigation library's side of the mesh, its obstacles and links. For the navigation files only.

#include "engine/navigation.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/DetourTileCache.h>
#include <recastnavigation/DetourTileCacheBuilder.h>

namespace engine {

/// The walkable tiles of a city, packed, as they lie on disk.
struct NavTiles {
    Vec3 origin = Zero;
    float agentRadius = 0, agentHeight = 0, agentClimb = 0;
    std::vector<std::vector<unsigned char>> layers;

    static constexpr float Cell = 0.2f, CellHeight = 0.1f; // a doorway holds three cells beside its jambs
    static constexpr int Size = 80; // cells of a tile, 16 m: one is made anew within half a millisecond

    static NavTiles Make(const NavSource &source); // uses all cores
    /// Layers that fit on the tiles of a mesh with this origin, numbered from the given one on.
    static std::vector<std::vector<unsigned char>> MakePatch(const NavSource &source, Vec3 origin, int firstLayer);
    static std::string CacheFile(const NavSource &source); // named after all that it is made from
    bool Load(const std::string &file);
    void Save(const std::string &file) const;
};

/// A link as the mesh knows it.
struct NavLink::Joined {
    Vec3 from = Zero, to = Zero;
    bool bothWays = true, open = true;
    int area = 0;
    float width = 0;
    int tileX = 0, tileY = 0;
    unsigned number = 0;
    std::uint16_t Flags() const;
};

/// The tiles of a patch, from the job that makes them to the mesh.
struct NavPatch::Laid {
    std::vector<std::vector<unsigned char>> layers;
    std::vector<dtCompressedTileRef> tiles;
    std::size_t joined = 0; // of the tiles
};

struct NavObstacle::Cut {
    Vec3 place = Zero; // when last looked at
    Quat turn = NoRotation;
    float still = 0; // seconds
    dtObstacleRef obstacle = 0;
    bool cutting = false;
};

/// The mesh itself. Filled in the background, used by the game's thread.
class NavMesh : dtTileCacheMeshProcess {
public:
    explicit NavMesh(NavTiles tiles);
    ~NavMesh() override;
    NavMesh(const NavMesh &) = delete;
    NavMesh &operator=(const NavMesh &) = delete;

    void SetFlags(const NavLink::Joined &link);
    std::pair<int, int> TileOf(Vec3 place) const;
    dtCompressedTileRef Add(const std::vector<unsigned char> &layer); // to the cache; the mesh follows with its tile

    Vec3 origin;
    dtTileCache *cache = nullptr;
    dtNavMesh *mesh = nullptr;
    dtNavMeshQuery *query = nullptr;
    float agentRadius;
    std::vector<std::shared_ptr<NavLink::Joined>> links;

private:
    void process(dtNavMeshCreateParams *params, unsigned char *areas, unsigned short *flags) override;

    std::unique_ptr<dtTileCacheAlloc> allocator;
    std::unique_ptr<dtTileCacheCompressor> compressor;
    // What the tile being made is told of its links
    std::vector<float> linkEnds, linkWidths;
    std::vector<unsigned short> linkFlags;
    std::vector<unsigned char> linkAreas, linkDirections;
    std::vector<unsigned> linkNumbers;
};

class NavigationWorld {
public:
    static NavigationWorld &Get();

    void Update(float seconds);
    void Use(std::unique_ptr<NavMesh> made);
    void Join(NavLink &link);
    void Part(NavLink &link);
    void Lay(NavPatch &patch);
    void TakeUp(NavPatch &patch);
    void Remove(NavObstacle &obstacle);

    /// Nearest polygon in a mask, within that distance; 0 when there is none.
    dtPolyRef Find(Vec3 position, float radius, AreaMask areas, Vec3 &nearest) const;
    static dtQueryFilter Filter(AreaMask areas, const AreaCosts *costs = nullptr);

    std::unique_ptr<NavMesh> mesh;
    int builds = 0; // a build that was overtaken by another is thrown away
    std::vector<NavObstacle *> obstacles;
    std::vector<NavLink *> links;
    std::vector<NavAgent *> agents;
    std::vector<NavPatch *> patches;

private:
    void WatchObstacles(float seconds);
    void CutNext();
    void JoinPatches();
    void Cut(NavObstacle &obstacle);
    void MoveAgents(float seconds);
    void Prepare(NavAgent &agent, float seconds);
    Vec3 RoundOthers(const NavAgent &agent, Vec3 wanted, float seconds) const;
    void Advance(NavAgent &agent, float seconds);

    std::deque<Ref<NavObstacle>> toCut;
    std::deque<dtObstacleRef> toFill;
    std::set<std::pair<int, int>> staleTiles; // whose links have changed
    unsigned linkCount = 0;
    int patchLayers = 64; // numbers of layers that no other tile of a place has; the city's own start from 0
    int replans = 0;      // left in this frame
};

}
