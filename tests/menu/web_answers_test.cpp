/*
 * Sends stored answers of the web scripts to a running online menu and compares what the game then
 * holds or shows with the outcomes noted beside each answer. Plays() knows, per script, how to
 * bring the game to the point before a request and how to trigger it; the test loops over plays,
 * stories and answers, and Shown() turns the name of an outcome into text. One menu, client and
 * service serve the whole loop, so a play's prepare step has to clear what earlier answers left
 * behind, such as a loaded flag or the shown clan.
 */
#include "content/scenes/online_menu.h"
#include "engine/device.h"
#include "engine/text.h"
#include "engine/time.h"
#include "menu/clan_members.h"
#include "menu/friends_page.h"
#include "menu/leaderboards.h"
#include "menu/loading_screen.h"
#include "menu/main_menu.h"
#include "menu/main_menu_clan_page.h"
#include "menu/menu_input_field.h"
#include "menu/mp_friend_info_dialog.h"
#include "menu/mp_main_menu.h"
#include "multiplayer/mp_property_owners.h"
#include "multiplayer/online.h"
#include "services/web_scripts.h"
#include "support/web_stories.h"

namespace game {

using services::WebScripts;

/// The answers of web_examples.txt, sound, cut and damaged ones, and what the game makes of them: clans, boards and
/// owners. The list, friends and the account have tests of their own.
class WebAnswersTest : public OnlineTest {
protected:
    // The address and the first two answers are in place before the online menu is switched on, so
    // that what it asks on waking finds them.
    WebAnswersTest() {
        client->db_Address = service.Address();
        player->multiplayerLoggedIn = true;
        player->multiplayerId = 1;
        player->multiplayerUid = "5f0c2e77";
        player->multiplayerStats->robberKills = 126;
        SceneObject &loading = New("loading"), &home = New("home");
        loading.SetActive(false);
        home.SetActive(false);
        controller->loading = loading.Add<LoadingScreen>();
        controller->loading->loadingText = dialog->messageText;
        owners = &New("owners").Add<MPPropertyOwners>();
        service.Answer("client_login.php", "(valid=1337)(id=1)(robber_kills=126)");
        service.Answer("masterserver.php", ListWithClan("0,0,0"));
        SceneObject &online = content::MakeOnlineMenu(Scenes::Main(), home.Add<MainMenu>());
        menu = online.Get<MPMainMenu>();
        online.SetActive(true);
        Pass(1);
    }

    // A list with one server. The clan part stands before the last three fields and varies in
    // length: "0,0,0" is three fields and Owls is ten, so a wrong count there would shift what
    // follows it.
    static std::string ListWithClan(const std::string &clan) {
        return "1337,0,1,1,1,Night drive,1,24,Freeroam,127.0.0.1,7700,0,0,0,6,4,500,10000,256,10,0,0,0,0," + clan +
               ",0,1798761600,0";
    }
    // Moves to the games page first, so a play that then opens the clan page really changes pages.
    // The new list has to be set before OnAccountChange, and Pass(8) leaves time for it to arrive.
    void Refresh(const std::string &clan) {
        menu->ShowPage(MPMainMenu::OfGames);
        service.Answer("masterserver.php", ListWithClan(clan));
        menu->OnAccountChange();
        Pass(8);
    }

    static constexpr const char *Owls = "1,2,1,OWL,FFFFFF,2,1,2,0,1";
    static constexpr int Bob = 2; // his member
    // Takes the first answer of the first loadclaninfo.php story as the sound one, so that story
    // must stay in front and must list Bob, whose row the clanmemberaction.php play looks up.
    // Clearing shownClan keeps the page from starting with the clan of an earlier answer.
    void OpenOwnClan() {
        service.Answer("loadclaninfo.php", WebStoriesOf("loadclaninfo.php").front().answers.front().text);
        MainMenuClanPage::shownClan.reset();
        Refresh(Owls);
        menu->ShowPage(MPMainMenu::OfClan);
        Pass(2);
    }

