/*
 * Lists the members of the shown clan in four orders and keeps the open member dialog in step with
 * them. ListMembers sorts the clan's own member vector four times in place and fills one set of
 * rows after each sort, so the vector ends in the order of the last list. Scores come from SideOf
 * and count only the sides the clan plays. Rows are filled again for other members on each
 * refresh, so a member is found by id and not by a kept row.
 */
#include "core/game_controller.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/clan_members.h"
#include "menu/friends_page.h"
#include "menu/main_menu_clan_page.h"
#include "menu/menu_button.h"
#include "menu/mp_main_menu.h"

/// The members of a clan in four orders.
namespace game {

// The table must follow the order of the Sort enum, as must the one in ContentOf; sort has to be 0
// to 3.
const Ref<SceneObject> &ClanPanels::MembersPage::PanelOf(int sort) const {
    const Ref<SceneObject> *const all[]{&onlinePanel, &rankPanel, &monthPanel, &totalPanel};
    return *all[sort];
}

const Ref<UiRect> &ClanPanels::MembersPage::ContentOf(int sort) const {
    const Ref<UiRect> *const all[]{&onlinePanelContent, &rankPanelContent, &monthPanelContent, &totalPanelContent};
    return *all[sort];
}

// Acts on the panel of currentSort, so a panel must be hidden before currentSort changes.
void ClanPanels::MembersPage::Show(bool on) {
    PanelOf(currentSort)->SetActive(on);
    page->SetActive(on);
}

namespace {

using Deeds = ClanStatsRow::Deeds;

/// A member's deeds of one side, this month and in total.
struct SideOf {
    Deeds month, total;

