/*
 * Checks rules that the client applies by itself: which teams are open, which news of health
 * counts, how names and blocks are shown, and what the server's commands change. Nothing is joined
 * here; the tests fill the player list directly. Messages are serialized and handed to
 * HandleMessage as if they had arrived, so they pass through the client's own reading as well.
 */
#include "multiplayer/online.h"

#include "engine/time.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/server_commands.h"

namespace game {

/// Teams, health and names as the client keeps them, without a server.
class TeamRulesTest : public OnlineTest {
protected:
    void SetUp() override {
        client->playersList->Resize(24);
        // The largest case fills 12 + 11 = 23 places, so number 24 stays free for the player
        // himself, whom Fill does not add.
        client->myPlayerId = 24;
        client->serverInfo.teamBalance = true;
    }
    void Fill(int robbers, int cops, int clan = 0) {
        // Starts from an empty list, so that one case leaves nobody behind for the next.
        client->playersList->ResetAll();
        // Robbers get the low numbers and cops the rest: Fill(6, 1) puts 1 to 6 in team 0 and 7 in
        // team 1.
        for (int number = 1; number <= robbers + cops; number++) {
            client->playersList->AddPlayer(number);
            MPPlayerInfo &info = *client->playersList->GetPlayerInfo(number);
            info.playerTeam = number > robbers;
            info.playerClan = clan;
        }
    }
    void Command(int command, int argument, std::vector<int> values) {
        ServerCommandMessage message;
        message.command = command;
        message.argument = argument;
        message.values = std::move(values);
        client->HandleMessage(message.Serialize());
    }
};

TEST_F(TeamRulesTest, TeamsStayBalanced) {
    struct Case {
        int robbers, cops;
        bool balanced;
        int open;
    };
    // Balance and open teams are separate answers. One robber alone is unbalanced though both
    // teams are open, and 12 against 7 is balanced though only the cops are open. The limit also
    // depends on the side and the size: 6 to 1 is too much, but 12 to 7 and even 3 to 12 are not.
    for (const Case &one : {Case{0, 0, true, MPClient::Both}, {1, 0, false, MPClient::Both},
             {6, 1, false, MPClient::CopsOnly}, {12, 5, false, MPClient::CopsOnly}, {12, 7, true, MPClient::CopsOnly},
             {5, 1, true, MPClient::CopsOnly}, {1, 5, true, MPClient::RobbersOnly}, {12, 11, true, MPClient::CopsOnly},
             {3, 12, true, MPClient::RobbersOnly}}) {
        SCOPED_TRACE(std::to_string(one.robbers) + " robbers, " + std::to_string(one.cops) + " cops");
        Fill(one.robbers, one.cops);
        EXPECT_EQ(client->TeamAvailableToJoin(24, false), one.open);
        EXPECT_EQ(client->TeamsBalanced(), one.balanced);
    }
    client->serverInfo.clansOnly = true;
    Fill(2, 1, 7);
    // Two of clan 7 are robbers and one is a cop, so its members may only join the robbers. With
    // one on each side neither team has the larger share, and both are open.
    EXPECT_EQ(client->TeamAvailableToJoin(1, false), MPClient::RobbersOnly) << "where his clan is";
    Fill(1, 1, 7);
    EXPECT_EQ(client->TeamAvailableToJoin(1, false), MPClient::Both);
    Fill(1, 1);
    EXPECT_EQ(client->TeamAvailableToJoin(1, false), MPClient::Neither) << "without a clan";
}

TEST_F(TeamRulesTest, LateNewsOfHealthIsIgnored) {
    Fill(2, 0);
    const MPPlayerData &player = client->playersList->GetPlayerData(1);
    // Reports a health for player 1 with the sender's time and returns what the client holds
    // afterwards. Ignored news therefore gives back the previous value.
    const auto tell = [&](int health, float time) {
        client->HPUpdate(0, PlayerHealthEntry{1, health, 0}, PlayerHealthMessage::News, time, Zero);
        return player.health;
    };
    EXPECT_EQ(tell(80, 100), 80);
    // One second older than the last news counts as late, so 80 stays.
    EXPECT_EQ(tell(90, 99), 80);
    // From 100 back to 10 is too far to be mere lateness, so it is taken as a new start of the
    // clock.
    EXPECT_EQ(tell(70, 10), 70) << "his clock began anew";
    Pass(6);
    // 9.9 is slightly older than 10 and would be dropped, but after six quiet seconds it is
    // accepted.
    EXPECT_EQ(tell(60, 9.9f), 60) << "nothing newer came for long";
    Pass(6);
    EXPECT_EQ(tell(50, 654), 50);
    EXPECT_EQ(tell(40, 1), 40);
    // Going from 654 to 1 was taken as the clock running over its end. 654.5 then belongs to the
    // time before that, although the number is larger, and 40 stays.
    EXPECT_EQ(tell(30, 654.5f), 40) << "late across the end of the clock";
}

TEST_F(TeamRulesTest, NamesShowClanColourAndWhatIsBlocked) {
    Fill(2, 0, 7);
    MPPlayersList &players = *client->playersList;
    players.GetPlayerInfo(1)->playerName = "Bob";
    ClanInfo clan;
    clan.clanId = 7;
    clan.tag = "ABC";
    client->clanList.AddOrUpdateClan(clan);
    // A clan without a colour shares the white of the name; once it has one, the tag gets a colour
    // pair of its own.
    EXPECT_EQ(players.GetDisplayName(1, true, true), "<color=#FFFFFF>[ABC] Bob</color>");
    clan.color = "FF0000";
    client->clanList.AddOrUpdateClan(clan);
    EXPECT_EQ(players.GetDisplayName(1, true, true), "<color=#FF0000>[ABC]</color> <color=#FFFFFF>Bob</color>");
    // The second argument asks for the clan tag, the third for the colours.
    EXPECT_EQ(players.GetDisplayName(1, true, false), "[ABC] Bob");
    EXPECT_EQ(players.GetDisplayName(1, false, false), "Bob");

    struct Case {
        int relation;
        bool blocked, mute, hidden;
    };
    // Blocks come in grades: 25 blocks, mutes and hides the identity, 11 leaves the identity
    // visible, and 12 leaves the messages through as well. 1 blocks nothing.
    for (const Case &one :
        {Case{25, true, true, true}, {11, true, true, false}, {12, true, false, false}, {1, false, false, false}}) {
        players.GetPlayerData(1).isFriend = one.relation;
        EXPECT_EQ(players.IsBlocked(1), one.blocked) << one.relation;
        EXPECT_EQ(players.HasMessagesBlocked(1), one.mute) << one.relation;
        EXPECT_EQ(players.IsIdentityHidden(1), one.hidden) << one.relation;
    }
    MPPlayerData &player = players.GetPlayerData(1);
    player.health = 0;
    player.waitingRevive = 12;
    // With no health left but a revival pending, he counts as alive only for callers who pass
    // true.
    EXPECT_TRUE(player.IsAlive(true) && !player.IsAlive(false));
    player.SetLastPing(40);
    EXPECT_EQ(player.LastPing(), 40);
    Pass(6);
    // A ping is only good for a while: six seconds later 9999 is reported instead of 40.
    EXPECT_EQ(player.LastPing(), 9999);
}

TEST_F(TeamRulesTest, TheServerGivesMoneyAndOffice) {
    Fill(2, 0);
    controller->isMultiplayer = true;
    player->multiplayerStats = std::make_shared<MPPlayerStats>(1);
    Command(server_command::Money, 1, {300});
    Command(server_command::Money, 2, {50});
    // The argument picks the purse, 1 for robbers and 2 for cops. 3 is neither, so both sums below
    // must be unchanged.
    Command(server_command::Money, 3, {900});
    EXPECT_EQ(player->multiplayerStats->robberMoney, 300);
    EXPECT_EQ(player->multiplayerStats->copMoney, 50);
    Command(server_command::AdminMade, 1, {0});
    EXPECT_EQ(client->playersList->GetPlayerInfo(1)->isAdmin, 1);
    Command(server_command::AdminUnmade, 1, {0});
    EXPECT_EQ(client->playersList->GetPlayerInfo(1)->isAdmin, 0);
    Command(server_command::HouseInterior, 1, {4});
    EXPECT_EQ(client->playersList->GetPlayerData(1).currentHouseInterior, 4);
    PlayerStatusListMessage near;
    near.players = {{.player = 1, .health = 100, .handcuffed = 1}};
    client->HandleMessage(near.Serialize());
    EXPECT_EQ(client->playersList->GetPlayerData(1).drugged, 0) << "who is in handcuffs looks drugged";
    // This command names the player in its values, whereas the ones for office and interior name
    // him in the argument.
    Command(server_command::PlayerLeft, 0, {1});
    EXPECT_FALSE(client->playersList->IsPlayerConnected(1));
}

}
