#pragma once

#include "content/businesses/pictures.h"
#include "content/city/city.h"
#include "engine/mesh.h"

#include <functional>

/// Builds what one sees inside a business. The light of its lamps is painted on the surfaces, so the rooms keep their
/// mood at any hour and cost nothing.
namespace content {

using namespace engine;
using city::Cell;
using city::Fitting;
using city::FloorHeight;
using city::OpenBuilding;

/// What a surface is made of; each is a part of the mesh.
enum class Stuff : int { Matt, Polished, Glowing, Glass };

struct Tone {
    Color color;
    Picture picture = Picture::Plain;
    Stuff stuff = Stuff::Matt;
};

/// A room's shell. Heights in metres above the floor.
struct Shell {
    Tone floor, low, high, ceiling; // the wall's lower and upper part
    float split = 1.0f;             // between these
    Color rim{0.9f, 0.9f, 0.9f};    // skirting, rail and cornice
};

class Decor {
public:
    explicit Decor(const OpenBuilding &building);

    const OpenBuilding &building;
    std::shared_ptr<Mesh> mesh;
    city::Dice dice;
    Color air{0.35f, 0.35f, 0.36f}; // light that is everywhere

    // Where the next things stand: x to the right, y up from the floor, z away from who looks at their front
    Mat4 frame{1};
    void StandOn(const Fitting &fitting);
    void StandAt(float column, float row, float turned = 0, float height = 0); // 0: seen from the street
    char LetterAt(Vec3 place) const;                                           // of the floor plan
    Vec2 OnPlan(Vec2 place) const;                                             // column and row
    /// Things built within the call stand there, relative to where one is.
    void Within(Vec3 place, float turned, const std::function<void()> &build);

    // Shapes
    void Box(Vec3 middle, Vec3 size, Tone tone, Vec3 angles = Zero);
    void Block(Vec3 foot, Vec3 size, Tone tone); // stands on its foot, open below
    /// A box whose edges are cut off, so wide: they catch the light.
    void Soft(Vec3 middle, Vec3 size, float edge, Tone tone, Vec3 angles = Zero);
    void Turned(Vec3 foot, const std::vector<Vec2> &profile, int sides, Tone tone, Vec3 angles = Zero);
    void Rod(Vec3 from, Vec3 to, float radius, Tone tone, int sides = 6);
    void Ball(Vec3 middle, float radius, Tone tone);
    void Panel(Vec3 middle, Vec2 size, Tone tone, float lean = 0); // upright, seen from the front
    void Disc(Vec3 middle, float radius, Tone tone);               // upright, seen from the front
    void Quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Tone tone);          // clockwise from the front
    void Top(Vec3 middle, Vec2 size, Tone tone, float turned = 0); // lies flat, seen from above
    void Mist(Vec3 middle, Vec2 size, Color color);                // lies flat and fades towards its edges

    /// Nobody walks through it.
    void Stop(Vec3 foot, Vec2 half, float height);
    std::vector<city::Obstacle> obstacles;

    /// Shines on everything around that no wall hides; `cone`: half its angle in degrees, pointing down. 0: all round.
    void Light(Vec3 place, Color color, float strength, float range, float cone = 0);
    void LightInWorld(Vec3 place, Color color, float strength, float range, float cone = 0);

    /// Floors, walls, openings and ceilings; each square of the plan may be of another kind. `windows`: what is seen
    /// where one can't look out.
    void BuildShell(const std::function<const Shell &(float column, float row)> &shellAt, Tone windows);
    int shellEnd = 0; // first vertex of what stands in it
    /// Paints the light on all that was built.
    void Finish();
    void FinishEvenly(float light); // for what moves

private:
    struct Lamp {
        Vec3 place, color;
        float range, cosine;
    };
    int Begin() const { return static_cast<int>(mesh->positions.size()); }
    void Paint(int first, const Tone &tone, const Mat4 *to);
    void Face(Vec3 a, Vec3 b, Vec3 c, Vec3 d, const Tone &tone, Vec2 low = {0, 0}, Vec2 high = {1, 1});
    void Wall(Vec2 a, Vec2 b, float bottom, float top, const Shell &shell);
    void AddStreaks(const city::InnerWall &wall);
    void WallPiece(const city::InnerWall &wall, float bottom, float top,
        const std::function<const Shell &(float, float)> &shellAt);
    Vec3 LightAt(Vec3 place, Vec3 normal) const;
    bool InWall(Vec2 place) const;
    bool Hidden(Vec2 from, Vec2 to) const;

    std::vector<Lamp> lamps;
    std::vector<std::uint8_t> lit; // by vertex: has the lamps' light
};

// The looks of the businesses
void FurnishGasStation(Decor &decor);
void FurnishBetCenter(Decor &decor);
void FurnishJewelryStore(Decor &decor);
void FurnishWatchShop(Decor &decor);
void FurnishCasino(Decor &decor);
void FurnishCentralBank(Decor &decor);
void FurnishBlueCorp(Decor &decor);
void FurnishPoliceStation(Decor &decor);

}
