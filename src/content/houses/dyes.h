#pragma once

#include "engine/mesh.h"

#include <array>
#include <cstdint>

namespace content::houses {

using namespace engine;

/// What a surface is made of. Which colour that is, every house decides for itself.
enum class Dye : std::uint8_t {
    White, // lacquer of doors, frames and skirting
    Cream,
    Wood, // of most furniture
    WoodLight,
    WoodDark,
    Front, // of kitchen units
    Worktop,
    Steel,
    DarkMetal,
    Brass,
    Black,
    Grey,
    Porcelain,
    Cloth1, // sofas
    Cloth2, // armchairs and chairs
    Cloth3, // pillows and what wants to be noticed
    Cloth4,
    Linen, // beds
    Cover,
    Towel,
    Curtain,
    CurtainHem,
    Leather,
    Shade, // of lamps, lit from within
    Glow,
    Leaf,
    LeafDark,
    LeafPale,
    Bloom,
    Earth,
    Pot,
    PotDark,
    Paper,
    Book1,
    Book2,
    Book3,
    Book4,
    Book5,
    Book6,
    Red,
    Orange,
    Yellow,
    Green,
    Blue,
    Violet,
    Pink,
    Brown,
    Gold,
    Silver,
    Gem,
    Cash,
    Velvet,
    DoorWood,
    DoorDark,
    Stone,
    Ember,
    Wine,
    Count
};

/// Little pictures on the same sheet: paintings, screens, photographs.
constexpr int PaintingCount = 32, ScreenPicture = 32, TelevisionPicture = 33, PhotoPicture = 34, StickerPicture = 38,
              KeysPicture = 44, MagazinePicture = 45, PictureCount = 48;

/// The sheet on which every surface finds its colour: dyes in the upper part, pictures below.
constexpr int SheetSize = 512, DyeCell = 16, PictureCell = 64;
Vec2 PlaceOf(Dye dye);
void PlaceOfPicture(int picture, Vec2 &low, Vec2 &high);

using Dyes = std::array<Color, static_cast<std::size_t>(Dye::Count)>;
std::shared_ptr<Texture> MakeSheet(const Dyes &dyes);
const Texture &PaintedSheet(); // the pictures alone, the same in every house; painted at the first call

}
