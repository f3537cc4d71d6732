/*
 * Runs the client against a game server in the same program and compares what both ends know after
 * joining, talking, being refused or losing the line. A test starts the server, lets a frame pass
 * so that it listens, connects, and lets time pass before it looks. Further players come in as
 * bare guests, which shows what others receive. What the player hears is read from the dialog's
 * title, so a test that expects several messages clears each before it provokes the next.
 */
#include "multiplayer/online.h"
#include "multiplayer/protocol/server_commands.h"

namespace game {

TEST_F(OnlineTest, WhoJoinsGetsNumberListTimeAndSettings) {
    Serve().info.gameTime = 13.5f;
    server->info.gameName = "Night drive";
    PassFrame();
    // The guest has half a second to himself, so he takes number 1 and the client gets 2.
    services::BareClient &other = Invite("Max");
    Pass(0.5f);
    Connect();
    // No frame has passed since Connect(), so the attempt is under way but not yet answered.
    EXPECT_TRUE(client->IsConnecting() && !client->IsConnected());
    Pass(0.5f);
    EXPECT_TRUE(client->IsConnected() && controller->isMultiplayer);
    EXPECT_EQ(client->myPlayerId, 2);
    EXPECT_EQ(client->serverInfo.gameName, "Night drive");
    EXPECT_NEAR(client->serverInfo.gameTime, 13.5f, 0.1f);
    EXPECT_EQ(client->playersList->GetDisplayName(other.number, true, false), "Max");
    EXPECT_EQ(player->GetMultiplayerId(), server->Find(2)->account);
    EXPECT_EQ(Told(), "");
    Connect(); // while connected: nothing
    EXPECT_TRUE(client->IsConnected());
}

TEST_F(OnlineTest, TheLeaderOfAClanMayInviteAsSoonAsHeHasJoined) {
    services::Records &records = *Serve().records;
    const int account = records.NewAccount("Ada");
    records.Earn(account, Team::Robbers, 200, 0);
    ASSERT_EQ(records.clans.Create(account, "Night Owls", "OWL"), "");
    // The key ties the client to Ada's account, so it must be set before Connect().
    player->multiplayerUid = records.KeyOf(account);
    PassFrame();
    Connect();
    Pass(1);
    EXPECT_TRUE(client->myClanInfo->HasPermission(ClanPermission::Invite));
    controller->tmpTeam = Number(Team::Robbers);
    client->UpdateMyPlayerInfo();
    Pass(1);
    EXPECT_TRUE(client->myClanInfo->HasPermission(ClanPermission::Invite)) << "also when he has chosen a side";
}

/// The connection breaks at every stage, and the player hears what happened.
TEST_F(OnlineTest, ALostConnectionIsExplainedAtEveryStage) {
    Connect(9); // nobody listens
    Pass(6);
    EXPECT_EQ(Told(), "<color=red>Connection failed!</color>");
    EXPECT_FALSE(client->IsConnecting());
    // Told() reads whatever is still on show, so an old title left open could pass for the next
    // one.
    dialog->CloseMessage();

    Serve().quiet = true; // takes the connection but says nothing
    PassFrame();
    Connect();
    Pass(0.5f);
    EXPECT_TRUE(client->IsConnected());
    // Up to here the line stands but no settings have come, and a loss at this stage also mentions
    // a full server.
    server->HangUp();
    Pass(0.5f);
    EXPECT_EQ(Told(), "<color=red>Connection lost!</color>");
    EXPECT_NE(dialog->messageText->Text().find("The server is FULL"), std::string::npos);
    dialog->CloseMessage();
    Connect();
    Pass(0.5f);
    // Now only the client's own time limit can end the wait; it must do so within 11.5 seconds of
    // Connect().
    server->SetEnabled(false); // does not even hang up
    Pass(11);
    EXPECT_EQ(Told(), "<color=red>Connection failed!</color>") << "he waits for ever";
    dialog->CloseMessage();
    server->SetEnabled(true);
    Pass(0.5f);

    server->quiet = false;
    Connect();
    Pass(0.5f);
    EXPECT_TRUE(client->serverInfoReceived);
    server->HangUp();
    Pass(0.5f);
    EXPECT_EQ(Told(), "<color=red>Connection lost!</color>");
    // This time the settings had arrived before the loss, and closing the message leads to the
    // main menu.
    EXPECT_EQ(dialog->closeAction, MainDialog::LoadsMainMenu);
    EXPECT_FALSE(client->IsConnected());

    Connect(); // and it works again
    Pass(0.5f);
    EXPECT_TRUE(client->IsConnected() && client->serverInfoReceived);
}

// Sends the same command with different arguments. 0, 3 and 4 change nothing, 9 ends the
// connection without a word, and the others end it with a title.
TEST_F(OnlineTest, TheServerSaysWhyItSendsSomebodyAway) {
    struct Case {
        int argument;
        const char *title;
    };
    Serve();
    PassFrame();
    for (const Case &one :
        {Case{0, ""}, {1, "<color=red>Connection failed!</color>"}, {2, "<color=red>Connection lost!</color>"}, {3, ""},
            {4, ""}, {5, "<color=red>You have been kicked!</color>"}, {6, "<color=red>Wrong password!</color>"},
            {7, "<color=red>Connection failed!</color>"}, {9, ""}}) {
        SCOPED_TRACE(one.argument);
        Connect();
        Pass(0.5f);
        // Stops here on failure, because the next line dereferences what Find() returns for this
        // player.
        ASSERT_TRUE(client->IsConnected());
        server->Command(*server->Find(client->myPlayerId), server_command::Disconnect, one.argument, 0);
        Pass(0.2f);
        EXPECT_EQ(Told(), one.title);
        EXPECT_EQ(client->IsConnected(), one.argument == 0 || one.argument == 3 || one.argument == 4);
        dialog->layer->SetActive(false);
        // After 0, 3 and 4 the client is still connected, and Connect() would then do nothing in
        // the next round.
        client->Shutdown();
        Pass(0.2f);
    }
}

TEST_F(OnlineTest, PasswordsAndFullServersKeepPeopleOut) {
    Serve().info.gamePassword = "Pa55word";
    server->mostPlayers = 1;
    PassFrame();
    Connect();
    Pass(0.5f);
    EXPECT_EQ(Told(), "<color=red>Wrong password!</color>");
    dialog->layer->SetActive(false);
    // The server has room for one, so this also shows that the refused attempt did not use up the
    // place.
    client->clientGamePassword = "Pa55word";
    Connect();
    Pass(0.5f);
    EXPECT_TRUE(client->serverInfoReceived);
    EXPECT_EQ(client->serverInfo.gamePassword, "") << "only administrators get it";
    services::BareClient &late = Invite("Late");
    // Set before a frame passes. With the right password, only the lack of room can leave his
    // number at 0.
    late.password = "Pa55word";
    Pass(0.5f);
    EXPECT_EQ(late.number, 0);
}

// The local clock turns over at 655 and keeps the rest: 654.9 + 0.2 gives 0.1. The game clock
// turns over at 24 and is expected at exactly 0.
TEST_F(OnlineTest, TheClocksGoInCircles) {
    Join();
    client->currentLocalTime = 654.9f;
    client->serverInfo.gameTime = 23.99f;
    client->serverInfo.gameTimeSpeed = 1;
    PassFrame(0.2f);
    EXPECT_NEAR(client->currentLocalTime, 0.1f, 0.001f);
    EXPECT_EQ(client->serverInfo.gameTime, 0);
}

TEST_F(OnlineTest, PlayersSeeEachOthersRecordsChange) {
    Join();
    services::BareClient &other = Invite("Zoë");
    Pass(0.5f);
    ASSERT_EQ(other.number, 2);
    EXPECT_EQ(client->playersList->GetPlayerInfo(2)->playerName, "Zo?") << "names travel as ASCII";
    EXPECT_EQ(client->playersList->GetPlayerInfo(2)->isSpawned, 0);
    other.Spawn({10, 0, 20}, 90);
    player->SetMultiplayerName("Ada");
    controller->tmpTeam = Number(Team::Cops);
    // Carries the new name and side to the server; the guest's own list must show both afterwards.
    client->UpdateMyPlayerInfo();
    client->SendChatMessage("Hello <b>you</b>", 1);
    Pass(0.5f);
    EXPECT_EQ(client->playersList->GetPlayerInfo(2)->isSpawned, 1);
    EXPECT_EQ(other.players.GetPlayerInfo(1)->playerName, "Ada");
    EXPECT_EQ(other.players.GetPlayerInfo(1)->playerTeam, Number(Team::Cops));
    EXPECT_EQ(other.heard, std::vector{Label::Plain("Hello <b>you</b>")}); // and commands nothing
    EXPECT_EQ(client->CopsOnline(), 1);
    other.Leave();
    Pass(0.5f);
    EXPECT_FALSE(client->playersList->IsPlayerConnected(2));
}

}
