#pragma once

#include "content/people/body.h"

namespace content {

/// One of the things somebody is put together from, in its own picture. Where the mesh's alpha is 0 the part takes the
/// colour that was chosen for it; elsewhere it keeps its own, as soles, buckles and letters do.
struct Part {
    std::shared_ptr<Mesh> near, far;
    std::shared_ptr<Texture> picture; // shared by all parts that have the same
    Color color;
};

Part CutPart(const PersonLook &look, Piece piece);

/// One mesh and one picture from all parts: places on the part's picture and on the palette become places on the sheet.
PersonBody Combine(const std::vector<Part> &parts);

/// Wears what `Combine` made.
std::shared_ptr<Material> SheetMaterial(std::shared_ptr<Texture> sheet);

}
