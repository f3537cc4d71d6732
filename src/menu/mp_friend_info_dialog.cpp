/*
 * Fills and sizes a panel about one friend or clan member, and switches between its info, its
 * confirmations and a message. The Show versions taking a row first reset with Hide(true), then
 * turn on the keys that apply, then fill in the texts and open the info panel; the order matters
 * because width and height depend on those keys. For clan members ClanRights works out what is
 * permitted, and clanOptions keeps the outcome as bits. Chosen ranks are read back against rights
 * computed anew.
 */
#include "menu/mp_friend_info_dialog.h"

#include "core/game_colors.h"
#include "engine/time.h"
#include "menu/clan_members.h"
#include "menu/friends_page.h"
#include "menu/games_page.h"
#include "menu/menu_button.h"
#include "menu/mp_main_menu.h"
#include "multiplayer/mp_client.h"

namespace game {

namespace {

constexpr float Width = 320, WidthWithRanks = 335, MostWidth = 999, BesideText = 40;
constexpr float Height = 240, HeightWithoutKeys = 205, HeightWithForm = 290;

/// What the player may do with a member of his clan. Rank 1 is the highest.
struct ClanRights {
    bool promotes = false, demotes = false, kicks = false;
    int highest = 0; // to which he may promote
    int rank = 0;    // of the member

