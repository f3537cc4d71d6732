/*
 * Fills the rows of clan members and carries out what the player does with them: showing one,
 * promoting, demoting, kicking, and leaving the clan himself. A pressed row becomes
 * selectedClanMember and is shown in the friends' dialog, which also asks for confirmation and
 * supplies the new rank or the kick reason. ConfirmClanOption then starts ClanMemberAction, and
 * while clanActionRoutine runs no other member can be shown or acted on. Leaving has its own
 * dialog and its own routine, so it doesn't wait for a member action.
 */
#include "menu/clan_members.h"

#include "core/game_colors.h"
#include "core/player_data.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/friends_page.h"
#include "menu/games_page.h"
#include "menu/main_menu_clan_page.h"
#include "menu/menu_request.h"
#include "menu/mp_friend_info_dialog.h"
#include "menu/mp_main_menu.h"
#include "multiplayer/mp_client.h"

namespace game {

// A row

static bool IsHimself(int memberId) { return memberId == PlayerData::Instance->GetMultiplayerId(); }

// Leaves the status hidden. For other members, UpdateActiveStatus has to follow to show it and to
// switch on the info button; the player's own row gets the leave button instead.
void ClanMemberRow::UpdateMemberInfo(
    int id, const std::string &name, const std::string &tag, const std::string &color, const std::string &rankName) {
    if (memberId != id) infoButton->SetActive(false); // a finger on it meant somebody else
    memberId = id;
    if (IsHimself(id)) infoButton->SetActive(false);
    memberStatus->Object().SetActive(false);
    leaveButton->SetActive(IsHimself(id));
    memberName->color = GameColors::HexStringToColor(color);
    memberName->SetText("[" + Label::Plain(tag) + "] <color=white>" + Label::Plain(name) + "</color>");
    memberRank->SetText(Label::Plain(rankName));
}

void ClanMemberRow::UpdateActiveStatus(int secondsSinceActive, int server) {
    if (IsHimself(memberId)) return;
    // Stored as a moment, not an age, so that IsOnline can be asked again later. At clock 100.7
    // with 20 seconds of absence this is 80, and 20.7 is within the 30 seconds; at 110.1 it is
    // 30.1 and IsOnline turns false, but the label keeps its text until the next update.
    memberLastActive = static_cast<int>(std::floor(Time::Now())) - secondsSinceActive;
    memberStatus->SetText(IsOnline() ? "<sprite=9> Online" : "<sprite=10> Offline");
    memberStatus->Object().SetActive(true);
    infoButton->SetActive(true);
    memberCurrentServer = server;
}

bool ClanMemberRow::IsOnline() const {
    constexpr float Lately = 30; // seconds
    return Time::Now() - static_cast<float>(memberLastActive) <= Lately;
}

void ClanMemberRow::InfoButtonPressed() { MPMainMenu::Instance->clanMembers->ShowClanMember(*this); }
void ClanMemberRow::LeaveButtonPressed() { MPMainMenu::Instance->clanMembers->ShowLeaveClanDialog(); }

// A member

MPMainMenu &ClanMembers::Menu() const { return *MPMainMenu::Instance; }

void ClanMembers::ShowClanMember(ClanMemberRow &row) {
    if (clanActionRoutine) return;
    // Stays null if no row in use lists the member's server, and the dialog is then called with
    // null.
    const ServerRowInfo *server = nullptr;
    for (const Ref<ServerRowInfo> &listed : Menu().games->serverRows)
        if (!server && listed->used && listed->serverId == row.memberCurrentServer) server = listed.Get();
    MPFriendInfoDialog &dialog = *Menu().friends->friendInfoDialog;
    if (selectedClanMember == &row) {
        dialog.UpdateInfo(row, server);
    } else {
        selectedClanMember = row;
        dialog.Show(row, server);
    }
    Menu().mainPanel->SetActive(false);
}

// Shared by the three questions: without a selected member, or during a running action, no panel
// opens.
void ClanMembers::AskFirst(int panel) {
    if (!clanActionRoutine && selectedClanMember) Menu().friends->friendInfoDialog->ShowPanel(panel);
}
void ClanMembers::ShowPromoteConfirmation() { AskFirst(MPFriendInfoDialog::Promote); }
void ClanMembers::ShowDemoteConfirmation() { AskFirst(MPFriendInfoDialog::Demote); }
void ClanMembers::ShowKickConfirmation() { AskFirst(MPFriendInfoDialog::Kick); }

void ClanMembers::ConfirmClanOption(int action) {
    if (!clanActionRoutine && selectedClanMember)
        PlayerData::Instance->Start(clanActionRoutine, ClanMemberAction(action));
}

Routine ClanMembers::ClanMemberAction(int action) {
    MPMainMenu &menu = Menu();
    MPFriendInfoDialog &dialog = *menu.friends->friendInfoDialog;
    const ClanMemberRow &member = *selectedClanMember;
    // The query takes its own copies of the ids, reason and rank before the wait, so later changes
    // in the dialog don't alter what is sent. Any action other than Kick or Promote is sent as a
    // demotion.
    Fields query{
        {"cid", std::to_string(MPClient::Instance->myClanInfo->clanId)}, {"mid", std::to_string(member.memberId)}};
    const auto add = [&](const char *name, const std::string &value) { query.emplace_back(name, value); };
    if (action == Kick) {
        add("action", "kick");
        add("reason", dialog.GetKickReason());
    } else {
        const bool up = action == Promote;
        add("action", up ? "promote" : "demote");
        add("value", std::to_string(up ? dialog.GetSelectedPromoteRank(member) : dialog.GetSelectedDemoteRank(member)));
    }
    MenuRequest request(menu, dialog);
    request.Ask("clanmemberaction.php", query, MenuRequest::Form::Result);
    co_await request.Answered();
    if (!request.Accepted()) co_return;
    // The first number of the answer becomes the clan's update count; the second is passed on only
    // if it is above zero.
    MPClient::Instance->myClanInfo->updates = request.Answer().Int(1);
    if (const int news = request.Answer().Int(2); news > 0) menu.TakeClanNews(news);
    menu.friends->HideFriendInfo();
}

// Leaving

void ClanMembers::ShowLeaveClanDialog() {
    Menu().mainPanel->SetActive(false);
    leaveClanDialog->SetActive(true);
}

void ClanMembers::LeaveClanCancel() {
    leaveClanDialog->SetActive(false);
    Menu().mainPanel->SetActive(true);
}

void ClanMembers::LeaveClanConfirm() {
    // Reused for its effect on the panels: it closes the dialog and brings the main panel back.
    // Confirming again during a running request sends no second one.
    LeaveClanCancel();
    if (!leaveClanRoutine) PlayerData::Instance->Start(leaveClanRoutine, LeaveClanRequest());
    Menu().clanPage->ShowLeaveClan();
}

Routine ClanMembers::LeaveClanRequest() {
    MenuRequest request(Menu());
    request.Ask("leaveclan.php", {});
    co_await request.Answered();
    if (request.Accepted()) {
        // A fresh, empty ClanInfo replaces the old one rather than null, so code that reads
        // myClanInfo still finds an object.
        MPClient::Instance->myClanInfo = std::make_shared<ClanInfo>();
        if (Menu().clanPage->clanPage->IsActive()) Menu().clanPage->Show(0); // else he is on another page by now
    } else {
        // Only a refusal carries a message from the service; other failures get the general text.
        Menu().clanPage->LeaveClanFailed(request.Answer().kind == ServiceAnswer::Kind::Refusal
                                             ? request.Answer().message
                                             : "No connection or something went wrong!\nPlease try again later!");
    }
}

}
