/*
 * Builds the list of players and clans afresh on each update from the client's player and clan
 * lists. Rows are handed out between Begin and End, and a row may have stood for somebody else the
 * time before. Oneself and those whose team is -1 come first, then robbers, cops and clans. A
 * header is placed only with the first row beneath it, so an empty group shows none.
 */
#include "ui/players_list_dialog.h"

#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"

#include <algorithm>

namespace game {

namespace {

using RowSelectAction = PlayersListRowInfo::RowSelectAction;

MPPlayersList &Players() { return *MPClient::Instance->playersList; }

/// Those who are there, by their numbers.
std::vector<const MPPlayerInfo *> Connected() {
    std::vector<const MPPlayerInfo *> players;
    // Numbers begin at 1 and the last one is included. A number without info is passed over: with
    // a count of 3 and nobody at 2, the result holds two players.
    for (int number = 1; number <= Players().Count(); ++number)
        if (const MPPlayerInfo *player = Players().GetPlayerInfo(number)) players.push_back(player);
    return players;
}

std::string KindOf(const ServerInfo &server) {
    return server.clansOnly ? "Clans Only" : server.serverType != ServerType::Public ? "Private" : "Public";
}

}

void PlayersListDialog::Show() {
    active = true;
    Object().SetActive(true);
}

void PlayersListDialog::Hide() {
    active = false;
    Object().SetActive(false);
}

void PlayersListDialog::UpdatePlayersList() {
    const MPClient &client = *MPClient::Instance;
    for (const Ref<UiRect> &header : {robbersHeader, copsHeader, clansHeader})
        header->Object().SetActive(false);
    rows.Begin(playerRow, *contentRect);
    const auto players = Connected();
    // One's own row stands in this first group whatever the team, which is why AddTeam leaves it
    // out.
    for (const MPPlayerInfo *player : players)
        if (player->connId == client.myPlayerId || player->playerTeam == -1)
            AddRow(RowSelectAction::PlayerInfo, player->connId).UpdatePlayerInfo(player->connId);
    AddTeam(Number(Team::Robbers), *robbersHeader);
    AddTeam(Number(Team::Cops), *copsHeader);
    AddClans();
    rows.End();

    const MPPlayerInfo *me = client.myPlayerInfo();
    adminButton->SetActive(me && me->isAdmin == 1);
    constexpr int Places = 24;
    subTitleText->SetText(fmt::format("<size=14>{}<space=0.2em>/<space=0.2em>{} | {} Server: {} | Ping: "
                                      "{}</size>\nTouch any player for more options!",
        players.size(), Places, KindOf(client.serverInfo), Label::Plain(client.serverInfo.gameName),
        client.CurrentPing()));
}

/// The finger that presses a row means whom it showed when it went down.
PlayersListRowInfo &PlayersListDialog::AddRow(RowSelectAction action, int id) {
    PlayersListRowInfo &row = rows.Next();
    // Has to come before the assignments, which wipe out the old target. Action and id both count,
    // since player 5 and clan 5 share a number.
    if (row.selectAction != action || row.selectId != id) Input::ReleaseBelow(row.Object());
    row.selectAction = action;
    row.selectId = id;
    return row;
}

void PlayersListDialog::AddTeam(int team, UiRect &header) {
    for (const MPPlayerInfo *player : Connected()) {
        if (player->playerTeam != team || player->connId == MPClient::Instance->myPlayerId) continue;
        // The header's active state serves as the mark that it is placed, which relies on
        // UpdatePlayersList having switched it off first.
        if (!header.Object().IsActive()) {
            header.Object().SetActive(true);
            rows.Place(header);
        }
        AddRow(RowSelectAction::PlayerInfo, player->connId).UpdatePlayerInfo(player->connId);
    }
}

void PlayersListDialog::AddClans() {
    const auto players = Connected();
    const MPClanList &clans = MPClient::Instance->clanList;
    for (int index = 0; index < clans.Count(); ++index) {
        const auto clan = clans.GetClanAt(index);
        const auto belongs = [&](const MPPlayerInfo *player) { return player->playerClan == clan->clanId; };
        if (!clan->summaryReceived || clan->clanId <= 0 || std::none_of(players.begin(), players.end(), belongs))
            continue;
        if (!clansHeader->Object().IsActive()) {
            clansHeader->Object().SetActive(true);
            rows.Place(*clansHeader);
        }
        // The row keeps the clan's id but is filled by its place in the list: clan 40 at place 2
        // is added with 40 and updated with 2.
        AddRow(RowSelectAction::ClanInfo, clan->clanId).UpdateClanInfo(index);
    }
}

}
