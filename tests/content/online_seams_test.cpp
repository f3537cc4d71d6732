/*
 * Plays the online game against a server and a bare second client created by the tests, and
 * crosses what the player is doing with what may suddenly happen to him. Tables of states and of
 * incidents are walked as a product: a state begins, an incident strikes, the screen is watched
 * for two seconds, then everything is closed and the visible layers are compared with the full
 * set. The table entries and helpers share the global server, second client and car numbers, so a
 * test or its fixture has to set these before it uses them. Further tests follow single stories
 * through: a refused offer, a fall from a motorcycle, handcuffs and late help, and a candy hunt.
 */
#include "content/whole_game.h"

#include "admin/movie_camera.h"
#include "content/businesses/places.h"
#include "content/city/city.h"
#include "content/online_city.h"
#include "content/tour/errand.h"
#include "content/tour/online.h"
#include "content/tour/road.h"
#include "core/player_data.h"
#include "core/vehicles.h"
#include "core/weapons.h"
#include "core/world_numbers.h"
#include "engine/graphics.h"
#include "engine/input.h"
#include "engine/scene.h"
#include "engine/settings.h"
#include "engine/text.h"
#include "engine/time.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_floating_nickname.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "multiplayer/protocol/world_messages.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_camera_look.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/ragdoll.h"
#include "player/the_player.h"
#include "services/bare_client.h"
#include "services/fights.h"
#include "services/game_server.h"
#include "services/guest.h"
#include "services/office.h"
#include "services/records.h"
#include "services/robberies.h"
#include "services/vehicles.h"
#include "services/web_scripts.h"
#include "ui/death_ui.h"
#include "ui/game_screen.h"
#include "ui/map_ui_manager.h"
#include "ui/multiplayer_ui.h"
#include "ui/objectives_ui.h"
#include "ui/players_dialogs.h"
#include "ui/players_list_dialog.h"
#include "ui/stats_ui.h"
#include "ui/weaps_stats_ui.h"
#include "ui/win_screen_ui.h"
#include "vehicles/car_controller.h"
#include "weapons/weaps_manager.h"
#include "world/halloween_candy.h"

#include <stdexcept>

using namespace content;
using namespace game;
using services::BareClient, services::GameServer;

