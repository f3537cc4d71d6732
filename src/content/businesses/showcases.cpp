/*
 * Builds the glass cases of two shops, with their contents, into two shared meshes, one for panes
 * and one for goods. Fill walks the building's "glassTrigger" marks, sets a case one cell ahead of
 * each, and lets AddPane and AddGoods append to the meshes. By counting corners before and after,
 * it records which stretch belongs to which case or piece, so nothing else may be added between
 * the two counts. A Tray carries the target mesh and the piece's placement to the shape builders.
 * ShowcasesOf keeps the results for the whole run.
 */
#include "content/businesses/showcases.h"

#include "content/city/city.h"
#include "core/businesses.h"
#include "engine/mesh.h"

#include <array>
#include <cmath>

namespace content {

using namespace engine;

namespace {

constexpr Color Gold{1.0f, 0.78f, 0.34f}, RoseGold{1.0f, 0.70f, 0.56f}, Silver{0.90f, 0.93f, 0.97f},
    Diamond{0.86f, 0.97f, 1.0f}, Ruby{0.95f, 0.10f, 0.22f}, Sapphire{0.16f, 0.32f, 1.0f}, Emerald{0.08f, 0.86f, 0.46f},
    Amethyst{0.68f, 0.30f, 0.95f};

/// Where a piece lies: on the velvet, turned towards who looks at it.
struct Tray {
    // Only borrowed: the mesh must outlive the tray.
    Mesh &mesh;
    Mat4 at;

