/*
 * Brings about events that have a sound of their own and checks in a recording that the sound
 * comes at the right moment. Leaving a console during a robbery and the doings of others online go
 * through Expect, which records frame by frame while it waits for the event and then searches the
 * recording for the clip. The countdown between two candies searches one long recording itself, as
 * its clip has to be heard several times. Both online visits set up their own server before they
 * join it and leave it before the listening is finished.
 */
#include "content/businesses/places.h"
#include "content/city/city.h"
#include "content/city/doors.h"
#include "content/online_city.h"
#include "content/sounds/interface_sounds.h"
#include "content/sounds/robbery_sounds.h"
#include "content/tour/errand.h"
#include "content/tour/online.h"
#include "content/tour/recording.h"
#include "content/tour/road.h"
#include "content/tour/robberies.h"
#include "core/businesses.h"
#include "core/world_numbers.h"
#include "engine/settings.h"
#include "heists/business_robbery.h"
#include "multiplayer/mp_client.h"
#include "services/bare_client.h"
#include "services/game_server.h"
#include "services/purse.h"
#include "services/records.h"
#include "ui/multiplayer_ui.h"
#include "ui/objectives_ui.h"
#include "world/halloween_candy.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

/// Sounds that tell of one moment: each is heard then, once, and above all else.
namespace content {

using namespace game;
using services::BareClient, services::GameServer;

namespace {

/// Lets something happen that has its own sound, and listens until that has faded away.
void Expect(Tour &tour, Listening &ears, const std::string &what, const ClipPtr &sound,
    const std::function<void()> &begin, const std::function<bool()> &happened) {
    constexpr float Most = 5, Late = 0.15f; // seconds
    constexpr float Drowned = -2;           // decibels: a shot may fall in the same moment
    Recording heard;
    begin();
    float at = 0;
    // The recording grows by one frame for each step of the clock, so "at" is also the place of
    // the event within the recording. An event that is already true before the first frame gets
    // the time 0.
    for (; !happened(); at += Tour::frame) {
        if (at > Most) throw std::runtime_error(what + " did not happen");
        heard.Go(tour, Tour::frame);
    }
    // Goes on for the whole clip and twice the allowed delay: a sound of 1 s gets 1.3 s more, so
    // one that starts late is still recorded to its end.
    heard.Go(tour, sound->Length() + 2 * Late);
    const std::vector<Recording::Heard> times = ears.Keep(what, heard).Find(*sound);
    for (const Recording::Heard &time : times)
        fmt::print(", after {:.2f} s {:+.1f} dB", time.at - at, time.above);
    fmt::print("\n");
    // The event at 2.0 s allows a start from 1.85 to 2.15 s. A second hit fails as well as none,
    // and the count is tested first, so that times[0] exists.
    if (times.size() != 1 || times[0].above < Drowned || std::abs(times[0].at - at) > Late)
        ears.Complain(what + ": not heard once, clearly and in time");
}

void LeaveConsole(Tour &tour) {
    Listening ears(tour);
    BeginAnew(tour);
    RobberyPlay play(tour, business::BlueCorp);
    play.GoThere();
    play.GoIn();
    play.robber.WalkTo(play.robbery.places.startHackingObjective, 0.4f);
    // The hacking has to have made progress before he steps back. At 0 the event would count as
    // having happened in the first frame.
    play.robber.Wait(4);
    play.robber.LetGo();
    Expect(
        tour, ears, "the console refuses", RobberySounds::ConsoleRefuses(),
        [&] {
            tour.Push("Move stick", 1, {0, -0.9f}, true);
        },
        [&] { return play.robbery.actionProgress == 0; });
    // The stick is still held when Expect returns, so the finger is lifted here.
    tour.Release(1);
    ears.Finish();
}

/// What others do online. He stands in a petrol station.
void HearOthers(Tour &tour) {
    constexpr int Petrol = 0, Kills = 10; // enough for the second level
    Listening ears(tour);
    OnlineVisit visit;
    const BusinessPlaces places = PlacesOf(Petrol);
    const city::DoorPlace &door = FrontDoor(Petrol);
    const Vec3 out = FromAngles(0, door.outside.yaw, 0) * Forward;
    // Five metres out from the front door, turned round to face it: a door with yaw 90 gives him
    // 270.
    JoinServer(tour, door.outside.position + out * 5.0f - Up, door.outside.yaw + 180);
    Errand robber(tour);
    robber.EnterBusiness(Petrol);
    BareClient &max = visit.Invite(tour, "Max", places.heistActorSpawn[0].position + Vec3(0, 0, -3), 0);
    robber.Wait(12); // until nobody speaks of his arrival
    robber.LetGo();

    const MultiplayerUI &screen = *MultiplayerUI::Instance;
    // Kept just for comparison: a new message takes the front place, so another address there
    // means that somebody wrote. The chat must hold a message by now.
    const void *line = screen.chatMessages.front().get();
    Expect(
        tour, ears, "somebody writes", InterfaceSounds::Chat(), [&] { max.Say("Hello!"); },
        [&] { return screen.chatMessages.front().get() != line; });

    services::Guest &me = visit.Player();
    // Read before the kills are credited. They are booked on the server, while the level is
    // watched in the client, so the event is the moment when the player's own game learns of it.
    const int level = MPClient::Instance->myPlayerInfo()->playerLevel;
    Expect(
        tour, ears, "the next level", InterfaceSounds::LevelUp(), [&] { visit.server->purse->Earn(me, Kills, 0); },
        [&] { return MPClient::Instance->myPlayerInfo()->playerLevel > level; });

    tour.Tap("Robbery");
    tour.Wait(0.5f);
    tour.Tap("Join the crew");
    // The robbery starts by itself, hence the empty beginning below. This wait uses up most of the
    // time until then, as Expect gives up after 5 seconds.
    tour.Wait(13);
    Expect(
        tour, ears, "the robbery begins", InterfaceSounds::CountdownGo(), [] {},
        [] { return ObjectivesUI::Instance->NotificationVisible(); });
    LeaveServer(tour);
    ears.Finish();
}

/// Between two candies in the haunted mansion somebody counts down.
void CountDown(Tour &tour) {
    constexpr int Numbers = 5; // and "Good Luck!"
    Settings::SetInt("halloweenDecorations", 1);
    Listening ears(tour);
    OnlineVisit visit;
    // The server has its own switch beside the local setting, and it is turned before he joins.
    visit.server->records->festivals.halloween = true;
    const city::Spot before = BeforeHouse(Mansion);
    JoinServer(tour, before.position - Up, before.yaw);
    AwaitHouse(tour, Mansion);
    tour.Tap("Door handle");
    tour.Wait(4);
    HalloweenCandyManager &hunt = *HalloweenCandyManager::Instance;
    hunt.SendCandyPickupRequest(*hunt.candyTypes.at(static_cast<std::size_t>(hunt.CurrentCandyType)));
    const std::vector<Recording::Heard> ticks =
        ears.Record("a candy is found", 10).Find(*InterfaceSounds::CountdownTick());
    for (const Recording::Heard &tick : ticks)
        fmt::print(", at {:.2f} s {:+.1f} dB", tick.at, tick.above);
    fmt::print("\n");
    // Six ticks have five gaps of a second, so first and last may lie 5.1 s apart at most. The
    // count is tested first, which keeps front and back from being asked of an empty list.
    if (ticks.size() != Numbers + 1 || ticks.back().at - ticks.front().at > Numbers + 0.1f ||
        std::ranges::any_of(ticks, [](const Recording::Heard &tick) { return tick.above < 0; }))
        ears.Complain("nobody hears the seconds until the next candy");
    LeaveServer(tour);
    Settings::SetInt("halloweenDecorations", 0);
    ears.Finish();
}

const Tour::Station consoleStation{2106, "ears: console", LeaveConsole},
    othersStation{2107, "ears: others", HearOthers}, countdownStation{2108, "ears: countdown", CountDown};

}

}
