#pragma once

#include "content/people/look.h"
#include "content/people/skeleton.h"
#include "engine/mesh.h"

namespace content::weapons {

/// What the arms of the first-person view wear.
struct ArmsLook {
    Color skin{0.86f, 0.64f, 0.5f}, sleeve{0.16f, 0.2f, 0.3f}, cuff{0.12f, 0.15f, 0.23f};
    bool gloves = false, bare = false; // no sleeves
    Color glove{0.09f, 0.09f, 0.1f};

    static ArmsLook Of(const PersonLook &person);
};

enum class ArmsPart { All, Sleeves, BareArms, Hands };

/// Both arms from the shoulders to the fingertips, finer than a whole body's. Weighted on the 55 bones.
/// Its places on a texture are white in people's pictures, so it can wear theirs.
std::shared_ptr<Mesh> MakeArms(Build build, const ArmsLook &look, ArmsPart part = ArmsPart::All);

}
