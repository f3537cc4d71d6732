#pragma once

#include "core/game.h"

namespace game {

/// Keeps the player's third-person body where the player is, while enabled.
class SyncPlayerControlledPosition : public Component {
public:
    void SetUpdating(bool on) { SetEnabled(on); }

private:
    void OnLateFrame() override;
};

}
