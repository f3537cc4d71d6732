#pragma once

#include "engine/mesh.h"

namespace content {

using namespace engine;

/// Photographs meshes without a graphics card, for the interface's small pictures. Straight projection, light from the
/// upper left.
class Sketch {
public:
    Sketch(int width, int height);

    void Add(
        std::shared_ptr<const Mesh> mesh, const Mat4 &at = Mat4(1)); // as the viewer sees it: x right, y up, z away
    /// Fits everything into the picture. The edge is drawn round the whole, in pixels.
    std::shared_ptr<Texture> Draw(
        float margin = 4, float edge = 0, Color edgeColor = {0, 0, 0, 1}, float brightness = 1) const;

private:
    int width, height;
    std::vector<std::pair<std::shared_ptr<const Mesh>, Mat4>> meshes;
};

}
