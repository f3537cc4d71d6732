/*
 * Plays the founder of a private game: he spawns and paints a vehicle, changes settings, promotes,
 * kicks and bans, teleports, films, and at last is kicked himself. Administrate makes the server
 * and a bare client called Max beside the game, so several checks can read the server's own state
 * and not just what the panel shows. The functions share one panel, and Open finds its way to a
 * page whether the step before left the panel open or closed. Max is replaced after each removal,
 * which is why Judge and JoinAsMax take his Ref by reference.
 */
#include "admin/admin_items.h"
#include "admin/admin_panel.h"
#include "admin/movie_camera.h"
#include "content/city/city.h"
#include "content/online_city.h"
#include "content/tour/online.h"
#include "content/tour/road.h"
#include "engine/app.h"
#include "engine/text.h"
#include "engine/ui.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "services/bare_client.h"
#include "services/game_server.h"
#include "ui/map_ui_manager.h"
#include "ui/players_list_row_info.h"
#include "vehicles/vehicle_info.h"

#include <stdexcept>

/// The founder of a private game uses his powers.
namespace content {

using namespace game;
using services::BareClient, services::GameServer;

namespace {

constexpr Vec2 Square{27, 250}; // open ground before the bank

AdminPanel &Panel() { return *AdminPanel::Instance; }

// Leads to a page of the panel. The page's key is named after it, so "Time" taps "Time page"; a
// new page needs a key named in the same way.
void Open(Tour &tour, const char *page) {
    // This key shows only while the panel is open. If it is there, the way over the map is
    // skipped, as "Small map" could not be tapped from inside the panel.
    if (!tour.Shows("Settings page")) {
        tour.Tap("Small map");
        tour.Wait(1.2f); // keys come with the next second
        tour.Tap("Admin");
        tour.Wait(0.3f);
    }
    tour.Tap(std::string(page) + " page");
    tour.Wait(1.2f); // what blinks has come to rest
}

/// Rows have one name: the tour gives this one its own.
void TapRow(Tour &tour, const Rows<PlayersListRowInfo> &rows, int id) {
    // Rows are found by the id they select, not by their place, so the order of the list does not
    // matter. The first match is tapped.
    for (std::size_t i = 0; i < rows.Count(); ++i) {
        SceneObject &row = rows[i].Object();
        if (rows[i].selectId != id) continue;
        row.SetName("This row");
        tour.Tap("This row");
        // The shared name has to come back, or a later call would leave two rows called "This row"
        // and the tap could hit the wrong one.
        row.SetName("Player");
        tour.Wait(0.3f);
        return;
    }
    // Throwing ends the station here, before the next taps act on whichever row was chosen
    // earlier.
    throw std::runtime_error("nobody of that number is in the list");
}

void ChangeSettings(Tour &tour, const GameServer &server) {
    Open(tour, "Settings");
    tour.Picture("settings", "the game's settings");
    tour.Tap("Save");
    tour.Wait(1.2f);
    tour.Picture("unchanged", "nothing to save");
    tour.Drag("Settings form", {0, 400}, 0.3f);
    tour.Wait(1);
    tour.Tap("Hide nicknames");
    tour.Picture("switches", "names are to vanish");
    tour.Tap("Save");
    // Asks the server's own copy, so the wait ends only when the change has really arrived there,
    // not when the switch has moved.
    tour.WaitUntil("the server's new settings", 5, [&] { return server.info.hideNicknames; });

    Open(tour, "Time");
    tour.Hold("Hour", 0.1f, {0.55f, 0});
    tour.Picture("time", "an evening is chosen");
    tour.Tap("Save");
    tour.Wait(1);
    // An hour of 16 or less fails. This too is read from the server, so it proves the saving as
    // well as the dial.
    Expect(server.info.gameTime > 16, "the hour has not changed");
}

void JoinAsMax(Tour &tour, Ref<BareClient> &max) {
    // The old client goes first, so there are never two of him. On the first call the Ref is empty
    // and nothing is destroyed.
    if (max) max->Object().Destroy();
    max = NewOnline<BareClient>("Max", [](BareClient &one) { one.name = "Max"; });
    // The number stays at 0 or below until he has been let in; the functions that look for his row
    // need it.
    tour.WaitUntil("another player", 10, [&] { return max->number > 0; });
    tour.Wait(1.2f); // lists follow once a second
}

void SendAway(Tour &tour, const BareClient &max, const char *key) {
    // Copied before he goes, so that the last wait asks for the number he had in the game,
    // whatever his client holds afterwards.
    const int number = max.number;
    Open(tour, "Kick, ban");
    TapRow(tour, Panel().kickBanPage.rows, number);
    tour.Tap("Kick reason");
    TextInput::Focused()->Type("Blocks the hospital with fire trucks");
    tour.Wait(0.2f);
    // The key's name also names the picture: "Kick" gives "kick" and "Ban" gives "ban", so the two
    // calls don't overwrite each other.
    tour.Picture(ToLower(key), "Max is to leave");
    tour.Tap(key);
    tour.WaitUntil("his leave", 5, [&] { return !MPClient::Instance->playersList->IsPlayerConnected(number); });
    tour.Wait(2);
}

void Judge(Tour &tour, Ref<BareClient> &max) {
    Open(tour, "Admins");
    tour.Tap("Add admin");
    tour.Wait(0.3f);
    TapRow(tour, Panel().adminListPage.rows, max->number);
    tour.Picture("promote", "Max is to become an administrator");
    tour.Tap("Promote");
    tour.Wait(2.2f);
    // Looked for again by number, since the list may have been rebuilt or reordered after the
    // promotion.
    TapRow(tour, Panel().adminListPage.rows, max->number);
    tour.Tap("Demote");
    tour.Wait(2.2f);

    SendAway(tour, *max, "Kick");
    // A kicked player may return, and the ban needs somebody to strike, so a new Max joins in
    // between.
    JoinAsMax(tour, max);
    SendAway(tour, *max, "Ban");
    Open(tour, "Banned");
    tour.Picture("banned", "he can't come back");
    // The banned list is searched for the id 1, not for his player number.
    TapRow(tour, Panel().bannedListPage.rows, 1);
    tour.Tap("Unban");
    tour.Wait(1.5f);
    // Demands an empty list, which holds only as long as nobody else is banned on this server.
    Expect(Panel().bannedListPage.rows.Count() == 0, "he is still banned");
    JoinAsMax(tour, max);
}

void Teleport(Tour &tour) {
    tour.Tap("Close administration");
    tour.Wait(0.5f);
    tour.Tap("Small map");
    tour.Wait(0.5f);
    tour.Drag("Big map", {-330, 0}, 0.5f);
    tour.Wait(0.5f);
    tour.Tap("Add Marker");
    tour.Tap("Close map");
    tour.Wait(0.5f);
    Open(tour, "Teleport");
    tour.Picture("teleport", "the marker waits for somebody");
    // A function and not a value: each use below reads where he stands at that moment, while
    // "before" keeps the place he left.
    const auto place = [] { return player::Place(); };
    const Vec3 before = place();
    TapRow(tour, Panel().teleportPage.rows, MPClient::Instance->myPlayerId);
    const Vec2 marker = MapUIManager::Instance->GetMarkerWorldPosition();
    // Both conditions are needed. A marker 20 away from him would satisfy the second without a
    // teleport, and the first alone would accept a landing anywhere else.
    tour.WaitUntil("his arrival", 10,
        [&] { return Distance(place(), before) > 30 && glm::distance(city::FromAbove(place()), marker) < 30; });
    tour.Wait(3);
    // The marker has no height, so the ground's height at his place is compared with his own; 2
    // either way is allowed once the wait has let him settle.
    Expect(std::abs(place().y - city::TheCity().HeightAt(city::FromAbove(place()))) < 2,
        "he does not stand on the ground");
    tour.Tap("Close administration");
    tour.Wait(0.5f);
    tour.Picture("teleported", "he stands at the marker");
}

/// Tablets are nearly square, phones long.
void LookOnOtherScreens(Tour &tour) {
    const int width = App::ScreenWidth(), height = App::ScreenHeight();
    for (const auto &[name, wide, high] : {std::tuple{"phone", 1600, 720}, {"tablet", 1024, 768}}) {
        App::SetScreenSize(wide, high);
        for (const char *page : {"Settings", "Time", "Spawn", "Film"}) {
            Open(tour, page);
            tour.Picture(fmt::format("{}-{}", ToLower(page), name), "the page on that screen");
        }
    }
    // The size belongs to the whole app, so the steps and stations after this one would otherwise
    // run on the tablet's screen.
    App::SetScreenSize(width, height);
    tour.Wait(0.2f);
}

/// The game belongs to Max now.
void BeSentAway(Tour &tour, GameServer &server, BareClient &max) {
    const int himself = MPClient::Instance->myPlayerId;
    // Max is made owner and administrator directly on the server before he sends anything. Then he
    // takes the player's powers, and only after a pause sends him away.
    server.owner = server.Find(max.number)->account;
    server.Find(max.number)->info.isAdmin = true;
    max.Command(client_command::UnmakesAdmin, himself, 0);
    tour.Wait(1);
    AdminCommandMessage kick(AdminCommandMessage::KickOrBan);
    // The number travels as a single byte. The reason carries markup, so the picture shows what
    // the message makes of it.
    kick.data.values = {std::uint8_t{1}, static_cast<std::uint8_t>(himself), std::string("You <b>drive</b> too fast")};
    max.Send(kick);
    tour.WaitUntil("his message", 5, [&] { return tour.Shows("Message"); });
    tour.Wait(0.3f);
    tour.Picture("sent-away", "he reads why he had to go");
    tour.Tap("OK");
    tour.WaitUntil("the main menu", 60, InMenu);
}

void UseVehicles(Tour &tour) {
    Open(tour, "Spawn");
    tour.Picture("vehicles", "one of each");
    tour.Tap("Vehicle");
    tour.WaitUntil("the new vehicle", 5, [] { return PlayerController::Instance->currentVehicle.Get(); });
    Open(tour, "Paint");
    tour.Picture("colours", "its colours");
    const int before = PlayerController::Instance->currentVehicle->currentColor;
    // Picks a colour that is sure to differ: a vehicle of colour 0 gets 1, and one of colour 3
    // gets 0. Otherwise the check below could fail although painting works.
    for (const Ref<AVehicleColorItem> &item : Panel().vehicleColorPage.colorList)
        if (item->colorId == (before == 0 ? 1 : 0)) item->Object().SetName("Another colour");
    tour.Tap("Another colour");
    tour.Wait(1);
    Expect(PlayerController::Instance->currentVehicle->currentColor != before, "it is not painted");
    tour.Tap("Close administration");
    tour.Wait(1);
    tour.Picture("painted", "he sits in his new vehicle");
    Open(tour, "Delete");
    tour.Picture("delete", "it is to vanish");
    tour.Tap("Delete vehicle");
    tour.WaitUntil("the vehicle's end", 5, [] { return !PlayerController::Instance->currentVehicle; });
}

void MakeFilm(Tour &tour) {
    Open(tour, "Film");
    tour.Tap("Start Movie Camera");
    tour.Wait(1);
    tour.Hold("Film height", 1, {0, 0.9f});
    tour.Hold("Move stick", 1.5f, {0, -0.9f});
    for (int pose = 0; pose < 3; ++pose) {
        Open(tour, "Film");
        tour.Tap("Save pose");
        tour.Wait(0.5f);
    }
    tour.Picture("film", "three poses are kept");
    tour.Tap("Close administration");
    tour.Wait(0.5f);
    tour.Picture("filming", "the camera hovers over the square");
    Open(tour, "Film");
    tour.Tap("Start Movie Camera"); // which says "Stop" now
    tour.Wait(0.5f);
    Expect(!MovieCamera::Filming(), "the camera still runs");
}

void Administrate(Tour &tour) {
    auto &server = NewOnline<GameServer>("Game server", [](GameServer &made) {
        made.info.serverType = ServerType::Private;
        made.info.gamePassword = "";
    });
    FurnishServer(server);
    JoinServer(tour, OnGround(Square), 20);
    Ref<BareClient> max;
    JoinAsMax(tour, max);
    UseVehicles(tour);
    ChangeSettings(tour, server);
    Judge(tour, max);
    Teleport(tour);
    LookOnOtherScreens(tour);
    MakeFilm(tour);
    // Has to come last among the steps, as it ends in the main menu and the others need the
    // running game.
    BeSentAway(tour, server, *max);
    max->Object().Destroy();
    server.Object().Destroy();
}

const Tour::Station adminStation{1210, "admin", Administrate};

}

}
