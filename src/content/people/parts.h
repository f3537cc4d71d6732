#pragma once

#include "content/people/body.h"

#include "appearance/generated_character_assets.h"

namespace content {

/// How a part's pictures lie on it, which also says what they can be.
enum class Sheet {
    Cloth,   // white, striped, checked: `Patterns`
    Skin,    // one colour for each tone
    Face,    // painted faces
    Letters, // white and a word
    Hair,    // strands, the same on both sides of the head
    Plain,   // one colour
    Own      // a picture of its own
};

/// One thing that people wear or are made of, cut from a whole body that wears it. What can be dyed is white and has no
/// alpha; soles, buckles and letters keep their own colour.
struct Cut {
    PersonLook look;
    std::vector<Piece> pieces;
    Sheet sheet = Sheet::Cloth;
};

constexpr Color Dyed{1, 1, 1, 0}; // takes the colour chosen for the part

/// Somebody from whom parts are cut: all white, so that pictures and the palette can colour him.
PersonLook Undyed(Build build);

/// With its far form, and a close one of what the player sees of himself.
std::shared_ptr<game::WornMesh> CutPart(const Cut &cut);

// Pictures. Faces are those of `PersonLook`; a beard is a mask laid over them.
std::shared_ptr<Texture> PlainPicture(Color color);
std::shared_ptr<Texture> PaintPattern(int pattern);
std::shared_ptr<Texture> PaintCanvas(Color color); // shoes with white soles
std::shared_ptr<Texture> PaintFaceOnly(const PersonLook &look);
std::shared_ptr<Texture> PaintBeard(const PersonLook &look);
std::shared_ptr<Texture> PaintHair();
std::shared_ptr<Texture> PaintLetters(const std::string &word);
std::shared_ptr<Texture> PaintEyes(Color iris);

/// What cloth looks like, in the order of its pictures. Most garments come in the first three.
enum Pattern { PlainCloth, Striped, Checked, Pinstriped, Camouflage, WornOut, SideStripes, TwoTone, Flames, Patterns };

}
