/*
 * Tests chat, private messages, friendship, clans, reports and the admin panel between a player's
 * client and a server. Further bare clients act as the other people: they send commands and record
 * what reaches them, so a test can check both the player's screen and what others were sent.
 * Everything travels through the server, so time has to pass after an action before its effect can
 * be read. Player numbers are given out again when somebody leaves, and several tests depend on
 * that.
 */
#include "admin/admin_panel.h"
#include "content/scenes/admin_panel_part.h"
#include "content/scenes/players_part.h"
#include "engine/graphics.h"
#include "multiplayer/online.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/panel_pages.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "player/fp_weapon_list.h"
#include "player/player_controller.h"
#include "support/stand_ins.h"
#include "ui/dialogs_ui.h"
#include "ui/map_ui_manager.h"
#include "ui/multiplayer_ui.h"
#include "ui/player_info_dialog.h"
#include "ui/players_dialogs.h"
#include "ui/players_list_dialog.h"
#include "ui/pm_chat_dialog.h"
#include "ui/report_dialog.h"
#include "ui/rewards_dialog.h"
#include "ui/single_button.h"

using namespace content;

namespace {

/// The chat and the players' dialogs on a server with a guest, without a city.
class TalkTest : public OnlineTest {
protected:
    // The guest must have number 2, because later tests expect a newcomer to get that number after
    // he has left. The camera and the online layer exist before the dialogs, map and chat are
    // built. The friendship is made in the usual way, by request and acceptance, as private
    // messages are for friends only.
    void SetUp() override {
        Join();
        guest = &Invite("Max");
        Pass(1);
        ASSERT_EQ(guest->number, 2);
        AddStandIns();
        GameScene game{Scenes::ForNew()};
        game.uiCamera = &SceneObject::New("camera").Add<Camera>();
        SceneObject &layer = ui::NewCanvas("online", nullptr, 8);
        screen = &layer.Add<MultiplayerUI>([&](MultiplayerUI &made) {
            made.myCanvas = layer.Get<Canvas>();
            made.myCanvasGroup = layer.Add<UiGroup>();
        });
        MakeDialogs(game);
        MakeMap(game);
        MakeChat(game);
        MakePlayersDialogs(game);
        MakeSupplies(game);
        dialogs = PlayersDialogs::Instance.Get();
        Pass(0.1f);
        screen->ShowMultiplayerUI();
        client->SendFriendRequest(guest->number);
        Pass(0.5f);
        guest->Command(client_command::Friendship, client->myPlayerId, client_command::AcceptsFriendship);
        Pass(0.5f);
        ASSERT_EQ(client->playersList->GetPlayerData(guest->number).isFriend, relation::Friends);
    }
    services::BareClient &InviteFounder() {
        services::BareClient &eve = Invite("Eve");
        Pass(1);
        const int account = server->Find(eve.number)->account;
        server->records->Earn(account, Team::Robbers, 50, 0);
        // Create answers with an empty text when the clan was founded, and with a reason
        // otherwise.
        EXPECT_EQ(server->records->clans.Create(account, "Night Owls", "OWL"), "");
        return eve;
    }
    // Types and submits like a player, then waits long enough for the message to go through the
    // server and come back.
    void Write(TextInput &field, const std::string &text) {
        field.Focus();
        field.Type(text);
        field.Submit();
        Pass(0.3f);
    }
    // The newest message is at the front of the list, and its last part is what was said, after
    // the parts for the sender.
    std::string Newest() const { return screen->chatMessages.front()->textParts.back(); }

    MultiplayerUI *screen = nullptr;
    PlayersDialogs *dialogs = nullptr;
    services::BareClient *guest = nullptr;
};

}

