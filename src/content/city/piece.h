#pragma once

#include "content/city/city.h"
#include "content/holidays/street_dress.h"
#include "engine/mesh.h"

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace engine {
struct NavSource;
}

/// The city is cut into squares that are loaded near the player.
namespace content::city {

constexpr float PieceSize = 100; // metres
constexpr int PiecesAcross = 12, PiecesDeep = 12;
constexpr Vec2 FirstPiece{-510, -400}; // its lower corner

using MeshPtr = std::shared_ptr<engine::Mesh>;

/// Draws into a mesh, any number of times.
using DrawForm = std::function<void(engine::Mesh &)>;

/// Houses near each other, solid as one.
struct PieceHouses {
    Vec3 middle{0, 0, 0};
    MeshPtr near, far;    // `far`: businesses only
    MeshPtr walls, panes; // stop bodies; a bullet passes one pane
    const OpenBuilding *open = nullptr;
    MeshPtr inside; // of a business
};

/// What falls out of a shop's windows at night, or from the lanterns beside a door.
struct NightLight {
    Vec3 place{0, 0, 0};
    float yaw = 0; // away from the house
    bool door = false;
    bool tired = false; // the sign above it flickers
};

/// What a piece shows and what is solid in it, made beside the game.
struct Piece {
    Vec3 middle{0, 0, 0};
    MeshPtr ground;
    std::vector<std::pair<const char *, MeshPtr>> floors; // by the tag of their surface
    std::vector<PieceHouses> houses;
    MeshPtr whole; // ground, houses and trees in their simplest form, for whoever is far away
    MeshPtr shade; // what throws the shadows of houses and trees
    std::vector<std::pair<Vec3, MeshPtr>> shopWindows; // with their middles
    MeshPtr things, thingShade;                        // what breaks
    MeshPtr fixtures, fixtureShade, trees, farTrees;
    /// By layer, by the tag of their surface, and whether they fade before the view.
    std::map<std::tuple<int, std::string, bool>, MeshPtr> solidThings;
    /// What shows near by only stays empty until somebody comes: most of the city's memory would go there.
    std::map<MeshPtr, std::vector<DrawForm>> nearForms;
    std::vector<const PlacedThing *> breakable;
    std::vector<std::pair<int, int>> breakableTriangles; // first corner and count within `things`
    std::vector<std::pair<int, int>> breakableShades;    // the same within `thingShade`
    std::vector<NightLight> lights;                      // of shop windows and doors
    MeshPtr water;                                       // around its own middle
    Vec3 waterMiddle{0, 0, 0};
    std::vector<std::shared_ptr<const void>> solids; // ready for the colliders
    holidays::Dress dress;
};

int PieceCount();
std::string PieceName(int piece);
Vec3 PieceMiddle(int piece);
bool PieceIsEmpty(int piece);
std::shared_ptr<Piece> MakePiece(int piece, holidays::Holiday holiday = holidays::Holiday::None);
MeshPtr DrawNearForm(const std::vector<DrawForm> &parts);

/// How much of a thing is in the way: half its width, its height, half its depth. Nothing for what can be walked
/// through or stands on legs.
Vec3 SolidSize(const PlacedThing &thing);

struct SolidPart {
    Footprint area;
    float bottom, top;
};
std::vector<SolidPart> SolidPartsOf(const PlacedThing &thing);

/// Loose furniture in a business, and what stands before its front.
std::vector<Obstacle> ObstaclesOf(const OpenBuilding &building);

/// Where people can walk and cars can drive, the same whatever is loaded.
std::shared_ptr<engine::NavSource> MakeNavSource();

/// Farther out the bed of the sea is flat. Below the town it is open, for the insides of houses lie there.
constexpr float OpenSeaDepth = -7.1f;
constexpr std::pair<Vec2, Vec2> OpenSeaBed[]{{{-1500, -1200}, {1500, -300}}, {{-1500, 700}, {1500, 1500}},
    {{-1500, -300}, {-400, 700}}, {{540, -300}, {1500, 700}}};

/// The bed of the sea, which is always there.
MeshPtr MakeSeaBed();
MeshPtr MakeSea();

}