namespace {

// The table entries below are lambdas without captures, stored as plain function pointers, so what
// they need has to live at namespace scope.
Tour fingers{""};
GameServer *server = nullptr;
BareClient *other = nullptr;
// -1 means that there is no such car. TakeAway skips a negative number and writes -1 back after a
// removal.
int parked = -1, given = -1; // the car in which they ride; that into which an administrator puts him

// Turns a std::runtime_error from the tap or the wait into false, so that callers can run through
// controls that may not be on the screen. Other exceptions still pass. The short wait lets the
// interface react before the next tap.
bool Try(const char *control) {
    try {
        fingers.Tap(control);
        fingers.Wait(0.2f);
        return true;
    } catch (const std::runtime_error &) {
        return false;
    }
}
PlayerController &Player() { return *PlayerController::Instance; }
// Being alive is not enough: the game manager must report the player ready as well, or a test
// would go on in the middle of a respawn.
bool Lives() { return Player().playerCharacterInfo->IsAlive() && GameManager::Instance->playerReady(); }

// Sends the command to this one guest and waits for his client to act on it, so callers can check
// the result at once. He must be connected, since the result of Find is dereferenced.
void TellHim(int command, int argument, int value) {
    server->Command(*server->Find(MPClient::Instance->myPlayerId), command, argument, value);
    fingers.Wait(0.3f);
}

// Both taps go through Try, so a map that is already open, or a missing button, does not stop the
// story here.
void OpenList() { Try("Small map"), Try("Players"); }
// Selects the row directly instead of tapping it, because rows are told apart by the player's
// network number and not by a control name. If the other is not in the list, nothing is selected
// and only the list stays open.
void OpenInformation() {
    OpenList();
    PlayersListDialog &list = *PlayersDialogs::Instance->playersListDialog;
    for (std::size_t i = 0; i < list.rows.Count(); ++i)
        if (list.rows[i].selectId == other->number) list.rows[i].PlayerSelected();
}

// A name for the failure message and the function that brings him into the state. It returns when
// the state is reached, so the incident can strike right after it.
struct Doing {
    const char *what;
    void (*begin)();
};
// The order counts. WhatIsOpenClosesAndTheGameIsBack takes entries 0 and 1 as those that leave the
// game in sight, and expects a covering screen from entry 2 on. A new entry that covers the game
// belongs behind the first two.
const Doing doings[]{
    {"he chats", [] { Try("Chat"), Try("Chat text"); }},
    {"he films", [] { Player().ToggleMovieCamera(true), fingers.Wait(0.5f); }},
    {"he reads who is there", OpenList},
    {"he looks at somebody", OpenInformation},
    {"he reports somebody", [] { OpenInformation(), Try("Report player"), Try("Report text"); }},
    {"he blocks somebody", [] { OpenInformation(), Try("Block player"); }},
    {"he administrates", [] { Try("Small map"), fingers.Wait(1.2f), fingers.Tap("Admin"); }},
    {"he looks for supplies", [] { Try("Small map"), Try("Rewards"); }},
    {"somebody wants to be his friend",
        [] {
            // The request travels through the server, so it gets time to arrive before the list of
            // requests is opened.
            other->Command(client_command::Friendship, MPClient::Instance->myPlayerId, client_command::AsksFriendship);
            fingers.Wait(1.5f);
            Try("Small map"), Try("Requests");
        }},
};

// Has the same shape as Doing, but stands for what is done to him, whatever he has open.
struct Incident {
    const char *what;
    void (*happen)();
};
// The first entry is the control case: it shows whether a screen closes properly when nobody
// disturbs it.
const Incident incidents[]{
    {"nothing happens", [] {}},
    {"a taser hits him", [] { Player().StartTaserOnPlayer(1); }},
    {"he is put elsewhere", [] { GameManager::Instance->TeleportPlayer(player::Place(), false); }},
    {"he dies", [] { Player().playerCharacterInfo->health->TakeDamage(500, Zero, nullptr, true); }},
    {"he is handcuffed for a moment",
        [] {
            TellHim(server_command::Handcuffed, MPClient::Instance->myPlayerId, 1);
            // Without this check the round could pass although the handcuffs never reached his
            // client.
            EXPECT_TRUE(Player().IsHandcuffed());
            fingers.Wait(1);
            TellHim(server_command::Handcuffed, MPClient::Instance->myPlayerId, 0);
        }},
    {"an administrator puts him into a car",
        [] {
            // Place() lies one unit above the ground he stands on, so Up is taken off to set the
            // car down on the street, five units ahead of him.
            const int car =
                server->AddVehicle(vehicle::Hatchback, player::Place() - Up + Player().Player->ForwardAxis() * 5.0f, 0);
            // The client can know of a vehicle before it has built its body. The command to sit in
            // it waits for the body.
            fingers.WaitUntil("the car", 10, [&] {
                const auto known = MPClient::Instance->vehiclesList->GetVehicleInfo(car);
                return known && known->spawnedCar;
            });
            TellHim(server_command::SitInVehicle, 0, car);
            EXPECT_EQ(Player().playerState, PlayerState::InVehicle);
            fingers.WaitUntil("its rest", 10, [] { // nobody gets out while it rolls off a kerb
                return !Player().carController || Player().carController->CurrentSpeed < 1;
            });
        }},
    {"somebody asks for his friendship on a slow machine",
        [] {
            other->Command(client_command::Friendship, MPClient::Instance->myPlayerId, client_command::AsksFriendship);
            // Advances the game by 1.5 seconds in steps of a fifteenth of a second, about 22 long
            // frames, so that timers and animations have to cope with coarse steps.
            App::Advance(1.5f, 1 / 15.0f);
        }},
    {"the other leaves",
        [] {
            // The wait lets the news of his leaving get round before his object is destroyed. The
            // new client has no number at first, so whoever needs it must wait until other->number
            // is above 0.
            other->Leave();
            fingers.Wait(0.5f);
            other->Object().Destroy();
            other = &NewOnline<BareClient>("other");
        }},
};

/// Which layers of the game show: all or none.
std::string Shown() {
    // The names are added in a fixed order, each with a space behind it, so one comparison with
    // "controls statistics map chat " checks all four layers. An empty result means that all are
    // hidden, and a partial one such as "map chat " tells in the failure message what is missing.
    // Either of the two views counts as controls.
    const Canvases &all = Player().canvases;
    std::string shown;
    if (all.FirstPersonView->IsEnabled() || all.ThirdPersonView->IsEnabled()) shown += "controls ";
    if (StatsUI::Instance->statsShown) shown += "statistics ";
    if (MapUIManager::Instance->MiniMapActive()) shown += "map ";
    if (MultiplayerUI::Instance->IsVisible()) shown += "chat ";
    return shown;
}

// Sets nothing up for server and other. Each test has to assign both before it calls a helper that
// uses them, as the globals keep what an earlier test left there.
class OnlineSeamsTest : public WholeGame {};

}

// What may happen to somebody who plays with others, whatever he is doing. He and Max begin before a petrol station.