TEST_F(TalkTest, NothingThatOthersWriteCommands) {
    screen->ChatButtonPressed(MultiplayerUI::Public);
    const UiRect &lines = *screen->chat.fullChatContent;
    float line = 0;
    for (const char *text :
        {"plain", "<size=90>large", "one\nADMIN: two", "</color></i><sprite=3><sprite=4>", "<b><u>\u202eturned"}) {
        // Each message is measured by how much the chat grows. The plain one comes first and sets
        // the height of a line; a size tag that worked or a line break that survived would make a
        // later one grow by more.
        const float before = lines.Size().y;
        guest->Say(text);
        // Less waiting would run into the limit on messages sent too quickly.
        Pass(2.1f);
        if (line == 0) line = lines.Size().y - before;
        EXPECT_NEAR(lines.Size().y - before, line, 0.5f) << text;
        EXPECT_EQ(Newest().find('\n'), std::string::npos);
    }
    // If the chat didn't grow at all, each comparison above would still agree with 0, so the
    // height itself is checked too.
    EXPECT_GT(line, 10);
}

TEST_F(TalkTest, WhoMayNotSpeakIsTold) {
    struct Case {
        MuteChatMode muted;
        int channel;
        const char *told;
    };
    TextInput &field = *screen->chat.chatInputField;
    // Muting one channel leaves the other free, so a public mute still lets "hello" through to the
    // team. ": hello" is the spoken text as it follows the name; the notices come in its place.
    for (const Case &one : {Case{MuteChatMode::None, MultiplayerUI::Public, ": hello"},
             {MuteChatMode::Public, MultiplayerUI::Team, ": hello"},
             {MuteChatMode::Public, MultiplayerUI::Public, "ADMIN: Public chat is muted! You can use team chat!"},
             {MuteChatMode::Team, MultiplayerUI::Team, "ADMIN: Team chat is muted! You can use public chat!"},
             {MuteChatMode::All, MultiplayerUI::Team, "ADMIN: All chats are muted!"}}) {
        client->serverInfo.muteChatMode = one.muted;
        screen->ChatButtonPressed(one.channel);
        Write(field, "hello");
        EXPECT_EQ(Newest(), one.told);
        EXPECT_EQ(field.Text(), "");
        // Pressing the key of the open channel again closes the chat, so the next case opens it
        // afresh.
        screen->ChatButtonPressed(one.channel);
        Pass(2.1f);
    }
    // Of the five, one was said in public and one to the team, and the rest were refused. The
    // guest may hear only the public one.
    EXPECT_EQ(std::ranges::count(guest->heard, "hello"), 1) << "everybody hears what is said to the team";
    client->serverInfo.muteChatMode = MuteChatMode::None;
    screen->ChatButtonPressed(MultiplayerUI::Public);
    Write(field, "one");
    // Follows 0.3 seconds after "one", which is too soon. The refused text stays in the field,
    // whereas a mute empties it.
    Write(field, "two");
    EXPECT_EQ(Newest(), "ANTI-SPAM: Please don't spam the chat!");
    EXPECT_EQ(field.Text(), "two") << "he needn't write it again";
    field.Set("");
    Pass(2);
    field.Focus();
    field.Type("half a sen");
    // Closing the chat must not send what is half written, so the count of heard messages may not
    // change.
    const std::size_t heard = guest->heard.size();
    screen->ChatButtonPressed(MultiplayerUI::Public); // closes it
    Pass(1);
    EXPECT_EQ(guest->heard.size(), heard);

    EXPECT_TRUE(screen->chat.chatLines->IsActive());
    Pass(15);
    EXPECT_FALSE(screen->chat.chatLines->IsActive()) << "the latest have faded";
}

TEST_F(TalkTest, AtADeskOneSentenceFollowsTheOther) {
    // A key press tells the game that there is a keyboard. The field then keeps the focus after
    // each sentence, and sending an empty one gives it up.
    Input::KeyDown("T");
    Input::KeyUp("T");
    screen->ChatButtonPressed(MultiplayerUI::Public);
    for (const char *sentence : {"hi all", "who robs the bank with me?", ""}) {
        TextInput *typing = TextInput::Focused();
        ASSERT_EQ(typing, screen->chat.chatInputField.Get()) << "or he would walk";
        typing->Type(sentence);
        typing->Submit();
        Pass(2.1f);
    }
    EXPECT_EQ(TextInput::Focused(), nullptr) << "with nothing to say he plays on";
    EXPECT_EQ(guest->heard, (std::vector<std::string>{"hi all", "who robs the bank with me?"}));

    // Index into the guest's received, which counts the messages that have arrived by their kind.
    constexpr int Private = 14;
    dialogs->pmChatDialog->Show(guest->number);
    for (const int sent : {1, 2}) {
        ASSERT_NE(TextInput::Focused(), nullptr);
        TextInput::Focused()->Type("psst");
        TextInput::Focused()->Submit();
        Pass(1.1f);
        EXPECT_EQ(guest->received[Private], sent);
    }
}

