#pragma once

#include "core/game.h"

namespace game {

/// What the host of a game may do.
class AdminPanel : public Component {
public:
    static inline Ref<AdminPanel> Instance;

    void ShowPanel();
    void HidePanel();
    void GameSettingsUpdated();
    void StopPageLoading(int page, bool close);
    void ClearBannedPlayers();
    void AddBannedPlayer(int banNumber, const std::string &name);
    void RemoveBannedPlayer(int banNumber);
    void PlayerRowSelected(int player);
};

}
