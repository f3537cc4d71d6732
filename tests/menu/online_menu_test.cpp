/*
 * Runs the whole online menu against a local web service whose answers the tests write themselves,
 * and checks texts, counts, dialogs and connections. Open switches the menu on with a first list
 * and Refresh makes it ask again; both set the answer before the request goes out. Some tests go
 * through stories of requests, answers and expected values, which Shown looks up by name; others
 * build their lists with List and Server. Service, client and menu live through a whole test, so
 * each round of a loop has to put back the mood, the dialogs and the connection that the round
 * before has changed.
 */
#include "multiplayer/online.h"
#include "support/web_stories.h"

#include "content/scenes/online_menu.h"
#include "engine/input.h"
#include "engine/time.h"
#include "menu/blocked_page.h"
#include "menu/friends_page.h"
#include "menu/games_page.h"
#include "menu/loading_screen.h"
#include "menu/main_menu.h"
#include "menu/master_server_answer.h"
#include "menu/menu_button.h"
#include "menu/mp_create_game_dialog.h"
#include "menu/mp_friend_info_dialog.h"
#include "menu/mp_main_menu.h"
#include "multiplayer/ping_servers.h"
#include "services/web_scripts.h"

namespace game {

using services::WebScripts;

/// The whole online menu, and a service that answers what the test says.
class OnlineMenuTest : public OnlineTest {
protected:
    OnlineMenuTest() {
        client->db_Address = service.Address();
        // He counts as logged in from the start. The number 1 and this key come back in the forms
        // that the tests compare.
        player->multiplayerLoggedIn = true;
        player->multiplayerId = 1;
        player->multiplayerUid = "key";
        SceneObject &loading = New("loading");
        // Stays switched off until the screen has been added and has its text, and for the tests
        // that means: not shown.
        loading.SetActive(false);
        controller->loading = loading.Add<LoadingScreen>();
        controller->loading->loadingText = dialog->messageText;
        SceneObject &home = New("home");
        home.SetActive(false);
        SceneObject &online = content::MakeOnlineMenu(Scenes::Main(), home.Add<MainMenu>());
        online.Root().SurviveSceneChanges(); // joining leads to the city
        menu = online.Get<MPMainMenu>();
    }
    // The answer has to be there before the menu is switched on, since that sets off the first
    // request. Later lists go through Refresh.
    void Open(const std::string &list) {
        service.Answer("masterserver.php", list);
        menu->Object().SetActive(true);
        Pass(1);
    }
    /// Asks for a whole list at once.
    void Refresh(const std::string &list) {
        service.Answer("masterserver.php", list);
        // Forgets the last full list of friends, so that the whole list is asked for and not a
        // shortened one.
        menu->lastFullFriendsList = MPMainMenu::Never;
        // An answer that begins with "1337,0," brings no regions, so the known ones are made to
        // look fresh. For any other answer their age is pushed far back, and they are asked for
        // again.
        PingServers::Instance->serversLoadTime =
            list.starts_with("1337,0,") ? Time::Now() : -100; // with regions or not
        menu->RestartMasterServer();
        Pass(6.5f);
    }
    /// What a player would read there, or what the rules keep.
    std::string Shown(const std::string &what);