TEST_F(TalkTest, NothingMeantForWhoHasLeftReachesAStranger) {
    constexpr int Private = 14;
    dialogs->ShowPlayersList();
    dialogs->ShowPlayerInfoDialog(guest->number);
    PlayerInfoDialog &information = *dialogs->playerInfoDialog;
    EXPECT_TRUE(information.mainButtons.pmButton->Interactable());
    PMChatDialog &messages = *dialogs->pmChatDialog;
    // Handed straight to the dialog while it is closed, so it counts as unread until the
    // conversation is opened.
    messages.OnPrivateMessageReceived(guest->number, "where are you?");
    EXPECT_EQ(messages.unreadMessages, 1);
    information.PMButtonPressed();
    ASSERT_TRUE(messages.active);
    EXPECT_EQ(messages.unreadMessages, 0) << "he reads it now";
    Write(*messages.inputField, std::string(120, 'a'));
    EXPECT_EQ(guest->received[Private], 1);

    // The conversation with Max stays open while his number goes to somebody else. The dialog has
    // to know the person and not just the number, or the next message would reach the stranger.
    guest->Leave();
    Pass(1);
    services::BareClient &stranger = Invite("Eve");
    Pass(1.5f);
    ASSERT_EQ(stranger.number, 2) << "he has the number of who has left";
    EXPECT_NE(messages.messagesText->Text().find("Max left the game!"), std::string::npos);
    Write(*messages.inputField, "our secret");
    EXPECT_EQ(stranger.received[Private], 0);
    EXPECT_NE(messages.messagesText->Text().find("The message was not sent!"), std::string::npos);

    // A draft belongs to the person it was written for and must not appear when the dialog opens
    // for another.
    messages.inputField->Set("half a sen");
    messages.Hide();
    EXPECT_FALSE(dialogs->canvasPlayersList->IsEnabled());
    messages.Show(stranger.number);
    EXPECT_EQ(messages.inputField->Text(), "") << "written for somebody else";
    messages.Hide();
    ReportDialog &report = *dialogs->reportDialog;
    report.Show(stranger.number);
    report.includeChatToggle->Set(true);
    report.Hide(PlayersDialogs::BackToPlay);
    report.Show(stranger.number);
    EXPECT_FALSE(report.includeChatToggle->IsOn()) << "a report takes the chat along because the one before did";
    report.Hide(PlayersDialogs::BackToPlay);
    for (int press = 1; press <= 2; ++press) { // the first one isn't answered yet
        report.Show(stranger.number);
        report.inputField->Set("He shoots at everybody.");
        report.SendButtonPressed();
    }
    EXPECT_EQ(Newest(), "Your report has not been sent. Sorry for that, please try again!");
    // The same rule for the clan's kick reason: it is dropped when the information is opened for
    // somebody else.
    information.clanOptions.kickReason->Set("Too loud");
    dialogs->ShowPlayersList();
    dialogs->ShowPlayerInfoDialog(stranger.number);
    EXPECT_EQ(information.clanOptions.kickReason->Text(), "") << "that was about somebody else";
    EXPECT_EQ(information.mainButtons.pmButton->buttonText->Text(), "<sprite=8>Messages to friends only");
    // This unread message comes from somebody who leaves at once. Its count has to go with him, so
    // that the newcomer's message makes 1 and not 2.
    messages.OnPrivateMessageReceived(stranger.number, "who are you?");
    stranger.Leave();
    Pass(1);
    Invite("Bob");
    Pass(1.5f);
    messages.OnPrivateMessageReceived(2, "hello");
    EXPECT_EQ(messages.unreadMessages, 1) << "nobody can read the one from who has left, and it counts for ever";
    EXPECT_EQ(information.playerInfoText->Text(), "Disconnected");
    EXPECT_FALSE(information.mainButtons.reportButton->Interactable());
    // With the player gone there is nobody to block. The press must leave the dialog open and
    // usable.
    information.BlockButtonPressed();
    EXPECT_TRUE(information.active) << "the keys are dead";
}

