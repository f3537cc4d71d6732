#pragma once

#include "core/game.h"

namespace game {

/// What lies under menus, maps and dialogs: controls, statistics, the small map and the online layer. None of it comes
/// back while anybody covers the game.
class GameScreen {
public:
    static bool Covered();
    static void Cover(const Component &by);
    static void Uncover(const Component &by, bool show = true); // the last one brings everything back
};

/// On a dialog: covers the game as long as it is shown.
class CoversGame : public Component {
    void OnEnabled() override { GameScreen::Cover(*this); }
    void OnDisabled() override { GameScreen::Uncover(*this); }
};

}
