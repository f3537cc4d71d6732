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

/// Eyes on the face: places and half widths in face widths from the middle, heights from the chin (0) to the crown (1).
struct EyeShape {
    static constexpr float At = 0.19f, Half = 0.104f, Height = 0.5f;
    static constexpr float Most = 0.058f; // how far the picture of an eye reaches up and down
    static float Open(Build build) { return build == Build::Female ? 0.053f : 0.043f; }
    /// The upper lid above the middle, -1 to 1 across the eye; the lower one hangs three quarters as far.
    static float Lid(Build build, float across, float side) {
        return Open(build) * (1 - across * across) + 0.006f * across * side;
    }
};

}
