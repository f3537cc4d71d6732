/*
 * Tries the clan pages of the online menu against a web service that runs inside the test. The
 * player acts through taps and typed text, while other people act directly on the service's
 * records, joining, editing or removing him; the tests then wait until the client has noticed.
 * Answers can be replaced, delayed or broken off to see what the page says and what it keeps. Most
 * tests begin by founding a clan, since the helper for newcomers and the edit form need one that
 * he leads.
 */
#include "content/scenes/game_scene.h"
#include "content/tour/tour.h"
#include "core/player_data.h"
#include "engine/input.h"
#include "engine/ui.h"
#include "menu/clan_members.h"
#include "menu/friends_page.h"
#include "menu/leaderboards.h"
#include "menu/main_menu_clan_page.h"
#include "menu/menu_button.h"
#include "menu/menu_input_field.h"
#include "menu/mp_friend_info_dialog.h"
#include "menu/mp_main_menu.h"
#include "multiplayer/mp_client.h"
#include "services/records.h"
#include "services/web_scripts.h"
#include "support/world.h"

namespace game {

using services::WebScripts;

/// The online menu before the real web service. Who plays is known there and has reached level 5.
class ClansTest : public World {
protected:
    // Runs while the fixture's members are still being set up, as the initial value of page. It
    // goes from the start of the game to the online menu, gives the player his merits and returns
    // the page that the tests work on.
    MainMenuClanPage &Open() {
        content::RegisterScenes();
        content::AnswerFirstQuestions();
        Scenes::Load("GameController");
        WaitUntil([] { return Scenes::IsLoaded("MainMenu"); });
        Pass(2);
        // Set before the online menu is opened, so that the client's first request already goes to
        // the test's service.
        MPClient::Instance->db_Address = service.Address();
        fingers.Tap("Play online");
        // His id is read next and used as a key in the records, so the client must have heard from
        // the service first.
        WaitUntil([] { return MPClient::Instance->myClanInfo->summaryReceived; });
        himself = PlayerData::Instance->GetMultiplayerId();
        records.Earn(himself, Team::Robbers, 126, 5000);
        // The same 126 kills are written on the client's side, so that the page and the service
        // agree about what he has reached.
        PlayerData::Instance->multiplayerStats->robberKills = 126;
        Pass(3);
        return *MPMainMenu::Instance->clanPage;
    }
    // Fills in the form and sends it but does not wait, because the callers expect different ends:
    // a refusal, a slow answer or a new clan.
    void Found(const std::string &name, const std::string &tag) {
        page.ShowCreateClan();
        page.panels.createClan.nameInput->input->Set(name);
        page.panels.createClan.tagInput->input->Set(tag);
        fingers.Tap("Create");
    }
    void FoundAndOpen() {
        fingers.Tap("Clan");
        Found("Night Owls", "OWL");
        WaitUntil([&] { return page.shownClanId != 0; });
        // The id is kept for calls to the records, which ask for the clan by number.
        clan = page.shownClanId;
        Pass(1);
    }
    // Lets a new account join the clan that the player leads, past the menu, so a clan must have
    // been founded before. An empty text from Join means that it worked.
    int Newcomer(const std::string &name, int kills = 0) {
        const int account = records.Welcome(name);
        records.Earn(account, Team::Cops, kills, 0);
        EXPECT_EQ(records.clans.Join(account, himself), "");
        return account;
    }
    // With 200 kills the account has more than the 126 with which the player founds his own clan,
    // so Create is expected to return no complaint.
    int Leader(const std::string &name, const std::string &tag) { // of another clan
        const int account = records.Welcome(name);
        records.Earn(account, Team::Cops, 200, 0);
        EXPECT_EQ(records.clans.Create(account, "Clan of " + name, tag), "");
        return account;
    }
    void Press(const char *key) {
        // The key stays down for one frame so that the menu sees it, and the time afterwards lets
        // the change of page finish.
        Input::KeyDown(key);
        PassFrame();
        Input::KeyUp(key);
        Pass(0.6f);
    }
    /// What is written in the place of a panel, none while there is one.
    std::string Said() const {
        // A hidden label still holds its last text, so its visibility is asked first; otherwise an
        // old message would count as said.
        return page.pleaseWaitText->Object().IsActiveInTree() ? page.pleaseWaitText->Text() : "";
    }
    std::string Saved() const { // beside the form
        const Label &label = *page.panels.edit.saveError;
        return label.IsActiveAndEnabled() ? label.Text() : "";
    }