    // prepare may send requests of its own, as these are not counted; send must lead to exactly
    // one request to `script`.
    struct Play {
        const char *script;
        std::function<void()> prepare, send;
    };
    /// How the game comes to send each of them.
    std::vector<Play> Plays() {
        MainMenuClanPage &clans = *menu->clanPage;
        // The functions below run after Plays() has returned. toClan is a local, so the one that
        // calls it holds a copy; clans refers to the page itself, which outlives the call.
        const auto toClan = [&] { menu->ShowPage(MPMainMenu::OfClan); };
        return {
            {"createclan.php",
                [&, toClan] {
                    Refresh("0,0,0");
                    toClan();
                    clans.ShowCreateClan();
                    clans.panels.createClan.nameInput->input->Set("Night Owls");
                    clans.panels.createClan.tagInput->input->Set("OWL");
                },
                [&] { clans.CreateClanPressed(); }},
            {"loadclaninfo.php",
                [this] {
                    // With a clan still in shownClan, opening the page could do without the
                    // request that this play waits for.
                    MainMenuClanPage::shownClan.reset();
                    Refresh(Owls);
                },
                toClan},
            {"getkickreason.php", [this] { Refresh("0,-1,0"); }, toClan},
            {"leaveclan.php", [this] { Refresh(Owls); }, [this] { menu->clanMembers->LeaveClanConfirm(); }},
            {"loadtop.php",
                [this] {
                    // Leaves the page, stops a routine that may still run and clears both flags,
                    // so that opening the leaderboards starts loading from the beginning.
                    menu->ShowPage(MPMainMenu::OfGames);
                    Leaderboards &boards = *menu->leaderboards;
                    boards.leaderboardRoutine.Stop();
                    boards.topPlayersLoaded = boards.topClansLoaded = false;
                },
                [this] { menu->ShowPage(MPMainMenu::OfLeaderboards); }},
            {"propertyowners.php",
                [this] {
                    owners->houseOwners.clear();
                    owners->businessOwners.clear();
                    // Puts the announced count one ahead of the loaded one, for instance 4 against
                    // 3, so the owners count as outdated and are asked for again.
                    owners->SetUpdates(owners->loadedUpdates + 1);
                },
                [this] { owners->RequestUpdatedOwners(); }},
            {"loadclaninfobasic.php",
                [this] {
                    ClanInfo listed;
                    listed.clanId = 1;
                    client->clanList = {};
                    client->clanList.AddOrUpdateClan(listed);
                    Pass(5);
                },
                [this] { client->StartFetchingClanInfoBasic(1); }},
            {"loadclanstop.php",
                [this] {
                    menu->ShowPage(MPMainMenu::OfGames);
                    Leaderboards &boards = *menu->leaderboards;
                    boards.leaderboardRoutine.Stop();
                    // The players' board is marked as loaded, so that only the clans' board is
                    // left to ask for; the loadtop.php play clears both flags instead.
                    boards.topPlayersLoaded = true;
                    boards.topClansLoaded = false;
                },
                [this] {
                    menu->ShowPage(MPMainMenu::OfLeaderboards);
                    menu->leaderboards->ShowLeaderboard(Leaderboards::Clans);
                }},
            {"saveclanedit.php",
                [&, this] {
                    OpenOwnClan();
                    clans.EditSelectFocusTeam(2);
                },
                [&] { clans.EditClanSave(); }},
            {"clanmemberaction.php", [this] { OpenOwnClan(); },
                [&] {
                    // A failed ASSERT leaves only this function. The test goes on, waits for the
                    // request in vain and reports that too.
                    ASSERT_TRUE(clans.GetMemberRow(Bob));
                    menu->clanMembers->ShowClanMember(*clans.GetMemberRow(Bob));
                    menu->clanMembers->ConfirmClanOption(ClanMembers::Demote);
                }},
        };
    }

