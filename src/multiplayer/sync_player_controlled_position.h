#pragma once

#include "core/game.h"

namespace game {

/// Keeps the player's third-person body where the player is, while enabled.
class SyncPlayerControlledPosition : public Component {
    void OnLateFrame() override;
};

}