namespace {

// The same number picks the door, the places inside and the robbery's state.
constexpr int Petrol = 0;

// Looked up by the client's present number on each call, so that no reference has to outlive a
// kick, a broken connection or a new joining. He must be connected when it is called.
services::Guest &Himself() { return *server->Find(MPClient::Instance->myPlayerId); }
services::Guest &Max() { return *server->Find(other->number); }
// Five units straight out of the door along its heading, lowered by Up from body height to the
// ground. Whoever teleports him here has to add Up again.
Vec3 Pavement() {
    const city::DoorPlace &door = FrontDoor(Petrol);
    return door.outside.position + FromAngles(0, door.outside.yaw, 0) * Forward * 5.0f - Up;
}
float StreetYaw() { return FrontDoor(Petrol).outside.yaw; }
bool InLobby() { return Scenes::IsLoaded("TeamLobby") && !Loading(); }

// The wait has to come first, because Max() finds him by his number. As owner and administrator he
// can give the orders that Order passes on in his name. It runs again when the owner has left, and
// then the new client's account becomes the owner.
void InviteMax() {
    other = &NewOnline<BareClient>("Max", [](BareClient &one) { one.name = "Max"; });
    fingers.WaitUntil("Max", 10, [] { return other->number > 0; });
    other->Spawn(Pavement(), 0);
    server->owner = Max().account;
    Max().info.isAdmin = true;
}
// Also used to come back after he was thrown out. The money is booked twice, in the server's
// records and in the client's own data, so that both sides agree on what he can pay.
void Join() {
    JoinServer(fingers, Pavement(), StreetYaw());
    fingers.Wait(1);
    constexpr int Enough = 2000000; // for the station
    server->records->Earn(Himself().account, Himself().TheTeam(), 0, Enough);
    PlayerData::Instance->GivePlayerMoney(Enough);
}

// The enabled button is the sign that his client has noticed where he stands; opening the robbery
// before that would fail.
void EnterStation() {
    PlayerPosition::Instance->SetPlayerPosition(PlacesOf(Petrol).centre + Up, false, false);
    fingers.WaitUntil("the robbery's key", 5, [] { return WeapsStatsUI::Instance->heistInfoButton->IsEnabled(); });
}
void OpenRobbery() {
    EnterStation();
    fingers.Tap("Robbery");
    fingers.Wait(0.5f);
}
/// Otherwise it would stay closed for five minutes after each robbery.
void OpenStationAnew() {
    // The message is built from the old state, so it must be made before the robberies are
    // replaced. The clients hear that the old robbery is finished, then a new Robberies object
    // starts afresh. That object has not seen him come to life, so it is told by hand.
    HeistsUpdateMessage over;
    over.heists = {server->robberies->StateOf(Petrol).SerializeHeistData()};
    over.heists[0].heistStep = HeistState::Finished;
    server->SendToAll(over);
    server->robberies = std::make_unique<services::Robberies>(*server);
    server->robberies->OnSpawned(Himself());
    fingers.Wait(0.2f);
}
// He joins by the button, Max by a bare command from inside the station. The server's count of two
// proves that both were taken before the screen is closed.
void JoinCrew() {
    OpenStationAnew();
    other->Spawn(PlacesOf(Petrol).centre, 0);
    OpenRobbery();
    fingers.Wait(3); // he came in a jump
    fingers.Tap("Join the crew");
    other->Command(client_command::Crew, 1, Petrol);
    fingers.WaitUntil("the crew", 3, [] { return server->robberies->StateOf(Petrol).CrewCount() == 2; });
    fingers.Tap("Close robbery");
}
// The server books the damage and then tells him his new health, while the incident "he dies"
// hurts him on his own client.
void Kill() {
    server->fights->Hurt(Himself(), other->number, 2, 500);
    server->fights->TellHealth(Himself(), PlayerHealthMessage::News);
}
// Writes an arrest straight into the server's guest, then tells all clients and lets the server's
// subjects react. The flag, the time and the weapon are set first, so that the subjects find him
// already handcuffed.
void Arrest() {
    Himself().handcuffed = true;
    Himself().cuffedAt = Time::Now();
    Himself().weapon = 0;
    server->CommandAll(server_command::Handcuffed, Himself().Number(), 1);
    server->EachSubject([](services::Subject &subject) { subject.OnArrested(Himself()); });
    fingers.Wait(0.2f);
}

// True only when his client has the car, its body exists and that body is active. The number alone
// says nothing about what he can see or touch.
bool Stands(int car) {
    const auto known = MPClient::Instance->vehiclesList->GetVehicleInfo(car);
    return known && known->spawnedCar && known->spawnedCar->Object().IsActive();
}

/// Or he would come back onto its roof, and the next one stand on it.
void TakeAway(int &car) {
    // Takes the number by reference and resets it, so a second call does nothing. It waits for the
    // client and not only for the server, because the car's body is what would be in the way.
    if (car < 0) return;
    server->cars->Remove(car);
    fingers.WaitUntil("an empty place", 10, [&] { return !Stands(car); });
    car = -1;
}

// The old car goes first, so that there is at most one parked car however many rounds use this.
void Park() {
    TakeAway(parked);
    parked = server->AddVehicle(
        vehicle::Hatchback, player::Place() - Up + Player().Player->ForwardAxis() * 5.0f, StreetYaw());
    fingers.WaitUntil("the car", 10, [] { return Stands(parked); });
}

// These begin in a running game with Max present. A state must also be able to begin again after
// ComeBack, since it is entered once for each event in the same game.
const Doing states[]{
    {"IsInTheLobby",
        [] {
            GameManager::Instance->ChangePlayerTeam();
            // The scene can be loaded before its buttons are there, so both are awaited.
            fingers.WaitUntil("the lobby", 60, [] { return InLobby() && fingers.Shows("Join the robbers"); });
        }},
    {"ChoosesACharacter",
        [] {
            GameManager::Instance->ChangePlayerTeam();
            fingers.WaitUntil("the lobby", 60, [] { return InLobby() && fingers.Shows("Join the robbers"); });
            fingers.Wait(1);
            fingers.Tap("Join the robbers");
            fingers.WaitUntil("the characters", 30, [] { return fingers.Shows("Play"); });
        }},
    {"ReadsOfARobbery", OpenRobbery},
    {"Bids",
        [] {
            OpenRobbery();
            fingers.WaitUntil("the price", 5, [] { return fingers.Shows("Offer more") || fingers.Shows("Pay"); });
            Try("Offer more"); // or he began to before
            fingers.Wait(0.5f);
            // Confirm is not tapped, so the event strikes while the payment still waits for his
            // word.
            fingers.Tap("Pay");
        }},
    {"WaitsForHelp",
        [] {
            // He dies as one of a crew of two, and the state is reached only when the death screen
            // says that it waits for somebody to revive him.
            JoinCrew();
            Kill();
            fingers.WaitUntil("the wait for help", 15, [] { return DeathUI::Instance->WaitingForRevive(); });
        }},
    {"WritesPrivately",
        [] {
            TellHim(server_command::Friendship, other->number, relation::Friends);
            OpenInformation();
            fingers.Tap("Private message");
            fingers.Tap("Private text");
        }},
    {"Chats", [] { fingers.Tap("Chat"), fingers.Tap("Chat text"); }},
    {"Films", [] { Player().ToggleMovieCamera(true), fingers.Wait(0.5f); }},
    {"BidsForAHouse",
        [] {
            constexpr int House = 3;
            ComeToHouse(fingers, House);
            fingers.Tap("Door handle");
            fingers.WaitUntil("his way in", 3, [] { return GameManager::Instance->PlayerInHouseInterior() == House; });
            fingers.Tap("House robbery");
            fingers.WaitUntil("the price", 5, [] { return fingers.Shows("Offer more") || fingers.Shows("Pay"); });
            Try("Offer more");
            fingers.Tap("Pay");
        }},
    {"RidesAlong",
        [] {
            fingers.Wait(3); // he came in a jump
            Park();
            // Max takes seat 0 and the player seat 1, so he is a passenger in a car that somebody
            // else holds. The last wait asks the server, as his client may seat him before the
            // server knows of it.
            other->SitIn(parked, 0);
            fingers.Wait(0.5f);
            const auto known = MPClient::Instance->vehiclesList->GetVehicleInfo(parked);
            Player().PutPlayerInVehicle(&known->spawnedCar->Object(), 1);
            fingers.WaitUntil("his seat", 3, [] { return Himself().vehicle >= 0; });
        }},
    {"IsHandcuffed", Arrest},
    {"CarriesABag",
        [] {
            JoinCrew();
            // The robbery must have begun before he goes to the cash register. The loot is read
            // from the server's guest, so the bag counts only when the server has credited it.
            fingers.WaitUntil(
                "the robbery", 25, [] { return server->robberies->StateOf(Petrol).heistStep >= HeistState::Begins; });
            PlayerPosition::Instance->SetPlayerPosition(PlacesOf(Petrol).cashRegister1 + Up, false, false);
            fingers.WaitUntil("some money", 10, [] { return Himself().loot > 100; });
        }},
};

// Hands the order to the server's office directly, without sending it from Max's client.
void Order(int command, std::vector<DnmValue> values) {
    AdminCommandMessage order(command);
    order.data.values = std::move(values);
    server->office->OnOrder(Max(), order);
}

const Incident events[]{
    {"he is killed", Kill},
    {"he is arrested, and nobody frees him",
        [] {
            // In WaitsForHelp he is dead already, and there is nobody left to arrest.
            if (!Himself().Lives()) return;
            Arrest();
            // Pretends that 19 seconds have passed since the arrest. With the three seconds of
            // waiting below, the server has to end it about 22 seconds after the handcuffing at
            // the latest, and the test need not sit through the whole time.
            Himself().cuffedAt -= 19;
            fingers.WaitUntil("his end", 3, [] { return !Himself().Lives(); });
        }},
    {"the robbery ends",
        [] {
            // Only his client is told that the robbery is finished; the server's own state is not
            // changed here.
            HeistsUpdateMessage message;
            message.heists = {server->robberies->StateOf(Petrol).SerializeHeistData()};
            message.heists[0].heistStep = HeistState::Finished;
            server->Send(Himself(), message);
            server->Command(Himself(), server_command::Escaped, 0, 0);
        }},
    {"night falls",
        [] {
            Order(AdminCommandMessage::TimeWeather, {23, 30, 0});
        }},
    {"he changes sides", [] { Try("Cancel"), Try("Small map"), Try("Change team") && Try("Confirm"); }},
    {"the owner leaves",
        [] {
            other->Leave();
            fingers.Wait(0.5f);
            other->Object().Destroy();
            InviteMax();
        }},
    {"an administrator puts him into a car",
        [] {
            // Stands 14 units to the side of the place before the door, where he is put back after
            // the event. The number is kept in given so that ComeBack can remove the car.
            given =
                server->AddVehicle(vehicle::Hatchback, Pavement() + FromAngles(0, StreetYaw(), 0) * Vec3(-14, 0, 0), 0);
            // A fixed wait instead of one for the car: in the lobby his client may have no city to
            // build it in.
            fingers.Wait(1);
            TellHim(server_command::SitInVehicle, 0, given);
        }},
    {"he is thrown out",
        [] {
            Himself().arrived = 0;
            Order(AdminCommandMessage::KickOrBan,
                {std::uint8_t{1}, static_cast<std::uint8_t>(Himself().Number()), std::string("You drive too fast")});
        }},
    {"the connection breaks", [] { server->Drop(Himself()); }},
};

// Start 1, for example, runs entries 1, 5 and 9: ChoosesACharacter, WritesPrivately and
// RidesAlong. A state added to the table is picked up without a change here.
constexpr int Starts = 4; // of the game: each takes a share of the states

class WithMaxTest : public WholeGame {
protected:
    // The member service is built before this body runs, so its address can be given to the client
    // before the server is made. Max comes before the player, who thus joins a server that already
    // has its owner.
    WithMaxTest() {
        MPClient::Instance->db_Address = service.Address();
        server = &NewOnline<GameServer>("server", [](GameServer &made) {
            made.info.serverType = ServerType::Private;
            made.info.gamePassword = "";
        });
        FurnishServer(*server);
        // The globals outlive a test. Numbers left from an earlier server would make TakeAway
        // remove cars that belong to this one.
        parked = given = -1;
        InviteMax();
        Join();
    }