TEST_F(TalkTest, ABanMeantForWhoHasLeftHitsNobodyElse) {
    server->Find(client->myPlayerId)->info.isAdmin = true;
    MakeAdminPanel(Scenes::ForNew());
    AdminPanel &panel = *AdminPanel::Instance;
    dialogs->ShowAdminPanel();
    panel.MainButtonPressed(admin_page::KickBan);
    PassFrame(); // it looks who is there once a second
    panel.PlayerRowSelected(guest->number);
    guest->Leave();
    const services::BareClient &stranger = Invite("Eve");
    // The newcomer takes over number 2 while the panel still has the departed player selected. The
    // selection has to lapse rather than pass to him.
    Pass(0.8f);
    ASSERT_EQ(stranger.number, 2);
    Pass(4);
    panel.BanConfirm();
    Pass(0.5f);
    // A client's number falls to 0 when it is thrown out, so 2 means that the ban has not touched
    // him.
    EXPECT_EQ(stranger.number, 2) << "somebody is thrown out for the number that he has got";
    panel.PlayerRowSelected(stranger.number);
    panel.KickConfirm();
    Pass(0.5f);
    EXPECT_EQ(stranger.number, 0);
    // Joining again under the same name tells a kick from a ban, since a banned player would get
    // no number.
    const services::BareClient &again = Invite("Eve");
    Pass(0.5f);
    EXPECT_NE(again.number, 0) << "\"Kick\" bans";
}

TEST_F(TalkTest, WhoeverIsDeclinedIsNoFriendNorFellow) {
    services::BareClient &eve = InviteFounder();
    eve.Command(client_command::Friendship, client->myPlayerId, client_command::AsksFriendship);
    Pass(0.5f);
    dialogs->ShowFriendRequest();
    // The dialog's cancel button, which declines here. It must neither leave the request waiting
    // nor answer it as accepted.
    constexpr int Decline = 2;
    DialogsUI::Instance->SmallDialogButtonPressed(Decline);
    Pass(0.5f);
    // What the server has passed on to the asker; an accepted request would have arrived here.
    EXPECT_EQ(eve.orders[server_command::Friendship].size(), 0u) << "\"Decline\" accepts";
    EXPECT_EQ(dialogs->FriendRequestCount(), 0);

    eve.Command(client_command::ClanInvitation, client->myPlayerId, client_command::Invites);
    Pass(0.5f);
    ASSERT_EQ(dialogs->ClanInviteCount(), 1);
    dialogs->ShowClanInvite();
    DialogsUI::Instance->SmallDialogButtonPressed(Decline);
    Pass(0.5f);
    // Read from the server's own record, as that decides who belongs to a clan. Zero means none.
    EXPECT_EQ(server->Find(client->myPlayerId)->info.playerClan, 0) << "\"Decline\" joins the clan";
}

TEST_F(TalkTest, OfAnAcceptedInvitationTheClanHears) {
    services::BareClient &eve = InviteFounder();
    client->myPlayerInfo()->isSpawned = 1;
    guest->Spawn(Zero, 0);
    eve.Command(client_command::ClanInvitation, client->myPlayerId, client_command::Invites);
    eve.Command(client_command::ClanInvitation, guest->number, client_command::Invites);
    Pass(0.5f);
    // The player accepts first, so that he is already a member when Max joins and the news to the
    // clan reaches him as well.
    dialogs->ShowClanInvite();
    constexpr int Accept = 1;
    DialogsUI::Instance->SmallDialogButtonPressed(Accept);
    Pass(0.5f);
    EXPECT_EQ(Newest(), "You have joined Night Owls!");
    guest->Command(client_command::ClanInvitation, eve.number, client_command::AcceptsInvitation);
    Pass(0.5f);
    EXPECT_EQ(Newest(), "[OWL] Max has joined your clan!");
}

