/*
 * Walks through signing in, a transfer code and the question before deletion, with the client
 * pointed at a WebScripts object that lives only as long as the one function here. The player is
 * logged out before and after, so the station begins without an account and ends without one.
 */
#include "content/tour/road.h"
#include "content/tour/tour.h"

#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/scene.h"
#include "menu/mp_main_menu.h"
#include "multiplayer/mp_client.h"
#include "services/records.h"
#include "services/web_scripts.h"

/// The online account, and the player's own figures.
namespace content {

using namespace game;

namespace {

void LookAtAccount(Tour &tour) {
    services::WebScripts service;
    // Sets the new address and hands back the old one in a single step; the old one is kept for
    // the end.
    const std::string before = std::exchange(MPClient::Instance->db_Address, service.Address());
    GoHome(tour);
    PlayerData::Instance->ForceMultiplayerLogout();
    tour.Tap("Play online");
    tour.WaitUntil("the keys", 60, [&] { return tour.Shows("Own statistics"); });
    MPPlayerStats &stats = *PlayerData::Instance->multiplayerStats;
    stats.robberMoney = 212450, stats.robberKills = 143, stats.copKills = 68;
    stats.robberHousesValue = 1250000, stats.robberBusinessesValue = 450000, stats.copHousesValue = 96000;
    // Only the even places get 30. The odd ones keep what they had, so both kinds stand side by
    // side on the page.
    for (std::size_t weapon = 0; weapon < stats.robberWeapons.size(); weapon += 2)
        stats.robberWeapons[weapon] = 30;
    tour.Tap("Own statistics");
    tour.Wait(0.3f);
    tour.Picture("own-statistics", "what he has reached for both teams");
    tour.Tap("Account");
    tour.Wait(0.3f);
    tour.Picture("account", "four matters of the account");
    // A slow answer leaves time for the picture of the locked screen. The mood must change back
    // before the wait below, which gives up after 30.
    service.Feel(services::WebScripts::Mood::Slow);
    tour.Tap("Sign In");
    tour.Wait(0.1f);
    tour.Picture("signs-in", "nothing can be pressed meanwhile");
    service.Feel(services::WebScripts::Mood::Well);
    tour.WaitUntil("the sign-in", 30, [&] { return tour.Shows("Transfer account"); });
    tour.Picture("signed-in", "he is signed in");
    tour.Tap("Transfer account");
    tour.Wait(0.1f);
    tour.Picture("transfer", "a code for another device, or of another device");
    tour.Tap("Get a code");
    tour.Wait(2);
    tour.Picture("code", "the code");
    tour.Tap("Delete account");
    tour.Wait(0.1f);
    tour.Picture("delete-account", "a question before everything is lost");
    tour.Tap("Cancel");
    tour.Tap("Games");
    tour.Tap("Back to the main menu");
    tour.Wait(0.6f);
    // The service dies when this function returns, so the client must not go on holding its
    // address.
    MPClient::Instance->db_Address = before;
    PlayerData::Instance->ForceMultiplayerLogout();
}

const Tour::Station account{872, "account", LookAtAccount};

}

}
