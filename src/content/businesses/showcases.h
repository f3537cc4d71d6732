#pragma once

#include "heists/business_places.h"

namespace content {

/// The glass cases of the jewelry store and the watch shop, in the order of their numbers. The meshes hold places in
/// the world.
struct Showcases {
    std::vector<game::GlassData> cases;
    std::shared_ptr<engine::Mesh> panes, goods;
};

/// Made at the first call; empty for businesses without cases.
const Showcases &ShowcasesOf(int business);

constexpr float ShowcaseFloor = 0.88f; // metres above the shop's: where the goods lie

}
