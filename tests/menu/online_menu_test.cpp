#include "multiplayer/online.h"
#include "support/web_stories.h"

#include "content/scenes/online_menu.h"
#include "engine/time.h"
#include "menu/blocked_page.h"
#include "menu/friends_page.h"
#include "menu/games_page.h"
#include "menu/loading_screen.h"
#include "menu/main_menu.h"
#include "menu/master_server_answer.h"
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
        player->multiplayerLoggedIn = true;
        player->multiplayerId = 1;
        player->multiplayerUid = "key";
        SceneObject &loading = New("loading");
        loading.SetActive(false);
        controller->loading = loading.Add<LoadingScreen>();
        controller->loading->loadingText = dialog->messageText;
        MainMenu &mainMenu = New("main menu").Add<MainMenu>();
        mainMenu.SetEnabled(false);
        content::MakeOnlineMenu(Scenes::Main(), mainMenu);
        menu = Scenes::Main().All<MPMainMenu>().front();
    }
    void Open(const std::string &list) {
        service.Answer("masterserver.php", list);
        menu->Object().SetActive(true);
        Pass(1);
    }
    /// Asks for a whole list at once.
    void Refresh(const std::string &list) {
        service.Answer("masterserver.php", list);
        menu->lastFullFriendsList = MPMainMenu::Never;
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
    return found == names.end() ? "no such name" : found->second();
}

TEST_F(OnlineMenuTest, EveryAnswerOfTheListLeavesTheMenuAsDescribed) {
    bool first = true;
    for (const WebStory &story : WebStoriesOf("masterserver.php")) {
        if (!story.fields.ends_with("optimizedFriends=0")) continue;
        for (const WebStory::Answer &answer : story.answers) {
            SCOPED_TRACE(fmt::format("line {}: {}", story.line, answer.none ? "no answer" : answer.text));
            menu->clanUpdatesCount = menu->oldClanUpdatesCount = 0;
            service.Feel(answer.none ? WebScripts::Mood::BreaksOff : WebScripts::Mood::Well);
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
    return "1337,1,1,Here,9,127.0.0.1,7701," + servers + "," + friends + "," + blocked + "," + clan + ",0,1798761600,0";
}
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
            const bool unblocks = story.fields.ends_with("blocktype=0"),
                       blocks = story.fields.ends_with("blocktype=40");
            for (const WebStory::Answer &answer : story.answers) {
                if (answer.then.empty()) continue;
                SCOPED_TRACE(fmt::format("{}?{}: {}", script, story.fields, answer.none ? "no answer" : answer.text));
                service.Feel(WebScripts::Mood::Well);
                Refresh(unblocks ? blockedBob : bob);
                menu->ShowPage(unblocks ? MPMainMenu::OfBlocked : MPMainMenu::OfFriends);
                Pass(0.5f);
                service.Answer(script, answer.text);
                if (answer.none) service.Feel(WebScripts::Mood::BreaksOff);
                if (unblocks) {
                    blocked.blockedRows[0]->ShowConfirmPanel();
                    blocked.blockedRows[0]->ConfirmButtonPressed();
                } else {
                    friends.friendRows[0]->ShowInfo();
                    blocks ? blocked.ConfirmBlockPlayer() : friends.ConfirmUnfriend();
                    EXPECT_EQ(Shown("friendInfoDialog.messageText"), "Please wait!");
                }
                Pass(1);
                for (const auto &[what, value] : answer.then)
                    EXPECT_EQ(Shown(what), value) << what;
                EXPECT_TRUE(menu->masterServerRoutine) << "the refresh goes on";
                if (friends.selectedFriend) friends.HideFriendInfo();
                if (blocked.selectedBlockedRow) blocked.selectedBlockedRow->HideConfirmPanel();
                EXPECT_EQ(blocked.selectedBlockedRow, nullptr) << "a failure can be left";
            }
        }
    EXPECT_EQ(service.Received("unfriend.php")[0], (WebScripts::Form{{"pid", "1"}, {"aid", "key"}, {"fid", "2"}}));
    EXPECT_EQ(service.Received("blockplayer.php")[0],
        (WebScripts::Form{{"player1", "1"}, {"aid", "key"}, {"player2", "2"}, {"blocktype", "40"}}));
}

}