    /// By what the screen offers him.
    static void ComeBack() {
        // An OK on the screen means that he is out of the game and has to go through the menu and
        // join again, which also pays him the sum once more.
        if (fingers.Shows("OK")) {
            fingers.Tap("OK");
            fingers.WaitUntil("the menu", 60, InMenu);
            Join();
        }
        // There are two ways out: the lobby, or life in the city. If he lies waiting for help, the
        // condition itself taps the respawn while it is polled, since nobody will come to revive
        // him.
        fingers.WaitUntil("the lobby or his life", 60, [] {
            if (DeathUI::Instance && DeathUI::Instance->WaitingForRevive()) Try("Respawn at once");
            return InLobby() || (InCity() && Lives());
        });
        if (InLobby()) {
            // When the choice of characters is already open, Play is enough. Otherwise the whole
            // way through the lobby is taken.
            if (!fingers.Shows("Play"))
                PassLobby(fingers);
            else
                fingers.Tap("Play");
            fingers.WaitUntil("the city", 60, InCity);
        }
        // Nobody would free him, so the flag is cleared on the server and his client is told. One
        // without the other would leave the two sides at odds.
        if (Himself().handcuffed) {
            Himself().handcuffed = false;
            TellHim(server_command::Handcuffed, Himself().Number(), 0);
        }
        if (MovieCamera::Filming()) Player().ToggleMovieCamera(false);
        // The close button appears only after a while, and until then the celebration can't be
        // left.
        if (WinScreenUI::Instance->IsVisible()) {
            fingers.WaitUntil(
                "the end of the celebration", 20, [] { return WinScreenUI::Instance->closeButton->IsActive(); });
            fingers.Tap("Close");
        }
        if (MultiplayerUI::Instance->ChatOpen()) Try("Chat");
        // Goes from the innermost window outwards, since an open dialog may lie over the button of
        // the next. Windows that are not open cost only a failed Try.
        for (const char *way : {"Cancel", "Close messages", "Close information", "Close robbery", "Close house robbery",
                 "Close map", "Leave vehicle"})
            Try(way);
        // Comes after "Leave vehicle", so that he no longer sits in the car that is removed.
        TakeAway(parked);
        TakeAway(given);
        fingers.Wait(0.5f);
    }