    WebScripts service;
    services::Records &records = service.TheRecords();
    content::Tour fingers{""};
    int himself = 0, clan = 0;
    // Members are set up in the order in which they stand here. Open() uses the service, the
    // records and the fingers and writes to himself, so all of them must come before it; a later
    // himself = 0 would wipe out the id. For the same reason edit, which refers into page, comes
    // after.
    MainMenuClanPage &page = Open();
    ClanPanels::EditPanel &edit = page.panels.edit;
};

TEST_F(ClansTest, AClanIsFoundedAndItsPageOpens) {
    Leader("Eve", "BAT");
    fingers.Tap("Clan");
    // One letter is below the limit of two, so the form itself refuses it and no request may go
    // out.
    Found("Night Owls", "O");
    EXPECT_EQ(
        page.panels.createClan.tagInput->errorText->Text(), "The clan tag must be between 2 and 6 characters long!");
    EXPECT_TRUE(service.Received("createclan.php").empty());

    // This tag has a valid length but belongs to the other clan, which only the service can tell.
    // Its refusal takes the place of the form, and Back must bring the form with its entries.
    Found("Night Owls", "BAT");
    WaitUntil([&] { return !page.webRoutine; });
    EXPECT_EQ(Said(), "This tag is taken!");
    fingers.Tap("Back");
    EXPECT_EQ(page.panels.createClan.nameInput->input->Text(), "Night Owls") << "nothing is typed twice";
    page.panels.createClan.tagInput->input->Set("OWL");
    fingers.Tap("Create");
    WaitUntil([&] { return page.shownClanId != 0; });
    Pass(1);
    EXPECT_TRUE(page.panels.clanInfo.panel->IsActiveInTree());
    EXPECT_EQ(page.panels.clanInfo.myClanRankText->Text(), "Leader");
    EXPECT_TRUE(page.mainButtons.edit->Object().IsActiveInTree());
}

TEST_F(ClansTest, WhatIsChangedReachesTheServiceAndNothingIsLostOnTheWay) {
    FoundAndOpen();
    fingers.Tap("Edit");
    Pass(0.5f);
    fingers.Tap("Save");
    EXPECT_EQ(Saved(), "No changes to save!");

    edit.descriptionInput->input->Focus();
    // The line break is there on purpose: the service is to store it as a backslash and an n, and
    // the form must show it as a break again after saving.
    edit.descriptionInput->input->Type("We fly\nat night.");
    page.EditAddNewRank();
    fingers.Tap("Save");
    EXPECT_EQ(Saved(), "You have 1 errors to address before saving!") << "the new rank has no name";
    // A new clan has two ranks, so the added one is at index 2.
    edit.clanRanks[2]->nameInput->input->Focus();
    edit.clanRanks[2]->nameInput->input->Type("Driver");
    edit.clanRanks[2]->nameInput->input->Leave();
    // The rank must be selected before a permission is added, since the permission goes to the
    // selected one.
    edit.ranksDropdown->Change(2);
    page.EditAddPermission();
    EXPECT_EQ(edit.clanRanks[2]->permissionsText->Text(), "Invite");
    page.EditSelectFocusTeam(2);

    // Two ways to fail. A reason after the comma is shown beside the form, which stays open; an
    // answer that cannot be understood takes the place of the form as a connection error. Neither
    // may cost him what he has typed.
    for (const auto &[answer, said, beside] : {std::tuple("0,Not now!", "", "Not now!"),
             {"7", "Connection error!\nNo internet or something went wrong!\nSorry for that, try again later!", ""}}) {
        service.Answer("saveclanedit.php", answer);
        fingers.Tap("Save");
        WaitUntil([&] { return !page.saveRoutine; });
        EXPECT_EQ(Said(), said);
        EXPECT_EQ(Saved(), beside);
        fingers.Tap("Edit");
        Pass(0.3f);
    }
    services::Clans::Changes changes;
    changes.motto = "<size=900>By night";
    ASSERT_EQ(records.clans.Edit(himself, clan, changes), "");
    // Somebody else's edit has to arrive while his own is unsaved. He is told about it, and his
    // description must still be in the form.
    WaitUntil([&] { return page.shownClan->motto == changes.motto; });
    Pass(1);
    EXPECT_EQ(Saved(), "Somebody else has changed the clan meanwhile!");
    EXPECT_EQ(edit.descriptionInput->input->Text(), "We fly\nat night.");

    service.AnswerAsUsual("saveclanedit.php");
    fingers.Tap("Save");
    WaitUntil([&] { return !page.saveRoutine; });
    EXPECT_EQ(Saved(), "Saved successfully!");
    const WebScripts::Form sent = service.Received("saveclanedit.php").back();
    // He has not touched the name, so it is not sent; otherwise his saving could undo a change
    // that another has made to it meanwhile.
    EXPECT_FALSE(sent.contains("clanName"));
    EXPECT_EQ(records.clans.Find(clan)->description, "We fly\\nat night.");
    EXPECT_EQ(records.clans.Find(clan)->focus, 2);
    ASSERT_EQ(records.clans.Ranks(clan).size(), 3u);
    EXPECT_EQ(records.clans.Ranks(clan)[2].name, "Driver");
    // The one permission that was added, shown as Invite in the form, is stored as 1.
    EXPECT_EQ(records.clans.Ranks(clan)[2].rights, 1);
    EXPECT_EQ(edit.descriptionInput->input->Text(), "We fly\nat night.");
    // The working copy must be gone after a successful save, or the next edit would start from an
    // outdated state.
    EXPECT_FALSE(page.editCopy);
}

TEST_F(ClansTest, WhoeverComesBackFindsThePageAsHeLeftIt) {
    // Escape leads out of the online menu to the main one, and two taps lead back. The menu is not
    // loaded anew, so page and edit remain valid.
    const auto leaveAndReturn = [&] {
        Press("Escape");
        EXPECT_TRUE(fingers.Shows("Robbers"));
        fingers.Tap("Play online");
        Pass(1);
        fingers.Tap("Clan");
        Pass(0.3f);
    };
    Leader("Eve", "BAT");
    fingers.Tap("Clan");
    page.ShowCreateClan();
    page.panels.createClan.nameInput->input->Set("Night Owls");
    leaveAndReturn();
    EXPECT_TRUE(fingers.Shows("Create"));
    EXPECT_EQ(page.panels.createClan.nameInput->input->Text(), "Night Owls");

    // The slow service keeps the request open while he looks at the games, so that returning shows
    // the notice of waiting and not the form.
    service.Feel(WebScripts::Mood::Slow);
    Found("Night Owls", "BAT");
    fingers.Tap("Games");
    fingers.Tap("Clan");
    EXPECT_EQ(Said(), "The clan is being set up...\nPlease wait!");
    fingers.Tap("Games");
    service.Feel(WebScripts::Mood::Well);
    // The refusal arrives while another page is open. It has to be kept until he comes back, or he
    // would never learn why there is no clan.
    WaitUntil([&] { return !page.webRoutine; });
    fingers.Tap("Clan");
    EXPECT_EQ(Said(), "This tag is taken!");

    FoundAndOpen();
    fingers.Tap("Edit");
    Pass(0.5f);
    edit.mottoInput->input->Focus();
    edit.mottoInput->input->Type("By night");
    edit.mottoInput->input->Leave();
    leaveAndReturn();
    EXPECT_EQ(edit.mottoInput->input->Text(), "By night");
    // An empty answer makes the reload fail, and the newcomer gives the client a reason to reload.
    // The form with the unsaved motto must outlive this.
    service.Answer("loadclaninfo.php", "");
    Newcomer("Bob");
    WaitUntil(
        [&] { return !service.Received("loadclaninfo.php").empty() && MPMainMenu::Instance->clanUpdatesCount > 0; });
    Pass(2);
    EXPECT_TRUE(edit.mainPanel->IsActiveInTree()) << "a reload that fails leaves him his form";
    service.AnswerAsUsual("loadclaninfo.php");

    service.Answer("saveclanedit.php", "0,Not now!");
    service.Feel(WebScripts::Mood::Slow);
    fingers.Tap("Save");
    // He leaves before the refusal arrives. Nobody saw it beside the form, so on his return it
    // stands in the place of the panel, and Edit leads to the motto he typed.
    fingers.Tap("Leaderboards");
    service.Feel(WebScripts::Mood::Well);
    WaitUntil([&] { return !page.saveRoutine; });
    fingers.Tap("Clan");
    EXPECT_EQ(Said(), "Not now!");
    fingers.Tap("Edit");
    EXPECT_EQ(edit.mottoInput->input->Text(), "By night");

    service.AnswerAsUsual("saveclanedit.php");
    service.Feel(WebScripts::Mood::Slow);
    fingers.Tap("Save");
    // This time he is back before the answer comes, so he sees that it is being saved and then the
    // result beside the form.
    leaveAndReturn();
    EXPECT_EQ(Said(), "Saving...\nPlease wait!");
    service.Feel(WebScripts::Mood::Well);
    WaitUntil([&] { return !page.saveRoutine; });
    EXPECT_EQ(Saved(), "Saved successfully!");

    edit.mottoInput->input->Focus();
    // Typing adds to what is there, so the motto grows from "By night" to "By night, by day".
    edit.mottoInput->input->Type(", by day");
    fingers.Tap("Save");
    Press("Escape");
    // The save must finish although he has left the online menu, and its result has to wait for
    // him there.
    WaitUntil([&] { return !page.saveRoutine; });
    fingers.Tap("Play online");
    Pass(1);
    fingers.Tap("Clan");
    EXPECT_EQ(Said(), "Saved successfully!");
    // After five seconds the message has done its duty; opening the form again must not repeat it.
    Pass(5);
    fingers.Tap("Edit");
    EXPECT_EQ(Saved(), "");
    EXPECT_EQ(edit.mottoInput->input->Text(), "By night, by day");
}

TEST_F(ClansTest, MembersComeRiseAndGo) {
    FoundAndOpen();
    // With 40 and 300 kills they stand on either side of the player's 126, so the order by merit
    // differs from the order by rank.
    const int bob = Newcomer("Bob", 40), eve = Newcomer("Eve", 300);
    WaitUntil([&] { return page.shownClan->members.size() == 3; });
    Pass(1); // the keys have come up
    fingers.Tap("Members");
    Pass(1);
    fingers.Tap("Total");
    // The two lists hold the same people in different orders: by total Eve leads with 300, by rank
    // the leader does.
    EXPECT_EQ(page.memberRows[2][0].memberId, eve) << "the best first";
    EXPECT_EQ(page.memberRows[0][0].memberId, himself) << "the leader first";

    ClanMembers &members = *MPMainMenu::Instance->clanMembers;
    MPFriendInfoDialog &dialog = *MPMainMenu::Instance->friends->friendInfoDialog;
    page.GetMemberRow(bob)->InfoButtonPressed();
    Pass(0.5f);
    members.ShowKickConfirmation();
    // The signs & and = separate the fields of a web form. If they were not encoded, the reason
    // would end after "Loud ".
    dialog.kickReason->Set("Loud & late=2");
    // The promotion moves Eve in the list while the dialog about Bob is open. The selection must
    // hold on to the person and not to the row, or the wrong one would be removed.
    records.clans.SetRank(himself, eve, 1, true); // meanwhile: the rows change places
    Pass(20);
    // The pointer is followed in the next line, so the test stops here if the selection was lost.
    ASSERT_TRUE(members.selectedClanMember);
    EXPECT_EQ(members.selectedClanMember->memberId, bob) << "he is still meant";
    members.ConfirmClanOption(ClanMembers::Kick);
    WaitUntil([&] { return !members.clanActionRoutine; });
    EXPECT_EQ(records.clans.KickReason(bob), "Loud & late=2");
    WaitUntil([&] { return page.shownClan->members.size() == 2; });
    Pass(1);
    EXPECT_FALSE(page.GetMemberRow(bob));

    members.ShowLeaveClanDialog();
    fingers.Tap("Leave");
    WaitUntil([&] { return !members.leaveClanRoutine; });
    // The number 0 stands for being in no clan.
    EXPECT_EQ(records.clans.ClanOf(himself), 0);
    EXPECT_TRUE(page.panels.noClan.panel->IsActiveInTree());
}

TEST_F(ClansTest, WhoGoesOnWhileHeLeavesHisClanIsNotCalledBack) {
    FoundAndOpen();
    MPMainMenu::Instance->clanMembers->LeaveClanConfirm();
    // He opens another page before the answer to his leaving is there. The routine still has to
    // finish, but it must not bring the clan page back to the front.
    MPMainMenu::Instance->ShowPage(MPMainMenu::OfGames);
    WaitUntil(
        [&] { return records.clans.ClanOf(himself) == 0 && !MPMainMenu::Instance->clanMembers->leaveClanRoutine; });
    EXPECT_FALSE(page.clanPage->IsActive());
}

TEST_F(ClansTest, EachRemovalIsToldOnceWithItsOwnReason) {
    // Two rounds with different clans and reasons: a reason kept from the first removal would show
    // up in the second.
    for (const auto &[name, tag, reason] : {std::tuple("Eve", "BAT", "Too loud."), {"Mia", "FOX", "Too late."}}) {
        const int leader = Leader(name, tag);
        std::string about = "We rob the bank every Friday.";
        // Twelve more sentences make the description long enough to need a good deal of room on
        // the page.
        for (int sentence = 0; sentence < 12; ++sentence)
            about += " Newcomers are welcome.";
        records.clans.Edit(leader, records.clans.ClanOf(leader), {.description = about, .publicDescription = true});
        ASSERT_EQ(records.clans.Join(himself, leader), "");
        fingers.Tap("Games");
        // He is taken in while he looks at the games, so the client has to learn of it before the
        // clan page is opened.
        WaitUntil([] { return MPClient::Instance->myClanInfo->clanId != 0; });
        Pass(3);
        fingers.Tap("Clan");
        WaitUntil([&] { return page.panels.clanInfo.panel->IsActiveInTree(); });
        const ClanPanels::ClanInfoPanel &info = page.panels.clanInfo;
        // Positions get smaller downwards. A description at -100 with a height of 80 ends at -180,
        // and the figures have to begin below that.
        EXPECT_LT(info.teamStatsRect->AnchoredPosition().y,
            info.clanDescriptionRect->AnchoredPosition().y - info.clanDescriptionText->PreferredHeight())
            << "the figures hide the end of what the clan says";
        ASSERT_EQ(records.clans.Kick(leader, himself, reason), "");
        WaitUntil([&] { return page.panels.kickMessage.panel->IsActiveInTree(); });
        EXPECT_EQ(page.panels.kickMessage.kickReasonText->Text(), reason);
        fingers.Tap("Continue");
        // Forty seconds give the client time for further updates; the notice he has confirmed must
        // not come up again.
        Pass(40);
        EXPECT_TRUE(page.panels.noClan.panel->IsActiveInTree());
    }
}

TEST_F(ClansTest, DamagedAnswersAreSaidAndAskedForAgain) {
    FoundAndOpen();
    constexpr const char *Wrong = "Something went wrong!\nPlease try again later!";
    // The answers go wrong in different ways: a member count that does not match the list, data
    // that breaks off in the middle of a name, no content at all. The last one is no damage but a
    // sentence from the service, which is to be shown as it stands.
    for (const auto &[answer, said] :
        {std::pair(R"(1337{"clanId":1,"member_count":2,"membersInfo":[],"rankNames":["A"]})", Wrong),
            {R"(1337{"clanId":1,"member_count":1,"membersInfo":["1,2,Ada,3,4"],"rankNames":["A"]})", Wrong},
            {R"(1337{"clanId":2,"rankNames":["A"]})", Wrong}, {"1337{\"clanId\":1,\"name\":\"Nig", Wrong}, {"", Wrong},
            {"1338The owls, they sleep.", "The owls, they sleep."}}) {
        service.Answer("loadclaninfo.php", answer);
        // Without this the page would show the details that it already has and would not ask the
        // service.
        page.shownClan->detailsLoaded = false;
        page.Show(clan);
        WaitUntil([&] { return !page.updatesRoutine; });
        EXPECT_EQ(Said(), said) << answer;
        Pass(1);
        EXPECT_EQ(Said(), said) << "one has time to read it";
    }
    service.AnswerAsUsual("loadclaninfo.php");
    // Nothing is tapped here: the page has to ask again by itself until a sound answer lets it
    // show the clan.
    WaitUntil([&] { return page.panels.clanInfo.panel->IsActiveInTree(); });
}

TEST_F(ClansTest, BoardsAreLoadedOnceAndAgainAfterAFailure) {
    FoundAndOpen();
    Leaderboards &boards = *MPMainMenu::Instance->leaderboards;
    service.Feel(WebScripts::Mood::BreaksOff);
    fingers.Tap("Leaderboards");
    Pass(3);
    // After a failure the board still shows its loading text. Leaving the page and opening it
    // again, as below, has to start a new attempt.
    EXPECT_TRUE(boards.richestTopElements.loadingText->IsActiveAndEnabled());
    service.Feel(WebScripts::Mood::Well);
    fingers.Tap("Games");
    fingers.Tap("Leaderboards");
    fingers.Tap("Top clans");
    WaitUntil([&] { return boards.topClansLoaded; });
    // The values stand in one text, a line for each place, so the first four characters are the
    // player's own 126 and the line's end.
    EXPECT_EQ(boards.topRobbersValues[1].substr(0, 4), "126\n");
    ASSERT_EQ(boards.clanRows[0].Count(), 1u);
    ClanRowInfo &row = boards.clanRows[0][0];
    EXPECT_EQ(row.clanName->Text(), "1. <color=#FFFFFF>[OWL]</color> Night Owls");
    fingers.Tap("Games");
    fingers.Tap("Leaderboards");
    Pass(10);
    // The page has been opened again and given ten seconds, yet the board that was loaded must not
    // have been requested a second time.
    EXPECT_EQ(service.Received("loadclanstop.php").size(), 1u);
    row.InfoButtonPressed();
    Pass(1);
    EXPECT_TRUE(page.panels.clanInfo.panel->IsActiveInTree());
}

}