    // Fills the whole map on each call, whichever name is wanted, so values that may be absent
    // need a default first: without a shown clan, a second member or a clan row, a default object
    // or empty text is used instead of reading past the end.
    std::string Shown(const std::string &what) {
        const ClanInfo none, &clan = MainMenuClanPage::shownClan ? *MainMenuClanPage::shownClan : none;
        const auto member = [&](std::size_t i) { return i < clan.members.size() ? clan.members[i] : ClanMember(); };
        const ClanMember first = member(0), second = member(1);
        const MainMenuClanPage &page = *menu->clanPage;
        const Leaderboards &boards = *menu->leaderboards;
        const auto found1 = client->clanList.FindClanById(1);
        const ClanInfo listed = found1 ? *found1 : none;
        const ClanRowInfo *clanRow = boards.clanRows[0].Count() ? &boards.clanRows[0][0] : nullptr;
        const std::map<std::string, std::string> names{
            {"friendInfoDialog.messageText", menu->friends->friendInfoDialog->messageText->Text()},
            {"messageText", menu->messageText->Text()},
            {"clanUpdatesCount", ToText(menu->clanUpdatesCount)},
            {"myClanInfo.summaryReceived", ToText(int{client->myClanInfo->summaryReceived})},
            {"myClanInfo.updates", ToText(client->myClanInfo->updates)},
            {"clanPage.panels.edit.saveError", page.panels.edit.saveError->Text()},
            {"clan.detailsLoaded", ToText(int{listed.detailsLoaded})},
            {"clan.updates", ToText(listed.updates)},
            {"clan.motto", listed.motto},
            {"clan.description", listed.description},
            {"clan.robberLevel", ToText(listed.robberLevel)},
            {"topClansLoaded", ToText(int{boards.topClansLoaded})},
            {"clanName", clanRow ? clanRow->clanName->Text() : ""},
            {"clanLevel", clanRow ? clanRow->clanLevel->Text() : ""},
            {"robberStats", clanRow ? clanRow->robberStats->Text() : ""},
            {"copStats", clanRow ? clanRow->copStats->Text() : ""},
            {"clanPage.pleaseWaitText", page.pleaseWaitText->Text()},
            {"clanPage.panels.kickMessage.kickInfoText", page.panels.kickMessage.kickInfoText->Text()},
            {"clanPage.panels.kickMessage.kickReasonText", page.panels.kickMessage.kickReasonText->Text()},
            {"clanPage.panels.clanLog.contentText", page.panels.clanLog.contentText->Text()},
            {"myClanInfo.clanId", ToText(client->myClanInfo->clanId)},
            {"shownClan.detailsLoaded", ToText(int{clan.detailsLoaded})},
            {"shownClan.totalLevel", ToText(clan.totalLevel)},
            {"shownClan.rankCount", ToText(clan.rankCount)},
            {"shownClan.robberMoneyMonth", ToText(clan.robberMoneyMonth)},
            {"shownClan.copMonthMoneyClans", ToText(clan.copMonthMoneyClans)},
            {"shownClan.members[1].name", second.name},
            {"shownClan.members[1].copKillsMonth", ToText(second.copKillsMonth)},
            {"shownClan.members[1].currentServer", ToText(second.currentServer)},
            {"shownClan.members[0].rank", ToText(first.rank)},
            {"shownClan.members[0].orderKey", ToText(first.orderKey)},
            {"shownClan.members[0].robberKills", ToText(first.robberKills)},
            {"shownClan.members[0].copMoney", ToText(first.copMoney)},
            {"shownClan.members[0].robberKillsClans", ToText(first.robberKillsClans)},
            {"shownClan.members[0].copMoneyClans", ToText(first.copMoneyClans)},
            {"shownClan.members[0].robberKillsMonth", ToText(first.robberKillsMonth)},
            {"shownClan.members[0].copMoneyMonth", ToText(first.copMoneyMonth)},
            {"shownClan.members[0].robberMonthKillsClans", ToText(first.robberMonthKillsClans)},
            {"shownClan.members[0].copMonthMoneyClans", ToText(first.copMonthMoneyClans)},
            {"shownClan.members[0].secondsSinceActive", ToText(first.secondsSinceActive)},
            {"shownClan.members[0].currentServer", ToText(first.currentServer)},
            {"topPlayersLoaded", ToText(int{boards.topPlayersLoaded})},
            {"richestNames[0]", boards.richestNames[0]},
            {"richestValues[0]", boards.richestValues[0]},
            {"richestValues[1]", boards.richestValues[1]},
            {"topRobbersValues[1]", boards.topRobbersValues[1]},
            {"topCopsNames[0]", boards.topCopsNames[0]},
            {"IsOwnersUpdated", ToText(int{owners->IsOwnersUpdated()})},
            {"GetPropertyOwnerName(1, 2)", owners->GetPropertyOwnerName(1, 2)},
            {"GetPropertyOwnerName(2, 0)", owners->GetPropertyOwnerName(2, 0)},
            {"GetPropertyValue(1, 0)", ToText(owners->GetPropertyValue(1, 0))},
            {"GetPropertyValue(1, 2)", ToText(owners->GetPropertyValue(1, 2))},
            {"GetPropertyValue(2, 0)", ToText(owners->GetPropertyValue(2, 0))},
            {"GetPropertyMinimumOffer(1, 2)", ToText(owners->GetPropertyMinimumOffer(1, 2))},
            {"GetPropertyOwnerTeam(1, 2)", ToText(owners->GetPropertyOwnerTeam(1, 2))},
        };
        // A misspelt name in the examples yields "no such name", which then differs from the
        // expected value, so it fails instead of being passed over.
        const auto found = names.find(what);
        return found == names.end() ? "no such name" : found->second;
    }

