#pragma once

#include "core/game.h"

namespace game {

class ClanMemberRow;

/// The page of the player's clan, or of another one.
class MainMenuClanPage : public Component {
public:
    // Set with the scene
    Ref<SceneObject> clanPage;

    void Show(int clanId); // 0: the player has none
    void Hide();
    void Clear(); // the account has changed

    // What the online menu tells
    void UpdateMainButtons(
        Color badge, const std::string &badgeText, const std::string &historyText, float historyWidth);
    void UpdateOnlineMembers(bool force);
    ClanMemberRow *GetMemberRow(int memberId);
};

}
