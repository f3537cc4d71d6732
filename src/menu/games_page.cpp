/*
 * Shows the game servers in four lists, public, private, clans only and recommended, and works out
 * which are recommended. The first three share serverRows: TakeSome hands each row to one of them
 * in batches until it returns false, then EndTaking puts away surplus rows and sets the heights.
 * ListRecommendedServers scores these rows by friends playing there and by ping, and
 * ShowRecommended copies the chosen into recommendedRows. The counts steer what ShowGamesList
 * shows, and recommendedScore stays on the original rows, where quick join reads it.
 */
#include "menu/games_page.h"

#include "core/name_validator.h"
#include "core/player_data.h"
#include "engine/text.h"
#include "menu/friends_page.h"
#include "menu/master_server_answer.h"
#include "menu/menu_button.h"
#include "menu/menu_rows.h"
#include "menu/mp_main_menu.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/ping_servers.h"

namespace game {

namespace {

constexpr Color ChosenTab{48 / 255.0f, 61 / 255.0f, 91 / 255.0f, 0.5f},
    OtherTab{48 / 255.0f, 48 / 255.0f, 48 / 255.0f, 0.5f};

bool InClan() { return MPClient::Instance->myClanInfo->clanId > 0; }

}

// A row

void ServerRowInfo::UpdateServerRowInfo(int id, int region, const std::string &name, const std::string &online,
    const std::string &most, const std::string &mode, const std::string &address, int port, bool isPrivate, bool locked,
    bool clansOnly) {
    serverId = id;
    serverVpsId = region;
    serverName->SetText(Label::Plain(NameValidator::DecodeNameEscapes(name)));
    serverPlayers->SetText(online + " / " + most);
    // The counts come as text and are shown as such; the numbers are for IsFull, the free seats
    // and the ranking.
    serverPlayersOnline = ToInt(online);
    serverMaxPlayers = ToInt(most);
    serverMode->SetText(Label::Plain(mode));
    serverAddress = address;
    serverPort = port;
    privateServer = isPrivate;
    serverLocked = locked;
    clansOnlyServer = clansOnly;
    ShowKind();
}

void ServerRowInfo::ShowKind() {
    serverLockedImage->SetEnabled(serverLocked);
    serverIcons[0]->SetEnabled(!privateServer && !clansOnlyServer);
    serverIcons[1]->SetEnabled(clansOnlyServer);
    serverIcons[2]->SetEnabled(privateServer);
    UpdateClanAvailability();
}

void ServerRowInfo::UpdateClanAvailability() {
    constexpr float Dimmed = 0.5f;
    const bool allowed = !clansOnlyServer || InClan();
    joinButton->usable = allowed;
    joinButton->opacity = allowed ? 1 : Dimmed;
}

void ServerRowInfo::UpdatePing() {
    constexpr int Slow = 200, VerySlow = 350, Most = 999; // milliseconds
    // Below 1 means not known yet, and the loading sign stands in for the number. A ping of 200 is
    // yellow, 350 is red, and 1200 is shown as 999ms.
    const int ping = PingServers::Instance ? PingServers::Instance->GetServerPing(serverVpsId) : 0;
    const bool known = ping >= 1;
    if (known)
        serverPing->SetText(std::string(ping < Slow       ? "<color=white>"
                                        : ping < VerySlow ? "<color=yellow>"
                                                          : "<color=red>") +
                            std::to_string(std::min(ping, Most)) + "ms</color>");
    serverPing->SetEnabled(known);
    pingLoading->SetActive(!known);
}

// Ping and used are not carried over either, so the caller sets them; ShowKind comes last because
// it reads the flags just copied.
void ServerRowInfo::CopyServerInfo(ServerRowInfo &target) const {
    target.serverId = serverId;
    target.serverVpsId = serverVpsId;
    target.serverName->SetText(serverName->Text());
    target.serverPlayers->SetText(serverPlayers->Text());
    target.serverMode->SetText(serverMode->Text());
    target.serverPlayersOnline = serverPlayersOnline;
    target.serverMaxPlayers = serverMaxPlayers;
    target.serverAddress = serverAddress;
    target.serverPort = serverPort;
    target.privateServer = privateServer;
    target.serverLocked = serverLocked;
    target.clansOnlyServer = clansOnlyServer;
    target.transportSettings = transportSettings;
    target.ShowKind();
}

void ServerRowInfo::Unused() {
    // FindPrivateServer and the ping updates go by used, so a row put away is no longer found, not
    // even under number 0.
    used = clansOnlyServer = false;
    recommendedScore = serverId = serverVpsId = serverPlayersOnline = serverMaxPlayers = 0;
    Object().SetActive(false);
}

// The four lists

MPMainMenu &GamesPage::Menu() const { return Object().Need<MPMainMenu>(); }

void GamesPage::OnCreated() {
    if (!gamesListPage) return; // only a part of a menu, in a test
    EnableQuickJoin(false);
    gamesListPage->SetActive(false);
    for (int tab = 0; tab < TabCount; ++tab)
        PanelOf(tab).listPanel->Object().SetActive(false);
}

void GamesPage::OnFrame() {
    if (gamesListPage && currentGamesTab != Recommended)
        menu_rows::ShowNear(*PanelOf(currentGamesTab).listContainer, serverRows);
}

GamesPage::GamesPanelInfo &GamesPage::PanelOf(int tab) {
    // In the order of Tab, as in CountOf; at throws for a number outside it.
    const std::array panels{&recommendedGamesPanel, &publicGamesPanel, &privateGamesPanel, &clansOnlyPanel};
    return *panels.at(static_cast<std::size_t>(tab));
}

int &GamesPage::CountOf(int tab) {
    const std::array counts{&recommendedGamesCount, &publicGamesCount, &privateGamesCount, &clansOnlyGamesCount};
    return *counts.at(static_cast<std::size_t>(tab));
}

void GamesPage::ShowGamesList(int tab) {
    static constexpr std::array<const char *, TabCount> WhenEmpty{"Searching recommended games list...",
        "No public games available.", "No private games available.", "No clans only games available."};
    // Without a login or a listed game nothing changes, not even the chosen tab.
    if (!PlayerData::Instance->multiplayerLoggedIn || !AnyListed()) return;
    currentGamesTab = tab;
    const bool empty = tab >= 0 && tab < TabCount && CountOf(tab) == 0;
    for (int other = 0; other < TabCount; ++other) { // a list that stays goes on scrolling under its finger
        // An empty list gives way to its message, but the private one stays beside it.
        PanelOf(other).listPanel->Object().SetActive(other == tab && (!empty || tab == Private));
        PanelOf(other).listButton->color = other == tab ? ChosenTab : OtherTab;
    }
    Menu().HideMessage();
    if (empty) Menu().ShowMessage(WhenEmpty[static_cast<std::size_t>(tab)], false);
    gamesListPage->SetActive(true);
}

// Recommended games are not counted, being copies of games in the other three lists.
bool GamesPage::AnyListed() const { return publicGamesCount + privateGamesCount + clansOnlyGamesCount > 0; }

void GamesPage::HideGamesList() {
    gamesListPage->SetActive(false);
    if (currentGamesTab < 0 || currentGamesTab >= TabCount) return;
    PanelOf(currentGamesTab).listPanel->Object().SetActive(false);
    PanelOf(currentGamesTab).listButton->color = OtherTab;
}

void GamesPage::BeginFilling() {
    // EndTaking and ShowRecommended each clear their own flag at the first use, so later answers
    // do not scroll the lists again. The jumps are summed up in TakeSome and must start from zero
    // here.
    firstGamesListFill = firstRecommendedFill = true;
    firstJump = {};
}

bool GamesPage::TakeSome(const MasterServerAnswer &answer, std::size_t &next) {
    const std::size_t rowsBefore = serverRows.size();
    // Until the last batch is in, the counts cover just a part of the answer.
    if (next == 0) publicGamesCount = privateGamesCount = clansOnlyGamesCount = 0;
    const std::size_t end = std::min(answer.servers.size(), next + menu_rows::MostFilled);
    while (next < end && serverRows.size() < rowsBefore + menu_rows::MostNew) {
        const MasterServerAnswer::Server &server = answer.servers[next];
        // Private goes before clans only, so a game that is both is listed as private.
        const int tab = server.isPrivate ? Private : server.clansOnly ? ClansOnly : Public;
        UiRect &list = *PanelOf(tab).listContainer;
        ServerRowInfo &row = menu_rows::At(serverRows, next++, &ServerRowInfo::serverId, server.id, serverRow, list);
        // The row may have served another list in the last answer.
        if (row.Object().Parent() != &list.Object()) row.Object().SetParent(&list.Object(), false);
        row.UpdateServerRowInfo(server.id, server.region, server.name, server.players, server.mostPlayers, server.mode,
            server.address, server.port, server.isPrivate, server.locked, server.clansOnly);
        row.transportSettings = server.transportSettings;
        // Recommend adds to the score, so it has to start from 0 with each answer.
        row.recommendedScore = 0;
        row.UpdatePing();
        row.used = true;
        // The count before raising is the row's place in its own list: the third public game gets
        // place 2, however many private ones came in between.
        menu_rows::Place(row, Menu().rowHeight, static_cast<std::size_t>(CountOf(tab)++));
        if (server.IsFull()) firstJump[static_cast<std::size_t>(tab)] += Menu().rowHeight;
        Tell(&PingServers::IncreaseServersOnline, server.region);
    }
    return next < answer.servers.size();
}

void GamesPage::EndTaking(const MasterServerAnswer &answer) {
    for (std::size_t i = answer.servers.size(); i < serverRows.size(); ++i)
        serverRows[i]->Unused();
    // Five private games make a list seven rows high, but no games make it 0.
    for (const auto &[tab, free] : {std::pair{Public, 0}, {ClansOnly, 1}, {Private, 2}}) { // rows of room below
        const int count = CountOf(tab);
        PanelOf(tab).listContainer->SetHeight(count > 0 ? Menu().rowHeight * static_cast<float>(count + free) : 0);
    }
    // The heights above are set whichever page is open; what follows is for the games page alone,
    // so the first scroll is kept for it.
    if (Menu().currentPage != MPMainMenu::OfGames) return;
    if (answer.servers.empty()) return HideGamesList();
    if (currentGamesTab != Recommended) ShowGamesList(currentGamesTab);
    if (std::exchange(firstGamesListFill, false))
        for (const int tab : {Public, Private, ClansOnly})
            ScrollPast(tab, firstJump[static_cast<std::size_t>(tab)]);
}

/// Full games come first in the lists, and nobody can join them.
void GamesPage::ScrollPast(int tab, float jump) {
    if (jump <= 0) return;
    // The furthest position that still fills the view: with 20 games and 8 visible rows it is 12
    // rows, so 15 full games scroll by 12. With 5 games it is negative and cut to 0, the top.
    const float most = Menu().rowHeight * static_cast<float>(CountOf(tab) - Menu().visibleRows);
    UiRect &list = *PanelOf(tab).listContainer;
    list.SetAnchoredPosition({list.AnchoredPosition().x, std::clamp(jump, 0.0f, std::max(most, 0.0f))});
}

void GamesPage::UpdateClansOnly() {
    for (const Ref<ServerRowInfo> &row : serverRows)
        if (row->used && row->clansOnlyServer) row->UpdateClanAvailability();
}

void GamesPage::UpdateServersPing(int region) {
    // The recommended rows are copies with a ping label of their own.
    for (const auto *rows : {&serverRows, &recommendedRows})
        for (const Ref<ServerRowInfo> &row : *rows)
            if (row->used && row->serverVpsId == region) row->UpdatePing();
}

ServerRowInfo *GamesPage::FindPrivateServer(int serverId) const {
    const auto found = std::ranges::find_if(
        serverRows, [serverId](const Ref<ServerRowInfo> &row) { return row->used && row->serverId == serverId; });
    return found == serverRows.end() ? nullptr : found->Get();
}

// Recommended games: friends' ones first, then those of the nearest regions

namespace {

constexpr int EnoughSeats = 10, EnoughServers = 10;
constexpr int Unreachable = 99999; // milliseconds

int FreeSeats(const ServerRowInfo &server) { return server.serverMaxPlayers - server.serverPlayersOnline; }

/// The highest first; of equal ones the later.
template <class List, class Key> void SortByHighest(List &list, const Key &key) {
    // Swapping also moves the displaced one back, so equal ones do not simply come out reversed:
    // a, b, c with the same key become c, a, b.
    for (std::size_t place = 0; place < list.size(); ++place) {
        std::size_t best = place;
        for (std::size_t i = place + 1; i < list.size(); ++i)
            if (key(list[i]) >= key(list[best])) best = i;
        std::swap(list[place], list[best]);
    }
}

}

void GamesPage::ListRecommendedServers(bool onlyWhenEmpty) {
    if (onlyWhenEmpty && recommendedGamesCount >= 1) return;
    int freeSeats = 0;
    std::vector<Recommendation> list = Recommend(freeSeats);
    if (onlyWhenEmpty && list.empty()) return; // nothing new to tell
    // Trim removes from the back, so it needs the order by score; the order by players is for
    // display and must come after.
    SortByHighest(list, [](const Recommendation &one) { return one.score; });
    Trim(list, freeSeats);
    SortByHighest(list, [](const Recommendation &one) { return one.server->serverPlayersOnline; });
    ShowRecommended(list);
}

/// A server's first score goes to its row in the list of games, by which quick join ranks; further ones count here.
std::vector<GamesPage::Recommendation> GamesPage::Recommend(int &freeSeats) {
    std::vector<Recommendation> list;
    const auto add = [&](ServerRowInfo *server, int score) {
        if (!server) return;
        // Two friends in a near public game: the first adds 2 to the row and lists the game with
        // 0, the second and its region raise the listing to 3. The row stays at 2.
        const auto known = std::ranges::find(list, server, &Recommendation::server);
        if (known != list.end()) {
            known->score += score;
            return;
        }
        server->recommendedScore += score;
        if (server->serverLocked || (server->clansOnlyServer && !InClan())) return;
        list.push_back({server, server->clansOnlyServer ? 1 : 0});
        freeSeats += FreeSeats(*server);
    };

    for (const Ref<FriendRowInfo> &row : Menu().friends->friendRows) {
        if (!row->used || !row->IsOnline()) break; // the last active ones come first
        add(FindPrivateServer(row->friendCurrentServer), 2);
    }

    const PingServers *regions = PingServers::Instance.Get();
    // Without pings, friends' games are all there is to recommend.
    if (!regions) return list;
    std::vector<PingServerInfo> nearest = regions->pingServersInfo;
    std::erase_if(nearest, [](const auto &region) { return region.tmpPing == 0 || region.tmpPing >= Unreachable; });
    std::ranges::stable_sort(nearest, {}, &PingServerInfo::tmpPing);
    for (const PingServerInfo &region : nearest) {
        // Tested between regions, not between games: a region is taken whole, and the list can
        // pass ten, which Trim then shortens. Twelve games with 6 free seats in all still bring in
        // the next region.
        if (freeSeats >= EnoughSeats && static_cast<int>(list.size()) >= EnoughServers) break;
        for (const Ref<ServerRowInfo> &row : serverRows)
            if (row->used && !row->privateServer && row->serverVpsId == region.id) add(row.Get(), 1);
    }
    return list;
}

/// Down to ten, from the least recommended on. Once seats would become few, only full servers still go.
void GamesPage::Trim(std::vector<Recommendation> &list, int freeSeats) {
    bool few = false;
    // Backwards, so that erasing leaves the places ahead untouched; the first entry is never
    // removed. With 12 games and 14 free seats, a last one with 3 goes and leaves 11. If the next
    // has 4, only 7 would remain, so it stays, and from then on only full ones go, even if more
    // than ten are left.
    for (std::size_t i = list.size(); i-- > 1 && list.size() > EnoughServers;) {
        const ServerRowInfo &server = *list[i].server;
        const int remaining = freeSeats - FreeSeats(server);
        few = few || remaining < EnoughSeats;
        if (few && !server.IsFull()) continue;
        if (!few) freeSeats = remaining;
        list.erase(list.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

void GamesPage::ShowRecommended(const std::vector<Recommendation> &list) {
    const float rowHeight = Menu().rowHeight;
    float jump = 0;
    for (std::size_t i = 0; i < list.size(); ++i) {
        const ServerRowInfo &server = *list[i].server;
        ServerRowInfo &row = menu_rows::At(recommendedRows, i, &ServerRowInfo::serverId, server.serverId, serverRow,
            *recommendedGamesPanel.listContainer);
        server.CopyServerInfo(row);
        row.UpdatePing();
        row.used = true;
        menu_rows::Place(row, rowHeight, i);
        // OnFrame leaves this list out, so its rows are switched on here.
        row.Object().SetActive(true);
        if (server.IsFull()) jump += rowHeight;
    }
    for (std::size_t i = list.size(); i < recommendedRows.size(); ++i)
        recommendedRows[i]->Unused();
    recommendedGamesCount = static_cast<int>(list.size());
    recommendedGamesPanel.listContainer->SetHeight(rowHeight * static_cast<float>(recommendedGamesCount));

    if (Menu().currentPage == MPMainMenu::OfGames && currentGamesTab == Recommended) {
        ShowGamesList(Recommended);
        if (std::exchange(firstRecommendedFill, false)) ScrollPast(Recommended, jump);
    }
    // Also switches quick join off again when a later answer leaves nothing to recommend.
    EnableQuickJoin(recommendedGamesCount >= 1);
}

void GamesPage::EnableQuickJoin(bool on) {
    Menu().mainButtons.quickJoin->SetInteractable(on);
    Menu().mainButtons.quickJoinShiny->SetEnabled(on);
}

}