    services::WebScripts service;
};

// The parameter is the index of the first state that the instance plays.
class OnlineEventsTest : public WithMaxTest, public testing::WithParamInterface<int> {};

}

TEST_F(WithMaxTest, WhoseOfferIsRefusedMayOfferAgain) {
    OpenRobbery();
    fingers.WaitUntil("the price", 5, [] { return fingers.Shows("Offer more"); });
    fingers.Tap("Offer more");
    fingers.Tap("Pay");
    // Join put the money into both accounts, and only the server's loses it here. His client still
    // believes that he can pay and lets him confirm, so the refusal has to come from the server.
    server->records->Earn(Himself().account, Himself().TheTeam(), 0, -2000000); // he has spent it elsewhere
    fingers.Tap("Confirm");
    fingers.Wait(0.1f);
    EXPECT_FALSE(fingers.Shows("Offer more"));
    fingers.WaitUntil("his next offer", 5, [] { return fingers.Shows("Offer more"); });
}

TEST_F(WithMaxTest, WhoIsThrownOffAMotorcycleFalls) {
    const int bike = server->AddVehicle(
        vehicle::Motorcycle, player::Place() - Up + Player().Player->ForwardAxis() * 5.0f, StreetYaw());
    fingers.WaitUntil("the motorcycle", 10, [&] { return Stands(bike); });
    other->SitIn(bike, 0);
    // His client must have both the character and its seat on the motorcycle. Otherwise there
    // would be no rider to fall.
    fingers.WaitUntil("its rider", 20, [&] {
        const MPPlayerData &max = MPClient::Instance->playersList->GetPlayerData(other->number);
        return max.controlledCharacter && max.controlledCharacter->characterInfo->InVehicle();
    });
    // No wait stands between the two calls, so his client has to cope with the death and the empty
    // seat coming together.
    server->fights->SetHealth(Max(), 0, 0); // and in the same moment:
    server->cars->LeaveSeat(Max());
    fingers.Wait(1.5f);
    const CharacterInfo &rider =
        *MPClient::Instance->playersList->GetPlayerData(other->number).controlledCharacter->characterInfo;
    EXPECT_TRUE(rider.animations->ragdollController->ragdollActive) << "the dead man stands";
}

