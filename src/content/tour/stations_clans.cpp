/*
 * Plays a clan member's story in the online menu: without a clan, a failed founding, the boards,
 * membership, editing, and removal by somebody else. The answers are made up here as text and laid
 * out in a WebScripts object by script name, and the client is pointed at that object. PlayClans
 * moves the story on by replacing answers, above all that of masterserver.php, and then waits
 * until the client has noticed. An answer must therefore be in place before the step that makes
 * the client ask for it.
 */
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/scene.h"
#include "engine/ui.h"
#include "menu/clan_members.h"
#include "menu/leaderboards.h"
#include "menu/main_menu_clan_page.h"
#include "menu/menu_input_field.h"
#include "menu/mp_main_menu.h"
#include "multiplayer/mp_client.h"
#include "services/web_scripts.h"

/// Clans and boards in the online menu.
namespace content {

using namespace game;

namespace {

/// No games and friends; the clan's part as given.
std::string ListWith(const std::string &clan) {
    // The clan's part may have a different number of fields: three without a clan, twelve with
    // one. The fields around it stay the same.
    return "1337,0,1,1,1,Night drive,1,24,Freeroam,127.0.0.1,7700,0,0,0,6,4,500,10000,256,10,0,0,0,0," + clan +
           ",0,1798761600,0";
}

// One member as a quoted string of fields parted by commas, so a name must not contain a comma or
// a quotation mark.
std::string Member(int id, int rank, const char *name, int kills, int active) {
    // The figures all follow from the kills, in whole numbers: 1400 kills give 2940000, then 466
    // and 980000, then 140 and 280000. The last field is 1 for an "active" below 30, else 0.
    return fmt::format("\"{0},{1},{2},{0},{3},{4},{5},{6},9,30000,3,15000,{7},{8},{9},{10},3,15000,0,0,{11},{12}\"", id,
        rank, name, kills, kills * 2100, kills / 3, kills * 700, kills / 10, kills * 200, kills / 30, kills * 90,
        active, active < 30 ? 1 : 0);
}

std::string Clan(int himself) {
    // The player himself comes first with rank 1 and must carry his real id, so that the page can
    // tell him from the others.
    std::string members = Member(himself, 1, "Mila_K", 1400, 0);
    int id = 100;
    for (const char *name : {"Captain Oskar", "Amina", "Nox", "Teo 07", "ottilie", "lu_na", "Joris", "<size=900>Big"}) {
        // The ids 100 and 101 get rank 2, the rest 3. Kills fall ever faster, from 900 over 893 to
        // 557 for the eighth, and "active" grows by 12, so only the first three of them stay below
        // 30. The last name carries markup, to show what the list makes of it.
        members += "," + Member(id, id < 102 ? 2 : 3, name, 900 - 7 * (id - 100) * (id - 100), (id - 100) * 12);
        ++id;
    }
    // The count of 9 is the player and the eight names above; change both together. Four
    // backslashes here become two in the text, and reading the JSON leaves one with an n after it,
    // not a line break.
    return "1337{\"clanId\":7,\"name\":\"Nova Runners\",\"motto\":\"Fast in, faster out\","
           "\"description\":\"We rob the bank every Friday.\\\\nNewcomers are welcome.\",\"public_description\":1,"
           "\"tag\":\"NOVA\",\"color\":\"66CCFF\",\"focusTeam\":0,\"public_log\":0,\"member_count\":9,"
           "\"robberKills\":4180,\"robberMoney\":9600000,\"copKills\":1530,\"copMoney\":3100000,\"robberKills_m\":312,"
           "\"robberMoney_m\":1200000,\"copKills_m\":97,\"copMoney_m\":410000,\"robberKillsClans\":900,"
           "\"robberMoneyClans\":9600000,\"copKillsClans\":400,\"copMoneyClans\":3500000,\"membersInfo\":[" +
           members +
           "],\"rankNames\":[\"Captain\",\"Driver\",\"New\"],\"rankPermissions\":[63,3,0],"
           "\"clanLog\":\"12 May 21:04 Joris has joined the clan.\\\\n11 May 18:30 Captain Oskar is Driver now.\"}";
}

// Both boards are six lists in braces, with 8 clans or 40 players each. Commas part the fields as
// well as the entries, so every entry needs the same number of fields.
std::string Boards(bool clans) {
    std::string lists;
    for (int list = 0; list < 6; ++list) {
        lists += "{";
        for (int i = 0; i < (clans ? 8 : 40); ++i) {
            // Falls by 50 with each place and by 7 with each list, so no two lists are alike. The
            // lowest, place 39 of list 5, is 2140 - 1950 - 35 = 155, still above zero.
            const int kills = 2140 - 50 * i - 7 * list;
            if (i > 0) lists += ",";
            // The first clan has the id 7, the same as the player's later clan. Among the players,
            // the first two lists hold larger sums: the top one is 2140 * 4600 = 9844000. Place 3
            // gets a long name to try the width of the row.
            lists += clans ? fmt::format("{},NOVA,66CCFF,Nova Runners {},{},48.5,{},312,1200000,88,300000,4180,"
                                         "9600000,940,300000,97,410000,21,300000,1530,3100000,366,300000",
                                 7 + i, i, kills, i % 3)
                           : fmt::format("Player {}{},{}", i, i == 3 ? " with a very long name" : "",
                                 list < 2 ? kills * 4600 : kills);
        }
        lists += "}";
    }
    return lists;
}

void OpenOnlineMenu(Tour &tour) {
    GoHome(tour);
    tour.Tap("Play online");
    // Waits for the clan's part of the answer, which the "Clan" page needs next.
    tour.WaitUntil("the list", 40, [] { return MPClient::Instance->myClanInfo->summaryReceived; });
    tour.Wait(2);
}

void LookAtBoards(Tour &tour) {
    tour.Tap("Leaderboards");
    tour.Wait(1);
    tour.Picture("players", "the best players of the month");
    tour.Tap("Top clans");
    tour.Wait(1);
    tour.Picture("waits", "clans come later");
    // Clans arrive apart from the players, so the picture before this shows the waiting and this
    // flag ends it.
    tour.WaitUntil("the best clans", 20, [] { return MPMainMenu::Instance->leaderboards->topClansLoaded; });
    tour.Wait(0.5f);
    tour.Picture("clans", "the best clans of the month");
    tour.Tap("Cops");
    tour.Tap("Total");
    tour.Wait(0.3f);
    tour.Picture("clans-cops", "the best cops' clans of all time");
}

void LookAtClan(Tour &tour) {
    tour.Tap("Clan");
    tour.Wait(0.3f);
    tour.Picture("loads", "the clan is asked for");
    // Asks for the id 7 and not merely for an open page, as the page is already visible while it
    // loads.
    tour.WaitUntil("the clan", 20, [] { return MPMainMenu::Instance->clanPage->shownClanId == 7; });
    tour.Wait(0.5f);
    tour.Picture("info", "what the clan has done");
    // Scrolls by setting the place directly, so the picture doesn't depend on how far a drag would
    // glide.
    MPMainMenu::Instance->clanPage->panels.clanInfo.panel->GetBelow<ScrollArea>()->SetPlace({0, 500});
    tour.Wait(0.3f);
    tour.Picture("levels", "both sides and their levels");
    tour.Tap("Members");
    tour.Wait(1);
    tour.Picture("members", "its members, the last active ones first");
    tour.Tap("Look at the member");
    tour.Wait(0.3f);
    tour.Picture("member", "what can be done with a member");
    tour.Tap("Clan options");
    tour.Wait(0.3f);
    tour.Picture("member-options", "ranks and removal");
    tour.Tap("Promote");
    tour.Wait(0.3f);
    tour.Picture("promote", "a higher rank is chosen");
    // Promoting, kicking and leaving are each broken off at the question, so the clan stays as the
    // later steps expect it.
    tour.Tap("Cancel");
    tour.Wait(0.3f);
    tour.Tap("Kick");
    tour.Wait(0.3f);
    tour.Picture("kick", "why he has to go");
    tour.Tap("Cancel");
    tour.Wait(0.3f);
    tour.Tap("Back");
    tour.Tap("Rank");
    tour.Wait(0.3f);
    tour.Picture("members-rank", "by their ranks");
    tour.Tap("Leave clan");
    tour.Wait(0.3f);
    tour.Picture("leave", "a question before one leaves");
    tour.Tap("Cancel");
    tour.Tap("Back to the clan");
    tour.Wait(1);
    tour.Tap("Clan log");
    tour.Wait(0.5f);
    tour.Picture("log", "what has happened in the clan");
}

void ChangeClan(Tour &tour) {
    const ClanPanels::EditPanel &edit = MPMainMenu::Instance->clanPage->panels.edit;
    tour.Tap("Edit");
    tour.Wait(0.5f);
    edit.nameInput->input->Focus();
    // Typed into the focused field, so the sign joins the name that is there; "Save" then brings
    // up the complaint.
    edit.nameInput->input->Type("%");
    tour.Tap("Save");
    tour.Wait(0.3f);
    tour.Picture("mistake", "a sign that no name may have");
    edit.nameInput->input->Erase();
    auto &form = *edit.editPanel->GetBelow<ScrollArea>();
    // The first pair spells out its type, and the others follow it. The numbers are places in the
    // form to scroll to, chosen for what each picture should show.
    for (const auto &[name, place] :
        {std::pair("form-colour", 560.0f), {"form-ranks", 760.0f}, {"form-rights", 1000.0f}}) {
        form.SetPlace({0, place});
        tour.Wait(0.3f);
        tour.Picture(name, "further down in the form");
    }
    MPMainMenu::Instance->clanPage->ShowColorPickerPanel();
    tour.Wait(0.3f);
    tour.Picture("colour", "another colour for the clan");
    tour.Tap("Cancel");
}

void PlayClans(Tour &tour) {
    services::WebScripts service;
    const std::string before = std::exchange(MPClient::Instance->db_Address, service.Address());
    // Laid out before the menu opens, since the client asks for the list on its way there.
    service.Answer("masterserver.php", ListWith("0,0,0"));
    service.Answer("loadtop.php", Boards(false));
    service.Answer("loadclanstop.php", Boards(true));
    OpenOnlineMenu(tour);
    tour.Tap("Clan");
    tour.Wait(0.5f);
    tour.Picture("none", "he is in no clan yet");
    MainMenuClanPage &page = *MPMainMenu::Instance->clanPage;
    page.ShowCreateClan();
    page.panels.createClan.nameInput->input->Set("Harbour Foxes");
    // One letter is refused, so the founding stops at the complaint and no answer to it has to be
    // laid out.
    page.panels.createClan.tagInput->input->Set("F");
    tour.Tap("Create");
    tour.Wait(0.3f);
    tour.Picture("founding", "the tag is too short");
    LookAtBoards(tour);

    // The clan's details come before the list that names the clan; the other way round, the client
    // could ask for them too early.
    service.Answer("loadclaninfo.php", Clan(PlayerData::Instance->GetMultiplayerId()));
    service.Answer("masterserver.php", ListWith("7,3,2,NOVA,66CCFF,9,2,100,5,1,101,12,1"));
    // Nothing is tapped here: the client asks for the list again by itself, and the new clan
    // arrives with it.
    tour.WaitUntil("the list", 40, [] { return MPClient::Instance->myClanInfo->clanId == 7; });
    tour.Wait(3);
    LookAtClan(tour);
    ChangeClan(tour);

    // Again the reason is ready before the list that leads to it. This text isn't JSON, so the two
    // backslashes leave one and an n for the page to deal with.
    service.Answer("getkickreason.php", "1,You were removed from <color=#66CCFF>Nova Runners</color>\\n<size=12>"
                                        "<color=#FF6666>REASON:</color></size>Three weeks away and never a word.");
    // Differs from the start without a clan by the -1 in second place, after which the page is
    // expected to show the reason.
    service.Answer("masterserver.php", ListWith("0,-1,0"));
    tour.WaitUntil("the reason", 40, [&] { return page.panels.kickMessage.panel->IsActive(); });
    tour.Wait(0.3f);
    tour.Picture("removed", "somebody has removed him");
    tour.Tap("Continue");
    tour.Wait(0.3f);
    tour.Tap("Games");
    // The service ends with this function, so the client gets its own address back first.
    MPClient::Instance->db_Address = before;
}

const Tour::Station ClansStation(875, "clans", PlayClans);

}

}
