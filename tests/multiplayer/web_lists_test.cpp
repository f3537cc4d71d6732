/*
 * Checks how property owners, regions and clan pages are loaded: when a load is due, that repeated
 * requests do not load twice, and what remains after a refusal. The fixture points the client at a
 * local WebScripts service, which gives prepared answers and remembers what it received. Loads and
 * pings take time, so the tests let some pass after a request, then count the requests and look at
 * what was read.
 */
#include "multiplayer/online.h"

#include "engine/time.h"
#include "menu/friends_page.h"
#include "menu/games_page.h"
#include "menu/mp_main_menu.h"
#include "multiplayer/mp_property_owners.h"
#include "multiplayer/ping_servers.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/server_commands.h"
#include "services/ping_server.h"
#include "services/web_scripts.h"

namespace game {

using services::WebScripts;

/// What a game online reads from the web service.
class WebListsTest : public OnlineTest {
protected:
    WebListsTest() {
        client->db_Address = service.Address();
        // An answer starting with 1337 is accepted; one starting with 1338 is a refusal.
        service.Answer("loadclaninfobasic.php",
            R"(1337{"clanId":7,"updates":3,"motto":"By night","public_description":1,"description":"We fly at night.",)"
            R"("focusTeam":1,"member_count":12,"totalLevel":420,"robberLevel":300,"copLevel":120})");
        // A property is given by kind, number, price and a mark for being owned, with the owner's
        // details following only if that mark is 1. So 1,0,500000,0 is house 0 without an owner,
        // and 1,2,800000,1 begins house 2, which belongs to Max.
        service.Answer("propertyowners.php", "1337,52,10,1,0,500000,0,1,2,800000,1,47,1,Max,1,COP,2255FF,2,0,1200000,0");
    }
    WebScripts service;
};

TEST_F(WebListsTest, OwnersComeWhenTheServerSaysSo) {
    MPPropertyOwners &owners = New("owners").Add<MPPropertyOwners>();
    EXPECT_TRUE(owners.IsOwnersUpdated());
    ServerCommandMessage news;
    news.command = server_command::PropertyOwners;
    // The number stands for the state of the list. A new one, as with the increment further down,
    // makes the loaded owners out of date.
    news.values = {6};
    client->HandleMessage(news.Serialize());
    EXPECT_FALSE(owners.IsOwnersUpdated());

    // Keeps the first load under way for 20 seconds, so that the second request meets it
    // unfinished.
    service.Feel(WebScripts::Mood::Slow);
    owners.RequestUpdatedOwners();
    Pass(20);
    owners.RequestUpdatedOwners(); // one load is enough
    service.Feel(WebScripts::Mood::Well);
    Pass(2);
    EXPECT_EQ(service.Received("propertyowners.php").size(), 1u);
    EXPECT_TRUE(owners.IsOwnersUpdated());
    EXPECT_FALSE(owners.IsPropertyOwned(MPPropertyOwners::House, 0));
    EXPECT_EQ(owners.GetPropertyMinimumOffer(MPPropertyOwners::House, 0), 500000);
    EXPECT_FALSE(owners.IsPropertyValid(MPPropertyOwners::House, 52));
    ASSERT_TRUE(owners.IsPropertyOwned(MPPropertyOwners::House, 2));
    EXPECT_EQ(owners.GetPropertyOwnerName(MPPropertyOwners::House, 2), "<color=#2255FF>[COP]</color> Max");
    // An owned house costs a tenth more than its price, 800000 + 80000, while the free one above
    // goes for its price.
    EXPECT_EQ(owners.GetPropertyMinimumOffer(MPPropertyOwners::House, 2), 880000);

    for (const char *refusal : {"1338,no", ""}) {
        service.Answer("propertyowners.php", refusal);
        news.values[0]++;
        client->HandleMessage(news.Serialize());
        Pass(31);
        owners.RequestUpdatedOwners();
        Pass(2);
        // A failed load leaves the list marked as out of date, but the owners known before are
        // kept.
        EXPECT_FALSE(owners.IsOwnersUpdated()) << refusal;
        EXPECT_TRUE(owners.IsPropertyOwned(MPPropertyOwners::House, 2)) << refusal;
    }
}

TEST_F(WebListsTest, RegionsAreMeasuredOneAfterTheOther) {
    New("near").Add<services::PingServer>();
    New("silent").Add<services::PingServer>([](services::PingServer &server) {
        server.port = 7702;
        server.silent = true;
    });
    PingServers &regions = New("regions").Add<PingServers>();
    const std::vector<std::string> list{"3", "1", "Here", "2", "127.0.0.1", "7702", "3", "There", "1", "127.0.0.1",
        "7701", "4", "Nowhere", "0", "127.0.0.1", "9", "rest"};
    // The first word says how many regions follow, and each takes five words: number, name,
    // another number, address and port. 1 + 3 * 5 = 16 is the place of "rest", where the caller
    // goes on reading.
    EXPECT_EQ(regions.AddPingServers(list, 0), 16);
    EXPECT_EQ(regions.GetServerHostname(3), "There");
    MPMainMenu &menu = New("menu").Add<MPMainMenu>();
    menu.games = menu.Object().Add<GamesPage>();
    menu.friends = menu.Object().Add<FriendsPage>();
    regions.AddMPMainMenu(menu);
    Pass(3);
    // Region 1 comes first and leads to the silent server, so it is still waited for after 3
    // seconds. By 7 seconds it has been given up with -1 and region 3 has had its turn.
    EXPECT_EQ(regions.GetServerPing(1), PingServerInfo::UnderWay);
    Pass(4);
    EXPECT_EQ(regions.GetServerPing(1), -1) << "never answered";
    EXPECT_GT(regions.GetServerPing(3), 0);
    EXPECT_EQ(regions.GetServerTmpPing(3), regions.GetServerPing(3));
    EXPECT_FALSE(regions.needToLoad());
    Pass(60);
    // Measured pings grow old: another minute later they are due again.
    EXPECT_TRUE(regions.needToLoad());
    // "much" is no number, so only that word is used up and no regions count as loaded.
    EXPECT_EQ(regions.AddPingServers({"much", "1"}, 0), 1);
    EXPECT_FALSE(regions.loaded());
}

TEST_F(WebListsTest, ClanPagesAreFetchedOnce) {
    ClanInfo listed;
    listed.clanId = 7;
    client->clanList.AddOrUpdateClan(listed);
    client->StartFetchingClanInfoBasic(7);
    client->StartFetchingClanInfoBasic(7);
    Pass(2);
    EXPECT_EQ(service.Received("loadclaninfobasic.php").size(), 1u);
    EXPECT_EQ(client->clanList.FindClanById(7)->motto, "By night");
    // The request carries "aid" only for the player's own clan. Here he is not yet in clan 7;
    // after the next line he is, which the last check relies on.
    EXPECT_FALSE(service.Received("loadclaninfobasic.php")[0].contains("aid"));
    client->myClanInfo->clanId = 7;

    // The sentence after 1338 is shown as it is, but "short" gives way to the general text. The
    // third answer is a success for clan 41 and must be refused, because clan 7 was asked for.
    for (const auto &[answer, shown] : {std::pair{"1338That clan hides.", "That clan hides."},
             {"1338short", "Something went wrong!\nPlease try again later!"},
             {R"(1337{"clanId":41,"motto":"x"})", "Something went wrong!\nPlease try again later!"}}) {
        // The first fetch has filled in the details; without this the clan would count as done and
        // not be asked for again.
        client->clanList.FindClanById(7)->detailsLoaded = false;
        service.Answer("loadclaninfobasic.php", answer);
        client->StartFetchingClanInfoBasic(7);
        Pass(7);
        EXPECT_EQ(client->clanList.FindClanById(7)->description, shown) << answer;
    }
    EXPECT_TRUE(service.Received("loadclaninfobasic.php").back().contains("aid"))
        << "a member reads what is for members";
}

}
