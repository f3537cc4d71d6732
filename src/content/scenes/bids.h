#pragma once

namespace engine {
class SceneObject;
}
namespace game {
class PropertyBidPanel;
}

namespace content {

constexpr float BidsHigh = 34;

/// A row that says who owns a house or business, with the way to offer more. It fills the width of its parent.
game::PropertyBidPanel &AddBids(engine::SceneObject &parent);

}