    WebScripts service;
    MPMainMenu *menu = nullptr;
    MPPropertyOwners *owners = nullptr;
};

TEST_F(WebAnswersTest, EachLeavesTheGameAsDescribed) {
    for (const Play &play : Plays())
        for (const WebStory &story : WebStoriesOf(play.script))
            for (const WebStory::Answer &answer : story.answers) {
                if (answer.then.empty()) continue;
                SCOPED_TRACE(
                    fmt::format("{} answers {}", play.script, answer.none ? "nothing" : answer.text.substr(0, 150)));
                // prepare comes before the answer is set and before the requests are counted, so
                // its own requests neither receive the answer under test nor count as the one
                // awaited.
                play.prepare();
                service.Answer(play.script, answer.text);
                if (answer.none) service.Feel(WebScripts::Mood::BreaksOff);
                const std::size_t before = service.Received(play.script).size();
                play.send();
                // Waits up to 300 frames of 0.1 seconds, 30 seconds of game time, and stops at the
                // first request. Pass(1) below then lets the answer arrive and take effect.
                for (int i = 0; i < 300 && service.Received(play.script).size() == before; i++)
                    PassFrame(0.1f);
                EXPECT_EQ(service.Received(play.script).size(), before + 1) << "requests";
                Pass(1);
                // The service must work again before the next prepare, which needs its answers.
                service.Feel(WebScripts::Mood::Well);
                for (auto [what, value] : answer.then) {
                    // Names and values were parted at the first blank. "GetPropertyOwnerName(1, 2)
                    // Max" arrives as "GetPropertyOwnerName(1," and "2) Max"; the bracket is at 1,
                    // so "2)" goes back to the name and the value is cut from 3, "Max". With
                    // nothing after the bracket, min stops the cut at the end and the value is
                    // empty.
                    if (what.ends_with(",")) { // a name with a blank in it
                        const std::size_t end = value.find(')');
                        what += " " + value.substr(0, end + 1);
                        value = value.substr(std::min(end + 2, value.size()));
                    }
                    EXPECT_EQ(Shown(what), value) << what;
                }
            }
}

}
