/*
 * Shows the online menu without the real service: a small web service inside the program answers
 * with a made-up list of games, friends and blocked players. PlayOnlineMenu points the client at
 * it, walks through the tabs and dialogs, and puts the old address back. ListOfMany writes the
 * answer as one line of fields separated by commas, with the number of records ahead of each
 * group.
 */
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/scene.h"
#include "menu/mp_main_menu.h"
#include "multiplayer/mp_client.h"
#include "services/web_scripts.h"

/// The online menu: games, friends and blocked players.
namespace content {

using namespace game;

namespace {

/// A list as the service sends it: one region, many servers, friends and blocked players.
std::string ListOfMany(const char *regions) {
    std::string servers;
    // No name may contain a comma, since that would shift every field after it. Percent marks,
    // tags and an overlong name are there to show that a row prints them as plain text and keeps
    // its width.
    const std::array names{"Night drive", "Downtown Heat", "Seaside Cruisers", "Owls only", "Cops %1no cars%2",
        "Mila's friends", "<size=900>Big</size>",
        "A name that is much longer than any row could ever hold and still goes on"};
    int number = 0;
    for (int round = 0; round < 3; ++round)
        for (const char *name : names) {
            ++number;
            // The remainders spread the kinds over 24 servers: 4, 12 and 20 are for clans, 6, 14
            // and 22 are private. Below, 7, 14 and 21 are full with 24 of 24 players, and number
            // 24 is empty.
            const bool clans = number % 8 == 4, isPrivate = number % 8 == 6;
            servers += fmt::format(",{},1,{},{},24,Freeroam,127.0.0.1,7700,{},{},{},6,4,500,10000,256,10,0,0", number,
                name, number % 7 == 0 ? 24 : number % 24, int(isPrivate), int(isPrivate), int(clans));
        }
    std::string friends;
    // Records have two lengths: every third friend has a 7 followed by two clan fields, the others
    // end with 0. The first five are online. The 40 must agree with the count written into the
    // answer below.
    for (int i = 0; i < 40; ++i)
        friends += i % 3 == 0 ? fmt::format(",{},Friend {},{},{},7,OWL,FFAA00", 100 + i, i, i < 5 ? 10 : i * 4000,
                                    i < 5 ? 1 : 0)
                              : fmt::format(",{},Friend {},{},{},0", 100 + i, i, i < 5 ? 10 : i * 4000, i < 5 ? 1 : 0);
    return fmt::format("1337,{},{}{},40{},2,8,35,Tom,Tim,9,50,Eve,Eve,7,12,2,OWL,FFAA00,3,2,2,"
                       "30,5,3,4,1,0,1798761600,0",
        regions, number, servers, friends);
}

void PlayOnlineMenu(Tour &tour) {
    services::WebScripts service;
    service.Answer("masterserver.php", ListOfMany("1,1,Here,40,127.0.0.1,7701"));
    // Must happen before the menu opens and asks for its list. The service lives only as long as
    // this function, so the address is restored at the end.
    const std::string before = std::exchange(MPClient::Instance->db_Address, service.Address());
    GoHome(tour);
    tour.Tap("Play online");
    tour.Wait(1);
    tour.Picture("waits", "the online menu says that one must wait");
    tour.WaitUntil("the list", 20, [] { return MPMainMenu::Instance->masterServerIdle; });
    // Changed only after the first list has arrived, because that one had to bring the region.
    service.Answer("masterserver.php", ListOfMany("0")); // regions are known from now on
    tour.Wait(1);
    tour.Picture("recommended", "recommended games");
    for (const char *tab : {"Public", "Private", "Clans only"}) {
        tour.Tap(tab);
        tour.Wait(0.3f);
        tour.Picture(tab, "games of one kind");
    }
    tour.Tap("Private");
    tour.Wait(0.3f);
    tour.Tap("Game");
    tour.Wait(0.3f);
    tour.Picture("password", "a locked game asks for its password");
    tour.Tap("Back");
    tour.Wait(0.3f);
    tour.Tap("Create game");
    tour.Wait(0.5f);
    tour.Picture("not-signed-in", "why he can't found a game");
    tour.Tap("OK");
    tour.Wait(1);
    tour.Tap("Friends");
    tour.Wait(1);
    tour.Picture("friends", "friends, the last active ones first");
    tour.Tap("Friend");
    tour.Wait(0.3f);
    tour.Picture("friend", "a friend and his game");
    tour.Tap("Unfriend");
    tour.Wait(0.3f);
    tour.Picture("unfriend", "a question before he is no friend any more");
    // Both questions are answered with Cancel, so the lists stay as they are and the service needs
    // no answer for a change.
    tour.Tap("Cancel");
    tour.Wait(0.3f);
    tour.Tap("Back");
    tour.Wait(0.3f);
    tour.Tap("Blocked");
    tour.Wait(0.5f);
    tour.Picture("blocked", "blocked players");
    tour.Tap("Unblock");
    tour.Wait(0.3f);
    tour.Picture("unblock", "a question within the row");
    tour.Tap("Cancel");
    tour.Tap("Games");
    MPClient::Instance->db_Address = before;
}

const Tour::Station OnlineMenuStation(870, "online-menu", PlayOnlineMenu);

}

}
