#pragma once

#include "content/houses/joiner.h"

#include <string>

namespace content::houses {

/// The ways in which the 501 models are made.
enum class Recipe : std::uint8_t {
    None,
    Stairs,
    Plate,
    Wall,
    Window,
    Door,
    Rail,
    Cabinet,
    Shelf,
    Appliance,
    Chair,
    Bath,
    Picture,
    Toilet,
    Bed,
    Clothes,
    Sofa,
    Table,
    Desk,
    Turned,
    Device,
    Box,
    Lamp,
    Screen,
    Cloth,
    Book,
    Toy,
    WallPlate,
    Plant,
    Curtain,
    Fireplace,
    JewelCase,
    Money,
    Jewels,
    Safe
};

/// Furniture stands with its back at -x and looks to +x: its width runs along z, its depth along x. Parts of the
/// building run along x and look to +z.
struct ModelKind {
    int number = 0;
    Recipe recipe = Recipe::None;
    Vec3 size{0}; // width, height, depth
    Vec3 low{0};  // lowest corner, seen from the model's own place

    bool Upright() const {
        return recipe != Recipe::Wall && recipe != Recipe::Plate && recipe != Recipe::Window &&
               recipe != Recipe::Door && recipe != Recipe::Stairs;
    }
    /// A wall of a kitchen or a bathroom.
    bool IsTiled() const { return (number >= 52 && number <= 55) || (number >= 456 && number <= 459); }
    Vec3 High() const { return low + (Upright() ? Vec3(size.z, size.y, size.x) : size); }
};
constexpr int ModelCount = 501;
constexpr int BunkBed = 114, FirstPillow = 207, LastPillow = 212;
const ModelKind &KindOf(int number);

/// Something that opens, or that can be taken.
struct UsablePart {
    std::shared_ptr<Mesh> mesh = std::make_shared<Mesh>(); // around its own place
    Vec3 place{0}, openPlace{0}, openTurn{0};
    Vec3 low{0}, high{0}; // what the player looks at
    bool holds = false;   // what lies in it moves along
};

/// Shines when its room is lit.
struct LampSpot {
    Vec3 place{0};
    float strength = 1, range = 5;
};

/// What a recipe makes.
struct Shape {
    Mesh body, glass;
    std::vector<UsablePart> parts;
    std::vector<std::pair<Vec3, Vec3>> solids; // boxes that stop people and shots
    std::vector<LampSpot> lamps;
};

Shape MakeShape(const ModelKind &kind);

/// A window or a doorway in a wall panel, along its x and upwards; none when left and right are equal.
struct WallOpening {
    float left = 0, right = 0, bottom = 0, top = 0;
};
WallOpening OpeningOf(int number);
Shape MakeWallWith(const ModelKind &kind, const WallOpening &opening);

const std::vector<LampSpot> &LampsOf(int number);

// By subject
void MakeBuilding(const ModelKind &kind, Shape &shape);  // walls, floors, windows, doors, stairs
void MakeFurniture(const ModelKind &kind, Shape &shape); // stands on the floor
void MakeFittings(const ModelKind &kind, Shape &shape);  // kitchen, bath, lamps, machines
void MakeSoftThings(const ModelKind &kind, Shape &shape);
void MakeSmallThings(const ModelKind &kind, Shape &shape);
void MakeTreasure(const ModelKind &kind, Shape &shape); // loot and safes

// Walls are papered and floors laid by these places on their pictures
constexpr float WallPattern = 0.82f, WallHeight = 2.87f, PaintedShare = 15.0f / 16; // the rest of the picture is plain
constexpr float FloorPattern = 1.64f;

constexpr float MattressHeight = 0.52f; // its upper side over a bed's foot

}