TEST_F(TalkTest, ALeaderIsOfferedTheRanksAboveAndBelow) {
    auto clan = std::make_shared<ClanInfo>();
    clan->clanId = 7;
    clan->rankCount = 4;
    clan->rankNames = {"Leader", "Captain", "<b>Driver", "Guest"};
    // One entry for each rank: 63 sets all six lowest bits for the leader, and the other ranks may
    // do nothing.
    clan->rankPermissions = {63, 0, 0, 0};
    clan->members.resize(24);
    // Ranks count from 1, so the player is the leader and the guest is a Captain.
    MPClanList::SetMemberRank(*clan, 1, 1);
    MPClanList::SetMemberRank(*clan, guest->number, 2);
    client->clanList.clanList = {clan};
    client->myClanInfo = clan;
    client->myPlayerInfo()->playerClan = client->playersList->GetPlayerInfo(guest->number)->playerClan = 7;

    dialogs->ShowPlayersList();
    dialogs->ShowPlayerInfoDialog(guest->number);
    PlayerInfoDialog &information = *dialogs->playerInfoDialog;
    information.ClanButtonPressed();
    const PlayerInfoDialog::ClanMemberOptions &options = information.clanOptions;
    // The list for promotion runs from the top down to the guest's own rank, so its last entry, 1,
    // is chosen at first. The list for demotion starts with his own rank: Captain, Driver and
    // Guest make three, with 0 chosen.
    EXPECT_EQ(options.promoteRanks->options, (std::vector<std::string>{"Leader", "Captain"}));
    EXPECT_EQ(options.promoteRanks->Value(), 1);
    EXPECT_EQ(options.demoteRanks->options.size(), 3u);
    EXPECT_EQ(options.demoteRanks->Value(), 0);
    information.ShowClanOptionsPanel(1);
    // The choice is still his present rank, so confirming closes the panel without sending
    // anything.
    information.ClanOptionsConfirmButton(1); // nothing was changed
    EXPECT_EQ(information.panelMode, 0);
    EXPECT_EQ(client->myPlayerData().clanAction, clan_action::None);

    information.ClanButtonPressed();
    options.demoteRanks->Change(2);
    // The panel refreshes itself in this time and must not set the chosen rank back to the present
    // one.
    Pass(1.1f); // it follows the server meanwhile
    EXPECT_EQ(options.demoteRanks->Value(), 2);
    information.ClanOptionsConfirmButton(2);
    EXPECT_EQ(client->myPlayerData().clanAction, clan_action::Demoting);
    client->myPlayerData().clanAction = clan_action::Demoting; // and no answer ever comes
    // An action without an answer has to be given up after a while, otherwise the leader could
    // start no other.
    Pass(17);
    EXPECT_EQ(client->myPlayerData().clanAction, clan_action::None);
}

TEST_F(TalkTest, AFreeSupplyFillsUpAndLosesNothing) {
    player->multiplayerStats = std::make_unique<MPPlayerStats>(1);
    RewardItemInfo &drugs = *DialogsUI::Instance->rewardsDialog->rewardsList.front();
    drugs.rewardAmmo = 2; // of which at most two are carried
    FP_WeaponList &list = *FP_WeaponList::Instance;
    // With one carried, two more would make 3, but the limit is 2. In both cases the supply fills
    // up to 2, says "full" and starts its wait of two hours.
    for (int had : {0, 1}) {
        list.SetDrugs(had);
        drugs.OnMPResponse(1);
        EXPECT_EQ(list.HaveDrugs(), 2) << had;
        EXPECT_EQ(drugs.ammoText->Text(), "full");
        EXPECT_EQ(drugs.timeText->Text(), "02:00:00");
    }
    list.SetDrugs(0);
    // The server's 0 means no, and then nothing may be handed out.
    drugs.OnMPResponse(0);
    EXPECT_EQ(list.HaveDrugs(), 0) << "refused";
}