/// Whatever he is doing: a little later he plays on with all that he had.
TEST_P(OnlineEventsTest, AnythingMayHappenAndHePlaysOn) {
    const std::string all = "controls statistics map chat ";
    for (std::size_t i = static_cast<std::size_t>(GetParam()); i < std::size(states); i += Starts)
        for (const Incident &event : events) {
            const Doing &state = states[i];
            SCOPED_TRACE(std::string(state.what) + ", and " + event.what);
            // A step that throws is reported as a failure of this pair, and the loop goes on with
            // the next event.
            try {
                state.begin();
                fingers.Wait(0.2f);
                event.happen();
                // Looks ten times in two seconds, because a layer may come back over an open
                // screen only for a moment or only after a delay.
                for (int look = 0; look < 10; ++look) {
                    fingers.Wait(0.2f);
                    EXPECT_TRUE(!InCity() || !GameScreen::Covered() || Shown().empty()) << Shown();
                }
                ComeBack();
                // Brings every pair to the same known place before the final checks, wherever the
                // event left him.
                GameManager::Instance->TeleportPlayer(Pavement() + Up, {0, StreetYaw(), 0}, false);
                fingers.Wait(0.5f);
                EXPECT_EQ(Shown(), all);
                EXPECT_TRUE(Input::IsEnabled());
                EXPECT_FALSE(Player().IsHandcuffed());
                fingers.Wait(1); // when the walls around have come he is put there once more
                const Vec3 from = player::Place();
                // His place is one unit above the ground. A greater difference means that he
                // stands on something, such as a car's roof, or has sunk into the street.
                EXPECT_NEAR(from.y, Pavement().y + 1, 0.1f);
                // Half a second of the stick pushed forward must carry him more than half a unit,
                // which shows that the controls work and are not merely visible.
                fingers.Hold("Move stick", 0.5f, {0, 0.9f});
                EXPECT_GT(Distance(from, player::Place()), 0.5f) << "he can't walk";
            } catch (const std::exception &error) {
                ADD_FAILURE() << error.what();
            }
        }
}

// The end of the range is left out, so the starts are 0, 1, 2 and 3.
INSTANTIATE_TEST_SUITE_P(Start, OnlineEventsTest, testing::Range(0, Starts));

