#pragma once

#include "content/people/skeleton.h"

#include "engine/mesh.h"

namespace content {

/// What people are put together from. Each lies on the same bones and reaches under its neighbours.
enum class Piece : std::uint8_t { Neck, Head, Eyes, Hair, Arms, Hands, Calves, Top, Badge, Legs, Shoes, Mask, Rest };

/// The face, and letters for the back: `FaceShare` of the picture's width and height from the lower left is the face,
/// the strip above the letters.
std::shared_ptr<Texture> PaintPerson(const PersonLook &look);
constexpr float FaceShare = 0.75f;

}
