/*
 * Shows one player and offers what can be done with him, from following him on the map to changing
 * his clan rank. Show picks the player, and UpdateInfo then works everything out anew from the
 * client's lists, also while the dialog stays open. It first collects the clan rights in
 * clanOptionFlags, which decide on the panel and the clan button, then sets the buttons and
 * measures the result last. The button handlers check again that he is still there, then send a
 * request or hide the dialog and name what comes next. A clan action leaves waitingClanResponse
 * set until its answer arrives.
 */
#include "ui/player_info_dialog.h"

#include "core/game_colors.h"
#include "engine/ui.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/protocol/social_messages.h"
#include "ui/map_ui_manager.h"
#include "ui/multiplayer_ui.h"
#include "ui/players_dialogs.h"
#include "ui/players_list_row_info.h"
#include "ui/single_button.h"

#include <algorithm>

namespace game {

namespace {

constexpr float FirstRow = -95, BetweenRows = 5; // units
constexpr float LeastWidth = 285, Aside = 30;
constexpr Vec2 OptionsSize{330, 245}; // the width at least
constexpr Color Stops{195 / 255.0f, 56 / 255.0f, 65 / 255.0f};

MPPlayersList &Players() { return *Client().playersList; }

void Write(SingleButton &button, const char *text, bool usable) {
    button.buttonText->SetText(text);
    button.SetInteractable(usable);
}

/// The names of these ranks, of which the chosen one stays chosen when somebody has chosen it.
void Offer(Dropdown &list, const ClanInfo &clan, int first, int last, int chosen) {
    std::vector<std::string> names;
    for (int rank = first; rank <= last; ++rank)
        names.push_back(Label::Plain(clan.GetRankName(rank)));
    // UpdateInfo comes here again and again while the dialog is open, so the options are replaced
    // only when the names differ.
    if (names != list.options) list.options = names;
    // The inner max keeps the upper bound at 0 for an empty list, as clamp needs bounds in order.
    // With three names, a choice of 4 becomes 2.
    list.Set(std::clamp(chosen, 0, std::max(0, static_cast<int>(names.size()) - 1)));
    list.Refresh();
}

/// Below which rank one can promote to.
int StartOfPromotion(int myRank) { return myRank == 1 ? 0 : myRank; }

}

void PlayerInfoDialog::Show(int number) {
    player = number;
    // Kept beside the number because the dialog can outlast the player's stay; IsOther and
    // IsReachable ask it whether he is still there.
    known = KnownPlayer(number);
    panelMode = 0;
    rankSelectionChanged = false;
    clanOptions.kickReason->Set("");
    // While a clan action is still pending, the flag survives closing and reopening, so the option
    // buttons stay locked.
    if (Client().myPlayerData().clanAction == clan_action::None) waitingClanResponse = false;
    active = true;
    UpdateInfo(player);
    Object().SetActive(true);
}

// The number in player is left as it was, and handlers go on using it after this call.
void PlayerInfoDialog::Hide(int next) {
    active = false;
    Object().SetActive(false);
    Tell(&PlayersDialogs::PlayersListDialogClosed, next);
}

// Who he is

bool PlayerInfoDialog::IsOther() const { return player != Client().myPlayerId && known.IsThere(); }
// The own player counts without asking known, so one can look at oneself; IsOther is the stricter
// test that the actions use.
bool PlayerInfoDialog::IsReachable() const { return player == Client().myPlayerId || known.IsThere(); }
int PlayerInfoDialog::Relation() const { return Players().GetPlayerData(player).isFriend; }

/// In the own clan; none when he is in no clan or another.
ClanMember *PlayerInfoDialog::Member() const {
    // An id below 1 means no clan. The clan of somebody else must match the own one before the
    // member list is searched.
    const int own = Client().myClanInfo->clanId;
    const MPPlayerInfo *info = Players().GetPlayerInfo(player);
    if (own < 1 || !info || (player != Client().myPlayerId && info->playerClan != own)) return nullptr;
    const auto clan = Client().clanList.FindClanById(own);
    ClanMember *member = clan ? clan->GetMemberById(player) : nullptr;
    // A rank beyond the clan's last one has no name to show, so such a member is treated as none.
    return member && member->rank <= clan->rankCount ? member : nullptr;
}

void PlayerInfoDialog::UpdateInfo(int number) {
    player = number;
    // Cleared on each update because UpdateClanOptions only adds bits; a right lost since the last
    // time would otherwise stay on offer.
    clanOptionFlags = 0;
    // With no info the text turns to "Disconnected", while the name written last stays in place.
    const MPPlayerInfo *info = IsReachable() ? Players().GetPlayerInfo(player) : nullptr;
    if (info) {
        const GameColors &colors = *GameColors::Instance;
        std::string text;
        if (const ClanMember *member = Member()) {
            // Member() gives a result only after finding this same clan, so the lookup can be
            // dereferenced here.
            ClanInfo &clan = *Client().clanList.FindClanById(Client().myClanInfo->clanId);
            text = Label::Plain(clan.GetRankName(member->rank)) + " - ";
            UpdateClanOptions(clan);
        }
        if (info->playerTeam == Number(Team::Robbers)) text += Colored("Robbers Team", colors.robberRed) + "\n";
        if (info->playerTeam == Number(Team::Cops)) text += Colored("Cops Team", colors.copBlueBrighter) + "\n";
        playerNameText->SetText(Players().GetDisplayName(player, true, true));
        playerNameText->color = colors::White;
        playerInfoText->SetText(text + PlayersListRowInfo::StatusOf(player));
    } else {
        playerInfoText->SetText("Disconnected");
    }
    // Leads back to the main buttons when the rights vanish while the options are open, for
    // instance because he left the clan or the server.
    if (clanOptionFlags == 0) panelMode = 0;
    mainButtons.panel->SetActive(panelMode == 0);
    clanOptions.panel->SetActive(panelMode == 1);
    // Must come before LayOut, which skips buttons that are hidden and so needs the clan button's
    // state settled.
    UpdateButtons();
    LayOut();
}

// What one can do with him

void PlayerInfoDialog::UpdateButtons() {
    const bool other = IsOther(), blocked = Players().IsBlocked(player);
    const int relation = Relation();
    const MapUIManager *map = MapUIManager::Instance.Get();

    SingleButton &chase = *mainButtons.chaseButton;
    // The same button starts and stops the search, so its text and colour depend on whether the
    // map follows this very player.
    const bool followed = map && map->GetChaseOwnerId() == player;
    chase.buttonText->color = followed ? Stops : colors::White;
    Write(chase, followed ? "<sprite=2>Stop localization" : "<sprite=2>Find Player",
        other && !Client().serverInfo.disablePlayerTracking);

    // Writing takes friendship and a player who has not blocked messages. For oneself the usual
    // text stays, but locked.
    const bool mayWrite = other && relation == relation::Friends && !Players().HasMessagesBlocked(player);
    Write(*mainButtons.pmButton,
        other && !mayWrite ? "<sprite=8>Messages to friends only" : "<sprite=8>Private Message", mayWrite);

    // Any relation other than the two named here reads "Add Friend", but the button can be pressed
    // only when there is no relation yet.
    SingleButton &befriend = *mainButtons.friendButton;
    if (other && relation == relation::Friends)
        Write(befriend, "<sprite=7>You are friends!", false);
    else if (other && relation == relation::RequestSent)
        Write(befriend, "<sprite=6>Friend request sent!", false);
    else
        Write(befriend, "<sprite=6>Add Friend", other && relation == relation::None);

    UpdateClanButton();

    // A negative relation locks the block button, with the exception of a friend request sent.
    const bool answered = relation >= 0 || relation == relation::RequestSent;
    Write(*mainButtons.blockButton, blocked ? "<sprite=16>Unblock" : "<sprite=16>Block", other && answered);
    mainButtons.reportButton->SetInteractable(other);
}

/// It is looked at again and again, and stays on meanwhile: else whoever presses it lets go of it.
void PlayerInfoDialog::UpdateClanButton() {
    if (OfferClan(*mainButtons.clanButton))
        mainButtons.clanButton->Show();
    else
        mainButtons.clanButton->Hide();
}

bool PlayerInfoDialog::OfferClan(SingleButton &button) {
    // Stays 0 when nothing is offered or an invitation is already out, and ClanButtonPressed does
    // nothing on 0.
    clanButtonAction = 0;
    if (!IsReachable() || Players().IsBlocked(player)) return false;
    const int clan = Players().GetPlayerInfo(player)->playerClan;
    // Comes first because a fellow member has a clan id above 0 and would drop out in the next
    // branch. Otherwise an id of 0 can be invited, a positive one hides the button, and a negative
    // one shows the invitation as sent.
    if (clanOptionFlags != 0) {
        clanButtonAction = clanOptionFlags;
        Write(button, "<sprite=14>Clan Member Options", true);
    } else if (!IsOther() || clan > 0 || !Client().myClanInfo->HasPermission(ClanPermission::Invite)) {
        return false;
    } else if (clan == 0) {
        clanButtonAction = -1;
        Write(button, "<pos=-2%><sprite=8><space=3>Clan Invite", true);
    } else {
        Write(button, "<sprite=8><space=3>Clan Invitation Sent", false);
    }
    return true;
}

void PlayerInfoDialog::LayOut() {
    // Rows run downwards from the top, so y is negative. A first button 40 high ends at -135, and
    // the next one starts at -140.
    float y = FirstRow, bottom = 0;
    const auto place = [&](SingleButton &button) {
        button.rect->SetAnchoredPosition({button.rect->AnchoredPosition().x, y});
        bottom = y - button.rect->Size().y;
    };
    for (const Ref<SingleButton> &button :
        {mainButtons.chaseButton, mainButtons.pmButton, mainButtons.friendButton, mainButtons.clanButton}) {
        // A hidden button takes no row, and those below it move up.
        if (!button->Object().IsActive()) continue;
        place(*button);
        y = bottom - BetweenRows;
    }
    // Both go to the same y, as place does not move it, and so share the last row. The bottom that
    // remains gives the dialog its height.
    place(*mainButtons.blockButton);
    place(*mainButtons.reportButton);
    const float width =
        std::max({LeastWidth, playerNameText->PreferredWidth(), playerInfoText->PreferredWidth()}) + Aside;
    // The width is never below 285 + 30 = 315. With short texts the main panel is thus 315 wide
    // and the options panel 330.
    dialogRect->SetSizeDelta(
        panelMode == 0 ? Vec2(width, -bottom) : Vec2(std::max(width, OptionsSize.x), OptionsSize.y));
}

void PlayerInfoDialog::ChaseButtonPressed() {
    MapUIManager *map = MapUIManager::Instance.Get();
    if (!IsOther() || !map) return;
    const std::string name = Players().GetDisplayName(player, true, false);
    Hide(PlayersDialogs::BackToPlay);
    if (Players().GetPlayerInfo(player)->isSpawned != 1) {
        Say(name + " is not yet spawned!", ChatColor::Orange);
        return;
    }
    // One player is followed at a time, and -1 means nobody. The number is read before stopping,
    // so that the check below can tell a switch to somebody else from a plain stop.
    const int followed = map->GetChaseOwnerId();
    if (followed != -1) map->StopChasingPlayer(true);
    if (followed == player) return;
    Say(name + " will be visible on your minimap until he respawns!", ChatColor::RobberGreen);
    map->StartChasingPlayer(player);
}

void PlayerInfoDialog::PMButtonPressed() {
    if (!IsOther()) return;
    // PlayersListDialogClosed does nothing on AnotherDialog, so the layer stays open for the chat
    // that the next line brings up.
    Hide(PlayersDialogs::AnotherDialog);
    Tell(&PlayersDialogs::ShowPMChatDialog, player);
}

void PlayerInfoDialog::AddFriendPressed() {
    if (!IsOther()) return;
    // With any other relation no request goes out and the dialog merely closes.
    if (Relation() == relation::None) {
        Say("Friend request sent! Please wait for " + Players().GetDisplayName(player, true, false) + " to respond!",
            ChatColor::RobberGreen);
        Client().SendFriendRequest(player);
    }
    Hide(PlayersDialogs::BackToPlay);
}

void PlayerInfoDialog::ClanButtonPressed() {
    if (!IsOther()) return;
    // While another clan action is pending, an invitation is not sent and the dialog stays as it
    // is.
    if (clanButtonAction == -1 && Client().myPlayerData().clanAction == clan_action::None) {
        Say("Clan invitation sent! Please wait for " + Players().GetDisplayName(player, true, false) + " to respond!",
            ChatColor::RobberGreen);
        Client().SendClanInvitation(player);
        Hide(PlayersDialogs::BackToPlay);
    } else if (clanButtonAction > 0) {
        // The place where the option buttons become usable again after an action; not while its
        // answer is still awaited.
        if (!waitingClanResponse) SetClanOptionsUsable(true);
        // Set before UpdateInfo, which switches the panels by it and puts it back to 0 if no right
        // is left by now.
        panelMode = 1;
        ShowClanOptionsPanel(0);
        UpdateInfo(player);
    }
}

void PlayerInfoDialog::BlockButtonPressed() {
    if (!IsOther()) return;
    Hide(PlayersDialogs::AnotherDialog);
    Tell(&PlayersDialogs::ShowBlockDialog, player);
}

void PlayerInfoDialog::ReportButtonPressed() {
    if (!IsOther()) return;
    Hide(PlayersDialogs::AnotherDialog);
    Tell(&PlayersDialogs::ShowReportDialog, player);
}

// Members of the own clan

void PlayerInfoDialog::UpdateClanOptions(ClanInfo &clan) {
    // Rank 1 is the highest, and a larger number is a lower rank. There are no options for
    // oneself.
    const ClanMember *me = clan.GetLocalMember(), *him = clan.GetMemberById(player);
    if (player == Client().myPlayerId || !me || !him) return;
    const int mine = me->rank, his = him->rank;
    const bool leads = mine == 1;
    // Others than the leader promote at most to the rank just below their own. From rank 3 that is
    // 4, so he must be at 5 or lower, or his present rank would be the sole choice.
    if (clan.HasPermission(ClanPermission::Promote) && (his > mine + 1 || (leads && his > mine))) {
        clanOptionFlags |= Promote;
        // For rank 3 the list starts at 4, for the leader at 1, his own rank.
        // GetSelectedPromoteRank counts from the same start, so the two must change together.
        const int first = StartOfPromotion(mine) + 1;
        Dropdown &ranks = *clanOptions.promoteRanks;
        // His present rank ends the list and is chosen at first: from 4 to 6 that is index 2. Once
        // a rank has been picked, the refresh keeps the index instead.
        Offer(ranks, clan, first, his, rankSelectionChanged ? ranks.Value() : his - first);
    }
    if (clan.HasPermission(ClanPermission::Demote) && (leads ? his > 1 || his < clan.rankCount : mine < his)) {
        clanOptionFlags |= Demote;
        Dropdown &ranks = *clanOptions.demoteRanks;
        // Starts with his present rank, so index 0 changes nothing. At rank 4 of 6 the list holds
        // 4, 5 and 6.
        Offer(ranks, clan, his, clan.rankCount, rankSelectionChanged ? ranks.Value() : 0);
    }
    // The leader needs no kick permission here; for others, a lower rank and the same rank each
    // have their own.
    if (leads || (mine < his && clan.HasPermission(ClanPermission::KickLower)) ||
        (mine == his && clan.HasPermission(ClanPermission::KickSame)))
        clanOptionFlags |= Kick;
    PlaceClanOptions();
}

/// In a row around the middle.
void PlayerInfoDialog::PlaceClanOptions() {
    struct Option {
        int flag;
        SingleButton &button;
    };
    const std::array<Option, 3> options{
        {{Promote, *clanOptions.promoteButton}, {Demote, *clanOptions.demoteButton}, {Kick, *clanOptions.kickButton}}};
    const auto count = std::count_if(
        options.begin(), options.end(), [&](const Option &option) { return clanOptionFlags & option.flag; });
    // With buttons 100 wide, three stand at -100, 0 and 100, two at -50 and 50, and one at 0. The
    // start uses the width of the promote button, so the row is centred only if all are equally
    // wide.
    float x = -clanOptions.promoteButton->rect->Size().x * 0.5f * static_cast<float>(count - 1);
    for (const Option &option : options) {
        option.button.Object().SetActive(clanOptionFlags & option.flag);
        if (!(clanOptionFlags & option.flag)) continue;
        option.button.rect->SetAnchoredPosition({x, option.button.rect->AnchoredPosition().y});
        x += option.button.rect->Size().x;
    }
}

void PlayerInfoDialog::SetClanOptionsUsable(bool on) {
    for (const Ref<SingleButton> &button :
        {clanOptions.promoteButton, clanOptions.demoteButton, clanOptions.kickButton})
        button->SetInteractable(on);
}

int PlayerInfoDialog::GetSelectedPromoteRank(ClanInfo &clan) const {
    const ClanMember *me = clan.GetLocalMember();
    // Turns the list index back into a rank: for my rank 3, index 0 gives 4. A result of 0 means
    // that promoting is not on offer.
    return me && clanOptionFlags & Promote ? StartOfPromotion(me->rank) + clanOptions.promoteRanks->Value() + 1 : 0;
}

int PlayerInfoDialog::GetSelectedDemoteRank(ClanInfo &clan) const {
    const ClanMember *him = clan.GetMemberById(player);
    // Counts from his rank at this moment: rank 4 with index 2 gives 6, and 0 again means not on
    // offer.
    return him && clanOptionFlags & Demote ? him->rank + clanOptions.demoteRanks->Value() : 0;
}

std::string PlayerInfoDialog::GetKickReason() const { return clanOptions.kickReason->Text(); }

void PlayerInfoDialog::ShowClanOptionsPanel(int panel) {
    clanOptionsPanel = panel;
    // While an answer is awaited the text is left alone, so that "Please wait!" is not replaced.
    if (panel == 0 && !waitingClanResponse) clanOptions.messageText->SetText("Select clan action!");
    clanOptions.messageText->Object().SetActive(panel == 0);
    clanOptions.backButton->Object().SetActive(panel == 0);
    clanOptions.promotePanel->SetActive(panel == 1);
    clanOptions.demotePanel->SetActive(panel == 2);
    clanOptions.kickPanel->SetActive(panel == 3);
}

void PlayerInfoDialog::ClanOptionsConfirmButton(int action) {
    const auto clan = Client().clanList.FindClanById(Client().myClanInfo->clanId);
    const ClanMember *him = clan && IsOther() ? clan->GetMemberById(player) : nullptr;
    const int rank = !him          ? 0
                     : action == 1 ? GetSelectedPromoteRank(*clan)
                     : action == 2 ? GetSelectedDemoteRank(*clan)
                                   : 0;
    // Nothing is sent if he is gone, the right is gone or the chosen rank is the one he has. A
    // kick has no rank to check.
    if (!him || (action != 3 && (rank == 0 || rank == him->rank))) {
        ClanOptionsBackButton();
        return;
    }
    // Locked before the request goes out, so that a second one cannot follow while the first is
    // pending.
    SetClanOptionsUsable(false);
    waitingClanResponse = true;
    ShowClanOptionsPanel(0);
    clanOptions.messageText->SetText("Please wait!");
    if (action == 1) Client().SendClanPromoteAction(player, rank);
    if (action == 2) Client().SendClanDemoteAction(player, rank);
    if (action == 3) Client().SendClanKickAction(player, GetKickReason());
}

void PlayerInfoDialog::ClanOptionsCancelButton() { ShowClanOptionsPanel(0); }

void PlayerInfoDialog::ClanOptionsBackButton() {
    panelMode = 0;
    UpdateInfo(player);
}

// Also called with false when PlayersDialogs::GiveUpWaiting runs out of patience. If the main
// buttons are showing by then, clearing the flag is enough.
void PlayerInfoDialog::ClanOptionsResponseReceived(bool success) {
    waitingClanResponse = false;
    if (panelMode == 0) return;
    // Success returns to the main buttons with fresh data. A failure keeps the panel with its
    // message, and the options stay locked until one goes back and opens them anew.
    if (success)
        ClanOptionsBackButton();
    else
        clanOptions.messageText->SetText("Something went wrong!\nPlease try again later!");
}

}