/// A cop whose view slips off the suspect, and who is killed on the way back into his own eyes.
TEST_F(OnlineSeamsTest, HandcuffsHelpAndLateHelp) {
    server = &NewOnline<GameServer>("server");
    const Stretch street = StretchNear({168, 4.2f, 262});
    JoinServer(fingers, street.At(0), street.Heading() - 90, "cops");
    other = &NewOnline<BareClient>("other");
    fingers.WaitUntil("another player", 10, [] { return other->number > 0; });
    // Stands 1.1 units before him, close enough for the handcuffs that are tried below.
    other->Spawn(player::Place() - Up + Player().Player->ForwardAxis() * 1.1f, 0);
    server->Find(other->number)->wanted = 500;
    TellHim(server_command::Handcuffed, MPClient::Instance->myPlayerId, 1);
    fingers.Tap("Switch view");
    fingers.Wait(2.5f);
    EXPECT_FALSE(ObjectivesUI::Instance->ObjectiveButtonVisible()) << "he is offered to free himself";
    TellHim(server_command::Handcuffed, MPClient::Instance->myPlayerId, 0);
    fingers.Tap("Own eyes");
    fingers.Wait(1.5f);
    const MPPlayerData &robber = MPClient::Instance->playersList->GetPlayerData(other->number);
    // The client builds the other's body over time, and the aim below needs a finished one.
    fingers.WaitUntil("his body", 20,
        [&] { return robber.controlledCharacter && robber.controlledCharacter->characterInfo->GenerationComplete(); });
    WeapsManager::Instance->SelectWeapon(weapon::Handcuffs, true, true);
    fingers.Wait(1);
    LookAt(robber.controlledCharacter->Position() + Up);
    // The finger stays down until Release, so that the view can move away from the suspect while
    // the handcuffing is under way.
    fingers.Press("Fire", 0);
    fingers.Wait(0.8f);
    EXPECT_TRUE(ObjectivesUI::Instance->basicLoading->IsEnabled());
    Player().fP_CameraLook->rotationY += 15; // over his head, where nothing stands
    fingers.Wait(0.5f);
    fingers.Release(0);

    // Only who stands before him bears a name
    const Vec3 ahead = Flat(robber.controlledCharacter->Position() - player::Place());
    other->Spawn(player::Place() - Up + Normalized(ahead) * 2.2f, 0);
    // 1 looks towards the other and -1 the opposite way, so the name must be active in the first
    // pass and hidden in the second.
    for (const float way : {1.0f, -1.0f}) {
        LookAt(player::Place() + ahead * way + Up * 0.5f);
        fingers.Wait(1);
        EXPECT_EQ(robber.controlledCharacter->floatingName->Object().IsActive(), way > 0);
    }

    // Seconds after the tap at which he is killed. An undisturbed return gets 1.5 seconds, so the
    // three deaths fall at the very start, on the way and late in it. After each revival a drag
    // must still turn the third-person camera by more than one degree.
    for (const float flown : {0.05f, 0.35f, 0.8f}) {
        fingers.Tap("Switch view");
        fingers.Wait(1.5f);
        fingers.Tap("Own eyes");
        fingers.Wait(flown);
        Player().playerCharacterInfo->health->TakeDamage(500, Zero, nullptr, true);
        fingers.Wait(1);
        GameManager::Instance->RevivePlayer();
        fingers.Wait(1.5f);
        Try("Switch view");
        fingers.Wait(1.5f);
        const float before = YawOf(Player().GetCurrentPlayerCamera()->Rotation());
        fingers.Drag("Third-person look pad", {200, 0}, 0.3f);
        EXPECT_GT(std::abs(DeltaAngle(before, YawOf(Player().GetCurrentPlayerCamera()->Rotation()))), 1) << flown;
        fingers.Tap("Own eyes");
        fingers.Wait(1.5f);
    }
    Player().playerCharacterInfo->health->TakeDamage(500, Zero, nullptr, true);
    fingers.Wait(1);
    // The respawn has been under way for half a second when the revival comes. He must still reach
    // life, and with full armour.
    GameManager::Instance->RespawnNow();
    fingers.Wait(0.5f);
    GameManager::Instance->RevivePlayer(); // too late
    fingers.WaitUntil("his life", 60, Lives);
    EXPECT_EQ(Player().playerCharacterInfo->health->GetArmour(), 100);
}

TEST_F(OnlineSeamsTest, WhoEntersTheHauntedMansionFindsACandy) {
    Settings::SetInt("halloweenDecorations", 1);
    server = &NewOnline<GameServer>("server");
    // Set before he joins, like the decorations on his own side, so that the festival is already
    // on when he enters the game.
    server->records->festivals.halloween = true;
    const city::Spot before = BeforeHouse(Mansion);
    JoinServer(fingers, before.position - Up, before.yaw);
    AwaitHouse(fingers, Mansion);
    fingers.Tap("Door handle");
    fingers.Wait(4);
    HalloweenCandyManager &hunt = *HalloweenCandyManager::Instance;
    // -1 means that no candy is being hunted. The test stops here in that case, because the number
    // is used as an index right below.
    ASSERT_NE(hunt.CurrentCandyType, -1);

    // He finds it, is put back to the door, is shown the next one, and hunts on
    hunt.SendCandyPickupRequest(*hunt.candyTypes.at(static_cast<std::size_t>(hunt.CurrentCandyType)));
    // Looks for the demonstration among all types and asks whether it is active in the tree, since
    // a candy under a hidden parent can't be seen.
    const auto isShown = [&] {
        return std::any_of(hunt.candyTypes.begin(), hunt.candyTypes.end(), [](const auto &candy) {
            return candy->CandyId == HalloweenCandy::Demonstration && candy->Object().IsActiveInTree();
        });
    };
    fingers.WaitUntil("the next candy", 6, isShown);
    // The demonstration must stay for a second more and the manager must stay enabled, or it could
    // not start the next hunt.
    fingers.Wait(1);
    EXPECT_TRUE(isShown() && hunt.IsActiveAndEnabled());
    fingers.WaitUntil("the next hunt", 10, [&] { return hunt.CurrentCandyType != -1; });
}

