/*
 * Turns triangles and marked regions into compressed tile layers, stores these on disk, and builds
 * the mesh used at run time from them. Layout sorts the triangles into a grid and MakeTile works
 * out one tile of it; Make spreads the tiles over threads, while MakePatch goes through them alone
 * on the grid of an existing mesh. CacheFile names a result after a digest of its input, and Save
 * and Load must agree on the order of fields. NavMesh hands the layers to a tile cache and has
 * every occupied place built. For each tile built, then or later, the cache calls
 * NavMesh::process, which translates areas into flags and adds the links that start there.
 */
#include "engine/navigation_world.h"

#include "engine/app.h"
#include "engine/text.h"

#include <atomic>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/Recast.h>
#include <thread>
#include <zlib.h>

namespace engine {

struct Zip : dtTileCacheCompressor {
    int maxCompressedSize(int size) override { return static_cast<int>(compressBound(static_cast<uLong>(size))); }
    dtStatus compress(const unsigned char *from, int size, unsigned char *to, int room, int *written) override {
        // The library reads the space available from this variable and writes the length used back
        // into it. Too little space is reported as a failure.
        uLongf length = static_cast<uLongf>(room);
        // Level 1 is the fastest: a little more space is used to save time on every layer.
        if (compress2(to, &length, from, static_cast<uLong>(size), 1) != Z_OK) return DT_FAILURE;
        *written = static_cast<int>(length);
        return DT_SUCCESS;
    }
    dtStatus decompress(const unsigned char *from, int size, unsigned char *to, int room, int *written) override {
        uLongf length = static_cast<uLongf>(room);
        if (uncompress(to, &length, from, static_cast<uLong>(size)) != Z_OK) return DT_FAILURE;
        *written = static_cast<int>(length);
        return DT_SUCCESS;
    }
};

// Tiles

/// Everything that tiles are made from, sorted by tile.
struct Layout {
    struct Triangle {
        Vec3 corners[3];
        unsigned char area; // the library's: game's area + 1, 0 is not walkable
    };
    struct Region {
        NavSource::Region marks;
        // Starts inside out, so that the first corner sets both limits.
        Vec2 low{INFINITY}, high{-INFINITY}; // around its outline: most regions lie far from most tiles
    };
    // Held by reference: the source must outlive the layout.
    const NavSource &source;
    std::vector<Triangle> triangles;
    std::vector<Region> regions;
    Box bounds;
    Vec3 origin = Zero;
    int firstX = 0, firstY = 0, width = 0, height = 0; // in tiles
    // Indices into `triangles`, row by row at y * width + x. A triangle near a border is listed in
    // several tiles.
    std::vector<std::vector<int>> inTile;

    static constexpr float TileSize = NavTiles::Size * NavTiles::Cell;

    /// Moves every side of a convex outline outwards.
    static void Widen(std::vector<Vec2> &outline, float by) {
        // Each corner is worked out from its two neighbours where they were, so the moved ones
        // must not be read.
        const std::vector<Vec2> old = outline;
        // The sum is twice the signed area. For the square (0,0), (1,0), (1,1), (0,1) it is 2, and
        // its sign tells `outwards` on which side of an edge the outside lies.
        float turn = 0; // against the clock or with it
        for (std::size_t i = 0; i < old.size(); i++) {
            const Vec2 a = old[i], b = old[(i + 1) % old.size()];
            turn += a.x * b.y - a.y * b.x;
        }
        for (std::size_t i = 0; i < old.size(); i++) {
            const Vec2 here = old[i], in = here - old[(i + old.size() - 1) % old.size()],
                       out = old[(i + 1) % old.size()] - here;
            const auto outwards = [&](Vec2 side) {
                // The lower limit keeps two corners on the same spot from dividing by zero.
                const float length = std::max(glm::length(side), 1e-4f) * (turn > 0 ? 1.0f : -1.0f);
                return Vec2(side.y, -side.x) / length;
            };
            const Vec2 a = outwards(in), b = outwards(out);
            // Moves the corner so that both its sides shift by `by`. At the corner (0,0) of that
            // square the normals are (-1,0) and (0,-1), their product is 0, and 0.35 gives
            // (-0.35,-0.35). The limit of 0.2 keeps a very sharp corner from shooting far away.
            outline[i] = here + (a + b) * (by / std::max(1 + glm::dot(a, b), 0.2f));
        }
    }