    static SideOf Robbers(const ClanMember &member) {
        return {{member.robberKillsMonth, member.robberMoneyMonth,
                    GameController::ClanTrophies(member.robberMonthKillsClans, member.robberMonthMoneyClans)},
            {member.robberKills, member.robberMoney,
                GameController::ClanTrophies(member.robberKillsClans, member.robberMoneyClans)}};
    }
    static SideOf Cops(const ClanMember &member) {
        return {{member.copKillsMonth, member.copMoneyMonth,
                    GameController::ClanTrophies(member.copMonthKillsClans, member.copMonthMoneyClans)},
            {member.copKills, member.copMoney,
                GameController::ClanTrophies(member.copKillsClans, member.copMoneyClans)}};
    }
};

bool PlaysRobbers(const ClanInfo &clan) { return clan.focusTeam == 0 || clan.focusTeam == 1; }
bool PlaysCops(const ClanInfo &clan) { return clan.focusTeam == 0 || clan.focusTeam == 2; }

// A point for each kill, trophy and full 10000 dollars: 12 kills, 25999 dollars and 3 trophies
// make 12 + 2 + 3 = 17.
int Score(const Deeds &deeds) {
    constexpr float DollarsForAPoint = 10000;
    return deeds.kills + static_cast<int>(std::floor(static_cast<float>(deeds.money) / DollarsForAPoint)) +
           deeds.trophies;
}

int ScoreOf(const ClanInfo &clan, const ClanMember &member, Deeds SideOf::*when) {
    return (PlaysRobbers(clan) ? Score(SideOf::Robbers(member).*when) : 0) +
           (PlaysCops(clan) ? Score(SideOf::Cops(member).*when) : 0);
}

}

// The index counts in the present order of the members, which after a refresh is that of the total
// list. A kind other than 0 (month) or 1 (total) gives 0.
int MainMenuClanPage::MemberScore(int index, int kind) const {
    if (kind != 0 && kind != 1) return 0;
    return ScoreOf(*shownClan, shownClan->members.at(static_cast<std::size_t>(index)),
        kind == 0 ? &SideOf::month : &SideOf::total);
}

/// The best of the rest takes the next place; each list begins with the order that the one before has left.
template <class Better> void MainMenuClanPage::ListMembers(Rows<ClanMemberRow> &rows, int sort, Better better) {
    // A selection sort, so five members take 4 + 3 + 2 + 1 = 10 comparisons. The row is filled
    // after the swap, when its place is final.
    std::vector<ClanMember> &members = shownClan->members;
    rows.Begin(memberRow, *panels.membersPage.ContentOf(sort));
    for (auto place = members.begin(); place != members.end(); ++place) {
        auto best = place;
        for (auto other = place + 1; other != members.end(); ++other)
            if (better(*other, *best)) best = other;
        std::iter_swap(place, best);
        FillMemberRow(rows.Next(), *place);
    }
    rows.End();
}

void MainMenuClanPage::ListMembers() {
    using Sort = ClanPanels::MembersPage;
    const ClanMemberRow *dialogs = Menu().clanMembers->selectedClanMember.Get();
    const int selected = dialogs ? dialogs->memberId : 0;
    membersRefreshTime = Time::Now();

    ListMembers(onlineMembersRows, Sort::Online, [](const ClanMember &a, const ClanMember &b) {
        return a.secondsSinceActive <= b.secondsSinceActive; // of equals the last
    });
    // The lower number comes first: rank 1 with key 9 stands before rank 2 with key 3.
    ListMembers(memberRows[0], Sort::Rank, [](const ClanMember &a, const ClanMember &b) {
        return std::pair(a.rank, a.orderKey) < std::pair(b.rank, b.orderKey);
    });
    const auto byScore = [](Deeds SideOf::*when) {
        return [when](const ClanMember &a, const ClanMember &b) {
            return ScoreOf(*shownClan, a, when) > ScoreOf(*shownClan, b, when);
        };
    };
    // A higher score goes first; with equal scores the strict comparison keeps the earlier one
    // found.
    ListMembers(memberRows[1], Sort::Month, byScore(&SideOf::month));
    ListMembers(memberRows[2], Sort::Total, byScore(&SideOf::total));

    if (selected == 0) return;
    // The rows show others now: whoever is in the dialog must stay who he was.
    ClanMemberRow *row = GetMemberRow(selected);
    // Null when the member is no longer in the clan, and his dialog is then closed.
    Menu().clanMembers->selectedClanMember = row;
    if (row)
        Menu().clanMembers->ShowClanMember(*row);
    else
        Menu().friends->HideFriendInfo();
}

void MainMenuClanPage::FillMemberRow(ClanMemberRow &row, const ClanMember &member) const {
    const ClanInfo &clan = *shownClan;
    row.UpdateMemberInfo(member.playerId, member.name, clan.tag, clan.color, clan.GetRankName(member.rank));
    if (IsOwn(shownClan))
        row.UpdateActiveStatus(member.secondsSinceActive, member.currentServer);
    else
        row.infoButton->SetActive(false); // he may have changed clans
    // Hides the side the clan does not play. Its text is not written below, so an old one may
    // remain there unseen.
    row.SetFocusTeam(clan.focusTeam);
    const SideOf robbers = SideOf::Robbers(member), cops = SideOf::Cops(member);
    if (PlaysRobbers(clan)) row.SetRobberStats(robbers.month, robbers.total);
    if (PlaysCops(clan)) row.SetCopStats(cops.month, cops.total);
}

void MainMenuClanPage::UpdateOnlineMembers(bool force) {
    if (!shownClan || !IsOwn(shownClan)) return;
    if (force || panels.membersPage.page->IsActiveInTree()) RefreshDisplay(MembersLists);
}

ClanMemberRow *MainMenuClanPage::GetMemberRow(int memberId) {
    // The row is good until the next refresh, which may give it to another member. An unknown id
    // gives null.
    const Rows<ClanMemberRow> &byRank = memberRows[0]; // all are in each list
    for (std::size_t i = 0; i < byRank.Count(); ++i)
        if (byRank[i].memberId == memberId) return &byRank[i];
    return nullptr;
}

void MainMenuClanPage::SetMembersSort(int list) {
    ClanPanels::MembersPage &page = panels.membersPage;
    membersButtons.Of(page.currentSort).SetSelected(false);
    report.clear();
    pleaseWaitText->Object().SetActive(false);
    // Show works through currentSort: this call hides the old list, and the one after the change
    // shows the new one.
    page.Show(false);
    page.currentSort = list;
    page.Show(true);
    membersButtons.Of(list).SetSelected(true);
}

void MainMenuClanPage::MembersBackButton() {
    membersButtons.backButton->SetSelected(false);
    SlideTo(Tabs, false);
}

void MainMenuClanPage::ShowLeaveClan() {
    report.clear();
    HideAll();
    LockKeys();
    Say("Leaving clan...\nPlease wait!", true);
}

void MainMenuClanPage::LeaveClanFailed(const std::string &text) {
    changing.Stop();
    Report(text);
}

}
