#pragma once

#include "core/game.h"

namespace game {

/// The online account: its name, sign-in, transfer and deletion.
class MPSettingsPage : public Component {
public:
    void Show();
    void Hide();
    void UpdateSettingsPage();
};

}
