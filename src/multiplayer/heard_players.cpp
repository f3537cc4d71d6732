/*
 * Keeps the records of the players in step with the server and shows each change in chat, lists,
 * name tags and on the map. Info lists go through TakeInfo, which merges the changed fields into a
 * record and then lets OnPlayerInfoUpdated bring everything shown into line with it. The single
 * commands change one part of a record and refresh what depends on it. All of them share the
 * client's playersList, whose player numbers start at 1.
 */
#include "core/game_colors.h"
#include "core/world_numbers.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/team_lobby.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_floating_nickname.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/multiplayer.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "player/game_manager.h"
#include "ui/map_ui_manager.h"
#include "ui/multiplayer_ui.h"
#include "ui/players_dialogs.h"

#include <algorithm>

/// Who is there, and how he and the player stand to each other.
namespace game {

namespace {

// Being wanted outweighs the team, so a wanted player is red on either side. A player of neither
// team is white, as is everyone while GameColors is absent. The player must have his mpPlayerInfo,
// which OnPlayerInfoUpdated checks before it asks.
Color ColorOf(const MPPlayerData &player) {
    const GameColors *colors = GameColors::Instance.Get();
    if (!colors) return colors::White;
    if (player.wanted >= 1) return colors->robberRed;
    const int team = player.mpPlayerInfo->playerTeam;
    return team == Number(Team::Robbers) ? colors->robberGrey
           : team == Number(Team::Cops)  ? colors->copBlueBrighter
                                         : colors::White;
}

/// The lists that show players, and their characters.
void PlayersChanged() {
    if (Client().teamLobby) Client().teamLobby->UpdatePlayersLists();
    if (Client().charactersStreamer) Client().charactersStreamer->SyncCharactersWithPlayersList(false);
}

/// Somebody who plays already has accepted an invitation: who sent it waits to hear of it.
void TellOfNewMember(int number, int clan) {
    // The player's own joining is told only if the clan is found in the clan list, since its name
    // comes from there. Somebody else's is told only if the clan is the player's own.
    MPClient &client = Client();
    const auto joined = client.clanList.FindClanById(clan);
    if (number == client.myPlayerId && joined)
        Say("You have joined " + Label::Plain(joined->name) + "!", ChatColor::RobberGreen);
    else if (number != client.myPlayerId && clan == client.myClanInfo->clanId)
        Say(client.playersList->GetDisplayName(number, true, false) + " has joined your clan!",
            ChatColor::RobberGreen);
}

void TakeInfo(const MPPlayerInfo &entry) {
    MPPlayersList &players = *Client().playersList;
    const int number = entry.connId;
    // Numbers outside the list are dropped before anything is looked up by them.
    if (number < 1 || number > players.Count()) return;
    // An info entry is enough to open a slot: the player need not have been announced before.
    if (!players.IsPlayerConnected(number)) {
        players.AddPlayer(number);
        players.GetPlayerData(number).fullyConnected = true;
    }
    MPPlayerData &player = players.GetPlayerData(number);
    using Field = MPPlayerInfoField;
    if (entry.HasChange(Field::playerCharacter) && player.controlledCharacter)
        player.controlledCharacter->outdated = true;
    // Decided before TakeChanges, because it compares the old record with the new entry. Going
    // from clan 0 to clan 7 while spawned counts as joining; going from 5 to 7, or getting a clan
    // before spawning, does not.
    const bool joinsClan = entry.HasChange(Field::playerClan) && entry.playerClan > 0 &&
                           player.mpPlayerInfo->playerClan == 0 && player.mpPlayerInfo->isSpawned != 0;
    player.mpPlayerInfo->TakeChanges(entry);
    if (joinsClan) TellOfNewMember(number, entry.playerClan);
    if (entry.HasChange(Field::isFriend)) player.isFriend = entry.isFriend;
    // Once somebody has a clan, his invitation bit is cleared; the bits of other players stay as
    // they are.
    if (entry.HasChange(Field::playerClan) && entry.playerClan > 0)
        Client().myPlayerData().clanInvites &= ~MPPlayerData::InviteBit(number);
    // Comes last, since it reads the merged record rather than the entry.
    Client().OnPlayerInfoUpdated(number);
}

}

const Hears<PlayerInfoListMessage> infos([](const PlayerInfoListMessage &message) {
    for (const MPPlayerInfo &entry : message.players)
        TakeInfo(entry);
});

// Brings everything shown of a player into line with his record, and may be called again at any
// time for the same player. Without info it does nothing. A character, name tag or map icon may
// each be absent, so each is checked by itself.
void MPClient::OnPlayerInfoUpdated(int playerNumber) {
    MPPlayerData &player = playersList->GetPlayerData(playerNumber);
    if (!player.mpPlayerInfo) return;
    MPPlayerInfo &info = *player.mpPlayerInfo;
    MPCharacterIdentity *shown = player.controlledCharacter.Get();
    MPFloatingNickname *tag = shown ? shown->floatingName.Get() : nullptr;
    if (info.isSpawned == 0) {
        player.waitingRevive = 0;
        if (shown) {
            // The character is moved first, because the map icon below takes its position from it.
            shown->Object().SetPosition(parked::OthersOnline);
            player.newestPosition().lastUpdate = 0;
            if (tag) {
                tag->SetActive(false);
                tag->SetWaitingRevive(false);
            }
            if (shown->iconId != -1) {
                Tell(&MapUIManager::UpdateMPlayerStatus, shown->iconId, 100.0f);
                Tell(&MapUIManager::SetMPlayerPosition, shown->iconId, shown->Position(), false, false, false);
            }
            shown->Initialize();
        }
    }
    if (playerNumber != myPlayerId) {
        // A hidden player's name, level and badges are overwritten in the record itself, before
        // the tag is made from it.
        if (playersList->IsIdentityHidden(playerNumber)) {
            constexpr int Apart = 123;
            // The number comes from the salt alone, so all hidden players bear the same one while
            // the salt stays. It is kept from falling below 500 by going the other way: a salt of
            // 700 gives 577, but 600 would give 477 and so gives 723.
            const int number = PlayerSalt - Apart >= 500 ? PlayerSalt - Apart : PlayerSalt + Apart;
            info.playerName = "Player" + std::to_string(number);
            info.playerLevel = 1;
            info.levelBadges = 0;
        }
        if (tag) tag->UpdateNameTag(playersList->GetDisplayName(playerNumber, true, true));
    }
    // Zero leaves the wanted state alone here; the Wanted command is what can pass a zero on. The
    // colour is chosen afterwards, as ColorOf looks at the wanted state.
    if (info.playerWanted > 0) player.SetWanted(info.playerWanted);
    if (GameManager::Instance) player.SetPlayerColor(ColorOf(player));
    if (playerNumber == myPlayerId) {
        // TakeOwnClan is called only when the clan differs from the one held, while the team is
        // confirmed at every update.
        if (myClanInfo->clanId != info.playerClan) TakeOwnClan(info.playerClan);
        if (teamLobby) teamLobby->TeamConfirmation(info.playerTeam);
    }
    PlayersChanged();
}

// The two lists run side by side: the ping at an index belongs to the player at the same index.
// The probe is sent back even if none of the players is known here.
const Hears<PingListMessage> pings([](const PingListMessage &message) {
    for (std::size_t i = 0; i < message.players.size(); i++) {
        if (!Client().playersList->IsPlayerConnected(message.players[i])) continue;
        MPPlayerData &player = Client().playersList->GetPlayerData(message.players[i]);
        player.SetLastPing(message.pings[i]);
        player.lastPingTime = Time::Now();
    }
    PingListMessage answer;
    answer.probe = message.probe;
    Client().Send(answer, MPClient::Unreliable);
});

const Hears<HeistMoneyListMessage> carriedMoney([](const HeistMoneyListMessage &message) {
    MPPlayersList &players = *Client().playersList;
    const int me = Client().myPlayerId;
    // Everybody else is set to zero first, so a player missing from the list ends with nothing.
    // The player's own sum is left out both times, because the loot commands keep it.
    for (int number = 1; number <= players.Count(); number++)
        if (number != me) players.GetPlayerData(number).heistMoney = 0;
    for (const HeistMoneyListMessage::Entry &entry : message.players)
        if (entry.player != me && entry.player <= players.Count())
            players.GetPlayerData(entry.player).heistMoney = std::max(entry.money, 0.0f);
});

// Name and clan are read while the slot is still filled, so ClearSlot has to come after them. The
// invitation bit goes too, or the next player given this number would seem to have sent it. A
// second command for the same number finds nobody connected and does nothing.
const Obeys playerLeft(server_command::PlayerLeft, [](int, int playerNumber) {
    MPClient &client = Client();
    MPPlayersList &players = *client.playersList;
    if (!players.IsPlayerConnected(playerNumber)) return;
    Say(players.GetDisplayName(playerNumber, true, false) + " left the game!", ChatColor::White);
    const int clan = client.myClanInfo->clanId;
    if (clan > 0 && players.GetPlayerInfo(playerNumber)->playerClan == clan)
        MPClanList::RemoveMember(*client.myClanInfo, playerNumber);
    client.myPlayerData().clanInvites &= ~MPPlayerData::InviteBit(playerNumber);
    players.ClearSlot(playerNumber);
    PlayersChanged();
});

// ObeysOfPlayer lets only connected players through, so the record is fetched here without a
// check, as in the commands below.
const ObeysOfPlayer wanted(server_command::Wanted, [](int playerNumber, int seconds) {
    MPPlayerData &player = Client().playersList->GetPlayerData(playerNumber);
    player.SetWanted(seconds);
    if (GameManager::Instance)
        player.SetPlayerColor(seconds > 0 ? GameColors::Instance->robberRed : GameColors::Instance->robberGrey);
    if (playerNumber == Client().myPlayerId) Tell(&Multiplayer::SetWantedTime, seconds);
    if (Client().teamLobby) Client().teamLobby->UpdatePlayersLists();
    if (Client().charactersStreamer) Client().charactersStreamer->UpdateCharactersWithPlayerInfo();
});

const ObeysOfPlayer houseInterior(server_command::HouseInterior, [](int playerNumber, int entered) {
    // Besides the interiors, 0 to house::Count - 1, a value of -1 is taken too. Anything else
    // leaves the old value.
    if (entered >= -1 && entered < house::Count)
        Client().playersList->GetPlayerData(playerNumber).currentHouseInterior = entered;
});

const ObeysOfPlayer friendship(server_command::Friendship, [](int playerNumber, int status) {
    MPPlayerData &player = Client().playersList->GetPlayerData(playerNumber);
    const std::string name = Client().playersList->GetDisplayName(playerNumber, true, false);
    if (status == relation::Friends) {
        player.isFriend = relation::Friends;
        // A request is taken only from somebody with no relation or to whom one was sent, so a
        // repeated request is not announced again and a friend is not turned back into an asker.
        Say("You are now friends with " + name + "!", ChatColor::RobberGreen);
    } else if (status == relation::RequestReceived &&
               (player.isFriend == relation::None || player.isFriend == relation::RequestSent)) {
        player.isFriend = relation::RequestReceived;
        Say("You have received a new friend request from " + name + "!", ChatColor::RobberGreen);
    }
    Tell(&PlayersDialogs::UpdateMiniNotifications);
});

const ObeysOfPlayer blocked(server_command::Blocked, [](int playerNumber, int status) {
    MPPlayersList &players = *Client().playersList;
    players.GetPlayerData(playerNumber).isFriend = status;
    const std::string name = players.GetDisplayName(playerNumber, true, false);
    if (status == relation::None) Say(name + " has been unblocked!", ChatColor::RobberGreen);
    if (status > relation::Blocked) Say(name + " has been blocked!", ChatColor::Red);
    // Runs the whole update again, so that the name, level and badges are replaced at once and not
    // at the next info list.
    if (players.IsIdentityHidden(playerNumber)) Client().OnPlayerInfoUpdated(playerNumber);
});

}
