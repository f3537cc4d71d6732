#pragma once

#include "engine/mesh.h"

#include <memory>
#include <vector>

struct SDL_Window;

namespace engine {
class SceneObject;
}

/// What the layer's own parts share about drawing. The game has no use for it.
namespace engine::drawing {

SDL_Window *Window(); // none while nothing is drawn

/// A corner of a flat triangle, on the screen.
struct FlatVertex {
    Vec2 place{0, 0};   // pixels from the lower left
    Vec2 texture{0, 0}; // share of the texture from its upper left
    Color color;
};

/// A run of triangles with one texture, cut off at a rectangle.
struct FlatBatch {
    std::shared_ptr<Texture> texture; // none: plain colour
    int firstCorner = 0, corners = 0; // within the picture's `corners`
    bool clipped = false;
    Vec2 clipLow{0, 0}, clipHigh{0, 0}; // pixels from the lower left
};

/// Flat triangles drawn in the order given, both windings, blended by alpha.
struct FlatPicture {
    std::vector<FlatVertex> vertices;
    std::vector<std::uint32_t> corners;
    std::vector<FlatBatch> batches;

    void Clear(); // keeps the memory
    /// Adds triangles; they join the last batch when texture and clipping are the same.
    void Add(const FlatVertex *vertices, int vertexCount, const std::uint32_t *corners, int cornerCount,
        const std::shared_ptr<Texture> &texture, const FlatBatch &clipping = {});
};

/// The picture a player sees now. Without a graphics card it is drawn simply, and as sharp as the machine is fast, or
/// as told.
void ShowFrame(float sharpness = 0);

/// Shown on top of all cameras, one after the other, in this and every following frame until called again: one for each
/// canvas.
void ShowFlat(std::vector<std::shared_ptr<const FlatPicture>> pictures);

/// A body that moves in physics steps is drawn between its last two poses, with everything below it.
struct SmoothPose {
    const SceneObject *object;
    Pose drawn;
};
void FindSmoothBodies(std::vector<SmoothPose> &found); // those that move

}