/// Whatever is open, anything may happen: nothing lies over it, and a little later he plays on with all that he had.
TEST_F(OnlineSeamsTest, WhatIsOpenClosesAndTheGameIsBack) {
    server = &NewOnline<GameServer>("server", [](GameServer &made) { // where everybody administrates
        made.info.serverType = ServerType::Private;
        made.info.gamePassword = "";
    });
    const Stretch street = StretchNear({168, 4.2f, 262});
    JoinServer(fingers, street.At(0, 7), street.Heading() - 90);
    other = &NewOnline<BareClient>("other");
    fingers.WaitUntil("another player", 10, [] { return other->number > 0; });
    const std::string all = "controls statistics map chat ";
    // If a layer were missing from the start, every later comparison would fail for the wrong
    // reason, so the test ends here.
    ASSERT_EQ(Shown(), all);
    // Nine doings and eight incidents make 72 rounds in one game. Whatever a round leaves open
    // falls into the next, which is why each ends with closing everything and checking it.
    for (const Doing &doing : doings)
        for (const Incident &incident : incidents) {
            const std::string story = std::string(doing.what) + ", and " + incident.what;
            doing.begin();
            const bool covered = GameScreen::Covered();
            EXPECT_EQ(covered, &doing - doings > 1) << story; // chat and film leave the game in sight
            incident.happen();
            for (int i = 0; i < 10; ++i) {
                fingers.Wait(0.2f);
                EXPECT_TRUE(!GameScreen::Covered() || Shown().empty()) << story << ": " << Shown();
            }
            fingers.WaitUntil("his life", 60, Lives);
            if (MovieCamera::Filming()) Player().ToggleMovieCamera(false);
            // The chat button opens as well as closes, so it is tapped only when the chat is open.
            // "Close information" comes twice, because cancelling a dialog may bring the
            // information back.
            for (const char *way : {"Chat", "Close players", "Close information", "Cancel", "Close information",
                     "Close supplies", "Close dialog", "Close administration", "Close map", "Leave vehicle"})
                if ((way != std::string("Chat") || MultiplayerUI::Instance->ChatOpen())) Try(way);
            fingers.Wait(0.5f);
            EXPECT_EQ(Shown(), all) << story;
            EXPECT_TRUE(Input::IsEnabled()) << story;
            EXPECT_FALSE(PlayersDialogs::Instance->canvasPlayersList->IsEnabled()) << story;
            // After "the other leaves" a new client stands in his place. The next doing may look
            // for him by his number.
            fingers.WaitUntil("the other", 10, [] { return other->number > 0; });
        }
    const PlayersDialogs &dialogs = *PlayersDialogs::Instance;
    // Makes exactly one dialog active at a time and presses Esc. The layer may stay enabled only
    // while some dialog is still open, as when one dialog leads back to another.
    for (const Ref<SceneObject> &dialog : dialogs.dialogs) {
        OpenInformation();
        for (const Ref<SceneObject> &one : dialogs.dialogs)
            one->SetActive(one == dialog);
        fingers.Wait(0.2f);
        // The key is held for a tenth of a second, so that the game has frames in which to see it
        // pressed.
        Input::KeyDown("Escape"), fingers.Wait(0.1f), Input::KeyUp("Escape");
        const auto isOpen = [](const Ref<SceneObject> &one) { return one->IsActive(); };
        EXPECT_FALSE(isOpen(dialog)) << "Esc does not close " << dialog->Name();
        EXPECT_EQ(dialogs.canvasPlayersList->IsEnabled(), std::ranges::any_of(dialogs.dialogs, isOpen))
            << dialog->Name() << " leaves an empty layer over the game";
    }
    PlayersDialogs::Instance->HidePlayersList(false);
    Try("Close map");
    Player().ToggleMovieCamera(true);
    // He loses his rights while he films, and the film has to end with them.
    TellHim(server_command::AdminUnmade, MPClient::Instance->myPlayerId, 0);
    EXPECT_FALSE(MovieCamera::Filming()) << "only an administrator could end it";
    EXPECT_EQ(Shown(), all);
    OpenInformation();
    server->HangUp();
    fingers.WaitUntil("the news", 20, [] { return fingers.Shows("OK"); });
    fingers.Tap("OK"); // above whatever is open
    fingers.WaitUntil("the menu", 60, InMenu);
}
