/*
 * Robs the bank with a crew on a game server, shows the same robbery from a cop's side, and buys a
 * petrol station that another player then takes over. The player's own part goes through taps and
 * an Errand that walks for him, while the other people are clients that send commands to the
 * server. An OnlineVisit holds the server and invites these clients. The robbery is followed by
 * the heist's step and by the titles of notifications, and the pictures are timed by them. In the
 * middle of it HelpEachOther has the player shot and revived, after which the robbery goes on.
 */
#include "content/businesses/places.h"
#include "content/city/doors.h"
#include "content/online_city.h"
#include "content/tour/errand.h"
#include "content/tour/online.h"
#include "core/businesses.h"
#include "core/game_controller.h"
#include "core/items.h"
#include "core/player_data.h"
#include "engine/ui.h"
#include "heists/mp_heists.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_property_owners.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/world_messages.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_position.h"
#include "services/bare_client.h"
#include "services/game_server.h"
#include "services/web_scripts.h"
#include "ui/death_ui.h"
#include "ui/objectives_ui.h"
#include "ui/win_screen_ui.h"

#include <stdexcept>

/// A bank is robbed by three players of a game server.
namespace content {

using namespace game;
using services::BareClient;
using services::GameServer;

namespace {

// Looked up anew at each call, so the conditions below see the present step. The bank has to have
// a heist, as the result is dereferenced.
const MPHeist &Heist() { return *MPHeists::Instance->HeistInfo(business::CentralBank); }
// True while a notification is visible and its title contains the text. An old title that has been
// hidden doesn't count.
bool Reads(const char *title) {
    const ObjectivesUI &screen = *ObjectivesUI::Instance;
    return screen.NotificationVisible() && screen.notificationTitle->Text().find(title) != std::string::npos;
}

/// A cop shoots the player in the vault, and one of the crew helps him up.
void HelpEachOther(Tour &tour, OnlineVisit &visit, BareClient &friendly, const BusinessPlaces &places) {
    constexpr int Pistol = 1, Reviving = 3;
    const int me = MPClient::Instance->myPlayerId;
    const CharacterInfo &player = *GameManager::Instance->playerCharacterInfo;
    const services::Guest &helper = *visit.server->Find(friendly.number);
    // The helper's account gets its money straight in the server's records, and before the
    // purchase, so that he can pay for the med kit.
    visit.server->records->Earn(helper.account, helper.TheTeam(), 0, 5000);
    friendly.Command(client_command::Buys, 1, item::MedKit);
    // He starts three behind the place where the money is collected, and so within a short shot of
    // the player.
    BareClient &ivo = visit.Invite(tour, "Ivo", places.collectObjective + Vec3(0, 0, -3), 0, Team::Cops);
    ivo.Draw(Pistol);
    tour.Wait(1);
    // Up to 60 shots, 0.3 seconds apart, give him 18 seconds; he stops as soon as the player is
    // down.
    for (int shot = 0; shot < 60 && player.IsAlive(); shot++) {
        ivo.Shoot(me, player.Position() + Up);
        tour.Wait(0.3f);
    }
    ivo.Leave();
    // All that follows needs a fallen player, so it is better to stop here than to wait in vain
    // for the death screen.
    if (player.IsAlive()) throw std::runtime_error("the cop can't shoot him");
    tour.WaitUntil("the wait for help", 15, [] { return DeathUI::Instance->WaitingForRevive(); });
    tour.Wait(1.5f);
    tour.Picture("down", "he lies there and waits for help, or respawns");
    friendly.Walk({places.collectObjective + Vec3(1.2f, 0, -0.3f)});
    // The helper has no screen to hold a button on, so he reports both ends himself: that he
    // starts to hold, and 5.5 seconds later that the player is revived.
    friendly.Command(client_command::StartsHolding, Reviving, 0);
    tour.Wait(5.5f);
    friendly.Command(client_command::Revived, 0, me);
    tour.WaitUntil("help", 5, [&] { return player.IsAlive(); });
    tour.Wait(1.5f);
    tour.Picture("helped", "one of the crew has helped him up; his money is still his");
}

void RobTogether(Tour &tour) {
    // Declared first and thus destroyed last, after the errand and after the player has left the
    // server.
    OnlineVisit visit;
    const city::DoorPlace &door = FrontDoor(business::CentralBank);
    const Vec3 out = FromAngles(0, door.outside.yaw, 0) * Forward;
    // Five steps out from the door, turned by 180 degrees to face it. One Up is taken off the
    // door's height.
    JoinServer(tour, door.outside.position + out * 5.0f - Up, door.outside.yaw + 180);
    visit.GiveMoney(5000);
    const BusinessPlaces places = PlacesOf(business::CentralBank);
    Errand robber(tour);
    robber.Buy("C4");
    robber.EnterBusiness(business::CentralBank);
    robber.Wait(1);
    BareClient &max = visit.Invite(tour, "Max", places.heistActorSpawn[0].position + Vec3(0, 0, -3), 0),
               &nora = visit.Invite(tour, "Nora", places.heistActorSpawn[1].position + Vec3(0, 0, -3), 0);
    robber.Wait(3);
    tour.Picture("bank", "in the bank stand clerks and two other robbers; the robbery's key is there");
    tour.Tap("Robbery");
    tour.Wait(1.2f);
    tour.Picture("dialog", "the bank's robbery: nobody belongs to the crew yet");
    tour.Tap("Join the crew");
    tour.Wait(0.5f);
    tour.Picture("first", "the player is the first of the crew");
    // The two join after the dialog has been pictured empty and then with the player alone, so
    // that the crew can be seen to grow.
    for (BareClient *other : {&max, &nora})
        other->Command(client_command::Crew, 1, business::CentralBank);
    tour.Wait(2);
    tour.Picture("crew", "three belong to it, and the countdown runs");
    robber.WaitUntil("the beginning", 20, [] { return Heist().heistStep == MPHeist::UnderWay; });
    tour.Wait(0.7f);
    tour.Picture("begins", "the robbery has begun: the clerks hide, he is wanted");

    robber.WalkTo(places.plantBombObjective, 0.4f);
    robber.Wait(4);
    tour.Picture("planting", "he plants the bomb at the vault");
    robber.WaitUntil("the planted bomb", 20, [] { return Reads("Bomb Planted"); });
    // Steps aside by three tenths of the trigger's width, which is 3 for a width of 10, and turns
    // to the bomb to have the blast in view.
    robber.WalkTo(places.objectiveTrigger.centre + Vec3(places.objectiveTrigger.size.x * 0.3f, 0, 0), 0.8f);
    robber.Face(places.plantBombObjective + Up * 0.4f);
    // The title is the sign for the blast; the picture follows 0.3 seconds later, while the door
    // is still in the air.
    robber.WaitUntil("the blast", 25, [] { return Reads("Vault open"); });
    robber.Wait(0.3f);
    tour.Picture("blast", "the vault's door flies");
    robber.Wait(3);
    robber.WalkTo(places.collectObjective, 0.6f);
    // One goes 1.5 to the right of the player's place and the other 1.5 to the left, so that they
    // don't stand in him.
    for (BareClient *other : {&max, &nora})
        other->Walk({places.collectObjective + Vec3(other == &max ? 1.5f : -1.5f, 0, -0.5f)}, 11);
    robber.Wait(6);
    tour.Picture("money", "all three fill their bags");
    // Max is the helper. The wait for the empty vault comes afterwards and allows two minutes, as
    // collecting was interrupted.
    HelpEachOther(tour, visit, max, places);
    robber.WaitUntil("the empty vault", 120, [] { return Heist().heistStep == MPHeist::Finished; });
    robber.Wait(0.8f);
    tour.Picture("share", "a third of it is his if he escapes");

    // Read while the heist stands at its end, because the last picture, taken long after he has
    // left, still names the sum.
    const int share = Heist().Share();
    robber.LeaveBusiness(business::CentralBank);
    // Sets him down 90 away from the bank's centre instead of letting him walk; then the game has
    // up to four minutes to count him as escaped.
    PlayerPosition::Instance->SetPlayerPosition(places.centre + Vec3(0, 2, -90), Zero, true, false);
    robber.WaitUntil("his escape", 240, [] { return WinScreenUI::Instance->IsVisible(); });
    robber.Wait(5);
    tour.Picture("escaped", "he has escaped with $" + std::to_string(share));
    LeaveServer(tour);
}

/// A cop hears of a robbery on his map, and comes.
void AnswerAlarm(Tour &tour) {
    OnlineVisit visit;
    const BusinessPlaces places = PlacesOf(business::CentralBank);
    const city::DoorPlace &door = FrontDoor(business::CentralBank);
    const Vec3 out = FromAngles(0, door.outside.yaw, 0) * Forward;
    // The last argument puts the player on the cops' side, so he sees the alarm rather than the
    // crew's view.
    JoinServer(tour, door.outside.position + out * 12.0f - Up, door.outside.yaw + 180, "cops");
    // Two robbers suffice to start the countdown. Both come in at the centre of the trigger and
    // join by command, without the dialog.
    for (const char *name : {"Max", "Nora"}) {
        BareClient &robber = visit.Invite(tour, name, places.objectiveTrigger.centre, 0);
        robber.Command(client_command::Crew, 1, business::CentralBank);
    }
    tour.WaitUntil("the robbery", 20, [] { return Heist().heistStep == MPHeist::UnderWay; });
    tour.Wait(1);
    tour.Tap("Small map");
    tour.Wait(1.2f);
    tour.Picture("alarm", "the bank pulses red on a cop's map");
    tour.Tap("Close map");
    tour.Wait(1);
    // Made after the map is closed, since walking needs the game's own controls again.
    Errand cop(tour);
    cop.EnterBusiness(business::CentralBank);
    cop.LetGo();
    tour.Wait(1);
    tour.Tap("Robbery");
    tour.Wait(1.2f);
    tour.Picture("robbers", "in the bank he sees who robs it");
    tour.Tap("Close robbery");
    tour.Wait(0.5f);
    LeaveServer(tour);
}

/// A petrol station is bought, and bought again by somebody who offers more.
void BidForStation(Tour &tour) {
    constexpr int Petrol = 0;
    const services::WebScripts service; // knows who owns what
    // Sets the new address and keeps the old one in a single step. This comes before the player
    // joins, so that ownership is asked of the local scripts from the start; the last line of the
    // function puts the old address back.
    const std::string before = std::exchange(MPClient::Instance->db_Address, service.Address());
    OnlineVisit visit;
    const city::DoorPlace &door = FrontDoor(Petrol);
    const Vec3 out = FromAngles(0, door.outside.yaw, 0) * Forward;
    JoinServer(tour, door.outside.position + out * 5.0f - Up, door.outside.yaw + 180);
    // Has to cover the station's price, which he pays through the dialog below.
    visit.GiveMoney(2000000);
    Errand robber(tour);
    robber.EnterBusiness(Petrol);
    robber.LetGo();
    tour.Tap("Robbery");
    tour.Wait(2.5f);
    tour.Picture("price", "what the station costs stands in the robbery's dialog");
    tour.Tap("Offer more");
    tour.Wait(0.5f);
    tour.Picture("offer", "the least that one must offer is written already");
    tour.Tap("Pay");
    tour.Wait(0.7f);
    tour.Picture("question", "he is asked first");
    tour.Tap("Confirm");
    tour.Wait(0.3f);
    tour.Picture("waits", "the offer is on its way");
    tour.Wait(4);
    tour.Picture("owner", "the station is his");

    // Max needs an account with money of its own to outbid the player, and his number leads to
    // that account on the server.
    BareClient &max = visit.Invite(tour, "Max", door.outside.position, 0);
    const services::Guest &guest = *visit.server->Find(max.number);
    visit.server->records->Earn(guest.account, guest.TheTeam(), 0, 5000000);
    PropertyOfferMessage offer;
    offer.type = MPPropertyOwners::Business;
    offer.property = Petrol;
    // Asked after the player has become the owner, so the minimum already builds on his offer. Max
    // sends it as a message, without a dialog.
    offer.offer = MPPropertyOwners::Instance->GetPropertyMinimumOffer(offer.type, Petrol);
    max.Send(offer);
    tour.Wait(4);
    // The dialog has stayed open since the purchase, so this picture shows the change of owner in
    // it.
    tour.Picture("outbid", "Max has offered a tenth more, and the money is back");
    tour.Tap("Close robbery");
    tour.Wait(0.5f);
    LeaveServer(tour);
    MPClient::Instance->db_Address = before;
}

const Tour::Station station{1220, "together", RobTogether}, alarm{1221, "alarm", AnswerAlarm},
    bids{1222, "bids", BidForStation};

}

}
