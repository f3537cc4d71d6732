#pragma once

#include "content/city/atlas.h"

/// Draws the city's shapes into a mesh, with places on the shared picture.
namespace content::city {

using engine::Mesh;

struct Brush {
    Mesh &mesh;

    /// Corners from the lower left, seen from the front: upwards, to the right, down.
    void Quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Color color, Row row = Row::Plain, Vec2 low = {0, 0}, Vec2 high = {0, 1});
    void Stripes(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Color one, Color other, int count); // the same, of cloth
    void Triangle(Vec3 a, Vec3 b, Vec3 c, Color color);            // clockwise from the front
    void Flat(const Outline &outline, float height, Color color);  // convex, seen from above
    void Under(const Outline &outline, float height, Color color); // the same from below

    /// An upright wall, seen from the right of the way from a to b. With a storey's height the row repeats upwards.
    void Wall(Vec2 a, Vec2 b, float bottom, float top, Color color, Row row = Row::Plain, float storey = 0);
    void Box(const Footprint &area, float bottom, float top, Color color, bool lid = true, bool floor = false);
    void Sign(Vec3 middle, Vec2 right, float letterHeight, int sign, Color color); // faces away from LeftOf(right)
    void Mural(Vec3 middle, Vec2 right, float wide, int mural, Color color);       // as a sign
    void Post(Vec3 foot, float height, float radius, int sides, Color color, float topRadius = -1, bool topSeen = true);
};

/// A colour with the light that gets into corners: darker towards the ground.
inline Color Shade(Color color, float factor) {
    return {color.r * factor, color.g * factor, color.b * factor, color.a};
}

constexpr Color LampLight{1.9f, 1.8f, 1.55f};
/// What was drawn in the lamps' colour shines at night; from the given vertex on.
void LightLamps(Mesh &mesh, std::size_t first, Glow glow = Glow::Warm);

/// How much of the snow lies on carriageways and all paint on them, which cars keep clear: the alpha of their colours.
constexpr float SnowOnRoads = 0.2f;
/// In the colours of its quarter.
Color ToneOf(const Ground &ground);
void DrawGround(const City &city, const Ground &ground, const GroundShape &shape, Mesh &mesh);
/// The coloured lanes of a carriageway and the bars of a crossing. `shape` is the part of the ground that is drawn.
void DrawLanes(const Ground &ground, const GroundShape &shape, Mesh &mesh);
void DrawJoints(const Ground &ground, const GroundShape &shape, Mesh &mesh); // between the slabs of yards
/// Of stone, where a pavement ends at a square or a lawn.
void DrawBorder(const Ground &ground, const GroundShape &shape, Mesh &mesh);
/// Tufts between two corners, and flowers unless it is winter.
void DrawLawn(const GroundShape &shape, Vec2 low, Vec2 high, Mesh &mesh, bool winter);
// On the streets between two corners
void DrawPaving(const City &city, Vec2 low, Vec2 high, Mesh &mesh);   // where cars are parked, and small crossings
void DrawMarkings(const City &city, Vec2 low, Vec2 high, Mesh &mesh); // what is seen near by only
void DrawBuilding(const Building &building, Mesh &mesh, bool near);
bool HasShop(const Building &building);   // with its front to the street
bool HasAwning(const Building &building); // over that front
void DrawAwning(const Building &building, Mesh &mesh, bool near);
void DrawHouse(const House &house, Mesh &mesh, bool near);
void DrawOpenBuilding(
    const OpenBuilding &building, Mesh &mesh, bool near);   // outer walls of the ground floor and signs; small rooms
void DressShop(Brush &brush, const OpenBuilding &building); // its trims
void DrawAwnings(const OpenBuilding &building, Mesh &mesh, bool near);  // over its windows
std::vector<Obstacle> BeforeFront(const OpenBuilding &building);        // columns, and posts beside a carpet
void DressFront(Brush &brush, const OpenBuilding &building, bool near); // a business's entrance, trims and sign
Vec3 SignOf(const OpenBuilding &building);                              // the middle of that sign
void DrawFarShop(const OpenBuilding &building, Mesh &mesh);
void DrawThing(const PlacedThing &thing, Mesh &mesh, bool near);
void DrawBunting(const City &city, Vec2 low, Vec2 high, Mesh &mesh); // over the narrow streets between two corners
/// What was drawn from that vertex on fades by itself before somebody's eyes.
void LetFade(Mesh &mesh, std::size_t first, float ground);
/// Small enough for it; before the others the view comes closer.
constexpr bool Fades(Thing thing) {
    switch (thing) {
    case Thing::TrafficLight: // its signals are drawn by themselves
    case Thing::Fountain:
    case Thing::Canopy: // only its posts
    case Thing::Container:
    case Thing::Crane:
    case Thing::Tank:
    case Thing::Boat:
    case Thing::Kiosk:
    case Thing::Wall:
        return false;
    default:
        return true;
    }
}
/// Between kerb and houses crowns are narrow, and high enough for awnings. A tree's variant says so.
constexpr int StreetTree(int variant) { return 1000 + variant % 5 + variant / 5 % 2 * 5; }
constexpr bool IsStreetTree(const PlacedThing &thing) { return thing.variant >= 1000; }
void DrawTreeBed(const PlacedThing &thing, Mesh &mesh);    // the earth that the paving leaves free
void DrawTreeShade(const PlacedThing &thing, Mesh &mesh);  // what its shadow is made of
void DrawThingShade(const PlacedThing &thing, Mesh &mesh); // the same for what stands on the pavement

}
