#pragma once

#include "core/game.h"

namespace game {

class RewardsDialog : public Component {
public:
    void Show();
    void Hide();
    void ShowRewardedVideo();
};

}
