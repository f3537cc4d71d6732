#pragma once

#include "core/game.h"

namespace game {

/// The first thing one sees: the game's name comes and goes, then the game begins.
class Logo : public Component {
public:
    enum Phase : int { ComesIn = 0, GoesOut = 1, Loads = 2, Done = 4 };

    Ref<Label> logo;
    int phase = ComesIn;
    float alpha = 0;    // 0 to 255
    float waitTime = 0; // seconds

private:
    void OnEnabled() override;
    void OnFrame() override;
    void Fade(float to);
};

}