    /// Starts at the lowest corner, or lies on the tiles of a mesh that does so elsewhere.
    explicit Layout(const NavSource &source, const Vec3 *elsewhere = nullptr) : source(source) {
        // The height part of a surface's normal is the cosine of its slope: at 45 degrees about
        // 0.707. Steeper ground has less, and faces that look down have a negative one.
        const float walkable = std::cos(source.agentSlope * ToRadians);
        for (const auto &surface : source.surfaces) {
            // A rest of one or two indices at the end makes no triangle and is left out.
            for (std::size_t i = 0; i + 2 < surface.triangles.size(); i += 3) {
                Triangle triangle{};
                for (std::size_t k = 0; k < 3; k++)
                    triangle.corners[k] = surface.vertices.at(surface.triangles[i + k]);
                const Vec3 front = Normalized(
                    glm::cross(triangle.corners[1] - triangle.corners[0], triangle.corners[2] - triangle.corners[0]));
                // Ground too steep to walk on is kept with area 0, since it still stands in the
                // way as a wall.
                triangle.area = front.y > walkable ? static_cast<unsigned char>(surface.area + 1) : 0;
                triangles.push_back(triangle);
            }
        }
        for (const NavSource::Region &region : source.regions) {
            Region &kept = regions.emplace_back(Region{region});
            // Closed regions are marked after the mesh has been drawn back from the walls, so they
            // have to bring the walker's distance with them.
            if (region.area < 0) Widen(kept.marks.outline, source.agentRadius);
            for (Vec2 corner : kept.marks.outline) {
                kept.low = glm::min(kept.low, corner);
                kept.high = glm::max(kept.high, corner);
            }
        }
        // Without triangles the grid stays 0 by 0, and neither Make nor MakePatch finds a tile to
        // work on.
        if (triangles.empty()) return;
        bounds = {triangles[0].corners[0], triangles[0].corners[0]};
        for (const Triangle &triangle : triangles)
            for (Vec3 corner : triangle.corners)
                bounds.Include(corner);
        // With the origin of an existing mesh the tile numbers here are the ones that mesh uses.
        origin = elsewhere ? *elsewhere : bounds.low;
        // Rounds down, not towards zero: a patch may begin before the origin, and half a tile
        // before it is tile -1, not 0.
        const auto tile = [](float way) { return static_cast<int>(std::floor(way / TileSize)); };
        firstX = tile(bounds.low.x - origin.x);
        firstY = tile(bounds.low.z - origin.z);
        // Both end tiles count: from -1 to 1 there are three.
        width = tile(bounds.high.x - origin.x) - firstX + 1;
        height = tile(bounds.high.z - origin.z) - firstY + 1;
        inTile.resize(static_cast<std::size_t>(width * height));
        // Must reach at least as far as the border that MakeTile adds, or walls just across the
        // line would be missing from its measurements.
        const float border = 2; // metres of the neighbours that a tile looks at
        const Vec3 start = Corner(0, 0);
        for (std::size_t i = 0; i < triangles.size(); i++) {
            const Vec3 *corners = triangles[i].corners;
            const Vec3 low = glm::min(corners[0], glm::min(corners[1], corners[2])) - start - border;
            const Vec3 high = glm::max(corners[0], glm::max(corners[1], corners[2])) - start + border;
            // Sorted by the box around the triangle, cut to the grid. A slanted one may be listed
            // where it does not pass, which costs time but does not change the result.
            for (int y = std::max(static_cast<int>(low.z / TileSize), 0);
                 y <= std::min(static_cast<int>(high.z / TileSize), height - 1); y++) {
                for (int x = std::max(static_cast<int>(low.x / TileSize), 0);
                     x <= std::min(static_cast<int>(high.x / TileSize), width - 1); x++) {
                    inTile[static_cast<std::size_t>(y * width + x)].push_back(static_cast<int>(i));
                }
            }
        }
    }

