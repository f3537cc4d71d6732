/*
 * Writes a player or a clan into the two labels of a row and passes a press on to the dialog that
 * the row's action names. The update methods touch the labels only. Whoever owns the row sets
 * selectAction and selectId and must keep them in step with the text.
 */
#include "ui/players_list_row_info.h"

#include "admin/admin_panel.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "engine/ui.h"
#include "multiplayer/mp_clan_list.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "player/the_player.h"
#include "ui/players_dialogs.h"

namespace game {

// Built from right to left: level and badges first, then each further part is put in front. Wanted
// time appears only when the one who looks is a cop, while loot appears on robbers for everybody.
// An unknown player gives an empty text.
std::string PlayersListRowInfo::StatusOf(int player) {
    MPPlayersList &players = *MPClient::Instance->playersList;
    const MPPlayerInfo *info = players.GetPlayerInfo(player);
    if (!info) return "";
    std::string text = MPClient::LevelBadgesSprites(info->levelBadges) + " " + std::to_string(info->playerLevel);
    if (info->isAdmin == 1) text += " <sprite=18>";
    const MPPlayerData &data = players.GetPlayerData(player);
    if (player::IsCop() && data.wanted > 0)
        text = "<sprite=1>" + GameController::TimeToString(static_cast<int>(data.wanted), false) + " " + text;
    if (info->playerTeam == Number(Team::Robbers) && data.heistMoney > 0)
        text = "<sprite=11>" +
               Colored(Dollars(static_cast<int>(data.heistMoney)), GameColors::Instance->heistMoneyColor()) + " " +
               text;
    return text;
}

void PlayersListRowInfo::UpdatePlayerInfo(int player) {
    UpdatePlayerInfo(MPClient::Instance->playersList->GetDisplayName(player, true, true), StatusOf(player));
}

void PlayersListRowInfo::UpdatePlayerInfo(const std::string &name, const std::string &info) {
    playerName->SetText(name);
    playerName->color = colors::White;
    playerInfo->SetText(info);
}

void PlayersListRowInfo::UpdateClanInfo(int index) {
    const auto clan = MPClient::Instance->clanList.GetClanAt(index);
    if (!clan) return;
    // The colour is pasted inside a markup tag, so anything but a hex colour gives way to white.
    const std::string color = GameColors::IsHexColor(clan->color) ? clan->color : "FFFFFF";
    UpdatePlayerInfo("<color=#" + color + ">[" + Label::Plain(clan->tag) + "]</color> " + Label::Plain(clan->name),
        "<sprite=0> " + std::to_string(clan->totalLevel));
}

void PlayersListRowInfo::PlayerSelected() {
    if (selectId <= 0) return;
    switch (selectAction) {
    case RowSelectAction::PlayerInfo:
        return Tell(&PlayersDialogs::ShowPlayerInfoDialog, selectId);
    case RowSelectAction::AdminPanel:
        return Tell(&AdminPanel::PlayerRowSelected, selectId);
    case RowSelectAction::ClanInfo:
        return Tell(&PlayersDialogs::ShowClanInfoDialog, selectId);
    case RowSelectAction::None:
        return;
    }
}

}
