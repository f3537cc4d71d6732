/*
 * Switches the pages of the multiplayer menu, keeps them behind a login and lays out the keys on
 * the right. ShowPage hides the page in currentPage, records the new one and shows it; without a
 * login AwaitLogin takes over, retries and then opens the games. Key widths come from texts
 * measured in hidden twins, so a changed name shows a loading state first and gets its width at a
 * later layout. OnFrame repeats the layout on a countdown that UpdateFriendsBadge winds up again.
 */
#include "menu/mp_main_menu.h"

#include "core/game_colors.h"
#include "core/player_data.h"
#include "engine/device.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/blocked_page.h"
#include "menu/clan_members.h"
#include "menu/friends_page.h"
#include "menu/games_page.h"
#include "menu/leaderboards.h"
#include "menu/main_menu_clan_page.h"
#include "menu/menu_button.h"
#include "menu/mp_settings_page.h"
#include "menu/stats_page.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/ping_servers.h"
#include "ui/key_lock.h"

namespace game {

namespace {

constexpr float KeyHeight = 40, KeysY = -30.8f, FromEdge = 10.5f;
constexpr const char *News = " <sprite=8>";

bool LoggedIn() { return PlayerData::Instance->multiplayerLoggedIn; }
void Activate(const Ref<Label> &label, bool on) { label->Object().SetActive(on); }

/// Puts a text into the hidden twin; its width is known at the next layout.
bool Renews(Label &demo, const std::string &text) {
    // An unchanged text has been through a layout since it was set, so its width can be used at
    // once.
    if (demo.Text() == text) return false;
    demo.SetText(text);
    demo.Object().SetActive(true);
    return true;
}

float WidthOf(const MenuButton &key) { return key.rect->Size().x; }
void Place(MenuButton &key, float x) { key.rect->SetAnchoredPosition({x, KeysY}); }
void Resize(MenuButton &key, float width) {
    key.rect->SetWidth(width);
    key.rect->SetHeight(KeyHeight);
}

}

std::vector<Ref<MenuButton>> MPMainMenu::MainButtons::All() const {
    return {gamesList, friends, leaderboards, settings, clan.button, myStats.button, quickJoin};
}

void MPMainMenu::OnCreated() {
    // The first menu stays the Instance, but the client is pointed at the newest one. It also gets
    // an empty ClanInfo, as the layout code reads myClanInfo without a null check.
    if (!Instance) Instance = this;
    if (MPClient *client = MPClient::Instance.Get()) {
        client->mpMainMenu = this;
        client->myClanInfo = std::make_shared<ClanInfo>();
    }
}

void MPMainMenu::OnEnabled() {
    if (!mainPanel) return; // only a part of a menu, in a test
    if (LoggedIn()) {
        settingsPage->UpdateSettingsPage();
        ShowPage(OfGames);
    } else {
        ShowLoggedOut("Please Wait!");
    }
    Tell(&PingServers::AddMPMainMenu, *this);
    // A password left from an earlier game must not go along to the next server.
    MPClient::Instance->clientGamePassword.clear();
    LayoutMainButtons();
}

/// No page means anything to somebody without an account.
void MPMainMenu::ShowLoggedOut(const std::string &why) {
    PauseMasterServer(true);
    // Not HideCurrentPage, which does nothing without a login.
    HidePage();
    // Set before ShowMessage, which turns the line on only for the games, friends and blocked
    // pages.
    currentPage = OfGames;
    ShowMessage(why, false);
    // Repeated calls change the message but leave a running login routine alone.
    if (!loginRoutine) Start(loginRoutine, AwaitLogin());
}

/// As long as he stays: a service that was away comes back.
Routine MPMainMenu::AwaitLogin() {
    constexpr float BetweenTries = 30; // seconds
    const KeyLock lock(mainButtons.All());
    while (!LoggedIn()) {
        // Fixed before the try, so that tries start about 30 seconds apart: one failing after 10
        // seconds is followed by a wait of 20.
        const float next = Time::Now() + BetweenTries;
        PlayerData::Instance->LoginToMultiplayer();
        co_await Until([next] { return !PlayerData::Instance->loginRoutine || Time::Now() >= next; });
        if (LoggedIn()) break;
        ShowMessage("Failed to connect to multiplayer!\nPlease make sure you are connected to internet or try again "
                    "later!",
            false);
        // Also ends early if a login comes through in the meantime.
        co_await Until([next] { return LoggedIn() || Time::Now() >= next; });
    }
    HideMessage();
    ShowPage(OfGames);
    settingsPage->UpdateSettingsPage();
    LayoutMainButtons();
}

void MPMainMenu::OnFrame() {
    // Fires once when the count reaches 0. The layout then sets a new count through
    // UpdateFriendsBadge, which keeps the cycle going; a count of 0 would rest.
    if (mainButtonsLayoutCountdown > 0 && --mainButtonsLayoutCountdown == 0) LayoutMainButtons();
}

/// The list's routine has ended with the menu. What pages have asked for goes on, and needs no longer wait for it.
void MPMainMenu::OnDisabled() {
    // Set by hand, because a routine that was cut off cannot do it any more.
    masterServerIdle = true;
    if (leaderboards) leaderboards->leaderboardRoutine.Stop();
}

void MPMainMenu::OnAccountChange() {
    lastFullFriendsList = Never;
    for (TextInput *field : Object().AllBelow<TextInput>())
        field->Set(""); // the next player does not read it
    settingsPage->UpdateSettingsPage();
    stats->UpdateStatsPage();
    MPClient::Instance->myClanInfo = std::make_shared<ClanInfo>();
    clanPage->Clear();
    // -1 stands for not yet known, unlike 0 for an empty list. It locks the friends key until both
    // counts have arrived again.
    friends->friendsCount = blocked->blockedCount = -1;
    UpdateFriendsBadge();
    masterServerRoutine.Stop(); // its answer would be that of the account just left
    masterServerIdle = true;
    RestartMasterServer();
}

void MPMainMenu::OpenUpdatePage() { Device::Store().OpenPage(); }

// Pages

MenuButton *MPMainMenu::KeyOf(int page) const {
    // Friends and blocked players share a key. Other numbers give null, which the callers test
    // for.
    switch (page) {
    case OfGames:
        return mainButtons.gamesList.Get();
    case OfLeaderboards:
        return mainButtons.leaderboards.Get();
    case OfSettings:
        return mainButtons.settings.Get();
    case OfMyStats:
        return mainButtons.myStats.button.Get();
    case OfFriends:
    case OfBlocked:
        return mainButtons.friends.Get();
    case OfClan:
        return mainButtons.clan.button.Get();
    default:
        return nullptr;
    }
}

void MPMainMenu::HideCurrentPage() {
    if (LoggedIn()) HidePage();
}

void MPMainMenu::HidePage() {
    // The clan page can be open while another page is current, so it is closed here regardless.
    // When it is the current one, its Hide runs a second time below.
    if (clanPage->clanPage && clanPage->clanPage->IsActive()) clanPage->Hide();
    if (MenuButton *key = KeyOf(currentPage)) key->SetSelected(false);
    switch (currentPage) {
    case OfGames:
        games->HideGamesList();
        break;
    case OfLeaderboards:
        leaderboards->leaderboardsPage->SetActive(false);
        break;
    case OfSettings:
        settingsPage->Hide();
        break;
    case OfMyStats:
        stats->myStatsPanel->SetActive(false);
        break;
    case OfFriends:
    case OfBlocked:
        friends->friendsListPage->SetActive(false);
        break;
    case OfClan:
        clanPage->Hide();
    }
}

void MPMainMenu::ShowPage(int page) {
    if (!LoggedIn()) return ShowLoggedOut("Please Wait!");
    // Before the friends are known neither list opens. An unknown count of blocked players alone
    // does not prevent it; ShowFriendsPage then asks to wait.
    if ((page == OfFriends || page == OfBlocked) && friends->friendsCount == -1) return;
    if (page == OfClan) {
        MenuButton &key = *mainButtons.clan.button;
        if (!MPClient::Instance->myClanInfo->summaryReceived) return;
        // While the player is leaving his clan the page stays shut; setting the key to its present
        // state merely renews its look.
        if (clanMembers->leaveClanRoutine) return key.SetSelected(key.selected);
        // Already open, so it is not loaded again.
        if (currentPage == OfClan && clanPage->clanPage->IsActive()) return key.SetSelected(true);
    }
    // Goes before the assignment, since hiding works on the old currentPage. The messages below in
    // turn need the new one.
    HideCurrentPage();
    currentPage = page;
    if (!games->AnyListed()) totalPlayersOnline->SetText("- players online");
    HideMessage();
    if (MenuButton *key = KeyOf(page)) key->SetSelected(true);
    switch (page) {
    case OfGames:
        if (games->AnyListed())
            games->ShowGamesList(games->currentGamesTab);
        else
            ShowMessage("Searching games...", false);
        ResumeMasterServer();
        break;
    case OfLeaderboards:
        leaderboards->ShowLeaderboard(leaderboards->leaderboardView);
        break;
    case OfSettings:
        settingsPage->Show();
        break;
    case OfMyStats:
        stats->UpdateStatsPage();
        stats->myStatsPanel->SetActive(true);
        break;
    case OfFriends:
    case OfBlocked:
        ShowFriendsPage(page == OfFriends);
        break;
    case OfClan:
        clanPage->Show(MPClient::Instance->myClanInfo->clanId);
    }
}

// Both lists live on one page and differ in the panel shown, which is why HidePage closes the same
// object for either. A positive count leaves the message line hidden.
void MPMainMenu::ShowFriendsPage(bool ofFriends) {
    const int count = ofFriends ? friends->friendsCount : blocked->blockedCount;
    if (count == -1) ShowMessage("Please Wait!", false);
    if (count == 0)
        ShowMessage(ofFriends ? "You don't have any friends yet!" : "You don't have any blocked players yet!", false);
    friends->friendsListSmallButton->SetSelected(ofFriends);
    friends->blockedListSmallButton->SetSelected(!ofFriends);
    friends->friendsListPanel->SetActive(ofFriends);
    blocked->blockedListPanel->SetActive(!ofFriends);
    friends->friendsListPage->SetActive(true);
}

/// Pages that say things themselves keep the line hidden.
void MPMainMenu::ShowMessage(const std::string &text, bool showUpdate) {
    // The text is stored even when the current page keeps the line hidden. The update key needs a
    // store on the device as well as the caller's wish.
    messageText->SetText(text);
    updateButton->SetActive(showUpdate && Device::Store().Available());
    if (currentPage == OfGames || currentPage == OfFriends || currentPage == OfBlocked) Activate(messageText, true);
}

void MPMainMenu::HideMessage() { Activate(messageText, false); }

// The keys on the right

void MPMainMenu::LayoutMainButtons() {
    // Works from the right edge to the left, each centre being the last one minus half of both
    // widths. With widths of 100, 120 and 90 the centres are -60.5, -170.5 and -275.5. The stats
    // and clan keys are resized before their widths are read; the other way round they would be
    // placed by their old size.
    MenuButton &quick = *mainButtons.quickJoin, &own = *mainButtons.myStats.button, &clan = *mainButtons.clan.button;
    const float quickX = -WidthOf(quick) / 2 - FromEdge;
    Place(quick, quickX);
    LayoutStatsButton();
    const float ownX = quickX - WidthOf(quick) / 2 - WidthOf(own) / 2;
    Place(own, ownX);
    LayoutClanButton();
    Place(clan, ownX - WidthOf(own) / 2 - WidthOf(clan) / 2);
    UpdateFriendsBadge();
}

void MPMainMenu::LayoutStatsButton() {
    constexpr float BesideName = 58, WithoutName = 77;
    StatsButtonInfo &own = mainButtons.myStats;
    // Logged out, the name is not even put into the twin. A new name leaves the key locked at 77
    // for one round; at the next layout a name 80 wide makes it 138.
    const bool pending = !LoggedIn() || Renews(*own.nameDemoText, PlayerData::Instance->multiplayerName);
    own.nameText->SetText(pending ? "" : own.nameDemoText->Text());
    Resize(*own.button, pending ? WithoutName : own.nameDemoText->PreferredWidth() + BesideName);
    if (!pending) Activate(own.nameDemoText, false);
    own.loading->SetActive(pending);
    own.button->SetInteractable(!pending);
}

// Having no clan is shown in two rounds: ShowClanUnavailable turns defaultText on, and the next
// layout takes that as the sign for ShowNoClan. ShowClan turns it off, so a player whose clan is
// gone passes through the loading state too.
void MPMainMenu::LayoutClanButton() {
    const ClanInfo &clan = *MPClient::Instance->myClanInfo;
    if (!LoggedIn() || !clan.summaryReceived)
        ShowClanUnavailable();
    else if (clan.clanId != 0)
        ShowClan(clan);
    else if (mainButtons.clan.defaultText->Object().IsActive())
        ShowNoClan();
    else
        ShowClanUnavailable(); // for one turn
}

void MPMainMenu::ShowClan(const ClanInfo &clan) {
    constexpr float BesideName = 91, BesideNews = 8;
    ClanButtonInfo &key = mainButtons.clan;
    const bool namePending = Renews(*key.nameDemoText, Label::Plain(clan.tag));
    // Renewed before the return below, so that name and news are measured in the same round.
    const bool newsPending = Renews(*key.notsDemoText, News + std::to_string(oldClanUpdatesCount));
    if (namePending) return ShowClanUnavailable();

    // Unmeasured news is just left out for this round, while an unmeasured name holds back the
    // whole key.
    const bool news = !newsPending && oldClanUpdatesCount >= 1;
    const float newsWidth = news ? key.notsDemoText->PreferredWidth() : 0;
    if (news) {
        key.notsText->SetText(key.notsDemoText->Text());
        key.notsRect->SetAnchoredPosition({-54, 0});
    }
    Activate(key.notsText, news);
    // A tag 40 wide with news 30 wide gives 40 + 91 + 30 + 8 = 169, and without news 131.
    Resize(*key.button, key.nameDemoText->PreferredWidth() + BesideName + (news ? newsWidth + BesideNews : 0));
    const std::string online = std::to_string(clan.onlineCount);
    const Color badge = clan.onlineCount != 0 ? SomebodyOnline : NobodyOnline;
    key.nameText->SetText(key.nameDemoText->Text());
    key.nameText->color = GameColors::HexStringToColor(clan.color);
    Activate(key.nameText, true);
    key.badgeText->SetText(online);
    key.badgeImage->color = badge;
    key.badgeImage->Object().SetActive(true);
    Activate(key.defaultText, false);
    key.loading->SetActive(false);
    clanPage->UpdateMainButtons(badge, online, news ? key.notsText->Text() : "", newsWidth);
    Activate(key.nameDemoText, false);
    // The twin of the news stays active as long as its width is still awaited.
    Activate(key.notsDemoText, newsPending);
    key.button->SetInteractable(!clanMembers->leaveClanRoutine); // his page opens when that is settled
}

void MPMainMenu::ShowNoClan() {
    constexpr float Usual = 103, WithNotice = 128;
    ClanButtonInfo &key = mainButtons.clan;
    // A negative count is taken as removal from the clan and shown as a single piece of news on a
    // wider key. defaultText needs no turning on, as LayoutClanButton comes here only when it is
    // active.
    const bool removed = clanUpdatesCount < 0;
    key.defaultText->SetText("Clan");
    key.badgeImage->Object().SetActive(false);
    key.loading->SetActive(false);
    Activate(key.nameText, false);
    if (removed) {
        key.notsRect->SetAnchoredPosition({-24, 0});
        key.notsText->SetText(News + std::string("1"));
    }
    Activate(key.notsText, removed);
    Resize(*key.button, removed ? WithNotice : Usual);
    Activate(key.nameDemoText, false);
    Activate(key.notsDemoText, false);
    key.button->SetInteractable(true);
}

void MPMainMenu::ShowClanUnavailable() {
    constexpr float Width = 83.7f;
    ClanButtonInfo &key = mainButtons.clan;
    key.defaultText->SetText("");
    Resize(*key.button, Width);
    // Empty but active on purpose: LayoutClanButton reads this as the loading round having been
    // shown.
    Activate(key.defaultText, true);
    Activate(key.nameText, false);
    key.badgeImage->Object().SetActive(false);
    Activate(key.notsText, false);
    key.loading->SetActive(true);
    key.button->SetInteractable(false);
    clanPage->UpdateMainButtons(colors::Grey, "", "", 0);
}

void MPMainMenu::UpdateFriendsBadge() {
    constexpr int WhileWaiting = 60, Usual = 30; // frames
    // One missing count is enough to show the loading sign in place of the badge and to lock the
    // key.
    const bool unknown = blocked->blockedCount == -1 || friends->friendsCount == -1 || !LoggedIn();
    mainButtons.friends->SetInteractable(!unknown);
    friendsLoading->SetActive(unknown);
    friendsOnlineBadge->Object().SetActive(!unknown);
    // Any call puts off the next layout by this many frames, whatever was left of the count.
    mainButtonsLayoutCountdown = unknown ? WhileWaiting : Usual;
}

// Texts

std::string MPMainMenu::TimeToString(int seconds) {
    constexpr int Minute = 60, Hour = 3600, Day = 86400;
    const auto text = [](int number, const char *unit) {
        return std::to_string(number) + " " + unit + (number == 1 ? " ago" : "s ago");
    };
    // Division rounded up, so a unit just begun counts: 90 seconds are 2 minutes.
    const auto begun = [seconds](int unit) { return seconds / unit + (seconds % unit > 0 ? 1 : 0); };
    if (seconds <= Minute) return std::to_string(seconds) + " seconds ago";
    if (seconds <= Hour) return text(begun(Minute), "minute");
    // One less than the hours begun: 5400 seconds begin the second hour and give 2 - 1 = 1 hour
    // ago. Minutes and days keep the rounded-up number, so 90000 seconds are 2 days ago; days stop
    // at 999.
    if (seconds <= Day) return text(std::clamp(begun(Hour) - 1, 1, 24), "hour");
    return text(std::clamp(begun(Day), 1, 999), "day");
}

}