    Vec3 Corner(int x, int y) const {
        // Counts from the first tile of this layout, not from the origin. The height is the
        // origin's, so MakeTile replaces it.
        return origin + Vec3(static_cast<float>(firstX + x) * TileSize, 0, static_cast<float>(firstY + y) * TileSize);
    }
    std::vector<std::vector<unsigned char>> MakeTile(int x, int y, int firstLayer = 0) const;
};

// Lets a unique_ptr release the library's objects with the library's own functions, also on the
// early returns in MakeTile.
template <class T, void (*Free)(T *)> struct Freed {
    void operator()(T *one) const { Free(one); }
};
using Heights = std::unique_ptr<rcHeightfield, Freed<rcHeightfield, rcFreeHeightField>>;
using CompactHeights = std::unique_ptr<rcCompactHeightfield, Freed<rcCompactHeightfield, rcFreeCompactHeightfield>>;
using Layers = std::unique_ptr<rcHeightfieldLayerSet, Freed<rcHeightfieldLayerSet, rcFreeHeightfieldLayerSet>>;

// Rasterises the triangles, filters out what cannot be stood on, marks regions, and splits the
// rest into layers that lie above one another. No ground, or a step that fails, gives an empty
// list and so a gap in the mesh. It changes nothing in the layout, which is why Make can call it
// from several threads.
std::vector<std::vector<unsigned char>> Layout::MakeTile(int x, int y, int firstLayer) const {
    const std::vector<int> &inside = inTile[static_cast<std::size_t>(y * width + x)];
    std::vector<std::vector<unsigned char>> made;
    if (inside.empty()) return made;

    // The distance to walls is at least one cell. The border is wider than that, because a wall in
    // the next tile must also push back the ground in this one.
    const int radius = std::max(static_cast<int>(source.agentRadius / NavTiles::Cell), 1), border = radius + 3;
    // Height is rounded up and climb down, so rounding does not let a walker through where it
    // would not fit. The added 0.01 saves exact multiples: 2.9999 steps become 3, not 2.
    const int tall = static_cast<int>(std::ceil(source.agentHeight / NavTiles::CellHeight));
    const int climb = static_cast<int>(source.agentClimb / NavTiles::CellHeight + 0.01f);
    const int cells = NavTiles::Size + 2 * border;
    Box box;
    box.low = Corner(x, y);
    // All tiles measure height from the same level, so their cells match where they meet. The
    // metre on top leaves room above the highest ground.
    box.low.y = bounds.low.y;
    box.high = {box.low.x + TileSize, bounds.high.y + 1, box.low.z + TileSize};
    const float edge = static_cast<float>(border) * NavTiles::Cell;
    Box wide{box.low - Vec3(edge, 0, edge), box.high + Vec3(edge, 0, edge)};

    rcContext quiet(false);
    Heights heights(rcAllocHeightfield());
    if (!rcCreateHeightfield(
            &quiet, *heights, cells, cells, &wide.low.x, &wide.high.x, NavTiles::Cell, NavTiles::CellHeight))
        return made;
    for (int index : inside) {
        const Triangle &triangle = triangles[static_cast<std::size_t>(index)];
        rcRasterizeTriangle(&quiet, &triangle.corners[0].x, &triangle.corners[1].x, &triangle.corners[2].x,
            triangle.area, *heights, climb);
    }
    // The order matters: the first filter makes low steps walkable and would undo the work of the
    // ledge filter if it ran after it.
    rcFilterLowHangingWalkableObstacles(&quiet, climb, *heights);
    rcFilterLedgeSpans(&quiet, tall, climb, *heights);
    rcFilterWalkableLowHeightSpans(&quiet, tall, *heights);
    CompactHeights compact(rcAllocCompactHeightfield());
    if (!rcBuildCompactHeightfield(&quiet, tall, climb, *heights, *compact)) return made;
    // Nothing below needs the full heights, so their memory is released before the layers are
    // made.
    heights.reset();
    const auto mark = [&](bool closing) {
        for (const auto &[region, low, high] : regions) {
            if ((region.area < 0) != closing) continue;
            // The second part of a Vec2 is the world's z, hence y against z. The border is
            // included, as a region there affects the drawing back too.
            if (high.x < wide.low.x || low.x > wide.high.x || high.y < wide.low.z || low.y > wide.high.z) continue;
            std::vector<float> outline;
            for (Vec2 corner : region.outline)
                outline.insert(outline.end(), {corner.x, 0, corner.y});
            // The same shift as for triangles: area 3 becomes 4, and -1 becomes 0, which is not
            // walkable. Cells that are already 0 keep it, so a region cannot open steep ground.
            // Where two overlap, the later one in the list wins.
            rcMarkConvexPolyArea(&quiet, outline.data(), static_cast<int>(region.outline.size()), region.low,
                region.high, static_cast<unsigned char>(region.area + 1), *compact);
        }
    };
    // Changes of area go first. A closed region marked here would be widened a second time by the
    // next step.
    mark(false);
    if (!rcErodeWalkableArea(&quiet, radius, *compact)) return made;
    mark(true); // these keep their distance to a finer measure than whole cells
    Layers layers(rcAllocHeightfieldLayerSet());
    if (!rcBuildHeightfieldLayers(&quiet, *compact, border, tall, *layers)) return made;

    Zip zip;
    for (int i = 0; i < layers->nlayers; i++) {
        const rcHeightfieldLayer &layer = layers->layers[i];
        dtTileCacheLayerHeader header{};
        header.magic = DT_TILECACHE_MAGIC;
        header.version = DT_TILECACHE_VERSION;
        // Numbers on the mesh's grid, not this layout's: with firstX at -1, column 0 is tile -1.
        header.tx = firstX + x;
        header.ty = firstY + y;
        // Patches start at a number reserved for them, so their layers do not clash with others at
        // the same place.
        header.tlayer = firstLayer + i;
        rcVcopy(header.bmin, layer.bmin);
        rcVcopy(header.bmax, layer.bmax);
        // One byte each, so a tile may be at most 255 cells wide.
        header.width = static_cast<unsigned char>(layer.width);
        header.height = static_cast<unsigned char>(layer.height);
        header.minx = static_cast<unsigned char>(layer.minx);
        header.maxx = static_cast<unsigned char>(layer.maxx);
        header.miny = static_cast<unsigned char>(layer.miny);
        header.maxy = static_cast<unsigned char>(layer.maxy);
        header.hmin = static_cast<unsigned short>(layer.hmin);
        header.hmax = static_cast<unsigned short>(layer.hmax);
        unsigned char *data = nullptr;
        int size = 0;
        // A layer that cannot be packed is left out and the others go on. On success the library
        // allocates `data`, which is copied and then released the library's way.
        if (dtStatusFailed(dtBuildTileCacheLayer(&zip, &header, layer.heights, layer.areas, layer.cons, &data, &size)))
            continue;
        made.emplace_back(data, data + size);
        dtFree(data);
    }
    return made;
}

NavTiles NavTiles::Make(const NavSource &source) {
    const Layout layout(source);
    NavTiles tiles;
    tiles.origin = layout.origin;
    tiles.agentRadius = source.agentRadius;
    tiles.agentHeight = source.agentHeight;
    tiles.agentClimb = source.agentClimb;
    // One slot for each tile, laid out before the threads start. Each thread writes to slots of
    // its own and the outer list does not grow, so no lock is needed.
    std::vector<std::vector<std::vector<unsigned char>>> made(layout.inTile.size());
    std::atomic<std::size_t> next = 0;
    auto work = [&] {
        // Taking the number and raising it is one step, so no two threads get the same tile, and a
        // thread with slow tiles simply takes fewer.
        for (std::size_t i; (i = next++) < made.size();) {
            // Turns the slot back into column and row: slot 7 in a grid three wide is column 1,
            // row 2.
            made[i] = layout.MakeTile(static_cast<int>(i) % layout.width, static_cast<int>(i) / layout.width);
        }
    };
    std::vector<std::thread> helpers;
    // The number of processors may be reported as 0 when unknown, and more threads than tiles
    // would have nothing to do.
    const std::size_t most = std::min<std::size_t>(std::max(std::thread::hardware_concurrency(), 1u), made.size());
    // Begins at 1 because the calling thread does its share as well.
    for (std::size_t i = 1; i < most; i++)
        helpers.emplace_back(work);
    work();
    // All slots have to be filled before they are read. They are then gathered in tile order, so
    // the result does not depend on which thread was faster.
    for (std::thread &helper : helpers)
        helper.join();
    for (auto &tile : made)
        for (auto &layer : tile)
            tiles.layers.push_back(std::move(layer));
    return tiles;
}

std::vector<std::vector<unsigned char>> NavTiles::MakePatch(const NavSource &source, Vec3 origin, int firstLayer) {
    const Layout layout(source, &origin);
    std::vector<std::vector<unsigned char>> layers;
    for (int y = 0; y < layout.height; y++)
        for (int x = 0; x < layout.width; x++)
            for (auto &layer : layout.MakeTile(x, y, firstLayer))
                layers.push_back(std::move(layer));
    return layers;
}

// On disk

struct Digest {
    // Mixes in one byte after another, so the order of the calls counts. The raw memory is read: a
    // type with gaps between its members would add bytes of no fixed value, and the name would
    // change from run to run.
    std::uint64_t value = 14695981039346656037ull;
    template <class T> void Add(const T *data, std::size_t count) {
        const auto *bytes = reinterpret_cast<const unsigned char *>(data);
        for (std::size_t i = 0; i < count * sizeof(T); i++)
            value = (value ^ bytes[i]) * 1099511628211ull;
    }
    template <class T> void Add(const T &one) { Add(&one, 1); }
};

std::string NavTiles::CacheFile(const NavSource &source) {
    // Without a key there is no name, and Build leaves the disk alone.
    if (source.cacheKey.empty()) return {};
    Digest digest;
    // Has to be raised when the making of tiles changes but its input does not, or old files would
    // still be taken for good.
    constexpr int version = 2;
    digest.Add(version);
    // The grid sizes are part of the name, so a change to them leads to a new file without a new
    // version number.
    for (float number : {Cell, CellHeight, static_cast<float>(Size), source.agentRadius, source.agentHeight,
             source.agentClimb, source.agentSlope}) {
        digest.Add(number);
    }
    for (const auto &surface : source.surfaces) {
        digest.Add(surface.vertices.data(), surface.vertices.size());
        digest.Add(surface.triangles.data(), surface.triangles.size());
        digest.Add(surface.area);
    }
    for (const auto &region : source.regions) {
        digest.Add(region.outline.data(), region.outline.size());
        digest.Add(region.low);
        digest.Add(region.high);
        digest.Add(region.area);
    }
    // A variable that is set but empty counts as not set. Without a home either, the files go
    // below the working directory.
    const char *cache = std::getenv("XDG_CACHE_HOME");
    const char *home = std::getenv("HOME");
    const std::filesystem::path folder =
        cache && *cache ? std::filesystem::path(cache) : std::filesystem::path(home ? home : ".") / ".cache";
    return folder / ToLower(App::Options().title) / fmt::format("{}-{:016x}.nav", source.cacheKey, digest.value);
}

/// Stands at the end of the file: a damaged one would leave the streets without people at every start.
static std::uint32_t SumOf(std::string_view bytes) {
    // This variant takes the length as a size_t, so a large file is summed whole.
    return static_cast<std::uint32_t>(crc32_z(0, reinterpret_cast<const Bytef *>(bytes.data()), bytes.size()));
}

static constexpr std::uint32_t FileMark = 0x3256414e; // NAV2

bool NavTiles::Load(const std::string &file) {
    std::error_code error;
    const std::size_t size = std::filesystem::file_size(file, error);
    std::uint32_t mark = 0, count = 0, sum = 0;
    // Shorter files could not hold the mark and the sum that are read next.
    if (error || size < sizeof mark + sizeof sum) return false;
    std::string bytes(size, '\0');
    if (!std::ifstream(file, std::ios::binary).read(bytes.data(), static_cast<std::streamsize>(size))) return false;
    std::string_view rest = bytes;
    auto read = [&](auto &value) {
        std::memcpy(&value, rest.data(), sizeof value);
        rest.remove_prefix(sizeof value);
    };
    std::memcpy(&sum, bytes.data() + size - sizeof sum, sizeof sum);
    read(mark);
    // The sum covers all that stands before it, the mark included. Both are tested before a member
    // is written, so a refused file leaves this object as it was.
    if (mark != FileMark || sum != SumOf({bytes.data(), size - sizeof sum})) return false;
    // From here on the order and types must be the same as in Save.
    read(origin);
    read(agentRadius);
    read(agentHeight);
    read(agentClimb);
    read(count);
    // `count` serves twice: here as the number of layers, in the loop as the length of each one.
    layers.resize(count);
    for (auto &layer : layers) {
        read(count);
        layer.assign(rest.begin(), rest.begin() + count);
        rest.remove_prefix(count);
    }
    return true;
}

void NavTiles::Save(const std::string &file) const {
    std::string bytes;
    auto write = [&](const auto &value) { bytes.append(reinterpret_cast<const char *>(&value), sizeof value); };
    write(FileMark);
    write(origin);
    write(agentRadius);
    write(agentHeight);
    write(agentClimb);
    write(static_cast<std::uint32_t>(layers.size()));
    for (const auto &layer : layers) {
        write(static_cast<std::uint32_t>(layer.size()));
        bytes.append(layer.begin(), layer.end());
    }
    // The sum is worked out before it is appended, so it covers everything but itself, as Load
    // expects.
    write(SumOf(bytes));
    std::error_code ignored; // without it the mesh is built anew next time
    std::filesystem::create_directories(std::filesystem::path(file).parent_path(), ignored);
    // Written under a name of its own and renamed when complete, so a reader finds the old file or
    // the whole new one. The thread's number keeps two saves in this process apart.
    const std::string unfinished = fmt::format("{}.{}", file, std::hash<std::thread::id>()(std::this_thread::get_id()));
    std::ofstream out(unfinished, std::ios::binary);
    out << bytes;
    // Closing writes out what is still buffered, so only afterwards does the stream's state tell
    // whether all of it reached the file.
    out.close();
    if (out)
        std::filesystem::rename(unfinished, file, ignored);
    else
        std::filesystem::remove(unfinished, ignored);
}

// The mesh

NavMesh::NavMesh(NavTiles tiles)
    : origin(tiles.origin), agentRadius(tiles.agentRadius), allocator(std::make_unique<dtTileCacheAlloc>()),
      compressor(std::make_unique<Zip>()) {
    // References have 22 bits for tile and polygon together.
    int bits = 1;
    // Finds the fewest bits that number all layers, a quarter more, and 16. For 1000 layers that
    // is 1266, so 11 bits: 2048 tiles, and with the other 11 bits up to 2048 polygons in each.
    while ((1u << bits) < tiles.layers.size() * 5 / 4 + 16) // room for patches
        bits++;
    dtTileCacheParams cacheParams{};
    std::copy_n(&tiles.origin.x, 3, cacheParams.orig);
    cacheParams.cs = NavTiles::Cell;
    cacheParams.ch = NavTiles::CellHeight;
    cacheParams.width = cacheParams.height = NavTiles::Size;
    cacheParams.walkableHeight = tiles.agentHeight;
    cacheParams.walkableRadius = tiles.agentRadius;
    cacheParams.walkableClimb = tiles.agentClimb;
    cacheParams.maxSimplificationError = 0.8f; // cells; more would cut the corners of doorways
    cacheParams.maxTiles = 1 << bits;
    cacheParams.maxObstacles = 4096;
    cache = dtAllocTileCache();
    // The cache keeps pointers to this object and to the two helpers it owns, so a mesh must stay
    // at its address once made.
    cache->init(&cacheParams, allocator.get(), compressor.get(), this);

    dtNavMeshParams meshParams{};
    // Origin and tile size must match the cache's, or tiles would be joined at the wrong places.
    std::copy_n(&tiles.origin.x, 3, meshParams.orig);
    meshParams.tileWidth = meshParams.tileHeight = NavTiles::Size * NavTiles::Cell;
    meshParams.maxTiles = 1 << bits;
    meshParams.maxPolys = 1 << (22 - bits);
    mesh = dtAllocNavMesh();
    mesh->init(&meshParams);

    // A set, since several layers can share a place and building it once covers them all.
    std::set<std::pair<int, int>> places;
    for (const auto &layer : tiles.layers) {
        if (!Add(layer)) continue;
        // Each packed layer begins with its header, which tells the place without unpacking.
        const auto *header = reinterpret_cast<const dtTileCacheLayerHeader *>(layer.data());
        places.emplace(header->tx, header->ty);
    }
    for (auto [x, y] : places)
        cache->buildNavMeshTilesAt(x, y, mesh);
    query = dtAllocNavMeshQuery();
    query->init(mesh, 65535); // with fewer nodes paths across the city end half-way
}

dtCompressedTileRef NavMesh::Add(const std::vector<unsigned char> &layer) {
    // The cache frees this memory itself later, so it has to come from the library's allocator and
    // cannot be the vector's own.
    auto *data = static_cast<unsigned char *>(dtAlloc(layer.size(), DT_ALLOC_PERM));
    std::copy(layer.begin(), layer.end(), data);
    dtCompressedTileRef tile = 0;
    if (dtStatusSucceed(cache->addTile(data, static_cast<int>(layer.size()), DT_COMPRESSEDTILE_FREE_DATA, &tile)))
        return tile;
    // A refused tile did not change hands, so the copy is released here. Zero tells the caller
    // that nothing was added.
    dtFree(data);
    return 0;
}

NavMesh::~NavMesh() {
    // The query points at the mesh, so it goes first. The cache still needs its allocator here,
    // and members are destroyed only after this body.
    dtFreeNavMeshQuery(query);
    dtFreeNavMesh(mesh);
    dtFreeTileCache(cache);
}

// An open link looks like ground of its area: area 3 gives 8. A closed one has just the top bit,
// which NavigationWorld::Filter leaves out of its searches.
std::uint16_t NavLink::Joined::Flags() const { return static_cast<std::uint16_t>(open ? 1 << area : 0x8000); }

void NavMesh::process(dtNavMeshCreateParams *params, unsigned char *areas, unsigned short *flags) {
    for (int i = 0; i < params->polyCount; i++) {
        // Takes back the shift by one made in building: 4 becomes the game's area 3, and its flag
        // is 1 << 3 = 8, the bit that an AreaMask uses.
        areas[i] = static_cast<unsigned char>(std::max(areas[i] - 1, 0));
        flags[i] = static_cast<unsigned short>(1 << areas[i]);
    }
    // The library reads these lists after this function has returned, so they are members and not
    // locals. They are emptied first because the previous tile left its links in them.
    linkEnds.clear();
    linkWidths.clear();
    linkFlags.clear();
    linkAreas.clear();
    linkDirections.clear();
    linkNumbers.clear();
    for (const auto &link : links) {
        // A link is stored once, in the tile where it starts, even if it ends in the next.
        if (link->tileX != params->tileX || link->tileY != params->tileY) continue;
        // Six numbers for each link, two ends of three, while the other lists get one. All must be
        // filled in the same order, as the library matches them by position.
        for (Vec3 end : {link->from, link->to})
            linkEnds.insert(linkEnds.end(), {end.x, end.y, end.z});
        linkWidths.push_back(link->width);
        linkFlags.push_back(link->Flags());
        linkAreas.push_back(static_cast<unsigned char>(link->area));
        linkDirections.push_back(link->bothWays ? DT_OFFMESH_CON_BIDIR : 0);
        linkNumbers.push_back(link->number);
    }
    params->offMeshConCount = static_cast<int>(linkNumbers.size());
    params->offMeshConVerts = linkEnds.data();
    params->offMeshConRad = linkWidths.data();
    params->offMeshConFlags = linkFlags.data();
    params->offMeshConAreas = linkAreas.data();
    params->offMeshConDir = linkDirections.data();
    params->offMeshConUserID = linkNumbers.data();
}

std::pair<int, int> NavMesh::TileOf(Vec3 place) const {
    int x = 0, y = 0;
    mesh->calcTileLoc(&place.x, &x, &y);
    return {x, y};
}

void NavMesh::SetFlags(const NavLink::Joined &link) {
    const dtMeshTile *tiles[32];
    // Several layers can lie at one place, and the link may be in any of them.
    const int count = mesh->getTilesAt(link.tileX, link.tileY, tiles, 32);
    for (int i = 0; i < count; i++) {
        for (int k = 0; k < tiles[i]->header->offMeshConCount; k++) {
            const dtOffMeshConnection &one = tiles[i]->offMeshCons[k];
            // Found by its number, because a rebuild may give the connection another polygon. If
            // its tile has not been built with it yet, nothing matches here, and process takes the
            // flag from the record later.
            if (one.userId == link.number) mesh->setPolyFlags(mesh->getPolyRefBase(tiles[i]) | one.poly, link.Flags());
        }
    }
}

}