    Mat4 Put(Vec3 place, Vec3 angles = Zero) const {
        // Read from the right: the piece turns about its own origin, moves to its place on the
        // tray, then goes out into the world.
        return at * glm::translate(Mat4(1), place) * glm::mat4_cast(FromAngles(angles));
    }
    /// Cut stones have edges: up to six sides stay flat.
    void Stone(Vec3 place, float size, Color color, Vec3 angles = Zero) const {
        // The place is the stone's widest level. A stone of size 0.03 reaches 0.03 below it to a
        // point and 0.0126 above it to a flat top.
        mesh.AddTurned(
            {{0, -size}, {size, 0}, {size * 0.62f, size * 0.42f}, {0, size * 0.42f}}, 6, color, 0, Put(place, angles));
    }
    void Ring(Vec3 place, float radius, float half, Color color, Vec3 angles = Zero, int sides = 10) const {
        // The first point comes again at the end to close the square section.
        mesh.AddTurned({{radius - half, -half}, {radius + half, -half}, {radius + half, half}, {radius - half, half},
                           {radius - half, -half}},
            sides, color, 0, Put(place, angles));
    }
    /// Stones on a line that hangs between two points, the largest in the middle.
    void Chain(Vec3 from, Vec3 to, float sag, int stones, float size, Color color, Color metal) const {
        for (int i = 0; i < stones; i++) {
            // Needs at least two stones, as it divides by their number less one. The second value
            // is 0 at both ends and 1 halfway.
            const float t = static_cast<float>(i) / static_cast<float>(stones - 1), middle = 1 - std::abs(2 * t - 1);
            // 4t(1 - t) peaks at 1 halfway. With the necklace's sag of 0.12, the middle stone
            // hangs 0.09 lower and 0.06 further forward than the ends.
            const Vec3 place = Lerp(from, to, t) + Vec3(0, -0.75f, -0.5f) * (sag * 4 * t * (1 - t));
            Stone(place, size * (0.55f + 0.6f * middle), i % 2 ? metal : color, {-60, 0, 0});
        }
    }
};

void AddRing(const Tray &tray, Color stone, Color metal) {
    tray.Ring({0, 0.035f, 0}, 0.038f, 0.007f, metal, {90, 0, 0});
    // The band's top is at 0.035 + 0.045 = 0.080 and the stone's point at 0.062, so the stone sits
    // in the metal.
    tray.Stone({0, 0.092f, 0}, 0.030f, stone);
    for (float side : {-1.0f, 1.0f})
        tray.Stone({side * 0.028f, 0.076f, 0}, 0.012f, Diamond);
}

void AddBracelet(const Tray &tray, Color stone, Color metal) {
    tray.Ring({0, 0.014f, 0}, 0.075f, 0.010f, metal, {0, 0, 0}, 14);
    for (int i = 0; i < 8; i++) {
        const float angle = static_cast<float>(i) * Pi / 4;
        tray.Stone({std::sin(angle) * 0.075f, 0.030f, std::cos(angle) * 0.075f}, 0.015f, stone);
    }
}

void AddTiara(const Tray &tray, Color stone, Color metal) {
    tray.Ring({0, 0.012f, 0}, 0.085f, 0.009f, metal, {0, 0, 0}, 14);
    // Seven spikes over the front, up to 1.26 radians to either side; the middle one has height
    // 0.11, the outermost 0.068.
    for (int i = 0; i < 7; i++) {
        const float angle = (static_cast<float>(i) - 3) * 0.42f,
                    high = 0.11f - 0.014f * std::abs(static_cast<float>(i) - 3);
        const Vec3 foot{std::sin(angle) * 0.085f, 0.02f, -std::cos(angle) * 0.085f};
        // AddCylinder gets finished points, so the tray's matrix is applied by hand. The radii
        // don't pass through it and keep their thickness on an enlarged tray.
        tray.mesh.AddCylinder(Vec3(tray.at * Vec4(foot, 1)), Vec3(tray.at * Vec4(foot + Up * (high - 0.02f), 1)),
            0.006f, 0.004f, 3, metal, 0, false);
        tray.Stone(foot + Up * high, i == 3 ? 0.022f : 0.014f, i % 2 ? Diamond : stone);
    }
}

/// Lies on a small bust, which belongs to the case.
void AddNecklace(const Tray &tray, Color stone, Color metal) {
    // An odd number puts a coloured stone at both ends and in the middle, where the pendant hangs
    // just below.
    tray.Chain({-0.062f, 0.185f, -0.008f}, {0.062f, 0.185f, -0.008f}, 0.12f, 13, 0.014f, stone, metal);
    tray.Stone({0, 0.082f, -0.075f}, 0.034f, stone, {-60, 0, 0});
}

void AddWatch(const Tray &tray, Color metal, Color dial, Color strap) {
    // Stands upright around its cushion, which belongs to the case, and leans back a little.
    const Mat4 up = tray.Put({0, 0.085f, -0.036f}, {-66, 0, 0});
    tray.mesh.AddTurned({{0, 0}, {0.036f, 0}, {0.038f, 0.010f}, {0.030f, 0.016f}}, 12, metal, 0, up);
    // The dial lies at 0.0145, under the rim's 0.016, and the hands run between them at 0.0155.
    tray.mesh.AddTurned({{0.030f, 0.0145f}, {0, 0.0145f}}, 12, dial, 0, up);
    const auto hand = [&](float degrees, float length) {
        const Mat4 at = up * glm::mat4_cast(FromAngles(0, degrees, 0));
        const auto point = [&](float x, float z) { return Vec3(at * Vec4(x, 0.0155f, z, 1)); };
        tray.mesh.AddQuad(point(-0.0018f, 0), point(-0.0018f, length), point(0.0018f, length), point(0.0018f, 0),
            dial.r + dial.g > 1 ? Color{0.05f, 0.05f, 0.08f} : Silver);
    };
    hand(305, 0.016f);
    hand(55, 0.024f);
    for (float side : {-1.0f, 1.0f}) {
        const auto point = [&](float x, float y, float z) { return Vec3(up * Vec4(x, y, side * z, 1)); };
        const Vec3 a = point(-0.017f, 0.004f, 0.032f), b = point(0.017f, 0.004f, 0.032f),
                   c = point(0.014f, -0.050f, 0.066f), d = point(-0.014f, -0.050f, 0.066f);
        // Mirroring z reverses the winding, so the two halves list their corners in opposite order
        // to face the same way out.
        if (side > 0)
            tray.mesh.AddQuad(a, d, c, b, strap);
        else
            tray.mesh.AddQuad(b, c, d, a, strap);
    }
}

void AddPane(Mesh &mesh, const Mat4 &at) {
    constexpr float half = 0.40f, high = 0.36f;
    const auto point = [&](float x, float y, float z) { return Vec3(at * Vec4(x, y, z, 1)); };
    constexpr Color glass{0.86f, 0.96f, 1.0f, 1};
    constexpr std::array<Vec2, 4> corners{{{-half, -half}, {half, -half}, {half, half}, {-half, half}}};
    // Four walls, the last joining corner 3 to corner 0, then a lid; there is no floor.
    for (std::size_t i = 0; i < 4; i++) {
        const Vec2 a = corners[i], b = corners[(i + 1) % 4];
        mesh.AddQuad(point(a.x, 0, a.y), point(a.x, high, a.y), point(b.x, high, b.y), point(b.x, 0, b.y), glass);
    }
    mesh.AddQuad(
        point(-half, high, -half), point(-half, high, half), point(half, high, half), point(half, high, -half), glass);
}

void AddGoods(const Tray &tray, int business, std::size_t number, int which) {
    constexpr std::array stones{Diamond, Ruby, Sapphire, Emerald, Amethyst};
    constexpr std::array metals{Gold, Silver, RoseGold};
    if (business == business::WatchShop) {
        constexpr std::array dials{Color{0.95f, 0.95f, 0.90f}, Color{0.06f, 0.10f, 0.24f}, Color{0.04f, 0.05f, 0.06f},
            Color{0.06f, 0.30f, 0.22f}};
        constexpr std::array straps{Color{0.34f, 0.18f, 0.10f}, Silver, Color{0.08f, 0.08f, 0.10f}, Gold};
        // As number * 3 drops out of kind % 3, the metal follows the piece alone. Dial and strap
        // vary by case: case 1, piece 0 gives kind 3, so a green dial and a silver strap.
        const std::size_t kind = number * 3 + static_cast<std::size_t>(which);
        return AddWatch(tray, which == 2 ? Gold : metals[kind % 3], dials[kind % 4], straps[(kind / 2) % 4]);
    }
    // Case 3, piece 0 takes stone 6 % 5 = 1, the ruby. Metal and small shape both follow number %
    // 3, so rings are gold, tiaras silver and bracelets rose gold.
    const Color stone = stones[(number * 2 + static_cast<std::size_t>(which)) % stones.size()],
                metal = metals[number % 3];
    if (which == 1) return AddNecklace(tray, stone, metal);
    constexpr void (*small[])(const Tray &, Color, Color){AddRing, AddTiara, AddBracelet};
    small[number % 3](tray, stone, metal);
}

Showcases Fill(int business) {
    using namespace city;
    Showcases made;
    made.panes = std::make_shared<Mesh>();
    made.goods = std::make_shared<Mesh>();
    // Returns before the number becomes an index, since -1 would turn into a huge one. The meshes
    // exist even so, only empty.
    if (business != business::JewelryStore && business != business::WatchShop) return made;
    const OpenBuilding &building = TheCity().openBuildings.at(static_cast<std::size_t>(business));
    const auto corners = [](const Mesh &mesh) { return static_cast<int>(mesh.parts[0].size()); };
    for (const Spot &before : building.SpotsNamed("glassTrigger")) {
        const Vec3 ahead = FromAngles(0, before.yaw, 0) * Forward;
        const Vec3 foot = OnGround(FromAbove(before.position + ahead * Cell), FloorHeight + ShowcaseFloor);
        // A case is seen from where its mark stands.
        const Mat4 at = glm::translate(Mat4(1), foot) * glm::mat4_cast(FromAngles(0, before.yaw, 0));
        game::GlassData one;
        // The zone lies around the mark itself, not around the case ahead of it.
        one.zone = {OnGround(FromAbove(before.position), FloorHeight + 1), {Cell, 2, Cell}};
        // Counts entries of the mesh's first part, not triangles. The first case starts at 0, the
        // next where that one ended.
        one.triIndex = one.triIndexAdjusted = corners(*made.panes);
        AddPane(*made.panes, at);
        one.triCount = corners(*made.panes) - one.triIndex;

        const int pieces = business == business::WatchShop ? 3 : 2;
        for (int i = 0; i < pieces; i++) {
            const float across = business == business::WatchShop ? 0.22f * static_cast<float>(i - 1)
                                 : i == 0                        ? -0.17f
                                                                 : 0.16f;
            const float size = business == business::WatchShop ? 1.15f : i == 0 ? 1.5f : 1.0f;
            // The scale comes last, so it enlarges the piece about its own spot without moving it
            // across the velvet.
            const Tray tray{*made.goods, at * glm::translate(Mat4(1), Vec3(across, 0.012f, i == 1 ? 0.06f : -0.04f)) *
                                             glm::scale(Mat4(1), Vec3(size))};
            game::JewelleryData jewel;
            jewel.jewel = Vec3(tray.at * Vec4(0, 0.1f, 0, 1));
            jewel.cashValue = 300 + 100 * i;
            jewel.triIndex = jewel.triIndexAdjusted = corners(*made.goods);
            // The case is only appended after this loop, so the size is still this case's own
            // number.
            AddGoods(tray, business, made.cases.size(), i);
            jewel.triCount = corners(*made.goods) - jewel.triIndex;
            one.jewellery.push_back(jewel);
        }
        made.cases.push_back(std::move(one));
    }
    return made;
}

}

const Showcases &ShowcasesOf(int business) {
    // The first call, for whichever business, fills all three, so the city must be ready by then.
    // The references stay valid because the objects are static.
    static const Showcases jewels = Fill(business::JewelryStore), watches = Fill(business::WatchShop), none = Fill(-1);
    return business == business::JewelryStore ? jewels : business == business::WatchShop ? watches : none;
}

}
