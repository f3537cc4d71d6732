#pragma once

#include "core/game.h"

namespace game {

/// A row of a list of players: the players on the server, a robbery's crew, the administration's lists. Also for clans.
class PlayersListRowInfo : public Component {
public:
    enum class RowSelectAction : int { None = 0, PlayerInfo = 1, AdminPanel = 2, ClanInfo = 3 };

    RowSelectAction selectAction = RowSelectAction::None;
    int selectId = 0; // of the player or clan; 0 and below: none
    Ref<UiRect> rect;
    Ref<Label> playerName, playerInfo;

    static std::string StatusOf(int player); // loot, wanted time, level
    void UpdatePlayerInfo(int player);
    void UpdatePlayerInfo(const std::string &name, const std::string &info);
    void UpdateClanInfo(int index); // in the server's list of clans
    void PlayerSelected();
};

}
