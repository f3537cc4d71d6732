#pragma once

#include "core/game.h"
#include "ui/known_player.h"

namespace game {

/// Asks whether a player shall be blocked, or no longer be.
class BlockDialog : public Component {
public:
    Ref<Label> titleText, infoMessage, blockButtonText;

    bool active = false;
    int player = 0;
    std::string playerName; // as shown

    void Show(int player);
    void Hide(int next); // see `PlayersDialogs::Next`
    void SaveButtonPressed();

private:
    void OnDisabled() override { active = false; }
    KnownPlayer known;
};

}