    WebScripts service;
    MPMainMenu *menu = nullptr;
};

// Translates the names used in the stories into the menu's present values. An entry is computed
// when it is asked for, so a row that doesn't exist does no harm until a story names it; at() then
// throws.
std::string OnlineMenuTest::Shown(const std::string &what) {
    const GamesPage &games = *menu->games;
    const FriendsPage &friends = *menu->friends;
    const BlockedPage &blocked = *menu->blocked;
    const ClanInfo &clan = *client->myClanInfo;
    const std::map<std::string, std::function<std::string()>> names{
        {"totalPlayersOnline", [&] { return menu->totalPlayersOnline->Text(); }},
        {"messageText", [&] { return menu->messageText->Text(); }},
        {"publicGamesCount", [&] { return ToText(games.publicGamesCount); }},
        {"privateGamesCount", [&] { return ToText(games.privateGamesCount); }},
        {"clansOnlyGamesCount", [&] { return ToText(games.clansOnlyGamesCount); }},
        {"serverRows[0].serverName", [&] { return games.serverRows.at(0)->serverName->Text(); }},
        {"serverRows[2].serverPort", [&] { return ToText(games.serverRows.at(2)->serverPort); }},
        {"friendsCount", [&] { return ToText(friends.friendsCount); }},
        {"friendsOnlineText", [&] { return menu->friendsOnlineText->Text(); }},
        {"friendRows[0].friendName", [&] { return friends.friendRows.at(0)->friendName->Text(); }},
        {"friendRows[0].friendStatus", [&] { return friends.friendRows.at(0)->friendStatus->Text(); }},
        {"friendRows[1].friendStatus", [&] { return friends.friendRows.at(1)->friendStatus->Text(); }},
        {"friendInfoDialog.messageText", [&] { return friends.friendInfoDialog->messageText->Text(); }},
        {"blockedCount", [&] { return ToText(blocked.blockedCount); }},
        {"blockedRows[0].blockType", [&] { return ToText(blocked.blockedRows.at(0)->blockType); }},
        {"selectedBlockedRow.confirmPanelUI.confirmMessage",
            [&] { return blocked.selectedBlockedRow->confirmPanelUI.confirmMessage->Text(); }},
        {"myClanInfo.clanId", [&] { return ToText(clan.clanId); }},
        {"myClanInfo.updates", [&] { return ToText(clan.updates); }},
        {"myClanInfo.memberCount", [&] { return ToText(clan.memberCount); }},
        {"myClanInfo.onlineCount", [&] { return ToText(clan.onlineCount); }},
        {"myClanInfo.summaryReceived", [&] { return ToText(int(clan.summaryReceived)); }},
        {"clanUpdatesCount", [&] { return ToText(menu->clanUpdatesCount); }},
        {"oldClanUpdatesCount", [&] { return ToText(menu->oldClanUpdatesCount); }},
        {"halloweenDecorations", [&] { return ToText(Settings::GetInt("halloweenDecorations")); }},
        {"ChristmasDecorations", [&] { return ToText(Settings::GetInt("ChristmasDecorations")); }},
        {"noticeText", [&] { return games.mpCreateGameDialog->noticeText->Text(); }},
        {"clientGamePassword", [&] { return client->clientGamePassword; }}};
    const auto found = names.find(what);
    // A misspelt name gives a text that fails the comparison and doesn't pass unnoticed.
    return found == names.end() ? "no such name" : found->second();
}

TEST_F(OnlineMenuTest, EveryAnswerOfTheListLeavesTheMenuAsDescribed) {
    bool first = true;
    for (const WebStory &story : WebStoriesOf("masterserver.php")) {
        // Open and Refresh ask for the full list of friends, so stories about the shortened
        // request don't apply.
        if (!story.fields.ends_with("optimizedFriends=0")) continue;
        for (const WebStory::Answer &answer : story.answers) {
            SCOPED_TRACE(fmt::format("line {}: {}", story.line, answer.none ? "no answer" : answer.text));
            // These counts would otherwise carry over from the answer before and hide what the
            // present one does.
            menu->clanUpdatesCount = menu->oldClanUpdatesCount = 0;
            service.Feel(answer.none ? WebScripts::Mood::BreaksOff : WebScripts::Mood::Well);
            // True for the very first answer, over all stories: the menu is switched on once and
            // refreshed from then on.
            if (std::exchange(first, false))
                Open(answer.text);
            else
                Refresh(answer.text);
            for (const auto &[what, value] : answer.then)
                EXPECT_EQ(Shown(what), value) << what;
        }
    }
}

/// Region 1 with ping 40; whoever is named.
std::string List(const std::string &servers, const std::string &friends = "0", const std::string &blocked = "0",
    const std::string &clan = "0,0,0") {
    // Servers, friends and blocked players each begin with their count, so "0" is a complete empty
    // list. A friend takes five fields, the fourth being the server where he plays:
    // "1,2,Bob,10,1,0" is one friend, number 2, on server 1.
    return "1337,1,1,Here,9,127.0.0.1,7701," + servers + "," + friends + "," + blocked + "," + clan + ",0,1798761600,0";
}
// Begins with a comma so that entries can be strung together behind their count: "2" + Server(...)
// + Server(...). Two arguments hold several fields: players is those present and the room, as in
// "1,24"; kind is "1,1,0" for a locked game and "0,0,1" for one for clans.
std::string Server(int id, const std::string &name, const std::string &players, const std::string &kind = "0,0,0",
    int port = services::GameServer::Port) {
    return fmt::format(",{},1,{},{},Freeroam,127.0.0.1,{},{},6,4,500,10000,256,10,0,0", id, name, players, port, kind);
}

TEST_F(OnlineMenuTest, UnfriendingAndBlockingEndAsTheServiceSays) {
    const std::string bob = List("1" + Server(1, "Night drive", "1,24"), "1,2,Bob,10,1,0"),
                      blockedBob = List("1" + Server(1, "Night drive", "1,24"), "0", "1,2,50,Bob,Bob");
    Open(bob);
    FriendsPage &friends = *menu->friends;
    BlockedPage &blocked = *menu->blocked;
    for (const char *script : {"unfriend.php", "blockplayer.php"})
        for (const WebStory &story : WebStoriesOf(script)) {
            // The stories don't say which key to press, so their fields decide: blocktype 0
            // unblocks, 40 blocks, and whatever is neither is an unfriending.
            const bool unblocks = story.fields.ends_with("blocktype=0"),
                       blocks = story.fields.ends_with("blocktype=40");
            for (const WebStory::Answer &answer : story.answers) {
                // A story without expected values has nothing to compare.
                if (answer.then.empty()) continue;
                SCOPED_TRACE(fmt::format("{}?{}: {}", script, story.fields, answer.none ? "no answer" : answer.text));
                // The round before may have left the service breaking off, and the list has to
                // arrive before this one can begin.
                service.Feel(WebScripts::Mood::Well);
                // Each round starts from a list in which Bob is what the deed needs: blocked for
                // unblocking, a friend for the rest.
                Refresh(unblocks ? blockedBob : bob);
                menu->ShowPage(unblocks ? MPMainMenu::OfBlocked : MPMainMenu::OfFriends);
                Pass(0.5f);
                service.Answer(script, answer.text);
                // Breaks off after the list has come, so that it's the deed's own request that
                // fails.
                if (answer.none) service.Feel(WebScripts::Mood::BreaksOff);
                if (unblocks) {
                    blocked.blockedRows[0]->unblockButton->Need<Button>().Press();
                    // The next press goes through the row's confirmation, so without a selected
                    // row the test can't go on.
                    ASSERT_TRUE(blocked.selectedBlockedRow) << "nobody hears \"Unblock\"";
                    blocked.blockedRows[0]->confirmPanelUI.confirmButton->Need<Button>().Press();
                } else {
                    friends.friendRows[0]->ShowInfo();
                    blocks ? blocked.ConfirmBlockPlayer() : friends.ConfirmUnfriend();
                    // Checked before any time passes: the dialog has to say at once that it is
                    // busy.
                    EXPECT_EQ(Shown("friendInfoDialog.messageText"), "Please wait!");
                }
                Pass(1);
                for (const auto &[what, value] : answer.then)
                    EXPECT_EQ(Shown(what), value) << what;
                EXPECT_TRUE(menu->masterServerRoutine) << "the refresh goes on";
                // Success may have closed the dialog already, failure leaves it open with its
                // message. Either way it has to be gone before the next round.
                if (friends.selectedFriend) friends.HideFriendInfo();
                if (blocked.selectedBlockedRow) blocked.selectedBlockedRow->HideConfirmPanel();
                EXPECT_EQ(blocked.selectedBlockedRow, nullptr) << "a failure can be left";
            }
        }
    service.Feel(WebScripts::Mood::Well);
    Refresh(bob);
    service.Answer("blockplayer.php", "1337");
    friends.friendRows[0]->ShowInfo();
    // Opens the question whether to unfriend and leaves it unanswered, to see that the next
    // opening of the dialog starts without it.
    friends.friendInfoDialog->mainButtons.unfriend->buttonButton->Press();
    ASSERT_TRUE(friends.friendInfoDialog->panels.unfriendConfirm->IsActive());
    friends.HideFriendInfo();
    friends.friendRows[0]->ShowInfo();
    EXPECT_FALSE(friends.friendInfoDialog->panels.unfriendConfirm->IsActive()) << "the last one's question is open";
    blocked.ConfirmBlockPlayer();
    Pass(1);
    EXPECT_EQ(blocked.blockedCount, 1);
    // A row that was used for an earlier unblocking may be taken again here, and its confirmation
    // must not come along.
    EXPECT_FALSE(blocked.blockedRows[0]->confirmPanelUI.used) << "the row was unblocked before";
    // The first form that each script has received: the fixture's number and key, then 2 for Bob.
    EXPECT_EQ(service.Received("unfriend.php")[0], (WebScripts::Form{{"pid", "1"}, {"aid", "key"}, {"fid", "2"}}));
    EXPECT_EQ(service.Received("blockplayer.php")[0],
        (WebScripts::Form{{"player1", "1"}, {"aid", "key"}, {"player2", "2"}, {"blocktype", "40"}}));
}

TEST_F(OnlineMenuTest, APrivateGameIsFoundedAndJoined) {
    // Written out because List puts a region in front. The new game Den is server 2, empty and
    // locked.
    const std::string without = List("1" + Server(1, "Night drive", "1,24")),
                      with = "1337,0,2" + Server(1, "Night drive", "1,24") + Server(2, "Den", "0,8", "1,1,0") +
                             ",0,0,0,0,0,0,1798761600,0"; // regions are known by then
    Open(without);
    MPCreateGameDialog &form = *menu->games->mpCreateGameDialog;
    for (const WebStory &story : WebStoriesOf("/openserver/private.php"))
        for (const WebStory::Answer &answer : story.answers) {
            SCOPED_TRACE(answer.none ? "no answer" : answer.text);
            service.Feel(WebScripts::Mood::Well);
            // Closes whatever the round before has left open, so that Show starts from the same
            // state each time.
            menu->games->HideCreateGameDialog();
            form.Show(*menu);
            form.nameInput->Set("Cleos den");
            form.PasswordButtonPressed(true);
            form.passwordInput->Set("abc123");
            service.Answer("/openserver/private.php", answer.text);
            if (answer.none) service.Feel(WebScripts::Mood::BreaksOff);
            form.createButton->buttonButton->Press();
            EXPECT_TRUE(controller->loading->IsShown());
            Pass(1.5f);
            for (const auto &[what, value] : answer.then)
                EXPECT_EQ(Shown(what), value) << what;
            // A routine that has ended by now means the founding failed, and he must get the
            // loading screen off and the back key usable. One still running is waiting for the new
            // game to appear in the list.
            if (!form.createRoutine) {
                EXPECT_FALSE(controller->loading->IsShown());
                EXPECT_TRUE(form.backButton->Interactable());
                continue;
            }
            service.Answer("masterserver.php", with); // asked for after ten seconds at the latest
            // The server has to run with the same password before the list leads the client to it.
            Serve().info.gamePassword = "abc123";
            // Enough for up to ten seconds until the next list and for connecting after it.
            Pass(18);
            EXPECT_TRUE(client->IsConnected());
            EXPECT_EQ(client->clientGamePassword, "") << "it was for this game only";
            client->Shutdown();
            // Takes Den out of the list again, or the next story would find its game before it was
            // founded.
            service.Answer("masterserver.php", without);
        }
    EXPECT_EQ(service.Received("/openserver/private.php")[0],
        (WebScripts::Form{{"playerId", "1"}, {"accountId", "key"}, {"hostId", "1"}, {"gameName", "Cleos den"},
            {"gamePassword", "abc123"}}));
}

TEST_F(OnlineMenuTest, QuickJoinTriesOneServerAfterTheOther) {
    // The friends' one is dead, the fullest is locked, then full, then for clans; the last one lives.
    Open(List("5" + Server(1, "Dead", "9,24", "0,0,0", 7799) + Server(2, "Locked", "20,24", "1,1,0") +
                  Server(3, "Full", "24,24") + Server(4, "Owls only", "12,24", "0,0,1") +
                  Server(5, "Night drive", "1,24"),
        "1,2,Bob,10,1,0"));
    Serve();
    PassFrame();
    menu->mainButtons.quickJoin->buttonButton->Press();
    // Long enough for the attempt at the dead server to run out before the next one is tried.
    Pass(60);
    EXPECT_TRUE(client->IsConnected());
    EXPECT_EQ(client->serverPort, services::GameServer::Port);
    EXPECT_EQ(Told(), "") << "no dialog in between";

    client->Shutdown();
    // Now none of the listed servers answers. The search has to end by itself, with one message,
    // no loading screen and a key that can be pressed again.
    server->Object().Destroy();
    Pass(1);
    menu->mainButtons.quickJoin->buttonButton->Press();
    Pass(120);
    EXPECT_EQ(Told(), "<color=red>Connection failed!</color>");
    EXPECT_FALSE(controller->loading->IsShown());
    EXPECT_FALSE(client->quickConnecting);
    EXPECT_TRUE(menu->mainButtons.quickJoin->Interactable());
}

TEST_F(OnlineMenuTest, APasswordIsForOneAttemptAtOneServer) {
    Open(List("2" + Server(1, "Den", "1,24", "1,1,0") + Server(2, "Cave", "1,24", "1,1,0")));
    Serve().info.gamePassword = "abc123";
    PassFrame();
    GamesPage &games = *menu->games;
    // Types a password and confirms it as the panel would, then leaves a second for the server's
    // reply.
    const auto enter = [&](const char *password) {
        games.gamePasswordPanel.passwordInput->Set(password);
        games.ConnectToGamePassword();
        Pass(1);
    };
    games.serverRows[0]->ConnectToServer();
    EXPECT_TRUE(games.gamePasswordPanel.panel->IsActive());
    // Two letters are turned down by the panel itself, which stays open; the next one is long
    // enough and is turned down by the server.
    enter("ab");
    EXPECT_TRUE(games.gamePasswordPanel.panel->IsActive()) << "too short to be one";
    enter("wrong");
    EXPECT_EQ(Told(), "<color=red>Wrong password!</color>");
    // Puts the message away so that it doesn't stand over the second attempt.
    dialog->layer->SetActive(false);
    games.serverRows[0]->ConnectToServer();
    enter("abc123");
    EXPECT_TRUE(client->IsConnected());
    client->Shutdown();
    // This row is server 2, which has a password of its own: the one just accepted may neither be
    // sent there nor be left in the field.
    games.serverRows[1]->ConnectToServer();
    EXPECT_EQ(games.passwordServerId, 2) << "it asks anew";
    EXPECT_EQ(games.gamePasswordPanel.passwordInput->Text(), "") << "the last game's can be read there";
}

/// The list is filled anew under a resting finger.
TEST_F(OnlineMenuTest, AFingerJoinsTheGameThatItTouched) {
    // Nobody has to answer on these ports. They differ so that the client's serverPort tells which
    // game the finger has chosen.
    const std::string a = Server(1, "A", "1,24", "0,0,0", 7001), b = Server(2, "B", "1,24", "0,0,0", 7002),
                      c = Server(3, "C", "1,24", "0,0,0", 7003);
    for (const auto &[next, port, seen] : {std::tuple{List("2" + a + b), 7001, "it stays"},
             {List("2" + b + a), 7001, "it moves down"}, {List("2" + c + b), 0, "it is gone"}}) {
        SCOPED_TRACE(seen);
        // Choosing a game may have switched the menu off in the round before, and Refresh needs it
        // on.
        if (!menu->Object().IsActive()) Open(List("2" + a + b));
        Refresh(List("2" + a + b));
        menu->games->ShowGamesList(GamesPage::Public);
        PassFrame();
        client->Shutdown();
        // Zero stands for "nothing joined", so a port from the round before can't pass for this
        // one's.
        client->serverPort = 0;
        const SceneObject &row = menu->games->serverRows[0]->Object();
        // Taken while A is in the first row and not again after the refresh. In the second case B
        // lies under the finger when it is lifted, but A at 7001 has to be joined; in the third A
        // is gone, and the port has to stay 0.
        const Vec2 place = row.Get<UiRect>()->ToScreen({0, 0});
        Input::FingerDown(1, place);
        Refresh(next);
        Input::FingerUp(1);
        PassFrame();
        EXPECT_EQ(client->serverPort, port);
    }
}

TEST_F(OnlineMenuTest, RecommendedGamesAreThoseOfFriendsAndOfTheNearestRegions) {
    std::string servers = "15";
    // Each game has as many players as its number, except that the last is full and number 3 is
    // locked. Ten are recommended, and at least twelve have more players than game 2, so it gets
    // in through Bob alone.
    for (int id = 1; id <= 15; ++id)
        servers += Server(id, "Game " + ToText(id), ToText(id == 15 ? 24 : id) + ",24", id == 3 ? "1,1,0" : "0,0,0");
    Settings::SetInt("ping_1", 40);
    Open(List(servers, "2,7,Bob,10,2,0,8,Eve,20,3,0"));
    const GamesPage &games = *menu->games;
    ASSERT_EQ(games.recommendedGamesCount, 10);
    const auto listed = [&](int id) {
        return std::ranges::any_of(
            games.recommendedRows, [&](const auto &row) { return row->used && row->serverId == id; });
    };
    EXPECT_TRUE(listed(2)) << "Bob plays there";
    EXPECT_FALSE(listed(3)) << "Eve's game is locked";
    // The order by players holds for the whole list; a friend's game gets a place in it but isn't
    // moved to the top.
    for (int i = 1; i < 10; ++i)
        EXPECT_GE(games.recommendedRows[i - 1]->serverPlayersOnline, games.recommendedRows[i]->serverPlayersOnline);
}

/// Whatever is open, and whatever happens meanwhile: one thing can be used afterwards, and the list goes on.
TEST_F(OnlineMenuTest, WhateverIsOpenOutlivesWhateverHappens) {
    const std::string servers = "2" + Server(1, "Den", "1,24", "1,1,0") + Server(2, "Night drive", "1,24");
    // Bob plays on server 1, which is locked, so joining him leads to the password. The second
    // list keeps the servers and takes away friends and blocked players, so an open dialog loses
    // the person it is about.
    const std::string whole = List(servers, "2,7,Bob,10,1,0,8,Eve,90,0,0", "1,9,50,Tom,Tim"), nobody = List(servers);
    GamesPage &games = *menu->games;
    FriendsPage &friends = *menu->friends;
    BlockedPage &blocked = *menu->blocked;
    const std::vector<std::pair<const char *, std::function<void()>>> states{
        {"games", [&] { games.ShowGamesList(GamesPage::Private); }},
        {"password", [&] { games.serverRows[0]->ConnectToServer(); }},
        {"founding", [&] { menu->mainPanel->SetActive(false), games.mpCreateGameDialog->Show(*menu); }},
        {"friend", [&] { friends.friendRows[0]->ShowInfo(); }},
        {"unfriend", [&] { friends.friendRows[0]->ShowInfo(), friends.ShowUnfriendConfirmation(); }},
        {"his locked game", [&] { friends.friendRows[0]->ShowInfo(), friends.ConnectToFriendGame(); }},
        {"unblock", [&] { menu->ShowPage(MPMainMenu::OfBlocked), blocked.blockedRows[0]->ShowConfirmPanel(); }}};
    const std::vector<std::pair<const char *, std::function<void()>>> events{{"refresh", [&] { Refresh(whole); }},
        {"all have gone", [&] { Refresh(nobody); }}, {"no servers", [&] { Refresh(List("0")); }},
        {"nonsense", [&] { Refresh("<html>"); }}, {"another account", [&] { menu->OnAccountChange(), Pass(6); }},
        {"a message over all", [&] {
             menu->Object().SetActive(false), Pass(1);
             menu->Object().SetActive(true), Pass(1);
         }}};
    // Seven states are crossed with six events, which makes 42 pairs on one and the same menu.
    Open(whole);
    for (const auto &[state, enter] : states)
        for (const auto &[event, happen] : events) {
            SCOPED_TRACE(fmt::format("{}, {}", state, event));
            // The states reach for the first row of a list, and the event before may have emptied
            // it.
            Refresh(whole);
            enter();
            PassFrame();
            happen();
            // Counts the main panel and the three dialogs that can take its place. Two would lie
            // over each other, and none would leave him with nothing to press.
            const auto open = [&] {
                return int(menu->mainPanel->IsActive()) + friends.friendInfoDialog->Object().IsActive() +
                       games.gamePasswordPanel.panel->IsActive() + games.mpCreateGameDialog->Object().IsActive();
            };
            EXPECT_EQ(open(), 1);
            if (games.gamePasswordPanel.panel->IsActive()) games.HideGamePasswordPanel();
            if (games.mpCreateGameDialog->Object().IsActive()) games.HideCreateGameDialog();
            // Comes after the password panel, which may have been opened from the friend's dialog.
            // Once all are closed, the main panel has to be the one left.
            if (friends.friendInfoDialog->Object().IsActive()) friends.HideFriendInfo();
            EXPECT_TRUE(menu->mainPanel->IsActive() && open() == 1);
            EXPECT_TRUE(menu->masterServerRoutine);
        }
    // An empty list must not lock the way to the friends, which is where he would find somebody.
    Refresh(List("0"));
    EXPECT_TRUE(menu->mainButtons.friends->Interactable()) << "no game runs, and he knows nobody yet";
}

TEST(OnlineMenuTexts, TimesAreRoundedAsPlayersReadThem) {
    // The limits 60, 3600 and 86400 still belong to the smaller unit. Minutes and days are rounded
    // up, so 61 seconds are 2 minutes and 86401 are 2 days. Hours count the full ones that have
    // been exceeded: 7200 seconds give 1, 7201 give 2. Two thousand million seconds would be more
    // than 23000 days and stop at 999.
    for (const auto &[seconds, text] : std::initializer_list<std::pair<int, const char *>>{{60, "60 seconds ago"},
             {61, "2 minutes ago"}, {3600, "60 minutes ago"}, {7200, "1 hour ago"}, {7201, "2 hours ago"},
             {86400, "23 hours ago"}, {86401, "2 days ago"}, {2000000000, "999 days ago"}})
        EXPECT_EQ(MPMainMenu::TimeToString(seconds), text);
}

}