    explicit ClanRights(int memberId) {
        ClanInfo &clan = *MPClient::Instance->myClanInfo;
        const ClanMember *own = clan.GetLocalMember(), *member = clan.GetMemberById(memberId);
        // Without a clan, or if either of the two is not in its list, all rights stay false and
        // both ranks 0.
        if (clan.clanId <= 0 || !own || !member) return;
        const auto may = [&](ClanPermission permission) { return clan.HasPermission(permission); };
        const bool leads = own->rank == 1;
        rank = member->rank;
        // A leader may raise others up to his own rank, anybody else to just below it. With own
        // rank 3, highest is 4: a member of rank 6 can be promoted, one of rank 4 cannot.
        highest = leads ? 1 : own->rank + 1;
        promotes = may(ClanPermission::Promote) && rank > highest;
        demotes = may(ClanPermission::Demote) && (leads ? rank > 1 || rank < clan.rankCount : own->rank < rank);
        // Lower and equal ranks need separate permissions: KickLower does not help a rank 3 player
        // against another of rank 3.
        kicks = leads || (own->rank < rank && may(ClanPermission::KickLower)) ||
                (own->rank == rank && may(ClanPermission::KickSame));
    }
};

// Option i stands for rank firstRank + i, which the GetSelected methods rely on when they turn an
// index back into a rank. Offering 2 to 4 with choosesLast selects index 2, rank 4. Expects
// firstRank not to exceed lastRank.
void Offer(Dropdown &list, int firstRank, int lastRank, bool choosesLast) {
    const ClanInfo &clan = *MPClient::Instance->myClanInfo;
    list.options.clear();
    for (int rank = firstRank; rank <= lastRank; ++rank)
        list.options.push_back(Label::Plain(clan.GetRankName(rank)));
    list.Set(choosesLast ? lastRank - firstRank : 0);
    list.Refresh();
}

}

void MPFriendInfoDialog::Show() { Object().SetActive(true); }

void MPFriendInfoDialog::Hide(bool reset) {
    Object().SetActive(false);
    // Without a reset the panel, its texts and the rights are kept, so that the plain Show()
    // brings the dialog back as it was.
    if (!reset) return;
    currentPanel = Info;
    clanOptions = 0;
    for (const Ref<SceneObject> &panel :
        {panels.infoParent, panels.subServerInfo, panels.subLastActive, panels.unfriendConfirm, panels.blockConfirm,
            panels.promoteConfirm, panels.demoteConfirm, panels.kickConfirm})
        panel->SetActive(false);
    HideMessage();
    for (const Ref<MenuButton> &key : {mainButtons.unfriend, mainButtons.block, mainButtons.clanOptions,
             mainButtons.promote, mainButtons.demote, mainButtons.kick})
        key->Hide();
}

void MPFriendInfoDialog::Show(const FriendRowInfo &row, const ServerRowInfo *server) {
    Hide(true);
    // Comes before UpdateInfo and ShowPanel, since HeightOf asks whether this key is active.
    mainButtons.unfriend->Object().SetActive(true);
    mainButtons.block->Object().SetActive(true);
    SetInteractable(true);
    UpdateInfo(row, server);
    ShowPanel(currentPanel);
    Show();
}

void MPFriendInfoDialog::Show(const ClanMemberRow &row, const ServerRowInfo *server) {
    Hide(true);
    // Has to follow Hide(true), which clears clanOptions, and precede UpdateInfo, which takes the
    // width from them.
    PrepareClanOptions(row);
    SetInteractable(true);
    // A reason typed for one member must not carry over to the next.
    kickReason->Set("");
    UpdateInfo(row, server);
    ShowPanel(currentPanel);
    Show();
}

// What it tells

void MPFriendInfoDialog::UpdateInfo(const FriendRowInfo &row, const ServerRowInfo *server) {
    mainRect->SetWidth(Width);
    mainRect->SetHeight(HeightOf(currentPanel));
    Tell(*row.friendName, *row.friendStatus, row.IsOnline(), row.friendLastActive, row.friendCurrentServer, server,
        Width);
}

void MPFriendInfoDialog::UpdateInfo(const ClanMemberRow &row, const ServerRowInfo *server) {
    // Only the pair of promote and demote needs the wider panel. The height is not set here but by
    // ShowPanel.
    const bool bothRanks = (clanOptions & CanPromote) && (clanOptions & CanDemote);
    const float width = bothRanks ? WidthWithRanks : Width;
    mainRect->SetWidth(width);
    Tell(*row.memberName, *row.memberStatus, row.IsOnline(), row.memberLastActive, row.memberCurrentServer, server,
        width);
}

// Chooses between three states: in a game whose row is known, online on a server without a row, or
// otherwise the time since last active. The last also covers somebody online in the menu, with
// serverId 0.
void MPFriendInfoDialog::Tell(const Label &name, const Label &status, bool online, int lastActive, int serverId,
    const ServerRowInfo *server, float leastWidth) {
    nameAndStatus->SetText(name.Text() + "\n" + Colored(status.Text(), status.color));
    nameAndStatus->color = name.color;
    const bool plays = online && server;
    if (plays) {
        const std::string gap = " <space=1em>";
        serverInfoText->SetText(
            server->serverName->Text() + gap + server->serverPlayers->Text() + gap + server->serverMode->Text());
        // Grows with the text within limits: for a leastWidth of 320, a text 250 wide gives 290
        // and is raised to 320, while one 300 wide gives 340.
        mainRect->SetWidth(std::clamp(serverInfoText->PreferredWidth() + BesideText, leastWidth, MostWidth));
    } else {
        // lastActive has to be in seconds of the same clock as Time::Now() for this difference to
        // mean anything.
        const int seconds = static_cast<int>(std::floor(Time::Now())) - lastActive;
        const bool elsewhere = online && serverId != 0; // else he is in the menu
        lastActiveText->SetText(
            elsewhere ? "Version does not match!" : "Last Active: " + MPMainMenu::TimeToString(seconds));
    }
    panels.subServerInfo->SetActive(plays);
    panels.subLastActive->SetActive(!plays);
}

// Its panels

SceneObject *MPFriendInfoDialog::PanelOf(int panel) const {
    // Same order as the Panel enum, whose values are the indices. A number outside it gives null,
    // which ShowPanel and HidePanel ignore. The two sub-panels are missing because Tell switches
    // them.
    const std::array all{panels.infoParent, panels.unfriendConfirm, panels.blockConfirm, panels.promoteConfirm,
        panels.demoteConfirm, panels.kickConfirm};
    return panel >= 0 && panel < PanelCount ? all[static_cast<std::size_t>(panel)].Get() : nullptr;
}

float MPFriendInfoDialog::HeightOf(int panel) const {
    // Relies on the enum order: Promote, Demote and Kick come last and share the taller form.
    if (panel >= Promote) return HeightWithForm;
    return mainButtons.unfriend->Object().IsActive() || clanOptions != 0 ? Height : HeightWithoutKeys;
}

void MPFriendInfoDialog::ShowPanel(int panel) {
    SceneObject *shown = PanelOf(panel);
    if (!shown) return;
    if (panel != currentPanel) HidePanel(currentPanel);
    // Needed even if the panel is the current one, because ShowMessage hides it without changing
    // currentPanel.
    shown->SetActive(true);
    currentPanel = panel;
    HideMessage();
    mainRect->SetHeight(HeightOf(panel));
}

void MPFriendInfoDialog::HidePanel(int panel) {
    if (SceneObject *hidden = PanelOf(panel)) hidden->SetActive(false);
}

void MPFriendInfoDialog::ShowMessage(const std::string &text) {
    HidePanel(currentPanel);
    messageText->SetText(text);
    messageText->Object().SetActive(true);
}

void MPFriendInfoDialog::HideMessage() { messageText->Object().SetActive(false); }

void MPFriendInfoDialog::SetInteractable(bool on) {
    for (const Ref<MenuButton> &key : {mainButtons.unfriend, mainButtons.block, mainButtons.clanOptions,
             mainButtons.promote, mainButtons.demote, mainButtons.kick, mainButtons.backButton})
        key->SetInteractable(on);
}

void MPFriendInfoDialog::ConfirmationCancel() { ShowPanel(Info); }

// What can be done with a clan member

void MPFriendInfoDialog::ShowClanOptions() {
    // The one key gives way to those it stands for, which PrepareClanOptions has already put in
    // place.
    mainButtons.clanOptions->Hide();
    mainButtons.promote->Object().SetActive(clanOptions & CanPromote);
    mainButtons.demote->Object().SetActive(clanOptions & CanDemote);
    mainButtons.kick->Object().SetActive(clanOptions & CanKick);
}

void MPFriendInfoDialog::PrepareClanOptions(const ClanMemberRow &row) {
    const ClanRights rights(row.memberId);
    clanOptions = (rights.promotes ? CanPromote : 0) | (rights.demotes ? CanDemote : 0) | (rights.kicks ? CanKick : 0);
    // The list ends one rank above the member and starts on that entry, so the smallest promotion
    // is preselected.
    if (rights.promotes) Offer(*promoteRanks, rights.highest, rights.rank - 1, true);
    if (rights.demotes) Offer(*demoteRanks, rights.rank, MPClient::Instance->myClanInfo->rankCount, false);
    // With no rights the keys stay hidden, as Hide(true) left them.
    if (clanOptions == 0) return;

    mainButtons.clanOptions->Object().SetActive(true);
    std::vector<MenuButton *> keys;
    if (rights.promotes) keys.push_back(mainButtons.promote.Get());
    if (rights.demotes) keys.push_back(mainButtons.demote.Get());
    if (rights.kicks) keys.push_back(mainButtons.kick.Get());
    // Centres the row around 0: three keys 100 wide sit at -100, 0 and 100, two at -50 and 50.
    // This takes the keys to be as wide as the promote key. At least one key exists here, so the
    // unsigned size() - 1 does not wrap.
    float x = -mainButtons.promote->rect->Size().x * static_cast<float>(keys.size() - 1) / 2;
    for (MenuButton *key : keys) {
        key->rect->SetAnchoredPosition({x, key->rect->AnchoredPosition().y});
        x += key->rect->Size().x;
    }
}

int MPFriendInfoDialog::GetSelectedPromoteRank(const ClanMemberRow &row) const {
    // Worked out again rather than remembered, as ranks or permissions may have changed since the
    // list was filled.
    const ClanRights rights(row.memberId);
    const int rank = rights.highest + promoteRanks->Value();
    return rights.promotes && rank <= rights.rank ? rank : 0;
}

int MPFriendInfoDialog::GetSelectedDemoteRank(const ClanMemberRow &row) const {
    const ClanRights rights(row.memberId);
    const int chosen = demoteRanks->Value();
    // An index beyond the offered options counts as no choice and gives 0.
    return rights.demotes && chosen < static_cast<int>(demoteRanks->options.size()) ? rights.rank + chosen : 0;
}

std::string MPFriendInfoDialog::GetKickReason() const { return kickReason->Text(); }

}
