/*
 * Takes in what the server says of clans and keeps the list of clans, the player's own clan and
 * his pending clan action up to date. Each handler is an object at file level that ties one
 * message or command to the function run for it. They share the client's myClanInfo, where a
 * clanId below 1 means no clan; messages about ranks are then dropped.
 */
#include "core/game_controller.h"
#include "menu/main_dialog.h"
#include "menu/team_lobby.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "ui/multiplayer_ui.h"
#include "ui/players_dialogs.h"

/// The clans of those who are there, and the player's own.
namespace game {

// Puts a new, empty clan in place instead of clearing the old one, which may be the very object
// that the clan list holds for everybody else.
static void ForgetClan() {
    Client().myClanInfo = std::make_shared<ClanInfo>();
    if (MPPlayerInfo *me = Client().myPlayerInfo()) me->playerClan = 0;
}

const Hears<ClanListMessage> clans([](const ClanListMessage &message) {
    MPClient &client = Client();
    for (const ClanListMessage::Entry &entry : message.clans) {
        ClanInfo clan;
        clan.summaryReceived = true;
        clan.clanId = entry.clanId;
        clan.updates = entry.updates;
        clan.name = entry.name;
        clan.tag = entry.tag;
        clan.color = entry.color;
        clan.totalLevel = entry.totalLevel;
        client.clanList.AddOrUpdateClan(clan);
        // This compares pointers, not contents: the player's clan is meant to be the same object
        // as the list's entry, so that later updates reach both. Ids of 0 never match, so a player
        // without a clan takes none.
        if (entry.clanId > 0 && entry.clanId == client.myClanInfo->clanId &&
            client.clanList.FindClanById(entry.clanId) != client.myClanInfo)
            client.TakeOwnClan(entry.clanId);
    }
    // Refreshed once after the whole message, and not at all when no lobby is open.
    if (client.teamLobby) client.teamLobby->UpdatePlayersLists();
});

const Hears<ClanRanksMessage> ranks([](const ClanRanksMessage &message) {
    ClanInfo &clan = *Client().myClanInfo;
    if (clan.clanId < 1) return;
    clan.rankCount = static_cast<int>(message.permissions.size());
    clan.rankPermissions = message.permissions;
    clan.rankNames = message.names;
});

const Hears<ClanMemberRanksMessage> memberRanks([](const ClanMemberRanksMessage &message) {
    ClanInfo &clan = *Client().myClanInfo;
    if (clan.clanId < 1) return;
    for (const ClanMemberRanksMessage::Entry &entry : message.members) {
        // Rank 0 means that the member is no longer in the clan.
        if (entry.rank == 0)
            MPClanList::RemoveMember(clan, entry.player);
        else
            MPClanList::SetMemberRank(clan, entry.player, entry.rank);
    }
});

const Obeys clanGone(server_command::ClanGone, [](int, int clan) { Client().clanList.RemoveClan(clan); });

const Obeys clanLeft(server_command::ClanLeft, [](int result, int) {
    // The action is over whatever the answer; the clan is forgotten when the result is 1.
    Client().myPlayerData().clanAction = clan_action::None;
    if (result == 0) Say("Failed to leave the clan! Please try again later!", ChatColor::Orange);
    if (result != 1) return;
    Say("You left the clan!", ChatColor::RobberGreen);
    ForgetClan();
});

const Obeys clanAnswer(server_command::ClanAnswer, [](int answer, int) {
    Client().myPlayerData().clanAction = clan_action::None;
    Tell(&PlayersDialogs::ClanOptionsResponseReceived, answer);
});

const ObeysOfPlayer clanInvitation(server_command::ClanInvitation, [](int playerNumber, int) {
    std::uint32_t &invites = Client().myPlayerData().clanInvites;
    const std::uint32_t open = MPPlayerData::InviteBit(playerNumber);
    // One bit stands for one inviting player, so a repeated invitation is not announced while the
    // first is open.
    if (invites & open) return;
    Say("You have received a new clan invitation from " +
            Client().playersList->GetDisplayName(playerNumber, true, false) + "!",
        ChatColor::RobberGreen);
    invites |= open;
    Tell(&PlayersDialogs::UpdateMiniNotifications);
});

const Obeys clanKick(server_command::ClanKick, [](int, int) {
    const MPPlayerInfo *me = Client().myPlayerInfo();
    // ForgetClan sets playerClan to 0, so a second kick stops here and shows no second dialog.
    if (!me || me->playerClan <= 0) return;
    Client().myPlayerData().clanAction = clan_action::None;
    ForgetClan();
    if (GameController::Instance->mainDialog)
        GameController::Instance->mainDialog->ShowMessage("<color=red>Clan Kick</color>",
            "You were kicked out of the clan!\nFor more information, visit clan page from the main menu!", "OK", 320,
            180, MainDialog::Nothing);
});

const Obeys clanRank(server_command::ClanRank, [](int, int) {
    const MPPlayerInfo *me = Client().myPlayerInfo();
    if (me && me->playerClan > 0)
        Say("CLAN: Your clan rank has been updated! Check main menu for more info!", ChatColor::Orange);
});

}
