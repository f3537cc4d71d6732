/*
 * Lets an administrator promote, demote, kick, ban and unban, and keeps the list of bans that the
 * server sends. Each page goes from a list to a confirmation: a touched row stores the choice and
 * changes the panel, and the confirm key checks the cooldown, sends the order and calls OrderSent.
 * The Follow methods, run by the regular refresh, rebuild the list or leave a confirmation whose
 * subject has gone or changed. The handlers at namespace scope apply the server's news to the
 * players' data and to bannedList.
 */
#include "admin/admin_panel.h"

#include "admin/movie_camera.h"
#include "engine/input.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "player/player_controller.h"
#include "ui/multiplayer_ui.h"
#include "ui/players_dialogs.h"
#include "ui/players_list_row_info.h"

/// Administrators, kicks and bans.
namespace game {

namespace {

constexpr float RowHigh = 24, AddKeyHigh = 48;
constexpr float Cooldown = 2; // seconds

MPPlayersList &Players() { return *MPClient::Instance->playersList; }
bool IsAdmin(int player) { return Players().GetPlayerInfo(player)->isAdmin == 1; }
std::string ShownName(int player) { return Players().GetDisplayName(player, true, false); }

}

// Lists

void AdminPanel::ListPlayers(
    Rows<PlayersListRowInfo> &rows, UiRect &list, const std::function<bool(int player)> &listed) {
    rows.Begin(playerRow, list);
    // Player numbers start at 1, so Count() itself is still a valid number here.
    for (int player = 1; player <= Players().Count(); ++player) {
        if (!Players().IsPlayerConnected(player) || !listed(player)) continue;
        PlayersListRowInfo &row = rows.Next();
        // Must be compared before selectId is overwritten below. Rows are handed out in order, so
        // when somebody leaves, the rows after him show other players.
        if (row.selectId != player) Input::ReleaseBelow(row.Object()); // a finger on it means somebody else
        row.selectAction = PlayersListRowInfo::RowSelectAction::AdminPanel;
        row.selectId = player;
        row.UpdatePlayerInfo(player);
    }
    rows.End();
}

void AdminPanel::RefreshAdminList() {
    AdminListPage &page = adminListPage;
    // While a confirmation is shown there is no list to rebuild.
    if (page.currentPanel != AdminListPage::Admins && page.currentPanel != AdminListPage::Others) return;
    const bool admins = page.currentPanel == AdminListPage::Admins;
    ListPlayers(page.rows, *page.contentRect, [admins](int player) { return IsAdmin(player) == admins; });
    page.addAdminButton->Object().SetActive(admins);
    const float listed = RowHigh * static_cast<float>(page.rows.Count());
    if (admins) {
        // With 3 administrators the rows take 72, the button's middle lies at -72 - 24 = -96 and
        // the list becomes 120 high.
        page.addAdminButton->SetAnchoredPosition({0, -listed - AddKeyHigh / 2});
        page.contentRect->SetHeight(listed + AddKeyHigh);
    } else if (page.rows.Count() == 0) {
        ShowInfo("<color=red>No other players online!</color>", false);
    }
}

void AdminPanel::RefreshKickBanList() {
    if (kickBanPage.currentPanel != KickBanPage::Players) return;
    // Administrators are left out, so one must be demoted before he can be kicked or banned from
    // here.
    ListPlayers(kickBanPage.rows, *kickBanPage.contentRect, [](int player) { return !IsAdmin(player); });
    if (kickBanPage.rows.Count() == 0) ShowInfo("<color=red>No other players online!</color>", false);
}

void AdminPanel::RefreshBannedList() {
    BannedListPage &page = bannedListPage;
    if (page.currentPanel != BannedListPage::Banned) return;
    page.rows.Begin(playerRow, *page.contentRect);
    for (const BannedPlayerInfo &banned : bannedList) {
        PlayersListRowInfo &row = page.rows.Next();
        row.selectAction = PlayersListRowInfo::RowSelectAction::AdminPanel;
        // BannedRowSelected takes the 1 off again; the two must change together.
        row.selectId = banned.banId + 1; // there is a ban 0
        row.UpdatePlayerInfo(Label::Plain(banned.bannedName), "");
    }
    page.rows.End();
    if (bannedList.empty()) ShowInfo("<color=red>No banned players!</color>", false);
}

// Administrators

void AdminListPage::SetPanel(int panel) {
    currentPanel = panel;
    // The other panels keep the choice, so AdminRowSelected may store it before it changes to a
    // confirmation.
    if (panel == Admins) playerSelected = {};
    adminListPanel->SetActive(panel == Admins || panel == Others);
    demoteConfirmPanel->SetActive(panel == Demote);
    promoteConfirmPanel->SetActive(panel == Promote);
}

void AdminPanel::AddAdminSelected() {
    ShowInfo("Select Player to promote to Admin!", false);
    adminListPage.SetPanel(AdminListPage::Others);
    RefreshAdminList();
}

void AdminPanel::AdminRowSelected(int player) {
    AdminListPage &page = adminListPage;
    page.playerSelected = KnownPlayer(player);
    // The same rows serve both lists, so the panel they were touched on decides between promoting
    // and demoting.
    if (page.currentPanel == AdminListPage::Others) {
        page.SetPanel(AdminListPage::Promote);
        page.promoteConfirmInfo->SetText(ShownName(player) + "\nPromote to admin?");
        ShowInfo("Please confirm promote action!", false);
    } else if (page.currentPanel == AdminListPage::Admins) {
        page.SetPanel(AdminListPage::Demote);
        page.demoteConfirmInfo->SetText(ShownName(player) + "\nDemote from admin?");
        ShowInfo("Please confirm demote action!", false);
    }
}

void AdminPanel::AdminConfirmCancelPress() {
    ShowInfo("Select Admin to demote to Player!", false);
    adminListPage.SetPanel(AdminListPage::Admins);
    RefreshAdminList();
}

void AdminPanel::AdminDemoteConfirmPress() {
    // An order that comes too early is dropped without a word and the confirmation stays.
    // ChosenIsGone is asked second because it leaves the confirmation when the player isn't there.
    if (TooEarly() || ChosenIsGone(adminListPage.playerSelected)) return;
    MPClient::Instance->SendAdminDemoteCommand(adminListPage.playerSelected.number);
    OrderSent(Cooldown);
}

void AdminPanel::AdminPromoteConfirmPress() {
    if (TooEarly() || ChosenIsGone(adminListPage.playerSelected)) return;
    MPClient::Instance->SendAdminPromoteCommand(adminListPage.playerSelected.number);
    OrderSent(Cooldown);
}

/// Then the page begins anew and says so.
bool AdminPanel::ChosenIsGone(const KnownPlayer &chosen) {
    // The chosen player usually is the page's own playerSelected, which OpenPage clears through
    // SetPanel, so it must not be read after that call. The message comes last because PreparePage
    // writes its own hint.
    if (chosen.IsThere()) return false;
    OpenPage(currentPage);
    ShowInfo("<color=red>Player disconnected!</color>", true);
    return true;
}

void AdminPanel::FollowChosenAdmin() {
    const AdminListPage &page = adminListPage;
    if (page.currentPanel == AdminListPage::Admins || page.currentPanel == AdminListPage::Others)
        return RefreshAdminList();
    // Kept in a variable because OpenPage sets currentPanel back to Admins before the message is
    // chosen.
    const bool demotes = page.currentPanel == AdminListPage::Demote;
    if (!page.playerSelected.IsThere()) {
        OpenPage(admin_page::Admins);
        ShowInfo(demotes ? "<color=red>Admin disconnected!</color>" : "<color=red>Player disconnected!</color>", false);
    } else if (IsAdmin(page.playerSelected.number) != demotes) {
        OpenPage(admin_page::Admins);
    }
}

const ObeysOfPlayer adminMade(server_command::AdminMade, [](int player, int) {
    // The lists ask IsAdmin, which reads this field, so the player changes lists at the next
    // refresh.
    Players().GetPlayerInfo(player)->isAdmin = 1;
    if (player == Client().myPlayerId) Say("Promoted to Admin!", ChatColor::RobberGreen);
});

const ObeysOfPlayer adminUnmade(server_command::AdminUnmade, [](int player, int) {
    Players().GetPlayerInfo(player)->isAdmin = 0;
    // For other players the changed field is enough; the rest takes the panel and the camera from
    // the one who was demoted.
    if (player != Client().myPlayerId) return;
    Say("Demoted from Admin!", ChatColor::Red);
    if (AdminPanel::Instance && AdminPanel::Instance->IsOpen()) Tell(&PlayersDialogs::HideAdminPanel, false);
    if (MovieCamera::Filming()) // he can't reach the key that ends it any more
        PlayerController::Instance->ToggleMovieCamera(false);
});

// Kicks and bans

void KickBanPage::SetPanel(int panel) {
    currentPanel = panel;
    if (panel == Players) playerSelected = {};
    playersPanel->SetActive(panel == Players);
    confirmPanel->SetActive(panel == Confirmation);
}

void AdminPanel::KickBanRowSelected(int player) {
    kickBanPage.playerSelected = KnownPlayer(player);
    // A reason typed for the player chosen before must not go out with this one.
    kickBanPage.reasonInput->Set("");
    kickBanPage.confirmInfo->SetText(ShownName(player));
    kickBanPage.SetPanel(KickBanPage::Confirmation);
    if (Input::KeysInUse()) kickBanPage.reasonInput->Focus();
    ShowInfo("Please confirm kick/ban action!", false);
}

// Preparing the page again returns to the list and drops the choice, so nothing else needs
// undoing.
void AdminPanel::KickBanCancel() { OpenPage(admin_page::KickBan); }

void AdminPanel::KickConfirm() {
    if (TooEarly() || ChosenIsGone(kickBanPage.playerSelected)) return;
    MPClient::Instance->SendAdminKickCommand(kickBanPage.playerSelected.number, kickBanPage.reasonInput->Text());
    OrderSent(Cooldown);
}

void AdminPanel::BanConfirm() {
    if (TooEarly() || ChosenIsGone(kickBanPage.playerSelected)) return;
    MPClient::Instance->SendAdminBanCommand(kickBanPage.playerSelected.number, kickBanPage.reasonInput->Text());
    OrderSent(Cooldown);
}

void AdminPanel::FollowChosenPlayer() {
    if (kickBanPage.currentPanel == KickBanPage::Players) return RefreshKickBanList();
    // When ChosenIsGone says yes, it has already opened the page anew and the choice is cleared,
    // so IsAdmin must not be asked. A player who has become an administrator no longer belongs on
    // this page.
    if (!ChosenIsGone(kickBanPage.playerSelected) && IsAdmin(kickBanPage.playerSelected.number))
        OpenPage(admin_page::KickBan);
}

// Who is banned

void BannedListPage::SetPanel(int panel) {
    // The chosen ban isn't cleared as on the other pages: 0 is a real ban's number and can't mean
    // none. It is set before the confirmation is shown.
    currentPanel = panel;
    bannedListPanel->SetActive(panel == Banned);
    confirmPanel->SetActive(panel == Confirmation);
}

void AdminPanel::BannedRowSelected(int selectId) {
    // The pointer leads into bannedList and holds only until that list changes, so the number is
    // copied for the later order.
    const BannedPlayerInfo *banned = BannedPlayer(selectId - 1);
    if (!banned) return RefreshBannedList(); // lifted by another meanwhile
    bannedListPage.playerSelected = banned->banId;
    bannedListPage.confirmInfo->SetText(Label::Plain(banned->bannedName) + "\nUnban this player?");
    bannedListPage.SetPanel(BannedListPage::Confirmation);
    ShowInfo("Please confirm unban action!", false);
}

void AdminPanel::UnbanCancel() { OpenPage(admin_page::Banned); }

void AdminPanel::UnbanConfirm() {
    // Sends the stored number without looking it up. FollowChosenBan leaves the confirmation at
    // the next refresh when the ban has been lifted meanwhile.
    if (TooEarly()) return;
    MPClient::Instance->SendAdminUnbanPlayer(bannedListPage.playerSelected);
    OrderSent(Cooldown);
}

void AdminPanel::FollowChosenBan() {
    if (bannedListPage.currentPanel == BannedListPage::Banned)
        RefreshBannedList();
    else if (!BannedPlayer(bannedListPage.playerSelected))
        OpenPage(admin_page::Banned);
}

void AdminPanel::AddBannedPlayer(int banId, const std::string &name) { bannedList.push_back({banId, name}); }

void AdminPanel::RemoveBannedPlayer(int banId) {
    // The distance from the start of the vector's data is the index: the third entry gives 2. A
    // number that isn't listed changes nothing.
    if (const BannedPlayerInfo *banned = BannedPlayer(banId))
        bannedList.erase(bannedList.begin() + (banned - bannedList.data()));
}

void AdminPanel::ClearBannedPlayers() { bannedList.clear(); }

const BannedPlayerInfo *AdminPanel::BannedPlayer(int banId) const {
    const auto found = std::find_if(
        bannedList.begin(), bannedList.end(), [banId](const BannedPlayerInfo &one) { return one.banId == banId; });
    return found == bannedList.end() ? nullptr : &*found;
}

const Hears<BannedPlayersMessage> banned([](const BannedPlayersMessage &message) {
    // Replace empties the list first and then adds the entries like any other kind but Remove, so
    // a Replace without entries leaves no bans.
    if (message.kind == BannedPlayersMessage::Replace) Tell(&AdminPanel::ClearBannedPlayers);
    for (const BannedPlayersMessage::Entry &entry : message.players) {
        if (message.kind == BannedPlayersMessage::Remove)
            Tell(&AdminPanel::RemoveBannedPlayer, entry.number);
        else
            Tell(&AdminPanel::AddBannedPlayer, entry.number, entry.name);
    }
});

}
